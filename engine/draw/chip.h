#pragma once

#include "engine/draw/canvas.h"

#include <memory>

// The graphics chip: the only place that draws with OpenGL ES.
class Chip {
public:
    Chip();
    ~Chip();

    int draw(Canvas& canvas);  // what is waiting there; returns the number of calls it took
    void readScreen(int width, int height, uint8_t* rgba);
    void surfaceLost();

private:
    struct Program;
    Program& program(bool isCoverage, bool hasThreshold);  // made when first needed
    void bind(Canvas& canvas);
    void apply(const Batch& batch, const Batch* before, const Canvas& canvas);

    std::unique_ptr<Program> programs[2][2];
    unsigned cornerBuffer = 0, indexBuffer = 0;
};
