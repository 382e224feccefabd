#pragma once
#include "Game/Controllers/HUDNotificationManager.h"

namespace qd {

// The only notice of its kind: a new one takes the place of the old.
class NoticeSlot {
public:
    // False when it isn't shown: nobody is to see it, or the old notice says the same and stays.
    bool Show(NoticeInit notice) {
        // Else an equal text about something else would be refused as a duplicate.
        if (mItem && mItem->Said().ContextPath != notice.ContextPath) Close();
        Ref<HUDNotificationItem> shown = HUDNotificationManager::Tell(std::move(notice));
        if (!shown) return false;
        Close();
        mItem = std::move(shown);
        return true;
    }
    void Close() {
        if (const Ref<HUDNotificationItem> old = std::exchange(mItem, nullptr)) old->End();
    }
    // The notice; null once it has left the queue, whoever closed it.
    HUDNotificationItem* Item() const { return mItem && mItem->IsQueued() ? mItem.Get() : nullptr; }
private:
    Ref<HUDNotificationItem> mItem;
};

}  // namespace qd
