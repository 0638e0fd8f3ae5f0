#pragma once

#include "engine/objects/Asset.h"
#include "player/catalogue/CurrencyConfiguration.h"
#include "services/accounts/ServerFunctions.h"
#include "sim/frame/RuntimeConfig.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace vorlan {

class CatalogItemWrapper;

// A step of the first hour: something the player does once and is paid for.
class Tutorial : public Asset {
public:
    int silverCoinsOnComplete = 0;
    bool countStepInProgression = true;

    virtual void Start() const = 0;
};

// A match at this device against bots, with lessons or without.
class TutorialInGame : public Tutorial {
public:
    std::string arena;
    std::vector<sim::Characters> charactersToLoadBundle;  // who appear beside the bots
    sim::RuntimeConfig runtimeConfig;
    sim::RuntimePlayer runtimePlayer;

    void Start() const override { Start(runtimePlayer); }
    void Start(const sim::RuntimePlayer& player) const;
};

enum class TutorialUIStepResult { None, BuyItem, EquipItem, PlayMatch, OpenChest, LevelUpCharacter, UseTalentPoint };
VORLAN_DESCRIBE_ENUM(
    TutorialUIStepResult, None, BuyItem, EquipItem, PlayMatch, OpenChest, LevelUpCharacter, UseTalentPoint)

// Something the player does in the menus.
class TutorialUI : public Tutorial {
public:
    std::string FueFunnelName;
    float stepSequence = 0;  // its place among the steps; what it lights up names the same number
    TutorialUIStepResult result = TutorialUIStepResult::None;
    std::string itemId;  // what it is about
    VorlanCurrencies currencyToBuyWith = VorlanCurrencies::None;
    Ref<TutorialInGame> tutorialInGameSettings;  // the match to play

    void Start() const override {}
    bool CheckIsCompleted(float sequence) const;
    void StartMatch() const { tutorialInGameSettings->Start(CreateRuntimePlayer()); }
    sim::RuntimePlayer CreateRuntimePlayer() const;  // with the fighter whom the player has chosen
    using ChestOpened = std::function<void(
        const std::shared_ptr<const CatalogItemWrapper>& chest, const accounts::OpenContainerResult& result)>;
    void OpenChest(ChestOpened success, std::function<void()> failure) const;
};

}  // namespace vorlan
