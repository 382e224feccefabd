#include "Game/Controllers/Meta/PlayerMaps.h"
#include "Game/Doors/Maps.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

PlayerMaps::PlayerMaps() {
    doors::Maps::HomePlanet.Set<&PlayerMaps::HomePlanet>(this);
    doors::Maps::HomeSector.Set<&PlayerMaps::HomeSector>(this);
    doors::Maps::HomePlanetType.Set<&PlayerMaps::HomePlanetType>(this);
    doors::Maps::HomeClientCoords.Set<&PlayerMaps::HomeClientCoords>(this);
    doors::Maps::IsAllowedWarpLocation.Set<&PlayerMaps::IsAllowedWarpLocation>(this);
    doors::Maps::IsValidPlanet.Set<&PlayerMaps::IsValidPlanet>(this);
    doors::Maps::IsValidMetaMapId.Set<&PlayerMaps::IsValidMetaMapId>(this);
    doors::Maps::IsInHomeCluster.Set<&PlayerMaps::IsInHomeCluster>(this);
}

void PlayerMaps::SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look) {
    NOT_BUILT("the maps' connections: those of an old home end, the home sector tells the places that may be reached");
    if (const size_t end = look.find(';'); end != look.npos) mHomePlanetType = look.substr(0, end);
    mHomePlanet = planet;
    mBaseCoordinates = {x, y};
    if (width != 0) mPlanetSize.x = static_cast<float>(width);
    if (height != 0) mPlanetSize.y = static_cast<float>(height);
    mHomeSector = planet < 1 ? NONE : MetaUtils::GetSectorMap(planet);
    if (planet < 1) log.Info("Error: Home planet is set to '", planet, "', check outpost meta id");
    AllowedWarpLocations.clear();
    ValidPlanets.clear();
}

const Context* PlayerMaps::HomePlanetType() const { return mHomePlanetType.empty() ? nullptr : Context::Root().Exists("objects." + mHomePlanetType); }
std::string PlayerMaps::HomeClientCoords() const {
    if (mHomePlanet == NONE || mPlanetSize.x <= 0 || mPlanetSize.y <= 0) return {};
    const Vector2 shown = MetaUtils::PlanetToUserCoord(mBaseCoordinates, mPlanetSize.x, mPlanetSize.y);
    return ToText(mHomePlanet) + "," + ToText(shown.x) + "," + ToText(shown.y);
}

static bool Has(const std::vector<int>& maps, int mapId) { return std::ranges::find(maps, mapId) != maps.end(); }
bool PlayerMaps::IsAllowedWarpLocation(int mapId) const { return (mHomeSector != NONE && mapId == mHomeSector) || Has(AllowedWarpLocations, mapId); }
bool PlayerMaps::IsValidPlanet(int mapId) const { return (mHomePlanet != NONE && mapId == mHomePlanet) || Has(ValidPlanets, mapId); }
bool PlayerMaps::IsInHomeCluster(int mapId) const { return MetaUtils::GetCluster(mapId) == MetaUtils::GetCluster(mHomeSector); }
bool PlayerMaps::IsValidMetaMapId(int mapId) const {
    if (!MetaUtils::IsSectorMap(mapId)) return IsValidPlanet(mapId);
    if (!IsInHomeCluster(mapId)) return false;
    if (!MetaUtils::IsNonResidentialSector(mapId)) return IsAllowedWarpLocation(mapId);
    NOT_BUILT("NonResidentialSectorController.CanMoveFromHome", mapId);
    return false;
}

}  // namespace qd
