#include "LocalServer/Base/Hunt.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "QDProto/Lines.h"
#include "Tests/LocalServer/Social/SocialTest.h"
#include <iostream>

namespace qd {
namespace {

using server::Calendar;
using server::ComputerPlayer;
using server::PlayerAction;

constexpr int WEEKS = 12;

// Something that a player is told: who says it, where, and what kind of text it is, such as "hello.morning", "tale
// tower" or "letter".
struct Hearing {
    int64_t Date = 0;
    const ComputerPlayer* Who = nullptr;
    std::string Channel = {}, Kind = {}, Text = {};
};

// Plays three months with computer players on the real server. All that the player reads and gets must be true at that
// hour, and there must still be something new in the last week. README.md explains the results.
class ThreeMonthsTest : public SocialTest {
protected:
    struct Life {
        int Alliance = 0;  // the alliance that the player asks to join; 0 for none
        int FirstDay = 1;  // a day of the server's calendar: the computer players may have been there for weeks
        bool Founds = false;
    };
    void Live(const Life& life) {
        constexpr int AWAY[] = {10, 11, 16, 17, 18, 19, 50, 51, 52, 53}, HOURS[] = {8, 13, 20};
        const char* wanted = std::getenv("DIARY");
        mIsPrinted = wanted != nullptr;
        const int64_t beginning = 20'000 + (wanted ? std::atoi(wanted) : 1);
        mClock.SetDate(beginning * Calendar::DAY + 8 * Calendar::HOUR);
        Start(true);
        Network::Run([&] { GetCommunity().SetDay(1, 8); });
        ReadLines();
        mFirstDay = life.FirstDay;
        for (int day = 1; day <= WEEKS * 7; ++day) {
            if (std::ranges::count(AWAY, day)) continue;
            for (const int hour : HOURS) {
                if (day % 4 == 0 && hour != HOURS[2]) continue;  // on some days, the player only comes in the evening
                PassUntil(life.FirstDay + day - 1, hour);
                Visit(life, day, hour);
            }
        }
        const double again = Share(WEEKS);
        if (mIsPrinted)
            for (int week = 1; week <= WEEKS; ++week)
                std::cout << fmt::format("Week {}: {:.0f} % was heard before\n", week, Share(week) * 100);
        EXPECT_LE(again, 0.25);
        EXPECT_LE(mOldAtTable, 0.25 * mAtTable) << "of what their own table says in the second month";
        EXPECT_GT(mLetters, 20);
        EXPECT_TRUE(!life.Founds || mOwnLetters >= 8) << mOwnLetters;
    }
private:
    int64_t Now() { return Clock::UnixMilliseconds(); }
    int Day(int64_t date) { return GetCommunity().GetCalendar().DayOf(date) - mFirstDay + 1; }
    void Print(std::string_view who, std::string_view text) {
        if (!mIsPrinted) return;
        const double hour = GetCommunity().GetCalendar().HourOf(Now());
        std::cout << fmt::format("{:2}  {:02}:{:02}  {:32}  {}\n", Day(Now()), static_cast<int>(hour),
            static_cast<int>(hour * 60) % 60, who, text);
    }

    // ---- The player's actions ----

    void Visit(const Life& life, int day, int hour) {
        constexpr int MINUTES = 40, BRIDGES[] = {2, 3, 4, 4, 5, 5, 5, 6};
        mPlayer = &Come("Ada");
        const bool hadParcel = std::exchange(mHasParcel, mPlayer->Social.WelcomeGifts.HasParcel);
        Print("", "---");
        if (!hadParcel && mHasParcel) CheckParcel();
        const int bridge = day == 1 ? 1 + (hour > 8) + (hour > 13)
                                    : BRIDGES[std::min<size_t>(day, std::size(BRIDGES)) - 1];
        SetBridge(*mPlayer, bridge);
        Network::Run([&] {
            server::BaseChange base(mPlayer->Base, mServer->GetDefinitions());
            base.Set(*mPlayer->Base.Find("PlayerInfo"), "playerLevel", 3 + day);
            server::UpdateHunt(base, mServer->GetPlan());  // as happens when a client connects
        });
        for (int minute = 0; minute < MINUTES; ++minute) {
            for (int i = 0; i < 2; ++i) Pass(30), Look();
            if (minute % 6 == 3) Do(*mPlayer, {.Captain = minute % 12 == 3 ? 2008 : 0, .IsBase = minute % 12 == 3});
            if (minute == 5 && hour == 20) Do(*mPlayer, {.Is = PlayerAction::Kind::RAID_WON});
            if (minute == 20 && hour == 13) Do(*mPlayer, {.Is = PlayerAction::Kind::RAID_LOST});
            if (minute == 12 && bridge >= 3 && !mPlayer->Social.Alliance) Join(life);
            if (minute % 7 == 6 && mPlayer->Social.Alliance) Order("alli base help 0 0"), Order("alli base help 0 0");
            if (minute == 25 && life.Founds && mPlayer->Social.Alliance) LetIn();
            // In the first month the player votes for the leader, in the second not at all, and in the third against
            // her.
            const int month = (day - 1) / 28;
            if (minute == 30 && hour == 20 && month != 1) Vote(month / 2);
        }
        Go(*mPlayer);
    }
    void Order(const std::string& line) { Hear(Say(*mPlayer, line)); }
    void Vote(int vote) {
        const server::AllianceRecord* own = Alliance(mPlayer->Social.Alliance);
        if (!own || !own->LastVote) return;
        Order(fmt::format("alli base vote {}", vote));
        mHasVoted = true;
    }
    void Join(const Life& life) {
        if (life.Founds) return Order("alli base create Tin Whistles|TIN|1|en_US|We whistle");
        const server::AllianceRecord* alliance = Alliance(life.Alliance);
        if (!alliance || std::ranges::count(alliance->Requests, mPlayer->Id, &server::JoinRequest::Who)) return;
        Order(fmt::format("alli base {} {}", alliance->IsPublic ? "join" : "ask", life.Alliance));
    }
    void LetIn() {
        const std::vector<server::JoinRequest> requests = Alliance(mPlayer->Social.Alliance)->Requests;
        for (const server::JoinRequest& request : requests) Order(fmt::format("alli base invite {}", request.Who));
    }
    server::AllianceRecord* Alliance(int id) { return GetCommunity().Get<server::Alliances>().Find(id); }

    // ---- What the player is told ----

    // Finds the kind of each text, by the text in the documents.
    void ReadLines() {
        const Json chat = GetCommunity().Read("Chat"), talks = GetCommunity().Read("Talks"),
                   letters = GetCommunity().Read("Letters");
        for (const auto& [occasion, voices] : chat.at("lines").items())
            for (const Json& lines : voices)
                for (const std::string line : lines) mKinds[line] = occasion;
        const auto add = [&](const Json& say, const std::string& kind) {
            for (const std::string line : say) mKinds[line] = kind;
        };
        for (const Json& talk : talks.at("talks")) add(talk.at("say"), "talk");
        for (const auto& [name, tale] : talks.at("tales").items())
            for (const Json& part : tale.at("parts")) add(part, "tale " + name);
        for (const char* list : {"letters", "members"})
            for (const Json& letter : letters.at(list)) mIsFor[letter.at("text")] = letter.value("in", "");
        for (const Json& first : letters.at("firsts"))
            if (first.contains("text")) mKinds[first.at("text")] = "first";
        CheckClaims(WriteJson(chat) + WriteJson(talks) + WriteJson(letters));
    }
    // Whether `text` is `written` with its placeholders filled in, such as "Ada! Good." for "[player]! Good.".
    static bool IsFilled(std::string_view written, std::string_view text) {
        for (bool isFirst = true;; isFirst = false) {
            const size_t open = written.find('['), close = written.find(']');
            const std::string_view part = written.substr(0, open);
            if (open == written.npos) return isFirst ? text == part : text.ends_with(part);
            const size_t at = text.find(part);
            if (at == text.npos || (isFirst && at != 0)) return false;
            text.remove_prefix(at + part.size());
            written.remove_prefix(close + 1);
        }
    }
    const std::pair<const std::string, std::string>* Written(const std::string& text) {
        if (const auto same = mKinds.find(text); same != mKinds.end()) return &*same;
        for (const auto& line : mKinds)
            if (line.first.find('[') != line.first.npos && IsFilled(line.first, text)) return &line;
        return nullptr;
    }

    void Look() {
        Hear(Told(*mPlayer));
        const int own = mPlayer->Social.Alliance;
        const int64_t vote = own ? Alliance(own)->LastVote : 0;
        if (vote && std::exchange(mVote, vote) != vote) mHasVoted = false;
        const int mina = GetCommunity().GetComputerPlayers().Find("Mina Sarr")->Id;
        mHasMetFelix |= own
            && GetCommunity().AllianceOf(GetCommunity().GetComputerPlayers().Find("Felix Rowe")->Id) == own;
        mHasMinaLed |= GetCommunity().Get<server::Alliances>().RankOf(*Alliance(11), mina) == server::Alliances::LEADER;
        for (const server::WorkNeedingHelp& work : mPlayer->Social.Works)
            if (mWorks.insert(work.Id).second)
                Check(
                    {Now(), GetCommunity().GetComputerPlayers().Find(work.Owner), "alliance", "help", "asks for help"});
        for (const auto& [who, vote] : own ? Alliance(own)->Votes : std::map<int, int>())
            if (who != mPlayer->Id)
                Check({Now(), GetCommunity().GetComputerPlayers().Find(who), "alliance", "ballot", "votes"});
    }
    void Hear(std::string_view told) {
        // by id, since a line in a foreign language comes a second time as a translation
        std::map<std::string, Hearing> lines;
        ForEachLine(told, [&](std::string_view line) {
            const size_t say = line.find(" say "), message = line.find(" message ");
            if (line.starts_with("chat client") && say != line.npos) {
                const std::vector<std::string_view> parts = Split(line.substr(say + 5), '@');
                const std::string_view map = line.substr(12, say - 12);
                std::string channel = map.ends_with("00") ? "sector" : "planet";
                if (map.starts_with("aln")) channel = "alliance";
                lines[std::string(parts[0])] = {Now(), WhoIs(parts[1]), channel, "", std::string(parts[5])};
            } else if (line.starts_with("conv client") && message != line.npos) {
                const std::vector<std::string_view> parts = Split(line.substr(message + 9), ';');
                std::string text;
                EXPECT_TRUE(FromBase64(parts[4], text));
                Check({Now(), WhoIs(parts[1]), "letter", "letter", text.substr(text.find(':') + 1)});
                ++mLetters;
            }
        });
        for (auto& [id, line] : lines) {
            if (!line.Who) continue;  // the player's own line
            // a line in a conversation between computer players
            const auto* written = Written(line.Who->Name + ": " + line.Text);
            if (!written) written = Written(line.Text);
            if (written) line.Kind = written->second;
            const int week = (Day(line.Date) - 1) / 7 + 1;
            const auto [heard, isNew] = mHeard.try_emplace(written ? written->first : line.Text, week);
            ++mLines[week], mAgain[week] += !isNew;
            if (line.Channel == "alliance" && week > 4 && week <= 8) ++mAtTable, mOldAtTable += !isNew;
            Check(line);
        }
    }
    void CheckParcel() {
        std::string text, problem;
        Json themes;
        ASSERT_TRUE(ReadFile("Content/definitions/themes.json", text, &problem) && ParseJson(text, themes, &problem));
        for (const Json& theme : themes.at("root").at("engagementTxt"))
            if (theme.at("type") == "ENG_TXT_BACK") text = theme.at("notifSecondLine");
        Print("A parcel", text);
        for (const ComputerPlayer& person : GetCommunity().GetComputerPlayers().All())
            EXPECT_TRUE(text.find(person.Name) == text.npos || !IsAway(person)) << text;
    }
    const ComputerPlayer* WhoIs(std::string_view text) {
        int id = 0;
        EXPECT_TRUE(FromText(text.substr(0, text.find(':')), id)) << text;
        return GetCommunity().GetComputerPlayers().Find(id);
    }
    double Share(int week) { return mAgain[week] / std::max(mLines[week], 1.0); }

    // ---- Checks whether a text is true ----

    bool IsOn(std::string_view event) { return GetCommunity().IsOn(event, *mPlayer, Now()); }
    bool IsAway(const ComputerPlayer& person) {
        return GetCommunity().GetComputerPlayers().IsAway(person, GetCommunity().GetCalendar(), Now());
    }
    bool IsAway(std::string_view name) { return IsAway(*GetCommunity().GetComputerPlayers().Find(name)); }
    bool IsIn(std::string_view name, std::string_view tag) {
        return GetCommunity().TagOf(GetCommunity().AllianceOf(GetCommunity().GetComputerPlayers().Find(name)->Id))
            == tag;
    }
    bool HasVoted() {
        const server::AllianceRecord* own = Alliance(mPlayer->Social.Alliance);
        return own && own->Votes.contains(mPlayer->Id);
    }
    bool IsBetween(double from, double to) {
        const double hour = GetCommunity().GetCalendar().HourOf(Now());
        return hour >= from && hour < to;
    }
    bool IsWeek(int count) {  // whether `count` weeks have passed, and at most one more
        const int days = Day(Now()) - 7 * count;
        return days >= 0 && days <= 7;
    }
    struct Claim {
        std::vector<std::string_view> Says;  // words that the text must contain, or its kind
        bool (*IsTrue)(ThreeMonthsTest& test);
    };
    static const Claim CLAIMS[];
    static void CheckClaims(std::string_view texts);

    void Check(const Hearing& told);
    static std::pair<std::string, std::string_view> Cut(std::string_view kind) {  // splits a kind such as "hunt.open"
        const size_t point = std::min(kind.find('.'), kind.size());
        return {std::string(kind.substr(0, point)), kind.substr(std::min(point + 1, kind.size()))};
    }

    server::Player* mPlayer = nullptr;
    bool mIsPrinted = false, mHasParcel = false, mHasVoted = false, mHasMinaLed = false, mHasMetFelix = false;
    int mFirstDay = 1, mLetters = 0, mOwnLetters = 0;
    std::map<std::string, std::string> mKinds, mIsFor;
    std::map<std::string, int> mHeard;
    std::map<int, double> mLines, mAgain;  // by week
    double mAtTable = 0, mOldAtTable = 0;
    std::set<int> mWorks;
    int64_t mVote = 0;                       // when the last vote began
    std::map<std::string, int64_t> mOpened;  // when somebody has said that an event has begun
};

const ThreeMonthsTest::Claim ThreeMonthsTest::CLAIMS[] = {
    {{"hello.morning"}, [](ThreeMonthsTest& test) { return test.IsBetween(5, 11); }},
    {{"hello.evening"}, [](ThreeMonthsTest& test) { return test.IsBetween(17, 22); }},
    {{"hello.night"}, [](ThreeMonthsTest& test) { return !test.IsBetween(5, 22); }},
    {{"ood morning, Ada"}, [](ThreeMonthsTest& test) { return test.IsBetween(4, 12); }},
    {{"vening, Ada"}, [](ThreeMonthsTest& test) { return test.IsBetween(16, 24); }},

    {{"table.open", "table.step", "table.last"}, [](ThreeMonthsTest& test) { return test.IsOn("table"); }},
    {{"hunt.open", "hunt.last", "hornbacks are out"}, [](ThreeMonthsTest& test) { return test.IsOn("hunt"); }},
    {{"campaign.open", "campaign.step"}, [](ThreeMonthsTest& test) { return test.IsOn("campaign"); }},
    {{"war.declared", "war.won", "war.lost", "tale victory"}, [](ThreeMonthsTest& test) { return !test.IsOn("war"); }},
    {{"war.begins", "war.ahead", "war.behind", "war.enemy", "It's the war.", "you're the arrow on the right",
         "The plan for the war", "I've worked the war out", "There's a war on, dear"},
        [](ThreeMonthsTest& test) { return test.IsOn("war"); }},

    {{"vote.count", "haven't voted", "Vote's open"},
        [](ThreeMonthsTest& test) { return test.IsOn("vote") && !test.HasVoted(); }},
    {{"They were even until yours came"}, [](ThreeMonthsTest& test) { return test.mHasVoted; }},
    {{"You didn't vote!"}, [](ThreeMonthsTest& test) { return !test.mHasVoted; }},
    {{"Mina led"}, [](ThreeMonthsTest& test) { return test.mHasMinaLed; }},
    {{"Oona's not answering", "Oona's off again"}, [](ThreeMonthsTest& test) { return test.IsAway("Oona Brack"); }},

    {{"tale luca", "I'm with the Loud Engines now", "I've joined your alliance"},
        [](ThreeMonthsTest& test) { return test.IsIn("Luca Ferri", "VRM"); }},
    {{"tale hugo"}, [](ThreeMonthsTest& test) { return test.IsIn("Hugo Lindt", "TEN"); }},
    {{"tale guest", "a chair with my name on it"},
        [](ThreeMonthsTest& test) { return test.IsIn("Hugo Lindt", "LAMP"); }},
    {{"my chair's next to yours"}, [](ThreeMonthsTest& test) { return test.IsIn("Felix Rowe", "LAMP"); }},
    {{"A postcard from"},
        [](ThreeMonthsTest& test) {
            const int own = test.mPlayer->Social.Alliance;
            return !own || !test.IsIn("Felix Rowe", test.GetCommunity().TagOf(own));
        }},
    {{"I'm off again."}, [](ThreeMonthsTest& test) { return test.mHasMetFelix && !test.IsIn("Felix Rowe", "LAMP"); }},
    {{"There's a free chair for you"}, [](ThreeMonthsTest& test) { return test.mPlayer->Social.Alliance == 0; }},

    {{"for four weeks", "our weeks. ", "our weeks! ", "FOUR WEEKS!"},
        [](ThreeMonthsTest& test) { return test.IsWeek(4); }},
    {{"You've been here for eight weeks"}, [](ThreeMonthsTest& test) { return test.IsWeek(8); }},
    {{"twelve weeks"}, [](ThreeMonthsTest& test) { return test.IsWeek(12); }},
};

// A claim is never checked if its words don't occur in any text.
void ThreeMonthsTest::CheckClaims(std::string_view texts) {
    for (const Claim& claim : CLAIMS)
        for (const std::string_view words : claim.Says) {
            std::string written(words.substr(words.starts_with("tale ") ? 5 : 0));
            if (const size_t name = written.find("Ada"); name != written.npos) written.replace(name, 3, "[player]");
            EXPECT_NE(texts.find(written), texts.npos) << "nobody says \"" << words << '"';
        }
}

void ThreeMonthsTest::Check(const Hearing& told) {
    if (!told.Who) return;
    const std::string_view name = told.Who->Name, first = name.substr(0, name.find(' '));
    if (told.Kind != "help" && told.Kind != "ballot") Print(fmt::format("{} ({})", name, told.Channel), told.Text);
    const auto where = [&] { return fmt::format("day {}, {}, {}: {}", Day(Now()), name, told.Kind, told.Text); };
    const int own = mPlayer->Social.Alliance;
    EXPECT_FALSE(IsAway(*told.Who)) << where();
    EXPECT_EQ(told.Text.find('['), std::string::npos) << where();
    EXPECT_LE(Utf16Length(told.Text), told.Kind == "letter" ? 300u : 255u) << where();
    if (told.Channel == "alliance") {
        EXPECT_TRUE(own && GetCommunity().AllianceOf(told.Who->Id) == own) << where();
    }
    if (const auto letter = mIsFor.find(told.Text); letter != mIsFor.end() && !letter->second.empty()) {
        const bool isOwn = letter->second == "own";
        EXPECT_EQ(isOwn ? "TIN" : letter->second, GetCommunity().TagOf(own)) << where();
        EXPECT_TRUE(!isOwn || GetCommunity().AllianceOf(told.Who->Id) == own) << where();
        mOwnLetters += isOwn;
    }
    const bool isOfOneself = told.Kind != "letter" && told.Kind != "talk" && !told.Kind.starts_with("tale");
    EXPECT_TRUE(!isOfOneself || told.Text.find(first) == told.Text.npos) << where();
    const auto says = [&](std::string_view what) {
        return told.Kind == what || told.Text.find(what) != told.Text.npos;
    };
    const auto [event, what] = Cut(told.Kind);
    if (what == "open" || what == "begins") mOpened[event] = Now();
    EXPECT_TRUE(what != "last" || Now() - mOpened[event] > Calendar::HOUR / 2) << "both at once: " << where();
    for (const Claim& claim : CLAIMS)
        EXPECT_TRUE(!std::ranges::any_of(claim.Says, says) || claim.IsTrue(*this)) << where();
}

}  // namespace

TEST_F(ThreeMonthsTest, MemberOfLampLighters) { Live({.Alliance = 11}); }
TEST_F(ThreeMonthsTest, MemberOfNightShift) { Live({.Alliance = 13}); }
TEST_F(ThreeMonthsTest, MemberOfLoudEngines) { Live({.Alliance = 14}); }
TEST_F(ThreeMonthsTest, MemberOfQuietGarden) { Live({.Alliance = 15}); }
TEST_F(ThreeMonthsTest, FounderOfAnAlliance) { Live({.Founds = true}); }

// The alliance "Toll Office" declines the player's request.
TEST_F(ThreeMonthsTest, PlayerWithoutAlliance) { Live({.Alliance = 12}); }

// The player joins while the alliance's leader is away.
TEST_F(ThreeMonthsTest, PlayerWhoBeginsWeeksLater) { Live({.Alliance = 11, .FirstDay = 46}); }

}  // namespace qd
