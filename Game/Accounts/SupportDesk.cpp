#include "Game/Accounts/SupportDesk.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"

namespace qd {

using Screen = void (SupportSdk::*)();
static constexpr Logger supportLog{"SupportDesk"};
// Whom the service knows, for the whole run: another player has to be introduced to it anew.
static std::string sSignedIn;
// While these account services are asked: a second tap asks for no more. They don't answer once their session is over.
static Screen sWanted = nullptr;
static WeakRef<FrameworkGatewayConnection> sAsked;

static void TellOfFailure() {
    doors::Popups::AddError({.Tag = "Support",
        .Title = "[/s.support_title]",
        .Message = "[/s.support_silent]",
        .Buttons = {popups::OK},
        .Dismissable = true});
}

// The answer holds a token of the player, so none of it is logged.
static void ResponseOnConfig(const FrameworkResponse& response) {
    const Screen wanted = std::exchange(sWanted, nullptr);
    const std::string playerId = Config::Inst().USER_ID;
    Json config;
    const bool isRead = response.Successful && ParseJson(response.Data, config) && config.is_object();
    if (!isRead || playerId.empty() || !Phone::Support) {
        supportLog.Error("The support service can't be set up");
        return TellOfFailure();
    }
    const auto text = [&](const char* key) { return ToText(ToValue(config.value(key, Json()))); };
    SupportSdk& support = *Phone::Support;
    support.Install(text("app_id"), text("domain"));
    if (!support.SignIn(playerId, text("hmac"))) {
        supportLog.Error("The support service refuses the player");
        return TellOfFailure();
    }
    support.SetLanguage(Config::GetSystemLanguageCode());
    sSignedIn = playerId;
    if (wanted) (support.*wanted)();
}

static void Show(Screen screen) {
    if (Phone::Support && sSignedIn == Config::Inst().USER_ID && !sSignedIn.empty())
        return (Phone::Support.Get()->*screen)();
    FrameworkGatewayConnection* framework = doors::Session::FrameworkComms();
    if (!framework) return TellOfFailure();
    if (std::exchange(sWanted, screen) && sAsked.Get() == framework) return;
    sAsked = framework;
    framework->GetHelpshiftConfig(FrameworkCall::Make<&ResponseOnConfig>(nullptr));
}

void SupportDesk::ShowFAQs() { Show(&SupportSdk::ShowQuestions); }
void SupportDesk::ShowConversation() { Show(&SupportSdk::ShowConversation); }

}  // namespace qd
