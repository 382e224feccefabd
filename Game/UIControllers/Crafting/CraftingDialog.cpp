#include "Game/UIControllers/Crafting/CraftingDialog.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/UIControllers/Crafting/CraftingLists.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CraftingTable)
DESCRIBE(CraftingDialog)

static constexpr std::string_view SAVED_TAB = "dialog.crafting.tab";
static constexpr std::string_view TABS[] = {
    "ItemView", "InventoryView", "FusionView", "MaterialsView", "TimeTokenView"};

// ---- Opening and closing ----

void CraftingDialog::InitDialog(CraftingInitData& record) {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base || doors::RootView::BaseInCombat()) return CloseAll();
    if (const auto* activities = base->GetMainBaseObject<ZezuRoduController>(BaseNames::TAG_PEAK_PLAY))
        // recipes show which fleets carry the missing ingredients, so this asks the server
        activities->RequestActiveActivityMysteryItems();
    mSingleItemMode = record.Recipe;
    mOpenedToTab = record.Section;
    mWantedItem = record.Item;
    doors::RootView::OnBaseCombatStateChanged.Add<&CraftingDialog::ResponseOnCombat>(this);
    doors::RootView::OnBaseChanged.Add<&CraftingDialog::ResponseOnChange>(this);
    base->OnObjectRemoved.Add<&CraftingDialog::ResponseOnRemoved>(this);
    base->OnAllMysteryBoxesOpened.Add<&CraftingDialog::ResponseOnBoxes>(this);
    for (CraftingTable& table : m_Tables) {
        table.Sort->OnFiltersChanged.Add<&CraftingDialog::ResponseOnFilters>(this);
        table.Sort->Object().SetActive(mSingleItemMode.empty());
    }
    m_TabController->OnTabSelectedEvent.Add<&CraftingDialog::ResponseOnTab>(this);
    const Ref<WorkshopController> workshop = ItemActions::Workshop();
    if (!mSingleItemMode.empty()) {
        const std::string name = Context::Root().GetValueOrElse("objects." + mSingleItemMode + ".productType.name", "");
        if (m_DialogTitle && !name.empty()) m_DialogTitle->SetText(name);
        if (workshop) workshop->OnActivityRemoved.Add<&CraftingDialog::ResponseOnActivity>(this);
        if (auto* panel = Object().GetInSubtree<CraftingRecipeRightPanel>(Inactive::INCLUDE))
            panel->OnFreeBypassAction.Add<&CraftingDialog::ResponseOnFreeRecipe>(this);
        m_TabController->SelectTabByString(TABS[0]);
        return m_TabController->Object().SetActive(false);
    }
    AddFilters();
    const bool isPowered = workshop && workshop->IsPowered();
    int wanted = static_cast<int>(record.Section);
    if (record.Section == OPEN_TO_TAB::DONT_CARE) {  // opens the page with recipes that was open last time
        wanted = ClientSettingsManager::Inst().GetSettingOrElse(SAVED_TAB, 0);
        if (wanted != static_cast<int>(OPEN_TO_TAB::FUSION)) wanted = static_cast<int>(OPEN_TO_TAB::CRAFTING);
    }
    // If the present mission requires an item that can be crafted, selects the item's recipe.
    const std::string advised = Context::Root().GetValueOrElse("hud.missionTarget", "");
    if (!advised.empty() && mWantedItem.empty() && (wanted == 0 || record.Section == OPEN_TO_TAB::DONT_CARE))
        if (const auto recipe = CraftingLists::RecipeFor(CraftingLists::Kind::CRAFTING, advised); !recipe.empty()) {
            mWantedItem = recipe;
            wanted = 0;
        }
    if (wanted < 0 || wanted >= std::ssize(TABS) || (!isPowered && (wanted == 0 || wanted == 2)))
        wanted = isPowered ? 0 : 1;
    if (!workshop) {
        constexpr OPEN_TO_TAB PAGES[] = {OPEN_TO_TAB::INVENTORY, OPEN_TO_TAB::MATERIALS, OPEN_TO_TAB::TIME_TOKENS};
        if (ListOf(static_cast<OPEN_TO_TAB>(wanted)).empty())
            for (const OPEN_TO_TAB page : PAGES)
                if (!ListOf(page).empty()) {
                    wanted = static_cast<int>(page);
                    break;
                }
        ShowWithoutWorkshop();
    }
    m_TabController->SetStartTab(TABS[wanted]);
}

// A player without a workshop can still see, use and sell their items here.
void CraftingDialog::ShowWithoutWorkshop() {
    Context::Root().SetItem("dialog.inventory.powered", "none");
    Object().Get<ContextPathComponent>()->SetPath("/dialog.inventory");
}

bool CraftingDialog::GoTo(CraftingInitData& record) {
    // a dialog that is covered by another one is opened again, so that the player sees it
    if (!mSingleItemMode.empty() || !record.Recipe.empty() || HiddenByUIManager()) return false;
    mWantedItem = record.Item;
    const bool isElsewhere = record.Section != OPEN_TO_TAB::DONT_CARE && record.Section != OpenTab();
    if (isElsewhere) m_TabController->SelectTab(static_cast<int>(record.Section));
    else mIsStale = true;
    return true;
}

void CraftingDialog::OnHelpButtonPressed() {
    doors::Popups::Add(
        {.Tag = "crafting_info", .Title = "[/s.crafting_title:U]", .Message = "[/s.crafting_info_explanation]"});
}

void CraftingDialog::Close() {
    if (const Tab* tab = IsDisposed() ? nullptr : m_TabController->GetSelectedTab(); tab && mSingleItemMode.empty()) {
        const auto open = static_cast<OPEN_TO_TAB>(tab->Index());
        if (mOpenedToTab != OPEN_TO_TAB::INVENTORY || open != OPEN_TO_TAB::INVENTORY)
            ClientSettingsManager::Inst().SetSetting(SAVED_TAB, tab->Index());
        for (const CraftingTable& table : m_Tables)
            if (table.Total >= 0) table.Sort->SaveSettings();
    }
    DialogController::Close();
}

// ---- Lists ----

static bool CannotCraft(const Context& recipe) { return !IsBeingCrafted(recipe) && !RecipeCheck(recipe).CanCraft(); }

// Whether a time token, an item that shortens work, never expires. The server may limit the time of a single token,
// even if its type has no limit.
static bool NeverExpires(const Context& token) {
    return token.GetValueOrElse("type.expiryTime", 0) == -1 && !CraftingLists::IsExpiring(token);
}

// The order of time tokens. First come those that expire, the soonest first, then those that never expire, and last
// those that are used up.
static std::tuple<int, float, int> ExpiryOf(const ListedItem& thing) {
    const Context* token = thing.Thing;
    if (!token) return {2, 0, 0};
    return {NeverExpires(*token), token->GetValueOrElse("timer.rem", 0.0f),
        -token->GetValueOrElse("type.invCategoryData.sortOrder", 0)};
}

static void SortByExpiry(std::vector<ListedItem>& things) { std::ranges::stable_sort(things, {}, ExpiryOf); }

void CraftingDialog::AddFilters() {
    constexpr const char* CLOCK = "icon.time";
    const auto text = [](std::string_view source) { return Context::Root().Process(source); };
    for (const OPEN_TO_TAB tab : {OPEN_TO_TAB::CRAFTING, OPEN_TO_TAB::FUSION})
        m_Tables[static_cast<size_t>(tab)].Sort->AddCustomFilter({.Filter = "CUncraftable",
            .DisplayName = text("[/s.filter_uncraftable]"),
            .Selected = false,
            .Matches = &CannotCraft,
            .FilterImage = "icon.build",
            .ShowCustomFilter = false});
    TableSortComponent& tokens = *m_Tables[static_cast<size_t>(OPEN_TO_TAB::TIME_TOKENS)].Sort;
    tokens.AddCustomFilter({.Filter = "TimeTokenTemp",
        .DisplayName = text("[/s.time_token_temporary]"),
        .Matches = [](const Context& token) { return !NeverExpires(token); },
        .FilterImage = CLOCK});
    tokens.AddCustomFilter({.Filter = "TimeTokenPerm",
        .DisplayName = text("[/s.time_token_permanent]"),
        .Matches = &NeverExpires,
        .FilterImage = CLOCK});
    tokens.ignoreDefaultFilterContextLookups = true;
    SortCategory byExpiry;
    byExpiry.DisplayName = text("[/s.sort_expiry]");
    byExpiry.CustomSort = &SortByExpiry;
    tokens.AddCustomSort(std::move(byExpiry));
}

static bool IsHeld(const std::string& path) {
    if (!path.starts_with("/objects.")) return true;
    const Context& type = Context::Root().At(path);
    // a part that is in use also counts as held
    return CountUsable(type) > 0 || type.GetValueOrElse("numEquipped", 0) > 0;
}

std::vector<std::string> CraftingDialog::ListOf(OPEN_TO_TAB tab) const {
    const Ref<BaseController> base = doors::RootView::Base();
    std::vector<std::string> paths;
    if (!mSingleItemMode.empty()) {
        for (const std::string_view id : Split(mSingleItemMode, ';')) {
            const Context* recipe = DefinitionOf(id);
            if (tab == OPEN_TO_TAB::CRAFTING && recipe && recipe->GetValueOrElse("cur", 0) > 0
                && recipe->GetValueOrElse("deprecated", 0) != 1)
                paths.push_back("/objects." + std::string(id));
        }
        return paths;
    }
    if (!base) return paths;
    switch (tab) {
        case OPEN_TO_TAB::CRAFTING: return CraftingLists::Recipes(CraftingLists::Kind::CRAFTING);
        case OPEN_TO_TAB::FUSION: return CraftingLists::Recipes(CraftingLists::Kind::FUSION);
        case OPEN_TO_TAB::INVENTORY:
            paths = CraftingLists::Held(*base, CraftingLists::Items::OTHERS);
            if (!ItemActions::Workshop()) std::erase_if(paths, [](const auto& path) { return !IsHeld(path); });
            return paths;
        case OPEN_TO_TAB::MATERIALS:
            paths = CraftingLists::Held(*base, CraftingLists::Items::MATERIALS);
            if (!ItemActions::Workshop()) std::erase_if(paths, [](const auto& path) { return !IsHeld(path); });
            for (const std::string& type : mUsedUp)
                if (CountUsable(Context::Root().At(type)) == 0 && std::ranges::find(paths, type) == paths.end())
                    paths.push_back(type);
            return paths;
        case OPEN_TO_TAB::TIME_TOKENS: return CraftingLists::TimeTokens(*base);
        default: return paths;
    }
}

static std::string ChosenIn(const CraftingTable& table) {
    return std::string(
        table.Table->m_ItemAction ? table.Table->m_ItemAction->CurrentSelectedData().Text() : std::string_view());
}

// The type of a listed item. If the player doesn't have the item, `path` is the path of the type, such as
// "/objects.PAR_CHIP".
static std::string KindOf(const std::string& path) {
    constexpr std::string_view TYPES = "/objects.";
    return path.starts_with(TYPES) ? path.substr(TYPES.size())
                                   : Context::Root().GetValueOrElse(path + ".type.type", "");
}

// Keeps the selected recipe in the list even if a filter would hide it. Otherwise another recipe would be selected, and
// the next press on "Craft" would make the wrong item.
static void KeepSelected(
    const CraftingTable& table, const std::vector<std::string>& all, std::vector<std::string>& shown) {
    const auto has = [](const std::vector<std::string>& list, const std::string& path) {
        return std::ranges::find(list, path) != list.end();
    };
    const std::string chosen = ChosenIn(table);
    const auto before = std::ranges::find(table.Shown, chosen);
    if (chosen.empty() || before == table.Shown.end() || !has(all, chosen) || has(shown, chosen)) return;
    shown.insert(shown.begin() + std::min(before - table.Shown.begin(), std::ssize(shown)), chosen);
}

// Updates the page's list if it has changed.
void CraftingDialog::Refresh(OPEN_TO_TAB tab, bool isByPlayer) {
    const auto index = static_cast<size_t>(tab);
    if (index >= m_Tables.size()) return;
    CraftingTable& table = m_Tables[index];
    const std::vector<std::string> all = ListOf(tab);
    // If the selected item no longer exists, another row of the same type is selected. This can also be the row which
    // shows that the player has no more of these items.
    const std::string chosen = ChosenIn(table), gone = std::exchange(mUsedUpType, {}),
                      kind = gone.empty() ? KindOf(chosen) : gone;
    const auto alike = std::ranges::find(all, kind, KindOf);
    if (mWantedItem.empty() && !kind.empty() && alike != all.end() && std::ranges::find(all, chosen) == all.end())
        mWantedItem = *alike;
    if (!isByPlayer) table.Sort->ScrapeFilters(all);
    std::vector<std::string> shown = mSingleItemMode.empty() ? table.Sort->SortList(all) : all;
    const auto has = [&](const std::vector<std::string>& list) {
        return std::ranges::find(list, mWantedItem) != list.end();
    };
    if (!mWantedItem.empty() && has(all) && !has(shown)) {
        table.Sort->Reveal(mWantedItem);
        shown = table.Sort->SortList(all);
    }
    if (!isByPlayer) KeepSelected(table, all, shown);
    // items that the player doesn't have come last
    if (tab == OPEN_TO_TAB::INVENTORY || tab == OPEN_TO_TAB::MATERIALS) std::ranges::stable_partition(shown, &IsHeld);
    if (table.Total == std::ssize(all) && table.Shown == shown && !has(shown)) return;
    const bool isFirst = std::exchange(table.Total, static_cast<int>(all.size())) < 0;
    table.Shown = std::move(shown);
    table.Table->SetTotalNonFilteredItems(table.Total);
    table.Table->ShowItems(
        table.Shown, isByPlayer ? DynamicZelTableComponent::Keep::NOTHING : DynamicZelTableComponent::Keep::POSITION);
    const auto wanted = mWantedItem.empty() ? table.Shown.end() : std::ranges::find(table.Shown, mWantedItem);
    if (wanted == table.Shown.end()) {
        const bool areRecipes = tab == OPEN_TO_TAB::CRAFTING || tab == OPEN_TO_TAB::FUSION;
        const auto useful = std::ranges::find_if(
            table.Shown, [&](const std::string& path) { return areRecipes && !CannotCraft(Context::Root().At(path)); });
        if (isFirst && useful != table.Shown.end()) table.Table->Choose(Value(*useful));
        return;
    }
    mWantedItem.clear();
    table.Table->JumpToItem(static_cast<int>(wanted - table.Shown.begin()));
    // The pane beside the list shows the definition of an item. For a time token it shows the token itself.
    const bool hasTypes = (tab == OPEN_TO_TAB::INVENTORY || tab == OPEN_TO_TAB::MATERIALS)
        && !wanted->starts_with("/objects.");
    table.Table->OnItemClicked(Value(*wanted), hasTypes ? *wanted + ".type" : *wanted);
}

OPEN_TO_TAB CraftingDialog::OpenTab() const {
    const Tab* tab = m_TabController->GetSelectedTab();
    return tab ? static_cast<OPEN_TO_TAB>(tab->Index()) : OPEN_TO_TAB::DONT_CARE;
}

void CraftingDialog::UpdateRecipeTabs() {
    const Ref<WorkshopController> workshop = ItemActions::Workshop();
    if (mSingleItemMode.empty())
        for (const OPEN_TO_TAB recipes : {OPEN_TO_TAB::CRAFTING, OPEN_TO_TAB::FUSION})
            m_TabController->EnableTab(TABS[static_cast<size_t>(recipes)], workshop && workshop->IsPowered());
}

void CraftingDialog::ResponseOnTab(Tab& tab) {
    UpdateRecipeTabs();
    Refresh(static_cast<OPEN_TO_TAB>(tab.Index()), false);
}

void CraftingDialog::ResponseOnFilters(bool isByPlayer) { Refresh(OpenTab(), isByPlayer); }

// Updates the open page. The base may change several times in a frame, but the page is updated only once.
void CraftingDialog::OnFrame() {
    if (!std::exchange(mIsStale, false)) return;
    if (!WorkshopController::CanOpenCrafting()) {  // the server has switched crafting off
        CloseAll();
        CheckAndTell(BaseWork::INVENTORY);
        return;
    }
    // the workshop was recycled, or its construction was cancelled
    if (mSingleItemMode.empty() && !ItemActions::Workshop()) ShowWithoutWorkshop();
    UpdateRecipeTabs();
    Refresh(OpenTab(), false);
}

DynamicZelTableComponent* CraftingDialog::GetCurrentZelTable() const {
    const auto index = static_cast<size_t>(OpenTab());
    return index < m_Tables.size() ? m_Tables[index].Table.Get() : nullptr;
}

std::vector<std::string> CraftingDialog::GetCurrentSortedItemsList() const {
    const auto index = static_cast<size_t>(OpenTab());
    return index < m_Tables.size() ? m_Tables[index].Shown : std::vector<std::string>();
}

// ---- The work of the workshop ----

void CraftingDialog::ResponseOnRemoved(const ObjectController& object) {
    mIsStale = true;
    const Context* type = object.CurrentContext() ? object.Node().Exists("type") : nullptr;
    if (!type) return;
    const std::string name = type->GetValueOrElse("type", ""), category = type->GetValueOrElse("invCategory", ""),
                      path = "/objects." + name;
    const DynamicZelTableComponent* table = GetCurrentZelTable();
    if (table && table->m_ItemAction && table->m_ItemAction->CurrentSelectedData().Text() == object.Path())
        mUsedUpType = name;
    if (category == "Core" || category == "Scrap" || !ConsumableController::IsCraftingMaterial(category)) return;
    if (std::ranges::find(mUsedUp, path) == mUsedUp.end()) mUsedUp.push_back(path);
}

void CraftingDialog::ShowIngredient(const std::string& type) {
    const auto index = static_cast<size_t>(OpenTab());
    const SceneObject* page = index < m_Tables.size() ? m_TabController->GetSelectedTab()->mTabContent.Get() : nullptr;
    if (auto* panel = page ? page->GetInSubtree<CraftingRecipeRightPanel>(Inactive::INCLUDE) : nullptr)
        panel->ShowIngredient(type);
}

void CraftingDialog::ResponseOnBoxes(int opened, int failed, std::string_view /*items*/) {
    if (opened > 0 && failed != 0 && mSingleItemMode.empty())
        m_TabController->SelectTab(static_cast<int>(OPEN_TO_TAB::MATERIALS));
}

// If the dialog shows only a single recipe, closes it when the workshop has finished that recipe.
void CraftingDialog::ResponseOnActivity(std::string_view tag, bool isCompleted) {
    const std::string made = Context::Root().GetValueOrElse("instances.base.Workshop.craftingRecipe", "");
    if (tag == "craft" && isCompleted && (made.empty() || made == mSingleItemMode)
        && mSingleItemMode.find(';') == std::string::npos)
        BackButtonClose();
}

void CraftingDialog::ResponseOnFreeRecipe(std::string_view recipe) {
    if (recipe == mSingleItemMode) BackButtonClose();
}

// ---- Opening the workshop's dialog ----

enum class RecipeStatus { VALID, NEED_RESEARCH, NOT_OWNED, INVALID };  // from the best to the worst

static RecipeStatus CheckRecipeStatus(const std::string& id) {
    const Context* recipe = DefinitionOf(id);
    if (!recipe || recipe->GetValueOrElse("deprecated", 0) == 1) return RecipeStatus::INVALID;
    const Context* creator = recipe->Exists("creatorType");
    if (creator && creator->GetValueOrElse("tag", "") == "Tech" && creator->GetValueOrElse("cur", 0) != 1
        && doors::RootView::FeatureState(GameFeatureController::FLAG_TECH) >= creator->GetValueOrElse("techVersion", 0))
        return RecipeStatus::NEED_RESEARCH;
    return recipe->GetValueOrElse("cur", 0) == 0 ? RecipeStatus::NOT_OWNED : RecipeStatus::VALID;
}

// the first level of the workshop, which the player can build
static constexpr std::string_view WORKSHOP_TYPE = "MOD_REB_WOR_01";

static void OnCloseRequiresWorkshopDialog(std::string_view button) {
    if (button != "yes" || ItemActions::Workshop() || !BaseQueueAgent::IsQueueEmpty(BaseNames::BUILD_QUEUE_BUILD))
        return;
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    using namespace BaseOrders;
    PendingOrder::Send({}, [] { ConstructModuleOnBaseLoad(WORKSHOP_TYPE, Missing::IS_REFUSED, BuildSpeed::USUAL); });
}

// Offers to build a workshop. If the player can't build one now, opens the list of buildings, which says what is
// missing.
static void OfferWorkshop() {
    const std::string path = "/objects." + std::string(WORKSHOP_TYPE);
    const Context* workshop = Context::Root().Exists(path);
    if (!workshop || !BaseCounts::HasRoom(*workshop) || !Price(path).HasResources)
        return ResearchHelper::LeadToModule(WORKSHOP_TYPE);
    const Context* cost = workshop->Exists("cost");
    const std::string price = cost ? PriceInWords(*cost) : "";
    Context::Root().SetPlainText("dialog.workshopPrice", price.empty() ? "" : ": " + price);
    const std::string question = BaseQueueAgent::IsQueueEmpty(BaseNames::BUILD_QUEUE_BUILD) ? "rw" : "rwb";
    doors::Popups::Add({.Tag = question, .Callback = PopupCall::Make<&OnCloseRequiresWorkshopDialog>(nullptr)});
}

bool CraftingDialog::CanOpen(CraftingInitData& record) {
    const std::string recipe = record.Recipe;
    if (!WorkshopController::CanOpenCrafting()) return CheckAndTell(BaseWork::INVENTORY);
    if (doors::RootView::BaseInCombat()) return CheckAndTell(BaseWork::CRAFTING);
    if (!ItemActions::Workshop()) {
        const bool isInventory = recipe.empty() && record.Section != OPEN_TO_TAB::DONT_CARE
            && record.Section != OPEN_TO_TAB::CRAFTING && record.Section != OPEN_TO_TAB::FUSION;
        if (isInventory && ItemActions::HasItems()) return true;
        OfferWorkshop();
        return false;
    }
    if (recipe.empty() || recipe.find(';') != recipe.npos) return true;
    RecipeStatus status = CheckRecipeStatus(record.Recipe);
    for (const std::string& other : record.OtherRecipes)
        if (const RecipeStatus its = other.empty() ? RecipeStatus::INVALID : CheckRecipeStatus(other); its < status) {
            status = its;
            record.Recipe = other;
        }
    if (status == RecipeStatus::VALID || status == RecipeStatus::INVALID) return status == RecipeStatus::VALID;
    std::string research = status == RecipeStatus::NEED_RESEARCH
        ? Context::Root().GetValueOrElse("objects." + record.Recipe + ".creatorType.type", "")
        : "";
    if (status == RecipeStatus::NOT_OWNED)
        for (const std::string& need : RecipeCheck(*DefinitionOf(record.Recipe)).Needs)
            if (research.empty() && Context::Root().GetValueOrElse(need + ".tag", "") == "Tech")
                research = Context::Root().GetValueOrElse(need + ".type", "");
    if (!research.empty()) {
        OpenDialog<ResearchDialogInitData>("", research);
        return false;
    }
    doors::Popups::Add({.Tag = "NO_RECIPE_POPUP",
        .Title = "[/s.dialog_mr_title]",
        .Message = Context::Filled("[/s.no_upgrade_recipe]",
            {Context::Root().Process(
                Context::Root().GetValueOrElse("objects." + record.Recipe + ".productType.name", ""))})});
    return false;
}

static const RegisteredDialog CRAFTING_DIALOGS[] = {
    {"Crafting", 50, 0, "UIAssets/UI/Dialogs/Crafting/WebCraftingDialog.template",
        &RegisteredDialogs::Add<CraftingDialog, CraftingInitData>},
};
static const RegisteredDialogs CRAFTING(CRAFTING_DIALOGS);

static const MenuAction<ModuleController> WORKSHOP_MENU[] = {
    {ContextButton::Craft, [](ModuleController&) { OpenDialog<CraftingInitData>(); },
        [](const ModuleController&) { return WhyNot(BaseWork::CRAFTING); }},
};
static const MenuActions<ModuleController> WORKSHOPS(WORKSHOP_MENU);

}  // namespace qd
