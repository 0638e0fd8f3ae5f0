/*
 * Plays the account client against an accounts service over a line that can delay or lose what is
 * sent, and checks that both sides end up with the same state. A test usually builds a Game on a
 * data folder, waits until it is quiet, disturbs the line, the clock or the database, and waits
 * again. A second Game on the same folder is a restart, so what it knows comes from that folder or
 * from the service. ExpectAgreement compares the account in the game with what the service says
 * when it is asked directly, past the line. A few tests of plain statistics need no service.
 */
#include "player/account/PlayFabManager.h"

#include "engine/devices/Devices.h"
#include "player/account/BinaryDate.h"
#include "player/account/GameFixture.h"
#include "services/accounts/AccountsFixture.h"

namespace vorlan {
namespace {

using Line = accounts::LossyLine;

struct Game : GameFixture {
    using GameFixture::GameFixture;
    // This runs before the base class is torn down, so the preferences are written while the game
    // still exists and the next Game on the folder can read them.
    ~Game() { Preferences::Current().Save(); }

    PlayFabManager& Session() { return *PlayFabManager::Instance(); }
};

// The line belongs to the test and not to a Game, so its losses and delays carry over from one
// Game to the next until the test resets them.
struct PlayFabManagerTest : accounts::AccountsFixture {
    LogCapture log;
    Line line{.service = accounts};
    const std::filesystem::path data = folder / "game";

    PlayFabManagerTest() {
        std::filesystem::create_directories(data);
        // The setting has to be made before the restart; the Facebook tests set their verifiers in
        // the same order.
        settings.IsForOnePlayer = true;  // ratings follow from what the game says
        Restart();
    }

    // What the service itself says of whoever is here: the device's owner, or somebody from elsewhere.
    Player Truth(Game& game) {
        // The guest is tried first, because a test may have logged the game in to his account by
        // name. Otherwise the player is the one behind the device's identifier.
        Player guest = LogIn("elsewhere");
        if (guest.Id == game.Session().Account.PlayFabId) return guest;
        // The request carries the game's own device identifier but goes directly to the service,
        // so no loss or delay on the line can touch it.
        const accounts::LoginWithCustomIDRequest request{game.Session().Client().DeviceUniqueIdentifier};
        const auto answer =
            accounts->Handle({0, "LoginWithCustomID", "", "", boost::json::serialize(WriteJson(request))});
        accounts::LoginResult owner;
        ReadJson(JsonPlace(ParseJson("answer", answer.Body)), owner);
        return {accounts.get(), owner.PlayFabId, owner.SessionTicket};
    }

    // Call this only once the game is quiet, since an answer still on its way would show as a
    // difference. The login and the player's id are asserted because comparing the belongings of
    // two different players would say nothing. A failed ASSERT leaves only this function, and the
    // calling test goes on.
    void ExpectAgreement(Game& game) {
        PlayFabAccount& account = game.Session().Account;
        Player truth = Truth(game);
        ASSERT_TRUE(game.Session().FullyLoggedIn());
        ASSERT_EQ(account.PlayFabId, truth.Id);
        EXPECT_TRUE(account.CharactersFullyLoaded());

        const auto owned = truth.Call(accounts::GetUserInventoryRequest());
        EXPECT_EQ(*account.Balance, owned.VirtualCurrency);
        for (const accounts::ItemInstance& item : owned.Inventory)
            EXPECT_TRUE(account.Inventory().ContainsItemInstance(item.ItemInstanceId)) << item.ItemId;

        const auto characters = truth.Call(accounts::GetAllUsersCharactersRequest{truth.Id}).Characters;
        // Equal counts rule out characters that only the game knows, while the loop compares the
        // data of each one the service knows.
        EXPECT_EQ(characters.size(), account.CharacterInfo().GetCharacters().size());
        for (const accounts::CharacterResult& character : characters) {
            const auto data = CharacterTitleData::FromCharacterDataResult(
                truth.Call(accounts::GetCharacterDataRequest{character.CharacterId, truth.Id}));
            const auto known = account.CharacterInfo().GetCharacter(character.CharacterType);
            EXPECT_EQ(WriteJson(data), WriteJson(known->TitleData));
        }
        for (const auto& [name, value] : *account.LeaderboardData.Statistics) {
            const auto told = truth.Call(accounts::GetPlayerStatisticsRequest{{name}}).Statistics;
            // The service gives no entry for a statistic that was never set, which agrees with a 0
            // in the game.
            EXPECT_EQ(value, told.empty() ? 0 : told.front().Value) << name;
        }
        const auto texts = truth.Call(accounts::GetUserDataRequest{.PlayFabId = truth.Id}).Data;
        // Only keys with a text on both sides are compared. ToRawData gives no text for an empty
        // list of challenges, and the service doesn't list a key it has never been sent.
        for (const auto& [key, text] : account.TitleData.ToRawData())
            if (text && texts.contains(key)) EXPECT_EQ(*text, texts.at(key).Value) << key;
    }
};

TEST_F(PlayFabManagerTest, WhoeverBeginsOnAFullDiskIsTheSameAtHisNextStart) {
    // Each write to /dev/full fails as if the disk had no space left, so nothing can be stored
    // through this link. It is removed once the game is quiet, and eleven seconds of steps give
    // the game time to store its key after all.
    std::filesystem::create_symlink("/dev/full", data / "device.key.new");
    std::string player;
    for (int start = 0; start < 2; ++start) {
        Game game(line, data);
        game.WaitUntilQuiet();
        std::filesystem::remove(data / "device.key.new");
        game.Step(60 * 11);
        const std::string& now = game.Session().Account.PlayFabId;
        EXPECT_NE(now, "");
        // std::exchange returns the player of the start before: the empty string in the first
        // pass, and in the second the id that this start must have found again.
        EXPECT_EQ(std::exchange(player, now), start ? now : "");
    }
}

TEST_F(PlayFabManagerTest, TheFirstStartMakesAnAccountWithItsFighter) {
    // The delay is set before the game is built, so that even the answers to its first login can
    // come late.
    line.longestDelay = 30;
    Game game(line, data);
    game.WaitUntilQuiet();
    ExpectAgreement(game);
    const CharacterConfig* fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
    EXPECT_TRUE(fighter->Unlocked());
    EXPECT_EQ(fighter->CharacterInstance()->TitleData.CharacterLevel.Level, 1);
    EXPECT_FALSE(VorlanManager::GetCharacterConfig(sim::Characters::Thor)->Unlocked());
}

// Successive rounds claim different talents, defence.boots in round 0 and attack.fists in round 1,
// so an answer that brings back the old state can't look like the new one.
TEST_F(PlayFabManagerTest, AppliedTalentsOutliveAnswersFromBefore) {
    line.longestDelay = 30;
    Game game(line, data);
    game.WaitUntilQuiet();
    const auto fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus)->CharacterInstance();
    for (int i = 0; i < 20; ++i) {
        CharacterTitleData changed = fighter->TitleData;
        changed.TalentTree.ClaimedNodes = {{.Guid = i % 2 ? "attack.fists" : "defence.boots", .TotalUnlockedCount = 1}};
        // This read is asked for before the change, so its answer may carry the old talents and
        // still arrive after Apply. The game has to keep the newer ones.
        fighter->GetCharacterData([](PlayFabResultType) {}, true);
        fighter->Apply(changed.TalentTree, [](ChangeOutcome) {});
        game.Step(60);
        // The whole data are compared, so a late answer that overwrites something other than the
        // talents shows as well.
        EXPECT_EQ(WriteJson(fighter->TitleData), WriteJson(changed));
    }
    game.WaitUntilQuiet();
    ExpectAgreement(game);
}

TEST_F(PlayFabManagerTest, WhatWasLearnedOnAnotherDeviceStaysLearned) {
    Game game(line, data);
    game.WaitUntilQuiet();
    const auto fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus)->CharacterInstance();
    CharacterTitleData there = fighter->TitleData;
    there.TalentTree.ClaimedNodes = {{.Guid = "attack.fists", .TotalUnlockedCount = 1}};
    // The other device is a direct call to the service, of which the game hears nothing. Its own
    // change below therefore starts from talents that are out of date.
    Truth(game).Call(accounts::UpdateCharacterDataRequest{there.CharacterId, there.ToRawData()});
    CharacterTitleDataTalentTree here;
    here.ClaimedNodes = {{.Guid = "defence.boots", .TotalUnlockedCount = 1}};
    // It stays empty if the callback never runs, and then the comparison with Refused fails too.
    std::optional<ChangeOutcome> outcome;
    fighter->Apply(here, [&](ChangeOutcome is) { outcome = is; });
    game.WaitUntilQuiet();
    EXPECT_EQ(outcome, ChangeOutcome::Refused);
    // After the refusal the game must have taken over attack.fists from the service instead of
    // keeping its own defence.boots.
    EXPECT_TRUE(fighter->TitleData.TalentTree.HasSameClaims(there.TalentTree));
    ExpectAgreement(game);
}

TEST_F(PlayFabManagerTest, CoinsWhoseAnswerWasLostArePaidOnceAfterARestart) {
    {
        // The inner scope ends this game while its coins are still unanswered, so the second Game
        // has to settle them from what was stored in the folder.
        Game game(line, data);
        game.WaitUntilQuiet();
        line.losesAnswers = true;
        game.Session().IncrementSilverCoins(20);
        game.Step(60 * 5);
    }
    line.losesAnswers = false;
    Game game(line, data);
    game.WaitUntilQuiet();
    // A new player has 500 coins, and 500 + 20 = 520. With 500 the increment would be lost, and
    // with 540 it would have been paid twice.
    EXPECT_EQ(game.Session().Account.SilverCoins(), 520);
    ExpectAgreement(game);
}

TEST_F(PlayFabManagerTest, WhatWasLostAtTheStartIsAskedForAgain) {
    Game game(line, data);
    while (!game.Session().LoggedIn()) game.Step();
    // Answers already on their way are thrown away and later ones are lost as well, so what the
    // game asks for right after its login doesn't arrive at first.
    line.answers.clear();
    line.losesAnswers = true;
    // For forty seconds each repeated question goes unanswered too, so one more try soon after the
    // first wouldn't be enough.
    game.Step(60 * 40);
    line.losesAnswers = false;
    game.WaitUntilQuiet();
    EXPECT_TRUE(game.Session().ServerTimeRetrieved());
    ExpectAgreement(game);
}

// A won match with the same fighter is already on record, so taking back the loss must subtract
// just that match and not clear the record. The numbers within each match differ from one another,
// so mixed-up fields show, and the JSON text covers each field that is written.
TEST(PlayerTitleDataStatistics, ReturningTakesBackAllThatLeavingHasCounted) {
    PlayerTitleDataStatistics all;
    all.IncrementStatistics({.isRanked = true, .won = true}, {2, 1, 80, 40, sim::Characters::Thor});
    const std::string before = ToJsonText(all);
    const MatchStatistics left{1, 2, 30, 90, sim::Characters::Thor};
    all.IncrementStatistics({.isRanked = true, .lost = true}, left);
    all.TakeBackLoss(left, true);
    EXPECT_EQ(ToJsonText(all), before);
}

// An offline match adds to Offline and to the kills, but its win isn't counted. The second match
// is online because isOffline isn't set, which gives 1 offline, 1 online, 0 won, 1 lost and 2
// kills.
TEST(PlayerTitleDataStatistics, MatchesWithoutOthersMakeNoRecord) {
    PlayerTitleDataStatisticsValues all;
    all.IncrementStatistics({.isOffline = true, .won = true}, {.kills = 2});
    all.IncrementStatistics({.lost = true}, {});
    EXPECT_EQ(std::tuple(all.Offline, all.Online, all.Won, all.Lost, all.Kills), std::tuple(1, 1, 0, 1, 2));
}

TEST(PlayerTitleDataStatistics, EachFighterHasNumbersOfHisOwn) {
    PlayerTitleDataStatistics all;
    all.IncrementStatistics({.won = true}, {.kills = 2, .CharacterChosen = sim::Characters::Thor});
    EXPECT_EQ(all.GetCharacterValues(sim::Characters::Thor).Kills, 2);
    // Cupid has played no match, so the answer is made up for the question: his name with zeros.
    EXPECT_EQ(all.GetCharacterValues(sim::Characters::Cupid).Character, "Cupid");
    EXPECT_EQ(all.GetCharacterValues(sim::Characters::Cupid).Online, 0);
    EXPECT_EQ(all.CharacterValues.size(), 1u) << "who only asks adds nobody";
}

// What a player does in an evening.
static void Play(PlayFabManager& session) {
    PlayerTitleData& data = session.Account.TitleData;
    data.IncrementStatistic({.won = true}, {.kills = 2, .CharacterChosen = sim::Characters::Spartacus});
    data.Rewards.FreeGemsDate = "today";
    data.TutorialInformation.Completed = true;
    // The gift date and the tutorial are plain fields that send nothing when they are set, so this
    // call has to follow them. IncrementStatistic has already sent the state from before these two
    // changes.
    data.UpdateUserData();
    // Two increments of different size, 50 together, show whether one of them is lost, repeated or
    // taken for the other.
    session.IncrementSilverCoins(20);
    session.IncrementSilverCoins(30);
    PlayFabCloudScriptManager::Instance()->GrantItemsAfterMatch({.MatchConfig = {.Won = true}});
    VorlanManager::GetCharacterConfig(sim::Characters::Spartacus)->CharacterInstance()->Learn(100);
}

// Three evenings are played while nothing gets through. The first game sees the service come back
// after one evening and ends without it after another; the second game never reaches it at all.
// The last Game must deliver all that the two before it have kept.
TEST_F(PlayFabManagerTest, NothingIsLostWhileTheServiceIsAway) {
    // Time is counted in steps, sixty to a second, so a minute is 3600 of them.
    constexpr int Minute = 60 * 60;
    {
        Game game(line, data);
        game.WaitUntilQuiet();
        line.lossPercent = 100;
        Play(game.Session());
        VorlanManager::Instance()->SetPlayerName("Nika");
        game.Step(4 * Minute);
        line.lossPercent = 0;
        game.Session().UpdateAccount();
        game.WaitUntilQuiet();
        ExpectAgreement(game);
        // The first evening had one match. It must count once, however often its update was tried
        // during the four minutes.
        EXPECT_EQ(game.Session().Account.TitleData.RankedStatistics.Values->Online, 1);
        EXPECT_EQ(game.Session().Account.PlayerProfile->DisplayName, "Nika");
        line.lossPercent = 100;
        Play(game.Session());
        game.Step(Minute);
    }
    // An hour passes between the two games, so what was kept must outlast the time as well as the
    // restart.
    clock.Advance(std::chrono::hours(1));
    {
        Game game(line, data);  // begins without the service, and ends before it comes back
        game.Step(Minute);
        Play(game.Session());
        VorlanManager::Instance()->SetPlayerName("Mara");
        game.Step(Minute);
    }
    line.lossPercent = 0;
    Game game(line, data);
    game.WaitUntilQuiet();
    ExpectAgreement(game);
    const PlayFabAccount& account = game.Session().Account;
    // Three evenings with one online match of 2 kills each make 3 matches and 6 kills.
    EXPECT_EQ(account.TitleData.RankedStatistics.Values->Online, 3);
    EXPECT_EQ(account.TitleData.RankedStatistics.Values->Kills, 6);
    EXPECT_EQ(account.TitleData.Rewards.FreeGemsDate, "today");
    EXPECT_TRUE(account.TitleData.TutorialInformation.Completed);
    EXPECT_EQ(VorlanManager::PlayerName(), "Mara");
    // Each evening brings 20 + 30 coins from the increments and at least 50 for the match, so the
    // least is 500 + 3 * 100 = 800.
    EXPECT_GE(account.SilverCoins(), 500 + 3 * (50 + 50)) << "each match pays at least 50";
    const CharacterConfig* fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
    // Learn(100) was called once in each of the three evenings.
    EXPECT_EQ(fighter->CharacterInstance()->TitleData.CharacterLevel.TotalExperience, 300);
}

TEST_F(PlayFabManagerTest, OthersHearOfTheProposedNameThatAPlayerKeeps) {
    Game game(line, data);
    game.WaitUntilQuiet();
    // The proposed name is on display before the player accepts it, so accepting it changes
    // nothing that he sees. If SetPlayerName skipped a name that looks the same, it would never
    // reach the profile at the service.
    VorlanManager::Instance()->ShowPlayerName("DaringLion");
    VorlanManager::Instance()->SetPlayerName("DaringLion");
    game.Session().UpdateAccount();
    game.WaitUntilQuiet();
    EXPECT_EQ(game.Session().Account.PlayerProfile->DisplayName, "DaringLion");
}

TEST_F(PlayFabManagerTest, WhoeverPlaysOnInANewSeasonIsRankedInHisRegionAgain) {
    Game game(line, data);
    // The game is told "eu", but the statistic at the service is called "Europe", which is the
    // name asked for below.
    game.Session().regionLeaderboardsConfig = {{"eu", "Europe"}, {"us", "America"}};
    game.WaitUntilQuiet();
    // The second rating is lower than the first, so a 30 that outlived its season would show in
    // place of the 12.
    for (const int won : {30, 12}) {
        LeaderboardData::UpdateEloRating(won, {});
        game.WaitUntilQuiet();
        game.Session().Account.LeaderboardData.UpdateLocalStatistics("eu");
        game.WaitUntilQuiet();
        const auto told = Truth(game).Call(accounts::GetPlayerStatisticsRequest{{"Europe"}}).Statistics;
        ASSERT_FALSE(told.empty());
        EXPECT_EQ(told.front().Value, won);
        accounts->BeginSeason();
    }
}

TEST_F(PlayFabManagerTest, WhoeverLogsInInANewSeasonKnowsItAndBeginsAnew) {
    const CharacterConfig* fighter = nullptr;
    // The first pass starts in season 0, the second logs in when season 1 has already begun. In
    // both, the rating goes from 0 to 30 and back to 0, because another season begins while the
    // game is running.
    for (const int season : {0, 1}) {
        Game game(line, data);
        game.WaitUntilQuiet();
        fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
        EXPECT_EQ(LeaderboardData::CurrentSeason(), season);
        EXPECT_EQ(game.Session().Account.LeaderboardData.RankedElo(), 0);
        EXPECT_EQ(fighter->CharacterInstance()->Statistics.GlobalStatistic(), 0);
        LeaderboardData::UpdateEloRating(30, fighter->CharacterInstance()->CharacterResult->CharacterId);
        game.WaitUntilQuiet();
        EXPECT_EQ(fighter->CharacterInstance()->Statistics.GlobalStatistic(), 30);
        accounts->BeginSeason();
        // The game learns of the new season from this answer; until then it still goes by the old
        // one.
        game.Session().UpdateLeaderboard(true);  // as whoever goes to the ranked matches does
        game.WaitUntilQuiet();
        EXPECT_EQ(LeaderboardData::CurrentSeason(), season + 1);
        EXPECT_EQ(fighter->CharacterInstance()->Statistics.GlobalStatistic(), 0);
        if (season == 0) continue;
        // The current season is 2 by now, while the rival's 900 and 700 belong to seasons 0 and 1.
        // The result must be 0, not the more recent of the two.
        accounts::PlayerProfileModel rival{.Statistics = {{"Global", 0, 900}, {"Global", 1, 700}}};
        EXPECT_EQ(LeaderboardData::RatingOf(rival), 0) << "what others had in the last one";
    }
}

// Say, with a wrong year, and the services in his own game.
TEST_F(PlayFabManagerTest, TheGiftComesEachDayAfterAClockThatHasRunAhead) {
    constexpr std::chrono::days Year(365);
    // The advances add up: a year ahead, back to the first day, the same day again, and the day
    // after. Only the third pass finds the gift already taken that day. In the second, the stored
    // date lies a year ahead, and the gift must come all the same.
    for (const std::chrono::days time : {Year, -Year, std::chrono::days(0), std::chrono::days(1)}) {
        clock.Advance(time);
        Game game(line, data);
        game.WaitUntilQuiet();
        PlayerTitleData& known = game.Session().Account.TitleData;
        EXPECT_EQ(known.IsGiftWaiting(), time != std::chrono::days(0));
        // The date is stored just as IsGiftWaiting compares it, as the server's time cut to whole
        // days. The device's own clock plays no part.
        known.Rewards.FreeGemsDate = ToBinaryDate(std::chrono::floor<std::chrono::days>(game.Session().ServerTime()));
        known.UpdateUserData();
        game.WaitUntilQuiet();
        EXPECT_FALSE(known.IsGiftWaiting());
    }
}

TEST_F(PlayFabManagerTest, TwoPlayersOfOneDeviceKeepWhatIsTheirs) {
    Player guest = LogIn("elsewhere");
    guest.Call(accounts::AddUsernamePasswordRequest{"Guest", "let me in", "guest@example.org"});
    guest.Call(accounts::UpdateUserTitleDisplayNameRequest{"Guest"});
    Game game(line, data);
    game.WaitUntilQuiet();
    PlayFabManager& session = game.Session();
    VorlanManager::Instance()->SetPlayerName("Nika");
    session.CreateAccount("nika@example.org", "Nika", "secret!", [](bool) {}, {});
    game.WaitUntilQuiet();
    const std::string owner = session.Account.PlayFabId;
    // The owner's 20 coins are still unanswered when the other player logs in, so the kept request
    // must stay with the owner and not be paid to the guest.
    line.losesAnswers = true;
    session.IncrementSilverCoins(20);
    game.Step(60 * 40);
    line.losesAnswers = false;

    // "none" tells a callback that never ran from one that found an empty name. Right after the
    // login the owner's name must be gone, although the guest's isn't known yet.
    std::string nameAtOnce = "none";
    session.LoginUsingAccount("Guest", "let me in", [&] { nameAtOnce = VorlanManager::PlayerName(); }, {});
    while (session.Account.PlayFabId == owner) game.Step();
    EXPECT_EQ(nameAtOnce, "");
    // These coins are earned as soon as the player has changed, before his data are complete, and
    // belong to the guest.
    session.IncrementSilverCoins(30);
    game.WaitUntilQuiet();
    EXPECT_EQ(VorlanManager::PlayerName(), "Guest");
    // The guest has 500 + 30 and the owner, further down, 500 + 20. If the owner's kept coins went
    // to the guest, he would have 550 here.
    EXPECT_EQ(session.Account.SilverCoins(), 530);
    session.LoginUsingAccount("Nika", "secret!", {}, {});
    game.WaitUntilQuiet();
    EXPECT_EQ(VorlanManager::PlayerName(), "Nika");
    EXPECT_EQ(session.Account.SilverCoins(), 520);
}

TEST_F(PlayFabManagerTest, WhoeverHasLoggedInIsHereAgainTheNextDay) {
    Player guest = LogIn("elsewhere");
    guest.Call(accounts::AddUsernamePasswordRequest{"Guest", "let me in", "guest@example.org"});
    for (const char* system : {"Linux", "Android", "iOS"}) {
        std::filesystem::create_directories(folder / system);
        // Each call is one start on the folder of that system. The callback sets up the faults,
        // the game runs for a minute with them, and then the line is mended so that unfinished
        // requests can come to an end.
        const auto play = [&](const std::function<void(PlayFabManager&)>& what) {
            Game game(line, folder / system);
            Platform::Current().Imitate(system);
            game.WaitUntilQuiet();
            what(game.Session());
            game.Step(60 * 60);  // the line breaks meanwhile
            line.lossPercent = 0;
            line.losesAnswers = false;
            game.WaitUntilQuiet();
        };
        play([&](PlayFabManager& session) {
            const auto onLogin = [&] {
                session.LinkWithCustomId(true);
                // The line goes down right after the link to this device was asked for, so the
                // game doesn't yet know whether it was made.
                line.lossPercent = 100;
            };
            session.LoginUsingAccount("Guest", "let me in", onLogin, {});
        });
        play([&](PlayFabManager& session) {
            EXPECT_EQ(session.Account.PlayFabId, guest.Id) << system;
            // The logout goes unanswered, so it has to report a failure, and the third start must
            // still find the guest logged in.
            line.losesAnswers = true;
            session.Logout([](bool hasWorked) { EXPECT_FALSE(hasWorked); });
        });
        play([&](const PlayFabManager& session) { EXPECT_EQ(session.Account.PlayFabId, guest.Id) << system; });
    }
}

// Records the texts in the order they were shown, and Clear removes none, so a test sees each
// message that ever came up.
struct Toasts : ToastContainer {
    std::vector<std::string> shown;
    std::function<bool()> isTrue;  // the last one
    void ShowMessage(Toast toast) override {
        shown.push_back(toast.text);
        isTrue = toast.isTrue;
    }
    void Clear() override {}
};

TEST_F(PlayFabManagerTest, OnlyANewPasswordMakesANewPlayerWithoutBeingAsked) {
    Game game(line, data);
    Toasts& toasts = NewObject("Toasts").AddComponent<Toasts>();
    VorlanManager::Instance()->toastWrappers = {toasts, {}};
    game.WaitUntilQuiet();
    PlayFabManager& session = game.Session();
    const std::string guest = session.Account.PlayFabId;
    // Without tickets and identities the service accepts neither the session nor the device, so
    // the game can only go on as a new player.
    for (const char* table : {"ticket", "identity"}) ChangeDatabase("DELETE FROM " + std::string(table));
    // The inventory itself doesn't matter; the call makes the game meet the refusal of its old
    // ticket.
    session.GetUserInventory({}, false);
    game.WaitUntilQuiet();
    EXPECT_NE(session.Account.PlayFabId, guest) << "the data are from before his first day";
    EXPECT_THAT(toasts.shown, testing::IsEmpty()) << "he has no password";
    session.CreateAccount("nika@example.org", "Nika", "secret!", [](bool) {}, {});
    game.WaitUntilQuiet();
    session.Logout([](bool) {});
    game.WaitUntilQuiet();
    // The link ties this device to Nika's account, which lets the game return to it below without
    // asking for the password.
    session.LoginUsingAccount("Nika", "secret!", [&] { session.LinkWithCustomId(true); }, {});
    game.WaitUntilQuiet();
    const std::string nika = session.Account.PlayFabId;
    EXPECT_THAT(toasts.shown, testing::IsEmpty());

    // Only the ticket is gone here. The device still leads to Nika, so the game has to log in
    // again without a message.
    ChangeDatabase("DELETE FROM ticket");  // they run out, too
    session.GetUserInventory({}, false);
    game.WaitUntilQuiet();
    EXPECT_EQ(session.Account.PlayFabId, nika);
    EXPECT_THAT(toasts.shown, testing::IsEmpty());
    ChangeDatabase("DELETE FROM ticket");
    // Now the device's link is gone too, while the password remains. The game goes on as a new
    // player, but has to tell him, since he could still log in to the old account by himself.
    ChangeDatabase("DELETE FROM identity WHERE kind = 'custom'");
    session.GetUserInventory({}, false);
    game.WaitUntilQuiet();
    EXPECT_NE(session.Account.PlayFabId, nika);
    EXPECT_THAT(toasts.shown, testing::ElementsAre("toasts.account.new_password"));
    EXPECT_TRUE(toasts.isTrue()) << "until he is there to read it";
    // The key press shows that somebody is there. Only from then on may the message run out, and
    // eleven seconds later it must have done so.
    SDL_Event press{.type = SDL_KEYDOWN};
    press.key.keysym.scancode = SDL_SCANCODE_A;
    Devices::Current().Handle(press);
    game.Step(60 * 11);
    EXPECT_FALSE(toasts.isTrue());
}

TEST_F(PlayFabManagerTest, NobodyReadsThatSomebodyIsntHisFriendBeforeItIsKnown) {
    const Player jonas = LogIn("jonas");
    Game game(line, data);
    Toasts& toasts = NewObject("Toasts").AddComponent<Toasts>();
    // These messages go to the second of the two containers, while the password test listens at
    // the first.
    VorlanManager::Instance()->toastWrappers = {Ref<ToastContainer>(), toasts};
    game.WaitUntilQuiet();
    for (const bool isFriend : {true, false}) {
        // The request may well have reached the service, as only the answer is lost. The game may
        // therefore say that the service is unreachable, but not that the request has failed.
        line.losesAnswers = true;
        auto& service = *PlayFabCloudScriptManager::Instance();
        if (isFriend) service.SendFriendRequest({.FriendPlayFabId = jonas.Id});
        else service.RemoveFriend({.FriendPlayFabId = jonas.Id}, "Jonas");
        game.Step(60 * 60);
        line.losesAnswers = false;
        game.WaitUntilQuiet();
        // The exchange empties the list for the second pass, so each pass must have shown exactly
        // this one message.
        EXPECT_THAT(std::exchange(toasts.shown, {}), testing::ElementsAre("messages.unreachable"));
        EXPECT_EQ(game.Session().IsFriend(jonas.Id), isFriend);
    }
}

TEST_F(PlayFabManagerTest, WhoeverIsBannedMeanwhileIsTold) {
    Game game(line, data);
    game.WaitUntilQuiet();
    // The ban is set directly in the database, so the game learns of it from the answer to its
    // next call.
    ChangeDatabase("UPDATE player SET banned = 1");
    game.Session().GetUserInventory({}, false);
    game.WaitUntilQuiet();
    EXPECT_FALSE(game.Session().LoggedIn());
    EXPECT_TRUE(game.Session().Account.IsBanned());
}

TEST_F(PlayFabManagerTest, WithoutANetworkTheGameShowsWhatItRemembers) {
    {
        Game game(line, data);
        game.WaitUntilQuiet();
    }
    // Nothing gets through to the second game, so the unlocked fighter and his stars can only come
    // from what the first one stored.
    line.lossPercent = 100;
    Game game(line, data);
    game.Step(60);
    EXPECT_FALSE(game.Session().ConnectedToInternet());
    const CharacterConfig* fighter = VorlanManager::GetCharacterConfig(sim::Characters::Spartacus);
    EXPECT_TRUE(fighter->Unlocked());
    EXPECT_GT(fighter->MaxStars(), 0);

    game.Session().IncrementSilverCoins(20);
    line.lossPercent = 0;
    game.WaitUntilQuiet();
    // The coins earned without a network are added once it is back: 500 + 20.
    EXPECT_EQ(game.Session().Account.SilverCoins(), 520);
}

// Gives the same token at once on each device. The verifiers in the tests return the token itself
// as the identity, so all devices name the same person.
struct Passport : IdentityProvider {
    void GetToken(std::function<void(const std::string&)> onToken, std::function<void()>) override {
        onToken("token of Nika");
    }
};

struct InATunnel : Passport {
    accounts::LossyLine& line;
    int asked = 0;
    explicit InATunnel(accounts::LossyLine& line) : line(line) {}
    void GetToken(std::function<void(const std::string&)> onToken, std::function<void()> onRefusal) override {
        // Each request for a token sets the flag anew: false for the first, true for the second,
        // and false again if there were a third.
        line.losesAnswers = ++asked == 2;  // to log in first, and then to link
        Passport::GetToken(std::move(onToken), std::move(onRefusal));
    }
};

TEST_F(PlayFabManagerTest, AnotherDeviceLeadsToTheAccountThatFacebookKnows) {
    settings.Verifiers = {{"facebook", [](const std::string& token) { return token; }}};
    accounts::AccountsFixture::Restart();
    std::string player;
    // The first device makes the player and links him. The other two begin with players of their
    // own and must end up with his, the third even though its answers are lost during the link.
    for (const auto& [device, isInATunnel] : {std::pair("first", false), {"second", false}, {"third", true}}) {
        std::filesystem::create_directories(folder / device);
        Game game(line, folder / device);
        game.WaitUntilQuiet();
        PlayFabManager& session = game.Session();
        if (player.empty()) player = session.Account.PlayFabId;
        else EXPECT_NE(session.Account.PlayFabId, player);
        session.facebookManager.provider = std::make_unique<Passport>();
        // The provider keeps a reference to the line, which is a member of the test and so
        // outlives the game.
        if (isInATunnel) session.facebookManager.provider = std::make_unique<InATunnel>(line);
        session.facebookManager.Login();
        game.Step(60 * 60);
        line.losesAnswers = false;
        game.WaitUntilQuiet();
        EXPECT_EQ(session.Account.PlayFabId, player);
        EXPECT_TRUE(session.Account.FacebookLinked());
        ExpectAgreement(game);  // this device is his from now on
    }
}

TEST_F(PlayFabManagerTest, NobodyReadsThatNothingWasLinkedBeforeItIsKnown) {
    settings.Verifiers = {{"facebook", [](const std::string& token) { return token; }}};
    accounts::AccountsFixture::Restart();
    Game game(line, data);
    game.WaitUntilQuiet();
    PlayFabManager& session = game.Session();
    SceneObject& failure = NewObject("Failure");
    // The panel starts hidden, so finding it active at the end would mean that the game had
    // reported a failure.
    failure.SetActive(false);
    session.linkErrorPanel = failure;
    session.facebookManager.provider = std::make_unique<InATunnel>(line);
    session.facebookManager.Login();
    game.Step(60 * 60);
    // The flag is still set only if the token was asked for exactly twice, which shows that the
    // link was tried while answers were being lost.
    EXPECT_TRUE(line.losesAnswers);
    line.losesAnswers = false;
    game.WaitUntilQuiet();
    EXPECT_FALSE(failure.IsActive());
    EXPECT_TRUE(session.Account.FacebookLinked());
}

// With --gtest_shuffle --gtest_repeat=20 it plays a thousand different rounds.
TEST_F(PlayFabManagerTest, GameAndServiceAgreeInWhateverOrderAnswersCome) {
    // The seed comes from the test run, so the same seed starts the same sequence again. This
    // generator also picks the deeds and the pauses between them.
    line.random.seed(uint32_t(testing::UnitTest::GetInstance()->random_seed()));
    line.longestDelay = 90;
    line.lossPercent = 3;
    Game game(line, data);
    PlayFabManager& session = game.Session();
    const std::vector<std::function<void()>> deeds{
        [&] { session.AnonymousLogin(); },
        [&] { session.UpdateAccount(); },
        [&] { session.IncrementSilverCoins(3); },
        [&] { session.Account.TitleData.IncrementStatistic({.won = true}, {.kills = 2}); },
        [&] { LeaderboardData::UpdateEloRating(12, {}); },
        [&] {
            // The purchase changes the balance and the items at the service, so the belongings are
            // asked for again once it has succeeded.
            session.Client().Call(
                accounts::PurchaseItemRequest{session.catalogVersion, "store.chests", "chest.wood", "SC", 400},
                [&](const auto&) { session.UpdateBelongings(); });
        },
    };
    LogIn("elsewhere").Call(accounts::AddUsernamePasswordRequest{"Guest", "let me in", "guest@example.org"});
    game.WaitUntilQuiet();
    // The rounds stop at the first failure, since later differences would only follow from it.
    for (int round = 0; round < 50 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        // In rounds 4, 12, 20 and so on up to 44 the guest logs in. Nothing waits for the login,
        // so the deeds of that round can fall before or after the change of player.
        if (round % 8 == 4) session.LoginUsingAccount("Guest", "let me in", {}, {});
        for (int i = 0; i < 5; ++i) {
            deeds[line.random() % deeds.size()]();
            // A pause of 0 to 59 steps is less than a second, so deeds can overlap with answers
            // still on their way.
            game.Step(int(line.random() % 60));
        }
        game.WaitUntilQuiet();
        ExpectAgreement(game);
    }
}

}  // namespace
}  // namespace vorlan
