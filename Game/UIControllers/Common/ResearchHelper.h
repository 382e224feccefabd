#pragma once
#include "Game/Utils/TBarHelper.h"
#include <string>
#include <vector>

namespace qd {

class ModuleController;

// What every view of research asks. Items and their researches are definitions: "RES_GunB" makes "GunB" known.
namespace ResearchHelper {

using Text = std::string_view;
// "WEL", "NAL", "TAL", "ACA"; null for any other
const std::vector<std::string>* GetResearchItemsForTechType(Text techType);
ModuleController* GetResearchLab(Text techType);  // of the player; the newest one if there are several
// for an item or its research; "GunB" and "/objects.GunB" name the same one
ModuleController* GetResearchLabForItem(Text item);
std::string FirstLabOf(Text techType);     // the type of building that researches it
std::string FirstStepTo(Text moduleType);  // the bridge that it waits for, or itself
struct ModuleStep {
    std::string Type;                  // the building itself, or what has to be there before it
    const ModuleController* Upgraded;  // the building that is upgraded to `Type`; null: it is built anew
};
ModuleStep NextStepTo(Text moduleType);
void LeadToModule(Text moduleType);  // to that step's dialog
TBarHelper::CATEGORY_FILTERS DetermineTabGroup(const Context& research);

}  // namespace ResearchHelper

struct Order;
Order ResearchOrder(const ModuleController& lab, std::string_view research);  // "RES_GunB"
}  // namespace qd
