#include "Game/Session/ServerCheck.h"
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/Session/MaintenanceState.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Platform/Base/Clock.h"

namespace qd {

constexpr double PING_SECONDS = 6, REQUEST_SECONDS = 5, DEVICE_INFORMATION_TIMEOUT = 5;

void ServerCheck::Perform(Ref<Call> onComplete) {
    if (sInst) return log.Warn("Already checking internet");
    MaintenanceState::Cancel();
    sInst = New<ServerCheck>();
    sInst->mOnComplete = std::move(onComplete);
    sInst->WaitFor(WaitsFor::PINGS);
    sInst->mPings = New<InternetConnectionTest>();
    sInst->mPings->Init();
}

void ServerCheck::Cancel() {
    SafeDispose(sInst);
    MaintenanceState::Cancel();
    WebView::Inst().Disable();
}

void ServerCheck::Dispose() {
    Disposable::Dispose();
    SafeDispose(mPings);
    mOnComplete = nullptr;
    if (mWaitsFor == WaitsFor::DEVICE_INFORMATION) DeviceInformation::Inst().ContinueOnTrackingIDsReady(nullptr);
}

void ServerCheck::Update() {
    if (const Ref<ServerCheck> check = sInst) check->UpdateWait();
    MaintenanceState::Update();
}

void ServerCheck::WaitFor(WaitsFor what) {
    mWaitsFor = what;
    mWaited = 0;
    mLastUpdate = Clock::Seconds();
}

// Counts how long the client has waited for an answer. A very long frame counts as one second, as an answer that
// arrived during the frame is only read after it.
void ServerCheck::UpdateWait() {
    using State = InternetConnectionTest::TestState;
    const double now = Clock::Seconds();
    mWaited += std::min(now - std::exchange(mLastUpdate, now), 1.0);
    if (mWaitsFor == WaitsFor::PINGS) {
        const State state = mPings->Update();
        if (state == State::Successful) OnInternetVerified();
        else if (state == State::Failed || mWaited >= PING_SECONDS) OnPingsFailed();
    } else if (mWaitsFor == WaitsFor::REQUEST && mWaited >= REQUEST_SECONDS)
        ShowNoInternet("Internet Backup Check Timedout");
    else if (mWaitsFor == WaitsFor::DEVICE_INFORMATION && mWaited > DEVICE_INFORMATION_TIMEOUT) {
        log.Info("Waiting on device information timed out");
        CheckMaintenancePage();
    }
}

// ---- The internet ----

// Some networks block pings. So a request to a server is tried before a message says that there is no internet.
void ServerCheck::OnPingsFailed() {
    const std::string& address = Config::Inst().FRAMEWORK_EXTERNAL_API_HOST_ROOT;
    SafeDispose(mPings);
    if (address.empty()) return OnInternetVerified();
    log.Info("Try backup internet check: ", address);
    WaitFor(WaitsFor::REQUEST);
    WebService::Load("0", address + "?timestamp=" + ToText(OSTime::GetUTCTime()),
        CallWith<const WebService::Request&>::Make<&ServerCheck::OnRequestAnswered>(this),
        CallWith<const WebService::Request&>::Make<&ServerCheck::OnRequestFailed>(this));
}

void ServerCheck::ShowNoInternet(std::string_view reason) {
    if (mWaitsFor != WaitsFor::REQUEST) return;  // the check has continued or was cancelled meanwhile
    log.Info("InternetConnectionTestFailed: ", reason);
    mWaitsFor = WaitsFor::NOTHING;
    if (sInst.Get() == this) sInst = nullptr;
    doors::Hud::DisableLoadingScreen();
    doors::SystemMessages::Show({.Text = "pre_check_internet",
        .Button = "pre_accept",
        .OnButton = Call::Make<&ServerCheck::NoInternetDialogButtonPressed>(this),
        .BackKey = SystemMessage::Back::QUITS});
}

void ServerCheck::NoInternetDialogButtonPressed() {
    doors::SystemMessages::Remove();
    doors::Session::DelayedGameQuit();
}

// ---- The device ----

void ServerCheck::OnInternetVerified() {
    if (mWaitsFor > WaitsFor::REQUEST) return;
    log.Info("InternetConnectionTestSuccess");
    SafeDispose(mPings);
    WaitFor(WaitsFor::DEVICE_INFORMATION);
    DeviceInformation::Inst().ContinueOnTrackingIDsReady(Call::Make<&ServerCheck::CheckMaintenancePage>(this));
}

void ServerCheck::CheckMaintenancePage() {
    const Ref<Call> onComplete = std::exchange(mOnComplete, nullptr);
    SafeDispose(sInst);
    MaintenanceState::Check(onComplete);
}

}  // namespace qd
