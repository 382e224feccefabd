// Orders for fleets, and the one for the player's own name.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"
#include <cmath>
#include <numeric>

namespace qd::server {
namespace {

constexpr size_t MAX_NAME = 16, MIN_NAME = 3;  // the object "GameFeatures" tells clients the same limits
constexpr size_t MAX_SHIPS = 6;

BaseObject* FleetIn(BaseChange& base, std::string_view id) {
    int number = 0;
    BaseObject* fleet = FromText(id, number) ? base.Base.Find(number) : nullptr;
    return fleet && fleet->Type == "Fleet" ? fleet : nullptr;
}

// ---- Ships ----

const char* PutShip(BaseChange& base, BaseObject& yard, const Words& values) {
    size_t slot = 0;
    int id = 0;
    BaseObject* fleet = FleetIn(base, values[0]);
    if (!fleet || !FromText(values[1], slot) || slot >= std::min(fleet->Fitted.size(), MAX_SHIPS)
        || !FromText(values[2], id))
        return "gone";
    const BaseObject* ship = base.Base.Find(id);
    const bool isEmptied = ship && ship->Type == "EmptyHull";
    const int old = fleet->Fitted[slot];
    const char* reason = IsAtHome(*fleet) ? nullptr : "out";
    if (!reason && !isEmptied) reason = WhyNotChangeShip(base, ship);
    if (!reason && old != id && IsBeingBuilt(base.Base, old)) reason = "busy";
    if (reason) {  // the client already shows the ship in its new place, so the server sends the old place again
        base.Tell('v', yard.Id, "ad", reason);
        AppendFitted(base.Lines, *fleet, slot);
        return nullptr;
    }
    if (old == id) return nullptr;
    if (BaseObject* other = isEmptied ? nullptr : FleetOf(base.Base, id)) PutIntoFleet(base, *other, id, 0);
    fleet->Fitted[slot] = id;
    AppendFitted(base.Lines, *fleet, slot);
    TellFleet(base, *fleet);
    return nullptr;
}

}  // namespace

// Returns the fleet's ships without its empty places, which hold the "EmptyHull".
std::vector<const BaseObject*> ShipsOf(const Base& base, const Definitions& known, const BaseObject& fleet) {
    std::vector<const BaseObject*> ships;
    for (const int id : fleet.Fitted) {
        const BaseObject* ship = base.Find(id);
        const ItemType* hull = ship && ship->Type != "EmptyHull" ? known.Find(ship->Type) : nullptr;
        if (hull && hull->Tag == "Hull") ships.push_back(ship);
    }
    return ships;
}

// Checks in the same order as the client, so that both give the same reason.
const char* WhyNotLaunch(const BaseChange& base, const BaseObject& fleet) {
    const std::vector<const BaseObject*> ships = ShipsOf(base, fleet);
    if (!IsAtHome(fleet)) return "out";
    if (ships.empty()) return "empty";
    if (std::ranges::any_of(ships, [&](const BaseObject* ship) { return IsBeingBuilt(base.Base, ship->Id); }))
        return "fleetwork";
    int mass = 0;
    for (const BaseObject* ship : ships) mass += NumberIn(ship->Values, "mass");
    for (const BaseObject& yard : base.Base.Objects)
        if (KindOf(base, yard) == "RepairYard" && mass > NumberIn(yard.Values, "maxFleetMass")) return "fleetmass";
    constexpr float READY_HEALTH = 0.9f;  // ships above this health can leave without a repair
    const auto isHurt = [](const BaseObject* ship) { return HealthOf(*ship) < READY_HEALTH; };
    return std::ranges::any_of(ships, isHurt) ? "empty" : nullptr;
}

namespace {

// ---- Repairs ----

// The seconds for the repair of each ship, by its place in the fleet.
std::vector<int> RepairSeconds(const BaseChange& base, const BaseObject& fleet) {
    std::vector<int> seconds;
    for (int id : fleet.Fitted) {
        const BaseObject* ship = base.Base.Find(id);
        const ItemType* hull = ship ? base.Known.Find(ship->Type) : nullptr;
        seconds.push_back(
            hull && hull->Tag == "Hull" ? static_cast<int>(std::ceil((1 - HealthOf(*ship)) * hull->RepairSeconds)) : 0);
    }
    return seconds;
}

const char* Repair(BaseChange& base, BaseObject& yard, const Words& values) {
    BaseObject* fleet = FleetIn(base, values[0]);
    if (!fleet) return "gone";
    if (!IsAtHome(*fleet)) return "out";
    if (!yard.Work.Tag.empty() || yard.IsToPlace) return "busy";
    double seconds = 0;
    std::string each;
    for (const int time : RepairSeconds(base, *fleet)) {
        seconds += time;
        each += (each.empty() ? "" : ":") + ToText(time);
    }
    if (seconds <= 0) return "whole";
    const bool isInstant = IsSet(values, 1);
    if (isInstant && !base.CanPay({{"Coins", base.Known.CoinsFor(seconds)}})) return "res";
    base.Set(*fleet, "state", "repairing");
    base.Set(yard, "repairing", ">/instances.base." + ToText(fleet->Id));
    base.Set(yard, "repairmod", 1.f);
    base.Set(yard, "repairs", each);
    return Buy(base, yard, "repairfleet", {}, seconds, ToText(fleet->Id), isInstant);
}

void CloseRepair(BaseChange& base, BaseObject& yard, const Activity& work) {
    base.Set(yard, "repairs", "");
    base.Set(yard, "repairing", "None");
    BaseObject* fleet = FleetIn(base, work.About);
    if (!fleet) return;
    base.Set(*fleet, "state", "ready");
    TellFleet(base, *fleet);
}

void EndRepair(BaseChange& base, BaseObject& yard, const Activity& work) {
    if (const BaseObject* fleet = FleetIn(base, work.About))
        for (int id : fleet->Fitted)
            if (BaseObject* ship = base.Base.Find(id); ship && HealthOf(*ship) < 1) base.Set(*ship, "health", 1.f);
    CloseRepair(base, yard, work);
}

// The ships are repaired one after the other, and each keeps the health that it has reached.
void StopRepair(BaseChange& base, BaseObject& yard, const Activity& work) {
    if (const BaseObject* fleet = FleetIn(base, work.About)) {
        double spent = work.Seconds - static_cast<double>(work.End - Clock::UnixMilliseconds()) / 1000;
        const std::vector<int> seconds = RepairSeconds(base, *fleet);
        for (size_t slot = 0; slot < seconds.size() && spent > 0; spent -= seconds[slot++]) {
            BaseObject* ship = seconds[slot] > 0 ? base.Base.Find(fleet->Fitted[slot]) : nullptr;
            const auto done = static_cast<float>(std::min(spent / std::max(seconds[slot], 1), 1.0));
            if (ship) base.Set(*ship, "health", std::lerp(HealthOf(*ship), 1.f, done));
        }
    }
    CloseRepair(base, yard, work);
}

// ---- Going out and coming home ----

void TellRepairOutside(BaseChange& base, BaseObject& fleet, int seconds) {
    constexpr int LEAST = 1;  // the lowest price in coins
    const bool isOut = TextIn(fleet.Values, "state") == "deployed";
    const int cost = isOut && seconds > 0 ? std::max(base.Known.CoinsFor(seconds), LEAST) : 0;
    if (cost == NumberIn(fleet.Values, "metaRepairCost")) return;
    base.Set(fleet, "baseMetaRepairTime", seconds);
    base.Set(fleet, "baseMetaRepairCost", cost);
    base.Set(fleet, "metaRepairCost", cost);
}

const char* Launch(BaseChange& base, BaseObject&, const Words& values) {
    // "lf,FLEET,ORDER": the fleet leaves the base and then carries out ORDER
    const Words order = Split(values[0], ',');
    if (order.size() < 2 || order[0] != "lf") return "unknown";
    BaseObject* fleet = FleetIn(base, order[1]);
    if (!fleet) return "gone";
    if (const char* reason = WhyNotLaunch(base, *fleet)) {
        base.Tell('v', fleet->Id, "ad", reason);
        return nullptr;
    }
    base.Set(*fleet, "state", "deployed");
    TellFleet(base, *fleet);
    const size_t first = order[0].size() + order[1].size() + 2;
    base.Base.Voyages.push_back(
        {.Fleet = fleet->Id, .NextOrder = std::string(values[0].substr(std::min(first, values[0].size())))});
    return nullptr;
}

const char* Recall(BaseChange& base, BaseObject& fleet, const Words&) {
    if (TextIn(fleet.Values, "state") != "deployed") return "over";
    if (Voyage* out = base.Base.FindVoyage(fleet.Id); out && out->Map) {
        if (out->Battle) return "fight";
        out->NextOrder = "rc";
        return nullptr;
    }
    // The fleet hasn't left the base yet, so its flight is cancelled.
    std::erase_if(base.Base.Voyages, [&](const Voyage& one) { return one.Fleet == fleet.Id; });
    base.Set(fleet, "state", "ready");
    TellFleet(base, fleet);
    return nullptr;
}

// ---- Names ----

const char* NameFleet(BaseChange& base, BaseObject& fleet, const Words& values) {
    if (values[0] != "name") return "unknown";
    if (values[1].empty() || Utf16Length(values[1]) > MAX_NAME) return "name";
    base.Set(fleet, "name", WithBlanks(values[1]));
    return nullptr;
}

// Whether a character is invisible or changes the direction of the text. Joiners and variation selectors don't count,
// as they belong to visible characters.
bool IsHidden(char32_t letter) {
    static constexpr std::pair<char32_t, char32_t> HIDDEN[] = {{0, 0x1F}, {0x7F, 0xA0}, {0xAD, 0xAD}, {0x34F, 0x34F},
        {0x61C, 0x61C}, {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200B},
        {0x200E, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},
        {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF}};
    return std::ranges::any_of(
        HIDDEN, [&](const auto& range) { return letter >= range.first && letter <= range.second; });
}

bool IsJoiner(char32_t letter) {
    return letter == 0x200C || letter == 0x200D || (letter >= 0xFE00 && letter <= 0xFE0F);
}

bool IsGoodName(std::string_view name) {
    if (Utf16Length(name) < MIN_NAME || Utf16Length(name) > MAX_NAME || name.find_first_of(",~") != name.npos
        || name.front() == ' ' || name.back() == ' ')
        return false;
    bool isSeen = false;
    while (!name.empty()) {
        const char32_t letter = NextCharacter(name);
        if (IsHidden(letter)) return false;
        isSeen |= !IsJoiner(letter);
    }
    return isSeen;
}

const char* AskName(BaseChange& base, BaseObject&, const Words& values) {
    // Commas separate the values of a line, so the name ends before the first comma.
    base.Tell('v', -1, "qn", values[0].substr(0, values[0].find(',')), IsGoodName(WithBlanks(values[0])) ? 1 : 0);
    return nullptr;
}

const char* NamePlayer(BaseChange& base, BaseObject&, const Words& values) {
    BaseObject* info = base.Base.Find("PlayerInfo");
    const std::string name = WithBlanks(values[0]);
    if (!info || !IsGoodName(name)) return "name";
    base.Set(*info, "name", name);
    return nullptr;
}

// ---- Formations and commanders ----

// Whether a commander or a formation can be chosen for the fleet, which is possible even during a repair.
bool IsInBase(const BaseObject& fleet) { return IsAtHome(fleet) || TextIn(fleet.Values, "state") == "repairing"; }

const char* SetFormation(BaseChange& base, BaseObject& fleet, const Words& values) {
    const ItemType* type = base.Known.Find(values[0]);
    if (!type || type->Tag != "Formation") return "type";
    if (!base.MayUse(*type)) return "need";
    if (!IsInBase(fleet)) return "out";
    BaseObject* formation = base.Base.Find(values[0]);
    if (!formation) {  // no fleet has used this formation before
        formation = &base.Make(values[0]);
        AppendObject(base.Lines, *formation);
    }
    base.Set(fleet, "formation", ToText(formation->Id));
    return nullptr;
}

// "af,FLEET"; FLEET 0: the commander leaves the fleet
const char* Assign(BaseChange& base, BaseObject& commander, const Words& values) {
    BaseObject* fleet = FleetIn(base, values[0]);
    if (!fleet && values[0] != "0") return "gone";
    BaseObject* before = base.Base.Find(NumberIn(commander.Values, "fleetid"));
    if ((fleet && !IsInBase(*fleet)) || (before && !IsInBase(*before))) return "out";
    if (before == fleet && fleet) return nullptr;
    if (before) base.Set(*before, "commanderid", 0);
    if (BaseObject* other = fleet ? base.Base.Find(NumberIn(fleet->Values, "commanderid")) : nullptr)
        base.Set(*other, "fleetid", 0);
    base.Set(commander, "fleetid", fleet ? fleet->Id : 0);
    if (fleet) base.Set(*fleet, "commanderid", commander.Id);
    return nullptr;
}

constexpr OrderHandler FLEET_ORDERS[] = {
    {"Fleet", "fn", 1, &SetFormation},
    {"FleetCommander", "af", 1, &Assign},
    {"RepairYard", "e", 3, &PutShip},
    {"RepairYard", "f", 1, &Repair},
    {"Fleet", "v", 2, &NameFleet},
    {"", "qn", 1, &AskName},
    {"", "cn", 1, &NamePlayer},
    {"", "ry", 1, &Launch},
    {"Fleet", "rc", 0, &Recall},
};
constexpr WorkHandler FLEET_WORKS[] = {{"repairfleet", &EndRepair, &StopRepair}};

}  // namespace

const HandlerTables FLEET_HANDLERS{FLEET_ORDERS, FLEET_WORKS};

void StopFleetRepairs(BaseChange& base) {
    for (BaseObject& yard : base.Base.Objects) {
        if (yard.Work.Tag != "repairfleet") continue;
        const Activity work = std::exchange(yard.Work, {});
        base.Tell("ac", yard.Id, work.Tag);
        StopRepair(base, yard, work);
    }
}

float HealthOf(const BaseObject& ship) { return ValueIn(ship.Values, "health", 1.f); }

BaseObject* FleetOf(Base& base, int ship) {
    for (BaseObject& object : base.Objects)
        if (object.Type == "Fleet" && std::ranges::find(object.Fitted, ship) != object.Fitted.end()) return &object;
    return nullptr;
}

bool IsAtHome(const BaseObject& fleet) {
    const std::string_view state = TextIn(fleet.Values, "state");
    return state == "ready" || state == "empty" || state == "damaged";
}

// Creates as many fleets as the level of the main building allows, and tells the client the largest mass of a fleet
// that the repair yard accepts.
void UpdateFleets(BaseChange& base) {
    static constexpr std::string_view NAMES[] = {
        "Vanguard", "Long Night", "Cinder", "Tall Order", "Second Wind", "Last Word"};
    int most = 0;
    size_t have = 0;
    bool hasChanged = false;
    for (BaseObject& object : base.Base.Objects) {
        const ItemType* type = base.Known.Find(object.Type);
        have += object.Type == "Fleet";
        if (type && type->Tag == "Outpost") most = type->Fleets;
        if (!type || type->MaxFleetMass == 0 || object.IsToPlace
            || NumberIn(object.Values, "maxFleetMass") == type->MaxFleetMass)
            continue;
        base.Set(object, "maxFleetMass", type->MaxFleetMass);
        hasChanged = true;
    }
    const BaseObject* nobody = base.Base.Find("EmptyHull");
    for (; nobody && static_cast<int>(have) < most; ++have) {
        BaseObject& fleet = base.Make("Fleet");
        fleet.Values = {{"index", static_cast<int>(have)},
            {"name", std::string(NAMES[std::min(have, std::size(NAMES) - 1)])}, {"state", "empty"}, {"level", 1},
            {"mass", 0}, {"launch", 0}, {"meta", 0}, {"miid", "0:0"}, {"commanderid", 0}, {"formation", "80"},
            {"flagshipType", ""}};
        fleet.Fitted.assign(MAX_SHIPS, nobody->Id);
        AppendObject(base.Lines, fleet);
        for (size_t slot = 0; slot < MAX_SHIPS; ++slot) AppendFitted(base.Lines, fleet, slot);
    }
    if (hasChanged)
        for (BaseObject& object : base.Base.Objects)
            if (object.Type == "Fleet") TellFleet(base, object);
}

void PutIntoFleet(BaseChange& base, BaseObject& fleet, int old, int ship) {
    const auto place = std::ranges::find(fleet.Fitted, old);
    const BaseObject* nobody = base.Base.Find("EmptyHull");
    if (place == fleet.Fitted.end() || !nobody) return;
    *place = ship ? ship : nobody->Id;
    AppendFitted(base.Lines, fleet, static_cast<size_t>(place - fleet.Fitted.begin()));
    TellFleet(base, fleet);
}

const char* RepairOutside(BaseChange& base, BaseObject& fleet) {
    const Amounts cost{{"Coins", NumberIn(fleet.Values, "metaRepairCost")}};
    if (cost.front().second <= 0) return "whole";
    if (!base.CanPay(cost)) return "res";
    base.Pay(cost);
    for (const int id : fleet.Fitted)
        if (BaseObject* ship = base.Base.Find(id); ship && HealthOf(*ship) < 1) base.Set(*ship, "health", 1.f);
    TellFleet(base, fleet);
    base.Tell('v', fleet.Id, "rrc");
    return nullptr;
}

void TellFleet(BaseChange& base, BaseObject& fleet) {
    const std::vector<const BaseObject*> ships = ShipsOf(base, fleet);
    int mass = 0, best = 0;
    float health = 0;
    std::string flagship;
    for (const BaseObject* ship : ships) {
        mass += NumberIn(ship->Values, "mass");
        best = std::max(best, NumberIn(ship->Values, "xp"));
        health += HealthOf(*ship);
        if (base.Known.Find(ship->Type)->IsFlagship) flagship = ship->Type;
    }
    const bool isDamaged = std::ranges::any_of(ships, [](const BaseObject* ship) { return HealthOf(*ship) < 1; });
    const std::vector<int> repairs = RepairSeconds(base, fleet);
    base.Set(fleet, "mass", mass);
    // The fleet gets the level of a full fleet in which all ships are as good as its best one.
    base.Set(fleet, "level", static_cast<int>(base.Known.LevelFor(best * static_cast<int>(MAX_SHIPS))));
    base.Set(fleet, "health", ships.empty() ? 1.f : health / static_cast<float>(ships.size()));
    const int seconds = std::accumulate(repairs.begin(), repairs.end(), 0);
    base.Set(fleet, "repair.cost.Time.cost", seconds);
    TellRepairOutside(base, fleet, seconds);
    base.Set(fleet, "flagshipType", flagship);
    const char* manned = isDamaged ? "damaged" : "ready";
    if (IsAtHome(fleet)) base.Set(fleet, "state", ships.empty() ? "empty" : manned);
    base.Set(fleet, "launch", WhyNotLaunch(base, fleet) ? 0 : 1);
}

}  // namespace qd::server
