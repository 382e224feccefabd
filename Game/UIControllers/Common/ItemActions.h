#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <string_view>

namespace qd {

class Context;
class MysteryBoxController;
class WorkshopController;
enum class OPEN_TO_TAB;

// What the player can do with items. An item is given as its definition, or as a path to it in the data tree, such as
// "/instances.base.12.type" or "/objects.Scrap".
namespace ItemActions {
void ShowInfo(const Context& item);
bool HasInfo(const Context& item);  // false if a dialog would only repeat what the item's picture says

bool HasItems();  // whether the player has any materials, boxes, tokens or reusable parts

// Opens the inventory with this item selected. If `page` is `DONT_CARE`, opens the page that lists such items.
void ShowHeld(OPEN_TO_TAB page, std::string_view type);

// ---- The workshop ----

Ref<WorkshopController> Workshop();  // null if the player has none
void Craft(std::string_view recipeType, bool isInstant);
void BuyResourcesAndCraft(std::string_view recipeType);  // if resources are missing, the server offers them for coins

// ---- Boxes ----

MysteryBoxController* BoxOf(std::string_view path);  // null if the player has no box of this kind
void OpenBoxes(MysteryBoxController& box, int count, std::string_view openedFrom = "workshop");
void OpenAllBoxes();
void ShowBoxes(const MysteryBoxController& box);  // opens the inventory
void ShowBoxInfo(std::string_view path);

// ---- Time tokens ----

// The building whose work the token can shorten, such as "/instances.base.30". Empty if there is none.
std::string BuildingFor(std::string_view tokenPath);
void UseTimeToken(std::string_view tokenPath);

// ---- Reusable parts, and the tokens from which they are made ----

bool IsReusable(const Context& item);
void FindComponent(std::string_view path);
void ScrapComponent(std::string_view path);

// ---- Tokens that upgrade a ship ----

bool IsHullToken(const Context& item);
void EquipToken(const Context& item);  // asks the player for the ship first

// ---- Cores, which are extracted from ships ----

bool CanExtractCore(const Context& item);
void ExtractCore(const Context& item);  // asks for the ship first

// ---- Recycling items ----

bool CanRecycle(const Context& item);
void Recycle(const Context& item);  // asks the player how many first

// ---- Fleets that carry the item ----

bool CanFindFleet(const Context& item);
void FindFleet(const Context& item);
}  // namespace ItemActions

}  // namespace qd
