#pragma once
#include "Lib/Core/Data/Serializer.h"
#include <map>

namespace qd {

// Says which fleets a fleet may attack if its level is between `playerFleetMinLevel` and `playerFleetMaxLevel`. The
// target's level minus the attacker's level must be between `targetMinOffset` and `targetMaxOffset`.
class FleetLevelRange final : public ISerializable {
public:
    int32_t playerFleetMinLevel = 0, playerFleetMaxLevel = 0, targetMinOffset = 0, targetMaxOffset = 0;
    void Serialize(Serializer& serializer) override {
        serializer.SerializeFields(playerFleetMinLevel, playerFleetMaxLevel, targetMinOffset, targetMaxOffset);
    }
};

// After a victory, the experience that the fleet's commander gains is multiplied by `xpScale`. This record is used if
// the target's level minus the commander's level is in this range.
class FleetCommanderXPGainScaleData final : public ISerializable {
public:
    int32_t levelDiffMin = 0, levelDiffMax = 0;
    float xpScale = 0;
    void Serialize(Serializer& serializer) override { serializer.SerializeFields(levelDiffMin, levelDiffMax, xpScale); }
};

// The lists that belong to a set of definitions. The texts in them are ids, except where a name says otherwise.
struct DefinitionLists {
    using Texts = std::vector<std::string>;
    // For each A/B test, its files. Their keys are the names of the test's variants, and "Ops" for a file with
    // calculations that the variants can use.
    std::map<std::string, std::map<std::string, std::string>> ABTestOverrideFiles;
    Texts ResearchList, ResearchListNAL, ResearchListWEL, ResearchListTAL, ResearchListACA;
    Texts ShipEquipmentList, HullList, ModuleComponentList, ModuleList;
    Texts BlueprintsList, EventBlueprintsList, BlueprintLootTables;
    Texts FormationList;
    std::vector<Ref<FleetLevelRange>> AttackableFleetLevels;
    Texts RecipeList, TurretList, TimeTokens;
    Texts ConditionalTriggerDisplayKeys;
    Texts FleetCommanderList;
    std::vector<int64_t> FleetCommanderXpLevels;  // the experience that each level needs
    std::vector<Ref<FleetCommanderXPGainScaleData>> FleetCommanderXpGainScaleDatas;
    std::map<std::string, Texts> CoreLookupDictionary;
    std::map<std::string, Texts> HullMarkLookupDictionary;

    void Serialize(Serializer& serializer);
};

}  // namespace qd
