#pragma once
#include <cstddef>
#include <stdexcept>
#include <vector>

namespace qd {

// The last few items of a stream, read from the newest to the oldest: `for (const std::string& line : mLines)`.
// What is added during a walk may be seen or not.
template <class T> class CircularBuffer {
public:
    explicit CircularBuffer(int size) : mItems(size < 1 ? throw std::invalid_argument("a circular buffer of no size") : size) {}
    int Size() const { return static_cast<int>(mItems.size()); }
    int Count() const { return mIsFull ? Size() : mLatest + 1; }
    void Add(T item) {
        if (++mLatest == Size()) { mLatest = 0; mIsFull = true; }
        mItems[mLatest] = std::move(item);
    }
    void Clear() { *this = CircularBuffer(Size()); }

    class Iterator {
    public:
        Iterator(const CircularBuffer& buffer, int index) : mBuffer(buffer), mIndex(index) {}
        const T& operator*() const {
            const int slot = mBuffer.mLatest - mIndex;
            return mBuffer.mItems[slot < 0 ? slot + mBuffer.Size() : slot];
        }
        Iterator& operator++() { ++mIndex; return *this; }
        bool operator!=(const Iterator& other) const { return mIndex < other.mIndex; }
    private:
        const CircularBuffer& mBuffer;
        int mIndex;
    };
    Iterator begin() const { return {*this, 0}; }
    Iterator end() const { return {*this, Count()}; }
private:
    std::vector<T> mItems;
    int mLatest = -1;
    bool mIsFull = false;
};

}  // namespace qd
