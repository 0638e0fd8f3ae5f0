#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "services/accounts/ServerFunctions.h"
#include "ui/Deck.h"

namespace vorlan {

// The card of one reward.
class ChestOpeningItem : public Component {
public:
    Ref<Label> rarityText;
    Ref<Label> rewardAmountText;
    Ref<Label> rewardName;
    Ref<Image> rewardImage;
    Ref<Deck> rewardBackground;
    Ref<SceneObject> about;  // its words
    Ref<SceneObject> onOpenParticleWrapper;
    Ref<SceneObject> star;  // the fighter can reach his next one

    void ShowUsingCurrency(const accounts::OpenContainerGrantedCurrencies& coins);
    void ShowUsingItem(const accounts::OpenContainerGrantedItems& item);
    void ShowWords(bool areShown);  // small cards are shorter without them
};

}  // namespace vorlan
