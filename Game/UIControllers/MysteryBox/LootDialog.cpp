#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Loot/LootProgress.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Lists loot that the player can win. Some loot is won step by step. Then the list says which step the player has
// reached, and scrolls to the next item.
class LootDialogController : public DialogController {
    DESCRIBED(LootDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    DESCRIBED_END
public:
    void InitDialog(PossibleLootInitData& record) {
        mTables = record.LootTables;
        m_ItemTable->OnItemSelected.Add<&LootDialogController::ResponseOnChosen>(this);
        if (const Ref<BaseController> base = doors::RootView::Base()) {
            base->OnLootTableOverrideComplete.Add<&LootDialogController::PopulateTable>(this);
            base->OnBlueprintComplete.Add<&LootDialogController::PopulateTable>(this);
            base->Requests().RequestOwnLoot(mTables);
        }
        PopulateTable();
    }
private:
    void PopulateTable() {
        const CurrentLootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
            doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
        const LootProgress progress = LootProgress::In(mTables, versions);
        WriteProgress(progress);
        std::vector<std::string> rows;
        const std::vector<std::string> items = LootHelper::GetLootItems(mTables, versions, true, true);
        if (!progress.Title.empty() && !items.empty()) rows.push_back(Context::Root().Process(progress.Title));
        int step = 0, next = -1;
        for (const std::string& path : items) {
            const Context& item = Context::Root().At(path);
            const int own = item.GetValueOrElse("tier", 0);
            if (progress.Last > 0 && own != std::exchange(step, own)) rows.push_back(HeadingOf(own, progress));
            if (path == progress.Next) next = static_cast<int>(rows.size());
            rows.push_back("/" + path);
        }
        m_ItemTable->ShowItems(rows);
        if (progress.Last > 0 && next > 0) m_ItemTable->JumpToItem(next);
    }

    static std::string HeadingOf(int step, const LootProgress& progress) {
        Context& node = *Context::Root().Get("dialog.lootProgressContext");
        node.SetItem("step", step);
        if (step > progress.Reached) return node.Process("[/s.loot_step_later]");
        const bool isNext = step == progress.Step && progress.Reached == step && step < progress.Last;
        return node.Process(isNext ? "[/s.loot_step_now]" : "[/s.loot_step]");
    }

    static void WriteProgress(const LootProgress& progress) {
        Context& node = *Context::Root().Get("dialog.lootProgressContext");
        node.SetPlainText("title", progress.Title);
        for (const auto& [key, value] : {std::pair{"currentTier", progress.Reached},
                 {"minAvailableTier", progress.Step}, {"currentProgress", progress.Complete},
                 {"minRequiredProgress", progress.Needed}, {"maxTierAvailable", progress.Last}, {"isValid", 1}})
            node.SetItem(key, value);
    }

    void ResponseOnChosen(const Value&, std::string_view path) {
        if (const Context* item = Context::Root().Exists(std::string(path) + ".type")) ItemActions::ShowInfo(*item);
    }

    std::vector<std::string> mTables;
};
DESCRIBE(LootDialogController)

static const RegisteredDialog LOOT_DIALOGS[] = {
    {"Loot", 50, 5, "UIAssets/MysteryBox/LootDialog.template",
        &RegisteredDialogs::Add<LootDialogController, PossibleLootInitData>},
};
static const RegisteredDialogs LOOT_LIST(LOOT_DIALOGS);

}  // namespace qd
