#pragma once
#include "Game/Controllers/Queries/ServerQuery.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Describe.h"
#include <map>

namespace qd {

class BaseGatewayConnection;

// What the base server has sent about another player. Fields may be missing, and are empty then.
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

// Requests data of other players. Equal requests are sent only once. Each session has one such object. Main thread.
class PlayerInfoQueryManager : public Disposable {
public:
    using Query = ServerQuery<PlayerInfoQueryResponse>;
    explicit PlayerInfoQueryManager(BaseGatewayConnection& baseComms);
    // `callback` gets null if the server doesn't answer in time. Without a connection, it is called at once.
    void RequestInfo(std::string_view playerId, Ref<Query::Callback> callback);
    void OnPlayerInfoResponse(std::string_view playerId, std::string_view json);
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<PlayerInfoQueryManager>();
    WeakRef<BaseGatewayConnection> mBaseComms;
    struct SentQuery {
        Ref<ServerQuery<PlayerInfoQueryResponse>> Query;
        std::optional<double> SentAt;
    };
    // by the player's id; requests that got no answer are only removed when a new one is made
    std::map<std::string, SentQuery, std::less<>> mQueries;
};

}  // namespace qd
