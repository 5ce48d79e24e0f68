/*
 * Keeps receipts as plain keys in TB_RECEIPTS and ties each gift to its key. giveOnce writes the
 * key and runs the giving function in one scope, while keysOf builds keys for server rows from
 * their contents. keepOnly later removes the keys of a list that are no longer offered.
 */
#include "Classes/Model/Player/Receipts.h"

#include "Classes/Manager/Database.h"
#include "engine/base/text.h"

#include <algorithm>
#include <map>

namespace receipts {

bool has(const std::string& key) {
    return db::value("receipts::has", "SELECT count(*) FROM TB_RECEIPTS WHERE KEY = ?", 0, key);
}

std::string find(const std::string& beginning) {
    return db::value("receipts::find", "SELECT KEY FROM TB_RECEIPTS WHERE KEY LIKE ? || '%'", std::string(),
                     beginning);
}

bool write(const std::string& key) {
    return db::exec("receipts::write", "INSERT INTO TB_RECEIPTS (KEY) VALUES (?)", key);
}

bool tearUp(const std::string& key) {
    return db::exec("receipts::tearUp", "DELETE FROM TB_RECEIPTS WHERE KEY = ?", key);
}

bool giveOnce(const std::string& key, const std::function<bool()>& give) {
    // A receipt already there counts as success, and give isn't called.
    if (has(key)) return true;
    db::Durable durable;
    db::Scope scope;
    return write(key) && give() && scope.commit();
}

// The server has the same sum (server/receipts.h).
static std::string keyOf(const char* list, const Reply& row) {
    // An FNV-1a hash over names and values in the order of the row. Changing a detail changes the
    // keys, and gifts already received would count as new.
    uint32_t sum = 2166136261;
    auto add = [&](std::string_view text) {
        for (char c : text) sum = (sum ^ static_cast<unsigned char>(c)) * 16777619;
    };
    for (size_t i = 0; i < row.size(); ++i) {
        add(row.name(i));
        add("=");
        add(row[i].asText());
        add("\n");
    }
    return format("%s-%08x", list, sum);
}

std::vector<std::string> keysOf(const char* list, const Reply& rows) {
    std::vector<std::string> keys;
    std::map<std::string, int> equal;
    for (Reply row : rows) {
        std::string key = keyOf(list, row);
        // Three equal rows get the plain key, then the key with "-2" and with "-3".
        int number = ++equal[key];
        keys.push_back(number > 1 ? format("%s-%d", key.c_str(), number) : key);
    }
    return keys;
}

void keepOnly(const std::string& list, const std::vector<std::string>& offered) {
    // The dash keeps a list "gift" from matching the keys of "gifts".
    auto kept = db::list(
        "receipts::keepOnly", "SELECT KEY FROM TB_RECEIPTS WHERE KEY LIKE ? || '-%'",
        [](const db::Row& row) { return row.text(0); }, list);
    for (const std::string& key : kept)
        if (!std::ranges::count(offered, key)) (void)tearUp(key);
}

}  // namespace receipts
