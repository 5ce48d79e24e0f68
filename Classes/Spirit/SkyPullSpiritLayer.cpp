#include "Classes/Spirit/SkyPullSpiritLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Follow.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/SoundManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Spirit/SpiritPieces.h"
#include "Classes/Spirit/Summoning.h"

#include <cmath>

bool SkyPullSpiritLayer::init() {
    if (!setUp("sky_palace_btn_pull", false)) return false;
    SoundManager::getInstance()->preloadEffect("fx_birth.mp3");
    cards = add(Menu::of(), {.at = {0, 0}, .z = 3});
    counters = add(Node::create());
    for (float side : {-1, 1}) addCard(summonings[side > 0], side);
    // One lies where the way here was tapped, and costs at once.
    cards->setEnabled(false);
    once(0.5, [this] { cards->setEnabled(true); });
    if (skyStory::awaitsSummon()) focus = guideTo(cards->children().front());
    return true;
}

void SkyPullSpiritLayer::addCard(const Summoning& summoning, float side) {
    float x = width() / 2 + side * 120;
    MenuItem* card = MenuItemCustom::create(summoning.card);
    card->setOnTap([&summoning, card, this] { pressPullBtn(summoning, card); });
    cards->add(card, {.at = {x, height() / 2 - 20}});
    card->add(fitted(text(summoning.name), {.size = 20, .bold = true, .outline = 2}, card->width() - 24),
              {.at = {card->width() / 2, 232}});
    Node* price = card->add(Node::create(), {.at = {card->width() / 2, 34}});
    Sprite* icon = Sprite::frame(summoning.priceIcon);
    icon->setScale(summoning.item ? 0.4f : 1);
    Label* cost =
        fitted(text(summoning.costKey, summoning.price), {.size = 18, .bold = true}, card->width() - 54);
    float iconWidth = icon->width() * icon->getScale(),
          half = (iconWidth + cost->width() * cost->getScale()) / 2;
    price->add(icon, {.at = {-half - 2, 0}, .anchor = {0, 0.5f}});
    price->add(cost, {.at = {half + 2, 0}, .anchor = {1, 0.5f}});

    Sprite* box = counters->add(Sprite::frame(summoning.item ? "skypalace/box_devine_cost" : "shop/dia_box"),
                                {.at = {x, 30}, .anchor = {0.5f, 0}});
    PictureLabel* count =
        box->add(PictureLabel::create("0", "fonts/shop_money.fnt"),
                 {.at = {box->width() - 15, box->height() / 2}, .anchor = {1, 0.5f}, .scale = 0.8f});
    follow(box, [count, &summoning] { count->setText(Util::withCommas(summoning.held())); });
}

void SkyPullSpiritLayer::pressPullBtn(const Summoning& summoning, MenuItem* card) {
    if (focus) std::exchange(focus, nullptr)->remove();
    if (static_cast<int>(Spirit::getSpiritArr().size()) >= UserStatus::getInvenCount())
        return notice("sky_palace_extend_inven_full_state");
    if (summoning.held() < summoning.price) return notice(summoning.tooPoor);
    cards->setEnabled(false);
    Reason reason(summoning.reason);
    summons.begin(this, {.price = {summoning.cost()}, .form = {{"way", summoning.way}}},
                  [=, this](const Exchange::End& end) { parseNewSpiritList(end, card); });
}

void SkyPullSpiritLayer::parseNewSpiritList(const Exchange::End& end, MenuItem* card) {
    if (end.answer == Exchange::Done) return setEffectAct(*readSpirit(end.reply["spirit"]), card);
    cards->setEnabled(true);
    if (end.answer == Exchange::Refused) notice("networkError");
}

// --- the reveal -------------------------------------------------------------------------------------------

// Faster and faster, towards the middle of the screen.
void SkyPullSpiritLayer::spin(MenuItem* card) {
    Sprite* back =
        card->add(Sprite::frame("skypalace/box_card_back"), {.at = card->getContentSize().middle(), .z = 9});
    card->run(moveTo(2, getContentSize().middle()));
    card->eachFrame([=, speed = 1.0, turned = 0.0](double seconds) mutable {
        constexpr double degrees = 270, most = 3;  // a second; times its first speed
        speed = std::min(speed + 3 * seconds, most);
        turned = std::fmod(turned + speed * degrees * seconds, 360);
        bool isBack = turned > 90 && turned < 270;
        back->setVisible(isBack);
        card->setTurn(static_cast<float>(isBack ? turned - 180 : turned));
    });
}

void SkyPullSpiritLayer::setEffectAct(const Spirit& spirit, MenuItem* card) {
    SoundManager::getInstance()->playEffect("fx_birth.mp3");
    cards->setEnabled(false);
    exit->setVisible(false);
    counters->setVisible(false);
    for (const Ref<Node>& other : cards->children()) other->setVisible(other == card);

    ColorLayer* night = add(ColorLayer::create(black), {.z = 2, .opacity = 0});
    night->run(fadeIn(1));
    spin(card);
    Node* reveal = add(Node::create(), {.z = 4});
    ColorLayer* flash = add(ColorLayer::create(white), {.z = 5, .opacity = 0});
    auto turnOver = [=, this] {
        cards->setVisible(false);
        night->remove();
        reveal->add(pieces::glowingCard(spirit), {.at = getContentSize().middle()});
    };
    auto welcome = [=, this] {
        MenuItem* get = button("spirit_get", [this] { finish(); });
        reveal->add(Menu::of(get), {.at = {width() / 2, 45}});
        if (ScenarioManager::getSkyCastleScenarioStatus() == skyStory::summons)
            focus = add(FocusLayer::create({width() / 2, 45}, get->getContentSize()), {.z = 100});
    };
    flash->run(sequence(wait(2), fadeIn(1.5), call(turnOver), wait(1), fadeOut(2), call(welcome)));
}

// The story that asked for the spirit goes on.
void SkyPullSpiritLayer::finish() {
    if (ScenarioManager::getSkyCastleScenarioStatus() == skyStory::summons && skyStory::goesOnInHall())
        Screens::open("SkyPalaceScene", fade(0.3));
    else remove();
}
