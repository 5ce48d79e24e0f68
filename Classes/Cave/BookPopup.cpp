#include "Classes/Cave/BookPopup.h"

#include "Classes/Common/GridTable.h"
#include "Classes/Common/NewMark.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Model/Dragon/DragonBook.h"
#include "Classes/Model/Player/Quest.h"
#include "engine/base/text.h"
#include "engine/draw/render_texture.h"

#include <utility>

static const Window window{"BookPopup", [] { return BookPopup::create(); }};
static const Window detailWindow{"BookDetailPopup",
                                 [](int dragon) { return BookDetailPopup::create(dragon ? dragon : 1, 4); }};

static constexpr int columns = 9;
static constexpr Size spacing{80, 80};
static constexpr float headHeight = 88, pageGap = 12;
static constexpr int specialPage = 6;

bool BookPopup::init(const DragonBook* friends) {
    if (!setUp(2)) return false;
    isOwn = !friends;
    book = friends ? *friends : getDragonsForBook();
    addScore();
    for (int page = 0; page < std::ssize(book); ++page) {
        rows.push_back({page});
        int lines = std::max(1, (static_cast<int>(book[page].size()) + columns - 1) / columns);
        for (int line = 0; line < lines; ++line) rows.push_back({page, line, line == lines - 1});
    }
    auto sizeAt = [this](int index) {
        const Row& row = rows[index];
        return Size{0, row.line < 0 ? headHeight : spacing.height + (row.isLast ? pageGap : 0)};
    };
    setList(TableView::create(listSize(), {.count = [this] { return static_cast<int>(rows.size()); },
                                           .sizeAt = sizeAt,
                                           .cell = [this](Node* cell, int index) { addRow(cell, index); },
                                           .inset = 40}));
    return true;
}

void BookPopup::addScore() {
    int score = 0, most = 0;
    for (auto& page : book)
        for (const Dragon* dragon : page) score += getBookStage(*dragon), most += getLastBookStage(*dragon);
    add(Sprite::frame("added/book"), {.at = onBand(40), .z = 1});
    constexpr float figures = 400;
    Sprite* bar = gauge("honor/honor_gauge_bg", "honor/honor_gauge_bar", score, most);
    add(bar, {.at = onBand(figures - 110 - bar->width() / 2), .z = 1});
    add(Label::create(format("%d/%d", score, most), {.size = 25}), {.at = onBand(figures), .z = 1});
    if (!isOwn) return;
    struct Goal {
        int from;
        const char* mission;
    };
    constexpr Goal goals[] = {{208, "BC2"}, {132, "BC"}, {777, "DBC"}};
    for (auto [from, mission] : goals)
        if (score >= from) (void)Quest::updateQuestStatus(mission);
}

void BookPopup::addRow(Node* cell, int index) {
    auto [page, line, isLast] = rows[index];
    if (line < 0) return addHead(cell, page);
    const auto& dragons = book[page];
    Menu* menu = cell->add(Menu::of(), {.at = {0, 0}});
    int first = line * columns, end = std::min(first + columns, static_cast<int>(dragons.size()));
    for (int i = first; i < end; ++i)
        menu->add(entry(*dragons[i]), {.at = Point{cell->width() / 2, cell->height()} +
                                             GridTable::placeOf(i - first, columns, spacing)});
    if (isLast && page != specialPage)
        cell->add(Sprite::frame(format("book/elemental_line%d", page + 1)),
                  {.at = {cell->width() / 2, 0}, .anchor = {0.5f, 0}, .scale = 0.95f});
}

void BookPopup::addHead(Node* cell, int page) {
    float top = cell->height();
    cell->add(Sprite::frame("common/elemental_bot"), {.at = {50, top - 68}});
    cell->add(Sprite::frame(format("common/elemen_%d", page + 1)), {.at = {50, top - 45}});
    std::string key =
        page == specialPage
            ? "specialType"
            : format("d_type_%s", Dragon::convertDragonTypeToStr(static_cast<DragonType>(page + 1)));
    cell->add(Label::create(text(key), {.size = 22,
                                        .bold = true,
                                        .color = TextColor::brown,
                                        .outline = 2,
                                        .outlineColor = TextColor::paper}),
              {.at = {82, top - 48}, .anchor = {0, 0.5f}});
}

MenuItem* BookPopup::entry(const Dragon& dragon) {
    std::string newKey = format("newDragon%d", dragon.getNo());
    int stage = getBookStage(dragon);
    auto open = [=, this, no = dragon.getNo()](MenuItem* entry) {
        if (isOwn) clearNewMark(entry, newKey);
        BookDetailPopup::create(no, stage)->show(this);
    };
    MenuItem* entry = MenuItemCustom::of(getThumbnailSprite(dragon), open);
    entry->setScale(0.83f);
    entry->add(Sprite::frame("book/item_s_number"),
               {.at = {entry->width(), 0}, .anchor = {1, 0}, .scale = 1.2f});
    entry->add(Label::create(format("%d/%d", stage, getLastBookStage(dragon)), {.size = 23, .bold = true}),
               {.at = {entry->width() - 10, 2}, .anchor = {1, 0}});
    if (isOwn) addNewMark(entry, newKey, entry->getContentSize().middle() + Point{-30, 30});
    return entry;
}

// --- one species ------------------------------------------------------------------------------------------

static constexpr Point figurePlace{546, 270};

bool BookDetailPopup::init(int no, int stage) {
    if (!setUp(PopupType::None)) return false;
    dragonNo = no, reached = stage;
    Ref<Dragon> dragon = Dragon::getDragon(no);
    if (!dragon) return false;
    Node* sheet = add(Sprite::frame("book/detail_bg"), {.at = getContentSize().middle()});
    Rect around = sheet->getBoundingBox();
    addExit("common/exit_2", {around.right() - 30, around.top() - 10});

    add(Sprite::frame(format("common/elemen_%d", static_cast<int>(dragon->getType()))), {.at = {165, 370}});
    add(fitted(dragon->getName(), {.size = 20, .bold = true, .color = black}, 170), {.at = {275, 365}});
    add(Label::create(dragon->getComment(),
                      {.size = 17, .color = black, .box = {235, 220}, .align = Align::Left}),
        {.at = {252, 210}});
    addForms();
    showForm(reached ? reached : 4);
    return true;
}

Dragon* BookDetailPopup::inForm(int stage) const {
    struct Form {
        int level, capsule;
    };
    constexpr Form forms[] = {{0, 0}, {9, 0}, {19, 0}, {29, 0}, {30, 1}, {30, 2}};
    Dragon* dragon = Dragon::getDragon(dragonNo);
    auto [level, capsule] = forms[stage - 1];
    dragon->setLevel(level);
    dragon->setCapsule(capsule);
    return dragon;
}

void BookDetailPopup::addForms() {
    constexpr float step = 54;
    constexpr Size view{243, 55};
    int last = getLastBookStage(*inForm(1));
    Menu* forms = Menu::of();
    forms->setContentSize({static_cast<float>(last) * step + 12, view.height});
    for (int stage = 1; stage <= last; ++stage) {
        Sprite* portrait = getThumbnailSprite(*inForm(stage), true, false, stage <= reached);
        forms->add(MenuItemCustom::of(portrait, [this, stage] { showForm(stage); }),
                   {.at = {34 + step * static_cast<float>(stage - 1), view.height / 2}, .scale = 0.54f});
    }
    add(ScrollView::create(view, forms, Scroll::Horizontal), {.at = {426, 100}});
}

// Drawn in one piece: where its parts lie over each other, it isn't darker.
static Node* shadowOf(Node* figure) {
    figure->setColor(unmet);
    RenderTexture* shadow = RenderTexture::create(Director::designSize);
    shadow->paint(figure);
    shadow->setPosition(shadow->getContentSize().middle());
    shadow->setOpacity(unmet.a);
    return shadow;
}

void BookDetailPopup::showForm(int stage) {
    constexpr int egg = 1;
    if (figure) std::exchange(figure, nullptr)->remove();
    Dragon* dragon = inForm(stage);
    Node* form =
        stage == egg ? static_cast<Node*>(Sprite::frame(getEggPicture(dragonNo))) : getDragonSpine(*dragon);
    if (!form) return;
    form->setPosition(figurePlace + getSpriteTeamPadding(*dragon));
    form->setScale(stage == egg ? 1 : 0.7f);
    figure = add(stage > reached ? shadowOf(form) : form);
}
