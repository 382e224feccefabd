#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/Utils/Loot/LootHelper.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// What can be won. A tap tells more of an item.
class LootDialogController : public DialogController {
    DESCRIBED(LootDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    DESCRIBED_END
public:
    void InitDialog(LootInitData& record) {
        const LootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
            doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
        std::vector<std::string> paths = LootHelper::GetLootItems(record.LootTables, versions, true, true);
        for (std::string& path : paths) path = "/" + path + ".type";
        m_ItemTable->OnItemSelected.Add<&LootDialogController::ResponseOnChosen>(this);
        m_ItemTable->ShowItems(paths);
    }
private:
    void ResponseOnChosen(const Value&, std::string_view path) {
        if (const Context* item = Context::Root().Exists(path)) ItemActions::ShowInfo(*item);
    }
};
DESCRIBE(LootDialogController)

static const DialogRow LOOT_DIALOGS[] = {
    {"Loot", 50, 5, "UIAssets/MysteryBox/LootDialog.template", &DialogList::Add<LootDialogController, LootInitData>},
};
static const DialogList LOOT_LIST(LOOT_DIALOGS);

}  // namespace qd
