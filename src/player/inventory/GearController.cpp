/*
 * Hangs gear on a fighter's model and gives the fighter his colours. Wear turns item ids into the
 * GearController on each item's template, and Update then makes one copy for each joint of a slot,
 * placed by the numbers for that fighter. The templates themselves are never worn; the slot
 * remembers its copies so that the next piece can replace them.
 */
#include "player/inventory/GearController.h"

#include "engine/drawing/ModelRenderer.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/SceneFile.h"
#include "engine/objects/SceneObject.h"
#include "player/store/StoreManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(GearController, Component, (positionData, coversNothing), ())
VORLAN_COMPONENT(CharacterGearController, Component, (headGear, weaponGear, backGear), ())

GearController* GearController::Of(std::string_view itemId) {
    const CatalogData::Item item = itemId.empty() ? nullptr : StoreManager::catalogData.Find(itemId);
    const Ref<Template> look = item ? item->GetTemplate() : nullptr;
    return look ? look->object->GetComponent<GearController>() : nullptr;
}

void GearController::UpdateTransform(sim::Characters character) {
    const auto fitting = std::ranges::find(positionData, character, &GearPositionData::character);
    // The first entry for the fighter counts. Without one the scale is 0 in all directions, so the
    // piece exists but can't be seen.
    const GearPositionData place = fitting != positionData.end() ? *fitting : GearPositionData{.scale = glm::vec3(0)};
    Object().transform.SetLocalPosition(place.position);
    Object().transform.SetLocalEuler(place.rotation);
    Object().transform.SetLocalScale(place.scale);
}

void CharacterGearController::Wear(
    sim::Characters character, std::string_view head, std::string_view weapon, std::string_view back) {
    headGear.gear = GearController::Of(head);
    weaponGear.gear = GearController::Of(weapon);
    backGear.gear = GearController::Of(back);
    for (CharacterGearConfig* slot : {&headGear, &weaponGear, &backGear}) Update(*slot, character);
}

static void SetLayer(SceneObject& object, Layer layer) {
    object.layer = layer;
    for (SceneObject* child : object.Children()) SetLayer(*child, layer);
}

void CharacterGearController::Update(CharacterGearConfig& slot, sim::Characters character) {
    // An empty id ends here, before the old copies are touched, so it doesn't take off what an
    // earlier call put on.
    if (!slot.gear) return;
    // Each copy has a holder of its own, made below, so the parent is destroyed and the gear goes
    // with it.
    for (const Ref<GearController>& old : slot.spawnedGear)
        if (old) Destroy(old->Object().Parent());
    slot.spawnedGear.clear();
    for (const std::string& joint : slot.joints) {
        SceneObject& place = NewObject(joint, &Object());
        place.AddComponent<JointFollower>().joint = joint;
        GearController& worn = Instantiate(*slot.gear, &place);
        // This comes after the copy is made, so that the recursion reaches the gear too.
        SetLayer(place, Object().layer);
        worn.UpdateTransform(character);
        slot.spawnedGear.emplace_back(worn);
    }
    auto* model = Object().GetComponent<ModelRenderer>();
    if (model && !slot.toHide.empty() && !slot.gear->coversNothing) model->hiddenJoints.insert(slot.toHide);
}

void WearColours(SceneObject& fighter, const Palette& colours) {
    // Gear hangs below the fighter and can turn up in this search, so renderers whose object has a
    // GearController are passed over.
    for (auto* renderer : fighter.GetComponentsInChildren<ModelRenderer>(true))
        if (!renderer->Object().GetComponent<GearController>()) renderer->Wear(colours);
}

}  // namespace vorlan
