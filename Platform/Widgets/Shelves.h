#pragma once
#include <optional>
#include <vector>

namespace qd {

struct ShelfPlace {
    int X = 0, Y = 0, Width = 0, Height = 0;
};

// Gives out places on a square and takes them back. They stand side by side on shelves, each as high as its first
// place. A shelf that has become empty joins its empty neighbours.
class Shelves {
public:
    explicit Shelves(int side) : mSide(side), mList{{0, side, {{0, side}}}} {}
    std::optional<ShelfPlace> Take(int width, int height);
    void GiveBack(const ShelfPlace& place);
    bool IsEmpty() const { return mList.size() == 1 && IsEmpty(mList[0]); }

private:
    struct Gap {
        int X, Width;
    };
    struct Shelf {
        int Y, Height;
        std::vector<Gap> Gaps;  // from left to right, never touching each other
    };
    bool IsEmpty(const Shelf& shelf) const { return shelf.Gaps.size() == 1 && shelf.Gaps[0].Width == mSide; }
    int mSide;
    std::vector<Shelf> mList;  // from the top down; together they fill the square
};

}  // namespace qd
