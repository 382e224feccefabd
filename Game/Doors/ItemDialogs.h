// Dialogs about items. A type is the id of a definition, such as "BOX_MISS_01". A path leads to the definition:
// "/objects.BOX_MISS_01".
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Makes the dialog open in front of all others. Only questions to the player and explanations of stats can still open
// in front of it. Call this before you queue the dialog.
void PutInFront(DialogInitProperties& record);
// Puts the dialog into the queue that has this priority. Dialogs with a smaller `place` are in front of it.
void PutIntoQueue(DialogInitProperties& record, int priority, int place, std::string_view tag);

// Shows an item's look, stats and requirements, in front of all other dialogs. For a blueprint, it shows the product
// and the pieces that are still missing.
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

// Lists everything that these loot tables can drop. If a table contains other tables, their loot is listed, too.
struct PossibleLootInitData : DialogInitProperties {
    explicit PossibleLootInitData(std::vector<std::string> lootTables) : LootTables(std::move(lootTables)) {}
    const std::vector<std::string> LootTables;
};

// ---- Parts ----

// Asks the player which ship to recycle for a material that can't be got in any other way.
struct CoreExtractionInitData : DialogInitProperties {
    explicit CoreExtractionInitData(std::string_view coreType) : CoreType(coreType) {}
    const std::string CoreType;
};
// Shows which ships and buildings have a certain part. `isToken` is true if a consumable item produces this part.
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
