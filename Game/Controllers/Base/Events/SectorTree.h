#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <optional>
#include <vector>

namespace qd {

// `ENABLED_LOCAL`: ships can only warp within the sector.
enum class EventSectorWarpingMode { DISABLE, ENABLED, ENABLED_LOCAL };

// A sector in the tree, with its parent. Whoever shows the tree keeps these.
struct EventSectorLinkData : ZelObject {
    int Id = 0;                           // the sector's index
    int ParentId = -1;                    // the parent's index, as the server says; -1: none
    WeakRef<EventSectorLinkData> Parent;  // null until the parent is known
    EventSectorWarpingMode WarpingMode = EventSectorWarpingMode::ENABLED;
    int LockState = 0;  // 1: its gate is closed
    bool IsOrphan() const { return Parent ? Parent->Id != ParentId : ParentId >= 0; }
    bool LetsPass() const { return WarpingMode == EventSectorWarpingMode::ENABLED && LockState != 1; }
};

// The tree of sectors: those of events are below other sectors, and the topmost ones are in the space around them.
// Holds links only; main thread.
class SectorTree {
public:
    using Link = Ref<EventSectorLinkData>;
    struct Change {
        Link Added, AddedParent;
        bool HasNewParent = false;
    };
    // Adds a sector or moves it. One that would be below itself stays an orphan.
    Change Set(int index, int parentIndex, EventSectorWarpingMode mode);
    // Removes a sector. The sectors below it are orphans until it comes back. Null when it isn't there.
    Link Remove(int index);
    EventSectorLinkData* Find(int index) const;
    std::vector<Link> All() const;

    // How many sectors a warp crosses. No value when it can't get there. An index that isn't in the tree lies in the
    // space around it.
    std::optional<int> WarpPath(int from, int to) const;
    bool CanFly(int from, int to) const;    // a fleet can fly there through gates that are open
    bool CanMoveFromHome(int index) const;  // true: no gate on the way from the player's home is closed
private:
    using Chain = std::vector<const EventSectorLinkData*>;
    Chain Up(int index) const;  // the sector and all sectors above it
    std::pair<Link, bool> FindOrAdd(int index);
    std::map<int, Link> mLinks;
};

}  // namespace qd
