#include "Lib/Engine/ClientSettings/ClientSettingValidator.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr Logger settingLog = Log::GetLoggerForClass<IClientSettingValue>();

static std::string MemberText(const Json& entry, const char* name) {
    const auto member = entry.find(name);
    return member == entry.end() || member->is_null() ? std::string() : ToText(ToValue(*member));
}

IClientSettingValue::IClientSettingValue(const Json& entry, std::string_view key)
    : mKey(key), mDisplayValue(MemberText(entry, "settingsDisplayValue")),
      mHideBehindFlag(MemberText(entry, "hideBehindFlag")) {
    const std::string platforms = MemberText(entry, "settingsDisplayPlatforms");
    const auto isThisOne = [](std::string_view name) {
        return Trimmed(name) == EnumName(GfxQualitySettings::Inst().CurrentDevice);
    };
    if (!platforms.empty() && std::ranges::none_of(Split(platforms, ','), isThisOne)) mDisplayValue.clear();
}

Ref<IClientSettingValue> IClientSettingValue::Make(const Json& entry, std::string_view key) {
    using Maker = Ref<IClientSettingValue> (*)(const Json&, std::string_view);
    static constexpr auto MAKE = []<class T>(T*) -> Maker {
        return [](const Json& from, std::string_view name) -> Ref<IClientSettingValue> { return New<T>(from, name); };
    };
    static const std::pair<std::string_view, Maker> TYPES[] = {{"string", MAKE((StringSettingValidator*)nullptr)},
        {"bool", MAKE((BoolSettingValidator*)nullptr)}, {"int", MAKE((IntSettingValidator*)nullptr)},
        {"float", MAKE((FloatSettingValidator*)nullptr)}, {"number", MAKE((FloatSettingValidator*)nullptr)},
        {"double", MAKE((DoubleSettingValidator*)nullptr)}};
    const std::string type = MemberText(entry, "type");
    for (const auto& [name, make] : TYPES) {
        if (!EqualIgnoringCase(type, name)) continue;
        Ref<IClientSettingValue> made = make(entry, key);
        (void)made->SetValueFromString(MemberText(entry, "default"));
        return made;
    }
    return nullptr;
}

void IClientSettingValue::SetContext(Ref<Context> map) {
    mContext = std::move(map);
    WriteToContext();
}

void IClientSettingValue::WriteToContext() const {
    if (mContext) mContext->SetItem(mKey, TreeValue());
}

bool IClientSettingValue::Reject(std::string_view text, std::string_view why) const {
    if (text.empty()) {
        settingLog.Remote("ERROR.ClientSettings.Validation", "Failed validation of key: ", mKey,
            ", as value is either null or empty string");
    } else {
        settingLog.Error("Failed validation of key: ", mKey, ", with value: \"", text, "\"", why);
        settingLog.Remote("ERROR.ClientSettings.Validation", "Failed Validation of key: ", mKey);
    }
    return false;
}

// Numbers have a decimal point and no separators between thousands, in every language. A decimal comma is accepted,
// too, as other versions of the client may have stored one.
template <class T> static bool ReadSetting(std::string_view text, T& value) {
    std::string number(WithoutPlus(Trimmed(text)));
    std::ranges::replace(number, ',', '.');
    return FromText(number, value);
}

template <class T> ClientSettingValidator<T>::ClientSettingValidator(const Json& entry, std::string_view key)
    : IClientSettingValue(entry, key) {
    const auto readLimit = [&](const char* name, std::string_view problem, Limit& limit) {
        const std::string text = MemberText(entry, name);
        if (text.empty() || ReadSetting(text, limit)) return;
        DebugUtils::Assert(false, problem, text);
        limit = 0;
    };
    if constexpr (IS_NUMBER) {
        readLimit("min", "Unable to convert minimum value: ", mMin);
        readLimit("max", "Unable to convert maximum value: ", mMax);
    } else if constexpr (std::same_as<T, std::string>) {
        readLimit("limit", "Unable to convert the limit: ", mMax);
    }
}

template <class T> ContextValue ClientSettingValidator<T>::TreeValue() const {
    if constexpr (std::same_as<T, bool>) return mCurrentValue ? 1 : 0;
    else if constexpr (std::same_as<T, double>) return static_cast<float>(mCurrentValue);
    else if constexpr (std::same_as<T, std::string>) return ContextValue::Plain(mCurrentValue);
    else return mCurrentValue;
}

template <class T> std::string ClientSettingValidator<T>::ProblemOf(const T& value) const {
    if constexpr (std::same_as<T, std::string>) {
        if (Utf16Length(value) > static_cast<size_t>(std::max(mMax, 0)))
            return FillPlaceholders(
                ", String value length ({0}) is greater than max length: {1}", Utf16Length(value), mMax);
    } else if constexpr (IS_NUMBER) {
        if (!(value >= mMin && value <= mMax))  // written this way to reject NaN, too
            return FillPlaceholders(
                " Value '{0}' is not a number needs to be between the range: {1} to {2}", value, mMin, mMax);
    }
    return {};
}

template <class T> bool ClientSettingValidator<T>::SetValue(const T& value) {
    const std::string text = ToText(value), problem = ProblemOf(value);
    if (text.empty() || !problem.empty()) return Reject(text, problem);
    if (value == mCurrentValue) return false;
    mCurrentValue = value;
    WriteToContext();
    return true;
}

template <class T> bool ClientSettingValidator<T>::SetValueFromString(std::string_view text) {
    if constexpr (std::same_as<T, std::string>) {
        return SetValue(std::string(text));
    } else if constexpr (std::same_as<T, bool>) {
        const bool isTrue = EqualIgnoringCase(text, "true");
        return isTrue || EqualIgnoringCase(text, "false") ? SetValue(isTrue)
                                                          : Reject(text, " Boolean value expected 'true' or 'false'");
    } else {
        T value;
        return ReadSetting(text, value) ? SetValue(value)
                                        : Reject(text, " Value '" + std::string(text) + "' is not a number");
    }
}

template class ClientSettingValidator<std::string>;
template class ClientSettingValidator<bool>;
template class ClientSettingValidator<int>;
template class ClientSettingValidator<float>;
template class ClientSettingValidator<double>;

}  // namespace qd
