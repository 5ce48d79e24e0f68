#include "Classes/Manager/Random.h"

#include "Classes/Manager/Database.h"
#include "engine/base/text.h"

#include <algorithm>
#include <charconv>
#include <random>
#include <set>

std::string newKey() {
    std::random_device random;
    return format("%08x%08x", random(), random());
}

void ShuffleBag::add(const std::string& value, int weight) {
    if (weight <= 0) return;
    entries.push_back({value, weight, 0});
}

const std::string& ShuffleBag::draw() {
    static const std::string nothing;
    if (entries.empty()) return nothing;
    if (left <= 1) {  // the last one is left where it is
        left = 0;
        for (Entry& entry : entries) left += entry.left = entry.weight;
    }
    int64_t at = randomInt(1, static_cast<int>(std::min<int64_t>(left, INT32_MAX)));
    auto drawn = entries.begin();
    while ((at -= drawn->left) > 0) ++drawn;
    --drawn->left;
    --left;
    return drawn->value;
}

Random* Random::getInstance() {
    static Random* instance = new Random;
    return instance;
}

Random::Random() {
    (void)db::each("Random::init", "SELECT RAND_KEY, VAL, WEIGHT FROM TB_RANDOM ORDER BY rowid",
                   [&](const db::Row& row) { bags[row.text(0)].add(row.text(1), row.integer(2)); });
}

// 0: the value is the name of a table.
static int toNumber(const std::string& value) {
    int number = 0;
    std::from_chars(value.data(), value.data() + value.size(), number);
    return number;
}

int Random::getRandomNumber(const std::string& table) {
    constexpr int longestWay = 100;  // tables that only name each other lead nowhere
    std::string name = table;
    for (int step = 0; step < longestWay; ++step) {
        auto bag = bags.find(name);
        if (bag == bags.end()) return 0;
        name = bag->second.draw();
        if (int number = toNumber(name)) return number;
    }
    return 0;
}

std::vector<int> Random::getAllValues(const std::string& table) {
    std::vector<int> numbers;
    std::set<std::string> seen;
    auto gather = [&](auto& self, const std::string& name) -> void {
        auto& bags = getInstance()->bags;
        auto bag = bags.find(name);
        if (bag == bags.end() || !seen.insert(name).second) return;
        for (const ShuffleBag::Entry& entry : bag->second.all()) {
            int number = toNumber(entry.value);
            if (number == 0) self(self, entry.value);
            else if (std::find(numbers.begin(), numbers.end(), number) == numbers.end())
                numbers.push_back(number);
        }
    };
    gather(gather, table);
    return numbers;
}

bool Random::updateRandomDataSet(const Reply& rows) {
    db::Scope scope;
    for (Reply row : rows)
        if (row.has("RAND_KEY") &&
            !db::exec("Random::updateRandomDataSet",
                      "INSERT OR REPLACE INTO TB_RANDOM (RAND_KEY, VAL, WEIGHT) VALUES (?, ?, ?)",
                      row["RAND_KEY"].asView(), row.text("VAL"), row.integer("WEIGHT")))
            return false;
    return scope.commit();
}
