/*
 * Lays out one line of advice around an action's sign and key, and keeps it up to date while it is
 * shown. Show splits the text and remembers the action, which OnFrame then needs to name the key
 * anew each frame. TickOff and Urge change the line that stands there, until the next Show clears
 * the tick and writes the progress again.
 */
#include "hud/LessonPlate.h"

#include "app/ControlNames.h"
#include "app/OptionalParts.h"
#include "app/Text.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "engine/objects/SceneObject.h"
#include "input/InputControlManager.h"

#include <boost/algorithm/string/trim.hpp>
#include <glm/gtc/constants.hpp>

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(
    LessonPlate, Component, (before, after, icon, icons, colours, hasSignAndKey, keyCap, key, progress, tick), ())

static void Fill(const Ref<Label>& label, const std::string& text) {
    // An empty text hides its label, so that it takes no part in the line.
    if (!label) return;
    label->text = ToUpper(boost::trim_copy(text));
    label->Object().SetActive(!text.empty());
}

void LessonPlate::Show(
    const std::string& text, const std::string& newAction, const std::string& count, bool isUpwards) {
    action = newAction;
    way = isUpwards ? Upwards : "";
    const size_t place = text.find("{0}");
    const auto sign = icons.find(action);
    const bool hasKey = place != text.npos && InputControlManager::GetInputType() != InputControlType::Touch;
    // "Hold {0} to rise" gives "HOLD" and "TO RISE". Without a place npos takes the whole text
    // into the first label, and no key is shown.
    Fill(before, text.substr(0, place));
    Fill(after, place == text.npos ? "" : text.substr(place + 3));
    // Elsewhere it would look like a second key to press.
    SetShown(icon, sign != icons.end() && (!hasKey || hasSignAndKey));
    if (sign != icons.end()) icon->sprite = sign->second;
    if (const auto colour = colours.find(action); icon && colour != colours.end()) icon->colour = colour->second;
    SetShown(keyCap, hasKey);
    NameKey();
    Fill(progress, count);
    SetShown(tick, false);
}

void LessonPlate::TickOff() {
    Fill(progress, "");
    SetShown(tick, true);
}

static constexpr float UrgeSeconds = 0.3f;

// Pressing again starts the jump over and doesn't add to it.
void LessonPlate::Urge() { urging = UrgeSeconds; }

void LessonPlate::NameKey() { SetText(key, BoundControl(action, way)); }

void LessonPlate::OnFrame() {
    NameKey();  // he may take up a controller while he reads
    urging = std::max(urging - Time().delta, 0.0f);
    // The sine is 0 at both ends: the size goes from 1 at 0.3 seconds left to 1.35 at 0.15 and
    // back to 1.
    const float size = 1 + 0.35f * std::sin(glm::pi<float>() * urging / UrgeSeconds);
    if (icon) icon->Object().transform.SetLocalScale(glm::vec3(size));
    // On phones the attack's button bears another sign where it takes up an item or uses one.
    const InputControlManager* controls = InputControlManager::Instance();
    // This is repeated each frame because the button's sign can change, and because Show puts back
    // the one from the map.
    if (icon && action == "NormalAttack" && controls && controls->normalAttackButton)
        icon->sprite = controls->normalAttackButton->sprite;
    if (keyCap) keyCap->transform.SetLocalScale(glm::vec3(size));
}

}  // namespace vorlan
