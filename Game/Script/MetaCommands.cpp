#include "Game/Script/MetaCommands.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaSpawnerController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Script/ScriptOverrides.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/Maps/PlanetView.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Script/ScriptInstance.h"

namespace qd {

static constexpr std::string_view LESSON_BATTLE = "1";

ScriptCommands MetaCommands::GetCommands() const {
    using M = MetaCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&M::ConnectMeta>("connectMeta"),
        ScriptCommand::Of<&M::EnableMetaConnections>("enableMetaConnections"),
        ScriptCommand::Of<&M::DisposeMetaConnections>("disposeMetaConnections"),
        ScriptCommand::Of<&M::SetPlanetSize>("setPlanetSize"),
        ScriptCommand::Of<&M::CreateBase>("createBase"),
        ScriptCommand::Of<&M::CreateAsteroid>("createAsteroid"),
        ScriptCommand::Of<&M::CreateFleet<false>>("createEnemyFleet"),
        ScriptCommand::Of<&M::CreateFleet<true>>("createPlayerFleet"),
        ScriptCommand::Of<&M::SetFleetStats>("setFleetStats"),
        ScriptCommand::Of<&M::MoveFleet>("moveFleet"),
        ScriptCommand::Of<&M::MoveFleetToInterceptAtPos>("moveFleetToInterceptAtPos"),
        ScriptCommand::Of<&M::RemoveFleet>("removeFleet"),
        ScriptCommand::Of<&M::SetFleetInBattle>("setFleetInBattle"),
        ScriptCommand::Of<&M::SetFleetBattleResolved>("setFleetBattleResolved"),
        ScriptCommand::Of<&M::ResetFleetIdle>("resetFleetIdle"),
        ScriptCommand::Of<&M::SelectFleet>("selectFleet"),
        ScriptCommand::Of<&M::SetAsteroidTimer>("setAsteroidTimer"),
        ScriptCommand::Of<&M::SetMaxElapsedTimer>("setMaxElapsedTimer"),
        ScriptCommand::Of<&M::SetCameraAtMetaPos>("setCameraAtMetaPos"),
        ScriptCommand::Of<&M::SetPlanetBackgroundInfo>("setPlanetBackgroundInfo"),
        ScriptCommand::Of<&M::DoNothing>("findBasesClosestToBase"),
        ScriptCommand::Of<&M::DoNothing1>("findBasePosition"),
        ScriptCommand::Of<&M::DoNothing0>("testMeta"),
        ScriptCommand::Of<&M::LocateFleet>("locateFleet"),
        ScriptCommand::AnsweredOnFailure<&M::SelectPlayerBase>("selectPlayerBase"),
        ScriptCommand::Of<&M::ScrollToBase>("scrollToBase"),
    };
    return COMMANDS;
}

void MetaCommands::Dispose() {
    DisposeMetaConnections();
    ScriptFunctionLibrary::Dispose();
}

// ---- The map ----

void MetaCommands::ConnectMeta(int mapId, MetaConnectionType type) {
    SafeDispose(mMetaHandle);
    mMetaHandle = doors::Maps::Connect(mapId, type);
}

void MetaCommands::DisposeMetaConnections() {
    SafeDispose(mMetaHandle);
    SafeDispose(mSecondaryMetaHandle);
}

// Switches the connections to the servers of all maps on or off. Maps that were opened while the connections were off
// are empty, so they are requested afterwards.
static void SwitchMapServers(std::string_view, bool isOn) {
    if (const Ref<SectorGatewayConnection> comms = doors::RootView::SectorComms()) comms->Enable(isOn);
    if (isOn) doors::Maps::RequestMissingMaps();
}

void MetaCommands::EnableMetaConnections(bool isEnabled) { ScriptOverrides::Switch(&SwitchMapServers, isEnabled); }

MetaController* MetaCommands::Map() const {
    MetaController* map = mMetaHandle ? mMetaHandle->Controller() : nullptr;
    if (!map) log.Error(this, "Meta connection not yet established");
    return map;
}

MetaFleetController* MetaCommands::FindFleet(Text id) const {
    const MetaController* map = Map();
    auto* fleet = map ? map->FindObj<MetaFleetController>(id) : nullptr;
    if (map && !fleet) log.Error(this, "Unable to find fleet: ", id);
    return fleet;
}

// Passes a line to the map as if the map's server had sent it. Once all scripts have ended, the server is asked for the
// map's real objects.
void MetaCommands::SendLine(MetaController* map, std::initializer_list<Text> line) const {
    if (!map) return;
    doors::Maps::SetStaged(map->MapId());
    ScriptOverrides::RestoreLater("staged maps", [] { doors::Maps::RequestMissingMaps(); });
    try {
        map->Dispatch(Tokens(line.begin(), line.size()));
    } catch (const std::exception& error) {
        const std::string said = JoinTokens(Tokens(line.begin(), line.size()));
        log.Remote("CRITICAL.Script.DispatchMeta", this, "Failed processing tutorial message [", map->MapId(),
            "]: ", said, " Error: ", error);
    }
}

// ---- Objects on the map ----

void MetaCommands::SetPlanetSize(Text width, Text height, Text visual, Text battleLocked) {
    SendLine(Map(), {"s", width, height, visual, battleLocked});
}

void MetaCommands::CreateBase(
    Text id, Text type, Text x, Text y, Text name, Text level, bool isProtected, Text vipRank) {
    MetaController* map = Map();
    SendLine(map, {"t", id, type});
    SendLine(map, {"ac", id, x, y, Config::Inst().USER_ID});
    SendLine(map, {"av", id, level, isProtected ? "1" : "0", name, vipRank});
}

void MetaCommands::CreateAsteroid(Text id, Text type, Text level, Text x, Text y, Text spawnLevel, Text spawnTime) {
    MetaController* map = Map();
    SendLine(map, {"t", id, type});
    SendLine(map, {"ac", id, level, "0"});
    SendLine(map, {"p", id, x, y});
    SendLine(map, {"av", id, "1", spawnLevel, spawnTime});
}

template <bool IS_PLAYERS> void MetaCommands::CreateFleet(Text id, Text owner, Text baseFleet, Text type, Text level,
    Text playerLevel, Text name, Text player, Text x, Text y, Text rotation, Text vipRank) {
    MetaController* map = Map();
    SendLine(map, {"t", id, type});
    SendLine(map, {"ac", id, owner, baseFleet, level, "", IS_PLAYERS ? "p" : "FleetTemplateAsteroid0002", ""});
    SendLine(map, {"an", id, name, level, player, playerLevel, "0:0", "0", vipRank});
    SendLine(map, {"p", id, x, y, rotation});
    SendLine(map, {"end", id});
}

void MetaCommands::SetFleetStats(Text id, Text health, Text cargo, Text capacity) {
    SendLine(Map(), {"av", id, health, cargo, capacity, "0", "0"});
}

// ---- What fleets do ----

static std::string Whole(float value) { return ToText(static_cast<int>(value)); }

void MetaCommands::MoveFleet(Text id, int x, int y, float totalTime) {
    const MetaFleetController* fleet = FindFleet(id);
    if (fleet)
        SendLine(Map(),
            {"m", id, Whole(fleet->Pos().x), Whole(fleet->Pos().y), ToText(x), ToText(y), "0", ToText(totalTime),
                ToText(totalTime / 1000)});
}

void MetaCommands::MoveFleetToInterceptAtPos(Text id, Text target, float endX, float endY, float totalTime) {
    constexpr float DISTANCE = 40;  // the distance from the other fleet at which this fleet stops
    const MetaFleetController* fleet = FindFleet(id);
    if (!fleet) return;
    const Vector2 from = fleet->Pos(), way = Vector2(endX, endY) - from;
    if (length(way) < 1) return log.Error(this, "Fleets are already on top of each other");
    const Vector2 to = from + way - normalize(way) * DISTANCE;
    SendLine(Map(),
        {"mi", id, target, "1", Whole(from.x), Whole(from.y), Whole(to.x), Whole(to.y), "0", ToText(totalTime),
            ToText(totalTime / 1000)});
}

void MetaCommands::RemoveFleet(Text id, Text reason) {
    if (FindFleet(id)) SendLine(Map(), {"r", id, reason});
}

void MetaCommands::SetFleetInBattle(Text id, bool isBaseAttack, float remaining) {
    if (FindFleet(id))
        SendLine(
            Map(), {"bj", id, LESSON_BATTLE, LESSON_BATTLE, ToText(remaining), isBaseAttack ? "1" : "0", "", "", "0"});
}

void MetaCommands::SetFleetBattleResolved(Text id, Text result) {
    if (FindFleet(id)) SendLine(Map(), {"br", id, LESSON_BATTLE, result});
}

void MetaCommands::ResetFleetIdle(Text id) {
    const MetaFleetController* fleet = FindFleet(id);
    if (fleet)
        SendLine(Map(), {"i", id, Whole(fleet->Pos().x), Whole(fleet->Pos().y), ToText(fleet->DisplayRotation())});
}

void MetaCommands::SelectFleet(Text id) {
    const MetaFleetController* fleet = FindFleet(id);
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleet || !fleets) return;
    if (fleet->IsOwnedByLocalPlayer()) fleets->SelectFleet(ToText(fleet->FleetId()));
    else log.Error(this, "Cannot select a fleet that doesn't belong to the player: ", id);
}

void MetaCommands::SetAsteroidTimer(Text id, float seconds) {
    const MetaController* map = Map();
    auto* asteroid = map ? map->FindObj<PlanetAsteroidController>(id) : nullptr;
    if (asteroid) asteroid->SetTimer(seconds);
    else if (map) log.Error(this, "Unable to find asteroid: ", id);
}

void MetaCommands::SetMaxElapsedTimer(Text id, float seconds) {
    const MetaController* map = Map();
    auto* asteroid = map ? map->FindObj<PlanetAsteroidController>(id) : nullptr;
    if (asteroid) asteroid->SetMaxElapsedTimer(seconds);
    else if (map) log.Error(this, "Unable to find asteroid: ", id);
}

// ---- What the player sees ----

void MetaCommands::SetCameraAtMetaPos(Vector2 place) {
    const auto* view = GetView<MetaView>(IfOtherView::LOGGED);
    if (view && view->GetScrollCamera()) view->GetScrollCamera()->JumpTo(place);
}

// The look of a planet comes from the map of its sector. During a lesson, no server sends that map, so this function
// fills it.
void MetaCommands::SetPlanetBackgroundInfo(Text type) {
    const MetaController* map = Map();
    if (!map || !GetView<PlanetView>(IfOtherView::LOGGED)) return;
    const int planet = map->MapId(), sector = MetaUtils::GetSectorMap(planet);
    SafeDispose(mSecondaryMetaHandle);
    mSecondaryMetaHandle = doors::Maps::Connect(sector, MetaConnectionType::FleetExtended);
    MetaController* behind = mSecondaryMetaHandle ? mSecondaryMetaHandle->Controller() : nullptr;
    const std::string id = ToText(sector) + ":" + ToText(planet);
    SendLine(behind, {"s", "1000", "1000", "", "0"});
    SendLine(behind, {"t", id, type});
    SendLine(behind, {"o", id, "0", "0", "100", "0", ToText(planet), ""});
    SendLine(behind, {"eof"});
}

void MetaCommands::LocateFleet(int level, Text type, Text missionId, FleetLocationType by) {
    const FleetQuery target{.SoughtBy = static_cast<FleetQuery::By>(by),
        .Type = std::string(type),
        .Level = level,
        .MissionId = std::string(missionId)};
    doors::Maps::LocateFleet(target, 0);
}

static const PlanetView* HomePlanetView() {
    return doors::Views::CurrentMapId() == doors::Maps::HomePlanet() ? PlanetView::Current() : nullptr;
}

void MetaCommands::ScrollToBase() {
    const PlanetView* view = HomePlanetView();
    if (view && view->GetScrollCamera()) view->GetScrollCamera()->JumpTo(view->HomePos());
}

void MetaCommands::SelectPlayerBase() {
    const PlanetView* view = HomePlanetView();
    if (!view) {
        const auto wait = New<ScriptWait>();
        wait->FinishWith("ERR");
        return Instance().WaitFor(wait);
    }
    ScrollToBase();
    doors::Hud::SelectObject(view->ShownController().FindObj<PlanetBaseController>(
        [](const PlanetBaseController& base) { return base.IsOwnedByLocalPlayer(); }));
}

}  // namespace qd
