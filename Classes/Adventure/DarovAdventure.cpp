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

bool DarovAdventure::setUp(FieldType type) {
    static constexpr auto bots = "darov/friend_list_darov_party_random.php";
    return PartyFight::setUp(type, {.friends = "darov/friend_list_darov_party.php",
                                    .bots = bots,
                                    .join = "darov/join_darov.php",
                                    .team = {.tabs = TeamOptions::Lenders, .reroll = bots, .keepsBots = true},
                                    .firstLender = -100000,
                                    .pause = PartyRules::AtThirty,
                                    .pauseWords = "canHealDragon2",
                                    .healReason = "레오나 3:1 정기 치유",
                                    .cardsTeach = false,
                                    .map = "UnderDungeonmapScene",
                                    .isVisit = true,
                                    .countsAsGift = true,
                                    .isGiant = false});
}

std::string DarovAdventure::fieldNo() const {
    return std::to_string(2 * (static_cast<int>(fieldType) - static_cast<int>(FieldType::StarReef)));
}

void DarovAdventure::setEvent() {
    enum { Nothing = 1, SomeItem = 3, SomeEgg };  // as the random table has them; others: a monster
    int event = Random::getInstance()->getRandomNumber("LADV");
    if (event == Nothing) showNothing();
    else if (event == SomeItem) showItem();
    else if (event == SomeEgg) showEgg();
    else showMonster();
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

void DarovAdventure::onLost() { riskStun(false); }

void DarovAdventure::showFightWin() {
    PartyFight::showFightWin();
    Guild::updateMission("M", monster->getNo());
}

// What monsters leave is the server's; what lies about is drawn here.
std::optional<FieldRewards::Found> DarovAdventure::take(Thing kind) {
    bool isPiece = reward && reward->kind == Reward::EggPiece;
    if (reward && kind == AnItem) Guild::updateMission("I", isPiece ? 0 : reward->no);
    auto found = PartyFight::take(kind);
    if (isPiece || (found && found->isEggPiece)) SoundManager::getInstance()->playEffect("click.mp3");
    return found;
}
