/*
 * Tests how a game state prices an instant finish, lists stats for a popup and applies chosen
 * variants of AB tests. The tests write keys into the shared `Context::Root()` tree, call `Store`
 * and read the outcome from that tree or from the captured log. The fixture resets the static tree
 * around each test, but within a test later checks build on values set earlier.
 */
#include "Game/Data/GameState.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/GameData/Context.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct GameStateTest : testing::Test {
    // Members are constructed before this body runs, so `Log` and `Store` already exist when the
    // tree is reset.
    GameStateTest() { Context::ResetStaticDataContext(); }

    ~GameStateTest() override { Context::ResetStaticDataContext(); }

    CapturedLog Log;
    const Ref<GameState> Store = New<GameState>();
};

TEST_F(GameStateTest, CalculatesThePriceOfFinishingAtOnce) {
    Context& time = *Context::Root().Get("objects.Time");
    // This must run before the divisors below are set, since it needs the cost data to be missing.
    EXPECT_EQ(Store->CalculateInstantCost(301), INT32_MAX) << "without its cost data, finishing must not be cheap";
    EXPECT_NE(Log.Lines().find("Failed loading cost data"), std::string::npos);
    for (std::string_view key : {"initialDivisor", "powerTerm", "finalDivisor"})
        time.SetItem(key, key == "initialDivisor" ? "60" : "1");
    time.SetItem("discountAmount", 60);

    // A price here is the time / 60, with halves rounded to the even number: 90 s give 1.5 and
    // cost 2, 150 s give 2.5 and cost 2 as well, 210 s give 3.5 and cost 4. The discount of 100
    // makes 400 s free, as 300 remain, yet 1000 s cost 1000 / 60, so 17. Once the discount is
    // enabled, 1000 - 100 - 60 = 840 s cost 14.
    const struct {
        float Time, Discount;
        bool IsDiscounted;
        int FreeTime, Coins;
    } ROWS[] = {
        {300, 0, false, 300, 0},
        {300.5f, 0, false, 300, 5},
        {400, 100, false, 300, 0},
        {1000, 100, false, 300, 17},
        {1000, 100, true, 300, 14},
        {90, 0, false, 0, 2},
        {150, 0, false, 0, 2},
        {210, 0, false, 0, 4},
        {1, 0, false, 0, 1},
        {0, 0, false, 0, 0},
        {1e30f, 0, false, 0, INT32_MAX},
    };

    for (const auto& row : ROWS) {
        Store->SetFreeTimeSeconds(row.FreeTime);
        Store->SetCostDiscountEnabled(row.IsDiscounted);
        EXPECT_EQ(Store->CalculateInstantCost(row.Time, row.Discount), row.Coins) << row.Time << " " << row.Discount;
    }
    // The last row left the free time at 0 and the discount off, which these prices rely on: A
    // costs 600 / 60 * 2 = 20, while `instantOnlyCost` makes it 25 for B.
    Context::Root().SetItem("objects.Store.coinScalar", "2");
    Context::Root().SetItem("objects.A.cost.Time", 600);
    Context::Root().SetItem("objects.B.cost.Time", 600);
    Context::Root().SetItem("objects.B.instantOnlyCost", 25);
    Store->SetupPostABStaticData();
    EXPECT_EQ(
        Context::Root().Process("[objects.A.cost.Coins] [objects.B.cost.Coins] [dialog.freeTimeSeconds]"), "20 25 0");
    Store->SetFreeTimeSeconds(600);
    EXPECT_EQ(Context::Root().Process("[objects.A.cost.Coins]"), "0")
        << "a product that became free must not show its old price";
}

TEST_F(GameStateTest, ListsTheStatsThatAPopupShows) {
    Context& root = Context::Root();
    // For the gun below, the first stat is 3, the second is 0, the third repeats the type of the
    // first and the fourth has no value.
    for (const auto& [key, label, type] : {std::tuple("stats_Weapon_Chain", "Chains: [chainAmount:L]", "chainAmount"),
             std::tuple("stats_Weapon_ChainRadius", "Reach: [chainRange] m", "chainRange"),
             std::tuple("stats_Weapon_ChainDamageModifier", "Same: [chainAmount]", "chainAmount"),
             std::tuple("stats_EnergyWeaponChain_maxDPS", "Most", "maxDPS")}) {
        root.SetItem("s." + std::string(key), label);
        root.SetItem("dialog.statsCategories." + std::string(key) + ".genericStatType", type);
    }
    Context& gun = *root.Get("objects.gun");
    gun.SetItem("chainAmount", 3);
    gun.SetItem("chainRange", 0);
    const auto items = Store->StatOverflowPopupData().GetOverflowDataFromContextKeys(gun);
    ASSERT_EQ(items.size(), 1);
    Store->AddStatsPopupContextList(gun, items);
    EXPECT_EQ(gun.GetValueOrElse("statsPopupChain.count", 0), 1)
        << "stats that are 0, missing or already shown must have no row";
    EXPECT_EQ(gun.GetRawValue("statsPopupChain.0").Text(), ">!/dialog.statsCategories.stats_Weapon_Chain");
    for (int times = 0; times < 2; ++times) Store->AddStatsPopupContextListWithContextKey(&gun, "statsPopupChain");
    EXPECT_EQ(gun.GetValueOrElse("statsPopupChain.count", 0), 2)
        << "an open popup must show each stat once, also those that are 0";
    Store->RemoveStatPopupContext(gun, "statsPopupChain");
    EXPECT_FALSE(gun.Exists("statsPopupChain"));
}

struct Waiting : ZelObject {
    void Done() { ++Times; }

    // A count, not a flag, so that a second completion would be noticed.
    int Times = 0;
};

TEST_F(GameStateTest, AppliesTheVariantsOfABTestsInOrder) {
    BuiltInContent content({{"descriptors/config/config_.bytes",
        BinaryDescriptorPack::Write(
            {{"config/first.txt",
                 R"({"root": {"objects": {"type": "A", "health": "Half", "speed": "Much", "name": "first"}}})"},
                {"config/ops.txt",
                    R"({"root": {"objects": [{"type": "Half", "command": "Multiply", "arg1": "0.5"}, {"type": "Much", "command": "Add", "arg1": "1"}]}})"},
                {"config/second.txt", R"({"root": {"objects": {"type": "A", "name": "second"}}})"}})}});
    Context& object = *Context::Root().Get("objects.A");
    object.SetItem("health", 5);
    object.SetItem("name", "");
    Store->Lists().ABTestOverrideFiles = {{"health", {{"low", "config/first.txt"}, {"Ops", "config/ops.txt"}}},
        {"names", {{"b", "config/second.txt"}}}, {"gone", {{"a", "config/gone.txt"}}}};
    const auto waiting = New<Waiting>();
    const auto stage = MultiStageCallback::Create("tests", Call::Make<&Waiting::Done>(waiting.Get()));
    // `names` comes after `health`, so `second` must replace `first`. The variant `other` and the
    // test `unknown` have no file and `gone.txt` isn't in the pack, but the stage must complete
    // all the same.
    Store->LoadABTestOverrides(
        {{"health", "low"}, {"gone", "a"}, {"names", "b"}, {"names", "other"}, {"unknown", "a"}}, stage);
    content.Load();
    EXPECT_EQ(waiting->Times, 1);
    EXPECT_EQ(object.GetValueOrElse("health", 0), 2) << "half of 5 must be rounded to the even number 2";
    EXPECT_EQ(object.GetValueOrElse("name", ""), "second");
    for (std::string_view line : {"Unknown modifier command: Add", "config/gone.txt", "'Much' isn't a"})
        EXPECT_NE(Log.Lines().find(line), std::string::npos) << Log.Lines();
}

}  // namespace qd
