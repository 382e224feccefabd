#pragma once
#include "Platform/Base/Object.h"
#include <string>
#include <string_view>

namespace qd {

class Context;
class MysteryBoxController;
class WorkshopController;
enum class OPEN_TO_TAB;

// What a player can do with things that they hold, wherever a dialog shows one. Items are given by their definition:
// its node, or a path that leads there, "/instances.base.12.type" or "/objects.Scrap".
namespace ItemActions {
void ShowInfo(const Context& item);  // all about it, in front of what is seen now
bool HasInfo(const Context& item);   // false: its picture says it all

bool HasItems();  // the player holds anything: materials, boxes, tokens

void ShowHeld(OPEN_TO_TAB page, std::string_view type);  // chosen on that page; DONT_CARE: where such things are

// ---- The workshop ----

Ref<WorkshopController> Workshop();  // empty while there is none
void Craft(std::string_view recipeType, bool isInstant);
void BuyResourcesAndCraft(std::string_view recipeType);  // the server offers what is missing for coins

// ---- Boxes ----

MysteryBoxController* BoxOf(std::string_view path);  // null when the player has none of the kind
void OpenBoxes(MysteryBoxController& box, int count, std::string_view openedFrom = "workshop");
void OpenAllBoxes();
void ShowBoxes(const MysteryBoxController& box);  // in the inventory, where the player says how many to open
void ShowBoxInfo(std::string_view path);          // what may be inside

// ---- Time tokens ----

// the building whose work the token shortens, "/instances.base.30"; empty when there is none
std::string BuildingFor(std::string_view tokenPath);
void UseTimeToken(std::string_view tokenPath);

// ---- Parts that are used again and again, and tokens that stand for one ----

bool IsReusable(const Context& item);
void FindComponent(std::string_view path);  // which ships and buildings have it
void ScrapComponent(std::string_view path);

// ---- Tokens that upgrade a ship ----

bool IsHullToken(const Context& item);
void EquipToken(const Context& item);  // after the question which ship

// ---- Cores, which come from ships that are taken apart ----

bool CanExtractCore(const Context& item);
void ExtractCore(const Context& item);  // after the question which ship

// ---- Stacks ----

bool CanRecycle(const Context& item);
void Recycle(const Context& item);  // after the question how many

// ---- Fleets that have it on board ----

bool CanFindFleet(const Context& item);
void FindFleet(const Context& item);
}  // namespace ItemActions

}  // namespace qd
