#pragma once

#include "match/flow/SimCallbacks.h"
#include "match/view/EntityTemplateRoot.h"
#include "match/view/SmoothPath.h"
#include "sim/frame/Frame.h"

#include <unordered_map>
#include <unordered_set>

namespace vorlan {

enum class InterpolationBehaviour { Interpolate, TeleportOnce, TeleportAlways };
VORLAN_DESCRIBE_ENUM(InterpolationBehaviour, Interpolate, TeleportOnce, TeleportAlways)

struct EntityRefHash {
    size_t operator()(const sim::EntityRef& ref) const {
        return size_t(ref._type) << 48 ^ size_t(uint32_t(ref._index)) << 32 ^ size_t(uint32_t(ref._version));
    }
};

// Keeps one view for every entity that has a template: makes it, moves it between the two latest frames, lets it play its
// animator's state and takes it away. Its templates are content files, "views/" and the name of the entity's template.
class EntityTemplateViewUpdaterVorlan : public SimCallbacks {
public:
    InterpolationBehaviour Interpolation = InterpolationBehaviour::Interpolate;

    void OnUpdateView(sim::SimGame& game);
    EntityTemplateRootVorlan* GetTemplate(sim::EntityRef entity) const;  // the live view of an entity
    void SetTeleportOnce();

    void OnGameStart(sim::SimGame& game) override { Listen(game); }
    void OnGameStartFromSnapshot(sim::SimGame& game, int) override { Listen(game); }
    void OnGameDestroyed(sim::SimGame& game) override;

protected:
    virtual EntityTemplateRootVorlan* CreateTemplate(
        const sim::TemplateOfEntity& entity, EntityTemplateCreateBehaviour pass);
    virtual void DestroyTemplate(sim::EntityRef entity);

private:
    struct View {
        Ref<EntityTemplateRootVorlan> root;
        SmoothPath path;
    };

    void OnDestroy() override { DestroyAll(); }
    void Listen(sim::SimGame& game);
    void StopListening(sim::SimGame& game);
    void DestroyAll();
    void CreateEntityIfNeeded(const sim::TemplateOfEntity& entity, EntityTemplateCreateBehaviour pass);
    void Place(View& view, sim::SimGame& game);

    std::unordered_map<sim::EntityRef, View, EntityRefHash> activeTemplates;
    std::unordered_set<sim::EntityRef, EntityRefHash> activeEntities;  // confirmed by the current update
    int viewUpdate = 0;                                                // handle in the game's list
    SmoothPath::Ticks ticks{};                                         // that this update has brought
    int newestTick = 0, rollbacks = 0;                                 // of the game so far
};

}  // namespace vorlan
