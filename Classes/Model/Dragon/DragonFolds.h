#pragma once

// Species that are looks of one dragon share a page of the collection book, which has the number of another.
struct DragonFold {
    int first;     // with it go
    int from, to;  // these
    int page;
};
inline constexpr DragonFold dragonFolds[] = {
    {109, 125, 128, 149}, {110, 129, 132, 150}, {111, 133, 136, 151}, {112, 137, 140, 152},
    {113, 141, 144, 153}, {114, 145, 148, 154}, {217, 231, 233, 234}, {218, 235, 237, 238},
    {219, 239, 241, 242}, {220, 243, 245, 246}, {221, 247, 249, 250}, {222, 251, 253, 254},
    {223, 255, 257, 258}, {224, 259, 261, 262}, {225, 263, 265, 266}, {226, 267, 269, 270},
    {228, 271, 273, 274}, {229, 275, 277, 278}, {230, 279, 281, 282}, {287, 291, 293, 294},
    {288, 295, 297, 298},
};

constexpr int bookPage(int species) {
    for (const DragonFold& fold : dragonFolds)
        if (species == fold.first || (species >= fold.from && species <= fold.to)) return fold.page;
    return species;
}
