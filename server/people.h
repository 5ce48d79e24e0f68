#pragma once

#include "server/json.h"

#include <array>
#include <optional>

// The other players of the sample world, the best first: friends, rivals, members of guilds and names in
// rankings. Tables: players, player-dragons, chatter.
namespace server {

struct Person {
    struct Values {
        int hp = 0, att = 0, def = 0, critical = 0, dodge = 0;
    };
    struct Dragon {
        int no, level, capsule, skin;
        std::string element;  // "E", "W", "F", "w", "L" or "D"
        Values own, worn;     // what gems and accessory add
        std::array<int, 5> gems;
        int accessory;
    };
    struct Record {
        int wins, losses;
    };

    int no;
    std::string code, name;
    int rank, point;  // the best has rank 0
    int book, cards;  // percent of the collection book; a number
    Record solo, tag;
    std::vector<Dragon> dragons;  // the one in front first
};

std::vector<Person> people();
// Also those who play on this machine, as far as the server knows them.
std::optional<Person> byCode(std::string_view code);
std::optional<Person> byNumber(int no);
// Who plays on this machine, as a user number or a person.
bool plays(const std::string& user);
Json stateOf(const std::string& user);  // the newest that the player's game has uploaded
inline bool plays(const Person& person) { return plays(std::to_string(person.no)); }
std::vector<Person> search(const std::string& nameOrCode);

// Who may fight a request's dragon ("level", "capsule"): each of them once, with the dragon that fits best,
// and roughly in the order in which they fit.
struct Rival {
    Person person;
    size_t dragon = 0;
};
std::vector<Rival> rivalsFor(const Request& request);

// Whom the player knows: a list of codes in the store, "friends" of that user number; ten people at first.
std::vector<Person> friendsOf(std::string_view userNo);

// How the game asks for them. Members that belong to one feature (a grade in a guild, a gift) have a usual
// value, which the feature replaces.
enum class Form {
    Friend,   // in lists of friends and of users
    Member,   // in lists of guild members
    Partner,  // lends a dragon for a fight of three, as a friend
    Bot,      // the same, as one of those that chance offers
    Rival,    // in an arena, with one dragon
    Team,     // the same with three
    Ranker,   // in the arena's rankings
    Raider,   // in a raid's ranking
    Speaker,  // in the chat
};
Json rowFor(const Person& person, Form form, size_t dragon = 0);

// What people say: all lines for a mood in the order of the table, or one of them. The language is the
// chat's; who speaks none of the table's speaks English.
std::vector<std::string> lines(std::string_view mood, std::string_view language);
std::string say(std::string_view mood, std::string_view language);

}  // namespace server
