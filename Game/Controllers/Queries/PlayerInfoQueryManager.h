#pragma once
#include "Game/Controllers/Queries/Question.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Describe.h"
#include <map>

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
class PlayerInfoQueryManager : public Disposable {
public:
    using Query = Question<PlayerInfoQueryResponse>;
    explicit PlayerInfoQueryManager(BaseGatewayConnection& baseComms);
    // `callback` gets null when the server doesn't answer in time, and at once when there is no connection.
    void RequestInfo(std::string_view playerId, Ref<Query::Asker> callback);
    void OnPlayerInfoResponse(std::string_view playerId, std::string_view json);
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<PlayerInfoQueryManager>();
    WeakRef<BaseGatewayConnection> mBaseComms;
    struct Asked {
        Ref<Query> Question;
        std::optional<double> SentAt;
    };
    std::map<std::string, Asked, std::less<>> mQueries;  // by the ids of players; some questions may have ended already
};

}  // namespace qd
