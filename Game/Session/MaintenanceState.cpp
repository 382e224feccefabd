#include "Game/Session/MaintenanceState.h"
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Game/Comms/Phone/ZelAgeVerification.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Doors/ViewType.h"
#include "Game/Session/VersionPrompts.h"
#include "Game/UIControllers/System/MaintenancePageBypass.h"
#include "Game/UIControllers/System/MaintenanceScreenController.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Platform/Base/Clock.h"
#include "Platform/Http/Address.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/WidgetDepths.h"
#include <fmt/format.h>

namespace qd {

constexpr double TIME_LIMITS[] = {2, 4, 8, 16};  // seconds for each attempt

const MaintenanceState::Step MaintenanceState::CHECKS[] = {
    &MaintenanceState::CheckCDNUrl,
    &MaintenanceState::CheckMaintenance,
    &MaintenanceState::CheckMinVersion,
    &MaintenanceState::CheckGatewayIP,
    &MaintenanceState::CheckClientIP,
    &MaintenanceState::CheckMaxVersion,
    &MaintenanceState::CheckAgeVerification,
};

// ---- Requesting the state ----

void MaintenanceState::Check(Ref<Call> onComplete) {
    Cancel();
    sInst = New<MaintenanceState>();
    sInst->mOnComplete = std::move(onComplete);
    sInst->GrabMaintenanceData();
}

void MaintenanceState::Cancel() { SafeDispose(sInst); }

void MaintenanceState::Dispose() {
    Disposable::Dispose();
    RemoveMaintenanceScreen();
    mOnComplete = nullptr;
}

void MaintenanceState::Update() {
    const Ref<MaintenanceState> check = sInst;
    if (!check || check->mRequestStart < 0) return;
    const double limit = TIME_LIMITS[check->mAttempt - 1];
    if (Clock::Seconds() - check->mRequestStart > limit)
        check->Retry(check->mAttempt, fmt::format("no answer within {} seconds", limit));
}

std::string MaintenanceState::BuildUrl(std::string_view baseUrl) {
    const Config& config = Config::Inst();
    std::string url(baseUrl);
    if (url.find("http") == url.npos) url = "https://" + url;
    if (url.find("/service/status") == url.npos) url += "/service/status";
    url += fmt::format(
        "?timestamp={}&version=v{}.v{}", OSTime::GetUTCTime(), config.CLIENT_HARD_VERSION, config.CLIENT_SOFT_VERSION);
    if (const std::string node = GatewayConnection::GetGatewayNodeId(); !node.empty())
        AppendPercentEncoded(url += "&nodeid=", node);
    constexpr proto::DevicePlatform platform = ClientProperties::GetDevicePlatform();
    AppendPercentEncoded(
        url += "&platform=", WriteJson({{"id", static_cast<int>(platform)}, {"name", ToText(platform)}}));
    AppendPercentEncoded(url += "&tracking_ids=", DeviceInformation::Inst().TRACKING_IDS());
    return url;
}

void MaintenanceState::GrabMaintenanceData() {
    ++mAttempt;
    mRequestStart = Clock::Seconds();
    WebService::Load("0", BuildUrl(Config::Inst().MAINTENANCE_URL),
        CallWith<const WebService::Request&>::Make<&MaintenanceState::OnMaintenanceHTTPSuccess>(this, mAttempt),
        CallWith<const WebService::Request&>::Make<&MaintenanceState::OnMaintenanceHTTPFailed>(this, mAttempt));
}

void MaintenanceState::OnMaintenanceHTTPFailed(const WebService::Request& request, int attempt) {
    Retry(attempt, request.Transfer->Error());
}

void MaintenanceState::Retry(int attempt, std::string_view problem) {
    if (attempt != mAttempt || mRequestStart < 0) return;
    mRequestStart = -1;
    log.Error("Maintenance Check Failed: ", problem);
    if (static_cast<size_t>(mAttempt) < std::size(TIME_LIMITS)) return GrabMaintenanceData();
    log.Remote("Failed to get Maintenance Status", "Could not grab maintenance info after ", mAttempt, " attempts");
    ShowFailure();
}

void MaintenanceState::OnMaintenanceHTTPSuccess(const WebService::Request& request, int attempt) {
    if (attempt != mAttempt || mRequestStart < 0) return;
    Json data;
    if (std::string problem; !ParseJson(request.Transfer->Body(), data, &problem)) return Retry(attempt, problem);
    mRequestStart = -1;
    if (!data.is_object()) return ShowFailure();
    mData = std::move(data);
    doors::Hud::ItemFinishedLoading(0.5f);
    PerformNextStatusCheck();
}

void MaintenanceState::ShowFailure(std::string_view text) {
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = std::string(text),
        .Button = "pre_accept",
        .OnButton = Call::Make<&MaintenanceState::ReloadGame>(this),
        .BackKey = SystemMessage::Back::QUITS});
}

void MaintenanceState::ReloadGame() {
    doors::SystemMessages::Remove();
    doors::Session::ReloadGame("Retry Maintenance Grab");
}

// ---- Checking the answer. Each check that finds no problem runs the next one ----

template <class T> static T Read(const Json& data, const char* key, T otherwise) {
    if (const auto found = data.find(key); found != data.end()) (void)ToValue(*found).Read(otherwise);
    return otherwise;
}

std::string MaintenanceState::Text(const char* key) const { return Read(mData, key, std::string()); }

void MaintenanceState::PerformNextStatusCheck() {
    if (IsDisposed()) return;
    RemoveMaintenanceScreen();
    if (mNextCheck < std::size(CHECKS)) return (this->*CHECKS[mNextCheck++])();
    doors::Hud::ItemFinishedLoading(0.5f);
    const Ref<Call> onComplete = std::exchange(mOnComplete, nullptr);
    if (sInst.Get() == this) sInst = nullptr;
    if (onComplete) onComplete->Process();
}

void MaintenanceState::CheckCDNUrl() {
    if (const std::string address = Text("CDNVersion"); !address.empty()) {
        Config::Inst().SetCDN(address);
        DataManager::Inst().Init(Config::Inst().GetCDNPath());
    }
    PerformNextStatusCheck();
}

void MaintenanceState::CheckMaintenance() {
    if (!Read(mData, "maintenance", true)) return PerformNextStatusCheck();
    doors::Hud::DisableLoadingScreen();
    const Json data = mData.value("maintenanceData", Json::object());
    if (data.is_object() && !data.empty()) return SpawnMaintenanceScreen(data);
    doors::SystemMessages::Show({.Text = "pre_maintenance",
        .Button = "pre_exit",
        .OnButton = Call::Make<&MaintenanceState::Quit>(this),
        .BackKey = SystemMessage::Back::QUITS});
    mMaintenanceScreen = New<SceneObject>("MaintenancePageBypass");
    mMaintenanceScreen->Add<MaintenancePageBypass>().Init(
        Call::Make<&MaintenanceState::OnMaintenancePageBypassed>(this));
}

void MaintenanceState::SpawnMaintenanceScreen(const Json& data) {
    const Template* page = Template::Find("UIAssets/System/MaintenanceScreen");
    if (!page) return ShowFailure();
    mInMaintenanceMode = true;
    mMaintenanceScreen = &AddChild(InterfaceRoot::Main().Object(), *page);
    const auto time = [&](const char* key) {
        const int64_t seconds = Read(data, key, int64_t{0});
        if (seconds <= 0) return std::string("–");  // the server doesn't know the time yet
        return OSTime::LocalTimeInDateAndHoursMinutes(OSTime::UnixTimeStampToDateTime(static_cast<double>(seconds)));
    };
    mMaintenanceScreen->Get<MaintenanceScreenController>()->Init(
        Read(data, "type", std::string()), time("startTime"), time("endTime"), Read(data, "url", std::string()));
    mMaintenanceScreen->Add<MaintenancePageBypass>().Init(
        Call::Make<&MaintenanceState::OnMaintenancePageBypassed>(this));
}

void MaintenanceState::RemoveMaintenanceScreen() {
    mInMaintenanceMode = false;
    if (const Ref<SceneObject> screen = std::exchange(mMaintenanceScreen, nullptr)) screen->Destroy();
}

void MaintenanceState::OnMaintenancePageBypassed() {
    doors::SystemMessages::Remove();
    doors::Hud::EnableLoadingScreen(ViewType::Loading);
    PerformNextStatusCheck();
}

void MaintenanceState::CheckMinVersion() {
    const std::string minimum = Text("minVersion");
    if (!minimum.empty() && Config::Inst().IsClientVersionValid(minimum)) return PerformNextStatusCheck();
    if (minimum.empty()) {
        log.Remote("Critical.Error.Maintenance.MinVersion not supplied", "");
        doors::SystemMessages::Show({.Text = "Missing maintenance data", .IsReported = true});
    } else VersionPrompts::ShowMinVersionDialog();
}

void MaintenanceState::Quit() { doors::Session::DelayedGameQuit(); }

void MaintenanceState::CheckGatewayIP() {
    Config& config = Config::Inst();
    const std::string ip = Text("gatewayIP"), host = Text("gateway"), secureIp = Text("gatewaySSLIP");
    if (ip.empty() || host.empty() || secureIp.empty()) {
        log.Remote("INVALID MAINTENANCE DATA", "Could not grab Gateway Data from Maintenance String. Null/Empty field");
        return ShowFailure("pre_error_long");
    }
    config.SetGatewaySSL_IP_Hostname(secureIp, Text("gatewaySSL"));
    config.SetGatewayIP(ip, host);
    PerformNextStatusCheck();
}

void MaintenanceState::CheckClientIP() {
    if (const std::string ip = Text("clientIp"); !ip.empty()) Config::Inst().CLIENT_IP = ip;
    PerformNextStatusCheck();
}

void MaintenanceState::CheckMaxVersion() {
    const std::string maximum = Text("maxVersion");
    if (maximum.empty() || Config::Inst().IsClientMaxVersionValid(maximum)) return PerformNextStatusCheck();
    VersionPrompts::ShowMaxVersionDialog();
}

void MaintenanceState::CheckAgeVerification() {
    if (!Read(mData, "mobileAgeVerificationEnabled", true)) return PerformNextStatusCheck();
    ZelAgeVerification::ValidateUserAgeRangeAsync(Call::Make<&MaintenanceState::PerformNextStatusCheck>(this),
        CallWith<std::string_view>::Make<&MaintenanceState::OnAgeVerificationFailed>(this));
}

void MaintenanceState::OnAgeVerificationFailed(std::string_view messageKey) {
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = std::string(messageKey),
        .Button = "pre_exit",
        .OnButton = Call::Make<&MaintenanceState::Quit>(this),
        .BackKey = SystemMessage::Back::QUITS,
        .IsReported = true});
}

}  // namespace qd
