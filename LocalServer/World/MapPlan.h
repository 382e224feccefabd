#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

constexpr int HOME_SECTORS = 6;  // the sectors in which players live have the numbers 100 to 600
inline bool IsHomeSector(int map) { return map >= 100 && map <= HOME_SECTORS * 100 && map % 100 == 0; }

// Sectors have numbers that are multiples of 100. The planets in a sector have the numbers that follow.
inline bool IsSector(int map) { return map % 100 == 0; }
inline int SectorOf(int map) { return map / 100 * 100; }

// A flight at constant speed between two dates in milliseconds. The fleet is at `From` before `Begin`, and at `To`
// after `End`.
struct Flight {
    Vector2 From{}, To{};
    int64_t Begin = 0, End = 0;
    void Fields(auto& use) { use("fromX", From.x), use("fromY", From.y), use("toX", To.x), use("toY", To.y); }
};

// The size of a map, whose coordinates go from 0 to `Size`. If `IsWrapped`, the map goes all around a planet. Its left
// and right edges are then joined, and distances are measured the shorter way around.
struct MapExtent {
    Vector2 Size{};
    bool IsWrapped = false;
    Vector2 Between(Vector2 from, Vector2 to) const;
    Vector2 Inside(Vector2 place) const;
    Vector2 PlaceOn(const Flight& way, int64_t date) const;
};

// An object on a map, at a fixed place or in orbit around the star.
struct MapObject {
    enum class Kind { STAR, PLANET, RIFT, GATE, BASE, FIELD, MARKET };
    Kind Is;
    int Number;  // the object's ID is "MAP:NUMBER"; for a base, the number is the computer player's ID
    std::string Type, Name = {};
    Vector2 At{};                 // the place, or the centre of the orbit
    float Radius = 0, Angle = 0;  // the radius of the orbit, and the place on it in degrees
    int Leads = 0;                // the map to which a gate leads
    // for a computer player: its bridge level minus the highest bridge level of the players on the map
    int LevelsAbovePlayers = 0;
    static constexpr float DEGREES_AN_HOUR = 2;
    float AngleAt(int64_t date) const;
    Vector2 PlaceAt(int64_t date) const;
};

// Fleets of one kind on a map.
struct FleetPack {
    enum class Task { PATROL, MINE, TRADE, HUNT, STAY };
    Task Does = Task::PATROL;
    // The enemy whose ships the fleets have. Empty: the fleets belong to computer players on this map.
    std::string Enemy = {};
    // `Most`: how many of these fleets can be on a map at once. `Bridge`: the lowest bridge level of players who meet
    // them.
    int Most = 0, Bridge = 1;
    double Minutes = 5;  // until another fleet replaces a beaten one
};

inline int LevelOfField(int number) { return 1 + number % 5; }  // a fleet mines faster at a field with a higher level

// When a sector of an event can be entered. `GONE`: the sector isn't shown; `SOON`: players see when it will open.
struct SectorPhase {
    enum class Kind { GONE, SOON, OPEN };
    Kind Is = Kind::OPEN;
    int64_t Begin = 0, End = 0;  // dates of the phase in milliseconds; both are 0 if the sector is always open
};

// The maps of the world. The objects on a map are computed from the map's number, so they are the same each time.
class MapPlan {
public:
    static constexpr int FIRST_CAPTAIN = 2001;  // the ID of the first computer player; players have lower IDs
    [[nodiscard]] bool Load(const std::string& world, std::string& problem);
    bool Exists(int map) const;
    MapExtent ExtentOf(int map) const;
    int NextSector(int from, int to) const;  // the next sector on the way from one to the other; 0: there is no way
    Vector2 Home() const { return mHome; }   // the place on planets where players have their bases
    std::vector<MapObject> ObjectsOn(int map) const;
    MapObject PlanetOf(int planet) const;  // the planet as an object on its sector's map
    std::vector<const FleetPack*> PacksOn(int map) const;
    std::string LookOf(int planet) const;  // how clients draw the planet and its star
    struct EventSector {
        int Map, Parent;
        std::string Name;
        int Bridge = 1;  // the lowest bridge level at which players can enter the sector
    };
    std::vector<EventSector> EventSectors() const;  // all sectors in which nobody lives
    SectorPhase PhaseOf(int sector, int64_t date) const;
    void Open(int sector, int64_t begin, int64_t end) { mOpened[sector] = {SectorPhase::Kind::OPEN, begin, end}; }
    int BridgeFor(int sector) const;
    bool IsOpen(int sector, int64_t date) const { return PhaseOf(sector, date).Is == SectorPhase::Kind::OPEN; }
    int64_t OpensAt(int sector, int64_t from) const;
    int CountCaptains() const { return static_cast<int>(mCaptains.size()); }
    int AnyCaptain(uint32_t choice) const { return FIRST_CAPTAIN + static_cast<int>(choice % mCaptains.size()); }
    std::string_view NameOfCaptain(int id) const;
    void Rename(int captain, std::string_view name) {
        mCaptains.at(static_cast<size_t>(captain - FIRST_CAPTAIN)) = name;
    }
    const std::string& EnemyFor(int bridge, uint32_t choice) const;
private:
    struct Gate {
        int To;
        Vector2 At;
        std::string Name;
    };
    struct Sector {
        int Map;
        std::string Name, Kind, Star, Color;
        std::vector<std::string> Planets;
        std::vector<Gate> Gates;
        std::vector<std::string> Rifts;
        double OpenHours = 0, ClosedHours = 0;
        int Bridge = 1;
    };
    struct PackOfKind {
        std::string Kind;
        FleetPack Fleets;
    };
    void Read(const Json& world);
    const Sector* FindSector(int map) const;
    void AddRing(int planet, std::vector<MapObject>& places) const;
    std::vector<Sector> mSectors;        // the first entry stands for all home sectors
    std::map<int, SectorPhase> mOpened;  // sectors that are open outside of their usual times
    std::vector<PackOfKind> mPacks;
    std::vector<std::string> mCaptains;
    std::vector<int> mLevelsAbovePlayers;
    Vector2 mPlanetSize{}, mBelt{}, mHome{};
    float mSectorSize = 0;
    int mFields = 0, mMarkets = 0;
    std::string mHomeLook;
};

}  // namespace qd::server
