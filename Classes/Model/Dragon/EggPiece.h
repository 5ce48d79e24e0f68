#pragma once

#include "engine/base/object.h"

#include <array>
#include <string>
#include <vector>

// The pieces that a player holds of one of the six temple eggs. Five different ones make the egg.
class EggPiece : public Object {
public:
    static EggPiece* create() { return make<EggPiece>(); }
    bool init() { return true; }

    int egg = 0;
    std::array<int, 5> pieces{};

    // The item that stands for a piece: five for each egg, both counted from 1.
    static constexpr int firstItem = 330, lastItem = 359;
    static constexpr int itemNo(int egg, int piece) { return firstItem + 5 * (egg - 1) + piece - 1; }
    static constexpr bool isItem(int no) { return no >= firstItem && no <= lastItem; }

    static std::vector<Ref<EggPiece>> getPieceList();
    [[nodiscard]] static bool updateMyEggPiece(int egg, int piece, int change);  // piece 1 to 5
    // The same for pieces that were found: Zezad's story looks for one of each kind.
    [[nodiscard]] static bool addFound(int egg, int piece, int count = 1);
    [[nodiscard]] static bool updateWholeEgg(int egg, int change);  // all five pieces
    [[nodiscard]] static bool updateEggPieceData();                 // adds eggs that the player's file lacks
};

// A piece that was turned into a code, to be given away.
class TempleEgg : public Object {
public:
    static TempleEgg* create() { return make<TempleEgg>(); }
    bool init() { return true; }

    int tag = 0, egg = 0, piece = 0;
    std::string code;

    static std::vector<Ref<TempleEgg>> loadEggPieceCode();
    [[nodiscard]] static bool deleteEggPiece(int tag);

    struct Pictures {
        std::string egg, mark, element;
    };
    static Pictures getCheckEggInfo(int egg, bool front);
};
