#include "Classes/Common/Widgets.h"

#include "Classes/Common/Follow.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Dragon/Exp.h"
#include "Classes/Model/Player/UserStatus.h"
#include "engine/base/text.h"
#include "engine/draw/render_texture.h"
#include "engine/draw/shape.h"

#include <algorithm>

Label* fitted(std::string_view text, const TextStyle& style, float width) {
    Label* label = Label::create("", style);
    setFitted(label, text, width);
    return label;
}

void setFitted(Label* label, std::string_view text, float width) {
    label->setText(text);
    label->setScale(std::min(1.0f, width / std::max(label->width(), 1.0f)));
}

Node* emptyList(std::string_view key, Color color) { return emptyListText(text(key), color); }

Node* emptyListText(std::string_view words, Color color) {
    Node* note = Node::create();
    note->add(Sprite::frame("added/asleep"), {.at = {0, 40}});
    TextStyle style{.bold = true, .color = color, .box = {300, 0}, .outlineColor = TextColor::brown};
    if (color == white) style.outline = 2;  // it may stand on any ground
    note->add(Label::create(words, style), {.at = {0, -48}, .anchor = {0.5f, 1}});
    return note;
}

Sprite* paperMark(float room) {
    constexpr float border = 20, least = 120;
    if (room < least) return nullptr;
    Sprite* mark = Sprite::frame("added/paper_mark");
    mark->setScale(std::min(1.0f, (room - border) / mark->height()));
    return mark;
}

Sprite* shadeOf(std::string_view frame, int opacity) {
    Sprite* shade = Sprite::frame(frame);
    shade->setColor(black);
    shade->setOpacity(opacity);
    return shade;
}

Sprite* gauge(std::string_view frame, std::string_view fill, int value, int whole) {
    Sprite* around = Sprite::frame(frame);
    ProgressBar* bar = around->add(ProgressBar::frame(fill), {.at = around->getContentSize().middle()});
    if (whole > 0) bar->setPercentage(static_cast<float>(int64_t{value} * 100 / whole));
    return around;
}

Sprite* gauge(std::string_view fill, int value, int whole) {
    Sprite* bar = gauge(fill, fill, value, whole);
    bar->setColor({105, 90, 150});
    return bar;
}

std::string withBonus(int own, int bonus) {
    return bonus > 0 ? format("%d+(%d)", own, bonus) : std::to_string(own + bonus);
}

Sprite* countPlate(std::string_view text) {
    Sprite* plate = Sprite::frame("common/item_number");
    plate->add(Label::create(text, {.size = 18, .bold = true}), {.at = plate->getContentSize().middle()});
    return plate;
}

Node* cardPicture(int no, float scale) {
    Node* card = Node::create();
    Sprite* picture = Sprite::file(format("card/%d.jpg", no));
    card->setContentSize({picture->width() * scale, picture->height() * scale});
    card->setAnchor({0.5f, 0.5f});
    card->setCascade(true, true);
    card->add(picture, {.at = card->getContentSize().middle(), .scale = scale});
    return card;
}

Sprite* goldBox() {
    Sprite* box = Sprite::frame("common/gold_box");
    Label* gold = box->add(Label::create("", {.bold = true}),
                           {.at = {box->width() - 17, box->height() / 2}, .anchor = {1, 0.5f}});
    follow(box, [gold] { gold->setText(Util::withCommas(UserStatus::getMoney())); });
    return box;
}

Sprite* levelBadge(int level, std::string_view frame) {
    Sprite* badge = Sprite::frame(frame);
    PictureLabel* digits = PictureLabel::create(std::to_string(level), "fonts/level.fnt");
    badge->add(digits, {.at = badge->getContentSize().middle() + Point{0, 1},
                        .anchor = {0.5f, 0.5f},
                        .scale = std::min(1.0f, (badge->width() - 10) / digits->width())});
    return badge;
}

Node* listColumn(ScrollView* list) {
    constexpr float border = 17;
    Size size{list->width() + 4, list->height() + 2 * border};
    Node* frame = Node::create();
    frame->setContentSize(size);
    frame->setAnchor({0.5f, 0.5f});
    frame->add(NineSlice::frame("scale9/quickitem_bg", {16, 16, 2, 2}, size), {.at = size.middle()});
    float middle = frame->width() / 2;
    frame->add(Sprite::frame("common/arrow"), {.at = {middle, frame->height() - 8}});
    Sprite* down = frame->add(Sprite::frame("common/arrow"), {.at = {middle, 8}});
    down->setFlip(false, true);
    frame->add(list, {.at = {2, border}});
    return frame;
}

// --- TableScrollBar --------------------------------------------------------------------------------------

bool TableScrollBar::init(NineSlice* mark, ScrollView* of) {
    thumb = mark;
    list = of;
    setAnchor({0.5f, 0.5f});
    setContentSize({10, of->height()});
    thumb->setOpacity(180);
    add(mark, {.anchor = {0.5f, 1}});
    eachFrame([this](double) { update(); });
    update();
    return true;
}

void TableScrollBar::update() {
    ScrollView* view = list.get();
    if (!view) return;
    float content = std::max(view->content()->height(), 1.0f), lowest = view->lowestOffset().y;
    float length = height() * height() / content;
    thumb->setVisible(length < height());
    thumb->setContentSize({10, length});
    float down = lowest < 0 ? 1 - view->getOffset().y / lowest : 0;
    thumb->setPosition({5, height() - (height() - length) * std::clamp(down, 0.0f, 1.0f)});
}

// --- ExpBar ----------------------------------------------------------------------------------------------

bool ExpBar::init() {
    Sprite* frame = add(Sprite::frame("cave/exp_bar_bg"), {.at = {0, 0}, .anchor = {0, 0}});
    setAnchor({0.5f, 0.5f});
    setContentSize(frame->getContentSize());
    bar = add(ProgressBar::frame("common/exp_bar"), {.at = getContentSize().middle()});
    text = add(Label::create("", {.size = 12, .bold = true}), {.at = getContentSize().middle()});
    return true;
}

void ExpBar::setExp(const Dragon& dragon) {
    int needed = Exp::getLevelExp(dragon.getLevel());
    setExp(dragon.getLevel() == fullGrown ? needed : dragon.getExp(), needed);
}

void ExpBar::setExp(int exp, int needed) {
    int percent = needed > 0 ? static_cast<int>(int64_t{exp} * 100 / needed) : 0;
    text->setText("EXP: " + Util::withCommas(exp) + "/" + Util::withCommas(needed) +
                  format("(%d%%)", percent));
    bar->run(progressTo(0.3, 0, static_cast<float>(percent)));
}

// --- AmountControl ---------------------------------------------------------------------------------------

bool AmountControl::init(Changed toTell, Amount from) {
    changed = std::move(toTell), amount = from;
    setCascadeOpacity(true);
    Sprite* panel = add(Sprite::frame("mine/mineUI_popup_5"), {.at = {0, 0}});
    float half = panel ? panel->width() / 2 : 30;
    number =
        add(PictureLabel::create(std::to_string(amount.value), "fonts/shop_money.fnt", 50, Align::Center),
            {.at = {0, 2}, .anchor = {0.5f, 0.5f}, .scale = 0.8f});
    auto minus = MenuItemCustom::create("mine/mineUI_popup_6", [this] { change(-1); });
    auto plus = MenuItemCustom::create("mine/mineUI_popup_7", [this] { change(1); });
    minus->setAnchor({1, 0.5f});
    minus->setPosition({-half - 5, 0});
    plus->setAnchor({0, 0.5f});
    plus->setPosition({half + 5, 0});
    add(Menu::of(minus, plus), {.at = {0, 0}})->setCascadeOpacity(true);
    return true;
}

void AmountControl::change(int steps) {
    if (!amount.change(steps)) return;
    number->setText(std::to_string(amount.value));
    if (changed) changed(amount.value, getTag());
}

// --- ParchmentPaper --------------------------------------------------------------------------------------

static constexpr float closedPart = 0.1f;

bool ParchmentPaper::init(double time) {
    seconds = time;
    Ref<Sprite> picture = Sprite::frame("mine/mineUI_robby_pop_1");
    setContentSize(picture->getContentSize());
    Size size = getContentSize();
    Rect sheet{-size.width / 2, -size.height / 2, size.width, size.height};
    window = add(MaskNode::create(Shape::create()->rectangle(sheet, white)), {.at = {0, 0}});
    window->add(NineSlice::frame("mine/mineUI_robby_pop_1", {}, {size.width + 50, size.height}),
                {.at = {0, 0}});
    window->getShape()->setScaleX(closedPart);
    leftRoller = add(Sprite::frame("mine/mineUI_robby_pop_2"), {.at = {0, 0}, .anchor = {1, 0.5f}});
    rightRoller = add(Sprite::frame("mine/mineUI_robby_pop_2"), {.at = {0, 0}, .anchor = {0, 0.5f}});
    if (rightRoller) rightRoller->setFlip(true, false);
    return true;
}

void ParchmentPaper::open() {
    if (!moving && !opened) roll(seconds, true);
}

void ParchmentPaper::close() {
    if (!moving && opened) roll(seconds / 2, false);
}

void ParchmentPaper::roll(double time, bool opening) {
    moving = true;
    auto show = [this, opening](Node*, float part) {
        float open = opening ? part : 1 - part;
        window->getShape()->setScaleX(closedPart + (1 - closedPart) * open);
        float way = (width() / 2 - 5) * open;
        if (leftRoller) leftRoller->setPosition({-way, 0});
        if (rightRoller) rightRoller->setPosition({way, 0});
    };
    TimedPtr rolling = progress(time, show);
    if (opening) rolling = easeBackOut(std::move(rolling));
    run(sequence(std::move(rolling), call([this, opening] { moving = false, opened = opening; })));
}

// --- FocusLayer ------------------------------------------------------------------------------------------

bool FocusLayer::init(Point middle, Size size, float scale, float degrees) {
    if (!ColorLayer::init({0, 0, 0, 130})) return false;
    setTouchPriority(-999);
    setTouchEnabled(true);
    addRect(middle, size, scale, degrees);
    return true;
}

void FocusLayer::addRect(Point middle, Size size, float scale, float degrees) {
    Size lit = size * scale;
    Rect hole{-lit.width / 2, -lit.height / 2, lit.width, lit.height};
    holes.push_back({middle.x + hole.x, middle.y + hole.y, lit.width, lit.height});
    Shape* light = Shape::create()->rectangle(hole, white);
    light->setBlend(Blend::Brighten);
    add(light, {.at = middle, .scale = 0, .rotation = degrees});
    light->run(easeBackOut(scaleTo(0.5, 1)));
}

bool FocusLayer::onTouchBegan(const Touch& touch) {
    Point at = fromScreen(touch.at);
    bool inHole =
        std::any_of(holes.begin(), holes.end(), [at](const Rect& hole) { return hole.contains(at); });
    if (passThrough) return !inHole;
    if (inHole) remove();
    return inHole;
}
