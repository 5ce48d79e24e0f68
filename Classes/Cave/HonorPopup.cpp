#include "Classes/Cave/HonorPopup.h"

#include "Classes/Common/GridTable.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Market.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"HonorPopup", [] { return HonorPopup::create(); }};

static constexpr Color ink{45, 10, 0};
static constexpr int perCategory = 5;

bool HonorPopup::init(const FriendCave* host) {
    if (!setUp(2)) return false;
    honors = host ? host->honors : Honor::getMyHonors();
    int levels = 0;
    for (auto& honor : honors) levels += honor->level;
    Title::List worn = host ? Title::List{host->title} : Title::getMyEqTitle();
    addHead(levels, worn.empty() ? nullptr : worn.front().get());
    setList(TableView::create(listSize(),
                              {.count = [this] { return static_cast<int>(honors.size()) / perCategory; },
                               .size = {0, 300},
                               .cell = [this](Node* cell, int category) { addCategory(cell, category); },
                               .inset = inset}));
    return true;
}

void HonorPopup::addHead(int levels, const Title* worn) {
    constexpr int allLevels = 115;  // that can be reached today
    add(gauge("honor/honor_gauge_bg", "honor/honor_gauge_bar", levels, allLevels),
        {.at = onBand(150), .z = 1});
    add(Label::create(format("%d / %d", levels, allLevels), {.size = 20, .bold = true}),
        {.at = onBand(284), .anchor = {0, 0.5f}, .z = 1});
    Node* plate =
        add(Sprite::frame("honor/title_bg"), {.at = onBand(width() - 52), .anchor = {1, 0.5f}, .z = 1});
    std::string name = worn ? Title::getMyEqTitleName(worn->honor, worn->honorLevel) : text("notExist");
    Label* caption =
        plate->add(fitted(text("honorTitle"), {.size = 16, .bold = true, .color = {176, 98, 20}}, 60),
                   {.at = {14, plate->height() / 2}, .anchor = {0, 0.5f}});
    float left = caption->getBoundingBox().right() + 12;
    plate->add(fitted(name, {.size = 18, .bold = true, .color = ink}, plate->width() - left - 12),
               {.at = {left, plate->height() / 2}, .anchor = {0, 0.5f}});
}

// --- one honor --------------------------------------------------------------------------------------------

// Its boxes keep to themselves where the editions of fewer dragons have no use for them.
static bool isToCome(int honor) {
    constexpr int missing[] = {3, 18, 23, 24};
    return Market::current().isSmall && std::ranges::count(missing, honor);
}

static void addLevels(Node* box, int level) {
    for (int i = 0; i < level; ++i)
        box->add(Sprite::frame("common/class1_1"),
                 {.at = {18 + 14 * static_cast<float>(i), 16}, .scale = 0.7f});
}

static Node* honorBox(const Honor& honor, const char* category, int place) {
    Node* box = Sprite::frame("honor/honor_box");
    bool isOpen = !isToCome(honor.no);
    std::string name = isOpen ? text(format("honor%d", honor.no)) : "";
    std::string comment = isOpen ? text(format("honorComment%d", honor.no)) : "";
    std::string title = isOpen && honor.level ? Title::getMyEqTitleName(honor.no, honor.level) : "";

    float room = box->width() - 90;
    float x = 84 + room / 2;
    box->add(Sprite::frame(honor.level ? format("honor/badge_%s%d", category, place)
                                       : format("honor/badge_back%d", place)),
             {.at = {40, 58}});
    box->add(fitted(name, {.size = 17, .bold = true, .color = ink}, box->width() - 20),
             {.at = {box->width() / 2, 103}});
    box->add(Label::create(comment,
                           {.size = 12, .color = ink, .box = {room, 32}, .vertical = VerticalAlign::Center}),
             {.at = {x, 49}});
    int goal = honor.goals[static_cast<size_t>(std::min(honor.level, 4))];
    int percent = goal ? static_cast<int>(int64_t{honor.count} * 100 / goal) : 0;
    box->add(gauge("honor/honor_gauge_bar2", percent, 100), {.at = {x, 82}});
    box->add(Label::create(honor.level == 5 && percent > 100 ? "MAX" : format("%d%%", percent),
                           {.size = 13, .bold = true, .outline = 2}),
             {.at = {x, 82}});
    box->add(fitted(title.empty() ? "-" : title, {.size = 14, .bold = true, .color = ink}, room),
             {.at = {x, 16}});
    addLevels(box, honor.level);
    if (name.empty()) {
        box->add(shadeOf("honor/honor_box", 120), {.at = box->getContentSize().middle()});
        box->add(Sprite::frame("language/txt_comingsoon"), {.at = box->getContentSize().middle()});
    }
    return box;
}

void HonorPopup::addCategory(Node* cell, int category) const {
    struct Look {
        const char *badge, *icon;
    };
    constexpr Look looks[] = {
        {"pvp", "pvp"}, {"war", "war"}, {"social", "social"}, {"advan", "adventure"}, {"nurture", "dragon"}};
    auto [badge, icon] = looks[category];
    float top = cell->height(), center = cell->width() / 2;
    cell->add(Sprite::frame(format("language/icon_%s", icon)), {.at = {28, top - 20}, .anchor = {0, 0.5f}});
    cell->add(Sprite::frame(format("honor/line_%s", icon)), {.at = {center, top - 42}});
    for (int place = 0; place < perCategory; ++place) {
        Point at = Point{center, top - 50} + GridTable::placeOf(place, 3, {242, 122});
        cell->add(honorBox(*honors[category * perCategory + place], badge, place + 1), {.at = at});
    }
}
