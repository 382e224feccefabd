#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

struct CampaignsTest : SocialTest {
    // Begins the campaign. The first fleet always wins.
    void Begin() {
        Start(true);
        mServer->Change([](server::ServerOptions& options, server::World&) { options.AreBattlesShort = true; });
        Network::Run([&] { GetCommunity().SetDay(12, 9); });
        mAda = &Come("Ada");
        Network::Run([&] {
            mAda->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_04";
            GetCommunity().RunDueWork();
        });
    }
    server::BaseObject* Campaign() const { return mAda->Base.Find("TLCEvent"); }
    int Value(std::string_view type, std::string_view key) const {
        const server::BaseObject* object = mAda->Base.Find(type);
        return object ? server::NumberIn(object->Values, key) : -1;
    }
    int Run(std::string_view key) const { return Value("TLCRunthrough", key); }
    void Order(std::string_view type, std::string_view order) {
        Network::Run(
            [&] { GetCommunity().HandleOrder(*mAda, fmt::format("c {} {}", mAda->Base.Find(type)->Id, order)); });
    }
    // Ends a battle of the campaign. `outcome` is 1 for a victory.
    void Fight(int outcome) {
        const int fleet = mAda->Base.Find("Fleet")->Id;
        Network::Run([&] {
            server::BaseObject& sent = *mAda->Base.Find(fleet);
            server::BaseChange(mAda->Base, mServer->GetDefinitions())
                .Set(sent, "customCombatId", mAda->Base.Find("TLCRunthrough")->Id);
            server::KeepLoot(mAda->Base, fleet,
                server::RollLoot(server::BaseChange(mAda->Base, mServer->GetDefinitions()), "FLT_05", 3));
            GetCommunity().EndFight(*mAda, {.Fleet = fleet, .Enemy = "FLT_05"}, outcome);
        });
    }
    // Whether the client was told that the last battle has brought this loot.
    bool HasToldOf(const server::Amounts& loot) const {
        const auto& values = mAda->Base.Find("TLCRunthrough")->Values;
        return !loot.empty() && std::ranges::all_of(loot, [&](const auto& item) {
            return std::ranges::any_of(values, [&](const auto& value) {
                return value.first.starts_with("previousRewards.") && value.second.Text().ends_with("." + item.first);
            });
        });
    }
    void ComeAgain() {
        Kill(), Start(true);
        mAda = &Come("Ada");
    }
    server::Player* mAda = nullptr;
};

}  // namespace

TEST_F(CampaignsTest, AllowOneRunADayUntilTheLast) {
    Begin();
    ASSERT_NE(Campaign(), nullptr);
    for (int lamp = 0; lamp < 3; ++lamp) {
        EXPECT_EQ(Value("TLCEvent", "runthroughIndex"), lamp);
        Order("TLCEvent", "tes");
        EXPECT_EQ(Run("isRunning"), 1);
        Fight(1), Fight(0);
        EXPECT_EQ(Run("targetIndex"), 1) << "the second one is still there";
        EXPECT_EQ(Run("previousTargetIndex"), 1);
        ComeAgain();
        EXPECT_EQ(Run("targetIndex"), 1);
        Fight(1);
        const int tokens = server::BaseChange(mAda->Base, mServer->GetDefinitions()).AmountOf("TimeTokenUpgrade");
        Fight(1);
        EXPECT_EQ(Run("isRunning"), 0);
        EXPECT_EQ(Run("isLit"), 1);
        EXPECT_TRUE(HasToldOf(server::RollLoot(server::BaseChange(mAda->Base, mServer->GetDefinitions()), "FLT_05", 3)))
            << "not the prizes alone";
        Fight(1);
        const server::BaseChange base(mAda->Base, mServer->GetDefinitions());
        EXPECT_EQ(base.AmountOf("TimeTokenUpgrade"), tokens + (lamp == 0 ? 3 : 0)) << "a prize comes once";
        Order("TLCEvent", "tes");
        EXPECT_EQ(Run("isRunning"), 0) << "its oil has to come from home";
        Pass(24 * 3600);
    }
    EXPECT_EQ(Value("TLCEvent", "isCompleted"), 1);
    EXPECT_TRUE(mAda->Social.StoryDates.contains("campaign done"));
    Pass(7 * 24 * 3600);
    EXPECT_EQ(Campaign(), nullptr);
    EXPECT_EQ(mAda->Base.Find("TLCRunthrough"), nullptr);
}

TEST_F(CampaignsTest, RestartARunWhenItsTimeIsOver) {
    Begin();
    Order("TLCEvent", "tes");
    Fight(1);
    Pass(46 * 60);
    EXPECT_EQ(Run("isRunning"), 0);
    Fight(1);
    EXPECT_EQ(Run("targetIndex"), 1) << "too late";
    Order("TLCEvent", "tes");
    EXPECT_EQ(Run("isRunning"), 1);
    EXPECT_EQ(Run("targetIndex"), 0);
    Order("TLCEvent", "tec");
    EXPECT_EQ(Run("isRunning"), 0);
    EXPECT_EQ(Value("TLCEvent", "runthroughIndex"), 0);
}

TEST_F(CampaignsTest, RequireALargeBridge) {
    Begin();
    Network::Run([&] {
        mAda->Base.Objects.remove_if([](const server::BaseObject& object) { return object.Type == "TLCEvent"; });
        mAda->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_03";
        GetCommunity().RunDueWork();
    });
    EXPECT_EQ(Value("TLCEvent", "eligibility"), 1);
    Order("TLCEvent", "tes");
    EXPECT_EQ(mAda->Base.Find("TLCRunthrough"), nullptr);
    Network::Run([&] { mAda->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_04"; });
    Say(*mAda, "otlc");
    EXPECT_EQ(Value("TLCEvent", "eligibility"), 2);
    const auto first = [&] { return std::string(server::TextIn(Campaign()->Values, "runthroughs.0.targets.0.type")); };
    const std::string before = first();
    Network::Run([&] { mAda->Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05"; });
    Say(*mAda, "otlc");
    EXPECT_NE(first(), before) << "a run would meet others, and nobody has read of them";
}

}  // namespace qd
