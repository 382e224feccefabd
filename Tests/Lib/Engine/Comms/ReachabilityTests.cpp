#include "Lib/Engine/Comms/GameConnectionAnalytics.h"
#include "Lib/Engine/Comms/PingSampler.h"
#include "Platform/Base/Clock.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

using State = InternetConnectionTest::TestState;

// Replaces real echo requests. The test answers them.
struct Pings {
    Pings() {
        sSent.clear();
        InternetConnectionTest::StartPing = [](const std::string& address) {
            return sSent.emplace_back(address, New<Ping>()).second;
        };
    }

    ~Pings() { InternetConnectionTest::StartPing = &Ping::Start; }

    void Answer(size_t index, int milliseconds) { sSent.at(index).second->Finish(milliseconds); }

    inline static std::vector<std::pair<std::string, Ref<Ping>>> sSent;
};

}  // namespace

TEST(Reachability, SucceedsIfOneOfThreePingsIsAnswered) {
    Pings pings;
    const auto test = New<InternetConnectionTest>();
    EXPECT_EQ(test->Update(), State::Failed);
    test->Init();
    ASSERT_EQ(Pings::sSent.size(), 3u);
    EXPECT_NE(Pings::sSent[0].first, Pings::sSent[1].first);
    pings.Answer(1, -1);
    EXPECT_EQ(test->Update(), State::Working);
    pings.Answer(2, 35);
    EXPECT_EQ(test->Update(), State::Successful);
    EXPECT_EQ(test->TestTimeMillis(), 35);

    const auto single = New<InternetConnectionTest>();
    single->Init("10.0.0.1");
    EXPECT_EQ(Pings::sSent[3].first, "10.0.0.1");
    pings.Answer(3, -1);
    EXPECT_EQ(single->Update(), State::Working);
    EXPECT_EQ(single->Update(), State::Failed);
}

TEST(Reachability, PingsTheServerDuringBattles) {
    Clock::Manual clock;
    Pings pings;
    CapturedLog log;
    auto& sampler = PingSampler::Inst();
    auto passes = [&, seen = size_t{0}]() mutable {
        sampler.Update();
        return Pings::sSent.size() - std::exchange(seen, Pings::sSent.size());
    };
    sampler.Init(1000);
    EXPECT_FALSE(PerformanceManager::ReportPingData);
    sampler.Init(5000);
    EXPECT_TRUE(PerformanceManager::ReportPingData);
    clock.Advance(5.1);
    EXPECT_EQ(passes(), 0u);  // there is no battle's server yet
    sampler.SetCombatIp("10.0.0.1");
    clock.Advance(5.9);
    EXPECT_EQ(passes(), 0u);
    clock.Advance(0.2);
    EXPECT_EQ(passes(), 4u);
    pings.Answer(0, 12);
    EXPECT_EQ(passes(), 0u);
    clock.Advance(5.1);
    EXPECT_EQ(passes(), 4u);
    sampler.SetCombatIp("");
    clock.Advance(6.1);
    EXPECT_EQ(passes(), 0u);
    const std::string lines = log.Lines();
    std::string samples;
    for (const auto line : Split(lines, '\n'))
        if (line.find("FinishICMPTest") != line.npos) samples.append(line.substr(line.find("Test ") + 5)) += '\n';
    EXPECT_EQ(samples,
        "COMBAT_ICMP | Successful: True with time 12\nROOT_NAME_ICMP | Successful: True with time 9999990\n"
        "COMBAT_ICMP | Successful: True with time 9999999\nROOT_NAME_ICMP | Successful: True with time 9999990\n");
    PingSampler::RecreateSingleton();
}

TEST(Reachability, PingsTheLocalMachine) {
    const auto ping = Ping::Start("127.0.0.1");
    EXPECT_TRUE(RunFramesUntil([&] { return ping->IsDone(); }));
    // Some systems don't allow pings, so -1 is correct, too.
    EXPECT_TRUE(ping->Milliseconds() == -1 || (ping->Milliseconds() > 0 && ping->Milliseconds() < 5000));
    const auto wrong = Ping::Start("no address");
    EXPECT_TRUE(RunFramesUntil([&] { return wrong->IsDone(); }));
    EXPECT_EQ(wrong->Milliseconds(), -1);
}

TEST(GameConnectionAnalytics, LimitsTheNumberOfRecords) {
    CapturedLog log;
    GameConnectionAnalytics funnel;
    const std::string ips[] = {"10.0.0.1", "::1"};
    for (int i = 0; i < 5; ++i) funnel.Log_HostnameResolveStage(true, "host", ips);
    for (int i = 0; i < 20; ++i) funnel.Log_ConnectStage(false, "::1", "host");
    ASSERT_EQ(funnel.GetData().size(), 25u);
    EXPECT_EQ(*funnel.GetData().front().ip, "10.0.0.1,::1");
    EXPECT_EQ(*funnel.GetData().back().stage, "connect");
    EXPECT_EQ(log.Reports(), "");
    funnel.Log_HostnameResolveStage(false, "host", {});
    EXPECT_TRUE(funnel.GetData().empty());
    EXPECT_EQ(log.Reports(),
        "GameConnectionAnalytics.Resolve.Error Too Many Resolves: ResolveStage was logged 6 times. Nothing has been sent to Analytics\n");
}

}  // namespace qd
