#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Math/Vector.h"
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

constexpr int HOME_SECTORS = 6;  // 100 to 600: players live there
inline bool IsHomeSector(int map) { return map >= 100 && map <= HOME_SECTORS * 100 && map % 100 == 0; }

// A sector's map has a multiple of 100 as its number, and the planets in it have the numbers after that.
inline bool IsSector(int map) { return map % 100 == 0; }
inline int SectorOf(int map) { return map / 100 * 100; }

// A flight at an even speed between two dates in milliseconds. Before and after that, the fleet doesn't move.
struct Flight {
    Vector2 From{}, To{};
    int64_t Begin = 0, End = 0;
    void Fields(auto& use) { use("fromX", From.x), use("fromY", From.y), use("toX", To.x), use("toY", To.y); }
};

// The size of a map. Coordinates run from 0 to `Size`. A planet's map is wrapped: it continues at its left edge where
// the right one ends, so distances are measured the shorter way.
struct MapExtent {
    Vector2 Size{};
    bool IsWrapped = false;
    Vector2 Between(Vector2 from, Vector2 to) const;
    Vector2 Inside(Vector2 place) const;
    Vector2 PlaceOn(const Flight& way, int64_t date) const;
};

// A place on a map: fixed, or in orbit around the star.
struct MapPlace {
    enum class Kind { STAR, PLANET, RIFT, GATE, BASE, FIELD, MARKET };
    Kind Is;
    int Number;  // the place's ID is "MAP:NUMBER"; a base has its captain's number
    std::string Type, Name = {};
    Vector2 At{};                 // its place, or the middle of its orbit
    float Radius = 0, Angle = 0;  // the orbit's radius, and where on it the place is, in degrees
    int Leads = 0;                // the map to which a gate leads
    int Strength = 0;             // for a captain: by how many levels the bridge is above the player's
    static constexpr float DEGREES_AN_HOUR = 2;
    float AngleAt(int64_t date) const;
    Vector2 PlaceAt(int64_t date) const;
};

// Fleets of one kind on a map.
struct FleetPack {
    enum class Errand { PATROL, MINE, TRADE, HUNT, STAY };
    Errand Does = Errand::PATROL;
    // The enemy whose ships the pack has; empty: it belongs to the captains there.
    std::string Enemy = {};
    int Most = 0, Bridge = 1;  // the most fleets at once, and the lowest bridge level of players who meet them
    double Minutes = 5;        // until a beaten fleet is replaced by another one
};

inline int LevelOfField(int number) { return 1 + number % 5; }  // fields of higher levels fill ships faster

// A sector that isn't always open: at first it is gone, then players see when it will open, then it is open.
struct SectorState {
    enum class Phase { GONE, SOON, OPEN };
    Phase Is = Phase::OPEN;
    int64_t Begin = 0, End = 0;  // when the phase began and ends; both 0 if the sector is always open
};

// The maps of the world, by the rules in the world's file. What is where is computed from a map's number alone, so it
// is the same each time.
class MapPlan {
public:
    static constexpr int FIRST_CAPTAIN = 2001;  // players have lower ids
    [[nodiscard]] bool Load(const std::string& world, std::string& problem);
    bool Exists(int map) const;  // whether there is such a map, even if nobody lives there
    MapExtent ExtentOf(int map) const;
    int NextSector(int from, int to) const;  // the next sector on the way; 0: there is no way
    Vector2 Home() const { return mHome; }   // where players have their bases
    std::vector<MapPlace> PlacesOn(int map) const;
    MapPlace PlanetOf(int planet) const;  // the planet as its sector's map shows it
    std::vector<const FleetPack*> PacksOn(int map) const;
    std::string LookOf(int planet) const;  // the planet's look: "PlanetA;8899AA;3;StarA;FFEEAA"
    struct EventSector {
        int Map, Parent;
        std::string Name;
        int Bridge = 1;  // the lowest bridge level with which players can go there
    };
    std::vector<EventSector> EventSectors() const;  // sectors in which nobody lives
    SectorState StateOf(int sector, int64_t date) const;
    void Open(int sector, int64_t begin, int64_t end) { mOpened[sector] = {SectorState::Phase::OPEN, begin, end}; }
    int BridgeFor(int sector) const;
    bool IsOpen(int sector, int64_t date) const { return StateOf(sector, date).Is == SectorState::Phase::OPEN; }
    int64_t OpensAt(int sector, int64_t from) const;  // the first date from `from` on at which it is open
    int CountCaptains() const { return static_cast<int>(mCaptains.size()); }
    int AnyCaptain(uint32_t choice) const { return FIRST_CAPTAIN + static_cast<int>(choice % mCaptains.size()); }
    std::string_view NameOfCaptain(int id) const;
    void Rename(int captain, std::string_view name) {
        mCaptains.at(static_cast<size_t>(captain - FIRST_CAPTAIN)) = name;
    }
    // The enemy whose ships a captain with that bridge level has.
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
    void AddRing(int planet, std::vector<MapPlace>& places) const;
    std::vector<Sector> mSectors;        // the first one is used for all home sectors
    std::map<int, SectorState> mOpened;  // sectors that events have opened outside of their usual times
    std::vector<PackOfKind> mPacks;
    std::vector<std::string> mCaptains;
    std::vector<int> mStrengths;  // by how many levels each captain's bridge is above the player's
    Vector2 mPlanetSize{}, mBelt{}, mHome{};
    float mSectorSize = 0;
    int mFields = 0, mMarkets = 0;
    std::string mHomeLook;
};

}  // namespace qd::server
