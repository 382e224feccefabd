#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

// Records that are saved for human players, and for what happens between them and computer players. Each record lists
// its fields, see `Record.h`. Dates are in milliseconds.
namespace qd::server {

// ---- Store and gifts ----

// What a player has bought. `Had` counts goods of which each player can buy only a few in a period, usually a week. Its
// keys consist of the name of the goods and the number of the period.
struct ShopRecord {
    std::map<std::string, int> Had;
    std::vector<std::string> Paid;  // paid orders whose goods the player has received
    std::string Listed;             // the category of the market that the player saw last
    int ListedWeek = 0;
    std::string Shown;  // the last offer of the market that has opened by itself
    int ShownDay = 0;   // the last day on which an offer has opened by itself, in the market or in the coin store
    // `StoreVisits`: how often the player has opened the store. `CoinPurchases`: how often they have bought coins
    // there.
    int StoreVisits = 0, CoinPurchases = 0;
    // `NoRaidsUntil`: the end of the truce that the player has bought. `RaidBefore`: the date that the next raid had
    // before the truce.
    int64_t NoRaidsUntil = 0, RaidBefore = 0;
    int64_t ShipBought = 0;  // the beginning of the last sale of ships in which the player has bought one
    void Fields(auto& use) {
        use("had", Had), use("paid", Paid), use("listed", Listed), use("listedWeek", ListedWeek), use("shown", Shown),
            use("session", StoreVisits), use("visits", CoinPurchases);
        use("shownDay", ShownDay);
        use("restUntil", NoRaidsUntil), use("raidBefore", RaidBefore);
        use("shipBought", ShipBought);
    }
};

struct GiftProgress {
    int Taken = 0;                     // how many of the gifts for new players were claimed
    int64_t NextAt = 0, ParcelAt = 0;  // when the next gift is ready, and when the last parcel came
    bool HasParcel = false;
    void Fields(auto& use) {
        use("taken", Taken), use("nextAt", NextAt), use("parcelAt", ParcelAt), use("hasParcel", HasParcel);
    }
};

// ---- Chat ----

struct PlannedLine {  // a line that a computer player will say soon
    int64_t At = 0;
    std::string Channel = {};  // "planet", "sector" or "alliance"
    int Who = 0;
    std::string Text = {}, Tale = {};
    int IsAnswer = 0;  // 1: the line answers the player, so it is sent even during a battle
    void Fields(auto& use) {
        use("at", At), use("in", Channel), use("who", Who), use("text", Text), use("tale", Tale);
        use("answer", IsAnswer);
    }
};

struct ChatReaction {  // what a computer player will comment on, and when
    int64_t At = 0;
    std::string Occasion = {}, Channel = {};
    std::map<std::string, std::string, std::less<>> Fill = {};
    void Fields(auto& use) { use("at", At), use("about", Occasion), use("in", Channel), use("fill", Fill); }
};

struct ChatRecord {
    std::string Language = "en";
    // People whom the player ignores, each as a text from `Chat::PlayerText`.
    std::vector<std::string> Ignored;
    std::map<uint32_t, int64_t> Said;  // when each line was last said; the keys are computed from the lines
    // `Occasions`: when computer players last spoke of each kind of occasion. `Events`: for each kind of event, which
    // one they spoke of last.
    std::map<std::string, int64_t> Occasions, Events;
    std::map<std::string, int> Tales;
    int TalesDay = 0;
    std::vector<std::string> TalesToday;
    std::vector<PlannedLine> Planned;
    std::vector<ChatReaction> Reactions;
    // when computer players spoke in the last hour, since the number of their lines is limited
    std::vector<int64_t> Heard;
    // Questions of the player that computer players have answered a short while ago, with the dates.
    std::map<std::string, int64_t> Answered;
    // `Next`: when a computer player will speak without an occasion. `Busy`: until then, no other computer player
    // speaks. `LastLost`: when a computer player last wrote that they hadn't understood the player's letter.
    int64_t Next = 0, Busy = 0, LastLost = 0;
    void Fields(auto& use) {
        use("language", Language), use("ignored", Ignored), use("said", Said), use("occasions", Occasions);
        use("events", Events), use("tales", Tales), use("talesDay", TalesDay), use("talesToday", TalesToday);
        use("planned", Planned), use("reactions", Reactions), use("heard", Heard), use("answered", Answered);
        use("next", Next), use("busy", Busy), use("lastLost", LastLost);
    }
};

// ---- Alliances ----

// A request for help with work: who has helped, and when the next computer player will help.
struct HelpRequest {
    int Id = 0;  // 0: the player hasn't asked for help
    int64_t Next = 0;
    std::vector<int> Helpers = {};
    bool operator==(const HelpRequest&) const = default;
    void Fields(auto& use) { use("id", Id), use("next", Next), use("helpers", Helpers); }
};

struct WorkNeedingHelp {  // work for which a computer player asks the player for help
    int Id = 0, Owner = 0;
    std::string Work = {}, Module = {};
    int64_t Until = 0;
    void Fields(auto& use) {
        use("id", Id), use("owner", Owner), use("work", Work), use("module", Module), use("until", Until);
    }
};

struct JoinRequest {
    int Who = 0;
    int64_t Date = 0, Answer = 0;  // `Answer`: when computer players will answer the request
    int By = 0;                    // the member who has proposed this person; 0: the person has asked to join
    void Fields(auto& use) { use("who", Who), use("date", Date), use("answer", Answer), use.NonDefault("by", By); }
};

struct AllianceEvent {  // an entry in the news feed of an alliance; `Line` has the form in which clients get it
    int64_t Date = 0;
    std::string Line = {};
    void Fields(auto& use) { use("date", Date), use("line", Line); }
};

struct AllianceRecord {
    int Id = 0;
    std::string Name = {}, Tag = {}, Language = "en_US", Description = {}, Announce = {}, Notices = {};
    int IsPublic = 1;
    int64_t NoticesTime = 0, LastVote = 0;
    // For each person with a rank: 0 is the leader, 1 an officer; ordinary members aren't in this list.
    std::map<int, int> Ranks = {};
    std::vector<int> Captains = {};   // members with the title "captain", who can lead the fleets of others
    std::map<int, int> Stances = {};  // for the ID of each other alliance, how this one regards it
    std::map<int, int> Votes = {};    // votes on the leader; 0: stays, 1: goes
    std::vector<JoinRequest> Requests = {};
    std::map<int, int64_t> Refused = {};  // computer players who were declined or removed, with the dates
    std::map<int, int64_t> Invited = {};  // computer players who were invited, with the dates of their answers
    std::vector<AllianceEvent> Feed = {};
    void Fields(auto& use) {
        use("id", Id), use("name", Name), use("tag", Tag), use("language", Language), use("description", Description);
        use("announce", Announce), use("notices", Notices), use("public", IsPublic), use("noticesTime", NoticesTime);
        use("lastVote", LastVote), use("ranks", Ranks), use("captains", Captains), use("stances", Stances);
        use("votes", Votes), use("requests", Requests), use("refused", Refused), use("feed", Feed);
        use.NonDefault("invited", Invited);
    }
};

// ---- Friends and letters ----

struct Friendship {
    int Asker = 0, Asked = 0;
    int AskerState = 1, AskedState = 0;
    int64_t Date = 0, Accepted = 0;
    int64_t Answer = 0;
    void Fields(auto& use) {
        use("asker", Asker), use("asked", Asked), use("askerState", AskerState), use("askedState", AskedState);
        use("date", Date), use("accepted", Accepted), use("answer", Answer);
    }
};

struct Letter {
    int64_t Id = 0, Date = 0;
    int From = 0, IsRead = 0;
    std::string Text = {}, Language = "en";
    void Fields(auto& use) {
        use("id", Id), use("date", Date), use("from", From), use("read", IsRead), use("text", Text);
        use("language", Language);
    }
};

struct Conversation {  // a conversation between two people; `First` is the one with the lower ID
    int First = 0, Second = 0;
    int FirstState = 1, SecondState = 1;
    int64_t Date = 0;
    std::vector<Letter> Letters = {};  // in the order of their IDs
    // The last letter that each person has deleted. The other person may still have it.
    int64_t FirstGone = 0, SecondGone = 0;
    void Fields(auto& use) {
        use("first", First), use("second", Second), use("firstState", FirstState), use("secondState", SecondState);
        use("date", Date), use("letters", Letters), use.NonDefault("firstGone", FirstGone),
            use.NonDefault("secondGone", SecondGone);
    }
    std::span<const Letter> LettersFor(int reader) const {  // leaves out letters that the reader has deleted
        const int64_t gone = First == reader ? FirstGone : SecondGone;
        return {std::ranges::upper_bound(Letters, gone, {}, &Letter::Id), Letters.end()};
    }
};

struct PlannedLetter {  // the answer of a computer player, which will be sent later
    int64_t At = 0;
    int From = 0;
    std::string Text = {};
    void Fields(auto& use) { use("at", At), use("from", From), use("text", Text); }
};

// ---- Players, and what they share ----

// What is saved for a player in addition to the base, and always together with it. Otherwise, a gift could be given
// twice.
struct SocialRecord {
    int64_t Since = 0, LastSeen = 0;  // the player's first visit, and the end of the last one
    int Visits = 0;
    int Medals = 0;
    int Alliance = 0, HelpsGiven = 0;
    int64_t Joined = 0, NextWork = 0;
    int WorksVisit = 0;  // the number of the last visit in which computer players asked the player for help
    std::vector<WorkNeedingHelp> Works;         // work of computer players with which the player can help
    std::map<std::string, int64_t> StoryDates;  // what has happened to the player, with the dates; see Story.h
    std::map<uint32_t, int64_t> Letters;        // which letters of computer players the player has got, with the dates
    std::vector<int64_t> LastLetters;           // the dates of the letters in the last hour
    std::vector<PlannedLetter> Answers;
    // `Sides`: for each event, such as a war, the alliance for which the player fought. `Brought`: for each event, the
    // player's points. `CountedByDay`: how often the player got points for the same action on a day, since only the
    // first few times count.
    std::map<std::string, int> Sides, Brought, CountedByDay;
    // How many medals the player had at the end of a day, for the last days on which the number changed.
    std::map<int, int> MedalsOn;
    int BestPlaceTold = 99;  // the player's best place in the ranking that computer players have mentioned
    std::vector<int> Friends, Foes;
    ChatRecord Chat;
    ShopRecord Shop;
    GiftProgress WelcomeGifts;
    int64_t MovedAt = 0;
    void Fields(auto& use) {
        use("since", Since), use("lastSeen", LastSeen), use("visits", Visits), use("medals", Medals);
        use("alliance", Alliance), use("hands", HelpsGiven), use("joined", Joined), use("nextWork", NextWork);
        use("worksVisit", WorksVisit), use("works", Works), use("reached", StoryDates), use("letters", Letters);
        use("lastLetters", LastLetters);
        use("answers", Answers), use("sides", Sides), use("brought", Brought), use("countedByDay", CountedByDay);
        use("medalsOn", MedalsOn), use("bestPlaceTold", BestPlaceTold), use("friends", Friends), use("foes", Foes);
        use("chat", Chat);
        use("shop", Shop), use("gifts", WelcomeGifts), use("movedAt", MovedAt);
    }
};

struct CommunityRecord {
    int64_t Begin = 0;  // midnight at the start of the calendar's first day
    // up to this date, all planned moves of computer players to other alliances have been made
    int64_t MovesUntil = 0;
    int NextId = 1'000'000;             // the next ID for an object of an alliance, such as a request for help
    int NewsRead = 0;                   // how many news of the community page the player has read
    std::vector<std::string> SignedIn;  // sign-in services whose pages remember the player, as if by a cookie
    std::map<int, int> Members;         // computer players who have changed their alliance, with the new one
    std::vector<AllianceRecord> Alliances;
    std::vector<Friendship> Friendships;
    std::vector<Conversation> Conversations;
    void Fields(auto& use) {
        use("begin", Begin), use("movesUntil", MovesUntil), use("nextId", NextId), use("members", Members);
        use("newsRead", NewsRead), use("signedIn", SignedIn);
        use("alliances", Alliances), use("friendships", Friendships), use("conversations", Conversations);
    }
};

}  // namespace qd::server
