#include "Classes/SkyField/SkyFieldAdventureScene.h"

#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Market.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Item/ItemNo.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "engine/base/text.h"

using enum FieldType;

static const Screen screen{"SkyFieldAdventureScene", [](int field) {
                               return SkyFieldAdventureScene::createScene(
                                   field ? static_cast<FieldType>(field) : RuinedCastle);
                           }};

bool SkyFieldAdventureScene::setUp(FieldType type) {
    return PartyFight::setUp(type, PartyRules::inTheSky("sky/join_sky.php", "SkyCastleScene"));
}

int SkyFieldAdventureScene::getFieldNo() const {
    return isSkyField(fieldType) ? static_cast<int>(fieldType) - static_cast<int>(RuinedCastle) + 1 : 0;
}

void SkyFieldAdventureScene::setEvent() {
    enum { AMonster = 2, SomeItem };  // as the random table has them
    int event = Random::getInstance()->getRandomNumber("SADV");
    constexpr int huntInMine = 3;
    bool isHunt = fieldType == SkyMine && ScenarioManager::getSkyCastleScenarioStatus() == huntInMine;
    if (event == AMonster || isHunt) showMonster();
    else if (event == SomeItem) showItem();
    else showNothing();
}

// --- the fight --------------------------------------------------------------------------------------------

Params SkyFieldAdventureScene::friendsParams() { return {{"monsterNo", std::to_string(monster->getNo())}}; }
Params SkyFieldAdventureScene::botsParams() { return {{"fieldNo", std::to_string(getFieldNo())}}; }

void SkyFieldAdventureScene::onGiant(const Reply& reply) {
    monster->setLevel(reply.integer("zurezizlv", monster->getLevel()));
}

void SkyFieldAdventureScene::addParams(Params& params) {
    for (size_t i = 0; i < party.size(); ++i)
        for (int curse : {1, 2})
            params.emplace_back(format("bm%d_%d", static_cast<int>(i) + 1, curse),
                                party[i].dragon->getMagic(curse));
    addGiant(params);
    params.emplace_back("fieldNo", std::to_string(getFieldNo()));
}

bool SkyFieldAdventureScene::accept(const Reply& reply) {
    if (reply.integer("rs") != 1) return false;
    readReward(reply);
    return true;
}

void SkyFieldAdventureScene::showFightWin() {
    PartyFight::showFightWin();
    stunFallen(false);
    skyStory::beat(monster->getNo());
    if (!reward) then([this] { showItem(); });
}

void SkyFieldAdventureScene::onLost() { stunFallen(true); }

// --- what there is to find --------------------------------------------------------------------------------

// Each field has its own thing, and others that are common or rare.
static int drawThing(FieldType type) {
    static constexpr struct {
        FieldType type;
        int own, common[3], rare[3];
    } fields[] = {
        {RuinedCastle, 411, {12, 84, 87}, {52, 86, 89}},
        {DryPlain, 409, {11, 13, 14}, {49, 50, 51}},
        {SkyMine, 401, {12, 84, 87}, {52, 86, 89}},
    };
    int luck = roll(100);
    for (const auto& field : fields)
        if (field.type == type)
            return luck < 35 ? field.common[roll(3)] : luck < 60 ? field.rare[roll(3)] : field.own;
    return ItemNo::crystal;
}

std::optional<FieldRewards::Found> SkyFieldAdventureScene::findThing() const {
    constexpr int lastOfBag = 9999;
    const GameManager* game = GameManager::getInstance();
    int no = drawThing(fieldType), amount = 1;
    if (roll(100) < game->eventRate && game->event == 1)
        no = ItemNo::eventBall, amount = (1 + roll(3)) * (Market::current().isSmall ? 2 : 1);
    Item* item = Item::getItemByNo(no);
    if (!item ||
        (no <= lastOfBag && !Item::updateUserItemByNo(no, amount, text(FightField::of(fieldType).name))))
        return {};
    Guild::updateMission("I", no);
    return {{text("somethingZurezizGet", item->getName(), amount),
             format("item/large/%s.png", item->getPhotoUrl().c_str())}};
}

std::optional<FieldRewards::Found> SkyFieldAdventureScene::take(Thing kind) {
    if (!reward) return findThing();
    if (kind == AnItem) Guild::updateMission("I", reward->no);
    return PartyFight::take(kind);
}

void SkyFieldAdventureScene::countVisit() {
    Adventure::countVisit();
    skyStory::explored(fieldType);
}
