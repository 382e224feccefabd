#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Base/Orders.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Maps/Maps.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr std::string_view NO_ALLIANCE = "0:0";

struct MapId {
    int Map, Number;
};

void AppendText(std::string& text, const MapId& id) { text += fmt::format("{}:{}", id.Map, id.Number); }

std::string_view VipRankOf(const Player& player) {  // empty: the player has no rank yet
    const BaseObject* info = player.Base.Find("PlayerInfo");
    return info ? TextIn(info->Values, "vipRank") : std::string_view();
}

int PlayerLevelOf(const Player& player) {
    const BaseObject* info = player.Base.Find("PlayerInfo");
    return info ? NumberIn(info->Values, "playerLevel") : 1;
}

void AppendBase(std::string& lines, MapId id, std::string_view type, Vector2 at, int owner, std::string_view alliance) {
    AppendLine(lines, 't', id, type);
    AppendLine(lines, "ac", id, RoundToInt(at.x), RoundToInt(at.y), owner);
    AppendLine(lines, "aa", id, alliance);
}

void AppendState(std::string& lines, MapId id, int level, std::string_view name, bool isBeaten) {
    AppendLine(lines, "av", id, level, int{isBeaten}, name, "", 0);
    AppendLine(lines, "hl", id, isBeaten ? 0.4f : 1.f, 0);
}

void AppendHome(std::string& lines, const Player& player) {
    AppendLine(lines, "av", MapId{player.HomePlanet, player.Id}, PlayerLevelOf(player),
        int{SecondsWithoutRaids(player) > 0}, PlayerName(player.Base), VipRankOf(player), 0);
    AppendLine(lines, "hl", MapId{player.HomePlanet, player.Id}, 1.f, 0);
}

void AppendOwner(std::string& lines, MapId planet, const Player& owner, std::string_view alliance) {
    AppendLine(
        lines, 'n', planet, 0, owner.Id, PlayerName(owner.Base), PlayerLevelOf(owner), 0, alliance, VipRankOf(owner));
}

void AppendFleetNames(
    std::string& lines, MapId id, const Player& owner, const BaseObject& fleet, std::string_view alliance) {
    AppendLine(lines, "an", id, TextIn(fleet.Values, "name"), NumberIn(fleet.Values, "level"), PlayerName(owner.Base),
        PlayerLevelOf(owner), alliance, 0, VipRankOf(owner));
}

void AppendOrbit(std::string& lines, MapId id, const MapObject& object, std::string_view type) {
    AppendLine(lines, 't', id, type);
    AppendLine(lines, 'o', id, RoundToInt(object.At.x), RoundToInt(object.At.y), RoundToInt(object.Radius),
        MapObject::DEGREES_AN_HOUR, object.Leads, type);
    AppendLine(lines, 'a', id, object.AngleAt(Clock::UnixMilliseconds()));
}

}  // namespace

std::string Maps::AllianceOf(int person) const {
    const std::string alliance = FindAlliance ? FindAlliance(person) : std::string();
    return alliance.empty() ? std::string(NO_ALLIANCE) : alliance;
}

void Maps::TellAlliance(int person) {
    const Player* player = mCore.GetWorld().Find(person);
    const auto isHome = [&](const MapObject& object) {
        return object.Is == MapObject::Kind::BASE && object.Number == person;
    };
    for (const auto& [id, map] : mMaps) {
        std::string lines;
        if (player ? player->HomePlanet == id : std::ranges::any_of(map.Objects, isHome))
            AppendLine(lines, "aa", MapId{id, person}, AllianceOf(person));
        for (const NpcFleet& npc : map.NpcFleets)
            if (npc.Owner == person) AppendNames(lines, map, npc);
        if (!lines.empty()) Tell(map, lines);
    }
}

void Maps::TellHome(const Player& player) {
    std::string lines;
    AppendHome(lines, player);
    Tell(player.HomePlanet, lines);
}

// ---- Objects ----

void Maps::AppendMapObject(std::string& lines, const Map& map, const MapObject& object, const Player* viewer) const {
    const MapId id{map.Id, object.Number};
    const int x = RoundToInt(object.At.x), y = RoundToInt(object.At.y);
    switch (object.Is) {
        case MapObject::Kind::STAR:
            AppendLine(lines, 't', id, object.Type);
            return AppendLine(lines, 'p', id, x, y, object.Name);
        case MapObject::Kind::PLANET: return AppendPlanet(lines, map, object);
        case MapObject::Kind::RIFT:
            AppendOrbit(lines, id, object, object.Type);
            return AppendArrivals(lines, map, object);
        case MapObject::Kind::GATE:
            AppendLine(lines, 't', id, object.Type);
            return AppendGate(lines, map, object, viewer ? GateDestination(*viewer, object.Leads) : object.Leads);
        case MapObject::Kind::BASE:
            AppendBase(lines, id, object.Type, object.At, object.Number, AllianceOf(object.Number));
            return AppendCaptain(lines, map, object);
        case MapObject::Kind::FIELD:
            AppendLine(lines, 't', id, object.Type);
            AppendLine(lines, 'p', id, x, y);
            AppendLine(lines, "ac", id, LevelOfField(object.Number), "");
            return AppendLine(lines, "av", id, 1, 0, 0);
        case MapObject::Kind::MARKET:
            AppendLine(lines, 't', id, object.Type);
            return AppendLine(lines, "bm", id, x, y, 0, 0, 1);
    }
}

void Maps::AppendGate(std::string& lines, const Map& map, const MapObject& gate, int leads) const {
    const SectorPhase phase = mPlan.PhaseOf(leads, Clock::UnixMilliseconds());
    const int open = phase.Is == SectorPhase::Kind::OPEN ? leads : -1;
    const std::string_view isStatic = phase.End == 0 ? "true" : "false";
    AppendLine(lines, 'g', MapId{map.Id, gate.Number}, RoundToInt(gate.At.x), RoundToInt(gate.At.y), open, leads,
        isStatic, gate.Name, leads);
}

// Appends the base of a computer player.
void Maps::AppendCaptain(std::string& lines, const Map& map, const MapObject& object) const {
    const bool isBeaten = mCore.GetWorld().IsBeaten(fmt::format("{}:{}", map.Id, object.Number));
    AppendState(lines, {map.Id, object.Number}, LevelOf(map, object), object.Name, isBeaten);
    const EnemyBasePlan* plan = mCore.GetDefinitions().FindBase(FoeAt(map, object));
    if (!plan) return;
    std::string turrets = fmt::format("{}*{}", plan->Turrets, plan->Turret);
    std::ranges::replace(turrets, ',', ';');
    AppendLine(lines, "df", MapId{map.Id, object.Number}, turrets, plan->Guards);
}

const Player* Maps::OwnerOf(int planet) const {
    const auto& players = mCore.GetWorld().Players();
    const auto owner = std::ranges::find(players, planet, [](const auto& player) { return player->HomePlanet; });
    return owner == players.end() ? nullptr : owner->get();
}

void Maps::AppendPlanet(std::string& lines, const Map& map, const MapObject& object) const {
    const MapId id{map.Id, object.Number};
    const Player* owner = OwnerOf(object.Leads);
    AppendOrbit(
        lines, id, object, owner ? owner->Base.Home.Look.substr(0, owner->Base.Home.Look.find(';')) : object.Type);
    if (owner) AppendOwner(lines, id, *owner, AllianceOf(owner->Id));
    else AppendLine(lines, 'n', id, 0, 0, "", 0, 0, NO_ALLIANCE, "");
}

void Maps::AppendWholeHome(std::string& lines, const Player& player) const {
    const Base& base = player.Base;
    const MapId id{player.HomePlanet, player.Id};
    AppendBase(lines, id, "PlayerBaseA", {base.Home.At[0], base.Home.At[1]}, player.Id, AllianceOf(player.Id));
    AppendHome(lines, player);
}

bool Maps::IsInPlan(int planet) const {
    const std::vector<MapObject> objects = mPlan.ObjectsOn(SectorOf(planet));
    return std::ranges::find(objects, planet, &MapObject::Leads) != objects.end();
}

// Returns the planets that the sector has from the start, and those on which players live.
std::vector<int> Maps::PlanetsOf(const Map& sector) const {
    std::vector<int> planets;
    for (const MapObject& object : sector.Objects)
        if (object.Is == MapObject::Kind::PLANET) planets.push_back(object.Leads);
    for (const auto& player : mCore.GetWorld().Players())
        if (SectorOf(player->HomePlanet) == sector.Id && !std::ranges::count(planets, player->HomePlanet))
            planets.push_back(player->HomePlanet);
    return planets;
}

// On a planet, appends the players' bases. In a sector, appends the planets that are shown only because players live
// there.
void Maps::AppendHomes(std::string& lines, const Map& map) const {
    for (const auto& player : mCore.GetWorld().Players())
        if (player->HomePlanet == map.Id) AppendWholeHome(lines, *player);
    if (!IsSector(map.Id)) return;
    for (const int planet : PlanetsOf(map))
        if (!IsInPlan(planet)) AppendPlanet(lines, map, mPlan.PlanetOf(planet));
}

void Maps::TellMove(const Player& player, int from) {
    Tell(from, fmt::format("r,{}:{},moved\n", from, player.Id));
    std::string lines;
    AppendWholeHome(lines, player);
    Tell(player.HomePlanet, lines);
    if (from == player.HomePlanet) return;
    for (const int planet : {from, player.HomePlanet}) {
        const auto sector = mMaps.find(SectorOf(planet));
        if (sector == mMaps.end()) continue;
        const MapObject object = mPlan.PlanetOf(planet);
        const MapId id{sector->first, object.Number};
        const Player* owner = OwnerOf(planet);
        lines.clear();
        if (!IsInPlan(planet) && !owner) AppendLine(lines, 'r', id, "moved");
        else if (!IsInPlan(planet) && owner == &player) {
            AppendPlanet(lines, sector->second, object);
            AppendLine(lines, "pli", planet);
        } else if (owner) AppendOwner(lines, id, *owner, AllianceOf(owner->Id));
        else AppendLine(lines, 'n', id, 0, 0, "", 0, 0, NO_ALLIANCE, "");
        Tell(sector->second, lines);
    }
}

void Maps::AppendNames(std::string& lines, const Map& map, const Player& player) const {
    if (player.HomePlanet == map.Id) AppendHome(lines, player);
    if (SectorOf(player.HomePlanet) == map.Id && OwnerOf(player.HomePlanet) == &player)
        AppendOwner(lines, {map.Id, mPlan.PlanetOf(player.HomePlanet).Number}, player, AllianceOf(player.Id));
    for (const Voyage& voyage : player.Base.Voyages) {
        const BaseObject* fleet = voyage.Map == map.Id ? player.Base.Find(voyage.Fleet) : nullptr;
        if (fleet) AppendFleetNames(lines, {map.Id, NumberOf(player, voyage)}, player, *fleet, AllianceOf(player.Id));
    }
}

// ---- Fleets ----

// Appends where a fleet flies from and to, how far it has got, how long the flight takes, and when the fleet's order
// will be done. `target` is what the fleet follows, if anything.
static void AppendFlight(
    std::string& lines, MapId id, const Flight& way, std::string_view target, double orderSeconds) {
    const int64_t now = Clock::UnixMilliseconds();
    const auto degrees = way.From == way.To ? 0.f
                                            : glm::degrees(std::atan2(way.To.y - way.From.y, way.To.x - way.From.x));
    if (way.From == way.To || way.End <= now)
        return AppendLine(lines, 'i', id, RoundToInt(way.To.x), RoundToInt(way.To.y), degrees);
    const double whole = static_cast<double>(way.End - way.Begin),
                 done = static_cast<double>(std::max(now - way.Begin, int64_t())) / whole;
    const std::string beginning = target.empty() ? fmt::format("m,{}", ToText(id))
                                                 : fmt::format("mi,{},{},1", ToText(id), target);
    AppendLine(lines, beginning, RoundToInt(way.From.x), RoundToInt(way.From.y), RoundToInt(way.To.x),
        RoundToInt(way.To.y), done, whole, orderSeconds);
}

void Maps::AppendWay(std::string& lines, const Map& map, const NpcFleet& npc) {
    AppendFlight(lines, {map.Id, npc.Number}, npc.Course, npc.Prey, 0);
}

void Maps::AppendCondition(std::string& lines, const Map& map, const NpcFleet& npc) {
    const MapId id{map.Id, npc.Number};
    if (!npc.Victor) return AppendLine(lines, "av", id, 1, 0, 0, 0, 1);
    AppendLine(lines, "av", id, 0, 0, 1, 0, 0);  // the winner has taken the fleet's cargo
    AppendLine(lines, 'k', id, npc.Victor, "0:0:0", 0);
}

void Maps::AppendNames(std::string& lines, const Map& map, const NpcFleet& npc) const {
    const MapId id{map.Id, npc.Number};
    const ItemType* enemy = mCore.GetDefinitions().Find(npc.Enemy);
    const int level = enemy ? enemy->Level : 1;
    const std::string_view owner = mPlan.NameOfCaptain(npc.Owner);
    if (npc.Owner)
        AppendLine(lines, "an", id, owner, level, owner, npc.Captain ? LevelOf(map, *npc.Captain) : map.Strength * 3,
            AllianceOf(npc.Owner), 0, "");
    // no name: clients name the fleet after its definition, in the player's language
    else AppendLine(lines, "an", id, "none", level, "", level, NO_ALLIANCE, 0, "");
}

void Maps::AppendNpcFleet(std::string& lines, const Map& map, const NpcFleet& npc) const {
    const MapId id{map.Id, npc.Number};
    AppendLine(lines, 't', id, "FleetIVRA03");
    AppendLine(lines, "ac", id, npc.Owner ? npc.Owner : 1, npc.Number, 0, map.Id,
        npc.Owner ? std::string_view("p") : npc.Enemy);
    AppendNames(lines, map, npc);
    AppendCondition(lines, map, npc);
    if (npc.CanBeBlitzed) AppendLine(lines, "bz", id, 1, BlitzPrice(mCore.GetDefinitions(), npc.Enemy));
    AppendWay(lines, map, npc);
    AppendLine(lines, "end", id);
}

// ---- Players' fleets ----

void Maps::AppendWay(std::string& lines, const Player& owner, const Voyage& voyage) const {
    const MapId id{voyage.Map, NumberOf(owner, voyage)};
    const Flight& way = voyage.Course;
    const double whole = static_cast<double>(way.End - way.Begin),
                 left = std::max(0.0, static_cast<double>(way.End - Clock::UnixMilliseconds()));
    if (voyage.WarpsTo)
        return AppendLine(lines, "wo", id, voyage.WarpsTo, 1 - left / whole, whole, SecondsLeft(owner, voyage), 0,
            voyage.IsJump ? -1 : 0, 0);
    const Words words = Split(voyage.Order, ',');
    // Whether the fleet follows another one on this map.
    const bool isBehind = words.size() > 1 && words[1].starts_with(ToText(voyage.Map) + ":");
    AppendFlight(lines, id, way, isBehind ? words[1] : std::string_view(), SecondsLeft(owner, voyage));
}

void Maps::AppendHealth(std::string& lines, const Player& owner, const Voyage& voyage) const {
    const BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    const auto ships = fleet ? ShipsOf(owner.Base, mCore.GetDefinitions(), *fleet) : std::vector<const BaseObject*>();
    float health = 0;
    for (const BaseObject* ship : ships) health += HealthOf(*ship);
    AppendLine(lines, "av", MapId{voyage.Map, NumberOf(owner, voyage)},
        ships.empty() ? 1.f : health / static_cast<float>(ships.size()), LoadOf(voyage), CapacityOf(owner, voyage), 0,
        1);
}

// Tells clients that a fleet is docked at a market, guards a base or escorts another fleet, or that this has ended.
void Maps::AppendDuty(std::string& lines, const Player& owner, const Voyage& voyage, bool isOn) const {
    const MapId id{voyage.Map, NumberOf(owner, voyage)};
    const Words words = Split(voyage.Order, ',');
    if (words.size() < 2) return;
    const std::string_view number = words[1].substr(std::min(words[1].find(':') + 1, words[1].size()));
    if (words[0] == "g") return AppendLine(lines, "gb", id, isOn ? words[1] : "0");
    if (words[0] == "a") return AppendLine(lines, "bm", id, isOn ? number : "0", isOn ? "BlackMarket" : "");
    const auto escort = [&](int whose, int fleet) {
        AppendLine(lines, "ea", id, fmt::format("{};{};{};{}", owner.Id, fleet, voyage.Fleet, whose), isOn ? 3 : 0);
    };
    // The number of a player's fleet contains the player's ID, so the fleet is known even after it has gone home.
    if (int fleet = 0; FromText(number, fleet) && fleet >= FLEETS) return escort(fleet / FLEETS, fleet % FLEETS);
    for (const auto& [mapId, map] : mMaps)
        for (const NpcFleet& friendly : map.NpcFleets)
            if (words[1] == fmt::format("{}:{}", mapId, friendly.Number)) escort(friendly.Owner, friendly.Number);
}

void Maps::AppendArrival(std::string& lines, const Player& owner, const Voyage& voyage) const {
    const Flight& way = voyage.Course;
    const BaseObject* drive = JumpDriveOf(owner, voyage);
    const std::string alliance = AllianceOf(owner.Id);
    const std::string info = fmt::format("{}:{}/{}/{}/0/{}/0/0/{}/{}/{}", voyage.WarpsTo, NumberOf(owner, voyage),
        owner.Id, voyage.Fleet, voyage.IsJump ? -1 : 0, drive ? "0:" + drive->Type : "none",
        alliance.substr(0, alliance.find(':')), owner.HomePlanet);
    AppendLine(lines, "wi", RoundToInt(way.To.x), RoundToInt(way.To.y), info, 0, way.End - way.Begin, 0);
}

void Maps::AppendVoyage(std::string& lines, const Player& owner, const Voyage& voyage, const Player& viewer) const {
    const MapId id{voyage.Map, NumberOf(owner, voyage)};
    const BaseObject* fleet = owner.Base.Find(voyage.Fleet);
    if (!fleet) return;
    AppendLine(lines, 't', id, "FleetPlayerA");
    AppendLine(lines, "ac", id, owner.Id, voyage.Fleet, 0, owner.HomePlanet, "p");
    AppendFleetNames(lines, id, owner, *fleet, AllianceOf(owner.Id));
    AppendHealth(lines, owner, voyage);
    const BaseObject* drive = JumpDriveOf(owner, voyage);
    if (const std::string_view flagship = TextIn(fleet->Values, "flagshipType"); drive || !flagship.empty())
        AppendLine(lines, "flg", id, flagship, drive ? std::string_view(drive->Type) : "");
    if (const int64_t rest = voyage.JumpsAgain - Clock::UnixMilliseconds(); rest > 0)
        AppendLine(lines, "jc", id, 1, rest);
    AppendWay(lines, owner, voyage);
    if (voyage.IsStaying || voyage.Order.starts_with("e,")) AppendDuty(lines, owner, voyage, true);
    AppendLine(lines, "end", id);
    const auto fight = std::ranges::find(owner.Base.Fights, voyage.Battle, &Fight::Fleet);
    if (voyage.Battle == voyage.Fleet && fight != owner.Base.Fights.end()) AppendBattle(lines, owner, *fight, viewer);
}

// Appends a line for each fleet in a battle, with the address at which the client finds the battle. The fleet that was
// attacked comes first.
void Maps::AppendBattle(
    std::string& lines, const Player& owner, const Fight& fight, const Player& viewer, int helper) const {
    RunningBattle* battle = mBattles.Find(ToText(fight.BattleId));
    if (!battle) return;
    const auto append = [&](const MapId& id, bool isLeader) {
        AppendLine(lines, "bj", id, fight.BattleId, battle->AddressFor(viewer.Id, PlayerName(viewer.Base)),
            battle->SecondsLeft(), int{battle->Fight.HasBase()}, 0, 0, int{isLeader});
    };
    const bool isLeader = battle->Fight.Fleets.front().Player == owner.Id;
    for (const Voyage& voyage : owner.Base.Voyages) {
        if (voyage.Battle != fight.Fleet || (helper && voyage.Fleet != helper)) continue;
        const bool hasBegun = isLeader && voyage.Fleet == fight.Fleet;
        if (hasBegun) append({voyage.Map, voyage.Against}, false);
        append({voyage.Map, NumberOf(owner, voyage)}, hasBegun);
    }
}

// ---- Sectors that come and go, for the star chart ----

void Maps::AppendSector(std::string& lines, const Player& player, const MapPlan::EventSector& sector) const {
    const int64_t now = Clock::UnixMilliseconds();
    const SectorPhase phase = mPlan.PhaseOf(sector.Map, now);
    if (phase.Is == SectorPhase::Kind::GONE) return AppendLine(lines, "esd", "end", sector.Map);
    std::string name = sector.Name;
    for (size_t at = 0; (at = name.find(' ', at)) != name.npos;) name.replace(at, 1, "[SPACE]");
    const bool isStatic = phase.End == 0;
    const std::string theme = fmt::format("SECTOR_{}", sector.Map);
    constexpr std::string_view NO_FLAG = "false", NOTHING, NO_ACTIVITY = "ACTIVITY_THEME_DEFAULT_BLANK";
    AppendLine(lines, "esd", "base", sector.Map, GateDestination(player, sector.Parent), isStatic ? "true" : NO_FLAG,
        theme, NO_FLAG, "enabled", name, NOTHING, NO_FLAG, NO_ACTIVITY, NOTHING, NOTHING, name);
    if (sector.Bridge > 1) AppendLine(lines, "esd", "brl", sector.Map, sector.Bridge);
    if (isStatic) return;
    const double done = static_cast<double>(now - phase.Begin) / static_cast<double>(phase.End - phase.Begin);
    AppendLine(lines, "esd", "dym", sector.Map, 0, 0, 0, phase.Is == SectorPhase::Kind::OPEN ? 0 : 1,
        (phase.End - now) / 1000, done);
}

std::string Maps::EnemiesOn(int map) const {
    // Players can enter the sector only if their bridge has a certain level. The list has the enemies for this level
    // even if no player has reached it.
    const int strength = std::max(StrengthOf(map), mPlan.BridgeFor(map));
    std::string enemies;
    for (const FleetPack* pack : mPlan.PacksOn(map))
        if (!pack->Enemy.empty() && pack->Bridge <= strength) enemies += pack->Enemy + ";";
    return enemies;
}

std::string Maps::TargetsLine(int map) const {
    std::string line;
    if (std::ranges::count(mPlan.EventSectors(), map, &MapPlan::EventSector::Map))
        AppendLine(line, "esd", "ppt", map, EnemiesOn(map));
    return line;
}

// The sector of an event is listed among the events, from some hours before it opens until it closes.
void Maps::AppendActivity(
    std::string& lines, const Player& player, const MapPlan::EventSector& sector, const std::string& enemies) const {
    const SectorPhase phase = mPlan.PhaseOf(sector.Map, Clock::UnixMilliseconds());
    const BaseObject* hub = player.Base.Find("ZezuRodu");
    if (!hub || phase.End == 0) return;
    const std::string name = fmt::format("SECTOR_{}", sector.Map);
    if (phase.Is == SectorPhase::Kind::GONE) return AppendLine(lines, 'v', hub->Id, "ppd", name);
    const bool isOpen = phase.Is == SectorPhase::Kind::OPEN;
    const double opens = isOpen ? 0 : SecondsUntil(phase.End);
    const double closes = SecondsUntil(isOpen ? phase.End : mPlan.PhaseOf(sector.Map, phase.End).End);
    AppendLine(lines, 'v', hub->Id, "ppa", name);
    AppendValueLine(lines, ToText(hub->Id), fmt::format("act.{}.rawTheme", name), Value("ACTIVITY_" + name));
    AppendValueLine(lines, ToText(hub->Id), fmt::format("act.{}.sectorSlot", name), sector.Map / 100);
    const int64_t readAt = std::max(
        ValueIn<int64_t>(hub->Values, "readAt", 0), ValueIn<int64_t>(hub->Values, name + ".readAt", 0));
    // What the player read before the present phase of the sector doesn't count.
    AppendValueLine(lines, ToText(hub->Id), fmt::format("act.{}.isRead", name), readAt > phase.Begin ? 1 : 0);
    AppendLine(lines, 'v', hub->Id, "nrs", name, sector.Map, 0);
    AppendLine(lines, 'v', hub->Id, "ppt", name, enemies);
    AppendLine(lines, 'v', hub->Id, "tm", name, opens, closes, opens, 0);
    AppendLine(lines, 'v', hub->Id, "end", name);
}

std::string Maps::EventLines(const Player& player) const {
    std::string lines;
    for (const MapPlan::EventSector& sector : mPlan.EventSectors())
        if (mPlan.PhaseOf(sector.Map, Clock::UnixMilliseconds()).Is != SectorPhase::Kind::GONE) {
            AppendSector(lines, player, sector);
            AppendActivity(lines, player, sector, EnemiesOn(sector.Map));
        }
    return lines;
}

std::string Maps::Show(const Map& map, const Player& viewer) const {
    std::string lines;
    const Player* owner = OwnerOf(map.Id);
    if (IsSector(map.Id)) AppendLine(lines, 's', RoundToInt(map.Extent.Size.x));
    else
        AppendLine(lines, 's', RoundToInt(map.Extent.Size.x), RoundToInt(map.Extent.Size.y),
            owner ? owner->Base.Home.Look : mPlan.LookOf(map.Id));
    for (const MapObject& object : map.Objects)
        if (object.Is != MapObject::Kind::FIELD
            || !mCore.GetWorld().IsBeaten(fmt::format("{}:{}", map.Id, object.Number)))
            AppendMapObject(lines, map, object, &viewer);
    AppendHomes(lines, map);
    AppendUnrest(lines, map, viewer);
    for (const NpcFleet& npc : map.NpcFleets) AppendNpcFleet(lines, map, npc);
    for (const auto& player : mCore.GetWorld().Players())
        for (const Voyage& voyage : player->Base.Voyages)
            if (voyage.Map == map.Id) AppendVoyage(lines, *player, voyage, viewer);
    if (IsSector(map.Id)) {
        lines += "pli";
        for (const int planet : PlanetsOf(map)) lines += fmt::format(",{}", planet);
        lines += '\n';
    }
    return lines += "eof\n";
}

}  // namespace qd::server
