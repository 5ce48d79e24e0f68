#include "server/receipts.h"

#include "server/clock.h"
#include "server/route.h"
#include "server/store.h"

#include <cstdio>
#include <set>

// A player's "given" in the store: "had", the receipts so far; "numbers", the rewards that were offered last;
// "seen" and "back", the times of the last visit and of the last return.
namespace server {

static std::string textOf(const Json& value) {
    std::string none = value.text();
    return value.string(none);
}

std::string receiptOf(std::string_view list, const Json& row, int number) {
    if (!row["r_no"].isNull()) return "reward-" + textOf(row["r_no"]);
    uint32_t hash = 0x811c9dc5;
    for (auto& [name, value] : row.members())
        for (char letter : name + "=" + textOf(value) + "\n")
            hash = (hash ^ static_cast<unsigned char>(letter)) * 0x01000193;
    char digits[9];
    std::snprintf(digits, sizeof digits, "%08x", hash);
    return std::string(list) + "-" + digits + (number > 1 ? "-" + std::to_string(number) : "");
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

// What a list no longer has may come again one day, in the same words.
static void forgetOthers(Json& had, std::string_view list, const std::set<std::string>& offered) {
    std::vector<std::string> over;
    for (auto& [receipt, one] : had.members())
        if (receipt.starts_with(std::string(list) + "-") && !offered.contains(receipt))
            over.push_back(receipt);
    for (const std::string& receipt : over) had.remove(receipt);
}

int64_t lastReturn(const std::string& user) {
    constexpr int weeks = 14 * 24 * 3600;
    Json given = store::load("given", user);
    if (seconds() - given["seen"].integer(seconds()) > weeks) given["back"] = seconds();
    given["seen"] = seconds();
    store::save("given", user, given);
    return given["back"].integer();
}

Json offered(const std::string& user, std::string_view list, const Json& rows) {
    Json given = store::load("given", user), left = Json::list(), numbers = Json::list();
    std::set<std::string> receipts;
    for (const Json& row : rows.elements()) {
        int number = 1;
        while (row["r_no"].isNull() && receipts.contains(receiptOf(list, row, number))) ++number;
        std::string receipt = receiptOf(list, row, number);
        receipts.insert(receipt);
        if (!std::as_const(given)["had"][receipt].isNull()) continue;
        left.elements().push_back(row);
        if (!row["r_no"].isNull()) numbers.elements().push_back(row["r_no"]);
        else if (isPlain()) given["had"][receipt] = 1;
    }
    forgetOthers(given["had"], list, receipts);
    if (list == "rewards") given["numbers"] = numbers;
    store::save("given", user, given);
    return left.elements().empty() ? Json() : left;
}

}  // namespace server
