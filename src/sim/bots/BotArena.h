/*
 * Gives bot tests a small asset database, a frame and shortcuts for placing fighters and running
 * single nodes. The constructor adds the minimum of linked assets, a test adds or edits more, and
 * Start hands them to SimAssetDB and builds the frame. Fighters, Act, Decide and Draw all need
 * that frame, so they come after Start.
 */
#pragma once

#include "sim/bots/BotAssets.h"
#include "sim/bots/BotConfiguration.h"
#include "sim/bots/HFSM.h"
#include "sim/character/CharacterData.h"
#include "sim/frame/Frame.h"
#include "sim/kernel/SimAssetTypes.h"
#include "sim/tuning/CharacterStateData.h"
#include "sim/tuning/GameData.h"
#include "sim/tuning/MapConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

// Bots on a bare stage for tests: they stand where they are put, and single nodes of their graph are tried on them.
namespace vorlan::sim {

class BotArena : public testing::Test {
protected:
    // The strings are the guids by which the assets link to each other: GameData to Bots, Bots to
    // the three difficulties, Fighter to Knowledge. Registering comes along because Node looks up
    // node types by name.
    BotArena() {
        RegisterBotAssets();
        Add<GameData>("GameData").BotConfiguration = "Bots";
        Add<BotConfiguration>("Bots").BotDynamicDifficulties = {"Easy", "Normal", "Hard"};
        for (const char* difficulty : {"Easy", "Normal", "Hard"}) Add<BotDifficultyConfiguration>(difficulty);
        Add<PlayerData>("Fighter").BotData = "Knowledge";
        Add<CharacterBotData>("Knowledge");
    }
    // The database is shared by the whole process, so it is emptied before the next test fills it.
    ~BotArena() override { SimAssetDB::Dispose(); }

    // Assets can be changed until the match starts.
    template <class T>
    T& Add(std::string guid) {
        assets.push_back(std::make_unique<T>());
        assets.back()->Guid = std::move(guid);
        return static_cast<T&>(*assets.back());
    }
    // For use before Start, while the assets are still held here. An unknown guid throws
    // out_of_range, and a wrong T throws bad_cast.
    template <class T>
    T& Edit(std::string_view guid) {
        for (auto& asset : assets)
            if (asset->Guid == guid) return dynamic_cast<T&>(*asset);
        throw std::out_of_range(std::string(guid));
    }
    // The guid is the enumerator's name, which is how Enter finds the state again.
    void AddState(CharacterStateType type) {
        CharacterStateData& state = Add<CharacterStateData>(std::string(EnumName(type)));
        state.StateName = state.Guid;
        state.StateType = type;
    }

    // The frame is built last, when the database and the context's settings are ready for it.
    void Start() {
        SimAssetDB::Init(std::move(assets));
        context->RuntimeConfig.GameData = "GameData";
        context->RuntimeConfig.BotDifficulty = "Normal";
        context->RuntimeConfig.MapConfig = "Map";
        frame = std::make_unique<Frame>(context);
    }
    Character& AddFighter(int team, Fixed x, Fixed y = 0) {
        Character& fighter = *frame->CreateCharacter();
        fighter.Fields.CharacterData_.Set(SimAssetDB::Find<CharacterData>("Fighter"));
        fighter.Fields.TeamId = team;
        fighter.Transform2D.Position = {x, y};
        fighter.CollisionInfo.below = true;
        fighter.CollisionInfo.faceDir = 1;
        // Enters the fighter as an opponent in the lists of the three other teams: one of team 0
        // goes to teams 1, 2 and 3. Its own team's list is left alone, so team mates don't count
        // as opponents.
        for (int other = 0; other < 4; ++other) {
            if (other == team) continue;
            TeamDataCharacterInfo& opponents = frame->Global().GameState.Teams[size_t(other)].Opponents;
            opponents.Characters[size_t(opponents.CharactersCount++)] = fighter.EntityRef();
        }
        return fighter;
    }
    void Enter(Character& fighter, CharacterStateType type) {
        fighter.CharacterState.CurrentState_.Set(SimAssetDB::Find<CharacterStateData>(EnumName(type)));
    }

    // A node as content writes it: its type and its fields as JSON.
    void Act(Character& bot, const char* type, const char* fields = "{}") {
        // The node lives only until the end of this statement, so an action can't keep anything in
        // itself between two calls.
        dynamic_cast<AIAction&>(*Node(type, fields)).Update(*frame, bot);
    }
    bool Decide(Character& bot, const char* type, const char* fields = "{}") {
        return dynamic_cast<HFSMDecision&>(*Node(type, fields)).Decide(*frame, bot);
    }

    // Seeds the match so that its next draws are the wanted ones.
    void Draw(const std::function<bool(SimRNG)>& isWanted) {
        // isWanted takes the generator by value and draws from a copy. The frame's own generator
        // thus still stands at the start of the seed that was found.
        for (int32_t seed = 0; seed < 100000; ++seed) {
            frame->RNG().Seed(seed);
            if (isWanted(frame->RNG())) return;
        }
        // FAIL only leaves this helper; the calling test runs on, already marked as failed.
        FAIL() << "no seed draws that";
    }

    std::shared_ptr<SimFrameContext> context = std::make_shared<SimFrameContext>();
    std::unique_ptr<Frame> frame;

private:
    static std::unique_ptr<SimAsset> Node(const char* type, const char* fields) {
        const SimAssetType* nodeType = SimAssetTypes::Find(type);
        if (!nodeType) throw std::out_of_range(type);
        std::unique_ptr<SimAsset> node = nodeType->Create();
        JsonDocument document = ParseJson(type, fields);
        // A misspelt field in a test is then refused instead of silently leaving the default in
        // place.
        document.RefuseUnknownKeys = true;
        nodeType->ReadFields(JsonPlace(document), *node);
        return node;
    }

    std::vector<std::unique_ptr<SimAsset>> assets;
};

}  // namespace vorlan::sim
