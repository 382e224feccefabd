#include "LocalServer/Social/Chat/Chat.h"
#include "Platform/Base/Json.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

using ChatTests = SocialTest;

}  // namespace

TEST_F(ChatTests, MessagesReachOnlyTheirChannel) {
    Start();
    server::Player& ada = Come("Ada");
    EXPECT_NE(Told(ada).find("chat client map_101 join ok\nchat client map_100 join ok\n"), std::string::npos);
    server::Player& ben = Come("Ben:|@, x");
    Told(ada), Told(ben);

    const std::string said = Say(ada, "chat base map_100 Hello, all: {a} | b @ c");
    EXPECT_NE(said.find("@1001:Ada:0@0:"), said.npos) << said;
    EXPECT_TRUE(said.ends_with("@en@@Hello, all: {a} | b @ c\n")) << said;
    EXPECT_EQ(Told(ben), said);
    // the map of Ben's planet, which isn't open for Ada
    EXPECT_EQ(Say(ada, "chat base map_102 Hello"), "chat client map_102 leave gone\n");
    EXPECT_EQ(Told(ben), "");

    EXPECT_EQ(Say(ada, "chat base grp_Alpha /join"), "chat client grp_Alpha join ok\n");
    Say(ben, "chat base grp_Alpha /join");
    EXPECT_EQ(Told(ada), "chat client grp_Alpha mjoin 1002:Ben...._x:0\n");
    EXPECT_EQ(Say(ada, "chat base grp_Alpha /group"), "chat client grp_Alpha group 1001:Ada:0,1002:Ben...._x:0\n");
    Go(ben);
    EXPECT_NE(Told(ada).find("chat client grp_Alpha mleave 1002:Ben...._x:0 left\n"), std::string::npos);
}

TEST_F(ChatTests, MessagesOfIgnoredPlayersAndSpammersAreNotSent) {
    Start();
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    Told(ada);
    EXPECT_EQ(Say(ada, "chat base none /ignore 1002::0"), "chat client none list 1002:Ben:0\n");
    Say(ben, "chat base map_100 Hello");
    Say(ben, "chat base map_100 /pm 1001 psst");
    EXPECT_EQ(Told(ada), "");
    EXPECT_EQ(Say(ada, "chat base none /allow 1002"), "chat client none list \n");
    EXPECT_NE(Say(ben, "chat base map_100 /pm Ada psst").find("@1:"), std::string::npos);
    EXPECT_NE(Told(ada).find("@en@@psst"), std::string::npos);
    std::string last;
    for (int i = 0; i < 9; ++i) last = Say(ben, "chat base map_100 again");
    EXPECT_EQ(last, "chat client map_100 muted 30\n");
}

TEST_F(ChatTests, PrivateMessagesUseTheLongestMatchingName) {
    Start();
    server::Player &ada = Come("Ada"), &jun = Come("Jun"), &other = Come("Jun Okada");
    Told(jun);
    Told(other);
    Say(ada, "chat base map_100 /pm Jun Okada psst");
    EXPECT_EQ(Told(jun), "");
    EXPECT_NE(Told(other).find("@en@@psst"), std::string::npos);
}

// Tries all examples in `Answers.json`. Each must get the answer beside which it is written.
TEST_F(ChatTests, ComputerPlayersUnderstandTheExampleSentences) {
    Start(true);
    server::ChatTexts texts;
    texts.Load(GetCommunity());
    const Json answers = GetCommunity().Read("Answers");
    for (const auto& [wanted, sentences] : answers.at("examples").items())
        for (const std::string sentence : sentences) {
            const server::ComputerPlayer* about = nullptr;
            const server::ChatTexts::Intent* intent = texts.Understand(
                sentence, GetCommunity().GetComputerPlayers(), about);
            EXPECT_EQ(intent ? intent->Id : "", wanted) << sentence;
        }
}

// Checks every text in the documents for the chat: it must fit on one line, its speaker must exist and be there at that
// time, and each placeholder must be filled in.
TEST_F(ChatTests, AllTextsAreValid) {
    Start(true);
    server::ChatTexts texts;
    texts.Load(GetCommunity());
    const Json chat = GetCommunity().Read("Chat"), answers = GetCommunity().Read("Answers"),
               letters = GetCommunity().Read("Letters"), people = GetCommunity().Read("People");
    const std::string places = chat.at("about").get<std::string>() + answers.at("about").get<std::string>();
    std::set<std::string> moving;
    for (const Json& move : people.at("moves").at("list"))
        moving.insert(GetCommunity().GetComputerPlayers().Find(move.at("who").get<int>())->Name);

    const auto check = [&](std::string_view text, size_t most = 210) {
        EXPECT_TRUE(!text.empty() && text[0] != '/' && text.find_first_of("{}@\n") == text.npos) << text;
        EXPECT_LE(Utf16Length(text), most) << text;
        for (size_t at = 0; (at = text.find('[', at)) != text.npos; ++at) {
            const size_t end = text.find(']', at);
            ASSERT_NE(end, text.npos) << text;
            std::string place(text.substr(at, end - at + 1));
            place[1] = static_cast<char>(std::tolower(place[1]));
            const bool isTime = place.ends_with(".begins]") || place.ends_with(".ends]");
            const bool isKnown = isTime
                ? texts.Events.contains(place.substr(1, place.find('.') - 1))
                : places.find(place) != places.npos || texts.Fill.contains(place.substr(1, place.size() - 2));
            EXPECT_TRUE(isKnown) << place << " in " << text;
        }
    };
    const auto checkAll = [&](const server::Voiced& lines) {
        for (const auto& [voice, all] : lines)
            for (const std::string& line : all) check(line);
    };
    std::set<std::string> first;
    const auto checkTalk = [&](const server::ChatTexts::Setting& setting, const std::vector<std::string>& say) {
        EXPECT_TRUE(first.insert(say.at(0)).second) << say[0] << " stands there twice";
        for (const auto& [name, tag] : setting.Where)
            EXPECT_TRUE(GetCommunity().GetComputerPlayers().Find(name)) << name;
        for (const std::string& line : say) {
            const std::string name = line.substr(0, line.find(": "));
            const server::ComputerPlayer* who = GetCommunity().GetComputerPlayers().Find(name);
            ASSERT_TRUE(who) << line;
            // Computer players without an alliance can join an alliance of players.
            const std::string_view tag = who->Alliance ? GetCommunity().TagOf(who->Alliance) : "own";
            EXPECT_TRUE(!setting.IsForMembers() || tag == setting.In || moving.contains(name)) << line;
            check(std::string_view(line).substr(name.size() + 2));
        }
    };
    for (const auto& [occasion, lines] : texts.Lines) checkAll(lines);
    for (const server::ChatTexts::Talk& talk : texts.Talks) checkTalk(talk, talk.Say);
    for (const auto& [name, tale] : texts.Tales)
        for (const auto& part : tale.Parts) checkTalk(tale, part);
    for (const server::ChatTexts::Intent& intent : texts.Intents)
        for (const server::Voiced* lines : {&intent.Says, &intent.Self, &intent.Absent, &intent.Knows})
            checkAll(*lines);
    for (const char* list : {"letters", "members"})
        for (const Json& letter : letters.at(list)) {
            EXPECT_TRUE(GetCommunity().GetComputerPlayers().Find(letter.at("from").get<std::string>()))
                << letter.at("from");
            check(letter.at("text").get<std::string>(), 300);
        }
}

// The computer player who is addressed must answer, or another one if that one is away. Dates and prices in the answer
// must be right.
TEST_F(ChatTests, TheAddressedComputerPlayerAnswers) {
    constexpr int64_t DAY = server::Calendar::DAY;
    mClock.SetDate(1'700'000'000'000 / DAY * DAY);
    Start(true);
    const Json asked = GetCommunity().Read("Answers").at("asked");
    server::Player& ada = Come("Ada");
    Network::Run([&] {
        GetCommunity().SetDay(1, 18);
        ada.Social.Alliance = 11;
    });
    for (const Json& question : asked) {
        const std::string text = question.at("say");
        mClock.Advance(60);
        Network::Run([&] {
            GetCommunity().SetDay(question.value("day", 1), question.at("hour"));
            ada.Social.Chat.Planned.clear(), ada.Social.Chat.Reactions.clear(), ada.Social.Chat.Heard.clear();
            ada.Social.Chat.Answered.clear();
            ada.Social.Chat.Next = Clock::UnixMilliseconds() + DAY;
        });
        Say(ada, (question.at("in") == "planet" ? "chat base map_101 " : "chat base aln_11 ") + text);
        ASSERT_FALSE(ada.Social.Chat.Planned.empty()) << text;
        const server::PlannedLine& answer = ada.Social.Chat.Planned.front();
        EXPECT_LE(ada.Social.Chat.Planned.back().At - answer.At, 4000) << "another one speaks of the last question";
        const std::string who = GetCommunity().GetComputerPlayers().Find(answer.Who)->Name;
        const auto isOneOf = [&](const char* list) {
            return question.contains(list) && std::ranges::count(question.at(list), Json(who)) > 0;
        };
        EXPECT_TRUE(!question.contains("by") || isOneOf("by")) << text << " " << who << ": " << answer.Text;
        EXPECT_FALSE(isOneOf("not")) << text << " " << who << ": " << answer.Text;
        EXPECT_NE(answer.Text.find(question.value("with", "")), std::string::npos) << text << " " << answer.Text;
        EXPECT_EQ(answer.Text.find(question.value("without", "[")), std::string::npos) << text << " " << answer.Text;
        EXPECT_EQ(answer.Text.find('['), std::string::npos) << answer.Text;
    }
}

// Computer players stop chatting after a while, but must always answer a real question.
TEST_F(ChatTests, ComputerPlayersStopChattingButAnswerQuestions) {
    mClock.SetDate(1'700'000'000'000 / server::Calendar::DAY * server::Calendar::DAY + 20 * server::Calendar::HOUR);
    Start(true);
    server::Player& ada = Come("Ada");
    const auto isAnswered = [&](const char* text) {
        Pass(10);
        Network::Run([&] { ada.Social.Chat.Planned.clear(); });
        Say(ada, std::string("chat base map_101 ") + text);
        return !ada.Social.Chat.Planned.empty();
    };
    for (const char* text : {"hello", "how are you?", "thanks", "gg", "tell me a joke", "sorry", "sing!", "I'm hungry"})
        EXPECT_TRUE(isAnswered(text)) << text;
    EXPECT_FALSE(isAnswered("what's your favourite colour?"));
    for (const char* text : {"are you real people?", "how do I get more ore", "where do I get ore", "good night all"})
        EXPECT_TRUE(isAnswered(text)) << text;
}

TEST_F(ChatTests, ComputerPlayersOnlyAnswerDuringABattle) {
    mClock.SetDate(1'700'000'000'000 / server::Calendar::DAY * server::Calendar::DAY + 20 * server::Calendar::HOUR);
    Start(true);
    server::Player& ada = Come("Ada");
    for (int i = 0; i < 30; ++i) Pass(10);
    Network::Run([&] { ada.Base.Fights.push_back({.Enemy = "Hale", .BattleId = 1}); });
    Told(ada);  // ignores what was said before
    std::string told;
    for (int i = 0; i < 120; ++i) Pass(10), told += Told(ada);
    EXPECT_EQ(told.find(" say "), told.npos) << told;
    Say(ada, "chat base map_101 My base is under attack!!");
    for (int i = 0; i < 3; ++i) Pass(5);
    EXPECT_NE((told = Told(ada)).find("storage"), told.npos) << told;
}

// If an event ends within hours, a player who signs in must read that it ends, and not also that it has begun.
TEST_F(ChatTests, EventsAboutToEndAreNotAnnouncedAsNew) {
    constexpr int64_t MINUTE = 60'000;
    for (const int left : {400, 200, 181, 179}) {
        if (mServer) mServer->Close();
        std::filesystem::remove_all(mFolder);
        mClock.SetDate(1'700'000'000'000 / server::Calendar::DAY * server::Calendar::DAY + 20 * server::Calendar::HOUR);
        Start(true);
        const Json lines = GetCommunity().Read("Chat").at("lines");
        server::Player& ada = Come("Ada");
        SetBridge(ada, 3);
        const int64_t now = Clock::UnixMilliseconds();
        Network::Run([&] { ada.Base.LastHunt = {now - MINUTE, now + left * MINUTE, now + left * MINUTE}; });
        std::string told;
        for (int i = 0; i < 90; ++i) Pass(10), told += Told(ada);
        const auto isHeard = [&](const char* occasion) {
            const auto isSaid = [&](const std::string& line) { return told.find("@" + line + "\n") != told.npos; };
            return std::ranges::any_of(lines.at(occasion), [&](const Json& voice) {
                return std::ranges::any_of(voice, [&](const Json& line) { return isSaid(line); });
            });
        };
        EXPECT_EQ(isHeard("hunt.open"), left == 400) << left;
        EXPECT_EQ(isHeard("hunt.last"), left < 190) << left;
        Go(ada);
        mServer->Close();
        mServer = nullptr;
    }
}

// In a file of an earlier version, stories have no date, a vote has no count, and a letter brings more now. The game
// must go on with it.
TEST_F(ChatTests, WorksWithWorldsOfEarlierVersions) {
    constexpr int64_t DAY = server::Calendar::DAY;
    mClock.SetDate(1'700'000'000'000 / DAY * DAY + 19 * server::Calendar::HOUR);
    Start(true);
    server::Player& ada = Come("Ada");
    Network::Run([&] { GetCommunity().SetDay(40, 19); });
    const int64_t now = Clock::UnixMilliseconds();
    const Json letters = GetCommunity().Read("Letters");
    std::string lamp;
    for (const Json& letter : letters.at("letters"))
        if (letter.value("reaches", "") == "lamp lit") lamp = letter.at("text");
    server::SocialRecord& record = ada.Social;
    Network::Run([&] {
        record.Since = now - 39 * DAY, record.Joined = now - 38 * DAY, record.LastSeen = now - DAY;
        record.Alliance = 11;
        record.StoryDates = {{"joined", record.Joined}, {"vote over", now - DAY / 2}};
        record.Letters = {{server::CaptainChat::KeyOf(lamp), now - 11 * DAY}};
        record.Chat.Tales = {{"names", 5}};
    });
    std::string told;
    for (int i = 0; i < 180; ++i) Pass(30), told += Told(ada);
    EXPECT_EQ(told.find("0 to 0"), told.npos) << told;
    EXPECT_EQ(record.Chat.Tales["names"], 5);
    EXPECT_TRUE(record.StoryDates.contains("lamp lit"));
}

TEST_F(ChatTests, ComputerPlayersTalkWhileThePlayerIsOnline) {
    mClock.SetDate(1'700'000'000'000 / server::Calendar::DAY * server::Calendar::DAY + 20 * server::Calendar::HOUR);
    Start(true);
    server::Player& ada = Come("Ada");
    Told(ada);
    std::string early, late;
    for (int i = 0; i < 290; ++i) Pass(1);
    EXPECT_EQ((early = Told(ada)).find(" say "), early.npos) << early;  // nobody speaks to new players at first
    for (int i = 0; i < 20 * 60; ++i) Pass(1);
    EXPECT_NE((late = Told(ada)).find(" say "), late.npos);
    Say(ada, "chat base map_101 How do I repair my ships?");
    for (int i = 0; i < 10; ++i) Pass(1);
    EXPECT_NE((late = Told(ada)).find("repair"), late.npos) << late;
}

// Players of the same alliance or planet read the same chat. What was said to one of them mustn't be said again to the
// others.
TEST_F(ChatTests, NothingIsSaidTwiceToTwoPlayers) {
    constexpr size_t SHORT = 20;  // anybody may say "Why?" again
    Start(true);
    server::Player &ada = Come("Ada"), &ben = Come("Ben");
    for (server::Player* player : {&ada, &ben}) SetBridge(*player, 3), Say(*player, "alli base join 11");
    PassUntil(8, 17);
    for (int i = 0; i < 2 * 360; ++i) Pass(10);  // both are welcomed, maybe with the same words
    Told(ada);
    std::map<std::string, int> said;
    for (int i = 0; i < 24 * 360; ++i) {
        Pass(10);
        const std::string told = Told(ada);
        for (const std::string_view line : Split(told, '\n'))
            if (line.starts_with("chat client ") && line.find(" say ") != line.npos)
                ++said[std::string(line.substr(line.rfind('@')))];
    }
    EXPECT_GT(said.size(), 50u);
    for (const auto& [line, count] : said)
        EXPECT_TRUE(count == 1 || line.size() < SHORT) << count << " times: " << line;
}

}  // namespace qd
