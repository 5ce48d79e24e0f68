#include "engine/draw/kerning.h"

#include <bit>
#include <set>
#include <string_view>

namespace {

constexpr int pairPositioning = 2, extension = 9;  // kinds of lookups
constexpr int placement = 3, advance = 4;          // bits of what a pair's value holds, in this order

size_t valueSize(int format) { return static_cast<size_t>(std::popcount(static_cast<unsigned>(format))) * 2; }

}  // namespace

Kerning::Kerning(std::vector<uint8_t> gpos) : table(std::move(gpos)) {
    size_t features = offset(6), lookupList = offset(8);
    std::set<size_t> wanted;
    for (size_t i = 0; i < offset(features); ++i) {
        size_t record = features + 2 + i * 6;
        if (record + 6 > table.size()) break;
        if (std::string_view(reinterpret_cast<const char*>(&table[record]), 4) != "kern") continue;
        size_t feature = features + offset(record + 4);
        for (size_t k = 0; k < offset(feature + 2); ++k) wanted.insert(offset(feature + 4 + k * 2));
    }
    for (size_t index : wanted) {
        size_t lookup = lookupList + offset(lookupList + 2 + index * 2);
        auto& subtables = lookups.emplace_back();
        for (size_t i = 0; i < offset(lookup + 4); ++i) {
            size_t subtable = lookup + offset(lookup + 6 + i * 2);
            int kind = number(lookup);
            if (kind == extension) {  // the same, only further away
                kind = number(subtable + 2);
                subtable += offset(subtable + 4) << 16 | offset(subtable + 6);
            }
            if (kind == pairPositioning) subtables.push_back(subtable);
        }
    }
}

int Kerning::between(int left, int right) const {
    if (lookups.empty()) return 0;
    constexpr size_t places = 4096;
    if (found.empty()) found.resize(places);
    Pair& pair = found[(static_cast<size_t>(left) * 61 + static_cast<size_t>(right)) % places];
    if (pair.left != left || pair.right != right) pair = {left, right, search(left, right)};
    return pair.value;
}

int Kerning::search(int left, int right) const {
    int sum = 0;
    for (const auto& subtables : lookups) {
        for (size_t pairs : subtables) {
            int covered = coverage(pairs + offset(pairs + 2), left);
            if (covered < 0) continue;
            int format = number(pairs + 4);
            size_t size = valueSize(format) + valueSize(number(pairs + 6));
            size_t value;
            if (number(pairs) == 1) {  // pairs of glyphs
                size_t set = pairs + offset(pairs + 10 + static_cast<size_t>(covered) * 2);
                size_t found = entry(set + 2, offset(set), 2 + size, right);
                if (!found || number(found) != right) continue;
                value = found + 2;
            } else {  // pairs of classes
                size_t row = static_cast<size_t>(glyphClass(pairs + offset(pairs + 8), left));
                size_t column = static_cast<size_t>(glyphClass(pairs + offset(pairs + 10), right));
                value = pairs + 16 + (row * offset(pairs + 14) + column) * size;
            }
            if (format & advance) sum += static_cast<int16_t>(number(value + valueSize(format & placement)));
            break;
        }
    }
    return sum;
}

int Kerning::number(size_t at) const { return at + 2 <= table.size() ? table[at] << 8 | table[at + 1] : 0; }

// The last of the sorted entries that begins with this glyph or one before it; 0 when there is none.
size_t Kerning::entry(size_t first, size_t count, size_t size, int glyph) const {
    size_t low = 0, high = count;
    while (low < high) {
        size_t middle = (low + high) / 2;
        if (number(first + middle * size) <= glyph) low = middle + 1;
        else high = middle;
    }
    return low == 0 ? 0 : first + (low - 1) * size;
}

// The glyph's place among those that a subtable is about, or -1.
int Kerning::coverage(size_t at, int glyph) const {
    bool ranges = number(at) == 2;
    size_t found = entry(at + 4, offset(at + 2), ranges ? 6 : 2, glyph);
    if (!found || glyph > number(ranges ? found + 2 : found)) return -1;
    return ranges ? number(found + 4) + glyph - number(found) : static_cast<int>((found - at - 4) / 2);
}

// 0 for the many that belong to no other.
int Kerning::glyphClass(size_t at, int glyph) const {
    if (number(at) == 1) {
        int index = glyph - number(at + 2);
        return index >= 0 && index < number(at + 4) ? number(at + 6 + static_cast<size_t>(index) * 2) : 0;
    }
    size_t found = entry(at + 4, offset(at + 2), 6, glyph);
    return found && glyph <= number(found + 2) ? number(found + 4) : 0;
}
