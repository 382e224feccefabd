#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <array>

namespace qd {

// The definition of a type, or null for a type without one.
inline const Context* DefinitionOf(std::string_view type) {
    return type.empty() ? nullptr : Context::Root().Exists("objects." + std::string(type));
}

// Functions about items that many dialogs use.
namespace GameContextUtils {
// ---- Limits of what the player may have ----

// The paths of the two values on which `GetRemainingTillMax` depends: the amount that the player has, and the limit.
// Labels can be bound to them.
const std::array<const char*, 2>& GetRemainingTillMaxBindPaths(const Context& item);
// Returns how many more of an item the player may get. With `checkNonPersistent`, returns -1 for objects that aren't
// kept in the player's stock. `hasSoftCap` becomes true if the limit is soft: a player who is still below it can get
// more than the returned number at once, but no more than `GetRemainingInLife`.
int GetRemainingTillMax(const Context& item, bool& hasSoftCap, bool checkNonPersistent = false);
// How many more of an item the player can ever get. Some items have a limit for this, their "lifeTimeCap", which also
// counts those that are used up.
int GetRemainingInLife(const Context& item);
bool IsBaseModuleRestrictionMet(const Context& item);

// ---- Themes ----

// Writes a link into `output`, at the key `outputKey`. The link leads to the node `value` below `path`. If there is no
// such node, writes the link `defaultRedirect` instead.
void CreateRedirect(std::string_view value, std::string_view path, Context& output, std::string_view outputKey,
    std::string_view defaultRedirect, bool isConstantRedirect);
std::string MapFactionName(std::string_view faction);  // the name of a faction in files and paths
std::string GetFactionFromContext(const Context& context);

// ---- Pictures ----

// Says where the picture of an item is. The texts can have placeholders, which the item's values fill in. Formations
// have no picture, as they are drawn from their definition.
struct ContextImageInfo {
    // The folder and the file of the picture. For a formation, `ItemRootPath` is the path of its definition, and
    // `ItemIcon` is empty.
    std::string ItemRootPath, ItemIcon;
    // Only set for formations. The paths of two numbers: how many pieces the player has, and how many there are. For a
    // prize that is a single piece, `BlueprintPieces` is "1" and not a path.
    std::string BlueprintPieces, BlueprintTotalPieces;
};
struct TypeImageInfoFlags {
    bool IgnoreBlueprintImage = false;         // always shows the finished object, never a blueprint
    bool UseSmallBoxPath = false;              // shows the small picture of mystery boxes
    bool HandleFormations = false;             // set it if the caller can draw formations
    bool HideBlueprintIfCreditsOwned = false;  // shows the finished object if the player has one already
};
// `pathAppend` is the part of the path from the item to its definition: "type." or an empty text.
ContextImageInfo GetTypeImageInfo(
    const Context& item, std::string_view itemTag, const std::string& pathAppend, const TypeImageInfoFlags& flags);

// ---- Items in lists ----

// The definitions of blueprints and of some other items have a link to the finished object. Returns the key of this
// link for definitions with this `tag`, or an empty text if they have none.
std::string_view GetCompletedItemSubContextString(std::string_view tag);
// Writes the values that a row needs to show an object: "type", "completedItem", "itemRootPath", "itemIcon" and
// "itemTypeIconPath".
void CreateSubItemContext(Context& row, std::string_view objectType);
// Writes the same values as `CreateSubItemContext`, except "itemTypeIconPath", to a row that already has its "type". If
// the player has all pieces of a blueprint, the row shows the finished object.
void SetupCompleteItemContext(Context& row);
// Writes to a row what an object looks like: "picture", "icon", "sprite" and "count". The row's own "type" isn't used.
// If `quantity` is enough for a whole blueprint, "count" is 1.
void WriteLook(Context& row, const std::string& objectType, int quantity);
void SetupDefaultCostTree(Context& context);  // writes a cost of 0 for each main resource
std::vector<std::string> GetStats(std::string_view statName);

// ---- Fleets ----

// whether players find fleets of this type and level in sectors, and not on planets
bool IsSectorFleet(std::string_view type, int level);
// The kinds of damage that a fleet resists, as a text for players. Empty if there are none.
std::string GetResistanceString(const Context& context, bool skipFleetTemplateLookup = false);
}  // namespace GameContextUtils

}  // namespace qd
