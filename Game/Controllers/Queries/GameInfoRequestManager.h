#pragma once
#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Controllers/Queries/ServerQuery.h"
#include "Platform/Base/Event.h"

namespace qd {

// Asks the social service for data of players, such as their names, and raises an event when a player comes online or
// goes offline. There is one such object for each session: `doors::RootView::GameInfo`. Main thread.
class GameInfoRequestManager : public Disposable {
public:
    using Query = ServerQuery<GameInfoResponse>;
    // the parts of the service that can be asked; `PRESENCE` only knows "status"
    static constexpr std::string_view PLAYERS = "pi", PRESENCE = "os";

    GameInfoRequestManager();
    // `ids` and `fields` are lists with commas. `callback` gets the whole answer at once, even if it comes in several
    // parts, or null if it doesn't come in time.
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
    std::map<int, Request> mRequests;  // some of them may have ended already
    int mLastId = 0;
};

}  // namespace qd
