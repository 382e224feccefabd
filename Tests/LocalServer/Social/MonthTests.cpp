#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/World/Record.h"
#include "Platform/Base/Json.h"
#include "QDProto/Lines.h"
#include "Tests/LocalServer/Social/SocialTest.h"
#include "Tests/Support/Allocations.h"

namespace qd {
namespace {

using server::Calendar;
using server::PlayerAction;

struct Day {  // what a player does on one day
    int Bridge, Victories, RaidsWon, RaidsLost, Works;
};
// The first player comes three times a day for 45 minutes. The second one comes every second or third evening for half
// an hour.
constexpr Day DILIGENT[] = {{3, 12, 3, 2, 5}, {5, 23, 2, 1, 17}, {6, 25, 3, 0, 21}, {6, 16, 1, 1, 9}, {6, 14, 1, 2, 8},
    {6, 13, 2, 1, 8}, {6, 13, 1, 2, 9}, {6, 12, 2, 1, 9}},
              SELDOM[] = {{2, 3, 1, 1, 0}, {3, 2, 1, 0, 0}, {3, 4, 0, 1, 0}, {3, 1, 1, 0, 2}, {4, 4, 0, 1, 7},
                  {4, 5, 1, 0, 5}, {4, 4, 1, 0, 2}, {5, 6, 1, 0, 5}, {5, 5, 1, 0, 3}, {5, 6, 1, 0, 4}, {5, 6, 0, 1, 5},
                  {5, 6, 1, 0, 8}, {6, 6, 0, 1, 5}};
constexpr int OFTEN[] = {8, 13, 20}, EVENING[] = {20};
constexpr int SELDOM_DAYS[] = {1, 3, 5, 7, 10, 12, 14, 17, 19, 21, 24, 26, 28};

// The value of an item in ore: only the ore that it brings, and everything together. An hour of saved time is worth 11
// coins, and a coin is worth 400 ore.
struct Worth {
    double Ore = 0, All = 0;
};
constexpr std::pair<const char*, Worth> WORTH[] = {{"Ore", {1, 1}}, {"Rads", {0, 1}}, {"Zyn", {0, 3}},
    {"Coins", {0, 400}}, {"Scrap", {5, 5}}, {"PAR_PLATE", {70, 70}}, {"PAR_CHIP", {40, 40}}, {"PAR_FRAME", {60, 60}},
    {"COR_SPARK", {160, 160}}, {"COR_GUARD", {40, 40}}, {"TimeTokenHour", {0, 4400}}, {"TimeTokenUpgrade", {0, 880}},
    {"TimeTokenResearch", {0, 880}}, {"TimeTokenShip", {0, 880}}, {"BOX_MISS_01", {209, 650}},
    {"BOX_MISS_02", {1670, 3900}}, {"BOX_MISS_03", {6200, 17200}}, {"BOX_CRAFT_01", {620, 2400}},
    {"BOX_CRAFT_02", {680, 2900}}};
// The ore from battles, missions and mines in each of the four weeks.
constexpr double DILIGENT_ORE[] = {3.2e6, 3.5e6, 3.5e6, 3.5e6}, SELDOM_ORE[] = {48e3, 138e3, 279e3, 445e3};

enum class Trick { NONE, TAKES_THRICE, CHANGES_SIDES };

struct Line {
    int64_t Date = 0;
    int Who = 0;
    std::string Text = {};
};

class MonthTests : public SocialTest {
protected:
    void Begin() {  // begins a new game
        if (mServer) mServer->Close();
        std::filesystem::remove_all(mFolder);
        mClock.SetDate(1'700'000'000'000 / Calendar::DAY * Calendar::DAY + 8 * Calendar::HOUR);
        Start(true);
        Network::Run([&] { GetCommunity().SetDay(1, 8); });
    }

    // Plays one visit: the player fights and helps others with their work, while computer players chat.
    void Visit(const Day& day, int minutes, int part, int parts) {
        server::Player& ada = Come("Ada");
        SetBridge(ada, day.Bridge);
        const int64_t arrived = Clock::UnixMilliseconds();
        int victories = day.Victories / parts + (part < day.Victories % parts);
        if (part == 0)
            for (int i = 0; i < day.RaidsLost; ++i) Do(ada, {.Is = PlayerAction::Kind::RAID_LOST});
        for (int minute = 0; minute < minutes; ++minute) {
            for (int i = 0; i < 6; ++i) Pass(10);
            if (minute % 3 == 2 && victories-- > 0) Do(ada, {.Captain = 2008, .IsBase = IsOn(ada, "war")});
            if (minute == 5 && part < day.RaidsWon) Do(ada, {.Is = PlayerAction::Kind::RAID_WON});
            if (minute == 6 && !ada.Social.Alliance && day.Bridge >= 3) Hear(Say(ada, "alli base join 11"));
            if (minute % 7 == 6 && ada.Social.Alliance)
                Hear(Say(ada, "alli base help 0 0") + Say(ada, "alli base help 0 0"));
            Hear(Told(ada));
        }
        if (ada.Social.Visits > 1) mVisits.emplace_back(arrived, Clock::UnixMilliseconds());
        Go(ada);
    }
    // Plays a visit without the chat, in which the player takes all prizes.
    void Earn(const Day& day, int part, int parts, Trick trick) {
        server::Player& ada = Come("Ada");
        SetBridge(ada, day.Bridge);
        if (trick == Trick::CHANGES_SIDES && ada.Social.Alliance)
            Say(ada, "alli base leave"), mNextSide = 11 + (mNextSide - 10) % 4;
        if (!ada.Social.Alliance && day.Bridge >= 3) Say(ada, fmt::format("alli base join {}", mNextSide));
        const int raids = part == 0 ? day.RaidsWon : 0;
        for (int i = 0; i < raids; ++i) Do(ada, {.Is = PlayerAction::Kind::RAID_WON});
        for (int i = part; i < day.Victories; i += parts) Do(ada, {.Captain = 2008, .IsBase = IsOn(ada, "war")});
        for (int minutes = 0; minutes < 45; minutes += 9) {
            Pass(9 * 60);
            if (ada.Social.Alliance) Say(ada, "alli base help 0 0");
        }
        const Worth before = Has(ada);
        for (int again = 0; again < (trick == Trick::TAKES_THRICE ? 3 : 1); ++again) TakeAll(ada);
        const Worth now = Has(ada);
        Worth& week = mEarned[(GetCommunity().GetCalendar().DayOf(Clock::UnixMilliseconds()) - 1) / 7];
        week.Ore += now.Ore - before.Ore, week.All += now.All - before.All;
        Go(ada);
    }
    void TakeAll(server::Player& player) {
        const auto order = [&](std::string_view type, const std::string& what) {
            if (const server::BaseObject* object = player.Base.Find(type))
                Network::Run([&] { GetCommunity().HandleOrder(player, fmt::format("c {} {}", object->Id, what)); });
        };
        order("FirstWeekRetention", "r," + ToText(player.Social.WelcomeGifts.Taken));
        order("PurchaseManager", "cer,parcel");
        for (int prize = 1; prize <= 6; ++prize) order("EVT_TABLE", fmt::format("cz,{},1", prize));
        for (int tier = 4; tier > 0; --tier)  // the best prizes first, as long as there are points
            for (int prize = 1; prize <= 4; ++prize)
                for (int i = 0; i < 4; ++i)
                    order("ALLIANCE_WAR_DEFAULT", fmt::format("czwm,{0},LAMP{0}_{1},1", tier, prize));
        order("ALLIANCE_WAR_DEFAULT", "ur");
        for (const char* board : {"p", "a"})
            for (int step = 1; step <= 4; ++step)
                order("ALLIANCE_WAR_DEFAULT", fmt::format("czwm,{},{},1", board, step));
    }
    Worth Has(server::Player& player) {
        Worth all;
        Network::Run([&] {
            const server::BaseChange base(player.Base, mServer->GetDefinitions());
            for (const auto& [type, worth] : WORTH) {
                const int count = std::max(base.Available(type), base.AmountOf(type));
                all.Ore += worth.Ore * count, all.All += worth.All * count;
            }
        });
        return all;
    }
    Worth EarnForAMonth(Trick trick) {
        Begin();
        mEarned.clear();
        for (int day = 1; day <= 28; ++day)
            for (int part = 0; part < 3; ++part) {
                PassUntil(day, OFTEN[part]);
                Earn(DILIGENT[std::min<size_t>(static_cast<size_t>(day), std::size(DILIGENT)) - 1], part, 3, trick);
            }
        Worth sum;
        for (const auto& [week, worth] : mEarned) sum.Ore += worth.Ore, sum.All += worth.All;
        return sum;
    }
    void CheckWorth(const double (&income)[4]) {
        for (const auto& [week, worth] : mEarned) {
            if (week > 3) continue;  // only the last evening, which isn't a whole week
            EXPECT_LT(worth.Ore, income[week] * 0.1) << week;
            EXPECT_LT(worth.All, income[week] * 0.4) << week;
        }
    }

    std::string Kept() {  // returns what is saved of the player and the community; the community ends
        std::string kept;
        Network::Run([&] {
            GetCommunity().Clear();
            kept = server::WriteRecord(mServer->GetWorld().Find(1001)->Social)
                + server::WriteRecord(GetCommunity().Record());
        });
        return kept;
    }
    bool IsOn(const server::Player& player, std::string_view event) {
        bool isOn = false;
        Network::Run([&] { isOn = GetCommunity().IsOn(event, player, Clock::UnixMilliseconds()); });
        return isOn;
    }
    int Place() {
        int place = 0;
        Network::Run([&] { place = GetCommunity().PlaceOf(*mServer->GetWorld().Find(1001)); });
        return place;
    }

    void Hear(std::string_view told) {
        ForEachLine(told, [this](std::string_view line) {
            if (line.starts_with("conv client") && line.find(" message ") != line.npos) ++mLetters[std::string(line)];
            const size_t say = line.find(" say ");
            if (!line.starts_with("chat client") || say == line.npos) return;
            const std::vector<std::string_view> parts = Split(line.substr(say + 5), '@');
            Line heard{.Text = std::string(parts[5])};
            ASSERT_TRUE(FromText(parts[1].substr(0, parts[1].find(':')), heard.Who));
            ASSERT_TRUE(FromText(parts[2].substr(parts[2].find(':') + 1), heard.Date));
            if (parts[2].starts_with("0")) mLines.push_back(std::move(heard));
        });
    }
    // Checks that there is never silence or too much talk, and that nobody repeats a text within days.
    void CheckChat() {
        constexpr int64_t MINUTE = 60'000;
        std::map<std::string, int64_t> last;
        int again = 0;
        for (const Line& line : mLines) {
            const auto isNear = [&](const Line& other) {
                return other.Date >= line.Date && other.Date < line.Date + Calendar::HOUR;
            };
            EXPECT_LE(std::ranges::count_if(mLines, isNear), 24) << line.Text;
            const auto before = last.find(line.Text);
            again += before != last.end() && line.Text.size() > 25 && line.Date - before->second < 5 * Calendar::DAY;
            last[line.Text] = line.Date;
        }
        EXPECT_LE(again, std::ssize(mLines) / 50);
        for (const auto& [from, to] : mVisits) {
            int64_t quiet = from;
            for (const Line& line : mLines)
                if (line.Date >= from && line.Date <= to) {
                    EXPECT_LE(line.Date - quiet, 15 * MINUTE) << line.Text;
                    quiet = line.Date;
                }
            EXPECT_LE(to - quiet, 15 * MINUTE) << GetCommunity().GetCalendar().DayOf(from);
        }
        for (const auto& [letter, count] : mLetters) EXPECT_EQ(count, 1) << letter;
    }

    std::vector<Line> mLines;
    std::map<int, Worth> mEarned;  // by week, beginning with 0
    int mNextSide = 11;
    std::map<std::string, int> mLetters;
    std::vector<std::pair<int64_t, int64_t>> mVisits;
};

}  // namespace

// The server is killed several times meanwhile.
TEST_F(MonthTests, FrequentPlayersClimbInTheRankingAndHaveCompany) {
    Begin();
    std::vector<int> places;
    for (int day = 1; day <= 28; ++day) {
        for (int part = 0; part < 3; ++part) {
            PassUntil(day, OFTEN[part]);
            Visit(DILIGENT[std::min<size_t>(static_cast<size_t>(day), std::size(DILIGENT)) - 1], 45, part, 3);
            if (day % 5) continue;
            Come("Ada");
            const std::string before = Kept();
            Kill();
            Start(true);
            EXPECT_EQ(Kept(), before);
        }
        if (day % 7 == 0) places.push_back(Place());
    }
    CheckChat();
    for (size_t week = 1; week < places.size(); ++week) EXPECT_LT(places[week], places[week - 1]) << week;
    EXPECT_GE(places.back(), 2);
    EXPECT_GT(mLetters.size(), 15u);
    const server::SocialRecord& ada = mServer->GetWorld().Find(1001)->Social;
    EXPECT_EQ(ada.Alliance, 11);
    for (const std::string what : {"officer", "vote over", "passed Ilse Varga"})
        EXPECT_TRUE(ada.StoryDates.contains(what));
    EXPECT_EQ(GetCommunity().AllianceOf(2001), 11);  // Ilse has joined the player's alliance, too
    EXPECT_EQ(GetCommunity().AllianceOf(2030), 11);  // Hugo may return after his apologies
}

TEST_F(MonthTests, OccasionalPlayersKeepAMiddlePlaceInTheRanking) {
    Begin();
    for (size_t visit = 0; visit < std::size(SELDOM_DAYS); ++visit) {
        PassUntil(SELDOM_DAYS[visit], EVENING[0]);
        Visit(SELDOM[visit], 30, 0, 1);
    }
    CheckChat();
    EXPECT_GT(Place(), 20);
    EXPECT_LT(Place(), 43);
}

TEST_F(MonthTests, PrizesAreWorthALimitedShareOfTheIncome) {
    const Worth all = EarnForAMonth(Trick::NONE);
    EXPECT_GT(all.All, 50'000);
    CheckWorth(DILIGENT_ORE);
    Begin();
    mEarned.clear();
    for (size_t visit = 0; visit < std::size(SELDOM_DAYS); ++visit) {
        PassUntil(SELDOM_DAYS[visit], EVENING[0]);
        Earn(SELDOM[visit], 0, 1, Trick::NONE);
    }
    CheckWorth(SELDOM_ORE);
}

TEST_F(MonthTests, CheatingBringsNoMorePrizes) {
    const double honest = EarnForAMonth(Trick::NONE).All;
    for (const Trick trick : {Trick::TAKES_THRICE, Trick::CHANGES_SIDES})
        EXPECT_LE(EarnForAMonth(trick).All, honest * 1.001) << static_cast<int>(trick);
}

TEST_F(MonthTests, PlayersWhoStopFallInTheRanking) {
    Begin();
    for (int day = 1; day <= 7; ++day) {
        PassUntil(day, OFTEN[2]);
        Earn(DILIGENT[day - 1], 0, 1, Trick::NONE);
    }
    const int before = Place();
    PassUntil(28, 23);
    EXPECT_GT(Place(), before);
}

TEST_F(MonthTests, HalfOfTheWarsAreWonAndThePlayerDecides) {
    Begin();
    server::Player& ada = Come("Ada");
    Say(ada, "alli base join 11");
    std::map<int, int> won;
    const int64_t begin = GetCommunity().GetCalendar().Begin();
    for (int i = 0; i < 500; ++i) {
        GetCommunity().GetCalendar().SetBegin(begin + i * Calendar::DAY);
        const int64_t end = GetCommunity().GetCalendar().Date(11, 20) - 1;
        const std::string key = fmt::format("war {}", GetCommunity().GetCalendar().Date(8, 20));
        for (const int points : {0, 50, 300}) {
            ada.Social.Sides[key] = 11, ada.Social.Brought[key] = points;
            const auto [ours, theirs] = GetCommunity().GetAllianceScores().WarPoints(11, end);
            won[points] += ours > theirs;
        }
    }
    const int never = won[0], seldom = won[50], often = won[300];
    EXPECT_GE(never, 100);
    EXPECT_LE(never, seldom);
    EXPECT_LT(never, often - 100);
    EXPECT_GE(seldom + often, 450);
    EXPECT_LE(seldom + often, 600);
}

TEST_F(MonthTests, DaysAllocateNoMoreMemoryAfterYears) {
    Begin();
    size_t begun = 0, early = 0;  // counts allocations of memory, since these are the same on any machine
    for (int day = 1; day <= 1000; ++day) {
        if (day == 200) begun = CountAllocations();
        if (day == 300) early = CountAllocations() - begun;
        if (day == 900) begun = CountAllocations();
        PassUntil(day, 20);
        server::Player& ada = Come("Ada");
        if (!ada.Social.Alliance) SetBridge(ada, 4), Say(ada, "alli base join 11");
        for (int minute = 0; minute < 15; ++minute) Pass(60);
        Told(ada);
        Go(ada);
    }
    EXPECT_LT(CountAllocations() - begun, early * 5 / 4);
    EXPECT_LT(server::WriteRecord(mServer->GetWorld().Find(1001)->Social).size(), 100'000u);
    EXPECT_LT(server::WriteRecord(GetCommunity().Record()).size(), 200'000u);
}

}  // namespace qd
