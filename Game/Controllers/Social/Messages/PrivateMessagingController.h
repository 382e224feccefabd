#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Social/Drafts.h"

namespace qd {

class GameInfoResponse;
class PrivateConversation;

// The player's private conversations at "instances.messaging". `doors::RootView::Messages` returns this object. The
// service sends the messages of only a few conversations at a time. For the others, the client knows the other player,
// the time of the last message, and the number of unread messages.
class PrivateMessagingController : public GameController {
    using Text = std::string_view;
public:
    PrivateMessagingController();
    std::string_view ControllerTypeName() const override { return "PrivateMessagingController"; }
    void Init();  // called once the data tree exists
    // Called once the base has loaded, and by dialogs if there are no conversations yet.
    void RequestAll() const;

    PrivateConversation* FindByPlayer(Text playerId) const;
    bool IsFull() const { return ConversationsLeft() <= 0; }
    // Requests all messages of this conversation, including future ones.
    void ConversationShow(PrivateConversation& conversation);
    void LookIntoAll();  // requests the last message of each conversation
    void SendMessage(PrivateConversation& conversation, Text text) const;
    void BeginConversation(Text playerId, Text playerName, Text allianceId) const;
    bool IsBeginning(Text playerId) const;  // the player has begun a conversation that the service hasn't created yet
    // Begins to wait for the answer to an order about this conversation. Returns false while another order about it is
    // waiting.
    [[nodiscard]] bool Await(Text conversationId) const { return mOrders->Begin(conversationId); }
    bool IsAwaited(Text conversationId) const { return mOrders->IsWaiting(conversationId); }
    // texts that the player hasn't sent yet; the key is the id of the conversation
    Drafts& GetDrafts() const { return *mDrafts; }
    void Dispose() override;
    void RemoveConversationsWithUser(Text playerId) const;

private:
    int ConversationsLeft() const;  // how many more conversations the player can have
    void DispatchMessaging(Text line);
    bool IsFollowed(const PrivateConversation& conversation) const;
    void LookInto(PrivateConversation& conversation);
    void LookIntoNext();
    // Whether the service hasn't answered for so long that no answers for `mLookedInto` are expected any more.
    bool IsServerSilent() const;
    bool IsLookedInto(const PrivateConversation& conversation) const;
    void UpdateCounts() const;
    void AskWhoIsThere(Text playerId);
    void ResponseOnPresence(const GameInfoResponse* response) const;
    void ShowPresence(Text playerId, bool isThere) const;
    static void TellOfMessage(const PrivateConversation& conversation);
    void SuspendPrivateMessaging() const;
    void ResponseOnObjectRemoved(const ObjectController& object) const;
    const Ref<PendingOrders> mOrders = New<PendingOrders>();
    const Ref<Drafts> mDrafts = New<Drafts>();
    // the conversations whose messages the client gets; the oldest subscription comes first
    std::vector<WeakRef<PrivateConversation>> mFollowed;
    std::vector<WeakRef<PrivateConversation>> mLookedInto;  // conversations whose last message was requested
    std::vector<WeakRef<PrivateConversation>> mToLookInto;  // conversations whose last message will be requested next
    double mLookedIntoAt = 0;                               // when the last of these requests was sent
};

}  // namespace qd
