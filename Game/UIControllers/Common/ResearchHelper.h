#pragma once
#include "Game/Utils/TBarHelper.h"
#include <string>
#include <vector>

namespace qd {

class ModuleController;

// Functions for all dialogs about research. Researches have definitions of their own: "RES_GunB" unlocks the item
// "GunB".
namespace ResearchHelper {

using Text = std::string_view;
// `techType` is a kind of laboratory, as in the definitions of buildings: "WEL", "NAL", "TAL" or "ACA". Returns null
// for other values.
const std::vector<std::string>* GetResearchItemsForTechType(Text techType);
ModuleController* GetResearchLab(Text techType);  // if the player has several, returns the newest one
// `item` is an item or its research, as a name or a path: "GunB" or "/objects.GunB".
ModuleController* GetResearchLabForItem(Text item);
// the type of the laboratory for this kind of research, at its first level
std::string FirstLabOf(Text techType);
// Returns the building that the player must build or upgrade first to get this one. It is either this building, or the
// bridge, which is the base's main building.
std::string FirstStepTo(Text moduleType);
struct ModuleStep {
    std::string Type;  // the building that the player wants, or one that they need before it
    // the player's building that becomes `Type` by an upgrade; null if `Type` must be built
    const ModuleController* Upgraded;
};
ModuleStep NextStepTo(Text moduleType);
void LeadToModule(Text moduleType);
TBarHelper::CATEGORY_FILTERS DetermineTabGroup(const Context& research);

}  // namespace ResearchHelper

struct Order;
// `research` is a name such as "RES_GunB"
Order ResearchOrder(const ModuleController& lab, std::string_view research);
}  // namespace qd
