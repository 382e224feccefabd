#pragma once
#include <algorithm>
#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <vector>

// The records that are saved for players, and for what happens between players and captains. Each has its list of
// fields (see `Record.h`). Dates are in milliseconds.
namespace qd::server {

// ---- Store and gifts ----

// What a player has bought. `Had` counts goods that are limited to a number each week: "scrap.plates 3" is for the
// fourth week.
struct ShopRecord {
    std::map<std::string, int> Had;
    std::vector<std::string> Paid;  // paid orders whose goods the player has got
    std::string Listed;             // the market's category that the player has last seen, and in which week
    int ListedWeek = 0;
    std::string Shown;  // the last offer that has opened by itself
    int ShownDay = 0;   // the last day on which any offer has opened by itself, including offers for coins
    // The number of the last visit to the store, and how many times the player has bought coins.
    int Session = 0, Visits = 0;
    // The end of the hours without raids that the player has bought, and the date at which the next raid would have
    // come without them; both in milliseconds.
    int64_t NoRaidsUntil = 0, RaidBefore = 0;
    int64_t ShipBought = 0;  // the beginning of the last sale in which the player has bought a ship
    void Fields(auto& use) {
        use("had", Had), use("paid", Paid), use("listed", Listed), use("listedWeek", ListedWeek), use("shown", Shown),
            use("session", Session), use("visits", Visits);
        use("shownDay", ShownDay);
        use("restUntil", NoRaidsUntil), use("raidBefore", RaidBefore);
        use("shipBought", ShipBought);
    }
};

struct GiftRecord {
    int Taken = 0;                     // how many gifts of the first visits the player has taken
    int64_t NextAt = 0, ParcelAt = 0;  // when the next gift is ready, and when the last parcel came
    bool HasParcel = false;
    void Fields(auto& use) {
        use("taken", Taken), use("nextAt", NextAt), use("parcelAt", ParcelAt), use("hasParcel", HasParcel);
    }
};

// ---- Chat ----

struct PlannedLine {  // a line that a captain is about to say
    int64_t At = 0;
    std::string Channel = {};  // "planet", "sector" or "alliance"
    int Who = 0;
    std::string Text = {}, Tale = {};
    int IsAnswer = 0;  // 1: it answers the player, so it is sent even during a battle
    void Fields(auto& use) {
        use("at", At), use("in", Channel), use("who", Who), use("text", Text), use("tale", Tale);
        use("answer", IsAnswer);
    }
};

struct ChatReaction {  // a captain is to comment on an occasion at that date
    int64_t At = 0;
    std::string Occasion = {}, Channel = {};
    std::map<std::string, std::string, std::less<>> Fill = {};
    void Fields(auto& use) { use("at", At), use("about", Occasion), use("in", Channel), use("fill", Fill); }
};

struct ChatRecord {
    std::string Language = "en";
    std::vector<std::string> Ignored;  // in the form that clients use: "2001:Ilse_Varga:0"
    std::map<uint32_t, int64_t> Said;  // when a line was said last, by its key
    // `Occasions`: when captains last spoke of each occasion. `Events`: mostly the date of the last event of each kind
    // that captains have spoken of.
    std::map<std::string, int64_t> Occasions, Events;
    std::map<std::string, int> Tales;  // how many parts of each have been told
    int TalesDay = 0;
    std::vector<std::string> TalesToday;
    std::vector<PlannedLine> Planned;
    std::vector<ChatReaction> Reactions;
    std::vector<int64_t> Heard;               // when the lines of the last hour were said
    std::map<std::string, int64_t> Answered;  // the player's questions that were answered lately, and when
    // Date of the next line; date until which a captain speaks; date of the last letter that captains didn't
    // understand.
    int64_t Next = 0, Busy = 0, LastLost = 0;
    void Fields(auto& use) {
        use("language", Language), use("ignored", Ignored), use("said", Said), use("occasions", Occasions);
        use("events", Events), use("tales", Tales), use("talesDay", TalesDay), use("talesToday", TalesToday);
        use("planned", Planned), use("reactions", Reactions), use("heard", Heard), use("answered", Answered);
        use("next", Next), use("busy", Busy), use("lastLost", LastLost);
    }
};

// ---- Alliances ----

// A request for help with a building's work: who has helped, and when the next captain will.
struct HelpRequest {
    int Id = 0;  // 0: no help was requested
    int64_t Next = 0;
    std::vector<int> Helpers = {};
    bool operator==(const HelpRequest&) const = default;
    void Fields(auto& use) { use("id", Id), use("next", Next), use("helpers", Helpers); }
};

struct CaptainsWork {  // work with which a captain wants a player's help
    int Id = 0, Owner = 0;
    std::string Work = {}, Module = {};
    int64_t Until = 0;
    void Fields(auto& use) {
        use("id", Id), use("owner", Owner), use("work", Work), use("module", Module), use("until", Until);
    }
};

struct JoinRequest {
    int Who = 0;
    int64_t Date = 0, Answer = 0;  // `Answer`: the date at which captains will answer
    int By = 0;                    // the member who has proposed this person; 0: they have asked themselves
    void Fields(auto& use) { use("who", Who), use("date", Date), use("answer", Answer), use.Rare("by", By); }
};

struct AllianceEvent {  // an entry of its feed: "STORED,|,OBJECT,CODE,VALUES"
    int64_t Date = 0;
    std::string Line = {};
    void Fields(auto& use) { use("date", Date), use("line", Line); }
};

struct AllianceRecord {
    int Id = 0;
    std::string Name = {}, Tag = {}, Language = "en_US", Description = {}, Announce = {}, Notices = {};
    int IsPublic = 1;
    int64_t NoticesTime = 0, LastVote = 0;
    std::map<int, int> Ranks = {};    // by person. 0: the leader, 1: an officer; plain members aren't listed
    std::vector<int> Captains = {};   // members who can lead the fleets of others
    std::map<int, int> Stances = {};  // by the ID of the other alliance
    std::map<int, int> Votes = {};    // votes on the leader. 0: stays, 1: goes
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
    int64_t Answer = 0;  // the date at which the captain who was asked will answer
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

struct Conversation {  // between two people, of whom `First` has the lower id
    int First = 0, Second = 0;
    int FirstState = 1, SecondState = 1;
    int64_t Date = 0;
    std::vector<Letter> Letters = {};  // in the order of their ids
    // The last letter that each of them has deleted; the other person may still have it.
    int64_t FirstGone = 0, SecondGone = 0;
    void Fields(auto& use) {
        use("first", First), use("second", Second), use("firstState", FirstState), use("secondState", SecondState);
        use("date", Date), use("letters", Letters), use.Rare("firstGone", FirstGone),
            use.Rare("secondGone", SecondGone);
    }
    std::span<const Letter> LettersFor(int reader) const {  // leaves out letters that the reader has deleted
        const int64_t gone = First == reader ? FirstGone : SecondGone;
        return {std::ranges::upper_bound(Letters, gone, {}, &Letter::Id), Letters.end()};
    }
};

struct PlannedLetter {  // a captain's answer that will be sent later
    int64_t At = 0;
    int From = 0;
    std::string Text = {};
    void Fields(auto& use) { use("at", At), use("from", From), use("text", Text); }
};

// ---- Players, and what they share ----

// What is saved for one player besides the base. Both are saved together, so that a gift is never saved without the
// note that it was given.
struct SocialRecord {
    int64_t Since = 0, LastSeen = 0;  // the player's first visit, and the end of the last one
    int Visits = 0;
    int Medals = 0;
    int Alliance = 0, HelpsGiven = 0;  // `HelpsGiven`: how often they have helped
    int64_t Joined = 0, NextWork = 0;
    int WorksVisit = 0;                      // the visit in which captains last began to ask for help
    std::vector<CaptainsWork> Works;         // the captains' work with which the player can help
    std::map<std::string, int64_t> Reached;  // what has happened to the player, and when: see Story.h
    std::map<uint32_t, int64_t> Letters;     // which of the captains' letters the player got, and when
    std::vector<int64_t> LastLetters;        // when the letters of the last hour came
    std::vector<PlannedLetter> Answers;
    // For events, by "war DATE": the alliance for which the player took part, and the points that they brought. For
    // deeds, by day: how often each has counted.
    std::map<std::string, int> Sides, Brought, CountedByDay;
    // By day: how many medals the player had after it, for the last days on which that has changed.
    std::map<int, int> MedalsOn;
    int BestPlaceTold = 99;          // the player's best place in the ranking by medals that captains have mentioned
    std::vector<int> Friends, Foes;  // the player's own lists
    ChatRecord Chat;
    ShopRecord Shop;
    GiftRecord Gifts;
    int64_t MovedAt = 0;  // when the player last moved the base
    void Fields(auto& use) {
        use("since", Since), use("lastSeen", LastSeen), use("visits", Visits), use("medals", Medals);
        use("alliance", Alliance), use("hands", HelpsGiven), use("joined", Joined), use("nextWork", NextWork);
        use("worksVisit", WorksVisit), use("works", Works), use("reached", Reached), use("letters", Letters);
        use("lastLetters", LastLetters);
        use("answers", Answers), use("sides", Sides), use("brought", Brought), use("countedByDay", CountedByDay);
        use("medalsOn", MedalsOn), use("bestPlaceTold", BestPlaceTold), use("friends", Friends), use("foes", Foes);
        use("chat", Chat);
        use("shop", Shop), use("gifts", Gifts), use("movedAt", MovedAt);
    }
};

// The record that all players share.
struct CommunityRecord {
    int64_t Begin = 0;       // midnight of the calendar's first day
    int64_t MovesUntil = 0;  // captains' moves between alliances are done up to this date
    int NextId = 1'000'000;  // the next ID for what alliances list besides their members, such as requests for help
    int NewsRead = 0;        // how many of the community page's news were read
    std::vector<std::string> SignedIn;  // providers' pages on which somebody has signed in
    std::map<int, int> Members;         // captains who have changed their alliance, with the new one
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
