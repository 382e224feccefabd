#pragma once
#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Controllers/Queries/ServerQuery.h"
#include "Platform/Base/Event.h"

namespace qd {

// Asks the social service for players' data, such as their names. Also reports when a player comes online or goes
// offline. Each session has one such object, `doors::RootView::GameInfo`. Main thread.
class GameInfoRequestManager : public Disposable {
public:
    using Query = ServerQuery<GameInfoResponse>;
    // The two services that answer requests. `PRESENCE` only knows the field "status", which says whether a player is
    // online.
    static constexpr std::string_view PLAYERS = "pi", PRESENCE = "os";

    GameInfoRequestManager();
    // `ids` and `fields` are lists with commas. `callback` is called once, with the whole answer, even if the service
    // sends it in parts. If there is no answer in time, it gets null.
    void RequestGameInfo(std::string_view ids, std::string_view fields, Ref<Query::Callback> callback,
        std::string_view service = PLAYERS);
    void Dispose() override;

    Event<std::string_view, bool> OnOnlineStatusChange;  // a player's id, and whether the player is online
private:
    struct Request {
        Ref<ServerQuery<GameInfoResponse>> Query;
        Ref<GameInfoResponse> Response;
    };
    void DispatchGameInfo(std::string_view line);
    void DispatchOnlineStatus(std::string_view line);
    static constexpr Logger log = Log::GetLoggerForClass<GameInfoRequestManager>();
    // by the request's id; requests that got no answer are only removed when a new one is made
    std::map<int, Request> mRequests;
    int mLastId = 0;
};

}  // namespace qd
