#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr int GRID = 20;

// The base can build or upgrade only one module at a time.
bool IsBuilding(const BaseChange& base) { return base.IsBusyWith({"build", "upgrade"}); }

// ---- Places ----

bool IsFree(const BaseChange& base, const GridArea& area, int except) {
    if (area.Left < 0 || area.Top < 0 || area.Right > GRID || area.Bottom > GRID) return false;
    return std::ranges::none_of(base.Base.Objects, [&](const BaseObject& object) {
        const ItemType* type = base.Known.Find(object.Type);
        if (object.Id == except || !type || object.At.size() != 2) return false;
        const GridArea other = AreaOf(*type, object.At[0], object.At[1], object.Rotation);
        return area.Left < other.Right && other.Left < area.Right && area.Top < other.Bottom && other.Top < area.Bottom;
    });
}

// ---- Building ----

const char* WhyNotAnother(const BaseChange& base, std::string_view name, int present) {
    const ItemType* type = base.Known.Find(name);
    if (!type || !type->IsModule() || type->Cost.empty()) return "type";
    if (!base.MayUse(*type)) return "need";
    if (IsBuilding(base)) return "builds";
    return present < base.AmountOf(name, "max") ? nullptr : "max";
}

int CountOf(const BaseChange& base, std::string_view type) {
    return static_cast<int>(std::ranges::count(base.Base.Objects, type, &BaseObject::Type));
}

// Creates a building that has no place yet. Its construction begins once the client has sent the place.
const char* New(BaseChange& base, BaseObject&, const Words& values) {
    if (const char* reason = WhyNotAnother(base, values[0], CountOf(base, values[0]))) return reason;
    const ItemType& type = *base.Known.Find(values[0]);
    if (type.Level > 1) return "type";  // higher levels are reached by upgrades only
    const bool isInstant = IsSet(values, 1);
    const Amounts cost = AddCoinsIfInstant(base, type.Cost, base.SecondsWithDiscount("build", type.Seconds), isInstant);
    if (!base.CanPay(cost)) return "res";
    BaseObject& module = base.Make(values[0]);
    module.IsToPlace = true;
    module.Work.About = isInstant ? "instant" : "";
    AppendObject(base.Lines, module);
    return nullptr;
}

const char* Place(BaseChange& base, BaseObject& module, int x, int y) {
    const ItemType& type = *base.Known.Find(module.Type);
    const bool isInstant = module.Work.About == "instant";
    const double seconds = base.SecondsWithDiscount("build", type.Seconds);
    const Amounts cost = AddCoinsIfInstant(base, type.Cost, seconds, isInstant);
    // The player has begun other work or spent the resources meanwhile, so the client has to remove the building.
    if (IsBuilding(base) || !base.CanPay(cost)) {
        base.Tell('a', module.Id, "build", 0, 1, 1);
        base.Tell("ac", module.Id, "build");
        const char* reason = base.CanPay(cost) ? "builds" : "res";
        base.Tell('v', module.Id, "ad", reason);
        base.Remove(module.Id);
        return nullptr;
    }
    module.IsToPlace = false;
    module.At = {x, y};
    module.Values = {{"powered", 0}, {"health", 1.f}};
    AppendObject(base.Lines, module);
    if (type.Capacity > 0) AppendValueLine(base.Lines, ToText(module.Id), "cargo_capacity", type.Capacity);
    base.SharePower();
    return Buy(base, module, "build", type.Cost, seconds, "", isInstant);
}

const char* Move(BaseChange& base, BaseObject& module, const Words& values) {
    int x = 0, y = 0, rotation = 0;
    const ItemType& type = *base.Known.Find(module.Type);
    const bool isRead = FromText(values[0], x) && FromText(values[1], y)
        && (values.size() < 3 || FromText(values[2], rotation));
    if (!isRead || x < 0 || y < 0 || x >= GRID || y >= GRID || rotation < 0 || rotation > 3
        || !IsFree(base, AreaOf(type, x, y, rotation), module.Id)) {
        // The client moves the building back to its old place.
        if (module.At.size() == 2) base.Tell('p', module.Id, module.At[0], module.At[1]);
        return "place";
    }
    // `MineContent` is called below with the new rotation. This doesn't matter, since mines are square.
    const bool isTurned = std::exchange(module.Rotation, rotation) != rotation;
    if (module.IsToPlace) return Place(base, module, x, y);
    const int gathered = module.Since ? base.MineContent(module) : 0;
    module.At = {x, y};
    if (isTurned) base.Tell('p', module.Id, x, y, rotation);
    else base.Tell('p', module.Id, x, y);
    base.SharePower();
    if (module.Since) {  // the mine may be beside an asteroid now
        base.SetMineContent(module, gathered);
        base.SendMineState(module);
    }
    return nullptr;
}

// When work was finished. This may be hours ago, since the server is down while nobody plays.
int64_t EndOf(const Activity& work) {
    const int64_t now = Clock::UnixMilliseconds();
    return work.End ? std::min(work.End, now) : now;
}

void BeginToGather(BaseChange& base, BaseObject& module, const Activity& work) {
    if (KindOf(base, module) != "Production") return;
    const bool hasPower = NumberIn(module.Values, "powered") != 0;
    if (!module.Since) {
        module.Since = EndOf(work);
        module.Stopped = hasPower ? 0 : module.Since;
    }
    base.SetMineRunning(module, hasPower);
    base.SendMineState(module);
}

void EndBuild(BaseChange& base, BaseObject& module, const Activity& work) {
    base.TellEnd(work, module.Id, "mc", module.Type);
    base.AddExperience(base.Known.Find(module.Type)->Experience);
    base.ChangeAmountOf(module.Type, 1);
    BeginToGather(base, module, work);
    TellLimits(base);
}

void UndoBuild(BaseChange& base, BaseObject& module, const Activity&) {
    base.Remove(module.Id);
    base.SharePower();
}

// ---- Upgrades ----

const char* Upgrade(BaseChange& base, BaseObject& module, const Words& values) {
    const std::string& next = base.Known.Find(module.Type)->UpgradesTo;
    if (next.empty()) return "top";
    if (!module.Work.Tag.empty() || module.IsToPlace) return "busy";
    if (const char* reason = WhyNotAnother(base, next, CountOf(base, next))) return reason;
    const ItemType& type = *base.Known.Find(next);
    return Buy(
        base, module, "upgrade", type.Cost, base.SecondsWithDiscount("upgrade", type.Seconds), "", IsSet(values, 0));
}

void EndUpgrade(BaseChange& base, BaseObject& module, const Activity& work) {
    const ItemType* type = base.Known.Find(module.Type);
    // The server may have new definitions since the upgrade began.
    if (!type || !base.Known.Find(type->UpgradesTo)) return;
    const int gathered = module.Since ? base.MineContent(module, EndOf(work)) : 0;
    const std::string old = std::exchange(module.Type, type->UpgradesTo);
    // A new bridge ("Outpost") unlocks things, so the player gets news about it even if the upgrade took no time.
    if (KindOf(base, module) == "Outpost") base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', module.Id, "uc", old);
    else base.TellEnd(work, module.Id, "uc", old);
    for (const auto& [key, value] : module.Values) AppendValueLine(base.Lines, ToText(module.Id), key, value);
    base.ChangeAmountOf(old, -1);
    base.ChangeAmountOf(module.Type, 1);
    base.AddExperience(base.Known.Find(module.Type)->Experience);
    if (module.Since) base.SetMineContent(module, gathered, EndOf(work));
    BeginToGather(base, module, work);
    TellLimits(base);
}

// ---- Recycling ----

const char* WhyNotRecycle(const BaseChange& base, const BaseObject& module) {
    if (!module.Work.Tag.empty()) return "busy";
    const std::string_view kind = KindOf(base, module);
    return kind == "Outpost" || kind == "ShipFactory" || kind == "RepairYard" ? "keep" : nullptr;
}

const char* AskRecycle(BaseChange& base, BaseObject& module, const Words&) {
    if (const char* reason = WhyNotRecycle(base, module)) return reason;
    base.Tell('v', module.Id, "mrd");
    return nullptr;
}

// After a storage was recycled, there is less room. This removes the resources that don't fit any more, as the
// client has warned. Void matter is never removed.
void DropWhatHasNoRoom(BaseChange& base) {
    for (const std::string_view resource : STORED) {
        const BaseObject* stock = resource == "Void" ? nullptr : base.Base.Find(resource);
        const int over = stock ? NumberIn(stock->Values, "cur") - NumberIn(stock->Values, "max") : 0;
        if (over > 0) base.Pay({{std::string(resource), over}});
    }
}

const char* Recycle(BaseChange& base, BaseObject& module, const Words&) {
    if (const char* reason = WhyNotRecycle(base, module)) return base.TellAgain(module), reason;
    const ItemType& type = *base.Known.Find(module.Type);
    const bool hasStood = !module.IsToPlace;
    const int gathered = module.Since ? base.MineContent(module) : 0;
    if (hasStood) base.ChangeAmountOf(module.Type, -1);
    DropDraftsOf(base.Base, module.Id);
    for (int part : module.Fitted) base.Remove(part);
    base.Tell('v', module.Id, "d");  // for the player's other devices, as this one has removed the module already
    base.Remove(module.Id);
    base.SharePower();
    TellLimits(base);
    if (!hasStood) return nullptr;
    if (type.Storage > 0) DropWhatHasNoRoom(base);
    for (const auto& [resource, amount] : type.Refund) base.Refund(resource, amount);
    if (gathered > 0) base.Refund(type.Produces, gathered);
    return nullptr;
}

// ---- Mines ----

// False if the storage had no room for all of the mine's content.
bool Empty(BaseChange& base, BaseObject& mine) {
    const ItemType& type = *base.Known.Find(mine.Type);
    const int gathered = base.MineContent(mine), amount = std::min(gathered, base.FreeStorage(type.Produces));
    if (amount > 0) {
        base.Give({{type.Produces, amount}});
        if (gathered >= type.Capacity) base.SetMineContent(mine, gathered - amount);
        // The fraction of a unit that can't be collected stays in the mine.
        else mine.Since += static_cast<int64_t>(std::ceil(amount * 3'600'000.0 / base.MiningRate(mine)));
        base.Tell('v', mine.Id, "b", amount);
    }
    base.SendMineState(mine);
    return amount == gathered;
}

const char* Bank(BaseChange& base, BaseObject& mine, const Words&) {
    if (!mine.Since) return "busy";  // the mine is still being built
    if (!Empty(base, mine)) base.Tell('v', mine.Id, "ad", "nes");
    return nullptr;
}

const char* BankAll(BaseChange& base, BaseObject&, const Words&) {
    int full = 0;
    for (BaseObject& object : base.Base.Objects)
        if (object.Since && KindOf(base, object) == "Production" && !Empty(base, object)) full = object.Id;
    if (full) base.Tell('v', full, "ad", "nes");  // one message is enough for several full mines
    return nullptr;
}

// ---- Asteroids ----

// For how many seconds an asteroid can be mined, and how many it then takes to recover.
constexpr double ASTEROID_LASTS = 6 * 3600, ASTEROID_RESTS = 1800;

// Runs `change`, which changes how fast the mines beside an asteroid dig since the time `at`; 0: from now on. They keep
// what they have dug before.
void ChangeMiningSpeed(BaseChange& base, const BaseObject& asteroid, int64_t at, auto&& change) {
    std::vector<std::pair<BaseObject*, int>> mines;
    for (BaseObject& object : base.Base.Objects)
        if (object.Since && base.IsBeside(object, asteroid)) mines.emplace_back(&object, base.MineContent(object, at));
    change();
    for (const auto& [mine, gathered] : mines) {
        base.SetMineContent(*mine, gathered, at);
        base.SendMineState(*mine);
    }
}

const char* DropAsteroid(BaseChange& base, BaseObject& asteroid, const Words&) {
    ChangeMiningSpeed(base, asteroid, 0, [&] {
        base.Tell('a', asteroid.Id, "dispose", 1, 0, 0);
        base.Remove(asteroid.Id);
    });
    return nullptr;
}

// An asteroid goes on being mined, used up and full again while the server is down.
void EndMined(BaseChange& base, BaseObject& asteroid, const Activity& work) {
    const double passed = std::fmod(
        static_cast<double>(Clock::UnixMilliseconds() - EndOf(work)) / 1000, ASTEROID_RESTS + ASTEROID_LASTS);
    if (passed >= ASTEROID_RESTS)
        return base.Begin(asteroid, Activity::MINED, ASTEROID_RESTS + ASTEROID_LASTS - passed, "", {});
    ChangeMiningSpeed(
        base, asteroid, 0, [&] { base.Begin(asteroid, Activity::USED_UP, ASTEROID_RESTS - passed, "", {}); });
}

void BecomeFull(BaseChange& base, BaseObject& asteroid) {
    asteroid.Work = {};
    base.Tell('a', asteroid.Id, "update", 0, 0, 0);
}

void EndUsedUp(BaseChange& base, BaseObject& asteroid, const Activity& work) {
    // Mines beside a used-up asteroid dig more slowly. `ChangeMiningSpeed` first counts what they have dug, and for
    // this the asteroid must still be marked as used up.
    asteroid.Work = work;
    ChangeMiningSpeed(base, asteroid, EndOf(work), [&] { BecomeFull(base, asteroid); });
}

constexpr OrderHandler MODULE_ORDERS[] = {
    {"", "n", 1, &New},
    {"Module", "m", 2, &Move},
    {"Module", "u", 0, &Upgrade},
    {"Module", "rd", 0, &AskRecycle},
    {"Module", "r", 0, &Recycle},
    {"Production", "b", 0, &Bank},
    {"Production", "ba", 0, &BankAll},
    {"BonusNode", "r", 0, &DropAsteroid},
};
constexpr WorkHandler MODULE_WORKS[] = {{"build", &EndBuild, &UndoBuild}, {"upgrade", &EndUpgrade},
    {Activity::MINED, &EndMined}, {Activity::USED_UP, &EndUsedUp}};

}  // namespace

// An asteroid beside a working mine is used up after some time. If no mine uses it any more, it is full again at once.
void UpdateAsteroids(BaseChange& base) {
    std::vector<GridArea> mines;  // collected once, since looking up a type takes long
    for (const BaseObject& object : base.Base.Objects)
        if (object.Since && object.At.size() == 2)
            mines.push_back(AreaOf(*base.Known.Find(object.Type), object.At[0], object.At[1], object.Rotation));
    for (BaseObject& object : base.Base.Objects) {
        if (object.Since || KindOf(base, object) != "BonusNode" || object.Work.Tag == Activity::USED_UP) continue;
        const bool isMined = std::ranges::any_of(mines, [&](const GridArea& mine) { return IsBeside(mine, object); });
        if (isMined && object.Work.Tag.empty()) base.Begin(object, Activity::MINED, ASTEROID_LASTS, "", {});
        else if (!isMined && !object.Work.Tag.empty()) BecomeFull(base, object);
    }
}

const HandlerTables MODULE_HANDLERS{MODULE_ORDERS, MODULE_WORKS};

}  // namespace qd::server
