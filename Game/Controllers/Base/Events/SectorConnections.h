#pragma once
#include "Platform/Base/Object.h"
#include <map>
#include <optional>
#include <vector>

namespace qd {

// `ENABLED_LOCAL`: ships can warp within the sector, but not into other sectors.
enum class EventSectorWarpingMode { DISABLE, ENABLED, ENABLED_LOCAL };

// A sector in the tree of all sectors (see `SectorConnections`). Other classes may keep a reference to it.
struct EventSectorLinkData : ZelObject {
    int Id = 0;
    int ParentId = -1;                    // the index that the server has sent for the parent; -1: none
    WeakRef<EventSectorLinkData> Parent;  // null until the server has sent the parent
    EventSectorWarpingMode WarpingMode = EventSectorWarpingMode::ENABLED;
    int LockState = 0;  // 1: the sector's gate is closed
    bool IsOrphan() const { return Parent ? Parent->Id != ParentId : ParentId >= 0; }
    bool LetsPass() const { return WarpingMode == EventSectorWarpingMode::ENABLED && LockState != 1; }
};

// How the sectors are connected, as a tree. The sectors of events are below other sectors. Main thread.
class SectorConnections {
public:
    using Link = Ref<EventSectorLinkData>;
    struct Change {
        Link Added, AddedParent;
        bool HasNewParent = false;
    };
    // Adds a sector, or gives it another parent. If the sector would then be above itself, it gets no parent.
    Change Set(int index, int parentIndex, EventSectorWarpingMode mode);
    // Removes a sector. The sectors below it have no parent until it is added again. Returns null if the tree doesn't
    // have the sector.
    Link Remove(int index);
    EventSectorLinkData* Find(int index) const;
    std::vector<Link> All() const;

    // How many sectors a warp crosses; no value: a warp isn't possible. An index that isn't in the tree stands for the
    // space around all sectors.
    std::optional<int> WarpPath(int from, int to) const;
    bool CanFly(int from, int to) const;    // whether all gates between the two sectors are open
    bool CanMoveFromHome(int index) const;  // whether all gates between the player's home and this sector are open
private:
    using Chain = std::vector<const EventSectorLinkData*>;
    Chain Up(int index) const;  // the sector itself, then its parent, and so on up to the top
    std::pair<Link, bool> FindOrAdd(int index);
    std::map<int, Link> mLinks;
};

}  // namespace qd
