// Builds the game's definitions from their documents, in the steps that `DefinitionBuild.cpp` lists. Only the main
// thread may use this.
#pragma once
#include "Game/Data/DefinitionParser.h"
#include "Game/Data/GameState.h"

namespace qd {

class DefinitionBuild {
public:
    static constexpr std::string_view OBJECT_LIST = "definitions/gamestate.json";
    enum class Checks { LEFT_OUT, INCLUDED };
    // Replaces the data tree by the definitions from `documents`, which has the text of each document by its path.
    // Documents below "text/" contain the game's texts, one language each. Returns all mistakes. If there are any,
    // `store` can't be used.
    static std::vector<std::string> Run(
        const std::map<std::string, std::string>& documents, GameState& store, Checks checks = Checks::INCLUDED);

    // ---- Functions for the steps below ----

    Context& Root() const { return Context::Root(); }
    GameState& Store() const { return mStore; }
    DefinitionLists& Lists() const { return mStore.Lists(); }
    // Calls `call` for each definition under "objects" that has one of the tags. If `tags` is empty, calls it for all
    // definitions. Definitions that the calls add aren't visited.
    void ForObjects(std::initializer_list<std::string_view> tags,
        const std::function<void(const std::string& id, Context& object)>& call);
    void Report(std::string_view id, std::string_view reason, std::string_view key = {});
private:
    explicit DefinitionBuild(GameState& store) : mStore(store) {}
    std::vector<std::string> ReadObjectList(const std::map<std::string, std::string>& documents);
    GameState& mStore;
    std::vector<DefinitionProblem> mProblems;
};

inline std::string TextIn(const Context& object, std::string_view key) { return object.GetValueOrElse(key, ""); }
inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }
inline std::string LinkToDefinition(std::string_view id) { return std::string(">!/objects.").append(id); }
bool IsFragment(const Context& item);
bool CanDependOnCondition(std::string_view path);
bool CanContainConditionalStats(std::string_view path);
// Writes a flag for each damage type into the container `flags` of `object`. The flag is 1 if the damage type's value
// `key` is in the list `chosen`, which is separated by commas, and 0 otherwise.
void FlagDamageTypes(
    DefinitionBuild& build, Context& object, std::string_view flags, std::string_view key, const std::string& chosen);

// ---- Steps of the build ----

void WriteDefaults(DefinitionBuild& build);
void CompleteConsumables(DefinitionBuild& build);
void AddStatRecords(DefinitionBuild& build);
void ChooseStatLists(DefinitionBuild& build);
void FillLists(DefinitionBuild& build);
void FillLevelLists(DefinitionBuild& build);
void SetupComponentAbilities(DefinitionBuild& build);
void ProcessEffects(DefinitionBuild& build);
void SetupConditionalTriggers(DefinitionBuild& build);
void LinkMindControl(DefinitionBuild& build);
void SetupStackingBonuses(DefinitionBuild& build);
void GenerateSlotCounts(DefinitionBuild& build);
void SetupHiddenEquipment(DefinitionBuild& build, Context& carrier, bool isHull);
void LinkCreators(DefinitionBuild& build);
void GenerateHullPrimeshiftData(DefinitionBuild& build);
void SetupEffectStats(DefinitionBuild& build);
void GenerateEquipRestrictions(DefinitionBuild& build);
void FindBlueprintLootTables(DefinitionBuild& build);
void GenerateCoreLookup(DefinitionBuild& build);
void GenerateStatsPopupLists(DefinitionBuild& build);
void FindFinalItems(DefinitionBuild& build);
void SetupCategoryPaths(DefinitionBuild& build);
void SetupRarities(DefinitionBuild& build);
void SetupFactions(DefinitionBuild& build);
void SetupTiersAndRoles(DefinitionBuild& build);
void SetupModifiers(DefinitionBuild& build);
void SetupDamageTypes(DefinitionBuild& build);
void SetupHealthRanges(DefinitionBuild& build);
void SetupShipUpgrades(DefinitionBuild& build);
void GenerateHullMarkLookup(DefinitionBuild& build);
void GenerateUpgradesFrom(DefinitionBuild& build);
void SetupSpawnShips(DefinitionBuild& build);
void LinkReplacements(DefinitionBuild& build);
void BindBoostDamage(DefinitionBuild& build);
void CheckDefinitions(DefinitionBuild& build);

}  // namespace qd
