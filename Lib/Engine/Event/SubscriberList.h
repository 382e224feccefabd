#pragma once
#include "Platform/Base/Object.h"
#include <algorithm>
#include <vector>

namespace qd {

// A weak pointer, which is null once its object is disposed.
template <class T> class LiveRef {
public:
    LiveRef() = default;
    explicit LiveRef(T* object) : mCount(HeaderOf(object)), mObject(object) {}
    T* Get() const { return mObject && mCount.Header()->TakesCalls() ? mObject : nullptr; }
    bool Is(const T* object) const { return mObject == object && (!object || mCount.Header()->IsAlive()); }
private:
    WeakCount mCount;
    T* mObject = nullptr;
};

// A list of subscribers, which are asked in the order in which they were added. It doesn't keep them alive. While they
// are asked, others may be added, which aren't asked yet, or removed, which aren't asked any more.
template <class T> class SubscriberList {
public:
    void Add(T* object) { mItems.emplace_back(object); }
    void Remove(const T* object) {  // removes one entry, if it was added twice
        auto found = std::ranges::find_if(mItems, [&](const LiveRef<T>& item) { return item.Is(object); });
        if (found != mItems.end()) *found = {};
    }
    // Asks the subscribers in their order until one returns true. Returns whether one did.
    template <class F> bool AskEach(F ask) {
        if (mWalks == 0) std::erase_if(mItems, [](const LiveRef<T>& item) { return !item.Get(); });
        struct Walk {
            explicit Walk(int& walks) : Walks(walks) { ++Walks; }
            ~Walk() { --Walks; }
            int& Walks;
        } walk(mWalks);
        for (size_t i = 0, count = mItems.size(); i < count; ++i)
            if (T* object = mItems[i].Get(); object && ask(*object)) return true;
        return false;
    }
private:
    std::vector<LiveRef<T>> mItems;
    int mWalks = 0;
};

}  // namespace qd
