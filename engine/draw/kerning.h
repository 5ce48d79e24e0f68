#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

// The pairs of letters that a font sets closer together or further apart ("AV"), read from the font's
// "GPOS" table. FreeType knows only the older "kern" table, which many fonts no longer have.
class Kerning {
public:
    Kerning() = default;
    explicit Kerning(std::vector<uint8_t> gpos);

    int between(int left, int right) const;  // glyph numbers; in the font's own units

private:
    int search(int left, int right) const;
    int number(size_t at) const;  // 0 behind the end of a damaged table
    size_t offset(size_t at) const { return static_cast<size_t>(number(at)); }
    size_t entry(size_t first, size_t count, size_t size, int glyph) const;
    int coverage(size_t at, int glyph) const;
    int glyphClass(size_t at, int glyph) const;

    std::vector<uint8_t> table;
    // Texts repeat few pairs: those found last, each at a place that its glyphs give.
    struct Pair {
        int left = -1, right = -1, value = 0;
    };
    mutable std::vector<Pair> found;
    std::vector<std::vector<size_t>> lookups;  // each a list of subtables; the first that knows a pair counts
};
