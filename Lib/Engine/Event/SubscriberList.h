#pragma once
#include "Platform/Base/Object.h"
#include <algorithm>
#include <vector>

namespace qd {

// A pointer that doesn't keep its object alive. It becomes null when the object is disposed.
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

// A list of subscribers that are called in the order in which they were added. It doesn't keep them alive. A subscriber
// that is added during a round of calls isn't called until the next round; one that is removed isn't called any more.
template <class T> class SubscriberList {
public:
    void Add(T* object) { mItems.emplace_back(object); }
    void Remove(const T* object) {  // if the subscriber was added twice, one entry remains
        auto found = std::ranges::find_if(mItems, [&](const LiveRef<T>& item) { return item.Is(object); });
        if (found != mItems.end()) *found = {};
    }
    // Calls `ask` for one subscriber after another until it returns true. The result is false if it never does.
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
