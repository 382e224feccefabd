#include "Game/Accounts/PlayerInfo.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Base/Json.h"

namespace qd {

using proto::AuthPlatform;

void SetPlayerInfo(std::string_view document) {
    static constexpr Logger infoLog("PlayerInfo");
    infoLog.Info("SetPlayerInfo");
    Json json;
    if (!ParseJson(document, json) || !json.is_object()) return infoLog.Fatal("Social network not found in json data");
    const auto text = [&](const char* key, std::string_view otherwise = {}) {
        const auto found = json.find(key);
        const std::string value = found == json.end() || found->is_null() ? "" : ToText(ToValue(*found));
        return value.empty() ? std::string(otherwise) : value;
    };
    const std::string network = text("socialNetwork");
    int number = 0;
    if (network.empty()) return infoLog.Fatal("Social network not found in json data");
    if (!FromText(network, number)) return infoLog.Fatal("Social network is not a number: ", network);
    const auto platform = static_cast<AuthPlatform>(number);
    if (const std::string ids = text("tracking_ids"); !ids.empty()) DeviceInformation::Inst().SetTRACKING_IDS(ids);

    std::string_view authType;
    std::string authData;
    for (const char* key : {"signed_request", "zeligned_request", "access_token", "id_token"})
        if (authData.empty() && !(authData = text(key)).empty()) authType = key;
    infoLog.Info("SetPlayerInfo -> SetLoginData");
    UserAccountManager::Inst().SetLoginData(platform, authType, authData);
    if (platform == AuthPlatform::fbg || platform == AuthPlatform::zmp)
        GameLoginController::Inst().SetPrimaryLoginType(platform);
    Config& config = Config::Inst();
    if (authData.empty()) infoLog.Error("AuthType or AuthData is not valid. Type: ", authType);
    else config.SetPlayerIdentity(platform, authType, authData);

    config.SetEnvironment(text("environment", config.BUILD_ENV), text("hockeyapp_id", config.HOCKEY_APP_ID));
    config.SUPPORT_API_URL = text("support_api_url", config.SUPPORT_API_URL);
    config.SetServerHosts(text("gatewayHost", config.GATEWAY_SERVER_IP), text("combatHost", config.COMBAT_SERVER_HOST),
        text("gameurl", config.CDN_URL));
    config.SetServerPorts(text("gatewaySocketPorts"), text("combatSocketPorts"));
    if (!text("aws_root_url").empty() && !text("aws_target_bucket").empty())
        config.SetAWS(text("aws_root_url"), text("aws_target_bucket"));
    config.AVATARS_S3_BUCKET = text("avatars_bucket", config.AVATARS_S3_BUCKET);
    config.MAINTENANCE_URL = text("maintenanceURL", config.MAINTENANCE_URL);
    DataManager::Inst().Init(config.GetCDNPath());
}

}  // namespace qd
