// The orders of a "blitz". After a victory over certain fleets, the player has two minutes to buy further victories
// over the same fleet, without a battle.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"

namespace qd::server {
namespace {

constexpr double SECONDS = 120;
constexpr int SEVERAL = 3;
constexpr int DEARER = 2;  // the factor by which the price rises with each attack
constexpr std::string_view BOUGHT = "bought.";

int NumberOf(const BaseObject& blitz, std::string_view key) { return NumberIn(blitz.Values, key); }

// Sends a list of loot. The count must come first, since the client then clears its old list.
void TellLoot(BaseChange& base, BaseObject& blitz, const std::string& list, const std::string& item, const Won& loot) {
    base.Set(blitz, list + ".count", static_cast<int>(loot.size()));
    int index = 0;
    for (const auto& [type, count] : loot) {
        const std::string place = fmt::format("{}.{}.", item, index++);
        base.Set(blitz, place + "kind", "loot");
        base.Set(blitz, place + "name", type);
        base.Set(blitz, place + "quantity", count);
    }
}

void TellSum(BaseChange& base, BaseObject& blitz, Won loot) {
    for (int i = 0; i < NumberOf(blitz, "dropped.count"); ++i)
        loot[std::string(TextIn(blitz.Values, fmt::format("dropped.{}.name", i)))] += NumberOf(
            blitz, fmt::format("dropped.{}.quantity", i));
    TellLoot(base, blitz, "dropped", "dropped", loot);
}

// With the value 1 the player buys several attacks at once, otherwise one.
const char* BuyAttacks(BaseChange& base, BaseObject& blitz, const Words& values) {
    if (blitz.Work.Tag.empty()) return "over";
    const int attacks = IsSet(values, 0) ? NumberOf(blitz, "multiple.count") : 1;
    const Amounts price{{"Coins", NumberOf(blitz, "cost") * attacks}};
    if (!base.CanPay(price)) return "res";
    base.Pay(price);
    Won won;
    Random random(static_cast<uint64_t>(Clock::UnixMilliseconds()));
    for (int i = 0; i < attacks; ++i)
        for (const auto& [type, count] : RollLoot(base, blitz.Work.About, random.Next(), won)) won[type] += count;
    for (const auto& [type, count] : won) {
        const std::string sum = std::string(BOUGHT) + type;
        base.Grant(type, count);
        base.Set(blitz, sum, NumberOf(blitz, sum) + count);
    }
    TellLoot(base, blitz, "blitzed", "blitzed.item", won);
    TellSum(base, blitz, won);
    const int next = NumberOf(blitz, "cost") * static_cast<int>(std::pow(DEARER, attacks));
    base.Set(blitz, "cost", next);
    base.Set(blitz, "hits", attacks);
    return nullptr;
}

// Announces what was bought as news. Boxes and blueprints are left out, since they were announced when the player got
// them.
void TellBought(BaseChange& base, const BaseObject& blitz) {
    for (const auto& [key, value] : blitz.Values) {
        const std::string name = key.starts_with(BOUGHT) ? key.substr(BOUGHT.size()) : "";
        const ItemType* type = base.Known.Find(name);
        if (type && type->Tag != "MysteryBox" && type->Tag != "Blueprint")
            base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', blitz.Id, "btzc", name, NumberOf(blitz, key));
    }
}

void EndBlitz(BaseChange& base, BaseObject& blitz, const Activity&) {
    TellBought(base, blitz);
    base.Tell('i', blitz.Id, "remaining", 0);
    base.Remove(blitz.Id);
}

// Tells all clients that the offer of further victories has ended, since the player's other devices show it, too.
const char* Leave(BaseChange& base, BaseObject& blitz, const Words&) { return EndBlitz(base, blitz, {}), nullptr; }

constexpr OrderHandler BLITZ_ORDERS[] = {{"Blitz", "buy", 1, &BuyAttacks}, {"Blitz", "exit", 0, &Leave}};
constexpr WorkHandler BLITZ_WORKS[] = {{Activity::BLITZ, &EndBlitz, &EndBlitz}};

}  // namespace

const HandlerTables BLITZ_HANDLERS{BLITZ_ORDERS, BLITZ_WORKS};

int BlitzPrice(const Definitions& known, std::string_view enemy) {
    int worth = 0;
    for (const BoxItem& item : known.LootOf(enemy))
        if (const ItemType* type = known.Find(item.Type); type && type->Tag == "Resource")
            worth += (item.Least + item.Most) / 2;
    return static_cast<int>(std::sqrt(worth) / 2) + 1;  // the price rises more slowly than the worth of the loot
}

void BeginBlitz(BaseChange& base, const Fight& fight) {
    const BaseObject* fleet = base.Base.Find(fight.Fleet);
    if (!fleet || base.Known.LootOf(fight.Enemy).empty()) return;
    BaseObject& blitz = base.Make("Blitz");
    const int price = BlitzPrice(base.Known, fight.Enemy);
    blitz.Values = {{"duration", static_cast<int>(SECONDS)}, {"battleId", ToText(fight.BattleId)}, {"cost", price},
        {"maxCost", price}, {"multiple.count", SEVERAL},
        {"repairCost", base.Known.CoinsFor(NumberIn(fleet->Values, "repair.cost.Time.cost"))}};
    AppendObject(base.Lines, blitz);
    const auto ships = ShipsOf(base, *fleet);
    base.Set(blitz, "ships.count", static_cast<int>(ships.size()));
    for (size_t i = 0; i < ships.size(); ++i) {
        base.Set(blitz, fmt::format("ships.{}.type", i), ">!/objects." + ships[i]->Type);
        base.Set(blitz, fmt::format("ships.{}.id", i), ships[i]->Id);
        base.Set(blitz, fmt::format("ships.{}.health", i), static_cast<int>(std::ceil(HealthOf(*ships[i]) * 100)));
    }
    if (const ItemType* enemy = base.Known.Find(fight.Enemy); enemy && !enemy->Loot.empty()) {
        base.Set(blitz, "loot.count", 1);
        base.Set(blitz, "loot.item.0.name", enemy->Loot);
    }
    TellSum(base, blitz, LastLoot(base.Base, fight.Fleet));
    // Comes last, since clients then open the dialog with the offer.
    base.Begin(blitz, Activity::BLITZ, SECONDS, fight.Enemy, {});
}

}  // namespace qd::server
