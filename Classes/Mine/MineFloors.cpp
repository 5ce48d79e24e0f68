#include "Classes/Mine/MineFloors.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Mine/MineEffects.h"
#include "Classes/Mine/MineGivePopup.h"
#include "Classes/Mine/MineRaidBattleScene.h"
#include "Classes/Session/Request.h"

static constexpr Color cyan{0, 255, 255}, green{0, 255, 0};
static constexpr float rowHeight = 70;

bool MineFloors::init(int number, std::function<void()> whenLost) {
    if (!Layer::init()) return false;
    floor.no = number;
    onLost = std::move(whenLost);
    connectFloorInfo();
    return true;
}

void MineFloors::onEnter() {
    if (std::exchange(isAway, false)) connectFloorInfo();
}

void MineFloors::connectFloorInfo() {
    request(this, "mine/getFloorData.php", {{"f_no", std::to_string(floor.no)}},
            [this](const Reply& reply) { recieveFloorData(reply); }, {.failed = [this] { onLost(); }});
}

void MineFloors::recieveFloorData(const Reply& reply) {
    mine::Stage before = floor.stage;
    if (!floor.read(reply)) {
        notice("networkError2");
        return onLost();
    }
    if (floor.stage != before) return createUI();
    info->reflesh();
    if (raid) raid->changeHp(floor.boss.hp);
    if (ranking) showRanking();
}

void MineFloors::createUI() {
    removeChildren();
    ranking = nullptr;
    raid = nullptr;
    if (floor.stage == mine::Stage::Raid) {
        add(MineWarning::create({width(), 160}), {.at = getContentSize().middle()});
        raid = add(MineRaidLayer::create(floor.boss), {.at = {275, 205}});
        add(StoneEffect::create());
    } else {
        addRanking();
    }
    info = add(FloorInfoWindow::create(floor, [this] { act(); }),
               {.at = {width() - 15, 10}, .anchor = {1, 0}, .z = 1});
}

// --- who has done most ------------------------------------------------------------------------------------

static void fillRow(Node* row, const mine::Score& who, bool isGuild) {
    Size size = row->getContentSize();
    Sprite* bar = row->add(Sprite::frame(isGuild ? "mine/mineUI_Guildbar" : "mine/mineUI_Constbar"),
                           {.at = size.middle()});
    constexpr float nameX = 165;
    float y = bar->height() / 2, right = bar->width() - 50;
    TextStyle style{.size = 22, .bold = true, .color = yellow, .align = Align::Left};
    if (isGuild && who.no == 0) {
        bar->add(fitted(text("join_not_guild"), style, bar->width() - nameX - 15),
                 {.at = {nameX, y}, .anchor = {0, 0.5f}});
        return;
    }
    if (isGuild) {
        bar->add(Sprite::frame("mine/mineUI_guildbox"), {.at = {150, y}});
        bar->add(fitted("< " + who.name + " >", style, 170), {.at = {267, y}});
    } else {
        bar->add(fitted(who.name, style, right - 50 - nameX), {.at = {nameX, y}, .anchor = {0, 0.5f}});
    }
    if (who.rank > 0)
        bar->add(Label::create(text("dungeonPosition", who.rank),
                               {.size = 22, .bold = true, .color = isGuild ? white : cyan}),
                 {.at = {55, y}});
    bar->add(
        Label::create(text(isGuild ? "mine_vote_point" : "mine_contri_point"), {.size = 18, .bold = true}),
        {.at = {right, y}, .anchor = {0.5f, 0}});
    std::string score = isGuild ? text("mine_amount", who.score) : Util::withCommas(who.score);
    bar->add(Label::create(score, {.size = 18, .bold = true, .color = green}),
             {.at = {right, y}, .anchor = {0.5f, 1}});
}

void MineFloors::addRanking() {
    Sprite* box = add(Sprite::frame("mine/mineUI_left_box2"), {.at = {270, 200}});
    Size size{box->width(), box->height() - 115};
    auto fill = [this](Node* row, int index) {
        fillRow(row, floor.best[static_cast<size_t>(index)], floor.isForGuilds());
    };
    ranking = box->add(
        TableView::create(
            size, {.count = [this] { return std::ssize(floor.best); }, .size = {0, rowHeight}, .cell = fill}),
        {.at = {0, 10}});
    nobody = box->add(emptyList("mine_nobody", black), {.at = {box->width() / 2, size.height / 2}});
    ownRow = box->add(Node::create(), {.at = {0, size.height + 25}});
    ownRow->setContentSize({size.width, rowHeight});
    showRanking();
}

void MineFloors::showRanking() {
    ranking->reload();
    nobody->setVisible(floor.best.empty());
    ownRow->removeChildren();
    fillRow(ownRow, floor.own, floor.isForGuilds());
}

// --- what the player does ---------------------------------------------------------------------------------

void MineFloors::act() {
    if (floor.stage == mine::Stage::Raid) return fight();
    if (floor.isForGuilds() && floor.own.no == 0) return notice("mine_noguild_popup");
    auto onReply = [this](const Reply& reply) { onGiven(reply); };
    auto onRefused = whileAlive(this, [this] { connectFloorInfo(); });
    MineGivePopup::create(floor, onReply, onRefused)->show(getParent());  // above the title
}

void MineFloors::onGiven(const Reply& reply) {
    floor.pointsLeft = reply.integer("remain");
    floor.readOwnScore(reply["myInfo"]);
    showRanking();
    info->reflesh();
    if (reply.has("raid")) MineRaidEffect::create([this] { connectFloorInfo(); })->show(this, false);
}

void MineFloors::fight() {
    if (floor.stamina < 1) return notice("mine_raid_no_stamina");
    auto care = CommonItemUsePopup::create(Dragon::getVisibleDragon());
    if (care->checkDragonStatus(false, PlaceAtSeeStatus::Mine, 0)) return care->show(getParent());
    isAway = true;
    Director::get().push(MineRaidBattleScene::scene(floor.no, floor.boss), fade(0.5));
}
