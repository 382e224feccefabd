// Dialogs about items. Types are those of definitions, "BOX_MISS_01". Paths lead to a definition,
// "/objects.BOX_MISS_01".
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Call it before you queue the dialog: it then opens in front of all others, also of those that were put in front
// before. Only questions and stats still open in front of it.
void PutInFront(DialogInitProperties& record);
// Puts the dialog in front of those in the queue with that priority: smaller places come first.
void PutBefore(DialogInitProperties& record, int priority, int place, std::string_view tag);

// Everything about an item, in front of any dialog: what it looks like, what it can do, what it needs. Of a blueprint
// it is what that makes, and the pieces that are still missing.
//     OpenDialog<ItemPopupInitData>("/objects.GunB", "/objects.GunA");
struct ItemPopupInitData : DialogInitProperties {
    explicit ItemPopupInitData(std::string_view item, std::string_view other = {}) : ItemPath(item), OtherPath(other) {}
    std::string ItemPath;   // a definition, or an item of the player
    std::string OtherPath;  // the item with which it is compared
    struct Action {
        std::string Text;  // "[/s.recycle]"
        Ref<Call> OnClick;
        std::string Look = "button.second";
    };
    std::vector<Action> Actions;  // up to three buttons; each closes the popup first
};

// Explains a stat of an item. `other` is what the item is compared with, and may be empty.
struct StatInfoInitData : DialogInitProperties {
    StatInfoInitData(std::string_view item, std::string_view stat, std::string_view other)
        : ItemPath(item), Stat(stat), OtherPath(other) {}
    const std::string ItemPath, Stat, OtherPath;
};

// All blueprints of the game, by what they make.
struct BlueprintsInitData : DialogInitProperties {
    explicit BlueprintsInitData(std::string_view blueprint = {}) : TargetBlueprintContextPath(blueprint) {}
    std::string TargetBlueprintContextPath;  // selected at first: "objects.BLU_X"
    int TargetTab = 0;                       // counted from 1; 0: the tab that the player saw last
};

// ---- Boxes ----

// Lists what a box of this type may contain.
struct MysteryBoxInfoInitData : DialogInitProperties {
    explicit MysteryBoxInfoInitData(std::string_view boxType) : BoxType(boxType) {}
    const std::string BoxType;
};
struct MysteryUnboxInitData : DialogInitProperties {
    // `openedFrom` is "workshop", "market" or "notification".
    MysteryUnboxInitData(std::string_view boxId, std::string_view openedFrom);
    const std::string BoxId, OpenedFrom;
    static constexpr int UNBOX_DIALOGS = 41;  // the queue of these dialogs
    static inline int BOX_PRIORITY = 0;       // several boxes open one after another
    static std::string TagOf(std::string_view boxId) { return "MysteryUnbox_" + std::string(boxId); }
};
// Opens that many boxes of one kind, or without a box all that the player has.
struct MysteryUnboxAllInitData : DialogInitProperties {
    explicit MysteryUnboxAllInitData(std::string_view boxId = {}, int quantity = 0);
    const std::string TargetMysteryBox;
    const int TargetBoxQuantity;
    // boxes that were opened already: what was in them is still to be shown
    int Opened = 0, Failed = 0;
    std::string Items;
};

// Lists all loot that these tables and the tables in them can drop: "LOOT_PATROL".
struct LootInitData : DialogInitProperties {
    explicit LootInitData(std::vector<std::string> lootTables) : LootTables(std::move(lootTables)) {}
    const std::vector<std::string> LootTables;
};

// ---- Parts ----

// Asks which ship to take apart for a material that can't be had in any other way.
struct CoreExtractionInitData : DialogInitProperties {
    explicit CoreExtractionInitData(std::string_view coreType) : CoreType(coreType) {}
    const std::string CoreType;
};
// Shows which ships and buildings have a part fitted. A token is a consumable that stands for a part.
struct FindPersistentComponentInitData : DialogInitProperties {
    FindPersistentComponentInitData(std::string_view componentType, bool isToken)
        : ComponentType(componentType), IsToken(isToken) {}
    const std::string ComponentType;
    const bool IsToken;
};
// Lets the player take spare parts apart.
struct ScrapPersistentComponentInitData : DialogInitProperties {
    ScrapPersistentComponentInitData(std::string_view itemType, bool isToken) : ItemType(itemType), IsToken(isToken) {}
    const std::string ItemType;
    const bool IsToken;
};

}  // namespace qd
