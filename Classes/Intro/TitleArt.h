#pragma once

#include "engine/scene/node.h"

// The picture of the title with its music, the logo, the version and who made the game. Seasons and store
// editions have their own.
class TitleArt : public Node {
public:
    struct Season {
        bool christmas = false, newYear = false;

        static Season now();  // as the last master data had it
        bool operator==(const Season&) const = default;
    };

    static TitleArt* create() { return make<TitleArt>(); }
    bool init();
    Season getSeason() const { return season; }

private:
    void addPicture(const char* file);
    void addPartnersDragon();

    Season season;
};
