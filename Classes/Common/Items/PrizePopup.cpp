#include "Classes/Common/Items/PrizePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Pictures/RewardPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "engine/ui/scrollview.h"

#include <algorithm>

static const Window window{"PrizePopup", [](int count) {
                               std::vector<Reward> prizes{{Reward::Gold, 0, 500}, {Reward::Item, 17, 2}};
                               prizes.resize(static_cast<size_t>(std::max(count, 1)), {Reward::Item, 15});
                               return PrizePopup::create(PrizePopup::title("Well done"), prizes, "For you");
                           }};

Label* PrizePopup::title(std::string_view text) {
    return Label::create(text, {.size = 22, .bold = true, .outline = 2, .outlineColor = {43, 42, 76}});
}

std::string PrizePopup::words(const Reward& prize, std::string_view key) {
    if (prize.kind == Reward::Diamonds) return text("present_dia_get", prize.amount);
    if (prize.kind == Reward::Gold) return text("raidMsg5", prize.amount);
    return text(key, Reward{prize.kind, prize.no}.name(), prize.amount);
}

// A thing in its frame, with its name below. The node's middle is that of the frame.
static Node* show(const Reward& prize, float size, float width) {
    Node* place = Node::create();
    Node* frame = place->add(NineSlice::frame("scale9/pop_gray", {20, 20, 4, 4}, {120, 110}),
                             {.at = {0, 0}, .scale = size});
    if (Sprite* picture = frame->add(pictureOf(prize), {.at = {60, 55}}))
        picture->setScale(std::min(picture->getScale(), 92 / picture->height()));
    place->add(Label::create(prize.name(), {.size = 17, .bold = true, .color = black, .box = {width, 0}}),
               {.at = {0, -55 * size - 8}, .anchor = {0.5f, 1}});
    return place;
}

// One is shown large, a few beside each other, many smaller and in rows; behind each, rays that turn.
static Node* arrange(const std::vector<Reward>& prizes, bool isLargeAlone) {
    constexpr int few = 5, widest = 6;
    constexpr float nameHeight = 50;
    int count = static_cast<int>(prizes.size()), rows = (count + widest - 1) / widest;
    int columns = (count + rows - 1) / rows;
    float size = count == 1 && isLargeAlone ? 1.5f : count <= few ? 1 : 0.8f;
    Size step{count <= few ? 145.0f : 122.0f, 110 * size + nameHeight};
    Node* all = Node::create();
    all->setContentSize({step.width * static_cast<float>(columns), step.height * static_cast<float>(rows)});
    for (int i = 0; i < count; ++i) {
        int row = i / columns, inRow = std::min(columns, count - row * columns);
        Point top{all->width() / 2, all->height() - static_cast<float>(row) * step.height + nameHeight / 2};
        Point middle = top + GridTable::placeOf(i % columns, inRow, step);
        all->add(Sprite::frame("present/reward_effect2"), {.at = middle, .z = -1, .scale = size})
            ->run(forever(rotateBy(20, 360)));
        all->add(show(prizes[static_cast<size_t>(i)], size, step.width - 5), {.at = middle});
    }
    return all;
}

bool PrizePopup::init(Node* title, const std::vector<Reward>& prizes, const std::string& words) {
    constexpr float buttons = 66, top = 34, gap = 12, narrowest = 500, highest = 406, fewLines = 60;
    constexpr float room = highest - buttons - top;
    auto write = [&](float width) {
        return Label::create(words, {.size = 18, .color = black, .box = {width - 40, 0}});
    };
    Node* things = arrange(prizes, write(narrowest)->height() < fewLines);
    float wide = std::max(narrowest, things->width() + 40);
    Label* sentence = write(wide);
    float high = things->height() + (words.empty() ? 0 : sentence->height() + gap);
    bool isLong = high > room;

    Node* content = Node::create();
    content->setContentSize({wide - 20, high});
    // In front of the rays. What is too long for the window scrolls, the things first.
    float upper = high, lower = 0;
    if (isLong) std::swap(upper, lower);
    auto edge = [&](float y) { return Point{0.5f, y > 0 ? 1.0f : 0.0f}; };
    content->add(sentence, {.at = {content->width() / 2, upper}, .anchor = edge(upper), .z = 1});
    content->add(things, {.at = {content->width() / 2, lower}, .anchor = edge(lower)});

    if (!setUp(PopupType::Plain, {wide, buttons + std::min(high, room) + top})) return false;
    if (isLong) {
        auto list = ScrollView::create({content->width(), room}, content);
        add(TableScrollBar::create(NineSlice::frame("skypalace/evol_bar", {2, 2, 2, 226}), list),
            {.at = {wide - 17, buttons + room / 2}, .z = 1});
        content = list;
    }
    add(content, {.at = {10, buttons}});
    add(Sprite::frame("common/ribbon"), {.at = {wide / 2, height()}, .z = 1});
    title->setScale(std::min(1.0f, 280 / std::max(title->width(), 1.0f)));
    add(title, {.at = {wide / 2, height() + 14}, .z = 1});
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
