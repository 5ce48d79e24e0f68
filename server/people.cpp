#include "server/people.h"

#include "server/clock.h"
#include "server/luck.h"
#include "server/route.h"
#include "server/store.h"
#include "server/world.h"

#include <algorithm>
#include <mutex>
#include <sstream>

namespace server {

// --- who there is -----------------------------------------------------------------------------------------

static Person::Dragon readDragon(const Json& row) {
    Person::Dragon dragon{number(row["no"]), number(row["lv"]), number(row["capsule"]), number(row["skin"])};
    dragon.own = {number(row["hp"]), number(row["at"]), number(row["df"])};
    for (size_t i = 0; i < dragon.gems.size(); ++i) dragon.gems[i] = number(row["g" + std::to_string(i + 1)]);
    dragon.accessory = number(row["ac"]);
    return dragon;
}

static void putOn(Person::Dragon& dragon, const Json& item) {
    static constexpr std::pair<std::string_view, int Person::Values::*> kinds[] = {
        {"D_HP", &Person::Values::hp},     {"D_ATT", &Person::Values::att},
        {"D_DEF", &Person::Values::def},   {"D_CRITICAL", &Person::Values::critical},
        {"D_FEE", &Person::Values::dodge},
    };
    int no = number(item["ITEM_NO"]);
    auto count = std::count(dragon.gems.begin(), dragon.gems.end(), no) + (dragon.accessory == no);
    for (auto [status, value] : kinds)
        if (item["D_STATUS"].string() == status)
            dragon.worn.*value += static_cast<int>(count) * number(item["D_RATE"]);
}

static std::vector<Person> readPeople() {
    std::vector<Person> all;
    for (const Json& row : world::rows("players"))
        all.push_back({number(row["user_no"]),
                       row["user_code"].string(),
                       row["name"].string(),
                       static_cast<int>(all.size()),
                       number(row["point"]),
                       number(row["book"]),
                       number(row["cards"]),
                       {number(row["solo_wins"]), number(row["solo_losses"])},
                       {number(row["tag_wins"]), number(row["tag_losses"])},
                       {}});
    std::vector<Json> items = world::rows("items"), species = world::rows("dragons");
    for (const Json& row : world::rows("player-dragons")) {
        Person::Dragon dragon = readDragon(row);
        for (const Json& item : items) putOn(dragon, item);
        for (const Json& kind : species)
            if (number(kind["D_NO"]) == dragon.no) dragon.element = kind["D_TYPE"].string();
        for (Person& person : all)
            if (person.no == number(row["user_no"])) person.dragons.push_back(dragon);
    }
    return all;
}

// Asked for all the time, and slow to read.
std::vector<Person> people() {
    static std::mutex lock;
    static std::vector<Person> known;
    static int64_t since = 0;
    std::lock_guard guard(lock);
    if (int64_t changed = world::changedAt(); changed != since) known = readPeople(), since = changed;
    return known;
}

// --- who plays on this machine ----------------------------------------------------------------------------

// The game shows a player's number as a code: its digits in another order.
static constexpr int digitOrder[] = {3, 0, 5, 1, 4, 2};

static std::string playersCode(int no) {
    std::string code = "k";
    for (int digit : digitOrder) code += "0123456789abcdef"[no >> 4 * digit & 15];
    return code;
}

static int playersNumber(std::string_view code) {
    int no = 0;
    for (size_t i = 0; i < std::size(digitOrder) && i + 1 < code.size(); ++i)
        no |= static_cast<int>(std::string_view("0123456789abcdef").find(code[i + 1]) & 15)
           << 4 * digitOrder[i];
    return no;
}

// As far as the saved state tells.
static std::optional<Person> playerOf(int no) {
    const Json document = store::load("player", std::to_string(no));
    if (document.isNull()) return std::nullopt;
    const Json state = Json::parse(document["state"].string());
    auto value = [](const std::vector<Json>& row, size_t at) {
        return at < row.size() ? static_cast<int>(row[at].integer()) : 0;
    };
    auto count = [&](const char* section, size_t column) {
        return static_cast<int>(std::ranges::count_if(
            state[section].elements(), [&](const Json& row) { return value(row.elements(), column) > 0; }));
    };
    constexpr size_t grownUp = 4, owned = 1;  // the book has a row for each dragon that there is
    auto kinds = std::max<int>(1, static_cast<int>(state["BOOK"].elements().size()));
    Person person{no,
                  playersCode(no),
                  document["nick"].string(),
                  9999,
                  value(state["USER"].elements(), 9),
                  100 * count("BOOK", grownUp) / kinds,
                  count("CARD", owned)};
    for (const Json& row : state["DRAGONS"].elements()) {
        auto& all = row.elements();
        Person::Dragon dragon{value(all, 0), value(all, 13), value(all, 27), value(all, 29)};
        dragon.own = {value(all, 4), value(all, 5), value(all, 6)};
        for (size_t i = 0; i < dragon.gems.size(); ++i) dragon.gems[i] = value(all, 8 + i);
        dragon.accessory = value(all, 19);
        bool isMain = value(all, 2);
        person.dragons.insert(isMain ? person.dragons.begin() : person.dragons.end(), dragon);
    }
    if (person.dragons.empty()) person.dragons.push_back({1, 1});
    return person;
}

template<class Test> static std::optional<Person> first(Test&& test) {
    std::vector<Person> all = people();
    auto found = std::find_if(all.begin(), all.end(), test);
    return found == all.end() ? std::nullopt : std::optional(*found);
}

static std::optional<Person> byCode(const std::vector<Person>& all, std::string_view code) {
    std::string small(code);
    for (char& letter : small) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    for (const Person& person : all)
        if (person.code == small) return person;
    return small.size() == std::size(digitOrder) + 1 ? playerOf(playersNumber(small)) : std::nullopt;
}
std::optional<Person> byCode(std::string_view code) { return byCode(people(), code); }
std::optional<Person> byNumber(int no) {
    if (auto player = playerOf(no)) return player;
    return first([&](const Person& person) { return person.no == no; });
}

bool plays(const std::string& user) { return !store::load("player", user).isNull(); }
Json stateOf(const std::string& user) { return Json::parse(store::load("player", user)["state"].string()); }

std::vector<Person> search(const std::string& nameOrCode) {
    std::vector<Person> found;
    if (auto person = byCode(nameOrCode)) found.push_back(*person);
    if (auto named = byNumber(static_cast<int>(store::load("nickname", nameOrCode)["player"].integer())))
        found.push_back(*named);
    for (const Person& person : people())
        if (person.name == nameOrCode) found.push_back(person);
    return found;
}

std::vector<Rival> rivalsFor(const Request& request) {
    constexpr int luck = 6, levelsOfCapsule = 5;  // that a change is worth
    int level = number(request["level"]), capsule = number(request["capsule"]);
    std::vector<std::pair<int, Rival>> all;
    for (const Person& person : people()) {
        auto distance = [&](const Person::Dragon& dragon) {
            return std::abs(dragon.level - level) + levelsOfCapsule * std::abs(dragon.capsule - capsule);
        };
        auto fitting = std::ranges::min_element(person.dragons, {}, distance);
        if (fitting == person.dragons.end()) continue;
        auto place = static_cast<size_t>(fitting - person.dragons.begin());
        all.push_back({distance(*fitting) + roll(luck), {person, place}});
    }
    std::ranges::stable_sort(all, {}, [](auto& one) { return one.first; });
    std::vector<Rival> rivals;
    for (auto& one : all) rivals.push_back(std::move(one.second));
    return rivals;
}

std::vector<Person> friendsOf(std::string_view userNo) {
    constexpr size_t atFirst = 10, apart = 2;
    std::vector<Person> all = people(), friends;
    Json codes = store::load("friends", userNo);
    if (codes.isNull())
        for (size_t i = 0; i < atFirst; ++i) friends.push_back(all.at(i * apart));
    for (const Json& code : codes.elements())
        if (auto person = byCode(all, code.string())) friends.push_back(*person);
    return friends;
}

// --- what the game asks for -------------------------------------------------------------------------------

static Json lentDragon(const Person& person, const Person::Dragon& dragon, const char* lender) {
    Json row{{lender, person.no},       {"nick", person.name},     {"not_chosen", 0},
             {"d_no", dragon.no},       {"d_lv", dragon.level},    {"d_cs", dragon.capsule},
             {"d_hp", dragon.own.hp},   {"d_att", dragon.own.att}, {"d_def", dragon.own.def},
             {"d_ac", dragon.accessory}};
    for (size_t i = 0; i < dragon.gems.size(); ++i) row["d_g" + std::to_string(i + 1)] = dragon.gems[i];
    return row;
}

// The arena's hit points have the extra in them.
static void addRival(Json& row, const Person::Dragon& dragon, const std::string& ending) {
    const std::pair<const char*, int> members[] = {
        {"dragon_no", dragon.no},       {"level", dragon.level},      {"hp", dragon.own.hp + dragon.worn.hp},
        {"hp_add", dragon.worn.hp},     {"att", dragon.own.att},      {"att_add", dragon.worn.att},
        {"def", dragon.own.def},        {"def_add", dragon.worn.def}, {"criticalPlus", dragon.worn.critical},
        {"feePlus", dragon.worn.dodge}, {"capsule", dragon.capsule},  {"skin", dragon.skin},
    };
    for (auto [member, value] : members) row[member + ending] = value;
}

static Json rival(const Person& person, const Person::Dragon& dragon) {
    Json row{{"name", person.name}, {"point", person.point}, {"rank", person.rank}, {"win_cnt", 0}};
    addRival(row, dragon, "");
    return row;
}

Json rowFor(const Person& person, Form form, size_t which) {
    const Person::Dragon& dragon = person.dragons.at(which % person.dragons.size());
    switch (form) {
    case Form::Friend:
        return {{"user_no", person.no},
                {"user_code", person.code},
                {"name", person.name},
                {"point", person.point},
                {"top", person.rank},
                {"percent", std::to_string(person.book)},
                {"card", std::to_string(person.cards)},
                {"status", 2},
                {"favorite", 0},
                {"gift_yn", 0},
                {"gift_able", 1},
                {"d_no", dragon.no},
                {"level", dragon.level}};
    case Form::Member:
        return {{"user_no", person.no},
                {"user_code", person.code},
                {"name", person.name},
                {"g_point", person.point / 100},
                {"m_level", 3}};
    case Form::Partner: return lentDragon(person, dragon, "f_no");
    case Form::Bot: return lentDragon(person, dragon, "botNo");
    case Form::Rival: return rival(person, dragon);
    case Form::Team: {
        Json row = rival(person, dragon);
        for (size_t i : {1, 2})
            addRival(row, person.dragons[(which + i) % person.dragons.size()], std::to_string(i + 1));
        return row;
    }
    case Form::Ranker:
        return {{"Nick", person.name},
                {"Point", std::to_string(person.point)},
                {"Point_Month", std::to_string(person.point / 10)},
                {"Rank", std::to_string(person.rank)},
                {"win", person.solo.wins},
                {"lose", person.solo.losses},
                {"tag_win", person.tag.wins},
                {"tag_lose", person.tag.losses}};
    case Form::Raider:
        return {{"user_rank", person.rank},
                {"user_point", person.point},
                {"user_nick", person.name},
                {"point", person.point / 100},
                {"active", 1 + person.no % 5}};
    case Form::Speaker: return {{"nickname", person.name}, {"userno", person.no}};
    }
    return {};
}

// --- what they say ----------------------------------------------------------------------------------------

std::vector<std::string> lines(std::string_view mood, std::string_view language) {
    if (language == "cn") language = "tw";  // the channel's name
    std::vector<std::string> found, english;
    for (const Json& row : world::rows("chatter")) {
        if (row["mood"].string() != mood) continue;
        if (row["language"].string() == language) found.push_back(row["line"].string());
        if (row["language"].string() == "en") english.push_back(row["line"].string());
    }
    return found.empty() ? english : found;
}

std::string say(std::string_view mood, std::string_view language) {
    std::vector<std::string> all = lines(mood, language);
    return all.empty() ? "" : anyOf(all);
}

// --- a visit to somebody's cave ---------------------------------------------------------------------------

// Always the same part of all that there is: as many of a hundred as given.
static bool has(const Person& person, int thing, int percent) {
    return (person.no + thing * 37) % 100 < percent;
}

static Json dragonsOf(const Person& person) {
    Json list = Json::list();
    for (const Person::Dragon& dragon : person.dragons) {
        Json& row = list.elements().emplace_back(Json{{"no", dragon.no},
                                                      {"lv", dragon.level},
                                                      {"capsule", dragon.capsule},
                                                      {"hp", dragon.own.hp},
                                                      {"at", dragon.own.att},
                                                      {"df", dragon.own.def},
                                                      {"ac", dragon.accessory},
                                                      {"skin", dragon.skin}});
        for (size_t i = 0; i < dragon.gems.size(); ++i) row["g" + std::to_string(i + 1)] = dragon.gems[i];
    }
    return list;
}

// How far somebody is with a mission or an honor, who reaches its last goal with so much of the book.
struct Deed {
    int no, count, level;
    bool isDone;
};
static std::vector<Deed> deedsOf(const Person& person, std::string_view kind) {
    std::vector<Deed> deeds;
    for (const Json& row : world::rows("deeds")) {
        if (row["kind"].string() != kind) continue;
        std::vector<int> goals{0};
        std::istringstream text(row["goals"].string());
        for (std::string goal; std::getline(text, goal, '|');) goals.push_back(number(goal));
        int steps = static_cast<int>(goals.size()) - 1, at = number(row["at"]);
        int way = std::min(person.book, at) * steps, level = way / at;  // of `at`, for each step
        int count = goals[static_cast<size_t>(level)];
        if (level < steps) count += (goals[static_cast<size_t>(level) + 1] - count) * (way % at) / at;
        deeds.push_back({number(row["no"]), count, level, level == steps});
    }
    return deeds;
}

// The first nine honors have a title for each level from the third on.
static Json titleOf(const Person& person) {
    constexpr int honors = 9, first = 3, each = 3;
    int level = person.book / 20;
    return level < first ? Json() : Json(person.no % honors * each + level - first + 1);
}

static Reply showCave(const Request& request) {
    constexpr int grown = 4;
    auto person = byCode(request["code"]);
    if (!person) return Json{{"result", 0}};
    Json book, cards, quests, badges = Json::list();
    for (const Json& dragon : world::rows("dragons"))
        if (int no = number(dragon["D_NO"]); has(*person, no, person->book)) book[std::to_string(no)] = grown;
    for (const Json& card : world::rows("cards"))
        if (int no = number(card["CARD_NO"]); has(*person, no, person->cards / 2))
            cards[std::to_string(no)] = 1;
    for (const Deed& deed : deedsOf(*person, "mission"))
        quests[std::to_string(deed.no)] = Json{{"cur", deed.count}, {"clear", int{deed.isDone}}};
    for (const Deed& deed : deedsOf(*person, "honor"))
        badges.elements().push_back(
            Json{{"honorNo", deed.no}, {"honorCnt", deed.count}, {"honorLv", deed.level}});
    auto friends = friendsOf(request["user_no"]);
    bool isFriend = std::any_of(friends.begin(), friends.end(),
                                [&](const Person& known) { return known.no == person->no; });
    return Json{{"result", 1},
                {"dragons", dragonsOf(*person)},
                {"books", book},
                {"cards", cards},
                {"quests", quests},
                {"honors", badges},
                {"titles", titleOf(*person)},
                {"servTime", today()},
                {"friend", isFriend ? 1 : 0}};
}

static const Route routes[] = {{"social/friend_detail.php", showCave}};

}  // namespace server
