#pragma once

#include "engine/draw/sprite.h"

// Shows a part of a picture: a bar of life points, a clock.
class ProgressBar : public Sprite {
public:
    enum Fill {
        FromLeft,
        FromRight,
        FromMiddleSideways,
        FromBottom,
        FromTop,
        FromMiddleUpAndDown,
        Clockwise,
        CounterClockwise
    };

    static ProgressBar* frame(std::string_view name, Fill fill = FromLeft);
    static ProgressBar* of(const Frame& picture, Fill fill = FromLeft) {
        return make<ProgressBar>(picture, fill);
    }
    bool init(const Frame& picture, Fill fill);

    void setPercentage(float to);  // 0 to 100; 0 at first
    float getPercentage() const { return percentage; }

protected:
    void draw(Renderer& renderer, const Affine& toScreen, Color shade) override;

private:
    void drawRound(Renderer& renderer, const Affine& toScreen, Color shade);

    Fill fill = FromLeft;
    float percentage = 0;
};

// Moves a bar's percentage.
TimedPtr progressTo(double seconds, float from, float to);
