#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "menu/fighters/TalentTreeNodeElement.h"
#include "player/account/CharacterResultWrapper.h"
#include "player/talents/TalentChoice.h"
#include "ui/VorlanButton.h"
#include "ui/VorlanToggle.h"

#include <functional>
#include <map>
#include <set>
#include <vector>

namespace vorlan {

class TalentTreeNodeUpgradePopup;

// How one group of talents looks.
struct TalentTreeManagerTypeConfiguration {
    sim::TalentTreeGroupType Group = sim::TalentTreeGroupType::Attack;
    Ref<SceneObject> nodeWrapper;  // its talents and the lines between them are put below it
    std::string look;              // of decks that are claimed
    Ref<Sprite> Icon;              // of talents without one of their own
    Ref<Image> TreeActiveImage;    // is grey as long as nothing is claimed
};
VORLAN_DESCRIBE(TalentTreeManagerTypeConfiguration, (), (Group, nodeWrapper, look, Icon, TreeActiveImage))

// The talents on a fighter's page. What the player claims is his own choice until he applies it: then the service hears of all
// at once. Whatever else ends his visit leaves everything as it was.
class TalentTreeManager : public Component {
public:
    static TalentTreeManager* Instance();

    std::string attributesMlsPrefix = "menu.attributes";
    Ref<SceneObject> pointsLeftWrapper;
    Ref<Label> pointsLeftText;
    Ref<SceneObject> pointsLeftHint, noPointsLeftHint;  // what to do with them, and what brings more
    Ref<TalentTreeNodeUpgradePopup> upgradePopup;
    Ref<VorlanButton> applyButton;  // in place of the next one while there is something to apply
    Ref<VorlanButton> readyButton;
    Ref<VorlanButton> resetButton;       // for what is applied
    Ref<VorlanButton> resetButtonPopup;  // in the question that it opens
    Ref<Label> resetButtonPriceText;
    Ref<SceneObject> loadMask;
    Ref<SceneObject> errorPanel;       // when the service has refused something
    Ref<SceneObject> backButtonPopup;  // asks whoever leaves with something to apply
    Ref<SceneObject> lineRenderer;     // copied for each line
    Ref<TalentTreeNodeElement> smallNode, mediumNode, largeNode;
    std::vector<TalentTreeManagerTypeConfiguration> groups;
    Ref<VorlanToggle> tab;  // above the tree
    Ref<Label> pointsOnTab;
    std::string unlockAudio, partiallyUnlockAudio, empowermentUnlockAudio;

    const TalentTreeNodeDrawer* FindNode(std::string_view guid) const;
    const TalentTreeManagerTypeConfiguration& GroupOf(const TalentTreeNodeDrawer& node) const;
    std::string NameOf(const TalentTreeNodeDrawer& node) const;
    const Ref<Sprite>& IconOf(const TalentTreeNodeDrawer& node) const;
    const TalentChoice& Choice() const { return choice; }
    int GetClaimedCount(const TalentTreeNodeDrawer& node) const { return choice.Claimed().GetClaimedCount(node.Guid); }

    Listeners<> ChoiceChanged;
    std::set<sim::TalentTreeGroupType> newPowers;    // that came during this visit, until something has celebrated them
    sim::PlayerAttributes TalentAttributes() const;  // with all that is chosen
    sim::PlayerAttributes PlayerAttributes() const;  // and by levels and stars

    void ClaimNode(const TalentTreeNodeDrawer& node);
    void UnclaimNode(const TalentTreeNodeDrawer& node);
    void OnApply();
    void OnApplyAndLeave();
    void OnBackApproved();  // without what isn't applied
    void OnResetTalentTree();

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    const TalentTreeCharacterNodeManager* Tree() const;
    void Begin();
    bool AsksBeforeLeaving(std::function<void()> goOn);
    void OnApplied(const CharacterConfig& fighter);
    void Draw();
    void DrawLine(SceneObject& wrapper, const TalentTreeNodeDrawer& from, const TalentTreeNodeDrawer& to);
    void Show();
    void LeadKeysToNext();
    void Fail(const CharacterConfig& fighter, ChangeOutcome outcome, const std::string& change);

    struct Line {
        Ref<Plate> plate;
        std::string from, to;  // the talents at its ends
    };
    Ref<CharacterConfig> character;
    TalentChoice choice;
    std::function<void()> leave;     // as soon as the player has answered
    bool leavesOnceApplied = false;  // which was his answer
    std::map<std::string, Ref<TalentTreeNodeElement>> createdNodes;
    std::vector<Line> lines;
    Subscription news;
};

}  // namespace vorlan
