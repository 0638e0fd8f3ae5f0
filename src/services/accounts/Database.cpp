#include "services/accounts/Database.h"

#include "services/accounts/Schema.h"

#include <soci/postgresql/soci-postgresql.h>
#include <soci/sqlite3/soci-sqlite3.h>
#include <sys/stat.h>

#include <chrono>
#include <future>
#include <stdexcept>

namespace vorlan::accounts {
namespace {

constexpr int MostTries = 20;

}  // namespace

// The library adds a "=" to an address without any. A "?" may belong to the password.
static std::string WithOption(const std::string& address) {
    if (address.find('=') != address.npos) return address;
    return address + (address.ends_with('?') ? "" : "?") + "application_name=vorlan";
}

// When the library finds out by itself, there is no state: five blanks.
static bool IsLost(const soci::postgresql_soci_error& error) {
    const std::string state = error.sqlstate();
    return state.starts_with("08") || state.starts_with("57P") || state == "     " ||
           error.get_error_category() == soci::soci_error::connection_error;
}

// The server asks to run a transaction again that got in another's way. A lost connection is worth a try too: what came
// through is known by its request.
static bool IsWorthAnotherTry(const soci::postgresql_soci_error& error) {
    const std::string state = error.sqlstate();
    return state == "40001" || state == "40P01" || IsLost(error);
}

static uint64_t NumberOf(const std::string& path) {
    struct stat file{};
    return stat(path.c_str(), &file) == 0 ? file.st_ino : 0;
}

struct Database::Job {
    const std::function<bool(Sql&)>& Work;
    std::exception_ptr Failure{};
    // A semaphore would yield the processor again and again, which takes seconds on a busy one.
    std::promise<void> Done{};

    void Run(Sql& sql) {
        bool isGood = false;
        sql.Do("SAVEPOINT job");
        try {
            isGood = Work(sql);
        } catch (...) { Failure = std::current_exception(); }
        if (!isGood) sql.Do("ROLLBACK TO job");
        sql.Do("RELEASE job");
    }
    void Answer() {
        if (Failure) Done.set_exception(Failure);
        else Done.set_value();
    }
};

Database::Database(std::string where)
    : address(std::move(where)),
      isPostgres(address.starts_with("postgresql://") || address.starts_with("postgres://")) {
    try {
        Upgrade();
    } catch (const soci::sqlite3_soci_error& error) {
        throw soci::sqlite3_soci_error(address + ": " + error.get_error_message(), error.result());
    }
    if (isPostgres) return;
    file = NumberOf(address);
    auto forWriter = Connect(), forTidier = Connect();  // here, where somebody hears of it when they fail
    forWriter->Run("PRAGMA cache_size = -64000");
    writer = std::thread([this, sql = std::move(forWriter)] { WriteJobs(*sql); });
    tidier = std::thread([this, sql = std::move(forTidier)] { EmptyLog(*sql); });
}

Database::~Database() {
    if (!writer.joinable()) return;
    {
        std::lock_guard lock(jobsMutex);
        isClosing = true;
    }
    jobsCame.notify_one();
    closing.notify_one();
    writer.join();
    tidier.join();
}

std::unique_ptr<Sql> Database::Connect() const {
    if (isPostgres) {
        auto sql = std::make_unique<Sql>(soci::postgresql, WithOption(address));
        sql->Run("SET client_min_messages = warning");
        return sql;
    }
    auto sql = std::make_unique<Sql>(soci::sqlite3, "dbname=\"" + address + "\" timeout=30");
    for (const char* setting : {"PRAGMA journal_mode = WAL", "PRAGMA synchronous = FULL", "PRAGMA cache_size = -2000",
             "PRAGMA mmap_size = 4000000000", "PRAGMA wal_autocheckpoint = 0", "PRAGMA temp_store = MEMORY"})
        sql->Run(setting);
    return sql;
}

// Somebody has put a copy in its place, say yesterday's. What is written now would be lost, and the log of the one would end up
// in the other.
void Database::RefuseOtherFile() const {
    if (file != 0 && NumberOf(address) != file)
        throw std::runtime_error(
            address + " was replaced. End its servers, and remove " + address + "-wal before they start anew");
}

std::unique_ptr<Sql> Database::Borrow() {
    {
        std::lock_guard lock(idleMutex);
        if (!idle.empty()) {
            auto connection = std::move(idle.back());
            idle.pop_back();
            return connection;
        }
    }
    RefuseOtherFile();
    return Connect();
}

void Database::GiveBack(std::unique_ptr<Sql> connection) {
    std::lock_guard lock(idleMutex);
    idle.push_back(std::move(connection));
}

void Database::CloseIdle() {
    std::vector<std::unique_ptr<Sql>> closing;
    std::lock_guard lock(idleMutex);
    std::swap(closing, idle);
}

// Of several processes that start at once, one does the work and the others wait for it.
void Database::Upgrade() {
    const auto steps = SchemaSteps(isPostgres);
    const auto sql = Connect();
    sql->Run(isPostgres ? "BEGIN" : "BEGIN IMMEDIATE");
    if (isPostgres) sql->Run("SELECT pg_advisory_xact_lock(860911)");
    sql->Run("CREATE TABLE IF NOT EXISTS schema_version (version BIGINT NOT NULL)");
    const auto row = sql->One<int64_t>("SELECT version FROM schema_version");
    size_t version = row ? size_t(std::get<0>(*row)) : 0;
    if (!row) sql->Do("INSERT INTO schema_version (version) VALUES (0)");
    if (version > steps.size()) throw std::runtime_error("a newer version of this program has kept these accounts");
    for (; version < steps.size(); ++version)
        for (const std::string& statement : steps[version]) sql->Run(statement);
    sql->Do("UPDATE schema_version SET version = :1", version);
    sql->Run("COMMIT");
}

void Database::Read(const std::function<void(Sql&)>& work) {
    Transact(isPostgres ? "BEGIN ISOLATION LEVEL REPEATABLE READ, READ ONLY" : "BEGIN", [&](Sql& sql) {
        work(sql);
        return true;
    });
}

void Database::Write(const std::function<bool(Sql&)>& work) {
    if (isPostgres) return Transact("BEGIN", work);
    Job job{work};
    std::future<void> done = job.Done.get_future();
    {
        std::lock_guard lock(jobsMutex);
        jobs.push_back(&job);
    }
    jobsCame.notify_one();
    done.get();
}

void Database::WriteJobs(Sql& sql) {
    for (std::vector<Job*> batch;; batch.clear()) {
        {
            std::unique_lock lock(jobsMutex);
            jobsCame.wait(lock, [this] { return isClosing || !jobs.empty(); });
            if (jobs.empty()) return;
            std::swap(batch, jobs);
            hasWritten = true;
        }
        try {
            RefuseOtherFile();
            sql.Do("BEGIN IMMEDIATE");
            for (Job* job : batch) job->Run(sql);
            sql.Do("COMMIT");
        } catch (...) {  // a full disk, say: nobody's work is kept
            for (Job* job : batch) job->Failure = std::current_exception();
            try {
                sql.Do("ROLLBACK");
            } catch (const soci::soci_error&) {}  // it was undone already
        }
        for (Job* job : batch) job->Answer();
    }
}

// SQLite writes into a log first, and what stands there has to go into the file some time. No write waits for that, unless
// the log has grown so long that it must begin anew.
void Database::EmptyLog(Sql& sql) {
    constexpr int64_t LongLog = 16'000;  // pages
    std::unique_lock lock(jobsMutex);
    while (!closing.wait_for(lock, std::chrono::seconds(1), [this] { return isClosing; })) {
        if (!std::exchange(hasWritten, false)) continue;
        lock.unlock();
        try {
            const auto [isBusy, pages, done] =
                sql.One<int64_t, int64_t, int64_t>("PRAGMA wal_checkpoint(PASSIVE)").value();
            if (pages > LongLog) sql.One<int64_t, int64_t, int64_t>("PRAGMA wal_checkpoint(RESTART)");
        } catch (const soci::soci_error&) {}  // a full disk, say: the log keeps all until there is room
        lock.lock();
    }
}

void Database::Transact(const char* begin, const std::function<bool(Sql&)>& work) {
    for (int tries = 1;; ++tries) {
        auto sql = Borrow();
        try {
            sql->Do(begin);
            sql->Do(work(*sql) ? "COMMIT" : "ROLLBACK");
            return GiveBack(std::move(sql));
        } catch (const soci::postgresql_soci_error& error) {
            // This connection ends here, and its transaction with it. The others ended with the same server.
            if (IsLost(error)) CloseIdle();
            if (tries == MostTries || !IsWorthAnotherTry(error)) throw;
        } catch (...) {
            sql->Do("ROLLBACK");
            GiveBack(std::move(sql));
            throw;
        }
    }
}

}  // namespace vorlan::accounts
