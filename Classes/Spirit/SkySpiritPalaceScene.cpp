#include "Classes/Spirit/SkySpiritPalaceScene.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Story/StoryPlayer.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Spirit/SkyPullSpiritLayer.h"
#include "Classes/Spirit/SkySpiritBookLayer.h"
#include "Classes/Spirit/SkySpiritEnhanceLayer.h"
#include "Classes/Spirit/SkySpiritEvolLayer.h"

static const Screen palace{"SkySpiritPalaceScene", SkySpiritPalaceScene::scene};
static const Screen hall{"SkyPalaceScene", SkyPalaceScene::scene};

static void goBack() { Screens::open("SkyCastleScene", fade(1, white)); }

bool SkySpiritPalaceScene::init() {
    if (!setUp("bg_castle.jpg", goBack)) return false;
    SoundManager::getInstance()->playBackgroundMusic("Sky_Chamber_second.mp3", true);
    setTitle("sky_palace_name");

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
                              height() / 2 - 30 + door.side.y * (picture->height() / 2 + 20)});
        buttons.push_back(button(door.name, door.enter, door.color));
        picture->add(Menu::of(buttons.back()), {.at = {picture->width() / 2, 26}});
    }
    if (skyStory::awaitsSummon()) guideTo(buttons[0]);
    else if (skyStory::awaitsEnhancement()) guideTo(buttons[1]);
    return true;
}

bool SkyPalaceScene::init() {
    if (!setUp("bg_sky_castle.jpg", goBack)) return false;
    SoundManager::getInstance()->playBackgroundMusic("BGM/Sky_Chamber.mp3", true);
    if (skyStory::goesOnInHall()) run(call([this] { tellOver(this, "SkyCastleScenarioLayer"); }));
    return true;
}
