#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

// What is saved of players, and of what happens between them and the captains, whom the server plays. Each record has
// its list of fields (see `Record.h`). Dates are in milliseconds.
namespace qd::server {

// ---- Store and gifts ----

// What a player has bought. `Had` counts things of which there are so many a week: "scrap.plates 3" is the fourth week.
struct ShopRecord {
    std::map<std::string, int> Had;
    std::vector<std::string> Paid;  // orders whose goods they have
    std::string Listed;             // the category that they look at, and the week of that list
    int ListedWeek = 0;
    std::string Shown;            // the offer that has opened by itself last
    int ShownDay = 0;             // the day on which one did, or a pack of coins
    int Session = 0, Visits = 0;  // how often they have bought coins
    // Quiet hours that are bought, and when raiders would have come else; dates in milliseconds.
    int64_t RestUntil = 0, RaidBefore = 0;
    int64_t ShipBought = 0;  // in the sale that began then
    void Fields(auto& use) {
        use("had", Had), use("paid", Paid), use("listed", Listed), use("listedWeek", ListedWeek), use("shown", Shown),
            use("session", Session), use("visits", Visits);
        use("shownDay", ShownDay);
        use("restUntil", RestUntil), use("raidBefore", RaidBefore);
        use("shipBought", ShipBought);
    }
};

struct GiftRecord {
    int Taken = 0;                     // gifts of the first visits
    int64_t NextAt = 0, ParcelAt = 0;  // dates in milliseconds
    bool HasParcel = false;
    void Fields(auto& use) {
        use("taken", Taken), use("nextAt", NextAt), use("parcelAt", ParcelAt), use("hasParcel", HasParcel);
    }
};

// ---- Chat ----

struct PlannedLine {  // that a captain is about to say
    int64_t At = 0;
    std::string Channel = {};  // "planet", "sector" or "alliance"
    int Who = 0;
    std::string Text = {}, Tale = {};
    int IsAnswer = 0;  // to the player, who hears it even in a battle
    void Fields(auto& use) {
        use("at", At), use("in", Channel), use("who", Who), use("text", Text), use("tale", Tale);
        use("answer", IsAnswer);
    }
};

struct ChatReaction {  // a captain comments on the occasion then
    int64_t At = 0;
    std::string Occasion = {}, Channel = {};
    std::map<std::string, std::string, std::less<>> Fill = {};
    void Fields(auto& use) { use("at", At), use("about", Occasion), use("in", Channel), use("fill", Fill); }
};

struct ChatRecord {
    std::string Language = "en";
    std::vector<std::string> Ignored;                  // as clients name them: "2001:Ilse_Varga:0"
    std::map<uint32_t, int64_t> Said;                  // when a line was said last, by its key
    std::map<std::string, int64_t> Occasions, Events;  // when something was spoken of last; for which date an event was
    std::map<std::string, int> Tales;                  // how many parts of each have been told
    int TalesDay = 0;
    std::vector<std::string> TalesToday;
    std::vector<PlannedLine> Planned;
    std::vector<ChatReaction> Reactions;
    std::vector<int64_t> Heard;                // dates of the last hour's lines
    std::map<std::string, int64_t> Answered;   // what was asked lately, and when
    int64_t Next = 0, Busy = 0, LastLost = 0;  // next chat; until when somebody speaks; last letter not understood
    void Fields(auto& use) {
        use("language", Language), use("ignored", Ignored), use("said", Said), use("occasions", Occasions);
        use("events", Events), use("tales", Tales), use("talesDay", TalesDay), use("talesToday", TalesToday);
        use("planned", Planned), use("reactions", Reactions), use("heard", Heard), use("answered", Answered);
        use("next", Next), use("busy", Busy), use("lastLost", LastLost);
    }
};

// ---- Alliances ----

// A request for help with what a building does: who has helped, and when the next captain does.
struct HelpRequest {
    int Id = 0;  // 0: nobody has asked
    int64_t Next = 0;
    std::vector<int> Helpers = {};
    bool operator==(const HelpRequest&) const = default;
    void Fields(auto& use) { use("id", Id), use("next", Next), use("helpers", Helpers); }
};

struct CaptainsWork {  // that a captain asks a player to help with
    int Id = 0, Owner = 0;
    std::string Work = {}, Module = {};
    int64_t Until = 0;
    void Fields(auto& use) {
        use("id", Id), use("owner", Owner), use("work", Work), use("module", Module), use("until", Until);
    }
};

struct JoinRequest {
    int Who = 0;
    int64_t Date = 0, Answer = 0;  // when captains answer
    int By = 0;                    // a member who has proposed them; 0: they have asked themselves
    void Fields(auto& use) { use("who", Who), use("date", Date), use("answer", Answer), use.Rare("by", By); }
};

struct AllianceEvent {  // for its feed: "STORED,|,OBJECT,CODE,VALUES"
    int64_t Date = 0;
    std::string Line = {};
    void Fields(auto& use) { use("date", Date), use("line", Line); }
};

struct AllianceRecord {
    int Id = 0;
    std::string Name = {}, Tag = {}, Language = "en_US", Description = {}, Announce = {}, Notices = {};
    int IsPublic = 1;
    int64_t NoticesTime = 0, LastVote = 0;
    std::map<int, int> Ranks = {};    // by person: 0 leads, 1 is an officer; members aren't in it
    std::vector<int> Captains = {};   // who may lead the others' fleets
    std::map<int, int> Stances = {};  // towards other alliances
    std::map<int, int> Votes = {};    // on its leader: 0 stays, 1 goes
    std::vector<JoinRequest> Requests = {};
    std::map<int, int64_t> Refused = {};  // captains who were declined or removed, and when
    std::vector<AllianceEvent> Feed = {};
    void Fields(auto& use) {
        use("id", Id), use("name", Name), use("tag", Tag), use("language", Language), use("description", Description);
        use("announce", Announce), use("notices", Notices), use("public", IsPublic), use("noticesTime", NoticesTime);
        use("lastVote", LastVote), use("ranks", Ranks), use("captains", Captains), use("stances", Stances);
        use("votes", Votes), use("requests", Requests), use("refused", Refused), use("feed", Feed);
    }
};

// ---- Friends and letters ----

struct Friendship {
    int Asker = 0, Asked = 0;
    int AskerState = 1, AskedState = 0;
    int64_t Date = 0, Accepted = 0;
    int64_t Answer = 0;  // when a captain answers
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

struct Conversation {  // of two people; the one with the lower number comes first
    int First = 0, Second = 0;
    int FirstState = 1, SecondState = 1;
    int64_t Date = 0;
    std::vector<Letter> Letters = {};       // in the order of their ids
    int64_t FirstGone = 0, SecondGone = 0;  // the last letter that one of them has deleted, and the other one has kept
    void Fields(auto& use) {
        use("first", First), use("second", Second), use("firstState", FirstState), use("secondState", SecondState);
        use("date", Date), use("letters", Letters), use.Rare("firstGone", FirstGone),
            use.Rare("secondGone", SecondGone);
    }
    std::span<const Letter> LettersFor(int reader) const {  // without those that they have deleted
        const int64_t gone = First == reader ? FirstGone : SecondGone;
        return {std::ranges::upper_bound(Letters, gone, {}, &Letter::Id), Letters.end()};
    }
};

struct PlannedLetter {  // the answer of a captain
    int64_t At = 0;
    int From = 0;
    std::string Text = {};
    void Fields(auto& use) { use("at", At), use("from", From), use("text", Text); }
};

// ---- All of it ----

// What is kept of one player. It is saved together with their base, so that no gift is there without the note that it
// was given.
struct SocialRecord {
    int64_t Since = 0, LastSeen = 0;  // when they came first and went last
    int Visits = 0;
    int Medals = 0;
    int Alliance = 0, Hands = 0;  // how often they have helped
    int64_t Joined = 0, NextWork = 0;
    int WorksVisit = 0;                      // the visit in which captains have last begun to ask for help
    std::vector<CaptainsWork> Works;         // that wait for their help
    std::map<std::string, int64_t> Reached;  // what has happened to them, and when: Story.h
    std::map<uint32_t, int64_t> Letters;     // which of the captains' letters they got, and when
    std::vector<int64_t> LastLetters;        // dates of the last hour's
    std::vector<PlannedLetter> Answers;
    // What they have brought to events, "war DATE", and for which alliance; and how often a deed counted on each day.
    std::map<std::string, int> Sides, Brought, CountedByDay;
    std::map<int, int> MedalsOn;     // by day, for the last days that have changed them
    int BestPlaceTold = 99;          // on the board
    std::vector<int> Friends, Foes;  // their own lists
    ChatRecord Chat;
    ShopRecord Shop;
    GiftRecord Gifts;
    int64_t MovedAt = 0;  // when they last moved their base
    void Fields(auto& use) {
        use("since", Since), use("lastSeen", LastSeen), use("visits", Visits), use("medals", Medals);
        use("alliance", Alliance), use("hands", Hands), use("joined", Joined), use("nextWork", NextWork);
        use("worksVisit", WorksVisit), use("works", Works), use("reached", Reached), use("letters", Letters);
        use("lastLetters", LastLetters);
        use("answers", Answers), use("sides", Sides), use("brought", Brought), use("countedByDay", CountedByDay);
        use("medalsOn", MedalsOn), use("bestPlaceTold", BestPlaceTold), use("friends", Friends), use("foes", Foes);
        use("chat", Chat);
        use("shop", Shop), use("gifts", Gifts), use("movedAt", MovedAt);
    }
};

// What all players share.
struct CommunityRecord {
    int64_t Begin = 0;                  // midnight of the first day
    int64_t MovesUntil = 0;             // the moves of captains between alliances are done until then
    int NextId = 1'000'000;             // of what an alliance shows besides its members
    int NewsRead = 0;                   // how many news of the community page
    std::vector<std::string> SignedIn;  // providers' pages on which somebody has signed in
    std::map<int, int> Members;         // captains who have changed their alliance, and where they are now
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
