#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Loot/LootHelper.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"
#include <map>

namespace qd {

// Some tables open in steps: the next one once enough of the present one is complete.
struct LootSteps {
    int Reached = 0, Last = 0;
    int Complete = 0, Needed = 0;  // of the step that is reached
};

static bool IsComplete(const Context& entry) {
    const Context* item = Context::Root().Exists("objects." + TextAt(entry, "type.type"));
    const std::string tag = item ? TextAt(*item, "tag") : "";
    const auto number = [&](const char* key, int orElse) { return item->GetValueOrElse(key, orElse); };
    if (tag == "Blueprint") return number("instance.curPieces", 0) == number("pieces", -1);
    const int most = tag == "Consumable" ? number("lifeTimeCap", -1) : 0;
    return most > 0 && number("consumableInstance.lifeTimeCount", 0) == most;
}

// What can be won, in the order of its steps; the list begins at the first thing that is missing. A tap tells more of
// an item.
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
            base->OnBlueprintComplete.Add<&LootDialogController::PopulateTable>(this);
            base->Requests().RequestOwnLoot(mTables);
        }
        PopulateTable();
    }
private:
    void PopulateTable() {
        const LootVersions versions{doors::RootView::FeatureState(GameFeatureController::FLAG_LOOT),
            doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION)};
        const std::vector<std::string> items = LootHelper::GetLootItems(mTables, versions, true, true);
        const LootSteps steps = StepsOf(items);
        std::vector<std::string> rows;
        int shown = 0, first = -1;
        for (const std::string& path : items) {
            const Context& entry = *Context::Root().Exists(path);
            const int step = entry.GetValueOrElse("tier", 0);
            if (std::exchange(shown, step) != step) rows.push_back(TitleOf(step, steps));
            if (first < 0 && step == steps.Reached && !IsComplete(entry)) first = static_cast<int>(rows.size());
            rows.push_back("/" + path);
        }
        m_ItemTable->ShowItems(rows);
        if (steps.Last > 0 && first > 0) m_ItemTable->JumpToItem(first);
    }

    // Things without a step, such as resources, can always be won.
    static LootSteps StepsOf(const std::vector<std::string>& items) {
        LootSteps steps;
        std::map<int, int> complete;
        int missing = 0;
        for (const std::string& path : items) {
            const Context& entry = *Context::Root().Exists(path);
            const int step = entry.GetValueOrElse("tier", 0);
            if (step == 0) continue;
            const bool isComplete = IsComplete(entry);
            complete[step] += isComplete;
            if (!isComplete && missing == 0) missing = step;  // they are sorted
            steps.Last = step;
            const std::string table = path.substr(0, path.find(".items."));
            steps.Needed = std::max(
                steps.Needed, Context::Root().GetValueOrElse(table + ".minimumProgressRequired", 0));
        }
        steps.Reached = missing == 0 ? steps.Last : missing;
        if (steps.Reached < steps.Last && complete[steps.Reached] >= steps.Needed) ++steps.Reached;
        steps.Complete = complete[steps.Reached];
        return steps;
    }

    static std::string TitleOf(int step, const LootSteps& steps) {
        Context& words = Context::Scratch();
        words.SetItem("i0", step);
        words.SetItem("i1", steps.Complete);
        words.SetItem("i2", steps.Needed);
        const bool isLast = steps.Reached == steps.Last;
        if (step == steps.Reached) return words.Process(isLast ? "[/s.loot_step_open]" : "[/s.loot_step_reached]");
        return words.Process(step < steps.Reached ? "[/s.loot_step_open]" : "[/s.loot_step_later]");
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
