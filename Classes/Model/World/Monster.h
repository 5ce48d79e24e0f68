#pragma once

#include "Classes/Manager/Database.h"
#include "Classes/Manager/Reply.h"
#include "Classes/Manager/Scrambled.h"
#include "engine/base/object.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// An opponent of fights: a row of the catalogue, whose numbers the fight then changes.
class Monster : public Object {
public:
    static Monster* create() { return make<Monster>(); }  // nobody: its number is 0
    bool init() { return true; }

    // One of the catalogue; nobody when none fits. Fields are patterns: "%F%" lives, among others, in "F".
    static Monster* createWithMonsterNo(int no);
    static Monster* createRandomMonster(std::string_view field, int otherThan = 0, int norThis = 0);
    static std::vector<Ref<Monster>> createRandomMonsters(std::string_view field, int most);
    static Monster* createWarMonster(std::string_view field);  // with its war values

    [[nodiscard]] static bool updateMonsterDataSet(const Reply& rows);
    [[nodiscard]] static bool updateWarMonsterDataSet(const Reply& rows);

    int getNo() const { return no; }
    const std::string& getName() const { return name; }
    const std::string& getField() const { return field; }
    const std::string& getPhotoUrl() const { return photoUrl; }  // names its sheet and skeleton
    void setPhotoUrl(const std::string& to) { photoUrl = to; }
    int getLevel() const { return level; }
    void setLevel(int to) { level = to; }

    int getHp() const { return hp; }
    void setHp(int to) { hp = to; }
    int getInitialHp() const { return initialHp; }  // at the start of the fight
    void setInitialHp(int to) { initialHp = to; }
    int getAtt() const { return att; }
    void setAtt(int to) { att = to; }
    int getDef() const { return def; }
    void setDef(int to) { def = to; }
    int getHpWeight() const { return hpWeight; }  // what each level adds
    int getAttWeight() const { return attWeight; }
    int getDefWeight() const { return defWeight; }

    int getMonsterExp() const { return exp; }  // what beating it brings
    int getDropGold() const { return dropGold; }

    // What it says.
    const std::string& getTalkIntro() const { return talk[Intro]; }
    const std::string& getTalkFStart() const { return talk[Start]; }
    const std::string& getTalkAtt() const;  // one of three
    const std::string& getTalkDef() const;  // one of two
    const std::string& getTalkFee() const { return talk[Dodge]; }
    const std::string& getTalkFEnd() const { return talk[End]; }
    const std::string& getTalkRun() const { return talk[Run]; }

    void setMonsterSound();  // by its number
    const std::string& getMonsterSound() const { return sound; }

    // How the realm war scales it.
    struct War {
        int randomLow = 0, randomHigh = 0, hpRatio = 0, attRatio = 0, defRatio = 0, gemBonus = 0;
    };
    const War& getWar() const { return war; }

private:
    enum Talk { Intro, Start, Attack1, Attack2, Attack3, Defence1, Defence2, Dodge, End, Run, talks };

    static Monster* read(const db::Row& row);

    int no = 0, level = 0;
    std::string name, field, photoUrl, dropItem, sound;
    Scrambled hp, initialHp, att, def;
    int hpWeight = 0, attWeight = 0, defWeight = 0, exp = 0, dropGold = 0;
    std::array<std::string, talks> talk;
    War war;
};
