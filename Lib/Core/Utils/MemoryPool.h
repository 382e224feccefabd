#pragma once
#include "Platform/Base/Object.h"
#include <vector>

namespace qd {

// Objects that are used again instead of made anew. Whoever takes one sets it up, since it is as it was left, and hands it
// to others through a handle of its own: a `Ref` to it never tests false. Users on several threads lock it.
template <class T> class MemoryPool : public ZelObject {
public:
    Ref<T> Alloc() {
        if (mItems.empty()) {
            ++TotalAllocatedObjects;
            return New<T>();
        }
        Ref<T> item = std::move(mItems.back());
        mItems.pop_back();
        return item;
    }
    void Free(Ref<T> item) { mItems.push_back(std::move(item)); }
    void Clear() { mItems.clear(); }
    int Count() const { return static_cast<int>(mItems.size()); }
    int TotalActiveObjects() const { return TotalAllocatedObjects - Count(); }

    int TotalAllocatedObjects = 0;
private:
    std::vector<Ref<T>> mItems;
};

}  // namespace qd
