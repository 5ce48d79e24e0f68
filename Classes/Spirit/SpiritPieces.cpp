#include "Classes/Spirit/SpiritPieces.h"

#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "engine/base/text.h"
#include "engine/draw/skeleton.h"

#include <array>

namespace pieces {

static constexpr Color red{205, 30, 30};

Node* stars(int degree, std::string_view frame) {
    Node* row = Node::create();
    Size whole;
    for (int i = 0; i < degree; ++i) {
        Sprite* star = row->add(Sprite::frame(frame), {.at = {whole.width, 0}, .anchor = {0, 0}});
        whole = {whole.width + star->width(), star->height()};
    }
    row->setContentSize(whole);
    row->setAnchor({0.5f, 0.5f});
    return row;
}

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

Node* figure(const Spirit& spirit, Size window) {
    constexpr int mostPictured = 4;
    if (spirit.degree < 1 || spirit.degree > mostPictured) return nullptr;
    std::string file = format("spirit/%d/%d", spirit.element + 1, spirit.degree);
    Skeleton* skeleton = Skeleton::create(file + ".json", file + ".atlas");
    if (!skeleton) return nullptr;
    skeleton->play(0, "wait", true);
    ClipNode* clip = ClipNode::create(window);
    clip->setAnchor({0.5f, 0.5f});
    Rect bounds = skeleton->getBounds();
    // What glows may be cut, so that the spirit itself isn't too small.
    float scale = std::min({1.0f, window.width * 0.9f / std::max(bounds.width, 1.0f),
                            window.height * 0.9f / std::max(bounds.height, 1.0f)});
    scale = std::max(scale, window.height / 230);
    Point middle = window.middle();
    clip->add(skeleton, {.at = {middle.x - bounds.middle().x * scale, middle.y - bounds.middle().y * scale},
                         .scale = scale});
    return clip;
}

// --- the panel --------------------------------------------------------------------------------------------

// Sets texts and pictures side by side, from a place on.
class Line {
public:
    Line(Node* on, Point from, float size) : node(on), at(from), textSize(size) {}
    Line& say(std::string_view words, Color color = black) {
        return put(Label::create(words, {.size = textSize, .bold = true, .color = color}));
    }
    Line& change(const std::string& before, const std::string& after) {  // the same: once
        if (before != after) say(before).put(Sprite::frame("skypalace/result_direct"), 0.6f);
        return say(after, before != after ? red : black);
    }
    Line& put(Node* piece, float scale = 1) {
        node->add(piece, {.at = at, .anchor = {0, 0.5f}, .scale = scale});
        at.x += piece->width() * scale + 5;
        return *this;
    }

private:
    Node* node;
    Point at;
    float textSize;
};

Node* passiveRow(const SpiritPassiveInfo& passive, const SpiritPassiveInfo* before) {
    struct Kind {
        const char *picture, *name;
    };
    static constexpr Kind kinds[] = {{"adventure/atk_stat", "spirit_passive_att"},
                                     {"adventure/def_stat", "spirit_passive_def"},
                                     {"adventure/hp_stat", "spirit_passive_hp"}};
    if (passive.type < SpiritBonus::AttPercent || passive.type > SpiritBonus::Hp) return nullptr;
    const Kind& kind = kinds[(passive.type - 1) % 3];
    auto amount = [](const SpiritPassiveInfo& of) {
        return format(of.type > SpiritBonus::HpPercent ? "+%d" : "%d%%", of.value);
    };
    Node* row = Node::create();
    row->add(Sprite::frame(kind.picture), {.at = {0, 0}, .anchor = {0, 0.5f}});
    Line(row, {28, 0}, 15).say(text(kind.name)).change(amount(before ? *before : passive), amount(passive));
    return row;
}

static void addExp(Node* panel, const Spirit& spirit) {
    Spirit::Progress progress = spirit.getProgress();
    Sprite* frame =
        panel->add(Sprite::frame("skypalace/info_lv_gauge_bg"), {.at = {190, 276}, .anchor = {0, 0.5f}});
    Point middle = frame->getContentSize().middle();
    frame->add(ProgressBar::frame("skypalace/info_lv_gauge"), {.at = middle})
        ->setPercentage(progress.percent);
    frame->add(Label::create(format("%d/%d", progress.exp, progress.needed),
                             {.size = 14, .bold = true, .outline = 1}),
               {.at = middle});
}

Sprite* spiritPanel(const Spirit& after, const Spirit* was) {
    const Spirit& before = was ? *was : after;
    Sprite* panel = Sprite::frame("skypalace/bg_spirit_popup");
    panel->add(figure(after, {136, 163}), {.at = {106, 258}});
    panel->add(elementIcon(after.element, 50), {.at = {36, 338}});
    panel->add(stars(after.degree), {.at = {283, 340}});
    panel->add(fitted(after.name, {.size = 22, .bold = true, .color = black}, 200), {.at = {283, 312}});
    addExp(panel, after);
    Line(panel, {192, 248}, 18)
        .say(text("spirit_popup_lv"))
        .change(std::to_string(before.level), std::to_string(after.level));
    Line(panel, {192, 220}, 18)
        .say(text("spirit_popup_enhan"))
        .change(format("+%d", before.enhance), format("+%d", after.enhance));

    constexpr Point places[] = {{34, 130}, {218, 130}, {34, 95}, {218, 95}};
    for (size_t i = 0; i < std::min(after.passives.size(), std::size(places)); ++i)
        panel->add(passiveRow(after.passives[i], i < before.passives.size() ? &before.passives[i] : nullptr),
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

bool SpiritInfoPopup::init(const Spirit& spirit, std::function<void()> onConfirmed, Options options) {
    if (!setUp(PopupType::None)) return false;
    MenuItem* confirm = button(
        options.confirm,
        [this, onConfirmed = std::move(onConfirmed)] {
            hide();
            if (onConfirmed) onConfirmed();
        },
        ButtonColor::Style5);
    Sprite* panel = pieces::spiritPanel(spirit);
    Point middle = getContentSize().middle();
    if (options.isBeside) middle = {width() - 20 - panel->width() / 2, 40 + panel->height() / 2};
    addPanel(panel, middle, {confirm, cancelButton(this)});

    constexpr int firstEnhancement = 21;
    if (options.isBeside && ScenarioManager::getSkyCastleScenarioStatus() == firstEnhancement)
        add(FocusLayer::create(fromScreen(confirm->toScreen(confirm->getContentSize().middle())),
                               confirm->getContentSize()),
            {.at = {0, 0}, .z = 100});
    return true;
}

bool SpiritInfoPopup::init(const Spirit& after, const Spirit& before) {
    if (!setUp(PopupType::None)) return false;
    addPanel(pieces::spiritPanel(after, &before), getContentSize().middle(),
             {button("ok", [this] { hide(); })});
    return true;
}
