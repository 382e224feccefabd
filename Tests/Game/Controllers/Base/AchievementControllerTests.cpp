#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/AchievementController.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Tests/Game/Comms/Messengers.h"
#include "Tests/Game/Comms/ScriptedGateway.h"

namespace qd {
namespace {

// Answers at once with what it is told to.
struct GamesService : PlatformComms {
    void RequestPlatformAchievementList(AchievementCallback callback) override {
        Told += "list; ";
        callback->Process(List);
    }
    void ReportAchievementProgress(Text id, int cur, int max, float progress, AchievementCallback callback) override {
        Told += std::string(id) + " " + ToText(cur) + "/" + ToText(max) + " " + ToText(progress) + "; ";
        callback->Process(Posted);
    }
    std::string Take() { return std::exchange(Told, {}); }
    PlatformAchievementResult List;
    PlatformAchievementPostResultDescr Posted;
    std::string Told;
};

}  // namespace

TEST(AchievementController, TellsTheGamesServiceOnlyWhatIsNew) {
    ScriptedGateway gateway;
    const auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    const auto messenger = New<Messenger>();
    const auto service = New<GamesService>();
    Config::Inst().BUILD_ENV = "live";
    const Ref<Context> node = Context::Root().Get("instances.base.12");
    Clock::Manual clock;
    TimeManager::Update();
    const auto controller = New<AchievementController>("12", node, New<BaseGatewayConnection>(*session->Provider, *messenger), service);
    auto pass = [&](int seconds) {
        for (; seconds > 0; --seconds) {
            clock.Advance(1);
            TimeManager::Update();
            Scheduler::Inst().Update();
        }
        return service->Take();
    };
    auto tell = [&](std::string_view name, std::string_view current, std::string_view maximum) {
        const std::string_view tokens[] = {"v", "12", "ac", name, current, maximum};
        EXPECT_TRUE(controller->DispatchEvent(tokens));
        return service->Take();
    };

    PlatformAchievementListResponseDescr list;
    list.needsRetry = true;
    service->List = list;
    controller->OnInitialBaseDataLoaded();
    controller->OnInitialBaseDataLoaded();
    EXPECT_EQ(pass(10), "list; list; list; ") << "asked again twice";
    EXPECT_EQ(tell("a", "1", "4"), "") << "too early";
    EXPECT_EQ(node->GetValueOrElse("enabled", 5), 0);

    list.needsRetry = false;
    for (const auto& [id, percent, cur, max] : {std::tuple{"qd_live_percent", 50.0f, 0, 0}, {"qd_live_count", 0.0f, 5, 10}}) {
        auto& one = list.achievements.emplace_back();
        one.id = id;
        one.percentComplete = percent;
        one.cur = cur;
        one.max = max;
    }
    service->List = list;
    controller->ResetAchievements();
    EXPECT_EQ(service->Take(), "list; ");
    EXPECT_EQ(node->GetValueOrElse("enabled", 5), 1);
    EXPECT_EQ(session->TakeSaidText(), "c 12 rp\n");
    const struct { std::string_view Name, Current, Maximum, Told; } ROWS[] = {
        {"new", "0", "4", ""}, {"new", "1", "4", "qd_live_new 1/4 25; "}, {"new", "1", "4", ""},
        {"percent", "1", "4", ""}, {"percent", "3", "4", "qd_live_percent 3/4 75; "},
        {"count", "5", "10", ""}, {"count", "6", "10", "qd_live_count 6/10 60; "},
        {"count", "x", "10", ""},
    };
    for (const auto& row : ROWS) EXPECT_EQ(tell(row.Name, row.Current, row.Maximum), row.Told) << row.Name << " " << row.Current;

    service->Posted.needsRetry = true;
    EXPECT_EQ(tell("new", "2", "4"), "qd_live_new 2/4 50; ");
    EXPECT_EQ(pass(10), "qd_live_new 2/4 50; qd_live_new 2/4 50; ") << "sent again twice";
    EXPECT_EQ(tell("new", "3", "4"), "qd_live_new 3/4 75; ");
    service->Posted.needsRetry = false;
    EXPECT_EQ(tell("new", "4", "4"), "qd_live_new 4/4 100; ");
    EXPECT_EQ(pass(10), "") << "a newer one replaces what waits";

    service->List = PlatformAchievementUnsupported();
    controller->ResetAchievements();
    EXPECT_EQ(node->GetValueOrElse("enabled", 5), 0);
    const std::string_view other[] = {"v", "12", "rf"};
    EXPECT_FALSE(controller->DispatchEvent(other));
    controller->Dispose();
    Config::Inst().BUILD_ENV = "prod";
}

}  // namespace qd
