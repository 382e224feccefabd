#pragma once
#include "Platform/Base/Slot.h"
#include <string_view>

// Dialogs that those below open or ask.
namespace qd::doors::Dialogs {

// For the process of the object at this place of the tree. False when the player has no time tokens for it.
enum class IfItCosts { ONLY, ANYWAY };
inline Slot<bool(std::string_view contextPath, IfItCosts ifItCosts, std::string_view targetToken)> SpawnTimeTokensUsageDialog;     // chosen at once; may be empty
// The dialog opens by itself once a new module of this type is being built. The answer is yes once.
inline Slot<void(std::string_view moduleType)> QueueTimeTokenUsagePopupOnModuleCreate;
inline Slot<bool(std::string_view moduleType)> ShouldTimeTokenUsagePopupBeQueued;

// Explains a stat of the item at that place. What the item is compared with may be empty.
inline Slot<void(std::string_view infoPath, std::string_view stat, std::string_view otherPath)> ShowStatInfo;

// What a blueprint makes, and its pieces, in front of all dialogs. "/objects.BLU_X".
inline Slot<void(std::string_view blueprintPath)> SpawnBlueprintsInfoPopup;

inline Slot<void(std::string_view labId, std::string_view researchType)> SpawnResearchDialog;      // the type may be empty
inline Slot<void(std::string_view moduleType)> SpawnConstructDialog;               // chosen in it; may be empty
inline Slot<void(std::string_view urlOverride)> OpenCommunityNewsFeedDialog;       // without an address the usual news
inline Slot<void()> SpawnAccountsDialog;                // how the player signs in, and could
inline Slot<void()> SpawnShipFactoryDialog;             // a new ship
inline Slot<void(std::string_view fleetId)> SpawnRepairYardAtFleet;        // the hangar; empty: at its first fleet
inline Slot<void(std::string_view recipe)> SpawnCraftingDialog;        // the workshop; without a recipe, all of it
inline Slot<void()> SpawnFleetCommanderDialog;          // all of them
inline Slot<void()> PromptUserToUpgradeFromGuest;       // asks whether a guest wants that

}  // namespace qd::doors::Dialogs
