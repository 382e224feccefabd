// Prepares the player's fleets and base for battles, and applies the results.
#include "LocalServer/Fights/Fights.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Battle/Outcome.h"
#include "Platform/Base/Clock.h"

namespace qd::server {
namespace {

constexpr float CELL = 100;
constexpr Vector2 MIDDLE_OF_BASES{10.5f * CELL, 10.5f * CELL};
constexpr std::string_view RECEIPT = "RECEIPT_HALE";

bool IsStanding(const BaseChange& base, const BaseObject& object) {
    const ItemType* type = base.Known.Find(object.Type);
    return type && type->IsModule() && object.At.size() == 2 && !object.IsToPlace && object.Work.Tag != "build"
        && !object.DraftOf;
}

battle::Design DesignOf(const BaseChange& base, const BaseObject& object) {
    battle::Design design{.Hull = object.Type, .Parts = {}, .Health = HealthOf(object), .Owned = object.Id};
    for (size_t slot = 0; slot < object.Slots.size() && slot < object.Fitted.size(); ++slot)
        if (const BaseObject* part = base.Base.Find(object.Fitted[slot]))
            design.Parts.push_back({part->Type, object.Slots[slot]});
    return design;
}

bool HasWishedShips(const BaseChange& base, const BaseObject& fleet, const ItemType& commander) {
    const std::vector<const BaseObject*> ships = ShipsOf(base, fleet);
    return std::ranges::all_of(commander.FleetBonusConditions, [&](const std::string& wish) {
        const auto parts = Split(wish, ':');
        int count = 0;
        if (parts.size() != 3 || !FromText(parts[2], count)) return false;
        return std::ranges::count_if(ships, [&](const BaseObject* ship) {
            const ItemType* hull = base.Known.Find(ship->Type);
            return hull && (parts[0] == "hull" ? hull->HullClass : hull->Role) == parts[1];
        }) >= count;
    });
}

battle::Command CommandOf(const BaseChange& base, const BaseObject& fleet) {
    battle::Command command;
    const BaseObject* commander = base.Base.Find(NumberIn(fleet.Values, "commanderid"));
    const ItemType* type = commander ? base.Known.Find(commander->Type) : nullptr;
    const std::pair<std::string_view, float*> FIELDS[] = {{"CMB_DAMAGE", &command.Damage},
        {"CMB_ARMOR", &command.Armor}, {"CMB_SPEED", &command.Speed}, {"CMB_RANGE", &command.Range}};
    if (!type) return command;
    std::vector<std::string> bonuses = type->Bonuses;
    if (HasWishedShips(base, fleet, *type)) std::ranges::copy(type->FleetBonuses, std::back_inserter(bonuses));
    for (const std::string& bonus : bonuses)
        for (const auto& [name, field] : FIELDS)
            if (const ItemType* graph = base.Known.Find(bonus); graph && name == bonus)
                *field += static_cast<float>(graph->PercentAt(NumberIn(commander->Values, "level")) / 100);
    return command;
}

void AddShips(const BaseChange& base, const BaseObject& fleet, std::vector<battle::Design>& designs) {
    const battle::Command command = CommandOf(base, fleet);
    for (const BaseObject* ship : ShipsOf(base, fleet))
        if (HealthOf(*ship) > 0) {
            designs.push_back(DesignOf(base, *ship));
            designs.back().LedBy = command;
        }
}

battle::Fleet::Formation FormationOf(const BaseChange& base, const BaseObject* fleet) {
    int id = 0;
    if (fleet) (void)FromText(TextIn(fleet->Values, "formation"), id);
    const BaseObject* formation = base.Base.Find(id);
    using enum battle::Fleet::Formation;
    if (formation && formation->Type == "FRM_WEDGE") return WEDGE;
    if (formation && formation->Type == "FRM_COLUMN") return COLUMN;
    return LINE;
}

// Adds experience to a commander. The commander's "xp" is only the experience since the last level, but `levels` has
// the whole experience that each level needs.
battle::Fleet::CommanderProgress TeachCommander(BaseChange& base, BaseObject& commander) {
    const std::span<const int> levels = base.Known.CommandersLevels();
    const int highest = std::clamp(base.Known.Find(commander.Type)->MaxLevel, 1, static_cast<int>(levels.size()));
    int level = std::clamp(NumberIn(commander.Values, "level"), 1, highest);
    const auto begin = [&](int of) { return levels[static_cast<size_t>(of) - 1]; };
    const int had = begin(level) + NumberIn(commander.Values, "xp"),
              now = std::min(had + base.Known.CommandersGain(), begin(highest));
    if (now <= had) return {};
    while (level < highest && now >= begin(level + 1)) ++level;
    base.Set(commander, "xp", int64_t{now - begin(level)});
    if (level != NumberIn(commander.Values, "level")) {
        base.Set(commander, "level", level);
        base.Tell("vp", Clock::UnixMilliseconds(), 1, commander.Type, level, '|', commander.Id, "fclu");
    }
    return {commander.Type, had, now - had};
}

void Teach(BaseChange& base, const BaseObject& fleet, battle::Fleet& fought) {
    constexpr int FOR_SHIPS = 10;
    for (const BaseObject* one : ShipsOf(base, fleet))
        if (BaseObject* ship = base.Base.Find(one->Id))
            base.Set(*ship, "xp", Value(int64_t{NumberIn(ship->Values, "xp") + FOR_SHIPS}));
    BaseObject* commander = base.Base.Find(NumberIn(fleet.Values, "commanderid"));
    if (!commander || KindOf(base, *commander) != "FleetCommander") return;
    const battle::Fleet::CommanderProgress learned = TeachCommander(base, *commander);
    // The report has room for one commander only: the one of the first fleet.
    if (fought.Commander.Type.empty()) fought.Commander = learned;
}

void AddBuildings(const BaseChange& base, const Vector2& middle, std::vector<battle::Design>& designs) {
    for (const BaseObject& object : base.Base.Objects) {
        if (!IsStanding(base, object) || HealthOf(object) <= 0) continue;
        const GridArea area = AreaOf(*base.Known.Find(object.Type), object.At[0], object.At[1], object.Rotation);
        battle::Design& design = designs.emplace_back(DesignOf(base, object));
        design.Place = Vector2(area.Left + area.Right, area.Top + area.Bottom) * (CELL / 2) - middle;
        design.GridPlace = {area.Left, area.Top, object.Rotation != 0, NumberIn(object.Values, "powered") != 0};
    }
}

// Builds the base of a computer player: the bridge in the middle, turrets around it, mines behind them.
std::vector<battle::Design> BuildBase(const BaseChange& base, const EnemyBasePlan& plan) {
    struct Site {
        int X, Y;
    };

    static constexpr Site TURRETS[] = {{6, 9}, {12, 10}, {9, 6}, {9, 12}, {6, 6}, {12, 12}, {6, 12}, {12, 6}};
    static constexpr std::pair<std::string_view, Site> OTHERS[] = {
        {"OreMineA", {3, 9}}, {"OreMineA", {15, 9}}, {"RadsMineA", {9, 3}}, {"StorageA", {9, 15}}};
    std::vector<battle::Design> designs;
    const auto build = [&](std::string_view text, Site at) {
        battle::Design& design = designs.emplace_back(battle::ReadShips("1*" + std::string(text)).front());
        const ItemType* type = base.Known.Find(design.Hull);
        if (!type) return designs.pop_back();
        const GridArea area = AreaOf(*type, at.X, at.Y, 0);
        design.Place = Vector2(area.Left + area.Right, area.Top + area.Bottom) * (CELL / 2) - MIDDLE_OF_BASES;
        design.GridPlace = {at.X, at.Y, false, true};
    };
    build(plan.Bridge, {9, 9});
    for (int i = 0; i < plan.Turrets && i < static_cast<int>(std::size(TURRETS)); ++i) build(plan.Turret, TURRETS[i]);
    for (const auto& [type, at] : OTHERS) build(type, at);
    return designs;
}

bool TakesPart(const Base& base, const Fight& fight, const BaseObject& fleet) {
    if (const Voyage* out = base.FindVoyage(fleet.Id)) return fight.Fleet && out->Battle == fight.Fleet;
    return fight.Fleet ? fleet.Id == fight.Fleet : IsDefender(base, fleet);
}

// ---- What is won and lost ----

void Load(battle::Fleet& own, const std::string& resource, int count, int held = 0) {
    auto load = std::ranges::find(own.Cargo, resource, &battle::Fleet::Load::Type);
    if (load == own.Cargo.end()) load = own.Cargo.insert(load, {resource});
    load->Held += held;
    load->Change += count;
}

void TakeHome(
    BaseChange& base, const Fight& fight, std::string_view battleId, battle::Fleet& own, const Amounts& paidBack) {
    const Amounts loot = RollLoot(base, fight.Enemy, fight.Seed);
    Amounts all = loot;
    all.insert(all.end(), paidBack.begin(), paidBack.end());
    KeepLoot(base.Base, fight.Fleet, all);
    for (const auto& [type, count] : loot) {
        base.Grant(type, count);
        if (base.Known.Find(type)->Tag == "Resource") Load(own, type, count);
        const BaseObject* held = base.Base.Find(type);
        base.Tell("lg", battleId, type, count, held ? held->Id : 0);
    }
}

// Raiders take a third of what the two fullest mines contain. Resources in the storage are safe.
void Plunder(BaseChange& base, battle::Fleet& own) {
    constexpr size_t MINES = 2;
    std::vector<BaseObject*> mines;
    Amounts owed;
    for (BaseObject& object : base.Base.Objects)
        if (object.Since && KindOf(base, object) == "Production") mines.push_back(&object);
    std::ranges::sort(mines, std::greater(), [&](const BaseObject* mine) { return base.MineContent(*mine); });
    for (BaseObject* mine : std::span(mines).first(std::min(mines.size(), MINES))) {
        const int held = base.MineContent(*mine), taken = held / 3;
        if (taken == 0) continue;
        base.SetMineContent(*mine, held - taken);
        base.SendMineState(*mine);
        Load(own, base.Known.Find(mine->Type)->Produces, -taken, held);
        own.OreBefore += held;
        owed.emplace_back(base.Known.Find(mine->Type)->Produces, taken);
    }
    if (owed.empty()) return;
    if (!base.Base.Find(RECEIPT)) base.Grant(RECEIPT, 1);
    BaseObject* receipt = base.Base.Find(RECEIPT);
    if (!receipt) return;
    for (const auto& [resource, amount] : owed)
        base.Set(*receipt, "owed." + resource, NumberIn(receipt->Values, "owed." + resource) + amount);
}

// Gives back all resources that raiders have taken, if the player has an item for that, and uses up the item. Returns
// the amounts.
Amounts RecoverPlunder(BaseChange& base, std::string_view battleId, battle::Fleet& own) {
    Amounts owed;
    const BaseObject* receipt = base.Base.Find(RECEIPT);
    if (!receipt) return owed;
    for (const std::string_view resource : STORED)
        if (const int amount = NumberIn(receipt->Values, "owed." + std::string(resource)))
            owed.emplace_back(resource, amount);
    base.Pay({{std::string(RECEIPT), 1}});
    base.Give(owed);
    for (const auto& [resource, amount] : owed) {
        Load(own, resource, amount);
        base.Tell("lg", battleId, resource, amount, base.Base.Find(resource)->Id);
    }
    return owed;
}

// Adds the battle to the player's battle log.
void Report(BaseChange& base, const Fight& fight, const battle::Battle& battle, const battle::Fleet& own,
    const std::string& replay) {
    constexpr size_t MAX_REPORTS = 10;
    const int outcome = battle.OutcomeFor(own.Side);
    const battle::Fleet& enemy = battle.Fleets[1];
    const bool hasWon = outcome != 0;  // after a draw, the player is shown as the winner
    std::string stars;
    for (const int star : battle.Stars()) stars += (stars.empty() ? "" : ";") + ToText(star);
    BaseObject& result = base.Make("BattleResult");
    const battle::Fleet &winner = hasWon ? own : enemy, &loser = hasWon ? enemy : own;
    const auto nameOf = [&](const battle::Fleet& fleet) {
        const ItemType* definition = fleet.Name.empty() ? base.Known.Find(fleet.Template) : nullptr;
        return definition ? definition->Name : fleet.Name;
    };
    result.Values = {{"outcome", ToText(outcome)}, {"winnerId", ToText(winner.Player)},
        {"loserId", ToText(loser.Player)}, {"winner", nameOf(winner)}, {"loser", nameOf(loser)},
        {"attackerId", ToText(fight.Fleet ? own.Player : enemy.Player)}, {"winnerStars", stars},
        {"ver", battle::REPORT_VERSION}, {"replay", replay}, {"timeSince", 0},
        {"date", Value(Clock::UnixMilliseconds())}};
    AppendObject(base.Lines, result);
    base.Base.Reports.emplace_back(result.Id, battle::WriteReport(battle, replay));
    if (base.Base.Reports.size() > MAX_REPORTS) {
        base.Remove(base.Base.Reports.front().first);
        base.Base.Reports.erase(base.Base.Reports.begin());
    }
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "bxr", result.Id);
}

}  // namespace

Vector2 BattlefieldCentre(const BaseChange& base, const Fight& fight) {
    if (fight.Fleet) return base.Known.FindBase(fight.Enemy) ? MIDDLE_OF_BASES : Vector2();
    std::vector<battle::Design> buildings;
    AddBuildings(base, {}, buildings);
    Vector2 least(1e9f), most(-1e9f);
    for (const battle::Design& building : buildings) {
        least = min(least, building.Place);
        most = max(most, building.Place);
    }
    return buildings.empty() ? Vector2() : (least + most) / 2.f;
}

void Prepare(const BaseChange& base, const Fight& fight, const Vector2& middle, battle::Battle& battle, int player) {
    std::vector<battle::Design> own;
    const BaseObject* fleet = base.Base.Find(fight.Fleet);
    if (!fleet) AddBuildings(base, middle, own);
    for (const BaseObject& object : base.Base.Objects)
        if (object.Type == "Fleet" && TakesPart(base.Base, fight, object)) AddShips(base, object, own);
    const int level = fleet ? NumberIn(fleet->Values, "level") : base.BridgeLevel();
    battle.Join({.Player = player,
                    .Side = fleet ? 0u : 1u,
                    .Name = std::string(PlayerName(base.Base)),
                    .Level = level,
                    .Flies = FormationOf(base, fleet)},
        own);

    PrepareEnemy(base, fight, battle);
}

void Reinforce(const BaseChange& base, const BaseObject& fleet, battle::Battle& battle, int player) {
    constexpr double ON_ITS_WAY = 3;  // seconds until the fleet arrives
    std::vector<battle::Design> ships;
    AddShips(base, fleet, ships);
    const auto own = std::ranges::find(battle.Fleets, player, &battle::Fleet::Player);
    if (own != battle.Fleets.end()) return battle.Reinforce(static_cast<size_t>(own - battle.Fleets.begin()), ships);
    battle.Join({.Player = player,
                    .Name = std::string(PlayerName(base.Base)),
                    .Level = NumberIn(fleet.Values, "level"),
                    .Flies = FormationOf(base, &fleet),
                    .ComesAt = battle.Time() > 0 ? battle.Time() + ON_ITS_WAY : 0},
        ships);
}

void PrepareEnemy(const BaseChange& base, const Fight& fight, battle::Battle& battle) {
    const ItemType* enemy = base.Known.Find(fight.Enemy);  // null: the enemy is the base of a computer player
    const EnemyBasePlan* plan = base.Known.FindBase(fight.Enemy);
    std::vector<battle::Design> theirs = plan ? BuildBase(base, *plan) : std::vector<battle::Design>();
    std::ranges::copy(battle.Known().ShipsOf(plan ? plan->Guards : fight.Enemy), std::back_inserter(theirs));
    battle::Fleet fleet{
        .Player = fight.Captain ? fight.Captain : 1, .Side = fight.Fleet ? 1u : 0u, .Name = fight.CaptainName};
    // Clients name a fleet without a captain after its definition, in the player's language.
    if (enemy) fleet.Template = fight.Enemy, fleet.Level = enemy->Level, fleet.Faction = enemy->Faction;
    else if (plan) fleet.Level = base.Known.Find(battle::ReadShips("1*" + plan->Bridge).front().Hull)->Level;
    if (!plan) fleet.Ai = battle::FleetAi(base.Known.TeamworkOf(fight.Enemy));
    battle.Join(std::move(fleet), theirs);
}

// Returns the medals for a battle. Before an attack on a base, clients show how many medals a victory brings. They
// calculate this number from "leaderBoardK" in levels.json, so `BASE` must match that value.
int MedalsFor(const BaseChange& base, const Fight& fight, int outcome) {
    constexpr int WEAKER = 1, EQUAL = 2, BASE = 4, RAID_WON = 4, RAID_LOST = -2;
    if (outcome == 2 || (fight.Fleet && outcome == 0)) return 0;
    if (!fight.Fleet) return outcome == 1 ? RAID_WON : RAID_LOST;
    if (base.Known.FindBase(fight.Enemy)) return BASE;
    return base.Known.BridgeOf(fight.Enemy) >= base.BridgeLevel() - 1 ? EQUAL : WEAKER;
}

void EndFight(BaseChange& base, const Fight& fight, battle::Battle& battle, int player, std::string_view battleId,
    const std::string& replay) {
    battle::Fleet& own = *std::ranges::find(battle.Fleets, player, &battle::Fleet::Player);
    const int outcome = battle.OutcomeFor(own.Side);
    for (const auto& ship : battle.Ships) {
        BaseObject* owned = battle.Fleets[ship->Fleet].Player == player && ship->Owned ? base.Base.Find(ship->Owned)
                                                                                       : nullptr;
        // A building that is being repaired or upgraded has its full health afterwards, so its damage isn't stored.
        const bool isBusy = owned && ship->IsBuilding() && !owned->Work.Tag.empty();
        if (const float health = ship->Health / ship->Full; owned && !isBusy && health != HealthOf(*owned))
            base.Set(*owned, "health", health);
    }
    for (BaseObject& object : base.Base.Objects) {
        if (object.Type != "Fleet" || !TakesPart(base.Base, fight, object)) continue;
        if (outcome == 1) Teach(base, object, own);
        if (!base.Base.FindVoyage(object.Id)) base.Set(object, "state", "ready");
        TellFleet(base, object);
    }
    const std::string& beaten = fight.Fleet ? fight.Enemy : base.Known.RaidsCountAs();
    if (outcome == 1) {
        // experience for a victory; it is multiplied by the level of the bridge that players need to meet this enemy
        constexpr int LEARNT = 5;
        base.AddExperience(LEARNT * base.Known.BridgeOf(beaten));
        if (base.Known.Find(beaten))
            base.ChangeAmountOf(beaten, 1);  // missions count the player's victories over this enemy
        for (const std::string_view won : {std::string_view(beaten), std::string_view("FleetTemplate")})
            base.NoteToday(won);
        const bool paysBack = beaten == base.Known.RaidsCountAs();
        TakeHome(base, fight, battleId, own, paysBack ? RecoverPlunder(base, battleId, own) : Amounts());
    }
    if (!fight.Fleet && outcome == 0) Plunder(base, own);
    Report(base, fight, battle, own, replay);
    if (!fight.Fleet) {
        EndRaid(base, outcome != 0);
        base.Tell('v', -1, "ce", battleId);
        TellDamage(base);
    }
    base.Tell('v', -1, "sba");
}

}  // namespace qd::server
