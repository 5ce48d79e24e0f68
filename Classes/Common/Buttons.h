#pragma once

#include "engine/draw/label.h"
#include "engine/draw/sprite.h"
#include "engine/ui/menu.h"

// A picture to tap: clicks, and grows a little while the finger is on it.
class MenuItemCustom : public MenuItem {
public:
    static MenuItemCustom* create(std::string_view frame, OnTap onTap = {}) {
        return make<MenuItemCustom>(Sprite::frame(frame), std::move(onTap));
    }
    static MenuItemCustom* of(Node* picture, OnTap onTap = {}) {
        return make<MenuItemCustom>(picture, std::move(onTap));
    }

    void visit(Renderer& renderer, const Affine& parentToScreen, Tint tint) override;

protected:
    void onPressed() override;
    void onFired() override;
};

// The looks of a text button. The last four are the guild's own.
enum class ButtonColor {
    Go,
    Blue,
    Blue2,
    Cancel,
    Style4,
    Style5,
    Red,
    Red2,
    Style8,
    Guild,
    GuildSmall,
    Guild8,
    Guild6
};

// A text on a coloured frame, as wide as it needs. The text may have an outline.
class MenuItemRounded : public MenuItemCustom {
public:
    static constexpr Size smallest{122, 40};

    static MenuItemRounded* create(std::string_view text, ButtonColor color, OnTap onTap = {},
                                   float outline = 0, Color outlineColor = black) {
        return make<MenuItemRounded>(text, color, std::move(onTap), outline, outlineColor);
    }
    bool init(std::string_view text, ButtonColor color, OnTap onTap, float outline, Color outlineColor);

    void setColor(ButtonColor to);
    using MenuItemCustom::setColor;
    void setLabelText(std::string_view text);
    void setContentSize(Size to) override;

    // A mark for the owner's use, as tabs need one.
    bool getSelected() const { return selected; }
    void setSelected() { selected = !selected; }

private:
    Ref<Label> label;
    Ref<NineSlice> background;
    bool selected = true;
};

// The buttons that most windows have: the text of a key, and what a tap does.
MenuItemRounded* button(std::string_view key, OnTap onTap, ButtonColor color = ButtonColor::Go);
