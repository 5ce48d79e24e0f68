#include "Classes/Spirit/EnhanceMaterialSelect.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/GridTable.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/ScenarioManager.h"
#include "Classes/Model/Player/SkyStory.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Spirit/Growing.h"
#include "Classes/Spirit/SpiritPieces.h"
#include "engine/base/text.h"

static constexpr int columns = 4;
static constexpr Size stepSize{85, 92};

static constexpr const char* grows = "skypalace/check_target";

// Below the spirit's numbers.
static void addBadge(Node* on, const char* badge) {
    if (!badge) return;
    Point middle = on->getContentSize().middle();
    on->add(Sprite::frame(badge), {.at = middle, .z = 1});
    if (badge == std::string_view(grows))
        on->add(
            fitted(text("spirit_targetcell_text"), {.size = 13, .bold = true, .outline = 2}, on->width() - 4),
            {.at = middle + Point{0, 31}, .z = 3});
}

bool EnhanceMaterialSelect::init(Source from) {
    source = std::move(from);
    Sprite* back = Sprite::frame(source.isLow ? "skypalace/bg_material" : "skypalace/bg_targetselect");
    setContentSize(back->getContentSize());
    setAnchor({0.5f, 0.5f});
    add(back, {.at = getContentSize().middle()});
    float header = source.isLow ? 294 : 385;
    add(fitted(text("sky_palace_retain_text"), {.size = 15, .bold = true}, 130), {.at = {314, header}});
    addTabs({32, header});
    Size view{348, source.isLow ? 262.0f : 278.0f};
    Point at{(width() - view.width) / 2, source.isLow ? 10.0f : 70.0f};
    add(ColorLayer::create({18, 40, 88}, view), {.at = at});
    list = add(GridTable::create(view, {.count = [this] { return static_cast<int>(spirits.size()); },
                                        .columns = columns,
                                        .step = stepSize,
                                        .thing =
                                            [this](int index) {
                                                const Spirit& spirit = spirits[static_cast<size_t>(index)];
                                                Sprite* thumb = pieces::thumb(spirit);
                                                addBadge(thumb, source.badge(spirit));
                                                return MenuItemCustom::of(
                                                    thumb, [=, this] { source.tapped(spirit); });
                                            }}),
               {.at = at});
    add(TableScrollBar::create(NineSlice::frame("skypalace/evol_bar", {2, 2, 2, 226}), list),
        {.at = list->getPosition() + Point{view.width + 5, view.height / 2}, .z = 1});
    nothing = add(emptyList("spirit_list_none", white), {.at = list->getPosition() + view.middle(), .z = 1});
    if (!source.isLow) addRoom();
    reload();
    return true;
}

void EnhanceMaterialSelect::reload() {
    spirits = sortedBy < 0 ? Spirit::getSpiritArr()
                           : Spirit::getSpiritArrOrderBy(static_cast<Spirit::Order>(sortedBy + 1),
                                                         isAscending[sortedBy]);
    std::erase_if(spirits, std::not_fn(growing::isFree));
    list->reload();
    nothing->setVisible(spirits.empty());
    if (!count) return;
    count->setText(format("(%zu / %d)", spirits.size(), UserStatus::getInvenCount()));
    count->setScale(std::min(1.0f, 86 / count->width()));
}

Point EnhanceMaterialSelect::placeOf(int index) const {
    Point inside = GridTable::placeOf(index, columns, stepSize);
    return toScreen({width() / 2 + inside.x, list->getPosition().y + list->height() + inside.y});
}

// --- the order --------------------------------------------------------------------------------------------

void EnhanceMaterialSelect::addTabs(Point at) {
    if (tabs) tabs->remove();
    Menu* menu = Menu::of();
    tabs = add(menu, {.at = at});
    static constexpr const char* names[] = {"raidInfo1", "spirit_popup_lv", "spirit_popup_degree"};
    for (int i = 0; i < 3; ++i) {
        bool isChosen = i == sortedBy;
        Sprite* tab = Sprite::frame(isChosen ? "skypalace/box_sort_cont2" : "skypalace/box_sort_cont1");
        tab->add(fitted(text(names[i]), {.size = 13, .bold = true}, 38),
                 {.at = {tab->width() - 4, tab->height() / 2}, .anchor = {1, 0.5f}});
        if (isChosen)
            tab->add(Sprite::frame("skypalace/sort_direct"),
                     {.at = {8, tab->height() / 2}, .rotation = isAscending[i] ? 0.0f : 180.0f});
        menu->add(MenuItemCustom::of(tab, [=, this] { sortBy(i); }),
                  {.at = {static_cast<float>(i) * 64 + 27, 0}});
    }
}

void EnhanceMaterialSelect::sortBy(int tab) {
    if (tab == sortedBy) isAscending[tab] = !isAscending[tab];
    sortedBy = tab;
    Point at = tabs->getPosition();
    once(0, [=, this] { addTabs(at); });  // the tapped one is still in use
    reload();
    list->toStart();
}

// --- more room --------------------------------------------------------------------------------------------

void EnhanceMaterialSelect::addRoom() {
    count = add(Label::create("", {.size = 18, .bold = true}), {.at = {360, 42}, .anchor = {1, 0.5f}});
    Sprite* plate = Sprite::frame("skypalace/btn_invenbuy");
    plate->add(fitted(text("sky_palace_extend_inven_btn_text"), {.size = 15, .bold = true}, 80),
               {.at = {92, plate->height() / 2}, .anchor = {1, 0.5f}});
    plate->add(Label::create("20", {.size = 15, .bold = true}),
               {.at = {129, plate->height() / 2}, .anchor = {0, 0.5f}});
    add(Menu::of(MenuItemCustom::of(plate, [this] { pressChargeInven(); })), {.at = {width() / 2, 42}});
}

void EnhanceMaterialSelect::pressChargeInven() {
    if (ScenarioManager::getSkyCastleScenarioStatus() == skyStory::enhances) return;
    afterSave(this, [this] {
        constexpr int most = 200;
        if (UserStatus::getInvenCount() >= most) return notice("sky_palace_extend_inven_full");
        if (UserStatus::getCash() <= growing::roomPrice) return notice("sky_palace_extend_inven_no_dia");
        ask(text("sky_palace_extend_inven_text"), whileAlive(this, [this] {
                if (!growing::buyRoom()) return notice("systemError");
                LoginManager::save();
                reload();
            }));
    });
}
