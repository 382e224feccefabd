#pragma once
#include <optional>
#include <vector>

namespace qd {

struct ShelfPlace {
    int X = 0, Y = 0, Width = 0, Height = 0;
};

// Packs rectangles into a square, in rows that are called shelves. A shelf is as high as its first rectangle.
// Rectangles can be removed again. Neighbouring empty shelves are joined.
class ShelfPacker {
public:
    explicit ShelfPacker(int side) : mSide(side), mShelves{{0, side, {{0, side}}}} {}
    std::optional<ShelfPlace> Take(int width, int height);
    void GiveBack(const ShelfPlace& place);
    bool IsEmpty() const { return mShelves.size() == 1 && IsEmpty(mShelves[0]); }

private:
    struct Gap {
        int X, Width;
    };
    struct Shelf {
        int Y, Height;
        std::vector<Gap> Gaps;  // sorted from left to right, with rectangles between them
    };
    bool IsEmpty(const Shelf& shelf) const { return shelf.Gaps.size() == 1 && shelf.Gaps[0].Width == mSide; }
    int mSide;
    std::vector<Shelf> mShelves;  // from top to bottom, without gaps
};

}  // namespace qd
