#include "Classes/Temple/TempleEggPiecePopup.h"

#include "Classes/Common/Alert.h"
#include "Classes/Common/Items/PrizePopup.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/TabGroup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/JsonText.h"
#include "Classes/Manager/Reason.h"
#include "Classes/Manager/ScreenHooks.h"
#include "Classes/Model/Dragon/Dragon.h"
#include "Classes/Model/Item/Item.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Session/Exchange.h"
#include "Classes/Session/Request.h"
#include "Classes/Temple/TempleAnimationManager.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

#include <algorithm>
#include <cmath>

static const Window window{"TempleEggPiecePopup", [] { return TempleEggPiecePopup::create(); }};

static constexpr Point middle{400, 290};  // of the picture; the eggs lie below it
static constexpr size_t mostCodes = 27;
static constexpr int dragons[] = {153, 151, 152, 149, 154, 150};  // that the eggs hold
enum Page { Info, Code };

bool TempleEggPiecePopup::init() {
    if (!setUp(PopupType::None)) return false;
    Sprite* ground = add(Sprite::frame("darov/pop_egg_collect"), {.at = middle, .z = -1});
    auto tab = [](const char* name) {
        auto look = [name](const char* picture) {
            Sprite* back = Sprite::frame(picture);
            Point seen = back->getContentSize().middle() + Point{4, 0};  // the window covers the rest
            back->add(Label::create(name, {.size = 14, .bold = true}), {.at = seen});
            return back;
        };
        return Tab{look("darov/tab_egg_down"), look("darov/tab_egg_on")};
    };
    constexpr Point below{0, -98};
    Point corner = middle + ground->getContentSize().middle();
    tabs = add(TabGroup::create({tab("INFO"), tab("CODE")}, below, [this](int to) { changeTab(to); }),
               {.at = {corner.x + 18, middle.y + 30}, .z = -2});
    addExit("common/exit_2", corner - Point{6, 6});
    tabs->choose(Info);
    return true;
}

void TempleEggPiecePopup::changeTab(int tab) {
    constexpr double sorting = 3;
    double left = codesSorted - Clock::now();
    if (tab == Code && left > 0) {
        noticeText(text("eggPiece_delay", static_cast<int>(std::ceil(left))));
        return tabs->choose(Info);
    }
    if (page) page->remove();
    page = add(Node::create(), {.at = {0, 0}});
    part = nullptr;
    if (tab == Info) return showEggs();
    codesSorted = Clock::now() + sorting;
    showCodes();
}

// A place for a piece, by its upper left corner.
static Rect addSlot(Node* page, Point corner) {
    return page->add(Sprite::frame("darov/box_item_use"), {.at = corner, .anchor = {0, 1}})->getBoundingBox();
}

static Sprite* pictureOf(int egg, int piece) {
    return Sprite::file(format("item/large/%d.png", EggPiece::itemNo(egg, piece)));
}

// --- the eggs ---------------------------------------------------------------------------------------------

static Point eggPlace(int egg) { return {middle.x + 105 * (static_cast<float>(egg) - 3.5f), 53}; }

void TempleEggPiecePopup::showEggs() {
    page->add(Sprite::frame("darov/box_egg_list"), {.at = {middle.x, 0}, .anchor = {0.5f, 0}});
    Menu* menu = page->add(Menu::of(), {.at = {0, 0}});
    for (int kind = 1; kind <= std::ssize(dragons); ++kind)
        menu->add(MenuItemCustom::create(format("darov/egg%d", kind), [this, kind] { onClickEgg(kind); }),
                  {.at = eggPlace(kind), .scale = 0.65f});
    onClickEgg(egg);
}

void TempleEggPiecePopup::onClickEgg(int kind) {
    egg = kind;
    if (part) part->remove();
    part = page->add(Node::create(), {.at = {0, 0}});
    part->add(Sprite::frame("darov/trade_select"), {.at = eggPlace(egg), .scale = 0.91f});
    bool isComplete = true;
    for (int piece = 1; piece <= 5; ++piece) isComplete = isComplete && Item::loadEggPiece(egg, piece) > 0;
    addEgg(isComplete);
    addPieces();
    MenuItem* combine = button(
        "eggCombine", [this] { onClickCombineBtn(); }, isComplete ? ButtonColor::Go : ButtonColor::Cancel);
    combine->setEnabled(isComplete);
    part->add(Menu::of(), {.at = {0, 0}})->add(combine, {.at = {215, 190}});
}

void TempleEggPiecePopup::addEgg(bool isComplete) {
    auto pictures = TempleEgg::getCheckEggInfo(egg, isComplete);
    Sprite* mark = part->add(Sprite::frame(pictures.mark), {.at = {middle.x, height()}, .anchor = {0.5f, 1}});
    part->add(Sprite::frame(pictures.element), {.at = {115, 335}});
    Dragon* dragon = Dragon::getDragon(dragons[egg - 1]);
    part->add(fitted(dragon ? dragon->getName() : "", {.size = 20, .bold = true, .color = black}, 400),
              {.at = {middle.x, height() - mark->height() - 14}});
    Sprite* shell = part->add(Sprite::frame(pictures.egg), {.at = {140, 295}, .anchor = {0, 0.5f}});
    static constexpr Point places[] = {{0, 0}, {-26, 36}, {27, 37}, {-26, -36}, {26, -36}};
    for (int piece = 1; !isComplete && piece <= 5; ++piece)
        if (Item::loadEggPiece(egg, piece) > 0)
            shell->add(pictureOf(egg, piece),
                       {.at = shell->getContentSize().middle() + places[piece - 1], .scale = 0.5f});

    Sprite* box = part->add(Sprite::frame("darov/box_egg_text"), {.at = {330, 365}, .anchor = {0, 1}});
    std::string words = dragon ? dragon->getComment() : "";
    words = words.substr(0, words.find('|'));
    box->add(Label::create(words,
                           {.size = 14, .color = black, .box = {box->width() - 20, 0}, .align = Align::Left}),
             {.at = box->getContentSize().middle()});
}

// Where the stories and the modes leave pieces.
static std::string placeOf(int egg, int piece) {
    switch (piece) {
    case 1: return text("darov_eggplace_8_1");
    case 2: return text(format("darov_eggplace_%d", egg));
    case 3: return text(format("darov_eggplace_%d_1", egg));
    case 4: return text("darov_eggplace_7");
    default: return text("darov_eggplace_8");
    }
}

void TempleEggPiecePopup::addPieces() {
    Menu* menu = part->add(Menu::of(), {.at = {0, 0}, .z = 1});
    constexpr Color ground{234, 212, 162};  // of a slot
    Point corner{330, 245};
    for (int piece = 1; piece <= 5; ++piece) {
        Rect slot = addSlot(part, corner);
        Point at = slot.middle();
        corner.x = slot.right() + 9;
        int count = Item::loadEggPiece(egg, piece);
        auto tapped = [this, piece, count, below = Point{at.x, slot.y}] {
            if (count > 0) onMakePieceCode(piece);
            else onDisplayGetPiece(piece, below);
        };
        MenuItem* picture = menu->add(MenuItemCustom::of(pictureOf(egg, piece), tapped), {.at = at});
        picture->setScale(50 / picture->height());
        picture->setOpacity(count > 0 ? 255 : 40);
        float side = piece == 3 || piece == 4 ? -1 : 1;  // the one that the piece leaves free
        part->add(
            Label::create(std::to_string(count),
                          {.size = 15, .bold = true, .color = black, .outline = 2, .outlineColor = ground}),
            {.at = at + Point{side * 22, -23}, .anchor = {(side + 1) / 2, 0}, .z = 2});
    }
}

// Until the next tap, wherever that is.
void TempleEggPiecePopup::onDisplayGetPiece(int piece, Point below) {
    Label* words = Label::create(text("darov_eggplace_inst", placeOf(egg, piece)),
                                 {.size = 15, .bold = true, .color = black});
    Node* hint = part->add(Node::create(), {.at = {0, 0}, .z = 5});
    Node* box =
        hint->add(NineSlice::frame("scale9/pop_gray", {16, 16, 12, 12}, words->getContentSize() * 1.4f),
                  {.at = below, .anchor = {0.5f, 1}});
    box->add(words, {.at = box->getContentSize().middle()});
    hint->add(Menu::of(), {.at = {0, 0}})
        ->add(MenuItem::area(getContentSize(), [hint] { hint->remove(); }),
              {.at = getContentSize().middle()});
}

// For a piece, a code that a friend can enter.
static const Exchange pieceCode{
    "egg piece code",
    {.path = "temple/temple_updateEggPieceCode.php",
     .judge =
         [](const Reply& reply) { return reply.text("cardCode").empty() ? Exchange::Waits : Exchange::Done; },
     .receive =
         [](Exchange::End& end) {
             return Item::insertEggPieceCode(end.asked.integer("eggNo"), end.asked.integer("pieceNo"),
                                             end.reply.text("cardCode"));
         },
     .words = [](const Exchange::End&) { return text("eggPieceCodeReady"); }}};

// For the five pieces, their egg.
static const Exchange wholeEgg{
    "egg of pieces",
    {.path = "temple/temple_combineEggPiece.php",
     .judge =
         [](const Reply& reply) {
             int dragon = reply.integer("eggNo");
             return dragon < 0 ? Exchange::Refused : dragon ? Exchange::Done : Exchange::Waits;
         },
     .receive =
         [](Exchange::End& end) {
             end.gain = {{Reward::Egg, end.reply.integer("eggNo")}};
             return true;
         },
     .showsHonor = true}};

void TempleEggPiecePopup::onMakePieceCode(int piece) {
    if (TempleEgg::loadEggPieceCode().size() >= mostCodes) return notice("combine_cannotmake");
    auto made = [this](const Exchange::End& end) {
        if (end.answer != Exchange::Done) return tabs->choose(Info);
        auto flash = TempleAnimationManager::create(AnimationType::Code);
        flash->setOnClosed(whileAlive(this, [this] { tabs->choose(Info); }));
        flash->show(this);
    };
    ask(text("eggPieceCode"), whileAlive(this, [=, this, kind = egg] {
            pieceCode.begin(this,
                            {.price = {{Reward::EggPiece, EggPiece::itemNo(kind, piece)}},
                             .form = {{"eggNo", std::to_string(kind)}, {"pieceNo", std::to_string(piece)}}},
                            made);
        }));
}

void TempleEggPiecePopup::onClickCombineBtn() {
    auto combined = [this, kind = egg](const Exchange::End& end) {
        if (end.answer == Exchange::Refused) notice("networkError4");
        if (end.answer != Exchange::Done) return tabs->choose(Info);
        auto honor = [isRaised = end.raisedHonor] {
            if (isRaised) screenHooks.honorReached(Honor::ofEggs);
        };
        auto tell = [=, this, gain = end.gain] {
            tabs->choose(Info);
            showPrizes(gain, text("combine_getEgg", Dragon::getDragon(gain[0].no)->getName()), honor);
        };
        Sprite* whole = Sprite::frame(TempleEgg::getCheckEggInfo(kind, true).egg);
        auto effect = TempleAnimationManager::create(AnimationType::Combine, whole);
        effect->setOnClosed(whileAlive(this, tell));
        effect->show(this);
    };
    ask(text("combine_yes"), whileAlive(this, [=, this, kind = egg] {
            Reason reason("알조각 조합");
            std::vector<Reward> pieces;
            for (int piece = 1; piece <= 5; ++piece)
                pieces.push_back({Reward::EggPiece, EggPiece::itemNo(kind, piece)});
            wholeEgg.begin(this, {.price = pieces, .form = {{"eggNo", std::to_string(kind)}}}, combined);
        }));
}

// --- the codes --------------------------------------------------------------------------------------------

static std::string codeData(const std::vector<Ref<TempleEgg>>& codes) {
    JsonText json;
    json.open('{').key("EGG_CODE").open('[');
    for (const TempleEgg* code : codes) json.string(code->code);
    return json.close(']').close('}').take();
}

// They are there at once; the server only tells which of them are used.
void TempleEggPiecePopup::showCodes() {
    codes = TempleEgg::loadEggPieceCode();
    chosen = 0;
    fillCodes();
    if (codes.empty()) return;
    auto mark = [this](const Reply& reply) {
        used.clear();
        for (size_t i = 0; i < std::min(codes.size(), reply.size()); ++i)
            if (reply[i].flag("used")) used.push_back(codes[i]->code);
        fillCodes();
    };
    request(page, "temple/temple_checkEggCode.php", {{"codeData", codeData(codes)}}, mark);
}

void TempleEggPiecePopup::fillCodes() {
    constexpr size_t columns = 9;
    page->removeChildren();
    Menu* menu = page->add(Menu::of(), {.at = {0, 0}, .z = 1});
    constexpr Point first{120, 390};
    Point corner = first;
    for (size_t i = 0; i < mostCodes; ++i) {
        Rect slot = addSlot(page, corner);
        Point at = slot.middle();
        corner.x = slot.right() + 7;
        if (i % columns == columns - 1) corner = {first.x, slot.y - 10};
        if (i >= codes.size()) continue;
        const TempleEgg& code = *codes[i];
        MenuItem* picture =
            menu->add(MenuItemCustom::of(pictureOf(code.egg, code.piece), [this, i] { onClickPieceBtn(i); }),
                      {.at = at});
        picture->setScale(50 / picture->height());
        if (std::ranges::count(used, code.code)) picture->setColor(black);
        if (code.tag == chosen)
            page->add(Sprite::frame("darov/trade_select"), {.at = at, .z = 2, .scale = 0.84f});
    }
    constexpr float y = 160;
    page->add(Label::create(text("combine_code"), {.size = 20, .bold = true, .color = black}),
              {.at = {220, y}});
    Sprite* box = page->add(Sprite::frame("darov/box_code"), {.at = {395, y}});
    codeText = box->add(Label::create("", {.size = 15, .bold = true, .color = black}),
                        {.at = box->getContentSize().middle()});
    menu->add(MenuItemCustom::create("darov/btn_delete2", [this] { onClickRemoveBtn(); }), {.at = {555, y}});
}

void TempleEggPiecePopup::onClickPieceBtn(size_t index) {
    Ref<TempleEgg> code = codes[index];
    chosen = code->tag;
    fillCodes();
    std::string groups;
    for (size_t i = 0; i < code->code.size(); i += 4) groups += (i ? "-" : "") + code->code.substr(i, 4);
    codeText->setText(std::ranges::count(used, code->code) ? text("combine_use") : groups);
}

void TempleEggPiecePopup::onClickRemoveBtn() {
    if (!chosen) return notice("eggPiece_select");
    ask(text("combine_delete"), whileAlive(this, [this] {
            if (!TempleEgg::deleteEggPiece(chosen)) return notice("systemError");
            notice("eggPiece_delete");
            showCodes();
        }));
}
