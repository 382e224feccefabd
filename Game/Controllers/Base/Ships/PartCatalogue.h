// Decides which parts players see, and which parts a ship or building can carry.
#pragma once
#include "Game/Controllers/Base/Ships/EquipmentList.h"
#include "Game/Utils/TBarHelper.h"

namespace qd {

class BaseObjectController;

// A gun or another part, in all its levels. Versions of the part that have "RPL_" in their type belong to it, too.
struct GenericCategory {
    std::string Category;  // the type of the part without its level, as `CategoryOf` returns it
    TBarHelper::CATEGORY_FILTERS TabGroup = TBarHelper::None;
    std::vector<std::string> Items;  // the types of the parts, in the order in which lists show them
};

namespace PartCatalogue {

// the type without its level and without "RPL_", the mark of a replacement part
std::string CategoryOf(std::string_view itemType);
// Whether the player sees the part in lists: they have it, can build or research it, or have a piece of its blueprint.
bool IsSeen(const std::string& itemType);
// Whether the ship or building is of the right kind for the part, and has a slot for it. `CanEquip` also checks whether
// the player has the part.
bool IsMadeFor(const Context& item, const BaseObjectController& object);

// Sorts parts into categories. Lists show the categories and parts in the order of the result.
std::vector<GenericCategory> Sort(std::vector<std::string> items);
// The parts that the player sees for a ship or building, together with those that are in it now.
std::vector<GenericCategory> ListFor(const BaseObjectController& object);

// Whether the player can research a part that they don't have. `ResearchBusy`: the laboratory is doing other research.
enum class ResearchState { CanResearch, Researching, ResearchBusy, NotResearchable };
ResearchState ResearchStateOf(const Context& item);

// ---- For ships and buildings ----

const std::vector<EquipedComponent>& EquipmentOf(const BaseObjectController& object);
bool CanEquip(const BaseObjectController& object, std::string_view itemType);
// The ids of those parts in an unsaved design that come from the player's stock.
const std::vector<std::string>& StockPartsIn(const BaseObjectController& object);

}  // namespace PartCatalogue
}  // namespace qd
