#pragma once
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

struct Profile;
struct ComputerPlayer;

// Private letters between two people. Their texts are sent as Base64, since they may contain characters that separate
// values in a line.
class Conversations : public SocialService {
public:
    enum State { PENDING = 0, ACCEPTED = 1, DELETED = -1, IGNORED = -2, FULL = -3 };

    explicit Conversations(Community& community) : SocialService(community, {"conv"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    const char* HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& words) override;
    void Rename(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    enum ReadState { UNREAD = 0, READ = 1 };
    // Sends a letter from a computer player to a player, or from a player to anybody. Returns false if it can't be
    // delivered.
    bool Send(int from, int to, std::string_view text, std::string_view language = "en", ReadState state = UNREAD);
    void Hide(Player& player, int other);    // call this when the player begins to ignore the other person
    void Resume(Player& player, int other);  // call this when the player stops ignoring the other person
private:
    friend struct ConversationVerbs;
    Conversation* Find(int one, int other);
    void TellAll(Player& player);
    void TellInfo(const Player& player, const Conversation& conversation);
    void TellCount(const Player& player, const Conversation& conversation);
    void TellLetters(const Player& player, const Conversation& conversation);
    void TellBoth(const Conversation& conversation, void (Conversations::*tell)(const Player&, const Conversation&));
    std::string ParticipantText(const Conversation& conversation, int id, const Player& viewer) const;
    void Answer(Player& player, const ComputerPlayer& person, std::string_view text);
    bool MayWrite(const Player& player);

    std::map<int, std::vector<int64_t>> mLetterDates;  // for each player, the dates of the last letters
};

}  // namespace qd::server
