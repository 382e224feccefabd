/*
 * Runs an achievement controller against an imitated platform service and checks which progress
 * reports reach it and when failed requests are repeated. Server lines go in through Tell, the
 * controller calls the service, and the service notes the call in a text that the test takes and
 * compares. The steps build on each other: progress sent in one step decides what counts as new in
 * the next, so their order matters.
 */
#include "Game/Controllers/Base/AchievementController.h"
#include "Game/Doors/Accounts.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

// Imitates the device's service for achievements. It answers at once, with `List` and `Posted`.
struct GamesService : PlatformComms {
    void RequestPlatformAchievementList(AchievementCallback callback) override {
        Told += "list; ";
        callback->Process(List);
    }

    void ReportAchievementProgress(Text id, int cur, int max, float progress, AchievementCallback callback) override {
        Told += std::string(id) + " " + ToText(cur) + "/" + ToText(max) + " " + ToText(progress) + "; ";
        callback->Process(Posted);
    }

    // Empties the text as well, so that the next expectation sees only the calls made since this
    // one.
    std::string Take() { return std::exchange(Told, {}); }

    PlatformAchievementResult List;
    PlatformAchievementPostResultDescr Posted;
    std::string Told;
};

struct AchievementTest : BaseTest {};

}  // namespace

TEST_F(AchievementTest, SendsOnlyNewProgressToTheGamesService) {
    const auto service = New<GamesService>();
    doors::Accounts::PlatformComms.SetObject(service.Get());
    Config::Inst().BUILD_ENV = "live";
    const Ref<AchievementController> controller = &Make<AchievementController>("12", "Achievements", "Achievements");
    const Ref<Context> node = &controller->Node();
    auto pass = [&](int seconds) {
        for (; seconds > 0; --seconds) Wait(1);
        return service->Take();
    };
    auto tell = [&](std::string_view name, std::string_view current, std::string_view maximum) {
        EXPECT_EQ(Tell(fmt::format("v,12,ac,{},{},{}", name, current, maximum)), "taken");
        return service->Take();
    };

    PlatformAchievementListResponseDescr list;
    list.needsRetry = true;
    service->List = list;
    controller->OnInitialBaseDataLoaded();
    // Three requests are expected in all, the first and its two repeats, so this second call must
    // not start a request of its own.
    controller->OnInitialBaseDataLoaded();
    EXPECT_EQ(pass(10), "list; list; list; ") << "a failed request must be repeated twice";
    EXPECT_EQ(tell("a", "1", "4"), "") << "progress must not be sent before the list of achievements has arrived";
    // The default of 5 differs from both real values, so a missing entry can't pass for 0 or 1.
    EXPECT_EQ(node->GetValueOrElse("enabled", 5), 0);

    list.needsRetry = false;
    for (const auto& [id, percent, cur, max] :
        {std::tuple{"qd_live_percent", 50.0f, 0, 0}, {"qd_live_count", 0.0f, 5, 10}}) {
        auto& one = list.achievements.emplace_back();
        one.id = id;
        one.percentComplete = percent;
        one.cur = cur;
        one.max = max;
    }
    service->List = list;
    TakeOrders();
    controller->ResetAchievements();
    EXPECT_EQ(service->Take(), "list; ");
    EXPECT_EQ(node->GetValueOrElse("enabled", 5), 1);
    EXPECT_EQ(TakeOrders(), "c 12 rp\n");

    // The rows run in order, and the third is silent only because the second has already sent 1/4.
    // For "percent" the service already has 50, so 1/4 (25) is held back and 3/4 (75) is sent. For
    // "count" 5/10 is known and 6/10 is new.
    const struct {
        std::string_view Name, Current, Maximum, Told;
    } ROWS[] = {
        // clang-format off
        {"new", "0", "4", ""}, {"new", "1", "4", "qd_live_new 1/4 25; "}, {"new", "1", "4", ""},
        {"percent", "1", "4", ""}, {"percent", "3", "4", "qd_live_percent 3/4 75; "},
        {"count", "5", "10", ""}, {"count", "6", "10", "qd_live_count 6/10 60; "},
        // clang-format on
    };

    for (const auto& row : ROWS)
        EXPECT_EQ(tell(row.Name, row.Current, row.Maximum), row.Told) << row.Name << " " << row.Current;

    service->Posted.needsRetry = true;
    EXPECT_EQ(tell("new", "2", "4"), "qd_live_new 2/4 50; ");
    EXPECT_EQ(pass(10), "qd_live_new 2/4 50; qd_live_new 2/4 50; ") << "a failed report must be repeated twice";
    EXPECT_EQ(tell("new", "3", "4"), "qd_live_new 3/4 75; ");
    // The failed report of 3/4 is still waiting here. The success of 4/4 must cancel it, or the
    // pass below would show 3/4 again.
    service->Posted.needsRetry = false;
    EXPECT_EQ(tell("new", "4", "4"), "qd_live_new 4/4 100; ");
    EXPECT_EQ(pass(10), "") << "newer progress must replace the report that waits to be repeated";

    service->List = PlatformAchievementUnsupported();
    controller->ResetAchievements();
    EXPECT_EQ(node->GetValueOrElse("enabled", 5), 0);
    EXPECT_EQ(Tell("v,12,rf"), "left");
    Config::Inst().BUILD_ENV = "prod";
}

}  // namespace qd
