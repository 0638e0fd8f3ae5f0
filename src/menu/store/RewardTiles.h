#pragma once

#include "engine/canvas/Label.h"
#include "ui/VorlanButton.h"

namespace vorlan {

// A gift that can be had again on the next day of the service, which is counted down to.
class DailyRewardTile : public Component {
public:
    Ref<SceneObject> availableWrapper;
    Ref<SceneObject> alreadyUsedWrapper;
    Ref<Label> amountText;
    std::string amountFormat = "+{0}";
    Ref<Label> timeLeftText;

    virtual void OnClick() = 0;
    virtual bool CanGet() const = 0;  // today

protected:
    void OnEnable() override;
    void UpdateElements();
    virtual bool IsOffered() const { return true; }  // at all, in this game
    virtual int Amount() const = 0;

private:
    Routine CRCountDown();
    Routine CRUpdateOnceKnown();

    RoutineHandle counting;
};

// Vorlan coins for a video. Without a service for advertisements there is no such tile.
class StoreItemRewardedVideo : public DailyRewardTile {
public:
    void OnClick() override;
    bool CanGet() const override;

private:
    void OnCreate() override;
    bool IsOffered() const override;
    int Amount() const override;

    Subscription ready;
};

// Vorlan coins for nothing, once a day.
class StoreItemFreeReward : public DailyRewardTile {
public:
    int amountOfGemsAsReward = 1;

    void OnClick() override;
    bool CanGet() const override;

private:
    int Amount() const override { return amountOfGemsAsReward; }
};

}  // namespace vorlan
