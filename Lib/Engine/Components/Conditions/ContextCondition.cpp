#include "Lib/Engine/Components/Conditions/ContextCondition.h"
#include "Platform/Base/Json.h"

namespace qd {

DESCRIBE_RECORD(ContextCondition)

bool ReadCondition(ContextCondition& field, bool (*readValue)(void* value, const Json& json, Reading& reading),
    void* value, const Json& json, Reading& reading) {
    if (!json.is_object()) return Expected("a condition", json, reading);
    bool isRead = true;
    for (const auto& [name, item] : json.items()) {
        const Member* member = ContextCondition::StaticType().Find(name);
        if (name == "Value") isRead &= readValue(value, item, reading);
        else if (member) isRead &= member->Type->Read(member->At(RootOfObject(field)), item, reading);
        else isRead = Expected("a field of a condition instead of " + name, item, reading);
    }
    return isRead;
}

bool ContextCondition::IsTextTest() const {
    return Condition == ContextConditionType::StringEquals || Condition == ContextConditionType::StringNotEquals
        || Condition == ContextConditionType::StringContains || Condition == ContextConditionType::StringDoesntContain;
}

void ContextCondition::Prepare() const {
    if (std::exchange(mIsPrepared, true)) return;
    if (If) mBindString = If->Binds();
    else if (Condition == ContextConditionType::CompiledCondition) {
        mExpression = &ExpressionManager::Inst().Lookup(ContextValue1);
        mBindString = mExpression->Binds;
    } else if (IsTextTest()) {
        mText1.Set(ContextValue1);
        mText2.Set(ContextValue2);
        mBindString = mText1.BindString() + mText2.BindString();
    } else {
        mNumber1.Set(ContextValue1);
        mNumber2.Set(ContextValue2);
        mBindString = mNumber1.BindString() + mNumber2.BindString();
    }
}

std::string_view ContextCondition::BindString() const {
    Prepare();
    return mBindString;
}

bool ContextCondition::Holds(const Context& context) const {
    Prepare();
    if (If) return If->Holds(context);
    if (Condition == ContextConditionType::CompiledCondition) return mExpression->Holds(context);
    if (IsTextTest()) {
        const auto first = mText1.Get(context), second = mText2.Get(context);
        if (!first || !second) return false;
        switch (Condition) {
            case ContextConditionType::StringEquals: return *first == *second;
            case ContextConditionType::StringNotEquals: return *first != *second;
            case ContextConditionType::StringContains: return first->find(*second) != std::string::npos;
            default: return first->find(*second) == std::string::npos;
        }
    }
    const float first = mNumber1.Get(context), second = mNumber2.Get(context);
    switch (Condition) {
        case ContextConditionType::Equals: return first == second;
        case ContextConditionType::NotEquals: return first != second;
        case ContextConditionType::LessThan: return first < second;
        case ContextConditionType::LessThanOrEquals: return first <= second;
        case ContextConditionType::GreaterThan: return first > second;
        case ContextConditionType::GreaterThanOrEquals: return first >= second;
        default: return false;
    }
}

}  // namespace qd
