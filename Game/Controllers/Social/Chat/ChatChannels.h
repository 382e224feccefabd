#pragma once
#include "Game/Controllers/Social/Chat/ChatTab.h"
#include "Game/Controllers/Social/Chat/IgnoreList.h"
#include "Game/Controllers/Social/Chat/JsonMessages.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Lib/Core/Logger.h"

namespace qd {

class Context;

// The player's chat. Handles the lines from the chat server, keeps the last lines of the four channels, and sends what
// the player types. Each session has one such object. Main thread.
//
// "dialog.chat" in the data tree has a node for each channel, with "connected", "id" and "unseen", the number of unread
// lines. It also has "open" (the chat's panel, the "tray", is open), "alert" (a player has written since the tray was
// closed), "hasText" (the player has typed something), and "hasBegun" (the player has been in a channel, in this or an
// earlier session).
class ChatChannels : public Disposable {
    using Text = std::string_view;
public:
    static constexpr Text PATH = "dialog.chat";
    ChatChannels();
    static void ShowInTree(Text key, int value);
    static ChatChannels* Current() { return sCurrent.Get(); }  // null while there is no session

    // ---- The tabs ----

    const ChatTab& Tab(ChatChannelType channel) const { return mTabs[static_cast<size_t>(channel)]; }
    const ChatTab& CurrentTab() const { return Tab(mCurrent); }
    void SelectTab(ChatChannelType channel);
    // Call it when the tray opens or closes. While it is open, new lines of the current tab count as read.
    void SetOpen(bool isOpen);
    // Selects the tab with the newest unread line, but never an empty tab. Stays where the player has begun to write.
    void SelectUnreadTab();
    void SelectConnectedTab();  // if the current tab has no channel, selects a tab that has one
    void HideAlliances();
    const JsonMessages& GetJsonMessages() const { return mJsonMessages; }

    // ---- Sending ----

    void Submit(Text typed);  // `typed` is a text to send, or a command such as "/join Lamps"
    // The texts that the player has typed but not sent yet. Their keys are the tabs' `DraftId`s.
    Drafts& Written() const { return *mWritten; }
    void Dispose() override;
    // Sends the text to the current tab's channel. If there is no channel, the player sees a message with the key
    // `refusal`.
    void Send(Text text, Text refusal = "chat_sys_msg_not_in_chat") { SendTo(CurrentTab(), text, refusal); }
    // Like `Send`, but if the text reaches nobody, `typed` is put back into the input field.
    void SendWritten(Text text, Text typed);
    void SendTo(const ChatTab& tab, Text text, Text refusal);
    static void SendToChannel(Text channelId, Text text);
    // Sends the text to one player only. If no player has this name, the server doesn't answer, and `typed` is put back
    // into the input field.
    void Whisper(Text name, Text text, Text typed);
    bool IsJoiningGroup = false;

    // ---- Ignored players ----

    bool AllowIgnoreCommand = true;  // whether the player can type the commands about ignored players
    bool IsIgnored(Text playerId) const { return mIgnored->Has(playerId); }
    void SetIgnored(Text playerId, bool isIgnored);  // does nothing for the player's own id
    void AskToIgnore(Text playerId, Text name);
    // finds ignored players, and players who have written in the chat
    std::optional<ChatPlayerInfo> FindPlayer(Text id) const;
    // Finds the player whose name is at the beginning of the text, such as "Ilse Varga hello".
    std::optional<ChatPlayerInfo> FindNamed(Text text) const;

    // ---- Messages of the client: the keys of their texts, and the values for "[s0]" ----

    void Inform(Text key, Text value = {}) { Notice(ChatMessageType::SystemInfo, key, value); }
    void Refuse(Text key, Text value = {}) { Notice(ChatMessageType::SystemError, key, value); }
    void ListNextPlayers();

    // A line of this tab was added or translated, or all its lines were removed.
    Event<ChatChannelType> OnLinesChanged;
    Event<ChatChannelType> OnTabSelected;
    // The player should see this line even while the tray is closed.
    Event<ChatChannelType, const ChatMessageInfo&> OnSaid;
private:
    struct ServerLineHandler;
    static const ServerLineHandler SERVER_LINE_HANDLERS[];
    static constexpr Logger log = Log::GetLoggerForClass<ChatChannels>();
    void DispatchChat(Text line);
    void TellListIsFull();
    void OnChatMessage(const ChatChannelInfo& channel, Text argument);
    void OnJoinChannel(const ChatChannelInfo& channel, Text argument);
    void ReturnToGroup(const ChatChannelInfo& joined);
    void OnLeaveChannel(const ChatChannelInfo& channel, Text argument);
    void OnMemberJoin(const ChatChannelInfo& channel, Text argument);
    void OnMemberLeave(const ChatChannelInfo& channel, Text argument);
    void OnIgnoredList(const ChatChannelInfo& channel, Text argument);
    void OnGroupList(const ChatChannelInfo& channel, Text argument);
    void OnMuted(const ChatChannelInfo& channel, Text argument);
    void OnWelcome(const ChatChannelInfo& /*channel*/, Text /*argument*/) {}

    void TellOfMember(const ChatChannelInfo& channel, Text player, Text key);
    void ResponseOnWhisperHeard(int64_t number);
    void ReturnWhisper(int64_t number);
    void ReturnWhispers(Text draftId);
    void StartList(std::vector<ChatPlayerInfo> players);
    ChatTab& TabOf(ChatChannelType channel) { return mTabs[static_cast<size_t>(channel)]; }
    void Notice(ChatMessageType type, Text key, Text value);
    void Add(ChatTab& tab, ChatMessageInfo message);

    inline static WeakRef<ChatChannels> sCurrent;
    std::array<ChatTab, static_cast<size_t>(ChatChannelType::MaxChannels)> mTabs{ChatTab(ChatChannelType::Group),
        ChatTab(ChatChannelType::Planet), ChatTab(ChatChannelType::Sector), ChatTab(ChatChannelType::Alliance)};
    // The selected tab, and the tab with the latest line from another player.
    ChatChannelType mCurrent = ChatChannelType::Sector, mLastSaid = ChatChannelType::Sector;
    bool mIsOpen = false;
    bool mHasReturned = false;  // the player has joined the last session's group again
    const Ref<IgnoreList> mIgnored = New<IgnoreList>();
    const Ref<Drafts> mWritten = New<Drafts>();
    struct SentWhisper {
        int64_t Number;
        std::string DraftId, Typed, Name;
        Ref<PendingOrder> Waiting;
    };
    std::vector<SentWhisper> mWhispers;
    int64_t mLastWhisper = 0;
    const JsonMessages mJsonMessages;
    // A chat command lists players, but only a few at a time. These are the players that it hasn't shown yet.
    std::optional<std::vector<ChatPlayerInfo>> mPlayerDisplayList;
};

}  // namespace qd
