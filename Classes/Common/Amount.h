#pragma once

// How many of something the player wants: from the least to the most, in steps. Beyond either end it stays
// there, or begins from the other.
struct Amount {
    int value = 1, least = 1, most = 99, step = 1;
    bool wraps = false;

    // False when it stays as it is.
    bool change(int steps) {
        int before = value, next = value + steps * step;
        if (next > most) next = wraps ? least : most;
        else if (next < least) next = wraps ? most : least;
        value = next < least ? least : next;  // of nothing that can be had, too
        return value != before;
    }
};
