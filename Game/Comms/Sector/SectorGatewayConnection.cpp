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
    NoteAck(tokens, mapId);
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
    mLastMap = mapId;
    mGatewayProvider->SendSectorMessage(mapId, line);
}

// ---- Acknowledgements ----

int SectorGatewayConnection::RequestAck(int mapId) {
    ++mAckRequests;
    // `Out` isn't used here, since it would log this request after each order.
    if (mEnabled && mGatewayProvider)
        mGatewayProvider->SendSectorMessage(
            mapId, Line("lbrd", Joined(':', "all", Config::Inst().USER_ID, mAckRequests, mAckRequests)));
    return mAckRequests;
}

bool SectorGatewayConnection::HasAck(int mapId, int number) const {
    const auto found = mAcks.find(mapId);
    return found != mAcks.end() && found->second >= number;
}

// Recognises the answers to the requests of `RequestAck` among the lines of a map.
void SectorGatewayConnection::NoteAck(Tokens line, int mapId) {
    if (line.size() < 3 || line[0] != "lbrd") return;
    const std::vector<Text> query = Split(line[2], ':');
    int number = 0;
    if (query.size() != 4 || query[0] != "all" || query[2] != query[3] || !FromText(query[2], number)
        || number > mAckRequests)
        return;
    mAcks[mapId] = std::max(mAcks[mapId], number);
    OnAck.Raise();
}

void SectorGatewayConnection::RequestTargetMonitoring(int mapId, Text instId, bool startMonitoring, Text allianceId) {
    if (!startMonitoring) return Command(mapId, instId, "m-", Config::Inst().USER_ID);
    if (!allianceId.empty()) return Command(mapId, instId, "m+", Config::Inst().USER_ID, allianceId);
    sectorLog.Remote("ERROR.SectorGatewayConnection.RequestTargetMonitoring",
        "Attempted to request monitoring without specifying a target alliance ID.");
}

}  // namespace qd
