#include "base/Files.h"
#include "base/Log.h"
#include "net/HttpServer.h"
#include "programs/server/ContentArchive.h"
#include "programs/server/MeetingPlace.h"
#include "services/accounts/Accounts.h"
#include "services/accounts/CardBoard.h"
#include "services/accounts/HttpAccounts.h"
#include "services/accounts/Secrets.h"

#include <fcntl.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <netdb.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <stdexcept>

using namespace vorlan;

// Where others on the same net find this machine.
static std::vector<std::string> OwnAddresses() {
    std::vector<std::string> addresses{"localhost"};
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return addresses;
    for (const ifaddrs* each = first; each; each = each->ifa_next) {
        char name[NI_MAXHOST];
        if (each->ifa_addr && each->ifa_addr->sa_family == AF_INET &&
            getnameinfo(each->ifa_addr, sizeof(sockaddr_in), name, sizeof name, nullptr, 0, NI_NUMERICHOST) == 0 &&
            std::string_view(name) != "127.0.0.1")
            addresses.push_back(name);
    }
    freeifaddrs(first);
    return addresses;
}

static accounts::PasswordRecovery::Postman MakePostman(const MailServer& mail) {
    if (!mail.IsThere()) return {};
    return [mail](const auto& to, const auto& subject, const auto& text) { return SendMail(mail, to, subject, text); };
}

// Journeys can't wait for a chest to open. Only a server that was started for them has this door.
static HttpAnswer MoveClock(Clock& clock, const HttpRequest& request) {
    const auto seconds = std::strtoll(request.Body.c_str(), nullptr, 10);
    clock.Advance(std::chrono::seconds(seconds));
    return {200, FormatTime(clock.Now()), "text/plain"};
}

// The same after a restart, and that of no other server, though some may share this one's folder or a copy of it.
static std::string OwnName(const ServerOptions& options) {
    for (int place = 1;; ++place) {
        const std::string path = options.Data / ("server" + std::to_string(place) + ".name");
        const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
        if (file < 0) throw std::runtime_error(path + " can't be written");
        std::string name(accounts::RandomText());
        if (flock(file, LOCK_EX | LOCK_NB) != 0) close(file);  // it belongs to another one that runs
        else if (pread(file, name.data(), name.size(), 0) == 0 &&
                 pwrite(file, name.data(), name.size(), 0) != ssize_t(name.size()))
            throw std::runtime_error(path + " can't be written");
        else return name + std::string(EnumName(options.Regions.front()));  // and the file stays locked
    }
}

static sigset_t Endings() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGTERM);
    sigaddset(&signals, SIGINT);
    return signals;
}

static void Serve(const ServerOptions& options) {
    std::filesystem::create_directories(options.Data);
    if (options.IsForTests) accounts::HashPasswordsQuickly();
    Clock clock;
    const accounts::SecretKey sharedKey = accounts::LoadSharedKey(options.Data / "shared.key");
    ContentArchive archive;
    accounts::Accounts accounts(
        {.Database = options.Database.empty() ? (options.Data / "accounts.sqlite").string() : options.Database,
            .Content = options.Content / "services",
            .SharedKey = sharedKey,
            .NewAccountsAtOnce = options.NewAccounts,
            .DaysKept = options.DaysKept,
            .TitleData = {{Regions::Key, MeetingPlace::Regions(options)},
                {"ASSET_BUNDLE_CONFIG", archive.Configuration()}},
            .Server = OwnName(options),
            .Address = options.Address,
            .Postman = MakePostman(options.Mail),
            .Board = accounts::CardBoard(options.FeedbackBoard, options.FeedbackLists)},
        clock);
    if (options.BeginsSeason) {
        std::printf("Season %d has begun\n", accounts.BeginSeason());
        return;
    }

    accounts.EndRunningMatches();  // since a crash
    const TlsKey key = LoadTlsKey(options.Data);
    const HttpServer server({.Port = options.Port,
                                .Key = key,
                                .ConnectionsPerAddress = int(std::min(4 * options.Requests, 1e6)),
                                .RequestsAtOncePerAddress = 4 * options.Requests,
                                .RequestsPerSecondPerAddress = options.Requests},
        [&](const HttpRequest& request) -> HttpAnswer {
            if (request.Path.starts_with(accounts::AccountsPath)) return AnswerCall(accounts, request);
            if (request.Path.starts_with(ContentArchive::Path)) return archive.Answer(request);
            if (request.Path.starts_with(accounts::PasswordRecovery::Path)) return accounts.AnswerPasswordPage(request);
            if (options.IsForTests && request.Path == "/clock") return MoveClock(clock, request);
            return {404, "", "text/plain"};
        });
    const accounts::ConnectionTokens tokens(sharedKey, clock);
    MeetingPlace meetingPlace(server.Port(), options, tokens, accounts);
    for (const std::string& host : OwnAddresses())
        std::printf("https://%s:%d/#%s\n", host.c_str(), server.Port(), key.Fingerprint.c_str());
    std::fflush(stdout);

    const sigset_t endings = Endings();
    const timespec minute{.tv_sec = 60, .tv_nsec = 0};
    while (sigtimedwait(&endings, nullptr, &minute) < 0) accounts.DoChores();
    LogInfo("Finishing what was asked");
    meetingPlace.FinishMatches();
    accounts.EndRunningMatches();
    std::puts(meetingPlace.Report().c_str());
}

// Everybody's line takes one, and a program has a thousand until it asks for what it may have.
static void AllowManyFiles() {
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// A match that the service plays takes half a megabyte. The allocator keeps such pieces for itself, unless it is told the
// size from which on the system gets them back at once.
static void ReturnFreeMemory() { mallopt(M_MMAP_THRESHOLD, 128 * 1024); }

int main(int argc, char** argv) {
    ReturnFreeMemory();
    umask(077);                          // the data folder is nobody else's business
    const sigset_t endings = Endings();  // blocked here, so that every thread leaves them to `Serve`
    pthread_sigmask(SIG_BLOCK, &endings, nullptr);
    signal(SIGPIPE, SIG_IGN);
    AllowManyFiles();
    try {
        Serve(ReadServerOptions(argc, argv));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
