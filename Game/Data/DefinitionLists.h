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

// What a store of definitions has besides the definitions themselves. Texts are ids, unless the name says otherwise.
struct DefinitionLists {
    using Texts = std::vector<std::string>;
    // For each test, the document of each of its variants, and of "Ops".
    std::map<std::string, std::map<std::string, std::string>> ABTestOverrideFiles;
    Texts ResearchList, ResearchListNAL, ResearchListWEL, ResearchListTAL, ResearchListACA;
    Texts ShipEquipmentList, HullList, ModuleComponentList, ModuleList;
    Texts BlueprintsList, EventBlueprintsList, BlueprintLootTables;
    Texts FormationList;
    std::vector<Ref<FleetLevelRange>> AttackableFleetLevels;
    Texts RecipeList, TurretList, TimeTokens;
    Texts ConditionalTriggerDisplayKeys;  // keys of stats
    Texts FleetCommanderList;
    std::vector<int64_t> FleetCommanderXpLevels;  // the experience that each level needs
    std::vector<Ref<FleetCommanderXPGainScaleData>> FleetCommanderXpGainScaleDatas;
    std::map<std::string, Texts> CoreLookupDictionary;
    std::map<std::string, Texts> HullMarkLookupDictionary;

    void Serialize(Serializer& serializer);  // in the order in which they are declared
};

}  // namespace qd
