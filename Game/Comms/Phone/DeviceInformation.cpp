#include "Game/Comms/Phone/DeviceInformation.h"
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/Services.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Http/Address.h"

namespace qd {

static constexpr Logger deviceLog = Log::GetLoggerForClass<DeviceInformation>();
static constexpr std::string_view SENSITIVE_TRACKING_INFORMATION[] = {"idfa", "idfv", "android_id", "gaid"};

static Ref<ValueMap> WithoutKeys(const ValueMap& all, std::span<const std::string_view> keys) {
    auto rest = New<ValueMap>();
    for (const auto& [key, value] : all.Items)
        if (std::ranges::find(keys, key) == keys.end()) rest->Set(key, value);
    return rest;
}

DeviceInformation::DeviceInformation() { Services::TrackingIds.Set<&DeviceInformation::TRACKING_IDS>(this); }

std::string DeviceInformation::TextOf(std::string_view key) const {
    const Value* value = mDeviceInformation ? mDeviceInformation->Find(key) : nullptr;
    return std::string(value ? value->Text() : std::string_view());
}

void DeviceInformation::Set(std::string_view key, Value value) {
    if (!mDeviceInformation) mDeviceInformation = New<ValueMap>();
    mDeviceInformation->Set(key, std::move(value));
}

std::string DeviceInformation::MACAddressWlan0() {
    return std::string(Phone::Invoke(PhoneClass::ADVERTISING_ID, "getMACAddressWlan0").Text());
}

std::string DeviceInformation::TRACKING_IDS() const {
    if (!mDeviceInformation) return deviceLog.Warn("TRACKING_IDS get - mDeviceInformation is null"), std::string();
    return WriteJson(ToJson(WithoutKeys(*mDeviceInformation, SENSITIVE_TRACKING_INFORMATION)));
}

void DeviceInformation::SetTRACKING_IDS(std::string_view text) {
    Json json;
    if (!ParseJson(text, json) || !json.is_object())
        return deviceLog.Error("The tracking ids are no JSON object; length ", text.size());
    const Value document = ToValue(json);
    mDeviceInformation = document.Object<ValueMap>();
    if (GAID() == UNSUPPORTED_STRING) mDeviceInformation->Remove("gaid");
    if (const std::string address = MACAddressWlan0(); address != UNSUPPORTED_STRING) Set("mac_address", address);
    AddInstallReferrer();

    mTrackingIdsReady = true;
    if (const auto callback = std::exchange(mOnTrackingIdsReadyCallback, nullptr)) callback->Process();
}

// Adds the link that led the player to the game, such as "utm_source=x&utm_medium=y". It is sent only once.
void DeviceInformation::AddInstallReferrer() {
    const std::string referrer = Preferences::GetText(PLAYER_PREFS_INSTALL_REFERRER);
    Preferences::Remove(PLAYER_PREFS_INSTALL_REFERRER);
    for (std::string_view piece : Split(referrer, '&')) {
        const auto parts = Split(piece, '=');
        if (parts.size() != 2) continue;
        std::string name;
        AppendPercentEncoded(name, parts[0]);
        if (name == "utm_source" || name == "utm_campaign" || name == "click_id") Set(name, parts[1]);
    }
}

void DeviceInformation::ContinueOnTrackingIDsReady(Ref<Call> callback) {
    if (!mTrackingIdsReady && Config::Inst().BUILD_ENV != "sandbox") mOnTrackingIdsReadyCallback = std::move(callback);
    else if (callback) callback->Process();
}

void DeviceInformation::LogTrackingInformation() const {
    if (!mDeviceInformation) return deviceLog.Warn("LogTrackingInformation - mDeviceInformation is null");
    static constexpr std::string_view UNTOLD[] = {"idfv", "android_id"};
    const auto data = WithoutKeys(*mDeviceInformation, UNTOLD);
    data->Set("applicationId", Config::Inst().APPLICATION_ID);
    data->Set("platform", "android");
    Analytics::LogEvent("install", *data);
}

}  // namespace qd
