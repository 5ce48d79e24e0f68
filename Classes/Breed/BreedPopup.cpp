#include "Classes/Breed/BreedPopup.h"

#include "Classes/Breed/BreedSuccessPopup.h"
#include "Classes/Breed/Breeding.h"
#include "Classes/Common/Alert.h"
#include "Classes/Common/Pictures/DragonPictures.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Manager/CSVManager.h"
#include "Classes/Manager/Util.h"
#include "Classes/Model/Dragon/Breed.h"
#include "Classes/Model/Player/Honor.h"
#include "Classes/Model/Player/UserStatus.h"
#include "Classes/Session/LoginManager.h"
#include "Classes/Session/Request.h"
#include "engine/base/clock.h"
#include "engine/base/events.h"

static const Window window{"BreedPopup", [] { return BreedPopup::create(); }};

bool BreedPopup::init() {
    if (!setUp(PopupType::ThinTitle, {600, 320}, {102, 37, 0})) return false;
    breed = getDragonBreed();
    if (!breed) setAnchor({0.5f, 0.41f});  // leaves room for the strip
    addFrame();

    menu = add(Menu::of(), {.at = {0, 0}, .z = 1});
    addSlot(0);
    addSlot(1);
    Point middle = getContentSize().middle();
    Node* timer = add(Sprite::frame("breed/box_timer"), {.at = middle - Point{0, 70}});
    TextStyle style{.bold = true, .color = black};
    countdown = timer->add(Label::create(breed ? "?" : Util::hoursLeft(10800), style),
                           {.at = timer->getContentSize().middle() + Point{13, 0}});
    addExit("common/exit_4", {width() - 15, height() - 15});
    addTips();
    if (!breed) {
        menu->add(MenuItemCustom::create("language/bt_breed", [this] { onClickBreed(); }), {.at = middle});
        createScrollMenu(0);
        return true;
    }
    MenuItem* now = menu->add(MenuItemCustom::create("language/bt_breed2", [this] { onClickBreedDirect(); }),
                              {.at = middle});
    priceLabel = now->add(Label::create("?", {.bold = true}), {.at = {now->width() / 2 + 10, 22}});
    setParent(0, Dragon::getMyDragonByTag(breed->firstTag));
    setParent(1, Dragon::getMyDragonByTag(breed->secondTag));
    every(1, [this] { BreedTime(); });
    return true;
}

void BreedPopup::addFrame() {
    float middle = width() / 2;
    add(Sprite::frame("common/ribbon"), {.at = {middle, height() - 20}});
    add(Sprite::frame("breed/breed_heart"), {.at = {middle, height() + 26}});
    add(Sprite::frame("breed/txt_breeding"), {.at = {middle, height() - 7}});
}

// Good to know, one thing at a time.
void BreedPopup::addTips() {
    static constexpr std::array tips{"breedMsg4", "breedMsg5", "breedMsg6", "breedMsg7"};
    Point middle{width() / 2, 23};
    add(NineSlice::frame("scale9/pop_black", {}, {550, 25}), {.at = middle});
    Label* shown = add(Label::create(text(tips[0]), {.size = 15}), {.at = middle});
    for (int step : {-1, 1}) {
        auto turn = [this, shown, step] {
            constexpr int count = tips.size();
            tip = (tip + step + count) % count;
            shown->setText(text(tips[static_cast<size_t>(tip)]));
        };
        menu->add(MenuItemCustom::create("common/quickitem_arrow", turn),
                  {.at = middle + Point{255.0f * static_cast<float>(step), 0},
                   .rotation = 90.0f * static_cast<float>(step)});
    }
}

// --- the parents --------------------------------------------------------------------------------------

void BreedPopup::addSlot(int slot) {
    MenuItem* button = MenuItemCustom::create("common/dragon_bg", [=, this] { onClickDragoBtn(slot); });
    float side = slot ? 1 : -1, half = button->width() / 2;
    menu->add(button, {.at = getContentSize().middle() + Point{side * (half + 70), -6}});
    button->setEnabled(!breed);
    button->add(Sprite::frame("common/dragonname_bg"), {.at = {half, button->height()}, .z = 1});
    button->add(Sprite::frame("breed/breed_deco"), {.at = {half, 0}, .z = 1});
    slots[static_cast<size_t>(slot)].button = button;
    setParent(slot, nullptr);
}

void BreedPopup::setParent(int index, Dragon* parent) {
    Slot& slot = slots[static_cast<size_t>(index)];
    slot.parent = parent;
    if (slot.name) slot.name->remove();
    if (slot.figure) slot.figure->remove();
    slot.figure = nullptr;
    std::string name = parent ? parent->getName() : text(index ? "breedDragon2" : "breedDragon1");
    Point middle = slot.button->getContentSize().middle();
    slot.name = slot.button->add(fitted(name, {.size = 18, .bold = true, .color = black}, 140),
                                 {.at = {middle.x, slot.button->height()}, .z = 2});
    if (!parent) return;
    Point offset = getSpriteTeamPadding(*parent) * (parent->getCapsule() < 1 ? 2 : 1);
    slot.figure = slot.button->add(getDragonSpine(*parent), {.at = middle + offset, .scale = 0.7f});
    if (slot.figure && index == 0) slot.figure->setScaleX(-0.7f);  // they look at each other
}

// The dragons that can be chosen for a slot.
void BreedPopup::createScrollMenu(int slot) {
    if (strip) strip->remove();
    stripSlot = slot;
    strip = add(Node::create(), {.at = {width() / 2, -53}});
    strip->add(NineSlice::frame("scale9/quickitem_bg", {16, 16, 2, 2}, {width(), 95}));
    auto candidates = slot ? breeding::secondParents(*slots[0].parent) : breeding::firstParents();
    if (candidates.empty()) {
        strip->add(Label::create(text("breedErrorMsg3")));
        return;
    }
    for (float side : {-1, 1})
        strip->add(Sprite::frame("common/arrow"),
                   {.at = {side * (width() / 2 - 20), 0}, .rotation = 90 * side});
    auto addCell = [=, this](Node* cell, int index) {
        const Dragon* dragon = candidates[static_cast<size_t>(index)];
        const Dragon* chosen = slots[static_cast<size_t>(slot)].parent;
        Point middle = cell->getContentSize().middle();
        Sprite* portrait = cell->add(getThumbnailSprite(*dragon), {.at = middle, .scale = 0.85f});
        if (chosen && chosen->getTag() == dragon->getTag())
            portrait->add(Sprite::frame("cave/dragon_select"), {.at = portrait->getContentSize().middle()});
    };
    auto choose = [=, this](int index) {
        setParent(slot, candidates[static_cast<size_t>(index)]);
        list->reload();
    };
    Size view{width() - 70, 95};
    list = TableView::create(view, {.count = [count = static_cast<int>(candidates.size())] { return count; },
                                    .size = {95, 0},
                                    .cell = addCell,
                                    .tapped = choose,
                                    .direction = Scroll::Horizontal});
    strip->add(list, {.at = {-view.width / 2, -view.height / 2}});
    strip->run(sequence(moveBy(0.2, {0, -10}), moveBy(0.2, {0, 10})));
}

// Another first parent may be of the second one's element, so that is chosen anew.
void BreedPopup::onClickDragoBtn(int slot) {
    if (slot == stripSlot || !slots[0].parent) return;
    if (slot == 0) setParent(1, nullptr);
    createScrollMenu(slot);
}

// --- the beginning ------------------------------------------------------------------------------------

void BreedPopup::onClickBreed() {
    const Dragon *first = slots[0].parent, *second = slots[1].parent;
    if (!first || !second) return;
    ask(text("breedMsg1", first->getName(), second->getName()), whileAlive(this, [this] {
            request(this, "dragon_breed/breed_time.php", {},
                    [this](const Reply& reply) { ResponseTime(reply); });
        }));
}

void BreedPopup::ResponseTime(const Reply& reply) {
    constexpr int breedHonor = 23;
    const Dragon &first = *slots[0].parent, &second = *slots[1].parent;
    int64_t time = reply.big("time");
    if (!reply.integer("result") || !time) return notice("networkError2");
    if (!updateDragonBreed(first.getTag(), second.getTag(), time, breeding::drawSpecial(first, second)))
        return notice("systemError");
    hide();
    Honor::earn(breedHonor);
}

// --- while it is running ------------------------------------------------------------------------------

void BreedPopup::BreedTime() {
    int64_t left = breeding::left(*breed);
    countdown->setText(Util::hoursLeft(left));
    if (left < 0) return;
    price = breeding::priceFor(left);
    priceLabel->setText(std::to_string(price));
}

void BreedPopup::onClickBreedDirect() {
    if (price == 0) return;
    if (breeding::left(*breed) < 0) {  // the egg is there, for nothing
        hide();
        events::tell("dragon_nest_tapped");
        return;
    }
    auto nameOf = [](const Slot& slot) { return slot.parent ? slot.parent->getName() : ""; };
    ask(text("breedMsg2", nameOf(slots[0]), nameOf(slots[1]), static_cast<int>(price)),
        whileAlive(this, [this] {
            request(this, breeding::checkPath, breeding::checkParams(*breed),
                    [this](const Reply& reply) { ResponseTimeCheck(reply); });
        }));
}

void BreedPopup::ResponseTimeCheck(const Reply& reply) {
    bool isRunning =
        reply.integer("result") == -1 && Clock::seconds() - reply.big("time") >= breeding::tolerance;
    if (!isRunning) {
        notice("breedTimeError");
    } else if (UserStatus::getCash() < price) {
        notice("cardTradeErrorMsg1");
    } else if (BreedSuccessPopup::finish(price)) {
        hide();
        LoginManager::save();
    }
}
