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
    int Find(unsigned left, unsigned right) const;  // for two glyphs, in the font's own units

private:
    struct Part {
        size_t From;
        bool HasClasses;  // glyphs are in classes; else the part is a sorted list of pairs
    };
    unsigned At(size_t place) const;  // the number in two bytes there; 0 beyond the end
    int PairIn(size_t from, unsigned left, unsigned right) const;
    int ClassesIn(size_t from, unsigned left, unsigned right) const;
    std::string mTable;
    std::vector<Part> mParts;
};

}  // namespace qd
