#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityTimes.h"
#include "Game/Controllers/NoticeSlot.h"
#include "Platform/Base/Disposable.h"
#include <map>
#include <string>

namespace qd {

class BaseController;
class NonResidentialSectorController;
class ZezuRoduActivityController;

// Shows notices and plays sounds when activities begin or end, and takes the player home from a sector that closes.
// Most events have notices of their own instead. There is one object for each session.
class ActivityNotices : public Disposable {
public:
    ActivityNotices(BaseController& base, NonResidentialSectorController& sectors);
    void Update(float dt);
private:
    void ResponseOnChange() { mHasChanged = true; }
    void ResponseOnActivity(ZezuRoduActivityController& activity, bool playSound);
    void ResponseOnRemoved(std::string_view activityId);
    void ResponseOnSectorEnd(int mapId);
    void LeaveClosedSector(float dt);
    void CreateNotifications();
    const WeakRef<BaseController> mBase;
    const WeakRef<NonResidentialSectorController> mSectors;
    struct Activity {
        NoticeSlot Notice;
        ActivityState Told = STATE_UNKNOWN;  // the state of the activity when the player last got a notice about it
    };
    std::map<std::string, Activity, std::less<>> mSectorActivityItems;  // by the activity's id
    struct {
        int MapId = 0;
        std::string Title, Text;
        float Waits = 0;
    } mClosed;  // a closed sector whose map the player is still looking at
    bool mHasChanged = false;
};

}  // namespace qd
