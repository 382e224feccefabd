#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

enum class DependencyObjectState {
    Default,
    Researchable,
    Researched,
    UnfinishedBlueprint,
    UndiscoveredBlueprint,
    CompletedBlueprint
};

struct RequirementData {
    // The "tag" in the definition of the required object, such as "Tech". Empty for the blueprint of another object.
    std::string Tag;
    std::string Context;  // the path of the required object, such as "/objects.A"
    std::string Details;  // "researchItem" if research is required, otherwise empty
};
struct DependencyData {
    std::string Tag;
    // in the order of the definition; requirements that don't exist are left out
    std::vector<RequirementData> RequirementsData;
    DependencyObjectState State = DependencyObjectState::Default;
    bool CanBuild = false;
    // The first requirement, such as "/objects.A". Empty for research, for blueprints, and for objects without
    // requirements.
    std::string PrimaryRequirementContextString;
};

// The requirements of an object before it can be built. "A", "objects.A" and "/objects.A" stand for the same
// definition.
namespace DependencyUtils {
DependencyData GetDependencies(std::string_view typeContext);
std::string NameOf(const Context& requirement);             // returns a name such as "Focused lance" or "Weapon lab 2"
std::string GetFirstMissing(std::string_view typeContext);  // the name of the first missing requirement, or empty
// The bridge that allows one more building of this type, such as "/objects.BRIDGE_2". Empty if none is needed or no
// bridge allows it.
std::string GetBridgeFor(const Context& module);
// the name of what the player needs before they can build another building of this type; may be empty
std::string GetNeedOfBuilding(const Context& module);
DependencyObjectState GetBlueprintState(std::string_view typeContext);
DependencyObjectState GetBlueprintStateFromInstance(const Context& instance);
}  // namespace DependencyUtils

// The pieces of blueprints. When the player has all pieces of a blueprint, they can make its product.
namespace BlueprintHelper {
// How many pieces the player has. For a finished blueprint this is the number of all pieces.
int GetNumPieces(const Context& blueprint);
int GetNumPieces(std::string_view typeContext);
bool IsComplete(const Context& blueprint);
bool IsBlueprintOrCreatedByBlueprint(const Context& object);
bool IsBlueprintOrCreatedByBlueprint(std::string_view typeContext);
}  // namespace BlueprintHelper

}  // namespace qd
