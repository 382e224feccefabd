#include "Lib/Engine/GameData/NamedCondition.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

bool NamedCondition::Holds(const Context& context) const {
    if (mName.empty()) return false;
    if (!mHolds) mHolds = ExpressionManager::Inst().Lookup(mName);
    return mHolds(context);
}
bool ReadValue(NamedCondition& field, const Json& json, Reading& reading) {
    field.mHolds = nullptr;
    return ReadValue(field.mName, json, reading);
}

}  // namespace qd
