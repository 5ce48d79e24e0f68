#pragma once

#include "Classes/Common/Amount.h"
#include "Classes/Common/Buttons.h"
#include "engine/draw/clip.h"
#include "engine/ui/progress.h"
#include "engine/ui/tableview.h"

class Dragon;

// Small pieces that several windows are made of.

// A text in one line, set smaller where its place is too narrow for it.
Label* fitted(std::string_view text, const TextStyle& style, float width);
void setFitted(Label* label, std::string_view text, float width);

// What an empty list shows: somebody who sleeps, and a text that says why, to be read on any ground.
Node* emptyList(std::string_view key, Color color = white);
Node* emptyListText(std::string_view words, Color color = white);

// A pale dragon that sleeps on paper with nothing on it; null where there is no room for it.
Sprite* paperMark(float room);

// A picture's form in black: darkens what has that form.
Sprite* shadeOf(std::string_view frame, int opacity = 150);

// A bar in its frame, filled as far as the value is of the whole.
Sprite* gauge(std::string_view frame, std::string_view fill, int value, int whole);
// The same for a bar without a frame: what isn't filled yet lies in its shade.
Sprite* gauge(std::string_view fill, int value, int whole);

// On paper: what is usual, the paper's own for outlines on pictures, and a fighter's strength and defence.
namespace TextColor {
constexpr Color brown{45, 10, 0}, paper{255, 244, 220}, att{0, 121, 43}, def{0, 66, 141};
}

// A strength and what is added to it: "19+(8)". What is taken from it leaves one number.
std::string withBonus(int own, int bonus);

// How many there are of a thing, or something else as short: the plate at the lower right corner of its box.
Sprite* countPlate(std::string_view text);

// A card, as large as it is drawn at this scale.
Node* cardPicture(int no, float scale);

// The player's gold.
Sprite* goldBox();

// The round badge with a dragon's level.
Sprite* levelBadge(int level, std::string_view frame = "worldmap/lv");

// A framed column with a list in it, and arrows that tell that it goes on.
Node* listColumn(ScrollView* list);

// The thin mark beside a list that tells which part of it is in view. Follows by itself.
class TableScrollBar : public Node {
public:
    static TableScrollBar* create(NineSlice* thumb, ScrollView* list) {
        return make<TableScrollBar>(thumb, list);
    }
    bool init(NineSlice* thumb, ScrollView* list);
    void update();

private:
    Ref<NineSlice> thumb;
    WeakRef<ScrollView> list;
};

// A dragon's experience, with its figures.
class ExpBar : public Node {
public:
    static constexpr int fullGrown = 40;  // the level from which on there is nothing to learn

    static ExpBar* create() { return make<ExpBar>(); }
    bool init();
    void setExp(const Dragon& dragon);
    void setExp(int exp, int needed);

private:
    Ref<ProgressBar> bar;
    Ref<Label> text;
};

// A number between minus and plus.
class AmountControl : public Node {
public:
    using Changed = std::function<void(int value, int tag)>;
    static AmountControl* create(Changed changed, Amount amount) {
        return make<AmountControl>(std::move(changed), amount);
    }
    bool init(Changed changed, Amount amount);
    int getValue() const { return amount.value; }

private:
    void change(int steps);

    Ref<PictureLabel> number;
    Changed changed;
    Amount amount;
};

// A scroll that unrolls to both sides. What is added to paper() shows on it.
class ParchmentPaper : public Node {
public:
    static ParchmentPaper* create(double seconds) { return make<ParchmentPaper>(seconds); }
    bool init(double seconds);
    void open();  // both do nothing while it moves
    void close();
    bool isMoving() const { return moving; }
    bool isOpen() const { return opened; }
    Node* paper() const { return window; }

private:
    void roll(double seconds, bool opening);

    Ref<MaskNode> window;
    Ref<Sprite> leftRoller, rightRoller;
    double seconds = 0;
    bool moving = false, opened = false;
};

// Darkens the screen but for some lit places, to lead the player to a control. Either only what is lit can be
// touched, or a touch there ends it.
class FocusLayer : public ColorLayer {
public:
    static FocusLayer* create(Point middle, Size size, float scale = 1, float degrees = 0) {
        return make<FocusLayer>(middle, size, scale, degrees);
    }
    bool init(Point middle, Size size, float scale, float degrees);
    void addRect(Point middle, Size size, float scale = 1, float degrees = 0);
    void enableTouch(bool throughHoles) { passThrough = throughHoles; }
    bool onTouchBegan(const Touch& touch) override;

private:
    std::vector<Rect> holes;
    bool passThrough = true;
};
