#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Stats/HullMarks.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view NODE_PATH = "dialog.shipUpgrade";

static const Context* ShipAt(const std::string& path) {
    const Context* node = path.empty() ? nullptr : Context::Root().Exists(path);
    return node && node->Exists("type") ? node : nullptr;
}

static std::string HullAt(const std::string& path) {
    return Context::Root().GetValueOrElse(path + (ShipAt(path) ? ".type.type" : ".type"), "");
}

static std::string MarkBefore(const std::string& hull) {
    const std::vector<std::string> marks = HullMarks::AvailableOf(hull);
    const auto place = std::ranges::find(marks, hull);
    return place == marks.end() || place == marks.begin() ? "" : *std::prev(place);
}

static bool HasOtherMarks(const std::string& path) { return HullMarks::AvailableOf(HullAt(path)).size() > 1; }

// Lists the stats of a ship, and the number of its slots of each kind.
class ContextShipUpgradeStatsComparisonList : public StatsList {
    DESCRIBED(ContextShipUpgradeStatsComparisonList, StatsList)
    DESCRIBED_END
protected:
    std::vector<StatRow> Collect(const std::string& item) override {
        std::vector<StatRow> rows = StatsList::Collect(item);
        const Context* slots = Context::Root().Exists(item + ".slotCounts");
        if (slots)
            for (const std::string_view kind : slots->Keys())
                if (const Context* slot = DefinitionOf(kind))
                    rows.push_back(
                        {.Stat = slot->Process("[/s.hull_slots_of]") + ": [slotCounts." + std::string(kind) + "]",
                            .Item = item,
                            .Icon = slot->GetValueOrElse("slotIcon", "")});
        return rows;
    }
};
DESCRIBE(ContextShipUpgradeStatsComparisonList)

class ShipUpgradePopupDialog : public DialogController {
    DESCRIBED(ShipUpgradePopupDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_TabManager);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_PathComponent);
    REQUIRED_FIELD(WeakRef<StatsList>, m_Stats);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Compared);
    // shows how well the ship resists damage; hidden for a hull without parts
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_ShipResistanceInfo);
    METHOD(OnUpgradeClick);
    METHOD(OnCraftClick);
    DESCRIBED_END

    static bool CanOpen(HullVersionsInitData& record) { return HasOtherMarks(record.Path); }

    void InitDialog(HullVersionsInitData& record) {
        mPath = record.Path;
        // Clears the data of the last popup. That popup can't do this when it closes, since the next one may already be
        // open.
        Context::Root().ClearData(NODE_PATH);
        if (const Ref<BaseController> base = doors::RootView::Base())
            base->OnShipUpgraded.Add<&ShipUpgradePopupDialog::ResponseOnShipUpgraded>(this);
        if (ShipAt(mPath)) doors::RootView::OnBaseChanged.Add<&ShipUpgradePopupDialog::ResponseOnBaseChanged>(this);
        m_ShipResistanceInfo->SetPath(ShipAt(mPath) ? mPath : "/");
        m_TabManager->OnTabSelectedEvent.Add<&ShipUpgradePopupDialog::ResponseOnTab>(this);
        const std::vector<std::string> marks = HullMarks::AvailableOf(HullAt(mPath));
        std::vector<std::string> tabs;
        const auto own = std::ranges::find(marks, HullAt(mPath));
        for (size_t i = 0; i < marks.size(); ++i) {
            tabs.push_back("/" + std::string(NODE_PATH) + "." + marks[i]);
            Context::Root().SetItem(
                tabs.back() + ".name", Context::Root().Process("[/objects." + marks[i] + ".level:L]"));
        }
        // shows the next version of the ship first, or the last version if there is no next one
        m_TabManager->SetStartTab(own != marks.end() && own + 1 != marks.end() ? own[1] : marks.back());
        m_TabManager->InitTabsFromData(tabs);
    }

    void OnUpgradeClick() {
        if (const Context* ship = ShipAt(mPath)) OpenDialog<ShipUpgradeInitData>(ship->GetValueOrElse("Id", ""));
    }

    void OnCraftClick() {
        const std::string upgrade = mPath + ".type.upgradeInfo.0.";
        const auto recipe = New<CraftingInitData>(
            OPEN_TO_TAB::DONT_CARE, Context::Root().GetValueOrElse(upgrade + "recipeType.type", ""));
        if (const Context* recipes = Context::Root().Exists(upgrade + "otherRecipeTypes"))
            for (const std::string_view key : recipes->Keys())
                recipe->OtherRecipes.push_back(recipes->GetValueOrElse(std::string(key) + ".type", ""));
        Close();
        UIManager::Inst().QueueDialog(recipe);
    }
private:
    void ResponseOnTab(Tab& tab) {
        const Context* ship = ShipAt(mPath);
        const auto placeOf = [&](const std::string& mark) {
            return ship ? WriteShipWithHull(*ship, mark) : "/objects." + mark;
        };
        const std::string own = HullAt(mPath), compared = tab.mTabId == own ? MarkBefore(own) : own,
                          other = compared.empty() ? "" : placeOf(compared);
        m_PathComponent->SetPath(placeOf(tab.mTabId));
        m_Stats->SetOther(other);
        m_Compared->SetPath(other.empty() ? "/" : other);
        ShowNextStep();
    }

    // The player may have got the item that upgrades this ship, or may no longer have the ship.
    void ResponseOnBaseChanged() {
        if (ShipAt(mPath)) ShowNextStep();
        else Close();
    }

    void ShowNextStep() {
        const Context* ship = ShipAt(mPath);
        const Tab* mark = m_TabManager->GetSelectedTab();
        const bool isNext = ship && mark
            && ship->GetValueOrElse("type.upgradeInfo.0.upgradesTo.type", "") == mark->mTabId,
                   hasKit = ship && ship->GetValueOrElse("type.consumableContext.displayCount", 0) >= 1;
        std::string_view way;
        if (isNext && hasKit) way = "upgrade";
        else if (isNext && !ship->GetValueOrElse("type.upgradeInfo.0.recipeType.type", "").empty()) way = "craft";
        Context::Root().SetItem(std::string(NODE_PATH) + ".way", way);
    }

    void ResponseOnShipUpgraded(BaseShipController& ship, std::string_view oldId) {
        if (!mPath.ends_with("." + std::string(oldId))) return;
        Close();
        const auto next = New<HullVersionsInitData>("/instances.base." + ship.Id());
        const std::string hull = HullAt(next->Path);
        if (const std::vector<std::string> marks = HullMarks::AvailableOf(hull); !marks.empty() && marks.back() != hull)
            UIManager::Inst().QueueDialog(next);
    }

    std::string mPath;
};
DESCRIBE(ShipUpgradePopupDialog)

// A button that shows all versions of the ship or hull at this object's path. Hidden if there is only one version.
class HullVersionsButton : public ContextBindComponent {
    DESCRIBED(HullVersionsButton, ContextBindComponent)
    METHOD(OnClicked);
    DESCRIBED_END
public:
    HullVersionsButton() { UpdateWhileDisabled = true; }

    void OnClicked() {
        const auto record = New<HullVersionsInitData>("/" + FullContextPath());
        // The popup for a hull is in front of all dialogs. The popup for a ship isn't, since it would hide the dialogs
        // that it opens.
        if (!ShipAt(record->Path)) PutInFront(*record);
        UIManager::Inst().QueueDialog(record);
    }
protected:
    std::string_view GetBindString() override { return "[type][/instances.base.GameFeatures.tech]"; }

    void UpdateValue(Context& /*context*/) override { Object().SetActive(HasOtherMarks("/" + FullContextPath())); }
};
DESCRIBE(HullVersionsButton)

static const RegisteredDialog SHIP_POPUPS[] = {
    {"ShipUpgradePopup", 44, 0, "UIAssets/ShipUpgrade/ShipUpgradePopupDialog.template",
        &RegisteredDialogs::Add<ShipUpgradePopupDialog, HullVersionsInitData>}};
static const RegisteredDialogs SHIP_POPUP_LIST(SHIP_POPUPS);

}  // namespace qd
