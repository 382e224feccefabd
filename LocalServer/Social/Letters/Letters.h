#pragma once
#include "LocalServer/Social/Calendar.h"
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

struct Person;

// Letters that captains write by themselves, and the first things that happen to a new player: a line in chat, an
// invitation, a friend request. Each comes once, at a fixed time or after the event that it is about: see
// `LocalServer/Community/Letters.json`.
class Letters : public SocialService {
public:
    explicit Letters(Community& community) : SocialService(community, {}) {}
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    void OnDeed(Player& player, const Deed& deed) override;
private:
    struct Row {  // a letter, or one of the first things that happen to a new player
        std::string When, What, From, Text;
        // The channel, or the alliance whose members get the letter; "own": an alliance that a player leads.
        std::string In;
        std::string Also;  // a second event that must have happened
        // An event that must not have happened, and the event that the letter itself counts as.
        std::string Unless, Reaches;
        // `Day` counts from the player's first day. With `Hours` it is a day of the month, and the letter can come for
        // so long from then on.
        int Day = 0;
        double Hour = 0, Hours = 0, After = 0, Again = 0;
        int IsApart = 0;   // not sent if the writer is in the player's alliance
        std::string Told;  // the lesson that says the same before the letter comes
        void Fields(auto& use) {
            use("when", When), use("what", What), use("from", From), use("text", Text), use("in", In);
            use("day", Day), use("hour", Hour), use("hours", Hours), use("after", After), use("again", Again);
            use("unless", Unless), use("reaches", Reaches), use("apart", IsApart);
            use("told", Told), use("also", Also);
        }
    };
    void Load();
    void Reach(Player& player, const std::string& what, int64_t now);
    void NoteReachedEvents(Player& player, int64_t now);
    int DayInRing(const Player& player, const Row& row) const;
    bool IsFor(const Player& player, const Row& row) const;  // whether the player's alliance fits
    bool IsTold(const Row& row) const;
    bool IsUnheard(const Player& player, const Row& row) const;  // whether the letter's lesson is still to come
    // Drops the letter's lesson, since the letter has come without it.
    void TellNoMore(Player& player, const Row& row);
    EventTime TimeOf(const Player& player, const Row& row, int64_t now) const;  // when the letter can be sent
    void DoFirst(Player& player, const Row& row, const Person& from);
    void RunDueFirstEvents(Player& player, int64_t now);
    void SendDueLetter(Player& player, int64_t now);

    std::vector<Row> mFirsts, mLetters;
    int mAnHour = 2;
};

}  // namespace qd::server
