#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Model/Dragon/Breed.h"
#include "engine/base/geometry.h"
#include "engine/base/object.h"

#include <algorithm>
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace db {
class Row;
}

enum class DragonType { Earth = 1, Water, Fire, Wind, Light, Dark };

// A kind of dragon, as the master data describes it. All dragons of the kind share it.
struct Species {
    Scrambled no;
    std::string name, comment;
    std::string element;     // "E", "W", "F", "w", "L" or "D": "W" is water, "w" is wind
    Scrambled hp, att, def;  // what one hatches with at best, plus one
    int hpWeight = 0, attWeight = 0, defWeight = 0;  // what each level adds at best
    int capsuleType = 0;                             // 1 to 6: the column of the evolution tables
    int capsuleSteps = 0;                            // how often it can evolve
    int special = 0;                                 // its group in random draws
    std::string image;
    int music = 0;
    int useLevel = 0;
    bool bookSpecial = false;  // stands on the special page of the collection book
    bool specialBreeding = false;
    // Where it never comes from.
    bool elementBlock = false, breedBlock = false, adventureBlock = false, randomEggBlock = false,
         eggCombinationBlock = false;
    std::string capsulePosition;
    int capsuleWarEffect = 0, capsule2WarEffect = 0, capsuleStartPosition = 0;

    // How far its pictures are off their places.
    struct Offsets {
        Point child1, child2, adult, capsule, capsule2;
    } padding, teamPadding;
    Point colosseumPadding, colosseumCapsulePadding, colosseumCapsule2Padding;
    // Where its skill's effects start.
    std::array<Point, 2> adultEffects, capsule2Effects;
};

// A dragon's number as far as it can be true. Stored states and replies may hold any, and sums of them must
// not overflow.
inline int believable(double value) { return static_cast<int>(std::clamp(value, -1e7, 1e7)); }

// A dragon: one of the player's, another player's, one of a list of species, or an egg. It is filled once and
// doesn't follow the database; what changes a dragon of the player for good says so.
class Dragon : public Object {
public:
    static Dragon* create() { return make<Dragon>(); }  // of no species
    bool init() { return true; }
    Dragon();

    struct Stats {
        int hp = 0, att = 0, def = 0;
        bool operator==(const Stats&) const = default;
    };

    // --- the catalogue ------------------------------------------------------------------------------
    static Dragon* getDragon(int no);  // with level 0; null when there is no such species
    static Dragon* getRandomDragon(std::string_view element, int otherThan = 0, int norThis = 0);
    static Dragon* getRandomDragon(int special);
    static Dragon* getRandomRaidDragon(int otherThan = 0);
    static int getDragonCount();
    static constexpr bool isInSmallEdition(int no) { return no < 97 || (no > 99 && no < 108); }
    static bool checkDragon(int no);         // it can come from special breeding
    static bool checkDragonSpecial(int no);  // it is barred from breeding
    static const char* convertDragonTypeToStr(DragonType type);
    [[nodiscard]] static bool updateDragonDataSet(const Reply& rows);

    // --- the player's dragons -----------------------------------------------------------------------
    enum class Mine {
        All,               // newest first
        Main,              // the one that is shown
        GrownOthers,       // from level 20, without the main one
        ForSecondCapsule,  // level 40 in its first capsule, with a second to come
        Grown,             // from level 20
    };
    static std::vector<Ref<Dragon>> getMyDragons(Mine which = Mine::All);
    static Dragon* getVisibleDragon();  // the main one
    static Dragon* getMyDragonByTag(int tag);
    static std::vector<Ref<Dragon>> getDragons(const Reply& reply);  // other players', from its "dragons"

    // --- what it is ---------------------------------------------------------------------------------
    const Species& getSpecies() const { return *species; }
    int getNo() const { return number; }
    void setNo(int no) { number = no; }
    const std::string& getName() const { return name; }
    void setName(const std::string& to) { name = to; }
    const std::string& getComment() const { return species->comment; }
    DragonType getType() const;
    const std::string& getTypeStr() const { return species->element; }
    int getSpecial() const { return species->special; }
    int getCapsuleType() const { return species->capsuleType; }
    int getChangeType() const { return species->capsuleType - 1; }
    int getHPWeight() const { return species->hpWeight - 1; }
    int getAttWeight() const { return species->attWeight; }
    int getDefWeight() const { return species->defWeight; }
    std::string getDragonMusic() const;  // the sound of its skill

    // --- its state ----------------------------------------------------------------------------------
    int getTag() const { return tag; }
    void setTag(int to) { tag = to; }
    // A lent dragon's tag is its number in its list, and its accessory an item of the catalogue.
    enum class Owner { Player, Friend, Bot };
    Owner getOwner() const { return owner; }
    void setOwner(Owner to) { owner = to; }
    bool isLent() const { return owner != Owner::Player; }
    int getLevel() const { return level; }  // 0: an egg, or a species; below 0: not yet seen, in the book
    void setLevel(int to) { level = to; }
    int getExp() const { return exp; }  // within its level
    void setExp(int to) { exp = to; }
    int getCapsule() const { return capsule; }  // how often it has evolved
    void setCapsule(int to) { capsule = to; }
    int getHp() const { return hp; }
    void setHp(int to) { hp = to; }
    int getInitialHp() const { return initialHp; }  // at the start of a fight
    void setInitialHp(int to) { initialHp = to; }
    int getHpRemain() const { return hpRemain; }  // in a run of several fights
    void setHpRemain(int to) { hpRemain = to; }
    int getAtt() const { return att; }
    void setAtt(int to) { att = to; }
    int getDef(bool inFight = false);  // a crazed one's is another in a fight
    void setDef(int to) { def = to; }
    int getHpPrev() const { return previous.hp; }  // before its last level
    int getAttPrev() const { return previous.att; }
    int getDefPrev() const { return previous.def; }
    int getFood() const { return food; }  // 0 to 100
    int getStun() const { return stun; }
    void setStun(int to) { stun = to; }
    int getTrapped() const { return trapped; }
    void setTrapped(int to) { trapped = to; }
    int getCure() const { return cure; }
    int getCureTime() const { return cureTime; }  // when the cure ends, in seconds
    int getCrazy() const { return crazy; }
    const std::string& getMagic(int slot) const { return magic[slot == 2]; }  // the tower's curse, or "N"
    int getGem(int slot) const { return gems.at(slot); }                      // 0 to 4; the item's number
    void setGem(int slot, int item) { gems.at(slot) = item; }
    // 0: the tag of the accessory it wears; 1: the grade of its eye piece; 2: the eye piece's kind * 100 +
    // the uses left.
    int getAcc(int which) const { return accessories.at(which); }
    void setAcc(int which, int to) { accessories.at(which) = to; }
    int getBossCleared() const { return bossesCleared; }  // of six
    int getVisible() const { return visible; }
    bool isVisible() const { return visible != 0; }  // the main one
    int getSkin() const;                             // 1 when it has one and its stage shows it
    void setSkin(int to) { skin = to; }
    int getElementNo() const { return elementNo; }  // the item number of its element's stone
    void setElementNo(int to) { elementNo = to; }

    // --- what lists and fights note on it -----------------------------------------------------------
    int getCnt() const { return count; }  // of eggs
    void setCnt(int to) { count = to; }
    int getCombPos() const { return combinationSlot; }
    void setCombPos(int to) { combinationSlot = to; }
    int getNotChosen() const { return notChosen; }
    void setNotChosen(int to) { notChosen = to; }
    static constexpr int own = -200;  // the lender of the player's own
    int getFriendNo() const { return friendNo; }
    void setFriendNo(int to) { friendNo = to; }
    const std::string& getFriendNick() const { return friendNick; }
    void setFriendNick(const std::string& to) { friendNick = to; }
    int getHpBuf() const { return buf.hp; }  // percent
    void setHpBuf(int to) { buf.hp = to; }
    int getAttBuf() const { return buf.att; }
    void setAttBuf(int to) { buf.att = to; }
    int getDefBuf() const { return buf.def; }
    void setDefBuf(int to) { buf.def = to; }
    void setCriticalBuf(int to) { criticalBuf = to; }
    void setDodgeBuf(int to) { dodgeBuf = to; }
    int getAddHp() const { return extra.hp; }  // shown apart in the arena
    void setAddHp(int to) { extra.hp = to; }
    int getAddAtt() const { return extra.att; }
    void setAddAtt(int to) { extra.att = to; }
    int getAddDef() const { return extra.def; }
    void setAddDef(int to) { extra.def = to; }
    int getCriticalPlus() const { return criticalPlus; }  // of fights that a server computes
    void setCriticalPlus(int to) { criticalPlus = to; }
    int getFeePlus() const { return feePlus; }
    void setFeePlus(int to) { feePlus = to; }
    int getWinCnt() const { return winCount; }
    void setWinCnt(int to) { winCount = to; }
    int getPoint() const { return point; }
    void setPoint(int to) { point = to; }
    int getRank() const { return rank; }
    void setRank(int to) { rank = to; }
    int getGreetingNo() const { return greetingNo; }
    void setGreetingNo(int to) { greetingNo = to; }
    const std::string& getCode() const { return code; }
    void setCode(const std::string& to) { code = to; }
    const std::string& getUserName() const { return userName; }
    void setUserName(const std::string& to) { userName = to; }

    // What an eye piece has changed: known once the bonus was asked for, or told by the server.
    struct Changes {
        bool hp = false, att = false, def = false, critical = false, dodge = false;
    };
    bool getChangeHp() const { return changes.hp; }
    bool getChangeAtt() const { return changes.att; }
    bool getChangeDef() const { return changes.def; }
    bool getChangeCritical() const { return changes.critical; }
    bool getChangeDodge() const { return changes.dodge; }
    void setChanges(const Changes& to) { changes = to; }

    // --- what it brings into a fight ----------------------------------------------------------------
    // What gems, eye piece, accessory and run add; in a fight also its spirit, and being crazed.
    int getBonusHp(bool inFight = false);
    int getBonusAtt(bool inFight = false);
    int getBonusDef(bool inFight = false);
    int getBonusCritical();
    int getBonusDodge();
    int getTotalHp();
    int getTotalAtt();
    int getTotalDef();
    int getTotalCri();
    int getTotalDodge();
    int getMyBufDrinkNum() const;          // the item number of its eye piece; 0 when it is used up
    void updateMyEyePieceUsage(int uses);  // stores what is left of it; 0: stores it as it is here

    // --- levels: nothing here is stored before setMyDragonList --------------------------------------
    struct Progress {
        int level, exp;
    };
    Progress changeLevelAndExp(int gained, int level, bool eventCounts) const;
    int dragonNewHp() const;   // after one more level
    int dragonNewAtt() const;  // also counts the level for the items that promise a good one
    int dragonNewDef() const;
    int dragonNewHp_item() const;  // with the item that makes it grow well
    int dragonNewAtt_item() const;
    int dragonNewDef_item() const;
    int getMaxHp() const;  // what one level can add
    int getMaxAtt() const;
    int getMaxDef() const;
    // A capsule above 0 is a new one. Counts for the honor of a perfect hatchling.
    [[nodiscard]] bool setMyDragonList(const Stats& stats, int level, int exp, int capsule);
    int getDragonExp() const;                      // as it is stored
    static void updateExp(int exp);                // of the main dragon
    static bool setPrevStats(const Stats& stats);  // of the main dragon
    static bool saveLevelUpLog(const std::string& name, int tag, int levelBefore, int levelAfter,
                               const Stats& before, const Stats& after, const std::string& reason);

    // --- evolution ----------------------------------------------------------------------------------
    // What it begins its capsule (step 1 or 2) with, given how well it has grown until this level.
    int getChangeHP(int step, int level) const;
    int getChangeATT(int step, int level) const;
    int getChangeDEF(int step, int level) const;
    // The bounds of that (index 0 low, 1 high), and of what each level adds in the capsule.
    int getChangeDefaultHP(int index, int step) const;
    int getChangeDefaultATT(int index, int step) const;
    int getChangeDefaultDEF(int index, int step) const;
    int getChangeUpgradeHP(int index, int step) const;
    int getChangeUpgradeATT(int index, int step) const;
    int getChangeUpgradeDEF(int index, int step) const;
    // How well it has grown, 7 being the best: before it evolves, in its first capsule, in its second.
    int getChangeCompensation(int level) const;
    int getChangeCompensation() const { return getChangeCompensation(level); }
    int getChangeCompensation_upgrade() const;  // doubled, at the end of the first capsule
    double getChangeCompensationDouble(int level) const;
    double getChangeCompensationDouble() const { return getChangeCompensationDouble(level); }
    double getChangeCompensationDouble_upgrade(int level) const;
    double getChangeCompensationDouble_upgrade2(int level) const;

    // --- a dragon's life: stored at once ------------------------------------------------------------
    // The new one is the main dragon too: who hatches it calls setVisibleDragon(0) before.
    [[nodiscard]] static bool hatchDragon(int no);
    [[nodiscard]] static bool rewardedDragon(int no, const Stats& stats, int capsule, int level = 1);
    [[nodiscard]] static bool addDragon(int no);  // a gift of level 15 that has grown well
    // Its spirit is free afterwards: who wants that gone too, looks it up before.
    [[nodiscard]] static bool deleteMyDragon(int tag, int newMainTag);
    static bool setVisibleDragon(int tag);  // 0: none is the main one
    static void updateDVisible(int tag) { setVisibleDragon(tag); }
    static void changeVisible();   // the next best becomes the main one
    static void updateVisible();   // some dragon is the main one
    static bool checkWarDragon();  // one is strong enough for the war

    void updateDFood(int amount);  // 100 fills up
    void updateDStun(int value);
    static bool updateCure(int tag, int cure, int endTime);
    static bool updateDInjured(int tag, int injured, int endTime);
    static bool updateDTrapped(int tag, int trapped, int endTime);
    static void updateCured();  // an hour after their cure, dragons are well
    static void updateStunAllOff();
    static void updateStunDate();  // today's healing is done
    void updateBossCleared();      // one more
    bool updateDragonSkin(int skin);
    void updateBlackMagic(int slot, const std::string& curse);  // slot 1 or 2
    void resetDragonBlackMagic();
    static void resetBlackMagic();  // the tower begins anew
    void updateCrazy(int value);
    static void resetCrazy();
    [[nodiscard]] static bool updateAcc1(int tag, int accessoryTag, int rate);
    static Dragon* getUsingAccDragon(int accessoryTag);  // null: nobody wears it
    static void removeMultipleAcc();                     // an accessory is worn by one dragon

    // Repairs of what early releases have stored.
    static void updateCapsul2Stat();
    static void updateDragonWrongDef();

    struct Compared {
        Stats own, species;
    };
    static std::optional<Compared> loadMyVisibleDragonInfo();  // the main dragon beside its species

    // --- eggs ---------------------------------------------------------------------------------------
    enum EggChange { EggFailed, EggChanged, EggHonor };  // the last: it has also raised an honor
    static EggChange updateEgg(int no, int change);      // 0 is the egg that is an item
    [[nodiscard]] static bool updateEggWithComb(int result, int first, int second, int third);
    static std::vector<Ref<Dragon>> getMyEggs();
    static std::vector<Ref<Dragon>> getDragonsList();  // without the egg that is an item
    static bool haveEgg(int no);

    // --- the collection book: stages 1 egg, 2 child, 3 grown child, 4 to 6 adult and its capsules ------
    // 0: not yet met.
    int getBookStage() const;      // that this one has reached
    int getLastBookStage() const;  // that its species can reach
    static int getDragonBook(int stage, int bookNo);
    static void recordMyDragons();  // as they are now
    static void updateDragonBook(int stage, int no);
    using Book = std::array<std::vector<Ref<Dragon>>, 7>;  // a page for each element, and the special one
    static Book getDragonsForBook();
    static Book getDragonsForBookFriends(const Reply& book);

    // --- breeding -----------------------------------------------------------------------------------
    [[nodiscard]] static bool updateDragonBreed(int firstTag, int secondTag, int time, int special);
    static Breed* getDragonBreed();  // null when none is running
    static bool deleteDragonBreed();

    // --- the dragon on its run under the castle, and the run's buffs ----------------------------------
    [[nodiscard]] bool insertDungeonDragonStat();  // false: one is on its run already
    static Dragon* selectDungeonDragonStat();      // as it is there, or null
    void updateDungeonDragonStat();                // stores the hit points it has left
    static void updateDDFood(int food);
    static void deleteDungeonDragonStat();
    static int getDungeonDragonTag();         // 0: none
    static bool checkDungeonDragon(int tag);  // false: it is that one
    enum class RunBuf { Attack = 1, Defence, Gold };
    static int getBufTurn();
    static int getBufAmount(RunBuf kind);
    static void updateBuf(RunBuf kind);
    static void updateUsedBuf();  // one fight is over
    static void resetBuf();

private:
    static Dragon* of(std::shared_ptr<const Species> kind);
    static Dragon* ofRow(const db::Row& row);
    enum EyePiece { BasicPiece, AttPiece, HpPiece, DefPiece, CriticalPiece, DodgePiece };
    bool isEyePieceWorking() const;
    int eyePieceBonus(EyePiece ownKind, int others, int eachGrade, bool& changed) const;
    int gemBonus(std::string_view status) const;
    int accessoryRate(std::string_view status) const;
    int enchanted(int bonus, int own, int ability) const;
    Stats bestAt(int step, int atLevel) const;
    template<class Real> Real rating(int step, int atLevel) const;
    static int calRandomNo(int a, int b, int c, int d);
    bool isBestLevel(int hpWeight) const;

    std::shared_ptr<const Species> species;
    Scrambled number, hp, initialHp, hpRemain, att, def;
    std::string name;
    int tag = 0, level = 0, exp = 0, capsule = 0;
    Owner owner = Owner::Player;
    Stats previous, buf, extra;
    int criticalBuf = 0, dodgeBuf = 0;
    int food = 0, stun = 0, trapped = 0, cure = 0, cureTime = 0, crazy = 0;
    std::array<std::string, 2> magic{"N", "N"};
    std::array<int, 5> gems{};
    std::array<int, 3> accessories{};
    int bossesCleared = 0, visible = 0, skin = 0, elementNo = 0;
    Changes changes;
    int count = 0, combinationSlot = 0, notChosen = 0, friendNo = 0;
    int criticalPlus = 0, feePlus = 0;
    int winCount = 0, point = 0, rank = 0, greetingNo = 0;
    std::string friendNick, code, userName;
};

// What other parts of the game know of the dragons' strength. They set it themselves; until then there is
// nothing of the kind.
struct DragonHooks {
    std::function<bool()> isUnderCastle = [] { return false; };  // a run is on
};
extern DragonHooks dragonHooks;
