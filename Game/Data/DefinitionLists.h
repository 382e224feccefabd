#pragma once
#include "Lib/Core/Data/Serializer.h"
#include <map>

namespace qd {

// Which fleets another fleet may attack if its level is in this range. The offsets are added to the attacker's level.
class FleetLevelRange final : public ISerializable {
public:
    int32_t playerFleetMinLevel = 0, playerFleetMaxLevel = 0, targetMinOffset = 0, targetMaxOffset = 0;
    void Serialize(Serializer& serializer) override {
        serializer.SerializeFields(playerFleetMinLevel, playerFleetMaxLevel, targetMinOffset, targetMaxOffset);
    }
};

// The factor for the experience that a fleet's commander gains from a victory, if the difference between the levels is
// in this range.
class FleetCommanderXPGainScaleData final : public ISerializable {
public:
    int32_t levelDiffMin = 0, levelDiffMax = 0;
    float xpScale = 0;
    void Serialize(Serializer& serializer) override { serializer.SerializeFields(levelDiffMin, levelDiffMax, xpScale); }
};

// The lists that belong to a set of definitions. The texts in them are ids, except where a name says otherwise.
struct DefinitionLists {
    using Texts = std::vector<std::string>;
    // The documents of each A/B test, by the names of its variants. The document "Ops" defines the modifiers that the
    // others use.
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
