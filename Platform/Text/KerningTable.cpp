#include "Platform/Text/KerningTable.h"

namespace qd {

constexpr size_t NEW_HEADER = 8, OLD_HEADER = 6;  // length of the header at the beginning of each part, in bytes

unsigned KerningTable::At(size_t place) const {
    return place + 2 <= mTable.size()
        ? static_cast<uint8_t>(mTable[place]) << 8 | static_cast<uint8_t>(mTable[place + 1])
        : 0;
}

KerningTable::KerningTable(std::string table) : mTable(std::move(table)) {
    const bool isNew = At(0) == 1;
    const unsigned count = At(isNew ? 6 : 2);
    size_t place = isNew ? 8 : 4;
    for (unsigned i = 0; i < count && place < mTable.size(); ++i) {
        const size_t size = isNew ? size_t(At(place)) << 16 | At(place + 2) : At(place + 2);
        const unsigned flags = At(place + 4);
        const unsigned form = isNew ? flags & 0xFF : flags >> 8;
        // Skips parts for vertical text, and parts that move glyphs up or down.
        const bool isPlain = isNew ? (flags & 0xE000) == 0 : (flags & 7) == 1;
        if (isPlain && (form == 0 || form == 2)) mParts.push_back({place, form == 2});
        if (size == 0) break;
        place += size;
    }
}

int KerningTable::Find(unsigned left, unsigned right) const {
    const size_t header = At(0) == 1 ? NEW_HEADER : OLD_HEADER;
    int sum = 0;
    for (const Part& part : mParts)
        sum += part.HasClasses ? ClassesIn(part.From, left, right) : PairIn(part.From + header, left, right);
    return sum;
}

int KerningTable::PairIn(size_t from, unsigned left, unsigned right) const {
    constexpr size_t PAIR = 6;
    size_t first = 0, last = At(from);
    while (first < last) {
        const size_t middle = (first + last) / 2, place = from + 8 + middle * PAIR;
        const auto found = std::pair(At(place), At(place + 2));
        if (found == std::pair(left, right)) return static_cast<int16_t>(At(place + 4));
        if (found < std::pair(left, right)) first = middle + 1;
        else last = middle;
    }
    return 0;
}

// Returns how the distance between two glyphs changes. The font has a table for this, with a row for each class of left
// glyphs and a column for each class of right ones.
int KerningTable::ClassesIn(size_t from, unsigned left, unsigned right) const {
    const size_t header = from + (At(0) == 1 ? NEW_HEADER : OLD_HEADER);
    const auto classOf = [&](size_t table, unsigned glyph) {
        const unsigned first = At(table), count = At(table + 2);
        return glyph >= first && glyph - first < count ? At(table + 4 + 2 * (glyph - first)) : 0;
    };
    const unsigned row = classOf(from + At(header + 2), left), column = classOf(from + At(header + 4), right);
    return row >= At(header + 6) ? static_cast<int16_t>(At(from + row + column)) : 0;
}

}  // namespace qd
