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
    std::string Tag;      // empty for a blueprint that makes another object
    std::string Context;  // "/objects.A"
    std::string Details;  // "researchItem" for research
};
struct DependencyData {
    std::string Tag;
    std::vector<RequirementData> RequirementsData;  // in the definition's order, without those that don't exist
    DependencyObjectState State = DependencyObjectState::Default;  // of the first requirement
    bool CanBuild = false;
    // The first requirement, "/objects.A". Empty for research, for blueprints and for what requires nothing.
    std::string PrimaryRequirementContextString;
};

// What an object needs before it can be built. "A", "objects.A" and "/objects.A" name the same definition.
namespace DependencyUtils {
DependencyData GetDependencies(std::string_view typeContext);
std::string NameOf(const Context& requirement);             // "Focused lance", "Weapon lab 2"
std::string GetFirstMissing(std::string_view typeContext);  // the name of what is missing, or empty
// The bridge with which there may be one more of that module: "/objects.BRIDGE_2". Empty: no bridge allows that.
std::string GetBridgeFor(const Context& module);
std::string GetNeedOfBuilding(const Context& module);  // the name of what must come before one more of it; may be empty
DependencyObjectState GetBlueprintState(std::string_view typeContext);
DependencyObjectState GetBlueprintStateFromInstance(const Context& instance);
}  // namespace DependencyUtils

// A blueprint makes another object once the player has all its pieces.
namespace BlueprintHelper {
// The pieces that the player has. A finished blueprint counts as having all, though a server may have taken them away
// by then.
int GetNumPieces(const Context& blueprint);
int GetNumPieces(std::string_view typeContext);
bool IsComplete(const Context& blueprint);
bool IsBlueprintOrCreatedByBlueprint(const Context& object);
bool IsBlueprintOrCreatedByBlueprint(std::string_view typeContext);
}  // namespace BlueprintHelper

}  // namespace qd
