#include "Classes/Temple/TempleLayer.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "engine/draw/skeleton.h"

static const Screen screen{"TempleLayer", TempleLayer::createScene};

bool TempleLayer::init() {
    if (!Layer::init()) return false;
    setBackKeyEnabled(true);
    SoundManager::getInstance()->playBackgroundMusic("star_and_water.mp3", true);
    add(Sprite::file("sea_temple_bg.jpg"), {.at = getContentSize().middle()});
    if (Skeleton* keeper =
            add(Skeleton::create("npc/darov.json", "npc/darov.atlas"), {.at = {width() / 2, 0}}))
        keeper->play(0, "darov_normal_wait", true);

    struct Service {
        const char *picture, *name, *window;
        Point corner;  // the upper one at its side
    };
    const float left = 60, right = width() - 60, upper = height() - 80, lower = upper - 170;
    Menu* menu = add(Menu::of(), {.at = {0, 0}});
    for (const Service& service :
         {Service{"darov/bt_estela_egg", "estela_combine", "TempleEggPiecePopup", {left, upper}},
          {"darov/bt_estela_enchant", "estela_enchant", "TempleItemEnchantLayer", {left, lower}},
          {"darov/bt_estela_game", "estela_game", "TempleMinigameLayer", {right, upper}},
          {"darov/bt_estela_upgrade", "estela_upgrade", "TempleUpgradeLayer", {right, lower}}}) {
        auto open = [window = service.window] { Screens::openWindow(window); };
        MenuItem* button =
            menu->add(MenuItemCustom::create(service.picture, open),
                      {.at = service.corner, .anchor = {service.corner.x == left ? 0.0f : 1, 1}});
        button->add(fitted(text(service.name), {.size = 20, .bold = true}, button->width() - 18),
                    {.at = {button->width() / 2, button->height() - 3}, .anchor = {0.5f, 1}});
    }
    menu->add(MenuItemCustom::create("common/exit_6", [this] { onClickBackBtn(); }),
              {.at = {width() - 10, height() - 10}, .anchor = {1, 1}});
    return true;
}

void TempleLayer::onClickBackBtn() { Screens::open("UnderDungeonmapScene"); }
void TempleLayer::onBackKey() { onClickBackBtn(); }
