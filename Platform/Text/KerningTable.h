#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace qd {

// The pairs of a font's "kern" table, in both of its forms. The font library reads only one of them.
class KerningTable {
public:
    KerningTable() = default;
    // Takes the table as it lies in the font file; what can't be understood is left out.
    explicit KerningTable(std::string table);
    int Find(unsigned left, unsigned right) const;  // in font units, by glyph

private:
    struct Part {
        size_t From;
        bool HasClasses;  // else a sorted list of pairs
    };
    unsigned At(size_t place) const;  // two bytes; 0 beyond the end
    int PairIn(size_t from, unsigned left, unsigned right) const;
    int ClassesIn(size_t from, unsigned left, unsigned right) const;
    std::string mTable;
    std::vector<Part> mParts;
};

}  // namespace qd
