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

// The bindables that are told of a node's changes, in order. Keeps none alive, and skips disposed ones. Whatever a
// bindable does while it is told is safe, even ending the node, and what it throws is logged and ends nothing.
class BindList {
public:
    static inline int ActiveBinds = 0;  // of the whole tree; for diagnostics

    BindList() = default;
    BindList(const BindList&) = delete;
    ~BindList();
    struct Ending {
        void operator()(BindList* list) const { list->End(); }
    };
    // Adds a bindable, but not twice. If others are being told of a change, the new one is told at once.
    void Add(IBindable& bindable);
    void Remove(IBindable& bindable);
    // Tells everybody that the value changed. If it changes again meanwhile, nobody is told of that.
    void Update();
    // Forgets all bindables and tells them to bind again. During an update, this waits for the update's end.
    void Rebind();

private:
    struct alignas(16) Entry {  // a size that is cheap to divide by
        bool IsLive() const { return Bindable && !IsLeaving; }
        IBindable* Bindable;  // null once it has left
        WeakCount Count;
        bool IsLeaving;  // removed during an update: coming back before its end undoes that
    };
    Entry* Find(IBindable& bindable);
    void Leave(Entry& entry);
    void Tidy();
    void RebindAll();
    void EndPass();
    void End();
    template <class Tell> void Each(Tell tell);

    std::vector<Entry> mEntries;  // during a pass it only grows
    int mPasses = 0;
    bool mHasLeft = false;   // some entries are to be taken out
    bool mIsEnding = false;  // its node ended during a pass, which then ends the list
    bool mIsUpdating = false;
    bool mNeedsRebind = false;
};

using BindListPtr = std::unique_ptr<BindList, BindList::Ending>;

}  // namespace qd
