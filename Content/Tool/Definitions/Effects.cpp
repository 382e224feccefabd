// Copies the values of the effects that ships and weapons have on other ships. The client's lists of stats look for
// these values under other keys than the definitions use.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

// Types without a "dataName" or a "boostCategory" get no flag at all. The others get an explicit 0
// or 1 under their "dataName". If `chosen` is empty, both keys used in this file lead to 0
// throughout, because the skipped types are the ones with an empty value.
void FlagDamageTypes(
    DefinitionBuild& build, Context& object, std::string_view flags, std::string_view key, const std::string& chosen) {
    const Ref<Context> types = build.Root().Get("damageTypes"), map = object.Get(flags);
    const auto values = Split(chosen, ',');
    for (std::string_view id : types->Keys()) {
        const Context* type = types->Exists(id);
        const std::string name = type ? TextIn(*type, "dataName") : "";
        if (name.empty() || TextIn(*type, "boostCategory").empty()) continue;
        // Several types can share a "boostCategory". With that as `key`, one chosen category
        // therefore sets the flag of each type in it, whereas a "dataName" picks out types by
        // their own name.
        map->SetItem(name, std::ranges::find(values, TextIn(*type, key)) == values.end() ? 0 : 1);
    }
}

// Copies the values of the prime shift, a charge that makes a ship stronger for a while, from a hull's hidden equipment
// to the hull.
void GenerateHullPrimeshiftData(DefinitionBuild& build) {
    static constexpr std::string_view VALUES[] = {"primeShift_triggerThreshold", "primeShift_chargeRateAtk",
        "primeShift_chargeRateDef", "primeShift_chargeRateTimer", "primeShift_drainRate", "primeShift_drainRateTimer"};
    build.ForObjects({"Hull"}, [&](const std::string&, Context& hull) {
        const std::string equipment = TextIn(hull, "hiddenEquipment");
        // The hull's hidden equipment is a list separated by semicolons. If more than one item has
        // the prime shift among its effects, the values of the last one remain.
        for (std::string_view id : Split(equipment, ';')) {
            const Ref<Context> hidden = id.empty() ? nullptr : build.Root().Exists("objects." + std::string(id));
            if (!hidden || !Contains(TextIn(*hidden, "effects"), "primeShift")) continue;
            const std::string conditionalId = TextIn(hull, "hiddenConditionalEquipment"),
                              faction = TextIn(hull, "faction");
            // For these two factions the hull's conditional equipment gets the same values, and
            // its list of triggered stats gets a link for each. SetupConditionalTriggers has to
            // run earlier, as its row in STEPS covers that list.
            const bool isShared = !conditionalId.empty() && (faction == "RetroSyn" || faction == "Saprophyte");
            const Ref<Context> conditional = isShared ? build.Root().Exists("objects." + conditionalId) : nullptr;
            const Ref<ContextList> stats = conditional ? conditional->Get<ContextList>("triggeredStats") : nullptr;
            for (std::string_view key : VALUES) {
                // A value that the equipment lacks is written as 0, so a hull with a prime shift
                // has all the keys.
                hull.SetItem(key, hidden->GetValueOrElse(key, 0.0f));
                if (conditional) conditional->SetItem(key, hidden->GetValueOrElse(key, 0.0f));
                // Hulls may name the same conditional equipment, so the same link can come up
                // again. "NEW_DISTINCT" keeps it from being listed twice.
                if (stats) stats->SetItem("NEW_DISTINCT", fmt::format(">!/dialog.statsCategories.stats_{}", key));
            }
        }
    });
}

// Goes over the hulls, then the weapons, then all objects, and copies values under the keys that
// the lists of stats read. It runs before SetupDamageTypes adds aliases, so FlagDamageTypes sees
// only the types' own ids here.
void SetupEffectStats(DefinitionBuild& build) {
    build.ForObjects({"Hull"}, [&](const std::string& id, Context& hull) {
        if (const std::string type = TextIn(hull, "passiveDotDamageType"); !type.empty())
            FlagDamageTypes(build, hull, "passiveDotDamage", "dataName", type);
        const std::string effectId = TextIn(hull, "passiveShipDeathEffect");
        if (effectId.empty()) return;
        const Ref<Context> effect = build.Root().Exists("objects." + effectId);
        // An unknown effect is reported, and the hull gets none of the ship death values below,
        // not even "hasShipDeath".
        if (!effect) return build.Report(id, "there is no " + effectId, "passiveShipDeathEffect");
        hull.SetItem("passiveSpawnOnShipDeathRedirect", LinkToDefinition(effectId));
        hull.SetItem("hasShipDeath", 1);
        hull.SetItem("shipDeathDPS", effect->GetValueOrElse("damagePerShot", 0));
        hull.SetItem("shipDeathAOE", effect->GetValueOrElse("aoeSize", 0));
        // The effect names a category and not a single type, so the flags are matched by
        // "boostCategory" here, unlike those for damage over time.
        FlagDamageTypes(build, hull, "shipDeathBoost", "boostCategory", TextIn(*effect, "boostCategory"));
    });
    build.ForObjects({"Weapon", "PersistentWeapon"}, [&](const std::string&, Context& weapon) {
        if (const std::string spawned = TextIn(weapon, "spawnWeaponType"); !spawned.empty())
            weapon.SetItem("subprojectileRedirect", LinkToDefinition(spawned));
        if (const std::string type = TextIn(weapon, "dotEffect_damageType"); !type.empty())
            FlagDamageTypes(build, weapon, "weaponPassiveDotDamage", "dataName", type);
    });
    build.ForObjects({}, [](const std::string&, Context& object) {
        const std::string type = TextIn(object, "spawnNebula_damageType");
        if (type.empty()) return;
        object.SetItem("passiveSpawnNebulaDuration", object.GetValueOrElse("spawnNebula_duration", 0.0f));
        object.SetItem("passiveSpawnNebulaAOERadius", object.GetValueOrElse("spawnNebula_aoeRadius", 0.0f));
        // Only the nebula's own damage type gets an entry, with the damage as its value. This
        // differs from the flags above, where the types that don't match get a 0.
        object.Get("passiveSpawnNebulaDPS")->SetItem(type, object.GetValueOrElse("spawnNebula_dps", 0.0f));
    });
}

void GenerateStatsPopupLists(DefinitionBuild& build) {
    const StatsOverflowData& groups = build.Store().StatOverflowPopupData();
    build.ForObjects({}, [&](const std::string&, Context& object) {
        if (auto items = groups.GetOverflowDataFromContextKeys(object); !items.empty())
            build.Store().AddStatsPopupContextList(object, std::move(items));
    });
    build.ForObjects({"Hull", "Component"}, [&](const std::string&, Context& carrier) {
        const std::string boostId = TextIn(carrier, "carrierBoost_type");
        // A link that is already there, such as one from SetupComponentAbilities, is kept together
        // with its name and description. Only carriers without one are completed from
        // "carrierBoost_type".
        const Context* boost = carrier.Exists("carrierBoostItem") || boostId.empty()
            ? nullptr
            : build.Root().Exists("objects." + boostId);
        if (boost) {
            carrier.SetItem("carrierBoostItem", LinkToDefinition(boostId));
            carrier.SetItem("carrierBoost", TextIn(*boost, "name"));
            carrier.SetItem("carrierBoostDesc", TextIn(*boost, "description"));
        }
        // Tested after the link may have been set above, so carriers completed just now get the
        // stat, too. Both tests ask whether the key exists, not what its value is.
        if (carrier.Exists("carrierBoostItem") && carrier.Exists("statsPopupCarrierField"))
            carrier.Get<ContextStaticStringList>("passiveBoostStats")
                ->SetItem("NEW_DISTINCT", "[/s.stats_carrier_field]");
    });
    // An outpost has no boost of its own here: each hidden piece is asked for its
    // "carrierBoost_type", and the boost found that way must have the key for ablative
    // suppression. One such piece is enough, and further ones add no second entry.
    build.ForObjects({"Outpost"}, [&](const std::string&, Context& bridge) {
        const std::string pieces = TextIn(bridge, "hiddenEquipment");
        for (std::string_view id : Split(pieces, ';')) {
            const std::string effect = build.Root().GetValueOrElse(fmt::format("objects.{}.carrierBoost_type", id), "");
            if (!effect.empty() && build.Root().Exists(fmt::format("objects.{}.statsPopupAblativeSuppression", effect)))
                bridge.Get<ContextStaticStringList>("passiveBoostStats")
                    ->SetItem("NEW_DISTINCT", "[/s.stats_ablative_suppression]");
        }
    });
}

}  // namespace qd
