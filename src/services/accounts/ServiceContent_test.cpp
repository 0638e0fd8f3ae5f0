/*
 * Loads copies of the service's content that were damaged or cut down on purpose, and checks what
 * the ServiceContent constructor makes of them. A wrong entry has to end in an exception whose
 * text leads an operator to it, while keys that an older folder lacks have to be filled in. Every
 * case first copies VORLAN_CONTENT into a temporary folder and edits the copy there, so the
 * authored files stay as they are.
 */
#include "services/accounts/ServiceContent.h"
#include "services/accounts/ServicePlayer.h"

#include "base/Files.h"
#include "base/TemporaryFolder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>

namespace vorlan::accounts {
namespace {

// An operator who has mistyped something reads where, and why it can't be.
TEST(ServiceContent, NamesFileKeyAndReasonOfAWrongEntry) {
    // File is the name without ".service.json". Right must occur in that file, and each part of
    // Told must occur in the error's message.
    struct Mistake {
        const char *File, *Right, *Wrong;
        std::vector<std::string> Told;
    };
    // The texts are exchanged as plain characters, so a pair may end in the middle of a value: an
    // authored DefaultCharacter of "x" becomes "no x", whatever x is.
    const Mistake mistakes[] = {
        {"stores", R"("ItemId": "chest.wood")", R"("ItemId": "chest.iron")",
            {"store.chests", "chest.iron", "catalogue"}},
        {"rules", R"("DefaultCharacter": ")", R"("DefaultCharacter": "no )", {"DefaultCharacter", "character"}},
        {"rules", "SilverCoinsBase", "SilverCoinBase", {"MatchReward", "SilverCoinBase"}},
        {"rules", R"("RandomMinAppender": 0)", R"("RandomMinAppender": 200)", {"MatchReward.RandomMin", "coins"}},
        {"tables", R"("Weight": 1)", R"("Weight": 0)", {"never drawn"}},
        {"title", R"("UnlockType": "MatchesPlayed")", R"("UnlockType": "Silver")", {"UNLOCKABLE_CONTENT", "silver"}},
        {"title", R"("CoinsPerGemRatio": 50)", R"("CoinsPerGemRatio": 0)", {"STORE_CONFIG.CoinsPerGemRatio"}},
        {"title", R"("Frequency": "Weekly")", R"("Frequency": "Monthly")", {"STORE_CONFIG.Frequency", "Monthly"}},
        {"title", R"("DayOfWeek": "Monday")", R"("DayOfWeek": "Mo")", {"STORE_CONFIG.DayOfWeek", "Mo"}},
        {"catalogue", R"("Type": "Character")", R"("Type": "Charakter")", {"character.", "Charakter"}},
    };
    for (const Mistake& mistake : mistakes) {
        const TemporaryFolder all;
        const std::filesystem::path folder = all.Path / "services";
        CopyServiceContent(VORLAN_CONTENT, all.Path);
        const std::string name = std::string(mistake.File) + ".service.json";
        std::string text = ReadTextFile(folder / name).value();
        const size_t at = text.find(mistake.Right);
        // Stops the test once the content no longer holds the text. Without this, replace would
        // throw out_of_range at npos and say nothing about which entry has to be brought up to
        // date.
        ASSERT_NE(at, text.npos) << mistake.Right;
        ASSERT_TRUE(WriteFile(folder / name, text.replace(at, strlen(mistake.Right), mistake.Wrong)));
        try {
            ServiceContent content(folder);
            // Reached only if the constructor took the mistake. ADD_FAILURE doesn't throw, so the
            // remaining mistakes are still tried.
            ADD_FAILURE() << mistake.Wrong << " was taken";
        } catch (const std::exception& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(name));
            for (const std::string& part : mistake.Told) EXPECT_THAT(error.what(), testing::HasSubstr(part));
        }
    }
}

// The folder of an operator who has changed a price long ago.
TEST(ServiceContent, MatchesPayThoughAnOlderFolderDoesNotSayHowOften) {
    const TemporaryFolder all;
    const std::filesystem::path folder = all.Path / "services";
    CopyServiceContent(VORLAN_CONTENT, all.Path);
    const auto file = folder / "rules.service.json";
    // Read before the file is changed, as the measure for what the shortened file must yield.
    const MatchRewardRules ours = ServiceContent(folder).Rules.MatchReward;
    boost::json::value rules = ParseJson("rules", ReadTextFile(file).value()).Root;
    boost::json::object& reward = rules.at("MatchReward").as_object();
    for (const char* key : {"SecondsForFullPay", "RankedMatchesPerDay", "UnseenMatchesPerDay"}) reward.erase(key);
    // A zero that is written down differs from a key that is absent: it has to survive the
    // loading, while the three erased keys get their values back.
    reward["UnrankedMatchesPerDay"] = 0;
    WriteFile(file, boost::json::serialize(rules));
    MatchRewardRules old = ServiceContent(folder).Rules.MatchReward;
    // Checks the zero and puts our value in its place, so that the next line can compare the two
    // records whole. What could still differ there is an erased key whose default isn't what the
    // shipped file says.
    EXPECT_EQ(std::exchange(old.UnrankedMatchesPerDay, ours.UnrankedMatchesPerDay), 0) << "that is his choice";
    EXPECT_EQ(ToJsonText(old), ToJsonText(ours));
}

}  // namespace
}  // namespace vorlan::accounts
