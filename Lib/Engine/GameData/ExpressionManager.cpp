#include "Lib/Engine/GameData/ExpressionManager.h"

namespace qd {

void ExpressionManager::Register(std::string_view expression, Predicate predicate) {
    if (!mExpressions.try_emplace(std::string(expression), std::move(predicate)).second)
        throw Error("the expression '" + std::string(expression) + "' is registered already");
}

ExpressionManager::Predicate ExpressionManager::Lookup(std::string_view expression) {
    const auto found = mExpressions.find(std::string(expression));
    if (found != mExpressions.end()) return found->second;
    if (std::ranges::find(mErrorExpressions, expression) != mErrorExpressions.end()) log.Error("Expression not found: ", expression);
    else {
        mErrorExpressions.emplace_back(expression);
        log.Remote("ERROR.ExpressionManager.Lookup", "Expression not found: ", expression);
    }
    return FailedLookupFunction;
}

}  // namespace qd
