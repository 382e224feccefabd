#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <optional>
#include <vector>

namespace qd {

// `ENABLED_LOCAL`: ships can only warp within the sector.
enum class EventSectorWarpingMode { DISABLE, ENABLED, ENABLED_LOCAL };

// A sector in the tree, with its parent. Objects that show the tree may keep these records.
struct EventSectorLinkData : ZelObject {
    int Id = 0;                           // the sector's index
    int ParentId = -1;                    // the parent's index, as the server says; -1: none
    WeakRef<EventSectorLinkData> Parent;  // null until the parent is known
    EventSectorWarpingMode WarpingMode = EventSectorWarpingMode::ENABLED;
    int LockState = 0;  // 1: the sector's gate is closed
    bool IsOrphan() const { return Parent ? Parent->Id != ParentId : ParentId >= 0; }
    bool LetsPass() const { return WarpingMode == EventSectorWarpingMode::ENABLED && LockState != 1; }
};

// The tree of sectors. The sectors of events are below other sectors. The space around all sectors isn't in the tree.
// This class only knows how sectors are connected. Main thread.
class SectorTree {
public:
    using Link = Ref<EventSectorLinkData>;
    struct Change {
        Link Added, AddedParent;
        bool HasNewParent = false;
    };
    // Adds a sector or moves it. A sector that would be below itself gets no parent.
    Change Set(int index, int parentIndex, EventSectorWarpingMode mode);
    // Removes a sector. The sectors below it have no parent until it is added again. Null: the tree doesn't have the
    // sector.
    Link Remove(int index);
    EventSectorLinkData* Find(int index) const;
    std::vector<Link> All() const;

    // How many sectors a warp crosses; no value: there is no way. An index that isn't in the tree stands for the space
    // around the sectors.
    std::optional<int> WarpPath(int from, int to) const;
    bool CanFly(int from, int to) const;    // a fleet can fly from one sector to the other through open gates
    bool CanMoveFromHome(int index) const;  // true: no gate on the way from the player's home is closed
private:
    using Chain = std::vector<const EventSectorLinkData*>;
    Chain Up(int index) const;  // the sector itself, then all sectors above it
    std::pair<Link, bool> FindOrAdd(int index);
    std::map<int, Link> mLinks;
};

}  // namespace qd
