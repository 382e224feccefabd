#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Describe.h"

namespace qd {

class BaseGatewayConnection;

// What the base's server tells of another player. What it leaves out stays empty.
struct PlayerInfoQueryResponse {
    DESCRIBED_RECORD(PlayerInfoQueryResponse)
    FIELD(std::string, allianceId);
    FIELD(std::string, allianceTag);
    FIELD(std::string, allianceName);
    FIELD(std::string, playerName);
    FIELD(std::string, playerVIPRank);
    FIELD(int, playerLevel) = 0;
    FIELD(int, playerRatingScore) = 0;
    FIELD(int, metaId) = 0;
    DESCRIBED_END
};

// Asks about other players, once for all who want to know the same. Belongs to a session. Main thread.
class PlayerInfoQueryManager : public ZelObject {
public:
    using Callback = Ref<CallWith<const PlayerInfoQueryResponse&>>;
    static constexpr bool ENDS_WITH_FRAME = true;
    explicit PlayerInfoQueryManager(BaseGatewayConnection& baseComms);
    // never answered while there is no connection
    void RequestInfo(std::string_view playerId, Callback callback);
    void OnPlayerInfoResponse(std::string_view playerId, std::string_view json);
private:
    struct PendingRequest {
        std::string PlayerId;
        PlayerInfoQueryManager::Callback Callback;
    };
    static constexpr Logger log = Log::GetLoggerForClass<PlayerInfoQueryManager>();
    WeakRef<BaseGatewayConnection> mBaseComms;
    std::vector<PendingRequest> mPendingRequests;  // an answer is on its way for each player in it
};

}  // namespace qd
