#pragma once

#include "Classes/Common/Fight/TeamCard.h"
#include "Classes/Common/Hub/Place.h"
#include "Classes/Common/TabGroup.h"
#include "engine/ui/tableview.h"

#include <optional>

// Who may join a team.
struct PartyLists {
    using List = std::vector<Ref<Dragon>>;
    List own, friends, bots;

    static void sort(List& list);  // who has grown best comes first
};

struct TeamOptions {
    int picks = 2;
    int fewest = 0;                                         // to begin with; 0: all of them
    bool hasLeader = true;                                  // the main dragon, who always comes along
    enum Tabs { NoTabs, Elements, Lenders } tabs = NoTabs;  // Lenders: own, friends' by element, bots
    bool bonuses = true;                                    // the elements of a team lend each other strength
    bool spells = false;                                    // they count in the fight, as do spirits
    bool remembers = false;                                 // the picks, for the next time
    const char* reroll = nullptr;               // the server's path for other bots, which cost gold
    int rerolls = 1;                            // that the server has counted: each doubles the price
    bool keepsBots = false;                     // those who are chosen stay when others are offered
    std::optional<PlaceAtSeeStatus> care = {};  // own dragons must be well to come along
    const char* full = nullptr;                 // what is said when one more is tapped
    std::function<void(Node* box, Dragon& dragon)> adorn = {};  // a candidate's box
};

// Chooses a team: a list of dragons, and below it the cards of those who are chosen. A tap on either sends a
// chosen one home.
//     picker = add(TeamPicker::create(lists, {.tabs = TeamOptions::Lenders}, [this](auto cards) {
//         picker->remove();
//         for (TeamCard* card : cards) add(card);
//         fight();
//     }));
class TeamPicker : public Layer {
public:
    using Cards = std::vector<Ref<TeamCard>>;  // the leader's first; where they stand on the screen
    static TeamPicker* create(PartyLists lists, TeamOptions options, std::function<void(Cards)> chosen) {
        return make<TeamPicker>(std::move(lists), std::move(options), std::move(chosen));
    }
    bool init(PartyLists lists, TeamOptions options, std::function<void(Cards)> chosen);

    void setBots(PartyLists::List bots);  // in place of those so far

private:
    void addTabs();
    void showTab(int tab);
    Node* makeBox(Dragon* dragon);
    void tap(Dragon* dragon);
    bool join(Dragon* dragon);
    void sendHome(const Dragon* dragon);
    TeamCard* cardOf(const Dragon* dragon) const;
    void recall();
    void update();
    void start();

    PartyLists lists;
    TeamOptions options;
    std::function<void(Cards)> chosen;
    PartyLists::List shown;
    Point middle;  // of the list
    Cards cards;
    Ref<TabGroup> tabs;  // null without
    Ref<TableView> table;
    Ref<MenuItem> startButton;
    Ref<Label> task;    // until the team is complete
    Ref<Node> nothing;  // on a tab without dragons
};
