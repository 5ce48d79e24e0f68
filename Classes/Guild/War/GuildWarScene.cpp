#include "Classes/Guild/War/GuildWarScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Request.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Session/LoginManager.h"

static const Screen screen{"GuildWarScene", [] {
                               WarGuild enemy;
                               enemy.guild = Guild::create();
                               enemy.monster = WarGuild::firstMonster;
                               enemy.hp = 20000;
                               return GuildWarScene::createScene(enemy);
                           }};
static const Window reward{"GuildWarRewardPopup", [] {
                               return GuildWarRewardPopup::create({40, 18, 500, 213});
                           }};

bool GuildWarScene::init(const WarGuild& whom) {
    enemy = whom;
    if (!Adventure::setUp(FieldType::GuildWar)) return false;
    then(nullptr);
    child(logTag)->setVisible(false);
    addExit();
    chooseTeam();
    return true;
}

void GuildWarScene::openMap() { Screens::open("GuildWarLobbyScene", fade(1)); }

// --- the team ---------------------------------------------------------------------------------------------

void GuildWarScene::chooseTeam() {
    constexpr int fromLevel = 30;
    PartyLists lists;
    for (const Ref<Dragon>& dragon : Dragon::getMyDragons())
        if (dragon->getLevel() >= fromLevel) lists.own.push_back(dragon);
    picker = add(TeamPicker::create(lists,
                                    {.picks = 5,
                                     .hasLeader = false,
                                     .tabs = TeamOptions::Elements,
                                     .bonuses = false,
                                     .full = "warning_select_dragon_pull"},
                                    [this](const TeamPicker::Cards& cards) { setPlayer(cards); }),
                 {.z = buttonZ});
}

void GuildWarScene::setPlayer(const TeamPicker::Cards& cards) {
    exit->setVisible(false);
    for (const Ref<TeamCard>& card : cards) {
        card->remove();
        add(card.get(), {.z = panelZ});
        Dragon* dragon = card->getDragon();
        team.push_back({card, dragon->getHp() + dragon->getBonusHp(true)});
    }
    std::exchange(picker, nullptr)->remove();
    monster = Monster::createWithMonsterNo(enemy.monster);
    setMonsterInfo();
    requestData();
}

const Dragon* GuildWarScene::memberAt(size_t place) const {
    return place < team.size() ? team[place].card->getDragon() : nullptr;
}

void GuildWarScene::showLosses(const SquadBlow& blow) {
    for (size_t i = 0; i < team.size(); ++i) {
        auto& [card, full] = team[i];
        int before = card->getDragon()->getHp(), now = std::max(0, blow.hp[i]);
        card->getDragon()->setHp(now);
        card->showHp(now, full, 0, 1);
        if (now >= before) continue;
        card->showHurt(0.4);
        if (now) card->showNumber(std::to_string(before - now), NumberColor::loss, 0.5);
    }
}

// --- the guardian and the fight ---------------------------------------------------------------------------

void GuildWarScene::setMonsterInfo() {
    constexpr int level = 99;
    monster->setMonsterSound();
    monster->setLevel(level);
    monster->setInitialHp(enemy.hp);
    monster->setHp(enemy.hp);
    monster->setAtt(enemy.att);
    monster->setDef(enemy.def);
    monsterProfile =
        add(CharacterProfileLayer::create(CharacterProfileLayer::Enemy, *monster), {.z = panelZ});
    monsterFigure = stage->add(SpineFigure::create(*monster), {.at = middle, .tag = monsterTag});
}

static std::string strengthOf(const std::vector<Dragon*>& team) {
    JsonText json;
    json.open('{').key("DRAGON").open('[');
    for (Dragon* one : team) {
        json.open('[');
        for (int value : {one->getNo(), one->getLevel(), one->getHp(), one->getBonusHp(true), one->getAtt(),
                          one->getBonusAtt(true), one->getDef(), one->getBonusDef(true),
                          one->getBonusCritical(), one->getBonusDodge()})
            json.integer(value);
        json.string(one->getTypeStr()).close(']');
    }
    return json.close(']').close('}').take();
}

void GuildWarScene::requestData() {
    std::vector<Dragon*> dragons;
    for (const Member& member : team) dragons.push_back(member.card->getDragon());
    auto answered = [this](const Reply& reply) {
        if (reply["process"].size() == 0) return giveUp("networkError2");
        parseData(reply);
    };
    request(this, "guild/guild_fight.php",
            {{"ag_no", std::to_string(Guild::getInstance()->no)},
             {"dg_no", std::to_string(enemy.guild->no)},
             {"arrStr", strengthOf(dragons)}},
            answered, {.failed = [this] { giveUp("networkError"); }, .says = false});
}

void GuildWarScene::parseData(const Reply& reply) {
    result = reply;
    blows = readSquadBlows(reply["process"], monster->getHp());
    monster->setInitialHp(std::max(reply.integer("originHp"), monster->getHp()));
    for (auto& [card, full] : team) card->getDragon()->setHp(full);
    moveExit();
    getFightSequence();
}

void GuildWarScene::showFightWin() {
    Reason reason(FightField::of(fieldType).reason());
    GuildWarRewardPopup::Reward won{result.integer("ruby"), result.integer("piece", 10 + roll(20)),
                                    result.integer("point"), result.integer("dragonNo")};
    Guild::getInstance()->money += won.rubies;
    if (!Dragon::getDragon(won.dragon)) won.dragon = 0;
    if (won.dragon && Dragon::updateEgg(won.dragon, 1) == Dragon::EggFailed) notice("systemError");
    LoginManager::save({}, {.loading = false});
    run(sequence(wait(2), call([=, this] { GuildWarRewardPopup::create(won)->show(this); })));
}

void GuildWarScene::showFightLose() { giveUp("guild_raid_fight_lose"); }

// --- the reward -------------------------------------------------------------------------------------------

bool GuildWarRewardPopup::init(const Reward& reward) {
    constexpr int rubies = 414, pieces = 425;
    constexpr Size size{480, 310}, boxSize{120, 110};
    if (!setUp(PopupType::Plain, size)) return false;
    add(Sprite::frame("common/ribbon"), {.at = {size.width / 2, size.height}});
    add(fitted(text("guild_main_fight"), {.size = 28, .bold = true, .outline = 2}, 280),
        {.at = {size.width / 2, size.height + 14}});

    std::vector<Node*> pictures;
    for (int no : {rubies, pieces})
        if (const Item* item = Item::getItemByNo(no)) pictures.push_back(item->getItemSpriteMedium());
    std::string words = text("guild_rain_reward", reward.rubies, reward.pieces, reward.points);
    if (const Dragon* dragon = reward.dragon ? Dragon::getDragon(reward.dragon) : nullptr) {
        pictures.push_back(Sprite::frame(Dragon::getEggPicture(reward.dragon)));
        words += "\n" + text("secretRewardMsg4", dragon->getName(), 1);
    }
    float x = size.width / 2 - 70 * static_cast<float>(pictures.size() - 1);
    for (Node* picture : pictures) {
        Node* box = add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, boxSize), {.at = {x, 205}});
        if (picture)
            box->add(picture, {.at = boxSize.middle(), .scale = 84 / std::max(picture->height(), 1.0f)});
        x += 140;
    }
    add(Label::create(words, {.size = 18, .color = black, .box = {size.width - 40, 0}}),
        {.at = {size.width / 2, 108}});
    addButtons(button("ok", [] { Screens::open("GuildWarLobbyScene", fade(0.3)); }));
    return true;
}
