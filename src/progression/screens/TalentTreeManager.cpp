/*
 * Lets the player plan talents for the fighter whose page is open, and sends the plan to the
 * service. Two trees carry the state: saved is what counts as applied, edited is the plan, and
 * clicks on talents touch only the latter. Draw builds the nodes and lines once per visit; Show
 * repaints them after each claim or unclaim. A request keeps loadMask active, which holds back a
 * second one, and its callbacks may arrive when this component is already gone.
 */
#include "progression/screens/TalentTreeManager.h"

#include "app/OptionalParts.h"
#include "app/VorlanManager.h"
#include "backend/PlayFabCloudScriptManager.h"
#include "backend/PlayFabManager.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/Rectangle.h"
#include "progression/screens/CharacterInventory.h"
#include "progression/screens/TalentTreeNodeUpgradePopup.h"
#include "ui/SharedScreenManager.h"
#include "ui/menu/tutorial/TutorialManager.h"

#include <algorithm>
#include <cmath>
#include <set>

namespace vorlan {

VORLAN_COMPONENT(TalentTreeManager, Component,
    (attributesMlsPrefix, pointsLeftWrapper, pointsLeftText, upgradePopup, applyButton, resetButton, resetButtonPopup,
        resetButtonPriceText, loadMask, errorPanel, backButtonPopup, lineRenderer, smallNode, largeNode, groups, pages,
        pageAfterApply, unlockAudio, partiallyUnlockAudio, empowermentUnlockAudio),
    (OnApply, OnBackApproved, OnResetTalentTree))

TalentTreeManager* TalentTreeManager::Instance() {
    const CharacterInventory* page = CharacterInventory::Instance();
    // The manager sits on the same object as the inventory page and is found through it, so there
    // is none while there is no page.
    return page ? page->Object().GetComponent<TalentTreeManager>() : nullptr;
}

// --- The fighter of the page ---

void TalentTreeManager::OnEnable() {
    // The page must have its CurrentConfig before this is enabled. The fighter stays fixed until
    // the next OnEnable, and all that follows works on him.
    character = CharacterInventory::Instance()->CurrentConfig;
    saved = edited = character->CharacterInstance()->GetCharacterTitleData(false).TalentTree;
    // The event tells of other fighters too, hence the comparison. The callback holds a bare this,
    // so OnDisable has to cancel it.
    news = PlayFabManager::Instance()->OnCharacterDataRetrievedFromServer.Add([this](CharacterResultWrapper& changed) {
        if (changed.CharacterConfig() == character.Get()) OnCharacterData();
    });
    SetText(resetButtonPriceText, std::to_string(PlayFabCloudScriptManager::Instance()->resetSkillTreeAmountRequired));
    Draw();
}

void TalentTreeManager::OnDisable() {
    news.Cancel();
    // A plan that wasn't applied ends with the visit.
    edited = saved;
    Object().GetComponent<MenuScreen>()->questionBeforeBack = nullptr;
}

// The player's plan outlives news, as long as he can still pay for it.
void TalentTreeManager::OnCharacterData() {
    // Has to be asked before saved is replaced: AnyChangesMade compares with saved, so afterwards
    // the news itself would look like a plan of the player.
    const bool hasPlan = AnyChangesMade();
    saved = character->CharacterInstance()->TitleData.TalentTree;
    // With 6 tokens earned a plan that uses 6 is kept, one that uses 7 gives way to the saved
    // tree.
    if (!hasPlan || edited.ClaimedNodesTokensUsed() > character->TalentTreeTotalTokensEarned()) edited = saved;
    Show();
}

const TalentTreeCharacterNodeManager* TalentTreeManager::Tree() const {
    const CharacterAssetConfig* assets = character ? character->CharacterAssetConfig() : nullptr;
    return assets ? assets->talentTree.Get() : nullptr;
}

const TalentTreeNodeDrawer* TalentTreeManager::FindNode(std::string_view guid) const {
    return Tree() ? Tree()->FindNode(guid) : nullptr;
}

const TalentTreeManagerTypeConfiguration& TalentTreeManager::GroupOf(const TalentTreeNodeDrawer& node) const {
    // The result of the search is used unchecked, so groups needs an entry for every group that
    // occurs in a tree.
    return *std::ranges::find(groups, node.Group(), &TalentTreeManagerTypeConfiguration::Group);
}

int TalentTreeManager::TokensLeft() const {
    // Never negative: 5 earned and 7 used gives 0.
    return std::max(0, character->TalentTreeTotalTokensEarned() - edited.ClaimedNodesTokensUsed());
}

static std::map<std::string, int> CountsOf(const CharacterTitleDataTalentTree& tree) {
    std::map<std::string, int> counts;
    if (!tree.ClaimedNodes) return counts;
    // Entries with a count of 0 are left out, so a talent that was claimed and given back equals
    // one never touched. The map also makes the order of claiming irrelevant.
    for (const auto& node : *tree.ClaimedNodes)
        if (node.TotalUnlockedCount > 0) counts[node.Guid] = node.TotalUnlockedCount;
    return counts;
}

bool TalentTreeManager::AnyChangesMade() const { return CountsOf(edited) != CountsOf(saved); }

// --- What can be claimed ---

static bool AreLinked(const TalentTreeNodeDrawer& from, const TalentTreeNodeDrawer& to) {
    // Looks in one direction only, at the links that from lists itself. Who wants to know whether
    // two talents are neighbours has to ask both ways.
    return std::ranges::count(from.LinkedNodes, to.Guid) > 0;
}

// The first talent of a group is open to everybody, each other one through a neighbour that is claimed.
TalentTreeNodeStateType TalentTreeManager::GetStateType(const TalentTreeNodeDrawer& node) const {
    if (edited.IsFullyUnlocked(node)) return TalentTreeNodeStateType::Claimed;
    const std::vector<TalentTreeNodeDrawer>& all = Tree()->GetNodesByType(node.Group())->Nodes;
    // The first talent is recognised by its address, so node must be the one inside the tree and
    // not a copy. A neighbour opens the way only when it is fully unlocked; some of its steps
    // aren't enough.
    const bool isReached = &node == &all.front() || std::ranges::any_of(all, [&](const TalentTreeNodeDrawer& other) {
        return (AreLinked(node, other) || AreLinked(other, node)) && edited.IsFullyUnlocked(other);
    });
    // Without tokens nothing can be claimed, not even the next step of a talent begun earlier.
    return isReached && TokensLeft() > 0 ? TalentTreeNodeStateType::CanClaim : TalentTreeNodeStateType::CannotClaim;
}

// Only what isn't applied yet, and what nothing else hangs on: every other talent with a step must still be reached from
// the first one.
bool TalentTreeManager::CanUnclaim(const TalentTreeNodeDrawer& node) const {
    // One applied step protects the whole talent: with 1 saved and 2 in the plan, the second can't
    // be taken back here either.
    if (edited.GetClaimedCount(node.Guid) == 0 || saved.GetClaimedCount(node.Guid) > 0) return false;
    const std::vector<TalentTreeNodeDrawer>& all = Tree()->GetNodesByType(node.Group())->Nodes;
    std::set<const TalentTreeNodeDrawer*> reached;
    // Walks the group from its first talent as if node were no longer claimed. In a chain A, B, C,
    // all unlocked, the test of B reaches A and B but not C, so B has to stay; the test of C
    // reaches all three, so C may go.
    std::vector<const TalentTreeNodeDrawer*> toVisit{&all.front()};
    while (!toVisit.empty()) {
        const TalentTreeNodeDrawer* next = toVisit.back();
        toVisit.pop_back();
        // The insertion comes first, so that a talent where the walk stops still counts as
        // reached. It also ends the walk on circular links, as no talent is expanded twice.
        if (!reached.insert(next).second || next == &node || !edited.IsFullyUnlocked(*next)) continue;
        for (const TalentTreeNodeDrawer& other : all)
            if (AreLinked(*next, other) || AreLinked(other, *next)) toVisit.push_back(&other);
    }
    // Talents without a step don't matter, and node itself is exempt because it is the one to go.
    return std::ranges::all_of(all, [&](const TalentTreeNodeDrawer& other) {
        return &other == &node || edited.GetClaimedCount(other.Guid) == 0 || reached.contains(&other);
    });
}

void TalentTreeManager::ClaimNode(const TalentTreeNodeDrawer& node) {
    if (GetStateType(node) != TalentTreeNodeStateType::CanClaim) return;
    const bool isFull = edited.ClaimNode(node);
    // A talent that still lacks steps has its own sound, whatever it holds; only the step that
    // completes it tells an empowerment from an ordinary talent.
    const std::string& sound = !isFull                      ? partiallyUnlockAudio
                               : node.Empowerment.Enabled() ? empowermentUnlockAudio
                                                            : unlockAudio;
    if (!sound.empty()) VorlanManager::PlayAudio(sound, this);
    Show();
    // Draw must have made the element for this guid. The effect comes after Show, when the element
    // already has its new state.
    createdNodes[node.Guid]->ShowEffect();
}

void TalentTreeManager::UnclaimNode(const TalentTreeNodeDrawer& node) {
    if (!CanUnclaim(node)) return;
    edited.UnclaimNode(node);
    Show();
}

// --- The picture ---

void TalentTreeManager::Draw() {
    createdNodes.clear();
    lines.clear();
    if (!Tree()) return;
    for (const TalentTreeManagerTypeConfiguration& group : groups) {
        for (SceneObject* old : group.nodeWrapper->Children()) Destroy(old);
        const std::vector<TalentTreeNodeDrawer>& nodes = Tree()->GetNodesByType(group.Group)->Nodes;
        // Each listed link gives one line in its own direction. Show depends on that direction
        // when it looks for lines that lead to something claimable.
        for (const TalentTreeNodeDrawer& from : nodes)
            for (const TalentTreeNodeDrawer& to : nodes)
                if (AreLinked(from, to)) DrawLine(*group.nodeWrapper, from, to);
        for (const TalentTreeNodeDrawer& node : nodes) {
            TalentTreeNodeElement& element =
                Instantiate(node.Type == TalentTreeNodeType::Large ? *largeNode : *smallNode, group.nodeWrapper.Get());
            // The guid ties the element to its talent: Show finds the node again by the key under
            // which the element is kept.
            element.Guid = element.Object().name = node.Guid;
            element.Object().GetRectangle()->anchoredPosition = glm::vec3(node.Position, 0);
            element.icon->sprite = node.Icon ? node.Icon : group.Icon;
            element.Object().SetActive(true);
            createdNodes[node.Guid] = element;
        }
    }
    Show();
}

void TalentTreeManager::DrawLine(
    SceneObject& wrapper, const TalentTreeNodeDrawer& from, const TalentTreeNodeDrawer& to) {
    SceneObject& line = Instantiate(*lineRenderer, &wrapper);
    // The line is laid by its middle, length and angle. From (0, 0) to (30, 40) it is centred on
    // (15, 20), 50 long and turned by about 53 degrees.
    const glm::vec2 way = to.Position - from.Position;
    line.GetRectangle()->anchoredPosition = glm::vec3((from.Position + to.Position) * 0.5f, 0);
    line.GetRectangle()->sizeDelta.x = glm::length(way);
    line.transform.SetLocalEuler({0, 0, glm::degrees(std::atan2(way.y, way.x))});
    line.SetActive(true);
    lines.push_back({line.GetComponent<Plate>(), from.Guid, to.Guid});
}

void TalentTreeManager::Show() {
    if (!Tree()) return;
    for (const auto& [guid, element] : createdNodes) {
        const TalentTreeNodeDrawer& node = *FindNode(guid);
        if (element) element->Show(GetStateType(node), GetClaimedCount(node), GroupOf(node).look);
    }
    for (const Line& line : lines) {
        const TalentTreeNodeDrawer &from = *FindNode(line.from), &to = *FindNode(line.to);
        // A line has the colour of its group when both ends are unlocked, gold when it leads from
        // an unlocked talent to a claimable one, and night otherwise. When the tokens run out no
        // line is gold, since GetStateType then reports nothing as claimable.
        const bool isClaimed = edited.IsFullyUnlocked(from) && edited.IsFullyUnlocked(to);
        const bool isOpen = edited.IsFullyUnlocked(from) && GetStateType(to) == TalentTreeNodeStateType::CanClaim;
        const DeckColours& colours = Deck::ColoursOf(isClaimed ? GroupOf(from).look : isOpen ? "gold" : "night");
        if (line.plate) line.plate->colour = line.plate->bottomColour = colours.top;
    }
    for (const TalentTreeManagerTypeConfiguration& group : groups) {
        const bool isActive = std::ranges::any_of(Tree()->GetNodesByType(group.Group)->Nodes,
            [this](const TalentTreeNodeDrawer& node) { return GetClaimedCount(node) > 0; });
        if (group.TreeActiveImage) group.TreeActiveImage->isGrey = !isActive;
    }
    SetText(pointsLeftText, std::to_string(TokensLeft()));
    SetShown(pointsLeftWrapper, TokensLeft() > 0);
}

void TalentTreeManager::OnFrame() {
    const bool hasPlan = AnyChangesMade();
    SetShown(applyButton, hasPlan);
    // Goes by the saved tree: a plan alone gives nothing to reset at the service.
    SetShown(resetButton, saved.HasAnyClaimedNode());
    const int price = PlayFabCloudScriptManager::Instance()->resetSkillTreeAmountRequired;
    if (resetButtonPopup) resetButtonPopup->interactable = PlayFabAccount::Instance().SilverCoins() >= price;
    // Set anew in each frame, so the question disappears as soon as the player has taken his plan
    // back by hand. OnDisable clears it, because this no longer runs then.
    Object().GetComponent<MenuScreen>()->questionBeforeBack = hasPlan ? backButtonPopup : nullptr;
}

// --- The service ---

// The service refuses a plan that costs more than was earned.
void TalentTreeManager::OnApply() {
    const std::shared_ptr<CharacterResultWrapper> record = character->CharacterInstance();
    if (!AnyChangesMade() || loadMask->IsActive()) return;
    // Without retrieved data there is nothing to build the update on; Fail also drops the plan.
    if (!record->TitleData.dataRetrieved) return Fail();
    loadMask->SetActive(true);
    // The plan goes into a copy, so the record keeps the old tree if the service refuses.
    CharacterTitleData plan = record->TitleData;
    plan.TalentTree = edited;
    plan.UpdateProfileData(
        [self = Ref(this), record, applied = edited] {
            // The record is shared with the callback and gets the applied tree even when the
            // screen is gone. It has to hold that tree before its listeners are told.
            record->TitleData.TalentTree = applied;
            if (self) self->OnApplied(applied);
            record->InvokeOnCharacterDataRetrievedCallback();
        },
        [self = Ref(this)](const accounts::Error&) {
            if (self) self->Fail();
        });
}

void TalentTreeManager::OnApplied(const CharacterTitleDataTalentTree& applied) {
    CharacterInventory& page = *CharacterInventory::Instance();
    for (const TalentTreeManagerTypeConfiguration& group : groups) {
        // Compares with saved to find empowerments that are new, so saved may only be replaced
        // after this loop.
        const auto* power = applied.GetHighestUnlockedEmpowerment(*character, group.Group);
        if (power && power != saved.GetHighestUnlockedEmpowerment(*character, group.Group))
            page.UnlockedTalentTreeEmpowerments.push_back(group.Group);
    }
    saved = applied;
    loadMask->SetActive(false);
    if (TutorialManager* tutorial = TutorialManager::Instance())
        tutorial->CheckTutorialStepExecuted(TutorialUIStepResult::UseTalentPoint);
    // The answer can come after the player has left the page; then the tabs stay as they are.
    if (pages && IsActiveAndEnabled()) pages->SetActiveTab(pageAfterApply);
}

void TalentTreeManager::Fail() {
    loadMask->SetActive(false);
    edited = saved;
    Show();
    SetShown(errorPanel, true);
}

void TalentTreeManager::OnBackApproved() {
    SetShown(backButtonPopup, false);
    edited = saved;
    SharedScreenManager::Instance()->OnBack();
}

void TalentTreeManager::OnResetTalentTree() {
    const std::shared_ptr<CharacterResultWrapper> record = character->CharacterInstance();
    // The request needs the id in CharacterResult, and must not overlap with one that is still
    // running.
    if (!record->CharacterResult || loadMask->IsActive()) return;
    loadMask->SetActive(true);
    PlayFabCloudScriptManager::Instance()->ResetTalentTree(
        {record->CharacterResult->CharacterId, record->DataVersion},
        [self = Ref(this), record](const accounts::ResetTalentTreeResult& result) {
            // An answer that arrived can still be a refusal, so it is handled like an error.
            if (!result.Success) {
                LogError(
                    "Error while processing result: {0}, Message: {1}", EnumName(result.ErrorDetail), result.Message);
                if (self) self->Fail();
                return;
            }
            record->UpdateLocalCharacterTitleData(result.CharacterData);
            // Without a plan OnCharacterData takes over the reset tree when it hears the news; a
            // plan that is still affordable would otherwise outlive the reset.
            if (self) self->edited = self->saved;
            record->InvokeOnCharacterDataRetrievedCallback();
            // The mask stays until the inventory has been fetched again, and goes whether or not
            // that succeeded.
            PlayFabManager::Instance()->GetUserInventory(
                [self](bool) {
                    if (self) self->loadMask->SetActive(false);
                },
                true);
        },
        [self = Ref(this)](const accounts::Error& error) {
            LogError("Error while resetting talent tree: {0}", error.Message);
            if (self) self->Fail();
        });
}

}  // namespace vorlan
