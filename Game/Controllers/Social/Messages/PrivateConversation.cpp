#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Platform/Base/Base64.h"

namespace qd {

ConversationPlayInfo ConversationPlayInfo::Read(std::string_view record) {
    ConversationPlayInfo player;
    const std::vector<std::string_view> fields = Split(record, ':');
    TokenReader reader(fields, 0);
    reader.Read(player.Id);
    reader.Read(player.Name);
    reader.Read(player.AllianceId);
    reader.Read(player.Lang);
    reader.Read(player.State);
    reader.Read(player.Time);
    reader.Read(player.VIPRank);
    return player;
}

const LineTable<PrivateConversation> PrivateConversation::LINES{
    // the two players, and when they have begun to write
    {decltype(LINES)::On<&PrivateConversation::ParseData>("info")},
    {decltype(LINES)::On<&PrivateConversation::ResponseOnMessage>("message")},
    // the number of messages, and the time of the last one
    {decltype(LINES)::On<&PrivateConversation::ResponseOnCount>("mcount")},
    // whether a message was read, 1 or 0
    {decltype(LINES)::On<&PrivateConversation::ResponseOnRead>("read")},
    // new values of one of the players
    {decltype(LINES)::On<&PrivateConversation::ResponseOnPlayer>("player")},
    {decltype(LINES)::On<&PrivateConversation::ResponseOnTranslation>("trans")},
};

void PrivateConversation::Init() {
    ObjectController::Init();
    Write({{"unread", 0}, {"count", 0}, {"msgTimer", 0}, {"order", 0}, {"vipRank", VipPath("")}});
    for (const char* key : {"playerId", "name", "lastText", "standing", "online"}) Node().SetItem(key, "");
}

bool PrivateConversation::Dispatch(Tokens line) { return LINES.Dispatch(*this, line); }

bool PrivateConversation::IsFirst(const ConversationPlayInfo& player) { return player.Id == Config::Inst().USER_ID; }

// ---- Participants ----

// Reads the conversation's two players and the date at which it began. The first field isn't used.
void PrivateConversation::ParseData(Text data) {
    const std::vector<Text> fields = Split(data, ';');
    if (fields.size() < 4) throw BadLine("a conversation lacks its players");
    ConversationPlayInfo one = ConversationPlayInfo::Read(fields[1]), two = ConversationPlayInfo::Read(fields[2]);
    mPlayerOne = std::move(one);
    mPlayerTwo = std::move(two);
    if (int64_t date = 0; FromText(fields[3], date)) mBegan = date;
    if (mLastMessageTime <= 0) SetLastTime(0);
    const int own = FirstPlayer().State, other = OtherPlayer().State;
    const bool isOver = own < ConversationPlayInfo::PENDING
        || (own == ConversationPlayInfo::PENDING && other < ConversationPlayInfo::PENDING);
    if (isOver) return Dispose();
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    if (other < ConversationPlayInfo::PENDING && messages) messages->GetDrafts().Refuse(Id());
    ShowPlayers();
    AddBounceBackMessage();
    OnChanged.Raise();
}

void PrivateConversation::ResponseOnPlayer(Text record) {
    ConversationPlayInfo player = ConversationPlayInfo::Read(record);
    if (player.Id == mPlayerOne.Id) mPlayerOne = std::move(player);
    else if (player.Id == mPlayerTwo.Id) mPlayerTwo = std::move(player);
    ShowPlayers();
    OnChanged.Raise();
}

void PrivateConversation::ShowPlayers() const {
    const ConversationPlayInfo& other = OtherPlayer();
    Text standing = other.State < ConversationPlayInfo::PENDING ? "over" : "open";
    if (IsPending()) standing = "asks";
    Node().SetPlainText("playerId", other.Id);
    Node().SetItem("person", ">/people." + other.Id);  // the path of the values for the player's portrait
    Node().SetPlainText("name", PlayerNameForDisplay(other.Name));
    Node().SetItem("vipRank", VipPath(other.VIPRank));
    Node().SetItem("standing", standing);
}

// ---- Messages ----

bool PrivateMessage::HasTranslation() const {
    return Sender == From::OTHER && !Translation.empty() && Config::Inst().ShouldTranslateLanguage(SourceLang);
}

struct DecodedMessage {
    std::string Language, Text;
    explicit DecodedMessage(std::string_view field) {  // `field` is "LANGUAGE:TEXT" in Base64
        std::string text;
        if (!FromBase64(field, text) || !IsUtf8(text)) throw BadLine("a message isn't a text in Base64");
        const size_t colon = text.find(':');
        if (colon == text.npos) throw BadLine("a message has no language");
        Language = text.substr(0, colon);
        Text = StringUtil::SanitiseUserStringForDisplay(text.substr(colon + 1));
    }
};

PrivateMessage PrivateConversation::ReadMessage(Text data) const {
    constexpr Text OPENING = "_1";  // a message that only begins the conversation, without a text
    const std::vector<Text> fields = Split(data, ';');
    TokenReader reader(fields, 0);
    PrivateMessage message;
    Text sender, isRead, body, translation;
    reader.Read(message.Id);
    reader.Read(sender);
    reader.Read(message.ReceivedTime);
    reader.Read(isRead);
    reader.Read(body);
    reader.Read(translation);
    reader.Read(message.SourceLang);
    const DecodedMessage written(body);
    const bool isOwn = sender == Config::Inst().USER_ID;
    message.Sender = isOwn ? PrivateMessage::From::PLAYER : PrivateMessage::From::OTHER;
    message.IsRead = message.IsCountedAsRead = isOwn || isRead == "1";
    message.Body = written.Text;
    if (!translation.empty()) message.Translation = DecodedMessage(translation).Text;
    if (written.Language == OPENING) {
        Context& scratch = Context::Scratch();
        scratch.SetPlainText("name", PlayerNameForDisplay(OtherPlayer().Name));
        message.Body = StringUtil::SanitiseUserStringForDisplay(
            scratch.Process(isOwn ? "[/s.people_knocked]" : "[/s.private_msg_start_convo]"));
    }
    return message;
}

PrivateMessage* PrivateConversation::Find(Text id) {
    const auto found = std::ranges::find(mMessages, id, &PrivateMessage::Id);
    return found == mMessages.end() ? nullptr : &*found;
}

// The server sends all messages again each time the player opens the conversation. It may send the newest message
// first.
void PrivateConversation::ResponseOnMessage(Text data, int index, int total) {
    PrivateMessage message = ReadMessage(data);
    if (PrivateMessage* known = Find(message.Id)) *known = std::move(message);
    else {
        const bool isAnswer = message.Sender == PrivateMessage::From::PLAYER && message.ReceivedTime > mSentAfter;
        const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
        if (isAnswer && messages) messages->GetDrafts().Accept(Id());
        const auto later = std::ranges::find_if(mMessages, [&](const PrivateMessage& other) {
            return other.Sender == PrivateMessage::From::GAME || other.ReceivedTime > message.ReceivedTime;
        });
        mMessages.insert(later, std::move(message));
    }
    const int most = Context::Root().GetValueOrElse("objects.PrivateConversation.messagesLimit", 100);
    while (std::ssize(mMessages) > std::max(most, 1)) mMessages.erase(mMessages.begin());
    if (index < total) return;
    ShowLast();
    AddBounceBackMessage();
    OnChanged.Raise();
}

void PrivateConversation::ShowLast() {
    const auto last = std::ranges::find_if(
        mMessages.rbegin(), mMessages.rend(), [](const auto& one) { return one.Sender != PrivateMessage::From::GAME; });
    if (last == mMessages.rend()) return;
    mLastKnownTime = last->ReceivedTime;
    Node().SetPlainText("lastText", last->Shown());
}

// Adds a line that says why the other player can't get messages. The line is removed once they can.
void PrivateConversation::AddBounceBackMessage() {
    static constexpr std::pair<int, Text> REASONS[] = {
        {ConversationPlayInfo::DELETE, "[/s.private_msg_deleted]"},
        {ConversationPlayInfo::CULL, "[/s.private_msg_deleted]"},
        {ConversationPlayInfo::IGNORE, "[/s.private_msg_ignore]"},
        {ConversationPlayInfo::NOTFIT, "[/s.private_msg_full]"},
        {ConversationPlayInfo::SUSPEND, "[/s.private_msg_other_player_suspended]"},
    };

    std::erase_if(
        mMessages, [](const PrivateMessage& message) { return message.Sender == PrivateMessage::From::GAME; });
    const auto reason = std::ranges::find(REASONS, OtherPlayer().State, &std::pair<int, Text>::first);
    const bool isUntold = mMessages.empty() && Node().GetValueOrElse("count", 0) > 0;
    if (reason == std::end(REASONS) || isUntold) return;
    mMessages.push_back({.Id = "-1",
        .Body = Node().Process(reason->second),
        .ReceivedTime = OSTime::GetUTCTimeMilli(),
        .Sender = PrivateMessage::From::GAME});
}

void PrivateConversation::ResponseOnCount(int total, int unread, int64_t last) {
    Node().SetItem("count", total);
    SetLastTime(last);
    SetUnread(unread);
}

// `last` is 0 if there is no message yet. The time at which the conversation began is used then.
void PrivateConversation::SetLastTime(int64_t last) {
    mLastMessageTime = last > 0 ? last : mBegan;
    Node().SetItem("order", static_cast<int>(mLastMessageTime / 1000));  // lists are sorted by this value
    UpdateTime();
}

void PrivateConversation::UpdateTime() const { Node().SetItem("msgTimer", OSTime::SecondsSince(mLastMessageTime)); }

void PrivateConversation::SetUnread(int unread) {
    constexpr int MOST = 1'000'000;  // so that a sum can't overflow
    mUnread = std::clamp(unread, 0, MOST);
    Node().SetItem("unread", mUnread);
}

void PrivateConversation::ResponseOnRead(Text id, Text flag) {
    PrivateMessage* message = Find(id);
    if (!message) return;
    message->IsRead = flag == "1";
    const bool isNews = std::exchange(message->IsCountedAsRead, message->IsRead) != message->IsRead;
    if (isNews && message->Sender == PrivateMessage::From::OTHER) SetUnread(mUnread + (message->IsRead ? -1 : 1));
}

void PrivateConversation::ResponseOnTranslation(Text id, Text field, Text source) {
    PrivateMessage* message = Find(id);
    if (!message) return;
    message->Translation = DecodedMessage(field).Text;
    message->SourceLang = source;
    ShowLast();
    OnChanged.Raise();
}

// ---- The player's actions ----

void PrivateConversation::Send(Text command) const {
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->SendPrivateMessageCommand(Id(), Config::Inst().USER_ID + " " + std::string(command));
}

void PrivateConversation::Subscribe() const { Send("observe 2"); }

void PrivateConversation::Unsubscribe() {
    Send("observe 1");
    mMessages.clear();
}

void PrivateConversation::SetMessagesAsRead() {
    for (PrivateMessage& message : mMessages)
        if (message.Sender == PrivateMessage::From::OTHER && !std::exchange(message.IsRead, true))
            Send("read " + message.Id + " 1");
}

void PrivateConversation::Answer(int state, Text more) const {
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    if (!messages || messages->Await(Id())) Send(Words("plstate", state) + std::string(more));
}

void PrivateConversation::Accept() const { Answer(ConversationPlayInfo::ACCEPT, " " + Config::Inst().ChatLanguage()); }

void PrivateConversation::Delete() const { Answer(ConversationPlayInfo::DELETE); }

void PrivateConversation::Block() const {
    const std::string player = OtherPlayer().Id;
    Answer(ConversationPlayInfo::IGNORE);
    doors::Chat::SetIgnored(player, true);
}

}  // namespace qd
