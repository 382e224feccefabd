#pragma once
#include "Platform/Base/Object.h"
#include <memory>
#include <vector>

namespace qd {

// Something that shows values from the data tree. The class must also be derived from `ZelObject`.
class IBindable {
public:
    virtual void UpdateBind() = 0;     // a value has changed: read it again
    virtual void RecreateBinds() = 0;  // containers were added or removed: remove all binds and create them again
protected:
    ~IBindable() = default;
};

// The objects that are notified when a value or container of the data tree changes, in the order in which they were
// added. The list doesn't keep them alive. When notified, they may even destroy the container. Exceptions are logged.
class BindList {
public:
    static inline int ActiveBinds = 0;  // the number of binds in the whole data tree, for debugging

    BindList() = default;
    BindList(const BindList&) = delete;
    ~BindList();
    struct Ending {
        void operator()(BindList* list) const { list->End(); }
    };
    // Does nothing if the object is already in the list. If this is called during an update, the object's `UpdateBind`
    // is called at once.
    void Add(IBindable& bindable);
    void Remove(IBindable& bindable);
    // Calls `UpdateBind` of all objects. If the value changes again meanwhile, they aren't called again.
    void Update();
    // Removes all objects and calls their `RecreateBinds`. During an update, this waits until the update has ended.
    void Rebind();

private:
    struct alignas(16) Entry {  // with this size, an index can be computed from an address fast
        bool IsLive() const { return Bindable && !IsLeaving; }
        IBindable* Bindable;  // null if the object has been removed
        WeakCount Count;
        // Removed during an update. Adding the object again resets this.
        bool IsLeaving;
    };
    Entry* Find(IBindable& bindable);
    void Leave(Entry& entry);
    void Tidy();
    void RebindAll();
    void EndPass();
    void End();
    template <class Tell> void Each(Tell tell);

    std::vector<Entry> mEntries;  // during an update, entries are never removed
    int mPasses = 0;
    bool mHasLeft = false;  // some entries must be removed after the update
    // The value or container was destroyed during an update. This list is deleted afterwards.
    bool mIsEnding = false;
    bool mIsUpdating = false;
    bool mNeedsRebind = false;
};

using BindListPtr = std::unique_ptr<BindList, BindList::Ending>;

}  // namespace qd
