// The player's fleets that are out: how they get where they shall.
#include "LocalServer/Fights.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/Maps/MapOrders.h"
#include "LocalServer/Ships.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {

constexpr int64_t WARP = 5000, PEACE = 10 * 60'000;     // after a battle
constexpr size_t LONGEST_ORDER = 60;

int NumberOf(const Player& owner, const Voyage& voyage) { return owner.Id * 100'000 + voyage.Fleet; }

Maps::Target Maps::FindTarget(std::string_view id) {
    Target target;
    const size_t colon = id.find(':');
    if (colon == id.npos || !FromText(id.substr(0, colon), target.Map) || !FromText(id.substr(colon + 1), target.Number)) return {};
    Map* map = Find(target.Map);
    if (!map) return {};
    const int64_t now = Clock::UnixMilliseconds();
    const auto standsAt = [](Vector2 at) { return Way{at, at}; };
    for (Roamer& roamer : map->Roamers) if (roamer.Number == target.Number) return target.Fleet = &roamer, target.Course = roamer.Course, target;
    for (const MapPlace& place : map->Places) if (place.Number == target.Number) return target.Place = &place, target.Course = standsAt(place.PlaceAt(now)), target;
    for (const auto& player : mServer.GetWorld().Players()) {
        target.Owner = player.get();
        if (player->HomePlanet == map->Id && player->Id == target.Number) return target.Course = standsAt({player->Base.HomeAt[0], player->Base.HomeAt[1]}), target;
        for (const Voyage& voyage : player->Base.Voyages)
            if (voyage.Map == map->Id && NumberOf(*player, voyage) == target.Number) return target.Other = &voyage, target.Course = voyage.WarpsTo ? standsAt(voyage.Course.From) : voyage.Course, target;
    }
    return {};
}

// ---- Orders ----

void Maps::Refuse(Player& player, int fleet, const char* reason) const {
    if (reason) mServer.TellPlayer(player, fmt::format("v,{},ad,{}\n", fleet, reason));
}
void Maps::Order(Player& player, std::string_view id, std::string_view order) {
    auto& voyages = player.Base.Voyages;
    const auto voyage = std::ranges::find_if(voyages, [&](const Voyage& one) { return fmt::format("{}:{}", one.Map, NumberOf(player, one)) == id; });
    if (voyage == voyages.end()) return Refuse(player, 0, "away");
    Refuse(player, voyage->Fleet, Command(player, *voyage, order));
    Follow();
}
const char* Maps::Command(Player& owner, Voyage& voyage, std::string_view line) {
    const Words words = Split(line, ',');
    const MapOrders::Row* row = line.size() > LONGEST_ORDER ? nullptr : MapOrders::Find(words[0], words.size() - 1);
    if (!row) return "unknown";
    if (voyage.Battle) return "fight";
    if (voyage.WarpsTo) return "warp";
    const BaseChange base(owner.Base, mServer.GetDefinitions());
    const BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    if (fleet && words[0] != "rc" && std::ranges::none_of(ShipsOf(base, *fleet), [](const BaseObject* ship) { return HealthOf(*ship) > 0; })) return "empty";
    MapOrders::Trip trip{*this, owner, voyage, Words(words.begin() + 1, words.end())};
    if (const char* reason = row->WhyNot(trip)) return reason;
    if (voyage.Order == line) return nullptr;           // it is on its way
    std::string lines;
    if (std::exchange(voyage.IsStaying, false)) AppendStay(lines, owner, voyage, false);
    Tell(voyage.Map, lines);
    voyage.Order = line;
    Halt(voyage);
    GoOn(owner, voyage);
    return nullptr;
}

void Maps::GoOn(Player& owner, Voyage& voyage) {
    if (voyage.WarpsTo) {
        Tell(voyage.Map, fmt::format("r,{}:{},warp\n", voyage.Map, NumberOf(owner, voyage)));
        voyage.Map = std::exchange(voyage.WarpsTo, 0);
        Halt(voyage);
        std::string lines;
        AppendVoyage(lines, owner, voyage, owner);
        TellPlace(owner, voyage);
        Tell(voyage.Map, lines);
    }
    mServer.SaveSoon(owner);
    const std::string line = voyage.Order;              // the order may lead to another one
    const Words words = Split(line, ',');
    const MapOrders::Row* row = MapOrders::Find(words[0], words.size() - 1);
    MapOrders::Trip trip{*this, owner, voyage, Words(words.begin() + 1, words.end())};
    const MapOrders::Step step = row ? row->Next(trip) : MapOrders::Step::DONE;
    if (step == MapOrders::Step::HOME) return;
    if (step == MapOrders::Step::DONE) voyage.Order.clear();
    TellWay(owner, voyage);
}

// ---- Ways ----

void Maps::Halt(Voyage& voyage) {
    const int64_t now = Clock::UnixMilliseconds();
    const Vector2 at = mPlan.RoomOf(voyage.Map).PlaceOn(voyage.Course, now);
    voyage.Course = {at, at, now, now};
}

// Where one leaves a sector for a place within it, or for the next one; and where one comes out there.
Vector2 Maps::DoorTo(int sector, int next) {
    if (!IsSector(next)) return mPlan.PlanetOf(next).PlaceAt(Clock::UnixMilliseconds());
    for (const MapPlace& place : Find(sector)->Places)
        if (place.Is == MapPlace::Kind::GATE && (place.Leads == next || (IsHomeSector(next) && IsHomeSector(place.Leads)))) return place.At;
    return mPlan.RoomOf(sector).Size / 2.f;
}
Maps::Leg Maps::NextLeg(const Player& owner, int map, Vector2 at, int goal, std::optional<Vector2> to) {
    if (map == goal) return {to.value_or(at)};
    if (!IsSector(map)) return {DoorTo(SectorOf(map), map), SectorOf(map)};
    const int next = SectorOf(goal) == map ? goal : mPlan.NextSector(map, SectorOf(goal));
    if (const Vector2 door = DoorTo(map, next); length(door - at) > Find(map)->Reach()) return {door};
    if (IsSector(next)) return {DoorTo(next, map), next};
    return {to ? *to : next == owner.HomePlanet ? Vector2(owner.Base.HomeAt[0], owner.Base.HomeAt[1]) : mPlan.Home(), next};
}

bool Maps::Approach(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to) {
    const Vector2 at = voyage.Course.To;
    const Leg leg = NextLeg(owner, voyage.Map, at, map, to);
    const int64_t now = Clock::UnixMilliseconds();
    if (leg.WarpsTo) {
        voyage.WarpsTo = leg.WarpsTo;
        voyage.Course = {at, leg.To, now, now + (mServer.GetRules().AreWaysShort ? 1 : WARP)};
    } else if (length(mPlan.RoomOf(voyage.Map).Between(at, leg.To)) < 0.5f) return false;
    else Fly(owner, voyage, leg.To, BaseRules::NEVER);
    return true;
}
// To where it will be by then, as far as its present way goes.
bool Maps::Approach(const Player& owner, Voyage& voyage, const Target& target) {
    constexpr int64_t LOOKS_AGAIN = 10'000;
    const int64_t now = Clock::UnixMilliseconds();
    const MapRoom room = mPlan.RoomOf(target.Map);
    Vector2 aim = room.PlaceOn(target.Course, now);
    if (voyage.Map != target.Map) return Approach(owner, voyage, target.Map, aim);
    const auto way = [&] { return length(room.Between(voyage.Course.To, aim)); };
    if (way() <= Find(voyage.Map)->Reach()) return false;
    for (int i = 0; i < 4; ++i) aim = room.PlaceOn(target.Course, now + std::llround(SecondsFor(owner, voyage, way()) * 1000));
    const bool isMoving = target.Course.End > now && target.Course.From != target.Course.To;
    Fly(owner, voyage, aim, isMoving ? target.Course.End : target.Other ? now + LOOKS_AGAIN : BaseRules::NEVER);
    return true;
}

// As fast as its slowest ship.
double Maps::SecondsFor(const Player& owner, const Voyage& voyage, float way) const {
    constexpr double ON_PLANETS = 0.12, IN_SECTORS = 0.5;           // of the speed in battles
    constexpr int WRECK = 60;
    if (mServer.GetRules().AreWaysShort) return 0.001;
    int slowest = 0;
    const BaseObject* fleet = std::as_const(owner.Base).Find(voyage.Fleet);
    for (const int id : fleet ? fleet->Fitted : std::vector<int>()) {
        const BaseObject* ship = owner.Base.Find(id);
        const ItemType* hull = ship && HealthOf(*ship) > 0 ? mServer.GetDefinitions().Find(ship->Type) : nullptr;
        if (hull && hull->Speed > 0 && (slowest == 0 || hull->Speed < slowest)) slowest = hull->Speed;
    }
    return way / ((slowest ? slowest : WRECK) * (IsSector(voyage.Map) ? IN_SECTORS : ON_PLANETS));
}
// Until that date at most.
void Maps::Fly(const Player& owner, Voyage& voyage, Vector2 to, int64_t until) {
    constexpr int64_t SHORTEST = 50;
    const int64_t now = Clock::UnixMilliseconds();
    const MapRoom room = mPlan.RoomOf(voyage.Map);
    const Vector2 at = voyage.Course.To;
    Way way{at, to, now, now + std::max<int64_t>(std::llround(SecondsFor(owner, voyage, length(room.Between(at, to))) * 1000), 1)};
    until = std::max(until, now + SHORTEST);
    if (way.End > until) way = {at, room.PlaceOn(way, until), now, until};
    voyage.Course = way;
}

void Maps::TellWay(const Player& owner, const Voyage& voyage) {
    std::string lines, arrival;
    AppendWay(lines, owner, voyage);
    if (voyage.IsStaying) AppendStay(lines, owner, voyage, true);
    Tell(voyage.Map, lines);
    if (!voyage.WarpsTo) return;
    AppendArrival(arrival, owner, voyage);
    Tell(voyage.WarpsTo, arrival);
}
void Maps::TellPlace(Player& owner, const Voyage& voyage) const {
    BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    if (!fleet) return;
    BaseChange base(owner.Base, mServer.GetDefinitions());
    base.Set(*fleet, "meta", voyage.Map);
    base.Set(*fleet, "miid", fmt::format("{}:{}", voyage.Map, NumberOf(owner, voyage)));
    mServer.TellPlayer(owner, base.Lines);
}

// ---- From home, and back ----

void Maps::Depart(Player& owner, Voyage& voyage) {
    const Vector2 home(owner.Base.HomeAt[0], owner.Base.HomeAt[1]);
    voyage.Map = owner.HomePlanet;
    voyage.Course = {home, home};
    TellPlace(owner, voyage);
    std::string lines;
    AppendVoyage(lines, owner, voyage, owner);
    Tell(voyage.Map, lines);
    const std::string wish = std::exchange(voyage.Wish, {});
    const char* reason = wish.empty() ? nullptr : Command(owner, voyage, wish);
    if (!reason) return mServer.SaveSoon(owner);
    Refuse(owner, voyage.Fleet, reason);
    ComeHome(owner, voyage);                            // it needn't go
}
void Maps::ComeHome(Player& owner, Voyage& voyage) {
    Tell(voyage.Map, fmt::format("r,{}:{},docked\n", voyage.Map, NumberOf(owner, voyage)));
    const int id = voyage.Fleet;
    std::erase_if(owner.Base.Voyages, [id](const Voyage& one) { return one.Fleet == id; });
    BaseChange base(owner.Base, mServer.GetDefinitions());
    BaseObject* fleet = owner.Base.Find(id);
    if (!fleet) return;
    base.Set(*fleet, "meta", 0);
    base.Set(*fleet, "miid", "0:0");
    base.Set(*fleet, "state", "ready");
    TellFleet(base, *fleet);
    mServer.TellPlayer(owner, base.Lines);
}

// ---- Battles ----

void Maps::BeginFight(Player& owner, Voyage& voyage, const Target& enemy) {
    const Map& map = *Find(voyage.Map);
    const std::string id = fmt::format("{}:{}", map.Id, NumberOf(owner, voyage));
    const int64_t now = Clock::UnixMilliseconds();
    const int captain = enemy.Place ? enemy.Place->Strength : 0;
    const std::string whom = enemy.Fleet ? enemy.Fleet->Enemy : mPlan.EnemyFor(map.Strength + captain, static_cast<uint32_t>(enemy.Number));
    Halt(voyage);
    voyage.Order.clear();
    for (Voyage& other : owner.Base.Voyages) {          // and those who guard it
        const bool isGuard = other.Map == map.Id && !other.Battle && !other.WarpsTo && other.Order.size() > 2 && other.Order.substr(2) == id
            && length(map.Room.Between(map.Room.PlaceOn(other.Course, now), voyage.Course.To)) <= 2 * map.Reach();
        if (&other != &voyage && !isGuard) continue;
        other.Battle = voyage.Fleet, other.Against = enemy.Number;
        Halt(other);
        TellWay(owner, other);
    }
    if (enemy.Fleet) {
        enemy.Fleet->IsFighting = true;
        const Vector2 at = map.Room.PlaceOn(enemy.Fleet->Course, now);
        enemy.Fleet->Course = {at, at, now, now};
    }
    owner.Base.Fights.push_back({voyage.Fleet, whom, static_cast<uint32_t>(now)});
    mServer.SaveSoon(owner);
    BeginFights(mServer, owner);
}
void Maps::TellBattle(const Player& player, const Fight& fight) {
    const auto leader = std::ranges::find(player.Base.Voyages, fight.Fleet, &Voyage::Fleet);
    const auto map = leader == player.Base.Voyages.end() ? mMaps.end() : mMaps.find(leader->Map);
    if (map == mMaps.end()) return;
    for (MapChannel* viewer : map->second.Viewers) {    // each with a pass of their own
        std::string lines;
        AppendBattle(lines, player, fight, viewer->Who());
        viewer->Tell(map->first, lines);
    }
}

// Who has lost goes home by itself.
void Maps::EndFight(Player& player, const Fight& fight, int outcome) {
    constexpr int64_t BURNS = 8000, MINUTE = 60'000;
    constexpr double CAPTAIN = 60;                      // minutes, in which nobody attacks a base again
    const Voyage* leader = player.Base.FindVoyage(fight.Fleet);
    Map* map = leader && leader->Battle ? Find(leader->Map) : nullptr;
    if (!map) return;
    const int64_t now = Clock::UnixMilliseconds();
    const int number = leader->Against;
    const std::string enemy = fmt::format("{}:{}", map->Id, number);
    std::string lines;
    for (Voyage& voyage : player.Base.Voyages) {
        if (voyage.Battle != fight.Fleet) continue;
        voyage.Battle = voyage.Against = 0;
        voyage.SafeUntil = now + PEACE;
        lines += fmt::format("br,{}:{},{},{}\n", map->Id, NumberOf(player, voyage), fight.BattleId, outcome);
        AppendHealth(lines, player, voyage);
        AppendWay(lines, player, voyage);
        if (outcome == 0) voyage.Wish = "rc";
    }
    const auto roamer = std::ranges::find(map->Roamers, number, &Roamer::Number);
    if (outcome == 1) mServer.GetWorld().Beaten[enemy] = now + std::llround((roamer == map->Roamers.end() ? CAPTAIN : roamer->Of->Minutes) * MINUTE);
    if (roamer != map->Roamers.end()) {
        roamer->IsFighting = false;
        roamer->IsWreck = outcome == 1;
        roamer->Course.End = now + (roamer->IsWreck ? BURNS : 0);
        lines += fmt::format("br,{},{},{}\n", enemy, fight.BattleId, outcome == 1 ? 0 : 1);
        if (roamer->IsWreck) lines += fmt::format("av,{0},0,0,0,0,0\nk,{0},{1},0:0:0,0\n", enemy, player.Id);
        map->Next = now;
    } else if (const auto place = std::ranges::find(map->Places, number, &MapPlace::Number); place != map->Places.end()) AppendCaptain(lines, *map, *place);
    Tell(*map, lines);
}

}  // namespace qd::server
