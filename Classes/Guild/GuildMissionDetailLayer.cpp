#include "Classes/Guild/GuildMissionDetailLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Pictures/ItemPictures.h"
#include "Classes/Common/Pictures/MonsterSpine.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>

using Mission = Guild::Mission;

static const Window window{"GuildMissionDetailLayer", [](int kind) {
                               return GuildMissionDetailLayer::create(
                                   static_cast<GuildMissionLayer::Kind>(kind), [](auto...) {});
                           }};

static constexpr Color gold{255, 163, 0};

// --- what was collected -----------------------------------------------------------------------------------

static int ownedOf(int target) {
    using enum ItemType;
    if (target > Guild::firstEgg) return Item::getMyItemEggCnt(target - Guild::firstEgg);
    int count = 0;
    for (ItemType bag : {Food, Gem, AccessoryTotal, Etc, War})
        for (const Ref<Item>& item : Item::getUserItem(bag))
            if (item->getNo() == target) count = item->getCount();
    return count;
}

// They may have been used or sold since.
static void countCollected() {
    Guild::initializeMission("I");
    for (const Mission& mission : Guild::getMissionData())
        if (mission.type == "I")
            if (int count = std::min(ownedOf(mission.target), mission.total))
                Guild::updateMission("I", mission.target, count);
}

// --- the window -------------------------------------------------------------------------------------------

bool GuildMissionDetailLayer::init(GuildMissionLayer::Kind kind, Ended then) {
    if (!setUp(PopupType::None)) return false;
    ended = std::move(then);
    letter = GuildMissionLayer::letters[static_cast<size_t>(kind)];
    countCollected();
    missions = Guild::getCurrentMission(letter);
    if (kind != GuildMissionLayer::Collect && missions.size() > 1) missions.resize(1);

    const Size size{530, height() - 30};
    Node* frame = add(NineSlice::frame("guild/guild_popup1", {30, 90, 15, 15}, size),
                      {.at = getContentSize().middle()});
    box = frame->add(Sprite::frame("guild/guild_popup_box4"), {.at = size.middle()});
    Menu* buttons = frame->add(Menu::of(), {.at = {size.width / 2, 38}});
    auto close = [this] { hide(); };
    if (missions.empty()) {
        frame->add(Sprite::frame("guild/subject_box_txt1"), {.at = {size.width / 2, size.height - 38}});
        box->add(Label::create(text("guild_mission_fail"), {.size = 20, .box = {420, 0}}),
                 {.at = box->getContentSize().middle()});
        setCloser(buttons->add(button("ok", close)));
        return true;
    }

    std::string title = kind == GuildMissionLayer::Collect   ? collectMission()
                      : kind == GuildMissionLayer::Adventure ? adventureMission(missions[0])
                                                             : dungeonMission(missions[0]);
    frame->add(fitted(title, {.size = 25, .outline = 1}, size.width - 60),
               {.at = {size.width / 2, size.height - 17}, .anchor = {0.5f, 1}});
    showReward();
    bool isComplete = std::ranges::all_of(
        missions, [](const Mission& mission) { return mission.current >= mission.total; });
    buttons->add(button(
        "raidBtn2", [this] { giveUp(); }, ButtonColor::Cancel));
    if (isComplete)
        buttons->add(button(
            "guild_mission_complete", [this] { finish(); }, ButtonColor::Style5));
    else setCloser(buttons->add(button("ok", close)));
    buttons->alignRow(30);
    return true;
}

std::string GuildMissionDetailLayer::collectMission() {
    constexpr int columns = 3;
    constexpr size_t most = 6;
    if (missions.size() > most) missions.resize(most);
    for (int i = 0; i < std::ssize(missions); ++i) {
        const Mission& mission = missions[static_cast<size_t>(i)];
        Node* cell = box->add(Sprite::frame("guild/mission_box"), {.anchor = {0, 1}});
        Point place{static_cast<float>(i % columns), static_cast<float>(i / columns)};
        cell->setPosition(
            {20 + place.x * (cell->width() + 19), box->height() - 15 - place.y * cell->height()});
        Node* picture;
        std::string name;
        if (mission.target > Guild::firstEgg) {
            int no = mission.target - Guild::firstEgg;
            Dragon* dragon = Dragon::getDragon(no);
            picture = Sprite::frame(getEggPicture(no));
            name = dragon ? dragon->getName() : "";
        } else {
            Item* item = Item::getItemByNo(mission.target);
            picture = item ? getItemSpriteMedium(*item) : nullptr;
            name = item ? item->getName() : "";
            if (item && item->getTypeStr() == "I") name += format(" +%d%%", item->getRate());
        }
        Point middle = cell->getContentSize().middle();
        if (picture) cell->add(picture, {.at = middle - Point{0, 5}, .scale = 0.9f});
        cell->add(fitted(name, {.size = 15, .bold = true}, cell->width() - 16),
                  {.at = {middle.x, cell->height() - 10}, .anchor = {0.5f, 1}});
        cell->add(Label::create(format("%d/%d", mission.current, mission.total),
                                {.size = 20, .bold = true, .outline = 2}),
                  {.at = {cell->width() - 10, 7}, .anchor = {1, 0}});
    }
    return text("guild_mission_collect");
}

std::string GuildMissionDetailLayer::adventureMission(const Mission& mission) {
    static constexpr const char* fields[] = {"forest",    "beach",         "firem",      "snowm",
                                             "skycastle", "rainbow-field", "tree",       "altar",
                                             "tomb",      "seaStar",       "seaVolcano", "seaStone"};
    bool isKnown = mission.target >= 1 && mission.target <= std::ssize(fields);
    std::string field = isKnown ? fields[mission.target - 1] : "";
    if (isKnown) {
        Sprite* picture = box->add(Sprite::file(field + "1.jpg"), {.at = box->getContentSize().middle()});
        picture->setScaleX(0.55f);
        picture->setScaleY(0.6f);
    }
    setCountBox(mission);
    return text("guild_mission_adventure", text(field), mission.total);
}

std::string GuildMissionDetailLayer::dungeonMission(const Mission& mission) {
    static constexpr std::pair<std::string_view, const char*> homes[] = {
        {"DD", "altar"},   {"F", "forest"},      {"M", "firem"},     {"R", "rainbow-field"},
        {"R1", "seaStar"}, {"R2", "seaVolcano"}, {"R3", "seaStone"}, {"S", "beach"},
        {"T", "snowm"},    {"T2", "skycastle"},  {"TD", "tree"},     {"UD", "tomb"}};
    Ref<Monster> monster = Monster::createWithMonsterNo(mission.target);
    Point middle = box->getContentSize().middle() + Point{0, 25};
    if (mission.target < MonsterSpine::firstNo) {
        Sprite* picture = box->add(plainMonster(*monster), {.at = middle});
        picture->setScale(std::min(1.0f, 230 / picture->height()));
    } else {
        box->add(monsterFigure(mission.target, 0.55f), {.at = middle});
    }
    std::string home;
    for (auto& [code, key] : homes)
        if (code == monster->getField()) home = text(key);
    MenuItem* area = MenuItem::area({300, 300}, [=, this](MenuItem* item) { onClickMonsterBtn(item, home); });
    box->add(Menu::of(area), {.at = middle});
    setCountBox(mission);
    return text("guild_mission_dungeon", monster->getName(), mission.total);
}

void GuildMissionDetailLayer::onClickMonsterBtn(MenuItem* monster, const std::string& home) {
    if (!monster->children().empty()) return;
    Node* bubble =
        monster->add(Sprite::frame("guild/mission_txtbox2"),
                     {.at = Point{monster->width() + 10, monster->height() + 10}, .anchor = {1, 1}});
    bubble->setCascadeOpacity(true);
    bubble->add(Label::create(text("guild_mission_drop_monster", home),
                              {.size = 16, .box = {bubble->width() - 24, 0}}),
                {.at = bubble->getContentSize().middle()});
    bubble->run(sequence(wait(2), fadeOut(0.5), removeSelf()));
}

void GuildMissionDetailLayer::setCountBox(const Mission& mission) {
    Node* plate = box->add(NineSlice::frame("guild/mission_txtbox", {10, 10, 5, 5}),
                           {.at = {box->width() - 10, box->height() - 10}, .anchor = {1, 1}});
    plate->setContentSize({2 * plate->width(), plate->height()});
    Point middle = plate->getContentSize().middle();
    TextStyle style{.size = 20, .bold = true};
    plate->add(Label::create("/" + std::to_string(mission.total), style),
               {.at = middle, .anchor = {0, 0.5f}});
    style.color = gold;
    plate->add(Label::create(std::to_string(mission.current), style), {.at = middle, .anchor = {1, 0.5f}});
}

void GuildMissionDetailLayer::showReward() {
    int money = 0, points = 0;
    for (const Mission& mission : missions) money += mission.ruby, points += mission.reward;
    Size size{box->width() / 2, 30};
    Node* plate = box->add(NineSlice::frame("guild/mission_txtbox", {10, 10, 5, 5}, size),
                           {.at = {box->width() / 2, 15}, .anchor = {0.5f, 0}});
    float x = -10;
    auto add = [&](Node* next) {
        plate->add(next, {.at = {x, size.height / 2}, .anchor = {0, 0.5f}});
        x += next->width() + 4;
    };
    add(Sprite::frame("guild/mission_giftbox"));
    add(Sprite::frame("guild/guild_icon_cash"));
    add(Label::create(format("x%d / ", money), {.size = 20, .color = gold}));
    add(Sprite::frame("guild/guild_icon_gp"));
    add(fitted("+" + Util::withCommas(points), {.size = 20, .bold = true, .color = gold},
               size.width - x - 6));
}

// --- its end ----------------------------------------------------------------------------------------------

// Only an answer about no mission at all is a no.
static Exchange::Answer judge(const Reply& reply) {
    return reply.has("type") && reply.text("type").empty() ? Exchange::Refused : Exchange::Done;
}

static bool clear(Exchange::End& end) {
    return Guild::updateClear(end.reply.text("type", end.asked.text("type")));
}

// What was collected goes to the guild.
static const Exchange ending{
    "guild mission", {.path = "guild/mission_complete_abandon.php", .judge = judge, .receive = clear}};

static Reward goodFor(const Mission& mission) {
    if (mission.target <= Guild::firstEgg) return {Reward::Item, mission.target, mission.total};
    return {Reward::Egg, mission.target - Guild::firstEgg, mission.total};
}

void GuildMissionDetailLayer::finish() {
    const Guild* guild = Guild::getInstance();
    int points = 0, money = 0;
    std::vector<Reward> collected;
    if (letter == "I")
        for (const Mission& mission : missions) {
            points += mission.reward, money += mission.ruby;
            collected.push_back(goodFor(mission));
        }
    Params form{{"state", "2"},
                {"totalReward", std::to_string(points)},
                {"totalRuby", std::to_string(money)},
                {"bufLv", std::to_string(Guild::loadBufLevel(3))},
                {"guildLv", std::to_string(guild->level)},
                {"type", letter},
                {"guild_no", std::to_string(guild->no)}};
    auto send = whileAlive(this, [=, this] {
        Reason reason("길드 수집미션 완료");
        ending.begin(this, {.price = collected, .form = form},
                     [this](const Exchange::End& end) { finished(end); });
    });
    if (!collected.empty()) ask(text("guild_mission_complete_msg"), send);
    else send();
}

void GuildMissionDetailLayer::close(GuildMissionLayer::News news, const std::string& message) {
    hide();
    ended(news, message);
}

void GuildMissionDetailLayer::finished(const Exchange::End& end) {
    if (end.answer == Exchange::Refused)  // somebody else of the guild was quicker
        return notice("guild_member_leave2", whileAlive(this, [this] { close(GuildMissionLayer::Nothing); }));
    if (end.answer == Exchange::Waits && letter == "I") hide();  // what was collected has gone
    if (end.answer != Exchange::Done) return;
    const Reply& reply = end.reply;
    auto news = static_cast<GuildMissionLayer::News>(reply.integer("result"));
    Guild* guild = Guild::getInstance();
    if (news == GuildMissionLayer::NewLevel || news == GuildMissionLayer::NewLevelAndMessage) ++guild->level;
    guild->money += reply.integer("ruby");
    guild->points += reply.integer("point");
    close(news, reply.text("msg"));
}

void GuildMissionDetailLayer::giveUp() {
    auto given = [this](const Reply& reply) {
        if (reply.text("type") != letter) return notice("systemError");
        Guild::updateAbandon(letter);
        close(GuildMissionLayer::Nothing);
    };
    ask(text("guild_mission_giveup"), whileAlive(this, [=, this] {
            request(this, "guild/mission_complete_abandon.php", {{"state", "1"}, {"type", letter}}, given);
        }));
}
