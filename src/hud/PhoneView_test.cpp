/*
 * Runs a match of one player and two bots in four arenas on three sizes of phone screen, and
 * checks that the touch controls hide no fighter and that the camera keeps the fighters in the
 * picture at a readable size. The tests write positions into the frame of the simulation, let the
 * match step on, and then read the outcome from the view: the rectangles of the controls, the main
 * camera and the PlayerEventHandler objects. The first test pins all three fighters to chosen
 * places. The second lets the player's own fighter run off the arena and watches his fall and his
 * return.
 */
#include "app/Text.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/TallScreen.h"
#include "hud/FightersBehind.h"
#include "hud/PlayerEventHandler.h"
#include "hud/ScreenArea.h"
#include "input/InputControlManager.h"
#include "match/flow/GameManager.h"
#include "match/flow/SimInputProvider.h"
#include "match/view/MatchSceneTest.h"

namespace vorlan {
namespace {

// The notch is in pixels like the width, and the tests hand it to the screen as its left inset
// only.
struct Device {
    int width, height, notch;
};
constexpr Device Phones[] = {{1600, 720, 90}, {1280, 720, 0}, {1024, 768, 0}};

// The tests mirror end.x for the left end and use end.y for the middle too, so an arena has to be
// level and symmetrical about x = 0.
struct Ground {
    const char* arena;
    glm::vec2 end, top;  // where somebody stands at the right end, and on the highest platform
};

// A duel on a phone, whose fighters stand wherever the test puts them.
class PhoneViewTest : public MatchSceneTest, public testing::WithParamInterface<Ground> {
protected:
    PhoneViewTest()
        : MatchSceneTest({.Arena = GetParam().arena, .Players = {"Spartacus"}, .Bots = {"Thor", "Anubis"}}) {
        Platform::Current().isMobile = true;
        // Own() needs the local player, so nobody is held before the simulation runs and that
        // player exists. From then on the bots are frozen on each remaining step.
        for (int i = 0; i < 400; ++i, Step(1))
            if (GameManager::SimRunning() && GameManager::GetLocalPlayer()) HoldOthers();
    }
    // The player's own fighter may move, so that he comes to rest where he is.
    void Put(const std::array<glm::vec2, 3>& places, bool isOwnFree = false) {
        // Positions are written anew before every step, or falling and blows would carry the
        // fighters off. The many steps also give the camera time to settle before anything is
        // measured. With isOwnFree the own fighter is still put back each time; he merely isn't
        // frozen.
        for (int i = 0; i < 150; ++i) {
            for (sim::Character& character : MatchFrame().GetAllCharacters()) {
                // The room index picks the place, so it has to be 0, 1 or 2.
                const glm::vec2 place = places[size_t(character.CharacterInfo.GeneralInfo.RoomIndex)];
                character.Transform2D.Position = {sim::Fixed::FromFloat(place.x), sim::Fixed::FromFloat(place.y)};
            }
            HoldOthers();
            if (!isOwnFree) Hold(Own());
            Step(1);
        }
    }
    static sim::Frame& MatchFrame() { return static_cast<sim::Frame&>(GameManager::Game()->Current()); }
    static void Hold(sim::Character& character) {
        // The freeze is set to two frames only, so callers renew it on each step. The dead are
        // left alone.
        if (!character.CharacterInfo.GeneralInfo.IsDead) character.CharacterInfo.FreezeFrameData.TotalFrames = 2;
    }
    static void HoldOthers() {
        // Comparing addresses works because both references point into the same frame.
        for (sim::Character& character : MatchFrame().GetAllCharacters())
            if (&character != &Own()) Hold(character);
    }
    // What is seen of the buttons and of the stick.
    static std::vector<const SceneObject*> Controls() {
        std::vector<const SceneObject*> all;
        const InputControlManager& controls = *InputControlManager::Instance();
        // Controls that are switched off would hide nobody, and the tests would pass without
        // having tested anything.
        EXPECT_TRUE(controls.touchControlsSceneObject->IsActive());
        for (const auto& button : controls.touchButtons) {
            // Where a button has a child called Ground, that child's rectangle is measured instead
            // of the button's own.
            const SceneObject* ground = button->Object().Find("Ground");
            all.push_back(ground ? ground : &button->Object());
        }
        return all;
    }
    // Gives the names of the controls that cover a fighter, so that a failure says which they are;
    // an empty string means none.
    static std::string WhatHidesFighters() {
        std::string all;
        for (const SceneObject* control : Controls())
            if (FightersBehind(*control->GetRectangle()) > 0) all += " " + control->name;
        return all;
    }
    static sim::Character& Own() { return *MatchFrame().GetCharacter(GameManager::GetLocalPlayer()->EntityRef()); }
    static glm::vec3 PlaceOfOwn() {
        const auto fighters = FindAll<PlayerEventHandler>();
        const auto* own = *std::ranges::find_if(fighters, [](const auto* each) { return each->IsLocalPlayer(); });
        return own->Object().transform.Position();
    }
    static bool IsOwnBodyHidden() {
        // A box 0.4 wide and 1 high around the fighter as the view draws him. It is much smaller
        // than the one in FightersCutOff, so a control has to reach his trunk to count.
        const ScreenArea body(*Camera::Main(), PlaceOfOwn(), {-0.2f, -0.5f}, {0.2f, 0.5f});
        return std::ranges::any_of(
            Controls(), [&](const SceneObject* control) { return body.Touches(ScreenArea(*control->GetRectangle())); });
    }
    // Others may fly out of the picture, but the player's own fighter never.
    int FightersCutOff() const {
        return int(std::ranges::count_if(FindAll<PlayerEventHandler>(), [](const auto* fighter) {
            const glm::vec3 place = fighter->Object().transform.Position();
            // In the ruin top.y is 5.5, so a bot above 6.5 is left out of the count, as one put at
            // the height of the sky, 8.5, is.
            if (!fighter->IsLocalPlayer() && place.y > GetParam().top.y + 1) return false;
            // The picture runs from 0 to 1 both ways, so two opposite corners of a box 1.2 wide
            // and 2 high tell whether all of it is inside.
            const glm::vec3 feet = Camera::Main()->WorldToViewport(place - glm::vec3(0.6f, 0.9f, 0));
            const glm::vec3 head = Camera::Main()->WorldToViewport(place + glm::vec3(0.6f, 1.1f, 0));
            return feet.x < 0 || head.x > 1 || feet.y < 0 || head.y > 1;
        }));
    }
    // The share of the picture's height that a fighter 1.8 high takes up.
    float HeightOfFighter() const {
        const Camera& camera = *Camera::Main();
        return 1.8f / camera.HeightInView(camera.Object().transform.Position().z);
    }
};

TEST_P(PhoneViewTest, ThumbsHideNobodyAtTheEndsOfTheArena) {
    // In the ruin this gives 7.7 and -7.7 for the ends and 0 for the middle, all at height 0.9.
    // The sky is 3 above the highest platform, and away leads 4 past the end, to 11.7.
    const glm::vec2 end = GetParam().end, top = GetParam().top, start(-end.x, end.y), middle(0, end.y);
    const glm::vec2 sky(0, top.y + 3), away(4, 0);
    const std::array<glm::vec2, 3> places[] = {{end, end, end}, {start, start, start}, {end, start, middle},
        {end, middle, middle}, {start, middle, middle}, {end, top, top}, {start, top, top}, {end, start, top},
        {end, start, sky}, {end, middle, sky}, {start, middle, sky}, {end, end, sky}, {start, start, sky},
        {sky, middle, middle}, {end + away, start, middle}};
    for (const Device& device : Phones) {
        // The screen changes before Put, whose steps let the camera and the controls adapt to it.
        engine.screen = {device.width, device.height, false, {.left = device.notch}};
        for (const auto& each : places) {
            Put(each);
            std::string where = std::to_string(device.width) + " pixels";
            for (const glm::vec2 place : each)
                where += Format(", {0} {1}", {std::to_string(place.x), std::to_string(place.y)});
            EXPECT_EQ(WhatHidesFighters(), "") << where;
            EXPECT_EQ(FightersCutOff(), 0) << where;
            EXPECT_GT(HeightOfFighter(), 0.1f / HowMuchTaller()) << where;
        }
    }
}

// Runs off the arena.
class Lemming : public SimInputProvider {
public:
    int way = 0;
    std::pair<sim::Input, sim::SimInputFlags> PollInput(int) override {
        sim::Input input{};
        input.Directional.X = way;
        return {input, sim::SimInputFlags::Repeatable};
    }
};

TEST_P(PhoneViewTest, NobodyFallsBehindHisThumbs) {
    auto& lemming = NewObject("Lemming").AddComponent<Lemming>();
    for (const Device& device : Phones)
        for (const int way : {-1, 1}) {
            engine.screen = {device.width, device.height, false, {.left = device.notch}};
            // He must stand still while Put places him; the way left over from the round before
            // would have him running already.
            lemming.way = 0;
            const glm::vec2 end(GetParam().end.x * float(way), GetParam().end.y), middle(0, end.y);
            Put({end, middle, middle}, true);
            lemming.way = way;
            int falling = 0, hidden = 0;
            // Steps until he is dead. The ground lies above 0 in each arena, so a height of 0 or
            // less means that he is falling past it.
            for (; !Own().CharacterInfo.GeneralInfo.IsDead; Step(1)) {
                HoldOthers();  // nobody strikes him on his way
                if (Own().Transform2D.Position.Y > 0) continue;
                ++falling;
                hidden += IsOwnBodyHidden();
            }
            // Without enough frames of falling, the share that is hidden would say nothing.
            EXPECT_GT(falling, 20);
            // He may be covered for less than a fifth of the fall: of 60 frames, 11 may be hidden
            // but not 12.
            EXPECT_LT(hidden, falling / 5) << device.width << " pixels, to the " << (way < 0 ? "left" : "right");
            // He dies six times in each arena, once per screen and side, so his lives are filled
            // up while he is dead, until he is back.
            for (; Own().CharacterInfo.GeneralInfo.IsDead; Step(1)) Own().CharacterInfo.GeneralInfo.Lifes = 3;
            const glm::vec3 back = Camera::Main()->WorldToViewport(PlaceOfOwn());
            // Clamping leaves x unchanged only between 0.1 and 0.9, so 0.95 would fail. The height
            // isn't checked.
            EXPECT_EQ(glm::clamp(back, 0.1f, 0.9f).x, back.x) << "nobody looks for him when he comes back";
        }
}

INSTANTIATE_TEST_SUITE_P(Arenas, PhoneViewTest,
    testing::Values(Ground{"ruin", {7.7f, 0.9f}, {0, 5.5f}}, Ground{"shrine", {7.7f, 1.4f}, {0, 5.5f}},
        Ground{"fang", {4.9f, 0.9f}, {0, 3.6f}}, Ground{"lake", {8.3f, 0.9f}, {1.9f, 5.5f}}));

}  // namespace
}  // namespace vorlan
