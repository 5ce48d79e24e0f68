#pragma once

#include "Classes/Manager/Reply.h"
#include "engine/base/object.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Values from which one is drawn after the other, each as often as it weighs. All but one come out before it
// begins anew.
class ShuffleBag : public Object {
public:
    static ShuffleBag* create() { return make<ShuffleBag>(); }
    bool init() { return true; }

    void add(const std::string& value, int weight);
    const std::string& draw();  // empty when nothing is in it
    const std::vector<std::string>& all() const { return values; }

private:
    std::vector<std::string> values;
    int cursor = -1;  // those up to here are still to come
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

    std::map<std::string, Ref<ShuffleBag>, std::less<>> bags;
};
