#pragma once

#include "Classes/Common/Fight/Adventure.h"
#include "Classes/Common/Fight/TeamPicker.h"
#include "Classes/Model/Fight/PartyBlow.h"
#include "Classes/Model/Item/Reward.h"

// What differs between the fights of three dragons against a giant.
struct PartyRules {
    // All around the castle in the sky are alike.
    static PartyRules inTheSky(const char* join, const char* map);

    PartySteps steps = PartySteps::OfWhoWasHit;
    StrengthForm strength = StrengthForm::InParty;
    const char *friends, *bots, *join;  // the server's paths; without friends only own dragons come along
    TeamOptions team{};
    int firstLender = Dragon::own;  // own dragons have numbers from here downwards, as if they were lent,
    int lentFrom = 1;               // from this level on

    // Once in a fight, when the giant has 30 percent left, the dragons rest and are healed with the stones of
    // their elements.
    enum Pause { Never, BelowThirty, AtThirty } pause = Never;
    const char* pauseWords = "canHealDragon";  // may name the giant
    int heals = 3;                             // of each dragon
    const char* noMoreHeals = "zurezizElementFailMsg4";

    bool speaks = false;  // the monster has words of its own for each blow
    std::string reason;   // of what the fight brings and takes, in the movement log; none: the field's
    const char* healReason = nullptr;  // of the stones, if it's another one
    const char* place = nullptr;       // where it is, if not the field's name
    bool cardsTeach = true;            // who wins a card learns from the fight as well
    const char* map;                   // the screen that it leads back to, unless it lies over one
    bool isVisit = false;              // that a guild's mission counts
    bool countsAsGift = false;         // fights fill the gauge of gifts
    bool isGiant = true;               // who waits there, and is met with the music for one
};

// Three dragons against a giant. The player chooses who comes along, a server computes the fight, and the
// scene plays it blow by blow. Who derives from it says who waits, what else the server is told, and what the
// end means:
//
//     askForFriends -> TeamPicker -> showFightRunBtn -> requestFight(mode) -> accept(reply) -> blows
//         -> pause -> requestFight(mode) -> accept(reply) -> blows -> showFightWin or showFightLose -> reward
class PartyFight : public Adventure {
public:
    bool setUp(FieldType type) override = 0;

    void getFightSequence() override;
    void showFightRunBtn() override;  // to fight or to go; other fights have levels of difficulty
    void showFightWin() override;
    void showFightLose() override;
    void showMonster() override;

protected:
    struct Member {
        Ref<Dragon> dragon;  // its hit points are those that it has left
        Ref<TeamCard> card;
        int full = 0, extra = 0;  // what it has at best, and what the fight adds
        int heals = 0;            // so far

        int best() const { return full + extra; }
        void showHp(double seconds) const { card->showHp(dragon->getHp(), full, extra, seconds); }
    };

    bool setUp(FieldType type, const PartyRules& rules);

    // --- what derived fights say
    virtual MonsterFigure* makeFigure();           // of moving bones
    virtual Params friendsParams() { return {}; }  // to the requests of the lists
    virtual Params botsParams() { return friendsParams(); }
    virtual void onGiant(const Reply&) {}  // what the friends' list tells beside the giant's strength
    virtual void addParams(Params&) {}     // to the request of the fight; it has the party's strengths
    // Reads what the reply has beside the blows: what it adds to the members, a reward. False: the server
    // refuses.
    virtual bool accept(const Reply&) { return true; }
    virtual void onLost() {}     // before the words
    virtual void onUndecided();  // no blow is left, and both sides stand

    void setMonsterInfo() override;
    void openMap() override;
    void countVisit() override;
    void quit() override;
    std::string placeName() const override;
    std::optional<FieldRewards::Found> take(Thing kind) override;  // what the fight has brought
    FieldRewards::Gain gain() const override;
    void askForFriends();

    static constexpr float choiceY = 218;  // above the words

    struct Mode {
        const char* picture;
        int number;
    };
    void offerModes(float x, std::initializer_list<Mode> modes);  // how hard it shall be
    // As askServer(); `givenUp` also follows a refusal.
    void requestFight(std::function<void()> givenUp = {});
    Params fightParams();                  // what the server is told of the party
    bool onReply(const Reply& reply);      // the fight begins. False: the server refuses
    void addMode(Params& params) const;    // and which half it is, and the giant
    void addGiant(Params& params) const;   // "zureZizHp" ... and the player's number
    void addSpells(Params& params) const;  // "m11" ..., that lie on the dragons
    void readReward(const Reply& reply);   // and gives it
    // What the elements lend as the fight begins, and the reward. True: the elements help each other.
    bool acceptHalf(const Reply& reply);
    void moveLog(float y);
    void clearParty();
    void stunFallen(bool cured);  // those that others lend go home as they are

    PartyRules rules{};
    std::array<Member, 3> party;
    std::optional<Reward> reward;  // of the last reply
    bool hasPaused = false;        // the server is told what the dragons have left
    int mode = 1;

private:
    void giveUp(const char* why);
    void askForBots(PartyLists lists);
    void pickTeam(PartyLists lists);
    void setTeam(const TeamPicker::Cards& cards);
    static void lift(Member& member);
    std::string wordsFor(const PartyBlow& blow) const;
    void show(const PartyBlow& blow);
    void showNumbers(const PartyBlow& blow);
    void decide(const PartyBlow& blow);
    bool bringsRest(const PartyBlow& blow) const;
    void rest();
    void tendDragons();
    std::string reasonOf(const Reward& one) const;
    void heal(Member& member);

    Ref<TeamPicker> picker;
    std::deque<PartyBlow> blows;  // still to be shown
    bool isReplaying = false;
};
