#pragma once

#include "Classes/Common/Buttons.h"

// The frame that a window has.
enum class PopupType { Plain, ThinTitle, ThickTitle, Main, None };

// A window: stands in the middle of the screen above the node that opens it, and keeps the touches and the
// back key from everything else until it closes. Its place is that of its middle.
//
//     bool HealPopup::init(int tag) {
//         if (!setUp(PopupType::Main, orange)) return false;
//         setContentSize({460, 300});
//         setTitle("healTitle");
//         add(Menu::of(button("heal", [this] { onClickHeal(); }), cancelButton(this)), {.at = {230, 45}});
//         return true;
//     }
class Popup : public Layer {
public:
    static constexpr Color night{58, 55, 102};  // of the title bars that the maker's windows have

    static constexpr int z = 1000;

    static Popup* create(PopupType type = PopupType::Plain, Color titleColor = orange) {
        return make<Popup>(type, titleColor);
    }
    bool init(PopupType type, Color titleColor) { return setUp(type, titleColor); }

    void setIsBlockBg(bool on) { isBlockBg = on; }  // dims all behind it
    virtual void show(Node* parent, bool animated = true);
    virtual void hide();  // a second call does nothing
    bool isClosing() const { return closing; }
    void setOnClosed(std::function<void()> to) { onClosed = std::move(to); }

    void setContentSize(Size to) override;
    void setTitleNode(Node* title);  // on the title bar
    void onBackKey() override { hide(); }

    static bool hasPopupChild(const Node* node);

protected:
    static constexpr Color red{205, 45, 45};  // of notes and warnings

    virtual bool setUp(PopupType type, Color titleColor);  // what every window's init calls first
    void setTitle(std::string_view key, float size = 24);
    void setMakerTitle();  // the maker's name, at the left end of the title bar

    Ref<NineSlice> background, titleBar;

private:
    Ref<ColorLayer> dimLayer;
    std::function<void()> onClosed;
    bool isBlockBg = false;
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
    using Popup::setUp;
    virtual bool setUp(int color);  // the game has 1, 2 and 6

    Ref<MenuItemCustom> closeButton;
};
