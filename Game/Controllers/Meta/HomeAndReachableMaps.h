#pragma once
#include "Game/Controllers/Meta/MetaConnections.h"

namespace qd {

class Context;

// Where the player's base is, and which maps the player can open from there. `MetaUtils` explains map numbers. When the
// server has sent the home sector, this class requests the sector's gates, and then the planets of each map behind a
// gate.
class HomeAndReachableMaps : public Disposable {
public:
    static constexpr int NONE = -1;
    explicit HomeAndReachableMaps(MetaConnections& connections);
    void Dispose() override;
    int HomePlanet() const { return mHomePlanet; }
    int HomeSector() const { return mHomeSector; }
    const Context* HomePlanetType() const;  // the definition of the home planet; null until the server has sent it
    // The base's position as players see it: "PLANET,X,Y". Empty until the server has sent it.
    std::string HomeClientCoords() const;

    bool IsAllowedWarpLocation(int mapId) const;  // whether the player's fleets can warp to this sector
    bool IsValidPlanet(int mapId) const;
    bool IsValidMetaMapId(int mapId) const;
    bool IsInHomeCluster(int mapId) const;

    // `look` begins with the planet's type, which ends at the first ";". If `look` is empty, the old type stays. If
    // `width` or `height` is 0, the old value stays.
    void SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look);

    // These lists are incomplete until the server has sent all gates and planets.
    const std::vector<int>& AllowedWarpLocations() const { return mAllowedWarpLocations; }
    const std::vector<int>& ValidPlanets() const { return mValidPlanets; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<HomeAndReachableMaps>();
    void ResponseOnWarpGate(Tokens line, int mapId);
    void ResponseOnPlanetInfo(Tokens line, int mapId);
    void ResponseOnMetaEOF(Tokens line, int mapId);
    void StopAsking();

    MetaConnections& mConnections;
    Ref<MetaConnectionHandle> mHomeSectorRequest;  // kept until the home sector has sent its gates
    // Kept until the maps behind the gates have sent their planets.
    std::vector<Ref<MetaConnectionHandle>> mPlanetRequests;
    std::vector<int> mAllowedWarpLocations, mValidPlanets;
    int mHomePlanet = NONE, mHomeSector = NONE;
    std::string mHomePlanetType;
    Vector2 mBaseCoordinates{}, mPlanetSize{};
};

}  // namespace qd
