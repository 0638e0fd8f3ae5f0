#pragma once

#include "services/accounts/AccountsTransport.h"
#include "services/accounts/ConnectionTokens.h"
#include "services/accounts/Database.h"
#include "services/accounts/Feedback.h"
#include "services/accounts/LogIns.h"
#include "services/accounts/MatchRecords.h"
#include "services/accounts/Operations.h"
#include "services/accounts/PasswordRecovery.h"
#include "services/accounts/RankedMatches.h"

namespace vorlan::accounts {

struct AccountsSettings {
    std::string Database;           // a file, or "postgresql://..."
    std::filesystem::path Content;  // the folder with the *.service.json files
    SecretKey SharedKey{};          // of all servers of one operator
    BuildEnvironment Environment = BuildEnvironment::Production;
    bool IsForOnePlayer = false;    // within the game itself
    double NewAccountsAtOnce = 20;  // from one address, and then one more every ten seconds
    int64_t DaysKept = 30;          // of answers, events, ranked matches, and feedback that was passed on
    std::map<std::string, std::string> TitleData{};  // beside what is authored
    std::string Server{};                            // its name among all that share the database
    std::string Address{};                           // of this server, for links in letters
    PasswordRecovery::Postman Postman{};
    FeedbackBoard Board{};
    std::map<std::string, IdentityVerifier> Verifiers{};  // of those outside services that players may come through
};

// The accounts of all players. The game runs it inside itself, or a server does for many; any thread may call.
class Accounts : public RankedMatches, public MatchRecords {
public:
    Accounts(const AccountsSettings& settings, const Clock& clock);

    // `address` is where the call comes from.
    AnswerMessage Handle(const CallMessage& call, const std::string& address = {});

    void Begin(const std::string& matchId, const std::vector<RankedPlayer>& players) override;
    void End(const std::string& matchId, const std::vector<std::string>& present,
        std::optional<int32_t> winningTeam) override;
    void EndRunningMatches();  // as draws: those of this server, which serves nobody now
    MatchRecord RecordOf(const std::string& playFabId) override;
    void NoteMatch(const std::string& playFabId) override;
    const RankedConfig& Ranked() const { return content.For(settings.Environment).Ranked; }
    const std::vector<std::string>& ChatChannels() const { return content.Rules.ChatChannels; }
    std::optional<std::string> SpeakerName(
        const std::string& playFabId);  // none for whoever is banned, or doesn't exist

    void DoChores();        // once a minute: forgets what is old, passes on what players say. Never throws
    int32_t BeginSeason();  // of all rankings; what was reached before stays in the profiles. Returns its number

    HttpAnswer AnswerPasswordPage(const HttpRequest& request) { return recovery.AnswerPage(request); }

private:
    std::string Answer(const CallMessage& call, const std::string& address);
    PreparedCall Prepare(const CallMessage& call, const Caller& caller);
    std::string Read(const PreparedCall& prepared, const CallMessage& call, const std::string& player);
    std::string Change(const PreparedCall& prepared, const CallMessage& call, const std::string& player);
    std::string ContentUrl(const std::string& body) const;
    void RankReferenceAccount();
    void Book(const std::function<bool(Sql&)>& work);
    Transaction MakeTransaction(Sql& sql, const CallMessage& call, const std::string& player) const;
    Transaction LockPlayer(Sql& sql, const CallMessage& call, const std::string& player) const;

    const AccountsSettings settings;
    const Clock& clock;
    const ServiceContent content;
    Database database;
    LogIns logIns;
    const Operations operations;
    const ConnectionTokens tokens;
    PasswordRecovery recovery;
};

}  // namespace vorlan::accounts
