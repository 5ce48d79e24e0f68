#pragma once

#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Fight/CharacterProfileLayer.h"
#include "Classes/Common/Fight/MonsterFigure.h"
#include "Classes/Common/Popup.h"
#include "Classes/Manager/NetworkManager.h"
#include "Classes/Model/Fight/FieldRewards.h"
#include "Classes/Model/Fight/FightRules.h"
#include "Classes/Model/Fight/StoryFight.h"
#include "engine/scene/scene.h"

class MenuItem;

// A dragon goes somewhere, meets a monster and fights it blow by blow, or finds something, or nothing, and
// goes home. Every fight with monsters derives from it, and says where it is, who waits there and what comes
// of it. One that a server computes has getFightSequence() present() the server's blows, and keeps all the
// rest.
//
// The scene goes from step to step, and only shows what rules without a picture decide (Classes/Model/Fight).
// Each step says with then() what the next tap does, or with goOn() what follows by itself while blows need
// no taps. Until it has, taps do nothing.
class Adventure : public Layer, public StoryFights {
public:
    bool init(FieldType type) { return setUp(type); }

    using Step = std::function<void()>;
    void then(Step step) { next = std::move(step); }

    void begin(const StoryFight& fight) override;

    enum Moment { AtStart, AtVictory, AtDefeat };
    virtual bool checkEvent(Moment moment);  // true: a story or the tutorial goes on from here

    // --- steps that other fights replace ---------------------------------------------------------------
    virtual bool setUp(FieldType type);    // false: the player has no dragon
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
    virtual void setEvent();          // what the dragon comes across: a monster, unless a fight knows more
    virtual void showMonster();       // who waits here
    virtual void showFightWin();
    virtual void showFightLose();
    virtual void showDamage(const Blow& blow);
    void onBackKey() override;

protected:
    static constexpr Point middle{400, 240};  // of the screen
    // All below windows and stories.
    static constexpr int panelZ = 970, logZ = 980, effectZ = 981, numberZ = 982, buttonZ = 983;
    enum { monsterTag = 101, speedTag = 1000, logTag, choiceTag, firstNumberTag, secondNumberTag, poisonTag };

    // The scene of a fight, or null when the player has no dragon.
    template<class Fight, class... Args> static Scene* sceneOf(Args&&... args) {
        Fight* fight = make<Fight>(std::forward<Args>(args)...);
        return fight ? Scene::of(fight) : nullptr;
    }

    // --- what differs from fight to fight
    virtual void openMap() = 0;                       // from where the dragon has come
    virtual void quit() { goHome(); }                 // by the exit
    virtual void countVisit();                        // that has come to its end
    virtual bool isNewVisit() const { return true; }  // that counts
    virtual bool chooseDragon();                      // false: there is none
    virtual std::string placeName() const;
    virtual Monster* meet();  // who waits here
    virtual void setMonsterStat();
    virtual void onMet();  // it stands there
    virtual bool canRun() const { return true; }
    virtual std::string wordsOf(const Blow& blow) const;
    virtual void judge(const Blow& last);  // whether the fight goes on
    virtual void countBoss();              // that was beaten
    enum Thing { AnItem, ACard, AnEgg };
    virtual std::optional<FieldRewards::Found> take(Thing kind);  // that was found, if there is any
    virtual void leaveBooty();                                    // what comes of a victory
    virtual void stun();                                          // ... of a defeat
    virtual Exploration way() const;
    virtual FieldRewards::Gain winnings() const;  // of the fight
    virtual FieldRewards::Gain gain() const;      // after something was found
    virtual void learn();                         // ... shows it, and ends the visit

    // --- what steps are made of
    void say(std::string_view words) { fightLog->setString(words, 0); }
    double paced(double seconds) const { return seconds / speed; }
    void goOn(Step step);
    void thenHome();  // the visit is over, and counts
    void goHome();    // at once
    // What the way can't go on without. After a lost answer the player chooses between the same question once
    // more and `givenUp`; without that, the way home.
    void askServer(const std::string& path, const Params& params, std::function<void(const Reply&)> onReply,
                   std::function<void()> givenUp = {});
    void tell(std::string_view story);
    void playFightMusic(bool ofGiant);
    void runFromMonster();
    void startFight();
    void addSpeedButton(bool isOn);
    void removeSpeedButton();
    void setDoubleSpeed(bool on);
    void present(const Blow& blow);
    double showStrike(const Dragon& striker, Blow::Kind kind, double pace = 1);  // gives how long it takes
    void showMonsterStrike(Blow::Kind kind, bool isFelt, std::function<void()> then, bool isQuick = false);
    void showMonstersLoss(int damage, Blow::Kind kind, Blow::Guard guard);  // the number above the monster
    void removeNumbers();
    void clearFight();
    void riskStun(bool guildHelps);
    void showVictory();  // both stay until the next step
    void showDefeated();
    void addExit();   // a button, while it can be seen; the back key does the same
    void moveExit();  // to the left, since the monster's panel is on the right
    // First the words, then what it is, then what the dragon has learned by it: one at each tap.
    void find(const char* words, Thing kind);
    void showWinnings();
    void showGain(const FieldRewards::Gain& gain, const std::string& before = {});
    bool showLevel(const FieldRewards::Gain& gain);  // false: it could not be stored

    Ref<Dragon> dragon;
    Ref<Monster> monster;  // null until one is met
    bool isBoss = false;
    FieldType fieldType{};
    Step next;            // at the next tap
    bool isOver = false;  // it leads home
    float speed = 1;
    bool autoFight = false;  // blows follow each other without taps

    Ref<Layer> stage;  // the ground, and the monster on it
    Ref<AnimatedLabel> fightLog;
    Ref<CharacterProfileLayer> dragonProfile, monsterProfile;
    Ref<MonsterFigure> monsterFigure;
    Ref<MenuItem> exit;
    Ref<Node> result;  // how the fight has ended
    Ref<Node> aim;     // where the dragon's blows fall; null: in the middle of the screen

private:
    void addGround();
    void addLog();
    void onClickFightBtn(bool fights);

    std::string_view superior() const;
    void monsterAttack(const Blow& blow);
    void poison(const Blow& blow);
    void endBlow(const Blow& blow);
    void beatMonster(const Blow& last);

    void showTip(std::string_view element);
    void showAfterWords(Step levelUp);
    void showLevels();

    std::unique_ptr<FightRules> rules;  // of the fight that is on
    std::string_view storysSuperior;    // the element that the story's monster is helpless against
    Step levels;                        // shows who has a new level, once the text before it is there
};
