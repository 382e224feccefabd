#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/Json.h"

namespace qd {

GameInfoRequestManager::GameInfoRequestManager() {
    doors::RootView::GameInfo.SetObject(this);
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms()) {
        comms->On("gi resp ").Set<&GameInfoRequestManager::DispatchGameInfo>(this);
        comms->On("gi notif ").Set<&GameInfoRequestManager::DispatchOnlineStatus>(this);
    }
}

void GameInfoRequestManager::RequestGameInfo(
    std::string_view ids, std::string_view fields, Ref<Query::Callback> callback, std::string_view service) {
    if (ids.empty() || fields.empty()) return;
    const auto query = New<Query>();
    query->Join(std::move(callback));
    const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms();
    if (!comms) {
        log.Remote("ERROR.GameInfoRequester.RequestGameInfo", "Cannot supply game info from Pelorix");
        return query->GiveUp();
    }
    std::erase_if(mRequests, [](const auto& request) { return !request.second.Query->IsOpen(); });
    mRequests[++mLastId] = {query, New<GameInfoResponse>()};
    comms->SendGameInfoCommand(Words(mLastId, service, fields, ids));
}

// Reads a part of the answer to a request. Only its last word, the JSON, can contain blanks.
void GameInfoRequestManager::DispatchGameInfo(std::string_view line) {
    std::string_view tokens[4];
    for (std::string_view& token : tokens) {
        const size_t end = &token == &tokens[3] ? line.npos : line.find(' ');
        token = line.substr(0, end);
        line.remove_prefix(end == line.npos ? line.size() : end + 1);
    }
    int id = 0;
    if (!FromText(tokens[0], id)) return;
    const auto found = mRequests.find(id);
    if (found == mRequests.end() || !found->second.Query->IsOpen())
        return log.Warn("GameInfoRequester.DispatchGameInfo", "Response recieved for unknown request ID: ", id);
    const Request request = found->second;
    request.Response->Load(tokens);
    if (!request.Response->LastPart) return;
    mRequests.erase(found);
    request.Query->End(request.Response.Get());
}

// Reads which players are online. The line consists of a word that isn't used here, and JSON with a "status"
// for each player.
void GameInfoRequestManager::DispatchOnlineStatus(std::string_view line) {
    Json players;
    const size_t blank = line.find(' ');
    if (blank == line.npos || !ParseJson(line.substr(blank + 1), players) || !players.is_object()) return;
    for (const auto& [id, fields] : players.items())
        if (fields.is_object() && fields.contains("status") && fields["status"].is_string())
            OnOnlineStatusChange.Raise(id, fields["status"] == "true");
}

void GameInfoRequestManager::Dispose() {
    for (auto& [id, request] : std::exchange(mRequests, {})) request.Query->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
