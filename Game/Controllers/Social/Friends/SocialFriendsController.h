#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class GameInfoResponse;
class SocialFriendship;

// The player's friendships at "instances.social.friends", and how many there are of each kind. Found by
// `doors::RootView::Friends`.
class SocialFriendsController : public GameController {
    using Text = std::string_view;
public:
    SocialFriendsController();
    std::string_view ControllerTypeName() const override { return "SocialFriendsController"; }
    void Init();              // called once the data tree is there
    void RequestAll() const;  // called once the base is known, and by dialogs that find no friends

    bool IsFriend(Text playerId) const;
    bool IsFull() const { return mFriendshipLimit > 0 && mFriendsCount >= mFriendshipLimit; }
    SocialFriendship* FindByPlayer(Text playerId) const;
    void RequstFriendshpByIdOnly(Text playerId);  // asks that player for friendship
    bool IsAwaited(Text playerId) const;          // an order about that friendship has no answer yet
    void SeeAccepted();                           // called when the player looks at the list: new friends count as seen
    void AskLevels();  // asks for the levels of friends, which may have changed since the start
    // Begins to wait for the answer to an order about that friendship. False while another order waits.
    [[nodiscard]] bool Await(Text friendshipId) { return mOrders->Begin(friendshipId); }
    void Dispose() override;

    // A friendship is new or has changed. One that has ended is removed only after this.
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
    // players who have accepted a request since the player last looked at the list
    std::vector<std::string> mNewFriends;
    const Ref<PendingOrders> mOrders = New<PendingOrders>();
    std::string mNewPlayers;  // other players of friendships that came in this frame, joined by commas
};

}  // namespace qd
