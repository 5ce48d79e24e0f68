#include "Classes/Event/PresentEventPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Pictures/RewardPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Model/Player/GiftPoint.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window windows[] = {{"PresentEventPopup", [] { return PresentEventPopup::create(); }},
                                 {"PresentChoisePopup", [] { return PresentChoisePopup::create(); }}};

static constexpr Color wine{165, 34, 10};
static constexpr Size frame{600, 370};

static void addRibbon(Popup* window) {
    Point top{frame.width / 2, frame.height};
    window->add(Sprite::frame("common/ribbon"), {.at = top, .z = 1});
    window->add(Sprite::frame("present/gift_egg_text1"), {.at = top + Point{0, 15}, .z = 1});
}

bool PresentEventPopup::init() {
    if (!setUp(PopupType::ThickTitle, frame, wine)) return false;
    addRibbon(this);
    int points = GiftPoint::getGiftPoint();
    TextStyle style{.size = 20, .bold = true, .color = black};
    add(Sprite::frame("present/gift_egg_1p"), {.at = {300, 185}, .anchor = {0.5f, 0}});
    add(Label::create(text("present_text1"), style), {.at = {300, 155}});
    style.color = red;
    add(Label::create(text("present_text2"), style), {.at = {300, 115}, .anchor = {0.5f, 1}});
    style.color = black;
    Node* bar = add(gauge("present/gift_gauge1", "present/gift_gauge2", std::min(points, GiftPoint::full),
                          GiftPoint::full),
                    {.at = {280, 33}, .anchor = {0.5f, 0}});
    Rect gaugeAt = bar->getBoundingBox();
    add(fitted(text("present_text4"), style, 100), {.at = {60, gaugeAt.y + gaugeAt.height / 2}});
    bar->add(Label::create(format("%d / 100", points), {.size = 20, .bold = true}),
             {.at = bar->getContentSize().middle()});

    bool isFull = points >= GiftPoint::full;
    auto open = [this, isFull] {
        if (!isFull) return;
        SoundManager::getInstance()->playEffect("miss.mp3");
        Node* parent = getParent();
        hide();
        PresentChoisePopup::create()->show(parent, false);
    };
    MenuItem* draw = button("present_text3", open, isFull ? ButtonColor::Go : ButtonColor::Cancel);
    add(Menu::of(), {.at = {0, 0}})->add(draw, {.at = {frame.width - 30, 25}, .anchor = {1, 0}});
    addExit("common/exit_2", {frame.width - 10, frame.height - 10});
    return true;
}

// --- the eggs ---------------------------------------------------------------------------------------------

bool PresentChoisePopup::init() {
    if (!setUp(PopupType::ThickTitle, frame, wine)) return false;
    addRibbon(this);
    question = add(Label::create(text("present_text5"), {.size = 25, .bold = true, .color = black}),
                   {.at = {300, 310}});
    menu = add(Menu::of(), {.at = {0, 0}, .z = 2});
    for (int egg = 0; egg < std::ssize(eggs); ++egg) {
        bool isUpper = egg < 3;
        Point at{isUpper ? 120 + 170.0f * static_cast<float>(egg)
                         : 207 + 170.0f * static_cast<float>(egg - 3),
                 isUpper ? 225.0f : 100.0f};
        Skeleton* figure = eggs[static_cast<size_t>(egg)] =
            add(Skeleton::create("present/effect.json", "present/effect.atlas"), {.at = at});
        if (figure) figure->play(0, format("egg%d_wait", egg + 1), true);
        menu->add(MenuItem::area({130, 120}, [=, this] { onClickEgg(egg); }), {.at = at});
    }
    addExit("common/exit_2", {frame.width - 12, frame.height - 12});
    return true;
}

// Nothing is drawn before the chances are known; until then another try is free.
void PresentChoisePopup::onClickEgg(int egg) {
    menu->setEnabled(false);
    auto answered = [=, this](const Reply& reply) {
        GiftDraw draw;
        if (GiftDraw::open(egg, reply.integer("dr"), reply.integer("gr"), draw)) return reveal(draw);
        menu->setEnabled(true);
        notice("systemError");
    };
    request(this, "eventRate.php", {}, answered, {.failed = [this] { menu->setEnabled(true); }});
}

// The player has the prize already; this only shows it.
void PresentChoisePopup::reveal(const GiftDraw& draw) {
    constexpr double opening = 1.8;
    LoginManager::save({}, inBackground);
    setBackKeyEnabled(false);
    question->setVisible(false);
    SoundManager::getInstance()->playEffect("hatch.mp3");
    for (int i = 0; i < std::ssize(eggs); ++i) {
        Skeleton* egg = eggs[static_cast<size_t>(i)];
        if (!egg) continue;
        egg->play(0, format("egg%d", i + 1), false);
        Node* prize = add(pictureOf(draw.eggs[static_cast<size_t>(i)]),
                          {.at = egg->getPosition(), .z = 1, .opacity = 0});
        prize->run(sequence(wait(1), fadeIn(0.3)));
        if (i != draw.chosen) continue;
        Node* rays = add(Sprite::frame("present/reward_effect2"), {.at = egg->getPosition(), .opacity = 0});
        rays->run(sequence(wait(0.8), fadeIn(0.2), rotateBy(2, 180)));
    }
    once(opening, [this, prize = draw.eggs[static_cast<size_t>(draw.chosen)]] { showPrize(prize); });
}

void PresentChoisePopup::showPrize(const Reward& prize) {
    SoundManager::getInstance()->playEffect("levelup.mp3");
    Node* parent = getParent();
    hide();
    PrizePopup::create(Sprite::frame("present/gift_egg_text2"), {prize},
                       PrizePopup::words(prize, "present_text6"))
        ->show(parent, false);
}
