#include "Classes/Cave/CardPackAnimation.h"

#include "Classes/Common/Buttons.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Model/Item/Deals.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"

static const Window window{"CardPackAnimation",
                           [](int count) { return CardPackAnimation::create(count ? count : 5); }};

bool CardPackAnimation::init(int count) {
    if (!setUp(PopupType::None)) return false;
    setIsBlockBg(false);
    setBackKeyEnabled(false);  // until the cards lie there
    cards = deals::openCardPack(count);
    if (cards.empty()) return false;
    onSpinAnimation();
    return true;
}

void CardPackAnimation::onSpinAnimation() {
    constexpr double opening = 5;
    ColorLayer* night = add(ColorLayer::create({0, 0, 0, 180}), {.at = {0, 0}});
    Point middle = getContentSize().middle();
    if (Skeleton* pack = night->add(Skeleton::create("shop/cardpack.json", "shop/cardpack.atlas"),
                                    {.at = middle - Point{0, 130}}))
        pack->play(0, "animation", false);
    once(opening, [this] { onCardAnimation(); });
}

namespace {
// Up to five cards lie in one line, more in two: the lower one first.
Point slotOf(int index, int count, Size step) {
    int lower = count > 5 ? (count + 1) / 2 : count;
    bool isUpper = index >= lower;
    int place = isUpper ? index - lower : index, inLine = isUpper ? count - lower : lower;
    float x = (static_cast<float>(place) - static_cast<float>(inLine - 1) / 2) * step.width;
    return {x, count <= 5 ? 0 : isUpper ? step.height / 2 : -step.height / 2};
}
}  // namespace

void CardPackAnimation::onCardAnimation() {
    constexpr float up = 500;
    int count = static_cast<int>(cards.size());
    float scale = count <= 5 ? 0.8f : count <= 10 ? 0.66f : 0.5f;
    Point middle = getContentSize().middle();
    for (int i = 0; i < count; ++i) {
        Sprite* card = add(Sprite::file(format("card/%d.jpg", cards[i]->no)),
                           {.at = middle, .z = count - i, .opacity = 0});
        Size step{card->width() * scale + 16, card->height() * scale + 34};
        Point slot = slotOf(i, count, step);
        Label* name = add(fitted(Card::getCardName(cards[i]->no), {.size = 16, .bold = true}, step.width - 6),
                          {.at = middle + slot - Point{0, step.height / 2 - 6}, .z = count, .opacity = 0});
        double turn = 0.1 * i;
        auto land = [=, this] {
            name->run(fadeIn(0.5));
            moveUpDownAction(card);
            if (i == count - 1) onCardPackResult();
        };
        card->run(sequence(fadeIn(0.5), wait(turn), easeInOut(moveBy(0.1, {0, up}), 1.4f),
                           moveBy(0, slot + Point{0, 8}), scaleTo(0, scale), wait(turn + 0.1 * count),
                           easeSineIn(moveBy(0.15, {0, -up})), call(land)));
    }
}

void CardPackAnimation::moveUpDownAction(Node* card) {
    bool hasNamesAbove = cards.size() > 5;
    float rise = hasNamesAbove ? randomFloat(3, 7) : randomFloat(10, 29);
    double seconds = randomInt(1, 2) + 0.5;
    card->run(
        forever(easeInOut(moveBy(seconds, {0, rise}), 1.4f), easeInOut(moveBy(seconds, {0, -rise}), 1.4f)));
}

void CardPackAnimation::onCardPackResult() {
    addExit("common/exit_3", {width() - 28, height() - 28});
    setBackKeyEnabled(true);
}
