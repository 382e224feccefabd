// Decides which parts a player sees, and which parts a ship or module may carry.
#pragma once
#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Utils/TBarHelper.h"

namespace qd {

class BaseObjectController;

// Parts of one kind: all levels of a gun, and the parts that replace it.
struct GenericCategory {
    std::string Category;  // such as "WEA_REB_HUL_GRA_01"
    TBarHelper::CATEGORY_FILTERS TabGroup = TBarHelper::None;
    std::vector<std::string> Items;  // the parts' types, in the order in which lists show them
};

namespace PartCatalogue {

std::string CategoryOf(std::string_view itemType);  // the type without its level and without "RPL_"
// Whether the player knows the part: they have it, may build it, or could research it. A part that is made from a
// blueprint is known once the player has the part or a piece of its blueprint.
bool IsSeen(const std::string& itemType);
// Whether the ship or module has a slot for the part and is of the right kind. `CanEquip` also checks whether the
// player has the part.
bool IsMadeFor(const Context& item, const BaseObjectController& object);

std::vector<GenericCategory> Sort(std::vector<std::string> items);  // into categories, in the order of lists
// All parts that the player sees for a ship or module, and the parts that are already in it.
std::vector<GenericCategory> ListFor(const BaseObjectController& object);

// Whether the player could research a part that they can't have yet. `ResearchBusy`: the laboratory works on something
// else.
enum class ResearchState { CanResearch, Researching, ResearchBusy, NotResearchable };
ResearchState ResearchStateOf(const Context& item);

// ---- Ships and modules alike ----

const std::vector<EquipedComponent>& EquipmentOf(const BaseObjectController& object);
bool CanEquip(const BaseObjectController& object, std::string_view itemType);
// ids of a design's parts that use up one of the player's items
const std::vector<std::string>& SparesIn(const BaseObjectController& object);

}  // namespace PartCatalogue
}  // namespace qd
