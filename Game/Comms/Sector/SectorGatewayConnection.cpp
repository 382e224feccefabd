#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"

namespace qd {

static constexpr Logger sectorLog = Log::GetLoggerForClass<SectorGatewayConnection>();

SectorGatewayConnection::SectorGatewayConnection(GameServiceProvider& gatewayComms)
    : GameGatewayConnection(gatewayComms) {
    gatewayComms.OnMetaMessage.Add<&SectorGatewayConnection::OnResponse>(this);
    doors::RootView::SectorComms.SetObject(this);
}

void SectorGatewayConnection::Dispatch(Text line, int mapId) {
    const Tokens tokens = GetAsTokens(line, Strings::PLAIN);
    try {
        OnLine(tokens, mapId);
    } catch (const std::exception& error) {
        ReportFault("meta", tokens, error);
    }
}

void SectorGatewayConnection::Out(int mapId, Text line) {
    if (!mGatewayProvider) return sectorLog.Warn("Comms have been disposed");
    sectorLog.Info(mEnabled ? "SendSectorMessage[" : "IgnoredSendSectorMessage[", mapId, "] ", line);
    if (!mEnabled) return;
    ++mSent;
    mGatewayProvider->SendSectorMessage(mapId, line);
}

void SectorGatewayConnection::RequestTargetMonitoring(int mapId, Text instId, bool startMonitoring, Text allianceId) {
    if (!startMonitoring) return Command(mapId, instId, "m-", Config::Inst().USER_ID);
    if (!allianceId.empty()) return Command(mapId, instId, "m+", Config::Inst().USER_ID, allianceId);
    sectorLog.Remote("ERROR.SectorGatewayConnection.RequestTargetMonitoring",
        "Attempted to request monitoring without specifying a target alliance ID.");
}

}  // namespace qd
