/*
 * Ties one fighter of the simulation to his card on the screen. OnCreate finds the card, and
 * OnStart subscribes to events, reads the player's settings, enters the fighter in the
 * GameManager's list, dresses him and draws the card. After that most events simply lead to
 * UpdateHud, which draws the card afresh from the current character instead of adding up changes.
 * The special ability and empowerments go to the card directly, and the local player's damage also
 * drives a parameter of the sound.
 */
#include "hud/PlayerEventHandler.h"

#include "app/BankAudioManager.h"
#include "app/LocalizationManager.h"
#include "engine/objects/AuthoredType.h"
#include "hud/CharacterPortrait.h"
#include "match/flow/GameManager.h"
#include "player/inventory/GearController.h"

namespace vorlan {

VORLAN_COMPONENT(PlayerEventHandler, CharacterEventHandler, (), ())

void PlayerEventHandler::OnCreate() {
    CharacterEventHandler::OnCreate();
    // There may be no card, so every use of it checks first.
    characterHud = Object().GetComponent<CharacterHUD>();
}

void PlayerEventHandler::OnStart() {
    CharacterEventHandler::OnStart();
    // These two handlers override nothing in the base class, so they have to be registered here.
    Hear(&PlayerEventHandler::OnCharacterKill);
    Hear(&PlayerEventHandler::OnCharacterSpecialAbilityChange);
    // The event's content is ignored: the card is redrawn whichever fighter it was raised for.
    subscriptions.push_back(sim::EventCharacterUpdateHUD::OnRaised.Add([this](const auto&) { UpdateHud(); }));
    subscriptions.push_back(sim::EventGameStarted::OnRaised.Add([this](const auto&) { UpdateHud(); }));  // all are here
    subscriptions.push_back(sim::EventGameEnded::OnRaised.Add([this](const auto& event) {
        if (characterHud) characterHud->OnGameEnd(event);
    }));
    if (auto* texts = LocalizationManager::Instance())
        subscriptions.push_back(texts->OnLanguageChanged.Add([this](const auto&) { UpdateHud(); }));

    const sim::Character* character = Character();
    // Without a character the subscriptions stand, but there are no settings, no entry in the list
    // and no gear.
    if (!character) return;
    playerConfig = GameManager::CurrentFrame()->GetPlayerConfig(*character);
    // The list holds a bare pointer to this object, which is why OnDestroy has to take it out
    // again.
    if (auto* manager = GameManager::Instance()) manager->Characters[character->EntityRef()] = this;
    Object().name = NameOf(playerConfig);
    WearGear();
    UpdateHud();
}

void PlayerEventHandler::WearGear() {
    auto* body = Object().GetComponentInChildren<CharacterGearController>(true);
    if (!body) return;
    const sim::PlayerConfigGear& gear = playerConfig.GearConfig;
    body->Wear(playerConfig.CharactersAsEnum(), gear.HeadGearItemId, gear.WeaponGearItemId, gear.BackGearItemId);
    // Wear comes first, as the weapons are read from what it has spawned. They are added to the
    // list without clearing it, so this is meant to run once.
    for (const Ref<GearController>& weapon : body->weaponGear.spawnedGear) weapons.emplace_back(weapon->Object());
}

void PlayerEventHandler::OnDestroy() {
    CharacterEventHandler::OnDestroy();
    // Searches by pointer and not by entity, so it works even when the character is already gone,
    // and leaves an entry alone that belongs to another view.
    if (auto* manager = GameManager::Instance())
        std::erase_if(manager->Characters, [this](const auto& entry) { return entry.second == this; });
}

bool PlayerEventHandler::IsPlayedByBot() const {
    const sim::Character* character = Character();
    return character && IsKnownAsBot(*character, playerConfig);
}

void PlayerEventHandler::OnLateFrame() {
    CharacterEventHandler::OnLateFrame();
    // Its player has left, or is back.
    if (isMarkedAsBot != IsPlayedByBot()) UpdateHud();
}

void PlayerEventHandler::UpdateHud() {
    const sim::Character* character = Character();
    if (!character || !characterHud) return;
    isMarkedAsBot = IsPlayedByBot();
    characterHud->UpdateHud(*character, NameOf(playerConfig), isMarkedAsBot);
}

void PlayerEventHandler::ShowHealth(float percentage) const {
    const auto* audio = BankAudioManager::Instance();
    // Only the local player's damage is heard; the other fighters must not overwrite the
    // parameter.
    if (audio && IsLocalPlayer()) audio->healthPercentageParameter.UpdateParameter(percentage);
}

void PlayerEventHandler::OnPercentageChange(const sim::EventCharacterPercentageChange& event) {
    CharacterEventHandler::OnPercentageChange(event);
    UpdateHud();
    // The total comes from the character and not from the event.
    if (const auto* character = Character()) ShowHealth(character->CharacterInfo.GeneralInfo.TotalDamage.ToFloat());
}

void PlayerEventHandler::OnCharacterDeath(const sim::EventCharacterDeath& event) {
    CharacterEventHandler::OnCharacterDeath(event);
    // Once the end of the game has been handled, a late death changes neither the card nor the
    // sound.
    if (gameEndedDone) return;
    UpdateHud();  // a life less
    // The sound goes back to no damage at once, without waiting for the next life.
    ShowHealth(0);
}

void PlayerEventHandler::SpawnCharacter(const sim::EventCharacterSpawn& event) {
    CharacterEventHandler::SpawnCharacter(event);
    UpdateHud();
}

void PlayerEventHandler::OnCharacterGameOver(const sim::EventCharacterGameOver& event) {
    CharacterEventHandler::OnCharacterGameOver(event);
    if (!gameEndedDone) UpdateHud();
}

void PlayerEventHandler::OnCharacterSpecialAbilityChange(const sim::EventCharacterSpecialAbilityChange& event) {
    if (!characterHud || !characterHud->playerPortraitView) return;
    // Goes straight to the portrait, so a changing charge doesn't redraw the whole card.
    characterHud->playerPortraitView->SetSpecialAbilityValue(event.value.ToFloat(), event.maxValue.ToFloat());
}

void PlayerEventHandler::ShowEmpowerment(const EffectConfigHUD& hud) {
    if (characterHud) characterHud->ShowEmpowerment(hud);
}

}  // namespace vorlan
