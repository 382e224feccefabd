#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"

namespace qd {

static constexpr std::string_view ALL_ALLIANCES = "alliances";

LeaderboardRequestManager::LeaderboardRequestManager() { doors::RootView::Leaderboards.SetObject(this); }

void LeaderboardRequestManager::Dispose() {
    mQueries->Dispose();
    mDelayedLines.clear();
    Disposable::Dispose();
}

// ---- Requests ----

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestLeaderboard(int mapId, int from, int to, Callback callback) {
    return AskMap(mapId, Joined(':', "all", Config::Inst().USER_ID, from, to), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestTargetsLeaderboard(
    int mapId, int from, int to, Callback callback) {
    const int level = Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerLevel", 1);
    return AskMap(mapId, Joined(':', "ta", Config::Inst().USER_ID, level, from, to), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestLeaderboardByPlayer(
    int mapId, Text playerId, int rows, Callback callback) {
    return AskMap(mapId, Joined(':', "pl", playerId, rows), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestAllianceLeaderboard(
    int fromRank, int toRank, Callback callback) {
    const int first = fromRank - 1, count = toRank - first;
    return AskAlliances(Joined('-', "L" + ToText(first), count),
        AllianceMessage::AllianceClient2BaseLeaderBoard(first, count), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestAllianceLeaderboardByAlliance(
    Text allianceId, int rows, Callback callback) {
    return AskAlliances(Joined('-', "A" + std::string(allianceId), rows),
        AllianceMessage::AllianceClient2BaseFindLeaderBoard(rows), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestCWLeaderboardRange(
    Text boardId, int from, int length, Callback callback) {
    return AskWar(boardId, Joined(':', "range", Config::Inst().USER_ID, from, length), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::RequestCWLeaderboardId(Text boardId, Text rowId, Callback callback) {
    return AskWar(boardId, Joined(':', "id", Config::Inst().USER_ID, rowId, 1), std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::AskMap(int mapId, std::string query, Callback callback) {
    const auto send = [mapId, query] {
        if (const Ref<SectorGatewayConnection> comms = doors::RootView::SectorComms())
            comms->RequestLeaderBoard(mapId, query);
    };
    return Ask(ToText(mapId), query, send, std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::AskAlliances(
    std::string query, std::string command, Callback callback) {
    const auto send = [command = std::move(command)] {
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->SendAllianceCommand(command);
    };
    return Ask(ALL_ALLIANCES, query, send, std::move(callback));
}

Ref<LeaderboardRequest> LeaderboardRequestManager::AskWar(Text boardId, std::string query, Callback callback) {
    const auto send = [board = std::string(boardId), query] {
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
            comms->SendLeaderboardQuery(board, query);
    };
    return Ask(boardId, query, send, std::move(callback));
}

static std::string KeyOf(std::string_view boardId, std::string_view query) { return Joined(' ', boardId, query); }

Ref<LeaderboardRequest> LeaderboardRequestManager::Ask(
    Text boardId, Text query, std::function<void()> send, Callback callback) {
    const auto request = New<LeaderboardRequest>(std::move(callback));
    mQueries->Ask(KeyOf(boardId, query), std::move(send),
        LeaderboardRequest::Callback::Make<&LeaderboardRequest::Hear>(request.Get()));
    return request;
}

Ref<LeaderboardRequestManager::Query> LeaderboardRequestManager::Find(Text boardId, Text query) const {
    return mQueries->Find(KeyOf(boardId, query));
}

// ---- Answers. If an answer can't be read, the request ends with null ----

void LeaderboardRequestManager::Answer(
    Text boardId, Text query, const std::function<LeaderboardResponse()>& read) const {
    const Ref<Query> pending = Find(boardId, query);
    if (!pending) return;
    try {
        const LeaderboardResponse response = read();
        pending->End(&response);
    } catch (const BadLine& error) {
        log.Error("A ranking can't be read: ", error);
        pending->GiveUp();
    }
}

void LeaderboardRequestManager::ResponseOnLeaderboardData(Tokens line, int) {
    if (line.size() > 2) Answer(line[1], line[2], [&] { return LeaderboardResponse::FromLine(line); });
}

void LeaderboardRequestManager::ResponseOnAllianceLeaderboardData(Text query, int total, Text results) {
    Answer(ALL_ALLIANCES, query, [&] { return LeaderboardResponse::FromAlliances(query, total, results); });
}

void LeaderboardRequestManager::ResponseOnInvalidLeaderboardQuery(Text boardId, Text query) {
    log.Info("Invalid query to ", boardId, ", Query: ", query);
    log.Remote("ERROR.LeaderboardRequestManager.RespInvalidQuery", "Invalid query requested");
    const Ref<Query> pending = Find(boardId, query);
    if (!pending) return;
    if (int map = 0; FromText(boardId, map)) return pending->GiveUp();
    LeaderboardResponse empty;  // the server has refused the ranking of a war, so it is shown without rows
    empty.OriginalQuery = query;
    pending->End(&empty);
}

void LeaderboardRequestManager::ResponseOnPelorixLeaderboardData(Tokens line) {
    if (mDelayTime <= 0) return ResponseOnLeaderboardData(line, 0);
    mDelayedLines.push_back(JoinTokens(line));
    if (!mDelay) DelayNextLine();
}

void LeaderboardRequestManager::DelayNextLine() {
    mDelay = New<ScheduledCall>(Call::Make<&LeaderboardRequestManager::ReadDelayedLine>(this), mDelayTime);
}

void LeaderboardRequestManager::ReadDelayedLine() {
    mDelay = nullptr;
    const std::string line = std::move(mDelayedLines.front());
    mDelayedLines.erase(mDelayedLines.begin());
    if (!mDelayedLines.empty()) DelayNextLine();
    ResponseOnLeaderboardData(Split(line, ','), 0);
}

}  // namespace qd
