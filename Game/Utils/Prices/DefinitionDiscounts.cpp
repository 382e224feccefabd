#include "Game/Utils/Prices/DefinitionDiscounts.h"
#include "Game/Data/DefinitionCreation.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

static constexpr std::string_view TIME = "cost.Time", COINS = "cost.Coins";

DefinitionDiscounts::DefinitionDiscounts() {
    CostModifier::Inst().OnModifierUpdated.Add<&DefinitionDiscounts::Adjust>(this);
}

std::string DefinitionDiscounts::CategoryOf(const Context& definition) {
    const std::string tag = definition.GetValueOrElse("tag", "");
    if (tag == "Tech") return "research" + definition.GetValueOrElse("techType", "");
    if (tag == "Recipe") return "craft";
    if (!IsModuleTag(tag)) return "";
    return definition.GetValueOrElse("level", 0) > 1 ? "upgrade" : "build";
}

// Always starts from the full price, so that discounts don't add up.
void DefinitionDiscounts::Adjust(std::string_view category, std::string_view, std::string_view) {
    CostModifier& modifier = CostModifier::Inst();
    const bool isOver = Context::Root().GetValueOrElse("modifiers." + std::string(category) + ".NONE.value.time", 1.0f)
        == 1;
    const Ref<Context> objects = Context::Root().Get("objects");
    for (std::string_view id : objects->Keys()) {
        Context* definition = objects->Exists(id);
        if (!definition || definition->GetValueOrElse(TIME, 0) <= 0
            || definition->GetValueOrElse("instantOnlyCost", 0) != 0 || CategoryOf(*definition) != category)
            continue;
        const int time = modifier.ModifyCost(nullptr, *definition, CostModifier::MOD_TIME, category, TIME, -1);
        modifier.ModifyCost(nullptr, *definition, CostModifier::MOD_COINS, category, COINS,
            doors::RootView::CalculateInstantCost(static_cast<float>(time), 0));
        if (isOver)
            for (const std::string_view path : {TIME, COINS}) CostModifier::RemoveModifiedCostInfo(*definition, path);
    }
}

}  // namespace qd
