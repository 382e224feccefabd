#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class Context;

// Where the player's base lies, and which maps they may see from there. A map's number is explained in `MetaUtils`.
// Once the home is known, it asks the home sector for its gates and then each map behind them for its planets.
class PlayerMaps : public Disposable {
public:
    static constexpr int NONE = -1;
    explicit PlayerMaps(MetaConnections& connections);
    void Dispose() override;
    int HomePlanet() const { return mHomePlanet; }
    int HomeSector() const { return mHomeSector; }
    const Context* HomePlanetType() const;  // its definition; null until it is known
    std::string HomeClientCoords() const;   // "PLANET,X,Y" as players read it; empty until it is known

    bool IsAllowedWarpLocation(int mapId) const;  // whether the player's fleets may warp to this sector
    bool IsValidPlanet(int mapId) const;
    bool IsValidMetaMapId(int mapId) const;  // whether it may be shown
    bool IsInHomeCluster(int mapId) const;

    // `look` begins with the planet's type. A size of 0 keeps the known one.
    void SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look);

    // what the maps have told so far
    const std::vector<int>& AllowedWarpLocations() const { return mAllowedWarpLocations; }
    const std::vector<int>& ValidPlanets() const { return mValidPlanets; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<PlayerMaps>();
    void ResponseOnWarpGate(Tokens line, int mapId);
    void ResponseOnPlanetInfo(Tokens line, int mapId);
    void ResponseOnMetaEOF(Tokens line, int mapId);
    void StopAsking();

    MetaConnections& mConnections;                 // it outlives this object
    Ref<MetaConnectionHandle> mHomeSectorRequest;  // held until the home sector has told of its gates
    // held until the maps behind the gates have told of their planets
    std::vector<Ref<MetaConnectionHandle>> mPlanetRequests;
    std::vector<int> mAllowedWarpLocations, mValidPlanets;
    int mHomePlanet = NONE, mHomeSector = NONE;
    std::string mHomePlanetType;
    Vector2 mBaseCoordinates{}, mPlanetSize{};
};

}  // namespace qd
