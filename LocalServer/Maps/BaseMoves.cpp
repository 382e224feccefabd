// Moves players' bases to another planet, or to another place on the same one.
#include "LocalServer/Maps/Maps.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

static constexpr std::ptrdiff_t MOST_HOMES = 8;  // the most players' bases on one planet
static constexpr int PLANETS = 99;

bool Maps::HasRoom(int planet) const {
    const auto lives = [planet](const auto& player) { return player->HomePlanet == planet; };
    return !IsSector(planet) && IsHomeSector(SectorOf(planet))
        && std::ranges::count_if(mCore.GetWorld().Players(), lives) < MOST_HOMES;
}

Vector2 Maps::HomePositionOn(int planet) const {
    const Player* owner = OwnerOf(planet);
    return owner ? Vector2(owner->Base.Home.At[0], owner->Base.Home.At[1]) : mPlan.Home();
}

// Returns a planet without players, outside of the player's own sector. The first sector is left out, since new players
// get the planets there.
int Maps::FreePlanet(const Player& player) const {
    Random chance(static_cast<uint64_t>(Clock::UnixMilliseconds()) + static_cast<uint64_t>(player.Id));
    // Prefers planets that the sector's map shows from the beginning, and that look different from the player's planet.
    std::vector<int> seen;
    for (int sector = 200; sector <= HOME_SECTORS * 100; sector += 100)
        for (const MapObject& place : mPlan.ObjectsOn(sector))
            if (place.Is == MapObject::Kind::PLANET && sector != SectorOf(player.HomePlanet) && !OwnerOf(place.Leads)
                && mPlan.LookOf(place.Leads) != player.Base.Home.Look)
                seen.push_back(place.Leads);
    if (!seen.empty()) return seen[static_cast<size_t>(chance.Range(0, static_cast<int>(seen.size())))];
    while (true) {
        const int sector = chance.Range(2, HOME_SECTORS + 1) * 100, planet = sector + chance.Range(1, PLANETS + 1);
        if (sector != SectorOf(player.HomePlanet) && !OwnerOf(planet)) return planet;
    }
}

// Returns the nearest place with enough distance to all others. If there is none, returns the place with the most
// distance.
static Vector2 FindPlace(const MapExtent& extent, Vector2 near, const std::vector<Vector2>& taken) {
    constexpr float WANTED_DISTANCE = 80, MAX_DISTANCE = 150, STEP = 10, EDGE = 40;
    Vector2 best = near;
    float bestWorth = -1e9f;
    for (float x = -MAX_DISTANCE; x <= MAX_DISTANCE; x += STEP)
        for (float y = EDGE; y <= extent.Size.y - EDGE; y += STEP) {
            const Vector2 place = extent.Inside({near.x + x, y});
            float free = WANTED_DISTANCE;
            for (const Vector2& other : taken) free = std::min(free, length(extent.Between(place, other)));
            const float worth = free * 10 - length(extent.Between(place, near));
            if (worth > bestWorth) best = place, bestWorth = worth;
        }
    return best;
}

void Maps::MoveHome(Player& player, int planet, int beside) {
    const int from = player.HomePlanet;
    std::vector<Vector2> taken;
    const Vector2 home = HomePositionOn(from);
    Vector2 near = mPlan.Home();
    const auto take = [&](int who, Vector2 at) {
        taken.push_back(at);
        if (who == beside) near = at;
    };
    for (const MapObject& place : mPlan.ObjectsOn(planet)) take(place.Number, place.At);
    for (const auto& other : mCore.GetWorld().Players())
        if (other->HomePlanet == planet && other.get() != &player)
            take(other->Id, {other->Base.Home.At[0], other->Base.Home.At[1]});
    const Player* owner = OwnerOf(planet);
    player.Base.Home.Look = owner ? owner->Base.Home.Look : mPlan.LookOf(planet);
    const Vector2 place = FindPlace(mPlan.ExtentOf(planet), near, taken);
    player.Base.Home.At = {static_cast<int>(place.x), static_cast<int>(place.y)};
    player.HomePlanet = planet;
    if (const auto map = mMaps.find(planet); map != mMaps.end() && from == planet && owner == &player)
        for (NpcFleet& npc : map->second.NpcFleets)  // the weaker fleets around the base fly to its new place
            if (!npc.Captain) npc.Anchor = map->second.Extent.Inside(npc.Anchor + place - home);
    TellMove(player, from);
}

}  // namespace qd::server
