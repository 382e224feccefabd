// Completes the definitions of items. Sets their category, rarity, tier and role, and the final product into which each
// item can be made.
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// Renames the category of tokens that stand for a persistent product. "productType.isPersistent"
// is read through the link to the product, and a missing value counts as 0, so such a token keeps
// its category. A second run changes nothing, because the new name is neither of the two tested
// here.
void CompleteConsumables(DefinitionBuild& build) {
    build.ForObjects({"Consumable"}, [](const std::string&, Context& item) {
        const std::string category = TextIn(item, "invCategory");
        if (item.GetValueOrElse("productType.isPersistent", 0) == 0
            || (category != "TokenHull" && category != "TokenModule"))
            return;
        // Only the leading "Token" is replaced: "TokenModule" becomes "Persistent_Module".
        // SetupRarities tests for both the old and the new names, so a change of this prefix must
        // be made there as well.
        item.SetItem("invCategory", "Persistent_" + category.substr(std::string_view("Token").size()));
    });
}

// Writes the link backwards: the item that a blueprint or tech unlocks learns what creates it. The
// creator itself stays as it is. When "completedItem" leads nowhere, the raw text of the link goes
// into the report, since there is no object to name.
void LinkCreators(DefinitionBuild& build) {
    build.ForObjects({"Blueprint", "Tech"}, [&](const std::string& id, Context& creator) {
        const Ref<Context> item = creator.Exists("completedItem");
        if (item) item->SetItem("creatorType", LinkToDefinition(id));
        else
            build.Report(id,
                fmt::format("what it unlocks isn't defined: {}", creator.GetRawValue("completedItem").Text()),
                "completedItem");
    });
}

// Compares whole names, so "TokenHull" is no fragment although "TokenFragmentHull" is.
// FindFinalItem uses the answer to decide whether an item that names itself as product still leads
// on to a recipe.
bool IsFragment(const Context& item) {
    const std::string category = TextIn(item, "invCategory");
    return category == "TokenFragment" || category == "TokenEliteFragment" || category == "TokenFragmentHull"
        || category == "TokenFragmentModule";
}

// Follows an item to its product, then to the product of that one, and so on. Returns the id of the last one.
static std::string FindFinalItem(DefinitionBuild& build, const std::string& id, Context& object) {
    // The ids passed so far, in order. The last one belongs to the object in "at", which is how an
    // item that names itself is recognised. With A made into B, and B naming itself, the way grows
    // from {A} to {A, B} and the result is B.
    std::vector<std::string> way = {id};
    for (Ref<Context> at = &object;;) {
        Ref<Context> next = at->Exists("productType");
        if (!next) return way.back();
        // The last item names itself as its product. A fragment is followed to the recipe to which it belongs.
        if (TextIn(*next, "type") == way.back()) {
            const std::string recipe = TextIn(*at, "discoverRecipes");
            // From here on "next" is the recipe instead of the item itself, and the search goes on
            // from there. Anything that isn't a fragment, or has no recipe that can be found, ends
            // the search.
            next = IsFragment(*at) && !recipe.empty() ? build.Root().Exists("objects." + recipe) : nullptr;
            if (!next) return way.back();
        }
        const std::string nextId = TextIn(*next, "type");
        // Without this test, A leading to B and B back to A would keep the loop running forever.
        // The starting id is returned after the report, so the caller can still make a link.
        if (std::ranges::find(way, nextId) != way.end()) {
            build.Report(id, fmt::format("its products lead in a circle: {}, {}", fmt::join(way, ", "), nextId));
            return id;
        }
        way.push_back(nextId);
        at = std::move(next);
    }
}

// Stores the end of each chain under two keys with the same link. SetupRarities reads rarities and
// names through "finalItemType", so this has to run before it.
void FindFinalItems(DefinitionBuild& build) {
    for (std::string_view tag : {"Consumable", "Recipe", "MysteryBox"}) {
        build.ForObjects({tag}, [&](const std::string& id, Context& item) {
            const std::string final = LinkToDefinition(FindFinalItem(build, id, item));
            item.SetItem("finalItemType", final);
            item.SetItem("completedItem", final);
            // This and the next value are read through the link that was set just above, so they
            // must stay behind it. A product without the value gives an empty path or 0.
            if (tag == "Recipe") item.SetItem("rootPath", item.GetValueOrElse("finalItemType.rootPath", ""));
            item.SetItem("equipToIcon", item.GetValueOrElse("finalItemType.equipToIcon", 0));
        });
    }
}

// ---- Classes ----

void SetupCategoryPaths(DefinitionBuild& build) {
    build.ForObjects({}, [&](const std::string&, Context& object) {
        // Must run only once for each object. After the first run "Upgrade:Ships" is stored as
        // "Upgrade", and a second run would point "invCategoryData" at "Upgrade" instead of
        // "Ships".
        std::string category = TextIn(object, "invCategory");
        // An object without a category gets the category whose name is in its "keyStats" or its "tag".
        for (std::string_view key : {"keyStats", "tag"})
            if (const std::string kind = category.empty() ? TextIn(object, key) : "";
                !kind.empty() && build.Root().GetDataNode("categories." + kind))
                category = kind;
        if (category.empty()) return;
        // The part after a colon says where the object is shown: an object with "Upgrade:Ships" is an "Upgrade", and is
        // shown among the "Ships".
        const size_t colon = category.find(':');
        // Without a colon, both calls of substr give the whole text, so "Upgrade" alone becomes
        // the category and also the place where the object is shown.
        object.SetItem("invCategory", category.substr(0, colon));
        object.SetItem(
            "invCategoryData", ">!/categories." + category.substr(colon == std::string::npos ? 0 : colon + 1));
    });
}

// Fills in the parts of a name that refer to other values, as seen from the object. When the
// references go too deep, this is reported and the text gathered up to then is still returned.
static std::string ExpandName(
    DefinitionBuild& build, const std::string& id, const Context& object, std::string_view name) {
    std::string text;
    if (object.AppendProcessed(text, name) == Context::Expansion::TOO_DEEP)
        build.Report(id, fmt::format("the name leads back to itself: {}", name), "name");
    return text;
}

// Works in three steps: saves the plain names of consumables, gives all objects but recipes their
// colours, then lets recipes take over the finished names of their products. It needs the links
// from FindFinalItems and the RecipeList from FillLists.
void SetupRarities(DefinitionBuild& build) {
    // The name of a consumable can contain the names of other items. These are read before the loop below adds colours
    // to them.
    std::map<std::string, std::string> names;
    build.ForObjects({"Consumable"},
        [&](const std::string& id, Context& item) { names[id] = ExpandName(build, id, item, TextIn(item, "name")); });

    build.ForObjects({}, [&](const std::string& id, Context& object) {
        const std::string tag = TextIn(object, "tag"), category = TextIn(object, "invCategory");
        if (tag == "Recipe") return;
        if (tag == "Consumable") object.SetItem("name", names[id]);
        const std::string name = TextIn(object, "name");
        const int level = object.GetValueOrElse("level", -1);
        // These tokens take the rarity of what they turn into. If the product has none, their own
        // counts, and failing that 0, so a missing value never leaves them without a rarity.
        if (tag == "Consumable"
            && (category == "TokenModule" || category == "TokenHull" || category == "Persistent_Module"
                || category == "Persistent_Hull"))
            object.SetItem("rarity", object.GetValueOrElse("finalItemType.rarity", object.GetValueOrElse("rarity", 0)));
        // Here -1 means that there is no rarity, while 0 is a valid one and gets its link and
        // colour like the others.
        const int rarity = object.GetValueOrElse("rarity", -1);
        if (rarity >= 0) object.SetItem("rarityType", fmt::format(">!/rarities.{}", rarity));
        // A resource keeps the link to its rarity, but its name stays without colour.
        const std::string colour = rarity < 0 || tag == "Resource"
            ? ""
            : build.Root().GetValueOrElse(fmt::format("rarities.{}.color", rarity), "");
        const auto coloured = [&](const std::string& text) {
            return colour.empty() ? text : fmt::format("<font color = '{}'>{}</font>", colour, text);
        };
        // Comes after the rarity is set, so that an object without a name still gets its
        // "rarityType".
        if (name.empty()) return;
        if (!colour.empty()) object.SetItem("name", coloured(name));
        // Starts again from the plain name, not from the coloured one stored above, so the font
        // tags aren't nested. "Railgun" at level 3 becomes "Railgun [/returnKey.3:L]" within one
        // colour. Below level 1 the name stands alone.
        object.SetItem("nameAndLevel", coloured(level >= 1 ? fmt::format("{} [/returnKey.{}:L]", name, level) : name));
    });
    // Has to follow the loop above, since only now do the products have their coloured "name" and
    // "nameAndLevel".
    for (const std::string& id : build.Lists().RecipeList) {
        const Ref<Context> recipe = build.Root().Get("objects." + id);
        for (std::string_view key : {"name", "nameAndLevel"})
            recipe->SetItem(key, ExpandName(build, id, *recipe, fmt::format("[finalItemType.{}]", key)));
    }
}

void SetupFactions(DefinitionBuild& build) {
    build.ForObjects({"Hull", "PersistentComponent", "PersistentWeapon"}, [](const std::string&, Context& object) {
        if (const std::string faction = TextIn(object, "faction"); !faction.empty())
            object.SetItem("factionType", ">!/factions." + faction);
    });
    // Builds a table from the number of a faction to its definition. A faction with "overrideId" 7
    // is entered under "7". Where the number is missing or 0, no entry is made.
    const Ref<Context> themes = build.Root().Get<ContextMapWithDefault>("themes.npc"),
                       factions = build.Root().Get("factions");
    themes->SetItem("_default", ">!/factions.IVRA");
    for (std::string_view faction : factions->Keys()) {
        const int id = factions->GetValueOrElse(std::string(faction) + ".overrideId", 0);
        if (id != 0) themes->SetItem(ToText(id), ">!/factions." + std::string(faction));
    }
}

void SetupTiersAndRoles(DefinitionBuild& build) {
    // A hull's role is stored as its position in this list.
    static constexpr std::string_view ROLES[] = {
        "", "fighter", "ranger", "titan", "hunter", "carrier", "battleship", "debuffer", "warship"};
    build.ForObjects({"Hull"}, [](const std::string&, Context& hull) {
        // A tier of 0 is the same as none, so links start at tier 1.
        if (const int tier = hull.GetValueOrElse("tier", 0); tier > 0)
            hull.SetItem("tierType", fmt::format(">!/tiers.{}", tier));
        std::string role = TextIn(hull, "role");
        if (role.empty()) return;
        std::ranges::transform(role, role.begin(), [](char letter) { return static_cast<char>(std::tolower(letter)); });
        // The role was put in lower case first, as the list is. "Titan" is found as "titan" and
        // stored as 3. The empty first entry keeps 0 free for unknown roles. New roles belong at
        // the end of the list, or the numbers of the present ones shift.
        const auto known = std::ranges::find(ROLES, role);
        hull.SetItem("roleRedirect", ">!/dialog.statsCategories.stats_ship_role_" + role);
        hull.SetItem("roleType", known == std::end(ROLES) ? 0 : static_cast<int>(known - ROLES));
    });
}

}  // namespace qd
