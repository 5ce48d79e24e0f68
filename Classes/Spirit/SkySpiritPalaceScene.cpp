#include "Classes/Spirit/SkySpiritPalaceScene.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Spirit/SkyPullSpiritLayer.h"
#include "Classes/Spirit/SkySpiritBookLayer.h"
#include "Classes/Spirit/SkySpiritEnhanceLayer.h"
#include "Classes/Spirit/SkySpiritEvolLayer.h"

static const Screen palace{"SkySpiritPalaceScene", SkySpiritPalaceScene::scene};
static const Screen hall{"SkyPalaceScene", SkyPalaceScene::scene};

static MenuItem* addWayBack(Layer* screen) {
    return addPalaceExit(screen, [] { Screens::open("SkyCastleScene", fade(1, white)); });
}

bool SkySpiritPalaceScene::init() {
    if (!Layer::init()) return false;
    SoundManager::getInstance()->playBackgroundMusic("Sky_Chamber_second.mp3", true);
    add(Sprite::file("bg_castle.jpg"), {.at = getContentSize().middle()});
    addPalaceTitle(this, "sky_palace_name");
    MenuItem* exit = addWayBack(this);

    auto open = [this](auto create) { return [=, this] { add(create(), {.z = SkyPalaceMenuLayer::z}); }; };
    struct Door {
        const char *picture, *name;
        ButtonColor color;
        Point side;
        std::function<void()> enter;
    };
    const Door doors[] = {
        {"skypalace/menu_pull",
         "sky_palace_btn_pull",
         ButtonColor::Style8,
         {-1, 1},
         open(SkyPullSpiritLayer::create)},
        {"skypalace/menu_enhan",
         "sky_palace_btn_enhan",
         ButtonColor::Style5,
         {1, 1},
         open(SkySpiritEnhanceLayer::create)},
        {"skypalace/menu_evol",
         "sky_palace_btn_evol",
         ButtonColor::Go,
         {-1, -1},
         open(SkySpiritEvolLayer::create)},
        {"skypalace/menu_book",
         "sky_palace_btn_book",
         ButtonColor::Cancel,
         {1, -1},
         open(SkySpiritBookLayer::create)},
    };
    std::vector<MenuItem*> buttons;
    for (const Door& door : doors) {
        Sprite* picture = add(Sprite::frame(door.picture));
        picture->setPosition({width() / 2 + door.side.x * (picture->width() / 2 + 20),
                              height() / 2 - 30 + door.side.y * (picture->height() / 2 + 15)});
        buttons.push_back(button(door.name, door.enter, door.color));
        picture->add(Menu::of(buttons.back()), {.at = {picture->width() / 2, 26}});
    }
    if (skyStory::awaitsSummon()) guide(buttons[0], exit);
    else if (skyStory::awaitsEnhancement()) guide(buttons[1], exit);
    return true;
}

static void light(FocusLayer*& focus, Layer* screen, const MenuItem* item) {
    Point middle = screen->fromScreen(item->toScreen(item->getContentSize().middle()));
    if (focus) focus->addRect(middle, item->getContentSize());
    else focus = screen->add(FocusLayer::create(middle, item->getContentSize()), {.z = 3});
}

// The exit stays free: who has no coins for a summon must be able to look for some.
void SkySpiritPalaceScene::guide(const MenuItem* button, const MenuItem* exit) {
    FocusLayer* focus = nullptr;
    light(focus, this, button);
    light(focus, this, exit);
}

bool SkyPalaceScene::init() {
    if (!Layer::init()) return false;
    SoundManager::getInstance()->playBackgroundMusic("BGM/Sky_Chamber.mp3", true);
    add(Sprite::file("bg_sky_castle.jpg"), {.at = getContentSize().middle()});
    addWayBack(this);
    if (skyStory::goesOnInHall()) run(call([this] { tellOver(this, "SkyCastleScenarioLayer"); }));
    return true;
}
