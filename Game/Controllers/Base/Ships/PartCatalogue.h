// Decides which parts a player sees, and which a ship or module may carry.
#pragma once
#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Utils/TBarHelper.h"

namespace qd {

class BaseObjectController;

// Parts of one kind: all levels of a gun, and what replaces it.
struct GenericCategory {
    std::string Category;  // "WEA_REB_HUL_GRA_01"
    TBarHelper::CATEGORY_FILTERS TabGroup = TBarHelper::None;
    std::vector<std::string> Items;  // types, in the order of lists
};

namespace PartCatalogue {

std::string CategoryOf(std::string_view itemType);  // without the level and "RPL_"
// Whether the player knows of the part: they have it, may build it, or could research it. A part that is made from a
// blueprint is known once the player has it, or a piece of its blueprint.
bool IsSeen(const std::string& itemType);
// Whether that ship or module has a slot for the part and is of the right kind. Whether the player has such a part is
// up to `CanEquip`.
bool IsMadeFor(const Context& item, const BaseObjectController& object);

std::vector<GenericCategory> Sort(std::vector<std::string> items);  // into categories, in the order of lists
// All that the player sees for a ship or module, and what already stands in it.
std::vector<GenericCategory> ListFor(const BaseObjectController& object);

// What the player could do for a part that they can't have yet; "busy": its lab works on something else.
enum class ResearchState { CanResearch, Researching, ResearchBusy, NotResearchable };
ResearchState ResearchStateOf(const Context& item);

// ---- Ships and modules alike ----

const std::vector<EquipedComponent>& EquipmentOf(const BaseObjectController& object);
bool CanEquip(const BaseObjectController& object, std::string_view itemType);
// ids of a design's parts that use up one of the player's items
const std::vector<std::string>& SparesIn(const BaseObjectController& object);

}  // namespace PartCatalogue
}  // namespace qd
