#pragma once
#include "Game/Session/ServerEvents.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Passes on the lines of the base's server that the session doesn't handle itself: to a job of the root view, to the
// base, or to the view. Throws `BadLine`. Main thread.
class LineRouter : public Disposable {
public:
    explicit LineRouter(RootView& rootView);
    void Dispatch(Tokens line);
    bool InitialPersistentEventsReceived() const { return mInitialPersistentEventsReceived; }
private:
    struct Notification {
        std::vector<std::string> PersistentLine, EventLine;
        bool IsHistory;
    };
    static const LineTable<LineRouter> LINES;
    void ResponseOnPersistentEvent(Tokens line);
    void ResponseOnInitialEventsSent();
    bool ResponseOnIsTutorial(std::string_view isTutorial);
    void ResponseOnNameWanted();
    void ResponseOnLeaderboard(Tokens line);  // the leaderboard of a war
    void ResponseOnLeaderboardRefused(std::string_view boardId, std::string_view query);
    void ResponseOnClearConversationsWithUser(std::string_view playerId);
    void ResponseOnBaseLocation(int mapId, float x, float y);  // the base of a player who was looked for
    bool SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look);
    void RefreshMusic();
    void DispatchMeta(Tokens line, int mapId);   // a line of a map, whether that is shown or not
    void DispatchBProxy(std::string_view text);  // "PLAYER rsp player JSON": an answer of another server
    void ProcessPendingFeedCalls();              // to be called when the base and its view know their objects
    void Confirm();
    void PassOn(Tokens line);

    RootView& mRootView;  // which owns this
    ServerEvents mEvents;
    std::vector<Notification> mPendingNotifications;
    bool mInitialPersistentEventsReceived = false;
    bool mIsConfirming = false;  // in the next frame the server is told that all events of this one have arrived
};

}  // namespace qd
