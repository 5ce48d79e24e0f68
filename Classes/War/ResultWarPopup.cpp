#include "Classes/War/ResultWarPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/World/WarManager.h"

static const Window window{"ResultWarPopup", [] { return ResultWarPopup::create(); }};

bool ResultWarPopup::init() {
    if (!setUp(PopupType::Plain, {500, 320})) return false;
    const WarManager* war = WarManager::getInstance();
    int winner = war->winner();
    Point edge{width() / 2, height()};
    if (war->isWon()) {
        add(Sprite::frame("common/ribbon"), {.at = edge, .z = 2});
        add(Sprite::frame("war/txt_victory"), {.at = edge + Point{0, 14}, .z = 3});
    } else if (winner) {
        add(Sprite::frame("war/txt_defeat"), {.at = edge + Point{0, 32}});
    } else {
        TextStyle style{.size = 30, .bold = true, .outline = 3, .outlineColor = night};
        add(fitted(text("warDraw"), style, width() - 40), {.at = edge - Point{0, 28}});
    }
    addSide(WarManager::Light, winner);
    addSide(WarManager::Dark, winner);
    addButtons(button("ok", [this] { goOn(); }));
    if (winner) addLight();
    return true;
}

void ResultWarPopup::addSide(int side, int winner) {
    const WarManager::Realm& realm = WarManager::getInstance()->realm(side);
    bool isLight = side == WarManager::Light, hasLost = winner && winner != side;
    struct Pictures {
        const char *ground, *won, *lost, *sign, *ranking;
    };
    constexpr Pictures light{"language/result_light_bg", "war/result_win_god", "war/result_lose_god",
                             "war/icon_light_s", "war/bt_light_ranking"};
    constexpr Pictures dark{"language/result_dark_bg", "war/result_win_dark", "war/result_lose_dark",
                            "war/icon_dark_s", "war/bt_dark_ranking"};
    const Pictures& its = isLight ? light : dark;
    Sprite* half = Sprite::frame(its.ground);
    float middle = half->width() / 2;
    add(half, {.at = {width() / 2 + (isLight ? -middle : middle), 170}});
    half->add(Sprite::frame(its.sign), {.at = {middle, 77}, .scale = hasLost ? 1.1f : 1.45f});
    // Both stand beside the window, on the screen's lower edge.
    constexpr float outside = 72, below = -80;
    add(Sprite::frame(hasLost ? its.lost : its.won), {.at = {isLight ? -outside : width() + outside, below},
                                                      .anchor = {0.5f, 0},
                                                      .z = -1,
                                                      .scale = hasLost ? 1.3f : 1.8f});
    half->add(Label::create(text("sideNumbers", realm.source, realm.kills), {}), {.at = {middle, 133}});
    half->add(Menu::of(MenuItemCustom::create(its.ranking,
                                              [side] {
                                                  Screens::openWindow({"WarRankingPopup", side});
                                              })),
              {.at = {middle, 22}});
    if (winner == side)
        half->add(Sprite::frame("war/result_title_win"), {.at = {middle, half->height()}, .scale = 0.7f});
}

// It comes from behind the window, and fills the screen.
void ResultWarPopup::addLight() {
    add(Sprite::frame("present/reward_effect2"),
        {.at = getContentSize().middle(), .z = -2, .scale = 6, .opacity = 130})
        ->run(forever(rotateBy(40, 360)));
}

void ResultWarPopup::goOn() {
    if (!WarManager::getInstance()->isWon()) return updateWarResult(this);
    // Whoever has won chooses an egg; that leads on.
    Popup* egg = Screens::createWindow("WarRewardPopup");
    if (!egg) return updateWarResult(this);
    egg->show(windowHost());
    hide();
}
