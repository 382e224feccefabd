#pragma once
#include "Game/Controllers/NoticeSlot.h"
#include "Platform/Base/Disposable.h"
#include <map>

namespace qd {

class NonResidentialSectorController;

// Tells which sectors of events are open, and for how long. One for each session.
class ActivityNotices : public Disposable {
public:
    explicit ActivityNotices(NonResidentialSectorController& sectors);
    void Update(float dt);
private:
    void ResponseOnChange() { mHasChanged = true; }
    void ResponseOnSectorEnd(int mapId);
    void CreateNotifications();
    const WeakRef<NonResidentialSectorController> mSectors;
    struct Activity {
        NoticeSlot Notice;
        bool IsTold = false;
    };  // once for each time that it opens
    std::map<int, Activity> mSectorActivityItems;  // by the map
    bool mHasChanged = false;
};

}  // namespace qd
