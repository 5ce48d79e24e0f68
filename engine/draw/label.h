#pragma once

#include "engine/scene/node.h"

#include <string>
#include <string_view>

enum class Align { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

// How a text is set.
struct TextStyle {
    float size = 20;
    bool bold = false;
    Color color = white;
    Size box{};  // the text wraps at its width; height 0: as high as the text; width 0: no wrapping
    Align align = Align::Center;
    VerticalAlign vertical = VerticalAlign::Top;
    float outline = 0;  // its width
    Color outlineColor = black;
    bool isTyped = false;  // by somebody right now: no line changes when the next one begins
};

// A text in the device's font. Its size is known as soon as the text is. What stands between "&lt;red&gt;"
// and "&lt;/red&gt;" has that colour.
class Label : public Node {
public:
    static Label* create(std::string_view text, const TextStyle& style = {}) {
        return make<Label>(text, style);
    }
    bool init(std::string_view text, const TextStyle& style);
    Label();
    ~Label() override;

    virtual void setText(std::string_view to);
    const std::string& getText() const { return text; }
    void setStyle(const TextStyle& to);
    const TextStyle& getStyle() const { return style; }
    void setColor(Color to) override;  // the style's; the outline keeps its own

    // Shows the first characters only, each where it stands in the whole text: for texts that are typed out.
    void setShownCharacters(size_t count);

    Point end() const { return textEnd; }  // of the last line, at half its height: where a caret stands

    static Size measure(std::string_view text, const TextStyle& style);

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    struct Lines;
    void layOut();

    std::string text;
    TextStyle style;
    Point textEnd;
    std::unique_ptr<Lines> lines;
};

// A text set from the pictures of a bitmap font ("fonts/level.fnt"). It is as wide as its longest line; words
// that are wider than the wrap width stay whole.
class PictureLabel : public Node {
public:
    static PictureLabel* create(std::string_view text, std::string_view font, float wrapWidth = 0,
                                Align align = Align::Left) {
        return make<PictureLabel>(text, font, wrapWidth, align);
    }
    bool init(std::string_view text, std::string_view font, float wrapWidth, Align align);
    PictureLabel();
    ~PictureLabel() override;

    void setText(std::string_view to);
    const std::string& getText() const { return text; }

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    struct Font;
    struct Lines;
    void layOut();

    std::string text;
    std::unique_ptr<Lines> lines;
    float wrapWidth = 0;
    Align align = Align::Left;
};
