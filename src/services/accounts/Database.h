#pragma once

#include "services/accounts/Sql.h"

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

namespace vorlan::accounts {

// Where the accounts are kept: in a file of SQLite's, or on a PostgreSQL server that any number of processes share. One
// set of statements serves both. Any thread may call.
class Database {
public:
    // `address` is a file, or begins with "postgresql://". An older database is brought up to date, a newer one refused.
    explicit Database(std::string address);
    ~Database();

    // All statements of `work` see the same state. It may have to run again.
    void Read(const std::function<void(Sql&)>& work);

    // One transaction: on the disk when this returns, and without a trace when `work` returns false or throws. It may have
    // to run again, so `work` changes nothing outside that it can't change twice.
    void Write(const std::function<bool(Sql&)>& work);

private:
    struct Job;

    std::unique_ptr<Sql> Connect() const;
    std::unique_ptr<Sql> Borrow();
    void GiveBack(std::unique_ptr<Sql> connection);
    void CloseIdle();
    void Upgrade();
    void RefuseOtherFile() const;
    void Transact(const char* begin, const std::function<bool(Sql&)>& work);
    void WriteJobs(Sql& sql);
    void EmptyLog(Sql& sql);

    const std::string address;
    const bool isPostgres;
    uint64_t file = 0;  // SQLite's own number of it, once it is open

    std::mutex idleMutex;
    std::vector<std::unique_ptr<Sql>> idle;

    // SQLite lets one write at a time. So one thread does it, and the calls that wait for it share a commit.
    std::mutex jobsMutex;
    std::condition_variable jobsCame;
    std::vector<Job*> jobs;
    bool isClosing = false, hasWritten = false;
    std::condition_variable closing;
    std::thread writer, tidier;
};

}  // namespace vorlan::accounts
