#include "Classes/Spirit/SpiritResultInfoPopup.h"

#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Spirit/Growing.h"
#include "Classes/Spirit/SpiritPieces.h"
#include "engine/base/text.h"

static Popup* sample(int type) {
    Spirit before = Spirit::getSpiritForBookAtNo(1).value_or(Spirit{});
    before.passives = {{SpiritBonus::AttPercent, 4, 4}, {SpiritBonus::Hp, 3, 20}};
    Spirit after = before;
    after.enhance = 2, after.enhanceVal = 3, after.level = 2;
    after.exp = Spirit::getSumOfMaxExpAtDegreeAndLevel(after.degree, after.level);
    for (SpiritPassiveInfo& passive : after.passives) passive.value += 2;
    return SpiritResultInfoPopup::create(after, before,
                                         type == SpiritResultInfoPopup::LevelUp
                                             ? SpiritResultInfoPopup::LevelUp
                                             : SpiritResultInfoPopup::Enhanced);
}
static const Window window{"SpiritResultInfoPopup", sample};

bool SpiritResultInfoPopup::init(const Spirit& after, const Spirit& before, ResultType type) {
    if (!setUp(PopupType::None)) return false;
    if (type == Enhanced) {
        setIsBlockBg(false);
        addEnhancement(after, before);
        return true;
    }
    Sprite* panel =
        add(pieces::spiritPanel(after, &before), {.at = getContentSize().middle() + Point{0, 30}});
    MenuItem* ok = button("ok", [this] { hide(); });
    panel->add(Menu::of(ok), {.at = {panel->width() / 2, 36}});
    setCloser(ok);
    return true;
}

void SpiritResultInfoPopup::addEnhancement(const Spirit& after, const Spirit& before) {
    constexpr Size size{305, 370};
    constexpr float middle = size.width / 2;
    Node* panel = add(NineSlice::frame("scale9/pop_bg", {16, 16, 12, 12}, size),
                      {.at = getContentSize().middle() + Point{aside, 0}});
    Sprite* title = panel->add(Sprite::frame("skypalace/result_text_bg"), {.at = {middle, 334}});
    title->add(fitted(format("%s + %d", text("spirit_popup_enhan").c_str(), after.enhance),
                      {.size = 20, .bold = true}, title->width() - 30),
               {.at = title->getContentSize().middle()});
    panel->add(pieces::enhanceGauge(growing::preview(after, {})), {.at = {middle, 300}});
    Node* box = panel->add(Sprite::frame("skypalace/result_passive_bg"), {.at = {middle, 144}});
    addPassives(box, after, before);
    MenuItem* close = button("guild_board_close", [this] { hide(); });
    panel->add(Menu::of(close), {.at = {middle, 38}});
    setCloser(close);
}

// What each has gained stands behind it, where a new level was reached.
void SpiritResultInfoPopup::addPassives(Node* on, const Spirit& after, const Spirit& before) {
    constexpr Color gained{0, 255, 0};
    bool isNewLevel = after.enhance != before.enhance;
    float y = 117;
    for (size_t i = 0; i < after.passives.size(); ++i, y -= 32) {
        const SpiritPassiveInfo& passive = after.passives[i];
        float right = on->width() - 16;
        if (isNewLevel && i < before.passives.size()) {
            bool isPercent = passive.type <= SpiritBonus::HpPercent;
            int gain = passive.value - before.passives[i].value;
            Label* more = on->add(Label::create(format(isPercent ? "(+%d%%)" : "(+%d)", gain),
                                                {.size = 15, .bold = true, .color = gained}),
                                  {.at = {right, y}, .anchor = {1, 0.5f}});
            right -= more->width() + 4;
        }
        Label* value =
            Label::create(pieces::amountOf(passive) + " " + text("up_text"), {.size = 15, .bold = true});
        on->add(value, {.at = {right, y}, .anchor = {1, 0.5f}});
        auto [picture, name] = pieces::passiveLook(passive);
        on->add(Sprite::frame(picture), {.at = {26, y}});
        on->add(fitted(text(name), {.size = 15, .bold = true}, right - value->width() - 46),
                {.at = {42, y}, .anchor = {0, 0.5f}});
    }
}
