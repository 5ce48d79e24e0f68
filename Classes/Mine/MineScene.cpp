#include "Classes/Mine/MineScene.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Mine/FloorCell.h"
#include "Classes/Mine/MineFloors.h"
#include "Classes/Mine/MinePopup.h"
#include "Classes/Mine/MineRewardPopup.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Session/Request.h"
#include "engine/files/settings.h"

#include <algorithm>

static const Screen screen{"MineScene", MineScene::scene};

static constexpr float rowHeight = 90;
static constexpr double secondsForRow = 0.04;

Scene* MineScene::scene() { return Scene::of(make<MineScene>()); }

bool MineScene::init() {
    if (!Layer::init()) return false;
    background = add(Sprite::file("bg_sky_mine.jpg"), {.at = getContentSize().middle()});
    addSigns();
    addList();
    Sprite* top =
        add(Sprite::frame("mine/mineUI_top"), {.at = {width() / 2, height()}, .anchor = {0.5f, 1}, .z = 2});
    top->add(Sprite::frame("mine/mineUI_Titletext_1"), {.at = top->getContentSize().middle()});
    exit = MenuItemCustom::create("mine/mineUI_exit_bt", [this] { topMenuBtnCallback(); });
    add(Menu::of(), {.z = 2})->add(exit.get(), {.at = {width() - 10, height() - 6}, .anchor = {1, 1}});
    exit->setVisible(false);
    run(call([this] { tellStory(); }));
    return true;
}

void MineScene::onEnter() { SoundManager::getInstance()->playBackgroundMusic("BGM/Sky_mine.mp3", true); }

void MineScene::addSigns() {
    rope = add(Sprite::frame("mine/mineUI_lobby_Line"),
               {.at = {width() - 150, height()}, .anchor = {0.5f, 0}, .z = 1});
    signs = rope->add(Menu::of(), {.at = {0, rope->height() / 2}});
    struct Sign {
        const char* caption;
        Point at;
        float rotation;
        std::function<void(MenuItem*)> onTap;
    };
    auto toOwn = [this](MenuItem* sign) {
        std::vector<int> own = lobby.ownFloors();
        if (own.empty()) return notice(lobby.guild ? "mine_no_floor" : "mine_need_guild");
        moveFloorOffset(own[nextOwn++ % own.size()], sign);
    };
    auto toEnd = [this](MenuItem* sign) {
        if (!lobby.floors.empty()) moveFloorOffset(static_cast<int>(lobby.floors.size()), sign);
    };
    const Sign all[] = {{"mine_btn1", {72, 80}, -3, [this](MenuItem*) { guildRallyBtn(); }},
                        {"mine_btn2", {78, -30}, 5, toOwn},
                        {"mine_btn3", {73, -145}, -3, toEnd}};
    for (auto& [caption, at, rotation, onTap] : all) {
        MenuItem* sign = MenuItemCustom::create("mine/mineUI_lobby_BT", onTap);
        sign->add(fitted(text(caption), {.size = 25, .bold = true}, sign->width() - 20),
                  {.at = sign->getContentSize().middle()});
        signs->add(sign, {.at = at, .rotation = rotation});
        if (!rallySign) rallySign = sign;
    }
    signs->setEnabled(false);
    rope->run(
        sequence(wait(0.5), easeBounceOut(moveBy(1.3, {0, -rope->height()})), call([this] { reflesh(); })));
}

void MineScene::addList() {
    listBox = add(Sprite::frame("mine/mineUI_left_box1"), {.at = {270, 200}});
    auto fill = [this](Node* cell, int index) {
        const mine::Floor& floor = lobby.floors[static_cast<size_t>(index)];
        bool isRallyPoint = std::ranges::count(lobby.rallyPoints, floor.no);
        cell->add(FloorCell::create(floor, cell->getContentSize(), isRallyPoint));
    };
    list = listBox->add(TableView::create({listBox->width(), listBox->height() - 20},
                                          {.count = [this] { return std::ssize(lobby.floors); },
                                           .size = {0, rowHeight},
                                           .cell = fill,
                                           .tapped = [this](int index) { tapFloor(index); }}),
                        {.at = {0, 10}});
}

void MineScene::tellStory() {
    constexpr int minersWelcome = 2, minersTask = 3;
    constexpr auto toldKey = "scenario3";
    int chapter = ScenarioManager::getSkyCastleScenarioStatus();
    bool isWelcome = chapter == minersWelcome && !settings::get(toldKey, 0);
    if (!isWelcome && chapter != minersTask) return;
    if (!tellOver(this, "SkyCastleScenarioLayer") || !isWelcome) return;
    settings::set(toldKey, 1);
    settings::flush();
}

// --- the list ---------------------------------------------------------------------------------------------

void MineScene::reflesh() {
    exit->setVisible(false);
    auto leave = [this] {
        if (lobby.floors.empty()) topMenuBtnCallback();
    };
    auto failed = [=, this] {
        exit->setVisible(true);
        notice("networkError", whileAlive(this, leave));
    };
    request(this, "mine/mineLobby.php", {}, [this](const Reply& reply) { refleshData(reply); },
            {.failed = failed, .says = false});
}

void MineScene::refleshData(const Reply& reply) {
    exit->setVisible(true);
    size_t before = lobby.floors.size();
    lobby.read(reply);
    list->reload();
    if (lobby.floors.size() > before) list->toEnd(0.3);
    once(0.3, [this] { signs->setEnabled(true); });
    if (!lobby.prizes.empty()) MineRewardPopup::create(lobby.prizes)->show(this, false);
}

void MineScene::moveFloorOffset(int floor, MenuItem* sign) {
    double seconds = static_cast<double>(lobby.floors.size()) * secondsForRow;
    list->stopThrow();
    list->setOffset(list->lowestOffset() + Point{0, static_cast<float>(floor - 1) * rowHeight}, seconds);
    list->setTouchEnabled(false);
    sign->setEnabled(false);
    once(seconds, [this, sign = Ref(sign)] {
        list->setTouchEnabled(true);
        sign->setEnabled(true);
    });
}

// --- a floor ----------------------------------------------------------------------------------------------

void MineScene::tapFloor(int index) {
    const mine::Floor& floor = lobby.floors[static_cast<size_t>(index)];
    if (editing) return mark(floor.no);
    if (floor.oreLeft <= 0) return notice("mine_no_mineral_msg");
    moveFloorAction(floor.no);
}

void MineScene::showLobby(bool on) {
    rope->setVisible(on);
    listBox->setVisible(on);
}

void MineScene::moveFloorAction(int floor) {
    constexpr double step = 0.8;
    showLobby(false);
    exit->setEnabled(false);
    background->run(sequence(together(scaleTo(step, 1.2), jumpBy(step, {-50, 0}, 30, 1)),
                             together(scaleTo(step, 1.4), jumpBy(step, {100, 0}, 30, 1)),
                             together(scaleTo(step, 1.6), jumpTo(step, getContentSize().middle(), 30, 1)),
                             call([this, floor] { floorInfo(floor); })));
}

void MineScene::floorInfo(int floor) {
    exit->setEnabled(true);
    openFloor = add(MineFloors::create(floor, [this] { closeFloor(); }), {.z = 1});
}

void MineScene::closeFloor() {
    constexpr double seconds = 0.5;
    if (openFloor) openFloor->remove();
    openFloor = nullptr;
    showLobby(true);
    background->run(together(scaleTo(seconds, 1), moveTo(seconds, getContentSize().middle())));
    reflesh();
}

void MineScene::topMenuBtnCallback() {
    if (openFloor) return closeFloor();
    exit->setEnabled(false);
    Screens::open("SkyCastleScene", fade(0.3));
}

// --- where the guild meets --------------------------------------------------------------------------------

// Its master marks floors; the sign leads everybody else from one to the next.
void MineScene::guildRallyBtn() {
    if (!lobby.guild) return notice("mine_need_guild");
    if (lobby.floors.empty()) return;
    if (editing) return saveRallyPoints();
    if (lobby.guild->isMaster())
        return GuildRallyPopup::create(whileAlive(this, [this] { beginEditing(); }))->show(this);
    auto& points = lobby.rallyPoints;
    if (points.empty()) return notice("mine_no_rally");
    moveFloorOffset(points[nextRally++ % points.size()], rallySign);
}

void MineScene::beginEditing() {
    auto light = [this](const Node& thing) {
        Point middle = fromScreen(thing.toScreen(thing.getContentSize().middle()));
        if (editing) editing->addRect(middle, thing.getContentSize(), 1, thing.getRotation());
        else editing = add(FocusLayer::create(middle, thing.getContentSize()), {.z = 3});
    };
    light(*listBox);
    light(*rallySign);
    light(*exit);
    lobby.rallyPoints.clear();
    list->reload();
}

void MineScene::mark(int floor) {
    auto& points = lobby.rallyPoints;
    if (std::erase(points, floor) == 0) {
        if (points.size() >= mine::mostRallyPoints) return notice("mine_guildrally_limit");
        points.push_back(floor);
    }
    list->update(floor - 1);
}

void MineScene::saveRallyPoints() {
    request(this, "mine/saveRallyPoint.php", {{"rally", mine::textOf(lobby.rallyPoints)}},
            [this](const Reply& reply) {
                if (reply.integer("rs", 1) == 0) return notice("networkError2");
                std::exchange(editing, nullptr)->remove();
                notice("mine_guildrally_save");
            });
}
