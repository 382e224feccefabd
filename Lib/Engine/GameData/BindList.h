#pragma once
#include "Platform/Base/Object.h"
#include <memory>
#include <vector>

namespace qd {

// Something that shows values of the data tree; its class is a `ZelObject`.
class IBindable {
public:
    virtual void UpdateBind() = 0;     // a value changed: read again what is shown
    virtual void RecreateBinds() = 0;  // the structure changed: drop the binds and bind again
protected:
    ~IBindable() = default;
};

// The bindables that are notified of a node's changes, in their order. The list doesn't keep them alive, and skips
// disposed ones. A notified bindable may do anything, even destroy the node. Its exceptions are logged, and the others
// are notified all the same.
class BindList {
public:
    static inline int ActiveBinds = 0;  // the number of binds in the whole tree, for diagnostics

    BindList() = default;
    BindList(const BindList&) = delete;
    ~BindList();
    struct Ending {
        void operator()(BindList* list) const { list->End(); }
    };
    // Adds a bindable, unless it is in the list. During an update, its `UpdateBind` is called at once.
    void Add(IBindable& bindable);
    void Remove(IBindable& bindable);
    // Calls `UpdateBind` of all bindables. If the value changes again meanwhile, that change isn't reported.
    void Update();
    // Removes all bindables and calls their `RecreateBinds`. During an update, this waits until the update has ended.
    void Rebind();

private:
    struct alignas(16) Entry {  // a size that is cheap to divide by
        bool IsLive() const { return Bindable && !IsLeaving; }
        IBindable* Bindable;  // null after it was removed
        WeakCount Count;
        bool IsLeaving;  // removed during an update; adding it again before the end of the update resets this
    };
    Entry* Find(IBindable& bindable);
    void Leave(Entry& entry);
    void Tidy();
    void RebindAll();
    void EndPass();
    void End();
    template <class Tell> void Each(Tell tell);

    std::vector<Entry> mEntries;  // while bindables are notified, entries are only added
    int mPasses = 0;
    bool mHasLeft = false;  // some entries are to be taken out
    // its node was destroyed while bindables were notified; the list is deleted at the end of that
    bool mIsEnding = false;
    bool mIsUpdating = false;
    bool mNeedsRebind = false;
};

using BindListPtr = std::unique_ptr<BindList, BindList::Ending>;

}  // namespace qd
