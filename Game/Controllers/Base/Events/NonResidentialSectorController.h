#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityTargetMarks.h"
#include "Game/Controllers/Base/Events/SectorConnections.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/GameController.h"

namespace qd {

class BaseController;

// A sector that exists only while an event runs, and the countdowns to its next changes.
class EventSector : public ObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    int MapId() const { return Node().GetValueOrElse("mapId", -1); }
    std::string ActivityId() const { return "NRS" + Id(); }
    void SetTargets(const std::vector<std::string>& targets);
    Countdown WarpGateClose{*this, "warpGateCloseCounter"}, SectorLock{*this, "sectorLockCounter"},
        CombatLock{*this, "combatLockCounter"};
private:
    ActivityTargetMarks mMarks;
};

// Whether the player's fleets may fly into a sector, and if not, why. `CLOSES`: they may, but it will soon close for
// maintenance.
enum class SectorState { OPEN, NEEDS_BRIDGE, IN_MAINTENANCE, CLOSES, SHUT };

// The sectors that exist only during an event. The server sends their values in lines that begin with "esd". In the
// data tree, a sector is at "nonResidentialSectorThemes.INDEX", even after its end, until the event is removed. Main
// thread.
class NonResidentialSectorController : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text NON_RESIDENTIAL_SECTOR_THEMES_CONTEXT_PATH = "nonResidentialSectorThemes";

    explicit NonResidentialSectorController(BaseController& base);
    void Init();  // call it once the game's definitions are loaded
    Text ControllerTypeName() const override { return "NonResidentialSectorController"; }
    bool Dispatch(Tokens line) override;
    void SetSectorEnd(int mapId);
    void ResponseOnMapClosed(Tokens, int mapId) {
        if (HasSector(mapId)) SetSectorEnd(mapId);
    }

    // All parts of the game that show a sector's state use this function.
    SectorState StateOf(int mapId) const;
    // The level that the player's bridge needs for this sector; 0: the bridge's level is high enough.
    int MissingBridgeLevel(int mapId) const;
    // Removes the node of a sector that has ended. Call it once no event uses the sector.
    void RemoveExistingSector(int mapId);

    // ---- Single sectors, by the id of their map ----

    // returns ">!/PATH", a value that links to the sector's node
    static std::string GetSectorThemeRedirectString(int mapId);

    EventSector* Find(int mapId) const;  // null: the server hasn't sent this sector
    bool HasSector(int mapId) const { return mConnections.Find(IndexOf(mapId)); }
    std::vector<SectorConnections::Link> GetEventSectorLinks() const { return mConnections.All(); }
    bool IsSectorIDLocked(int mapId) const;  // true until the server opens the sector's gate
    bool CanMoveFromHome(int mapId) const { return mConnections.CanMoveFromHome(IndexOf(mapId)); }
    bool CanFly(int from, int to) const;  // whether all gates on the way are open
    // Whether a fleet can warp from one map to the other. Writes the number of sectors on the way to "warpPathLen".
    bool CanWarp(int from, int to) const;
    bool IsSectorInMaintenance(int mapId) const;
    int StaticSectorOf(Text faction) const;  // the map of the sector where this faction always is; 0: there is none

    // ---- Maintenance; times are in seconds, and `lockProgress` is the part of the lock's time that is left ----

    void UpdateSectorMaintenance(Text mapIds, float combatTime, float lockTime, float lockProgress);
    void UpdateSectorMaintenanceState(bool isActive);
    // Writes the maintenance times of the sector behind this gate, for the gate's menu.
    void UpdateWarpGateMaintenanceTimer(int staticDestination) const;

    // ---- The index of the sector that the player tracks; 0: none. The client saves it ----

    void SetTrackedSectorSlot(int index);
    int GetTrackedSectorSlot() const;

    Event<EventSectorLinkData&> OnAddEventSector, OnRemoveEventSector, OnUpdateEventSectorParent, OnRefreshEventSector;
    Event<int> OnSectorEnd, OnSectorTargets;  // the value is the id of the sector's map

private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorController>();
    static const LineTable<NonResidentialSectorController> LINES;
    static int IndexOf(int mapId);  // the sector's index; -1: there is no such map
    void SetSectorStartup(int mapId, int parentMapId, bool isStatic, Text theme, bool allowsPvp, Text warping,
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
    // Adds 1 to a counter in the data tree. Conditions that depend on all sectors contain the counter, so they are
    // checked again.
    void Count(Text index) const;
    const WeakRef<BaseController> mBase;
    SectorConnections mConnections;
    struct {
        std::string Sectors;
        // What the server has said about the next maintenance, and when. `Combat` and `Lock` are the remaining seconds
        // of two countdowns. `Left` is the part of the second countdown that remains, from 0 to 1.
        double ToldAt = 0, Combat = 0, Lock = 0, Left = 0;
    } mMaintenance;
};

}  // namespace qd
