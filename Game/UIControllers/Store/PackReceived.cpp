#include "Game/UIControllers/Store/PackReceived.h"
#include "Game/Doors/DialogStacking.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class PackReceivedDialog : public DialogController {
    DESCRIBED(PackReceivedDialog, DialogController)
    METHOD(OnInventoryClick);
    DESCRIBED_END
public:
    void InitDialog(PackReceivedInitData& record) {
        constexpr std::string_view NODE_PATH = "dialog.packReceived";
        Context::Root().ClearData(NODE_PATH);
        Context& node = *Context::Root().Get(NODE_PATH);
        node.SetPlainText("name", record.Goods.Name);
        int count = 0;
        for (const auto& [type, quantity, offerType] : record.Goods.Items) {
            if (quantity < 1) continue;
            Context& item = *node.Get("items." + std::to_string(count++));
            GameContextUtils::CreateSubItemContext(item, type);
            item.SetItem("quantity", quantity);
            item.SetPlainText("offerType", offerType);
            if (mHeld.empty() && IsHeld(item.GetValueOrElse("type.tag", ""))) mHeld = type;
        }
        Object().Get<ContextPathComponent>()->SetPath("/" + std::string(NODE_PATH));
        AudioEngine::PlayBank("strongboxclaim");
    }

    void OnInventoryClick() {
        CloseDialogsBeforeStore(this);
        Close();
        ItemActions::ShowHeld(OPEN_TO_TAB::DONT_CARE, mHeld);
    }
private:
    // Whether the inventory lists items with this tag. For example, ships and skins are listed elsewhere.
    static bool IsHeld(std::string_view tag) {
        constexpr std::string_view TAGS[] = {
            "MysteryBox", "TimeToken", "Consumable", "PersistentWeapon", "PersistentComponent"};
        return std::ranges::find(TAGS, tag) != std::end(TAGS);
    }

    std::string mHeld;  // the first item of the pack that is in the inventory
};
DESCRIBE(PackReceivedDialog)

static const RegisteredDialog RECEIVED_DIALOGS[] = {
    {"PackReceived", 30, 30, "GameAssets/UI/Desktop/DynamicOffers/PackReceivedDialog.template",
        &RegisteredDialogs::Add<PackReceivedDialog, PackReceivedInitData>},
};
static const RegisteredDialogs RECEIVED(RECEIVED_DIALOGS);

}  // namespace qd
