#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr Logger settingsLog = Log::GetLoggerForClass<ClientSettingsManager>();
constexpr size_t MAX_RECENT_HULLS = 10;

// ---- The schema file ----

void ClientSettingsManager::Init(
    IClientSettingsComms& comms, std::string_view defaultSettingsPath, Ref<MultiStageCallback> onLoaded) {
    settingsLog.Info("Staring load of client settings");
    mComms = &comms;
    DataManager::Inst().Load(defaultSettingsPath,
        DataManager::LoadedCall::Make<&ClientSettingsManager::OnSchemaLoaded>(this, onLoaded.Get()),
        DataManager::ErrorCall::Make<&ClientSettingsManager::OnSchemaFailed>(this));
}

void ClientSettingsManager::OnSchemaFailed(std::string_view url) {
    settingsLog.Error("There is no schema of the client settings: ", url);
    OnSchemaMissing.Raise();
}

void ClientSettingsManager::OnSchemaLoaded(Ref<ZelObject> bytes, MultiStageCallback& stage) {
    settingsLog.Info("Client setting defaults retrieved. Callback: ", &stage, ", IsDisposed: ", IsDisposed());
    Json schema;
    std::string problem;
    mSettings.emplace();
    mVisible.clear();
    if (ParseJson(dynamic_cast<BytesAsset&>(*bytes).Bytes, schema, &problem) && schema.is_object())
        ReadSchema(schema, "");
    else settingsLog.Error("The schema of the client settings is no JSON object: ", problem);
    settingsLog.Info("Client settings default data loaded");
    stage.Dispose();
    if (mDelayedServerSettings.empty()) return;
    settingsLog.Info("Loading delayed server settings");
    LoadServerSettingsFromJSON(std::exchange(mDelayedServerSettings, {}));
}

void ClientSettingsManager::ReadSchema(const Json& group, const std::string& prefix) {
    for (const auto& [name, entry] : group.items()) {
        if (!entry.is_object()) continue;
        const std::string key = prefix + name;
        if (!entry.contains("type")) {
            ReadSchema(entry, key + ".");
            continue;
        }
        const Ref<IClientSettingValue> setting = IClientSettingValue::Make(entry, key);
        if (!setting) {
            const std::string type = ToText(ToValue(entry["type"]));
            settingsLog.Error("Unknown type: ", type);
            DebugUtils::Assert(false, "Validator is null for validation type: ", type);
            continue;
        }
        mSettings->insert_or_assign(key, setting);
        if (setting->VisibleInSettings())
            mVisible.push_back(
                {setting->SettingsDisplayValue(), key, setting->GetValueType(), setting->HideBehindFlag()});
    }
}

void ClientSettingsManager::InitialiseContext() {
    if (!mSettings) return;
    const Ref<Context> map = Context::Root().Get(CLIENT_SETTINGS_CONTEXT_PATH);
    for (const auto& [key, setting] : *mSettings) setting->SetContext(map);
}

// ---- The server's values ----

void ClientSettingsManager::LoadServerSettingsFromJSON(std::string_view json) {
    if (!mSettings) {
        settingsLog.Remote("ERROR.ClientSettingsManager.LoadServerSettingsFromJSON",
            "Client settings from server received before defaults.");
        mDelayedServerSettings = json;
        return;
    }
    Json document;
    // If the server's settings can't be read, no setting can be changed. Otherwise a default value could replace the
    // player's value on the server.
    if (!ParseJson(json, document) || !document.is_object())
        return settingsLog.Remote("ERROR.ClientSettingsManager.LoadServerSettingsFromJSON",
            "The server's client settings are no JSON object.");
    mHasServerData = true;
    ApplyServerValues(document, "");
    OnClientSettingsLoadedCallback.Raise();
}

void ClientSettingsManager::ApplyServerValues(const Json& group, const std::string& prefix) {
    for (const auto& [name, value] : group.items()) {
        const std::string key = prefix + name;
        if (value.is_null()) continue;
        if (value.is_object()) {
            ApplyServerValues(value, key + ".");
            continue;
        }
        const auto setting = mSettings->find(key);
        if (setting == mSettings->end()) settingsLog.Error("Unable to find setting validator: ", key);
        else (void)setting->second->SetValueFromString(ToText(ToValue(value)));
    }
}

static void RaiseChange(ClientSettingsManager& settings, std::string_view key) {
    if (key.starts_with("interface.")
        && (key.ends_with(".sound") || key.ends_with(".music") || key.ends_with(".volume")))
        settings.OnAudioSettingChanged.Raise(key);
    settings.OnValueChanged.Raise(key);
}

void ClientSettingsManager::LoadServerSetting(std::string_view key, std::string_view value) {
    if (!mSettings || !mSettings->contains(key))
        return settingsLog.Error("Received missing client setting: Key=", key, ", Value=", value);
    if (mSettings->find(key)->second->SetValueFromString(value)) RaiseChange(*this, key);
}

void ClientSettingsManager::OnGameDisconnected() {
    mDelayedServerSettings.clear();
    mComms = nullptr;
    mSettings.reset();
}

void ClientSettingsManager::Dispose() {
    settingsLog.Info("Client settings disposed");
    Singleton::Dispose();
}

// ---- Reading and changing ----

IClientSettingValue* ClientSettingsManager::Find(std::string_view key) const {
    if (!HasDataLoaded())
        return settingsLog.Warn("Request for setting '", key, "' but settings have not loaded yet"), nullptr;
    const auto found = mSettings->find(key);
    if (found == mSettings->end()) return settingsLog.Error("Request to get non-existent setting: ", key), nullptr;
    return found->second.Get();
}

Value ClientSettingsManager::GetSettingBoxed(std::string_view key) const {
    const IClientSettingValue* setting = Find(key);
    return setting ? setting->GetBoxedObject() : Value();
}

void ClientSettingsManager::LogWrongType(std::string_view key, const IClientSettingValue& setting) const {
    settingsLog.Fatal("Invalid setting type for setting: ", key, ". Type:", setting.GetValueType());
}

void ClientSettingsManager::ReportWrongType(std::string_view key, std::string_view value) const {
    settingsLog.Remote(
        "ERROR.ClientSettings.Validation", "Invalid client setting type for key: ", key, ", with value: ", value);
}

void ClientSettingsManager::TellChange(std::string_view key, std::string_view value) {
    mComms->ChangeClientSetting(key, value);
    RaiseChange(*this, key);
}

bool ClientSettingsManager::IsSettingHiddenBehindFlag(std::string_view expression) {
    for (std::string_view item : Split(expression, ',')) {
        const bool hidesWhenOn = item.starts_with('!');
        if (hidesWhenOn) item.remove_prefix(1);
        if (!item.empty() && IsFeatureEnabled(item) == hidesWhenOn) return true;
    }
    return false;
}

// ---- Values that aren't stored ----

void ClientSettingsManager::WarnOfType(std::string_view key, std::string_view type, const Value& held) const {
    settingsLog.Warn("Requested to get setting \"", key, "\" as type: ", type, ", value stored as: ", held.GetKind());
}

void ClientSettingsManager::RemoveSessionValue(std::string_view key) {
    if (const auto found = mSessionValues.find(key); found != mSessionValues.end()) mSessionValues.erase(found);
}

void ClientSettingsManager::AddHull(std::string_view hullId) {
    RemoveHull(hullId);
    if (mRecentHulls.size() == MAX_RECENT_HULLS) mRecentHulls.erase(mRecentHulls.begin());
    mRecentHulls.emplace_back(hullId);
    OnRecentHullAdded.Raise(hullId);
}

}  // namespace qd
