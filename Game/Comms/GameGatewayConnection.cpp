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

Tokens GameGatewayConnection::GetAsTokens(std::string_view line, Strings strings) {
    const int unexplained = mTokens.Split(line, strings == Strings::NAMED ? &mMessageIdToString : nullptr);
    if (unexplained > 0 && !std::exchange(mHasReportedMissingKey, true))
        channelLog.Remote("ERROR.GameGatewayConnection.stringTable", "String table key found but no value in: ", line);
    return mTokens;
}

void GameGatewayConnection::ReportFault(std::string_view channel, Tokens line, const std::exception& error) {
    std::string code(line.empty() ? std::string_view() : line[0]);
    if (code == "v" && line.size() > 2) (code += ',') += line[2];
    if (!mFaults.IsFirst(code, channelLog)) return;
    channelLog.Error("Failed processing message: ", JoinTokens(line), ": ", error.what());
    channelLog.Remote(channel == "base" ? "CRITICAL.Game.DispatchBase" : "CRITICAL.Game.DispatchMeta",
        "Failed processing ", channel,
        " message (see log for info). Stack Top: ", ExceptionUtil::GetTopLineForLog(error), " Error: ", error);
}

}  // namespace qd
