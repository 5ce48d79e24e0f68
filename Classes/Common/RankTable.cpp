#include "Classes/Common/RankTable.h"

#include "Classes/Common/Pictures/RankPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Player/UserStatus.h"

#include <algorithm>

static constexpr Size list{770, 297};
static constexpr Point listAt{15, 70};
static constexpr float rowHeight = 33, ownY = 53;

bool RankTable::setUp(Look its) {
    if (!Popup::setUp(PopupType::None)) return false;
    look = std::move(its);
    Point top{width() / 2, height()};
    add(Sprite::file(look.ground), {.at = getContentSize().middle()});
    add(Sprite::frame(look.top), {.at = top, .anchor = {0.5f, 1}});
    title = add(Sprite::frame(look.title), {.at = top - Point{0, look.titleBelow}, .anchor = {0.5f, 1}});
    add(Sprite::frame(look.panel), {.at = getContentSize().middle() - Point{0, 25}, .z = 1});
    if (look.header) add(Sprite::frame(look.header), {.at = top - Point{0, 78}, .anchor = {0.5f, 1}, .z = 1});
    if (look.note)
        add(fitted(text(look.note), {.size = 20, .bold = true, .outline = 1}, width() - 20),
            {.at = {10, 3}, .anchor = {0, 0}, .z = 1});
    if (look.help) {
        auto help = [name = look.help] { Screens::openWindow(name); };
        add(Menu::of(MenuItemCustom::create("colosseum/bt_ranking_help", help)),
            {.at = {width() / 2 + 160, height() - 52}, .z = 2});
    }
    addExit(look.exit, {width() - 32, height() - 32});
    return true;
}

std::function<Node*()> RankTable::badge(int points, int rank) {
    return [=] { return getRankImg(points, rank); };
}

std::string RankTable::record(int wins, int losses) {
    return std::to_string(wins) + text("win") + " " + std::to_string(losses) + text("lose");
}

void RankTable::showPages(std::vector<Page> its, int first) {
    constexpr float left = 40;
    pages = std::move(its);
    if (tabs) tabs->remove();
    std::vector<Tab> items;
    Size size;
    for (const Page& page : pages) {
        auto picture = [&](const char* frame) {
            Sprite* tab = Sprite::frame(frame);
            tab->add(fitted(page.caption, {.size = 20, .bold = true}, tab->width() - 12),
                     {.at = tab->getContentSize().middle()});
            size = tab->getContentSize();
            return tab;
        };
        Node* usual = picture("colosseum/ranking_tab_off");
        items.push_back({usual, picture("colosseum/ranking_tab_on")});
    }
    float middle = left + size.width * static_cast<float>(items.size()) / 2;
    tabs = add(TabGroup::create(std::move(items), size.width, [this](int page) { showPage(page); }),
               {.at = {middle, height() - 46 - size.height / 2}});
    tabs->choose(first);
}

void RankTable::showPage(int index) {
    const Page& page = pages.at(static_cast<size_t>(index));
    title->setFrame(page.title ? page.title : look.title);
    if (table) table->remove();
    if (ownLine) ownLine->remove();
    auto addRow = [this, &page](Node* row, int place) {
        if (place % 2 == 0)
            row->add(ColorLayer::create(look.stripe, row->getContentSize()), {.at = {0, 0}, .z = -1});
        const Line& line = page.lines[static_cast<size_t>(place)];
        addLine(row, line, listAt.x);
        row->add(PictureLabel::create(line.place, "fonts/win_number.fnt"),
                 {.at = {39, rowHeight / 2}, .anchor = {0.5f, 0.5f}, .scale = 0.5f});
    };
    table = add(TableView::create(list, {.count = [&page] { return static_cast<int>(page.lines.size()); },
                                         .size = {0, rowHeight},
                                         .cell = addRow}),
                {.at = listAt, .z = 2});
    ownLine = add(Node::create(), {.at = {0, ownY - rowHeight / 2}, .z = 2});
    if (page.own) {
        addLine(ownLine, *page.own, 0);
        ownLine->add(fitted(page.own->place, {.size = 17}, 60), {.at = {60, rowHeight / 2}});
    }
    if (page.lines.empty()) ownLine->add(emptyList("nothing", white), {.at = {width() / 2, 190}});
}

void RankTable::addLine(Node* row, const Line& line, float shift) {
    constexpr float y = rowHeight / 2, nameX = 160, gap = 10;
    float nameEnd = list.width;
    for (size_t i = 0; i < line.values.size() && i < look.columns.size(); ++i) {
        Label* value = row->add(Label::create(line.values[i]),
                                {.at = {look.columns[i] - shift, y}, .anchor = {1, 0.5f}});
        nameEnd = std::min(nameEnd, look.columns[i] - value->width() - gap);
    }
    if (line.badge) row->add(line.badge(), {.at = {120 - shift, y}, .anchor = {0.5f, 0.5f}});
    row->add(fitted(line.name, {.size = 20, .bold = true}, nameEnd - nameX),
             {.at = {nameX - shift, y}, .anchor = {0, 0.5f}});
}
