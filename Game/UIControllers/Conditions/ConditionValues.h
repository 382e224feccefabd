#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Reads the values that a condition tests. If one of them is missing, the condition is false, no matter what its
// function returns.
class ConditionValues {
public:
    explicit ConditionValues(const Context& context) : mContext(context) {}
    int Int(std::string_view path) { return Read(path, 0); }
    std::string Text(std::string_view path) { return Read(path, std::string()); }
    const Context& Node() const { return mContext; }
    bool IsComplete() const { return mIsComplete; }
private:
    template <class T> T Read(std::string_view path, T value) {
        if (!mContext.TryGetValue(path, value)) mIsComplete = false;
        return value;
    }
    const Context& mContext;
    bool mIsComplete = true;
};

}  // namespace qd
