// Some ships launch smaller ones in battle. Computes the stats of these smaller ships from their hull and from what
// they carry.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

using Parts = std::vector<Ref<Context>>;

// A missing value reads as 0. The sums and tests below rely on this, and can't tell a stat that is
// absent from one that is 0.
static float ValueOf(const Context& object, std::string_view key) { return object.GetValueOrElse(key, 0.0f); }

static float Sum(const Parts& parts, std::string_view key) {
    float sum = 0;
    for (const auto& part : parts) sum += ValueOf(*part, key);
    return sum;
}

// Where several parts have the text, the one in the last slot wins. Parts without it don't erase
// an earlier text, and the result is empty if no part has it.
static std::string LastText(const Parts& parts, std::string_view key) {
    std::string last;
    for (const auto& part : parts)
        if (std::string text = TextIn(*part, key); !text.empty()) last = std::move(text);
    return last;
}

// Treats the keys as one group. If all are 0, the target keeps what it has. If at least one isn't,
// all are copied, zeros included, so that a later weapon replaces the whole group and doesn't mix
// its values with those of an earlier one.
static void CopyIfAny(Context& to, const Context& from, std::initializer_list<std::string_view> keys) {
    if (std::ranges::all_of(keys, [&](std::string_view key) { return ValueOf(from, key) == 0; })) return;
    for (std::string_view key : keys) to.SetItem(key, from.GetRawValue(key));
}

// Whether a booster works on a weapon. The two must share a category and a category type. If neither has a value, this
// counts as shared.
static bool Boosts(const Context& booster, const Context& weapon) {
    for (std::string_view key : {"boostCategory", "boostCategoryType"}) {
        const std::string ownText = TextIn(booster, key), weaponText = TextIn(weapon, key);
        const auto own = Split(ownText, ','), weapons = Split(weaponText, ',');
        // One shared entry is enough: a booster for "Laser,Cannon" passes for a weapon with
        // "Cannon". Both keys have to pass, so the first one without a match decides.
        if (std::ranges::find_first_of(own, weapons) == own.end()) return false;
    }
    return true;
}

// The names of the stats that DamageOf reads for one kind of damage. The same calculation then
// serves for normal and for phasic damage. The percent values are fractions, so 0.2 stands for 20
// percent.
struct DamageKeys {
    std::string_view PerSecond, PerShot, Boost, ShotBoost, ShotBoostPercent;
};

static constexpr DamageKeys DAMAGE = {"dps", "damagePerShot", "passiveBonus_dpsBoost", "weaponBoost_damagePerShot",
                                "weaponBoost_damagePerShotPercent"},
                            PHASIC = {"phasicDPS", "phasicDamagePerShot", "passiveBonus_phasicDPSBoost",
                                "weaponBoost_phasicDamagePerShot", "weaponBoost_phasicDamagePerShotPercent"};

// Returns the damage that a weapon does in a second, with all boosts. For a weapon that fires only once, returns the
// damage of that shot.
static float DamageOf(const Context& weapon, const Parts& all, const Parts& equipment, const DamageKeys& keys) {
    const float perSecond = ValueOf(weapon, keys.PerSecond), shot = ValueOf(weapon, keys.PerShot);
    // No damage per second means a single shot. A shot of 100 with 0.2 percent boost and 10 extra
    // gives 130. Here the boosts of all equipment count, without asking Boosts.
    if (perSecond == 0)
        return shot > 0 ? shot * (1 + Sum(equipment, keys.ShotBoostPercent)) + Sum(equipment, keys.ShotBoost) : 0;
    // A negative value passes through without boosts. Derive adds it to the ship's total, but not
    // to the total of the weapon's category.
    if (perSecond < 0) return perSecond;
    const std::string category = TextIn(weapon, "category");
    // The general boost is summed over all parts, weapons included, while the boosts in the loop
    // come only from equipment that fits this weapon.
    float boost = 1 + Sum(all, keys.Boost), more = 0, factor = 1;
    for (const auto& item : equipment) {
        if (!Boosts(*item, weapon)) continue;
        if (!category.empty()) boost += ValueOf(*item, "passiveBonus_boost." + category);
        more += ValueOf(*item, keys.ShotBoost);
        factor += ValueOf(*item, keys.ShotBoostPercent);
    }
    // Boosts to a shot raise the damage per second in the same proportion. With 50 per second, a
    // shot of 100, a factor of 1.2, 10 more and a boost of 1.1, the shot grows to 130, so the
    // result is 50 * 1.3 * 1.1 = 71.5. Without a shot value only the general boost applies, which
    // also avoids a division by zero.
    return perSecond * (shot > 0 ? (shot * factor + more) / shot : 1) * boost;
}

// Writes how much of each kind of damage is stopped by the ship's shield or by its phase screen, which is a second
// shield.
static void WriteResistances(DefinitionBuild& build, Context& ship, std::string_view categoryKey,
    std::string_view resistanceKey, std::string_view ending) {
    const std::string category = TextIn(ship, categoryKey);
    const Ref<Context> types = build.Root().Get("damageTypes");
    if (category.empty()) return;
    for (std::string_view id : types->Keys()) {
        const Context* type = types->Exists(id);
        const std::string name = type ? TextIn(*type, "dataName") : "";
        float damage = 0;
        // Damage types without a "dataName", or without an entry for this category in the matrix,
        // get no value.
        if (name.empty() || !build.Root().TryGetValue("damage.matrix." + name + "." + category, damage)) continue;
        // The matrix holds the share of damage that gets through, and the ship stores the share
        // that is stopped: 0.75 becomes 0.25. The key is made of name and ending, as in
        // "Beamshield_diffBase".
        ship.Get(resistanceKey)->SetItem(fmt::format("{}{}_diffBase", name, ending), 1 - damage);
    }
}

// Gathers the carried items, adds up their stats with those of the hull in "totals", and writes
// the sums to the ship. The resistances and the popup come last, because they are read from the
// finished ship.
static void Derive(DefinitionBuild& build, const std::string& id, Context& ship) {
    const std::string hullId = TextIn(ship, "hull"), slots = TextIn(ship, "slots");
    const Ref<Context> hull = build.Root().Exists("objects." + hullId);
    if (!hull) {
        build.Report(id, "the ship that it launches has no hull '" + hullId + "'");
        return;
    }
    // Marks the ship as done, so that SetupSpawnShips doesn't derive it again for the next item
    // that launches it. A ship without a hull returns before this, and is reported for each such
    // item.
    ship.SetItem("isinit", 1);
    ship.SetItem("hullObject", LinkToDefinition(hullId));
    if (TextIn(ship, "name").empty()) ship.SetItem("name", TextIn(*hull, "name"));
    const Ref<ContextList> slotList = ship.Get<ContextList>("slotObject");
    Parts all, weapons, equipment;
    for (std::string_view slot : Split(slots, ',')) {  // a slot and what it carries, "LB_01:GunA"
        const size_t colon = slot.find(':');
        const std::string itemId(colon == std::string_view::npos ? "" : slot.substr(colon + 1));
        const Ref<Context> item = itemId.empty() ? nullptr : build.Root().Exists("objects." + itemId);
        // Slots that are empty or name an unknown item are passed over without a report.
        if (!item) continue;
        slotList->Get("NEW")->SetItem("item", LinkToDefinition(itemId));
        all.push_back(item);
        (TextIn(*item, "tag").ends_with("Weapon") ? weapons : equipment).push_back(item);
        // Only what concerns damage over time may follow in this loop, since most steps for other
        // items end here.
        if (item->GetValueOrElse("dotEffect_damageThreshold", 0) < 1) continue;
        CopyIfAny(ship, *item,
            {"dotEffect_damageThreshold", "dotEffect_damageThresholdPercent", "dotEffect_stackApply", "dotEffect_DPS",
                "dotEffect_dotInterval", "dotEffect_duration"});
        if (const std::string type = TextIn(*item, "dotEffect_damageType"); !type.empty())
            FlagDamageTypes(build, ship, "weaponPassiveDotDamage", "dataName", type);
    }
    // A ship that carries nothing has its hull and name by now, but gets none of the sums below,
    // not even its speed.
    if (all.empty()) return;

    std::map<std::string, float> totals;
    float rangeMin = 0;
    bool hasRange = false;
    for (const auto& weapon : weapons) {
        const std::string category = TextIn(*weapon, "category");
        for (const DamageKeys* keys : {&DAMAGE, &PHASIC}) {
            const float damage = DamageOf(*weapon, all, equipment, *keys);
            // Adds even a 0, so that a ship with weapons has both totals. The entry for a
            // category, such as "Cannon_dps", is made only for damage above 0.
            totals[std::string(keys->PerSecond)] += damage;
            if (damage > 0) totals[fmt::format("{}_{}", category, keys->PerSecond)] += damage;
        }
        if (ValueOf(*weapon, "dps") >= 0)
            totals["damagePerHealth"] += std::max(ValueOf(*weapon, "damagePerHealth"), 0.0f);
        // Ranges count only for weapons with normal damage, either per second or from a single
        // shot. Others would otherwise pull the smallest range down to 0.
        if (ValueOf(*weapon, "dps") > 0 || (ValueOf(*weapon, "dps") == 0 && ValueOf(*weapon, "damagePerShot") > 0)) {
            for (std::string_view key : {"aoeSize", "rangeMax"})
                totals[std::string(key)] = std::max(totals[std::string(key)], ValueOf(*weapon, key));
            // These are compared with what the ship already has, so a value in its own definition
            // can also be the largest.
            for (std::string_view key : {"chainAmount", "piercingAmount", "wallPiercingAmount", "bounceAmount"})
                ship.SetItem(key, std::max(ship.GetValueOrElse(key, 0), weapon->GetValueOrElse(key, 0)));
            // The first weapon sets the value and later ones can only lower it. The flag is needed
            // because 0 is a valid smallest range and can't mean "not set yet".
            rangeMin = hasRange ? std::min(rangeMin, ValueOf(*weapon, "rangeMin")) : ValueOf(*weapon, "rangeMin");
            hasRange = true;
        }
        CopyIfAny(ship, *weapon,
            {"statusEffect_cooldown", "statusEffect_suppressShieldRegenPerc",
                "statusEffect_suppressShieldRegenDuration"});
        CopyIfAny(ship, *weapon,
            {"weaponBoost_exBurstDamMod", "weaponBoost_exBurstDurInt", "weaponBoost_exBurstDamModCap",
                "weaponBoost_exBurstDurTimeCap"});
        // The cooldown is also part of the first group above. If a weapon has values in both, the
        // same cooldown is written twice.
        CopyIfAny(
            ship, *weapon, {"statusEffect_stasisAmountSpeed", "statusEffect_stasisDuration", "statusEffect_cooldown"});
        CopyIfAny(ship, *weapon,
            {"weaponJamming_jamDelayBeforeFire", "weaponJamming_jamDelayAfterFire", "weaponJamming_jamBurstDuration",
                "weaponJamming_jamDelayBeforeFirePerc", "weaponJamming_jamDelayAfterFirePerc"});
    }
    totals["rangeMin"] = rangeMin;
    // Only ships that fire repeatedly get rules for choosing targets.
    const bool hasFire = std::ranges::any_of(weapons, [](const auto& weapon) { return ValueOf(*weapon, "dps") > 0; });
    // If several items name targets, the last one decides, and its three values are taken
    // together.
    for (const auto& item : equipment)
        if (!TextIn(*item, "aiTargetPriority_priorityTargets").empty() && hasFire)
            for (std::string_view key : {"aiTargetPriority_priorityRange", "aiTargetPriority_forceRetargetRange",
                     "aiTargetPriority_priorityTargets"})
                ship.SetItem(key, item->GetRawValue(key));

    const auto own = [&](std::string_view key) { return ValueOf(*hull, key); };
    const auto sum = [&](std::string_view key) { return Sum(all, key); };
    // Boosts apply to armour, not to the hull's own health. With 1000 from the hull, 200 armour,
    // boosts of 0.1 and 0.2 and 50 extra, the total is 1000 + 200 * 1.3 + 50 = 1310.
    totals["totalHealth"] = own("health")
        + sum("armor_health") * (1 + own("passiveArmorBoost") + sum("passiveBonus_armorBoost"))
        + sum("passiveBonus_armorBoostAdditive");
    totals["shield_health"] = sum("passiveBonus_shieldBoostAdditive") + own("passiveShieldBoostAdd")
        + sum("shield_health") * (1 + sum("passiveBonus_shieldBoost") + own("passiveShieldBoost"));
    totals["lifeStealArmor_health"] = sum("lifeStealArmor_health") + own("passiveLifeStealHealth");
    // Here the hull's own amount is multiplied too, unlike for the shield, where it is added
    // afterwards. 300 from parts and 100 from the hull with 0.25 in total give 500.
    totals["phaseScreen_health"] = (sum("phaseScreen_health") + own("passivePhaseScreenHealth"))
        * (1 + sum("phaseScreen_healthPercent") + own("passivePhaseScreenHealthPerc"));

    const float thrusters = 1 + sum("passiveBonus_thrusterBoost") + own("passiveThrusterBoost");
    // Thrusters increase a gain in speed, but not a loss.
    const auto speed = [&](std::string_view key, std::string_view boost) {
        // Turns fixed gains into a share of the base, which is why a base of 0 has to be caught. A
        // base of 20 with 0.1 percent boost and 2 extra gives 0.2. Thrusters of 1.5 make that 0.3,
        // so the speed is 26. A loss of 0.2 gives 16 whatever the thrusters are.
        const float base = own(key),
                    relative = base == 0
            ? 0
            : Sum(equipment, fmt::format("{}Percent", boost)) + Sum(equipment, boost) / base;
        return base * (1 + relative * (relative > 0 ? thrusters : 1));
    };
    totals["speed"] = speed("speed", "speedBoost_speed");
    totals["rotation_speed"] = speed("turnSpeed", "speedBoost_rotation");
    totals["strafe_speed"] = speed("sidespeed", "speedBoost_sideSpeed");
    // The value is stored as text. If no part has one that can be read as a number,
    // "shieldDefence" isn't written.
    if (float defence = 0; ReadNumber(LastText(all, "shield_damageratio.spec"), defence))
        totals["shieldDefence"] = defence;
    for (const auto& [key, value] : totals) ship.SetItem(key, value);

    // Both categories must be on the ship before WriteResistances is called, since it reads them
    // from there.
    ship.SetItem("shield_category", LastText(all, "shield_category"));
    ship.SetItem("phaseScreen_category", LastText(all, "phaseScreen_category"));
    WriteResistances(build, ship, "shield_category", "shield_resistance", "shield");
    WriteResistances(build, ship, "phaseScreen_category", "phaseScreen_resistance", "screen");
    build.Store().AddStatsPopupContextList(
        ship, build.Store().StatOverflowPopupData().GetOverflowDataFromContextKeys(ship));
}

// Starts from the items that launch ships, so a spawn ship that no item names is never derived.
// Problems are reported under the id of the item, not of the ship.
void SetupSpawnShips(DefinitionBuild& build) {
    build.ForObjects({"Hull", "Component", "PersistentComponent"}, [&](const std::string& id, Context& item) {
        // A hull names its ship under another key than a component does.
        const std::string shipId = TextIn(
            item, TextIn(item, "tag") == "Hull" ? "passivePlayerSpawnShip" : "playerSpawnEffect_spawnedShip");
        if (shipId.empty() || Contains(TextIn(item, "dependsOn"), "Unobtainium")) return;
        item.SetItem("passivePlayerSpawnRedirect", ">!/spawnShips." + shipId);
        const Ref<Context> ship = build.Root().Exists("spawnShips." + shipId);
        if (!ship) return build.Report(id, "there is no spawn ship " + shipId);
        // Several items can launch the same ship. Only the first one derives it, and the others
        // just get their link.
        if (ship->GetValueOrElse("isinit", 0) != 1) Derive(build, id, *ship);
    });
}

}  // namespace qd
