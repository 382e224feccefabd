#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

class Context;

// Where the player's base lies, and which maps they may see from there. A map's number is explained in `MetaUtils`.
class PlayerMaps : public Disposable {
public:
    static constexpr int NONE = -1;
    PlayerMaps();
    int HomePlanet() const { return mHomePlanet; }
    int HomeSector() const { return mHomeSector; }
    const Context* HomePlanetType() const;              // its definition; null until it is known
    std::string HomeClientCoords() const;               // "PLANET,X,Y" as players read it; empty until it is known

    bool IsAllowedWarpLocation(int mapId) const;        // a sector
    bool IsValidPlanet(int mapId) const;
    bool IsValidMetaMapId(int mapId) const;             // whether it may be shown
    bool IsInHomeCluster(int mapId) const;

    // `look` begins with the planet's type. A size of 0 is no news.
    void SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look);

    std::vector<int> AllowedWarpLocations, ValidPlanets;        // what the maps have told so far
private:
    static constexpr Logger log = Log::GetLoggerForClass<PlayerMaps>();
    int mHomePlanet = NONE, mHomeSector = NONE;
    std::string mHomePlanetType;
    Vector2 mBaseCoordinates{}, mPlanetSize{};
};

}  // namespace qd
