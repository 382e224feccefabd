#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Base/Text.h"
#include <vector>

namespace qd {

// A line of the chat, with its translation. Either of the two may come first.
class ChatLine : public ZelObject {
public:
    explicit ChatLine(ChatMessageInfo message) { Take(std::move(message)); }
    // adds the text or the translation, or replaces the translation by a better one
    void Take(ChatMessageInfo message);
    bool HasBoth() const { return mWritten && mTranslated; }
    // whether it is this very message, as a server may send one twice
    bool Says(const ChatMessageInfo& message) const;
    const ChatMessageInfo& Shown() const { return mShowsTranslation ? *mTranslated : *mWritten; }
    void SwitchLanguage();  // by the player
    // the line is shown without the speaker's name, which stands above an earlier one
    bool IsContinuation = false;
private:
    std::optional<ChatMessageInfo> mWritten, mTranslated;
    bool mShowsTranslation = false;
};

// One of the four tabs: the channel that the player is in, and the last lines of it, the newest at the end.
class ChatTab {
public:
    static constexpr size_t MAX_MESSAGES = 100, MAX_TOTAL_CHARACTERS = 16000;
    explicit ChatTab(ChatChannelType channel) : mChannel(channel) {}
    ChatChannelType Channel() const { return mChannel; }
    const ChatChannelInfo& ChannelInfo() const { return mChannelInfo; }  // invalid while the player is in none
    const std::vector<Ref<ChatLine>>& Lines() const { return mLines; }
    const std::string& Readers() const { return mReaders; }  // the channel's id, also after the player has left it

    void OnJoinChannel(ChatChannelInfo info);
    void OnLeaveChannel();  // keeps the lines, except those of a group
    bool Says(const ChatMessageInfo& message) const;
    ChatLine& AddMessage(ChatMessageInfo message);
    void Clear() { mLines.clear(); }
    const ChatPlayerInfo* FindPlayer(std::string_view id) const;  // who has written here; null for others
private:
    bool Continues(const ChatMessageInfo& message) const;
    void Trim();
    const ChatChannelType mChannel;
    ChatChannelInfo mChannelInfo;
    std::string mReaders = ToText(mChannel);
    std::vector<Ref<ChatLine>> mLines;
};

}  // namespace qd
