#pragma once
#include "LocalServer/Social/Chat/ChatTexts.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

class Chat;
class Community;
struct Player;

// Lets computer players write in the chat while a player is online. They say a line every few minutes, tell tales in
// daily parts, comment on what has just happened, and answer. The player's record contains the planned lines and the
// dates of earlier ones.
class CaptainChat {
public:
    CaptainChat(Community& community, Chat& chat) : mCommunity(community), mChat(chat) {}
    using Fill = std::map<std::string, std::string, std::less<>>;

    void OnConnected(Player& player, int64_t now);
    // Lets a computer player comment on an occasion after some minutes, unless computer players have spoken of it a
    // short while ago.
    void React(Player& player, std::string_view occasion, std::string_view channel = "alliance",
        std::pair<float, float> minutes = {0.1f, 0.6f}, Fill fill = {});
    // Lets this computer player say the line as soon as no other computer player speaks.
    void Tell(Player& player, std::string_view channel, const ComputerPlayer& who, std::string_view line);
    void Answer(Player& player, std::string_view channel, std::string_view text, int64_t now);
    // Returns a computer player's answer to a private letter. Empty: the computer player doesn't answer. `before`: the
    // text of the previous letter in the conversation.
    std::string AnswerLetter(
        Player& player, const ComputerPlayer& person, std::string_view text, int64_t now, std::string_view before = {});
    // Whether this is a call for help, which computer players answer even if they are offline.
    bool IsUrgent(std::string_view text);
    // Sends the lines that are due, and returns the date of the next ones.
    int64_t RunDueWork(Player& player, int64_t now);
    const ChatTexts& GetTexts();
    static uint32_t KeyOf(std::string_view line);
private:
    struct ChatContext;  // the player, the present date, and a random generator

    // ---- What may be said ----

    using Readers = std::vector<ChatRecord*>;
    // Whether none of these players has read the line in the last `days` days.
    static bool IsFresh(const Readers& readers, int64_t now, std::string_view line, double days);
    Readers ReadersOf(Player& player, std::string_view channel) const;
    bool MaySpeak(const ChatContext& context, int lines);
    std::vector<const ComputerPlayer*> CaptainsIn(const Player& player, std::string_view channel, int64_t now) const;
    std::string_view VoiceOf(const ComputerPlayer& person);
    // Returns when the event `what` last happened to the player. 0: never. For example, "told tower" is the event that
    // the tale "tower" has been told to its end.
    int64_t DateOf(const Player& player, std::string_view what);

    // ---- Saying something ----

    int64_t Plan(ChatContext& context, int64_t at, std::string_view channel, const ComputerPlayer& who,
        std::string_view line, Fill fill);
    bool Speak(ChatContext& context, const ChatReaction& about);
    bool Speak(ChatContext& context, const ChatReaction& about, double days);
    bool CanTalk(
        const ChatContext& context, const ChatTexts::Setting& setting, const std::vector<std::string>& say, int hours);
    void ShowEarlierLines(ChatContext& context);
    void PlanTalk(ChatContext& context, const ChatTexts::Setting& setting, const std::vector<std::string>& say,
        std::string_view tale = {});
    size_t NextPart(const ChatContext& context, const std::string& name, const ChatTexts::Tale& tale) const;
    bool TellTale(ChatContext& context);
    bool Talk(ChatContext& context, double days);
    void SpeakOfAnything(ChatContext& context);

    // ---- News ----

    void NoteEvents(Player& player, int64_t now);
    void NoteWar(Player& player, int64_t now);
    void NoteVote(Player& player, int64_t now);

    // ---- Answers ----

    // Fills in the placeholders of lines, and returns the lines for which all values are known.
    std::vector<std::string> KnownOf(const ChatContext& context, const Voiced& lines, std::string_view voice);
    std::vector<std::string> WordsFor(const ChatContext& context, const ChatTexts::Intent& intent,
        const ComputerPlayer& who, const ComputerPlayer* about, bool isAboutThere);
    std::string AnswerOf(ChatContext& context, const ChatTexts::Intent& intent, const ComputerPlayer& who,
        const ComputerPlayer* about, bool isAboutThere);

    Community& mCommunity;
    Chat& mChat;
    ChatTexts mTexts;
};

}  // namespace qd::server
