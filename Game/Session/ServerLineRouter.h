#pragma once
#include "Game/Session/ServerEventHandler.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Passes on the lines of the base's server that the session doesn't handle itself: to the objects of the `RootView`, to
// the base, or to the view. Throws `BadLine`. Main thread.
class ServerLineRouter : public Disposable {
public:
    explicit ServerLineRouter(RootView& rootView);
    void Dispatch(Tokens line);
    bool InitialPersistentEventsReceived() const { return mInitialPersistentEventsReceived; }
private:
    struct Notification {
        std::vector<std::string> PersistentLine, EventLine;
        bool IsHistory;
    };
    static const LineTable<ServerLineRouter> LINES;
    void ResponseOnPersistentEvent(Tokens line);
    void ResponseOnInitialEventsSent();
    bool ResponseOnIsTutorial(std::string_view isTutorial);
    void ResponseOnNameWanted();
    void ResponseOnLeaderboard(Tokens line);
    void ResponseOnLeaderboardRefused(std::string_view boardId, std::string_view query);
    void ResponseOnClearConversationsWithUser(std::string_view playerId);
    // the position of another player's base, for which the player has asked
    void ResponseOnBaseLocation(int mapId, float x, float y);
    bool SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look);
    void RefreshMusic();
    void DispatchMeta(Tokens line, int mapId);
    // an answer from another server, about a player or about the resources in a base
    void DispatchBProxy(std::string_view text);
    void ProcessPendingFeedCalls();  // call it when the objects of the base and of its view are loaded
    void Confirm();
    void PassOn(Tokens line);

    RootView& mRootView;
    ServerEventHandler mEvents;
    std::vector<Notification> mPendingNotifications;
    bool mInitialPersistentEventsReceived = false;
    bool mIsConfirming = false;  // a confirmation of the latest events will be sent in the next frame
};

}  // namespace qd
