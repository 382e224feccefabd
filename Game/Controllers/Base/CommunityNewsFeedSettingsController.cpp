#include "Game/Controllers/Base/CommunityNewsFeedSettingsController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Json.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/Transfer.h"

namespace qd {

static constexpr std::string_view UNREAD = "instances.base.CommunityNewsSettings.unread";

CommunityNewsFeedSettingsController::CommunityNewsFeedSettingsController() {
    sCurrent = this;
    ResetUnreadCount();
}

void CommunityNewsFeedSettingsController::Dispose() {
    EndRequest();
    if (sCurrent.Get() == this) sCurrent = nullptr;
    Disposable::Dispose();
}

void CommunityNewsFeedSettingsController::ResetUnreadCount() const { Context::Root().SetItem(UNREAD, 0); }

// Three lines from the server:
//   "cnfs,PAGE,UNREAD_COUNT" has the address of the news page, and the address that returns the number of unread news
//   "cnfd" says that there is no news
//   "onf" or "onf,PAGE" asks the client to open the news page
void CommunityNewsFeedSettingsController::ResponseOnLine(std::span<const Text> line) {
    if (line[0] == "onf")
        return doors::DialogScheduler::Schedule({.Id = "community",
            .What = ScheduledDialog::Kind::NEWS,
            .Open = Call::Make<&CommunityNewsFeedSettingsController::OpenAsWanted>(
                this, std::string(line.size() > 1 ? line[1] : ""))});
    EndRequest();
    mUrl = line[0] == "cnfs" && line.size() > 2 ? std::string(line[1]) : "";
    mUnreadCountUrl = mUrl.empty() ? "" : std::string(line[2]);
    if (!mUnreadCountUrl.empty()) RequestUnreadCount();
}

void CommunityNewsFeedSettingsController::OpenAsWanted(Text url) {
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->SetNewsFeedOpenedOnLogin();
    OpenCommunityNewsFeedDialog(url);
}

static void OnNewsFeedLoaded() {
    if (const auto* settings = CommunityNewsFeedSettingsController::Current()) settings->ResetUnreadCount();
}

static void OnNewsFeedClosed(Ref<Disposable> timeoutLock) {
    SafeDispose(timeoutLock);
    if (auto* settings = CommunityNewsFeedSettingsController::Current()) settings->RefreshUnreadCount();
}

const std::string& CommunityNewsFeedSettingsController::UsualPage() {
    return Current() && !Current()->mUrl.empty() ? Current()->mUrl : Config::Inst().COMMUNITY_URL;
}

void CommunityNewsFeedSettingsController::OpenCommunityNewsFeedDialog(Text urlOverride) {
    const std::string url(urlOverride.empty() ? UsualPage() : urlOverride);
    log.Info("Requesting display of community news feed: ", AddressForLog(url));
    if (url.empty()) return;
    WebView::Inst().Load(url, Call::Make<&OnNewsFeedLoaded>(nullptr),
        Call::Make<&OnNewsFeedClosed>(nullptr, doors::Session::CreateTimeoutLock()),
        Context::Root().Process("[/s.newsfeed_title]"), WebView::Purpose::READING);
}

// ---- Number of unread news ----

void CommunityNewsFeedSettingsController::EndRequest() {
    if (mRequest) Scheduler::Inst().Unregister(std::exchange(mRequest, nullptr));
    SafeDispose(mOwnedRequest);
}

void CommunityNewsFeedSettingsController::RequestUnreadCount() {
    EndRequest();
    log.Info("Requesting unread count from: ", AddressForLog(mUnreadCountUrl));
    constexpr size_t MAX_ANSWER_BYTES = 64 << 10;
    const auto process = New<WebRequestProcess>(
        HttpTransfer::Start({.Address = mUnreadCountUrl, .MaxBytes = MAX_ANSWER_BYTES}),
        CallWith<HttpTransfer&>::Make<&CommunityNewsFeedSettingsController::ResponseOnUnreadCount>(this));
    mRequest = process;
    mOwnedRequest = process;
    Scheduler::Inst().Register(mRequest);
}

void CommunityNewsFeedSettingsController::ResponseOnUnreadCount(HttpTransfer& answer) {
    mRequest = nullptr;
    mOwnedRequest = nullptr;
    if (!answer.IsDone()) return;
    Json json;
    if (!answer.Error().empty())
        return log.Remote("ERROR.CommunityNewsFeedSettingsController.OnRefreshUnreadCountRequestCompleted",
            "Request for unread count returned an error: ", answer.Error());
    if (!ParseJson(answer.Body(), json))
        return log.Remote("ERROR.CommunityNewsFeedSettingsController.OnRefreshUnreadCountRequestCompleted",
            "The unread count can't be read");
    if (!json.is_object()) return;
    const auto count = json.find("unread_count");
    int unread = 0;
    if (count == json.end() || ToValue(*count).Read(unread)) Context::Root().SetItem(UNREAD, unread);
}

void CommunityNewsFeedSettingsController::RefreshUnreadCount() {
    constexpr double HOURS_30 = 108000;
    if (mRequest || mUnreadCountUrl.empty()) return;
    const auto timer = New<ScheduledCall>(
        Call::Make<&CommunityNewsFeedSettingsController::RequestUnreadCount>(this), HOURS_30);
    mRequest = timer;
    mOwnedRequest = timer;
    Scheduler::Inst().Register(mRequest);
}

}  // namespace qd
