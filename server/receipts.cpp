#include "server/receipts.h"

#include "server/route.h"
#include "server/store.h"

#include <cstdio>

// A player's "given" in the store: "had", the receipts so far; "numbers", the rewards that were offered last.
namespace server {

static std::string textOf(const Json& value) {
    std::string none = value.text();
    return value.string(none);
}

std::string receiptOf(std::string_view list, const Json& row) {
    if (!row["r_no"].isNull()) return "reward-" + textOf(row["r_no"]);
    uint32_t hash = 0x811c9dc5;
    for (auto& [name, value] : row.members())
        for (char letter : name + "=" + textOf(value) + "\n")
            hash = (hash ^ static_cast<unsigned char>(letter)) * 0x01000193;
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08x", hash);
    return std::string(list) + "-" + digits;
}

void takeReceipts(const std::string& user, const Json& state) {
    if (state["RECEIPTS"].elements().empty()) return;
    Json given = store::load("given", user);
    for (const Json& row : state["RECEIPTS"].elements())
        if (!row.elements().empty()) given["had"][row.elements()[0].string()] = 1;
    store::save("given", user, given);
}

void takeReport(const std::string& user, int64_t before) {
    Json given = store::load("given", user);
    for (const Json& number : given["numbers"].elements())
        if (number.integer() < before) given["had"][receiptOf("", Json{{"r_no", number}})] = 1;
    store::save("given", user, given);
}

Json offered(const std::string& user, std::string_view list, const Json& rows) {
    Json given = store::load("given", user), left = Json::list(), numbers = Json::list();
    for (const Json& row : rows.elements()) {
        if (!std::as_const(given)["had"][receiptOf(list, row)].isNull()) continue;
        left.elements().push_back(row);
        if (!row["r_no"].isNull()) numbers.elements().push_back(row["r_no"]);
        else if (isPlain()) given["had"][receiptOf(list, row)] = 1;
    }
    if (list == "rewards") given["numbers"] = numbers;
    store::save("given", user, given);
    return left.elements().empty() ? Json() : left;
}

}  // namespace server
