#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Base/Text.h"
#include <vector>

namespace qd {

// A line of the chat and its translation. Either of them may arrive first.
class ChatLine : public ZelObject {
public:
    explicit ChatLine(ChatMessageInfo message) { Take(std::move(message)); }
    // Stores the original text or a translation. A better translation replaces an earlier one.
    void Take(ChatMessageInfo message);
    bool HasBoth() const { return mWritten && mTranslated; }
    // Whether this line is the same message. A server may send a message twice.
    bool Says(const ChatMessageInfo& message) const;
    const ChatMessageInfo& Shown() const { return mShowsTranslation ? *mTranslated : *mWritten; }
    void SwitchLanguage();  // called when the player switches between the original and the translation
    // The line is shown without its writer's name, which is above an earlier line.
    bool IsContinuation = false;
private:
    std::optional<ChatMessageInfo> mWritten, mTranslated;
    bool mShowsTranslation = false;
};

// One of the four tabs: the player's channel of this type and its last lines, with the newest line at the end.
class ChatTab {
public:
    static constexpr size_t MAX_MESSAGES = 100, MAX_TOTAL_CHARACTERS = 16000;
    explicit ChatTab(ChatChannelType channel) : mChannel(channel) {}
    ChatChannelType Channel() const { return mChannel; }
    // invalid while the player is in no such channel
    const ChatChannelInfo& ChannelInfo() const { return mChannelInfo; }
    const std::vector<Ref<ChatLine>>& Lines() const { return mLines; }
    // the id of the tab's channel; it's kept after the player has left the channel
    const std::string& Readers() const { return mReaders; }

    void OnJoinChannel(ChatChannelInfo info);
    void OnLeaveChannel();  // keeps the tab's lines, unless the channel was a group
    bool Says(const ChatMessageInfo& message) const;
    ChatLine& AddMessage(ChatMessageInfo message);
    void Clear() { mLines.clear(); }
    // finds a player who has written in this tab; null for others
    const ChatPlayerInfo* FindPlayer(std::string_view id) const;
private:
    bool Continues(const ChatMessageInfo& message) const;
    void Trim();
    const ChatChannelType mChannel;
    ChatChannelInfo mChannelInfo;
    std::string mReaders = ToText(mChannel);
    std::vector<Ref<ChatLine>> mLines;
};

}  // namespace qd
