#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <optional>
#include <vector>

namespace qd {

enum class EventSectorWarpingMode { DISABLE, ENABLED, ENABLED_LOCAL };  // the last: only within the sector

// A sector and the one below which it hangs. Whoever shows the tree keeps these.
struct EventSectorLinkData : ZelObject {
    int Id = 0;                           // the sector's index
    int ParentId = -1;                    // as the server says; -1 for none
    WeakRef<EventSectorLinkData> Parent;  // once that one is known
    EventSectorWarpingMode WarpingMode = EventSectorWarpingMode::ENABLED;
    int LockState = 0;  // 1: its gate is closed
    bool IsOrphan() const { return Parent ? Parent->Id != ParentId : ParentId >= 0; }
    bool LetsPass() const { return WarpingMode == EventSectorWarpingMode::ENABLED && LockState != 1; }
};

// How sectors hang together: those of events below others, the topmost ones in the space around them. Links only; main
// thread.
class SectorTree {
public:
    using Link = Ref<EventSectorLinkData>;
    struct Change {
        Link Added, AddedParent;
        bool HasNewParent = false;
    };
    // One that would hang below itself stays an orphan.
    Change Set(int index, int parentIndex, EventSectorWarpingMode mode);
    // What hung below it are orphans until it comes back. Null when it isn't there.
    Link Remove(int index);
    EventSectorLinkData* Find(int index) const;
    std::vector<Link> All() const;

    // How many sectors a warp crosses. Nothing when it can't get there; an index that isn't in the tree lies in the
    // space around it.
    std::optional<int> WarpPath(int from, int to) const;
    bool CanFly(int from, int to) const;    // through gates, which only let in while they are open
    bool CanMoveFromHome(int index) const;  // no gate on the way is closed
private:
    using Chain = std::vector<const EventSectorLinkData*>;
    Chain Up(int index) const;  // it, and all above it
    std::pair<Link, bool> FindOrAdd(int index);
    std::map<int, Link> mLinks;
};

}  // namespace qd
