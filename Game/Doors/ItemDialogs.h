// Dialogs about items. A type is the id of a definition, such as "BOX_MISS_01". A path leads to the definition:
// "/objects.BOX_MISS_01".
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Call it before you queue the dialog. The dialog then opens in front of all others, even those that were put in front
// before. Only questions and explanations of stats still open in front of it.
void PutInFront(DialogInitProperties& record);
// Puts the dialog at this place in the queue with that priority. Dialogs with smaller places are in front of it.
void PutBefore(DialogInitProperties& record, int priority, int place, std::string_view tag);

// Shows everything about an item, in front of any dialog: its look, its stats, its requirements. For a blueprint, it
// shows the product and the pieces that are still missing.
//     OpenDialog<ItemPopupInitData>("/objects.GunB", "/objects.GunA");
struct ItemPopupInitData : DialogInitProperties {
    explicit ItemPopupInitData(std::string_view item, std::string_view other = {}) : ItemPath(item), OtherPath(other) {}
    std::string ItemPath;   // the path of a definition, or of an item that the player has
    std::string OtherPath;  // the path of the item with which it is compared
    struct Action {
        std::string Text;  // the button's text, such as "[/s.recycle]"
        Ref<Call> OnClick;
        std::string Look = "button.second";
    };
    std::vector<Action> Actions;  // up to three buttons, which also close the popup
};

// Explains a stat of an item. `other` is what the item is compared with, and may be empty.
struct StatInfoInitData : DialogInitProperties {
    StatInfoInitData(std::string_view item, std::string_view stat, std::string_view other)
        : ItemPath(item), Stat(stat), OtherPath(other) {}
    const std::string ItemPath, Stat, OtherPath;
};

// Shows all blueprints of the game, sorted by their products.
struct BlueprintsInitData : DialogInitProperties {
    explicit BlueprintsInitData(std::string_view blueprint = {}) : TargetBlueprintContextPath(blueprint) {}
    std::string TargetBlueprintContextPath;  // the blueprint that is selected at first, such as "objects.BLU_X"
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
    static constexpr int UNBOX_DIALOGS = 41;  // the priority of the queue for these dialogs
    static inline int BOX_PRIORITY = 0;       // rises with each box, so that several boxes open one after another
    static std::string TagOf(std::string_view boxId) { return "MysteryUnbox_" + std::string(boxId); }
};
// Opens `quantity` boxes of the same kind. Without a `boxId`, opens all boxes that the player has.
struct MysteryUnboxAllInitData : DialogInitProperties {
    explicit MysteryUnboxAllInitData(std::string_view boxId = {}, int quantity = 0);
    const std::string TargetMysteryBox;
    const int TargetBoxQuantity;
    // Set if the boxes were opened before this dialog: how many were opened, how many couldn't be, and what they
    // contained.
    int Opened = 0, Failed = 0;
    std::string Items;
};

// Lists all loot that these loot tables can drop, such as "LOOT_PATROL", and the loot of the tables in them.
struct LootInitData : DialogInitProperties {
    explicit LootInitData(std::vector<std::string> lootTables) : LootTables(std::move(lootTables)) {}
    const std::vector<std::string> LootTables;
};

// ---- Parts ----

// Some materials can only be got by recycling a ship. Asks the player which ship to recycle for this one.
struct CoreExtractionInitData : DialogInitProperties {
    explicit CoreExtractionInitData(std::string_view coreType) : CoreType(coreType) {}
    const std::string CoreType;
};
// Shows which ships and buildings have a certain part. If `isToken` is true, the type is that of a consumable that
// stands for a part.
struct FindPersistentComponentInitData : DialogInitProperties {
    FindPersistentComponentInitData(std::string_view componentType, bool isToken)
        : ComponentType(componentType), IsToken(isToken) {}
    const std::string ComponentType;
    const bool IsToken;
};
// Lets the player recycle spare parts.
struct ScrapPersistentComponentInitData : DialogInitProperties {
    ScrapPersistentComponentInitData(std::string_view itemType, bool isToken) : ItemType(itemType), IsToken(isToken) {}
    const std::string ItemType;
    const bool IsToken;
};

}  // namespace qd
