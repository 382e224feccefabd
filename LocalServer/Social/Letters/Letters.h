#pragma once
#include "LocalServer/Social/Calendar.h"
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

struct Person;

// Letters that captains write unasked, and the first things that happen to a new player: a line in chat, an invitation,
// a request to be friends. Each comes once, at its time or after what it is about: see
// `LocalServer/Community/Letters.json`.
class Letters : public SocialService {
public:
    explicit Letters(Community& community) : SocialService(community, {}) {}
    void Arrive(Player& player) override;
    int64_t Follow(int64_t now) override;
    void Note(Player& player, const Deed& deed) override;
private:
    struct Row {  // a letter, or one of the first things
        std::string When, What, From, Text;
        std::string In;    // the channel; of a letter the alliance whose members get it, "own": one that players lead
        std::string Also;  // has to have happened, too
        std::string Unless, Reaches;  // not once that has happened; what happens by sending it
        int Day = 0;                  // the player's; with `Hours` the month's, from which it is valid so long
        double Hour = 0, Hours = 0, After = 0, Again = 0;
        int IsApart = 0;   // not if the writer is in the player's alliance
        std::string Told;  // the lesson in which it is read to the player first
        void Fields(auto& use) {
            use("when", When), use("what", What), use("from", From), use("text", Text), use("in", In);
            use("day", Day), use("hour", Hour), use("hours", Hours), use("after", After), use("again", Again);
            use("unless", Unless), use("reaches", Reaches), use("apart", IsApart);
            use("told", Told), use("also", Also);
        }
    };
    void Load();
    void Reach(Player& player, const std::string& what, int64_t now);
    void FollowReached(Player& player, int64_t now);
    int DayInRing(const Player& player, const Row& row) const;
    bool IsFor(const Player& player, const Row& row) const;  // by their alliance
    bool IsTold(const Row& row) const;
    bool IsUnheard(const Player& player, const Row& row) const;  // its lesson is still to come
    void TellNoMore(Player& player, const Row& row);             // ends its lesson, as the letter is there
    EventTime TimeOf(const Player& player, const Row& row, int64_t now) const;  // in which it can come
    void DoFirst(Player& player, const Row& row, const Person& from);
    void FollowFirsts(Player& player, int64_t now);
    void FollowLetters(Player& player, int64_t now);

    std::vector<Row> mFirsts, mLetters;
    int mAnHour = 2;
};

}  // namespace qd::server
