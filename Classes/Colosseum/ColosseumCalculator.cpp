#include "Classes/Colosseum/ColosseumCalculator.h"

#include "Classes/Colosseum/Gatekeeper.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Random.h"
#include "engine/base/text.h"

static const Window window{"ColosseumCalculator", [] { return ColosseumCalculator::create(); }};

// The keys lie in columns of three, filled from below.
static Point cell(int index, Size key) {
    constexpr float gap = 7, edge = 17;
    return {(key.width + gap) * static_cast<float>(index / 3) + edge,
            (key.height + gap) * static_cast<float>(index % 3) + edge};
}

bool ColosseumCalculator::init() {
    Sprite* ground = Sprite::frame("colosseum/macro_bg");
    if (!setUp(PopupType::None, ground->getContentSize())) return false;
    add(ground, {.at = getContentSize().middle()});
    add(fitted(text("gatekeeperAsks"), {.size = 20, .bold = true, .outline = 2}, 700),
        {.at = {width() / 2, height() + 20}});
    TextStyle style{.size = 40, .bold = true, .color = {90, 55, 30}};
    question = add(Label::create("", style), {.at = {40, height() - 45}, .anchor = {0, 1}});
    number = add(Label::create("", style), {.at = {width() - 65, height() - 45}, .anchor = {1, 1}});
    Menu* keys = add(Menu::of(), {.at = {0, 0}});
    for (int digit = 0; digit < 10; ++digit) {
        auto press = [this, digit] {
            if (entered < 10) setEntered(entered * 10 + digit);
        };
        digits.push_back(keys->add(MenuItemCustom::create(format("colosseum/macro_%d", digit), press),
                                   {.anchor = {0, 0}}));
    }
    Size key = digits.front()->getContentSize();
    keys->add(MenuItemCustom::create("colosseum/macro_ok", [this] { confirm(); }),
              {.at = cell(10, key), .anchor = {0, 0}});
    keys->add(MenuItemCustom::create("colosseum/macro_back", [this] { setEntered(entered / 10); }),
              {.at = cell(11, key), .anchor = {0, 0}});
    ask();
    return true;
}

void ColosseumCalculator::ask() {
    int first = 10 + roll(79), second = 10 + roll(90 - first);
    answer = first + second;
    question->setText(format("%d + %d", first, second));
    setEntered(0);
    for (auto& key : digits) std::swap(key, digits[static_cast<size_t>(roll(std::ssize(digits)))]);
    for (int i = 0; auto& key : digits) key->setPosition(cell(i++, key->getContentSize()));
}

void ColosseumCalculator::setEntered(int to) {
    entered = to;
    number->setText(std::to_string(entered));
}

void ColosseumCalculator::confirm() {
    if (entered != answer) return ask();
    gatekeeper::trust();
    hide();
}
