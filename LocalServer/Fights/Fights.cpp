// Battles of the player's fleets and base: who takes part, and what comes of it.
#include "LocalServer/Fights/Fights.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Battle/Outcome.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/Social/Shop.h"
#include "Platform/Base/Clock.h"

namespace qd::server {
namespace {

constexpr std::string_view FIGHTS = "customcombat";  // a fleet's state
constexpr double COUNTDOWN = 5;
constexpr float CELL = 100;
constexpr Vector2 MIDDLE_OF_BASES{10.5f * CELL, 10.5f * CELL};  // of those of captains
constexpr std::string_view RECEIPT = "RECEIPT_HALE";

uint32_t NewSeed() { return static_cast<uint32_t>(Clock::UnixMilliseconds()); }

bool IsStanding(const BaseChange& base, const BaseObject& object) {
    const ItemType* type = base.Known.Find(object.Type);
    return type && type->IsModule() && object.At.size() == 2 && !object.IsToPlace && object.Work.Tag != "build"
        && !object.DraftOf;
}

// With what is fitted to it.
battle::Design DesignOf(const BaseChange& base, const BaseObject& object) {
    battle::Design design{.Hull = object.Type, .Parts = {}, .Health = HealthOf(object), .Owned = object.Id};
    for (size_t slot = 0; slot < object.Slots.size() && slot < object.Fitted.size(); ++slot)
        if (const BaseObject* part = base.Base.Find(object.Fitted[slot]))
            design.Parts.push_back({part->Type, object.Slots[slot]});
    return design;
}

battle::Command CommandOf(const BaseChange& base, const BaseObject& fleet) {
    battle::Command command;
    const BaseObject* commander = base.Base.Find(NumberIn(fleet.Values, "commanderid"));
    const ItemType* type = commander ? base.Known.Find(commander->Type) : nullptr;
    const std::pair<std::string_view, float*> FIELDS[] = {{"CMB_DAMAGE", &command.Damage},
        {"CMB_ARMOR", &command.Armor}, {"CMB_SPEED", &command.Speed}, {"CMB_RANGE", &command.Range}};
    for (const std::string& bonus : type ? type->Bonuses : std::vector<std::string>())
        for (const auto& [name, field] : FIELDS)
            if (const ItemType* graph = base.Known.Find(bonus); graph && name == bonus)
                *field = static_cast<float>(graph->PercentAt(NumberIn(commander->Values, "level")) / 100);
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

// The server keeps what they have learned since they reached their level.
battle::Fleet::Pupil TeachCommander(BaseChange& base, BaseObject& commander) {
    const std::span<const int> levels = base.Known.CommandersLevels();
    const int highest = std::clamp(base.Known.Find(commander.Type)->MaxLevel, 1, static_cast<int>(levels.size()));
    int level = std::clamp(NumberIn(commander.Values, "level"), 1, highest);
    const auto begin = [&](int of) { return levels[static_cast<size_t>(of) - 1]; };
    const int had = begin(level) + NumberIn(commander.Values, "xp"),
              now = std::min(had + base.Known.CommandersGain(), begin(highest));
    if (now <= had) return {};
    while (level < highest && now >= begin(level + 1)) ++level;
    base.Set(commander, "xp", now - begin(level));
    if (level != NumberIn(commander.Values, "level")) base.Set(commander, "level", level);
    return {commander.Type, had, now - had};
}

// Each victory teaches ships and commander something.
void Teach(BaseChange& base, const BaseObject& fleet, battle::Fleet& fought) {
    constexpr int FOR_SHIPS = 10;
    for (const BaseObject* one : ShipsOf(base, fleet))
        if (BaseObject* ship = base.Base.Find(one->Id))
            base.Set(*ship, "xp", Value(int64_t{NumberIn(ship->Values, "xp") + FOR_SHIPS}));
    BaseObject* commander = base.Base.Find(NumberIn(fleet.Values, "commanderid"));
    if (!commander || KindOf(base, *commander) != "FleetCommander") return;
    const battle::Fleet::Pupil learned = TeachCommander(base, *commander);
    if (fought.Commander.Type.empty()) fought.Commander = learned;  // of several fleets the first one's is told
}

void AddBuildings(const BaseChange& base, const Vector2& middle, std::vector<battle::Design>& designs) {
    for (const BaseObject& object : base.Base.Objects) {
        if (!IsStanding(base, object) || HealthOf(object) <= 0) continue;
        const GridArea area = AreaOf(*base.Known.Find(object.Type), object.At[0], object.At[1], object.Rotation);
        battle::Design& design = designs.emplace_back(DesignOf(base, object));
        design.Place = Vector2(area.Left + area.Right, area.Top + area.Bottom) * (CELL / 2) - middle;
        design.Stands = {area.Left, area.Top, object.Rotation != 0, NumberIn(object.Values, "powered") != 0};
    }
}

// A captain's base: the bridge in the middle, turrets around it, mines behind them.
std::vector<battle::Design> BuildBase(const BaseChange& base, const BasePlan& plan) {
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
        design.Stands = {at.X, at.Y, false, true};
    };
    build(plan.Bridge, {9, 9});
    for (int i = 0; i < plan.Turrets && i < static_cast<int>(std::size(TURRETS)); ++i) build(plan.Turret, TURRETS[i]);
    for (const auto& [type, at] : OTHERS) build(type, at);
    return designs;
}

// Fleets at home that fight for it, and no others.
bool IsDefender(const Base& base, const BaseObject& fleet) {
    return fleet.Type == "Fleet" && TextIn(fleet.Values, "state") == FIGHTS
        && std::ranges::find(base.Fights, fleet.Id, &Fight::Fleet) == base.Fights.end();
}

// The player's fleets that fight in it.
bool TakesPart(const Base& base, const Fight& fight, const BaseObject& fleet) {
    if (const Voyage* out = base.FindVoyage(fleet.Id)) return fight.Fleet && out->Battle == fight.Fleet;
    return fight.Fleet ? fleet.Id == fight.Fleet : IsDefender(base, fleet);
}

// ---- What is won and lost ----

// What lies in the holds of its whole ships.
void CountCargo(const BaseChange& base, const Fight& fight, const battle::Battle& battle, battle::Fleet& own) {
    const Voyage* out = base.Base.FindVoyage(fight.Fleet);
    for (const auto& [resource, held] : out ? out->Cargo : std::map<std::string, int>())
        own.Cargo.push_back({resource, held});
    for (const auto& ship : battle.Ships)
        if (&battle.Fleets[ship->Fleet] == &own && ship->Owned && ship->Health > 0)
            own.Room += base.Known.Find(ship->Type)->Capacity;
}

void Load(battle::Fleet& own, const std::string& resource, int count) {
    if (!own.Room) return;
    auto load = std::ranges::find(own.Cargo, resource, &battle::Fleet::Load::Type);
    if (load == own.Cargo.end()) load = own.Cargo.insert(load, {resource});
    load->Change += count;
}

void TakeHome(BaseChange& base, const Fight& fight, std::string_view battleId, battle::Fleet& own) {
    for (auto [type, count] : RollLoot(base, fight.Enemy, fight.Seed)) {
        if (base.Known.Find(type)->Tag == "Resource") count = std::min(count, base.Room(type));
        if (count == 0) continue;
        base.Grant(type, count);
        if (base.Known.Find(type)->Tag == "Resource") Load(own, type, count);
        const BaseObject* held = base.Base.Find(type);
        base.Tell("lg", battleId, type, count, held ? held->Id : 0);
    }
}

// A third of what lies in the two fullest mines that they reached. What is stored is safe.
void Plunder(BaseChange& base, battle::Fleet& own) {
    constexpr size_t MINES = 2;
    std::vector<BaseObject*> mines;
    Amounts owed;
    for (BaseObject& object : base.Base.Objects)
        if (object.Since && KindOf(base, object) == "Production") mines.push_back(&object);
    std::ranges::sort(mines, std::greater(), [&](const BaseObject* mine) { return base.Gathered(*mine); });
    for (BaseObject* mine : std::span(mines).first(std::min(mines.size(), MINES))) {
        const int held = base.Gathered(*mine), taken = held / 3;
        if (taken == 0) continue;
        base.KeepGathered(*mine, held - taken);
        base.TellMine(*mine);
        own.Cargo.push_back({base.Known.Find(mine->Type)->Produces, held, -taken});
        owed.emplace_back(base.Known.Find(mine->Type)->Produces, taken);
    }
    if (owed.empty()) return;
    if (!base.Base.Find(RECEIPT)) base.Grant(RECEIPT, 1);
    BaseObject* receipt = base.Base.Find(RECEIPT);
    if (!receipt) return;
    for (const auto& [resource, amount] : owed)
        base.Set(*receipt, "owed." + resource, NumberIn(receipt->Values, "owed." + resource) + amount);
}

// Once, and whole.
void CashReceipt(BaseChange& base, std::string_view battleId, battle::Fleet& own) {
    const BaseObject* receipt = base.Base.Find(RECEIPT);
    if (!receipt) return;
    Amounts owed;
    for (const char* resource : {"Ore", "Rads", "Zyn"})
        if (const int amount = NumberIn(receipt->Values, "owed." + std::string(resource)))
            owed.emplace_back(resource, amount);
    base.Pay({{std::string(RECEIPT), 1}});
    base.Give(owed);
    for (const auto& [resource, amount] : owed) {
        Load(own, resource, amount);
        base.Tell("lg", battleId, resource, amount, base.Base.Find(resource)->Id);
    }
}

// Its entry in the player's battle log; the report itself is asked for.
void Report(BaseChange& base, const Fight& fight, const battle::Battle& battle, const battle::Fleet& own,
    const std::string& replay) {
    constexpr size_t MOST = 10;
    const int outcome = battle.OutcomeFor(own.Side);
    const battle::Fleet& enemy = battle.Fleets[1];
    const bool hasWon = outcome != 0;  // or neither has
    std::string stars;
    for (const int star : battle.Stars()) stars += (stars.empty() ? "" : ";") + ToText(star);
    BaseObject& result = base.Make("BattleResult");
    const battle::Fleet &winner = hasWon ? own : enemy, &loser = hasWon ? enemy : own;
    result.Values = {{"outcome", ToText(outcome)}, {"winnerId", ToText(winner.Player)},
        {"loserId", ToText(loser.Player)}, {"winner", winner.Name}, {"loser", loser.Name},
        {"attackerId", ToText(fight.Fleet ? own.Player : enemy.Player)}, {"winnerStars", stars},
        {"ver", battle::REPORT_VERSION}, {"replay", replay}, {"timeSince", 0},
        {"date", Value(Clock::UnixMilliseconds())}};
    AppendObject(base.Lines, result);
    base.Base.Reports.emplace_back(result.Id, battle::WriteReport(battle, replay));
    if (base.Base.Reports.size() > MOST) {
        base.Remove(base.Base.Reports.front().first);
        base.Base.Reports.erase(base.Base.Reports.begin());
    }
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "bxr", result.Id);
}

// ---- Orders ----

const char* Attack(BaseChange& base, BaseObject& fleet, const Words& values) {
    const ItemType* enemy = base.Known.Find(values[0]);
    if (!base.Known.FindBase(values[0]) && (!enemy || !enemy->HasShips)) return "type";
    if (const char* reason = WhyNotLaunch(base, fleet)) return reason;
    base.Set(fleet, "state", std::string(FIGHTS));
    base.Set(fleet, "launch", 0);
    base.Base.Fights.push_back({fleet.Id, std::string(values[0]), NewSeed()});
    return nullptr;
}

const char* GiveReport(BaseChange& base, BaseObject& result, const Words& values) {  // "g,RESPONSE"
    const auto report = std::ranges::find(base.Base.Reports, result.Id, &std::pair<int, std::string>::first);
    if (report == base.Base.Reports.end()) return "gone";
    base.Tell('v', result.Id, "blr", values[0], 0, JsonForLine(report->second));
    return nullptr;
}

constexpr Order FIGHT_ORDERS[] = {{"Fleet", "fight", 1, &Attack}, {"BattleResult", "g", 1, &GiveReport}};

}  // namespace

const Rulebook FIGHT_RULES{FIGHT_ORDERS, {}};

Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed) {
    std::map<int, std::vector<const BoxItem*>> groups;
    for (const BoxItem& item : base.Known.LootOf(enemy))
        if (base.Known.Find(item.Type)) groups[item.Group].push_back(&item);
    Random random(seed);
    Amounts loot;
    for (const auto& [group, items] : groups) {
        const BoxItem& item = *items[static_cast<size_t>(random.Range(0, static_cast<int>(items.size())))];
        loot.emplace_back(item.Type, random.Range(item.Least, item.Most + 1));
    }
    return loot;
}

void CallDefenders(BaseChange& base) {
    for (BaseObject& object : base.Base.Objects) {
        if (object.Type != "Fleet" || !IsAtHome(object) || TextIn(object.Values, "state") == "empty") continue;
        base.Set(object, "state", std::string(FIGHTS));
        base.Set(object, "launch", 0);
    }
}

void Raid(BaseChange& base, const std::string& enemy) {
    CallDefenders(base);
    base.Base.Fights.push_back({0, enemy, NewSeed()});
}

void TellReports(BaseChange& base) {
    const auto secondsSince = [](int64_t date) { return static_cast<int>((Clock::UnixMilliseconds() - date) / 1000); };
    for (BaseObject& object : base.Base.Objects)
        if (object.Type == "BattleResult")
            base.Set(object, "timeSince", secondsSince(ValueIn(object.Values, "date", int64_t())));
}

Vector2 MiddleOf(const BaseChange& base, const Fight& fight) {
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

void Prepare(const BaseChange& base, const Fight& fight, battle::Battle& battle, int player) {
    std::vector<battle::Design> own;
    const BaseObject* fleet = base.Base.Find(fight.Fleet);
    if (!fleet) AddBuildings(base, MiddleOf(base, fight), own);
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
    constexpr double ON_ITS_WAY = 3;  // seconds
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
    const ItemType* enemy = base.Known.Find(fight.Enemy);  // null: a captain's base
    const BasePlan* plan = base.Known.FindBase(fight.Enemy);
    std::vector<battle::Design> theirs = plan ? BuildBase(base, *plan) : std::vector<battle::Design>();
    std::ranges::copy(battle.Known().ShipsOf(plan ? plan->Guards : fight.Enemy), std::back_inserter(theirs));
    battle::Fleet fleet{
        .Player = fight.Captain ? fight.Captain : 1, .Side = fight.Fleet ? 1u : 0u, .Name = fight.Whose};
    if (enemy)
        fleet.Name = enemy->Name, fleet.Template = fight.Enemy, fleet.Level = enemy->Level,
        fleet.Faction = enemy->Faction;
    else if (plan) fleet.Level = base.Known.Find(battle::ReadShips("1*" + plan->Bridge).front().Hull)->Level;
    if (!plan) fleet.Captain = battle::Captain(base.Known.CaptainOf(fight.Enemy));
    battle.Join(std::move(fleet), theirs);
}

// Ships and buildings keep the health that they have left; who is lost is there to be repaired.
void EndFight(BaseChange& base, const Fight& fight, battle::Battle& battle, int player, std::string_view battleId,
    const std::string& replay) {
    battle::Fleet& own = *std::ranges::find(battle.Fleets, player, &battle::Fleet::Player);
    const int outcome = battle.OutcomeFor(own.Side);
    for (const auto& ship : battle.Ships) {
        BaseObject* owned = battle.Fleets[ship->Fleet].Player == player && ship->Owned ? base.Base.Find(ship->Owned)
                                                                                       : nullptr;
        // A building in which work goes on is mended by that work.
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
    if (fight.Fleet) CountCargo(base, fight, battle, own);
    const std::string& beaten = fight.Fleet ? fight.Enemy : base.Known.RaidsCountAs();
    if (outcome == 1) {
        constexpr int LEARNT = 5;  // from beginners
        base.Learn(LEARNT * base.Known.BridgeOf(beaten));
        if (base.Known.Find(beaten)) base.Own(beaten, 1);  // for missions
        for (const std::string_view won : {std::string_view(beaten), std::string_view("FleetTemplate")})
            base.NoteToday(won);
        if (beaten == base.Known.RaidsCountAs()) CashReceipt(base, battleId, own);
        TakeHome(base, fight, battleId, own);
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

void GivePrize(BaseChange& base, std::string_view prize, int count) {
    base.Grant(prize, count);
    const BaseObject* object = base.Base.Find(prize);
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "eps", prize, count, object ? object->Id : 0);
}

// ---- In the world ----

static std::string LineOf(RunningBattle& battle, int fleet, const Player& player) {
    std::string line;
    const std::string address = battle.AddressFor(player.Id, PlayerName(player.Base));
    const BaseObject* fights = player.Base.Find(fleet);
    const int owner = fights ? NumberIn(fights->Values, "customCombatId") : 0;  // whose battle it is, if not its own
    if (owner) AppendLine(line, 'v', owner, "ticc", address);
    else if (fleet) AppendLine(line, 'v', fleet, "bj", address, battle.SecondsLeft());
    else AppendLine(line, 'v', -1, "c", address);
    return line;
}

std::string FightLines(LocalServer& server, const Player& player) {
    std::string lines;
    for (const Fight& fight : player.Base.Fights)
        if (RunningBattle* battle = server.GetBattles().Find(ToText(fight.BattleId)))
            lines += LineOf(*battle, fight.Fleet, player);
    return lines;
}

void Help(LocalServer& server, Player& player, const Fight& fight, int fleet) {
    RunningBattle& battle = *server.GetBattles().Find(ToText(fight.BattleId));
    Reinforce(BaseChange(player.Base, server.GetDefinitions()), *player.Base.Find(fleet), battle.Fight, player.Id);
    server.TellPlayer(player, LineOf(battle, fleet, player));
}

// What its neighbours make of it: medals, a word, points of an event.
static void NoteDeed(
    LocalServer& server, Player& player, const Fight& fight, const battle::Battle& battle, int captain) {
    const auto own = std::ranges::find(battle.Fleets, player.Id, &battle::Fleet::Player);
    const int outcome = own == battle.Fleets.end() ? 2 : battle.OutcomeFor(own->Side);
    if (outcome == 2 || (fight.Fleet && outcome == 0)) return;
    const BaseChange base(player.Base, server.GetDefinitions());
    Deed deed{.Enemy = fight.Enemy, .Captain = captain, .Battle = ToText(fight.BattleId)};
    if (!fight.Fleet) deed.Is = outcome == 1 ? Deed::Kind::RAID_WON : Deed::Kind::RAID_LOST;
    deed.IsBase = fight.Fleet && base.Known.FindBase(fight.Enemy);
    deed.IsEqual = base.Known.BridgeOf(fight.Enemy) >= base.BridgeLevel() - 1;
    server.GetCommunity().Note(player, deed);
}

static void EndFight(LocalServer& server, Player& player, RunningBattle& battle) {
    const auto over = std::ranges::find(player.Base.Fights, battle.Id(), &Fight::BattleId);
    if (over == player.Base.Fights.end()) return;
    const Fight fight = *over;
    player.Base.Fights.erase(over);
    BaseChange base(player.Base, server.GetDefinitions());
    EndFight(base, fight, battle.Fight, player.Id, ToText(battle.Id()), battle.Replay());
    const bool hasWon = fight.Fleet && battle.Fight.OutcomeFor(battle.Fight.Fleets[0].Side) == 1;
    const int captain = server.GetMaps().CaptainAgainst(player, fight);
    server.GetMaps().FollowHunt(base);
    if (hasWon) EarnPoints(base, fight.Enemy, ToText(battle.Id()));
    FollowMissions(base);
    server.TellPlayer(player, base.Lines);
    if (fight.Fleet) server.GetMaps().EndFight(player, fight, battle.Fight.OutcomeFor(battle.Fight.Fleets[0].Side));
    if (fight.Fleet)
        server.GetCommunity().EndFight(player, fight, battle.Fight.OutcomeFor(battle.Fight.Fleets[0].Side));
    NoteDeed(server, player, fight, battle.Fight, captain);
}

static bool IsRaider(const Definitions& known, std::string_view captain) {
    return std::ranges::any_of(known.Raids(), [&](const RaidWave& wave) {
        const ItemType* raiders = known.Find(wave.Enemy);
        return raiders && raiders->Name == captain;
    });
}

// If nobody else has come against an enemy that is meant for several, one of the captains who live here does.
static void CallNeighbour(LocalServer& server, Player& player, const Fight& fight, battle::Battle& battle) {
    constexpr double ON_HIS_WAY = 5;
    const ItemType* enemy = server.GetDefinitions().Find(fight.Enemy);
    const auto helpers = std::ranges::count_if(
        player.Base.Voyages, [&](const Voyage& out) { return out.Battle == fight.Fleet && out.Fleet != fight.Fleet; });
    if (!fight.Fleet || !enemy || helpers >= enemy->Helpers || battle.Fleets.size() > 2) return;
    const Definitions& known = server.GetDefinitions();
    int bridge = std::min(BaseChange(player.Base, known).BridgeLevel(), known.StrongestBase());
    const BasePlan* home = known.FindBase(std::string(Definitions::CAPTAINS_BASE) + ToText(bridge));
    while (home && home->Guards.empty())  // who has no ships sends somebody else
        home = known.FindBase(std::string(Definitions::CAPTAINS_BASE) + ToText(++bridge));
    if (!home) return;
    int captain = server.GetMaps().AnyCaptain(fight.Seed);
    if (IsRaider(known, server.GetMaps().NameOfCaptain(captain))) captain = server.GetMaps().AnyCaptain(fight.Seed + 1);
    battle.Join({.Player = captain,
                    .Name = std::string(server.GetMaps().NameOfCaptain(captain)),
                    .Level = bridge * 3,
                    .ComesAt = battle.Time() + ON_HIS_WAY},
        battle.Known().ShipsOf(home->Guards));
}

// The first battle is over before its lesson is read, unless it waits for an order.
static bool IsExplained(const LocalServer& server, const Player& player) {
    const BaseObject* lessons = player.Base.Find("ScriptTriggerSystem");
    return server.GetRules().HasLessons && lessons && NumberIn(lessons->Values, "triggers.LS_BATTLE.state") != 1;
}

void BeginFights(LocalServer& server, Player& player) {
    for (;;) {  // one that is over at once is gone then
        const auto fight = std::ranges::find(player.Base.Fights, 0, &Fight::BattleId);
        if (fight == player.Base.Fights.end()) return;
        const BaseChange base(player.Base, server.GetDefinitions());
        // An attack from home says only how strong the base is: any captain's will do.
        const bool isCaptains = base.Known.FindBase(fight->Enemy) && !base.Known.Find(fight->Enemy);
        if (const Maps& maps = server.GetMaps(); isCaptains && !fight->Captain) {
            fight->Captain = maps.AnyCaptain(fight->Seed);
            fight->Whose = maps.NameOfCaptain(fight->Captain);
        }
        if (fight->Fleet && fight->Captain) server.GetCommunity().Get<Shop>().EndRest(player);
        const Voyage* out = player.Base.FindVoyage(fight->Fleet);
        RunningBattle& battle = server.GetBattles().Make({.Seed = fight->Seed,
            .MapId = out ? out->Map : player.HomePlanet,
            .Middle = MiddleOf(base, *fight),
            .OnEnd =
                [&server, id = player.Id](RunningBattle& over) {
                    // First the one whose victory it is, then those who have helped.
                    EndFight(server, *server.GetWorld().Find(id), over);
                    for (const auto& helper : server.GetWorld().Players()) EndFight(server, *helper, over);
                },
            .OnCall =
                [&server, id = player.Id, fight = *fight](RunningBattle& battle) {
                    CallNeighbour(server, *server.GetWorld().Find(id), fight, battle.Fight);
                }});
        fight->BattleId = battle.Id();
        Prepare(base, *fight, battle.Fight, player.Id);
        constexpr double EXPLAINED = 25;  // seconds
        if (fight->Fleet && IsExplained(server, player)) battle.Fight.HoldsUntil = EXPLAINED;
        if (server.GetRules().AreBattlesShort) battle.Finish();
        else {
            battle.Begin(COUNTDOWN);
            server.TellPlayer(player, LineOf(battle, fight->Fleet, player));
            if (out) server.GetMaps().TellBattle(player, *fight);
        }
    }
}

}  // namespace qd::server
