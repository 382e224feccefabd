#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// One of the two players of a conversation.
struct ConversationPlayInfo {
    enum State { SUSPEND = -5, CULL, NOTFIT, IGNORE, DELETE, PENDING, ACCEPT };
    std::string Id, Name, AllianceId, Lang, VIPRank;
    int State = NOTFIT;
    int64_t Time = 0;

    static ConversationPlayInfo Read(std::string_view record);  // throws `BadLine`
};

// A message. Its texts are safe to show in labels.
struct PrivateMessage {
    enum class From { PLAYER, OTHER, GAME };
    std::string Id, Body, Translation = {}, SourceLang = {};
    int64_t ReceivedTime = 0;  // milliseconds since 1970
    From Sender = From::OTHER;
    bool IsRead = true;
    // false: the conversation's number of unread messages includes this message
    bool IsCountedAsRead = true;

    bool HasTranslation() const;  // there is a translation, and the player wants translations
    const std::string& Shown() const { return HasTranslation() ? Translation : Body; }
};

// The private messages between the player and another player, the oldest first. In the data tree, the conversation has
// these values for dialogs:
// - "playerId" and "name" of the other player
// - "standing": "open", "asks" if the other player writes for the first time, or "over" if they can't get messages
// - "unread", the number of unread messages
// - "msgTimer" and "lastText": the age and the text of the last message
class PrivateConversation : public ObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    // Handles a line from the server about this conversation. Throws `BadLine` if the line is invalid. If the player
    // has left the conversation, this object is disposed.
    bool Dispatch(Tokens line) override;

    const ConversationPlayInfo& FirstPlayer() const { return IsFirst(mPlayerOne) ? mPlayerOne : mPlayerTwo; }
    const ConversationPlayInfo& OtherPlayer() const { return IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne; }
    bool IsPending() const { return FirstPlayer().State == ConversationPlayInfo::PENDING; }
    const std::vector<PrivateMessage>& Messages() const { return mMessages; }
    int UnreadMessages() const { return mUnread; }
    // whether "lastText" shows the latest message
    bool KnowsLast() const { return mLastKnownTime >= mLastMessageTime; }
    void UpdateTime() const;

    void Subscribe() const;  // the server then sends all old and new messages
    void Unsubscribe();      // the server sends no more messages; the client removes those that it has
    void SetMessagesAsRead();
    // Call it when the player sends a message. The server confirms the message by sending it back. Older messages that
    // come again don't count as the confirmation.
    void NoteSending() { mSentAfter = mLastMessageTime; }
    void Accept() const;
    void Delete() const;
    void Block() const;  // ends the conversation and ignores the other player

    Event<> OnChanged;
private:
    static bool IsFirst(const ConversationPlayInfo& player);
    void ParseData(Text data);
    void ResponseOnMessage(Text data, int index, int total);
    void ResponseOnCount(int total, int unread, int64_t last);
    void ResponseOnRead(Text id, Text flag);
    void ResponseOnPlayer(Text record);
    void ResponseOnTranslation(Text id, Text field, Text source);
    PrivateMessage ReadMessage(Text data) const;
    PrivateMessage* Find(Text id);
    void ShowPlayers() const;
    void ShowLast();
    void SetLastTime(int64_t last);
    void SetUnread(int unread);
    void AddBounceBackMessage();
    void Answer(int state, Text more = {}) const;
    void Send(Text command) const;

    static const LineTable<PrivateConversation> LINES;
    ConversationPlayInfo mPlayerOne, mPlayerTwo;
    std::vector<PrivateMessage> mMessages;
    int mUnread = 0;
    int64_t mBegan = 0, mLastMessageTime = 0, mLastKnownTime = 0, mSentAfter = 0;
};

}  // namespace qd
