// Completes the definitions of equipment: what ships and buildings can carry, which ships can carry an item, and what
// the item changes.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Game/Data/DefinitionCreation.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// A missing or empty value gives an empty list, which callers use as the sign that there is
// nothing to do. The parts are copied into strings because `text` ends with this function.
static std::vector<std::string> SplitValue(const Context& object, std::string_view key, char separator = ',') {
    const std::string text = TextIn(object, key);
    std::vector<std::string> parts;
    if (!text.empty())
        for (std::string_view part : Split(text, separator)) parts.emplace_back(part);
    return parts;
}

static void AddOnce(
    Context& object, std::string_view key, std::string_view prefix, const std::vector<std::string>& ids) {
    // Returns before the list is fetched, so an object without ids is left untouched.
    if (ids.empty()) return;
    const Ref<ContextList> list = object.Get<ContextList>(key);
    for (const std::string& id : ids) list->SetItem("NEW_DISTINCT", std::string(prefix) + id);
}

// ---- Abilities: "jumpBoost(3);carrierBoost()" ----

void SetupComponentAbilities(DefinitionBuild& build) {
    // Links to a shared record whose "hasAbility" is 0. It is the default of the ability maps and
    // also what each ability inherits from, so a lookup of an ability that an item lacks can still
    // be answered with 0.
    constexpr std::string_view NONE = ">!/static.defaultAbility";
    build.Root().Get<ContextMapWithDefault>("static.fleetAbilityComp.abilities")->SetItem("_default", NONE);
    build.Root().SetItem("static.defaultAbility.hasAbility", 0);
    // The list comes from the step FillLists, which must have run before. Its ids have to belong
    // to existing objects, because the item is used without a test.
    for (const std::string& id : build.Lists().ShipEquipmentList) {
        const Ref<Context> item = build.Root().Exists("objects." + id);
        const std::string category = TextIn(*item, "category");
        // Upper and lower case count: "jumpBoost" has a capital B, the other two are all lower
        // case. Equipment of other categories gets no abilities.
        if (!Contains(category, "jumpBoost") && !Contains(category, "speedboost")
            && !Contains(category, "carrierboost"))
            continue;
        const std::vector<std::string> effects = SplitValue(*item, "effects", ';');
        const Ref<Context> abilities = effects.empty() ? nullptr : item->Get<ContextMapWithDefault>("abilities");
        for (const std::string& effect : effects) {
            // In "jumpBoost(3)" the bracket is at position 9, so the name is "jumpBoost". The
            // values in brackets aren't read here, and a missing closing bracket isn't noticed.
            const size_t bracket = effect.find('(');
            if (bracket == std::string::npos) {
                build.Report(id, "'" + effect + "' isn't of the form NAME(VALUES)", "effects");
                continue;
            }
            const std::string name = effect.substr(0, bracket);
            const Ref<Context> ability = abilities->Get(name);
            ability->SetItem("hasAbility", 1);
            // The ability's own 1 for "hasAbility" takes precedence over the 0 of the record that
            // it inherits from.
            ability->SetItem("_inherits", NONE);
            if (name != "carrierBoost") continue;
            const std::string boostId = TextIn(*item, "carrierBoost_type");
            const Ref<Context> boost = build.Root().Exists("objects." + boostId);
            // Only the boost's details are left out in this case. The ability itself has already
            // been marked as present.
            if (!boost) {
                build.Report(id, "there is no " + boostId, "carrierBoost_type");
                continue;
            }
            const int range = item->GetValueOrElse("carrierBoost_rangeMax", 0);
            item->SetItem("carrierBoost", TextIn(*boost, "name"));
            item->SetItem("carrierBoostDesc", TextIn(*boost, "description"));
            // The item's own range wins unless it is 0 or missing. With 0 on the item and 500 on
            // the boost the result is 500, with 300 on the item it is 300.
            item->SetItem("carrierBoostRange", range != 0 ? range : boost->GetValueOrElse("carrierBoost_rangeMax", 0));
            // GenerateEquipRestrictions and GenerateStatsPopupLists look for this link, so they
            // have to run later.
            item->SetItem("carrierBoostItem", LinkToDefinition(boostId));
        }
        if (abilities) abilities->SetItem("_default", NONE);
    }
}

void ProcessEffects(DefinitionBuild& build) {
    for (const std::string& id : build.Lists().ShipEquipmentList) {
        const Ref<Context> item = build.Root().Exists("objects." + id);
        const std::string spawned = TextIn(*item, "deathEffect_spawnOnShipDeath");
        // An object to spawn that doesn't exist is passed over without a report, and the item then
        // gets no link.
        if (!spawned.empty() && Contains(TextIn(*item, "specialCategory"), "reactor")
            && build.Root().Exists("objects." + spawned))
            item->SetItem("deathEffect_spawnOnShipDeathType", LinkToDefinition(spawned));
    }
}

// ---- Bonuses that grow with each ship ----

void SetupStackingBonuses(DefinitionBuild& build) {
    build.ForObjects({}, [&](const std::string& id, Context& object) {
        const std::vector<std::string> bonuses = SplitValue(object, "stackingBonusType");
        if (bonuses.empty()) return;
        const Ref<ContextList> list = object.Get<ContextList>("stackingBonuses");
        const Ref<Context> counts = object.Get("stackingBonusCounts");
        // Counts the names as written, repeats included. For "A,A,B" it is 3, the list gets three
        // links, and the counts are 2 for A and 1 for B. An unknown name is still part of this
        // number but appears neither in the list nor in the counts.
        object.SetItem("stackingBonusCount", static_cast<int>(bonuses.size()));
        for (const std::string& bonusId : bonuses) {
            const Ref<Context> bonus = build.Root().Exists("objects." + bonusId);
            if (!bonus) {
                build.Report(id, "there is no " + bonusId, "stackingBonusType");
                continue;
            }
            // "NEW" and not "NEW_DISTINCT", as a bonus that is named twice has to be listed twice.
            list->SetItem("NEW", LinkToDefinition(bonusId));
            counts->SetItem(bonusId, counts->GetValueOrElse(bonusId, 0) + 1);
            const std::string stat = TextIn(*bonus, "bonusPassiveBoostStat");
            if (TextIn(object, "tag") == "Hull" && !stat.empty())
                object.Get<ContextStaticStringList>("passiveBoostStats")->SetItem("NEW_DISTINCT", stat);
        }
    });
    build.ForObjects({"StackingBonus"}, [](const std::string&, Context& bonus) {
        // Either effect may be missing, and then its link is left out. Whether the named effect
        // exists isn't checked here.
        for (const auto& [from, to] : {std::pair("bonusEffectType", "bonusEffectRedirect"),
                 std::pair("fullStackBonusType", "fullStackBonusRedirect")})
            if (const std::string effect = TextIn(bonus, from); !effect.empty())
                bonus.SetItem(to, LinkToDefinition(effect));
    });
}

// ---- Slots: "LB_01,LB_02,AM_01" ----

void GenerateSlotCounts(DefinitionBuild& build) {
    build.ForObjects({}, [&](const std::string& id, Context& object) {
        const bool isHull = TextIn(object, "tag") == "Hull";
        if (!isHull && !IsModuleTag(TextIn(object, "tag"))) return;
        if (isHull) {
            // Written before SetupHiddenEquipment gets the hull. In the other order these lines
            // would overwrite anything that it sets under the same keys. The maximum of -1 lies
            // below the minimum of 0, so the range starts out empty.
            object.SetItem("turretRangeModifier", 1.0f);
            object.SetItem("passiveForceRangeMin", 0);
            object.SetItem("passiveForceRangeMax", -1);
        }
        SetupHiddenEquipment(build, object, isHull);
        const std::vector<std::string> slots = SplitValue(object, "slots");
        // Without slots there is no map, and the object gets no "slotCounts" rather than an empty
        // one.
        const Ref<Context> counts = slots.empty() ? nullptr : Ref<Context>(New<ContextMap>());
        // Modules start with true, which skips the search for a turret: only hulls get a
        // "turretArc".
        bool hasTurret = !isHull;
        for (const std::string& slot : slots) {
            if (slot.size() != 5) {
                build.Report(id, "'" + slot + "' isn't a slot of five characters", "slots");
                continue;
            }
            // The first two characters are the type. "LB_01,LB_02,AM_01" gives 2 for LB and 1 for
            // AM.
            const std::string type = slot.substr(0, 2);
            counts->SetItem(type, counts->GetValueOrElse(type, 0) + 1);
            // The first slot whose type names a "TurretInfo" object decides the arc for the whole
            // hull, and later slots are only counted.
            const Ref<Context> turret = hasTurret ? nullptr : build.Root().Exists("objects." + type);
            if (!turret || TextIn(*turret, "tag") != "TurretInfo") continue;
            const std::string arc = TextIn(*turret, "arc");
            // A direction other than 0 doubles the text: an arc of "90" becomes "90+90".
            object.SetItem("turretArc", turret->GetValueOrElse("direction", 0) == 0 ? arc : arc + "+" + arc);
            hasTurret = true;
        }
        if (counts) object.SetItem("slotCounts", counts);
    });
}

// ---- Which ships may carry an item ----

void GenerateEquipRestrictions(DefinitionBuild& build) {
    // Each key holds ids separated by commas. The prefix turns an id into a link to the part of
    // the tree where that kind of id is defined.
    static constexpr std::pair<std::string_view, std::string_view> KEYS[] = {
        {"equipHullCategoryRestriction", ">!/categories."}, {"equipHullTypeRestriction", ">!/objects."},
        {"equipFactionRestriction", ">!/factions."}, {"equipRoleRestriction", ">!/roles."},
        {"equipTierRestriction", ">!/tiers."}};
    static constexpr std::pair<std::string_view, std::pair<std::string_view, std::string_view>> KINDS[] = {
        {"DamageType", {"damageAllocation_damageTypeRestriction", ">!/damageTypes."}},
        {"WeaponType", {"damageAllocation_weaponTypeRestriction", ">!/weaponTypes."}},
        {"Faction", {"damageAllocation_factionRestriction", ">!/factions."}}};
    build.ForObjects({}, [](const std::string&, Context& object) {
        for (const auto& [key, prefix] : KEYS) {
            const std::vector<std::string> ids = SplitValue(object, key);
            AddOnce(object, "equipRestrictionType", prefix, ids);
            // What limits an item also limits the blueprint that unlocks it. The write goes
            // through the link "creatorType" to the blueprint itself, so LinkCreators must have
            // run.
            if (object.GetValueOrElse("creatorType.tag", "") == "Blueprint")
                AddOnce(*object.Exists("creatorType"), "equipRestrictionType", prefix, ids);
        }
        // Hulls can share a boost, so the same restrictions may be worked out again for each of
        // them. AddOnce keeps the boost's lists free of repeats.
        const Ref<Context> boost = TextIn(object, "tag") == "Hull" ? object.Exists("carrierBoostItem") : nullptr;
        if (!boost) return;
        // Each restriction is a text with colons. It begins with a kind, such as "DamageType", and the values follow.
        for (const std::string& restriction : SplitValue(*boost, "damageAllocation_restriction")) {
            // For "DamageType:a:b" the first part selects the row in KINDS, and the links
            // ">!/damageTypes.a" and ">!/damageTypes.b" go to
            // "damageAllocation_damageTypeRestriction". A kind that isn't in KINDS is skipped
            // without a report.
            std::vector<std::string> values;
            for (std::string_view value : Split(restriction, ':')) values.emplace_back(value);
            const auto kind = std::ranges::find(KINDS, values[0], [](const auto& row) { return row.first; });
            // Takes the kind away so that only ids are left for AddOnce. The iterator `kind`
            // points into KINDS and stays valid.
            values.erase(values.begin());
            if (kind != std::end(KINDS)) AddOnce(*boost, kind->second.first, kind->second.second, values);
        }
    });
}

// ---- Modifiers and damage ----

void SetupModifiers(DefinitionBuild& build) {
    build.ForObjects({"Component", "PersistentComponent"}, [&](const std::string&, Context& item) {
        const std::vector<std::string> ids = SplitValue(item, "modifiers");
        AddOnce(item, "modifiersArray", ">!/objects.", ids);
        // Only a single modifier can provide the bonus. With two or more the item keeps its list
        // but gets no "modifierBonus".
        const std::string bonus = ids.size() == 1 ? build.Root().GetValueOrElse("objects." + ids[0] + ".operator", "")
                                                  : "";
        if (!bonus.empty()) item.SetItem("modifierBonus", LinkToDefinition(bonus));
    });
}

// Lets a damage type be found by its "dataName" and its "boostCategory", too, and not only by its id. Also writes how
// much of each type of damage a shield or a phase screen stops.
void SetupDamageTypes(DefinitionBuild& build) {
    const Ref<Context> types = build.Root().Get("damageTypes"), matrix = build.Root().Get("damage.matrix");
    // The ids are copied because the loop below adds aliases to the same container. An alias must
    // not be treated as a type of its own, nor count as an id in the check for clashes.
    std::vector<std::string> ids, names;
    for (std::string_view id : types->Keys()) ids.emplace_back(id);
    for (const std::string& id : ids) {
        const std::string name = types->GetValueOrElse(id + ".dataName", ""),
                          category = types->GetValueOrElse(id + ".boostCategory", "");
        if (name.empty()) continue;
        names.push_back(name);
        const auto addAlias = [&](const std::string& alias) {
            // A name that is also an id is reported and not written, as the link would replace
            // that type's definition. Aliases don't join `ids`, so a category that two types share
            // isn't reported.
            if (std::ranges::find(ids, alias) == ids.end()) types->SetItem(alias, ">!/damageTypes." + id);
            else build.Report(id, "its name '" + alias + "' is the id of a damage type");
        };
        addAlias(name);
        if (!category.empty() && category != name) addAlias(category);
    }
    build.ForObjects({}, [&](const std::string& id, Context& item) {
        const std::vector<std::string> slots = SplitValue(item, "equipSlotRestriction");
        const auto fits = [&](std::initializer_list<std::string_view> types) {
            return std::ranges::find_first_of(slots, types) != slots.end();
        };
        // The slots decide the kind, and an item that fits both groups counts as a shield. A
        // shield also needs a category, while a screen does without one.
        const bool isShield = fits({"HI", "PI", "DE", "WA"}), isScreen = !isShield && fits({"KO", "PK", "EX", "CL"});
        const std::string category = TextIn(item, "shield_category");
        if (!isScreen && (!isShield || category.empty())) return;
        for (const std::string& name : names) {
            const Context* row = matrix->Exists(name);
            if (!row) continue;
            float value = 0;
            if (isShield) {
                // A category that is missing from the row is skipped silently, but one that is
                // there without being a number is a mistake.
                if (!row->GetRawValue(category)) continue;
                if (!row->TryGetValue(category, value)) {
                    build.Report(id, fmt::format("the damage of {} to {} isn't a number", name, category));
                    continue;
                }
            } else {
                // The category of a shield says which value in the row counts. A phase screen has no category, so the
                // last value that isn't 0 counts.
                for (std::string_view key : row->Keys())
                    if (float found = 0; row->TryGetValue(key, found) && found != 0) value = found;
                // For a screen 0 means that no value was found, so no entry is written. A shield's
                // 0 is a real value and gives an entry of 1.
                if (value == 0) continue;
            }
            // The matrix has the share of damage that gets through, and the item stores the rest:
            // 0.25 becomes 0.75, and 1 becomes 0. A value above 1 gives a negative result, such as
            // -0.5 for 1.5.
            item.Get(isShield ? "shieldDamageModifiers" : "screenDamageModifiers")->SetItem(name, 1 - value);
        }
    });
}

void BindBoostDamage(DefinitionBuild& build) {
    build.ForObjects({}, [](const std::string&, Context& object) {
        // Objects of another class give a null pointer here and are skipped, even if they have a
        // damage matrix.
        const auto* boost = dynamic_cast<const ObjectContext*>(&object);
        const Context* matrix = boost && boost->Is("BoostComponentObjectContext")
            ? object.Exists("weaponBoost_damageMatrix")
            : nullptr;
        // Both reads share this variable, but it is used only right after a read that succeeded,
        // so the first value can't slip into the second key.
        float value = 0;
        if (matrix && matrix->TryGetValue("strikers_diffBase", value))
            object.SetItem("passiveSquadronDamageBoost", value);
        if (matrix && matrix->TryGetValue("drones_diffBase", value)) object.SetItem("passiveDroneDamageBoost", value);
    });
}

// ---- Permanent items, and the tokens that represent them ----

void LinkReplacements(DefinitionBuild& build) {
    // Only the first entry for a product is kept. Consumables without a product end up under an
    // empty key, which is never looked up, because items without a replacement are left out below.
    std::map<std::string, std::string> sellers;  // for each product, the first consumable that gives it
    build.ForObjects(
        {"Consumable"}, [&](const std::string& id, Context& token) { sellers.emplace(TextIn(token, "product"), id); });
    build.ForObjects({"PersistentComponent", "PersistentWeapon"}, [&](const std::string& id, Context& item) {
        const std::string replacement = TextIn(item, "persistentReplacement");
        if (item.GetValueOrElse("isPersistent", 0) != 0 || replacement.empty()) return;
        if (!build.Root().Exists("objects." + replacement))
            return build.Report(id, "there is no " + replacement, "persistentReplacement");
        item.SetItem("persistentItemReplacementRedirect", LinkToDefinition(replacement));
        // If item A is replaced by P and consumable C sells P, then A links to P and C links back
        // to A. When several items have the same replacement, the link set last remains on C.
        if (const auto seller = sellers.find(replacement); seller != sellers.end())
            build.Root().SetItem("objects." + seller->second + ".replacedPersistentItemRedirect", LinkToDefinition(id));
    });
    // Uses "invCategory" and "finalItemType", so this step has to come after FindFinalItems and
    // SetupCategoryPaths.
    build.ForObjects({"Consumable"}, [](const std::string& id, Context& token) {
        const std::string category = TextIn(token, "invCategory");
        const bool standsForOne = category == "TokenHull" || category == "Persistent_Hull" || category == "TokenModule"
            || category == "Persistent_Module";
        // Goes through the link to the final item, so "tokenRedirect" is written there and not on
        // the token. If several tokens lead to one item, the last one visited remains.
        if (Context* item = standsForOne ? token.Exists("finalItemType") : nullptr)
            item->SetItem("tokenRedirect", LinkToDefinition(id));
    });
}

}  // namespace qd
