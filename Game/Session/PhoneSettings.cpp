#include "Game/Session/PhoneSettings.h"
#include "Game/Comms/Phone/FBAppEvents.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/Services.h"

namespace qd {

static std::string ManifestValue(std::string_view key) {
    const std::string value = QDAndroidBridge::GetManifestString(key);
    return value == QDAndroidBridge::UNSUPPORTED_ERROR ? std::string() : value;
}

void ReadPhoneSettings() {
    Config& config = Config::Inst();
    for (const auto& [key, setting] : std::initializer_list<std::pair<std::string_view, std::string*>>{
             {"configuration_key", &config.ENCRYPTION_KEY}, {"crash_report_service", &config.HOCKEY_APP_SERVICE},
             {"crash_report_development_bundle", &config.HOCKEY_APP_DEVELOPMENT_BUNDLEID},
             {"crash_report_development_id", &config.HOCKEY_APP_DEVELOPMENT_ID}})
        if (std::string value = ManifestValue(key); !value.empty()) *setting = std::move(value);
    if (const std::string hosts = ManifestValue("dns_test_hosts"); !hosts.empty()) {
        const auto names = Split(hosts, ',');
        config.DNS_TEST_HOSTS.assign(names.begin(), names.end());
    }
}

void StartPhoneServices() {
    Config& config = Config::Inst();
    if (const std::string store = ManifestValue("app_version_update_url"); !store.empty())
        config.OverrideDefaultStoreUrl(store);
    FBAppEvents::Init(config.FB_APPID);
    FBAppEvents::LogAppLaunch();
    FireBaseEvents::Init();
    FireBaseEvents::LogAppLaunch();
    if (config.BUILD_ENV == "sandbox") return;
    Services::MobileCarrier = QDAndroidBridge::GetNetworkOperatorName();
    Services::NetworkType = QDAndroidBridge::IsWifiEnabled() ? "WIFI" : "notWIFI";
    QDAndroidBridge::SetSenderId();
}

}  // namespace qd
