#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class GameInfoResponse;
class SocialFriendship;

// The player's friendships at "instances.social.friends", and the number of friendships of each kind.
// `doors::RootView::Friends` returns this object.
class SocialFriendsController : public GameController {
    using Text = std::string_view;
public:
    SocialFriendsController();
    std::string_view ControllerTypeName() const override { return "SocialFriendsController"; }
    void Init();              // called once the data tree exists
    void RequestAll() const;  // called once the base has loaded, and by dialogs if there are no friends yet

    bool IsFriend(Text playerId) const;
    bool IsFull() const { return mFriendshipLimit > 0 && mFriendsCount >= mFriendshipLimit; }
    SocialFriendship* FindByPlayer(Text playerId) const;
    void RequstFriendshpByIdOnly(Text playerId);  // sends a friendship request to that player
    bool IsAwaited(Text playerId) const;          // whether an order about this friendship is waiting for its answer
    void SeeAccepted();  // called when the player opens the list, so that new friends no longer count as new
    void AskLevels();    // requests the friends' levels, which may have changed since the session began
    // Begins to wait for the answer to an order about this friendship. Returns false while another order about it is
    // waiting.
    [[nodiscard]] bool Await(Text friendshipId) { return mOrders->Begin(friendshipId); }
    void Dispose() override;

    // Raised when a friendship is new or has changed. If it has ended, it's removed after the event.
    Event<SocialFriendship&> OnFriendshipChanged;
private:
    void DispatchMessaging(Text line);
    void ResponseOnInfo(Text id, Text data);
    void UpdateFriendsCount();
    void AskWhoIsThere();
    void ResponseOnPresence(const GameInfoResponse* response);
    void ResponseOnLevels(const GameInfoResponse* response) const;
    void HandleOnlineStatusChange(Text playerId, bool isOnline);
    void ResponseOnDetails(const GameInfoResponse* response) const;

    int mFriendshipLimit = 0, mFriendsCount = 0;
    // The ids of players who have accepted a request since the player last opened the list.
    std::vector<std::string> mNewFriends;
    const Ref<PendingOrders> mOrders = New<PendingOrders>();
    std::string mNewPlayers;  // the ids of players whose friendships have arrived in this frame, separated by commas
};

}  // namespace qd
