#include "Game/Accounts/SupportDesk.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"

namespace qd {

static constexpr Logger supportLog{"SupportDesk"};
// The id of the player who is signed in to the support service; empty if nobody is. Each player needs a sign-in of
// their own.
static std::string sSignedIn;

static void ShowFailure() {
    doors::Popups::ShowOutcome(
        {.Tag = "Support", .Title = "[/s.support_title]", .Message = "[/s.support_silent]", .IsError = true});
}

// The answer holds a token of the player, so none of it is logged.
static bool SetUpSupport(const FrameworkResponse& response) {
    const std::string playerId = Config::Inst().USER_ID;
    Json config;
    const bool isRead = response.Successful && ParseJson(response.Data, config) && config.is_object();
    if (!isRead || playerId.empty()) {
        supportLog.Error("The support service can't be set up");
        return false;
    }
    const auto text = [&](const char* key) { return ToText(ToValue(config.value(key, Json()))); };
    SupportSdk& support = *Phone::Support;
    support.Install(text("app_id"), text("domain"));
    sSignedIn = support.SignIn(playerId, text("hmac")) ? playerId : "";
    if (sSignedIn.empty()) {
        supportLog.Error("The support service refuses the player");
        support.SignOut();  // otherwise, this player could read the last player's conversation
    }
    support.SetLanguage(Config::GetSystemLanguageCode());
    return true;
}

static void ResponseOnConfig(const FrameworkResponse& response, const Ref<Call>& screen, const Ref<Call>& onAnswered) {
    const bool isReady = SetUpSupport(response);
    if (onAnswered->IsCallbackTargetDisposed()) return;
    onAnswered->Process();
    if (isReady) screen->Process();
    else ShowFailure();
}

template <auto SCREEN> static void OpenScreen() {
    const std::optional<std::string> page = (Phone::Support.Get()->*SCREEN)();
    if (!page) return;
    if (page->empty()) ShowFailure();
    else WebService::SpawnExternalUrl(*page);
}

template <auto SCREEN> static void Show(const Ref<Call>& onAnswered) {
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    const Ref<Call> screen = Phone::Support ? Call::Make<&OpenScreen<SCREEN>>(nullptr) : nullptr;
    const bool isKnown = sSignedIn == Config::Inst().USER_ID && !sSignedIn.empty();
    if (screen && !isKnown && framework)
        return framework->GetHelpshiftConfig(FrameworkCall::Make<&ResponseOnConfig>(nullptr, screen, onAnswered));
    onAnswered->Process();
    if (screen && isKnown) screen->Process();
    else ShowFailure();
}

void SupportDesk::ShowFAQs(const Ref<Call>& onAnswered) { Show<&SupportSdk::ShowQuestions>(onAnswered); }
void SupportDesk::ShowConversation(const Ref<Call>& onAnswered) { Show<&SupportSdk::ShowConversation>(onAnswered); }

}  // namespace qd
