#include "Classes/SkyField/SkyMazeLobbyScene.h"

#include "Classes/Common/Items/CommonItemUsePopup.h"
#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "Classes/SkyField/SkyMazeFightLayer.h"
#include "Classes/SkyField/SkyMazeItems.h"

static const Screen screen{"SkyMazeLobbyScene", SkyMazeLobbyScene::createScene};

static constexpr int rows = 10;

bool SkyMazeLobbyScene::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    add(Sprite::file("bg_sky_castle.jpg"), {.at = getContentSize().middle()});
    add(Sprite::frame("sky_maze/skycastle_title"), {.at = {width() / 2, height() - 2}, .anchor = {0.5f, 1}});
    board = add(Sprite::frame("sky_maze/skycastle_rank"), {.at = {10, 30}, .anchor = {0, 0}});
    auto shop = [this] { SkyMazeItemBuyPopup::create()->show(this); };
    Menu* menu = add(Menu::of());
    MenuItem* shopButton = menu->add(MenuItemCustom::create("sky_maze/skycastle_itemBT", shop),
                                     {.at = {width() - 11, height() / 2}, .anchor = {1, 0.5f}});
    menu->add(MenuItemCustom::create("sky_maze/skycastle_startBT", [this] { start(); }),
              {.at = {width() - 11, shopButton->getBoundingBox().y - 40}, .anchor = {1, 1}});
    auto leave = [] { Screens::open("SkyCastleScene", fade(1)); };
    exit = menu->add(MenuItemCustom::create("common/exit_1", leave),
                     {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    run(call([this] { requestRanking(); }));
    return true;
}

void SkyMazeLobbyScene::requestRanking() {
    afterSave(this, [this] {
        request(this, "sky/get_sky_dungeon_rank.php", {}, [this](const Reply& reply) { showRanking(reply); });
    });
}

void SkyMazeLobbyScene::showRanking(const Reply& reply) {
    int row = 0;
    for (Reply told : reply["userList"])
        if (row < rows) addRow(told, row++);
    if (reply.has("nick")) addRow(reply, rows);
}

void SkyMazeLobbyScene::addRow(const Reply& told, int row) {
    constexpr float nameX = 130, pointsX = 420, waveX = 535;
    float y = board->height() - 56 - 32 * static_cast<float>(row);
    Node* badge = board->add(Node::create(), {.at = {102, y}, .scale = 0.6f});
    setRankIcon(badge, {0, 0}, {0.5f, 0.5f}, true, told.integer("rank"), told.integer("pnt2"));
    board->add(fitted(told.text("nick"), {.size = 20}, 190), {.at = {nameX, y}, .anchor = {0, 0.5f}});
    board->add(Label::create(Util::withCommas(told.integer("pnt")), {.size = 20}),
               {.at = {pointsX, y}, .anchor = {1, 0.5f}});
    board->add(Label::create(std::to_string(told.integer("rnd")), {.size = 20}),
               {.at = {waveX, y}, .anchor = {1, 0.5f}});
}

void SkyMazeLobbyScene::start() {
    constexpr int energyNeeded = 2;
    auto care = CommonItemUsePopup::create(Dragon::getVisibleDragon());
    if (care->checkDragonStatus(false, PlaceAtSeeStatus::SkyCastle, energyNeeded)) return care->show(this);
    Scene* maze = SkyMazeFightLayer::createScene(FieldType::SkyMaze);
    if (!maze) return;
    setTouchEnabled(false);
    Director::get().replace(maze, fade(1));
}
