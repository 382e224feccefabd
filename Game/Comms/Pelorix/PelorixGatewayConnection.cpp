#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger pelorixLog = Log::GetLoggerForClass<PelorixGatewayConnection>();
constexpr size_t LOGGED_BYTES = 20;  // enough to show the kind of a message; the rest may be a player's words

PelorixGatewayConnection::PelorixGatewayConnection(GameServiceProvider& gatewayComms)
    : mGatewayProvider(&gatewayComms) {
    gatewayComms.OnPelorixMessage.Add<&PelorixGatewayConnection::OnPelorixResponse>(this);
    doors::RootView::PelorixComms.SetObject(this);
}

void PelorixGatewayConnection::Dispose() {
    mGatewayProvider = nullptr;
    Disposable::Dispose();
}

PelorixGatewayConnection::Service& PelorixGatewayConnection::On(Text service) {
    const auto found = std::ranges::find(SERVICES, service);
    DebugUtils::Assert(found != std::end(SERVICES), "Nobody speaks as ", service);
    return mServices[static_cast<size_t>(found - std::begin(SERVICES))];
}

void PelorixGatewayConnection::OnPelorixResponse(Text text) {
    const auto service = std::ranges::find_if(SERVICES, [&](Text name) { return text.starts_with(name); });
    if (service == std::end(SERVICES))
        return pelorixLog.Error("Invalid pelorix message: ", text.substr(0, LOGGED_BYTES));
    text.remove_prefix(service->size());
    pelorixLog.Info(*service, text.size(), " bytes");  // the text itself isn't logged, as it may be a private message
    try {
        On (*service)(text);
    } catch (const std::exception& error) {
        pelorixLog.Remote("CRITICAL.Game.DispatchPelorix",
            "Failed processing pelorix message (see log for message). Stack Top: ",
            ExceptionUtil::GetTopLineForLog(error), " Error: ", error);
    }
}

bool PelorixGatewayConnection::CanSend(Text what, Text line) const {
    if (!mGatewayProvider) pelorixLog.Warn("Comms have been disposed");
    else pelorixLog.Info(what, ": out ", line.size(), " bytes");
    return bool(mGatewayProvider);
}

void PelorixGatewayConnection::Send(Text what, Text taskType, Text line) {
    if (CanSend(what, line)) mGatewayProvider->SendPelorixMessage(taskType, line);
}

void PelorixGatewayConnection::SendChatCommand(Text command) {
    const std::string line = Words("chat base", command);
    if (CanSend("Chat", line)) mGatewayProvider->SendBaseMessage(line);
}

}  // namespace qd
