#include "Classes/Cave/HonorPopup.h"

#include "Classes/Common/GridTable.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Market.h"
#include "engine/base/text.h"

#include <algorithm>

static const Window window{"HonorPopup", [] { return HonorPopup::create(); }};

static constexpr int perCategory = 5;

bool HonorPopup::init(const FriendCave* host) {
    if (!setUp(2)) return false;
    honors = host ? host->honors : Honor::getMyHonors();
    int levels = 0;
    for (auto& honor : honors) levels += honor->level;
    Title::List worn = host ? Title::List{host->title} : Title::getMyEqTitle();
    addHead(levels, worn.empty() ? nullptr : worn.front().get());
    add(TableView::create({width(), height() - 50},
                          {.count = [this] { return static_cast<int>(honors.size()) / perCategory; },
                           .size = {0, 320},
                           .cell = [this](Node* cell, int category) { addCategory(cell, category); }}),
        {.at = {0, 5}});
    return true;
}

void HonorPopup::addHead(int levels, const Title* worn) {
    constexpr int allLevels = 115;  // that can be reached today
    float middle = width() / 2, y = 425;
    constexpr float border = 10, high = 40;
    add(ColorLayer::create(shade, {width() - 2 * border, high}), {.at = {border, y - high / 2}});
    Sprite* bar = gauge("honor/honor_gauge_bg", "honor/honor_gauge_bar", levels, allLevels);
    add(bar, {.at = {middle - 110 - bar->width() / 2, y}});
    add(Label::create(format("%d / %d", levels, allLevels), {.size = 24, .bold = true, .outline = 2}),
        {.at = {middle, y}, .anchor = {1, 0.5f}});
    Node* plate = add(Sprite::frame("honor/title_bg"), {.at = {middle + 10, y}, .anchor = {0, 0.5f}});
    constexpr float left = 73;
    std::string name = worn ? Title::getMyEqTitleName(worn->honor, worn->honorLevel) : text("notExist");
    plate->add(fitted(text("honorTitle"), {.size = 18, .bold = true}, 60), {.at = {35, plate->height() / 2}});
    plate->add(fitted(name, {.size = 18, .bold = true}, plate->width() - left - 12),
               {.at = {left, plate->height() / 2}, .anchor = {0, 0.5f}});
}

// --- one honor --------------------------------------------------------------------------------------------

// Its boxes keep to themselves where the editions of fewer dragons have no use for them.
static bool isToCome(int honor) {
    constexpr int missing[] = {3, 18, 23, 24};
    return Market::current().isSmall && std::ranges::count(missing, honor);
}

// In a row; of more than three, two stand above the others.
static void addLevels(Node* box, int level) {
    int above = level > 3 ? 2 : 0;
    for (int i = 0; i < level; ++i) {
        float place = static_cast<float>(i < above ? i : i - above);
        box->add(Sprite::frame("common/class1_1"),
                 {.at = i < above ? Point{29 + 22 * place, 32} : Point{20 + 22 * place, 15}});
    }
}

static Node* honorBox(const Honor& honor, const char* category, int place) {
    Node* box = Sprite::frame("honor/honor_box");
    bool isOpen = !isToCome(honor.no);
    std::string name = isOpen ? text(format("honor%d", honor.no)) : "";
    std::string comment = isOpen ? text(format("honorComment%d", honor.no)) : "";
    std::string title = isOpen && honor.level ? Title::getMyEqTitleName(honor.no, honor.level) : "";

    constexpr float x = 139, room = 118;  // beside the badge
    box->add(Sprite::frame(honor.level ? format("honor/badge_%s%d", category, place)
                                       : format("honor/badge_back%d", place)),
             {.at = {40, 58}});
    box->add(fitted(name, {.size = 17, .bold = true}, box->width() - 20), {.at = {box->width() / 2, 106}});
    box->add(Label::create(
                 comment, {.size = 12, .color = black, .box = {room, 46}, .vertical = VerticalAlign::Center}),
             {.at = {x, 49}});
    int goal = honor.goals[static_cast<size_t>(std::min(honor.level, 4))];
    int percent = goal ? static_cast<int>(int64_t{honor.count} * 100 / goal) : 0;
    box->add(gauge("honor/honor_gauge_bar2", percent, 100), {.at = {x, 82}});
    box->add(Label::create(honor.level == 5 && percent > 100 ? "MAX" : format("%d%%", percent),
                           {.size = 18, .bold = true, .outline = 2}),
             {.at = {x, 82}});
    box->add(fitted(title.empty() ? "-" : title, {.size = 15, .bold = true, .color = black}, room),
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
    constexpr int columns = 3;
    float center = cell->width() / 2;
    Node* head = cell->add(Sprite::frame(format("language/icon_%s", icon)),
                           {.at = {35, cell->height() - 3}, .anchor = {0, 1}});
    cell->add(Sprite::frame(format("honor/line_%s", icon)), {.at = {center, head->getBoundingBox().y - 4}});
    for (int place = 0; place < perCategory; ++place) {
        Node* box = honorBox(*honors[category * perCategory + place], badge, place + 1);
        constexpr float apart = 13, below = 10;
        Size step{box->width() + (cell->width() - columns * box->width()) / (columns + 1),
                  box->height() + apart};
        Point top{center, 2 * step.height + below - apart / 2};
        cell->add(box, {.at = top + GridTable::placeOf(place, columns, step)});
    }
}
