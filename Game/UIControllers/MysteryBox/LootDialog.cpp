#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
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
        mTables = record.LootTables;
        m_ItemTable->OnItemSelected.Add<&LootDialogController::ResponseOnChosen>(this);
        if (const Ref<BaseController> base = doors::RootView::Base()) {
            base->OnLootTableOverrideComplete.Add<&LootDialogController::PopulateTable>(this);
            base->Requests().RequestOwnLoot(mTables);
        }
        PopulateTable();
    }
private:
    void PopulateTable() {
        const LootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
            doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
        std::vector<std::string> paths = LootHelper::GetLootItems(mTables, versions, true, true);
        for (std::string& path : paths) path.insert(0, "/");
        m_ItemTable->ShowItems(paths);
    }

    void ResponseOnChosen(const Value&, std::string_view path) {
        if (const Context* item = Context::Root().Exists(std::string(path) + ".type")) ItemActions::ShowInfo(*item);
    }

    std::vector<std::string> mTables;
};
DESCRIBE(LootDialogController)

static const DialogRow LOOT_DIALOGS[] = {
    {"Loot", 50, 5, "UIAssets/MysteryBox/LootDialog.template", &DialogList::Add<LootDialogController, LootInitData>},
};
static const DialogList LOOT_LIST(LOOT_DIALOGS);

}  // namespace qd
