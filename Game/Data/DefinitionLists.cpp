/*
 * Reads and writes the lists of a set of definitions, with the same code for both directions. The
 * order of the calls is the format, so a list that is moved or added changes what older data
 * means.
 */
#include "Game/Data/DefinitionLists.h"
#include "Lib/Core/Data/SerializbleTypes.h"

namespace qd {

static const RecordRegistration<FleetLevelRange> LEVEL_RANGE_RECORD;
static const RecordRegistration<FleetCommanderXPGainScaleData> XP_SCALE_RECORD;

template <class Held> static void SerializeMap(
    Serializer& serializer, std::map<std::string, Held>& entries, auto serializeHeld) {
    int count = serializer.SerializeCount(entries.size(), 5);
    if (!serializer.IsReader()) {
        for (auto& [key, held] : entries) {
            // The key in a map is const, but SerializeString wants a text that it may change, so
            // it gets a copy.
            std::string name = key;
            serializer.SerializeString(name);
            serializeHeld(held);
        }
        return;
    }
    // Old entries are dropped before reading. The loop also ends at the first failure, so a wrong
    // count doesn't keep it running.
    for (entries.clear(); count > 0 && !serializer.HasFailed(); --count) {
        std::string key;
        Held held;
        serializer.SerializeString(key);
        serializeHeld(held);
        if (!entries.emplace(key, std::move(held)).second) serializer.Fail("the key '" + key + "' is there twice");
    }
}

void DefinitionLists::Serialize(Serializer& serializer) {
    // The fold goes from left to right, so the lists are stored in the order of the arguments. The
    // two lookup maps below use it too, with one list per key.
    const auto texts = [&](auto&... lists) { (serializer.SerializeArrayOfString(lists), ...); };
    SerializeMap(serializer, ABTestOverrideFiles, [&](auto& files) { serializer.SerializeDictionary(files); });
    texts(ResearchList, ResearchListNAL, ResearchListWEL, ResearchListTAL, ResearchListACA);
    texts(ShipEquipmentList, HullList, ModuleComponentList, ModuleList);
    texts(BlueprintsList, EventBlueprintsList, BlueprintLootTables, FormationList);
    serializer.SerializeList(AttackableFleetLevels);
    texts(RecipeList, TurretList, TimeTokens, ConditionalTriggerDisplayKeys, FleetCommanderList);
    serializer.SerializeArrayOfLong(FleetCommanderXpLevels);
    serializer.SerializeList(FleetCommanderXpGainScaleDatas);
    SerializeMap(serializer, CoreLookupDictionary, texts);
    SerializeMap(serializer, HullMarkLookupDictionary, texts);
}

}  // namespace qd
