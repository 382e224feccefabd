#include "Game/Comms/GameGatewayConnection.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger channelLog = Log::GetLoggerForClass<GameGatewayConnection>();

GameGatewayConnection::GameGatewayConnection(GameServiceProvider& gatewayComms) : mGatewayProvider(&gatewayComms) {
    gatewayComms.OnAuthenticated.Add<&GameGatewayConnection::OnAuthenticated>(this);
}

void GameGatewayConnection::Dispose() {
    mGatewayProvider = nullptr;
    Disposable::Dispose();
}

void GameGatewayConnection::OnResponse(std::string_view packet, int mapId) {
    ForEachLine(packet, [&](std::string_view line) {
        if (!IsDisposed()) Dispatch(line, mapId);
    });
}

std::span<const std::string_view> GameGatewayConnection::GetAsTokens(std::string_view line, Strings strings) {
    const int unexplained = mTokens.Split(line, strings == Strings::NAMED ? &mMessageIdToString : nullptr);
    if (unexplained > 0 && !std::exchange(mHasReportedMissingKey, true))
        channelLog.Remote("ERROR.GameGatewayConnection.stringTable", "String table key found but no value in: ", line);
    return mTokens;
}

}  // namespace qd
