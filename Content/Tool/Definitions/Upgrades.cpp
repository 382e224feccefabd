// Links each hull and module to the one into which it can be upgraded, and to the items that the upgrade needs.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Game/Data/DefinitionCreation.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

// The list gets the record while it is still empty, and the caller fills it through the returned
// reference. A hull's record is later read as entry 0 of its list, "upgradeInfo.0".
static Ref<Context> AddUpgrade(DefinitionBuild& build, std::string_view list) {
    const auto record = New<ObjectContext>("ShipUpgradeObjectContext");
    build.Root().Get<ContextList>(fmt::format("shipUpgrades.{}", list))->SetItem("NEW", record);
    return record;
}

// A token turns one hull into the next; a recipe makes the token, and research or a blueprint unlocks the recipe.
void SetupShipUpgrades(DefinitionBuild& build) {
    // For each hull and the next one, the first token that turns the one into the other.
    std::map<std::pair<std::string, std::string>, std::string> tokens;
    build.ForObjects({"Consumable"}, [&](const std::string& id, Context& token) {
        if (TextIn(token, "invCategory") == "Upgrade")
            tokens.emplace(std::pair(TextIn(token, "part1Type.type"), TextIn(token, "finalItemType.type")), id);
    });
    std::map<std::string, std::vector<std::string>> recipes;  // the ids of recipes, by the item that they make
    for (const std::string& id : build.Lists().RecipeList)
        recipes[build.Root().GetValueOrElse("objects." + id + ".productType.type", "")].push_back(id);

    const Ref<Context> none = AddUpgrade(build, "NOUPGRADE");
    for (std::string_view key : {"hasUpgrade", "hasUpgradeRecipe", "hasUpgradeResearch"}) none->SetItem(key, 0);
    build.ForObjects({"Hull"}, [&](const std::string& id, Context& hull) {
        const std::string next = TextIn(hull, "upgradeTo");
        // A hull that names a next one but has no token for exactly this pair gets no upgradeInfo,
        // so GenerateHullMarkLookup ends its line there.
        const auto token = tokens.find({id, next});
        if (next.empty() || token == tokens.end()) return;
        const Ref<Context> upgrade = AddUpgrade(build, id);
        upgrade->SetItem("hasUpgrade", 1);
        upgrade->SetItem("upgradesFrom", LinkToDefinition(id));
        upgrade->SetItem("upgradesTo", LinkToDefinition(next));
        upgrade->SetItem("tokenType", LinkToDefinition(token->second));
        hull.SetItem("upgradeInfo", ">!/shipUpgrades." + id);
        const auto made = recipes.find(token->second);
        // The record is filled step by step. A hull whose token has no recipe keeps the links to
        // the hulls and the token, but gets neither of the flags for recipe and research.
        if (made == recipes.end()) return;
        upgrade->SetItem("hasUpgradeRecipe", 1);
        // The first recipe in the order of RecipeList is the main one, and only its creator
        // decides about the research. The others follow from index 1 in otherRecipeTypes.
        upgrade->SetItem("recipeType", LinkToDefinition(made->second[0]));
        if (const Context* creator = build.Root().Exists("objects." + made->second[0] + ".creatorType")) {
            upgrade->SetItem("hasUpgradeResearch", 1);
            upgrade->SetItem("upgradeResearchType", LinkToDefinition(TextIn(*creator, "type")));
        }
        if (made->second.size() == 1) return;
        const Ref<ContextList> others = upgrade->Get<ContextList>("otherRecipeTypes");
        for (size_t i = 1; i < made->second.size(); ++i) others->SetItem("NEW", LinkToDefinition(made->second[i]));
    });
}

// Returns the common part of the names of all versions of a hull: "HUL_REB_CRU" for "HUL_REB_CRU_01".
static std::string_view HullFamilyOf(std::string_view core) {
    // In "HUL_REB_CRU_01" the last character that is no digit is the "_" at 11, so the first 11
    // characters remain. A name without digits at its end, or without "_" right before them, is
    // returned whole.
    const size_t end = core.find_last_not_of("0123456789");
    return end != core.npos && end > 0 && end + 1 < core.size() && core[end] == '_' ? core.substr(0, end) : core;
}

// Follows the records that SetupShipUpgrades makes, so it has to run after it; without them each
// list would hold only the first hull.
void GenerateHullMarkLookup(DefinitionBuild& build) {
    build.ForObjects({"Hull"}, [&](const std::string& id, Context& hull) {
        const std::string named = TextIn(hull, "coreHullRef"), core = named.empty() ? id : named;
        hull.SetItem("mark1Type", LinkToDefinition(core));
        if (TextIn(hull, "uiCategory").empty()) hull.SetItem("uiCategory", HullFamilyOf(core));
        std::vector<std::string>& marks = build.Lists().HullMarkLookupDictionary[core];
        // The first hull met of a family fills the list for all. As the core is added before it is
        // looked up, a missing core is reported once, not for each hull that refers to it.
        if (!marks.empty()) return;
        marks.push_back(core);
        Ref<Context> at = build.Root().Exists("objects." + core);
        if (!at) return build.Report(id, "the first hull of its family isn't defined: " + core, "coreHullRef");
        while (at && at->GetValueOrElse("upgradeInfo.0.hasUpgrade", 0) == 1) {
            at = at->Exists("upgradeInfo.0.upgradesTo");
            const std::string next = at ? TextIn(*at, "type") : "";
            // Without this test a circle such as A to B to A would never end the loop. The marks
            // found so far stay in the list.
            if (std::ranges::find(marks, next) != marks.end())
                return build.Report(id, "its upgrades lead in a circle, back to " + next, "upgradeTo");
            if (!next.empty()) marks.push_back(next);
        }
    });
}

// Works in two passes, because the second follows links backwards that the first may write at any
// point of its run.
void GenerateUpgradesFrom(DefinitionBuild& build) {
    const auto canUpgrade = [](const Context& object) {
        const std::string tag = TextIn(object, "tag");
        return tag == "Hull" || IsModuleTag(tag);
    };
    build.ForObjects({}, [&](const std::string& id, Context& object) {
        if (!canUpgrade(object)) return;
        std::string next = object.GetValueOrElse("upgradesTo.type", "");
        if (next.empty()) next = TextIn(object, "upgradeTo");
        const Ref<Context> target = next.empty() ? nullptr : build.Root().Exists("objects." + next);
        if (!target) return;
        // If several objects lead to the same target, the last one visited remains as its origin.
        target->SetItem("upgradesFrom", id);
        target->SetItem("upgradesFromRedirect", LinkToDefinition(id));
    });
    build.ForObjects({}, [&](const std::string& id, Context& object) {
        if (!canUpgrade(object)) return;
        std::vector<std::string> before;
        for (Ref<Context> at = object.Exists("upgradesFromRedirect"); at; at = at->Exists("upgradesFromRedirect")) {
            before.push_back(TextIn(*at, "type"));
            // The limit of 50 also ends a walk in which the object's own id doesn't come up again.
            // After a report, upgradesFromList isn't written.
            if (before.back() == id || before.size() > 50)
                return build.Report(
                    id, fmt::format("what it is upgraded from leads in a circle: {}", fmt::join(before, ", ")));
        }
        // The nearest origin comes first: the third in a line gets "second,first", and the first
        // gets an empty text.
        object.SetItem("upgradesFromList", fmt::format("{}", fmt::join(before, ",")));
    });
}

}  // namespace qd
