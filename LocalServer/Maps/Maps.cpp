#include "LocalServer/Maps/Maps.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/Maps/MapChannel.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

// ---- Who looks ----

Maps::Map* Maps::Find(int id) {
    if (const auto found = mMaps.find(id); found != mMaps.end()) return &found->second;
    if (!mPlan.Exists(id)) return nullptr;
    return &mMaps.emplace(id, Map{id, mPlan.RoomOf(id), mPlan.PlacesOn(id), Random(static_cast<uint64_t>(id))}).first->second;
}

bool Maps::Enter(int id, MapChannel& viewer) {
    Map* map = Find(id);
    if (!map) return false;
    std::erase(map->Viewers, &viewer);
    Advance(*map);                                      // it may have stood still
    map->Viewers.push_back(&viewer);
    viewer.Tell(id, Show(*map));
    Follow();
    return true;
}
void Maps::Leave(int id, MapChannel& viewer) { if (Map* map = Find(id)) std::erase(map->Viewers, &viewer); }
void Maps::Tell(const Map& map, const std::string& lines) { if (!lines.empty()) for (MapChannel* viewer : map.Viewers) viewer->Tell(map.Id, lines); }

// ---- Who flies there ----

// The best bridge of those who live there, or in any sector.
int Maps::StrengthOf(const Map& map) const {
    int best = 1;
    for (const auto& player : mServer.GetWorld().Players())
        if (IsSector(map.Id) || player->HomePlanet == map.Id) best = std::max(best, BaseChange(player->Base, mServer.GetDefinitions()).BridgeLevel());
    return best;
}

Maps::Roamer Maps::MakeRoamer(Map& map, const FleetPack& pack, int number) {
    Roamer roamer{number, &pack, pack.Enemy, nullptr, {}};
    std::vector<const MapPlace*> captains;
    for (const MapPlace& place : map.Places) if (place.Is == MapPlace::Kind::BASE) captains.push_back(&place);
    if (pack.Enemy.empty()) {
        if (!captains.empty()) roamer.Captain = captains[static_cast<size_t>(map.Chance.Range(0, static_cast<int>(captains.size())))];
        roamer.Enemy = mPlan.EnemyFor(map.Strength + (roamer.Captain ? roamer.Captain->Strength : 0), map.Chance.Next());
    }
    // The weaker ones are near the players' bases.
    const float far = map.Chance.Range(0.03f, 0.06f) + 0.02f * static_cast<float>(pack.Bridge);
    if (roamer.Captain) roamer.Anchor = roamer.Captain->At;
    else if (IsSector(map.Id)) roamer.Anchor = map.Room.Size / 2.f + map.Chance.InsideUnitCircle<Vector2>() * map.Room.Size * 0.45f;
    else roamer.Anchor = mPlan.Home() + Vector2(map.Chance.Next() % 2 ? far : -far, map.Chance.Range(-0.02f, 0.02f)) * map.Room.Size.x;
    roamer.Anchor = map.Room.Inside(roamer.Anchor);
    roamer.Course = {roamer.Anchor, roamer.Anchor};
    roamer.IsResting = map.Chance.Next() % 2 != 0;
    return roamer;
}

// As many as there should be.
void Maps::Fill(Map& map) {
    constexpr int64_t PATIENCE = 20'000;
    constexpr int FIRST_ROAMER = 10'000, NUMBERS = 100;
    const int64_t now = Clock::UnixMilliseconds();
    if (now < map.NextFill) return;
    map.NextFill = now + PATIENCE;
    map.Strength = StrengthOf(map);
    int first = FIRST_ROAMER;
    std::string lines;
    for (const FleetPack* pack : mPlan.PacksOn(map.Id)) {
        for (int number = first; pack->Bridge <= map.Strength && number < first + pack->Most; ++number) {
            if (std::ranges::find(map.Roamers, number, &Roamer::Number) != map.Roamers.end()) continue;
            GoOn(map, map.Roamers.emplace_back(MakeRoamer(map, *pack, number)));
            AppendRoamer(lines, map, map.Roamers.back());
        }
        first += NUMBERS;
    }
    Tell(map, lines);
}

// Its next way, or a rest at the end of one.
void Maps::GoOn(Map& map, Roamer& roamer) {
    using enum FleetPack::Errand;
    constexpr float ON_PLANETS = 6, IN_SECTORS = 40;    // how fast, a second
    const int64_t now = Clock::UnixMilliseconds();
    const Vector2 at = roamer.Course.To;
    const bool isWorking = roamer.Of->Does == MINE || roamer.Of->Does == TRADE;
    if (isWorking && !std::exchange(roamer.IsResting, !roamer.IsResting)) {
        roamer.Course = {at, at, now, now + map.Chance.Range(15'000, 45'000)};
        return;
    }
    Vector2 to = map.Room.Inside(roamer.Anchor + map.Chance.InsideUnitCircle<Vector2>() * map.Room.Size.x * (IsSector(map.Id) ? 0.12f : 0.02f));
    if (isWorking && length(map.Room.Between(at, roamer.Anchor)) < 1) {
        const auto kind = roamer.Of->Does == MINE ? MapPlace::Kind::FIELD : IsSector(map.Id) ? MapPlace::Kind::GATE : MapPlace::Kind::MARKET;
        float nearest = 1e9f;
        for (const MapPlace& place : map.Places)
            if (const float way = length(map.Room.Between(at, place.At)); place.Is == kind && way < nearest) nearest = way, to = place.At;
    } else if (isWorking) to = roamer.Anchor;
    const double seconds = std::max(length(map.Room.Between(at, to)) / (IsSector(map.Id) ? IN_SECTORS : ON_PLANETS), 5.f);
    roamer.Course = {at, to, now, now + std::llround(seconds * 1000)};
}

// Answers when something will happen there again.
int64_t Maps::Advance(Map& map) {
    Fill(map);
    int64_t next = map.NextFill;
    std::string lines;
    const int64_t now = Clock::UnixMilliseconds();
    for (Roamer& roamer : map.Roamers) {
        if (roamer.Course.End <= now) GoOn(map, roamer), AppendWay(lines, map, roamer);
        next = std::min(next, roamer.Course.End);
    }
    Tell(map, lines);
    return next;
}
void Maps::Follow() {
    int64_t next = BaseRules::NEVER;
    for (auto& [id, map] : mMaps) if (!map.Viewers.empty()) next = std::min(next, Advance(map));
    mNext.Clear();
    if (next != BaseRules::NEVER) mNext.Set(static_cast<double>(next - Clock::UnixMilliseconds()) / 1000, [this] { Follow(); });
}

}  // namespace qd::server
