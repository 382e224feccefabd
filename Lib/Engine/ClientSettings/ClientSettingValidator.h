#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Value.h"
#include <limits>

namespace qd {

// One setting: its value, the values that are allowed, and how the settings dialog shows it. A value that isn't allowed
// is logged and doesn't change the setting.
class IClientSettingValue : public ZelObject {
public:
    virtual Value GetBoxedObject() const = 0;
    [[nodiscard]] virtual bool SetValueFromString(std::string_view text) = 0;  // returns whether the value has changed
    Value::Kind GetValueType() const { return GetBoxedObject().GetKind(); }

    void SetContext(Ref<Context> map);  // writes the value into this node of the data tree, now and after each change
    bool VisibleInSettings() const { return !mDisplayValue.empty(); }
    const std::string& SettingsDisplayValue() const { return mDisplayValue; }
    const std::string& HideBehindFlag() const { return mHideBehindFlag; }

    // Creates a setting from its entry in the schema file. Null if the entry has an unknown "type".
    static Ref<IClientSettingValue> Make(const Json& entry, std::string_view key);

protected:
    IClientSettingValue(const Json& entry, std::string_view key);
    void WriteToContext() const;
    // Logs why the text isn't allowed. Always returns false.
    bool Reject(std::string_view text, std::string_view why) const;
    const std::string mKey;
private:
    virtual ContextValue TreeValue() const = 0;
    std::string mDisplayValue, mHideBehindFlag;
    Ref<Context> mContext;
};

template <class T> class ClientSettingValidator final : public IClientSettingValue {
public:
    ClientSettingValidator(const Json& entry, std::string_view key);
    const T& CurrentValue() const { return mCurrentValue; }
    [[nodiscard]] bool SetValue(const T& value);  // returns whether the value has changed
    [[nodiscard]] bool SetValueFromString(std::string_view text) override;
    Value GetBoxedObject() const override { return Value(mCurrentValue); }
private:
    ContextValue TreeValue() const override;
    std::string ProblemOf(const T& value) const;  // why the value isn't allowed, or "" if it is

    T mCurrentValue{};
    static constexpr bool IS_NUMBER = std::is_arithmetic_v<T> && !std::same_as<T, bool>;
    using Limit = std::conditional_t<IS_NUMBER, T, int>;
    Limit mMin = std::numeric_limits<Limit>::lowest();
    Limit mMax = std::numeric_limits<Limit>::max();  // for texts, the greatest length in UTF-16 units
};
using StringSettingValidator = ClientSettingValidator<std::string>;
using BoolSettingValidator = ClientSettingValidator<bool>;
using IntSettingValidator = ClientSettingValidator<int>;
using FloatSettingValidator = ClientSettingValidator<float>;
using DoubleSettingValidator = ClientSettingValidator<double>;

}  // namespace qd
