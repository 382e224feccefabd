#include "Lib/Engine/GameData/NamedCondition.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

bool NamedCondition::Holds(const Context& context) const {
    if (mName.empty()) return false;
    if (!mExpression) mExpression = &ExpressionManager::Inst().Lookup(mName);
    return mExpression->Holds(context);
}

bool ReadValue(NamedCondition& field, const Json& json, Reading& reading) {
    field.mExpression = nullptr;
    return ReadValue(field.mName, json, reading);
}

}  // namespace qd
