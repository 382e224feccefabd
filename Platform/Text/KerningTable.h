#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace qd {

// The pairs of a font's "kern" table, which has two forms. The font library reads only one of them.
class KerningTable {
public:
    KerningTable() = default;
    // Takes the table's bytes from the font file. Parts in an unknown form are ignored.
    explicit KerningTable(std::string table);
    int Find(unsigned left, unsigned right) const;  // for two glyphs, in the font's own units

private:
    struct Part {
        size_t From;
        bool HasClasses;  // true: glyphs have classes; false: the part is a sorted list of pairs
    };
    unsigned At(size_t place) const;  // the number in two bytes at that place; 0 beyond the end
    int PairIn(size_t from, unsigned left, unsigned right) const;
    int ClassesIn(size_t from, unsigned left, unsigned right) const;
    std::string mTable;
    std::vector<Part> mParts;
};

}  // namespace qd
