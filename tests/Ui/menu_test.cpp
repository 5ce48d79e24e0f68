/*
 * Presses menu items with a simulated finger and checks what fires, in which order, and what is
 * left when a tap changes the menu. `Button` logs its press, release and firing, while plain areas
 * made by `spot` only count or run a closure. Several tests go through a table of cases and build
 * a new window for each, so that one change can't reach the next case. The later tests check
 * layout, pictures and toggles on the nodes themselves.
 */
#include "engine/ui/menu.h"

#include "tests/Ui/player.h"

namespace {

using Log = std::vector<std::string>;

// A button that grows under the finger and says what happens to it.
class Button : public MenuItem {
public:
    static Button* create(Size size, Log& log, OnTap onTap) {
        return make<Button>(size, log, std::move(onTap));
    }
    bool init(Size size, Log& to, OnTap tap) {
        // Only a pointer is kept, so the log must outlive the button.
        log = &to;
        if (!MenuItem::init(nullptr, std::move(tap))) return false;
        // There is no picture to take a size from, and an item without a size couldn't be hit.
        setContentSize(size);
        return true;
    }

protected:
    void onPressed() override { log->push_back("pressed"), setScale(1.1f); }
    void onReleased() override { log->push_back("released"), setScale(1); }
    void onFired() override {
        log->push_back("fired");
        // This runs the tap, so "fired" is logged before it. Nothing may follow that uses the
        // button, since the tap may take it away.
        MenuItem::onFired();
    }

private:
    Log* log = nullptr;
};

class MenuTest : public Player {
protected:
    MenuItem* spot(Point at, OnTap onTap) {
        // Each spot gets its own menu, added without a place, so that `at` is a place on the
        // screen.
        Menu* menu = screen->add(Menu::of());
        return menu->add(MenuItem::area({100, 50}, std::move(onTap)), {.at = at});
    }
    OnTap count() {
        return [this] { ++taps; };
    }
    int taps = 0;
    Log log;
};

TEST_F(MenuTest, FiresWhenTheFingerLiftsOnWhatItPressed) {
    Menu* menu = screen->add(Menu::of(Button::create({100, 50}, log, [this] { log.push_back("tap"); })),
                             {.at = {200, 100}});
    // Places count from the menu, so this one lies at 400, 100 on the screen.
    menu->add(MenuItem::area({100, 50}, count()), {.at = {200, 0}});
    tap({210, 110});
    EXPECT_EQ(log, (Log{"pressed", "released", "fired", "tap"}));

    // Off it, onto a neighbour that isn't pressed, back again, and off once more.
    log.clear();
    down({200, 100});
    // The finger is now on the neighbour. A press belongs to the item it began on, so the
    // neighbour neither shows it nor fires, while coming back presses the first one again.
    move({400, 100});
    move({410, 100});
    move({200, 100});
    move({400, 100});
    up({400, 100});
    EXPECT_EQ(log, (Log{"pressed", "released", "pressed", "released"}));
    EXPECT_EQ(taps, 0);

    log.clear();
    down({200, 100});
    // A cancelled touch releases the item but doesn't fire it, even with the finger still on it.
    Director::get().touchCancelled();
    EXPECT_EQ(log, (Log{"pressed", "released"}));
}

TEST_F(MenuTest, OnlyWhatCanBeSeenAndDoneIsHit) {
    struct {
        const char* what;
        std::function<void(MenuItem*)> change;
    } cases[] = {
        {"hidden", [](MenuItem* item) { item->setVisible(false); }},
        {"below something hidden", [](MenuItem* item) { item->getParent()->getParent()->setVisible(false); }},
        {"disabled", [](MenuItem* item) { item->setEnabled(false); }},
        {"in a disabled menu",
         [](MenuItem* item) { static_cast<Menu*>(item->getParent())->setEnabled(false); }},
        {"menu switched off",
         [](MenuItem* item) { static_cast<Menu*>(item->getParent())->setTouchEnabled(false); }},
        {"without a tap", [](MenuItem* item) { item->setOnTap(nullptr); }},
        {"not yet grown", [](MenuItem* item) { item->setScale(0); }},
    };
    // The first tap proves that the item can be hit at all; without it the second check would also
    // pass for an item in the wrong place. A scale of 0 is a case of its own, because no place on
    // the screen can be turned back into one within the item.
    for (auto& [what, change] : cases) {
        Layer* window = screen->add(Layer::create());
        MenuItem* item = window->add(Menu::of())->add(MenuItem::area({100, 50}, count()), {.at = {300, 200}});
        taps = 0;
        tap({300, 200});
        EXPECT_EQ(taps, 1) << what;
        change(item);
        tap({300, 200});
        EXPECT_EQ(taps, 1) << what;
        window->remove();
    }
}

TEST_F(MenuTest, ThePressEndsWhenTheItemCanNoLongerBeTapped) {
    MenuItem* item = spot({300, 200}, count());
    down({300, 200});
    item->setEnabled(false);
    // Whether the item is enabled counts at the lift too, not only at the press.
    up({300, 200});
    EXPECT_EQ(taps, 0);
    item->setEnabled(true);

    // Its window closes under the finger, and is shown again.
    Ref<Node> menu = item->getParent();
    down({300, 200});
    menu->remove();
    up({300, 200});
    EXPECT_EQ(taps, 0);
    // Leaving the tree ends the press, so the item comes back unpressed and takes a new tap.
    EXPECT_FALSE(item->isPressed());
    screen->add(menu.get());
    tap({300, 200});
    EXPECT_EQ(taps, 1);
}

TEST_F(MenuTest, WhatFiresMayTakeItselfAndItsWindowAway) {
    struct {
        const char* what;
        std::function<void(MenuItem*)> close;
    } cases[] = {
        {"item", [](MenuItem* item) { item->remove(); }},
        {"menu", [](MenuItem* item) { item->getParent()->remove(); }},
        {"window", [](MenuItem* item) { item->getParent()->getParent()->remove(); }},
        {"its own tap", [](MenuItem* item) { item->setOnTap(nullptr); }},
        {"scene", [](MenuItem*) { Director::get().replace(Scene::of(Layer::create())); }},
    };
    // "scene" has to stay last: it replaces the scene that `screen` belongs to, and a window added
    // after that wouldn't be seen.
    for (auto& [what, close] : cases) {
        std::string told;
        Layer* window = screen->add(Layer::create());
        // The text is the closure's own: it must outlive what the closure takes away.
        auto tell = [&told, close = close, name = std::string(what)](MenuItem* item) {
            // `close` was copied into the closure as well, so both it and `name` depend on the
            // closure staying alive while it runs, even when the item has dropped its tap.
            close(item);
            // Lets go of removed objects now, within the tap, and not at the end of the frame.
            // That is the hardest moment for the code that called the tap.
            endFrameObjects();
            told = name;
        };
        WeakRef<MenuItem> item =
            window->add(Menu::of())->add(MenuItem::area({100, 50}, tell), {.at = {300, 200}});
        tap({300, 200});
        frame();
        EXPECT_EQ(told, what);
    }
}

TEST_F(MenuTest, TheItemInFrontIsHit) {
    std::string hit;
    auto say = [&](const char* name) { return [&hit, name] { hit = name; }; };
    Menu* menu = screen->add(Menu::of());
    menu->add(MenuItem::area({800, 480}, say("whole screen")), {.at = {400, 240}});
    // Added later, so it lies in front of the item that fills the screen.
    menu->add(MenuItem::area({50, 50}, say("exit")), {.at = {700, 400}});
    Menu* first = screen->add(Menu::of(MenuItem::area({50, 50}, say("first"))), {.at = {100, 100}, .z = -1});
    tap({700, 400});
    EXPECT_EQ(hit, "exit");
    tap({100, 100});
    // The small item's menu has a z of -1 and lies behind, although it was added last.
    EXPECT_EQ(hit, "whole screen");
    // A lower number is asked first, whatever lies in front.
    first->setTouchPriority(-129);
    tap({100, 100});
    EXPECT_EQ(hit, "first");
}

TEST_F(MenuTest, RowsAndColumnsLieAboutTheMenusPlace) {
    auto item = [](float width, float height) { return MenuItem::area({width, height}); };
    MenuItem *a = item(100, 40), *b = item(50, 40), *c = item(100, 40);
    // The anchor must not shift the item: rows and columns are set by the edges.
    c->setAnchor({1, 1});
    Menu* menu = Menu::of(a, b, c);
    menu->alignRow(5);
    // 100 + 50 + 100 and two gaps of 5 make 260, so the row starts at -130.
    EXPECT_EQ(a->getBoundingBox(), (Rect{-130, -20, 100, 40}));
    EXPECT_EQ(b->getBoundingBox(), (Rect{-25, -20, 50, 40}));
    EXPECT_EQ(c->getBoundingBox(), (Rect{30, -20, 100, 40}));
    menu->alignColumn(20);
    // Three heights of 40 and two gaps of 20 make 160. The column starts at 80 and goes down, so
    // the first item's lower edge is at 40.
    EXPECT_EQ(a->getBoundingBox(), (Rect{-50, 40, 100, 40}));
    EXPECT_EQ(c->getBoundingBox(), (Rect{-50, -80, 100, 40}));

    // Only items without places are set in a row by themselves.
    MenuItem *left = item(100, 40), *right = item(100, 40);
    Menu::of(left, right);
    // The row's own gap is 10: 210 in all, from -105 to 105, with the right item's middle at 55.
    EXPECT_EQ(right->getPosition(), (Point{55, 0}));
    // One item with a place is enough for the menu to leave the places alone.
    right->setPosition({7, 8});
    Menu::of(left, right);
    EXPECT_EQ(right->getPosition(), (Point{7, 8}));
}

TEST_F(MenuTest, PicturesFollowTheStateAndStayBelowWhatLiesOnThem) {
    auto picture = [](float width) {
        Node* node = Node::create();
        node->setContentSize({width, 40});
        return node;
    };
    Node *normal = picture(100), *chosen = picture(100);
    normal->setScale(-2, 0.5f);  // mirrored
    MenuItem* tab = MenuItem::of(normal, count());
    // The size takes the picture's scale without its sign: 100 * 2 by 40 * 0.5.
    EXPECT_EQ(tab->getContentSize(), (Size{200, 20}));
    tab->setDisabledPicture(chosen);
    Node* text = tab->add(Node::create());
    screen->add(Menu::of(tab), {.at = {300, 200}});

    EXPECT_TRUE(normal->isVisible() && !chosen->isVisible());
    tap({300, 200});
    tab->setEnabled(false);
    EXPECT_TRUE(!normal->isVisible() && chosen->isVisible());

    Node* other = picture(60);
    tab->setEnabled(true);
    tab->setPicture(other);
    // The new picture goes in below the text, which would otherwise be covered.
    EXPECT_EQ(tab->children().back(), text);
    EXPECT_EQ(normal->getParent(), nullptr);
    // The item has taken the new size of 60 by 40, and the picture lies at its middle.
    EXPECT_EQ(other->getPosition(), (Point{30, 20}));
    tab->setPicture(nullptr);  // a picture that doesn't exist
    // The item can still be hit without a picture, which makes this the second tap counted.
    tap({300, 200});
    EXPECT_EQ(taps, 2);
}

TEST_F(MenuTest, ToggleHasChangedWhenItsTapIsTold) {
    std::vector<bool> told;
    MenuToggle* toggle = nullptr;
    Node *off = Node::create(), *on = Node::create();
    off->setContentSize({78, 54});
    on->setContentSize({78, 54});
    // `toggle` is captured by reference because it is set only when `of` returns.
    toggle = MenuToggle::of(off, on, [&] { told.push_back(toggle->isOn()); });
    screen->add(Menu::of(toggle), {.at = {300, 200}});
    tap({300, 200});
    EXPECT_EQ(toggle->getPicture(), on);
    tap({300, 200});
    toggle->setOn(true);  // tells nobody
    toggle->fire();
    toggle->setEnabled(false);
    toggle->fire();
    // The two taps tell true and false. After the silent `setOn`, `fire` turns it off again and
    // tells false. The disabled toggle neither turns nor tells.
    EXPECT_EQ(told, (std::vector<bool>{true, false, false}));
}

TEST_F(MenuTest, TapsMayAskForTheirItemAndOutliveTheirOwner) {
    int tag = 0;
    Ref<Node> owner = Node::create();
    MenuItem* item =
        spot({300, 200}, whileAlive(owner.get(), [&](MenuItem* tapped) { tag = tapped->getTag(); }));
    MenuItem* plain = spot({300, 100}, whileAlive(owner.get(), [&] { ++tag; }));
    item->setTag(7);
    item->fire();
    plain->fire();
    // The first tap sets the tag to 7 and the second adds 1.
    EXPECT_EQ(tag, 8);
    owner = nullptr;
    // Objects may be held until a frame ends, so one passes before the owner counts as gone. After
    // that the tap does nothing, though the item still has it.
    frame();
    item->fire();
    EXPECT_EQ(tag, 8);
}

}  // namespace
