#include "Classes/Cave/TransDragonPopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pay.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"

#include <utility>

static const Window window{"TransDragonPopup", [](int account) { return TransDragonPopup::create(account); }};

static TextStyle style(float size, float width = 0) {
    return {.size = size, .bold = true, .box = {width, 0}};
}

bool TransDragonPopup::init(int accountNumber) {
    if (!setUp(2)) return false;
    setContentSize({640, 437});
    account = accountNumber;
    dragon = Dragon::getVisibleDragon();
    if (!dragon) return false;
    float middle = width() / 2;
    Sprite* portrait = add(getThumbnailSprite(*dragon), {.at = {middle, 341}});
    portrait->removeChildren();
    portrait->add(Sprite::frame(getEggPicture(dragon->getNo())), {.at = portrait->getContentSize().middle()});
    form = add(Node::create());
    form->add(NineSlice::frame("scale9/quickitem_bg", {16, 16, 2, 2}, {width() - 50, 216}),
              {.at = {middle, 170}});
    form->add(fitted(text("transDragonMsg2", dragon->getName()), style(20), width() - 90),
              {.at = {middle, 250}});
    form->add(Label::create(text("transDragonMsg5_1"), style(22, width() - 90)), {.at = {middle, 160}});
    menu = form->add(Menu::of(), {.at = {0, 0}});
    addWorlds();
    menu->add(button("transDragonMsg3", [this] { onClickTransBtn(); }), {.at = {middle, 34}});
    run(call([this] { askAgain(); }));
    return true;
}

void TransDragonPopup::addWorlds() {
    for (int i = 0; i < 2; ++i) {
        constexpr float gap = 20;
        MenuItem* box = MenuItemCustom::create("scale9/pop_gray", [this, i] { chooseWorld(i + 1); });
        box->setDisabledPicture(Sprite::frame("common/pop_gray_check"));
        Label* name = form->add(Label::create(text(i ? "serverName2" : "serverName1"), style(22)));
        float x = width() / 2 + (i ? gap : -2 * gap - name->width() - box->width());
        menu->add(box, {.at = {x, 90}, .anchor = {0, 0.5f}});
        name->setAnchor({0, 0.5f});
        name->setPosition({x + box->width() + gap, 90});
        worlds[static_cast<size_t>(i)] = box;
    }
    chooseWorld(1);
}

void TransDragonPopup::chooseWorld(int to) {
    world = to;
    worlds[0]->setEnabled(to != 1);
    worlds[1]->setEnabled(to != 2);
}

void TransDragonPopup::say(const char* key) {
    hide();
    notice(key);
}

// --- the journey ------------------------------------------------------------------------------------------

void TransDragonPopup::onClickTransBtn() {
    if (!journey::canGo(*dragon)) return say("transDragonMsg11");
    menu->setEnabled(false);
    closeButton->setEnabled(false);
    Point middle = getContentSize().middle();
    spinner = add(Node::create(), {.at = middle, .z = 1});
    spinner->add(ColorLayer::create({0, 0, 0, 100}), {.at = Point() - Director::designSize.middle()});
    Sprite* wheel = spinner->add(Sprite::frame("war/icon_move"));
    wheel->run(sequence(wait(1.2), easeBackOut(scaleTo(0.3, 1.5f)), wait(0.7),
                        easeBackOut(scaleTo(0.3, 2.4f)), wait(0.5), easeBackOut(scaleTo(0.3, 4.8f))));
    wheel->run(sequence(rotateBy(1.2, 360), rotateBy(1, 360), rotateBy(0.8, 360),
                        repeat(5, rotateBy(0.6, 360)), call([this] { send(); })));
}

void TransDragonPopup::send() {
    std::exchange(spinner, nullptr)->remove();
    menu->setEnabled(true);
    closeButton->setEnabled(true);
    auto letter = journey::letterFor(*dragon, account);
    if (!letter) return say("transDragonMsg8");
    Reason reason("동굴");
    journey::going.begin(this,
                         {.price = {{Reward::Item, journey::ticket}},
                          .form = {{"world", std::to_string(world)}, {"data", *letter}}},
                         [this](const Exchange::End& end) { onCompleteTrans(end); });
}

void TransDragonPopup::onCompleteTrans(const Exchange::End& end) {
    if (end.answer == Exchange::Done) return arrive();
    if (end.answer == Exchange::Waits) return askAgain();
    if (end.answer == Exchange::Refused) say(wordsFor(end));
}

void TransDragonPopup::askAgain() {
    askAboutJourney(this, [this](const Exchange::End& end) { onCompleteTrans(end); });
}

void askAboutJourney(Node* window, std::function<void(const Exchange::End&)> then) {
    if (!journey::going.isOpen()) return;
    auto again = [=] {
        journey::going.resume(window, [=](const Exchange::End& end) {
            end.answer == Exchange::Waits ? askAboutJourney(window, then) : then(end);
        });
    };
    ask(text("journeyUnheard"), whileAlive(window, again), [] { journey::going.giveUp(); });
}

const char* wordsFor(const Exchange::End& journey) {
    if (journey.answer == Exchange::Done) return "transDragonMsg7";
    int why = journey.reply.integer("rs");
    return why == 3 ? "transDragonMsg10" : why == 4 ? "transDragonMsg9" : "transDragonMsg8";
}

void TransDragonPopup::arrive() {
    menu->setEnabled(false);
    auto open = [this] {
        form->remove();
        Sprite* gate = add(Sprite::frame("cave/potal_bg"), {.at = {width() / 2, 170}, .z = 1});
        gate->add(fitted(text("transDragonMsg7"), {.size = 30, .bold = true}, gate->width() - 80),
                  {.at = gate->getContentSize().middle()});
    };
    add(ColorLayer::create(white), {.at = fromScreen({0, 0}), .z = z, .opacity = 0})
        ->run(sequence(fadeIn(1), call(open), wait(1), fadeOut(1), wait(2), call([this] { hide(); })));
}
