#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Social/Drafts.h"

namespace qd {

class GameInfoResponse;
class PrivateConversation;

// The player's private conversations. Their nodes are below "instances.messaging". The server sends the messages of
// only a few conversations at a time. Of all other conversations, the client only knows the two players, the time of
// the last message and the number of unread messages. `doors::RootView::Messages` returns this object.
class PrivateMessagingController : public GameController {
    using Text = std::string_view;
public:
    PrivateMessagingController();
    std::string_view ControllerTypeName() const override { return "PrivateMessagingController"; }
    void Init();  // call it when the data tree is ready
    void RequestAll() const;

    PrivateConversation* FindByPlayer(Text playerId) const;
    bool IsFull() const { return ConversationsLeft() <= 0; }
    // Asks for all old and new messages of this conversation.
    void ConversationShow(PrivateConversation& conversation);
    void RequestLastMessages();
    void SendMessage(PrivateConversation& conversation, Text text) const;
    void BeginConversation(Text playerId, Text playerName, Text allianceId) const;
    bool IsBeginning(Text playerId) const;  // the player has begun a conversation that the server hasn't created yet
    // Starts waiting for the answer to an order about this conversation. Returns false if an earlier order about it has
    // no answer yet.
    [[nodiscard]] bool Await(Text conversationId) const { return mOrders->Begin(conversationId); }
    bool IsAwaited(Text conversationId) const { return mOrders->IsWaiting(conversationId); }
    // The texts that the player hasn't sent yet, by the conversation's id.
    Drafts& GetDrafts() const { return *mDrafts; }
    void Dispose() override;
    void RemoveConversationsWithUser(Text playerId) const;

private:
    int ConversationsLeft() const;
    void DispatchMessaging(Text line);
    bool IsFollowed(const PrivateConversation& conversation) const;
    void RequestLastMessage(PrivateConversation& conversation);
    void RequestNextLastMessage();
    // Whether the last request was sent so long ago that the server won't answer it any more.
    bool IsServerSilent() const;
    bool IsRequested(const PrivateConversation& conversation) const;
    void UpdateCounts() const;
    void AskWhoIsThere(Text playerId);
    void ResponseOnPresence(const GameInfoResponse* response) const;
    void ShowPresence(Text playerId, bool isThere) const;
    static void TellOfMessage(const PrivateConversation& conversation);
    void SuspendPrivateMessaging() const;
    void ResponseOnObjectRemoved(const ObjectController& object) const;
    const Ref<PendingOrders> mOrders = New<PendingOrders>();
    const Ref<Drafts> mDrafts = New<Drafts>();
    // The conversations whose messages the server sends. The oldest subscription comes first.
    std::vector<WeakRef<PrivateConversation>> mFollowed;
    std::vector<WeakRef<PrivateConversation>> mAwaitedLast;  // conversations whose last message was requested
    std::vector<WeakRef<PrivateConversation>> mToRequest;    // conversations whose last message will be requested next
    double mLastRequestAt = 0;                               // when the last of these requests was sent, in seconds
};

}  // namespace qd
