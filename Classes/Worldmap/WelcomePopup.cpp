#include "Classes/Worldmap/WelcomePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/GameManager.h"
#include "Classes/Manager/Random.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/FirstGifts.h"
#include "Classes/Model/Player/TutorialManager.h"
#include "engine/base/text.h"

static const Window window{"WelcomePopup", [] { return WelcomePopup::create(); }};

bool WelcomePopup::init() {
    if (!setUp(PopupType::Plain, {450, 240})) return false;
    add(NineSlice::frame("scale9/pop_gray", {14, 14, 10, 7}, {width() - 40, height() - 80}),
        {.at = {width() / 2, height() / 2 + 23}});
    add(Sprite::frame("common/ribbon"), {.at = {width() / 2, height()}});
    add(Sprite::frame("worldmap/txt_welcome"), {.at = {width() / 2, height() + 14}});
    message = add(Label::create(text("introWelcome", GameManager::getInstance()->getUserNick()),
                                {.size = 18, .color = black, .box = {width() - 60, 0}}),
                  {.at = {width() / 2, height() / 2 + 20}});
    addButtons(button("ok", [this] { onClickOk(); }));
    return true;
}

void WelcomePopup::onClickOk() {
    if (given) return begin();
    Dragon* dragon = gifts::drawFirstDragon();
    if (!dragon || !gifts::welcome(*dragon)) {
        hide();
        return notice("systemError");
    }
    given = true;
    Point nest{75, height() / 2 + 20};
    add(Sprite::frame(format("added/rays%d", static_cast<int>(dragon->getType()))),
        {.at = nest, .scale = 0.3f});
    add(Sprite::frame(getEggPicture(dragon->getNo())), {.at = nest});
    TextStyle style = message->getStyle();
    style.box.width = width() - 150;
    message->setStyle(style);
    message->setText(text("introWelcomeEgg", dragon->getName()));
    message->setPosition({width() / 2 + 40, height() / 2 + 20});
}

void WelcomePopup::begin() {
    hide();
    auto hub = dynamic_cast<Layer*>(windowHost());
    if (hub && TutorialManager::getBasicTutorialNum() == 0) TutorialManager::showTutorial(hub);
    else Screens::open("Worldmap", {});
}
