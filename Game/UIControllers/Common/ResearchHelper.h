#pragma once
#include "Game/Utils/TBarHelper.h"
#include <string>
#include <vector>

namespace qd {

class ModuleController;

// Functions for all dialogs about research. Items and their researches are definitions: "RES_GunB" unlocks "GunB".
namespace ResearchHelper {

using Text = std::string_view;
// `techType` is "WEL", "NAL", "TAL" or "ACA"; null for any other
const std::vector<std::string>* GetResearchItemsForTechType(Text techType);
ModuleController* GetResearchLab(Text techType);  // the player's laboratory, or the newest one if there are several
// For an item or for its research. "GunB" and "/objects.GunB" name the same item.
ModuleController* GetResearchLabForItem(Text item);
std::string FirstLabOf(Text techType);     // the type of the first level of the laboratory for this kind of research
std::string FirstStepTo(Text moduleType);  // the bridge that must be built before this building, or the building itself
struct ModuleStep {
    std::string Type;                  // the wanted building, or one that must be built before it
    const ModuleController* Upgraded;  // the building that is upgraded to `Type`; null if it is built anew
};
ModuleStep NextStepTo(Text moduleType);
void LeadToModule(Text moduleType);  // opens the dialog for the next step to that building
TBarHelper::CATEGORY_FILTERS DetermineTabGroup(const Context& research);

}  // namespace ResearchHelper

struct Order;
Order ResearchOrder(const ModuleController& lab, std::string_view research);  // `research` is such as "RES_GunB"
}  // namespace qd
