// Raiders, who come now and then to bases that can shoot, and the repair of what they hit.
#include "LocalServer/BaseRules.h"
#include "LocalServer/Ships.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr int64_t MINUTE = 60'000, FIRST_RAID = 20 * MINUTE, BETWEEN_RAIDS = 240 * MINUTE;         // since there are guns, and since the last one

bool CanBeRepaired(const BaseChange& base, const BaseObject& object) {
    const ItemType* type = base.Known.Find(object.Type);
    return type && type->IsModule() && !object.IsToPlace && HealthOf(object) < 1 && (object.Work.Tag.empty() || object.Work.Tag == "repair");
}
double RepairTime(const BaseChange& base, const BaseObject& module) {
    return std::ceil(base.Known.Find(module.Type)->RepairSeconds * (1 - double(HealthOf(module))));
}

// Until the player has it repaired.
void TellDamage(BaseChange& base, const BaseObject& module) { base.Tell('a', module.Id, "repair", 0, RepairTime(base, module), 1); }

int Defence(const BaseChange& base) {
    int dps = 0;
    for (const BaseObject& object : base.Base.Objects) {
        const ItemType* type = base.Known.Find(object.Type);
        if (!type || !type->IsModule() || object.DraftOf) continue;
        for (int id : object.Fitted)
            if (const BaseObject* part = base.Base.Find(id)) if (const ItemType* gun = base.Known.Find(part->Type)) dps += gun->Dps;
    }
    return dps;
}

// They hit some of what isn't busy, the less the more guns there are.
void Raid(BaseChange& base, int defence) {
    constexpr int RAIDERS = 60;
    constexpr size_t MOST_HITS = 3;
    std::vector<BaseObject*> targets;
    for (BaseObject& object : base.Base.Objects) {
        const ItemType* type = base.Known.Find(object.Type);
        if (type && type->IsModule() && object.At.size() == 2 && !object.IsToPlace && object.Work.Tag.empty()) targets.push_back(&object);
    }
    if (targets.empty()) return;
    const float harm = 0.3f + 0.5f * RAIDERS / static_cast<float>(RAIDERS + defence);
    const auto first = static_cast<size_t>(base.Base.NextId);           // another one each time
    const size_t hits = std::min(targets.size(), MOST_HITS);
    for (size_t i = 0; i < hits; ++i) {
        BaseObject& module = *targets[(first + i * targets.size() / hits) % targets.size()];
        base.Set(module, "health", 1 - harm / static_cast<float>(i + 1));
        TellDamage(base, module);
    }
    BaseObject* report = base.Base.Find("BattleResult");
    const BaseObject* player = base.Base.Find("PlayerInfo");
    if (report) base.Remove(report->Id);                // a client that still has it keeps it
    report = &base.Make("BattleResult");
    report->Values = {{"outcome", "0"}, {"winnerId", "-1"}, {"winner", "Raiders"}, {"loser", std::string(player ? TextIn(player->Values, "name") : "")}};
    AppendObject(base.Lines, *report);
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "bxr", report->Id);
    base.Tell('v', -1, "r");
}

// ---- Repairs ----

int PriceOfAll(const BaseChange& base) {
    double seconds = 0;
    for (const BaseObject& object : base.Base.Objects) if (CanBeRepaired(base, object)) seconds = std::max(seconds, RepairTime(base, object));
    return base.Known.CoinsFor(seconds);
}
const char* WhyNotRepair(const BaseChange& base) {
    return std::ranges::any_of(base.Base.Objects, [&](const BaseObject& object) { return CanBeRepaired(base, object); }) ? nullptr : "sound";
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
    for (BaseObject& object : base.Base.Objects)        // all at the same time
        if (CanBeRepaired(base, object) && object.Work.Tag.empty()) base.Begin(object, "repair", RepairTime(base, object), "", {});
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
const char* SayNoReport(BaseChange&, BaseObject&, const Words&) { return nullptr; }         // "bxr" has told it

constexpr Order RAID_ORDERS[] = {{"", "rs", 0, &AskPrice}, {"", "ra", 0, &RepairAll}, {"", "rbr", 0, &SayNoReport}, {"Store", "p", 1, &RepairAtOnce}};
constexpr Work RAID_WORKS[] = {{"repair", &EndRepair, &UndoRepair}};

}  // namespace

const Rulebook RAID_RULES{RAID_ORDERS, RAID_WORKS};

int64_t FollowRaids(BaseChange& base) {
    const int64_t now = Clock::UnixMilliseconds();
    int64_t& next = base.Base.NextRaid;
    const int defence = Defence(base);
    if (defence == 0) return next = 0, std::numeric_limits<int64_t>::max();
    if (next == 0) next = now + FIRST_RAID;
    if (next <= now) {
        next = now + BETWEEN_RAIDS;
        if (WhyNotRepair(base)) Raid(base, defence);    // who has damage still is left alone
    }
    return next;
}
void TellDamage(BaseChange& base) {
    bool isWaiting = false;
    for (const BaseObject& object : base.Base.Objects)
        if (object.Work.Tag.empty() && CanBeRepaired(base, object)) TellDamage(base, object), isWaiting = true;
    if (isWaiting) base.Tell('v', -1, "r");
}

}  // namespace qd::server
