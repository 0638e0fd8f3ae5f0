#pragma once

#include "app/DebuggableComponent.h"
#include "base/Describe.h"
#include "engine/objects/SceneObject.h"

#include <map>
#include <string>
#include <vector>

// Effects that come and go many times in a match are not made anew each time: they wait in pools.
namespace vorlan {

// Stands on a template whose copies are pooled, and on the copies.
class PoolElement : public Component {
public:
    std::string poolName;

    std::string PoolName() const;  // the same for a template and its copies
};

struct ObjectPoolerModel {
    Ref<PoolElement> gameObjectToPool;
    int amount = 0;  // copies to make ahead
};
VORLAN_DESCRIBE(ObjectPoolerModel, (), (gameObjectToPool, amount))

// Fills pools when a scene begins.
class PoolCollector : public DebuggableComponent {
public:
    std::vector<ObjectPoolerModel> objectsToPool;

private:
    void OnStart() override;
};

// Keeps the pools across scenes. One that comes with a new scene empties them and goes.
class PoolManager : public Component {
public:
    static PoolManager* Instance() { return instance.Get(); }

    void PoolObjects(const ObjectPoolerModel& model);
    bool HasPooledObject(const std::string& name) const;
    PoolElement* GetPooledObject(const std::string& name, bool makeActive);  // none when the pool is empty
    // An empty pool grows by one. At the zero position the copy is where its parent is.
    PoolElement& GetPooledObject(
        const PoolElement& original, SceneObject* parent, glm::vec3 position, glm::quat rotation, bool makeActive);
    void PoolObject(PoolElement& element);  // gives it back; a second time changes nothing
    void DestroyAll();
    void DestroyAll(const std::string& name);  // copies in use are not touched

private:
    void OnCreate() override;
    SceneObject& GroupOf(const std::string& name);

    static inline Ref<PoolManager> instance;

    std::map<std::string, std::vector<Ref<PoolElement>>> pooledObjects;  // the idle ones, the longest idle first
};

// A copy below a parent: from its pool when the original has one, else a new one with the original's place and turn.
SceneObject& TakeCopy(const SceneObject& original, SceneObject* parent);

}  // namespace vorlan
