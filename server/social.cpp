#include "server/clock.h"
#include "server/luck.h"
#include "server/people.h"
#include "server/route.h"
#include "server/store.h"

#include <algorithm>
#include <array>

// Friends. The others answer after a while, ask by themselves, and give an element stone now and then. Two
// who play on this machine meet each other here.
//
// A player's "circle" in the store: "asking" and "asked", who wants to be a friend, and since when the player
// waits for whom; "gifts" that wait, as numbers of elements; "given", on which day to whom last;
// "favorites"; who was "welcomed" with a first gift. All by codes.
namespace server {

static constexpr std::array stones{11, 12, 13, 14, 84, 87};  // one for each element

static std::vector<std::string> friendCodes(const std::string& user) {
    std::vector<std::string> codes;
    for (const Person& person : friendsOf(user)) codes.push_back(person.code);
    return codes;
}

static bool knows(const std::string& user, const std::string& code) {
    return std::ranges::count(friendCodes(user), code);
}

static void setFriend(const std::string& user, const std::string& code, bool on) {
    std::vector<std::string> codes = friendCodes(user);
    std::erase(codes, code);
    if (on) codes.insert(codes.begin(), code);
    store::save("friends", user, Json::list({codes.begin(), codes.end()}));
}

// Both ways, where both play.
static void setFriends(const std::string& user, const Person& other, bool on) {
    setFriend(user, other.code, on);
    auto self = byNumber(number(user));
    if (self && plays(other)) setFriend(std::to_string(other.no), self->code, on);
}

static Json circleOf(const std::string& user) { return store::load("circle", user); }
// Looking with [] alone would add who isn't there.
static bool has(const Json& circle, const char* list, const std::string& code) {
    return !circle[list][code].isNull();
}
static void save(const std::string& user, const Json& circle) { store::save("circle", user, circle); }

// What the others have done since the player last looked.
static Json catchUp(const std::string& user) {
    constexpr int secondsToAnswer = 20, strangersADay = 2;
    Json circle = circleOf(user);
    for (auto& [code, since] : Json(circle["asked"]).members()) {
        auto person = byCode(code);
        if (person && (plays(*person) || now() < since.number() + secondsToAnswer)) continue;
        circle["asked"].remove(code);
        if (!person) continue;
        setFriend(user, code, true);
        if (!has(circle, "welcomed", code)) circle["gifts"][code] = 1 + roll(std::size(stones));
        circle["welcomed"][code] = 1;
    }
    if (circle["day"].integer() != today()) {
        circle["day"] = today();
        for (const Person& person : friendsOf(user))
            if (!plays(person) && roll(3) == 0) circle["gifts"][person.code] = 1 + roll(std::size(stones));
        std::vector<Person> all = people();
        for (int i = 0; i < strangersADay; ++i)
            if (std::string code = anyOf(all).code; !knows(user, code) && !has(circle, "asked", code))
                circle["asking"][code] = 1;
    }
    save(user, circle);
    return circle;
}

// --- lists ------------------------------------------------------------------------------------------------

static Reply listFriends(const Request& request) {
    const Json circle = catchUp(request["user_no"]);
    Json rows = Json::list();
    if (request["status"] == "0") {
        for (auto& [code, since] : circle["asking"].members())
            if (auto person = byCode(code)) rows.elements().push_back(rowFor(*person, Form::Friend));
    } else {
        for (const Person& person : friendsOf(request["user_no"])) {
            Json& row = rows.elements().emplace_back(rowFor(person, Form::Friend));
            row["favorite"] = circle["favorites"][person.code].integer();
            row["gift_yn"] = circle["gifts"][person.code].isNull() ? 0 : 1;
            row["gift_able"] = circle["given"][person.code].integer() == today() ? 0 : 1;
        }
    }
    return Json{{"friends", rows}};
}

static Reply findUsers(const Request& request) {
    constexpr size_t most = 10;
    std::vector<Person> found;
    const std::string& user = request["user_no"];
    if (request["mod"] == "search") {
        found = search(request["code"]);
        std::erase_if(found, [&](const Person& person) { return std::to_string(person.no) == user; });
    } else {
        std::vector<Person> all = people();
        std::erase_if(all, [&](const Person& person) { return knows(user, person.code); });
        for (; !all.empty() && found.size() < most;) {
            auto drawn = all.begin() + roll(static_cast<int>(all.size()));
            found.push_back(*drawn);
            all.erase(drawn);
        }
    }
    Json rows = Json::list();
    for (const Person& person : found) rows.elements().push_back(rowFor(person, Form::Friend));
    return Json{{"friends", rows}};
}

// --- making friends ---------------------------------------------------------------------------------------

static void ask(const std::string& user, const Person& person) {
    Json circle = circleOf(user);
    circle["asked"][person.code] = now();
    save(user, circle);
    auto self = byNumber(number(user));
    if (!self || !plays(person)) return;
    std::string theirs = std::to_string(person.no);
    Json other = circleOf(theirs);
    other["asking"][self->code] = 1;
    save(theirs, other);
}

static Reply askFor(const Request& request) {
    const std::string& user = request["user_no"];
    auto person = byCode(request["code"]);
    if (!person) return Json{{"r", 0}, {"msg", sentence("There is no such player.")}};
    if (knows(user, person->code)) return Json{{"r", 0}, {"msg", sentence("You two are friends already!")}};
    ask(user, *person);
    std::string told = sentence("%s has your request now.");
    return Json{{"r", 1}, {"msg", told.replace(told.find("%s"), 2, person->name)}};
}

// The chat knows players by their numbers.
static Reply askSpeaker(const Request& request) {
    constexpr int unknown = 1, friends = 2;
    auto person = byNumber(number(request["fn"]));
    if (!person) return Json{{"rs", unknown}};
    if (knows(request["user_no"], person->code)) return Json{{"rs", friends}};
    ask(request["user_no"], *person);
    return Json{{"rs", 0}};
}

static void accept(const std::string& user, const std::string& code) {
    Json circle = circleOf(user);
    auto person = byCode(code);
    bool asks = has(circle, "asking", code);
    circle["asking"].remove(code);
    save(user, circle);
    if (!person || !asks) return;
    setFriends(user, *person, true);
    auto self = byNumber(number(user));
    if (!self || !plays(*person)) return;
    Json other = circleOf(std::to_string(person->no));
    other["asked"].remove(self->code);
    save(std::to_string(person->no), other);
}

static Reply acceptOne(const Request& request) {
    accept(request["user_no"], request["code"]);
    return Json{{"r", knows(request["user_no"], request["code"]) ? 1 : 0}};
}

static Reply acceptAll(const Request& request) {
    const Json circle = circleOf(request["user_no"]);
    for (auto& [code, since] : circle["asking"].members()) accept(request["user_no"], code);
    return Json{{"result", 1}};
}

static Reply rejectAll(const Request& request) {
    Json circle = circleOf(request["user_no"]);
    circle.remove("asking");
    save(request["user_no"], circle);
    return Json{{"r", 1}};
}

// A friend, or somebody who wants to be one.
static Reply remove(const Request& request) {
    Json circle = circleOf(request["user_no"]);
    bool asks = has(circle, "asking", request["code"]);
    circle["asking"].remove(request["code"]);
    save(request["user_no"], circle);
    auto person = byCode(request["code"]);
    if (person && !asks) setFriends(request["user_no"], *person, false);
    return Json{{"result", 1}};
}

static Reply setFavorite(const Request& request) {
    Json circle = circleOf(request["user_no"]);
    int on = request["update"] == "1";
    circle["favorites"][request["friend_no"]] = on;
    save(request["user_no"], circle);
    return Json{{"result", 1}, {"update", on}};
}

// --- gifts ------------------------------------------------------------------------------------------------

static Reply sendGifts(const Request& request) {
    const std::string& user = request["user_no"];
    auto self = byNumber(number(user));
    Json circle = circleOf(user);
    int sent = 0;
    for (const Person& person : friendsOf(user)) {
        if (request.has("code") && request["code"] != person.code) continue;
        if (circle["given"][person.code].integer() == today()) continue;
        circle["given"][person.code] = today();
        ++sent;
        if (!self || !plays(person)) continue;
        Json other = circleOf(std::to_string(person.no));
        other["gifts"][self->code] = std::clamp(number(request["element"]), 1, 6);
        save(std::to_string(person.no), other);
    }
    save(user, circle);
    Json reply{{"result", sent ? 1 : 0},
               {"msg", sentence(sent ? "Your gift is on its way!" : "They already got your gift today.")}};
    if (sent) reply["servTime"] = today();
    return reply;
}

static size_t stoneOf(const Json& gift) {
    return static_cast<size_t>(std::clamp<int64_t>(gift.integer(), 1, 6)) - 1;
}

static Reply takeGift(const Request& request) {
    Json circle = circleOf(request["user_no"]), gift = circle["gifts"][request["code"]];
    if (gift.isNull()) return Json{{"msg", sentence("There is no gift any more.")}};
    circle["gifts"].remove(request["code"]);
    save(request["user_no"], circle);
    return Json{{"item", Json{{"no", stones[stoneOf(gift)]}, {"cnt", 1}}}};
}

static Reply takeGifts(const Request& request) {
    Json circle = circleOf(request["user_no"]), gifts = circle["gifts"];
    if (gifts.members().empty()) return Json{{"result", 0}};
    std::array<int, stones.size()> counts{};
    for (auto& [code, gift] : gifts.members()) ++counts[stoneOf(gift)];
    circle.remove("gifts");
    save(request["user_no"], circle);
    return Json{{"result", 1}, {"item", Json::list({counts.begin(), counts.end()})}};
}

static const Route routes[] = {
    {"social/friend_list.php", listFriends},
    {"social/user_list.php", findUsers},
    {"social/add_friend.php", askFor},
    {"social/accept_friend.php", acceptOne},
    {"social/accept_friend_all.php", acceptAll},
    {"social/reject_friend_all.php", rejectAll},
    {"social/delete_friend.php", remove},
    {"social/update_favorite.php", setFavorite},
    {"social/send_gift.php", sendGifts},
    {"social/send_gift_all.php", sendGifts},
    {"social/accept_gift.php", takeGift},
    {"social/accept_gift_all.php", takeGifts},
    {"game_social/request_friend.hb", askSpeaker},
};

}  // namespace server
