#pragma once
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// The only notice of its kind: a new one takes the place of the old.
class NoticeSlot {
public:
    // False when nobody is to see it, or it says what the old one says: that stays.
    bool Show(NoticeInit notice) {
        if (mItem && mItem->Said().ContextPath != notice.ContextPath) Close();  // the same words about something else
        Ref<HUDNotificationItem> shown = HUDNotificationManager::Tell(std::move(notice));
        if (!shown) return false;
        Close();
        mItem = std::move(shown);
        return true;
    }
    void Close() {
        if (const Ref<HUDNotificationItem> old = std::exchange(mItem, nullptr)) old->End();
    }
    // Null once it has left the queue, whoever closed it.
    HUDNotificationItem* Item() const { return mItem && mItem->IsQueued() ? mItem.Get() : nullptr; }
private:
    Ref<HUDNotificationItem> mItem;
};

}  // namespace qd
