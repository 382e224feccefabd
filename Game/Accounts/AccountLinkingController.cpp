#include "Game/Accounts/AccountLinkingController.h"
#include "Game/Accounts/AuthPlatforms.h"
#include "Game/Accounts/GameLoginController.h"
#include "Game/Comms/AnalyticsService.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr std::string_view ID_CONFLICT = "[/s.accountlink_id_conflict]";
static constexpr std::string_view NOT_CONNECTED = "Account Link Failed: there is no connection to the accounts";

void AccountLinkingController::GetBaseComparison(Text platform, Text authType, Text authData) {
    log.Info("GetBaseComparison Platform: ", platform, ", AuthType: ", authType);
    if (!mFramework) return OnError.Raise(ID_CONFLICT, NOT_CONNECTED);
    mFramework->GetAccountLink(platform, authType, authData, EnumName(ClientProperties::GetDevicePlatform()),
        FrameworkCall::Make<&AccountLinkingController::ResponseOnBaseComparison>(this));
}

void AccountLinkingController::StartAccountLinking(Text keepingUserid, Text platform, Text authType, Text authData) {
    log.Info("StartAccountLinking. KeepUserId: ", keepingUserid, ", platform: ", platform, ", authType: ", authType);
    AccountLinkingAnalytics::LogFunnelStage_FinalUserConfirmation(keepingUserid);
    if (!mFramework) return OnError.Raise(ID_CONFLICT, NOT_CONNECTED);
    mFramework->PutAccountLink(LinkDocument(keepingUserid, platform, authType, authData),
        FrameworkCall::Make<&AccountLinkingController::ResponseOnAccountLink>(this));
}

std::string AccountLinkingController::LinkDocument(Text keepingUserid, Text platform, Text authType, Text authData) {
    return WriteJson({{"keepingUserid", keepingUserid}, {"platform", platform}, {"auth_type", authType},
        {"auth_data", authData}, {"device_platform", EnumName(ClientProperties::GetDevicePlatform())}});
}

// ---- Answers ----

static std::optional<int> NumberIn(const Json& base, const char* key) {
    const auto found = base.find(key);
    std::string text = found == base.end() || found->is_null() ? "" : ToText(ToValue(*found));
    std::erase(text, ' ');  // the service adds spaces to some numbers
    int number = 0;
    return FromText(text, number) ? std::optional(number) : std::nullopt;
}

std::vector<AccountBaseData> AccountLinkingController::ParseBaseDataFromJSON(Text data) {
    log.Info("ParseBaseDataFromJSON: ", data);
    std::vector<AccountBaseData> bases;
    Json json;
    if (!ParseJson(data, json) || !json.is_object()) return log.Error("base data json is null"), bases;
    for (const auto& [key, value] : json.items()) {
        AccountBaseData base;
        // If the answer has no planet for an account, the account may still have a base, so it isn't treated as a new
        // account.
        const bool isTold = value.is_object() && value.contains("planetId") && !value["planetId"].is_null();
        const std::optional<int> planet = isTold ? NumberIn(value, "planetId") : -1;
        if (!FromText(key, base.Id) || !value.is_object() || !planet)
            return log.Error("The base \"", key, "\" can't be read"), std::vector<AccountBaseData>();
        const auto name = value.find("nickname");
        base.Name = name == value.end() || name->is_null() ? "No name received" : ToText(ToValue(*name));
        base.Level = NumberIn(value, "level").value_or(-1);
        base.PlanetId = *planet;
        base.TotalCoins = NumberIn(value, "totalCoins").value_or(0);
        base.FreshAccount = base.PlanetId == 0;
        base.IsLocalAccount = base.Id == Config::Inst().USER_ID_INT;
        bases.push_back(std::move(base));
    }
    return bases;
}

std::vector<proto::AuthPlatform> AccountLinkingController::ParseFrameworkNetworkList(const char* key, Text data) {
    log.Info("ParseFrameworkNetworkList - ", data);
    std::vector<proto::AuthPlatform> networks;
    Json json;
    if (!ParseJson(data, json) || !json.is_object())
        return log.Remote("CRITICAL.AccountManager.ParseJSON", "OnReceiveValidNetworksToLink - JSON data is null"),
               networks;
    const Json& list = json[key];
    if (!list.is_array())
        return log.Remote("CRITICAL.AccountManagement.ValidateLinks", "Could not get ", key, " from json"), networks;
    for (const Json& item : list) {
        const std::string id = ToText(ToValue(item));
        if (id.empty())
            log.Remote("InvalidData.AccountManagement", "OnReceiveValidNetworksToLink: ", key,
                " contains empty string as network");
        else networks.push_back(AuthPlatforms::FrameworkStringToAuthPlatform(id));
    }
    return networks;
}

void AccountLinkingController::ResponseOnBaseComparison(const FrameworkResponse& response) {
    log.Info("OnBaseComparisonReceived. Successful: ", response.Successful);
    if (!response.Successful) {
        log.Error("Failed to get framework login response - ", response.Data);
        return OnError.Raise(ID_CONFLICT, "Account Link Failed: " + std::string(response.Data));
    }
    const std::vector<AccountBaseData> bases = ParseBaseDataFromJSON(response.Data);
    log.Info("mBaseDataList.Count = ", bases.size());
    OnBaseComparisonReceived.Raise(bases);
}

void AccountLinkingController::ResponseOnAccountLink(const FrameworkResponse& response) {
    if (response.Successful) log.Info("Successfully account linked!");
    else {
        const std::string reason(response.Data.empty() ? " no data " : response.Data);
        log.Error("Failed to account link: ", reason);
        OnError.Raise(ID_CONFLICT, "Account Link Failed: " + reason);
    }
    OnAccountLinkComplete.Raise(response);
}

// ---- Analytics ----

namespace AccountLinkingAnalytics {

void LogAnalyticsData(std::string_view phase, std::string_view step, std::string_view data) {
    static constexpr Logger funnelLog("AccountLinkingAnalytics");
    funnelLog.Info("LogAnalyticsData: Name: account_linking, phase: ", phase, " step: ", step, ", data: ", data);
    AnalyticsService::Inst().LogFunnel("account_linking", phase, step, data);
}

void LogFunnelStage_OpenDialog() {
    const GameLoginController& login = GameLoginController::Inst();
    LogAnalyticsData("start", "open_dialog",
        (login.PrimaryLoginSet() ? ToText(login.PrimaryLoginType()) : "not set") + ":" + Config::Inst().USER_ID);
}

}  // namespace AccountLinkingAnalytics
}  // namespace qd
