#pragma once
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// Holds the only notice of its kind: a new notice replaces the old one.
class NoticeSlot {
public:
    // Returns false if the notice isn't added: the player has switched such notices off, or the old notice says the
    // same and stays.
    bool Show(NoticeInit notice) {
        // If the new notice is about another object, the old one has to close first. Otherwise, a new notice with the
        // same text would be refused as a duplicate.
        if (mItem && mItem->Notice().ContextPath != notice.ContextPath) Close();
        Ref<HUDNotificationItem> shown = HUDNotificationManager::Notify(std::move(notice));
        if (!shown) return false;
        Close();
        mItem = std::move(shown);
        return true;
    }
    void Close() {
        if (const Ref<HUDNotificationItem> old = std::exchange(mItem, nullptr)) old->End();
    }
    // The notice; null if it is no longer in the queue.
    HUDNotificationItem* Item() const { return mItem && mItem->IsQueued() ? mItem.Get() : nullptr; }
private:
    Ref<HUDNotificationItem> mItem;
};

}  // namespace qd
