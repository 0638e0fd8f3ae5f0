/*
 * Checks how raised events reach their subscribers and how event objects are reused. The tests
 * raise through a frame's `Events` or take an event straight from its class, call `Raise` by hand
 * and compare what the handlers noted. `TakeEvents` hands over the newest event, and `Tail` leads
 * to the one before it. Each test releases the events it took.
 */
#include "sim/frame/Frame.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace vorlan::sim {
namespace {

TEST(Events, ReachSubscribersOfTheirBasesFirst) {
    Frame frame(std::make_shared<SimFrameContext>());
    std::vector<std::string> heard;
    auto any = EventCharacterEvent::OnRaised.Add([&](const EventCharacterEvent& event) {
        heard.push_back("character " + std::to_string(event.Character._index));
    });
    // Declared before it is assigned, since the handler captures it by reference to cancel itself
    // during its first call.
    Subscription modified;
    modified = EventCharacterModifiedBase::OnRaised.Add([&](const EventCharacterModifiedBase&) {
        heard.push_back("modified");
        modified.Cancel();
    });
    auto size = EventCharacterSizeModified::OnRaised.Add([&](const EventCharacterSizeModified& event) {
        heard.push_back("size " + std::to_string(event.newSize.ToInt()));
    });

    frame.Events.CharacterSizeModified({4, 2}, 3);
    frame.Events.CharacterSizeModified({5, 2}, 2);
    SimEventBase* newest = frame.TakeEvents();
    // Oldest first: `Tail` is the event of character 4, `newest` that of character 5. "modified"
    // is heard just once, as its handler has cancelled itself by the second event.
    newest->Tail->Raise(nullptr);
    newest->Raise(nullptr);
    EXPECT_THAT(heard, testing::ElementsAre("character 4", "modified", "size 3", "character 5", "size 2"));
    newest->Tail->Release();
    newest->Release();
}

TEST(Events, AreKnownAgainByTheirPayload) {
    Frame frame(std::make_shared<SimFrameContext>());
    frame.Events.CharacterBlocked({1, 2}, 1);
    SimEventBase* event = frame.TakeEvents();
    // Read before the release, since the same object carries another payload afterwards.
    int32_t hash = event->GetHashCode();
    event->Release();

    frame.Events.CharacterBlocked({1, 2}, -1);
    SimEventBase* other = frame.TakeEvents();
    EXPECT_EQ(other, event);  // from the pool
    EXPECT_NE(other->GetHashCode(), hash);
    other->Release();

    frame.Events.CharacterBlocked({1, 2}, 1);
    EXPECT_EQ((other = frame.TakeEvents())->GetHashCode(), hash);
    other->Release();
}

TEST(Events, CanBeHeardAlsoWhereNothingInTheGameRaisesThem) {
    std::vector<std::string> heard;
    auto effect = EventGlobalEffectBase::OnRaised.Add([&](const EventGlobalEffectBase& event) {
        heard.push_back("effect at " + std::to_string(event.Position.X.ToInt()));
    });
    auto end = EventGlobalEffectExit::OnRaised.Add([&](const EventGlobalEffectExit&) { heard.push_back("its end"); });
    auto turn = EventCharacterTurn::OnRaised.Add([&](const EventCharacterTurn&) { heard.push_back("a turn"); });
    auto* ended = EventGlobalEffectExit::Take();
    ended->Position = {3, 0};
    for (SimEventBase* event :
        {static_cast<SimEventBase*>(ended), static_cast<SimEventBase*>(EventCharacterTurn::Take())}) {
        // A null frame will do here, as the handlers read nothing but the event.
        event->Raise(nullptr);
        event->Release();
    }
    EXPECT_THAT(heard, testing::ElementsAre("effect at 3", "its end", "a turn"));
}

}  // namespace
}  // namespace vorlan::sim
