#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/FleetTemplates.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/EnumNames.h"

namespace qd {

static constexpr std::string_view TRACKED_SETTING = "meta.trackedSectorSlot";

// Handles the server's messages about the sectors of events, which begin with "esd".
const LineTable<NonResidentialSectorController> NonResidentialSectorController::LINES(
    {
        // a sector opens; these are its values
        {decltype(LINES)::On<&NonResidentialSectorController::SetSectorStartup>("base", 15)},
        // the sector is gone
        {decltype(LINES)::On<&NonResidentialSectorController::SetSectorEnd>("end", 3)},
        // whether the sector is closed for maintenance, 1 or 0
        {decltype(LINES)::On<&NonResidentialSectorController::SetSectorLock>("ssl", 4)},
        // when the gate to the sector opens or closes
        {decltype(LINES)::On<&NonResidentialSectorController::SetWarpGate>("dym", 9)},
        // the level of the bridge that the sector asks for
        {decltype(LINES)::On<&NonResidentialSectorController::SetBridge>("brl", 4)},
        // the fleets that players can fight there: FLEET;FLEET
        {decltype(LINES)::On<&NonResidentialSectorController::SetSectorTargets>("ppt", 4)},
    },
    1);

// ---- Single sectors ----

void EventSector::Init() {
    Write({{"lockState", -1}, {"allowPvP", 1}, {"warpingMode", 1}, {"requiresAlliance", 0}, {"isLocked", 0}});
    for (Countdown* timer : {&WarpGateClose, &SectorLock, &CombatLock}) timer->Stop();
}

void EventSector::SetTargets(const std::vector<std::string>& targets) {
    mMarks.Set(targets, ActivityId());
    const Ref<ContextList> list = Node().Get<ContextList>("targets");
    if (!list) return;
    list->Clear();
    for (const std::string& target : targets) list->SetItem("NEW", ">!/objects." + target);
}

// ---- All sectors ----

NonResidentialSectorController::NonResidentialSectorController(BaseController& base)
    : GameController(NON_RESIDENTIAL_SECTOR_THEMES_CONTEXT_PATH), mBase(&base) {
    Register<EventSector>("EventSector");
    doors::Maps::EventSectors.SetObject(this);
    // The player's bridge may have a new level, which opens more sectors.
    doors::RootView::OnBaseChanged.Add<&NonResidentialSectorController::ShowStates>(this);
    Init();
}

void NonResidentialSectorController::Init() {
    RefreshInstancesContext();
    Context& node = *CurrentContext();
    for (const char* key :
        {"lockIndex", "warpIndex", "pvpIndex", "warpPathLen", "trackedSectorSlot", "isSectorMaintenanceActive"})
        node.SetItem(key, 0);
    node.SetItem("trackedSector", ">!/static.emptySector");
    node.SetItem("maintenanceSector", "");
}

int NonResidentialSectorController::IndexOf(int mapId) { return mapId < 1 ? -1 : MetaUtils::GetSectorSlot(mapId) - 1; }

void NonResidentialSectorController::Count(Text index) const {
    CurrentContext()->SetItem(index, CurrentContext()->GetValueOrElse(index, 0) + 1);
}

bool NonResidentialSectorController::Dispatch(Tokens line) {
    if (line.size() < 3 || line[0] != "esd") return false;
    int mapId = 0;
    if (FromText(line[2], mapId) && IndexOf(mapId) < 0) throw BadLine("no sector has the map " + std::string(line[2]));
    const bool isTaken = LINES.Dispatch(*this, line) || FleetTemplates::DispatchSector(line);
    ShowStates();
    return isTaken;
}

std::string NonResidentialSectorController::GetSectorThemeRedirectString(int mapId) {
    return fmt::format(">!/{}.{}", NON_RESIDENTIAL_SECTOR_THEMES_CONTEXT_PATH, IndexOf(mapId));
}

void NonResidentialSectorController::RemoveExistingSector(int mapId) {
    if (Find(mapId) && !HasSector(mapId)) RemoveInstance(ToText(IndexOf(mapId)));
}

EventSector* NonResidentialSectorController::Find(int mapId) const {
    return FindObj<EventSector>(ToText(IndexOf(mapId)));
}

Ref<EventSector> NonResidentialSectorController::FindOrAdd(int mapId) {
    if (Find(mapId)) return Find(mapId);
    const std::string index = ToText(IndexOf(mapId));
    return dynamic_cast<EventSector*>(CreateInstance({.Id = index, .Type = "EventSector", .Kind = "EventSector"}));
}

// ---- Start and end ----

static std::string DecodeSpaces(std::string_view text) {
    constexpr std::string_view BLANK = "[SPACE]";
    std::string result(text);
    for (size_t at = 0; (at = result.find(BLANK, at)) != result.npos; ++at) result.replace(at, BLANK.size(), " ");
    return result;
}

static void WriteList(Context& node, std::string_view key, std::optional<std::string_view> texts) {
    const Ref<ContextList> list = node.Get<ContextList>(key);
    if (!list) return;
    list->Clear();
    if (!texts || texts->empty()) return;
    for (const std::string_view text : Split(*texts, ';')) list->SetItem("NEW", ContextValue::Plain(text));
}

// returns 1 if fleets may have escorts, 0 if not, and -1 for an unknown mode
static int EscortMode(std::string_view mode) {
    std::string lower(mode);
    std::ranges::transform(lower, lower.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    if (lower == "enabled") return 1;
    return lower == "disabled" ? 0 : -1;
}

void NonResidentialSectorController::SetSectorStartup(int mapId, int parentMapId, bool isStatic, Text theme,
    bool allowsPvp, Text warping, Text shortName, Text faction, bool hasTarget, Text activityTheme, Text lootType,
    Text lootDescription, Text gateName, std::optional<Text> factions, std::optional<Text> escorts,
    std::optional<Text> hulls) {
    const bool isNew = !Find(mapId);
    const Ref<EventSector> sector = FindOrAdd(mapId);
    if (!sector) return;
    const int index = IndexOf(mapId);
    const auto to = [](const char* place, Text name) { return ">!/" + std::string(place) + "." + std::string(name); };
    sector->Write({{"sectorId", ToText(mapId)}, {"isActive", 1}, {"isEventSector", 1}, {"mapId", ToText(mapId)},
        {"parentMapId", ToText(parentMapId)}, {"slotId", index}, {"hasTarget", hasTarget ? 1 : 0},
        {"isStatic", isStatic ? 1 : 0}, {"factionType", to("factions", faction.empty() ? "IVRA" : faction)},
        {"faction", GameContextUtils::MapFactionName(faction)},
        {"theme", to("dialog.zezuRoduSectorActivityTheme", activityTheme)},
        {"lootType", to("dialog.zezuRoduLootType", lootType)},
        {"lootDescription", to("dialog.zezuRoduLootDescription", lootDescription)},
        {"timer", ">!/" + sector->FullContextStr() + ".warpGateCloseCounter"},
        {"escortMode", EscortMode(escorts.value_or(""))}});
    if (sector->IsDisposed()) return;
    if (isNew) ShowMaintenance(*sector);
    Context& node = sector->Node();
    node.SetItem("shortName", DecodeSpaces(shortName));
    node.SetItem("warpGateName", DecodeSpaces(gateName));
    WriteList(node, "allowedFactions", factions);
    WriteList(node, "allowedHulls", hulls);
    using enum EventSectorWarpingMode;
    EventSectorWarpingMode mode = DISABLE;
    if (warping == "enabled") mode = ENABLED;
    else if (warping == "enabled_local") mode = ENABLED_LOCAL;
    const auto change = [&](Text key, int value, Text index) {
        if (node.GetValueOrElse(key, -1) == value) return;
        node.SetItem(key, value);
        Count(index);
    };
    change("allowPvP", allowsPvp ? 1 : 0, "pvpIndex");
    change("warpingMode", static_cast<int>(mode), "warpIndex");
    const std::string look = "sectorThemes." + std::string(theme);
    if (Context::Root().Exists(look)) node.SetItem("currentSectorTheme", ">!/" + look);
    else
        log.Error("Unable to find sector theme ", theme, " to go along with current event running sector ", mapId, ".");

    const SectorConnections::Change linked = mConnections.Set(index, IndexOf(parentMapId), mode);
    if (linked.AddedParent) OnAddEventSector.Raise(*linked.AddedParent);
    if (linked.Added) OnAddEventSector.Raise(*linked.Added);
    else if (const Ref<EventSectorLinkData> link = mConnections.Find(index))
        (linked.HasNewParent ? OnUpdateEventSectorParent : OnRefreshEventSector).Raise(*link);
    if (ClientSettingsManager::Inst().GetSettingOrElse(TRACKED_SETTING, 0) == index) SetTrackedSectorSlot(index);
    if (isStatic) AddWarpGateCountdown(mapId, 0, 0, 0);
}

void NonResidentialSectorController::SetSectorEnd(int mapId) {
    const int index = IndexOf(mapId);
    const Ref<EventSector> sector = Find(mapId);
    if (sector && sector->Node().GetValueOrElse("lockState", -1) != -1) {
        Count("lockIndex");
        Count("warpIndex");
    }
    const SectorConnections::Link removed = mConnections.Remove(index);
    if (!removed) return;
    if (GetTrackedSectorSlot() == index) SetTrackedSectorSlot(0);
    if (sector) {
        sector->Node().SetItem("targetList", "");
        sector->SetTargets({});
    }
    OnSectorEnd.Raise(mapId);
    OnRemoveEventSector.Raise(*removed);
}

// ---- Gates and locks ----

void NonResidentialSectorController::SetSectorLock(int mapId, int isLocked) {
    if (const Ref<EventSector> sector = Find(mapId)) sector->Node().SetItem("isLocked", isLocked);
    if (const Ref<EventSectorLinkData> link = mConnections.Find(IndexOf(mapId))) OnRefreshEventSector.Raise(*link);
}

void NonResidentialSectorController::SetBridge(int mapId, int level) {
    if (const Ref<EventSector> sector = Find(mapId)) sector->Node().SetItem("bridge", level);
    if (const Ref<EventSectorLinkData> link = mConnections.Find(IndexOf(mapId))) OnRefreshEventSector.Raise(*link);
}

SectorState NonResidentialSectorController::StateOf(int mapId) const {
    const Ref<EventSector> sector = Find(mapId);
    if (MissingBridgeLevel(mapId) > 0) return SectorState::NEEDS_BRIDGE;
    if (sector && sector->Node().GetValueOrElse("isLocked", 0) == 1) return SectorState::IN_MAINTENANCE;
    if (IsSectorInMaintenance(mapId)) return SectorState::CLOSES;
    return IsSectorIDLocked(mapId) ? SectorState::SHUT : SectorState::OPEN;
}

// Writes the state of each sector. "closes" is 1 if the sector will close for maintenance, whatever its state is.
void NonResidentialSectorController::ShowStates() const {
    for (const Ref<EventSector>& sector : FindAllObjectsOf<EventSector>())
        sector->Write({{"state", std::string(EnumName(StateOf(sector->MapId())))},
            {"closes", IsSectorInMaintenance(sector->MapId()) ? 1 : 0}});
}

int NonResidentialSectorController::MissingBridgeLevel(int mapId) const {
    const Ref<EventSector> sector = Find(mapId);
    const int needed = sector ? sector->Node().GetValueOrElse("bridge", 0) : 0;
    return Context::Root().GetValueOrElse("instances.base.Outpost.type.level", needed) < needed ? needed : 0;
}

// Starts the countdown to the next opening or closing of a gate. `remaining` is in seconds. `progress` is the part of
// the countdown that is over, from 0 to 1.
void NonResidentialSectorController::AddWarpGateCountdown(int mapId, float remaining, int lockState, float progress) {
    const Ref<EventSector> sector = Find(mapId);
    if (!sector) return;
    const double over = std::clamp(static_cast<double>(progress), 0.0, 1.0);
    sector->WarpGateClose.Start(over < 1 ? std::max(static_cast<double>(remaining), 0.0) / (1 - over) : 0, over,
        Call::Make<&NonResidentialSectorController::OnWarpGateCountComplete>(this, mapId));
    if (sector->Node().GetValueOrElse("lockState", -1) != lockState) {
        sector->Node().SetItem("lockState", lockState);
        Count("lockIndex");
        Count("warpIndex");
    }
    const Ref<EventSectorLinkData> link = mConnections.Find(IndexOf(mapId));
    if (!link) return;
    link->LockState = lockState;
    OnRefreshEventSector.Raise(*link);
}

void NonResidentialSectorController::OnWarpGateCountComplete(int mapId) const {
    if (const Ref<BaseController> base = mBase.Hold()) base->OnWarpGateClosed.Raise(ToText(mapId));
}

bool NonResidentialSectorController::IsSectorIDLocked(int mapId) const {
    const Ref<EventSector> sector = Find(mapId);
    return sector && sector->Node().GetValueOrElse("lockState", -1) != 0;
}

bool NonResidentialSectorController::CanFly(int from, int to) const {
    return !IsSectorIDLocked(to) && mConnections.CanFly(IndexOf(from), IndexOf(to));
}

bool NonResidentialSectorController::CanWarp(int from, int to) const {
    const int start = IndexOf(from), end = from == to ? start : IndexOf(to);
    const std::optional<int> path = start < 0 || end < 0 ? std::optional<int>() : mConnections.WarpPath(start, end);
    CurrentContext()->SetItem("warpPathLen", path.value_or(0));
    return path.has_value();
}

// ---- Maintenance ----

void NonResidentialSectorController::UpdateSectorMaintenance(
    Text mapIds, float combatTime, float lockTime, float lockProgress) {
    CurrentContext()->SetPlainText("maintenanceSector", lockTime > 0 ? mapIds : "");
    mMaintenance = {.Sectors = std::string(mapIds),
        .ToldAt = TimeManager::GetTimeSeconds(),
        .Combat = combatTime,
        .Lock = lockTime,
        .Left = std::clamp(static_cast<double>(lockProgress), 0.0, 1.0)};
    for (const Ref<EventSector>& sector : FindAllObjectsOf<EventSector>()) ShowMaintenance(*sector);
    ShowStates();
}

// Starts the sector's countdowns to the next maintenance. The server may have announced the maintenance before it sent
// the sector.
void NonResidentialSectorController::ShowMaintenance(EventSector& sector) const {
    const auto& [sectors, toldAt, combat, lock, left] = mMaintenance;
    // the maintenance isn't in this sector
    if (std::ranges::count(Split(sectors, ':'), Text(ToText(sector.MapId()))) == 0) {
        for (Countdown* timer : {&sector.SectorLock, &sector.CombatLock}) timer->Stop();
        return;
    }
    const double since = TimeManager::GetTimeSeconds() - toldAt, whole = left > 0 ? lock / left : 0;
    sector.SectorLock.Start(whole, whole > 0 ? 1 - left + since / whole : 1, nullptr);
    if (combat > 0) sector.CombatLock.Start(combat, since / combat, nullptr);
}

void NonResidentialSectorController::UpdateSectorMaintenanceState(bool isActive) {
    CurrentContext()->SetItem("isSectorMaintenanceActive", isActive ? 1 : 0);
    ShowStates();
}

bool NonResidentialSectorController::IsSectorInMaintenance(int mapId) const {
    if (CurrentContext()->GetValueOrElse("isSectorMaintenanceActive", 0) == 0) return false;
    const std::string sectors = CurrentContext()->GetValueOrElse("maintenanceSector", "");
    return std::ranges::count(Split(sectors, ':'), Text(ToText(mapId))) > 0;
}

void NonResidentialSectorController::UpdateWarpGateMaintenanceTimer(int staticDestination) const {
    const Ref<EventSector> sector = CurrentContext()->GetValueOrElse("isSectorMaintenanceActive", 0) != 0
        ? Find(staticDestination)
        : nullptr;
    if (sector) Context::Root().SetItem("meta.contextMenu.staticDest", ">!/" + sector->FullContextStr());
}

int NonResidentialSectorController::StaticSectorOf(Text faction) const {
    const Ref<EventSector> sector = FindObj<EventSector>([&](const EventSector& each) {
        return each.Node().GetValueOrElse("isStatic", 0) == 1 && each.Node().GetValueOrElse("faction", "") == faction
            && HasSector(each.MapId());
    });
    return sector ? sector->MapId() : 0;
}

// ---- Targets, and the sector that the player tracks ----

void NonResidentialSectorController::SetSectorTargets(int mapId, Text targets) {
    const Ref<EventSector> sector = Find(mapId);
    if (!sector) return;
    sector->Node().SetPlainText("targetList", targets);
    ListTargets("", mapId);
    FleetTemplates::RequestUnknown(
        targets, CallWith<Text>::Make<&NonResidentialSectorController::ListTargets>(this, mapId));
}

void NonResidentialSectorController::ListTargets(Text /*defined*/, int mapId) {
    const Ref<EventSector> sector = Find(mapId);
    if (!sector) return;
    sector->SetTargets(FleetTemplates::ReadTargets(sector->Node().GetValueOrElse("targetList", "")));
    OnSectorTargets.Raise(mapId);
}

int NonResidentialSectorController::GetTrackedSectorSlot() const {
    return CurrentContext()->GetValueOrElse("trackedSectorSlot", 0);
}

void NonResidentialSectorController::SetTrackedSectorSlot(int index) {
    const int slot = index > 0 && mConnections.Find(index) ? index : 0;
    CurrentContext()->SetItem("trackedSectorSlot", slot);
    CurrentContext()->SetItem(
        "trackedSector", slot == 0 ? ">!/static.emptySector" : ">!/" + InstancePath() + "." + ToText(slot));
    ClientSettingsManager::Inst().SetSetting(TRACKED_SETTING, slot);
}

}  // namespace qd
