#include "Lib/Engine/Components/Conditions/ContextConditionalComponent.h"

namespace qd {

DESCRIBE(ContextConditionalComponent)

std::string_view ContextConditionalComponent::GetBindString() {
    if (!std::exchange(mHasBindString, true)) {
        for (size_t i = 0; const ContextCondition* condition = ConditionAt(i); ++i)
            mBindString += condition->BindString();
        SetupAdditionalBinds(mBindString);
    }
    return mBindString;
}

const ContextCondition* ContextConditionalComponent::Choose(const Context& context) const {
    bool holds = true;  // whether all conditions of the group have been met so far
    for (size_t i = 0; const ContextCondition* condition = ConditionAt(i); ++i) {
        holds = holds && condition->Holds(context);
        if (condition->AndNext && ConditionAt(i + 1)) continue;
        if (holds) return condition;
        holds = true;
    }
    return nullptr;
}

void ContextConditionalComponent::AddPlaceholders(
    std::string& binds, const std::vector<ContextConditionString>& results, const std::string& orElse) {
    const auto add = [&](const std::string& text) {
        if (text.find('[') != text.npos && text.find(']') != text.npos) binds += text;
    };
    for (const ContextConditionString& result : results) add(result.Value);
    add(orElse);
}

}  // namespace qd
