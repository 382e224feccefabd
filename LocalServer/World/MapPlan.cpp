#include "LocalServer/World/MapPlan.h"
#include "LocalServer/Battle/BattleDefinitions.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Random.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr std::string_view ON_PLANETS = "planet";
// In degrees. The multiples of this angle are spread around the whole circle.
constexpr float GOLDEN = 137.5f;

Vector2 ReadPlace(const Json& json) { return {json.at(0), json.at(1)}; }

}  // namespace

// ---- Distances on a map ----

Vector2 MapExtent::Between(Vector2 from, Vector2 to) const {
    Vector2 way = to - from;
    if (IsWrapped && Size.x > 0) way.x = std::remainder(way.x, Size.x);
    return way;
}

Vector2 MapExtent::Inside(Vector2 place) const {
    if (IsWrapped && Size.x > 0) place.x -= Size.x * std::floor(place.x / Size.x);
    return clamp(place, Vector2(0), Size);
}

Vector2 MapExtent::PlaceOn(const Flight& way, int64_t date) const {
    if (date >= way.End) return way.To;
    const double part = static_cast<double>(std::max(date - way.Begin, int64_t()))
        / static_cast<double>(way.End - way.Begin);
    return Inside(way.From + Between(way.From, way.To) * static_cast<float>(part));
}

float MapObject::AngleAt(int64_t date) const {
    if (Radius <= 0) return 0;
    return static_cast<float>(std::fmod(Angle + static_cast<double>(date) / 3'600'000 * DEGREES_AN_HOUR, 360));
}

Vector2 MapObject::PlaceAt(int64_t date) const {
    const float angle = glm::radians(AngleAt(date));
    return At + Vector2(std::cos(angle), std::sin(angle)) * Radius;
}

// ---- The world's file ----

bool MapPlan::Load(const std::string& world, std::string& problem) {
    try {
        Read(battle::ReadDocument(world));
        return true;
    } catch (const std::exception& error) {
        problem = "The maps in " + world + " can't be used: " + error.what();
        return false;
    }
}

void MapPlan::Read(const Json& world) {
    const Json &home = world.at("home"), &maps = world.at("maps"), &ring = maps.at("ring");
    mHome = ReadPlace(home.at("at"));
    mPlanetSize = ReadPlace(home.at("size"));
    home.at("look").get_to(mHomeLook);
    mSectorSize = maps.at("sectorSize");
    mBelt = ReadPlace(ring.at("belt"));
    mFields = ring.at("fields");
    mMarkets = ring.at("markets");
    ring.at("captains").get_to(mCaptains);
    ring.at("strengths").get_to(mLevelsAbovePlayers);
    for (const Json& one : maps.at("sectors")) {
        Sector& sector = mSectors.emplace_back(
            Sector{one.at("map"), one.at("name"), one.at("kind"), one.at("star"), one.at("color"), one.at("planets"),
                {}, one.at("rifts"), one.value("open", 0.0), one.value("closed", 0.0), one.value("bridge", 1)});
        for (const Json& gate : one.at("gates"))
            sector.Gates.push_back({gate.at("to"), ReadPlace(gate.at("at")), gate.at("name")});
    }
    if (mSectors.empty() || mCaptains.empty()) throw std::runtime_error("there are no sectors or no captains");
    if (mLevelsAbovePlayers.size() != mCaptains.size()) throw std::runtime_error("each captain needs a strength");
    for (const auto& [type, enemy] : world.at("enemies").items()) {
        if (!enemy.contains("where")) continue;
        const FleetPack pack{enemy.contains("base") ? FleetPack::Task::STAY : FleetPack::Task::PATROL, type,
            enemy.at("most"), enemy.at("bridge"), enemy.at("minutes")};
        mPacks.push_back({enemy["where"], pack});
        if (!enemy.contains("also")) continue;
        for (const auto& [kind, most] : enemy["also"].items()) {
            mPacks.push_back({kind, pack});
            mPacks.back().Fleets.Most = most;
        }
    }
    static constexpr std::string_view TASKS[] = {"patrol", "mine", "trade", "hunt"};
    for (const Json& one : maps.at("neighbours")) {
        const auto* task = std::ranges::find(TASKS, one.at("does").get_ref<const std::string&>());
        if (task == std::end(TASKS)) throw std::runtime_error("no fleet does this: " + one.dump());
        mPacks.push_back(
            {one.at("where"), {static_cast<FleetPack::Task>(task - TASKS), "", one.at("most"), one.at("bridge")}});
    }
    const auto isForBeginners = [](const PackOfKind& pack) {
        return pack.Fleets.Bridge == 1 && !pack.Fleets.Enemy.empty();
    };
    if (std::ranges::none_of(mPacks, isForBeginners)) throw std::runtime_error("a first bridge has no enemies");
}

const MapPlan::Sector* MapPlan::FindSector(int map) const {
    const int sector = SectorOf(map);
    if (IsHomeSector(sector)) return &mSectors.front();
    const auto found = std::ranges::find(mSectors, sector, &Sector::Map);
    return found == mSectors.end() ? nullptr : &*found;
}

bool MapPlan::Exists(int map) const {
    const Sector* sector = FindSector(map);
    return map > 0 && sector && (IsSector(map) || !sector->Planets.empty());
}

// Returns the next sector on the way, or 0 if there is none. All home sectors have the same gates, so the plan has only
// one entry for them.
int MapPlan::NextSector(int from, int to) const {
    const int home = mSectors.front().Map, goal = IsHomeSector(to) ? home : to,
              start = IsHomeSector(from) ? home : from;
    if (start == goal) return from == to ? 0 : mSectors.front().Gates.front().To;
    // Searches backwards from the goal. For each sector that was reached, the list has the next sector on the way to
    // the goal.
    std::vector<std::pair<int, int>> reached{{goal, 0}};
    for (size_t i = 0; i < reached.size(); ++i) {
        if (reached[i].first == start) return reached[i].second == goal ? to : reached[i].second;
        const Sector* sector = FindSector(reached[i].first);
        for (const Gate& gate : sector ? sector->Gates : std::vector<Gate>())
            if (std::ranges::find(reached, gate.To, &std::pair<int, int>::first) == reached.end())
                reached.emplace_back(gate.To, reached[i].first);
    }
    return 0;
}

MapExtent MapPlan::ExtentOf(int map) const {
    return IsSector(map) ? MapExtent{Vector2(mSectorSize), false} : MapExtent{mPlanetSize, true};
}

std::string MapPlan::LookOf(int planet) const {
    const Sector* sector = FindSector(planet);
    const std::string rest = mHomeLook.substr(mHomeLook.find(';'));
    return sector->Planets[static_cast<size_t>(planet % 100 - 1) % sector->Planets.size()] + rest;
}

// ---- What is where ----

std::vector<MapObject> MapPlan::ObjectsOn(int map) const {
    using enum MapObject::Kind;
    std::vector<MapObject> places;
    if (!IsSector(map)) {
        AddRing(map, places);
        return places;
    }
    const Sector& sector = *FindSector(map);
    const Vector2 middle(mSectorSize / 2);
    places.push_back({STAR, 1, sector.Star, sector.Color, middle});
    for (int i = 1; i <= std::ssize(sector.Planets); ++i) places.push_back(PlanetOf(map + i));
    int number = 200;
    for (const Gate& gate : sector.Gates)
        places.push_back({GATE, ++number, "WarpGate", gate.Name, gate.At, 0, 0, gate.To});
    number = 300;
    for (const std::string& rift : sector.Rifts) {
        ++number;
        // Rifts are inside the innermost orbit, since no planets or gates are there.
        constexpr float FAR = 0.13f, ASIDE = 60;
        places.push_back(
            {RIFT, number, rift, "", middle, mSectorSize * FAR, static_cast<float>(number) * GOLDEN + ASIDE});
    }
    return places;
}

MapObject MapPlan::PlanetOf(int planet) const {
    const int number = planet % 100;
    const std::string look = LookOf(planet);
    return {MapObject::Kind::PLANET, 10 + number, look.substr(0, look.find(';')), "", Vector2(mSectorSize / 2),
        mSectorSize * (0.13f + 0.05f * static_cast<float>(number % 5)), static_cast<float>(number) * GOLDEN, planet};
}

// Places computer players, ore fields and markets around a planet, in random order and at about equal distances. The
// place for players' bases stays free.
void MapPlan::AddRing(int planet, std::vector<MapObject>& places) const {
    using enum MapObject::Kind;
    Random random(static_cast<uint64_t>(planet));
    const MapExtent extent = ExtentOf(planet);
    const int captains = static_cast<int>(mCaptains.size()), all = captains + mFields + mMarkets;
    constexpr float ROOM = 90;  // the free space on each side of the players' bases
    const float step = (mPlanetSize.x - 2 * ROOM) / static_cast<float>(all + 1);
    std::vector<MapObject> mixed;
    for (int i = 0; i < captains; ++i) {
        // This number isn't used any more, but without this call all places in existing worlds would change.
        random.Next();
        const std::string type = std::string("PlayerBase") + "ABC"[i % 3];
        mixed.push_back({.Is = BASE,
            .Number = FIRST_CAPTAIN + i,
            .Type = type,
            .Name = mCaptains[static_cast<size_t>(i)],
            .LevelsAbovePlayers = mLevelsAbovePlayers[static_cast<size_t>(i)]});
    }
    for (int i = 0; i < mFields; ++i) mixed.push_back({FIELD, 101 + i, i % 3 ? "OreField" : "RadsField"});
    for (int i = 0; i < mMarkets; ++i) mixed.push_back({MARKET, 201 + i, "BlackMarket"});
    for (size_t i = mixed.size(); i > 1; --i)
        std::swap(mixed[i - 1], mixed[static_cast<size_t>(random.Range(0, static_cast<int>(i)))]);
    float x = mHome.x + ROOM;
    bool isInner = false;  // every second object is farther inside, to leave room between neighbours
    for (MapObject& place : mixed) {
        // Objects are shifted at random. `ROW`: at most by this share of the belt's width. `ASIDE`: at most by this
        // share of the distance to the next object.
        constexpr float ROW = 0.22f, ASIDE = 0.15f;
        x += step;
        isInner = !isInner;
        place.At = extent.Inside({x + random.Range(-ASIDE, ASIDE) * step,
            mBelt.x + (mBelt.y - mBelt.x) * (random.Range(0.f, ROW) + (isInner ? 1 - ROW : 0.f))});
        places.push_back(std::move(place));
    }
}

std::vector<const FleetPack*> MapPlan::PacksOn(int map) const {
    const std::string_view kind = IsSector(map) ? std::string_view(FindSector(map)->Kind) : ON_PLANETS;
    std::vector<const FleetPack*> packs;
    for (const PackOfKind& pack : mPacks)
        if (pack.Kind == kind) packs.push_back(&pack.Fleets);
    return packs;
}

std::vector<MapPlan::EventSector> MapPlan::EventSectors() const {
    std::vector<EventSector> sectors;
    for (const Sector& sector : mSectors)
        if (!IsHomeSector(sector.Map))
            sectors.push_back({sector.Map, sector.Gates.front().To, sector.Name, sector.Bridge});
    return sectors;
}

int MapPlan::BridgeFor(int sector) const {
    const Sector* plan = FindSector(sector);
    return plan ? plan->Bridge : 1;
}

SectorPhase MapPlan::PhaseOf(int sector, int64_t date) const {
    // `HOUR`: in milliseconds. `ANNOUNCED`: how many hours before its opening a sector is announced.
    constexpr double HOUR = 3'600'000, ANNOUNCED = 8;
    const Sector* plan = FindSector(sector);
    if (!plan || plan->ClosedHours <= 0) return {};
    if (const auto opened = mOpened.find(sector);
        opened != mOpened.end() && date >= opened->second.Begin && date < opened->second.End)
        return opened->second;
    const auto hours = [](double count) { return std::llround(count * HOUR); };
    const int64_t period = hours(plan->OpenHours + plan->ClosedHours), opens = hours(plan->ClosedHours);
    const int64_t soon = opens - hours(std::min(ANNOUNCED, plan->ClosedHours));
    // Sectors open at different times, which depend on their numbers.
    const int64_t start = date - (date + sector * hours(1)) % period, since = date - start;
    if (since >= opens) return {SectorPhase::Kind::OPEN, start + opens, start + period};
    if (since >= soon) return {SectorPhase::Kind::SOON, start + soon, start + opens};
    return {SectorPhase::Kind::GONE, start, start + soon};
}

int64_t MapPlan::OpensAt(int sector, int64_t from) const {
    while (!IsOpen(sector, from)) from = PhaseOf(sector, from).End;
    return from;
}

std::string_view MapPlan::NameOfCaptain(int id) const {
    const int index = id - FIRST_CAPTAIN;
    return index < 0 || index >= std::ssize(mCaptains) ? std::string_view() : mCaptains[static_cast<size_t>(index)];
}

const std::string& MapPlan::EnemyFor(int bridge, uint32_t choice) const {
    std::vector<const FleetPack*> fitting;
    for (const auto& [kind, pack] : mPacks)
        if (!pack.Enemy.empty() && pack.Does != FleetPack::Task::STAY && pack.Bridge <= std::max(bridge, 1))
            fitting.push_back(&pack);
    const int best = std::ranges::max(fitting, {}, &FleetPack::Bridge)->Bridge;
    std::erase_if(fitting, [&](const FleetPack* pack) { return pack->Bridge < best; });
    return fitting[choice % fitting.size()]->Enemy;
}

}  // namespace qd::server
