#include "Classes/Guild/GuildMissionLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Poll.h"
#include "Classes/Common/Screens.h"
#include "Classes/Guild/GuildLevelupPopup.h"
#include "Classes/Guild/GuildMissionDetailLayer.h"
#include "Classes/Guild/GuildParts.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Model/Player/Guild.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

#include <algorithm>
#include <numeric>

static const Window window{"GuildMissionLayer", [] { return GuildMissionLayer::create(); }};

bool GuildMissionLayer::init() {
    if (!setUp("guild/subject_box_txt1", "guild_comment_mission")) return false;
    requestMissionData();
    return true;
}

// --- what the server is told and tells --------------------------------------------------------------------

static std::string progress() {
    std::vector<Guild::Mission> missions = Guild::getMissionData();
    JsonText json;
    json.open('{').key("COMPLETE").open('[');
    bool hasAll = !missions.empty();  // that are to be collected
    for (const Guild::Mission& mission : missions) {
        bool isDone = mission.current >= mission.total;
        if (mission.type == "I") hasAll = hasAll && isDone;
        else if (isDone) json.string(mission.type == "M" ? "M" : "A");
    }
    if (hasAll) json.string("I");
    json.close(']').key("MISSION").open('[');
    for (const Guild::Mission& mission : missions) {
        json.open('[').string(mission.type);
        for (int number : {mission.target, mission.current, mission.total, int{mission.abandoned}})
            json.integer(number);
        json.close(']');
    }
    return json.close(']').close('}').take();
}

// What the next missions depend on.
static Params withStories(Params params) {
    params.push_back({"zurezizScenario", std::to_string(ScenarioManager::getMyScenarioStatus())});
    params.push_back({"zezadScenario", std::to_string(ScenarioManager::getZezadScenarioStatus())});
    params.push_back({"missionCount", std::to_string(Guild::getMissionSuccessCount())});
    return params;
}

void GuildMissionLayer::requestMissionData(News news, const std::string& message) {
    auto close = [this] { hide(); };
    auto ask = [=, this] {
        Params params = withStories({guildNo()});
        params.push_back({"DATA", progress()});
        auto show = [=, this](const Reply& reply) {
            // They are the guild's: the lobby knows whether the player is still in it.
            if (!reply.has("missionList")) return notice("guild_member_leave2", openLobby);
            initMission(reply);
            tell(news, message);
        };
        request(this, "guild/mission_manage.php", params, show, {.failed = close});
    };
    afterSave(this, ask, {.failed = whileAlive(this, close)});
}

void GuildMissionLayer::initMission(const Reply& reply) {
    Guild::updateMissionCountData(reply.integer("missionCount"));
    for (Reply letter : reply["mt"]) Guild::deleteMission(letter.asView());
    if (!Guild::updateMissionData(reply["missionList"])) notice("systemError");
    LoginManager::save({}, {.loading = false});

    slots = {};
    for (Reply mission : reply["missionList"])
        for (size_t i = 0; i < slots.size(); ++i)
            if (mission.text("type") == letters[i])
                slots[i] = {mission.big("time"), mission.flag("clear"), mission.flag("abandon")};
    if (Reply data = reply["guildData"]; data.isReadable()) {
        Guild* guild = Guild::getInstance();
        guild->level = data.integer("lv");
        guild->memberCount = data.integer("member");
        guild->points = data.integer("point");
        guild->rank = data.integer("rank");
    }
    showSlots();
}

void GuildMissionLayer::tell(News news, const std::string& message) {
    if (news == NewLevel) run(sequence(wait(0.5), call([this] { GuildLevelupPopup::create()->show(this); })));
    if (news != NewLevelAndMessage) return;
    auto toTitle = [] { Screens::open("Intro", fade(0.5)); };
    run(sequence(wait(0.5), call([=] { noticeText(message, toTitle, {.stays = true}); })));
}

// --- the four missions ------------------------------------------------------------------------------------

void GuildMissionLayer::showSlots() {
    if (shown) shown->remove();
    shown = ground->add(Menu::of(), {.at = {0, 0}});
    for (Kind kind : {Collect, Adventure, Dungeon, Raid}) {
        MenuItem* slot = createSlot(kind);
        // What has ended has a wider picture.
        bool isOpen = kind == Raid || slots[static_cast<size_t>(kind)].isOpen();
        Point cell{static_cast<float>(kind % 2), static_cast<float>(kind / 2)};
        Point first{155, ground->height() - (isOpen ? 138.0f : 143.0f)};
        Point step{slot->width() + (isOpen ? 22.0f : 7.0f), slot->height() + (isOpen ? 13.0f : 0)};
        shown->add(slot, {.at = first + Point{cell.x * step.x, -cell.y * step.y}, .tag = kind});
    }
}

static int starsOf(GuildMissionLayer::Kind kind) {
    std::vector<Guild::Mission> missions =
        Guild::getCurrentMission(GuildMissionLayer::letters[static_cast<size_t>(kind)]);
    if (missions.empty()) return 0;
    if (kind != GuildMissionLayer::Collect) return missions[0].level > 3 ? 0 : missions[0].level;
    auto add = [](int sum, const Guild::Mission& mission) { return sum + mission.level; };
    int mean = std::accumulate(missions.begin(), missions.end(), 0, add) / static_cast<int>(missions.size());
    return mean == 1 || mean == 2 ? mean : 3;
}

MenuItem* GuildMissionLayer::createSlot(Kind kind) {
    const Slot& slot = slots[static_cast<size_t>(kind)];
    const char* frame = slot.isCleared ? "guild/mission_success"
                      : kind == Raid   ? "guild/mission_bg2"
                      : slot.isOpen()  ? "guild/mission_bg"
                                       : "guild/mission_fail";
    MenuItem* item = MenuItemCustom::create(frame, [=, this] { onClickMission(kind); });
    if (!slot.isOpen()) {
        if (slot.end) addWait(item, kind);
        return item;
    }
    Point middle = item->getContentSize().middle();
    item->add(Sprite::frame(kind == Raid ? "guild/mission_br1" : "guild/mission_br2"),
              {.at = {0, item->height()}, .anchor = {0, 1}});
    item->add(Sprite::frame(format("guild/mission_txt%d", kind + 1)), {.at = middle + Point{0, 17}});
    if (kind == Raid) return item;
    int stars = starsOf(kind);
    for (int i = 0; i < 3; ++i) {
        Sprite* star = Sprite::frame(i < stars ? "guild/mission_star" : "guild/mission_star_bg");
        item->add(star, {.at = {13 + static_cast<float>(i) * (star->width() + 2), 15}, .anchor = {0, 0}});
    }
    return item;
}

// The server's clock decides, not the device's: "not yet" is an answer like any other.
void GuildMissionLayer::addWait(Node* item, Kind kind) {
    constexpr double betweenQuestions = 15;
    const char* letter = letters[static_cast<size_t>(kind)];
    auto answered = [=, this](const Reply& reply) {
        if (reply.integer("rs") != 1) return true;
        refresh(kind);
        return false;
    };
    auto over = [=] {
        item->add(Poll::create(
            "guild/checkMission.php",
            [=] {
                return Params{{"type", letter}};
            },
            betweenQuestions, answered));
    };
    Label* left = item->add(Label::create("", {.size = 22, .bold = true, .outline = 2}),
                            {.at = {item->width() / 2 + 8, 25}, .anchor = {0.5f, 0}});
    auto write = [](int64_t seconds) {
        return format("%02d:%02d", static_cast<int>(seconds / 60 % 60), static_cast<int>(seconds % 60));
    };
    countDown(
        left, [=, this] { return slots[static_cast<size_t>(kind)].end - Clock::seconds(); }, write, over);
}

void GuildMissionLayer::refresh(Kind kind) {
    const char* letter = letters[static_cast<size_t>(kind)];
    auto show = [=, this](const Reply& reply) {
        if (!reply.has("missionList")) return notice("systemError");
        Guild::deleteMission(letter);
        if (!Guild::updateMissionData(reply["missionList"])) notice("systemError");
        slots[static_cast<size_t>(kind)] = {};
        showSlots();
    };
    request(this, "guild/mission_complete_abandon.php", withStories({{"state", "4"}, {"type", letter}}),
            show);
}

void GuildMissionLayer::onClickMission(Kind kind) {
    if (kind == Raid) return notice("guild_mission_raid");
    const Slot& slot = slots[static_cast<size_t>(kind)];
    if (slot.isOpen()) return openMission(kind);
    if (slot.end <= Clock::seconds()) return notice("guild_mission_fail");  // nothing left to shorten
    confirmPay(text("guild_mission_time_short"), 1, whileAlive(this, [=, this] { shortenWait(kind); }));
}

void GuildMissionLayer::openMission(Kind kind) {
    auto ended = [this](News news, const std::string& message) { requestMissionData(news, message); };
    GuildMissionDetailLayer::create(kind, whileAlive(this, ended))->show(this);
}

// Any answer is a yes that doesn't say otherwise.
static const Exchange shortening{
    "guild mission sooner",
    {.path = "guild/mission_complete_abandon.php",
     .judge =
         [](const Reply& reply) { return reply.integer("refused") ? Exchange::Refused : Exchange::Done; },
     .wanted = Wanted::AnyReply}};

void GuildMissionLayer::shortenWait(Kind kind) {
    constexpr int64_t seconds = 600;
    Reason reason("길드미션 시간단축 --1개");
    shortening.begin(this,
                     {.price = {{Reward::Diamonds, 0, 1}},
                      .form = {{"state", "3"}, {"missionType", std::to_string(kind)}}},
                     [=, this](const Exchange::End& end) {
                         if (end.answer == Exchange::Refused)  // others shorten it, too
                             return notice("guild_member_leave2",
                                           whileAlive(this, [this] { requestMissionData(); }));
                         if (end.answer != Exchange::Done) return;
                         slots[static_cast<size_t>(kind)].end -= seconds;
                         showSlots();
                     });
}
