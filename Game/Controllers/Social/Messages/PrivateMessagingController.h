#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Social/Drafts.h"

namespace qd {

class GameInfoResponse;
class PrivateConversation;

// The player's private conversations at "instances.messaging", found by `doors::RootView::Messages`. The service sends
// the messages of only a few conversations at a time. Of the others the client knows with whom they are, when the last
// message came, and how many are unread.
class PrivateMessagingController : public GameController {
    using Text = std::string_view;
public:
    PrivateMessagingController();
    std::string_view ControllerTypeName() const override { return "PrivateMessagingController"; }
    void Init();  // called once the data tree is there
    // called once the base is known, and by dialogs that find no conversations
    void RequestAll() const;

    PrivateConversation* FindByPlayer(Text playerId) const;
    bool IsFull() const { return Room() <= 0; }
    // asks for the messages of this conversation, also for those to come
    void ConversationShow(PrivateConversation& conversation);
    void LookIntoAll();  // asks for the last message of each conversation
    void SendMessage(PrivateConversation& conversation, Text text) const;
    void BeginConversation(Text playerId, Text playerName, Text allianceId) const;
    bool IsBeginning(Text playerId) const;  // the service hasn't created the conversation yet
    // Begins to wait for the answer to an order about that conversation. False while another order waits.
    [[nodiscard]] bool Await(Text conversationId) const { return mOrders->Begin(conversationId); }
    bool IsAwaited(Text conversationId) const { return mOrders->IsWaiting(conversationId); }
    Drafts& Letters() const { return *mLetters; }  // texts that the player writes, by the id of the conversation
    void Dispose() override;
    void RemoveConversationsWithUser(Text playerId) const;

private:
    int Room() const;  // how many more conversations the player may have
    void DispatchMessaging(Text line);
    bool IsFollowed(const PrivateConversation& conversation) const;
    void LookInto(PrivateConversation& conversation);
    void LookIntoNext();
    // the service hasn't answered for so long that `mLookedInto` counts as lost
    bool IsSilent() const;
    bool IsLookedInto(const PrivateConversation& conversation) const;
    void UpdateCounts() const;
    void AskWhoIsThere(Text playerId);
    void ResponseOnPresence(const GameInfoResponse* response) const;
    void ShowPresence(Text playerId, bool isThere) const;
    static void TellOfMessage(const PrivateConversation& conversation);
    void SuspendPrivateMessaging() const;
    void ResponseOnObjectRemoved(const ObjectController& object) const;
    const Ref<PendingOrders> mOrders = New<PendingOrders>();
    const Ref<Drafts> mLetters = New<Drafts>();
    std::vector<WeakRef<PrivateConversation>> mFollowed;    // the oldest first
    std::vector<WeakRef<PrivateConversation>> mLookedInto;  // conversations whose last message was asked for
    std::vector<WeakRef<PrivateConversation>> mToLookInto;  // conversations to ask about next
    double mLookedIntoAt = 0;                               // when the last question was sent
};

}  // namespace qd
