/*
 * Switches between pages by their toggles. The overloads of SetActiveTab lead to a toggle, whose
 * change comes back through the listener from GetTabs to OnChange. There Activate checks the page,
 * slides it in and notes the indices; after that the other toggles go off and OnTabChange is told.
 * Shoulder buttons, the slide show and other code all take this path. GetTabs has to run before
 * toggles is used, and SetActiveTab calls it itself, as a tab may be asked for before OnStart.
 */
#include "ui/TabPanel.h"

#include "app/VorlanManager.h"
#include "base/Log.h"
#include "engine/controls/EventSystem.h"
#include "engine/devices/InputMap.h"
#include "engine/objects/AuthoredType.h"
#include "engine/objects/FrameTime.h"
#include "ui/AutoShowSceneObjects.h"
#include "ui/MenuManager.h"

#include <algorithm>

namespace vorlan {

VORLAN_COMPONENT(TabPanel, Component,
    (tabs, onEnableAlwaysSetToInitialIndex, currentIndex, header, OnTabChange, tween, slideShow,
        skipOnEnableSetActiveTab),
    (MoveTabBack, OnShowNextTab, OnShowPreviousTab))

void TabPanel::OnStart() {
    // Taken before GetTabs, which may move currentIndex to a tab that is already on.
    initialIndex = currentIndex;
    GetTabs();
}

void TabPanel::OnEnable() {
    if (!skipOnEnableSetActiveTab) {
        StartRoutine([this]() -> Routine {
            co_await WaitForFrames(2);
            // The index is read after the wait, so a tab chosen in the meantime counts.
            SetActiveTab(onEnableAlwaysSetToInitialIndex ? initialIndex : currentIndex);
        });
    }
    slideShow.Start(*this, [this] { OnShowNextTab(); });
}

void TabPanel::GetTabs() {
    // A second collection would subscribe to each toggle twice.
    if (!tabs || !toggles.empty()) return;
    for (VorlanToggle* toggle : tabs->Object().GetComponentsInChildren<VorlanToggle>(true)) {
        // The index is taken before the toggle is appended, so it is the place the toggle gets: 0
        // for the first.
        changes.push_back(toggle->onValueChanged.Add([this, index = int(toggles.size())](bool isOn) {
            if (isOn) OnChange(index);
        }));
        if (toggle->isOn) currentIndex = int(toggles.size());  // somebody may have led here before this page began
        toggles.emplace_back(*toggle);
    }
}

// Whoever comes back to a page goes on with what he has left there.
static bool IsSelectionOn(const TabContainer* page) {
    const Selectable* selected = EventSystem::Current().Selected();
    return page && selected && selected->Object().IsInside(page->Object());
}

void TabPanel::SetActiveTab(int index) {
    GetTabs();
    // A negative index becomes a huge size_t, so one comparison catches both ends.
    if (size_t(index) >= toggles.size() || !toggles[size_t(index)]) return;
    VorlanToggle& toggle = *toggles[size_t(index)];
    if (toggle.isOn) Activate(index);  // it won't tell of a change
    // A page that is on and holds the selection is left alone; otherwise the toggle is invoked,
    // even if it is on already.
    if (!toggle.isOn || !IsSelectionOn(toggle.linkedContainer.Get())) SetActiveTab(&toggle);
}

void TabPanel::SetActiveTab(VorlanToggle* toggle) {
    GetTabs();
    if (toggle) toggle->InvokeOnToggle();
}

void TabPanel::SetActiveTab(TabContainer* container) {
    if (container) SetActiveTab(container->linkedToggle.Get());
}

void TabPanel::SetActiveTab(SceneObject* tab) {
    auto* toggle = tab ? tab->GetComponent<VorlanToggle>() : nullptr;
    auto* container = tab ? tab->GetComponent<TabContainer>() : nullptr;
    // A toggle with a page goes before a container with a tab. Null, or an object with neither,
    // ends in the warning.
    if (toggle && toggle->linkedContainer) return SetActiveTab(toggle);
    if (container && container->linkedToggle) return SetActiveTab(container);
    LogWarning("Unable to Set the Active tab when doesnt contain a TabContainer or VorlanToggle");
}

// Whoever turns a page before it is shown finds no tab in the group yet, which would switch the others off.
void TabPanel::OnChange(int newIndex) {
    if (!Activate(newIndex)) return;
    // The listener from GetTabs ignores a change to off, so this doesn't lead back here.
    for (const Ref<VorlanToggle>& other : toggles)
        if (other && other != toggles[size_t(newIndex)]) other->SetIsOn(false);
    OnTabChange.Invoke(newIndex);
}

// The caller has checked the index and its toggle. Both refusals come before the first change, so
// a false result means that this index was not taken over; RefuseTab may have activated another
// one by then.
bool TabPanel::Activate(int index) {
    VorlanToggle& toggle = *toggles[size_t(index)];
    TabContainer* container = toggle.linkedContainer.Get();
    if (!container) {
        LogError("Tab '{0}' has no linkedContainer assigned! This is required!", toggle.Object().name);
        return false;
    }
    if (container->NoInternetWhileRequired()) {
        RefuseTab(toggle);
        return false;
    }
    if (!toggle.isOn) ShowOnly(toggle);
    // Has to come before the indices change. From tab 2 to tab 0 it gets 0 and 2, and afterwards
    // previousIndex is 2.
    if (index != currentIndex) Slide(index, currentIndex);
    previousIndex = std::exchange(currentIndex, index);
    ActiveTab = container;
    if (header) header->text = container->headerText;
    // The waiting time begins anew, so a tab chosen by hand is shown for its full time.
    slideShow.lastSlideShowTime = Time().elapsed;
    return true;
}

void TabPanel::ShowOnly(VorlanToggle& toggle) {
    for (const Ref<VorlanToggle>& other : toggles)
        if (other) other->SetIsOn(other == &toggle, false);
}

void TabPanel::RefuseTab(VorlanToggle& toggle) {
    toggle.SetIsOn(false, false);
    ShowTabWithoutInternet();
    StartRoutine([]() -> Routine {
        co_await WaitForFrames(2);
        const VorlanManager* game = VorlanManager::Instance();
        if (game) MenuManager::ShowSceneObject(game->noInternetPopup.Get());
    });
}

void TabPanel::ShowTabWithoutInternet() {
    auto canShow = [](const Ref<VorlanToggle>& toggle) {
        return toggle && toggle->linkedContainer && !toggle->linkedContainer->NoInternetWhileRequired();
    };
    // Activate refuses a tab before writing it to currentIndex, so the current one is the page to
    // go back to. The previous one helps where the current one needs the internet itself. If no
    // tab can be shown, nothing happens.
    for (int index : {currentIndex, previousIndex})
        if (size_t(index) < toggles.size() && canShow(toggles[size_t(index)])) return SetActiveTab(index);
    const auto other = std::ranges::find_if(toggles, canShow);
    if (other != toggles.end()) SetActiveTab(int(other - toggles.begin()));
}

void TabPanel::OnShowNextTab() {
    GetTabs();
    if (!toggles.empty()) SetActiveTab((currentIndex + 1) % int(toggles.size()));
}

void TabPanel::OnShowPreviousTab() {
    GetTabs();
    const int count = int(toggles.size());
    // Adding count keeps the remainder from being negative: from 0 of 4 tabs it gives 3.
    if (count > 0) SetActiveTab((currentIndex + count - 1) % count);
}

// The buttons turn the outer pages where one page has tabs of its own.
VorlanToggle* TabPanel::Beside(int way) const {
    // The search begins at the parent, since from here it could find this panel itself.
    const SceneObject* parent = Object().Parent();
    if (parent && parent->GetComponentInParents<TabPanel>()) return nullptr;
    // Doesn't go round: a step below 0 becomes a huge size_t and ends the loop. Tabs that can't be
    // used are passed over, so from 1 with 2 locked the way 1 leads to 3.
    for (int i = currentIndex + way; size_t(i) < toggles.size(); i += way)
        if (toggles[size_t(i)] && toggles[size_t(i)]->IsInteractable()) return toggles[size_t(i)].Get();
    return nullptr;
}

void TabPanel::OnFrame() {
    InputMap& inputs = InputMap::Current();
    if (!inputs.IsReady()) return;
    const InputPlayer& everybody = inputs.Player(inputs.PlayerCount() - 1);
    for (const auto& [action, way] : {std::pair("PreviousTab", -1), {"NextTab", 1}}) {
        VorlanToggle* tab = everybody.WentDown(action) ? Beside(way) : nullptr;
        if (tab && EventSystem::CanReach(*tab)) SetActiveTab(tab);
    }
}

// Adds to where a page is put meanwhile, in place of setting it.
static void ComeFromTheSide(SceneObject& page, bool isRight) {
    constexpr float Way = 60, Duration = 0.2f;
    StopTweens(page, TweenKind::Move, true);
    // added is what this move has put on top so far. From the right, part 0 adds 60, part 0.5
    // takes 30 back, and part 1 takes the rest, so nothing remains.
    auto move = [rectangle = Ref(page.GetRectangle()), way = isRight ? Way : -Way, added = 0.0f](float part) mutable {
        const float next = way * (1 - part);
        rectangle->anchoredPosition.x += next - std::exchange(added, next);
    };
    // Has to run before the sequence copies move, so that the copy knows of the 60 already added.
    move(0);
    auto sequence = TweenSequence::New();
    sequence->ignoresTimeScale = true;
    sequence->Insert(0, {Duration, Ease::OutCubic, move, TweenKind::Move, page}).Play();
}

void TabPanel::Slide(int newIndex, int oldIndex) {
    TabContainer* in = toggles[size_t(newIndex)]->linkedContainer.Get();
    // A tab with a higher index comes from the right, one with a lower index from the left.
    if (!tween.Enabled()) return ComeFromTheSide(in->Object(), oldIndex < newIndex);
    MenuManager* menu = MenuManager::Instance();
    if (!menu || size_t(oldIndex) >= toggles.size() || !toggles[size_t(oldIndex)]) return;
    TabContainer* out = toggles[size_t(oldIndex)]->linkedContainer.Get();
    if (!in || !out) return;
    auto inSync = [](const TabContainer& tab) {
        return tab.autoShowSceneObjects ? tab.autoShowSceneObjects->sceneObjectsInSync
                                        : std::vector<Ref<SceneObject>>();
    };
    menu->TweenObjects(&in->Object(), &out->Object(), tween, oldIndex < newIndex, true, inSync(*in), inSync(*out));
}

}  // namespace vorlan
