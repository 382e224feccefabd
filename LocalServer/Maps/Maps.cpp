#include "LocalServer/Maps/Maps.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Hunt.h"
#include "Platform/Base/Clock.h"
#include <cmath>
#include <fmt/format.h>

namespace qd::server {

// ---- Who looks ----

Maps::Map* Maps::Find(int id) {
    if (const auto found = mMaps.find(id); found != mMaps.end()) return &found->second;
    if (!mPlan.Exists(id)) return nullptr;
    return &mMaps.emplace(id, Map{id, mPlan.ExtentOf(id), mPlan.ObjectsOn(id), Random(static_cast<uint64_t>(id))})
                .first->second;
}

bool Maps::Enter(int id, MapViewer& viewer) {
    Map* map = Find(id);
    // A sector can close while a battle there is still going on. Players who have fleets there can still look at it.
    const auto isThere = [&](const Voyage& voyage) { return voyage.Map == id; };
    if (!map || (!IsOpen(id) && std::ranges::none_of(viewer.GetPlayer().Base.Voyages, isThere))) return false;
    std::erase(map->Viewers, &viewer);
    Advance(*map);  // while no client looked at the map, its fleets didn't move
    map->Viewers.push_back(&viewer);
    viewer.Tell(id, Show(*map, viewer.GetPlayer()));
    RunDueWork();
    return true;
}

void Maps::Leave(int id, MapViewer& viewer) {
    if (Map* map = Find(id)) std::erase(map->Viewers, &viewer);
}

bool Maps::HasGate(int id) {
    const Map* map = Find(id);
    return map && std::ranges::find(map->Objects, MapObject::Kind::GATE, &MapObject::Is) != map->Objects.end();
}

void Maps::Tell(const Map& map, const std::string& lines) {
    if (!lines.empty())
        for (MapViewer* viewer : map.Viewers) viewer->Tell(map.Id, lines);
}

// Players' fleets come first, since their orders change what else is due. A fleet that arrives at home is removed from
// the list, so the iterator moves on before the fleet does anything.
int64_t Maps::RunDueWork() {
    UpdateSectors();
    int64_t next = mNextPhase;
    for (const auto& player : mCore.GetWorld().Players()) {
        auto& voyages = player->Base.Voyages;
        for (auto one = voyages.begin(); one != voyages.end();) {
            Voyage& voyage = *one++;
            const auto isDue = [&] {
                return !voyage.Battle && (voyage.WarpsTo || !voyage.Order.empty()) && !voyage.IsStaying;
            };
            if (!voyage.Battle && !voyage.WarpsTo && voyage.Order != "rc" && !IsOpen(voyage.Map)) {
                voyage.NextOrder = "rc";
                Refuse(*player, voyage.Fleet, "shut");
            }
            if (!voyage.Map) Depart(*player, voyage);
            else if (!voyage.NextOrder.empty()) {
                const int fleet = voyage.Fleet;  // a copy, since the order may end the voyage
                Refuse(*player, fleet, Command(*player, voyage, std::exchange(voyage.NextOrder, {})));
            } else if (isDue() && voyage.Course.End <= Clock::UnixMilliseconds()) GoOn(*player, voyage);
        }
        next = std::min(next, EndDueUnrest(*player));
        for (const Voyage& voyage : voyages)
            if (!voyage.NextOrder.empty()) next = 0;
            else if (!voyage.Battle && !voyage.IsStaying && (voyage.WarpsTo || !voyage.Order.empty()))
                next = std::min(next, voyage.Course.End);
    }
    for (auto& [id, map] : mMaps) {
        if (map.Viewers.empty()) continue;
        for (const auto& player : mCore.GetWorld().Players()) {
            std::string names;
            AppendNames(names, map, *player);
            if (!names.empty() && std::exchange(map.Names[player->Id], names) != names) Tell(map, names);
        }
        if (map.Next <= Clock::UnixMilliseconds()) Advance(map);
        next = std::min(next, map.Next);
    }
    mNext.Clear();
    if (next != BaseRules::NEVER)
        mNext.Set(static_cast<double>(next - Clock::UnixMilliseconds()) / 1000, [this] { RunDueWork(); });
    return next;
}

void Maps::Open(int sector, double minutes) {
    const int64_t now = Clock::UnixMilliseconds();
    mPlan.Open(sector, now, now + std::llround(minutes * 60'000));
    mNextPhase = 0;
    RunDueWork();
}

bool Maps::IsOpen(int sector) const { return mPlan.IsOpen(sector, Clock::UnixMilliseconds()); }

// Tells players when the sector of an event is announced, opens or closes.
void Maps::UpdateSectors() {
    const int64_t now = Clock::UnixMilliseconds();
    if (now < mNextPhase) return;
    mNextPhase = BaseRules::NEVER;
    const bool isFirst = mPhases.empty();
    for (const MapPlan::EventSector& sector : mPlan.EventSectors()) {
        const SectorPhase phase = mPlan.PhaseOf(sector.Map, now);
        if (phase.End) mNextPhase = std::min(mNextPhase, phase.End);
        if (std::exchange(mPhases[sector.Map], phase.Is) == phase.Is || isFirst) continue;
        const std::string enemies = EnemiesOn(sector.Map);  // once, since this looks at all players
        for (const auto& player : mCore.GetWorld().Players()) {
            BaseChange base(player->Base, mCore.GetDefinitions());
            UpdateHunt(base, mPlan);
            AppendSector(base.Lines, *player, sector);
            AppendActivity(base.Lines, *player, sector, enemies);
            mCore.TellPlayer(*player, base.Lines);
        }
        for (auto& [id, map] : mMaps) {
            std::string gates;
            for (const MapObject& place : map.Objects)
                if (place.Is == MapObject::Kind::GATE && place.Leads == sector.Map)
                    AppendGate(gates, map, place, place.Leads);
            Tell(map, gates);
            if (id == sector.Map && phase.Is == SectorPhase::Kind::GONE) map.Viewers.clear();
        }
    }
}

// ---- Fleets of the world ----

// Returns the highest level of a bridge, the main building of a base. For a planet, only the players who live there
// count. For a sector, all players count.
int Maps::StrengthOf(int map) const {
    int best = 1;
    for (const auto& player : mCore.GetWorld().Players())
        if (IsSector(map) || player->HomePlanet == map)
            best = std::max(best, BaseChange(player->Base, mCore.GetDefinitions()).BridgeLevel());
    return best;
}

// Each computer player has a different delay, since all of them would otherwise improve their bases in the same minute.
int64_t Maps::BridgeDelayOf(const MapObject& captain) {
    constexpr int64_t MINUTE = 60'000, MIN_MINUTES = 8, SPREAD = 50, MINUTES_BETWEEN = 17;
    return (MIN_MINUTES + captain.Number * MINUTES_BETWEEN % SPREAD) * MINUTE;
}

int Maps::BridgeOf(const Map& map, const MapObject& captain) {
    const int64_t since = Clock::UnixMilliseconds() - BridgeDelayOf(captain);
    const auto late = std::ranges::count_if(map.Rises, [&](int64_t rise) { return rise > since; });
    return std::max(map.Strength - static_cast<int>(late) + captain.LevelsAbovePlayers, 1);
}

std::string Maps::FoeAt(const Map& map, const MapObject& captain) const {
    const int strength = std::min(BridgeOf(map, captain), mCore.GetDefinitions().StrongestBase());
    return std::string(Definitions::CAPTAINS_BASE) + ToText(strength);
}

// Returns the next place of a fleet that guards a base. The fleet flies around the base, not across it.
static Vector2 MoveAround(const MapExtent& extent, Vector2 base, Vector2 at, float turn) {
    constexpr Vector2 DISTANCE(80, 55);
    const Vector2 from = extent.Between(base, at) / DISTANCE;
    const float angle = std::atan2(from.y, from.x) + turn;
    return extent.Inside(base + Vector2(std::cos(angle), std::sin(angle)) * DISTANCE);
}

// Tries some random places and returns the one that is farthest from all fleets. Weaker fleets are placed near the
// players' bases.
Vector2 Maps::FindFreePlace(Map& map, const FleetPack& pack) const {
    constexpr int TRIES = 12;
    Vector2 best{};
    float most = -1;
    for (int i = 0; i < TRIES; ++i) {
        const float far = map.Chance.Range(0.03f, 0.07f) + 0.02f * static_cast<float>(pack.Bridge);
        const float aside = map.Chance.Range(-0.008f, 0.008f);
        const Vector2 onPlanet = HomePositionOn(map.Id)
            + Vector2(map.Chance.Next() % 2 ? far : -far, aside) * map.Extent.Size.x;
        const Vector2 inSector = map.Extent.Size / 2.f
            + map.Chance.InsideUnitCircle<Vector2>() * map.Extent.Size * 0.45f;
        const Vector2 place = map.Extent.Inside(IsSector(map.Id) ? inSector : onPlanet);
        float room = 1e9f;
        for (const NpcFleet& other : map.NpcFleets)
            if (!other.Captain) room = std::min(room, length(map.Extent.Between(place, other.Anchor)));
        for (const MapObject& other : map.Objects)
            room = std::min(room, length(map.Extent.Between(place, other.PlaceAt(Clock::UnixMilliseconds()))));
        if (room <= most) continue;
        most = room;
        best = place;
    }
    return best;
}

// Returns the type of enemy whose ships the fleet gets. `choice` selects one of the possible types. In sectors,
// `choice` must not be random, since clients are told the type before the fleet arrives.
static const std::string& ChooseEnemy(
    const MapPlan& plan, const FleetPack& pack, int bridge, int strength, uint32_t choice) {
    if (!pack.Enemy.empty()) return pack.Enemy;
    // These fleets attack players by themselves, so they are weaker than the players on the map.
    if (pack.Does == FleetPack::Task::HUNT) bridge = std::clamp(bridge, 1, std::max(strength - 1, 1));
    return plan.EnemyFor(bridge, choice);
}

// Announces the fleets that will soon arrive through a rift. For each fleet, the line contains the milliseconds until
// then, the type of its ships, and its level.
void Maps::AppendArrivals(std::string& lines, const Map& map, const MapObject& rift) const {
    // Stands for a computer player's fleet, since clients get its name only when it arrives.
    constexpr std::string_view CAPTAIN = "FLT_CAPTAIN";
    std::string all;
    for (const Arrival& next : map.Arrivals) {
        if (next.Rift != &rift) continue;
        const std::string& ships = ChooseEnemy(
            mPlan, *next.Of, map.Strength, map.Strength, static_cast<uint32_t>(next.Number));
        const ItemType* enemy = mCore.GetDefinitions().Find(ships);
        const int64_t left = std::max(next.Date - Clock::UnixMilliseconds(), int64_t(1));
        all += fmt::format("{}:{}:{}:{}", all.empty() ? "" : ";", left,
            next.Of->Enemy.empty() ? CAPTAIN : std::string_view(ships), enemy ? enemy->Level : 1);
    }
    lines += fmt::format("act,{}:{},{}\n", map.Id, rift.Number, all);
}

Maps::NpcFleet Maps::MakeNpcFleet(Map& map, const FleetPack& pack, int number) {
    NpcFleet npc{number, &pack, pack.Enemy, nullptr, {}};
    std::vector<const MapObject*> captains;
    for (const MapObject& place : map.Objects)
        if (place.Is == MapObject::Kind::BASE) captains.push_back(&place);
    if (pack.Enemy.empty()) {
        if (!captains.empty())
            npc.Captain = captains[static_cast<size_t>(map.Chance.Range(0, static_cast<int>(captains.size())))];
        npc.Owner = npc.Captain ? npc.Captain->Number
                                : MapPlan::FIRST_CAPTAIN + map.Chance.Range(0, mPlan.CountCaptains());
        const int bridge = npc.Captain ? BridgeOf(map, *npc.Captain) : map.Strength;
        const auto choice = IsSector(map.Id) ? static_cast<uint32_t>(number) : map.Chance.Next();
        npc.Enemy = ChooseEnemy(mPlan, pack, bridge, map.Strength, choice);
    }
    constexpr float BESIDE = 70;  // the distance between a base and the fleets that wait beside it
    const bool isGuard = npc.Captain && pack.Does == FleetPack::Task::PATROL;
    if (isGuard) npc.Anchor = npc.Captain->At;
    else if (npc.Captain) npc.Anchor = npc.Captain->At + Vector2(map.Chance.Next() % 2 ? BESIDE : -BESIDE, 0);
    else npc.Anchor = FindFreePlace(map, pack);
    npc.Anchor = map.Extent.Inside(npc.Anchor);
    const Vector2 start = isGuard ? MoveAround(map.Extent, npc.Anchor, npc.Anchor, map.Chance.Range(0.f, 6.f))
                                  : npc.Anchor;
    npc.Course = {start, start};
    constexpr int64_t HOUR = 3'600'000, ONE_OF = 6;
    npc.CanBeBlitzed = !pack.Enemy.empty() && pack.Bridge > 1
        && (number + number / 100 + Clock::UnixMilliseconds() / HOUR) % ONE_OF == 0;
    npc.IsResting = map.Chance.Next() % 2 != 0;
    return npc;
}

// Adds missing fleets, except those that were beaten a short while ago.
void Maps::Fill(Map& map) {
    constexpr int64_t FILL_INTERVAL = 20'000;
    const int64_t now = Clock::UnixMilliseconds();
    // While nobody looks at the map, fleets are added at once, since the next client gets the complete map.
    if (now < map.NextFill && !map.Viewers.empty()) return;
    const bool isNew = std::exchange(map.NextFill, now + FILL_INTERVAL) == 0;
    const int strength = StrengthOf(map.Id);
    for (int i = map.Strength; i < strength && !isNew; ++i) map.Rises.push_back(now);
    map.Strength = strength;
    const World& world = mCore.GetWorld();
    int first = FIRST_NPC_FLEET;
    std::string lines;
    // Updates computer players who can be attacked again, and ore fields that are full again.
    for (const MapObject& place : map.Objects) {
        const auto lost = world.Beaten.find(fmt::format("{}:{}", map.Id, place.Number));
        if (lost == world.Beaten.end() || lost->second > now || lost->second <= now - 2 * FILL_INTERVAL) continue;
        place.Is == MapObject::Kind::FIELD ? AppendMapObject(lines, map, place) : AppendCaptain(lines, map, place);
    }
    for (const MapObject& place : map.Objects) {
        const auto hasGrown = [&](int64_t rise) {
            return rise + BridgeDelayOf(place) <= now && rise + BridgeDelayOf(place) > now - 2 * FILL_INTERVAL;
        };
        if (place.Is == MapObject::Kind::BASE && std::ranges::any_of(map.Rises, hasGrown))
            AppendCaptain(lines, map, place);
    }
    for (const FleetPack* pack : mPlan.PacksOn(map.Id)) {
        for (int number = first; pack->Bridge <= map.Strength && number < first + pack->Most; ++number) {
            if (std::ranges::find(map.NpcFleets, number, &NpcFleet::Number) != map.NpcFleets.end()) continue;
            if (world.IsBeaten(fmt::format("{}:{}", map.Id, number))) continue;
            if (ArriveByRift(map, *pack, number)) continue;
            GoOn(map, map.NpcFleets.emplace_back(MakeNpcFleet(map, *pack, number)));
            AppendNpcFleet(lines, map, map.NpcFleets.back());
        }
        first += NUMBERS;
    }
    Tell(map, lines);
}

bool Maps::ArriveByRift(Map& map, const FleetPack& pack, int number) {
    constexpr int64_t FIRST_AFTER = 20'000, TIME_BETWEEN = 15'000;
    if (std::ranges::find(map.Arrivals, number, &Arrival::Number) != map.Arrivals.end()) return true;
    const bool isUnseen = map.Next == 0 || map.Viewers.empty();
    const bool isThere = isUnseen && (!pack.Enemy.empty() || number % NUMBERS < 3);
    std::vector<const MapObject*> rifts;
    for (const MapObject& place : map.Objects)
        if (place.Is == MapObject::Kind::RIFT) rifts.push_back(&place);
    if (rifts.empty() || isThere) return false;
    const MapObject* rift = rifts[static_cast<size_t>(number) % rifts.size()];
    const int64_t now = Clock::UnixMilliseconds(),
                  last = map.Arrivals.empty() ? now + FIRST_AFTER - TIME_BETWEEN : map.Arrivals.back().Date;
    map.Arrivals.push_back({number, &pack, rift, last + TIME_BETWEEN});
    std::string lines;
    AppendArrivals(lines, map, *rift);
    Tell(map, lines);
    return true;
}

void Maps::AddDueArrivals(Map& map) {
    const int64_t now = Clock::UnixMilliseconds();
    while (!map.Arrivals.empty() && map.Arrivals.front().Date <= now) {
        const Arrival next = map.Arrivals.front();
        map.Arrivals.erase(map.Arrivals.begin());
        NpcFleet& npc = map.NpcFleets.emplace_back(MakeNpcFleet(map, *next.Of, next.Number));
        npc.Course.To = next.Rift->PlaceAt(now);
        GoOn(map, npc);
        std::string lines;
        AppendArrivals(lines, map, *next.Rift);
        AppendNpcFleet(lines, map, npc);
        Tell(map, lines);
    }
    if (!map.Arrivals.empty()) map.Next = std::min(map.Next, map.Arrivals.front().Date);
}

// Whether a player's fleet is on its way to attack this one. The attacked fleet then waits, so that the player's fleet
// arrives at the time that the client shows.
bool Maps::IsAwaiting(const Map& map, const NpcFleet& npc) const {
    const std::string attack = fmt::format("a,{}:{},", map.Id, npc.Number);
    const auto comes = [&](const Voyage& voyage) {
        return voyage.Map == map.Id && !voyage.Battle && (voyage.Order + ",").starts_with(attack);
    };
    return std::ranges::any_of(mCore.GetWorld().Players(),
        [&](const auto& player) { return std::ranges::any_of(player->Base.Voyages, comes); });
}

void Maps::GoOn(Map& map, NpcFleet& npc) {
    using enum FleetPack::Task;
    constexpr float ON_PLANETS = 6, IN_SECTORS = 40;  // the speed on each kind of map, in map units per second
    constexpr int64_t HOUR = 3'600'000, LOOKS_AROUND = 3000;
    const int64_t now = Clock::UnixMilliseconds();
    const Vector2 at = npc.Course.To;
    if (npc.Of->Does == HUNT && Hunt(map, npc)) return;
    if (IsAwaiting(map, npc)) return (void)(npc.Course = {at, at, now, now + LOOKS_AROUND});
    if (npc.Of->Does == STAY) return (void)(npc.Course = {at, at, now, now + HOUR});
    const bool isWorking = npc.Of->Does == MINE || npc.Of->Does == TRADE;
    if (isWorking && !std::exchange(npc.IsResting, !npc.IsResting)) {
        npc.Course = {at, at, now, now + map.Chance.Range(15'000, 45'000)};
        return;
    }
    // How far fleets fly from their anchor, as a share of the map's width. On planets, bases stand in rows, and fleets
    // stay between two rows.
    const Vector2 about = IsSector(map.Id) ? Vector2(0.12f) : Vector2(0.02f, 0.003f);
    Vector2 to = map.Extent.Inside(npc.Anchor + map.Chance.InsideUnitCircle<Vector2>() * map.Extent.Size.x * about);
    if (isWorking && length(map.Extent.Between(at, npc.Anchor)) < 1) {
        auto kind = IsSector(map.Id) ? MapObject::Kind::GATE : MapObject::Kind::MARKET;
        if (npc.Of->Does == MINE) kind = MapObject::Kind::FIELD;
        float nearest = 1e9f;
        for (const MapObject& place : map.Objects)
            if (const float way = length(map.Extent.Between(at, place.At)); place.Is == kind && way < nearest) {
                nearest = way;
                to = place.At;
            }
    } else if (isWorking) to = npc.Anchor;
    else if (npc.Captain) to = MoveAround(map.Extent, npc.Anchor, at, map.Chance.Range(0.6f, 1.1f));
    const double seconds = std::max(
        length(map.Extent.Between(at, to)) / (IsSector(map.Id) ? IN_SECTORS : ON_PLANETS), 5.f);
    npc.Course = {at, to, now, now + std::llround(seconds * 1000)};
}

// Lets a fleet attack a player's fleet nearby, or follow it. Fleets that have just been in a battle aren't attacked.
// Neither are fleets of the hunter's friends and allies.
bool Maps::Hunt(Map& map, NpcFleet& hunter) {
    // `SIGHT` is a share of the map's width, `SPEED` a share of that width per second.
    constexpr float SIGHT = 0.08f, SPEED = 0.004f;
    constexpr int64_t RECHECK_DELAY = 5000;
    const int64_t now = Clock::UnixMilliseconds();
    const Vector2 at = hunter.Course.To;
    hunter.Prey.clear();
    if (!hunter.Course.Begin) return false;  // no client has received the hunter's place yet
    for (const auto& player : mCore.GetWorld().Players())
        for (Voyage& voyage : player->Base.Voyages) {
            const bool isDocked = voyage.IsStaying && voyage.Order.starts_with("a,");
            if (voyage.Map != map.Id || voyage.Battle || voyage.WarpsTo || voyage.SafeUntil > now || isDocked) continue;
            const Vector2 way = map.Extent.Between(at, map.Extent.PlaceOn(voyage.Course, now));
            const float far = length(way), speed = SPEED * map.Extent.Size.x;
            if (far > SIGHT * map.Extent.Size.x || (AreTogether && AreTogether(*player, hunter.Owner))) continue;
            if (far <= ArrivalRadius(map.Id)) {
                BeginFight(*player, voyage, {.Map = map.Id, .Number = hunter.Number, .Fleet = &hunter});
                return true;
            }
            const double seconds = std::min<double>(far / speed, RECHECK_DELAY / 1000.0);
            hunter.Course = {at, map.Extent.Inside(at + way * static_cast<float>(seconds * speed / far)), now,
                now + std::llround(seconds * 1000)};
            hunter.Prey = fmt::format("{}:{}", map.Id, NumberOf(*player, voyage));
            return true;
        }
    return false;
}

void Maps::Advance(Map& map) {
    Fill(map);
    map.Next = map.NextFill;
    AddDueArrivals(map);
    std::string lines;
    for (auto one = map.NpcFleets.begin(); one != map.NpcFleets.end();) {
        const auto npc = one++;
        if (!npc->IsFighting && npc->Course.End <= Clock::UnixMilliseconds()) {
            if (npc->Victor) {
                lines += fmt::format("r,{}:{},drift finished\n", map.Id, npc->Number);
                map.NpcFleets.erase(npc);
                continue;
            }
            GoOn(map, *npc);
            if (!npc->IsFighting) AppendWay(lines, map, *npc);
        }
        if (!npc->IsFighting) map.Next = std::min(map.Next, npc->Course.End);
    }
    Tell(map, lines);
}

}  // namespace qd::server
