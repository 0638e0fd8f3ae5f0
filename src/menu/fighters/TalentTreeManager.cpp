/*
 * Draws the talents of the fighter on the page and keeps the claims that the player makes until he
 * applies, discards or resets them. OnEnable takes the fighter, begins the choice from his record
 * and draws the tree; from then on claims and news of the record go through Show, which repaints
 * what Draw has made and calls ChoiceChanged. OnApply and OnResetTalentTree put up loadMask and
 * ask the service, and the answers check that the page still shows the same fighter. Leaving with
 * unapplied claims is held up by AsksBeforeLeaving, which keeps the way on in leave until
 * OnBackApproved calls it.
 */
#include "menu/fighters/TalentTreeManager.h"

#include "app/LocalizationManager.h"
#include "app/Numbers.h"
#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "menu/fighters/CharacterInventory.h"
#include "menu/fighters/TalentTreeNodeUpgradePopup.h"
#include "menu/tutorial/TutorialManager.h"
#include "player/account/PlayFabCloudScriptManager.h"
#include "player/account/PlayFabManager.h"
#include "ui/MenuScreen.h"

#include <algorithm>
#include <cmath>

namespace vorlan {

VORLAN_COMPONENT(TalentTreeManager, Component,
    (attributesMlsPrefix, pointsLeftWrapper, pointsLeftText, pointsLeftHint, noPointsLeftHint, upgradePopup,
        applyButton, readyButton, resetButton, resetButtonPopup, resetButtonPriceText, loadMask, errorPanel,
        backButtonPopup, lineRenderer, smallNode, mediumNode, largeNode, groups, tab, pointsOnTab, unlockAudio,
        partiallyUnlockAudio, empowermentUnlockAudio),
    (OnApply, OnApplyAndLeave, OnBackApproved, OnResetTalentTree))

TalentTreeManager* TalentTreeManager::Instance() {
    const CharacterInventory* page = CharacterInventory::Instance();
    return page ? page->Object().GetComponent<TalentTreeManager>() : nullptr;
}

// --- The fighter of the page ---

void TalentTreeManager::OnEnable() {
    character = CharacterInventory::Instance()->CurrentConfig;
    // The comparison reads character when the news comes, so records of other fighters are passed
    // over. It calls Update and not Begin, which would empty newPowers before the new powers have
    // been celebrated.
    news = PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Add([this](CharacterResultWrapper& changed) {
        if (changed.CharacterConfig() != character.Get()) return;
        choice.Update(changed.GetCharacterTitleData(false).TalentTree, character->TalentTreeTotalTokensEarned());
        Show();
    });
    auto& screen = *Object().GetComponent<MenuScreen>();
    screen.AsksFirst = [this](auto goOn) { return AsksBeforeLeaving(std::move(goOn)); };
    screen.asksOnEveryWay = true;
    SetText(resetButtonPriceText, InThousands(PlayFabCloudScriptManager::Instance()->resetSkillTreeAmountRequired));
    Begin();
    Draw();
}

void TalentTreeManager::Begin() {
    newPowers.clear();
    choice.Begin(Tree(), character->CharacterInstance()->GetCharacterTitleData(false).TalentTree,
        character->TalentTreeTotalTokensEarned());
}

void TalentTreeManager::OnDisable() {
    news.Cancel();
    choice.Discard();
    leavesOnceApplied = false;
    // AsksFirst holds a bare this, so the screen must not keep it once the page is closed.
    Object().GetComponent<MenuScreen>()->AsksFirst = nullptr;
}

const TalentTreeCharacterNodeManager* TalentTreeManager::Tree() const {
    const CharacterAssetConfig* assets = character ? character->CharacterAssetConfig() : nullptr;
    return assets ? assets->talentTree.Get() : nullptr;
}

const TalentTreeNodeDrawer* TalentTreeManager::FindNode(std::string_view guid) const {
    return Tree() ? Tree()->FindNode(guid) : nullptr;
}

// Needs an entry in groups for the group of each talent, as the result of the search is
// dereferenced as it is.
const TalentTreeManagerTypeConfiguration& TalentTreeManager::GroupOf(const TalentTreeNodeDrawer& node) const {
    return *std::ranges::find(groups, node.Group(), &TalentTreeManagerTypeConfiguration::Group);
}

std::string TalentTreeManager::NameOf(const TalentTreeNodeDrawer& node) const {
    return node.Empowerment.Enabled() ? node.Empowerment.GetEmpowermentName(*character, node.Group())
                                      : LocalizationManager::GetLocalizedValue(node.Name, node.Name);
}

// The icon of a power comes first, then the talent's own, then that of its group. The result
// refers into the node or into groups, so it lasts no longer than they do.
const Ref<Sprite>& TalentTreeManager::IconOf(const TalentTreeNodeDrawer& node) const {
    if (node.Empowerment.Icon) return node.Empowerment.Icon;
    return node.Icon ? node.Icon : GroupOf(node).Icon;
}

sim::PlayerAttributes TalentTreeManager::TalentAttributes() const {
    return character->Growth().PointsOfTalents(choice.Claimed().Claims());
}

sim::PlayerAttributes TalentTreeManager::PlayerAttributes() const {
    return character->GetLevelAndStarsAttributes(false) + TalentAttributes();
}

// --- Claims ---

void TalentTreeManager::ClaimNode(const TalentTreeNodeDrawer& node) {
    if (!choice.Claim(node)) return;
    // Both are read after the claim has gone through. Of a talent with three steps, the first two
    // claims play partiallyUnlockAudio, and the third plays unlockAudio or, if a power comes with
    // it, empowermentUnlockAudio.
    const bool isComplete = choice.Claimed().IsFullyUnlocked(node), bringsPower = node.Empowerment.Enabled();
    const std::string& sound = !isComplete ? partiallyUnlockAudio : bringsPower ? empowermentUnlockAudio : unlockAudio;
    if (!sound.empty()) VorlanManager::PlayAudio(sound, this);
    // This has to come before Show, whose ChoiceChanged lets listeners look into newPowers.
    // CharacterInventoryEmpowerments celebrates a group only once its greatest power is applied,
    // so the entry waits here after the claim.
    if (isComplete && bringsPower) newPowers.insert(node.Group());
    Show();
    createdNodes[node.Guid]->nodeEffectHelper->ShowEffect(isComplete);
    CharacterInventory::Instance()->Flourish();
}

void TalentTreeManager::UnclaimNode(const TalentTreeNodeDrawer& node) {
    if (choice.Unclaim(node)) Show();
}

// --- The picture ---

void TalentTreeManager::Draw() {
    createdNodes.clear();
    lines.clear();
    if (!Tree()) return;
    for (const TalentTreeManagerTypeConfiguration& group : groups) {
        for (SceneObject* old : group.nodeWrapper->Children()) Destroy(old);
        const std::vector<TalentTreeNodeDrawer>& nodes = Tree()->GetNodesByType(group.Group)->Nodes;
        // Both ends come from the same group, so a link to a talent outside it draws nothing. A
        // guid listed twice still gives one line, while two talents that list each other give two.
        for (const TalentTreeNodeDrawer& from : nodes)
            for (const TalentTreeNodeDrawer& to : nodes)
                if (std::ranges::count(from.LinkedNodes, to.Guid) > 0) DrawLine(*group.nodeWrapper, from, to);
        for (const TalentTreeNodeDrawer& node : nodes) {
            const Ref<TalentTreeNodeElement>& look = node.Type == TalentTreeNodeType::Large    ? largeNode
                                                     : node.Type == TalentTreeNodeType::Medium ? mediumNode
                                                                                               : smallNode;
            TalentTreeNodeElement& element = Instantiate(*look, group.nodeWrapper.Get());
            element.Guid = element.Object().name = node.Guid;
            element.Object().GetRectangle()->anchoredPosition = glm::vec3(node.Position, 0);
            element.icon->sprite = IconOf(node);
            element.nodeName->text = NameOf(node);
            element.Object().SetActive(true);
            createdNodes[node.Guid] = element;
        }
    }
    Show();
}

// The copy is put halfway between both ends, made as long as their distance and turned to their
// direction. From (0, 0) to (30, 40) it is put at (15, 20), with length 50 and turned by about 53
// degrees. This needs a template that lies along x with its pivot in the middle; its height stays
// as authored.
void TalentTreeManager::DrawLine(
    SceneObject& wrapper, const TalentTreeNodeDrawer& from, const TalentTreeNodeDrawer& to) {
    SceneObject& line = Instantiate(*lineRenderer, &wrapper);
    const glm::vec2 way = to.Position - from.Position;
    line.GetRectangle()->anchoredPosition = glm::vec3((from.Position + to.Position) * 0.5f, 0);
    line.GetRectangle()->sizeDelta.x = glm::length(way);
    line.transform.SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    line.SetActive(true);
    lines.push_back({line.GetComponent<Plate>(), from.Guid, to.Guid});
}

void TalentTreeManager::Show() {
    if (!Tree()) return;
    for (const auto& [guid, element] : createdNodes)
        if (element) element->Show(choice, GroupOf(*FindNode(guid)).look);
    for (const Line& line : lines) {
        const TalentTreeNodeDrawer &from = *FindNode(line.from), &to = *FindNode(line.to);
        // A line stays night until its from talent is complete. With from at 3/3 and to at 1/3 it
        // is gold if to can be claimed, and it takes the look of the group only when to is at 3/3
        // as well.
        const bool isBegun = choice.Claimed().IsFullyUnlocked(from);
        const bool isClaimed = isBegun && choice.Claimed().IsFullyUnlocked(to);
        const bool isOpen = isBegun && choice.GetStateType(to) == TalentTreeNodeStateType::CanClaim;
        const DeckColours& colours = Deck::ColoursOf(isClaimed ? GroupOf(from).look : isOpen ? "gold" : "night");
        if (line.plate) line.plate->colour = line.plate->bottomColour = colours.top;
    }
    for (const TalentTreeManagerTypeConfiguration& group : groups) {
        const bool isActive = std::ranges::any_of(Tree()->GetNodesByType(group.Group)->Nodes,
            [this](const TalentTreeNodeDrawer& node) { return GetClaimedCount(node) > 0; });
        if (group.TreeActiveImage) group.TreeActiveImage->isGrey = !isActive;
    }
    LeadKeysToNext();
    SetText(pointsLeftText, std::to_string(choice.TokensLeft()));
    SetText(pointsOnTab, std::to_string(choice.TokensLeft()));
    if (tab) tab->unread.ShowUnreadIcon(choice.TokensLeft() > 0);
    SetShown(pointsLeftWrapper, choice.TokensLeft() > 0);
    SetShown(pointsLeftHint, choice.TokensLeft() > 0);
    SetShown(noPointsLeftHint, choice.TokensLeft() == 0);
    ChoiceChanged.Call();
}

// The tree grows from below: its top is the last thing that anybody claims.
void TalentTreeManager::LeadKeysToNext() {
    if (!tab) return;
    // Cleared first, so the keys don't lead to a talent that can't be claimed any more. The loops
    // keep the first hit in the order of groups and then of nodes; without one it stays null.
    tab->neighbours.down = nullptr;
    for (const TalentTreeManagerTypeConfiguration& group : groups)
        for (const TalentTreeNodeDrawer& node : Tree()->GetNodesByType(group.Group)->Nodes)
            if (!tab->neighbours.down && choice.GetStateType(node) == TalentTreeNodeStateType::CanClaim)
                tab->neighbours.down = createdNodes[node.Guid]->Object().GetComponent<Selectable>();
}

void TalentTreeManager::OnFrame() {
    SetShown(applyButton, choice.HasChanges());
    SetShown(readyButton, !choice.HasChanges());
    SetShown(resetButton, choice.Applied().HasAnyClaimedNode());
    const int price = PlayFabCloudScriptManager::Instance()->resetSkillTreeAmountRequired;
    if (resetButtonPopup) resetButtonPopup->interactable = PlayFabAccount::Instance().SilverCoins() >= price;
}

// --- The end of a visit ---

bool TalentTreeManager::AsksBeforeLeaving(std::function<void()> goOn) {
    if (!choice.HasChanges()) return false;
    leave = std::move(goOn);
    backButtonPopup->SetActive(true);
    return true;
}

void TalentTreeManager::OnBackApproved() {
    SetShown(backButtonPopup, false);
    // Discarded before leaving, so that another AsksBeforeLeaving on the way out finds no changes
    // and doesn't ask again.
    choice.Discard();
    // Emptied before it is called, so that a question asked on the way out can store its own. An
    // empty std::function throws when called, so AsksBeforeLeaving must have filled it.
    std::exchange(leave, {})();
}

void TalentTreeManager::OnApplyAndLeave() {
    // Without changes OnApply sends nothing, so the flag has to stay false, or a later apply would
    // lead the player off the page. It is set before the call because the answer reads it.
    leavesOnceApplied = choice.HasChanges();
    OnApply();
}

// --- The service ---

void TalentTreeManager::OnApply() {
    // The mask doubles as a lock: as long as it is up, neither another apply nor a reset starts.
    if (!choice.HasChanges() || loadMask->IsActive()) return;
    loadMask->SetActive(true);
    character->CharacterInstance()->Apply(
        choice.Claimed(), [self = Ref(this), fighter = character](ChangeOutcome outcome) {
            if (!self) return;
            if (outcome == ChangeOutcome::Made) self->OnApplied(*fighter);
            else self->Fail(*fighter, outcome, "talents");
        });
}

// While the question is still open there is nothing to lose any more.
void TalentTreeManager::OnApplied(const CharacterConfig& fighter) {
    // The points are spent whichever fighter the page shows by now, so the tutorial hears of it
    // before that is checked.
    if (TutorialManager* tutorial = TutorialManager::Instance())
        tutorial->CheckTutorialStepExecuted(TutorialUIStepResult::UseTalentPoint);
    if (character != &fighter) return;  // he has turned to another one
    loadMask->SetActive(false);
    // The exchange stands first so that the flag is put back even if the open question alone is
    // reason enough to leave.
    const bool isLeaving = std::exchange(leavesOnceApplied, false) || backButtonPopup->IsActive();
    if (isLeaving && IsActiveAndEnabled()) OnBackApproved();
}

// Shared by apply and reset. The choice goes back to the applied claims even if the page is
// hidden; only repainting and messages need it open. An Unknown outcome is shown by the page with
// the name of the change, any other opens errorPanel.
void TalentTreeManager::Fail(const CharacterConfig& fighter, ChangeOutcome outcome, const std::string& change) {
    if (character != &fighter) return;
    loadMask->SetActive(false);
    choice.Discard();
    leavesOnceApplied = false;
    SetShown(backButtonPopup, false);
    if (!IsActiveAndEnabled()) return;
    Show();
    if (outcome == ChangeOutcome::Unknown) CharacterInventory::Instance()->ShowUnanswered(change);
    else SetShown(errorPanel, true);
}

void TalentTreeManager::OnResetTalentTree() {
    const std::shared_ptr<CharacterResultWrapper> record = character->CharacterInstance();
    if (!record->CharacterResult || loadMask->IsActive()) return;
    loadMask->SetActive(true);
    record->ResetTalents([self = Ref(this), fighter = character](ChangeOutcome outcome) {
        if (!self) return;
        if (outcome != ChangeOutcome::Made) return self->Fail(*fighter, outcome, "reset");
        if (self->character == fighter) {
            self->Begin();
            self->Show();
        }
        // The reset has its price, so the mask stays up until the inventory has been fetched too,
        // whatever its bool says.
        PlayFabManager::Instance()->GetUserInventory(
            [self, fighter](bool) {
                if (self && self->character == fighter) self->loadMask->SetActive(false);
            },
            true);
    });
}

}  // namespace vorlan
