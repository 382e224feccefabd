#include "Game/Controllers/Social/PlayerInfoQueryManager.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Lib/Core/Utils/JSONUtils.h"

namespace qd {

DESCRIBE_RECORD(PlayerInfoQueryResponse)

PlayerInfoQueryManager::PlayerInfoQueryManager(BaseGatewayConnection& baseComms) : mBaseComms(&baseComms) {}

void PlayerInfoQueryManager::RequestInfo(std::string_view playerId, Callback callback) {
    if (!mBaseComms || mBaseComms->IsDisposed() || !mBaseComms->Connected())
        return log.Remote(
            "ERROR.PlayerInfoQueryManager.RequestInfo", "Cannot supply player info until game is connected");
    const bool isAsked = std::ranges::find(mPendingRequests, playerId, &PendingRequest::PlayerId)
        != mPendingRequests.end();
    mPendingRequests.push_back({std::string(playerId), std::move(callback)});
    if (!isAsked) mBaseComms->InfoQuery(playerId, "player");
}

void PlayerInfoQueryManager::OnPlayerInfoResponse(std::string_view playerId, std::string_view json) {
    log.Info("Processing player info response. PlayerId: ", playerId, ", Data: ", json);
    PlayerInfoQueryResponse response;
    if (!JSONUtils::Deserialise(json, response, "PlayerInfo")) response = {};
    // They may ask again.
    const auto answered = std::stable_partition(mPendingRequests.begin(), mPendingRequests.end(),
        [&](const PendingRequest& request) { return request.PlayerId != playerId; });
    const std::vector<PendingRequest> requests(
        std::make_move_iterator(answered), std::make_move_iterator(mPendingRequests.end()));
    mPendingRequests.erase(answered, mPendingRequests.end());
    for (const PendingRequest& request : requests) {
        try {
            if (request.Callback) request.Callback->Process(response);
        } catch (const std::exception& error) {
            log.Remote("CRITICAL.PlayerInfoQueryManager.OnPlayerInfoResponse",
                "Failed processing player info response. Exception: ", error);
        }
    }
}

}  // namespace qd
