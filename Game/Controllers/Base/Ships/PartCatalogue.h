// Which parts a player sees, and which a ship or module may carry: the one place for it.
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
// Whether the player knows of it: they have it, may build it, or could research it. What is made from a blueprint they
// know once they have it, or a piece of the blueprint.
bool IsSeen(const std::string& itemType);
// Whether that ship or module has a slot for it and is of the right kind. Not whether the player has one: `CanEquip`.
bool IsMadeFor(const Context& item, const BaseObjectController& object);

std::vector<GenericCategory> Sort(std::vector<std::string> items);  // as lists show them
// All that the player sees for a ship or module, and what already stands in it.
std::vector<GenericCategory> ListFor(const BaseObjectController& object);

// What the player could do for a part that they can't have yet; "busy": its lab works on something else.
enum class ResearchState { CanResearch, Researching, ResearchBusy, NotResearchable };
ResearchState ResearchStateOf(const Context& item);

// ---- Ships and modules alike ----

const std::vector<EquipedComponent>& EquipmentOf(const BaseObjectController& object);
bool CanEquip(const BaseObjectController& object, std::string_view itemType);
// parts of a design that use up an item: their ids
const std::vector<std::string>& SparesIn(const BaseObjectController& object);

}  // namespace PartCatalogue
}  // namespace qd
