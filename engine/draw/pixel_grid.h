#pragma once

#include "engine/base/geometry.h"
#include "engine/draw/renderer.h"

#include <cmath>

// Puts what rests on whole pixels, where it is sharpest. What moves stays where it is, and so moves evenly.
class PixelGrid {
public:
    // How the node is to be drawn this time, given where it is.
    Affine place(const Renderer& renderer, const Affine& toScreen) {
        resting = !isDrawn || toScreen == last;
        isDrawn = true;
        last = toScreen;
        if (!resting || toScreen.b != 0 || toScreen.c != 0) return toScreen;
        Size pixels = renderer.pixelsPerUnit();
        Affine whole = toScreen;
        whole.tx = std::round(whole.tx * pixels.width) / pixels.width;
        whole.ty = std::round(whole.ty * pixels.height) / pixels.height;
        return whole;
    }
    bool isResting() const { return resting; }

private:
    Affine last;
    bool isDrawn = false, resting = false;
};
