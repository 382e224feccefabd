#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Base/Text.h"
#include <vector>

namespace qd {

// A line of the chat and its translation. The translation may come before the line.
class ChatLine : public ZelObject {
public:
    explicit ChatLine(ChatMessageInfo message) { Take(std::move(message)); }
    // Stores the message as the original text or as the translation. The message replaces an earlier one.
    void Take(ChatMessageInfo message);
    bool HasBoth() const { return mWritten && mTranslated; }
    // Whether this line is the same message. The server may send a message twice.
    bool IsSameMessage(const ChatMessageInfo& message) const;
    const ChatMessageInfo& Shown() const { return mShowsTranslation ? *mTranslated : *mWritten; }
    void SwitchLanguage();
    // the writer's name is above an earlier line, and isn't repeated
    bool IsContinuation = false;
private:
    std::optional<ChatMessageInfo> mWritten, mTranslated;
    bool mShowsTranslation = false;
};

// One of the four tabs, with the player's channel of this type and its last lines. The newest line is at the end.
class ChatTab {
public:
    static constexpr size_t MAX_MESSAGES = 100, MAX_TOTAL_CHARACTERS = 16000;
    explicit ChatTab(ChatChannelType channel) : mChannel(channel) {}
    ChatChannelType Channel() const { return mChannel; }
    // Only valid while the player is in a channel of this tab's type.
    const ChatChannelInfo& ChannelInfo() const { return mChannelInfo; }
    const std::vector<Ref<ChatLine>>& Lines() const { return mLines; }
    // The id of the tab's channel. After the player has left the channel, it is still the old id.
    const std::string& DraftId() const { return mDraftId; }

    void OnJoinChannel(ChatChannelInfo info);
    void OnLeaveChannel();  // keeps the tab's lines, but removes those of a group chat
    bool HasMessage(const ChatMessageInfo& message) const;
    ChatLine& AddMessage(ChatMessageInfo message);
    void Clear() { mLines.clear(); }
    // The player with this id, if they have written in this tab; otherwise null.
    const ChatPlayerInfo* FindPlayer(std::string_view id) const;
private:
    bool IsContinuation(const ChatMessageInfo& message) const;
    void Trim();
    const ChatChannelType mChannel;
    ChatChannelInfo mChannelInfo;
    std::string mDraftId = ToText(mChannel);
    std::vector<Ref<ChatLine>> mLines;
};

}  // namespace qd
