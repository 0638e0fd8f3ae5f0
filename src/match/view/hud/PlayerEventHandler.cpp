/*
 * Links one player's character to its card, to the list of characters in GameManager and to the
 * sound that follows the local player's damage. OnStart subscribes, registers the handler under
 * the character's entity and works out its name. Later events first go through
 * CharacterEventHandler and then refresh the card or the sound from the current state of the
 * character.
 */
#include "match/view/hud/PlayerEventHandler.h"

#include "app/BankAudioManager.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "match/flow/GameManager.h"

namespace vorlan {

VORLAN_COMPONENT(PlayerEventHandler, CharacterEventHandler, (), ())

void PlayerEventHandler::OnCreate() {
    CharacterEventHandler::OnCreate();
    characterHud = Object().GetComponent<CharacterHUD>();
}

void PlayerEventHandler::OnStart() {
    CharacterEventHandler::OnStart();
    Hear(&PlayerEventHandler::OnCharacterKill);
    // Subscribed before the character is looked up, so the handler hears this event even if it has
    // none at the start. UpdateHud looks the character up again each time.
    subscriptions.push_back(sim::EventCharacterUpdateHUD::OnRaised.Add([this](const auto&) { UpdateHud(false); }));

    const sim::Character* character = Character();
    if (!character) return;
    playerConfig = GameManager::CurrentFrame()->GetPlayerConfig(*character);
    if (auto* manager = GameManager::Instance()) manager->Characters[character->EntityRef()] = this;
    username = playerConfig.UserName;
    // Without a user name the fighter's name stands in, split into words. A bot gets " (Bot)"
    // behind either, unless its configuration hides that.
    if (username.empty()) username = VorlanManager::CamelCaseToWhiteSpaces(playerConfig.Character);
    const bool isBot = character->CharacterInfo.CharacterBotInfo.IsBot;
    if (isBot && !playerConfig.BotConfig.HideBotInformation) username += " (Bot)";
    Object().name = username;
    UpdateHud(false);
}

void PlayerEventHandler::OnDestroy() {
    CharacterEventHandler::OnDestroy();
    if (auto* manager = GameManager::Instance()) {
        // Searched by handler and not by entity, so it needs no character any more and leaves an
        // entry alone that by now points to another handler.
        std::erase_if(manager->Characters, [this](const auto& entry) { return entry.second == this; });
    }
}

void PlayerEventHandler::UpdateHud(bool isGameOver) {
    const sim::Character* character = Character();
    if (character && characterHud && !isGameOver) characterHud->UpdateHud(*character);
}

void PlayerEventHandler::ShowHealth(float percentage) const {
    const auto* audio = BankAudioManager::Instance();
    // Every player has such a handler, but the parameter is one for all, so only the local player
    // may set it.
    if (audio && IsLocalPlayer()) audio->healthPercentageParameter.UpdateParameter(percentage);
}

void PlayerEventHandler::OnPercentageChange(const sim::EventCharacterPercentageChange& event) {
    CharacterEventHandler::OnPercentageChange(event);
    UpdateHud(false);
    if (const auto* character = Character()) ShowHealth(character->CharacterInfo.GeneralInfo.TotalDamage.ToFloat());
}

void PlayerEventHandler::OnCharacterDeath(const sim::EventCharacterDeath& event) {
    CharacterEventHandler::OnCharacterDeath(event);
    if (gameEndedDone) return;
    // The next life starts without damage, so the sound goes back to 0, unless the game has
    // already ended.
    ShowHealth(0);
}

void PlayerEventHandler::SpawnCharacter(const sim::EventCharacterSpawn& event) {
    CharacterEventHandler::SpawnCharacter(event);
    UpdateHud(false);
}

void PlayerEventHandler::OnCharacterGameOver(const sim::EventCharacterGameOver& event) {
    CharacterEventHandler::OnCharacterGameOver(event);
    if (!gameEndedDone) UpdateHud(true);
}

}  // namespace vorlan
