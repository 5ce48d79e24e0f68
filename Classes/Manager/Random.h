#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/base/random.h"

#include <map>
#include <string>
#include <vector>

// 0 to below `count`, and 0 where there is nothing to draw from.
inline int roll(int count) { return count > 0 ? randomInt(0, count - 1) : 0; }

// 16 letters by which the server knows a request that comes again. Never of the game's own chance, which a
// test can repeat: a new one must not be taken for an old one.
std::string newKey();

// One of a list, which isn't empty.
template<class List> const auto& pick(const List& list) {
    return list[static_cast<size_t>(randomInt(0, static_cast<int>(list.size()) - 1))];
}

// One of a table's entries, each as likely as its `weight`.
template<class Table> const auto& drawWeighted(const Table& table) {
    int all = 0;
    for (auto& entry : table) all += entry.weight;
    int left = randomInt(1, all);
    auto entry = std::begin(table);
    while ((left -= entry->weight) > 0) ++entry;
    return *entry;
}

// Values from which one is drawn after the other, each as often as it weighs. All but one come out before it
// begins anew.
class ShuffleBag {
public:
    void add(const std::string& value, int weight);
    const std::string& draw();  // empty when nothing is in it

    struct Entry {
        std::string value;
        int weight;
        int left;  // to come before it begins anew
    };
    const std::vector<Entry>& all() const { return entries; }

private:
    std::vector<Entry> entries;
    int64_t left = 0;
};

// The random tables of the master data: what a field's monsters leave, what a prize can be. A value is a
// number, or the name of another table to draw from.
class Random {
public:
    static Random* getInstance();  // with the tables as they are at the first call

    int getRandomNumber(const std::string& table);                   // 0 when it leads to none
    static std::vector<int> getAllValues(const std::string& table);  // each once
    [[nodiscard]] static bool updateRandomDataSet(const Reply& rows);

private:
    Random();

    std::map<std::string, ShuffleBag, std::less<>> bags;
};
