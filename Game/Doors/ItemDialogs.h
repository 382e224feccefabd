// What is about items. Types are those of definitions, "BOX_MISS_01"; paths lead to one, "/objects.BOX_MISS_01".
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Call it before you queue the dialog: that opens in front of all others, also of earlier ones that were put there.
// Only questions and stats still open in front of it.
void PutInFront(DialogInitProperties& record);
// Puts the dialog in front of those in the queue with that priority: smaller places come first.
void PutBefore(DialogInitProperties& record, int priority, int place, std::string_view tag);

// Everything about an item, in front of any dialog: what it looks like, what it can do, what it needs. Of a blueprint
// it is what that makes, and the pieces that are still missing.
//     OpenDialog<ItemPopupInitData>("/objects.GunB", "/objects.GunA");
struct ItemPopupInitData : DialogInitProperties {
    explicit ItemPopupInitData(std::string_view item, std::string_view other = {}) : ItemPath(item), OtherPath(other) {}
    std::string ItemPath;   // a definition, or what the player has
    std::string OtherPath;  // what it is compared with
    struct Action {
        std::string Text;  // "[/s.recycle]"
        Ref<Call> OnClick;
        std::string Look = "button.second";
    };
    std::vector<Action> Actions;  // up to three buttons; each closes the popup first
};

// Explains a stat of the item at that place. What the item is compared with may be empty.
struct StatInfoInitData : DialogInitProperties {
    StatInfoInitData(std::string_view item, std::string_view stat, std::string_view other)
        : ItemPath(item), Stat(stat), OtherPath(other) {}
    const std::string ItemPath, Stat, OtherPath;
};

// All blueprints of the game, by what they make.
struct BlueprintsInitData : DialogInitProperties {
    explicit BlueprintsInitData(std::string_view blueprint = {}) : TargetBlueprintContextPath(blueprint) {}
    std::string TargetBlueprintContextPath;  // chosen first: "objects.BLU_X"
    int TargetTab = 0;                       // from 1 on; else the one that the player saw last
};

// ---- Boxes ----

// What may be in a kind of box.
struct MysteryBoxInfoInitData : DialogInitProperties {
    explicit MysteryBoxInfoInitData(std::string_view boxType) : BoxType(boxType) {}
    const std::string BoxType;
};
struct MysteryUnboxInitData : DialogInitProperties {
    // "workshop", "market", "notification"
    MysteryUnboxInitData(std::string_view boxId, std::string_view openedFrom);
    const std::string BoxId, OpenedFrom;
    static constexpr int UNBOX_DIALOGS = 41;  // their queue
    static inline int BOX_PRIORITY = 0;       // several boxes open one after another
    static std::string TagOf(std::string_view boxId) { return "MysteryUnbox_" + std::string(boxId); }
};
// Opens that many boxes of one kind, or without a box all that the player has.
struct MysteryUnboxAllInitData : DialogInitProperties {
    explicit MysteryUnboxAllInitData(std::string_view boxId = {}, int quantity = 0);
    const std::string TargetMysteryBox;
    const int TargetBoxQuantity;
    int Opened = 0, Failed = 0;  // some were opened already, and what was in them is to be shown
    std::string Items;
};

// All that some tables can drop, with the tables in them: "LOOT_PATROL".
struct LootInitData : DialogInitProperties {
    explicit LootInitData(std::vector<std::string> lootTables) : LootTables(std::move(lootTables)) {}
    const std::vector<std::string> LootTables;
};

// ---- Parts ----

// Asks which ship to take apart for a material that comes from nowhere else.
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
// Takes spare parts apart.
struct ScrapPersistentComponentInitData : DialogInitProperties {
    ScrapPersistentComponentInitData(std::string_view itemType, bool isToken) : ItemType(itemType), IsToken(isToken) {}
    const std::string ItemType;
    const bool IsToken;
};

}  // namespace qd
