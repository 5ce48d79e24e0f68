#pragma once

#include "Classes/Common/Buttons.h"
#include "engine/scene/scene.h"

// The frame that a window has.
enum class PopupType { Plain, ThinTitle, ThickTitle, Main, None };

// A window: stands in the middle of the screen above the node that opens it, dims what is behind, and keeps
// the touches and the back key from everything else until it closes. Its place is that of its middle.
//
//     bool HealPopup::init(int tag) {
//         if (!setUp(PopupType::Main, {460, 300})) return false;
//         setTitle("healTitle");
//         addButtons(button("heal", [this] { onClickHeal(); }), cancelButton(this));
//         return true;
//     }
//
// The back key does what the window's own way out does: its exit, or else the last of its buttons. A window
// that may not close yet calls setBackKeyEnabled(false).
class Popup : public Layer {
public:
    static constexpr Color night{58, 55, 102};    // of the title bars that the maker's windows have
    static constexpr Color shade{4, 3, 70, 200};  // of what lies along an upper edge: on paper, the same

    static constexpr int z = 1000;

    static Popup* create(PopupType type = PopupType::Plain, Size size = Director::designSize,
                         Color titleColor = orange) {
        return make<Popup>(type, size, titleColor);
    }
    bool init(PopupType type, Size size, Color titleColor) { return setUp(type, size, titleColor); }

    void setIsBlockBg(bool on) { isBlockBg = on; }  // off: what is behind it isn't dimmed
    virtual void show(Node* parent, bool animated = true);
    virtual void hide();  // a second call does nothing
    bool isClosing() const { return closing; }
    void setOnClosed(std::function<void()> to) { onClosed = std::move(to); }

    void setContentSize(Size to) override;
    void setVisible(bool on) override;  // with the ground that it dims
    void setTitleNode(Node* title);     // on the title bar
    void onBackKey() override;

    static bool hasPopupChild(const Node* node);

protected:
    static constexpr Color red{205, 45, 45};  // of warnings and notes

    // What every window's init calls first.
    bool setUp(PopupType type, Size size = Director::designSize, Color titleColor = orange);
    void setTitle(std::string_view key, float size = 24);
    void setMakerTitle();  // the maker's name, at the left end of the title bar

    // A row of buttons at the lower edge.
    template<class... Items> Menu* addButtons(Items*... items) { return addRow({items...}); }
    // A picture to tap that closes the window, by default through hide().
    MenuItem* addExit(std::string_view frame, Point at, std::function<void()> onTap = {});
    void setCloser(MenuItem* button) { closer = button; }  // what the back key presses

    // Texts below each other. The window becomes as high as they, what is to stand below them and the buttons
    // need; gives the height at which the room below them begins.
    struct Words {
        std::string text;
        TextStyle style;
    };
    float addWords(float width, const std::vector<Words>& texts, float below = 0);

    Ref<NineSlice> background, titleBar;
    Color dimColor = black;  // of what is behind it

private:
    Menu* addRow(std::vector<MenuItem*> items);

    Ref<ColorLayer> dimLayer;
    Ref<MenuItem> closer;
    std::function<void()> onClosed;
    bool isBlockBg = true;
    bool isAnimated = false;
    bool closing = false;
};

// A window that fills the screen, in a coloured frame with a close button at its corner.
class Popup2 : public Popup {
public:
    static Popup2* create(int color) { return make<Popup2>(color); }
    bool init(int color) { return setUp(color); }
    void setContentSize(Size to) override;

protected:
    bool setUp(int color);  // the game has 1, 2 and 6

    Ref<MenuItem> closeButton;
};

// "Cancel": closes the window.
MenuItemRounded* cancelButton(Popup* window);
