#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/JSONUtils.h"

namespace qd {

DESCRIBE_RECORD(PlayerInfoQueryResponse)

PlayerInfoQueryManager::PlayerInfoQueryManager(BaseGatewayConnection& baseComms) : mBaseComms(&baseComms) {
    doors::RootView::PlayerInfo.SetObject(this);
}

void PlayerInfoQueryManager::RequestInfo(std::string_view playerId, Ref<Query::Asker> callback) {
    if (!mBaseComms || mBaseComms->IsDisposed() || !mBaseComms->Connected()) {
        log.Remote("ERROR.PlayerInfoQueryManager.RequestInfo", "Cannot supply player info until game is connected");
        if (callback) callback->Process(nullptr);
        return;
    }
    std::erase_if(mQueries, [](const auto& query) { return !query.second->IsOpen(); });
    Ref<Query>& query = mQueries[std::string(playerId)];
    const bool isAsked = query != nullptr;
    if (!isAsked) query = New<Query>();
    query->Join(std::move(callback));
    if (!isAsked) mBaseComms->InfoQuery(playerId, "player");
}

void PlayerInfoQueryManager::OnPlayerInfoResponse(std::string_view playerId, std::string_view json) {
    log.Info("Processing player info response. PlayerId: ", playerId, ", ", json.size(), " bytes");
    const auto found = mQueries.find(playerId);
    if (found == mQueries.end()) return;
    const Ref<Query> query = std::move(found->second);  // who hears it may ask again
    mQueries.erase(found);
    PlayerInfoQueryResponse response;
    if (JSONUtils::Deserialise(json, response, "PlayerInfo")) query->End(&response);
    else query->GiveUp();
}

void PlayerInfoQueryManager::Dispose() {
    for (auto& [player, query] : std::exchange(mQueries, {})) query->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
