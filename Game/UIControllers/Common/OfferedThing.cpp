#include "Game/UIControllers/Common/OfferedThing.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// "hullComponents.0" is "LB_01:GunA". For `HullSlotGroup` all of them stand in one text.
static std::string FittedTo(const Context& row) {
    std::string fitted;
    if (const Context* parts = row.Exists("hullComponents"))
        for (const std::string_view key : parts->Keys())
            if (const std::string part = TextAt(*parts, key); part.find(':') != part.npos)
                (fitted += fitted.empty() ? "" : ",") += part;
    return fitted;
}

void ShowOffered(std::string_view row) {
    Context* thing = Context::Root().Exists(row);
    const Context* type = thing ? thing->Exists("type") : nullptr;
    if (!type) return;
    const std::string fitted = TextAt(*type, "tag") == "Hull" ? FittedTo(*thing) : "";
    if (fitted.empty()) return ItemActions::ShowInfo(*type);
    thing->SetPlainText("fitted", fitted);
    const auto ship = New<ItemPopupInitData>(row);
    PutInFront(*ship);
    UIManager::Inst().QueueDialog(ship);
}

}  // namespace qd
