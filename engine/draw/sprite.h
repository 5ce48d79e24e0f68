#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/texture.h"
#include "engine/scene/node.h"

class RenderTexture;

// A picture. One that is missing is logged, and shows nothing; who wants to know whether it is there asks
// sheets::find.
class Sprite : public Node {
public:
    static Sprite* frame(std::string_view name);  // "cave/bag", on a sheet
    static Sprite* file(std::string_view name);   // a picture of its own
    static Sprite* of(Texture* texture) { return make<Sprite>(texture ? Frame::whole(texture) : Frame{}); }
    static Sprite* part(Texture* texture, Rect pixels) { return make<Sprite>(Frame::part(texture, pixels)); }
    bool init(const Frame& frame);

    bool setFrame(std::string_view name);  // false, and no change, when there is none
    void setFrame(const Frame& frame);
    const Frame& getFrame() const { return picture; }
    Texture* getTexture() const { return picture.texture; }

    void setFlip(bool x, bool y) { flipX = x, flipY = y; }
    void setBlend(Blend to) { blend = to; }

    // Its outline: the picture in one colour, wider by so much on all sides. It lies behind one that is
    // placed by its lower left corner.
    RenderTexture* createStroke(float width, Color tint) const;

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;
    Affine flipped(const Affine& toScreen) const;

    Frame picture;
    bool flipX = false, flipY = false;
    Blend blend = Blend::Normal;
};

// A picture whose corners keep their size while the middle stretches to any size.
class NineSlice : public Node {
public:
    // `cap` is the part that stretches, in pixels from the picture's upper left corner; none: the middle
    // third.
    static NineSlice* frame(std::string_view name, Rect cap = {}, Size size = {});
    static NineSlice* file(std::string_view name, Rect cap = {}, Size size = {});
    static NineSlice* of(Texture* texture, Rect cap = {}, Size size = {});
    bool init(const Frame& frame, Rect cap, Size size);  // no size: the picture's own

    void setBlend(Blend to) { blend = to; }

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    Frame picture;
    Rect cap;
    Blend blend = Blend::Normal;
};

// Shows pictures one after the other: all names given, or "cave/fire%d" from a first to a last number.
TimedPtr animate(std::vector<std::string> frames, double secondsEach, bool backToFirst = false);
TimedPtr animate(const char* numbered, int first, int last, double secondsEach, bool backToFirst = false);
TimedPtr animate(Texture* texture, std::vector<Rect> parts, double secondsEach);
