#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Patience.h"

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
    void Init();              // the data tree is there
    void RequestAll() const;  // once the base is known, and by dialogs that find no friends

    bool IsFriend(Text playerId) const;
    bool IsFull() const { return mFriendshipLimit > 0 && mFriendsCount >= mFriendshipLimit; }
    SocialFriendship* FindByPlayer(Text playerId) const;
    void RequstFriendshpByIdOnly(Text playerId);  // the player wants to be friends with them
    bool IsAwaited(Text playerId) const;          // an order about that friendship has no answer yet
    void SeeAccepted();                           // the player looks at their friends
    void AskLevels();                             // they change while the player is online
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
    std::vector<std::string> mNewFriends;  // who have accepted the player's request since they last looked
    const Ref<Patiences> mOrders = New<Patiences>();
    std::string mNewPlayers;  // other players of friendships that came in this frame, joined by commas
};

}  // namespace qd
