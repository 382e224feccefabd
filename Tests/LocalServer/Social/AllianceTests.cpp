#include "LocalServer/Social/Alliances/Alliances.h"
#include "Platform/Base/Base64.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

class AllianceTests : public SocialTest {
protected:
    server::Player& ComeAtLevel(const std::string& name, int level) {
        server::Player& player = Come(name);
        Network::Run([&] {  // waits, since the server may still be saving
            for (auto& [key, value] : player.Base.Find("PlayerInfo")->Values)
                if (key == "playerLevel") value = level;
        });
        return player;
    }
};

}  // namespace

TEST_F(AllianceTests, CanBeFoundedJoinedLedAndLeft) {
    Start();
    server::Player &ada = ComeAtLevel("Ada", 3), &ben = ComeAtLevel("Ben", 3), &eve = ComeAtLevel("Eve", 1);
    Say(eve, "alli base create Too Early|EARL|1|en_US|No");
    EXPECT_EQ(eve.Social.Alliance, 0);
    Say(ada, "alli base create Lamp Lighters|MINE|1|en_US|There is one");
    EXPECT_EQ(ada.Social.Alliance, 0);
    const std::string founded = Say(ada, "alli base create Tin Whistles|TIN|0|en_US|We, [/s.ok] and | others");
    const int id = ada.Social.Alliance;
    ASSERT_GT(id, 0);
    const std::string head = "alli client msg " + ToText(id) + " ";
    for (const std::string_view line : {"t,1,AllianceInfo\n", "s,1,name,Tin Whistles\n", "i,1,public,0\n",
             "s64,1,description,", "t,1001,AllianceMember\n", "s,1001,rank,2\n", "vx\nhs\n"})
        EXPECT_NE(founded.find(line), founded.npos) << line << founded;
    EXPECT_LT(founded.find("public"), founded.find("permissions"));

    Told(ada);
    Say(ben, "alli base join " + ToText(id));  // the alliance is private, so this only sends a request
    EXPECT_EQ(ben.Social.Alliance, 0);
    Say(ben, "alli base ask " + ToText(id));  // a second request has no effect
    EXPECT_EQ(Told(ada),
        head
            + "t,101002,AllianceInvite\ns,101002,source,1002\ns,101002,target,1002\ns,101002,targetName,Ben\nv,101002,ivr\n\n");
    Say(ben, "alli base kick 1001");  // refused, since Ben isn't a member
    Say(ada, "alli base invite 1002 Ben");
    EXPECT_EQ(ben.Social.Alliance, id);
    EXPECT_EQ(ben.Base.Find("BaseAllianceInviteRequest"), nullptr);

    Told(ada);
    Say(ben, "alli base rank 1001 4");
    Say(ben, "alli base desc mine");
    EXPECT_EQ(Told(ada), "");
    Say(ada, "alli base rank 1002 3");
    EXPECT_NE(Told(ben).find("s,1002,rank,3\n"), std::string::npos);
    for (const char* order : {"rank 1001 4", "kick 1001"}) Say(ben, std::string("alli base ") + order);
    Say(ada, "alli base rank 1001 4");
    EXPECT_EQ(GetCommunity().Get<server::Alliances>().RankOf(*GetCommunity().Get<server::Alliances>().Find(id), 1001),
        server::Alliances::LEADER)
        << "neither an officer nor a slip of the finger takes the lead away";
    const auto coins = [&] { return server::NumberIn(ada.Base.Find("Coins")->Values, "cur"); };
    const int before = coins();
    for (const char* name : {"Lanterns:LAN", "Lanterns:?", "Lanterns:LAN"})
        Say(ada, std::string("alli base name ") + name);
    EXPECT_EQ(GetCommunity().Get<server::Alliances>().Find(id)->Tag, "LAN");
    EXPECT_EQ(coins(), before - 20) << "neither a name that is refused nor the present one costs anything";
    EXPECT_NE(Say(ada, "alli mngr check_tag 1001 lan").find("tag_ok 1 lan"), std::string::npos) << "it is their own";
    Say(ben, "alli base notice 5 " + ToBase64("No"));  // refused, since another version is the latest one
    EXPECT_EQ(GetCommunity().Get<server::Alliances>().Find(id)->Notices, "");
    Say(ben, "alli base notice 0 " + ToBase64("One\nTwo, three"));
    EXPECT_EQ(GetCommunity().Get<server::Alliances>().Find(id)->Notices, "One\nTwo, three");

    constexpr int ILSE = 2001;
    server::AllianceRecord& own = *GetCommunity().Get<server::Alliances>().Find(id);
    Network::Run([&] {
        own.Requests.push_back({ILSE, 1});
        GetCommunity().Get<server::Alliances>().MoveCaptain(ILSE, id);
    });
    EXPECT_TRUE(own.Requests.empty()) << "who has joined asks no more";
    Network::Run([&] { GetCommunity().Get<server::Alliances>().MoveCaptain(ILSE, 0); });

    Say(ben, "alli base leave");  // refused, since it is too early
    EXPECT_EQ(ben.Social.Alliance, id);
    Pass(3700);
    Say(ada, "alli base leave");
    EXPECT_EQ(ada.Social.Alliance, 0);
    EXPECT_EQ(
        GetCommunity().Get<server::Alliances>().RankOf(*GetCommunity().Get<server::Alliances>().Find(id), 1002), 0);
    Start();
    EXPECT_EQ(Come("Ben").Social.Alliance, id);
    Go(Come("Eve"));
    Say(Come("Ben"), "alli base leave");
    EXPECT_EQ(GetCommunity().Get<server::Alliances>().Find(id), nullptr);
}

TEST_F(AllianceTests, RequestsToAFullAllianceWaitForAFreePlace) {
    constexpr int ASKS = 2001, FIRST = 2002, LAST = 2015;
    Start();
    server::Player& ada = ComeAtLevel("Ada", 3);
    Say(ada, "alli base create Tin Whistles|TIN|0|en_US|Full");
    auto& alliances = GetCommunity().Get<server::Alliances>();
    server::AllianceRecord& own = *alliances.Find(ada.Social.Alliance);
    Network::Run([&] {
        alliances.MoveCaptain(ASKS, 0);
        for (int who = FIRST; who <= LAST; ++who) alliances.MoveCaptain(who, own.Id);
        own.Requests.push_back({ASKS, 1});
    });
    const std::string accept = fmt::format("alli base invite {} Ilse", ASKS);
    Say(ada, accept);
    EXPECT_EQ(alliances.AllianceOf(ASKS), 0);
    EXPECT_EQ(own.Requests.size(), 1u);
    Say(ada, fmt::format("alli base kick {}", LAST));
    Say(ada, accept);
    EXPECT_EQ(alliances.AllianceOf(ASKS), own.Id);
}

// If a computer player's request is declined, or a computer player is removed from the alliance, there must be no new
// request for days. The computer player's rights and requests for help must disappear at once.
TEST_F(AllianceTests, RejectedComputerPlayersDoNotAskAgainForDays) {
    constexpr int ILSE = 2001;  // joins the player's alliance by herself
    Start(true);
    server::Player& ada = ComeAtLevel("Ada", 3);
    Say(ada, "alli base create Tin Whistles|TIN|0|en_US|Ours");
    auto& alliances = GetCommunity().Get<server::Alliances>();
    server::AllianceRecord& own = *alliances.Find(ada.Social.Alliance);
    PassUntil(1, 21), Pass(4000), Pass(4 * 3600);
    ASSERT_EQ(alliances.AllianceOf(ILSE), own.Id);
    ASSERT_FALSE(own.Requests.empty());
    const int asked = own.Requests.front().Who;
    while (!own.Requests.empty()) Say(ada, fmt::format("alli base ignore {}", own.Requests.front().Who)), Pass(10);

    Say(ada, fmt::format("alli base captaincy {} 1", ILSE));
    Network::Run([&] { alliances.AskForHelp(ada, *GetCommunity().GetComputerPlayers().Find(ILSE), "upgrade", "Lab"); });
    const int work = ada.Social.Works.back().Id;
    Told(ada);
    EXPECT_NE(Say(ada, fmt::format("alli base kick {}", ILSE)).find(fmt::format("d,{}\n", work)), std::string::npos);
    EXPECT_TRUE(own.Captains.empty()) << "somebody else can have her permit";
    for (int hour = 0; hour < 24; ++hour) Pass(3600);
    EXPECT_EQ(alliances.AllianceOf(ILSE), 0);
    const auto asks = [&](int who) { return std::ranges::count(own.Requests, who, &server::JoinRequest::Who) > 0; };
    EXPECT_FALSE(asks(asked) || asks(ILSE));
    for (int day = 0; day < 7; ++day) Pass(24 * 3600);
    EXPECT_TRUE(asks(asked) || asks(ILSE));

    constexpr int MILO = 2038;  // has no alliance, either
    own.Requests.clear();
    Say(ada, fmt::format("alli base invite {} Milo_Santos", MILO)), Pass(100);
    EXPECT_EQ(alliances.AllianceOf(MILO), own.Id) << "whom the player asks answers soon";
}

// Once the leader has chosen that anyone can join, computer players don't ask, and those who have asked join, too.
TEST_F(AllianceTests, ComputerPlayersJoinAnOpenAllianceOneAfterTheOther) {
    Start(true);
    server::Player& ada = ComeAtLevel("Ada", 3);
    Say(ada, "alli base create Tin Whistles|TIN|0|en_US|Ours");
    auto& alliances = GetCommunity().Get<server::Alliances>();
    const server::AllianceRecord& own = *alliances.Find(ada.Social.Alliance);
    for (int hour = 0; hour < 48; ++hour) Pass(3600);
    EXPECT_EQ(own.Requests.size(), 3u);
    for (int other = 2002; alliances.MembersOf(own.Id).size() < 6; ++other)
        Network::Run([&] { alliances.MoveCaptain(other, own.Id); });
    Say(ada, "alli base public 1");
    std::vector<size_t> members;
    for (int hour = 0; hour < 15; ++hour) Pass(3600), members.push_back(alliances.MembersOf(own.Id).size());
    EXPECT_TRUE(own.Requests.empty());
    EXPECT_LE(members[3], members[0] + 1);
    EXPECT_GE(members[14], members[0] + 2);
}

// A player who looks at the list of members for a long time must see that computer players come and go, and since when
// they have been away.
TEST_F(AllianceTests, SendsWhichMembersAreOnline) {
    constexpr int LAMP_LIGHTERS = 11;
    Start(true);
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    for (server::Player* player : {&ada, &ben}) Say(*player, fmt::format("alli base join {}", LAMP_LIGHTERS));
    Pass(3600), Told(ada), Go(ben);
    const int64_t now = Clock::UnixMilliseconds() / 1000;
    EXPECT_NE(Told(ada).find(fmt::format("i,{0},online,0\ns,{0},seen,{1}\n", ben.Id, now)), std::string::npos);
    for (int hour = 0; hour < 24; ++hour) Pass(3600);
    const std::string told = Told(ada);
    for (const char* line : {"i,2003,online,1\n", "i,2003,online,0\n", R"(gi notif status {"2001":{"status":"true"}})",
             R"(gi notif status {"2001":{"status":"false"}})"})
        EXPECT_NE(told.find(line), told.npos) << line;
}

TEST_F(AllianceTests, DecliningKeepsRequestsToOtherAlliances) {
    constexpr int QUIET_GARDEN = 15;
    Start();
    server::Player &ada = ComeAtLevel("Ada", 3), &ben = ComeAtLevel("Ben", 3);
    Say(ada, "alli base create Tin Whistles|TIN|0|en_US|Ours");
    for (const int alliance : {ada.Social.Alliance, QUIET_GARDEN}) Say(ben, fmt::format("alli base ask {}", alliance));
    auto& alliances = GetCommunity().Get<server::Alliances>();
    ASSERT_EQ(alliances.Find(QUIET_GARDEN)->Requests.size(), 1u);
    Say(ada, fmt::format("alli base ignore {}", ben.Id));
    EXPECT_TRUE(alliances.Find(ada.Social.Alliance)->Requests.empty());
    EXPECT_EQ(alliances.Find(QUIET_GARDEN)->Requests.size(), 1u);
    const auto isRequest = [](const server::BaseObject& object) { return object.Type == "BaseAllianceInviteRequest"; };
    EXPECT_EQ(std::ranges::count_if(ben.Base.Objects, isRequest), 1);
}

// When the player's bridge grows, computer players follow within an hour. An open list of members must show that, too.
TEST_F(AllianceTests, SendsNewLevelsOfComputerPlayers) {
    constexpr int LAMP_LIGHTERS = 11;
    Start(true);
    server::Player& ada = Come("Ada");
    Say(ada, fmt::format("alli base join {}", LAMP_LIGHTERS));
    Pass(600), Told(ada);
    Network::Run([&] { ada.Base.Find("MOD_REB_POP_01")->Type = "MOD_REB_POP_04"; });
    std::string told;
    for (int step = 0; step < 12; ++step) Pass(600), told += Told(ada);
    EXPECT_NE(told.find(",level,12\n"), told.npos) << told;
}

// If a computer player leads the alliance, players who are members can still make suggestions, and officers can accept
// and remove members.
TEST_F(AllianceTests, PlayersHaveRightsUnderAComputerPlayersLead) {
    constexpr int QUIET_GARDEN = 15, MILO = 2038;
    Start(true);
    server::Player& ada = Come("Ada");
    auto& alliances = GetCommunity().Get<server::Alliances>();
    Network::Run([&] { alliances.Join(ada, *alliances.Find(QUIET_GARDEN)); });
    Say(ada, fmt::format("alli base invite {} Milo_Santos", MILO));
    EXPECT_EQ(alliances.AllianceOf(MILO), 0);
    Pass(3.1 * 3600), Pass(100);
    EXPECT_EQ(alliances.AllianceOf(MILO), QUIET_GARDEN);
    EXPECT_TRUE(alliances.Find(QUIET_GARDEN)->Requests.empty());
    Network::Run([&] { alliances.SetRank(*alliances.Find(QUIET_GARDEN), ada.Id, server::Alliances::OFFICER); });
    Say(ada, fmt::format("alli base kick {}", MILO));
    EXPECT_EQ(alliances.AllianceOf(MILO), 0);
    Network::Run([&] { alliances.Find(QUIET_GARDEN)->Requests.push_back({.Who = MILO, .By = ada.Id}); });
    Pass(100);
    EXPECT_TRUE(alliances.Find(QUIET_GARDEN)->Requests.empty()) << "an old world has it without a time";
}

// A player who has founded an alliance and left it can return, even if a computer player leads it now. The alliance
// "Toll Office" accepts nobody.
TEST_F(AllianceTests, FoundersCanReturnToTheirAlliance) {
    constexpr int ILSE = 2001, TOLL_OFFICE = 12;
    Start(true);
    server::Player& ada = ComeAtLevel("Ada", 3);
    Say(ada, "alli base create Tin Whistles|TIN|0|en_US|Ours");
    const int own = ada.Social.Alliance;
    Network::Run([&] { GetCommunity().Get<server::Alliances>().MoveCaptain(ILSE, own); });
    Pass(3700);
    Say(ada, "alli base leave");
    ASSERT_EQ(ada.Social.Alliance, 0);
    for (const auto& [alliance, expected] : {std::pair(TOLL_OFFICE, 0), {own, own}}) {
        Say(ada, fmt::format("alli base ask {}", alliance));
        Pass(3.1 * 3600), Pass(100);
        EXPECT_EQ(ada.Social.Alliance, expected);
        EXPECT_TRUE(GetCommunity().Get<server::Alliances>().Find(alliance)->Requests.empty());
    }
}

// The server says which names and tags are free. Exactly these must be accepted for a new alliance, in any script.
TEST_F(AllianceTests, AcceptsExactlyTheNamesAndTagsReportedAsFree) {
    Start();
    const struct {
        std::string_view Name, Tag;
        bool IsFree;
    } ROWS[] = {
        {"Die Krähen", "KRÄH", true},
        {"Вороны", "ВОРН", true},
        {"鴉の群れ", "鴉群", true},
        {"Ravens", "鴉", false},
        {"Too much", "RAVEN", false},
        {"A sign", "R!V", false},
        {"Two words", "A B", false},
        {"Taken", "TEN", false},
        {"Quiet Garden", "QG", false},
    };
    for (const auto& row : ROWS) {
        server::Player& founder = ComeAtLevel(std::string(row.Name), 3);
        const auto isFree = [&](std::string_view what, std::string_view text) {
            Told(founder);
            return Say(founder, fmt::format("alli mngr check_{} 1 {}", what, text))
                .starts_with(fmt::format("alli client {}_ok 1 {}\n", what, text));
        };
        EXPECT_EQ(isFree("name", row.Name) && isFree("tag", row.Tag), row.IsFree) << row.Name;
        Say(founder, fmt::format("alli base create {}|{}|1|en_US|Caw", row.Name, row.Tag));
        EXPECT_EQ(founder.Social.Alliance != 0, row.IsFree) << row.Name;
    }
}

TEST_F(AllianceTests, RelationsToDistantAlliancesCanBeSet) {
    Start();
    server::Player& ada = ComeAtLevel("Ada", 3);
    Say(ada, "alli base create Tin Whistles|TIN|1|en_US|We whistle");
    const std::string told = Say(ada, "alli base stance 600 1 X Far_Ones");
    EXPECT_NE(told.find("AllianceRelations\n"), told.npos) << told;
    EXPECT_EQ(
        GetCommunity().Get<server::Alliances>().Find(ada.Social.Alliance)->Stances, (std::map<int, int>{{600, 1}}));
    Say(ada, "alli base stance 600 0 X Far_Ones"), Say(ada, "alli base stance 99999 1 X Nobody");
    EXPECT_TRUE(GetCommunity().Get<server::Alliances>().Find(ada.Social.Alliance)->Stances.empty());
}

// The votes of the computer players are equal, so the player decides. When the old leader returns, she must be the
// leader again.
TEST_F(AllianceTests, MembersElectALeaderWhileTheirsIsAway) {
    constexpr int LAMP_LIGHTERS = 11, OONA = 2041, NEXT = 2005;
    Start(true);
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    Say(ada, "alli base join 11"), Say(ben, "alli base join 11");
    auto& alliances = GetCommunity().Get<server::Alliances>();
    const auto rankOf = [&](int who) { return alliances.RankOf(*alliances.Find(LAMP_LIGHTERS), who); };
    const auto passTo = [&](int day, double hour) {
        Pass(static_cast<double>(GetCommunity().GetCalendar().Date(day, hour) - Clock::UnixMilliseconds()) / 1000);
    };
    passTo(20, 20.75);
    Network::Run([&] {
        EXPECT_EQ(GetCommunity().ProfileOf(OONA, ada).LastSeen, GetCommunity().GetCalendar().Date(17, 21))
            << "they aren't asked too early";
    });
    passTo(20, 22);
    Say(ben, "alli base vote 0");
    EXPECT_EQ(alliances.Find(LAMP_LIGHTERS)->Votes.count(ben.Id), 1U);
    Say(ben, "alli base leave");
    EXPECT_EQ(alliances.Find(LAMP_LIGHTERS)->Votes.count(ben.Id), 0U) << "a vote goes with its member";
    Say(ada, "alli base vote 1");
    Say(ada, "alli base remove");  // refused, since the other members can still vote
    EXPECT_EQ(rankOf(OONA), server::Alliances::LEADER);
    passTo(21, 21.5);
    Say(ada, "alli base remove");
    EXPECT_EQ(rankOf(OONA), server::Alliances::OFFICER);
    EXPECT_EQ(rankOf(NEXT), server::Alliances::LEADER);
    passTo(21, 23);
    EXPECT_EQ(rankOf(OONA), server::Alliances::LEADER);
    EXPECT_EQ(rankOf(NEXT), server::Alliances::OFFICER);
}

// While the player's device slept, the leader was there and left again. The player mustn't be asked to vote any more.
TEST_F(AllianceTests, SendsMissedVisitsOfTheLeaderToSleepingDevices) {
    Start(true);
    server::Player& ada = Come("Ada");
    Say(ada, "alli base join 11");
    PassUntil(21, 12);
    Told(ada);
    PassUntil(22, 2);
    const std::string told = Told(ada);
    const int64_t seen = GetCommunity().GetCalendar().Date(21, 22.5) / 1000;
    EXPECT_NE(told.find(fmt::format("2041,seen,{}\n", seen)), told.npos) << told;
    EXPECT_GT(told.rfind("i,2041,active,1\n"), told.find("2041,seen,")) << "members have counted by themselves";
}

// In an alliance of players, the vote of one member begins an election. It must end if the leader returns.
TEST_F(AllianceTests, OneVoteBeginsAnElectionIfTheLeaderStaysAway) {
    constexpr double DAY = 24 * 3600;
    Start();
    server::Player &ada = ComeAtLevel("Ada", 3), &ben = Come("Ben");
    Say(ada, "alli base create Tin Whistles|TIN|1|en_US|We whistle");
    Say(ben, fmt::format("alli base join {}", ada.Social.Alliance));
    auto& alliances = GetCommunity().Get<server::Alliances>();
    const server::AllianceRecord& own = *alliances.Find(ada.Social.Alliance);
    Say(ben, "alli base vote 1");
    EXPECT_TRUE(own.Votes.empty()) << "she is there";
    Go(ada), Pass(3 * DAY);
    const std::string told = Say(ben, "alli base vote 1");
    EXPECT_NE(told.find("i,1,lastVote,"), told.npos) << told;
    EXPECT_NE(told.find("i,1002,vote,1\n"), told.npos) << told;
    Come("Ada");
    const std::string back = Told(ben);
    for (const char* line : {"i,1001,active,1\n", "i,1002,vote,-1\n", "i,1,lastVote,0\n"})
        EXPECT_NE(back.find(line), back.npos) << line << back;

    Go(ada), Pass(3 * DAY);
    Say(ben, "alli base vote 1"), Say(ben, "alli base remove");
    EXPECT_EQ(alliances.RankOf(own, ben.Id), server::Alliances::MEMBER);
    Pass(DAY), Say(ben, "alli base remove");
    EXPECT_EQ(alliances.RankOf(own, ben.Id), server::Alliances::LEADER);
    EXPECT_EQ(alliances.RankOf(own, ada.Id), server::Alliances::OFFICER);
}

TEST_F(AllianceTests, LeadershipIsNotLeftToSomebodyWhoHasBeenAwayForDays) {
    Start();
    server::Player &ada = ComeAtLevel("Ada", 3), &ben = Come("Ben"), &eve = Come("Eve");
    Say(ada, "alli base create Tin Whistles|TIN|1|en_US|We whistle");
    const int own = ada.Social.Alliance;
    for (server::Player* player : {&ben, &eve}) Say(*player, fmt::format("alli base join {}", own));
    Say(ada, "alli base rank 1002 3");  // an officer
    Go(ben), Pass(4 * 24 * 3600);
    Say(ada, "alli base leave");
    auto& alliances = GetCommunity().Get<server::Alliances>();
    EXPECT_EQ(alliances.RankOf(*alliances.Find(own), eve.Id), server::Alliances::LEADER);
    EXPECT_EQ(alliances.RankOf(*alliances.Find(own), ben.Id), server::Alliances::OFFICER);
}

TEST_F(AllianceTests, EachMemberCanHelpOnceWithAWork) {
    Start(true);
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    Say(ada, "alli base join 11"), Say(ben, "alli base join 11");
    server::BaseObject& lab = *ada.Base.Find("MOD_REB_WEL_01");
    const int64_t now = Clock::UnixMilliseconds();
    lab.Work = {"upgrade", 10'000, now + 10'000'000};
    const auto obey = [&](server::Player& player, std::string_view line) {
        bool isHeard = false;
        Network::Run([&] { isHeard = GetCommunity().HandleOrder(player, line); });
        return isHeard;
    };
    EXPECT_TRUE(obey(ada, "c 33 h,upgrade"));
    const int id = lab.Work.Help.Id;
    ASSERT_GT(id, 0);
    EXPECT_TRUE(obey(ada, "c 33 h,upgrade"));
    EXPECT_EQ(lab.Work.Help.Id, id);
    EXPECT_NE(Told(ben).find(fmt::format("t,{0},AlliancePlayerActivity\ns,{0},owner,1001\n", id)), std::string::npos);
    const std::string help = fmt::format("alli base help 1001 {}", id);
    Say(ada, help);
    EXPECT_EQ(lab.Work.End, now + 10'000'000);  // players can't help themselves
    Say(ben, help), Say(ben, help);
    EXPECT_EQ(lab.Work.End, now + 9'700'000);
    EXPECT_EQ(ben.Social.HelpsGiven, 1);
    for (int i = 0; i < 60; ++i) Pass(60);
    EXPECT_EQ(lab.Work.Help.Helpers.size(), 5u);
    EXPECT_EQ(lab.Work.End, now + 8'500'000);
    const std::vector<int> helpers = lab.Work.Help.Helpers;
    Start(true);  // starts again with the saved file
    EXPECT_EQ(Come("Ada").Base.Find("MOD_REB_WEL_01")->Work.Help.Helpers, helpers);
}

TEST_F(AllianceTests, RequestsForHelpNameTheWork) {
    Start(true);
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    Say(ada, "alli base join 11"), Say(ben, "alli base join 11");
    int ship = 0;
    Network::Run([&] { ship = server::BaseChange(ada.Base, mServer->GetDefinitions()).Make("HullA").Id; });
    server::BaseObject& lab = *ada.Base.Find("MOD_REB_WEL_01");
    const struct {
        const char* Work;
        std::string About;
        const char* Made;
    } ROWS[] = {{"conship", fmt::format("{};LB_01:X;", ship), "HullA"}, {"refitship", ToText(ship), "HullA"},
        {"craft", "RECIPE_TOK_BOX_01", "RECIPE_TOK_BOX_01"}, {"upgrade", "", "MOD_REB_WEL_01"}};
    for (const auto& row : ROWS) {
        lab.Work = {
            .Tag = row.Work, .Seconds = 10'000, .End = Clock::UnixMilliseconds() + 10'000'000, .About = row.About};
        Told(ben);
        Network::Run([&] { GetCommunity().HandleOrder(ada, fmt::format("c {} h,{}", lab.Id, row.Work)); });
        const std::string told = Told(ben);
        EXPECT_NE(told.find(fmt::format(",activityClass,{}\n", row.Made)), std::string::npos)
            << row.Work << ": " << told;
    }
}

TEST_F(AllianceTests, AnswersQueriesForNamesTagsAndDetails) {
    Start();
    server::Player& ada = Come("Ada");
    const struct {
        std::string_view Question, Answer;
    } ROWS[] = {
        {"alli mngr check_name 1001 Lamp lighters", "alli client name_ok 0 Lamp lighters\n"},
        {"alli mngr check_name 1001 Tin Whistles", "alli client name_ok 1 Tin Whistles\n"},
        {"alli mngr check_tag 1001 TEN", "alli client tag_ok 0 TEN\n"},
        {"alli mngr get_basic 1001 99", "alli client none 99\n"},
        {"alli mngr get_basic 1001 15", "alli client basic 15 Quiet Garden|FERN|0|5|"},
        {"alli base find_name_8 0 100 0 -1 unset Garden",
            "alli client results_name N0-100-Garden:0:1:[15|Quiet Garden|FERN|0|5|"},
        {"alli base find_tag_8 0 100 0 -1 unset ZZZ", "alli client results_tag T0-100-ZZZ:0:1:[13|"},
        {"alli base find_planet_8 0 1 0 49 en_US", "alli client results_loc P0-1-101-0-49-en_US:0:5:["},
        {"alli base find_sector_8 250 50 0 -1 unset", "alli client results_loc S250-50-100:250:261:["},
        {"alli base lead 10 10", "alli client results_lead L10-10:261:["},
        {"alli base find_lead 3", "alli client results_lead A0-3:261:["},
    };
    for (const auto& row : ROWS) {
        Told(ada);
        const std::string answer = Say(ada, row.Question);
        EXPECT_EQ(answer.substr(0, row.Answer.size()), row.Answer) << row.Question;
    }
    mServer->Change([](server::ServerOptions& options, server::World&) { options.MaxSearchRows = 50; });
    const std::string cut = Say(ada, "alli base find_sector_8 0 100 0 -1 unset");
    EXPECT_EQ(std::ranges::count(cut, '|'), 50 * 7);
}

}  // namespace qd
