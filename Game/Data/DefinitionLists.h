#pragma once
#include "Lib/Core/Data/Serializer.h"
#include <map>

namespace qd {

// The levels of fleets that a fleet of a level within the range may attack, as distances from its own level.
class FleetLevelRange final : public ISerializable {
public:
    int32_t playerFleetMinLevel = 0, playerFleetMaxLevel = 0, targetMinOffset = 0, targetMaxOffset = 0;
    void Serialize(Serializer& serializer) override {
        serializer.SerializeFields(playerFleetMinLevel, playerFleetMaxLevel, targetMinOffset, targetMaxOffset);
    }
};

// What a fleet commander's experience is multiplied by when the levels differ by so much.
class FleetCommanderXPGainScaleData final : public ISerializable {
public:
    int32_t levelDiffMin = 0, levelDiffMax = 0;
    float xpScale = 0;
    void Serialize(Serializer& serializer) override { serializer.SerializeFields(levelDiffMin, levelDiffMax, xpScale); }
};

// What the store knows besides the definitions themselves; lists of ids, unless they say otherwise.
struct DefinitionLists {
    using Texts = std::vector<std::string>;
    // By test: the document of each variant, and of "Ops".
    std::map<std::string, std::map<std::string, std::string>> ABTestOverrideFiles;
    Texts ResearchList, ResearchListNAL, ResearchListWEL, ResearchListTAL, ResearchListACA;
    Texts ShipEquipmentList, HullList, ModuleComponentList, ModuleList;
    Texts BlueprintsList, EventBlueprintsList, BlueprintLootTables;
    Texts FormationList;
    std::vector<Ref<FleetLevelRange>> AttackableFleetLevels;
    Texts RecipeList, TurretList, TimeTokens;
    Texts ConditionalTriggerDisplayKeys;  // of stats
    Texts FleetCommanderList;
    std::vector<int64_t> FleetCommanderXpLevels;  // experience for each level
    std::vector<Ref<FleetCommanderXPGainScaleData>> FleetCommanderXpGainScaleDatas;
    std::map<std::string, Texts> CoreLookupDictionary;
    std::map<std::string, Texts> HullMarkLookupDictionary;

    void Serialize(Serializer& serializer);  // in this order
};

}  // namespace qd
