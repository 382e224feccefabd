#include "Game/UIControllers/Conditions/Conditions.h"
#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Engine/GameData/ExpressionManager.h"

namespace qd {

void RegisterExpressions() {
    ExpressionManager& all = ExpressionManager::Inst();
    if (all.IsRegistered("")) return;
    all.Register("", [](const Context&) { return true; });
    for (const ConditionRow& row : CONDITION_TABLE) {
        // a shared pointer, because `std::function` copies what it captures
        const auto rule = std::make_shared<const ConditionRule>(row.Rule);
        all.Register(row.Name, [rule](const Context& context) { return rule->Holds(context); }, rule->Binds());
    }
    for (const ConditionFunction& function : CONDITION_FUNCTIONS)
        all.Register(
            function.Name,
            [holds = function.Holds](const Context& context) {
                ConditionValues values(context);
                return holds(values) && values.IsComplete();
            },
            std::string(function.Binds.value_or(function.Name)));
}

}  // namespace qd
