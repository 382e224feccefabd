#pragma once
#include "LocalServer/Social/Chat/ChatBook.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

class Chat;
class Community;
struct Player;

// What captains say while a player is there: something every few minutes, tales that go on from day to day, a word
// about what has just happened, and answers. What was said when, and what is about to be said, is kept with the player.
class Talker {
public:
    Talker(Community& community, Chat& chat) : mCommunity(community), mChat(chat) {}
    using Fill = std::map<std::string, std::string, std::less<>>;

    void Arrive(Player& player, int64_t now);
    // Somebody says something about it after some minutes, if it isn't too soon for that again.
    void React(Player& player, std::string_view occasion, std::string_view channel = "alliance",
        std::pair<float, float> minutes = {0.1f, 0.6f}, Fill fill = {});
    // that line, as soon as nobody else speaks
    void Tell(Player& player, std::string_view channel, const Person& who, std::string_view line);
    void Answer(Player& player, std::string_view channel, std::string_view text, int64_t now);
    // Who was written to answers in private; empty: they have nothing to say.
    std::string AnswerLetter(Player& player, const Person& person, std::string_view text, int64_t now);
    // Says what is due, and answers with the date of what comes next.
    int64_t Follow(Player& player, int64_t now);
    const ChatBook& Book();
    static uint32_t KeyOf(std::string_view line);
private:
    struct Moment;  // the player, the date, and chance
    bool IsFresh(const Player& player, std::string_view line, int64_t now, double days);
    bool May(const Player& player, int64_t now, int lines);
    std::vector<const Person*> There(const Player& player, std::string_view channel, int64_t now) const;
    std::string_view VoiceOf(const Person& person);
    bool HasHappened(const Player& player, std::string_view what);  // "war won", or "told tower"
    int64_t Plan(
        Moment& moment, int64_t at, std::string_view channel, const Person& who, std::string_view line, Fill fill);
    bool Speak(Moment& moment, const ChatReaction& about);
    bool CanTalk(const Moment& moment, const auto& row, const std::vector<std::string>& say, int hours);
    bool TalkAmongThemselves(Moment& moment);
    void Chatter(Moment& moment);
    void NoteEvents(Player& player, int64_t now);
    void NoteWar(Player& player, int64_t now);
    void NoteVote(Player& player, int64_t now);
    void ForgetPlans(ChatRecord& record);
    std::string AnswerOf(Moment& moment, const ChatBook::Intent& intent, const Person& who, const Person* about,
        bool isAboutThere = true);

    Community& mCommunity;
    Chat& mChat;
    ChatBook mBook;
};

}  // namespace qd::server
