#include "LocalServer/Lessons.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Tests/LocalServer/BaseRulesTest.h"
#include "Tests/LocalServer/GatewayClient.h"

namespace qd {
namespace {

TEST_F(BaseRulesTests, EvaluatesTheConditionsOfLessons) {
    const struct {
        const char* Condition;
        bool Holds;
    } ROWS[] = {{"start", true}, {"", true}, {"!start", false}, {"own OreMineA", true}, {"own OreMineA 2", false},
        {"start & own OreMineA 2", false}, {"bridge 1", true}, {"bridge 2", false}, {"open MIS_CON_RES_03", true},
        {"done MIS_CON_RES_03", false}, {"open MIS_NAV_BAT_01", false}, {"out", false}, {"fighting", false},
        {"led", false}, {"raided", false}, {"repelled Hale", false}, {"nonsense", false}};

    for (const auto& row : ROWS)
        EXPECT_EQ(server::Holds(server::BaseChange(*mBase, mDefinitions), row.Condition), row.Holds) << row.Condition;
    mBase->Objects.push_back({.Id = 900,
        .Type = "BattleResult",
        .Values = {{"outcome", "1"}, {"attackerId", "501"}, {"loser", "Corvin Hale"}}});
    EXPECT_TRUE(server::Holds(server::BaseChange(*mBase, mDefinitions), "repelled Hale & !repelled Toll"));
    mBase->Objects.push_back({.Id = 902, .Type = "BattleResult", .Values = {{"outcome", "0"}, {"attackerId", "501"}}});
    EXPECT_TRUE(server::Holds(server::BaseChange(*mBase, mDefinitions), "robbed"));
    mBase->Objects.push_back({.Id = 903, .Type = "BattleResult", .Values = {{"outcome", "1"}, {"attackerId", "501"}}});
    EXPECT_FALSE(server::Holds(server::BaseChange(*mBase, mDefinitions), "robbed")) << "the last raid was held off";
    Begin();
    EXPECT_FALSE(server::Holds(server::BaseChange(*mBase, mDefinitions), "spare")) << "each ship has a fleet";
    mBase->Objects.push_back({.Id = 901, .Type = "HullA"});
    EXPECT_TRUE(server::Holds(server::BaseChange(*mBase, mDefinitions), "spare"));
    EXPECT_EQ(server::FindUnknownCheck("start & !nonsense 3"), "nonsense");
}

TEST(LessonBookTest, TextsOfAllLessonsExist) {
    server::LessonBook book;
    std::string problem, text;
    Json texts;
    ASSERT_TRUE(book.Load("LocalServer/Lessons.json", problem)) << problem;
    ASSERT_TRUE(ReadFile("Content/text/en_US.json", text) && ParseJson(text, texts));
    for (const server::Lesson& lesson : book.Lessons())
        for (const server::Lesson::Step& step : lesson.Steps)
            EXPECT_TRUE(texts.contains(step.Text) && texts.contains("person_" + step.Person))
                << lesson.Id << ": " << step.Text;
    for (const server::Lesson& lesson : book.Lessons())
        EXPECT_TRUE(lesson.Unless.empty() || server::story::IsKnownEvent(lesson.Unless)) << lesson.Id;
    // If a lesson reads out a letter, the letter must have the same text in the player's list.
    Json letters;
    ASSERT_TRUE(ReadFile("LocalServer/Community/Letters.json", text) && ParseJson(text, letters));
    for (const Json& letter : letters.at("letters")) {
        const std::string told = letter.value("told", "");
        const auto lesson = std::ranges::find(book.Lessons(), told, &server::Lesson::Id);
        if (told.empty()) continue;
        ASSERT_NE(lesson, book.Lessons().end()) << told;
        EXPECT_EQ(texts.at(lesson->Steps[0].Text), letter.at("text")) << told;
    }
}

// Imitates a client that runs scripts and answers their questions.
struct LessonTest : testing::Test {
    LessonTest() {
        std::string problem;
        mServer = server::LocalServer::Open({}, problem);
        EXPECT_TRUE(mServer) << problem;
        mServer->Change([](server::ServerOptions& options, server::World&) { options.HasLessons = true; });
    }

    ~LessonTest() override {
        mClient.reset();
        mServer->Close();
        SetRootCertificates({});
    }

    void Join() {
        mClient = std::make_unique<GatewayClient>(*mServer);
        mClient->SignIn("mockid", "1");
        mClient->SendLine("c 1");
        mClient->SendLine("vb 1");
    }

    // Answers questions until this text comes, such as "lesson_welcome_1".
    bool ReadUntil(std::string_view part) {
        for (int i = 0; i < 100; ++i) {
            const std::string heard = mRest + mClient->WaitFor("\n");
            mRest.clear();
            if (heard.empty()) return false;
            for (const std::string_view line : Split(heard, '\n')) {
                const auto words = Split(line, ',');
                const auto isAnswered = [&](const server::ScriptOrder& order) {
                    return order.IsAnswered && words.size() > 5 && words[0] == "crs" && words[5] == order.Command;
                };
                if (std::ranges::any_of(server::SCRIPT_ORDERS, isAnswered))
                    mClient->SendLine("c " + std::string(words[1]) + " r," + std::string(words[2]));
            }
            if (heard.find(part) != heard.npos) return true;
        }
        return false;
    }

    Ref<server::LocalServer> mServer;
    std::unique_ptr<GatewayClient> mClient;
    std::string mRest;
};

TEST_F(LessonTest, ContinuesAfterANewConnectionAndCanBeEnded) {
    Join();
    ASSERT_TRUE(ReadUntil("lesson_welcome_1"));
    EXPECT_TRUE(ReadUntil("lesson_welcome_2"));
    Join();  // connects again, as after a lost connection
    EXPECT_TRUE(ReadUntil("s,13,activeId,LS_WELCOME"));
    EXPECT_TRUE(ReadUntil("lesson_welcome_2"));
    mClient->SendLine("c 34 b");
    EXPECT_TRUE(ReadUntil("v,13,stc,LS_WELCOME")) << "the mine is empty";
    EXPECT_TRUE(ReadUntil("lesson_build_1"));
    mClient->SendLine("c 13 c,LS_BUILD");
    EXPECT_TRUE(ReadUntil("i,13,triggers.LS_BUILD.state,1"));
    Join();
    EXPECT_EQ(mClient->WaitFor("hs\n").find("nsc"), std::string::npos);
    mClient->SendLine("getskip");
    EXPECT_NE(mClient->WaitFor("getskip").find("v,-1,getskip,-1"), std::string::npos) << "no lesson is left for now";
    mClient->SendToMap(100, "n 100");
    EXPECT_TRUE(ReadUntil("lesson_gate_1")) << "a gate is to be seen";
}

// If the player asks for a lesson, it must come before one that still waits for a quiet moment.
TEST_F(LessonTest, RequestedLessonsComeBeforeWaitingOnes) {
    Join();
    ASSERT_NE(mClient->WaitFor("waitForQuiet").find("LS_WELCOME"), std::string::npos);
    mClient->SendLine("c 13 t,LS_SHIP");
    ASSERT_TRUE(ReadUntil("s,13,activeId,LS_SHIP"));
    EXPECT_TRUE(ReadUntil("lesson_welcome_1")) << "it comes again";
    mClient->SendLine("c 13 t,LS_SHIP");
    EXPECT_TRUE(ReadUntil("lesson_welcome_2")) << "now it is heard to its end";
}

TEST_F(LessonTest, EndsWhenThePlayerDoesSomethingElse) {
    Join();
    ASSERT_TRUE(ReadUntil("lesson_welcome_2"));  // the lesson now waits until the player empties the mine
    mServer->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, mServer->GetDefinitions());
        server::BaseObject& missions = *base.Base.Find("Missions");
        base.Set(missions, "MIS_CON_RES_03.state", "claim");
        base.Set(missions, "MIS_NAV_BAT_01.state", "visible");
    });
    EXPECT_TRUE(ReadUntil("lesson_scout_1"));
}

TEST_F(LessonTest, IsOfferedOnlyWhileItIsUseful) {
    Join();
    ASSERT_TRUE(ReadUntil("lesson_welcome_2"));
    const auto set = [&](const char* mission, const char* state) {
        mServer->Change([&](server::ServerOptions&, server::World& world) {
            server::BaseChange base(world.Players().front()->Base, mServer->GetDefinitions());
            base.Set(*base.Base.Find("Missions"), std::string(mission) + ".state", state);
        });
    };
    set("MIS_CON_RES_03", "claim");
    set("MIS_CON_UPG_05", "visible");
    EXPECT_TRUE(ReadUntil("triggers.LS_SHIP.state,0"));
    set("MIS_CON_UPG_05", "claim");
    EXPECT_TRUE(ReadUntil("triggers.LS_SHIP.state,1"));
}

}  // namespace
}  // namespace qd
