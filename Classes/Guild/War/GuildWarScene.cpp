#include "Classes/Guild/War/GuildWarScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Fight/FightEffects.h"
#include "Classes/Common/Fight/GiantFigure.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"

static const Screen screen{"GuildWarScene", [] {
                               WarGuild enemy;
                               enemy.guild = Guild::create();
                               enemy.monster = WarGuild::firstMonster;
                               enemy.hp = 20000;
                               return GuildWarScene::createScene(enemy);
                           }};
static const Window reward{"GuildWarRewardPopup", [] {
                               return GuildWarRewardPopup::create(
                                   Reply::parse(R"({"ruby":40,"piece":18,"point":500,"dragonNo":213})"));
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
    monsterFigure = stage->add(SpineFigure::create(*monster, true), {.at = middle, .tag = monsterTag});
}

static bool isWon(const Reply& fight) {
    std::deque<SquadBlow> blows = readSquadBlows(fight["process"], 1);
    return !blows.empty() && blows.back().giantHp <= 0;
}

// What it has cost the guild and brought it, as the server has it by now.
static void book(const Reply& fight) {
    Guild* guild = Guild::getInstance();
    guild->money -= GuildWarScene::price;
    if (!isWon(fight)) return;
    guild->money += fight.integer("ruby");
    guild->points += fight.integer("point");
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

static Exchange::Answer judge(const Reply& fight) {
    if (!fight.has("process")) return Exchange::Waits;
    return fight["process"].size() ? Exchange::Done : Exchange::Refused;
}

static bool receive(Exchange::End& end) {
    int dragon = end.reply.integer("dragonNo");
    if (isWon(end.reply) && Dragon::getDragon(dragon)) end.gain = {{Reward::Egg, dragon}};
    return true;
}

// What the fight brings is there with the server's answer; the blows only show how it came to that. One whose
// answer was lost is fought all the same, and the lobby asks for it.
static const Exchange fighting{"guild war fight",
                               {.path = "guild/guild_fight.php",
                                .judge = judge,
                                .receive = receive,
                                .waiting = "",
                                .waitsForScreen = true,
                                .savesFirst = true}};

void GuildWarScene::requestData() {
    std::vector<Dragon*> dragons;
    for (const Member& member : team) dragons.push_back(member.card->getDragon());
    Reason reason(FightField::of(fieldType).reason());
    fighting.begin(this,
                   {.form = {{"ag_no", std::to_string(Guild::getInstance()->no)},
                             {"dg_no", std::to_string(enemy.guild->no)},
                             {"arrStr", strengthOf(dragons)}}},
                   [this](const Exchange::End& end) {
                       if (end.answer == Exchange::Refused) return giveUp("guild_rain_fight_ready");
                       if (end.answer == Exchange::Off) return thenHome();  // once the player has read why
                       if (end.answer != Exchange::Done) return giveUp("networkError");
                       book(end.reply);
                       parseData(end.reply);
                   });
}

bool GuildWarScene::resumeFight(Node* lobby, std::function<void()> otherwise) {
    return fighting.resume(lobby, [=, otherwise = std::move(otherwise)](const Exchange::End& end) {
        if (end.answer != Exchange::Done) return otherwise();
        book(end.reply);
        if (isWon(end.reply)) GuildWarRewardPopup::create(end.reply)->show(lobby);
        else notice("guild_raid_fight_lose", [] { Screens::open("GuildWarLobbyScene", fade(0.3)); });
    });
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
    run(sequence(wait(2), call([this] { GuildWarRewardPopup::create(result)->show(this); })));
}

void GuildWarScene::showFightLose() { giveUp("guild_raid_fight_lose"); }

// --- the reward -------------------------------------------------------------------------------------------

bool GuildWarRewardPopup::init(const Reply& fight) {
    constexpr int rubies = 414, pieces = 425;
    constexpr Size size{480, 310}, boxSize{120, 110};
    if (!setUp(PopupType::Plain, size)) return false;
    add(Sprite::frame("common/ribbon"), {.at = {size.width / 2, size.height}});
    add(fitted(text("guild_main_fight"), {.size = 28, .bold = true, .outline = 2}, 280),
        {.at = {size.width / 2, size.height + 14}});

    std::vector<Node*> pictures;
    for (int no : {rubies, pieces})
        if (const Item* item = Item::getItemByNo(no)) pictures.push_back(getItemSpriteMedium(*item));
    std::string words = text("guild_rain_reward", fight.integer("ruby"),
                             fight.integer("piece", 10 + roll(20)), fight.integer("point"));
    if (const Dragon* dragon = Dragon::getDragon(fight.integer("dragonNo"))) {
        pictures.push_back(Sprite::frame(getEggPicture(dragon->getNo())));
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
