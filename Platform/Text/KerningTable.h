#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace qd {

// Reads the "kern" table of a font file, which says how far pairs of characters are moved together. The table has two
// forms, and the font library reads only one of them.
class KerningTable {
public:
    KerningTable() = default;
    // `table` has the table's bytes from the font file. Parts in an unknown form are ignored.
    explicit KerningTable(std::string table);
    // `left` and `right` are the numbers of glyphs; the result is in the font's own units
    int Find(unsigned left, unsigned right) const;

private:
    struct Part {
        size_t From;
        // true: the part has values for classes of glyphs; false: it is a sorted list of pairs of glyphs
        bool HasClasses;
    };
    unsigned At(size_t place) const;  // reads a number of two bytes at this position; 0 beyond the end
    int PairIn(size_t from, unsigned left, unsigned right) const;
    int ClassesIn(size_t from, unsigned left, unsigned right) const;
    std::string mTable;
    std::vector<Part> mParts;
};

}  // namespace qd
