#pragma once
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// Holds the only notice of its kind: a new notice replaces the old one.
class NoticeSlot {
public:
    // False if the notice isn't added: the player gets no such notices, or the old notice says the same and stays.
    bool Show(NoticeInit notice) {
        // The old notice has to close first: one with the same text would be refused as a duplicate, even if it is
        // about another object.
        if (mItem && mItem->Notice().ContextPath != notice.ContextPath) Close();
        Ref<HUDNotificationItem> shown = HUDNotificationManager::Tell(std::move(notice));
        if (!shown) return false;
        Close();
        mItem = std::move(shown);
        return true;
    }
    void Close() {
        if (const Ref<HUDNotificationItem> old = std::exchange(mItem, nullptr)) old->End();
    }
    // The notice; null once it has left the queue, for any reason.
    HUDNotificationItem* Item() const { return mItem && mItem->IsQueued() ? mItem.Get() : nullptr; }
private:
    Ref<HUDNotificationItem> mItem;
};

}  // namespace qd
