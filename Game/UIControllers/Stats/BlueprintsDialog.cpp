#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/BlueprintLists.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

using BlueprintLists::BlueprintTabs;
static constexpr std::string_view BLUEPRINTS_SETTINGS_SAVED_TAB = "dialog.blueprints.tab",
                                  CAN_FIND_FLEET = "dialog.blueprints.canFindFleet";

static bool CanShowBlueprints() {
    if (!doors::RootView::BaseInCombat()) return true;
    doors::Popups::Add({.Tag = "buabp"});
    return false;
}

// ---- Filters ----

// The kinds of damage that an item causes, or from which it protects, such as "spec,pyro". There are at most two.
static std::string DamageOf(const Context& blueprint) {
    const Context* item = blueprint.Exists("finalItemType");
    const std::string category = item ? item->GetValueOrElse("invCategory", "") : "";
    if (category == "Weapon") return item->GetValueOrElse("category", "");
    if (category == "Shield") return item->GetValueOrElse("shield_category", "");
    const std::string boost = category == "Armor" || category == "Special" ? item->GetValueOrElse("boostCategory", "")
                                                                           : "";
    return boost.empty() && category == "Special"
        ? item->GetValueOrElse("deathEffect_spawnOnShipDeathType.category", "")
        : boost;
}

static constexpr struct {
    std::string_view Key, Damage, Name, Image;
} DAMAGE_FILTERS[] = {
    {"BPEnergy", "spec", "[/s.blueprint_filter_energy]", "ui_icons_stat_type_energy"},
    {"BPExplosive", "pyro", "[/s.blueprint_filter_explosive]", "ui_icons_stat_type_explosive"},
    {"BPProjectile", "grav", "[/s.blueprint_filter_projectile]", "ui_icons_stat_type_projectile"},
    {"BPAlien", "alien", "[/s.blueprint_filter_alien]", "ui_icons_stat_type_alien"},
};

static bool IsForBases(const Context& blueprint) { return blueprint.GetValueOrElse("blueprintTypeStr", "") == "Base"; }

static bool IsForShips(const Context& blueprint) {
    const std::string kind = blueprint.GetValueOrElse("blueprintTypeStr", "");
    return kind == "Hull" || kind == "Form" || kind == "Ship";
}

static void AddFilters(TableSortComponent& sort, BlueprintTabs tab, const std::vector<std::string>& blueprints) {
    const auto add = [&](std::string_view group, std::string_view key, std::string_view name, std::string_view image,
                         std::function<bool(const Context&)> matches, bool isAlwaysAsked = false) {
        sort.AddCustomFilter({.Filter = std::string(key),
            .DisplayName = Context::Root().Process(name),
            .Matches = std::move(matches),
            .FilterImage = std::string(image),
            .CustomCheck = isAlwaysAsked,
            .Group = group});
    };
    sort.ClearCustomFilters();
    add("pieces", "BPComplete", "[/s.blueprint_filter_pieces]", "ui_icons_stat_blueprint_piece",
        [](const Context& it) { return !BlueprintHelper::IsComplete(it); });
    add("pieces", "BPPieces", "[/s.blueprint_filter_complete]", "ui_icons_stat_blueprint",
        [](const Context& it) { return BlueprintHelper::IsComplete(it); });
    if (tab == BlueprintTabs::Hull) return;
    const auto hasAny = [&](auto isMeant) {
        return std::ranges::any_of(blueprints, [&](const std::string& path) {
            const Context* blueprint = Context::Root().Exists(path);
            return blueprint && isMeant(*blueprint);
        });
    };
    // useful only if the list has items of both kinds
    if (hasAny(&IsForShips) && hasAny(&IsForBases)) {
        add("place", "BPShipItems", "[/s.blueprint_filter_ship]", "ui_icons_feed_ship", &IsForShips);
        add("place", "BPBaseItems", "[/s.blueprint_filter_base]", "ui_icons_feed_base", &IsForBases);
    }
    // an item with two kinds of damage is listed if at least one of them is selected
    for (const auto& filter : DAMAGE_FILTERS)
        add(
            "damage", filter.Key, filter.Name, filter.Image,
            [&sort, own = filter.Damage](const Context& it) {
                const std::string damage = DamageOf(it);
                return damage.find(own) != damage.npos && std::ranges::none_of(DAMAGE_FILTERS, [&](const auto& other) {
                    return damage.find(other.Damage) != damage.npos && sort.IsFilterSelected(other.Key);
                });
            },
            true);
}

// ---- The dialog ----

// Each tab keeps its own filters.
static constexpr std::string_view FILTER_SETS[] = {"hulls", "weapons", "armor", "shields", "specials"};

class BlueprintsDialogController : public DialogController {
    DESCRIBED(BlueprintsDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_BlueprintsZelTable);
    REQUIRED_FIELD(WeakRef<TableSortComponent>, m_BlueprintsTableSort);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_DialogTabs);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    METHOD(OnBuildHullClick);
    METHOD(OnFindFleetClick);
    DESCRIBED_END

    static bool CanOpen(BlueprintsInitData&) { return CanShowBlueprints(); }

    void InitDialog(BlueprintsInitData& record) {
        AudioEngine::PlayBank("uibuttonbaseblueprints");
        doors::RootView::OnBaseCombatStateChanged.Add<&BlueprintsDialogController::HandleOnBaseCombatStateChanged>(
            this);
        m_DialogTabs->OnTabSelectedEvent.Add<&BlueprintsDialogController::HandleOnDialogTabSelected>(this);
        m_Details->OnChosen.Add<&BlueprintsDialogController::HandleOnChosen>(this);
        m_BlueprintsTableSort->OnFiltersChanged.Add<&BlueprintsDialogController::UpdateZelTable>(this);
        // the tabs are the categories, so no filters for categories are needed
        m_BlueprintsTableSort->ignoreDefaultFilterContextLookups = true;
        m_BlueprintsTableSort->m_MultipleSavedFilterSettings.assign(std::begin(FILTER_SETS), std::end(FILTER_SETS));
        mVersion = doors::RootView::FeatureState(GameFeatureController::FLAG_BLUEPRINT_VERSION);
        const std::string target = record.TargetBlueprintContextPath;
        int tab = record.TargetTab > 0
            ? record.TargetTab
            : ClientSettingsManager::Inst().GetSettingOrElse(BLUEPRINTS_SETTINGS_SAVED_TAB, 0);
        if (!target.empty())
            tab = static_cast<int>(
                BlueprintLists::TabOf(Context::Root().GetValueOrElse(target + ".finalItemType.invCategory", "")));
        // this number comes from a file with settings, and may be wrong
        if (tab < 0 || tab >= BlueprintLists::TAB_COUNT) tab = 0;
        m_DialogTabs->SetStartTab(EnumName(static_cast<BlueprintTabs>(tab)));
        mTarget = target.empty() ? "" : "/" + target;
    }

    void OnBuildHullClick() {  // opens the ship factory with the hull for which the player has the blueprint
        if (!CheckAndTell(BaseWork::SHIPS)) return;
        auto factory = New<EditNewShipInitData>();
        factory->ShipType = Context::Root().GetValueOrElse(
            m_Details->ChosenPath().substr(1) + ".finalItemType.type", "");
        Close();
        UIManager::Inst().QueueDialog(factory);
    }

    void OnFindFleetClick() {
        if (const Context* blueprint = Chosen()) ItemActions::FindFleet(*blueprint);
    }
protected:
    void OnZelDestroy() override {
        ClientSettingsManager::Inst().SetSetting(BLUEPRINTS_SETTINGS_SAVED_TAB, static_cast<int>(mCurrentTab));
        if (m_BlueprintsTableSort) m_BlueprintsTableSort->SaveSettings();
        DialogController::OnZelDestroy();
    }
private:
    const Context* Chosen() const { return DefinitionOf(m_Details->ChosenId()); }

    void HandleOnChosen() {
        const Context* blueprint = Chosen();
        Context::Root().SetItem(CAN_FIND_FLEET, blueprint && ItemActions::CanFindFleet(*blueprint) ? 1 : 0);
    }

    void HandleOnBaseCombatStateChanged(bool isAttacked) {
        if (isAttacked) CloseAll();
    }

    void HandleOnDialogTabSelected(Tab& tab) {
        if (mHasShown) {
            m_BlueprintsTableSort->SaveSettings();
            mPages[static_cast<size_t>(mCurrentTab)] = {
                m_BlueprintsZelTable->ScrollPosition(), m_Details->ChosenPath()};
        }
        if (!EnumValue(tab.mTabId, mCurrentTab)) return;
        m_BlueprintsTableSort->SetCurrentSelectedFilters(FILTER_SETS[static_cast<size_t>(mCurrentTab)]);
        AddFilters(*m_BlueprintsTableSort, mCurrentTab, BlueprintLists::Of(mCurrentTab, mVersion));
        const Page& page = mPages[static_cast<size_t>(mCurrentTab)];
        if (std::exchange(mHasShown, true))
            m_Details->OnItemSelected(page.Chosen.empty() ? Value() : Value(page.Chosen), page.Chosen);
        UpdateZelTable();
        m_BlueprintsZelTable->SetScrollPosition(page.Scrolled);
        const std::string target = std::exchange(mTarget, "");
        if (target.empty()) return;
        if (PlaceOf(target) < 0) {  // a filter hides the wanted blueprint, so the filters are reset
            m_BlueprintsTableSort->Reveal(target);
            UpdateZelTable();
        }
        const int place = PlaceOf(target);
        if (place < 0) return;
        m_BlueprintsZelTable->JumpToItem(place);
        m_BlueprintsZelTable->OnItemClicked(Value(target), target);
    }

    int PlaceOf(const std::string& blueprint) const {
        return m_BlueprintsZelTable->Data() ? m_BlueprintsZelTable->Data()->IndexOf(Value(blueprint)) : -1;
    }

    void UpdateZelTable() {
        const std::vector<std::string> all = BlueprintLists::Of(mCurrentTab, mVersion);
        m_BlueprintsTableSort->ScrapeFilters(all);
        m_BlueprintsZelTable->SetTotalNonFilteredItems(static_cast<int>(all.size()));
        m_BlueprintsZelTable->Clear();
        for (const std::string& place : m_BlueprintsTableSort->SortList(all))
            m_BlueprintsZelTable->AddItem(Value("/" + place));
        m_BlueprintsZelTable->OnDataUpdated(DynamicZelTableComponent::Keep::NOTHING);
    }

    struct Page {
        float Scrolled = 0;  // from 0 (the beginning) to 1 (the end)
        std::string Chosen;
    };

    // the scroll position and selection of each tab when the player last left it
    std::array<Page, BlueprintLists::TAB_COUNT> mPages;
    BlueprintTabs mCurrentTab = BlueprintTabs::Hull;
    std::string mTarget;  // the blueprint that must still be shown, or empty
    int mVersion = 0;
    bool mHasShown = false;
};
DESCRIBE(BlueprintsDialogController)

static const RegisteredDialog BLUEPRINT_DIALOGS[] = {
    {"Blueprints", 50, 5, "GameAssets/UI/Desktop/Blueprints/Web-DynamicBlueprints.template",
        &RegisteredDialogs::Add<BlueprintsDialogController, BlueprintsInitData>}};
static const RegisteredDialogs BLUEPRINTS(BLUEPRINT_DIALOGS);

}  // namespace qd
