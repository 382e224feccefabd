#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

PrivateMessagingController::PrivateMessagingController() : GameController("instances.messaging") {
    Register<PrivateConversation>("PrivateConversation");
    doors::RootView::Messages.SetObject(this);
    doors::RootView::OnFullBaseDataLoaded.Add<&PrivateMessagingController::RequestAll>(this);
    doors::RootView::OnMessagesSuspended.Add<&PrivateMessagingController::SuspendPrivateMessaging>(this);
    OnObjectRemoved.Add<&PrivateMessagingController::ResponseOnObjectRemoved>(this);
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->On("conv client ").Set<&PrivateMessagingController::DispatchMessaging>(this);
    if (const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo())
        service->OnOnlineStatusChange.Add<&PrivateMessagingController::ShowPresence>(this);
    UpdateCounts();
}

void PrivateMessagingController::Dispose() {
    mOrders->Dispose();
    mDrafts->Dispose();
    GameController::Dispose();
}

static void EndNotice(const PrivateConversation& conversation) {
    HUDNotificationManager::EndNotices(conversation.OtherPlayer().Id);
}

void PrivateMessagingController::ResponseOnObjectRemoved(const ObjectController& object) const {
    mDrafts->Refuse(object.Id());
    if (const auto* conversation = dynamic_cast<const PrivateConversation*>(&object)) EndNotice(*conversation);
    UpdateCounts();
}

void PrivateMessagingController::Init() {
    RefreshInstancesContext();
    UpdateCounts();
}

void PrivateMessagingController::RequestAll() const {
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->SendPrivateMessageCommand("0/0", "enum");
}

PrivateConversation* PrivateMessagingController::FindByPlayer(Text playerId) const {
    // A conversation has the same id as a friendship between the two players.
    return FindObj<PrivateConversation>(SocialFriendship::MakeId(playerId));
}

int PrivateMessagingController::ConversationsLeft() const {
    const int most = Context::Root().GetValueOrElse("objects.PrivateConversation.conversationsLimit", 100);
    return most - static_cast<int>(AllObjects().size());
}

// A line is "ID VERB VALUE ...", without blanks in the values.
void PrivateMessagingController::DispatchMessaging(Text line) {
    const std::vector<Text> words = Split(line, ' ');
    if (words.size() < 3) return;
    Ref<PrivateConversation> conversation = FindObj<PrivateConversation>(words[0]);
    const bool isNew = !conversation;
    if (isNew && words[1] == "info")
        conversation = dynamic_cast<PrivateConversation*>(
            CreateInstance({.Id = words[0], .Type = "PrivateConversation", .Kind = "PrivateConversation"}));
    if (!conversation) return;
    if (words[1] == "info" || words[1] == "player") mOrders->End(words[0]);
    const int before = conversation->UnreadMessages();
    try {
        conversation->Dispatch(Tokens(words).subspan(1));
    } catch (const BadLine&) {
        if (isNew) conversation->Dispose();
        throw;
    }
    if (conversation->IsDisposed()) return;
    const bool isWhole = words[1] == "message" && words.size() > 4 && words[3] == words[4];
    if (isWhole && IsRequested(*conversation)) {
        // if the player has opened the conversation meanwhile, its messages are still needed
        if (!IsFollowed(*conversation)) conversation->Unsubscribe();
        std::erase_if(mAwaitedLast, [&](const auto& one) { return one.Get() == conversation.Get(); });
        RequestNextLastMessage();
    }
    if (words[1] == "mcount" && UIManager::Inst().DialogPackageWithTagExists(PeopleInitData::TAG))
        RequestLastMessage(*conversation);
    UpdateCounts();
    if (conversation->UnreadMessages() > before) TellOfMessage(*conversation);
    else if (before > 0 && conversation->UnreadMessages() == 0) EndNotice(*conversation);
    if (isNew) AskWhoIsThere(conversation->OtherPlayer().Id);
}

void PrivateMessagingController::UpdateCounts() const {
    int unread = 0;
    for (const auto& conversation : FindAllObjectsOf<PrivateConversation>()) unread += conversation->UnreadMessages();
    Context::Root().SetItem("dialog.messaging.unreadMessages", unread);
    if (!CurrentContext()) return;  // this object is being disposed
    constexpr int NEARLY = 10;
    CurrentContext()->SetItem("count", static_cast<int>(AllObjects().size()));
    CurrentContext()->SetItem("reachingLimit", ConversationsLeft() < NEARLY ? 1 : 0);
}

void PrivateMessagingController::TellOfMessage(const PrivateConversation& conversation) {
    if (UIManager::Inst().DialogPackageWithTagExists(PeopleInitData::TAG)) return;
    HUDNotificationManager::Notify({.NoteType = "Messaging",
        .ScriptId = conversation.OtherPlayer().Id,
        .Message = Context::Root().Process("[/s.dialog_messaging_new_message]"),
        .MessageTarget = conversation.Node().GetValueOrElse("name", ""),
        .OnClick = Call::Make<&PeopleInitData::Open>(nullptr, "messages", conversation.OtherPlayer().Id),
        .Person = conversation.OtherPlayer().Id});
}

// ---- Subscriptions ----

static constexpr size_t MOST_FOLLOWED = 5;

static bool IsIn(const std::vector<WeakRef<PrivateConversation>>& list, const PrivateConversation& conversation) {
    return std::ranges::any_of(list, [&](const auto& one) { return one.Get() == &conversation; });
}

static void EraseGone(std::vector<WeakRef<PrivateConversation>>& list) {
    std::erase_if(list, [](const auto& one) { return !one || one->IsDisposed(); });
}

bool PrivateMessagingController::IsFollowed(const PrivateConversation& conversation) const {
    return IsIn(mFollowed, conversation);
}

bool PrivateMessagingController::IsRequested(const PrivateConversation& conversation) const {
    return IsIn(mAwaitedLast, conversation);
}

void PrivateMessagingController::ConversationShow(PrivateConversation& conversation) {
    EraseGone(mFollowed);
    if (IsFollowed(conversation)) {
        // there was no answer, so the messages are requested again
        if (conversation.Messages().empty()) conversation.Subscribe();
        return;
    }
    if (mFollowed.size() >= MOST_FOLLOWED) {
        mFollowed.front()->Unsubscribe();
        mFollowed.erase(mFollowed.begin());
    }
    mFollowed.emplace_back(&conversation);
    if (IsServerSilent() || !IsRequested(conversation)) conversation.Subscribe();
}

bool PrivateMessagingController::IsServerSilent() const {
    return TimeManager::GetTimeSeconds() > mLastRequestAt + PendingOrder::TIMEOUT;
}

// The server only sends the messages of conversations to which the client has subscribed. To get the last message of
// each conversation, the client subscribes to a few conversations at a time, the newest first.
void PrivateMessagingController::RequestLastMessages() {
    if (IsServerSilent()) mAwaitedLast.clear();  // the server won't answer these requests any more
    mToRequest.clear();
    std::vector<Ref<PrivateConversation>> all = FindAllObjectsOf<PrivateConversation>();
    std::ranges::sort(all, std::greater(), [](const auto& one) { return one->Node().GetValueOrElse("order", 0); });
    for (const auto& conversation : all) RequestLastMessage(*conversation);
}

void PrivateMessagingController::RequestLastMessage(PrivateConversation& conversation) {
    if (conversation.KnowsLast() || IsRequested(conversation) || IsIn(mToRequest, conversation)) return;
    mToRequest.emplace_back(&conversation);
    RequestNextLastMessage();
}

void PrivateMessagingController::RequestNextLastMessage() {
    EraseGone(mFollowed);
    EraseGone(mAwaitedLast);
    EraseGone(mToRequest);
    std::erase_if(mToRequest, [&](const auto& one) { return IsFollowed(*one); });
    while (!mToRequest.empty() && (mAwaitedLast.empty() || mFollowed.size() + mAwaitedLast.size() < MOST_FOLLOWED)) {
        mAwaitedLast.push_back(mToRequest.front());
        mToRequest.erase(mToRequest.begin());
        mAwaitedLast.back()->Subscribe();
        mLastRequestAt = TimeManager::GetTimeSeconds();
    }
}

void PrivateMessagingController::RemoveConversationsWithUser(Text playerId) const {
    if (const Ref<PrivateConversation> conversation = FindByPlayer(playerId)) conversation->Dispose();
}

// ---- Writing ----

void PrivateMessagingController::SendMessage(PrivateConversation& conversation, Text text) const {
    const ConversationPlayInfo& other = conversation.OtherPlayer();
    if (!mDrafts->IsSending(conversation.Id())) conversation.NoteSending();
    mDrafts->Send(conversation.Id(), text);
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->SendPrivateConversationMessage(conversation.Id(), other.Id, other.Name, other.AllianceId, "", text);
}

// The first message has no text. It only begins the conversation for both players.
void PrivateMessagingController::BeginConversation(Text playerId, Text playerName, Text allianceId) const {
    if (!Await(SocialFriendship::MakeId(playerId))) return;
    std::string name(playerName);
    std::ranges::replace(name, ' ', '_');
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->SendPrivateConversationMessage(
            SocialFriendship::MakeId(playerId), playerId, name, allianceId, "", "-", "_1");
}

bool PrivateMessagingController::IsBeginning(Text playerId) const {
    return !FindByPlayer(playerId) && mOrders->IsWaiting(SocialFriendship::MakeId(playerId));
}

void PrivateMessagingController::SuspendPrivateMessaging() const {
    if (!UIManager::Inst().DialogPackageWithTagExists(PeopleInitData::TAG)) return;
    UIManager::Inst().CloseDialogWithTag(PeopleInitData::TAG);
    doors::Popups::ShowOutcome({.Tag = "privatemessagingpopup",
        .Title = "[/s.dialog_nesmiss_title]",
        .Message = "[/s.private_msg_player_suspended]"});
}

// ---- Who is online ----

void PrivateMessagingController::AskWhoIsThere(Text playerId) {
    if (const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo())
        service->RequestGameInfo(playerId, "status",
            GameInfoRequestManager::Query::Callback::Make<&PrivateMessagingController::ResponseOnPresence>(this),
            GameInfoRequestManager::PRESENCE);
}

void PrivateMessagingController::ResponseOnPresence(const GameInfoResponse* response) const {
    if (!response) return;
    for (const auto& [id, info] : response->Players) ShowPresence(id, info.IsOnline());
}

void PrivateMessagingController::ShowPresence(Text playerId, bool isThere) const {
    if (const Ref<PrivateConversation> conversation = FindByPlayer(playerId))
        conversation->Node().SetItem("online", isThere ? "1" : "0");
}

}  // namespace qd
