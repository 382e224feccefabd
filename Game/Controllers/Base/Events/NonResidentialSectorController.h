#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityTargetMarks.h"
#include "Game/Controllers/Base/Events/SectorTree.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/GameController.h"

namespace qd {

class BaseController;

// A sector that exists only while an event runs, with its values and the countdowns to its next changes.
class EventSector : public ObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    int MapId() const { return Node().GetValueOrElse("mapId", -1); }
    std::string ActivityId() const { return "NRS" + Id(); }
    // Marks these fleets, and everything that they may drop, as targets.
    void SetTargets(const std::vector<std::string>& targets);
    Countdown WarpGateClose{*this, "warpGateCloseCounter"}, SectorLock{*this, "sectorLockCounter"},
        CombatLock{*this, "combatLockCounter"};
private:
    ActivityTargetMarks mMarks;
};

// Whether the player's fleets are let into a sector, and if not, why. `CLOSES`: it will close soon for maintenance.
enum class SectorState { OPEN, NEEDS_BRIDGE, IN_MAINTENANCE, CLOSES, SHUT };

// The sectors of events. Each is at "nonResidentialSectorThemes.INDEX", with the values that the server sends in lines
// that begin with "esd". A sector that has ended keeps its values until its event is gone. The root view makes this
// object; main thread.
class NonResidentialSectorController : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text NON_RESIDENTIAL_SECTOR_THEMES_CONTEXT_PATH = "nonResidentialSectorThemes";

    explicit NonResidentialSectorController(BaseController& base);
    void Init();  // call it once the definitions are there
    Text ControllerTypeName() const override { return "NonResidentialSectorController"; }
    bool Dispatch(Tokens line) override;
    void SetSectorEnd(int mapId);
    void ResponseOnMapClosed(Tokens, int mapId) {
        if (HasSector(mapId)) SetSectorEnd(mapId);
    }

    // Every part of the game that shows a sector's state uses this function. Texts read the same state as "state" of
    // the sector's node.
    SectorState StateOf(int mapId) const;
    // the bridge's level that the player needs for this sector; 0: they may fly there now
    int MissingBridge(int mapId) const;
    // Removes a sector that has ended, once no event needs it any more.
    void RemoveExistingSector(int mapId);

    // ---- Single sectors, by the id of their map ----

    static std::string GetSectorThemeRedirectString(int mapId);  // a redirect to the sector's node

    EventSector* Find(int mapId) const;  // null: the server has never named this sector
    bool HasSector(int mapId) const { return mTree.Find(IndexOf(mapId)); }
    std::vector<SectorTree::Link> GetEventSectorLinks() const { return mTree.All(); }
    bool IsSectorIDLocked(int mapId) const;  // true until the server says that its gate is open
    bool CanMoveFromHome(int mapId) const { return mTree.CanMoveFromHome(IndexOf(mapId)); }
    bool CanFly(int from, int to) const;  // a fleet can fly from one map to the other through the gates between them
    // Whether a fleet can warp from one map to the other. Writes the number of sectors on the way to "warpPathLen".
    bool CanWarp(int from, int to) const;
    bool IsSectorInMaintenance(int mapId) const;
    int StaticSectorOf(Text faction) const;  // the map of the faction's sector that always exists; 0: none

    // ---- Maintenance, as its announcer tells it: seconds, and the part of the lock's time that is left ----

    void UpdateSectorMaintenance(Text mapIds, float combatTime, float lockTime, float lockProgress);
    void UpdateSectorMaintenanceState(bool isActive);
    // Writes the timers of the sector behind a gate, for the menu of that gate.
    void UpdateWarpGateMaintenanceTimer(int staticDestination) const;

    // ---- The sector that the player tracks, also after the next start: its index, 0 for none ----

    void SetTrackedSectorSlot(int index);
    int GetTrackedSectorSlot() const;

    Event<EventSectorLinkData&> OnAddEventSector, OnRemoveEventSector, OnUpdateEventSectorParent, OnRefreshEventSector;
    Event<int> OnSectorEnd, OnSectorTargets;  // the id of the sector's map

private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorController>();
    static const LineTable<NonResidentialSectorController> LINES;
    static int IndexOf(int mapId);  // the sector's index; -1: there is no such map
    void SetSectorStartup(int mapId, int parentMapId, bool isStatic, Text theme, bool allowsPvP, Text warping,
        Text shortName, Text faction, bool hasTarget, Text activityTheme, Text lootType, Text lootDescription,
        Text gateName, std::optional<Text> factions, std::optional<Text> escorts, std::optional<Text> hulls);
    void SetSectorLock(int mapId, int isLocked);
    void SetBridge(int mapId, int level);
    void SetWarpGate(
        int mapId, SkippedToken, SkippedToken, SkippedToken, int lockState, float remaining, float progress) {
        AddWarpGateCountdown(mapId, remaining, lockState, progress);
    }
    void AddWarpGateCountdown(int mapId, float remaining, int lockState, float progress);
    void OnWarpGateCountComplete(int mapId) const;
    void ShowMaintenance(EventSector& sector) const;
    void ShowStates() const;
    void SetSectorTargets(int mapId, Text targets);
    void ListTargets(Text defined, int mapId);
    Ref<EventSector> FindOrAdd(int mapId);
    // counts a change in the data tree, so that conditions about all sectors are checked again
    void Count(Text index) const;
    const WeakRef<BaseController> mBase;
    SectorTree mTree;
    struct {
        std::string Sectors;
        // seconds, except `Left`: that is the part of the lock's time that is left, 0 to 1
        double ToldAt = 0, Combat = 0, Lock = 0, Left = 0;
    } mMaintenance;
};

}  // namespace qd
