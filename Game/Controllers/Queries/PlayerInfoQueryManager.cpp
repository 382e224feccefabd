#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/JSONUtils.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

DESCRIBE_RECORD(PlayerInfoQueryResponse)

PlayerInfoQueryManager::PlayerInfoQueryManager(BaseGatewayConnection& baseComms) : mBaseComms(&baseComms) {
    doors::RootView::PlayerInfo.SetObject(this);
}

void PlayerInfoQueryManager::RequestInfo(std::string_view playerId, Ref<Query::Callback> callback) {
    if (!mBaseComms || mBaseComms->IsDisposed() || !mBaseComms->Connected()) {
        log.Remote("ERROR.PlayerInfoQueryManager.RequestInfo", "Cannot supply player info until game is connected");
        if (callback) callback->Process(nullptr);
        return;
    }
    constexpr double SOON = 5;  // seconds; until then, a request without an answer isn't sent again
    const double now = TimeManager::GetTimeSeconds();
    std::erase_if(mQueries, [](const auto& query) { return !query.second.Query->IsOpen(); });
    SentQuery& query = mQueries[std::string(playerId)];
    if (!query.Query) query.Query = New<Query>();
    query.Query->Join(std::move(callback));
    if (query.SentAt && now < *query.SentAt + SOON) return;
    query.SentAt = now;
    query.Query->LimitTo(Query::SECONDS);
    mBaseComms->InfoQuery(playerId, "player");
}

void PlayerInfoQueryManager::OnPlayerInfoResponse(std::string_view playerId, std::string_view json) {
    log.Info("Processing player info response. PlayerId: ", playerId, ", ", json.size(), " bytes");
    const auto found = mQueries.find(playerId);
    if (found == mQueries.end()) return;
    const Ref<Query> query = found->second.Query;  // still needed after the next line has removed it from `mQueries`
    mQueries.erase(found);
    PlayerInfoQueryResponse response;
    if (JSONUtils::Deserialise(json, response, "PlayerInfo")) query->End(&response);
    else query->GiveUp();
}

void PlayerInfoQueryManager::Dispose() {
    for (auto& [player, query] : std::exchange(mQueries, {})) query.Query->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
