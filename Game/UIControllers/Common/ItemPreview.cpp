#include "Game/UIControllers/Common/ItemPreview.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Lists the ship's parts and their slots as one text, such as "LB_01:GunA" for a gun in the slot LB_01.
static std::string ListFittedParts(const Context& row) {
    std::string fitted;
    if (const Context* parts = row.Exists("hullComponents"))
        for (const std::string_view key : parts->Keys())
            if (const std::string part = parts->GetValueOrElse(key, ""); part.find(':') != part.npos)
                (fitted += fitted.empty() ? "" : ",") += part;
    return fitted;
}

// Returns a dialog that shows what a commander gains, or null if the row offers no experience for one of the player's
// commanders.
static Ref<DialogInitProperties> CommanderGainDialogData(const Context& row, const Context& type) {
    if (row.GetValueOrElse("offerType", "") != "fleetCommanderXP") return nullptr;
    const auto gain = ItemMarketController::CommanderGain(row, type, row.GetValueOrElse("quantity", 0));
    if (gain.XP <= 0) return nullptr;
    const auto commander = New<FleetCommanderInfoInitData>(type.GetValueOrElse("type", ""));
    commander->OfferedXP = gain.XP;
    commander->LevelThen = gain.Level;
    return commander;
}

void ShowItemPreview(std::string_view row) {
    Context* thing = Context::Root().Exists(row);
    const Context* type = thing ? thing->Exists("type") : nullptr;
    if (!type) return;
    if (const Ref<DialogInitProperties> commander = CommanderGainDialogData(*thing, *type)) {
        PutInFront(*commander);
        return void(UIManager::Inst().QueueDialog(commander));
    }
    const std::string fitted = type->GetValueOrElse("tag", "") == "Hull" ? ListFittedParts(*thing) : "";
    if (fitted.empty()) return ItemActions::ShowInfo(*type);
    thing->SetPlainText("fitted", fitted);
    const auto ship = New<ItemPopupInitData>(row);
    PutInFront(*ship);
    UIManager::Inst().QueueDialog(ship);
}

void ShowPrizePreview(std::string_view type, std::string_view prize) {
    constexpr std::string_view NODE_PATH = "dialog.prizeShown";
    const Context* node = Context::Root().Exists(prize);
    if (!node) return;
    Context::Root().ClearData(NODE_PATH);
    const Ref<Context> row = Context::Root().Get(NODE_PATH);
    row->SetItem("type", ">!/objects." + std::string(type));
    for (const char* key : {"hullComponents", "shipStats"})
        if (node->Exists(key)) row->SetItem(key, fmt::format(">{}.{}", prize, key));
    ShowItemPreview(NODE_PATH);
}

}  // namespace qd
