#include "LocalServer/Social/Letters/Conversations.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Json.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

using LetterTests = SocialTest;

}  // namespace

TEST_F(LetterTests, LettersArriveUnchangedAndOnlyAtTheRecipient) {
    Start();
    server::Player &ada = Come("Ada"), &ben = Come("Ben"), &eve = Come("Eve");
    const std::string text = "a, b; c: d | e @ f\n[/s.ok]", body = ToBase64("en:" + text);
    Told(ben);
    Say(ada, "conv base 1001/1002 send 1002:Ben:0:_:0 " + body + " en");
    const std::string got = Told(ben);
    EXPECT_NE(got.find("conv client 1001/1002 info 0;1001:Ada:0:en:1:"), got.npos) << got;
    EXPECT_NE(got.find(";0;" + body + ";"), got.npos) << got;
    EXPECT_NE(got.find(" mcount 1 1 "), got.npos) << got;
    Told(eve);
    EXPECT_EQ(Say(eve, "conv srv 1001/1002 1001 observe 2"), "");
    EXPECT_EQ(Say(eve, "conv base 1001/1002 send 1002:Ben:0:_:0 " + body + " en"), "");

    Start();
    server::Player& again = Come("Ben");
    Told(again);
    EXPECT_NE(Say(again, "conv base 0/0 enum").find(" mcount 1 1 "), std::string::npos);
    const std::string letters = Say(again, "conv srv 1001/1002 1002 observe 2");
    const size_t id = letters.find("message ") + 8;
    const std::string read = "conv srv 1001/1002 1002 read " + letters.substr(id, letters.find(';') - id) + " 1";
    EXPECT_NE(Say(again, read).find(" mcount 1 0 "), std::string::npos) << "another device hasn't loaded it";
    EXPECT_EQ(Say(again, read), "");
    Say(again, "conv srv 1001/1002 1002 plstate -2");
    Told(again);
    server::Player& ada2 = Come("Ada");
    EXPECT_NE(Say(ada2, "conv base 1001/1002 send 1002:Ben:0:_:0 " + body + " en").find("1002:Ben:0:en:-2:"),
        std::string::npos);
}

TEST_F(LetterTests, LettersStayDeletedForThePlayerWhoDeletedThem) {
    Start();
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    const auto write = [&](const std::string& text) {
        Say(ada, "conv base 1001/1002 send 1002:Ben:0:_:0 " + ToBase64("en:" + text) + " en");
        return Told(ben);
    };
    const auto reads = [&](server::Player& who, const std::string& text) {
        const std::string letters = Say(who, fmt::format("conv srv 1001/1002 {} observe 2", who.Id));
        return letters.find(ToBase64("en:" + text)) != letters.npos;
    };
    write("old");
    Say(ben, "conv srv 1001/1002 1002 plstate -1");
    EXPECT_NE(write("new").find(" mcount 1 1 "), std::string::npos);
    EXPECT_TRUE(reads(ben, "new") && !reads(ben, "old"));
    EXPECT_TRUE(reads(ada, "new") && reads(ada, "old")) << "she has kept them";

    Say(ben, "conv srv 1001/1002 1002 plstate -1");
    Say(ada, "conv srv 1001/1002 1001 plstate -1");
    EXPECT_NE(write("newest").find(" mcount 1 1 "), std::string::npos);
    EXPECT_TRUE(reads(ben, "newest")) << "written in the same moment as the first one";
}

TEST_F(LetterTests, LettersOfIgnoredPlayersAreNotDelivered) {
    Start();
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    const std::string letter = "conv base 1001/1002 send 1002:Ben:0:_:0 " + ToBase64("en:Hello") + " en";
    Say(ben, "chat base none /ignore 1001:Ada:0");
    Say(ada, letter);
    EXPECT_EQ(Told(ben), "");
    Say(ben, "chat base none /allow 1001");
    Say(ada, letter);
    EXPECT_NE(Told(ben).find(" mcount 1 1 "), std::string::npos) << "the first one isn't kept, either";
}

TEST_F(LetterTests, FriendRequestsCanBeAcceptedAndFriendsRemoved) {
    Start();
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    Told(ben);
    const std::string asked = Say(ada, "friend base 0/0 reqv 1002 Ben _ 0 1 102");
    EXPECT_NE(asked.find("friend client 1001/1002 info 0;1001:1:259200:Ada:0|0|:1:0:0:"), asked.npos) << asked;
    Say(ada, "friend srv 1001/1002 1001 plstate 1");  // refused, since only Ben can say this
    EXPECT_EQ(Told(ben).find(";1002:1:"), std::string::npos);
    Say(ben, "friend srv 1001/1002 1002 plstate 1");
    EXPECT_NE(Told(ada).find(";1002:1:"), std::string::npos);
    Start();
    EXPECT_NE(Say(Come("Ada"), "friend base 0/0 enum").find(";1002:1:"), std::string::npos);
    Say(Come("Ada"), "friend srv 1001/1002 1001 plstate -1");
    EXPECT_EQ(GetCommunity().Record().Friendships.size(), 0u);

    Say(Come("Ada"), "friend base 0/0 reqv 1002 Ben _ 0 1 102");
    Say(Come("Ada"), "chat base none /ignore 1002:Ben:0");
    Say(Come("Ben"), "friend srv 1001/1002 1002 plstate 1");
    EXPECT_EQ(GetCommunity().Record().Friendships.size(), 0u) << "nobody is a friend of whom they have blocked since";
}

TEST_F(LetterTests, ComputerPlayersWriteAboutWhatHappened) {
    Start(true);
    server::Player& ada = Come("Ada");
    Network::Run([&] { GetCommunity().OnPlayerAction(ada, {.Is = server::PlayerAction::Kind::RAID_WON}); });
    for (int i = 0; i < 10; ++i) Pass(20);
    std::string told = Told(ada);
    EXPECT_NE(told.find("friend client 1001/2001 info 0;2001:1:"), told.npos) << told;
    EXPECT_NE(told.find("I moved in on the same day"), told.npos) << told;
    Say(ada, "friend srv 1001/2001 1001 plstate 1");
    for (int i = 0; i < 10; ++i) Pass(20);
    told = Told(ada);
    EXPECT_NE(told.find("conv client 1001/2001 message "), told.npos) << told;
    const size_t letters = ada.Social.Letters.size();
    Go(ada);
    Start(true);
    Come("Ada");
    for (int i = 0; i < 100; ++i) Pass(20);
    EXPECT_EQ(GetCommunity().Record().Conversations.size(), 1u);  // the letter isn't sent twice
    EXPECT_EQ(Come("Ada").Social.Letters.size(), letters);
}

// If a lesson has read a letter to the player, the letter must be in the list afterwards, but not as a new one.
TEST_F(LetterTests, LettersReadOutInALessonAreNotNew) {
    for (const bool isRead : {false, true}) {
        if (mServer) mServer->Close();
        mServer = nullptr;
        std::filesystem::remove_all(mFolder);
        Start(true);
        server::Player& ada = Come("Ada");
        const int hale = GetCommunity().GetComputerPlayers().Find("Corvin Hale")->Id;
        const auto wait = [&] {
            for (int minute = 0; minute < 15; ++minute) Pass(60);
        };
        const auto set = [&](const char* type, const std::string& key, const Value& value) {
            mServer->Change([&](server::ServerOptions& options, server::World&) {
                options.HasLessons = isRead;
                server::BaseChange(ada.Base, mServer->GetDefinitions()).Set(*ada.Base.Find(type), key, value);
            });
            wait();
        };
        const auto find = [&]() -> const server::Letter* {
            for (const server::Conversation& conversation : GetCommunity().Record().Conversations)
                if (conversation.Second == hale || conversation.First == hale) return &conversation.Letters.front();
            return nullptr;
        };
        set("Missions", "MIS_NAV_RAI_01.state", "claim");
        EXPECT_FALSE(find()) << "his people were beaten in the ring, and haven't been here yet";
        Network::Run([&] { GetCommunity().OnPlayerAction(ada, {.Is = server::PlayerAction::Kind::RAID_WON}); });
        wait();
        EXPECT_EQ(find() != nullptr, !isRead) << "nobody has read it out yet";
        set("ScriptTriggerSystem", "triggers.LS_HALE_INVOICE.state", 1);
        ASSERT_TRUE(find());
        EXPECT_EQ(find()->IsRead, isRead);
    }
}

// If there was no quiet moment to read out a letter in a lesson, it isn't read out later. It must be in the list as a
// new one.
TEST_F(LetterTests, LettersNotReadOutInALessonAreNew) {
    Start(true);
    server::Player& ada = Come("Ada");
    const int hale = GetCommunity().GetComputerPlayers().Find("Corvin Hale")->Id;
    mServer->Change([&](server::ServerOptions& options, server::World&) {
        options.HasLessons = true;
        ada.Social.StoryDates[server::story::FIRST_RAID_LOST] = Clock::UnixMilliseconds();
    });
    const auto isHeard = [&] {
        return server::NumberIn(ada.Base.Find("ScriptTriggerSystem")->Values, "triggers.LS_HALE_RECEIPT.state") == 1;
    };
    for (const bool isLate : {false, true}) {
        for (int minute = 0; minute < 15; ++minute) Pass(60);
        EXPECT_EQ(isHeard(), isLate);
    }
    const auto& all = GetCommunity().Record().Conversations;
    const auto his = std::ranges::find_if(
        all, [&](const auto& one) { return one.First == hale || one.Second == hale; });
    ASSERT_NE(his, all.end());
    EXPECT_FALSE(his->Letters.front().IsRead);
}

// A computer player who sleeps answers in the morning, but at once if somebody needs help.
TEST_F(LetterTests, SleepingComputerPlayersAnswerOnlyEmergencies) {
    constexpr int64_t DAY = server::Calendar::DAY;
    mClock.SetDate(1'700'000'000'000 / DAY * DAY);
    Start(true);
    server::Player& ada = Come("Ada");
    Network::Run([&] { GetCommunity().SetDay(1, 2); });  // Theo comes at six o'clock
    for (const auto& [text, isAnswered] : {std::pair("Hello Theo!", false), {"I don't want to live any more", true}}) {
        Told(ada);
        Say(ada, "conv base 1001/2028 send 2028:Theo:0:_:0 " + ToBase64("en:" + std::string(text)) + " en");
        std::string told;
        for (int i = 0; i < 12; ++i) Pass(10), told += Told(ada);
        EXPECT_EQ(told.find(";2028;") != told.npos, isAnswered) << text << "\n" << told;
    }
}

// A computer player asks something in a letter. There must be a reaction to yes, to no and to any other answer, and
// only once.
TEST_F(LetterTests, ComputerPlayersReactToAnswersToTheirQuestions) {
    mClock.SetDate(1'700'000'000'000);
    Start(true);
    server::Player& ada = Come("Ada");
    int asker = 0;
    const auto answerTo = [&](const std::string& text) {
        Pass(10);
        Network::Run([&] { ada.Social.Answers.clear(); });
        Say(ada, fmt::format("conv base 1001/{0} send {0}:_:0:_:0 {1} en", asker, ToBase64("en:" + text)));
        return ada.Social.Answers.empty() ? "" : ada.Social.Answers[0].Text;
    };
    const Json letters = GetCommunity().Read("Letters");
    for (const char* list : {"letters", "members"})
        for (const Json& letter : letters.at(list)) {
            const std::string text = letter.at("text");
            const Json replies = letter.value("replies", Json::object());
            EXPECT_TRUE(text.find('?') == text.npos || replies.size() == 3) << text;
            if (replies.empty()) continue;
            asker = GetCommunity().GetComputerPlayers().Find(letter.at("from").get<std::string>())->Id;
            const std::string any = replies.at("any");
            for (const auto& [answer, wanted] : {std::pair("Yes, that's me!", replies.value("yes", any)),
                     {"No problem!", replies.value("yes", any)}, {"No, I have no plants", replies.value("no", any)},
                     {"Potatoes and leeks.", any}, {"Do you think that's ok?", any}}) {
                Network::Run([&] { GetCommunity().Get<server::Conversations>().Send(asker, ada.Id, text); });
                EXPECT_EQ(answerTo(answer), wanted) << text;
            }
            EXPECT_EQ(answerTo("We miss you!").find(any), std::string::npos);
            EXPECT_EQ(answerTo("Hm."), "");
            Network::Run([&] { GetCommunity().Get<server::Conversations>().Send(asker, ada.Id, text); });
            EXPECT_NE(answerTo("When does the war begin?").find(" at "), std::string::npos) << text;
        }
}

TEST_F(LetterTests, ComputerPlayersAnswerQuestionsAboutPrices) {
    constexpr int64_t DAY = server::Calendar::DAY;
    mClock.SetDate(1'700'000'000'000 / DAY * DAY + 15 * server::Calendar::HOUR);
    Start(true);
    server::Player& ada = Come("Ada");
    Network::Run([&] { GetCommunity().SetDay(1, 15); });
    Told(ada);
    Say(ada, "conv base 1001/2042 send 2042:Hadrin:0:_:0 " + ToBase64("en:How much for two turrets?") + " en");
    std::string told;
    for (int i = 0; i < 12; ++i) Pass(10), told += Told(ada);
    EXPECT_NE(told.find(ToBase64("en:Turrets you build yourse")), told.npos) << told;
}

// Letters for the members of an alliance mustn't reach others, and computer players who are away mustn't write.
TEST_F(LetterTests, LettersForAnAllianceReachOnlyItsMembers) {
    constexpr int64_t DAY = server::Calendar::DAY;
    for (const auto& [alliance, tag] : {std::pair(14, "VRM"), {11, "LAMP"}}) {
        if (mServer) mServer->Close();
        mServer = nullptr;
        std::filesystem::remove_all(mFolder);
        mClock.SetDate(1'700'000'000'000 / DAY * DAY + 20 * server::Calendar::HOUR);
        Start(true);
        Network::Run([&] { GetCommunity().SetDay(1, 20); });
        ASSERT_FALSE(Come("Ada").Social.Alliance);
        server::Player& member = Come("Ada");
        Network::Run([&] { member.Social.Alliance = alliance; });
        const Json letters = GetCommunity().Read("Letters");
        std::map<std::string, std::string> isFor;
        for (const char* list : {"letters", "members"})
            for (const Json& letter : letters.at(list)) isFor[letter.at("text")] = letter.value("in", "");
        for (int day = 1; day < 30; ++day) {
            server::Player& ada = Come("Ada");
            for (int minute = 0; minute < 90; ++minute) Pass(60);
            Go(ada), Go(ada), Go(ada);
            Pass(22.5 * 3600);
        }
        int own = 0;
        for (const server::Conversation& conversation : GetCommunity().Record().Conversations)
            for (const server::Letter& letter : conversation.Letters) {
                const std::string& in = isFor.at(letter.Text);
                EXPECT_TRUE(in.empty() || in == tag) << letter.Text;
                own += in == tag;
                const server::ComputerPlayer* from = GetCommunity().GetComputerPlayers().Find(letter.From);
                EXPECT_FALSE(
                    GetCommunity().GetComputerPlayers().IsAway(*from, GetCommunity().GetCalendar(), letter.Date))
                    << letter.Text;
            }
        EXPECT_GE(own, 3) << tag;
    }
}

}  // namespace qd
