#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"
#include "Game/Controllers/Social/Chat/SlashCommands.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static Ref<Context> NodeOf(ChatChannelType channel) {
    return Context::Root().Get(std::string(ChatChannels::PATH) + "." + ToText(channel));
}

void ChatChannels::ShowInTree(Text key, int value) {
    Context::Root().SetItem(std::string(PATH) + "." + std::string(key), value);
}

static std::string SystemText(std::string_view key, std::string_view value) {
    return Context::Filled("[/s." + std::string(key) + "]", {value});
}

// The id of the player's chat group. When the connection is lost, the server removes the player from the group. So the
// client keeps the id until the game closes, and uses it to join the group again.
static std::string& OwnGroup() { return Drafts::Of("chat group"); }

// The last tab that the player has selected. It is kept for the next session, as the player may have begun a text
// there.
static std::string& LastTab() { return Drafts::Of("chat tab"); }

ChatChannels::ChatChannels() {
    sCurrent = this;
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->On("chat client ").Set<&ChatChannels::DispatchChat>(this);
    doors::Chat::SetIgnored.Set<&ChatChannels::SetIgnored>(this);
    doors::Chat::AskToIgnore.Set<&ChatChannels::AskToIgnore>(this);
    for (const Text key : {"open", "alert", "hasText", "isSending"}) ShowInTree(key, 0);
    ShowInTree(
        // keeps the value of an earlier session, if there is one
        "hasBegun", Context::Root().GetValueOrElse(std::string(PATH) + ".hasBegun", 0));
    for (const ChatTab& tab : mTabs) {
        const Ref<Context> node = NodeOf(tab.Channel());
        node->SetItem("connected", 0);
        node->SetItem("id", "");
        node->SetItem("unseen", 0);
    }
    NodeOf(ChatChannelType::Alliance)->SetItem("tag", "");
    Add(TabOf(ChatChannelType::Group), {ChatMessageType::SystemInfo, SystemText("chat_sys_msg_grp_info", "")});
}

void ChatChannels::Dispose() {
    for (const SentWhisper& whisper : std::exchange(mWhispers, {})) {
        mWritten->Return(whisper.DraftId, whisper.Typed);
        whisper.Waiting->Dispose();
    }
    mWritten->Dispose();
    Disposable::Dispose();
}

// ---- Lines from the server ----

struct ChatChannels::ServerLineHandler {
    Text Name;
    void (ChatChannels::*Call)(const ChatChannelInfo& channel, Text argument);
};
const ChatChannels::ServerLineHandler ChatChannels::SERVER_LINE_HANDLERS[] = {
    {"say", &ChatChannels::OnChatMessage},
    {"join", &ChatChannels::OnJoinChannel},
    {"leave", &ChatChannels::OnLeaveChannel},
    {"mjoin", &ChatChannels::OnMemberJoin},
    {"mleave", &ChatChannels::OnMemberLeave},
    {"list", &ChatChannels::OnIgnoredList},
    {"group", &ChatChannels::OnGroupList},
    {"muted", &ChatChannels::OnMuted},
    {"welcome", &ChatChannels::OnWelcome},
};

static std::vector<ChatPlayerInfo> ParsePlayersList(std::string_view text) {
    std::vector<ChatPlayerInfo> players;
    for (const std::string_view each : Split(text, ','))
        if (ChatPlayerInfo player(each); player.IsValid()) players.push_back(std::move(player));
    return players;
}

// Tells the player that they can't ignore more players. If a dialog covers the chat, this is a popup.
void ChatChannels::TellListIsFull() {
    constexpr std::string_view TEXT = "chat_sys_msg_full_ignore_list";
    if (!UIManager::Inst().IsFullScreenDialogOpen()) return Inform(TEXT);
    doors::Popups::ShowOutcome(
        {.Tag = "ignorefull", .Title = "[/s.people_block]", .Message = fmt::format("[/s.{}]", TEXT)});
}

// A line is "CHANNEL VERB ARGUMENT". The argument may have blanks in it.
void ChatChannels::DispatchChat(Text line) {
    const size_t verbAt = line.find(' ') + 1, argumentAt = verbAt ? line.find(' ', verbAt) + 1 : 0;
    if (!argumentAt) return log.Error("Invalid Message Format: ", line);
    const Text id = line.substr(0, verbAt - 1), verb = line.substr(verbAt, argumentAt - verbAt - 1),
               argument = line.substr(argumentAt);
    const ChatChannelInfo channel(id);
    if (!channel.IsValid()) {
        if (verb != "list") return log.Error("Invalid channel Id: ", id);
        mIgnored->Replace(ParsePlayersList(argument));
        if (id == "full") TellListIsFull();
        return;
    }
    const auto* found = std::ranges::find(SERVER_LINE_HANDLERS, verb, &ServerLineHandler::Name);
    if (found == std::end(SERVER_LINE_HANDLERS)) return log.Error("Unkown message type: ", verb);
    (this->*found->Call)(channel, argument);
}

void ChatChannels::OnChatMessage(const ChatChannelInfo& channel, Text argument) {
    ChatMessageInfo message(channel.ChId, argument);
    if (!message.IsValid()) return log.Error("Channel[", channel.ChId, "] invalid message format: ", argument);
    if (IsIgnored(message.Player.Id)) return;
    const bool isJson = message.UnsanitaryBody.starts_with('{') && !message.IsTranslation()
        && !message.Has(ChatMessageAttribute::Announcement);
    if (isJson && !mJsonMessages.Read(message))
        return log.Remote("ERROR.ChatUIController.ProcessChatCommand", "Unknown chat message command");
    if (Tab(channel.Channel).HasMessage(message)) return;
    const bool isTranslation = message.IsTranslation();
    const bool isTyped = !isTranslation && !isJson && !message.Has(ChatMessageAttribute::Announcement);
    const bool isOwn = isTyped && message.Player.IsLocalPlayer();
    if (isOwn && message.Has(ChatMessageAttribute::Private) && !mWhispers.empty()) {
        // The server sends the player's own whisper back, but without the name of the receiver. So the client looks for
        // a whisper with the same text. If there are several, it takes the latest one that the server has confirmed.
        const auto chance = [&](const SentWhisper& one) {
            const std::string sent = StringUtil::SanitiseUserStringForDisplay(one.Typed, StringUtil::Profanity::KEPT);
            return std::pair(sent.ends_with(message.UnsanitaryBody), one.Waiting->IsWaiting() ? 0 : one.Number);
        };
        const auto meant = std::ranges::max_element(mWhispers, {}, chance);
        const SentWhisper whisper = *meant;
        mWhispers.erase(meant);
        message.To = whisper.Name;
        whisper.Waiting->End();
    } else if (isOwn) mWritten->Accept(channel.ChId);
    const ChatMessageInfo said = message;
    ChatTab& tab = TabOf(channel.Channel);
    Add(tab, std::move(message));
    if (!isTranslation) OnSaid.Raise(tab.Channel(), said);
}

void ChatChannels::OnJoinChannel(const ChatChannelInfo& channel, Text /*result*/) {
    static constexpr Text JOINED[] = {"chat_sys_msg_chn_join_group", "chat_sys_msg_chn_join_planet",
        "chat_sys_msg_chn_join_sector", "chat_sys_msg_chn_join_alliance"};
    ChatTab& tab = TabOf(channel.Channel);
    // the player is already in this channel, and the server has only repeated its message
    if (tab.ChannelInfo().IsValid() && tab.ChannelInfo().ChId == channel.ChId) return;
    const std::string before = tab.DraftId();
    tab.OnJoinChannel(channel);
    NodeOf(channel.Channel)->SetItem("unseen", 0);  // joining a channel has removed the lines of the tab
    if (before == ToText(channel.Channel))          // the player began to write before there was a channel
        if (const std::string text = std::exchange(Drafts::Of(before), {}); !text.empty())
            mWritten->Return(channel.ChId, text);
    const Ref<Context> node = NodeOf(channel.Channel);
    node->SetPlainText("id", channel.Id);
    node->SetItem("connected", 1);
    ShowInTree("hasBegun", 1);
    if (channel.Channel == ChatChannelType::Group && std::exchange(IsJoiningGroup, false)) SelectTab(channel.Channel);
    else if (!mIsOpen && LastTab() == ToText(channel.Channel)) SelectTab(channel.Channel);
    Add(tab, {ChatMessageType::SystemInfo, SystemText(JOINED[static_cast<size_t>(channel.Channel)], channel.Id)});
    ReturnToGroup(channel);
}

// Called when the player has joined a channel. The first time, the player also returns to the group of the last
// session. This can't be done earlier, since the client may not know yet which player has signed in.
void ChatChannels::ReturnToGroup(const ChatChannelInfo& joined) {
    const bool isFirst = !std::exchange(mHasReturned, true);
    if (joined.Channel == ChatChannelType::Group) OwnGroup() = joined.ChId;
    else if (isFirst && !OwnGroup().empty()) SendToChannel(OwnGroup(), "/join");
}

void ChatChannels::OnLeaveChannel(const ChatChannelInfo& channel, Text /*reason*/) {
    ChatTab& tab = TabOf(channel.Channel);
    const bool isGroup = channel.Channel == ChatChannelType::Group;
    mWritten->Refuse(channel.ChId);
    ReturnWhispers(channel.ChId);
    // When the base moves to another planet, the server may report the new planet's channel before it reports that the
    // player has left the old one.
    if (tab.ChannelInfo().IsValid() && tab.ChannelInfo().ChId != channel.ChId) return;
    tab.OnLeaveChannel();
    NodeOf(channel.Channel)->SetItem("connected", 0);
    if (isGroup) {
        NodeOf(channel.Channel)->SetItem("unseen", 0);
        OwnGroup().clear();
    }
    Add(tab,
        {ChatMessageType::SystemInfo,
            SystemText(isGroup ? "chat_sys_msg_grp_info" : "chat_sys_msg_chn_disconnected", "")});
    if (channel.Channel == ChatChannelType::Alliance) HideAlliances();
}

void ChatChannels::HideAlliances() {
    NodeOf(ChatChannelType::Alliance)->SetItem("unseen", 0);
    if (mLastSaid == ChatChannelType::Alliance) mLastSaid = ChatChannelType::Sector;
    if (mCurrent == ChatChannelType::Alliance) SelectTab(ChatChannelType::Sector);
}

void ChatChannels::OnMemberJoin(const ChatChannelInfo& channel, Text argument) {
    TellOfMember(channel, argument, "chat_sys_msg_player_joined");
}

void ChatChannels::OnMemberLeave(const ChatChannelInfo& channel, Text argument) {
    const size_t reason = argument.find(' ');
    if (reason == argument.npos) return log.Error("Invalid message format: ", argument);
    TellOfMember(channel, argument.substr(0, reason), "chat_sys_msg_player_left");
}

void ChatChannels::TellOfMember(const ChatChannelInfo& channel, Text player, Text key) {
    if (channel.Channel != ChatChannelType::Group && channel.Channel != ChatChannelType::Alliance) return;
    const ChatPlayerInfo member(player);
    if (!member.IsValid()) return log.Error("Channel[", channel.ChId, "]: Invalid player info format: ", player);
    if (IsIgnored(member.Id)) return;
    const ChatMessageInfo message(ChatMessageType::SystemInfo, SystemText(key, member.Name), member);
    Add(TabOf(channel.Channel), message);
    OnSaid.Raise(channel.Channel, message);
}

void ChatChannels::OnMuted(const ChatChannelInfo& channel, Text /*seconds*/) {
    Add(TabOf(channel.Channel), {ChatMessageType::SystemError, SystemText("chat_sys_msg_muted", "")});
    mWritten->Refuse(channel.ChId);
    ReturnWhispers(channel.ChId);
}

// ---- Lists of players, a page at a time ----

void ChatChannels::OnIgnoredList(const ChatChannelInfo& /*channel*/, Text argument) {
    std::vector<ChatPlayerInfo> players = ParsePlayersList(argument);
    mIgnored->Replace(players);
    StartList(std::move(players));
}

void ChatChannels::OnGroupList(const ChatChannelInfo& /*channel*/, Text argument) {
    StartList(ParsePlayersList(argument));
}

void ChatChannels::StartList(std::vector<ChatPlayerInfo> players) {
    mPlayerDisplayList = std::move(players);
    ListNextPlayers();
}

void ChatChannels::ListNextPlayers() {
    constexpr size_t PAGE = 10;
    if (!mPlayerDisplayList) return Inform("chat_sys_msg_list_help");
    std::vector<ChatPlayerInfo>& players = *mPlayerDisplayList;
    if (players.empty()) {
        mPlayerDisplayList.reset();
        return Inform("chat_sys_msg_no_ignored_users");
    }
    Inform("chat_sys_msg_player_list_title");
    const auto end = players.begin() + static_cast<std::ptrdiff_t>(std::min(players.size(), PAGE));
    for (auto player = players.begin(); player != end; ++player)
        Add(TabOf(mCurrent), {ChatMessageType::SystemPlayerLine, player->FullName(), *player});
    players.erase(players.begin(), end);
    if (!players.empty()) return Inform("chat_sys_msg_type_next_for_more");
    mPlayerDisplayList.reset();
    Inform("chat_sys_msg_end_of_list");
}

// ---- The tabs ----

void ChatChannels::SelectTab(ChatChannelType channel) {
    if (std::exchange(mCurrent, channel) == channel) return;
    LastTab() = ToText(channel);
    if (mIsOpen) NodeOf(channel)->SetItem("unseen", 0);
    OnTabSelected.Raise(channel);
}

void ChatChannels::SetOpen(bool isOpen) {
    mIsOpen = isOpen;
    ShowInTree("open", isOpen);
    ShowInTree("alert", 0);
    if (isOpen) NodeOf(mCurrent)->SetItem("unseen", 0);
}

void ChatChannels::SelectUnreadTab() {
    if (Context::Root().GetValueOrElse("instances.base.GameFeatures.alliances", 1) == 0) HideAlliances();
    if (!Drafts::Of(CurrentTab().DraftId()).empty()) return;  // the player has begun to write in this tab
    const auto isSaid = [](const Ref<ChatLine>& line) { return line->Shown().ShouldGroup(); };
    const auto isEmpty = [&](const ChatTab& tab) { return std::ranges::none_of(tab.Lines(), isSaid); };
    const bool hasNews = NodeOf(mLastSaid)->GetValueOrElse("unseen", 0) > 0;
    if (hasNews || (isEmpty(CurrentTab()) && !isEmpty(Tab(mLastSaid)))) SelectTab(mLastSaid);
}

void ChatChannels::SelectConnectedTab() {
    if (CurrentTab().ChannelInfo().IsValid()) return;
    for (const auto channel : {ChatChannelType::Sector, ChatChannelType::Planet, ChatChannelType::Alliance})
        if (Tab(channel).ChannelInfo().IsValid()) return SelectTab(channel);
}

void ChatChannels::Add(ChatTab& tab, ChatMessageInfo message) {
    const ChatMessageType type = message.MessageType;
    const bool isFromOther = (message.ShouldGroup() || type == ChatMessageType::SystemPlayerLine)
        && !message.Player.IsLocalPlayer() && !message.IsTranslation();
    tab.AddMessage(std::move(message));
    if (isFromOther) mLastSaid = tab.Channel();
    if (isFromOther && (tab.Channel() != mCurrent || !mIsOpen)) {
        const Ref<Context> node = NodeOf(tab.Channel());
        node->SetItem("unseen", node->GetValueOrElse("unseen", 0) + 1);
    }
    OnLinesChanged.Raise(tab.Channel());
}

void ChatChannels::Notice(ChatMessageType type, Text key, Text value) {
    Add(TabOf(mCurrent), {type, SystemText(key, value)});
}

// ---- Sending ----

void ChatChannels::Submit(Text typed) {
    std::string text(typed);
    for (char& letter : text) {
        if (static_cast<unsigned char>(letter) < ' ') letter = ' ';  // a line break would end the command
        else if (letter == '{') letter = '(';  // a brace at the beginning would mean a ready-made message
        else if (letter == '}') letter = ')';
    }
    text.erase(0, text.find_first_not_of(' '));
    text.erase(text.find_last_not_of(' ') + 1);
    const std::string plain = text;
    text = ChatMessageInfo::Cut(StringUtil::SanitiseUserStringForDisplay(text, StringUtil::Profanity::KEPT));
    if (text.empty()) return;
    if (text[0] == '/' || text[0] == '\\') return SlashCommands::Run(*this, text, plain);
    SendWritten(text, plain);
}

void ChatChannels::SendWritten(Text text, Text typed) {
    if (CurrentTab().ChannelInfo().IsValid()) mWritten->Send(CurrentTab().DraftId(), typed);
    else mWritten->Return(CurrentTab().DraftId(), typed);
    Send(text);
}

void ChatChannels::SendTo(const ChatTab& tab, Text text, Text refusal) {
    if (tab.ChannelInfo().IsValid()) SendToChannel(tab.ChannelInfo().ChId, text);
    else Refuse(refusal);
}

void ChatChannels::SendToChannel(Text channelId, Text text) {
    doors::RootView::BaseComms()->SendChatCommand(std::string(channelId) + " " + std::string(text));
}

void ChatChannels::Whisper(Text name, Text text, Text typed) {
    if (!CurrentTab().ChannelInfo().IsValid()) {
        mWritten->Return(CurrentTab().DraftId(), typed);
        return Refuse("chat_sys_msg_not_in_chat");
    }
    const int64_t number = ++mLastWhisper;
    mWhispers.push_back({number, CurrentTab().DraftId(), std::string(typed), std::string(name), New<PendingOrder>()});
    const Ref<PendingOrder> waiting = mWhispers.back().Waiting;
    if (waiting->BeginWithAck("", Call::Make<&ChatChannels::ResponseOnWhisperHeard>(this, number)))
        Send("/pm " + std::string(text));
}

// Called when the base server has received the whisper. If the chat server doesn't answer within `SECONDS`, the whisper
// has reached nobody.
void ChatChannels::ResponseOnWhisperHeard(int64_t number) {
    constexpr double SECONDS = 3;
    if (std::ranges::count(mWhispers, number, &SentWhisper::Number) > 0)
        Scheduler::Inst().Register(New<AnswerTimeout>(Call::Make<&ChatChannels::ReturnWhisper>(this, number), SECONDS));
}

void ChatChannels::ReturnWhisper(int64_t number) {
    const auto found = std::ranges::find(mWhispers, number, &SentWhisper::Number);
    if (found == mWhispers.end()) return;
    const SentWhisper whisper = *found;
    mWhispers.erase(found);
    mWritten->Return(whisper.DraftId, whisper.Typed);
    Refuse("chat_sys_msg_nobody", whisper.Name);
}

// Puts whispers that have no answer back into the input field. No message says so, as the player has just read the
// reason.
void ChatChannels::ReturnWhispers(Text draftId) {
    for (const SentWhisper& whisper : std::vector(mWhispers)) {
        if (whisper.DraftId != draftId) continue;
        std::erase_if(mWhispers, [&](const SentWhisper& one) { return one.Number == whisper.Number; });
        whisper.Waiting->End();
        mWritten->Return(whisper.DraftId, whisper.Typed);
    }
}

// ---- Ignored players ----

std::optional<ChatPlayerInfo> ChatChannels::FindPlayer(Text id) const {
    if (const ChatPlayerInfo* player = mIgnored->Find(id)) return *player;
    for (const ChatTab& tab : mTabs) {
        const ChatPlayerInfo* player = tab.ChannelInfo().IsValid() ? tab.FindPlayer(id) : nullptr;
        if (player) return *player;
    }
    return {};
}

// Friends, and players in the player's conversations. They may never have written in the chat.
static std::vector<ChatPlayerInfo> Acquaintances() {
    std::vector<ChatPlayerInfo> people;
    const auto add = [&](std::string_view id, std::string_view name) {
        people.emplace_back(std::string(id) + ":" + std::string(name));
    };
    if (const Ref<SocialFriendsController> friends = doors::RootView::Friends())
        for (const auto& one : friends->FindAllObjectsOf<SocialFriendship>())
            add(one->OtherPlayer().Id, one->OtherPlayer().Name);
    if (const Ref<PrivateMessagingController> messages = doors::RootView::Messages())
        for (const auto& one : messages->FindAllObjectsOf<PrivateConversation>())
            add(one->OtherPlayer().Id, one->OtherPlayer().Name);
    if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
        for (const auto& one : alliance->FindAllObjectsOf<AllianceMemberController>())
            add(one->PlayerId(), one->Node().GetValueOrElse("name", ""));
    return people;
}

std::optional<ChatPlayerInfo> ChatChannels::FindNamed(Text text) const {
    const std::vector<ChatPlayerInfo> others = Acquaintances();
    const ChatPlayerInfo* found = nullptr;
    const auto look = [&](const ChatPlayerInfo& player) {
        const Text name = player.Name;
        const bool isWhole = text.size() == name.size() || (text.size() > name.size() && text[name.size()] == ' ');
        if (player.IsValidPlayer() && !player.IsLocalPlayer() && isWhole
            && EqualIgnoringCase(text.substr(0, name.size()), name) && (!found || found->Name.size() < name.size()))
            found = &player;
    };
    std::ranges::for_each(mIgnored->Players(), look);
    for (const ChatTab& tab : mTabs)
        for (const Ref<ChatLine>& line : tab.Lines()) look(line->Shown().Player);
    std::ranges::for_each(others, look);
    return found ? std::optional(*found) : std::nullopt;
}

void ChatChannels::AskToIgnore(Text playerId, Text name) {
    const Ref<Context> asked = Context::Root().Get(std::string(PATH) + ".asked");
    asked->SetPlainText("name", name);
    doors::Popups::Ask({.Tag = "deleteconvconfm",
                           .Title = "[/s.people_block]",
                           .Message = "[/s.dialog_block_user]",
                           .Buttons = {{"[/s.people_block]", "yes", ButtonType::Red}, popups::CANCEL},
                           .ContextPath = "/" + std::string(PATH) + ".asked"},
        Call::Make<&ChatChannels::SetIgnored>(this, std::string(playerId), true));
}

// If the player ignores another player, friend requests between the two end, and the other player is removed from the
// list of foes.
static void EndRelationsTo(std::string_view playerId) {
    const Ref<SocialFriendsController> friends = doors::RootView::Friends();
    const SocialFriendship* friendship = friends ? friends->FindByPlayer(playerId) : nullptr;
    if (friendship && !friendship->IsAccepted()) friendship->Block();
    if (const Ref<FriendsController> lists = FindInBase<FriendsController>())
        (void)lists->RemoveFrom(FriendsController::List::FOES, playerId);
}

void ChatChannels::SetIgnored(Text playerId, bool isIgnored) {
    if (playerId == Config::Inst().USER_ID) return;
    if (isIgnored) EndRelationsTo(playerId);
    const std::optional<ChatPlayerInfo> player = FindPlayer(playerId);
    if (player && player->IsValidPlayer()) mIgnored->Change(*player, isIgnored);
    else mIgnored->ChangeUnknown(playerId, isIgnored);
}

}  // namespace qd
