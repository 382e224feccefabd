/*
 * Turns a set of documents into the game's finished data tree, and on request into packed bytes. A
 * run empties the store, writes the defaults, parses the game texts and then the definition
 * documents in the order of the object list. After that the rows of STEPS run from top to bottom
 * on one DefinitionBuild and change the same tree in place, so moving a row can take away what a
 * later one reads. Mistakes from reading, parsing, steps and checks gather in one list.
 * PackDefinitions serializes the store only if that list is empty.
 */
#include "Content/Tool/Definitions/DefinitionBuild.h"
#include "Content/Tool/ContentBuilder.h"
#include "Platform/Base/Json.h"

namespace qd {

// Each step may use the results of the steps before it.
static constexpr struct {
    // If the step throws, this text stands as the record in the reported problem, so it should
    // tell a reader of the message what is missing.
    std::string_view Makes;
    void (*Run)(DefinitionBuild& build);
} STEPS[] = {
    // clang-format off
    {"categories of what gives a lasting item: needs its product", CompleteConsumables},
    {"a record for each stat that has a line", AddStatRecords},
    {"stats, keyStats, commonStats, upgradeStats where a definition names none", ChooseStatLists},
    {"lists of ids by kind", FillLists},
    {"experience by level, levels that may be attacked", FillLevelLists},
    {"abilities, carrierBoostItem: needs the lists", SetupComponentAbilities},
    {"what appears where a ship dies", ProcessEffects},
    {"conditionalTriggerRedirect, triggeredStats, links to hidden equipment", SetupConditionalTriggers},
    {"stackingBonuses, passiveBoostStats", SetupStackingBonuses},
    {"hulls by what they give back", GenerateCoreLookup},
    {"slotCounts, turretArc", GenerateSlotCounts},
    {"the prime shift of hulls", GenerateHullPrimeshiftData},
    {"what mind control and a conditional carrier field bring", LinkMindControl},
    {"loot tables of blueprints only", FindBlueprintLootTables},
    {"creatorType: what unlocks an item", LinkCreators},
    {"equipRestrictionType: needs creatorType and carrierBoostItem", GenerateEquipRestrictions},
    {"damage over time, at a ship's death and in nebulae", SetupEffectStats},
    {"lists of stats for popups: needs passiveBoostStats and all values of equipment", GenerateStatsPopupLists},
    {"finalItemType: what an item gives in the end", FindFinalItems},
    {"invCategory, invCategoryData", SetupCategoryPaths},
    {"rarityType, coloured names, nameAndLevel: needs finalItemType and invCategory", SetupRarities},
    {"factionType, themes.npc", SetupFactions},
    {"tierType, roleType", SetupTiersAndRoles},
    {"modifiersArray, modifierBonus", SetupModifiers},
    {"aliases of damage types, what shields and screens let through", SetupDamageTypes},
    {"healthMin, healthMax", SetupHealthRanges},
    {"shipUpgrades: needs invCategory, finalItemType, creatorType", SetupShipUpgrades},
    {"the marks of each hull: needs shipUpgrades", GenerateHullMarkLookup},
    {"upgradesFrom, upgradesFromList", GenerateUpgradesFrom},
    {"the figures of ships that others launch", SetupSpawnShips},
    {"links between items that last, those they replace, and tokens: needs finalItemType and invCategory", LinkReplacements},
    {"passiveSquadronDamageBoost, passiveDroneDamageBoost", BindBoostDamage},
    // clang-format on
};

// Leaves the file blank. Run fills it in at the end by looking up the record, "objects." and the
// id, among the parser's origins.
void DefinitionBuild::Report(std::string_view id, std::string_view reason, std::string_view key) {
    mProblems.push_back({"", "objects." + std::string(id), std::string(key), std::string(reason)});
}

void DefinitionBuild::ForObjects(std::initializer_list<std::string_view> tags,
    const std::function<void(const std::string& id, Context& object)>& call) {
    const Ref<Context> objects = Root().Get("objects");
    // The ids are copied before the first call, because a call may add or change entries under
    // "objects" while this loop is running.
    std::vector<std::string> ids;
    for (std::string_view id : objects->Keys()) ids.emplace_back(id);
    for (const std::string& id : ids) {
        // Looks the id up anew, so an entry that an earlier call removed is skipped.
        const Ref<Context> object = objects->Exists(id);
        if (object && (tags.size() == 0 || std::ranges::find(tags, TextIn(*object, "tag")) != tags.end()))
            call(id, *object);
    }
}

static bool IsGameText(std::string_view path) { return path.starts_with("text/"); }

// Returns the paths of all documents with definitions, in the order in which they must be read. The document
// `OBJECT_LIST` contains this list. It also names documents with the changes for A/B tests, which are stored for later.
std::vector<std::string> DefinitionBuild::ReadObjectList(const std::map<std::string, std::string>& documents) {
    std::vector<std::string> order;
    Json list;
    std::string problem;
    const auto found = documents.find(std::string(OBJECT_LIST));
    // On failure the empty order is returned, so Run parses no definition document, yet it still
    // goes through the steps. The parser's own message is added to the report if there is one.
    if (found == documents.end() || !ParseJson(found->second, list, &problem) || !list.is_object()
        || !list["gamestate"].is_array()) {
        mProblems.push_back(
            {std::string(OBJECT_LIST), "", "gamestate", "the list of documents in their order is missing " + problem});
        return order;
    }
    // An entry that isn't a string is kept as its JSON text: the number 5 becomes "definitions/5",
    // which the check below reports unless such a document exists.
    for (const Json& name : list["gamestate"])
        order.push_back("definitions/" + (name.is_string() ? name.get<std::string>() : WriteJson(name)));
    for (const auto& [test, variants] : list["testData"].items())
        for (const auto& [variant, path] : variants.items())
            if (path.is_string()) Lists().ABTestOverrideFiles[test][variant] = path.get<std::string>();
    // A missing document is reported but stays in the order. Run passes over it when it looks up
    // the text.
    for (const std::string& path : order)
        if (!documents.contains(path))
            mProblems.push_back({std::string(OBJECT_LIST), "", "gamestate", "there is no " + path});
    // The opposite check: a document that the list doesn't name would never be parsed, so it
    // counts as a mistake. Game texts are exempt, as Run finds them by their path.
    for (const auto& [path, text] : documents)
        if (path != OBJECT_LIST && !IsGameText(path) && std::ranges::find(order, path) == order.end())
            mProblems.push_back({path, "", "", "it isn't named in " + std::string(OBJECT_LIST)});
    return order;
}

std::vector<std::string> DefinitionBuild::Run(
    const std::map<std::string, std::string>& documents, GameState& store, Checks checks) {
    store.Reset();
    DefinitionBuild build(store);
    WriteDefaults(build);  // first, as definitions refer to the defaults
    DefinitionParser parser;
    for (const auto& [path, text] : documents)
        if (IsGameText(path)) parser.ParseGameText(path, text);
    for (const std::string& path : build.ReadObjectList(documents))
        if (const auto document = documents.find(path); document != documents.end())
            parser.ParseDocument(path, document->second);
    // Copied before the steps run, so mistakes in the documents come ahead of those that may only
    // follow from them.
    build.mProblems.insert(build.mProblems.end(), parser.Problems().begin(), parser.Problems().end());
    for (const auto& step : STEPS) {
        // An exception ends only its own step. The later steps still run on what is there, so one
        // cause can lead to several messages.
        try {
            step.Run(build);
        } catch (const std::exception& error) {
            build.mProblems.push_back({"", std::string(step.Makes), "", error.what()});
        }
    }
    if (checks == Checks::INCLUDED) CheckDefinitions(build);
    std::vector<std::string> texts;
    for (DefinitionProblem& problem : build.mProblems) {
        // Only problems without a file are completed. A step that threw has its description as the
        // record, so it normally matches no origin and stays without a file.
        const auto origin = parser.Origins().find(problem.Record);
        if (problem.File.empty() && origin != parser.Origins().end()) problem.File = origin->second;
        texts.push_back(problem.Text());
    }
    return texts;
}

std::string PackDefinitions(const ContentJob::Sources& sources, std::string& problem) {
    const auto store = New<GameState>();
    // The messages are joined with line breaks, so an empty text means success.
    problem = fmt::format("{}", fmt::join(DefinitionBuild::Run(sources, *store), "\n"));
    Writer writer;
    if (problem.empty()) store->Serialize(writer);
    if (writer.HasFailed()) problem = writer.Problem();
    store->Reset();
    return writer.Bytes();
}

}  // namespace qd
