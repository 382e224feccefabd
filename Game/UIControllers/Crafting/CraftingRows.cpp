#include "Game/UIControllers/Crafting/CraftingRows.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Crafting/CraftingDialog.h"
#include "Game/UIControllers/Crafting/CraftingLists.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(RecipeView)
DESCRIBE(RecipeIngredient)
DESCRIBE(HeldItemsLabel)
DESCRIBE(CraftingInventoryTableItem)

static Color ThemeColorOf(std::string_view name) {
    const Color* color = Theme::Current().FindColor(name);
    return color ? *color : Color::WHITE;
}

constexpr float PALE = 0.45f;

static std::string Amount(int number) { return StringUtil::ProcessTextFormat(std::to_string(number), ","); }

std::string_view RecipeView::GetBindString() {
    constexpr std::string_view WORKSHOP =
        "[cost.Time][/instances.base.Workshop.stateTag][/instances.base.Workshop.craftingRecipe]"
        "[/instances.base.Workshop.powered]";
    mBindString = WORKSHOP;
    if (BoundContext()) mBindString += RecipeCheck::BindString(*BoundContext());
    return mBindString;
}

void RecipeView::UpdateValue(Context& recipe) {
    const RecipeCheck check(recipe);
    const Template* row = m_Ingredient.Get();
    RowRecycler rows(m_Ingredients->Object(), row);
    const size_t all = row ? check.Parts.size() : 0, most = static_cast<size_t>(m_Most),
                 count = all > most ? most - 1 : all;
    for (size_t i = 0; i < count; ++i)
        if (const Ref<RecipeIngredient> shown = rows.Next().Get<RecipeIngredient>()) shown->Show(check.Parts[i]);
    if (m_More) m_More->SetText(count < all ? fmt::format("+{}", all - count) : "");
    ShowState(recipe, check);
}

void RecipeView::ShowState(const Context& recipe, const RecipeCheck& check) {
    const bool isRunning = IsBeingCrafted(recipe);
    std::string_view state = check.CanCraft() ? "available" : "locked", text = "[cost.Time:t]";
    if (isRunning) {
        state = "running";
        text = "[/s.crafting_state_running]";
    } else if (!check.HasRoom) text = "[/s.crafting_full]";
    else if (!check.HasParts) text = "[/s.crafting_state_parts]";
    else if (!check.Needs.empty()) text = "[/s.crafting_state_research]";
    else if (!check.HasResources) text = "[/s.crafting_state_resources]";
    const Color color = ThemeColorOf("state." + std::string(state));
    if (m_StateIcon) {
        m_StateIcon->SetName("state." + std::string(state));
        m_StateIcon->SetColor(color);
    }
    if (m_StateText) {
        m_StateText->SetText(recipe.Process(text));
        m_StateText->SetColor(color);
    }
    if (m_Craft)
        m_Craft->SetActive(!isRunning && check.CanCraft()
            && Context::Root().GetValueOrElse("instances.base.Workshop.stateTag", "") == "idle"
            && Context::Root().GetValueOrElse("instances.base.Workshop.powered", 1) != 0);
    if (m_Picture) m_Picture->SetAlpha(isRunning || check.CanCraft() ? 1 : PALE);
}

void RecipeView::OnCraftButtonPressed() {
    const Context* recipe = BoundContext();
    const Ref<WorkshopController> workshop = ItemActions::Workshop();
    if (!recipe || !workshop) return;
    const std::string type = recipe->GetValueOrElse("type", "");
    PendingOrder::Send(fmt::format("[/instances.base.{}.stateTag]", workshop->Id()),
        // Only one order can wait for a change of this value. The page for recipes uses the same value, so the player
        // can't order twice.
        [&] { ItemActions::Craft(type, false); });
}

void RecipeIngredient::Show(const RecipeCheck::Part& part) {
    mType = part.Type;
    Object().GetOrAdd<ContextPathComponent>().SetPath(part.Type);
    constexpr int MOST = 99;  // the label has room for two digits
    m_Count->SetText(
        (part.Held > std::max(MOST, part.Needed) ? Amount(std::max(MOST, part.Needed)) + "+" : Amount(part.Held)) + "/"
        + Amount(part.Needed));
    m_Count->SetColor(part.Held >= part.Needed ? Color::WHITE : ThemeColorOf("bad"));
}

void RecipeIngredient::OnItemPressed() {
    CraftingDialog* dialog = Object().GetInAncestors<CraftingDialog>();
    if (!dialog) return;
    // selects the recipe that needs this ingredient, so that "Back" returns to the recipe
    if (auto* recipe = Object().GetInAncestors<DynamicZelTableClickableItem>()) recipe->OnPressed();
    dialog->ShowIngredient(mType);
}

void HeldItemsLabel::UpdateValue(Context& context) {
    const Context* type = context.GetValueOrElse("tag", "").empty() ? context.Exists("type") : &context;
    // for each token that expires, the list shows the time that is left instead of a number
    const bool isCounted = type && !CraftingLists::IsExpiring(context);
    const int held = isCounted ? CountUsable(*type) : 1;
    if (Label* label = Object().Get<Label>())
        label->SetText(isCounted ? Amount(held) : context.Process("[timer.rem:c]"));
    if (m_Picture) m_Picture->SetAlpha(held > 0 ? 1 : PALE);
}

void CraftingInventoryTableItem::OnCreate() {
    DynamicZelTableContextButton::OnCreate();
    const std::string_view path = Data().Text();
    if (!m_Shown.empty() && path.find("objects.") == path.npos)
        PathComponent()->SetPath(std::string(path) + "." + m_Shown);
}

}  // namespace qd
