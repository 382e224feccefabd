#include "Game/Controllers/Meta/HomeAndReachableMaps.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Views.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

HomeAndReachableMaps::HomeAndReachableMaps(MetaConnections& connections) : mConnections(connections) {
    connections.On("g").Add<&HomeAndReachableMaps::ResponseOnWarpGate>(this);
    // "pli,PLANET,…": the planets of a sector
    connections.On("pli").Add<&HomeAndReachableMaps::ResponseOnPlanetInfo>(this);
    connections.On("eof").Add<&HomeAndReachableMaps::ResponseOnMetaEOF>(this);
    doors::Maps::HomePlanet.Set<&HomeAndReachableMaps::HomePlanet>(this);
    doors::Maps::HomeSector.Set<&HomeAndReachableMaps::HomeSector>(this);
    doors::Maps::HomePlanetType.Set<&HomeAndReachableMaps::HomePlanetType>(this);
    doors::Maps::HomeClientCoords.Set<&HomeAndReachableMaps::HomeClientCoords>(this);
    doors::Maps::IsAllowedWarpLocation.Set<&HomeAndReachableMaps::IsAllowedWarpLocation>(this);
    doors::Maps::IsValidPlanet.Set<&HomeAndReachableMaps::IsValidPlanet>(this);
    doors::Maps::IsValidMetaMapId.Set<&HomeAndReachableMaps::IsValidMetaMapId>(this);
    doors::Maps::IsInHomeCluster.Set<&HomeAndReachableMaps::IsInHomeCluster>(this);
}

void HomeAndReachableMaps::Dispose() {
    StopAsking();
    Disposable::Dispose();
}

void HomeAndReachableMaps::SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look) {
    const IShownMap* map = doors::Maps::Shown();
    const int shown = map && !doors::Views::ChangeViewPending() ? map->ShownController().MapId() : NONE;
    const bool hasMoved = mHomePlanet != NONE && planet != mHomePlanet;
    if (hasMoved) mConnections.DisconnectAllMetaMaps();
    if (const size_t end = look.find(';'); end != look.npos) mHomePlanetType = look.substr(0, end);
    mHomePlanet = planet;
    Context::Root().SetItem("hud.homePlanet", planet);
    mBaseCoordinates = {x, y};
    Context::Root().SetItem("hud.homePlace", fmt::format("{} {}", x, y));
    if (width != 0) mPlanetSize.x = static_cast<float>(width);
    if (height != 0) mPlanetSize.y = static_cast<float>(height);
    const int sector = planet < 1 ? NONE : MetaUtils::GetSectorMap(planet);
    if (planet < 1) log.Info("Error: Home planet is set to '", planet, "', check outpost meta id");
    // If the base is still in the same sector, the sector's gates stay, as the server doesn't send them again.
    if (std::exchange(mHomeSector, sector) != sector) {
        mAllowedWarpLocations.clear();
        mValidPlanets.clear();
    }
    StopAsking();
    if (mHomeSector != NONE) mHomeSectorRequest = mConnections.ConnectMeta(mHomeSector, MetaConnectionType::Fleet);
    // `DisconnectAllMetaMaps` has also closed the shown map, so it is opened again.
    if (hasMoved && shown != NONE) doors::Views::RequestMetaView(shown, nullptr);
}

// ---- Lines from maps ----

void HomeAndReachableMaps::StopAsking() {
    SafeDispose(mHomeSectorRequest);
    SafeDispose(mPlanetRequests);
}

static void AddTo(std::vector<int>& maps, int mapId) {
    if (!std::ranges::count(maps, mapId)) maps.push_back(mapId);
}

// The server sends a line for each gate. Its fifth word is the map to which the gate leads.
void HomeAndReachableMaps::ResponseOnWarpGate(Tokens line, int mapId) {
    int destination = NONE;
    if (line.size() < 5 || !FromText(line[4], destination))
        return log.Error("Failed to parse warp gate id: ", JoinTokens(line));
    if (mapId == mHomeSector && destination != NONE) AddTo(mAllowedWarpLocations, destination);
}

// Called when the home sector has sent all its gates. Connects to the maps behind them, to get the lists of their
// planets.
void HomeAndReachableMaps::ResponseOnMetaEOF(Tokens, int mapId) {
    if (mapId != mHomeSector || !mHomeSectorRequest) return;
    StopAsking();
    for (const int behind : std::vector(mAllowedWarpLocations))
        if (Ref<MetaConnectionHandle> handle = mConnections.ConnectMeta(behind, MetaConnectionType::Fleet))
            mPlanetRequests.push_back(std::move(handle));
}

void HomeAndReachableMaps::ResponseOnPlanetInfo(Tokens line, int mapId) {
    if (mapId != mHomeSector) {  // lists of other maps are only used if this class has requested them
        const auto asked = std::ranges::find_if(mPlanetRequests, [&](const auto& handle) {
            const MetaController* map = handle->Controller();
            return map && map->MapId() == mapId;
        });
        if (asked == mPlanetRequests.end()) return;
        const Ref<MetaConnectionHandle> answered = *asked;
        mPlanetRequests.erase(asked);
        answered->Dispose();
    }
    for (const std::string_view token : line.subspan(1)) {
        if (int planet = 0; FromText(token, planet)) AddTo(mValidPlanets, planet);
        else log.Error("Failed to parse planet id: ", token);
    }
}

const Context* HomeAndReachableMaps::HomePlanetType() const {
    return mHomePlanetType.empty() ? nullptr : Context::Root().Exists("objects." + mHomePlanetType);
}

std::string HomeAndReachableMaps::HomeClientCoords() const {
    if (mHomePlanet == NONE || mPlanetSize.x <= 0 || mPlanetSize.y <= 0) return {};
    const Vector2 shown = MetaUtils::PlanetToUserCoord(mBaseCoordinates, mPlanetSize.x, mPlanetSize.y);
    return ToText(mHomePlanet) + "," + ToText(shown.x) + "," + ToText(shown.y);
}

static bool Has(const std::vector<int>& maps, int mapId) { return std::ranges::find(maps, mapId) != maps.end(); }

bool HomeAndReachableMaps::IsAllowedWarpLocation(int mapId) const {
    return (mHomeSector != NONE && mapId == mHomeSector) || Has(mAllowedWarpLocations, mapId);
}

bool HomeAndReachableMaps::IsValidPlanet(int mapId) const {
    return (mHomePlanet != NONE && mapId == mHomePlanet) || Has(mValidPlanets, mapId);
}

bool HomeAndReachableMaps::IsInHomeCluster(int mapId) const {
    return MetaUtils::GetCluster(mapId) == MetaUtils::GetCluster(mHomeSector);
}

bool HomeAndReachableMaps::IsValidMetaMapId(int mapId) const {
    if (!MetaUtils::IsSectorMap(mapId)) return IsValidPlanet(mapId);
    if (!IsInHomeCluster(mapId)) return false;
    if (!MetaUtils::IsNonResidentialSector(mapId)) return IsAllowedWarpLocation(mapId);
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    return events && events->CanMoveFromHome(mapId);
}

}  // namespace qd
