#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <array>

namespace qd {

// The definition of a type, or null for a type without one.
inline const Context* DefinitionOf(std::string_view type) {
    return type.empty() ? nullptr : Context::Root().Exists("objects." + std::string(type));
}

// Small rules about items and names of the data tree, for all dialogs.
namespace GameContextUtils {
// ---- How many the player may have ----

// Paths of the two values on which `GetRemainingTillMax` depends, to bind to: the held amount and the limit.
const std::array<const char*, 2>& GetRemainingTillMaxBindPaths(const Context& item);
// How many more the player may get, at least 0. With `checkNonPersistent` it is -1, "no limit", for objects that aren't
// kept in the player's stock. While there is room for one item with a soft cap, any number may come at once, up to
// `GetRemainingInLife`.
int GetRemainingTillMax(const Context& item, bool& hasSoftCap, bool checkNonPersistent = false);
// Some items have a "lifeTimeCap": how many a player gets in all, with those that are used up. What goes beyond is
// lost.
int GetRemainingInLife(const Context& item);
bool IsBaseModuleRestrictionMet(const Context& item);  // whether the player has the modules that it requires

// ---- Themes ----

// Makes `outputKey` a link to `path`.`value`, or `defaultRedirect` when that doesn't exist.
void CreateRedirect(std::string_view value, std::string_view path, Context& output, std::string_view outputKey,
    std::string_view defaultRedirect, bool isConstantRedirect);
std::string MapFactionName(std::string_view faction);  // the name of a faction in files and paths
std::string GetFactionFromContext(const Context& context);

// ---- Pictures ----

// Where the picture of an item is: texts with placeholders that the item fills in. For formations, which are drawn,
// paths to values instead.
struct ContextImageInfo {
    std::string ItemRootPath, ItemIcon;  // folder and file; for formations the path of the definition, and nothing
    std::string BlueprintPieces, BlueprintTotalPieces;  // formations only: paths to the held and to all pieces, or "1"
};
struct TypeImageInfoFlags {
    bool IgnoreBlueprintImage = false;         // always shows the finished object, never a blueprint
    bool UseSmallBoxPath = false;              // shows mystery boxes by their small picture
    bool HandleFormations = false;             // set it if the caller can draw formations
    bool HideBlueprintIfCreditsOwned = false;  // shows the finished object once the player has one
};
// `pathAppend` leads from the item to its definition, "type." or nothing.
ContextImageInfo GetTypeImageInfo(
    const Context& item, std::string_view itemTag, const std::string& pathAppend, const TypeImageInfoFlags& flags);

// ---- Items in lists ----

// The key below a definition where the object lies that the player gets in the end; empty when it is the definition
// itself.
std::string_view GetCompletedItemSubContextString(std::string_view tag);
// What a row shows of an object: "type", "completedItem", "itemRootPath", "itemIcon" and "itemTypeIconPath".
void CreateSubItemContext(Context& row, std::string_view objectType);
// The same without "itemTypeIconPath", for a row that has its "type" already. A blueprint with all its pieces shows the
// finished object.
void SetupCompleteItemContext(Context& row);
// For a row whose "type" is something else: writes "picture", "icon" and "sprite" of an object as plain texts, and its
// "count". All pieces of a blueprint together count as one blueprint.
void WriteLook(Context& row, const std::string& objectType, int quantity);
void SetupDefaultCostTree(Context& context);  // writes a cost of 0 for each main resource
// the stats that the list of this name shows, in order
std::vector<std::string> GetStats(std::string_view statName);

// ---- Fleets ----

bool IsSectorFleet(std::string_view type, int level);  // whether players meet it in sectors, not on planets
// the kinds of damage that a fleet resists, in words; empty: none
std::string GetResistanceString(const Context& context, bool skipFleetTemplateLookup = false);
}  // namespace GameContextUtils

}  // namespace qd
