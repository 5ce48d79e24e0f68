#pragma once

// Species that are looks of one dragon share pictures, and mostly a page of the collection book.
struct DragonFold {
    int first;     // with it go
    int from, to;  // these
    int page;      // with the number of another of them; 0: each has its own
    int picture;   // the species whose pictures they all have
};
inline constexpr DragonFold dragonFolds[] = {
    {109, 125, 128, 149, 125}, {110, 129, 132, 150, 129}, {111, 133, 136, 151, 133},
    {112, 137, 140, 152, 137}, {113, 141, 144, 153, 141}, {114, 145, 148, 154, 145},
    {217, 231, 233, 234, 217}, {218, 235, 237, 238, 218}, {219, 239, 241, 242, 219},
    {220, 243, 245, 246, 220}, {221, 247, 249, 250, 221}, {222, 251, 253, 254, 222},
    {223, 255, 257, 258, 223}, {224, 259, 261, 262, 224}, {225, 263, 265, 266, 225},
    {226, 267, 269, 270, 226}, {228, 271, 273, 274, 228}, {229, 275, 277, 278, 229},
    {230, 279, 281, 282, 230}, {287, 291, 293, 294, 287}, {288, 295, 297, 298, 288},
    {193, 195, 195, 0, 193},   {194, 196, 196, 0, 194},   {311, 312, 315, 0, 311},
};

constexpr bool isIn(const DragonFold& fold, int species) {
    return species == fold.first || (species >= fold.from && species <= fold.to);
}

constexpr int bookPage(int species) {
    for (const DragonFold& fold : dragonFolds)
        if (fold.page && isIn(fold, species)) return fold.page;
    return species;
}

constexpr int pictureOf(int species) {
    if (species >= 155 && species <= 166) return species + 12;
    for (const DragonFold& fold : dragonFolds)
        if (isIn(fold, species) || (species && species == fold.page)) return fold.picture;
    return species;
}
