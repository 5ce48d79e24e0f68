#include "Classes/Adventure/DarovAdventure.h"

#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/Guild.h"

static const Screen screen{"DarovAdventure", [](int field) {
                               return DarovAdventure::createScene(field ? static_cast<FieldType>(field)
                                                                        : FieldType::StarReef);
                           }};

Scene* DarovAdventure::createScene(FieldType type) {
    DarovAdventure* fight = make<DarovAdventure>(type);
    return fight ? Scene::of(fight) : nullptr;
}

bool DarovAdventure::setUp(FieldType type) {
    static constexpr auto bots = "darov/friend_list_darov_party_random.php";
    if (!PartyFight::setUp(type, {.friends = "darov/friend_list_darov_party.php",
                                  .bots = bots,
                                  .join = "darov/join_darov.php",
                                  .team = {.tabs = TeamOptions::Lenders, .reroll = bots, .keepsBots = true},
                                  .firstLender = -100000,
                                  .pause = PartyRules::AtThirty,
                                  .pauseWords = "canHealDragon2",
                                  .reason = text(FightField::of(type).name),
                                  .healReason = "레오나 3:1 정기 치유",
                                  .cardsTeach = false,
                                  .map = "UnderDungeonmapScene",
                                  .isVisit = true,
                                  .countsAsGift = true}))
        return false;
    fightStep = Explore;
    return true;
}

std::string DarovAdventure::fieldNo() const {
    return std::to_string(2 * (static_cast<int>(fieldType) - static_cast<int>(FieldType::StarReef)));
}

void DarovAdventure::setEvent() {
    // What the random table tells, from 1 on.
    static constexpr int events[] = {FindNothing, MeetMonster, FindItem, FindEgg};
    int drawn = Random::getInstance()->getRandomNumber("LADV");
    fightStep = drawn >= 1 && drawn <= std::ssize(events) ? events[drawn - 1] : MeetMonster;
    nextStep();
}

Monster* DarovAdventure::meet() {
    const FightField& field = FightField::of(fieldType);
    if (!isBoss)
        SoundManager::getInstance()->playBackgroundMusic(roll(2) ? "fight1.mp3" : "fight2.mp3", true);
    return Monster::createRandomMonster(isBoss ? field.boss : field.monsters);
}

MonsterFigure* DarovAdventure::makeFigure() { return SpineFigure::create(*monster); }

Params DarovAdventure::friendsParams() {
    return {{"fieldNo", fieldNo()}, {"monsterNo", std::to_string(monster->getNo())}};
}

void DarovAdventure::addParams(Params& params) {
    addMode(params);
    params.emplace_back("fieldNo", fieldNo());
}

bool DarovAdventure::accept(const Reply& reply) {
    acceptHalf(reply);
    return true;
}

void DarovAdventure::onLost() { riskStun(); }

void DarovAdventure::showFightWin() {
    PartyFight::showFightWin();
    Guild::updateMission("M", monster->getNo());
}

// What monsters leave is the server's; what lies about is drawn here.
void DarovAdventure::showItem() {
    if (!monster) return Adventure::showItem();
    if (subStep == 1 && reward) Guild::updateMission("I", reward->kind == Reward::EggPiece ? 0 : reward->no);
    PartyFight::showItem();
}

void DarovAdventure::showEgg() {
    if (monster) PartyFight::showEgg();
    else Adventure::showEgg();
}
