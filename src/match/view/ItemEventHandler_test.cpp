/*
 * Plays matches and compares the place of item meshes with what the simulation says of the items:
 * beside each other when they share a place, in the hand of the holder, and back on their own view
 * when a holder goes. Pickups are sent to the simulation by signal and to the views by event, so a
 * test can leave one of them out.
 */
#include "match/view/ItemEventHandler.h"

#include "match/flow/GameManager.h"
#include "match/view/MatchSceneTest.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/ItemSpec.h"

#include <cmath>

namespace vorlan {
namespace {

// Makes an item as its spec describes, always at the same spot, so that items made together share
// a place.
static sim::Item& Drop(sim::Frame& frame, const char* name) {
    sim::Item& item = *frame.CreateItem();
    const auto* spec = sim::SimAssetDB::Find<sim::ItemSpec>(name);
    item.Fields = {.ItemSpec_ = spec, .DestroyConditions = spec->DestroyConditions};
    item.Template.Asset = sim::SimAssetDB::Find<sim::SimTemplateAsset>(spec->Template);
    item.Transform2D.Position = {0, 30};
    return item;
}

TEST_F(MatchSceneTest, ItemsInOnePlaceAreShownBesideEachOther) {
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    std::vector<const sim::Item*> items;
    for (const char* name : {"Bomb", "Heart", "Heart"}) items.push_back(&Drop(frame, name));
    // Time enough for the shift, which goes 4 units a second and needs 0.9 for the outer ones.
    Step(60);
    for (const sim::Item* a : items)
        for (const sim::Item* b : items) {
            const float way = ItemEventHandler::ShownPlaceOf(*a).x - ItemEventHandler::ShownPlaceOf(*b).x;
            // The views aim at 0.9, and the rest is tolerance.
            EXPECT_TRUE(a == b || std::abs(way) > 0.8f) << way;
        }
}

TEST_F(MatchSceneTest, AnItemOutlivesWhoeverHeldItBeforeTheNext) {
    auto frame = []() -> sim::Frame& { return static_cast<sim::Frame&>(GameManager::Game()->Current()); };
    const sim::EntityRefItem bomb = Drop(frame(), "Bomb").EntityRef();
    auto fighters = frame().GetAllCharacters().begin();
    // The declarators run in order, so next is the frame's first fighter and first its second.
    const sim::EntityRefCharacter next = (*fighters).EntityRef(), first = (*++fighters).EntityRef();
    Step(2);
    frame().Signals.OnItemPickup(bomb, first);
    sim::EventItemPickup pickup;
    pickup.Item = bomb;
    pickup.Character = first;
    // The signal has changed the simulation; this tells the view, which starts PickupItem.
    sim::EventItemPickup::OnRaised.Call(pickup);
    Step(3);
    const ItemEventHandler* shown = FindFirst<ItemEventHandler>();
    // Makes sure that the mesh did leave its view, or the rest would prove nothing.
    ASSERT_NE(shown->mesh->Parent(), &shown->Object());

    // The item changes hands and the old holder goes before the next step, with no event for the
    // view, while the mesh still hangs in his hand.
    frame().GetItem(bomb)->Fields.LinkedCharacter = next;
    frame().DestroyCharacter(frame().GetCharacter(first));
    Step(3);
    EXPECT_TRUE(shown->mesh);
}

TEST_F(MatchSceneTest, ABlasterPointsWhereItsShotGoes) {
    // Without the match's own items, FindFirst can only meet the blaster made here.
    LocalMatch::Request = {.Players = {"Thor", "Spartacus"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    sim::EventItemPickup pickup;
    pickup.Item = Drop(frame, "Blaster").EntityRef();
    pickup.Character = GameManager::GetLocalPlayer()->EntityRef();
    Step(2);
    frame.Signals.OnItemPickup(pickup.Item, pickup.Character);
    sim::EventItemPickup::OnRaised.Call(pickup);
    Step(30);
    SetKey(SDL_SCANCODE_J, true);
    Step(10);
    const sim::Character& player = *GameManager::GetLocalPlayer();
    ASSERT_EQ(player.CharacterState.CurrentState()->StateName, "ItemUse");
    // The mesh's own x axis is taken as the way it points.
    const glm::vec3 muzzle = FindFirst<ItemEventHandler>()->mesh->transform.Rotation() * glm::vec3(1, 0, 0);
    // Multiplied by the facing, ahead is positive on both sides; 0.7 allows about 45 degrees of
    // slant.
    EXPECT_GT(muzzle.x * float(player.CollisionInfo.faceDir), 0.7f);
}

// No news of it comes to a game that has joined later, nor when he has become another.
TEST_F(MatchSceneTest, WhoeverHoldsAnItemIsSeenWithIt) {
    LocalMatch::Request = {.Players = {"Thor", "Imoogi"}, .Items = false};
    FindFirst<LocalMatch>()->PlayNext();
    Step(300);
    auto& frame = static_cast<sim::Frame&>(GameManager::Game()->Current());
    auto player = [] { return const_cast<sim::Character*>(GameManager::GetLocalPlayer()); };
    const sim::EntityRefItem blaster = Drop(frame, "Blaster").EntityRef();
    // No event is raised by hand after this signal, so the mesh has to get there through FindHand.
    frame.Signals.OnItemPickup(blaster, player()->EntityRef());
    Step(30);
    const ItemEventHandler* shown = FindFirst<ItemEventHandler>();
    EXPECT_EQ(shown->mesh->Parent()->name, "LeftHand");

    player()->CharacterInfo.SpecialAbilityInfo = {1000, true};
    SetKey(SDL_SCANCODE_K, true);
    Step(60);
    EXPECT_EQ(player()->Fields.CharacterData()->Guid, "ImoogiDragonProperties");
    EXPECT_FALSE(shown->mesh->IsActive());
    SetKey(SDL_SCANCODE_K, false);
    Step(180);
    // He must be his old self and still hold the item, or the hand would tell nothing.
    ASSERT_EQ(player()->Fields.CharacterData()->Guid, "ImoogiProperties");
    ASSERT_TRUE(player()->CharacterItemInfo.IsHoldingItem());
    EXPECT_EQ(shown->mesh->Parent()->name, "LeftHand");
    EXPECT_TRUE(shown->mesh->IsActive());
}

}  // namespace
}  // namespace vorlan
