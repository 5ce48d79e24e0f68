#pragma once

#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Fight/CharacterProfileLayer.h"
#include "Classes/Common/Fight/FightMissionPanel.h"
#include "Classes/Common/Fight/MonsterFigure.h"
#include "Classes/Common/Popup.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Fight/FieldRewards.h"
#include "Classes/Model/Fight/FightRules.h"
#include "Classes/Model/Fight/StoryFight.h"

class MenuItem;
class Scene;

// A dragon explores a field: it meets a monster and fights it blow by blow, or finds something, or nothing,
// and goes back to the map.
//
// The scene goes from step to step, most of them at a tap, and only shows what rules without a picture decide
// (FightRules, FieldMonsters, FieldRewards, FightMission). Other fights derive from it and replace steps: one
// that a server computes has getFightSequence() present() the server's blows, and keeps all the rest.
class Adventure : public Layer, public StoryFights {
public:
    static Scene* createScene(FieldType type);  // null when the player has no dragon
    bool init(FieldType type) { return setUp(type); }

    // What the next tap does. Other fights have steps of their own beside these.
    enum Step {
        MeetMonster,
        FindItem,
        FindWarItem,
        FindEgg,
        FindCard,
        FindNothing,
        Busy = 7,  // nothing
        RunAway,
        NextBlow,
        OfferFight,
        Win,
        Lose,
        ToWorldmap,
        ToWarWorldmap,
        ToDungeonmap,
        ToCastleRun,
        ToSkyCastle = 20,
        AskWarEvent = 23,
        MeetOpponent,
        StepOnTrap,
        MeetBomb,
        Explore,
        Leave = 30,
    };
    void setFightStep(int step) { fightStep = step; }

    void begin(const StoryFight& fight) override;

    enum Moment { AtStart, AtVictory, AtDefeat };
    bool checkEvent(Moment moment);  // true: a story or the tutorial goes on from here

    // --- steps that other fights replace ---------------------------------------------------------------
    virtual bool setUp(FieldType type);
    virtual void fight(const Blow& blow);  // plays it, and moves the bars
    virtual void setSpeedUpBtn();
    virtual void setDragonInfo();
    virtual void setMonsterInfo();
    virtual void showFightRunBtn();
    virtual void myAttack(const Blow& blow);
    virtual void nextStep();
    virtual void showItem();
    virtual void showCard();
    virtual void showEgg();
    virtual void showNothing();
    virtual void getFightSequence();  // the next blow
    virtual void setEvent();          // what the dragon comes across
    virtual void showFightWin();
    virtual void showFightLose();
    virtual void showDamage(const Blow& blow);

protected:
    static constexpr Point middle{400, 240};  // of the screen
    // All below windows and stories.
    static constexpr int panelZ = 970, logZ = 980, effectZ = 981, numberZ = 982, buttonZ = 983;
    enum { monsterTag = 101, speedTag = 1000, logTag, choiceTag, firstNumberTag, secondNumberTag, poisonTag };

    void say(std::string_view words) { fightLog->setString(words, 0); }
    double paced(double seconds) const { return seconds / speed; }
    void present(const Blow& blow);
    void goOn(int step);  // it follows by itself while blows need no taps
    void setDoubleSpeed(bool on);

    // --- what fights with steps of their own are made of, and may replace
    virtual void showMonster();  // who waits here
    virtual int exitStep() const;
    virtual void goToMap();
    virtual bool isNewVisit() const { return true; }  // that counts
    virtual std::string wordsOf(const Blow& blow) const;
    virtual void judge(const Blow& last);     // whether the fight goes on
    virtual FieldRewards::Gain gain() const;  // after something was found
    void startFight();
    void addSpeedButton(bool isOn);
    void runFromMonster();
    double showStrike(const Dragon& striker, Blow::Kind kind);  // gives how long it takes
    void showMonsterStrike(Blow::Kind kind, bool isFelt, std::function<void()> then);
    void showMonstersLoss(int damage, Blow::Kind kind, Blow::Guard guard);  // the number above the monster
    void removeNumbers();
    void clearFight();
    Exploration way() const;
    // True as something is found: the moment to show more of it.
    using Find = std::function<std::optional<FieldRewards::Found>(const Exploration&)>;
    bool find(std::initializer_list<const char*> words, const Find& what, const char* shine);
    FieldRewards::Gain winnings() const;  // of the fight, with its missions
    void showGain(const FieldRewards::Gain& gain, const std::string& before = {});

    Ref<Dragon> dragon;
    Ref<Monster> monster;  // null until one is met
    bool isBoss = false;
    FieldType fieldType{};
    std::optional<Reason> reason;  // for what is found here
    int fightStep = Explore;
    int subStep = 0;  // of showing what was found
    float speed = 1;
    bool autoFight = false;  // blows follow each other without taps

    Ref<Layer> stage;  // the ground, and the monster on it
    Ref<AnimatedLabel> fightLog;
    Ref<CharacterProfileLayer> dragonProfile, monsterProfile;
    Ref<MonsterFigure> monsterFigure;
    Ref<Node> aim;                        // where the dragon's blows fall; null: in the middle of the screen
    Ref<FightMissionPanel> fightMission;  // null without missions

private:
    // --- on the way
    bool chooseDragon();
    void addGround();
    void addLog();
    bool waitsForTap() const;
    void setMonsterStat();
    void setFightMission();
    void onClickFightBtn(bool fights);
    void showFightPoint();

    // --- the war of the realms
    void requestEvent();
    void parseEvent(const Reply& reply);
    void showWarItem();
    void findSources(int amount);
    void showBomb();
    void showDeadByBombNotice();
    void showTrap();
    void showColosseum();
    void leaveWarField(const char* why);

    // --- blows
    bool isPoisoned() const;
    bool isEvaded() const;
    void monsterAttack(const Blow& blow);
    void poison(const Blow& blow);
    void endBlow(const Blow& blow);
    void beatMonster(const Blow& last);

    // --- the end
    void showLevels();
    const char* superior() const;  // the element that the monster's tricks don't work on
    void showTip(const char* element);
    void tell(std::string_view story);
    void tellStory();
    bool winEvent();
    void winAltarFight();
    bool loseEvent();
    void countBoss();

    std::unique_ptr<FightRules> rules;  // of the fight that is on
    FightHooks::CastleRoom castleRoom;
    Ref<Popup> levels;  // what the dragon has gained, once the text before it is there
    bool newYearItem = false;
    int warEvent = 0;  // what the war's server has said
};

// The dragon's charm may keep it from being stunned, as may its guild.
bool escapesStun(const Dragon& dragon, bool guildHelps);
