/*
 * Hands out copies of templates and takes them back; each pool is a list of idle copies under a
 * name made from the template. PoolObject appends at the end and GetPooledObject takes from the
 * front, and copies in use are not recorded. Idle ones hang below an inactive group of the same
 * name, which DestroyAll removes together with the list. Without a manager, TakeCopy simply makes
 * a new object.
 */
#include "match/view/Pools.h"

#include "base/Log.h"
#include "engine/objects/AuthoredType.h"

#include <boost/algorithm/string/erase.hpp>

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(PoolElement, Component, (poolName), ())
VORLAN_COMPONENT(PoolCollector, DebuggableComponent, (objectsToPool), ())
VORLAN_COMPONENT(PoolManager, Component, (), ())

std::string PoolElement::PoolName() const {
    // A template "Spark" with the poolName "Red" and its copy "Spark(Clone)" both give
    // "Spark-Red". Renaming a copy would send it to another pool.
    return boost::erase_all_copy(Format("{0}-{1}", {Object().name, poolName}), "(Clone)");
}

void PoolCollector::OnStart() {
    if (!PoolManager::Instance()) return;
    for (const ObjectPoolerModel& model : objectsToPool) PoolManager::Instance()->PoolObjects(model);
}

void PoolManager::OnCreate() {
    if (instance) {
        instance->DestroyAll();
        return Destroy(&Object());
    }
    instance = this;
    KeepAcrossScenes(Object());
}

SceneObject& PoolManager::GroupOf(const std::string& name) {
    if (SceneObject* group = Object().Find(name)) return *group;
    SceneObject& group = NewObject(name, &Object());
    group.SetActive(false);  // so that copies made ahead neither play nor sound
    return group;
}

void PoolManager::PoolObjects(const ObjectPoolerModel& model) {
    if (!model.gameObjectToPool) return;
    const std::string name = model.gameObjectToPool->PoolName();
    SceneObject& group = GroupOf(name);
    for (int i = 0; i < model.amount; ++i) {
        SceneObject& copy = Instantiate(model.gameObjectToPool->Object(), &group);
        copy.SetActive(false);
        pooledObjects[name].emplace_back(copy.GetComponent<PoolElement>());
    }
}

bool PoolManager::HasPooledObject(const std::string& name) const {
    auto pool = pooledObjects.find(name);
    return pool != pooledObjects.end() && !pool->second.empty();
}

PoolElement* PoolManager::GetPooledObject(const std::string& name, bool makeActive) {
    if (!HasPooledObject(name)) return nullptr;
    auto& pool = pooledObjects[name];
    PoolElement* copy = pool.front().Get();
    pool.erase(pool.begin());
    // The entry is already erased, so the search goes on with the next one and ends at an empty
    // pool.
    if (!copy) return GetPooledObject(name, makeActive);  // somebody destroyed it meanwhile
    if (makeActive) copy->Object().SetActive(true);
    return copy;
}

PoolElement& PoolManager::GetPooledObject(
    const PoolElement& original, SceneObject* parent, glm::vec3 position, glm::quat rotation, bool makeActive) {
    const std::string name = original.PoolName();
    PoolElement* copy = GetPooledObject(name, false);
    if (!copy) {
        // Puts one idle copy into the pool, which the next line takes out again, so the code below
        // has a copy in either case.
        PoolObjects({const_cast<PoolElement*>(&original), 1});
        copy = GetPooledObject(name, false);
    }
    Transform& transform = copy->Object().transform;
    copy->Object().SetParent(parent, false);
    transform.SetLocalScale(original.Object().transform.LocalScale());  // its last user may have mirrored it
    // Zero counts as not given: below a parent at (5, 0, 0), a copy asked for at (0, 0, 0) appears
    // at (5, 0, 0).
    transform.SetPosition(parent && position == glm::vec3(0) ? parent->transform.Position() : position);
    transform.SetRotation(rotation);
    if (makeActive) copy->Object().SetActive(true);  // in its place already, since particles begin with it
    return *copy;
}

void PoolManager::PoolObject(PoolElement& element) {
    const std::string name = element.PoolName();
    auto& pool = pooledObjects[name];
    // A copy listed twice would be handed to two users at once.
    if (std::find(pool.begin(), pool.end(), &element) != pool.end()) return;
    element.Object().SetActive(false);
    element.Object().SetParent(&GroupOf(name), false);
    element.Object().transform.SetLocalPosition({0, 0, 0});
    pool.emplace_back(element);
}

// The name is copied, because erasing the entry destroys the key that it came from.
void PoolManager::DestroyAll() {
    while (!pooledObjects.empty()) DestroyAll(std::string(pooledObjects.begin()->first));
}

void PoolManager::DestroyAll(const std::string& name) {
    if (pooledObjects.erase(name) == 0) return;
    for (SceneObject* group : Object().Children())
        if (group->name == name) Destroy(group);
}

SceneObject& TakeCopy(const SceneObject& original, SceneObject* parent) {
    const auto* element = original.GetComponent<PoolElement>();
    PoolManager* pools = PoolManager::Instance();
    if (!element || !pools) return Instantiate(original, parent);
    return pools->GetPooledObject(*element, parent, {0, 0, 0}, {0, 0, 0, 0}, true).Object();
}

}  // namespace vorlan
