#include "Classes/Temple/TempleDragonChangeLayer.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/DragonGrowth.h"
#include "Classes/Model/Item/Deals.h"
#include "engine/base/text.h"

static const Window window{"TempleDragonChangeLayer", [](int tag) {
                               return TempleDragonChangeLayer::create(UpgradeType::Capsule, tag);
                           }};

static constexpr Size panelSize{460, 126};

bool TempleDragonChangeLayer::init(UpgradeType of, int tag, std::function<void()> toTell) {
    if (!setUp(PopupType::None)) return false;
    type = of;
    background = add(NineSlice::frame(type == UpgradeType::Temple ? "scale9/pop2_6_bg" : "scale9/pop2_2_bg",
                                      {16, 16, 12, 12}));
    setContentSize({500, 400});
    changed = std::move(toTell);
    dragon = Dragon::getMyDragonByTag(tag);
    if (!dragon) dragon = Dragon::getVisibleDragon();
    if (!dragon) return false;
    addPanel(322, now());
    addPanel(178, then());
    add(Sprite::frame("darov/change_arrow"), {.at = {width() / 2, 250}, .z = 1});
    add(fitted(text(type == UpgradeType::Temple ? "upgrade_ok" : "cave_item_capsule_comment1"),
               {.size = 18, .color = type == UpgradeType::Temple ? white : black}, 460),
        {.at = {width() / 2, 88}});
    addButtons(button("ok", [this] { onClickUpgradeBtn(); }), cancelButton(this));
    return true;
}

TempleDragonChangeLayer::Look TempleDragonChangeLayer::now() const {
    double growth = type == UpgradeType::Temple ? getChangeCompensationDouble_upgrade(*dragon, 40)
                                                : getChangeCompensationDouble(*dragon);
    return {
        getThumbnailSprite(*dragon),
        dragon->getLevel(),
        {std::to_string(dragon->getHp()), std::to_string(dragon->getAtt()), std::to_string(dragon->getDef())},
        format("%.1f", growth)};
}

TempleDragonChangeLayer::Look TempleDragonChangeLayer::then() const {
    bool isSecond = type == UpgradeType::Temple;
    int step = isSecond ? 2 : 1, level = dragon->getLevel();
    Ref<Dragon> after = Dragon::getDragon(dragon->getNo());
    after->setCapsule(step);
    after->setLevel(isSecond ? 20 : 1);
    auto value = [](int value, int low, int high) { return format("%d (%d~%d)", value, low, high); };
    return {getThumbnailSprite(*after),
            after->getLevel(),
            {value(getChangeHP(*dragon, step, level), getChangeUpgradeHP(*dragon, 0, step),
                   getChangeUpgradeHP(*dragon, 1, step)),
             value(getChangeATT(*dragon, step, level), getChangeUpgradeATT(*dragon, 0, step),
                   getChangeUpgradeATT(*dragon, 1, step)),
             value(getChangeDEF(*dragon, step, level), getChangeUpgradeDEF(*dragon, 0, step),
                   getChangeUpgradeDEF(*dragon, 1, step))},
            text(format("changeDragontype%d", dragon->getCapsuleType()))};
}

void TempleDragonChangeLayer::addPanel(float y, const Look& look) {
    Node* panel =
        add(NineSlice::frame("scale9/pop_bg", {16, 16, 12, 12}, panelSize), {.at = {width() / 2, y}});
    panel->add(fitted(dragon->getName(), {.size = 17, .bold = true, .color = black}, 112), {.at = {80, 104}});
    if (Node* portrait = panel->add(look.portrait, {.at = {80, 52}})) {
        portrait->setScale(78 / portrait->height());
        panel->add(levelBadge(look.level, "adventure/lv_s"), {.at = {48, 24}});
    }
    static constexpr const char* icons[] = {"common/lv_hp", "common/lv_atk", "common/lv_def"};
    constexpr Color colors[] = {{205, 45, 45}, {20, 120, 60}, {40, 80, 190}};
    for (size_t i = 0; i < look.values.size(); ++i) {
        Point at{138, 98 - 35 * static_cast<float>(i)};
        Sprite* icon = panel->add(Sprite::frame(icons[i]), {.at = at, .anchor = {0, 0.5f}});
        at.x += icon->width() + 4;
        panel->add(fitted(look.values[i], {.size = 17, .bold = true, .color = colors[i]}, 344 - at.x),
                   {.at = at, .anchor = {0, 0.5f}});
    }
    Node* box =
        panel->add(NineSlice::frame("scale9/pop_gray", {16, 16, 12, 12}, {100, 100}), {.at = {398, 63}});
    box->add(Label::create(look.growth, {.size = 20, .bold = true, .color = black}), {.at = {50, 50}});
}

void TempleDragonChangeLayer::onClickUpgradeBtn() {
    if (type == UpgradeType::Temple && !Item::getItemInfo(deals::templeStone))
        return notice("upgrade_shortage2");
    if (!deals::changeDragon(*dragon, type == UpgradeType::Temple)) return notice("systemError");
    if (changed) changed();
    hide();
}
