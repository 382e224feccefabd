// Rules for those who write definitions. Each rule checks definitions with certain tags, and returns an error text, or
// an empty one.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Game/Data/DefinitionCreation.h"
#include "Lib/Core/Utils/NumberText.h"

namespace qd {

// Checks the definitions in the data tree against each other and reports what doesn't fit.
// CheckDefinitions wraps each object with its id and tag in an ObjectToCheck and passes it to
// every rule in CHECKS. A rule returns at its first mistake, or returns an empty text if it
// doesn't apply, so an object gets at most one report per rule. Two further rules look across all
// objects and report by themselves. Other objects are looked up from Context::Root(), so the
// definitions must be in the tree before the checks run. ObjectToCheck only holds references and
// must not outlive the call.
struct ObjectToCheck {
    const std::string& Id;
    const std::string& Tag;
    const Context& Object;

    // The key may be a path into nested objects, such as "finalItemType.dependsOn".
    std::string Text(std::string_view key, std::string_view orElse = {}) const {
        return Object.GetValueOrElse(key, orElse);
    }

    // A missing number reads as 0 unless the caller passes something else, so a test such as "< 1"
    // catches missing and zero values alike.
    int Int(std::string_view key, int orElse = 0) const { return Object.GetValueOrElse(key, orElse); }

    bool Is(std::initializer_list<std::string_view> tags) const { return std::ranges::find(tags, Tag) != tags.end(); }
};

// Gives null if there is no such object. The id may go on into the object:
// CheckTimeTokenConditions passes a token's id followed by ".conditions".
static Context* FindObject(std::string_view id) { return Context::Root().Exists("objects." + std::string(id)); }

// An unknown id gives an empty tag, so a comparison with a tag such as "Recipe" fails for a
// missing object just as for one of another kind.
static std::string TagOf(const std::string& id) {
    const Context* object = FindObject(id);
    return object ? TextIn(*object, "tag") : "";
}

// Returns the first piece that isGood rejects, or nothing if all pass. Empty pieces are skipped,
// so an empty or missing list is no mistake.
static std::optional<std::string> FindBad(const std::string& text, char separator, auto isGood) {
    for (std::string_view piece : Split(text, separator))
        if (!piece.empty() && !isGood(std::string(piece))) return std::string(piece);
    return {};
}

static std::string CheckTag(const ObjectToCheck& it) {
    // Ids that may lack a tag. Defaults.cpp creates some of them itself, such as
    // "objects.emptyTarget", which gets nothing but an 'id'.
    static constexpr std::string_view WITHOUT[] = {
        "Fleet", "EmptyCost", "emptyTarget", "Shield01", "DefShield", "dialog"};
    return it.Tag.empty() && std::ranges::find(WITHOUT, it.Id) == std::end(WITHOUT) ? "it has no 'tag'" : "";
}

static std::string CheckBlueprint(const ObjectToCheck& it) {
    if (!it.Is({"Blueprint"})) return {};
    // "Unobtainium" anywhere in either list excuses a blueprint from having pieces, but not from
    // the rule about 'Time' below.
    const bool isHidden = Contains(it.Text("finalItemType.dependsOn"), "Unobtainium")
        || Contains(it.Text("dependsOn"), "Unobtainium");
    if (it.Int("pieces") < 1 && !isHidden) return "it has no 'pieces'";
    const bool lasts = it.Text("completedItem.tag").starts_with("Persistent") || it.Int("isPersistent") == 1;
    return !lasts && it.Int("cost.Time") < 1 ? "its cost has no 'Time': the first piece would give it for free" : "";
}

static std::string CheckRecipes(const ObjectToCheck& it) {
    if (it.Is({"Recipe"}) && it.Text("product").empty()) return "it has no 'product'";
    // This must follow the test for an empty 'product', or the message would end without a name.
    if (it.Is({"Recipe"}) && !it.Object.Exists("productType")) return "there is no product " + it.Text("product");
    // Applies to objects of any tag, not only to recipes.
    const auto bad = FindBad(
        it.Text("discoverRecipes"), ',', [](const std::string& id) { return TagOf(id) == "Recipe"; });
    return bad ? "'discoverRecipes' names " + *bad + ", which is no recipe" : "";
}

static std::string CheckDependencies(const ObjectToCheck& it) {
    // Unlike the other lists, this one holds full paths from the root of the tree, not ids under
    // "objects".
    const auto bad = FindBad(
        it.Text("dependsOn"), ',', [](const std::string& path) { return Context::Root().Exists(path) != nullptr; });
    return bad ? "it depends on " + *bad + ", which isn't defined" : "";
}

static std::string CheckTimeToken(const ObjectToCheck& it) {
    static constexpr std::string_view QUEUES[] = {
        "build", "concomp", "conship", "craft", "repairfleet", "repair", "research", "upgrade", "refitship"};
    // A token without a 'queue' fails too, since the empty text isn't in the list.
    return it.Is({"TimeToken"}) && std::ranges::find(QUEUES, it.Text("queue")) == std::end(QUEUES)
        ? "there is no queue '" + it.Text("queue") + "'"
        : "";
}

static std::string CheckModuleUpgrade(const ObjectToCheck& it) {
    if (!IsModuleTag(it.Tag)) return {};
    if (it.Int("fleets") > 7) return "it has more than 7 'fleets', for which dialogs have no room";
    // The last level of a module leads to no other, so there is nothing to compare.
    const Context* next = it.Object.Exists("upgradesTo");
    if (!next) return {};
    const auto nextInt = [&](std::string_view key) { return next->GetValueOrElse(key, 0); };
    // Compares addresses, so it sees when the path leads back to the same object. Without it, the
    // level rule would report this confusingly, as "its level is 3, but 3 follows".
    if (next == &it.Object) return "it upgrades to itself";
    if (TextIn(*next, "tag") != it.Tag) return fmt::format("a {} upgrades to a {}", it.Tag, TextIn(*next, "tag"));
    if (nextInt("level") != it.Int("level") + 1)
        return fmt::format("its level is {}, but {} follows", it.Int("level"), nextInt("level"));
    // Equal values fail, and so do two missing ones, as 0 >= 0. The 'xp' must rise with each
    // level.
    if (it.Object.GetValueOrElse("xp", int64_t{0}) >= next->GetValueOrElse("xp", int64_t{0}))
        return "what it upgrades to doesn't give more 'xp'";
    const std::string nextSlots = TextIn(*next, "slots");
    // The commas on both sides make whole names match: ",A1," isn't found in ",A10,B,". The next
    // level may add slots or list them in another order, but may not lose one.
    if (const auto lost = FindBad(it.Text("slots"), ',',
            [&](const std::string& slot) { return Contains("," + nextSlots + ",", "," + slot + ","); }))
        return "what it upgrades to lacks the slot " + *lost;
    if (TextIn(*next, "gridSize") != it.Text("gridSize")) return "what it upgrades to has another 'gridSize'";
    return nextInt("fleets") < it.Int("fleets") ? "what it upgrades to has fewer 'fleets'" : "";
}

static std::string CheckModuleRequirement(const ObjectToCheck& it) {
    const std::string required = it.Text("baseModuleRequirement", "NONE");
    // A missing value, "NONE" and an empty text all mean that no module is required.
    if (required == "NONE" || required.empty()) return {};
    if (!it.Is({"PersistentWeapon", "PersistentComponent"}))
        return it.Int("isPersistent") == 1 ? "" : "only what lasts may have a 'baseModuleRequirement'";
    const auto bad = FindBad(required, ',', [](const std::string& id) { return IsModuleTag(TagOf(id)); });
    return bad ? "'baseModuleRequirement' names " + *bad + ", which is no module" : "";
}

static std::string CheckCategories(const ObjectToCheck& it) {
    if (it.Is({"MysteryBox"}) && it.Int("max") < 1) return "'max' must be at least 1";
    const auto bad = FindBad(it.Text("boostCategoryType"), ',', [](const std::string& id) {
        // The cast gives null both for a missing type and for an object of another class, so
        // either counts as bad.
        const auto* type = dynamic_cast<const ObjectContext*>(Context::Root().Exists("damageTypes." + id));
        return type && type->Is("DamageCategoryTypeObjectContext");
    });
    if (bad) return "there is no damage category type " + *bad;
    const std::string group = it.Text("researchGroup"), trigger = it.Text("conditionalTrigger");
    // Only what takes time to research needs an existing category. Blueprints and definitions
    // without 'cost.Time' may have any 'researchGroup'.
    const bool isResearched = !it.Is({"Blueprint"}) && !group.empty() && it.Int("cost.Time") > 0;
    if (isResearched && !Context::Root().Exists("researchCategories." + group))
        return "there is no research category " + group;
    return !trigger.empty() && !Context::Root().Exists("conditionalTriggers." + trigger)
        ? "there is no conditional trigger " + trigger
        : "";
}

// If a definition names a condition in "conditionalTrigger", the condition must switch on at least one stat.
static std::string CheckTriggeredStats(const ObjectToCheck& it) {
    const std::string trigger = it.Text("conditionalTrigger");
    // CheckCategories reports a condition that doesn't exist, so it is passed over here and gives
    // one text, not two.
    if (trigger.empty() || !Context::Root().Exists("conditionalTriggers." + trigger)) return {};
    if (!it.Object.Exists("conditionalTriggerRedirect"))
        return "'conditionalTriggerRedirect' can't be made of its values";
    return !it.Object.Exists("triggeredStats") && it.Int("onlyStackingTrigger") != 1
        ? "the condition " + trigger + " switches on no stat"
        : "";
}

// If one ship launches another in a battle, the new ship must wait for some time before it acts. Without this delay, it
// would never act.
static std::string CheckSpawnDelay(const ObjectToCheck& it) {
    constexpr std::string_view IDLE = "playerSpawnEffect_spawnIdle";
    if (!it.Object.Exists("passivePlayerSpawnRedirect")) return {};
    // The object's own delay counts first, then those of its hidden equipment. Once a delay is
    // above 0, the remaining ids are skipped. With an own delay of 0 and the list "A;B", where A
    // has no delay and B has 1.5, the result is 1.5. Ids that don't exist are skipped here, since
    // CheckHiddenEquipment reports them.
    float idle = it.Object.GetValueOrElse(IDLE, 0.0f);
    for (std::string_view key : {"hiddenConditionalEquipment", "hiddenEquipment"})
        for (std::string_view id : Split(it.Object.GetValueOrElse(key, ""), ';'))
            if (const Context* hidden = idle > 0 || id.empty() ? nullptr : FindObject(std::string(id)))
                idle = hidden->GetValueOrElse(IDLE, idle);
    return idle <= 0 ? "'playerSpawnEffect_spawnIdle' must be more than 0" : "";
}

// Checks that the definition of a bonus spawner has an entry for every level of the base's bridge, on which its bonuses
// depend.
static std::string CheckBonusSpawner(const ObjectToCheck& it) {
    // For objects with other tags this stays null, and the loop below doesn't run.
    const Context* spawner = it.Is({"BonusNodeSpawner"}) ? Context::Root().Exists("bonusNodeSpawners." + it.Id)
                                                         : nullptr;
    // The bridges are numbered from "MOD_REB_POP_01" without gaps, and the first missing number
    // ends the loop. The keys are made from the bridge's 'level', not from its number: a bridge of
    // level 5 needs 'nodes5' and 'moduleDist5'.
    for (int number = 1; spawner; ++number) {
        const std::string id = fmt::format("MOD_REB_POP_{:02}", number);
        const Context* bridge = FindObject(id);
        if (!bridge) break;
        // Here -1 stands for a missing level, so that level 0 remains valid.
        const int level = bridge->GetValueOrElse("level", -1);
        if (level == -1) return "the bridge " + id + " has no 'level'";
        for (std::string_view key : {"nodes", "moduleDist"})
            if (TextIn(*spawner, fmt::format("{}{}", key, level)).empty())
                return fmt::format("it has no '{}{}' for the bridge {}", key, level, id);
    }
    return {};
}

static std::string CheckHiddenEquipment(const ObjectToCheck& it) {
    for (std::string_view key : {"hiddenEquipment", "hiddenConditionalEquipment"}) {
        // These lists are separated by semicolons, where 'dependsOn' and 'slots' use commas.
        const auto bad = FindBad(it.Text(key), ';', [](const std::string& id) { return FindObject(id) != nullptr; });
        if (bad) return fmt::format("'{}' names {}, which isn't defined", key, *bad);
    }
    const std::string effect = it.Text("stackingEffect");
    if (effect.empty()) return {};
    const Context* bonus = FindObject(effect);
    if (!bonus) return "there is no " + effect;
    if (TextIn(*bonus, "category") != "stackBonus") return effect + " isn't of the category stackBonus";
    return {};
}

static std::string CheckFragment(const ObjectToCheck& it) {
    return it.Is({"Consumable"}) && IsFragment(it.Object) && !it.Text("product").empty()
        ? "a fragment may not have a 'product'"
        : "";
}

static std::string CheckReplacement(const ObjectToCheck& it) {
    const std::string replacement = it.Text("persistentReplacement");
    // Only lasting components and weapons need a replacement, unless their race is "Federation"; a
    // missing race doesn't excuse them. Other objects may name one, and it is then checked in the
    // same way.
    if (replacement.empty())
        return it.Is({"PersistentComponent", "PersistentWeapon"}) && it.Text("race") != "Federation"
            ? "it has no 'persistentReplacement'"
            : "";
    const Context* next = FindObject(replacement);
    if (!next) return "there is no " + replacement + " to replace it";
    // The default of 1 lets a replacement pass if it doesn't state 'isPersistent' at all.
    return next->GetValueOrElse("isPersistent", 1) != 1 ? replacement + ", which replaces it, has 'isPersistent' 0"
                                                        : "";
}

// ---- Rules for all definitions together ----

static void CheckTimeTokenConditions(DefinitionBuild& build) {
    for (const std::string& token : build.Lists().TimeTokens) {
        std::vector<std::pair<std::string, std::string>> conditions;  // a key, and the values that it may have
        if (const Context* groups = FindObject(token + ".conditions"))
            for (std::string_view name : groups->Keys()) {
                const Context& group = *groups->Exists(name);
                for (std::string_view key : group.Keys()) conditions.emplace_back(key, "," + TextIn(group, key) + ",");
            }
        bool isUsable = conditions.empty();
        build.ForObjects({}, [&](const std::string&, Context& object) {
            // The values are compared with commas around them: for the condition "1,2", an
            // object's 2 is sought as ",2," in ",1,2,", while 12 isn't found. Once one object
            // fits, the others are no longer compared.
            isUsable = isUsable || std::ranges::all_of(conditions, [&](const auto& row) {
                return Contains(row.second, "," + TextIn(object, row.first) + ",");
            });
        });
        if (!isUsable) build.Report(token, "no item meets its conditions", "conditions");
    }
}

static void CheckStorage(DefinitionBuild& build) {
    // Sums are kept as doubles so that they can go beyond INT32_MAX and be reported, where an int
    // would overflow.
    std::map<std::string, double> totals;
    build.ForObjects({}, [&](const std::string&, Context& module) {
        const std::string types = TextIn(module, "globalStorageType");
        // Modules that upgrade further are left out, so a chain of levels counts once, with its
        // last level.
        if (!IsModuleTag(TextIn(module, "tag")) || module.GetRawValue("upgradesTo") || types.empty()) return;
        const double count = module.GetValueOrElse("maxMax", 0);
        // Each type in the list gets the full amount. Four modules that store 1000 of "Ore,Zyn"
        // add 4000 to both.
        for (std::string_view type : Split(types, ','))
            totals[std::string(type)] += count * module.GetValueOrElse("globalStorage", 0);
        totals["Amber"] += count * module.GetValueOrElse("globalAmberStorage", 0);
    });
    // The largest total that passes is 1431655765: times 1.5 it is 2147483647.5, which is rounded
    // down to exactly INT32_MAX.
    for (const auto& [type, total] : totals)  // a bonus can raise the storage by up to 50%
        if (std::floor(total * 1.5) > INT32_MAX)
            build.Report(
                type, fmt::format("a base may store {:.0f}, more than the game can count with the best bonus", total));
}

void CheckDefinitions(DefinitionBuild& build) {
    // A new rule only runs once it is in this list. Every rule gets every object, so it must
    // itself return an empty text for those that it isn't meant for.
    static constexpr std::string (*CHECKS[])(const ObjectToCheck& it) = {CheckTag, CheckBlueprint, CheckRecipes,
        CheckDependencies, CheckTimeToken, CheckModuleUpgrade, CheckModuleRequirement, CheckCategories,
        CheckTriggeredStats, CheckSpawnDelay, CheckBonusSpawner, CheckHiddenEquipment, CheckFragment, CheckReplacement};
    build.ForObjects({}, [&](const std::string& id, Context& object) {
        // Kept in a variable because ObjectToCheck refers to the tag while the rules run.
        const std::string tag = TextIn(object, "tag");
        for (const auto check : CHECKS)
            if (const std::string problem = check({id, tag, object}); !problem.empty()) build.Report(id, problem);
    });
    // The client shows these fleets in place of fleets that it doesn't know.
    for (std::string_view fleet : {"FleetIVRA03", "FleetIRSEC03"})
        if (!FindObject(fleet)) build.Report(fleet, "the game needs it for fleets that it doesn't know");
    CheckTimeTokenConditions(build);
    CheckStorage(build);
}

}  // namespace qd
