
/*
 * Puts load on an accounts server and prints the measures as one line of JSON. PlayAccounts starts
 * a server of its own unless it is given one, then measures log-ins of new players, log-ins of
 * known ones, purchases and, if there are fools, passwords. These stages run one after another and
 * build on each other: the players of the first are the known ones of the second, and the buyers
 * are numbered after them. Callers belong to one thread each and hear answers only within Update,
 * while all threads share one Failures.
 */
#include "base/CommandLine.h"
#include "base/TemporaryFolder.h"
#include "programs/crowd/ServerProcess.h"
#include "programs/crowd/Shoppers.h"
#include "services/accounts/Accounts.h"
#include "services/accounts/AccountsClient.h"
#include "services/accounts/HttpAccounts.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <mutex>
#include <set>
#include <span>
#include <stdexcept>
#include <thread>

namespace vorlan {
namespace {

using namespace accounts;
using Stopwatch = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr int Threads = 4, PurchasesPerSecond = 500;

struct Options {
    std::string Server, Database;
    int Seconds = 30;
    int Accounts = 0;  // that are there before
    int Kills = 0;
    int Fools = 0;
};

Options ReadOptions(std::span<char*> arguments) {
    Options options;
    CommandLine line("");
    line.Number("--seconds", options.Seconds);
    line.Text("--server", options.Server);
    line.Number("--accounts", options.Accounts);
    line.Text("--database", options.Database);
    line.Number("--fools", options.Fools);
    line.Number("--kill", options.Kills);
    line.Read(arguments);
    return options;
}

struct Result {
    int logIns = 0;                             // a second
    int newAccounts = 0;                        // a second
    double purchaseMedian = 0, purchase99 = 0;  // ms
    double passwordLongest = 0;                 // ms for a name with a password and the log-in with it, beside fools
    int failed = 0;
};
VORLAN_DESCRIBE(Result, (), (logIns, newAccounts, purchaseMedian, purchase99, passwordLongest, failed))

template <class Request>
CallMessage Ask(const Request& request, const std::string& ticket = {}) {
    // Only calls with a ticket get a request ID, a new one each time Ask runs. Whoever sends a
    // copy of such a call again has to replace it, as FoolAround does.
    return {.Operation = Request::Call::Name,
        .Ticket = ticket,
        .RequestId = ticket.empty() ? "" : AccountsClient::NewRequestId(),
        .Body = boost::json::serialize(WriteJson(request))};
}

CallMessage LogIn(int64_t player, bool mayCreate = true) {
    return Ask(LoginWithCustomIDRequest{"device of player " + std::to_string(player), mayCreate});
}

// Throws if the log-in failed, so callers who want to go on after a failure ask Failures::Has
// first.
std::string TicketOf(const AnswerMessage& logIn) {
    if (logIn.Error.Code != ErrorCode::None) throw std::runtime_error(logIn.Error.GenerateErrorReport());
    return std::string(boost::json::parse(logIn.Body).at("SessionTicket").as_string());
}

// Many calls at once over one thread's connections.
class BusyCaller {
public:
    explicit BusyCaller(const std::string& address, const std::string& from = {}) : line(address, from) {}

    // The number links an answer to its callback, whatever order the answers come in. The callback
    // is stored before the call is sent. It runs later, in Update, so what it refers to must live
    // until then.
    void Call(CallMessage call, std::function<void(const AnswerMessage&)> onAnswer) {
        call.Number = ++last;
        waiting[last] = std::move(onAnswer);
        line.Send(std::move(call));
    }
    // Takes all answers that are there and doesn't wait for more. Each callback leaves the map
    // before it runs, so it may make calls itself, and Waiting no longer counts it.
    void Update() {
        while (const auto answer = line.Receive()) {
            const auto found = waiting.find(answer->Number);
            const auto onAnswer = std::move(found->second);
            waiting.erase(found);
            onAnswer(*answer);
        }
    }
    AnswerMessage CallAndWait(CallMessage call) {
        std::optional<AnswerMessage> answer;
        // The call is sent once, as the loop begins; then it sleeps and updates in turn until the
        // answer is set. Callbacks of other calls that are still waiting may run in the meantime.
        for (Call(std::move(call), [&](const AnswerMessage& told) { answer = told; }); !answer; Update())
            std::this_thread::sleep_for(1ms);
        return *answer;
    }
    size_t Waiting() const { return waiting.size(); }

private:
    HttpAccounts line;
    std::map<uint64_t, std::function<void(const AnswerMessage&)>> waiting;
    uint64_t last = 0;
};

// Counts those who went away with nothing, and tells why, once for each reason.
class Failures {
public:
    // Not a mere question: each failed answer it is shown raises the count, so it should see an
    // answer once. The lock is needed as callbacks on several threads come here.
    bool Has(const AnswerMessage& answer) {
        if (answer.Error.Code == ErrorCode::None) return false;
        std::lock_guard lock(mutex);
        ++count;
        if (reasons.insert(answer.Error.Message).second)
            std::fprintf(stderr, "%s\n", answer.Error.GenerateErrorReport().c_str());
        return true;
    }
    // Reads without the lock, so it is for the time when the threads that report have been joined.
    int Count() const { return count; }

private:
    std::mutex mutex;
    std::set<std::string> reasons;
    int count = 0;
};

}  // namespace

template <class Work>
static void OnAllThreads(Work work) {
    // The threads are joined when this vector is destroyed, so the function returns after all work
    // is done. That is why the work may refer to the caller's local variables.
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < Threads; ++thread) threads.emplace_back([=] { work(thread); });
}

// As many log-ins as the server takes. Returns how many a second there were.
static int LogInAsFastAsPossible(
    const std::string& server, int seconds, Failures& failures, const std::function<int64_t()>& nextPlayer) {
    std::atomic<int> done = 0;
    OnAllThreads([&](int) {
        BusyCaller caller(server);
        const auto end = Stopwatch::now() + std::chrono::seconds(seconds);
        // After the end no more calls are made, but the loop stays until the last answers are in,
        // so that these count as well.
        while (Stopwatch::now() < end || caller.Waiting() > 0) {
            // Keeps up to 32 calls on their way for each thread, so the server needn't wait for
            // one answer to travel before it gets the next call.
            while (caller.Waiting() < 32 && Stopwatch::now() < end)
                caller.Call(LogIn(nextPlayer()), [&](const AnswerMessage& answer) { done += !failures.Has(answer); });
            caller.Update();
        }
    });
    return done / seconds;
}

// Each player can pay for one chest. The time counts from when a purchase was due, so a server that falls behind shows.
static void Buy(const std::string& server, int seconds, Failures& failures, Result& result, int64_t firstPlayer) {
    // Each thread writes to a list of its own, which needs no lock; they are merged after all have
    // finished.
    std::vector<std::vector<double>> times(Threads);
    OnAllThreads([&](int thread) {
        BusyCaller caller(server);
        // For 10 seconds this is 500 / 4 * 10 = 1250 players a thread. Thread 2 takes those from
        // firstPlayer + 2500 to firstPlayer + 3749, so no two threads share a player.
        const int count = PurchasesPerSecond / Threads * seconds;
        std::vector<std::string> tickets;
        // All log-ins are finished before the clock for purchases starts, so they neither delay
        // these nor count in their times. Players whose log-in failed leave no ticket and buy
        // nothing.
        for (int i = 0; i < count || caller.Waiting() > 0;) {
            for (; i < count && caller.Waiting() < 32; ++i)
                caller.Call(LogIn(firstPlayer + thread * count + i), [&](const AnswerMessage& answer) {
                    if (failures.Has(answer)) return;
                    tickets.push_back(TicketOf(answer));
                });
            caller.Update();
        }
        const auto start = Stopwatch::now();
        for (size_t i = 0; i < tickets.size() || caller.Waiting() > 0;) {
            // Purchases of one thread are due 1 s * 4 / 500 = 8 ms apart, so number 3 is due after
            // 24 ms. Together the four threads reach 500 a second.
            const auto due = start + i * 1000'000us * Threads / PurchasesPerSecond;
            if (i < tickets.size() && Stopwatch::now() >= due) {
                // The callback keeps its own copy of due, which is another one in the next turn. A
                // failed purchase is counted as such, and its time is kept too.
                caller.Call(Ask(PurchaseItemRequest{"main", "store.chests", "chest.wood", "SC", 400}, tickets[i++]),
                    [&, due](const AnswerMessage& answer) {
                        failures.Has(answer);
                        times[size_t(thread)].push_back(
                            std::chrono::duration<double, std::milli>(Stopwatch::now() - due).count());
                    });
            }
            caller.Update();
            std::this_thread::sleep_for(100us);
        }
    });
    std::vector<double> all;
    for (const auto& each : times) all.insert(all.end(), each.begin(), each.end());
    if (all.empty()) return;
    std::ranges::sort(all);
    // Of 5000 sorted times these are numbers 2500 and 4950. As the list isn't empty, both indices
    // lie within it.
    result.purchaseMedian = all[all.size() / 2];
    result.purchase99 = all[all.size() * 99 / 100];
}

// From one address, and as often as one may ask: names that cost a password's hash, news that somebody has to store, and
// friends who needn't agree.
static void FoolAround(const std::string& server, int number, const std::stop_token& stop) {
    // All fools share this address, while each player with a password has another one, so a limit
    // for each address wouldn't make the players pay for the fools.
    BusyCaller caller(server, "127.0.0.250");
    const std::string name = "device of fool " + std::to_string(number);
    const std::string ticket = TicketOf(caller.CallAndWait(Ask(LoginWithCustomIDRequest{name, true})));
    boost::json::value news = {{"text", std::string(4000, 'x')}};
    const std::vector<CallMessage> misdeeds = {
        Ask(AddUsernamePasswordRequest{"fool" + std::to_string(number), "a fool's password", "fool@fools.example"},
            ticket),
        Ask(LoginWithPlayFabRequest{"player0", "a fool's guess"}), Ask(WritePlayerEventRequest{"folly", news}, ticket),
        Ask(ExecuteCloudScriptRequest{.FunctionName = "SendFriendRequest",
                .FunctionParameter = {{"FriendPlayFabId", "1"}}},
            ticket)};
    for (size_t i = 0; !stop.stop_requested(); ++i) {
        CallMessage call = misdeeds[i % misdeeds.size()];
        // The list was made once, so without a new ID each round would repeat the requests of the
        // first.
        if (!call.Ticket.empty()) call.RequestId = AccountsClient::NewRequestId();
        // With 100 calls unanswered, this turn's misdeed is left out and the next turn goes on to
        // the following one. The pause keeps a fool below 50 calls a second.
        if (caller.Waiting() < 100) caller.Call(std::move(call), [](const AnswerMessage&) {});
        caller.Update();
        std::this_thread::sleep_for(20ms);
    }
}

// One after another, each from an address of his own.
static void LogInWithPasswords(const std::string& server, int fools, Failures& failures, Result& result) {
    constexpr int Players = 25;
    // At the end of the function each of these threads is asked to stop and then joined, so the
    // fools keep on for as long as players are measured.
    std::vector<std::jthread> crowd;
    for (int i = 0; i < fools; ++i)
        crowd.emplace_back([&server, i](const std::stop_token& stop) { FoolAround(server, i, stop); });
    for (int i = 0; i < Players; ++i) {
        BusyCaller caller(server, "127.0.1." + std::to_string(1 + i));
        const std::string name = "player" + std::to_string(i), password = "the password of " + name;
        const AnswerMessage account = caller.CallAndWait(Ask(LoginWithCustomIDRequest{"device of " + name, true}));
        if (failures.Has(account)) continue;
        // The time covers two calls, setting the name with its password and logging in with it,
        // but not the log-in by device before. If the first fails, no time is taken.
        const auto asked = Stopwatch::now();
        if (failures.Has(caller.CallAndWait(
                Ask(AddUsernamePasswordRequest{name, password, name + "@players.example"}, TicketOf(account)))))
            continue;
        failures.Has(caller.CallAndWait(Ask(LoginWithPlayFabRequest{name, password})));
        result.passwordLongest = std::max(
            result.passwordLongest, std::chrono::duration<double, std::milli>(Stopwatch::now() - asked).count());
    }
}

static void Settle(const std::string& database, int count) {
    const Clock clock;
    Accounts accounts({.Database = database, .Content = VORLAN_CONTENT "/services", .NewAccountsAtOnce = 1e12}, clock);
    // The last player stands for all of them. He is asked for without leave to create him, so the
    // question itself adds nobody.
    if (accounts.Handle(LogIn(count - 1, false)).Error.Code == ErrorCode::None) return;  // they are there already
    std::atomic<int> next = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < 200; ++i)  // the more wait for a commit, the fewer commits there are
        threads.emplace_back([&] {
            // The shared counter hands each number to one thread, so no player is created twice.
            // With a count of 0 the threads end at once.
            for (int player; (player = next++) < count;) accounts.Handle(LogIn(player));
        });
}

// Prints what the help of `crowd` promises.
bool PlayAccounts(std::span<char*> arguments) {
    const Options options = ReadOptions(arguments);
    if (options.Kills > 0) return ShopWhileServersDie(options.Database, options.Kills);

    // Declared before the server process, so the folder with its data outlives it.
    const TemporaryFolder folder;
    const std::string database =
        options.Database.empty() ? (folder.Path / "accounts.sqlite").string() : options.Database;
    std::unique_ptr<ServerProcess> own;
    if (options.Server.empty()) {
        Settle(database, options.Accounts);
        own = std::make_unique<ServerProcess>(std::vector<std::string>{
            "--data", folder.Path, "--database", database, "--new-accounts", "1e9", "--requests", "1e6"});
    }
    const std::string server = own ? own->Address() : options.Server;
    // Each of the three main stages gets a third: 30 seconds make 10 each. At least 1 remains, as
    // the rates are divided by it.
    const int seconds = std::max(1, options.Seconds / 3);

    Result result;
    Failures failures;
    // Numbers below this are taken to be there already. For a server given by address nothing is
    // settled here, so --accounts has to tell how many it has.
    std::atomic<int64_t> newPlayer = options.Accounts;
    result.newAccounts = LogInAsFastAsPossible(server, seconds, failures, [&] { return newPlayer++; });
    std::atomic<int64_t> knownPlayer = 0;
    const int64_t known = newPlayer;
    // Jumps through the known players instead of going in order: with 1000 of them come 0, 919,
    // 838 and so on. Unless their number is a multiple of 7919, each gets his turn before one
    // comes again.
    result.logIns = LogInAsFastAsPossible(server, seconds, failures, [&] { return knownPlayer++ * 7919 % known; });
    Buy(server, seconds, failures, result, known);
    if (options.Fools > 0) LogInWithPasswords(server, options.Fools, failures, result);
    result.failed = failures.Count();
    std::printf("%s\n", boost::json::serialize(WriteJson(result)).c_str());
    return result.failed == 0;
}

}  // namespace vorlan
