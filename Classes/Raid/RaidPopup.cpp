#include "Classes/Raid/RaidPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Countdown.h"
#include "Classes/Common/Pictures/MonsterSpine.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/FieldType.h"
#include "Classes/Model/World/Monster.h"
#include "Classes/Raid/Giants.h"
#include "Classes/Raid/RaidBonusPopup.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>
#include <deque>

static const Window window{"RaidPopup", [] {
                               return RaidPopup::create(Reply::parse(
                                   R"({"raidInfo":{"raid_no":1,"monster_no":114,"monster_hp":12000,"time":900,
                                   "cnt":3,"nick":"Borin"},"raidMe":{"point":120,"active":2},
                                   "raidUser":[{"user_rank":3,"user_point":900,"user_nick":"Borin","point":800,
                                   "active":5}]})"));
                           }};

static constexpr Size board{750, 428};

static TextStyle words(float size, Color color = black) {
    return {.size = size, .bold = true, .color = color};
}

// A caption in its box: as wide as it is, with some room.
static Node* captionBox(const char* frame, Rect cap, Label* caption, float border) {
    return NineSlice::frame(frame, cap, {caption->width() + border, caption->height()});
}

bool RaidPopup::init(const Reply& reply) {
    if (!setUp(PopupType::ThinTitle, board, {90, 11, 0})) return false;
    Reply info = reply["raidInfo"], own = reply["raidMe"];
    const auto& listed = Raid::getRaidList();
    auto known = std::ranges::find(listed, info.integer("raid_no"), &Raid::getRaidNo);
    raid = known == listed.end() ? Ref<Raid>(Raid::create()) : *known;
    raid->setRaidNo(info.integer("raid_no"));
    raid->setMonsterNo(info.integer("monster_no"));
    raid->setMonsterHP(info.integer("monster_hp"));
    raid->setTime(info.integer("time"));
    tookPart = own.integer("active") != 0;
    isClaimed = own.integer("status") != 0 || Raid::isRewarded(raid->getRaidNo());

    auto caption = [&](const char* key, Point at, float apart, const std::string& value) {
        Label* name = Label::create(text(key), words(20, white));
        Node* box = add(captionBox("scale9/txt_box", {35, 8, 2, 5}, name, 30), {.at = at});
        box->add(name, {.at = box->getContentSize().middle()});
        add(fitted(value, words(20), 200),
            {.at = at + Point{box->width() / 2 + apart, 0}, .anchor = {0, 0.5f}});
    };
    caption("raidInfo5", {161, 395}, 10, info.text("nick"));
    caption("raidInfo3_1", {519, 395}, 15, text("raidInfo3_2", info.integer("cnt")));
    panel = add(NineSlice::frame("scale9/pop_gray", {14, 14, 10, 7}, {728, 310}), {.at = {375, 224}});
    // As it was found, which a server may leave to the catalogue.
    Monster* giant = Monster::createWithMonsterNo(raid->getMonsterNo());
    giant->setHp(believable(info.integer("monster_max_hp", giant->getHp())));
    giant->setAtt(believable(info.integer("monster_att", giant->getAtt())));
    giant->setDef(believable(info.integer("monster_def", giant->getDef())));
    float top = addGiant(*giant);
    addRanking(reply);
    addClock(top);
    addExit("common/exit_4", {board.width - 8, board.height - 14});
    showButtons();
    return true;
}

// --- the giant --------------------------------------------------------------------------------------------

// Tells where its picture ends.
float RaidPopup::addGiant(const Monster& giant) {
    const GiantLook& look = GiantLook::of(giant.getNo());
    Sprite* box = panel->add(Sprite::frame("raid/raid_box"), {.at = {156, 182}});
    float middle = box->width() / 2;
    std::string file = format("monster/%d", look.figure);
    if (auto figure = MonsterSpine::createWithFile(file + ".json", file + ".atlas", 1)) {
        figure->play(0, "wait", true);
        box->add(figure, {.at = {middle + look.x, 100 + look.y}, .scale = look.scale});
    }
    box->add(fitted(giant.getName(), {.size = 20, .bold = true, .outline = 2}, 190), {.at = {middle, 221}});
    Sprite* level = box->add(Sprite::frame("raid/lv_circle"), {.at = {30, 27}});
    level->add(Label::create("?", words(30)), {.at = level->getContentSize().middle()});
    Sprite* element = Sprite::frame(format("common/elemen_s_%d", look.element));
    box->add(element, {.at = {75, 27 + (element->height() - level->height()) / 2}});

    Sprite* life =
        panel->add(gauge("raid/raid_hp_bar_bg", "raid/raid_hp_bar", raid->getMonsterHP(), giant.getHp()),
                   {.at = {156, 45}});
    life->add(Sprite::frame("raid/icon_hp"), {.at = {0, life->height() / 2}, .z = 1});
    life->add(Label::create(format("%d / %d", raid->getMonsterHP(), giant.getHp()), words(20, white)),
              {.at = life->getContentSize().middle(), .z = 1});
    struct Value {
        const char* icon;
        int value;
        float x;
        Color color;
    };
    for (auto [icon, value, x, color] : {Value{"raid/icon_atk", giant.getAtt(), 76, {0, 106, 18}},
                                         {"raid/icon_def", giant.getDef(), 169, TextColor::def}}) {
        panel->add(Sprite::frame(icon), {.at = {x, 18}});
        panel->add(Label::create(std::to_string(value), words(26, color)),
                   {.at = {x + 16, 18}, .anchor = {0, 0.5f}});
    }
    return box->getPosition().y + box->height() / 2;
}

void RaidPopup::addClock(float top) {
    Label* caption = Label::create(text("raidInfo4_1"), words(19, white));
    Node* box =
        panel->add(captionBox("scale9/wait_box_time", {35, 1, 2, 0}, caption, 50), {.at = {400, top - 10}});
    box->add(caption, {.at = {35, box->height() / 2}, .anchor = {0, 0.5f}});
    Label* time = panel->add(Label::create("", words(50, red)), {.at = {515, 260}});
    countDown(
        time, [this] { return raid->isOver() ? 0 : raid->getTime(); }, Util::clockLeft,
        [this] { showButtons(); });
}

// --- who fights it ----------------------------------------------------------------------------------------

void RaidPopup::addRanking(const Reply& reply) {
    constexpr size_t most = 5;
    constexpr float height = 29;
    Sprite* title = panel->add(Sprite::frame("raid/raid_ranking_title"), {.at = {515, 220}});
    Point at = title->getPosition() - Point{title->width() / 2, 0};
    auto addLine = [&](bool isOther, const Reply& rank, const std::string& name, const Reply& done) {
        setRankIcon(panel, at + Point{40, 0}, {0.5f, 0.5f}, isOther, rank.integer("user_rank"),
                    rank.integer("user_point"));
        panel->add(fitted(name, words(20), 150), {.at = at + Point{163, 0}, .z = 1});
        panel->add(Label::create(Util::withCommas(done.integer("point")), words(20)),
                   {.at = at + Point{302, 0}, .z = 1});
        panel->add(Label::create(std::to_string(done.integer("active")), words(20)),
                   {.at = at + Point{383, 0}, .z = 1});
    };
    size_t count = 0;
    for (Reply user : reply["raidUser"]) {
        if (count++ == most) break;
        at.y -= height;
        addLine(true, user, user.text("user_nick"), user);
    }
    for (float x : {40.0f, 305.0f})
        if (count) panel->add(Sprite::frame("raid/3dot"), {.at = at + Point{x, -25}});
    at.y = 18;
    panel->add(Sprite::frame("raid/raid_ranking_me"), {.at = {515, at.y}});
    addLine(false, {}, GameManager::getInstance()->getUserNick(), reply["raidMe"]);
}

// --- what can be done -------------------------------------------------------------------------------------

bool RaidPopup::canClaim() const { return raid->getMonsterHP() < 1 && tookPart && !isClaimed; }

void RaidPopup::showButtons() {
    if (buttons) buttons->remove();
    buttons = add(Node::create(), {.at = {0, 0}, .z = 2});
    Menu* menu = buttons->add(Menu::of(), {.at = {0, 0}});
    constexpr float middle = board.width / 2, y = 37;
    auto addOne = [&](float x, const char* key, OnTap onTap, ButtonColor color) {
        menu->add(button(key, std::move(onTap), color), {.at = {x, y}});
    };
    bool isWon = raid->getMonsterHP() < 1;
    if (canClaim()) {
        addOne(
            middle, "raidBtn3", [this] { claim(); }, ButtonColor::Go);
    } else if (raid->isOver()) {
        addOne(
            middle, "raidBtn4", [this] { close("raid/raid_end.php"); }, ButtonColor::Style5);
    } else {
        addOne(
            middle - 90, "raidBtn1", [this] { challenge(); }, ButtonColor::Go);
        auto giveUp = whileAlive(this, [this] { close("raid/raid_giveup.php"); });
        addOne(
            middle + 90, "raidBtn2", [giveUp] { ask(text("raidMsg3"), giveUp); }, ButtonColor::Style5);
    }
    if (raid->isOver())
        buttons->add(Sprite::frame(isWon ? "raid/txt_finish" : "raid/txt_fail"), {.at = {200, 248}});
}

void RaidPopup::challenge() {
    const Dragon* dragon = Dragon::getVisibleDragon();
    const char* problem = UserStatus::getHealth() <= 0 ? "healthMsg"
                        : !dragon                      ? "noSelectDragon"
                        : dragon->getStun() == 1       ? "stunUseComment1"
                                                       : nullptr;
    if (problem) return notice(problem);
    int no = raid->getMonsterNo(), field = static_cast<int>(FieldType::RaidForest) + roll(6);
    if (no == 163 || no == 164) field = static_cast<int>(FieldType::RaidFireMountain);
    ask(text("raidMsg2"), [field, number = raid->getRaidNo()] {
        Screens::open({"AdventureRaidScene", field, number}, fade(0.3));
    });
}

void RaidPopup::close(const char* path) {
    request(this, path, {{"raid_no", std::to_string(raid->getRaidNo())}}, [this](const Reply& reply) {
        if (reply.integer("result") != 1) return notice("networkError2");
        Raid::updateUserRaidInfo(raid->getRaidNo());
        Raid::setRaidList(reply["raidlist"]);
        hide();
    });
}

// --- the reward -------------------------------------------------------------------------------------------

// One after the other.
static void showAll(Node* over, std::deque<Ref<Popup>> windows) {
    if (windows.empty()) return;
    Ref<Popup> next = windows.front();
    windows.pop_front();
    next->setOnClosed(whileAlive(over, [=] { showAll(over, windows); }));
    next->show(over);
}

// The server tells how much first, and then that it is the player's. Until the raid is closed it does so
// again: an answer may get lost.
void RaidPopup::claim() {
    constexpr int none = -2;
    int no = raid->getRaidNo();
    auto onReply = [this](const Reply& reply) {
        if (reply.integer("result") == 1) return receive(reply.integer("itemCount"));
        isClaimed = reply.integer("result") == none;
        showButtons();
        noticeText(reply.text("msg", text("networkError2")));
    };
    request(this, "raid/raid_item.php",
            {{"raid_no", std::to_string(no)},
             {"point", std::to_string(UserStatus::getRaidPoint(no))},
             {"damage", std::to_string(UserStatus::getRaidDamage(no))}},
            onReply);
}

// Which of them are the player's.
static const Exchange prizes{"giant's prizes",
                             {.path = "raid/raid_item_end.php",
                              .judge = [](const Reply& reply) { return Exchange::yesOrNo(reply, "result"); },
                              .receive =
                                  [](Exchange::End& end) {
                                      constexpr int victories = 20;
                                      bool raisedHonor = false;
                                      auto drawn = Raid::reward(
                                          end.asked.integer("raid_no"), end.asked.integer("_monster"),
                                          end.asked.integer("_count"), end.reply.integer("isRaidStart") != 0,
                                          raisedHonor);
                                      if (!drawn) return Raid::isRewarded(end.asked.integer("raid_no"));
                                      end.gain = *drawn;
                                      if (raisedHonor) screenHooks.honorReached(Honor::ofEggs);
                                      Honor::earn(victories);
                                      return true;
                                  },
                              .savesFirst = true}};

void RaidPopup::receive(int count) {
    prizes.begin(this,
                 {.form = {{"raid_no", std::to_string(raid->getRaidNo())},
                           {"_monster", std::to_string(raid->getMonsterNo())},
                           {"_count", std::to_string(count)}}},
                 [this](const Exchange::End& end) {
                     if (end.answer == Exchange::Refused) notice("networkError2");
                     if (end.answer != Exchange::Done) return;
                     isClaimed = true;
                     showButtons();
                     std::deque<Ref<Popup>> windows;
                     for (const Reward& reward : end.gain)
                         windows.emplace_back(RaidBonusPopup::create(reward));
                     showAll(this, std::move(windows));
                 });
}
