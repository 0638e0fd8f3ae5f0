#pragma once

#include <soci/soci.h>

#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <typeindex>
#include <unordered_map>
#include <vector>

namespace vorlan::accounts {

// One connection to a database. Values never become part of a statement's text; they take the places of :1, :2 and so on.
//
//     if (auto row = sql.One<std::string, int64_t>("SELECT name, created FROM player WHERE id = :1", id)) ...
//
// No column is ever null. Each statement is prepared once.
class Sql {
public:
    Sql(const soci::backend_factory& backend, const std::string& connection) : session(backend, connection) {}

    // A statement that is needed but once.
    void Run(const std::string& text) { session << text; }

    // Returns how many rows it changed.
    template <class... Values>
    int64_t Do(const char* text, const Values&... values) {
        auto& statement = Find<std::tuple<>, std::tuple<Stored<Values>...>>(text);
        statement.Run(std::tuple<Stored<Values>...>(values...));
        return statement.Handle.get_affected_rows();
    }

    template <class... Columns, class... Values>
    std::optional<std::tuple<Columns...>> One(const char* text, const Values&... values) {
        auto& statement = Find<std::tuple<Stored<Columns>...>, std::tuple<Stored<Values>...>>(text);
        if (!statement.Run(std::tuple<Stored<Values>...>(values...))) return std::nullopt;
        std::tuple<Columns...> row(statement.Row);
        while (statement.Handle.fetch()) {}  // ends the statement, which would hold back others
        return row;
    }

    // Calls `use(columns...)` for each row.
    template <class... Columns, class Use, class... Values>
    void Each(const char* text, Use&& use, const Values&... values) {
        auto& statement = Find<std::tuple<Stored<Columns>...>, std::tuple<Stored<Values>...>>(text);
        std::vector<std::tuple<Columns...>> rows;  // `use` may ask for more, by the same statement
        for (bool hasRow = statement.Run(std::tuple<Stored<Values>...>(values...)); hasRow;
            hasRow = statement.Handle.fetch())
            rows.emplace_back(statement.Row);
        for (const auto& row : rows) std::apply(use, row);
    }

private:
    template <class T>
    using Stored = std::conditional_t<std::is_convertible_v<T, std::string>, std::string, long long>;

    template <class Columns, class Values>
    struct Statement {
        Columns Row;
        Values Bound;
        soci::statement Handle;

        Statement(soci::session& session, const char* text) : Handle(session) {
            std::apply([&](auto&... column) { (Handle.exchange(soci::into(column)), ...); }, Row);
            std::apply([&](auto&... value) { (Handle.exchange(soci::use(value)), ...); }, Bound);
            Handle.alloc();
            Handle.prepare(text);
            Handle.define_and_bind();
        }
        bool Run(Values values) {
            Bound = std::move(values);
            return Handle.execute(true);
        }
    };

    template <class Columns, class Values>
    Statement<Columns, Values>& Find(const char* text) {
        using Kind = Statement<Columns, Values>;
        auto& found = statements[{text, typeid(Kind)}];
        if (!found) found = std::make_shared<Kind>(session, text);
        return *static_cast<Kind*>(found.get());
    }

    using Key = std::pair<const char*, std::type_index>;
    struct Hash {
        size_t operator()(const Key& key) const { return std::hash<const char*>()(key.first) ^ key.second.hash_code(); }
    };
    soci::session session;
    std::unordered_map<Key, std::shared_ptr<void>, Hash> statements;
};

}  // namespace vorlan::accounts
