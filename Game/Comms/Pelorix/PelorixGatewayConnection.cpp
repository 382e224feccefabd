#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger pelorixLog = Log::GetLoggerForClass<PelorixGatewayConnection>();
constexpr size_t LOGGED_BYTES = 20;                     // the kind of a message; what follows may be a player's words

PelorixGatewayConnection::PelorixGatewayConnection(GameServiceProvider& gatewayComms, IPelorixMessenger& messenger)
    : mGatewayProvider(&gatewayComms), mMsg(&messenger) {
    gatewayComms.OnPelorixMessage.Add<&PelorixGatewayConnection::OnPelorixResponse>(this);
    doors::RootView::PelorixComms.SetObject(this);
}

void PelorixGatewayConnection::Dispose() {
    mGatewayProvider = nullptr;
    Disposable::Dispose();
}

void PelorixGatewayConnection::OnPelorixResponse(Text text) {
    static constexpr struct { Text Prefix; void (IPelorixMessenger::*Dispatch)(Text); } ROUTES[] = {
        {"chat client ", &IPelorixMessenger::DispatchChat},
        {"bproxy client ", &IPelorixMessenger::DispatchBProxy},
        {"alli client ", &IPelorixMessenger::DispatchAlliance},
        {"conv client ", &IPelorixMessenger::DispatchPrivateMessaging},
        {"friend client ", &IPelorixMessenger::DispatchSocialFriends},
        {"gi notif ", &IPelorixMessenger::DispatchOnlineStatus},
        {"gi resp ", &IPelorixMessenger::DispatchGameInfo},
    };
    const auto route = std::ranges::find_if(ROUTES, [&](const auto& route) { return text.starts_with(route.Prefix); });
    if (route == std::end(ROUTES)) return pelorixLog.Error("Invalid pelorix message: ", text.substr(0, LOGGED_BYTES));
    try {
        ((*mMsg).*route->Dispatch)(text.substr(route->Prefix.size()));
    } catch (const std::exception& error) {
        pelorixLog.Info("Failed processing pelorix message: ", route->Prefix, text.size(), " bytes");
        pelorixLog.Remote("CRITICAL.Game.DispatchPelorix", "Failed processing pelorix message (see log for message). Stack Top: ",
            ExceptionUtil::GetTopLineForLog(error), " Error: ", error);
    }
}

bool PelorixGatewayConnection::CanSay(Text what, Text line) const {
    if (!mGatewayProvider) pelorixLog.Warn("Comms have been disposed");
    else pelorixLog.Info(what, ": out ", line.size(), " bytes");
    return bool(mGatewayProvider);
}

void PelorixGatewayConnection::Send(Text what, Text taskType, Text line) {
    if (CanSay(what, line)) mGatewayProvider->SendPelorixMessage(taskType, line);
}

void PelorixGatewayConnection::SendChatCommand(Text command) {
    const std::string line = Words("chat base", command);
    if (CanSay("Chat", line)) mGatewayProvider->SendBaseMessage(line);
}

}  // namespace qd
