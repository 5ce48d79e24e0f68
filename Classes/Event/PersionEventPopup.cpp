#include "Classes/Event/PersionEventPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Screens.h"
#include "Classes/Event/PersionBox.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Session/LoginManager.h"

static const Window window{"PersionEventPopup", [] { return PersionEventPopup::create(); }};

bool PersionEventPopup::init() {
    constexpr Color wine{165, 34, 10};
    if (!setUp(PopupType::ThickTitle, {600, 370}, wine)) return false;
    Point middle = getContentSize().middle();
    Sprite* ribbon = add(Sprite::frame("common/ribbon"), {.at = {middle.x, height()}, .z = 1});
    ribbon->add(Sprite::frame("persionEvent/persion_pop_text1"),
                {.at = ribbon->getContentSize().middle() + Point{0, 15}});
    add(Sprite::frame("persionEvent/b_persion_box"), {.at = middle, .anchor = {0.5f, 0}});
    add(Label::create(text("persionEventComment"), {.bold = true, .color = black, .box = {560, 0}}),
        {.at = middle - Point{0, 60}});
    auto ask = [this] {
        confirmPay(text("openPersionBox"), persionBox::price,
                   whileAlive(this, [this] { afterSave(this, [this] { openBox(); }); }), {.fade = 1});
    };
    addButtons(button("open", ask));
    addExit("common/exit_2", {width() - 10, height() - 10});
    return true;
}

void PersionEventPopup::openBox() {
    auto prize = persionBox::open();
    if (!prize) return notice("systemError");
    SoundManager::getInstance()->playEffect("miss.mp3");
    LoginManager::save({}, inBackground);
    Node* parent = getParent();
    ColorLayer* light = parent->add(ColorLayer::create(white), {.z = 2 * z, .opacity = 0});
    setDeaf(true);
    light->run(sequence(fadeIn(0.5), wait(0.5), call([self = Ref(this), parent, prize] {
                            SoundManager::getInstance()->playEffect("levelup.mp3");
                            PrizePopup::create(Sprite::frame("persionEvent/persion_pop_text2"), {*prize},
                                               PrizePopup::words(*prize, "persion_text1"))
                                ->show(parent, false);
                            self->hide();
                        }),
                        fadeOut(0.1), removeSelf()));
}
