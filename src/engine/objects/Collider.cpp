/*
 * Finds out which boxes have newly come into a trigger and tells the components beside that
 * trigger. Colliders enter a list of the current engine when enabled and leave it when disabled.
 * In the late step of a frame, world boxes are made from that list, and every trigger is compared
 * with all of them and with what it held the frame before.
 */
#include "engine/objects/Collider.h"

#include "engine/objects/AuthoredType.h"
#include "engine/objects/Engine.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(Collider, Component, (centre, size, isTrigger), ())

// Looks for contacts when everything has moved.
class TriggerContacts {
public:
    explicit TriggerContacts(Engine& engine)
        : engine(engine), eachFrame(engine.At(FrameStage::LateStep).Add([this] { Update(); })) {}

    std::vector<Ref<Collider>> colliders;

private:
    struct Box {
        Ref<Collider> collider;
        glm::vec3 middle, half;

        explicit Box(const Ref<Collider>& of) : collider(of) {
            const glm::mat4 place = of->Object().transform.WorldMatrix();
            middle = glm::vec3(place * glm::vec4(of->centre, 1));
            half = glm::vec3(0);
            // Adds up how far the three turned edges reach along each world axis. A size of (10,
            // 1, 2) turned by 90 degrees about z gives (0, 5, 0) + (0.5, 0, 0) + (0, 0, 1) = (0.5,
            // 5, 1).
            for (int i = 0; i < 3; ++i) half += glm::abs(glm::vec3(place[i]) * of->size[i]) / 2.0f;
        }
        bool Touches(const Box& other) const {
            return glm::all(glm::lessThan(glm::abs(middle - other.middle), half + other.half));
        }
    };

    void Update() {
        // A copy, because hooks may enable or disable colliders and so change the list during the
        // loop.
        const std::vector<Box> boxes(colliders.begin(), colliders.end());
        for (const Box& box : boxes)
            if (box.collider && box.collider->isTrigger) Update(box, boxes);
    }

    void Update(const Box& trigger, const std::vector<Box>& boxes) {
        std::vector<Ref<Collider>> inside;
        for (const Box& box : boxes)
            if (box.collider != trigger.collider && trigger.Touches(box)) inside.push_back(box.collider);
        // Stored before the hooks run: if one disables the trigger, OnDisable clears the list, and
        // storing it later would undo that.
        const std::vector<Ref<Collider>> before = std::exchange(trigger.collider->inside, inside);
        for (const Ref<Collider>& each : inside) {
            const bool isNew = std::find(before.begin(), before.end(), each) == before.end();
            // Asked anew for each contact, as an earlier hook may have switched off either side.
            if (!isNew || !each->IsActiveAndEnabled() || !trigger.collider->IsActiveAndEnabled()) continue;
            engine.CallForAll(
                trigger.collider->Object(), [&](Component& component) { component.OnTriggerEnter(*each); },
                "OnTriggerEnter");
        }
    }

    Engine& engine;
    Subscription eachFrame;
};

static TriggerContacts& Contacts() { return Engine::Current().Part<TriggerContacts>(); }

void Collider::OnEnable() { Contacts().colliders.emplace_back(this); }

void Collider::OnDisable() {
    std::erase(Contacts().colliders, Ref<Collider>(this));
    // Once enabled again, the trigger reports what is already in it.
    inside.clear();
}

}  // namespace vorlan
