#pragma once
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/ClientSettings/ClientSettingValidator.h"
#include "Lib/Engine/ClientSettings/IClientSettingsComms.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"

namespace qd {

struct SettingsDialogDetails {
    std::string Description;  // the label in the dialog
    std::string Key;
    Value::Kind ValueType;
    // which features must be on or off for the setting to be shown; see `IsSettingHiddenBehindFlag`
    std::string HideBehindFlag;
};

// The player's settings, such as "interface.sound" and "dialog.sector.tab". A schema file lists all settings and their
// allowed values, and the server stores the values. In the data tree they are the children of "clientSettings", with 1
// and 0 for true and false. Each game session has a new object of this class, so subscribe to its events again. Main
// thread.
class ClientSettingsManager : public Singleton<ClientSettingsManager> {
public:
    static constexpr std::string_view CLIENT_SETTINGS_CONTEXT_PATH = "clientSettings";

    // Loads the schema file, and then disposes `onLoaded` to tell that this is done. If the file can't be loaded,
    // raises `OnSchemaMissing` instead.
    void Init(IClientSettingsComms& comms, std::string_view defaultSettingsPath, Ref<MultiStageCallback> onLoaded);
    void InitialiseContext();  // writes all values into the current data tree
    void LoadServerSettingsFromJSON(std::string_view json);
    void LoadServerSetting(std::string_view key, std::string_view value);
    void OnGameDisconnected();
    void Dispose() override;

    // whether settings can be read and changed
    bool HasDataLoaded() const { return mHasServerData && mSettings && mComms; }
    bool HasSetting(std::string_view key) const { return HasDataLoaded() && mSettings->contains(key); }

    // `T` must be the type that the schema gives: bool, int, float, double or std::string.
    template <class T> bool TryGetSetting(std::string_view key, T& value) const {
        const auto* setting = Find<T>(key);
        value = setting ? setting->CurrentValue() : T();
        return setting != nullptr;
    }
    template <class T> T GetSettingOrElse(std::string_view key, T fallback) const {
        const auto* setting = Find<T>(key);
        return setting ? setting->CurrentValue() : fallback;
    }
    std::string GetSettingOrElse(std::string_view key, const char* fallback) const {
        return GetSettingOrElse(key, std::string(fallback));
    }
    Value GetSettingBoxed(std::string_view key) const;

    // Changes the setting here, in the data tree and on the server.
    template <class T> void SetSetting(std::string_view key, const T& value) {
        if (auto* setting = FindToChange<T>(key, ToText(value)); setting && setting->SetValue(value))
            TellChange(key, ToText(value));
    }
    void SetSetting(std::string_view key, const char* value) { SetSetting(key, std::string(value)); }

    const std::vector<SettingsDialogDetails>& ValuesVisibleInSettingsDialog() const { return mVisible; }
    // For example, "flagA,!flagB" hides a setting while feature flagA is off, or while flagB is on.
    static bool IsSettingHiddenBehindFlag(std::string_view expression);
    // false if the server doesn't know the feature
    inline static Slot<bool(std::string_view flag)> IsFeatureEnabled;

    Event<> OnSchemaMissing;
    Event<> OnClientSettingsLoadedCallback;         // raised when settings from the server have been applied
    Event<std::string_view> OnValueChanged;         // with the setting's key
    Event<std::string_view> OnAudioSettingChanged;  // with the setting's key; raised before `OnValueChanged`
    Event<std::string_view> OnRecentHullAdded;

    // ---- Values that are forgotten when the game session ends; `T` is bool, int or float ----

    template <class T> void SetSessionValue(std::string_view key, T value) {
        mSessionValues.insert_or_assign(std::string(key), Value(value));
    }
    template <class T> bool TryGetSessionValue(std::string_view key, T& value) const {
        const auto found = mSessionValues.find(key);
        if (found == mSessionValues.end()) return false;
        const T* held = std::get_if<T>(&found->second.Held());
        if (held) value = *held;
        else WarnOfType(key, TypeName<T>(), found->second);
        return held != nullptr;
    }
    template <class T> T GetSessionValueOrElse(std::string_view key, T fallback) const {
        return TryGetSessionValue(key, fallback), fallback;
    }
    bool HasSessionSetting(std::string_view key) const { return HasDataLoaded() && mSessionValues.contains(key); }
    void RemoveSessionValue(std::string_view key);

    // ---- The types of ships that the player has used last, beginning with the oldest ----

    void AddHull(std::string_view hullId);
    void RemoveHull(std::string_view hullId) { std::erase(mRecentHulls, hullId); }
    void ClearRecentHulls() { mRecentHulls.clear(); }
    const std::vector<std::string>& GetRecentHulls() const { return mRecentHulls; }

private:
    using Settings = std::map<std::string, Ref<IClientSettingValue>, std::less<>>;

    void OnSchemaLoaded(Ref<ZelObject> bytes, MultiStageCallback& stage);
    void OnSchemaFailed(std::string_view url);
    void ReadSchema(const Json& group, const std::string& prefix);
    void ApplyServerValues(const Json& group, const std::string& prefix);
    IClientSettingValue* Find(std::string_view key) const;
    void LogWrongType(std::string_view key, const IClientSettingValue& setting) const;
    void ReportWrongType(std::string_view key, std::string_view value) const;
    void WarnOfType(std::string_view key, std::string_view type, const Value& held) const;
    void TellChange(std::string_view key, std::string_view value);

    template <class T> const ClientSettingValidator<T>* Find(std::string_view key) const {
        const IClientSettingValue* setting = Find(key);
        const auto* typed = dynamic_cast<const ClientSettingValidator<T>*>(setting);
        if (setting && !typed) LogWrongType(key, *setting);
        return typed;
    }
    template <class T> ClientSettingValidator<T>* FindToChange(std::string_view key, std::string_view value) const {
        if (!HasSetting(key)) return nullptr;
        auto* typed = dynamic_cast<ClientSettingValidator<T>*>(mSettings->find(key)->second.Get());
        if (!typed) ReportWrongType(key, value);
        return typed;
    }

    std::optional<Settings> mSettings;  // nothing until the schema file has been read
    bool mHasServerData = false;
    std::string mDelayedServerSettings;  // the server's settings, if they come before the schema file has been read
    IClientSettingsComms* mComms = nullptr;
    std::vector<SettingsDialogDetails> mVisible;
    std::map<std::string, Value, std::less<>> mSessionValues;
    std::vector<std::string> mRecentHulls;
};

}  // namespace qd
