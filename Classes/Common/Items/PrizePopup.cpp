#include "Classes/Common/Items/PrizePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Screens.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/ui/scrollview.h"

#include <algorithm>

static const Window window{"PrizePopup", [](int count) {
                               std::vector<Reward> prizes{{Reward::Gold, 0, 500}, {Reward::Item, 17, 2}};
                               prizes.resize(static_cast<size_t>(std::max(count, 1)), {Reward::Item, 15});
                               return PrizePopup::create(PrizePopup::title("Well done"), prizes, "For you");
                           }};

std::string PrizePopup::words(const Reward& prize, std::string_view key) {
    if (prize.kind == Reward::Diamonds) return text("present_dia_get", prize.amount);
    if (prize.kind == Reward::Gold) return text("raidMsg5", prize.amount);
    return text(key, Reward{prize.kind, prize.no}.name(), prize.amount);
}

// A thing in its frame, with its name below. The node's middle is that of the frame.
static Node* show(const Reward& prize, float size) {
    Node* place = Node::create();
    place->add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {120, 110}), {.at = {0, 0}, .scale = size})
        ->add(prize.picture(), {.at = {60, 55}});
    place->add(Label::create(prize.name(), {.size = 17, .bold = true, .color = black, .box = {140, 0}}),
               {.at = {0, -55 * size - 8}, .anchor = {0.5f, 1}});
    return place;
}

// One is shown large, a few beside each other, many smaller and in rows; behind each, rays that turn.
static Node* arrange(const std::vector<Reward>& prizes) {
    constexpr int widest = 5;
    constexpr float nameHeight = 54;
    int count = static_cast<int>(prizes.size()), rows = (count + widest - 1) / widest;
    int columns = (count + rows - 1) / rows;
    float size = count == 1 ? 1.5f : rows == 1 ? 1 : 0.8f;
    Size step{145, 110 * size + nameHeight};
    Node* all = Node::create();
    all->setContentSize({step.width * static_cast<float>(columns), step.height * static_cast<float>(rows)});
    for (int i = 0; i < count; ++i) {
        int row = i / columns, inRow = std::min(columns, count - row * columns);
        Point top{all->width() / 2, all->height() - static_cast<float>(row) * step.height + nameHeight / 2};
        Point middle = top + GridTable::placeOf(i % columns, inRow, step);
        all->add(Sprite::frame("present/reward_effect2"), {.at = middle, .z = -1, .scale = size})
            ->run(forever(rotateBy(20, 360)));
        all->add(show(prizes[static_cast<size_t>(i)], size), {.at = middle});
    }
    return all;
}

Label* PrizePopup::title(std::string_view text) {
    return Label::create(text, {.size = 22, .bold = true, .outline = 2, .outlineColor = {43, 42, 76}});
}

bool PrizePopup::init(Node* title, const std::vector<Reward>& prizes, const std::string& words) {
    constexpr float buttons = 70, top = 38, least = 500, highest = 410;
    Node* things = arrange(prizes);
    float wide = std::max(least, things->width() + 40);
    Label* sentence = Label::create(words, {.size = 18, .color = black, .box = {wide - 40, 0}});
    float above = top + (words.empty() ? 0 : sentence->height() + 12);
    float room = std::min(things->height(), highest - buttons - above);
    if (!setUp(PopupType::Plain, {wide, buttons + room + above})) return false;
    add(Sprite::frame("common/ribbon"), {.at = {wide / 2, height() - 5}, .z = 1});
    add(title, {.at = {wide / 2, height() + 5}, .z = 1});
    add(sentence, {.at = {wide / 2, height() - top}, .anchor = {0.5f, 1}, .z = 1});
    if (room < things->height()) things = ScrollView::create({things->width(), room}, things);
    add(things, {.at = {(wide - things->width()) / 2, buttons}});
    addButtons(button("ok", [this] { hide(); }));
    return true;
}

void showPrizes(std::vector<Reward> rewards, std::string words, std::function<void()> then) {
    std::erase_if(rewards, [](const Reward& reward) { return !reward.isKnown(); });
    if (rewards.empty()) return noticeText(words, std::move(then));
    PrizePopup* window = PrizePopup::create(Sprite::frame("present/gift_egg_text2"), rewards, words);
    window->setOnClosed(std::move(then));
    window->show(windowHost());
}
