#include "Game/UIControllers/Crafting/CraftingPanels.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Crafting/CraftingLists.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CraftingRecipeRightPanel)
DESCRIBE(CraftingInventoryRightPanel)
DESCRIBE(CraftingTimeTokenRightPanel)

static const Context* ChosenIn(const WeakRef<DetailPane>& details) {
    const std::string path = details->ChosenPath();
    return path.empty() ? nullptr : Context::Root().Exists(path);
}

static void ShowItemDetails(const Context* item) {
    const std::string type = item ? item->GetValueOrElse("type", "") : "", path = "/objects." + type;
    if (type.empty()) return;
    if (item->GetValueOrElse("tag", "") == MysteryBoxController::TAG) ItemActions::ShowBoxInfo(path);
    else OpenDialog<ItemPopupInitData>(path);
}

// ---- Recipes ----

void CraftingRecipeRightPanel::ShowIngredient(std::string_view type) {
    // The pane clears itself when it first becomes visible, so it must be visible before it gets its content.
    m_Ingredient->Object().SetActive(true);
    m_Ingredient->OnItemSelected(Value(type), type);
    m_Details->Object().SetActive(false);
}

void CraftingRecipeRightPanel::OnBackButtonPressed() {
    m_Ingredient->Object().SetActive(false);
    m_Details->Object().SetActive(true);
}

// Shows what the workshop is making now. This may be another recipe than the selected one.
static void ShowWork() {
    Context& root = Context::Root();
    const Ref<WorkshopController> workshop = ItemActions::Workshop();
    if (!workshop) return;
    const bool isCrafting = workshop->GetCurrentStateTag() == "craft";
    root.SetItem("dialog.crafting.busy",
        root.Process(isCrafting ? "[/instances.base.Workshop.crafting.productType.name]" : TextOfWork(*workshop)));
}

void CraftingRecipeRightPanel::OnCreated() {
    ShowWork();
    OnBackButtonPressed();
    m_Details->OnChosen.Add<&CraftingRecipeRightPanel::ResponseOnRecipe>(this);
    doors::RootView::OnBaseChanged.Add<&CraftingRecipeRightPanel::Refresh>(this);
}

// Called when the player selects a recipe in the list. If an ingredient is shown, the recipe replaces it.
void CraftingRecipeRightPanel::ResponseOnRecipe() {
    if (m_Ingredient->Object().IsActive()) OnBackButtonPressed();
    Refresh();
}

void CraftingRecipeRightPanel::Refresh() {
    const Context* recipe = ChosenIn(m_Details);
    m_Info->SetActive(recipe);
    ShowWork();
    if (!recipe) return;
    const RecipeCheck check(*recipe);
    m_Full->SetActive(!check.HasRoom);
    m_Needs->SetActive(!check.Needs.empty());
    const Context* product = recipe->Exists("productType");
    m_Equip->SetActive(check.Needs.empty() && product && ItemActions::IsHullToken(*product));
    const bool isPossible = check.HasParts && check.HasRoom && check.Needs.empty()
        && Context::Root().GetValueOrElse("instances.base.Workshop.stateTag", "") == "idle";
    const std::string type = recipe->GetValueOrElse("type", "");
    if (const Ref<WorkshopController> workshop = ItemActions::Workshop())
        m_Order->SetOrder({.Item = "/objects." + type,
            .Worker = std::string(workshop->Id()),
            .Reason = "craft",
            .Send = Order::Sender::Make<&CraftingRecipeRightPanel::Craft>(this, type),
            .IsPossible = isPossible && workshop->IsPowered()});
}

void CraftingRecipeRightPanel::Craft(Order::Way way, std::string_view type) {
    const std::string cost = "objects." + std::string(type) + ".cost.";
    const bool isFree = Context::Root().GetValueOrElse(cost + "Time", -1) == 0
        // a recipe that takes no time but costs coins isn't free
        && Context::Root().GetValueOrElse(cost + "Coins", 0) <= 0;
    if (way == Order::Way::BUYS_MISSING) return ItemActions::BuyResourcesAndCraft(type);
    ItemActions::Craft(type, isFree || way == Order::Way::AT_ONCE);
    if (isFree) OnFreeBypassAction.Raise(type);
}

void CraftingRecipeRightPanel::OnEquipTokenButtonPressed() {
    const Context* recipe = ChosenIn(m_Details);
    if (const Context* product = recipe ? recipe->Exists("productType") : nullptr) ItemActions::EquipToken(*product);
}

void CraftingRecipeRightPanel::OnInfoButtonPressed() {
    if (m_Ingredient->Object().IsActive()) return ShowItemDetails(ChosenIn(m_Ingredient));
    const Context* recipe = ChosenIn(m_Details);
    ShowItemDetails(recipe ? recipe->Exists("productType") : nullptr);
}

void CraftingRecipeRightPanel::OnInstantButtonPressed() {
    if (const Ref<WorkshopController> workshop = ItemActions::Workshop())
        FinishNow(*workshop, &Object(), "craftingrecipe_accelerateblocker");
}

void CraftingRecipeRightPanel::OnCancelButtonPressed() {
    if (const Ref<WorkshopController> workshop = ItemActions::Workshop()) BaseOrders::OnCancelProcess(*workshop);
}

// ---- Items that the player has ----

void CraftingInventoryRightPanel::OnCreated() {
    m_Details->OnChosen.Add<&CraftingInventoryRightPanel::Refresh>(this);
    doors::RootView::OnBaseChanged.Add<&CraftingInventoryRightPanel::Refresh>(this);
}

// Finds the recipe that makes an item, and the page with this recipe. Returns null if the player doesn't know one.
static Ref<CraftingInitData> FindRecipe(const Context& item) {
    static constexpr std::pair<CraftingLists::Kind, OPEN_TO_TAB> PAGES[] = {
        {CraftingLists::Kind::CRAFTING, OPEN_TO_TAB::CRAFTING}, {CraftingLists::Kind::FUSION, OPEN_TO_TAB::FUSION}};
    for (const auto& [kind, page] : PAGES)
        if (std::string recipe = CraftingLists::RecipeFor(kind, item.GetValueOrElse("type", "")); !recipe.empty()) {
            const auto workshop = New<CraftingInitData>(page);
            workshop->Item = std::move(recipe);
            return workshop;
        }
    return nullptr;
}

void CraftingInventoryRightPanel::OnRecipePressed() {
    const Context* item = ChosenIn(m_Details);
    if (const Ref<CraftingInitData> recipe = item ? FindRecipe(*item) : nullptr) UIManager::Inst().QueueDialog(recipe);
}

void CraftingInventoryRightPanel::Refresh() {
    const bool isNew = mShown != m_Details->ChosenPath();
    mShown = m_Details->ChosenPath();
    const Context* item = ChosenIn(m_Details);
    const bool isBox = item && item->GetValueOrElse("tag", "") == MysteryBoxController::TAG;
    if (m_Info) m_Info->SetActive(item && !isBox);
    if (!item) return;
    const int boxes = isBox ? item->GetValueOrElse("count", 0) : 0;
    m_BoxButtons->SetActive(boxes > 0);
    m_Quantity->SetMost(boxes);
    if (isNew) m_Quantity->TakeLeast();
    // a player without a spare part may still want to find the ship that uses it
    const bool isInUse = item->GetValueOrElse("numEquipped", 0) > 0;
    m_ComponentButtons->SetActive(ItemActions::IsReusable(*item) && (CountUsable(*item) > 0 || isInUse));
    // parts can be recycled only in the workshop
    m_ScrapComponent->SetActive(CountUsable(*item) > 0 && ItemActions::Workshop());
    m_Use->SetActive(ItemActions::IsHullToken(*item));
    m_Find->SetActive(ItemActions::CanFindFleet(*item));
    m_Extract->SetActive(ItemActions::CanExtractCore(*item));
    m_Recycle->SetActive(ItemActions::CanRecycle(*item));
    m_Recipe->SetActive(CountUsable(*item) == 0 && FindRecipe(*item));
}

void CraftingInventoryRightPanel::OnOpenBoxesPressed() {
    if (MysteryBoxController* box = ItemActions::BoxOf(mShown)) ItemActions::OpenBoxes(*box, m_Quantity->Quantity());
    m_Quantity->TakeLeast();
}

void CraftingInventoryRightPanel::OnOpenAllBoxesPressed() { ItemActions::OpenAllBoxes(); }

void CraftingInventoryRightPanel::OnInfoButtonPress() { ShowItemDetails(ChosenIn(m_Details)); }

void CraftingInventoryRightPanel::OnFindFleetPressed() {
    if (const Context* item = ChosenIn(m_Details)) ItemActions::FindFleet(*item);
}

void CraftingInventoryRightPanel::OnFindPersistentComponentPressed() { ItemActions::FindComponent(mShown); }

void CraftingInventoryRightPanel::OnEquipTokenButtonPressed() {
    if (const Context* item = ChosenIn(m_Details)) ItemActions::EquipToken(*item);
}

void CraftingInventoryRightPanel::OnExtractCorePressed() {
    if (const Context* item = ChosenIn(m_Details)) ItemActions::ExtractCore(*item);
}

void CraftingInventoryRightPanel::OnScrapClick() {
    if (const Context* item = ChosenIn(m_Details)) ItemActions::Recycle(*item);
}

void CraftingInventoryRightPanel::OnScrapPersistentCompButtonPressed() { ItemActions::ScrapComponent(mShown); }

// ---- Time tokens ----

void CraftingTimeTokenRightPanel::OnCreated() {
    m_Details->OnChosen.Add<&CraftingTimeTokenRightPanel::Refresh>(this);
    doors::RootView::OnBaseChanged.Add<&CraftingTimeTokenRightPanel::Refresh>(this);
}

void CraftingTimeTokenRightPanel::Refresh() {
    const bool isUseful = !ItemActions::BuildingFor(m_Details->ChosenPath()).empty();
    Context::Root().SetItem("dialog.crafting.whyNoToken",
        Context::Root().Process(TimeTokens::AreReleased() ? "[/s.crafting_token_idle]" : "[/s.crafting_tokens_off]"));
    m_Use->SetButtonEnabled(isUseful);
    m_Why->SetActive(!isUseful);
}

void CraftingTimeTokenRightPanel::OnApplyTokenPress() { ItemActions::UseTimeToken(m_Details->ChosenPath()); }

}  // namespace qd
