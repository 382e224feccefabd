#pragma once
#include "LocalServer/Social/Calendar.h"
#include "LocalServer/Social/SocialService.h"
#include "LocalServer/World/Records.h"

namespace qd::server {

struct ComputerPlayer;

// What computer players do by themselves for a new player, such as sending letters, invitations and friend requests.
// Each of these things happens at a fixed time or after a certain event. `LocalServer/Community/Letters.json` lists
// them.
class MessagesToNewPlayers : public SocialService {
public:
    explicit MessagesToNewPlayers(Community& community) : SocialService(community, {}) {}
    void OnConnected(Player& player) override;
    int64_t RunDueWork(int64_t now) override;
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
private:
    struct Row {
        std::string When, What, From, Text;
        // For a line in the chat, this is the channel. For a letter, it is the tag of an alliance, and only members get
        // the letter. "own" stands for all alliances that a player leads.
        std::string In;
        std::string Also;  // a second event that must have happened before
        // `Unless`: nothing is sent after this event. `Reaches`: the event that counts as reached once this was sent.
        std::string Unless, Reaches;
        // `Day` counts from the player's first day. If `Hours` is set, `Day` is a day of the month, and the letter can
        // be sent for this many hours from then on.
        int Day = 0;
        double Hour = 0, Hours = 0, After = 0, Again = 0;
        int IsApart = 0;  // if 1, the letter isn't sent to members of the writer's own alliance
        // the lesson that explains the same things as the letter; the letter waits some minutes for this lesson
        std::string Lesson;
        void Fields(auto& use) {
            use("when", When), use("what", What), use("from", From), use("text", Text), use("in", In);
            use("day", Day), use("hour", Hour), use("hours", Hours), use("after", After), use("again", Again);
            use("unless", Unless), use("reaches", Reaches), use("apart", IsApart);
            use("told", Lesson), use("also", Also);
        }
    };
    void Load();
    void NoteFirstTime(Player& player, const std::string& what, int64_t now);
    void NoteReachedEvents(Player& player, int64_t now);
    int CalendarDay(const Player& player, const Row& row) const;
    // whether the player's alliance fits `row.In` and `row.IsApart`
    bool IsFor(const Player& player, const Row& row) const;
    bool HasLesson(const Row& row) const;
    bool IsLessonPending(const Player& player, const Row& row) const;
    // Marks the lesson `row.Lesson` as done, since the letter has explained the same things.
    void MarkLessonDone(Player& player, const Row& row);
    EventTime TimeOf(const Player& player, const Row& row, int64_t now) const;
    void DoFirst(Player& player, const Row& row, const ComputerPlayer& from);
    void RunDueFirstEvents(Player& player, int64_t now);
    void SendDueLetter(Player& player, int64_t now);

    std::vector<Row> mFirsts, mLetters;
    int mAnHour = 2;
};

}  // namespace qd::server
