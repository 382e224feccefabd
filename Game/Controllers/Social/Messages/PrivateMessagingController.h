#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Social/Drafts.h"

namespace qd {

class GameInfoResponse;
class PrivateConversation;

// The player's private conversations at "instances.messaging", found by `doors::RootView::Messages`. Only a few are
// followed at a time; of the others the player knows who, when and how many.
class PrivateMessagingController : public GameController {
    using Text = std::string_view;
public:
    PrivateMessagingController();
    std::string_view ControllerTypeName() const override { return "PrivateMessagingController"; }
    void Init();              // the data tree is there
    void RequestAll() const;  // once the base is known, and by dialogs that find no conversations

    PrivateConversation* FindByPlayer(Text playerId) const;
    bool IsFull() const { return Room() <= 0; }
    void ConversationShow(PrivateConversation& conversation);  // its messages come now and from now on
    void LookIntoAll();                                        // for the last line of each
    void SendMessage(PrivateConversation& conversation, Text text) const;
    void BeginConversation(Text playerId, Text playerName, Text allianceId) const;
    bool IsBeginning(Text playerId) const;  // the service hasn't made it yet
    // Begins to wait for the answer to an order about that conversation. False while another order waits.
    [[nodiscard]] bool Await(Text conversationId) const { return mOrders->Begin(conversationId); }
    bool IsAwaited(Text conversationId) const { return mOrders->IsWaiting(conversationId); }
    Drafts& Letters() const { return *mLetters; }  // that the player writes, by the id of the conversation
    void Dispose() override;
    void RemoveConversationsWithUser(Text playerId) const;

private:
    int Room() const;  // for further conversations
    void DispatchMessaging(Text line);
    bool IsFollowed(const PrivateConversation& conversation) const;
    void LookInto(PrivateConversation& conversation);
    void LookIntoNext();
    bool IsSilent() const;  // no answer for so long that `mLookedInto` counts as lost
    bool IsLookedInto(const PrivateConversation& conversation) const;
    void UpdateCounts() const;
    void AskWhoIsThere(Text playerId);
    void ResponseOnPresence(const GameInfoResponse* response) const;
    void ShowPresence(Text playerId, bool isThere) const;
    static void TellOfMessage(const PrivateConversation& conversation);
    void SuspendPrivateMessaging() const;
    void ResponseOnObjectRemoved(const ObjectController& object) const;
    const Ref<Patiences> mOrders = New<Patiences>();
    const Ref<Drafts> mLetters = New<Drafts>();
    std::vector<WeakRef<PrivateConversation>> mFollowed;    // the oldest first
    std::vector<WeakRef<PrivateConversation>> mLookedInto;  // their messages are on their way
    std::vector<WeakRef<PrivateConversation>> mToLookInto;  // these come next
    double mLookedIntoAt = 0;                               // when the last of them was asked for
};

}  // namespace qd
