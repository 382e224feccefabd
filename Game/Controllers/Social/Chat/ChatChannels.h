#pragma once
#include "Game/Controllers/Social/Chat/ChatMacros.h"
#include "Game/Controllers/Social/Chat/ChatTab.h"
#include "Game/Controllers/Social/Chat/IgnoreList.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Lib/Core/Logger.h"

namespace qd {

class Context;

// All that is said in the chat, whether its tray is open or not: takes the lines of the chat's server, keeps those of
// the four channels, writes what the system has to say between them, and sends what the player types. "dialog.chat" in
// the data tree has a container for each channel: whether it is "connected", its "id", and how many lines are "unseen";
// beside them whether the tray is "open", somebody has said something since ("alert"), and whether there is a chat at
// all ("hasBegun"): the player was in a channel once, now or in an earlier session. "hasText": the player has typed.
// One for each session. Main thread.
class ChatChannels : public Disposable {
    using Text = std::string_view;
public:
    static constexpr Text PATH = "dialog.chat";
    ChatChannels();
    static void ShowInTree(Text key, int value);
    static ChatChannels* Current() { return sCurrent.Get(); }  // null between two sessions

    // ---- The tabs ----

    const ChatTab& Tab(ChatChannelType channel) const { return mTabs[static_cast<size_t>(channel)]; }
    const ChatTab& CurrentTab() const { return Tab(mCurrent); }
    void SelectTab(ChatChannelType channel);
    // whether the tray is open: lines of the current tab count as seen then
    void SetOpen(bool isOpen);
    void GoToNews();       // to the tab with the newest line that wasn't seen, and never to an empty one
    void GoToReaders();    // from a tab in which nobody would read what is sent
    void HideAlliances();  // called when the tab of alliances is removed
    const ChatMacros& Macros() const { return mMacros; }

    // ---- What the player says ----

    void Submit(Text typed);                       // a line, or a command with its slash
    Drafts& Written() const { return *mWritten; }  // texts that the player has begun to write, by `ChatTab::Readers`
    void Dispose() override;
    // to the current tab's channel; if there is none the player reads `refusal`, the key of a text
    void Send(Text text, Text refusal = "chat_sys_msg_not_in_chat") { SendTo(CurrentTab(), text, refusal); }
    void SendWritten(Text text, Text typed);  // the same; `typed` returns to the input line if nobody has received it
    void SendTo(const ChatTab& tab, Text text, Text refusal);
    static void SendToChannel(Text channelId, Text text);
    // Writes to one player alone. If no player has that name, the server says nothing, and `typed` returns to the input
    // line.
    void Whisper(Text name, Text text, Text typed);
    bool IsJoiningGroup = false;  // the player has asked to join a group, from any tab

    // ---- Who is ignored ----

    bool AllowIgnoreCommand = true;  // set by the tray's template
    bool IsIgnored(Text playerId) const { return mIgnored->Has(playerId); }
    void SetIgnored(Text playerId, bool isIgnored);  // does nothing for the player's own id
    void AskToIgnore(Text playerId, Text name);
    std::optional<ChatPlayerInfo> FindPlayer(Text id) const;   // who has written here, or is ignored
    std::optional<ChatPlayerInfo> FindNamed(Text text) const;  // who is meant by the first words: "Ilse Varga hello"

    // ---- What the system says: the keys of its texts, and what is filled in for "[s0]" ----

    void Inform(Text key, Text value = {}) { Notice(ChatMessageType::SystemInfo, key, value); }
    void Refuse(Text key, Text value = {}) { Notice(ChatMessageType::SystemError, key, value); }
    void ListNextPlayers();

    // a line of this tab has come or was translated, or all lines have gone
    Event<ChatChannelType> OnLinesChanged;
    Event<ChatChannelType> OnTabSelected;
    // a line that the player should see even if the tray is closed
    Event<ChatChannelType, const ChatMessageInfo&> OnSaid;
private:
    struct Verb;
    static const Verb VERBS[];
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
    void ReturnWhispers(Text readers);
    void StartList(std::vector<ChatPlayerInfo> players);
    ChatTab& TabOf(ChatChannelType channel) { return mTabs[static_cast<size_t>(channel)]; }
    void Notice(ChatMessageType type, Text key, Text value);
    void Add(ChatTab& tab, ChatMessageInfo message);

    inline static WeakRef<ChatChannels> sCurrent;
    std::array<ChatTab, static_cast<size_t>(ChatChannelType::MaxChannels)> mTabs{ChatTab(ChatChannelType::Group),
        ChatTab(ChatChannelType::Planet), ChatTab(ChatChannelType::Sector), ChatTab(ChatChannelType::Alliance)};
    // The selected tab, and the one in which another player spoke last.
    ChatChannelType mCurrent = ChatChannelType::Sector, mLastSaid = ChatChannelType::Sector;
    bool mIsOpen = false;
    bool mHasReturned = false;  // to the group in which the player was as the last session ended
    const Ref<IgnoreList> mIgnored = New<IgnoreList>();
    const Ref<Drafts> mWritten = New<Drafts>();
    struct Whispered {
        int64_t Number;
        std::string Readers, Typed, Name;
        Ref<PendingOrder> Waiting;
    };
    std::vector<Whispered> mWhispers;  // whispers that the server hasn't confirmed yet
    int64_t mLastWhisper = 0;
    const ChatMacros mMacros;
    // players who are still to be listed, a page at a time
    std::optional<std::vector<ChatPlayerInfo>> mPlayerDisplayList;
};

}  // namespace qd
