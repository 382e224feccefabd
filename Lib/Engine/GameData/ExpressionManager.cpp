#include "Lib/Engine/GameData/ExpressionManager.h"
#include <deque>

namespace qd {

void ExpressionManager::Register(std::string_view name, Predicate holds, std::optional<std::string> binds) {
    // Never destroyed, since other objects keep references to the expressions.
    static auto& kept = *new std::deque<Expression>;
    const auto [place, isNew] = mExpressions.try_emplace(std::string(name));
    if (!isNew) throw Error("the expression '" + std::string(name) + "' is registered already");
    place->second = &kept.emplace_back(std::move(holds), binds ? std::move(*binds) : std::string(name));
}

const Expression& ExpressionManager::Lookup(std::string_view name) {
    static const auto& missing = *new Expression{FailedLookupFunction, {}};
    const auto found = mExpressions.find(std::string(name));
    if (found != mExpressions.end()) return *found->second;
    if (std::ranges::find(mErrorExpressions, name) != mErrorExpressions.end())
        log.Error("Expression not found: ", name);
    else {
        mErrorExpressions.emplace_back(name);
        log.Remote("ERROR.ExpressionManager.Lookup", "Expression not found: ", name);
    }
    return missing;
}

}  // namespace qd
