#include "LocalServer/Upgrades.h"
#include "Platform/Base/Clock.h"
#include "Tests/LocalServer/GatewayClient.h"
#include <filesystem>

namespace qd {
namespace {

constexpr int BRIDGE = 30, MINE = 34;

struct UpgradeTests : testing::Test {
    UpgradeTests() {
        std::string problem;
        EXPECT_TRUE(mDefinitions.Load("Content/definitions", problem)) << problem;
        EXPECT_TRUE(mWorld.Load("LocalServer/World.json", "", problem)) << problem;
        mBase = &mWorld.Add("mockid", "1")->Base;
    }
    std::string Finish() {
        int64_t next = INT64_MAX;
        return mUpgrades.Finish(*mBase, next);
    }
    Clock::Manual mClock;
    server::Definitions mDefinitions;
    server::World mWorld;
    server::Upgrades mUpgrades{mDefinitions};
    server::Base* mBase = nullptr;
};

}  // namespace

TEST_F(UpgradeTests, TakeTheirCostAndTheirTime) {
    EXPECT_EQ(mUpgrades.Begin(*mBase, MINE, false), "v,34,ad,max\n");
    EXPECT_EQ(mUpgrades.Begin(*mBase, 4, false), "v,4,ad,type\n");
    EXPECT_EQ(mUpgrades.Begin(*mBase, 999, false), "v,999,ad,type\n");
    EXPECT_EQ(mUpgrades.Begin(*mBase, BRIDGE, false), "i,4,cur,49460\ni,5,cur,49850\na,30,upgrade,0,130,0\n");
    EXPECT_EQ(mUpgrades.Begin(*mBase, BRIDGE, false), "v,30,ad,busy\n");
    mClock.Advance(129);
    EXPECT_EQ(Finish(), "");
    mClock.Advance(1);
    const std::string done = Finish();
    EXPECT_TRUE(done.starts_with("v,30,uc,OutpostA\n")) << done;
    EXPECT_NE(done.find("i,OreMineB,max,3\n"), done.npos) << done;
    EXPECT_EQ(mBase->Find(BRIDGE)->Type, "OutpostB");
    EXPECT_NE(mUpgrades.Begin(*mBase, MINE, false).find("a,34,upgrade,0,44,0\n"), std::string::npos);
    EXPECT_EQ(mUpgrades.Cancel(*mBase, MINE), "ac,34,upgrade\ni,4,cur,49460\ni,5,cur,49850\n");
    EXPECT_EQ(mUpgrades.Cancel(*mBase, MINE), "");
    mBase->Find("Ore")->Values[0].second = 10;
    EXPECT_EQ(mUpgrades.Begin(*mBase, MINE, true), "v,34,ad,res\n");
    EXPECT_EQ(mBase->Find("Rads")->Values[0].second, Value(49850));
}

TEST(LocalServerUpgrade, GoesOnWhileTheServerIsDown) {
    const std::string folder = testing::TempDir() + "qd-server-upgrade";
    std::filesystem::remove_all(folder);
    Clock::Manual clock;
    std::string problem, code;
    for (const auto& [seconds, order, answer] : {std::tuple{0, "c 30 u", "a,30,upgrade,0,130,0"}, {65, "", "a,30,upgrade,0.5,130,0"}, {65, "", "t,30,OutpostB"}}) {
        clock.Advance(seconds);
        const auto server = server::LocalServer::Open({.Folder = folder}, problem);
        ASSERT_TRUE(server) << problem;
        {
            GatewayClient client(*server);
            code = client.SignIn("guestid", code.empty() ? "" : code.substr(code.find('|') + 1));
            client.SendLine("c 1000");
            client.SendLine("vb 1");
            if (*order) client.SendLine(order);
            EXPECT_NE(client.WaitFor(answer), "") << answer << server->GetTranscript().Text();
        }
        server->Close();
    }
    SetRootCertificates({});
    std::filesystem::remove_all(folder);
}

}  // namespace qd
