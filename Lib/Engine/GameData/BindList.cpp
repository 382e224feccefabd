#include "Lib/Engine/GameData/BindList.h"
#include "Lib/Engine/GameData/ContextNode.h"

namespace qd {

static void CallSafely(const auto& call) {
    try {
        call();
    } catch (const std::exception& error) {
        ContextNode::log.Error("A bindable failed: ", error);
    }
}

BindList::~BindList() {
    for (Entry& entry : mEntries) Leave(entry);
}

BindList::Entry* BindList::Find(IBindable& bindable) {
    for (Entry& entry : mEntries)
        if (entry.Bindable == &bindable && entry.Count.Header()->IsAlive()) return &entry;
    return nullptr;
}

void BindList::Leave(Entry& entry) {
    if (entry.IsLive()) --ActiveBinds;
    entry.Bindable = nullptr;
    mHasLeft = true;
}

void BindList::End() {
    if (mPasses == 0) delete this;
    else mIsEnding = true;
}

void BindList::Tidy() {
    if (mPasses > 0) return;
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.Bindable; });
    mHasLeft = false;
}

void BindList::Add(IBindable& bindable) {
    if (Entry* entry = Find(bindable)) {
        if (std::exchange(entry->IsLeaving, false)) ++ActiveBinds;
        return;
    }
    // Before the list needs more memory, removes the entries of objects that were disposed.
    if (mPasses == 0 && mEntries.size() == mEntries.capacity()) {
        for (Entry& other : mEntries)
            if (!other.Count.Header()->TakesCalls()) Leave(other);
        Tidy();
    }
    mEntries.push_back({&bindable, WeakCount(HeaderOf(&bindable)), false});
    ++ActiveBinds;
    if (mIsUpdating) CallSafely([&] { bindable.UpdateBind(); });
}

void BindList::Remove(IBindable& bindable) {
    Entry* entry = Find(bindable);
    if (!entry || !entry->IsLive()) return;
    if (mIsUpdating) {
        entry->IsLeaving = mHasLeft = true;
        --ActiveBinds;
        return;
    }
    Leave(*entry);
    Tidy();
}

template <class Tell> void BindList::Each(Tell tell) {
    for (size_t i = 0, count = mEntries.size(); i < count; ++i) {
        if (!mEntries[i].IsLive()) continue;
        if (mEntries[i].Count.Header()->TakesCalls()) CallSafely([&] { tell(mEntries[i]); });
        else Leave(mEntries[i]);
    }
}

void BindList::EndPass() {
    if (--mPasses > 0) return;
    if (mIsEnding) delete this;
    else if (mHasLeft) Tidy();
}

void BindList::Update() {
    if (mIsUpdating || mEntries.empty()) return;
    ++mPasses;
    mIsUpdating = true;
    Each([](Entry& entry) { entry.Bindable->UpdateBind(); });
    mIsUpdating = false;
    if (mHasLeft)
        for (Entry& entry : mEntries)
            if (entry.IsLeaving) entry.Bindable = nullptr;
    if (std::exchange(mNeedsRebind, false)) RebindAll();
    EndPass();
}

void BindList::Rebind() {
    if (mIsUpdating) {
        mNeedsRebind = true;
        return;
    }
    ++mPasses;
    RebindAll();
    EndPass();
}

void BindList::RebindAll() {
    Each([this](Entry& entry) {
        IBindable* bindable = entry.Bindable;
        Leave(entry);
        bindable->RecreateBinds();
    });
}

}  // namespace qd
