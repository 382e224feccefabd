// Raids on bases that can defend themselves, and the repair of damaged buildings.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr int64_t MINUTE = 60'000;
// How long a raid is put off if the base is damaged, or if the player is away.
constexpr int64_t RECHECK_DELAY = 10 * MINUTE;

bool CanBeRepaired(const BaseChange& base, const BaseObject& object) {
    const ItemType* type = base.Known.Find(object.Type);
    return type && type->IsModule() && !object.IsToPlace && HealthOf(object) < 1
        && (object.Work.Tag.empty() || object.Work.Tag == "repair");
}

double RepairTime(const BaseChange& base, const BaseObject& module) {
    return std::ceil(base.Known.Find(module.Type)->RepairSeconds * (1 - double(HealthOf(module))));
}

// Tells the client that the building is damaged, in the form that the client expects: as a repair that hasn't begun
// yet.
void TellDamage(BaseChange& base, const BaseObject& module) {
    base.Tell('a', module.Id, "repair", 0, RepairTime(base, module), 1);
}

// Raiders only come if the base has enough armed buildings.
bool IsArmed(const BaseChange& base) {
    constexpr int GUNS_NEEDED = 2;
    return std::ranges::count_if(base.Base.Objects, [&](const BaseObject& object) {
        const ItemType* type = object.DraftOf ? nullptr : base.Known.Find(object.Type);
        return type && type->IsModule() && std::ranges::any_of(object.Fitted, [&](int id) {
            const BaseObject* part = base.Base.Find(id);
            const ItemType* gun = part ? base.Known.Find(part->Type) : nullptr;
            return gun && gun->Dps > 0;
        });
    }) >= GUNS_NEEDED;
}

// ---- Repairs ----

// The price in coins for repairing all buildings at once. If a repair has begun, only its remaining time costs coins.
int PriceOfAll(const BaseChange& base) {
    double seconds = 0;
    for (const BaseObject& object : base.Base.Objects)
        if (CanBeRepaired(base, object))
            seconds = std::max(
                seconds, object.Work.Tag.empty() ? RepairTime(base, object) : SecondsUntil(object.Work.End));
    return base.Known.CoinsFor(seconds);
}

const char* WhyNotRepair(const BaseChange& base) {
    const bool isDamaged = std::ranges::any_of(
        base.Base.Objects, [&](const BaseObject& object) { return CanBeRepaired(base, object); });
    return isDamaged ? nullptr : "sound";
}

const char* AskPrice(BaseChange& base, BaseObject&, const Words&) {
    BaseObject* store = base.Base.Find("Store");
    if (const char* reason = store ? WhyNotRepair(base) : "gone") return reason;
    base.Set(*store, "repairAll", PriceOfAll(base));
    base.Tell('v', store->Id, "ra");
    return nullptr;
}

const char* RepairAll(BaseChange& base, BaseObject&, const Words&) {
    if (const char* reason = WhyNotRepair(base)) return reason;
    for (BaseObject& object : base.Base.Objects)  // all buildings are repaired in parallel
        if (CanBeRepaired(base, object) && object.Work.Tag.empty())
            base.Begin(object, "repair", RepairTime(base, object), "", {});
    return nullptr;
}

const char* RepairAtOnce(BaseChange& base, BaseObject&, const Words&) {
    if (const char* reason = WhyNotRepair(base)) return reason;
    const Amounts price{{"Coins", PriceOfAll(base)}};
    if (!base.CanPay(price)) return "res";
    base.Pay(price);
    base.Tell('v', -1, "pra");
    for (BaseObject& object : base.Base.Objects) {
        if (!CanBeRepaired(base, object)) continue;
        object.Work.Tag = "repair";
        base.Tell("aa", object.Id, "repair", 0);
        End(base, object);
    }
    return nullptr;
}

void EndRepair(BaseChange& base, BaseObject& module, const Activity&) { base.Set(module, "health", 1.f); }

void UndoRepair(BaseChange& base, BaseObject& module, const Activity&) { TellDamage(base, module); }

// The client asks for the report of the last raid. The server has already announced it when the raid ended.
const char* SayNoReport(BaseChange&, BaseObject&, const Words&) { return nullptr; }

constexpr OrderHandler RAID_ORDERS[] = {{"", "rs", 0, &AskPrice}, {"", "ra", 0, &RepairAll},
    {"", "rbr", 0, &SayNoReport}, {"Store", "p", 1, &RepairAtOnce}};
constexpr WorkHandler RAID_WORKS[] = {{"repair", &EndRepair, &UndoRepair}};

}  // namespace

const HandlerTables RAID_HANDLERS{RAID_ORDERS, RAID_WORKS};

int64_t BeginDueRaid(BaseChange& base) {
    qd::server::Base& own = base.Base;
    // No new raid is due while one is going on.
    if (std::ranges::find(own.Fights, 0, &Fight::Fleet) != own.Fights.end()) return BaseRules::NEVER;
    if (!IsArmed(base)) {
        own.NextRaid = 0;
        return BaseRules::NEVER;
    }
    const int64_t now = Clock::UnixMilliseconds();
    if (own.NextRaid == 0) own.NextRaid = now + std::llround(base.Known.FirstRaid() * MINUTE);
    if (own.NextRaid > now) return own.NextRaid;
    // Only one raid comes while the player is away, and none while the base is damaged.
    const bool isLeftAlone = !own.IsRaidSeen || !WhyNotRepair(base);
    if (isLeftAlone) {
        own.NextRaid = now + RECHECK_DELAY;
        return own.NextRaid;
    }
    own.IsRaidSeen = false;
    AnnounceRaid(base, base.Known.Raids()[static_cast<size_t>(own.RaidWave)].Enemy);
    return BaseRules::NEVER;
}

// After a victory, stronger raiders come next; after a defeat, weaker ones.
void EndRaid(BaseChange& base, bool isBeaten) {
    const auto last = static_cast<int>(base.Known.Raids().size()) - 1;
    base.Base.RaidWave = std::clamp(base.Base.RaidWave + (isBeaten ? 1 : -1), 0, last);
    const double minutes = isBeaten ? base.Known.Raids()[static_cast<size_t>(base.Base.RaidWave)].Minutes
                                    : base.Known.RaidPeace();
    base.Base.RaidPause = std::llround(minutes * MINUTE);
    PauseRaids(base.Base);
}

void PauseRaids(Base& base) {
    // The player may have bought a longer truce.
    base.NextRaid = std::max(base.NextRaid, Clock::UnixMilliseconds() + base.RaidPause);
}

void TellDamage(BaseChange& base) {
    bool isWaiting = false;
    for (const BaseObject& object : base.Base.Objects)
        if (object.Work.Tag.empty() && CanBeRepaired(base, object)) {
            TellDamage(base, object);
            isWaiting = true;
        }
    if (isWaiting) base.Tell('v', -1, "r");
}

}  // namespace qd::server
