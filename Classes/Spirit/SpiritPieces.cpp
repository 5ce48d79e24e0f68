#include "Classes/Spirit/SpiritPieces.h"

#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Spirit/Growing.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"

#include <array>

namespace pieces {

static constexpr Color red{205, 30, 30};

std::string elementFrame(int element) {
    static constexpr std::array stones{11, 13, 12, 14, 87, 84};
    bool isKnown = element >= 0 && element < static_cast<int>(stones.size());
    return isKnown ? format("item/medium/%d", stones[static_cast<size_t>(element)])
                   : "item/medium/elemental_all";
}

Node* elementIcon(int element, float width) {
    Node* icon = Node::create();
    Sprite* picture = icon->add(Sprite::frame(elementFrame(element)));
    float scale = width / std::max(picture->width(), 1.0f);
    icon->setContentSize(picture->getContentSize() * scale);
    icon->setAnchor({0.5f, 0.5f});
    picture->setScale(scale);
    picture->setPosition(icon->getContentSize().middle());
    return icon;
}

static std::string levelText(int level) { return format("LV.%d", level); }

Sprite* thumb(const Spirit& spirit) {
    Sprite* frame = portrait(spirit, true);
    float middle = frame->width() / 2;
    Sprite* plate = frame->add(Sprite::frame("skypalace/bg_lvtext"), {.at = {middle, 11}, .z = 2});
    plate->add(Label::create(levelText(spirit.level), {.size = 11, .bold = true}),
               {.at = plate->getContentSize().middle()});
    frame->add(Label::create(format("+%d", spirit.enhance),
                             {.size = 13, .bold = true, .color = yellow, .outline = 2}),
               {.at = {frame->width() - 7, 54}, .anchor = {1, 0.5f}, .z = 2});
    return frame;
}

// A small plate whose corner lies there.
static void addNote(Node* on, const char* plate, const std::string& words, Point at, Point anchor,
                    Color color = white) {
    Sprite* back = on->add(Sprite::frame(plate), {.at = at, .anchor = anchor, .z = 1});
    back->add(Label::create(words, {.size = 14, .bold = true, .color = color}),
              {.at = back->getContentSize().middle()});
}

Sprite* card(const Spirit& spirit) {
    Sprite* card = Sprite::frame("skypalace/box_select");
    float middle = card->width() / 2;
    card->add(figure(spirit, {140, 130}), {.at = {middle, 117}});
    Node* degree = stars(spirit.degree);
    card->add(degree, {.at = {middle, 203}, .z = 1, .scale = std::min(1.0f, 128 / degree->width())});
    card->add(elementIcon(spirit.element, 56), {.at = {20, 175}});
    addNote(card, "skypalace/bg_char_box", format("+%d", spirit.enhance), {129, 185}, {1, 1}, yellow);
    addNote(card, "skypalace/bg_box_lv", levelText(spirit.level), {129, 46}, {1, 0});
    card->add(fitted(spirit.name, {.size = 15, .bold = true}, 126), {.at = {middle, 22}});
    return card;
}

static ActionPtr pulse() {
    return forever(easeInOut(scaleBy(1.25, 1.3f), 1.4f), easeInOut(scaleBy(1.25, 1 / 1.3f), 1.4f));
}

Node* inGlow(Sprite* card, bool isGreat) {
    Node* result = Node::create();
    result->add(Sprite::frame("skypalace/card_ef_normal"))->run(pulse());
    if (isGreat) result->add(Sprite::frame("skypalace/card_ef_high"))->run(forever(rotateBy(1, 30)));
    result->add(card)->run(
        forever(easeInOut(moveBy(1, {0, 15}), 1.4f), easeInOut(moveBy(1, {0, -15}), 1.4f)));
    return result;
}

Node* glowingCard(const Spirit& spirit) {
    constexpr int great = 3;
    bool isGreat = spirit.degree >= great;
    Sprite* card = Sprite::frame(isGreat ? "skypalace/card_high" : "skypalace/card_normal");
    float middle = card->width() / 2;
    card->add(figure(spirit, {154, 145}), {.at = {middle, 128}});
    card->add(elementIcon(spirit.element, 56), {.at = {36, 195}});
    card->add(stars(spirit.degree), {.at = {middle, 226}});
    card->add(fitted(spirit.name, {.size = 20, .bold = true}, card->width() - 24), {.at = {middle, 31}});
    return inGlow(card, isGreat);
}

// --- the panel --------------------------------------------------------------------------------------------

// Sets texts and pictures side by side, from a place on.
class Line {
public:
    Line(Node* on, Point from, float size) : node(on), at(from), textSize(size) {}
    Line& say(std::string_view words, Color color = black) {
        return put(Label::create(words, {.size = textSize, .bold = true, .color = color}));
    }
    Line& change(const std::string& before, const std::string& after, Color same = black) {
        if (before == after) return say(after, same);
        return say(before).point().say(after, red);
    }
    Line& point() { return put(Sprite::frame("skypalace/result_direct")); }  // to what comes next
    float end() const { return at.x; }

private:
    Line& put(Node* piece) {
        node->add(piece, {.at = at, .anchor = {0, 0.5f}});
        at.x += piece->width() + 5;
        return *this;
    }

    Node* node;
    Point at;
    float textSize;
};

PassiveLook passiveLook(const SpiritPassiveInfo& passive) {
    static constexpr PassiveLook looks[] = {{"adventure/atk_stat", "spirit_passive_att"},
                                            {"adventure/def_stat", "spirit_passive_def"},
                                            {"adventure/hp_stat", "spirit_passive_hp"}};
    return looks[(std::clamp(passive.type, SpiritBonus::AttPercent, SpiritBonus::Hp) - 1) % 3];
}

std::string amountOf(const SpiritPassiveInfo& passive) {
    return format(passive.type > SpiritBonus::HpPercent ? "+%d" : "%d%%", passive.value);
}

Node* passiveRow(const SpiritPassiveInfo& passive, const SpiritPassiveInfo* before) {
    auto [picture, name] = passiveLook(passive);
    Node* row = Node::create();
    row->add(Sprite::frame(picture), {.at = {0, 0}, .anchor = {0, 0.5f}});
    Line line(row, {28, 0}, 15);
    line.say(text(name));
    if (before) line.change(amountOf(*before), amountOf(passive));
    else line.say(amountOf(passive) + " " + text("up_text"));
    return row;
}

Node* enhanceGauge(const growing::Enhancement& towards) {
    Sprite* frame = Sprite::frame("skypalace/info_enhan_gauge_bg");
    Point middle = frame->getContentSize().middle();
    frame->add(ProgressBar::frame("skypalace/info_enhan_gauge"), {.at = middle})
        ->setPercentage(100 * static_cast<float>(towards.shown) / static_cast<float>(towards.needed));
    frame->add(Label::create(Util::withCommas(towards.shown) + " / " + Util::withCommas(towards.needed),
                             {.size = 13, .bold = true, .outline = 1}),
               {.at = middle});
    return frame;
}

static void addExp(Node* panel, const Spirit& spirit) {
    Spirit::Progress progress = spirit.getProgress();
    Sprite* frame =
        panel->add(Sprite::frame("skypalace/info_lv_gauge_bg"), {.at = {180, 280}, .anchor = {0, 0.5f}});
    Point middle = frame->getContentSize().middle();
    frame->add(ProgressBar::frame("skypalace/info_lv_gauge"), {.at = middle})
        ->setPercentage(progress.percent);
    frame->add(Label::create(Util::withCommas(progress.exp) + "/" + Util::withCommas(progress.needed),
                             {.size = 14, .bold = true, .outline = 1}),
               {.at = middle});
}

Sprite* spiritPanel(const Spirit& after, const Spirit* was) {
    const Spirit& before = was ? *was : after;
    Sprite* panel = Sprite::frame("skypalace/bg_spirit_popup");
    panel->add(figure(after, {136, 163}), {.at = {106, 258}});
    panel->add(elementIcon(after.element, 70), {.at = {36, 338}});
    addNote(panel, "skypalace/bg_char_box", format("+%d", after.enhance), {162, 328}, {1, 1});
    Sprite* degree = panel->add(Sprite::frame("skypalace/bg_equip_starbox"), {.at = {283, 334}});
    degree->add(stars(after.degree), {.at = degree->getContentSize().middle(), .scale = 0.95f});
    Line level(panel, {181, 299}, 20);
    level.say(levelText(before.level));
    if (after.level != before.level) level.point().say(std::to_string(after.level), red);
    panel->add(fitted(after.name, {.size = 25, .bold = true, .color = black}, 367 - level.end()),
               {.at = {367, 300}, .anchor = {1, 0.5f}});
    addExp(panel, after);
    Line(panel, {182, 246}, 20)
        .say(text("spirit_popup_enhan") + ":")
        .change(format("+%d", before.enhance), format("+%d", after.enhance), was ? black : red);

    constexpr Point places[] = {{44, 130}, {218, 130}, {44, 95}, {218, 95}};
    for (size_t i = 0; i < std::min(after.passives.size(), std::size(places)); ++i)
        panel->add(
            passiveRow(after.passives[i], was && i < was->passives.size() ? &was->passives[i] : nullptr),
            {.at = places[i]});
    return panel;
}

}  // namespace pieces

// --- SpiritInfoPopup --------------------------------------------------------------------------------------

void SpiritInfoPopup::addPanel(Sprite* panel, Point at, std::vector<MenuItem*> buttons) {
    add(panel, {.at = at});
    Menu* menu = panel->add(Menu::of(), {.at = {panel->width() / 2, 36}});
    for (MenuItem* item : buttons) menu->add(item);
    menu->alignRow();
    setCloser(buttons.back());
}

bool SpiritInfoPopup::init(const Spirit& spirit, Purpose purpose, std::function<void()> onConfirmed) {
    if (!setUp(PopupType::None)) return false;
    MenuItem* confirm = button(
        purpose == ToGrow ? "spirit_popup_ok_2" : "spirit_popup_ok_1",
        [this, onConfirmed = std::move(onConfirmed)] {
            hide();
            if (onConfirmed) onConfirmed();
        },
        ButtonColor::Style5);
    Sprite* panel = pieces::spiritPanel(spirit);
    Point middle = getContentSize().middle();
    if (purpose == ToGrow) {
        dimColor = white;
        middle = {width() - 20 - panel->width() / 2, 40 + panel->height() / 2};
    }
    addPanel(panel, middle,
             {confirm, button(
                           "spirit_popup_cancel", [this] { hide(); }, ButtonColor::Cancel)});

    if (purpose == ToGrow && skyStory::awaitsEnhancement())
        add(FocusLayer::create(fromScreen(confirm->toScreen(confirm->getContentSize().middle())),
                               confirm->getContentSize()),
            {.at = {0, 0}, .z = 100});
    return true;
}

// --- SpiritEquipWarningPopup ------------------------------------------------------------------------------

void offerToUseUp(const Spirit& spirit, Node* over, std::function<void()> then) {
    then = whileAlive(over, std::move(then));
    auto take = whileAlive(over, [=] {
        if (spirit.isDragonTag) SpiritEquipWarningPopup::create(spirit, then)->show(over, false);
        else then();
    });
    SpiritInfoPopup::create(spirit, SpiritInfoPopup::ToGrow, take)->show(over, false);
}

bool SpiritEquipWarningPopup::init(const Spirit& spirit, std::function<void()> then) {
    if (!setUp(PopupType::Plain, {400, 300})) return false;
    dimColor = white;
    Sprite* ground = add(Sprite::frame("common/dragon_bg"), {.at = {width() / 2, height() / 2 + 40}});
    Point middle = ground->getContentSize().middle();
    Dragon* dragon = Dragon::getMyDragonByTag(spirit.dragonTag);
    if (dragon) ground->add(getDragonSpine(*dragon), {.at = middle + Point{0, 10}, .scale = 0.6f});
    ground->add(pieces::figure(spirit, {90, 90}, 0.6f), {.at = {30, ground->height() - 30}});
    add(Label::create(text("warning_spirit_equip", spirit.name, dragon ? dragon->getName() : ""),
                      {.size = 15, .bold = true, .color = black, .box = {360, 0}}),
        {.at = {width() / 2, 100}, .anchor = {0.5f, 1}});
    auto useUp = [this, then = std::move(then)] {
        hide();
        then();
    };
    auto refuse = [this] { hide(); };
    addButtons(button("warning_spirit_equip_ok", useUp, ButtonColor::Style5),
               button("spirit_popup_cancel", refuse, ButtonColor::Cancel));
    return true;
}
