// The routes of the player's fleets that are away from the base.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Maps/MapOrders.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {

constexpr int64_t WARP = 5000;
constexpr size_t LONGEST_ORDER = 60;

int NumberOf(const Player& owner, const Voyage& voyage) { return owner.Id * FLEETS + voyage.Fleet; }

int LoadOf(const Voyage& voyage) {
    int load = 0;
    for (const auto& [resource, amount] : voyage.Cargo) load += amount;
    return load;
}

Maps::Target Maps::FindTarget(std::string_view id) {
    Target target;
    const size_t colon = id.find(':');
    if (colon == id.npos || !FromText(id.substr(0, colon), target.Map)
        || !FromText(id.substr(colon + 1), target.Number))
        return {};
    Map* map = Find(target.Map);
    if (!map) return {};
    if (map->NextFill == 0) Fill(*map);  // nobody has looked at the map since the server's start
    const auto at = [&](Vector2 place) { return target.Course = {place, place}, target; };
    for (NpcFleet& npc : map->NpcFleets)
        if (npc.Number == target.Number) {
            target.Fleet = &npc;
            target.Course = npc.Course;
            return target;
        }
    for (const MapObject& place : map->Objects)
        if (place.Number == target.Number) {
            target.Object = &place;
            return at(place.PlaceAt(Clock::UnixMilliseconds()));
        }
    for (const auto& player : mCore.GetWorld().Players()) {
        target.Owner = player.get();
        if (player->HomePlanet == map->Id && player->Id == target.Number)
            return at({player->Base.Home.At[0], player->Base.Home.At[1]});
        for (const Voyage& voyage : player->Base.Voyages) {
            if (!voyage.Map || NumberOf(*player, voyage) != target.Number) continue;
            // The order may name a map that the fleet has left, so the fleet's present map is used.
            target.Other = &voyage;
            target.Map = voyage.Map;
            if (voyage.WarpsTo) return at(voyage.Course.From);
            target.Course = voyage.Course;
            return target;
        }
    }
    return {};
}

// ---- Orders ----

void Maps::Refuse(Player& player, int fleet, const char* reason) const {
    if (reason) mCore.TellPlayer(player, fmt::format("v,{},ad,{}\n", fleet, reason));
}

void Maps::HandleOrder(Player& player, std::string_view id, std::string_view order) {
    // `id` contains the numbers of a map and of a fleet. Only the fleet's number is used, since the fleet may have left
    // that map.
    auto& voyages = player.Base.Voyages;
    int number = 0;
    const bool isOne = FromText(id.substr(id.find(':') + 1), number);
    const auto voyage = std::ranges::find_if(
        voyages, [&](const Voyage& one) { return isOne && one.Map && NumberOf(player, one) == number; });
    if (voyage == voyages.end()) return Refuse(player, 0, "away");
    const int fleet = voyage->Fleet;  // a copy, since the order may end the voyage
    Refuse(player, fleet, Command(player, *voyage, order));
    RunDueWork();
}

std::string Maps::MiningOrderFor(std::string_view move) {
    const Words words = Split(move, ',');
    int number = 0;
    const Map* map = words.size() == 4 && words[0] == "m" && FromText(words[3], number) ? Find(number) : nullptr;
    if (map)
        for (const MapObject& place : map->Objects)
            if (place.Is == MapObject::Kind::FIELD
                && move == fmt::format("m,{},{},{}", RoundToInt(place.At.x), RoundToInt(place.At.y), number))
                return fmt::format("mn,{}:{}", number, place.Number);
    return {};
}

const char* Maps::Command(Player& owner, Voyage& voyage, std::string_view line) {
    if (const std::string digs = MiningOrderFor(line); !digs.empty()) return Command(owner, voyage, digs);
    const Words words = Split(line, ',');
    const MapOrders::Row* row = line.size() > LONGEST_ORDER ? nullptr : MapOrders::Find(words[0], words.size() - 1);
    if (!row) return "unknown";
    if (voyage.Battle) return "fight";
    // During a warp, a fleet accepts only the order to return home, and carries it out after the warp.
    if (voyage.WarpsTo) return words[0] == "rc" ? voyage.Order = line, nullptr : "warp";
    if (words[0] != "rc" && owner.Base.Find(voyage.Fleet) && IntactShipsOf(owner, voyage).empty()) return "empty";
    if (words[0] == "de") return Disband(owner, voyage);
    if (words[0] == "mf") return Repair(owner, voyage);
    MapOrders::GivenOrder order{*this, owner, voyage, Words(words.begin() + 1, words.end())};
    if (const char* reason = row->WhyNot(order)) return reason;
    // The fleet already has this order, but the client may not have received the route.
    if (voyage.Order == line) return TellWay(owner, voyage), nullptr;
    EndOrder(owner, voyage);
    voyage.Order = line;
    Halt(voyage);
    if (words[0] == "e") TellDuty(owner, voyage, true);
    GoOn(owner, voyage);
    return nullptr;
}

void Maps::TellDuty(const Player& owner, const Voyage& voyage, bool isOn) {
    std::string lines;
    AppendDuty(lines, owner, voyage, isOn);
    Tell(voyage.Map, lines);
}

std::vector<const BaseObject*> Maps::IntactShipsOf(const Player& owner, const Voyage& voyage) const {
    const BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    if (!fleet) return {};
    std::vector<const BaseObject*> ships = ShipsOf(owner.Base, mCore.GetDefinitions(), *fleet);
    std::erase_if(ships, [](const BaseObject* ship) { return HealthOf(*ship) <= 0; });
    return ships;
}

int Maps::CapacityOf(const Player& owner, const Voyage& voyage) const {
    int capacity = 0;
    for (const BaseObject* ship : IntactShipsOf(owner, voyage))
        capacity += mCore.GetDefinitions().Find(ship->Type)->Capacity;
    return capacity;
}

void Maps::TellLoad(const Player& owner, const Voyage& voyage) {
    std::string lines;
    AppendHealth(lines, owner, voyage);
    Tell(voyage.Map, lines);
}

void Maps::MarkFieldEmpty(const Target& field, int64_t until) {
    const std::string id = fmt::format("{}:{}", field.Map, field.Number);
    mCore.GetWorld().Beaten[id] = until;
    Tell(field.Map, fmt::format("r,{},destroyed\n", id));
}

void Maps::EndOrder(const Player& owner, Voyage& voyage) {
    voyage.IsDigging = false;
    voyage.AimMap = 0;
    if (std::exchange(voyage.IsStaying, false) || voyage.Order.starts_with("e,")) TellDuty(owner, voyage, false);
    voyage.Order.clear();
}

// Ends all escorts of this fleet, also those of other players. The escorting fleets stop where they are, and this fleet
// flies on.
const char* Maps::Disband(Player& owner, const Voyage& voyage) {
    const std::string number = fmt::format(":{}", NumberOf(owner, voyage));
    for (const auto& escort : mCore.GetWorld().Players())
        for (Voyage& other : escort->Base.Voyages) {
            if (!other.Order.starts_with("e,") || !other.Order.ends_with(number) || other.Battle || other.WarpsTo)
                continue;
            EndOrder(*escort, other);
            Halt(other);
            TellWay(*escort, other);
            if (escort.get() != &owner) Refuse(*escort, other.Fleet, "alone");
            mCore.SaveSoon(*escort);
        }
    return nullptr;
}

// Repairs a fleet where it is. The fleet then continues with its order.
const char* Maps::Repair(Player& owner, const Voyage& voyage) {
    BaseChange base(owner.Base, mCore.GetDefinitions());
    BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    if (const char* reason = fleet ? RepairOutside(base, *fleet) : "gone") return reason;
    mCore.TellPlayer(owner, base.Lines);
    TellLoad(owner, voyage);
    return nullptr;
}

void Maps::GoOn(Player& owner, Voyage& voyage) {
    voyage.IsJump = false;
    if (voyage.WarpsTo) {
        Tell(voyage.Map, fmt::format("r,{}:{},warp\n", voyage.Map, NumberOf(owner, voyage)));
        voyage.Map = std::exchange(voyage.WarpsTo, 0);
        voyage.Course = {voyage.Course.To, voyage.Course.To, voyage.Course.End, voyage.Course.End};
        std::string lines;
        AppendVoyage(lines, owner, voyage, owner);
        TellPlace(owner, voyage);
        Tell(voyage.Map, lines);
    }
    mCore.SaveSoon(owner);
    const std::string line = voyage.Order;  // a copy, since the next step may change the order
    const Words words = Split(line, ',');
    const MapOrders::Row* row = MapOrders::Find(words[0], words.size() - 1);
    MapOrders::GivenOrder order{*this, owner, voyage, Words(words.begin() + 1, words.end())};
    const MapOrders::Step step = row ? row->Next(order) : MapOrders::Step::DONE;
    if (step == MapOrders::Step::HOME) return;
    if (step == MapOrders::Step::DONE) EndOrder(owner, voyage);
    if (!voyage.Battle) TellWay(owner, voyage);  // the start of a battle has been sent already
}

// ---- Ways ----

// Each part of a route begins when the one before it has ended, even if that was long ago. So a fleet has also flown
// and mined while the server wasn't running.

void Maps::Halt(Voyage& voyage) {
    const int64_t now = Clock::UnixMilliseconds();
    const Vector2 at = mPlan.ExtentOf(voyage.Map).PlaceOn(voyage.Course, now);
    voyage.Course = {at, at, now, now};
}

// The place in `sector` where fleets leave for `next`, and where fleets from `next` arrive. `next` is another sector,
// or a planet in `sector`.
Vector2 Maps::GateTo(int sector, int next) const {
    if (!IsSector(next)) return mPlan.PlanetOf(next).PlaceAt(Clock::UnixMilliseconds());
    for (const MapObject& place : mPlan.ObjectsOn(sector))
        if (place.Is == MapObject::Kind::GATE
            && (place.Leads == next || (IsHomeSector(next) && IsHomeSector(place.Leads))))
            return place.At;
    return mPlan.ExtentOf(sector).Size / 2.f;
}

Maps::Leg Maps::NextLeg(const Player& owner, int map, Vector2 at, int goal, std::optional<Vector2> to) const {
    if (map == goal) return {to.value_or(at)};
    if (!IsSector(map)) return {GateTo(SectorOf(map), map), SectorOf(map)};
    const int next = SectorOf(goal) == map ? goal : mPlan.NextSector(map, SectorOf(goal));
    if (const Vector2 gate = GateTo(map, next); length(gate - at) > ArrivalRadius(map)) return {gate};
    if (IsSector(next)) return {GateTo(next, map), next};
    if (to) return {*to, next};
    if (next == owner.HomePlanet) return {Vector2(owner.Base.Home.At[0], owner.Base.Home.At[1]), next};
    return {mPlan.Home(), next};
}

bool Maps::Approach(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to) {
    const Vector2 at = voyage.Course.To;
    const Leg leg = NextLeg(owner, voyage.Map, at, map, to);
    if (leg.WarpsTo) {
        const int64_t begin = voyage.Course.End;
        voyage.WarpsTo = leg.WarpsTo;
        voyage.Course = {at, leg.To, begin, begin + (mCore.GetOptions().AreFlightsInstant ? 1 : WARP)};
    } else if (length(mPlan.ExtentOf(voyage.Map).Between(at, leg.To)) < 0.5f) return false;
    else Fly(owner, voyage, leg.To, BaseRules::NEVER);
    return true;
}

// The jump drive of any ship in the fleet; null: the fleet can't jump.
const BaseObject* Maps::JumpDriveOf(const Player& owner, const Voyage& voyage) const {
    for (const BaseObject* ship : IntactShipsOf(owner, voyage))
        for (const int part : ship->Fitted) {
            const BaseObject* drive = owner.Base.Find(part);
            const ItemType* type = drive ? mCore.GetDefinitions().Find(drive->Type) : nullptr;
            if (type && type->Jumps) return drive;
        }
    return nullptr;
}

// Starts a jump to another sector, or within the present one. If the fleet is already at the right gate, it flies
// through the gate instead.
bool Maps::Jump(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to) {
    constexpr int64_t COOLDOWN = 300'000;
    const int64_t now = Clock::UnixMilliseconds();
    const BaseObject* part = JumpDriveOf(owner, voyage);
    if (!part || now < voyage.JumpsAgain || !IsSector(voyage.Map) || !IsSector(map)) return false;
    const ItemType& drive = *mCore.GetDefinitions().Find(part->Type);
    const Vector2 at = voyage.Course.To;
    int sectors = 0, last = voyage.Map;
    for (int next = last; next && next != map; ++sectors) last = std::exchange(next, mPlan.NextSector(next, map));
    if (sectors > drive.JumpSectors || NextLeg(owner, voyage.Map, at, map, to).WarpsTo) return false;
    if (voyage.Map == map && (!to || length(*to - at) <= static_cast<float>(drive.MinJumpDistance))) return false;
    voyage.IsJump = true;
    voyage.JumpsAgain = now + COOLDOWN;
    voyage.WarpsTo = map;
    voyage.Course = {at, to.value_or(GateTo(map, last)), now, now + (mCore.GetOptions().AreFlightsInstant ? 1 : WARP)};
    return true;
}

// Flies to the point where the fleet will meet its target if the target doesn't change its course.
bool Maps::Approach(const Player& owner, Voyage& voyage, const Target& target) {
    constexpr int64_t RECHECK_DELAY = 10'000;
    const int64_t now = Clock::UnixMilliseconds();
    const MapExtent extent = mPlan.ExtentOf(target.Map);
    Vector2 aim = extent.PlaceOn(target.Course, now);
    voyage.AimMap = target.Map;
    voyage.Aim = aim;
    if (voyage.Map != target.Map) return Approach(owner, voyage, target.Map, aim);
    const auto way = [&] { return length(extent.Between(voyage.Course.To, aim)); };
    if (way() <= ArrivalRadius(voyage.Map)) return false;
    for (int i = 0; i < 4; ++i)
        aim = extent.PlaceOn(target.Course, now + std::llround(SecondsFor(owner, voyage, voyage.Map, way()) * 1000));
    voyage.Aim = aim;
    const bool isMoving = target.Course.End > now && target.Course.From != target.Course.To;
    const auto whileItStands = target.Other ? now + RECHECK_DELAY : BaseRules::NEVER;
    Fly(owner, voyage, aim, isMoving ? target.Course.End : whileItStands);
    return true;
}

// A fleet is as fast as its slowest ship.
double Maps::SecondsFor(const Player& owner, const Voyage& voyage, int map, float way) const {
    // The distance on the map that a fleet flies per second, for each unit of its speed.
    constexpr double ON_PLANETS = 0.25, IN_SECTORS = 1.25;
    constexpr int WRECK = 60;
    if (mCore.GetOptions().AreFlightsInstant) return 0.01;
    int slowest = 0;
    for (const BaseObject* ship : IntactShipsOf(owner, voyage)) {
        const int speed = mCore.GetDefinitions().Find(ship->Type)->MapSpeed;
        if (speed > 0 && (slowest == 0 || speed < slowest)) slowest = speed;
    }
    return way / ((slowest ? slowest : WRECK) * (IsSector(map) ? IN_SECTORS : ON_PLANETS));
}

double Maps::SecondsLeft(const Player& owner, const Voyage& voyage) const {
    constexpr int MOST_LEGS = 12;
    double seconds = std::max(0.0, static_cast<double>(voyage.Course.End - Clock::UnixMilliseconds()) / 1000);
    const MapOrders::Goal goal = MapOrders::GoalOf(owner, voyage);
    int map = voyage.WarpsTo ? voyage.WarpsTo : voyage.Map;
    Vector2 at = voyage.Course.To;
    for (int i = 0; goal.Map && i < MOST_LEGS; ++i) {
        const Leg leg = NextLeg(owner, map, at, goal.Map, goal.To);
        const float way = length(mPlan.ExtentOf(map).Between(at, leg.To));
        if (!leg.WarpsTo && way < 0.5f) break;
        seconds += leg.WarpsTo ? WARP / 1000.0 : SecondsFor(owner, voyage, map, way);
        if (leg.WarpsTo) map = leg.WarpsTo;
        at = leg.To;
    }
    const bool goesThrough = voyage.Order.starts_with("a,")
        && voyage.Order.ends_with(",p");  // the fleet flies through a gate at the end of its route
    return goesThrough ? seconds + WARP / 1000.0 : seconds;
}

void Maps::Fly(const Player& owner, Voyage& voyage, Vector2 to, int64_t until) {
    constexpr int64_t SHORTEST = 50;
    const int64_t begin = voyage.Course.End;
    const MapExtent extent = mPlan.ExtentOf(voyage.Map);
    const Vector2 at = voyage.Course.To;
    Flight way{at, to, begin,
        begin
            + std::max<int64_t>(
                std::llround(SecondsFor(owner, voyage, voyage.Map, length(extent.Between(at, to))) * 1000), 1)};
    until = std::max(until, begin + SHORTEST);
    if (way.End > until) way = {at, extent.PlaceOn(way, until), begin, until};
    voyage.Course = way;
}

void Maps::TellWay(const Player& owner, const Voyage& voyage) {
    std::string lines, arrival;
    AppendWay(lines, owner, voyage);
    if (voyage.IsStaying) AppendDuty(lines, owner, voyage, true);
    Tell(voyage.Map, lines);
    if (!voyage.WarpsTo) return;
    AppendArrival(arrival, owner, voyage);
    Tell(voyage.WarpsTo, arrival);
}

void Maps::TellPlace(Player& owner, const Voyage& voyage) const {
    BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    if (!fleet) return;
    BaseChange base(owner.Base, mCore.GetDefinitions());
    base.Set(*fleet, "meta", voyage.Map);
    base.Set(*fleet, "miid", fmt::format("{}:{}", voyage.Map, NumberOf(owner, voyage)));
    mCore.TellPlayer(owner, base.Lines);
}

// ---- What players ask for ----

int Maps::FindMapWithEnemy(Player& player, std::string_view enemy) {
    const int bridge = BaseChange(player.Base, mCore.GetDefinitions()).BridgeLevel();
    std::vector<int> maps{player.HomePlanet, SectorOf(player.HomePlanet)};
    for (const MapPlan::EventSector& sector : mPlan.EventSectors())
        if (sector.Bridge <= bridge && mPlan.IsOpen(sector.Map, Clock::UnixMilliseconds())) maps.push_back(sector.Map);
    for (const int id : maps) {
        Map& map = *Find(id);
        Advance(map);
        const auto isMeant = [&](const NpcFleet& one) {
            return !one.Owner && one.Enemy == enemy && !one.Victor && !one.IsFighting;
        };
        if (std::ranges::any_of(map.NpcFleets, isMeant)) return id;
    }
    return 0;
}

std::string Maps::BaseLine(int planet, int owner) const {
    const auto line = [](int map, auto x, auto y) {
        return fmt::format("lb,{},{},{}\n", map, std::lround(x), std::lround(y));
    };
    if (const Player* other = mCore.GetWorld().Find(owner))
        return line(other->HomePlanet, other->Base.Home.At[0], other->Base.Home.At[1]);
    for (const MapObject& place : mPlan.ObjectsOn(planet))
        if (place.Is == MapObject::Kind::BASE && place.Number == owner) return line(planet, place.At.x, place.At.y);
    return {};
}

std::string Maps::FoeAt(int planet, int captain) {
    const Map* map = Find(planet);
    for (const MapObject& place : map ? map->Objects : std::vector<MapObject>())
        if (place.Is == MapObject::Kind::BASE && place.Number == captain) return FoeAt(*map, place);
    return {};
}

int Maps::LevelOfCaptain(int planet, int captain) {
    Map* map = Find(planet);
    if (!map) return 1;
    // `Fill` usually sets `Strength`, but it hasn't run for this map yet
    if (map->NextFill == 0) map->Strength = StrengthOf(map->Id);
    const auto place = std::ranges::find(map->Objects, captain, &MapObject::Number);
    return place == map->Objects.end() ? 1 : LevelOf(*map, *place);
}

// ---- From home, and back ----

void Maps::Depart(Player& owner, Voyage& voyage) {
    const Vector2 home(owner.Base.Home.At[0], owner.Base.Home.At[1]);
    voyage.Map = owner.HomePlanet;
    voyage.Course = {home, home};
    TellPlace(owner, voyage);
    std::string lines;
    AppendVoyage(lines, owner, voyage, owner);
    Tell(voyage.Map, lines);
    const std::string wish = std::exchange(voyage.NextOrder, {});
    // This line makes the client show the map on which the fleet is now.
    if (wish.empty()) mCore.TellPlayer(owner, fmt::format("v,{},l\n", voyage.Map));
    const char* reason = wish.empty() ? nullptr : Command(owner, voyage, wish);
    if (!reason) return mCore.SaveSoon(owner);
    Refuse(owner, voyage.Fleet, reason);
    ComeHome(owner, voyage);  // the fleet hasn't left, so it returns home
}

void Maps::ComeHome(Player& owner, Voyage& voyage) {
    EndOrder(owner, voyage);
    Tell(voyage.Map, fmt::format("r,{}:{},docked\n", voyage.Map, NumberOf(owner, voyage)));
    const int id = voyage.Fleet;
    const Amounts cargo(voyage.Cargo.begin(), voyage.Cargo.end());
    std::erase_if(owner.Base.Voyages, [id](const Voyage& one) { return one.Fleet == id; });
    BaseChange base(owner.Base, mCore.GetDefinitions());
    base.Give(cargo);  // the player gets the whole cargo, even if the storage is full
    for (const auto& [resource, amount] : cargo)
        if (amount > 0) base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', id, "frc", resource, amount);
    BaseObject* fleet = owner.Base.Find(id);
    if (!fleet) return;
    base.Set(*fleet, "meta", 0);
    base.Set(*fleet, "miid", "0:0");
    base.Set(*fleet, "state", "ready");
    TellFleet(base, *fleet);
    mCore.TellPlayer(owner, base.Lines);
}

}  // namespace qd::server
