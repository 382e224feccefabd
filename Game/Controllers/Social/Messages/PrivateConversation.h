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

// What somebody wrote, made safe to show.
struct PrivateMessage {
    enum class From { PLAYER, OTHER, GAME };
    std::string Id, Body, Translation = {}, SourceLang = {};
    int64_t ReceivedTime = 0;  // milliseconds since 1970
    From Sender = From::OTHER;
    bool IsRead = true;
    bool IsCountedAsRead = true;  // whether the service counts it as read, which it does a little later

    bool HasTranslation() const;  // there is one, and the player wants to see it
    const std::string& Shown() const { return HasTranslation() ? Translation : Body; }
};

// The private messages of the player and somebody else. Dialogs read at its node who that is ("playerId", "name"),
// "standing" ("open", "asks" for who writes for the first time, "over" for who can't be reached), "unread", how long
// ago the last message came ("msgTimer") and what it said ("lastText"). The messages are here, the oldest first.
class PrivateConversation : public ObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    // What the service says of it, by its first word: "message,DATA,1,5". Throws `BadLine`. A conversation that the
    // player has left ends.
    bool Dispatch(Tokens line) override;

    const ConversationPlayInfo& FirstPlayer() const { return IsFirst(mPlayerOne) ? mPlayerOne : mPlayerTwo; }
    const ConversationPlayInfo& OtherPlayer() const { return IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne; }
    bool IsPending() const { return FirstPlayer().State == ConversationPlayInfo::PENDING; }
    const std::vector<PrivateMessage>& Messages() const { return mMessages; }
    int UnreadMessages() const { return mUnread; }
    bool KnowsLast() const { return mLastKnownTime >= mLastMessageTime; }  // "lastText" is the latest message
    void UpdateTime() const;

    void Subscribe() const;  // asks for all messages, also for those to come
    void Unsubscribe();      // stops that, and removes the messages
    void SetMessagesAsRead();
    void NoteSending() { mSentAfter = mLastMessageTime; }  // older messages of the player may still come
    void Accept() const;
    void Delete() const;
    void Block() const;  // ends the conversation, and ignores the other player

    Event<> OnChanged;  // the messages have changed, or one of the players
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
