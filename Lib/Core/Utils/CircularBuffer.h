#pragma once
#include <cstddef>
#include <vector>

namespace qd {

// Keeps the last items that were added. Index 0 is the newest. The size is fixed and at least 1.
template <class T> class CircularBuffer {
public:
    explicit CircularBuffer(size_t size) : mItems(size) {}

    void Add(T item) { Renew() = std::move(item); }
    // Adds an item and returns it to be filled. It still contains the values of the item that it replaces.
    T& Renew() {
        mLatest = (mLatest + 1) % mItems.size();
        if (mCount < mItems.size()) ++mCount;
        return mItems[mLatest];
    }
    void Clear() { *this = CircularBuffer(mItems.size()); }
    size_t Count() const { return mCount; }
    size_t Size() const { return mItems.size(); }
    const T& operator[](size_t age) const { return mItems[(mLatest + mItems.size() - age) % mItems.size()]; }

    struct Iterator {
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        const T& operator*() const { return (*Buffer)[Age]; }
        Iterator& operator++() {
            ++Age;
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++Age;
            return old;
        }
        bool operator==(const Iterator&) const = default;
        const CircularBuffer* Buffer = nullptr;
        size_t Age = 0;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, mCount}; }
private:
    std::vector<T> mItems;
    size_t mCount = 0;
    size_t mLatest = 0;
};

}  // namespace qd
