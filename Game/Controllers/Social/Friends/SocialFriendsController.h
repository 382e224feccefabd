#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/PendingOrder.h"

namespace qd {

class GameInfoResponse;
class SocialFriendship;

// The player's friendships. `doors::RootView::Friends` returns this object. Dialogs find the friendships, and how many
// there are of each kind, at "instances.social.friends" in the data tree.
class SocialFriendsController : public GameController {
    using Text = std::string_view;
public:
    SocialFriendsController();
    std::string_view ControllerTypeName() const override { return "SocialFriendsController"; }
    void Init();  // call it when the data tree is ready
    void RequestAll() const;

    bool IsFriend(Text playerId) const;
    bool IsFull() const { return mFriendshipLimit > 0 && mFriendsCount >= mFriendshipLimit; }
    SocialFriendship* FindByPlayer(Text playerId) const;
    void RequstFriendshpByIdOnly(Text playerId);
    bool IsAwaited(Text playerId) const;
    void SeeAccepted();  // call it when the player opens the list; new friends no longer count as new then
    void AskLevels();
    // Starts waiting for the answer to an order about this friendship. Returns false if an earlier order about it has
    // no answer yet.
    [[nodiscard]] bool Await(Text friendshipId) { return mOrders->Begin(friendshipId); }
    void Dispose() override;

    // A friendship is new or has changed. If it has ended, it is removed after this event.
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
    // The players whose friendships the server has sent in this frame: their ids, with commas between them. The client
    // then asks which of them are online.
    std::string mNewPlayers;
};

}  // namespace qd
