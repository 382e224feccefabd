#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityMarks.h"
#include "Game/Controllers/Base/Events/SectorTree.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/GameController.h"

namespace qd {

class BaseController;

// A sector that is there while an event runs: its values, and how long it stays as it is.
class EventSector : public ObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    int MapId() const { return Node().GetValueOrElse("mapId", -1); }
    std::string ActivityId() const { return "NRS" + Id(); }
    void SetTargets(const std::vector<std::string>& targets);  // fleets; all that they may drop is marked, too
    Countdown WarpGateClose{*this, "warpGateCloseCounter"}, SectorLock{*this, "sectorLockCounter"},
        CombatLock{*this, "combatLockCounter"};
private:
    ActivityMarks mMarks;
};

// Whether the player's fleets are let into a sector, and what keeps them out. `CLOSES`: maintenance is announced.
enum class SectorState { OPEN, NEEDS_BRIDGE, IN_MAINTENANCE, CLOSES, SHUT };

// The sectors of events, each at "nonResidentialSectorThemes.INDEX" with all that the server says of it. Its lines
// begin with "esd". One that has ended keeps its values until its event goes. A job of the root view; main thread.
class NonResidentialSectorController : public GameController {
    using Text = std::string_view;
public:
    static constexpr Text NON_RESIDENTIAL_SECTOR_THEMES_CONTEXT_PATH = "nonResidentialSectorThemes";

    explicit NonResidentialSectorController(BaseController& base);
    void Init();  // the definitions are there
    Text ControllerTypeName() const override { return "NonResidentialSectorController"; }
    bool Dispatch(Tokens line) override;
    void SetSectorEnd(int mapId);
    void ResponseOnMapClosed(Tokens, int mapId) {
        if (HasSector(mapId)) SetSectorEnd(mapId);
    }

    // The one answer for all that shows a sector; texts read its name at "state" there.
    SectorState StateOf(int mapId) const;
    int MissingBridge(int mapId) const;  // the bridge's level that the player needs to go there; 0: they may go now
    // Call it once no event needs the sector any more. One that hasn't ended stays.
    void RemoveExistingSector(int mapId);

    // ---- What is known; by the id of the sector's map ----

    static std::string GetSectorThemeRedirectString(int mapId);  // leads to all that is known of it

    EventSector* Find(int mapId) const;  // null for one that never was
    bool HasSector(int mapId) const { return mTree.Find(IndexOf(mapId)); }
    std::vector<SectorTree::Link> GetEventSectorLinks() const { return mTree.All(); }
    bool IsSectorIDLocked(int mapId) const;  // until the server says that its gate is open
    bool CanMoveFromHome(int mapId) const { return mTree.CanMoveFromHome(IndexOf(mapId)); }
    bool CanFly(int from, int to) const;   // through the gates on the way
    bool CanWarp(int from, int to) const;  // the number of sectors on the way is "warpPathLen" then
    bool IsSectorInMaintenance(int mapId) const;
    int StaticSectorOf(Text faction) const;  // the map of one that always runs; 0 without one

    // ---- Maintenance, as its announcer tells it: seconds, and the part of the lock's time that is left ----

    void UpdateSectorMaintenance(Text mapIds, float combatTime, float lockTime, float lockProgress);
    void UpdateSectorMaintenanceState(bool isActive);
    // Leads the menu of a gate to the timers of the sector behind it.
    void UpdateWarpGateMaintenanceTimer(int staticDestination) const;

    // ---- The one that the player keeps in sight, also after the next start: its index, 0 for none ----

    void SetTrackedSectorSlot(int index);
    int GetTrackedSectorSlot() const;

    Event<EventSectorLinkData&> OnAddEventSector, OnRemoveEventSector, OnUpdateEventSectorParent, OnRefreshEventSector;
    Event<int> OnSectorEnd, OnSectorTargets;  // the map's id

private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorController>();
    static const LineTable<NonResidentialSectorController> LINES;
    static int IndexOf(int mapId);  // -1 for what is no map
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
    void Count(Text index) const;  // so that conditions over all sectors are worked out anew
    const WeakRef<BaseController> mBase;
    SectorTree mTree;
    struct {
        std::string Sectors;
        double ToldAt = 0, Combat = 0, Lock = 0, Left = 0;  // seconds, but the last: a part of the lock
    } mMaintenance;
};

}  // namespace qd
