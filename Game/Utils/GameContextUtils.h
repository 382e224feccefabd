#pragma once
#include "Lib/Engine/GameData/Context.h"
#include <array>

namespace qd {

// Empty when there is none.
inline std::string TextAt(const Context& context, std::string_view path) { return context.GetValueOrElse(path, ""); }
// Null when there is none.
inline const Context* DefinitionOf(std::string_view type) {
    return type.empty() ? nullptr : Context::Root().Exists("objects." + std::string(type));
}

// Small rules about items and names of the data tree, for all dialogs.
namespace GameContextUtils {
// ---- How many the player may have ----

// What to bind to for `GetRemainingTillMax`: the held amount and the limit.
const std::array<const char*, 2>& GetRemainingTillMaxBindPaths(const Context& item);
// How many more the player may get, at least 0. With `checkNonPersistent` it is -1, "no limit", for things that aren't
// kept. Of an item with a soft cap any number may come at once while there is room for one, up to `GetRemainingInLife`.
int GetRemainingTillMax(const Context& item, bool& hasSoftCap, bool checkNonPersistent = false);
// Some items have a "lifeTimeCap": how many a player gets in all, with those that are used up. What goes beyond is
// lost.
int GetRemainingInLife(const Context& item);
bool IsBaseModuleRestrictionMet(const Context& item);  // whether the player has the modules that it requires

// ---- Themes ----

// Leads `outputKey` to `path`.`value`, or, when that doesn't exist, where the default redirect leads.
void CreateRedirect(std::string_view value, std::string_view path, Context& output, std::string_view outputKey,
    std::string_view defaultRedirect, bool isConstantRedirect);
std::string MapFactionName(std::string_view faction);  // as files and paths call it
std::string GetFactionFromContext(const Context& context);

// ---- Pictures ----

// Texts with placeholders, to be filled from the item. For formations, which are drawn, paths to values instead.
struct ContextImageInfo {
    std::string ItemRootPath, ItemIcon;                 // folder and file; a formation's definition and nothing
    std::string BlueprintPieces, BlueprintTotalPieces;  // formations only; how many there are, or "1"
};
struct TypeImageInfoFlags {
    bool IgnoreBlueprintImage = false;         // always the finished object
    bool UseSmallBoxPath = false;              // small mystery boxes
    bool HandleFormations = false;             // the caller can draw formations
    bool HideBlueprintIfCreditsOwned = false;  // the finished object once the player has one
};
// `pathAppend` leads from the item to its definition, "type." or nothing.
ContextImageInfo GetTypeImageInfo(
    const Context& item, std::string_view itemTag, const std::string& pathAppend, const TypeImageInfoFlags& flags);

// ---- Items in lists ----

// Where a definition keeps what the player gets in the end; empty when it is the thing itself.
std::string_view GetCompletedItemSubContextString(std::string_view tag);
// What a row shows of an object: "type", "completedItem", "itemRootPath", "itemIcon" and "itemTypeIconPath".
void CreateSubItemContext(Context& row, std::string_view objectType);
// The same without the last, for a row whose "type" is there already. A blueprint with all its pieces shows the
// finished object.
void SetupCompleteItemContext(Context& row);
// For a row whose "type" is something else: "picture", "icon" and "sprite" of so many of an object as plain texts, and
// "count". As many pieces as a blueprint has are the blueprint.
void WriteLook(Context& row, const std::string& objectType, int quantity);
void SetupDefaultCostTree(Context& context);  // each main resource, at no cost
// the stats that the list of this name shows, in order
std::vector<std::string> GetStats(std::string_view statName);

// ---- Fleets ----

bool IsSectorFleet(std::string_view type, int level);  // false: players meet it on planets
// the kinds of damage that a fleet resists, in words; empty: none
std::string GetResistanceString(const Context& context, bool skipFleetTemplateLookup = false);
}  // namespace GameContextUtils

}  // namespace qd
