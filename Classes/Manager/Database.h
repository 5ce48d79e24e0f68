#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// The one encrypted database of the game: every statement runs through here, with literal text and bound
// values. A statement that fails is reported under its operation's tag and gives the operation's default.
//
//     int UserStatus::getRank() { return db::value("UserStatus::getRank", "SELECT RANK FROM TB_USER", 0); }
//
// Only the engine thread uses it.
namespace db {

// The text of a statement. Only literals are one, so nothing from outside can become SQL.
class Sql {
public:
    consteval Sql(const char* literal) : text(literal) {}
    // For statements put together from the code's own tables of names. Statements are known by where their
    // text lies, so each is kept for good.
    static Sql built(const std::string& statement);

    const char* text;

private:
    constexpr Sql(const char* kept, int) : text(kept) {}
};

// Which operation runs a statement: the tag of its report.
struct Op {
    Op(const char* operationTag, const char* caller = __builtin_FUNCTION()) :
        tag(operationTag),
        function(caller) {}

    const char* tag;
    const char* function;
};

// A value to bind. It refers to texts and does not copy them.
class Value {
public:
    template<class T, std::enable_if_t<std::is_integral_v<T> || std::is_enum_v<T>, int> = 0>
    Value(T value) : kind(Integer), integer(static_cast<int64_t>(value)) {}
    Value(double value) : kind(Real), real(value) {}
    Value(std::string_view value) : kind(Text), text(value) {}
    Value(const std::string& value) : kind(Text), text(value) {}
    Value(const char* value) : kind(Text), text(value) {}

    enum { Integer, Real, Text } kind;
    int64_t integer = 0;
    double real = 0;
    std::string_view text;
};

// The row that a query stands at. Columns are counted from 0 in the order that the query names them;
// a missing value reads as 0 or the empty text.
class Row {
public:
    explicit Row(sqlite3_stmt* at) : statement(at) {}

    int integer(int column) const;
    int64_t big(int column) const;
    double real(int column) const;
    std::string text(int column) const;
    std::string_view view(int column) const;  // until the next row

    template<class T> T get(int column) const {
        if constexpr (std::is_same_v<T, std::string>) return text(column);
        else if constexpr (std::is_floating_point_v<T>) return static_cast<T>(real(column));
        else return static_cast<T>(big(column));
    }
    // Into fields, one for each column; tells which column is next.
    template<class... T> int read(int column, T&... fields) const {
        ((fields = get<T>(column++)), ...);
        return column;
    }

private:
    sqlite3_stmt* statement;
};

namespace detail {
using OnRow = bool (*)(void* context, const Row& row);  // false: enough
bool run(const Op& op, Sql sql, std::span<const Value> values, OnRow onRow, void* context);
}  // namespace detail

// Runs a statement. False, and reported, when it failed.
template<class... B> [[nodiscard]] bool exec(const Op& op, Sql sql, const B&... values) {
    const std::array<Value, sizeof...(B)> bound{Value(values)...};
    return detail::run(op, sql, bound, nullptr, nullptr);
}

// The same with values that were gathered before.
[[nodiscard]] inline bool exec(const Op& op, Sql sql, std::span<const Value> values) {
    return detail::run(op, sql, values, nullptr, nullptr);
}

// Calls back for each row; a callback that returns false has seen enough.
template<class F, class... B> [[nodiscard]] bool each(const Op& op, Sql sql, F onRow, const B&... values) {
    const std::array<Value, sizeof...(B)> bound{Value(values)...};
    auto step = [](void* context, const Row& row) {
        if constexpr (std::is_void_v<decltype(onRow(row))>) return (*static_cast<F*>(context))(row), true;
        else return static_cast<bool>((*static_cast<F*>(context))(row));
    };
    return detail::run(op, sql, bound, step, &onRow);
}

// The first column of the first row, or `none` when there is no row or the query failed.
template<class T, class... B> T value(const Op& op, Sql sql, T none, const B&... values) {
    (void)each(
        op, sql, [&](const Row& row) { return none = row.get<T>(0), false; }, values...);
    return none;
}
template<class... B> std::string value(const Op& op, Sql sql, const char* none, const B&... values) {
    return value(op, sql, std::string(none), values...);
}

// The same where "none" must not be taken for a value: nothing when there is no row or the query failed.
template<class T, class... B> std::optional<T> find(const Op& op, Sql sql, const B&... values) {
    std::optional<T> found;
    (void)each(
        op, sql, [&](const Row& row) { return found = row.get<T>(0), false; }, values...);
    return found;
}

// What `read` makes of each row, in order; empty when the query failed.
template<class F, class... B> auto list(const Op& op, Sql sql, F read, const B&... values) {
    std::vector<decltype(read(std::declval<const Row&>()))> all;
    if (!each(
            op, sql, [&](const Row& row) { all.push_back(read(row)); }, values...))
        all.clear();
    return all;
}

// What belongs together: all that runs while it lives takes effect at commit(), or not at all. Scopes nest,
// also within DBManager::beginTransaction.
class Scope {
public:
    Scope();
    ~Scope();  // takes everything back that was not committed
    Scope(const Scope&) = delete;
    [[nodiscard]] bool commit();

private:
    bool open;
};

// Writes to a table that has one row, or none yet: the first statement sees to that, the second one takes the
// values. Both happen, or neither.
template<class... B> [[nodiscard]] bool storeOnly(const Op& op, Sql prepare, Sql store, const B&... values) {
    Scope scope;
    return exec(op, prepare) && exec(op, store, values...) && scope.commit();
}

// What nobody gives a second time (a purchase, a gift) is on the disk before its statement returns, as long
// as this lives. It begins outside of any scope.
class Durable {
public:
    Durable();
    ~Durable();
    Durable(const Durable&) = delete;
};

// Another number whenever a row may have changed since: what was read before it is still true as long as it
// stays. So what a list shows in many rows is read once (see Kept in Classes/Model/World/Catalogue.h).
int64_t state();

// --- the connection: for DBManager -----------------------------------------------------------------------
enum class Opened { Yes, NoFile, NotOurs };  // NotOurs: another key, or damaged
// A file that was opened and isn't in use yet. Opening derives the key, which takes a while: any thread may
// do it.
struct File {
    Opened result;
    sqlite3* connection = nullptr;
};
File openFile(const std::string& path, std::string_view key);
Opened use(File file);  // in place of the one before
inline Opened open(const std::string& path, std::string_view key) { return use(openFile(path, key)); }
void close();
bool isOpen();
std::string lastError();
bool script(const std::string& statements);           // made of the code's own names only
std::vector<std::string> columns(const char* table);  // none: there is no such table

}  // namespace db
