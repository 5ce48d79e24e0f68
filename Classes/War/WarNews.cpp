#include "Classes/War/WarNews.h"

#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/WarRequest.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Item/Reward.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Model/World/WarManager.h"

#include <algorithm>
#include <utility>

static const Window killed{"WarKilledUsersPopup", [] {
                               WarManager::getInstance()->killedUsers = {{3, 120000, "Rian", 2, 7, 258},
                                                                         {40, 90000, "Sol", 5, 9, 256},
                                                                         {0, 0, "", 4, -254, 259}};
                               return WarKilledUsersPopup::create();
                           }};
static const Window dummy{"WarDummyResultPopup", [] { return WarDummyResultPopup::create({2, 1}); }};

using Killed = WarManager::KilledUser;

static std::string nameOf(int no) { return Reward{Reward::Item, no}.name(); }

static void addKilled(Node* cell, const Killed& one) {
    bool isPlayer = one.userNo >= 0;
    std::string field = text(WarManager::nameOf(one.fieldNo));
    std::string words = isPlayer ? text("killInfoLabel", one.nick, field, nameOf(one.itemNo))
                                 : text("killInfoLabel2", nameOf(-one.userNo), field, nameOf(one.itemNo));
    constexpr Point left{0, 0.5f};
    TextStyle style{.bold = true, .color = black};
    Node* badge = isPlayer ? getRankImg(one.point, one.position) : nullptr;
    float before = badge ? badge->width() + 10 : 0, most = cell->width() - before;
    Point at{(most - std::min(most, Label::measure(words, style).width)) / 2, cell->height() / 2};
    if (badge) cell->add(badge, {.at = at, .anchor = left});
    cell->add(fitted(words, style, most), {.at = at + Point{before, 0}, .anchor = left});
}

bool WarKilledUsersPopup::init() {
    constexpr float row = 34, wide = 700, above = 75, below = 70;
    constexpr size_t most = 7;
    std::vector<Killed> all = std::exchange(WarManager::getInstance()->killedUsers, {});
    auto rows = static_cast<float>(std::clamp<size_t>(all.size(), 1, most));
    if (!setUp(PopupType::Plain, {wide, 220 + 30 * rows})) return false;
    Size list{wide - 40, row * rows};
    float free = height() - above - below - list.height;
    auto players = std::ranges::count_if(all, [](const Killed& one) { return one.userNo >= 0; });
    add(Label::create(text("usersKilled", players), {.size = 20, .color = black}),
        {.at = {width() / 2, height() - 50}});
    auto fill = [all](Node* cell, int index) { addKilled(cell, all[static_cast<size_t>(index)]); };
    add(TableView::create(list, {.count = [count = static_cast<int>(all.size())] { return count; },
                                 .size = {0, row},
                                 .cell = fill}),
        {.at = {20, below + free / 2}});
    addButtons(button("ok", [this] {
        askWar(this, "war/killed_result_saw.php", {}, [this](const Reply&) { hide(); },
               {.wanted = Wanted::AnyReply});
    }));
    return true;
}

bool WarDummyResultPopup::init(WarDummyResult result) {
    if (!setUp(PopupType::Plain, {420, 230})) return false;
    struct Line {
        const char* key;
        int value;
    };
    float y = 174;
    for (auto [key, value] : {Line{"bombDestroyed", result.bombs}, Line{"trapDestroyed", result.traps},
                              Line{"warrankingPointEarned", result.points()}}) {
        add(Label::create(text(key, value), {.size = 20, .color = black}), {.at = {width() / 2, y}});
        y -= 36;
    }
    addButtons(button("ok", [this] {
        Params params{{"warPoint", std::to_string(WarManager::getWarPoint())}, warRecord("userData")};
        askWar(this, "war/dummy_result_saw.php", std::move(params), [this](const Reply&) { hide(); },
               {.wanted = Wanted::AnyReply});
    }));
    return true;
}
