#pragma once
#include "LocalServer/Maps/MapPlan.h"
#include "Platform/Base/Random.h"
#include "Platform/Net/Network.h"
#include <list>
#include <map>

namespace qd::server {

class LocalServer;
class MapChannel;
struct Player;

// Planets and sectors with all that flies there. A map is made when somebody first looks at it, and stands still while nobody does. What
// moves says once whither and for how long. Network's thread.
class Maps {
public:
    explicit Maps(LocalServer& server) : mServer(server) {}
    [[nodiscard]] bool Load(const std::string& world, std::string& problem) { return mPlan.Load(world, problem); }
    void Clear() { mNext.Clear(); }

    // All of it is told at once, then what changes. False when there is no such map.
    bool Enter(int map, MapChannel& viewer);
    void Leave(int map, MapChannel& viewer);
private:
    struct Roamer {                                     // a fleet that no player owns
        int Number;
        const FleetPack* Of;
        std::string Enemy;                              // whose ships it has
        const MapPlace* Captain;                        // its owner; null: the game itself
        Vector2 Anchor;                                 // where it belongs
        Way Course = {};
        bool IsResting = false;
    };
    struct Map {
        int Id;
        MapRoom Room;
        std::vector<MapPlace> Places;
        Random Chance;
        std::list<Roamer> Roamers = {};
        std::vector<MapChannel*> Viewers = {};
        int64_t NextFill = 0;
        int Strength = 1;                               // the best bridge of those who live there
    };
    Map* Find(int id);
    int StrengthOf(const Map& map) const;
    void Fill(Map& map);
    Roamer MakeRoamer(Map& map, const FleetPack& pack, int number);
    void GoOn(Map& map, Roamer& roamer);
    int64_t Advance(Map& map);
    void Follow();

    std::string Show(const Map& map) const;
    int LevelOf(const Map& map, const MapPlace& captain) const { return std::max(map.Strength + captain.Strength, 1) * 3; }
    void AppendPlace(std::string& lines, const Map& map, const MapPlace& place) const;
    void AppendPlanet(std::string& lines, const Map& map, const MapPlace& place) const;
    void AppendHomes(std::string& lines, const Map& map) const;
    void AppendRoamer(std::string& lines, const Map& map, const Roamer& roamer) const;
    static void AppendWay(std::string& lines, const Map& map, const Roamer& roamer);
    static void Tell(const Map& map, const std::string& lines);

    LocalServer& mServer;
    MapPlan mPlan;
    std::map<int, Map> mMaps;
    Deadline mNext;
};

}  // namespace qd::server
