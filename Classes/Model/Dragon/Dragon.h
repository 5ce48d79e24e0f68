#pragma once

#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Scrambled.h"
#include "Classes/Model/Dragon/Species.h"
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
    // A lent dragon's tag is its number in its list, and its accessory an item of the catalogue. Of one in a
    // cave that is visited it is a tag in its owner's bag, which tells nothing here.
    enum class Owner { Player, Friend, Bot, Visited };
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
    int getDef(bool inFight = false) const;  // a crazed one's is another in a fight
    void setDef(int to) { def = to; }
    int getHpPrev() const { return previous.hp; }  // before its last level
    int getAttPrev() const { return previous.att; }
    int getDefPrev() const { return previous.def; }
    int getFood() const { return food; }  // 0 to 100
    void setFood(int to) { food = to; }
    int getStun() const { return stun; }
    void setStun(int to) { stun = to; }
    int getTrapped() const { return trapped; }
    void setTrapped(int to) { trapped = to; }
    int getCure() const { return cure; }
    int64_t getCureTime() const { return cureTime; }  // when the cure ends, in seconds
    int getCrazy() const { return crazy; }
    const std::string& getMagic(int slot) const { return magic[slot == 2]; }  // the tower's curse, or "N"
    int getGem(int slot) const { return gems.at(slot); }                      // 0 to 4; the item's number
    void setGem(int slot, int item) { gems.at(slot) = item; }
    // 0: the tag of the accessory it wears; 1: the grade of its eye piece; 2: the eye piece's kind * 100 +
    // the uses left.
    int getAcc(int which) const { return accessories.at(which); }
    void setAcc(int which, int to) { accessories.at(which) = to; }
    int getBossCleared() const { return bossesCleared; }  // of six
    void setBossCleared(int to) { bossesCleared = to; }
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
    int getBonusHp(bool inFight = false) const;
    int getBonusAtt(bool inFight = false) const;
    int getBonusDef(bool inFight = false) const;
    int getBonusCritical() const;
    int getBonusDodge() const;
    int getTotalHp() const;
    int getTotalAtt() const;
    int getTotalDef() const;
    int getTotalCri() const;
    int getTotalDodge() const;
    int getMyBufDrinkNum() const;          // the item number of its eye piece; 0 when it is used up
    void updateMyEyePieceUsage(int uses);  // stores what is left of it; 0: stores it as it is here

    // --- what it has learned: stored at once ---------------------------------------------------------
    // A capsule above 0 is a new one. Counts for the honor of a perfect hatchling.
    [[nodiscard]] bool setMyDragonList(const Stats& stats, int level, int exp, int capsule);
    int getDragonExp() const;                      // as it is stored
    static void updateExp(int exp);                // of the main dragon
    static bool setPrevStats(const Stats& stats);  // of the main dragon
    static bool saveLevelUpLog(const std::string& name, int tag, int levelBefore, int levelAfter,
                               const Stats& before, const Stats& after, const std::string& reason);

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
    static bool updateCure(int tag, int cure, int64_t endTime);
    static bool updateDInjured(int tag, int injured, int64_t endTime);
    static bool updateDTrapped(int tag, int trapped, int64_t endTime);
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

    struct Compared {
        Stats own, species;
    };
    static std::optional<Compared> loadMyVisibleDragonInfo();  // the main dragon beside its species

private:
    static Dragon* of(std::shared_ptr<const Species> kind);
    static Dragon* ofRow(const db::Row& row);
    enum EyePiece { BasicPiece, AttPiece, HpPiece, DefPiece, CriticalPiece, DodgePiece };
    bool isEyePieceWorking() const;
    int eyePieceBonus(EyePiece ownKind, int others, int eachGrade, bool& changed) const;
    int gemBonus(std::string_view status) const;
    int accessoryRate(std::string_view status) const;
    int enchanted(int bonus, int own, int ability) const;

    std::shared_ptr<const Species> species;
    Scrambled number, hp, initialHp, hpRemain, att, def;
    std::string name;
    int tag = 0, level = 0, exp = 0, capsule = 0;
    Owner owner = Owner::Player;
    Stats previous, buf, extra;
    int criticalBuf = 0, dodgeBuf = 0;
    int food = 0, stun = 0, trapped = 0, cure = 0, crazy = 0;
    int64_t cureTime = 0;
    std::array<std::string, 2> magic{"N", "N"};
    std::array<int, 5> gems{};
    std::array<int, 3> accessories{};
    int bossesCleared = 0, visible = 0, skin = 0, elementNo = 0;
    mutable Changes changes;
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
