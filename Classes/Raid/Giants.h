#pragma once

// How lists and windows show the giants of raids.
struct GiantLook {
    int monster;
    int figure;         // the monster that it looks like
    int element;        // 1 to 6, of its icon
    const char* icon;   // in the list
    float scale, x, y;  // of its figure, from the usual place

    static const GiantLook& of(int monster);  // unknown ones look like the last
};
