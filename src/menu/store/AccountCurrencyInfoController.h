#pragma once

#include "app/DebuggableComponent.h"
#include "engine/canvas/Label.h"
#include "ui/TrailTweenToTarget.h"

#include <map>
#include <string>

namespace vorlan {

// The player's coins at the top of the menu. What he earns flies in.
class AccountCurrencyInfoController : public DebuggableComponent {
public:
    Ref<Label> vorlanGemsBalance;
    Ref<Label> goldCoinsBalance;
    Ref<TrailTweenToTarget> vorlanGemsTrail;
    Ref<TrailTweenToTarget> goldCoinsTrail;

    // The player has these coins already, but something on the screen is about to tell him so: they are counted when it
    // has. By currency.
    static inline std::map<std::string, int> StillToBeTold;
    static inline bool WaitsForAccount = false;  // what is shown stays until somebody knows what there is to tell

private:
    void OnFrame() override;
    struct Balance {
        int known = -1;
        float counted = -1;  // the number on its way there
    };
    void Update(const std::string& currency, Balance& balance, const Ref<Label>& label,
        const Ref<TrailTweenToTarget>& trail) const;
    Routine CRBeginToCount(std::string player);

    static inline std::string countsFor;  // balances that come with a log-in don't fly
    RoutineHandle beginning;
    Balance vorlanGems, goldCoins;
};

}  // namespace vorlan
