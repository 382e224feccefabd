#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/BattleResults/BattleResultToast.h"
#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/UIControllers/Common/Tally/TallyBars.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct BattleRewardsTest : testing::Test {
    BattleRewardsTest() { Config::Inst().SetPlayerId("1001"); }
    ~BattleRewardsTest() override { Config::Inst().SetPlayerId("1000"); }

    void Tell(std::string_view line) const { EXPECT_TRUE(Rewards->Dispatch(Split(line, ','))) << line; }

    void Show(std::string_view players, std::string_view battleId = "5") const {
        const std::string report = R"({"v":8,"players":[)" + std::string(players)
            + R"(,{"id":1,"side":2,"templateId":"FLT_06"}]})";
        Rewards->LoadBattleToast(*BattleResultDescr::LoadFromJSON(report, battleId));
    }

    void Wait(double seconds) {
        for (; seconds > 0; seconds -= 0.05) {
            Stage.Stage.Time.Advance(0.05);
            TimeManager::Update();
            Scheduler::Inst().Update();
            Stage.Frames(1);
        }
    }

    std::string Rows() const {
        std::string text;
        for (const ToastReward* row : Stage.Stage.Root->GetAllInSubtree<ToastReward>())
            text += row->LootName() + " " + ToText(row->LootCount()) + ", ";
        return text;
    }

    DialogStage Stage{1280, 800};
    const Ref<BattleRewards> Rewards = New<BattleRewards>();
};

// The server can send the loot of a battle before its notice is shown, while it is shown, or for another battle.
TEST_F(BattleRewardsTest, LootIsShownWithItsBattle) {
    Tell("lg,5,Ore,200,0");
    Tell("lg,4,Coins,7,0");
    Tell("lg,5,Ore,50,0");
    Show(R"({"id":1001,"outcome":1,"isAtt":1,"stars":[1,2,3],"scoreDelta":12,
        "ships":[{"i":"HullA","h":100},{"i":"HUL_REB_LBR_MET_02","h":0}]})");
    Wait(4);
    EXPECT_EQ(Rows(), "Medals 12, Ore 250, ");
    EXPECT_EQ(Stage.TextOf("TitleLabel"), "Victory");
    EXPECT_EQ(Stage.TextOf("Message"), "You won. Nobody guards the gate now.");
    EXPECT_TRUE(DialogStage::Find("Star3"));
    EXPECT_EQ(
        Stage.Stage.Root->GetInSubtree<PreviewShip>()->Ship(), Context::Root().Item("objects.HullA.template").Text())
        << "the largest surviving ship must be shown";
    Tell("lg,5,Rads,3,0");
    Wait(1);
    EXPECT_EQ(Rows(), "Medals 12, Ore 250, Radium 3, ");
    Stage.SavePicture("battle-toast");
    EXPECT_EQ(Rewards->LootOf("5").size(), 2u);
    EXPECT_EQ(Rewards->LootOf("4").size(), 1u);
    EXPECT_TRUE(Rewards->LootOf("3").empty());
}

// If a dialog has hidden the notice, it is shown again later. It must then say the same.
TEST_F(BattleRewardsTest, ABattlesMessageStaysTheSameWhenShownAgain) {
    const auto words = [](std::string_view battle) {
        return BattleResultToast::MessageOf(*BattleResultDescr::LoadFromJSON(
            R"({"v":8,"players":[{"id":1001,"side":1,"outcome":1,"isAtt":1},{"id":1,"side":2,"templateId":"FLT_06"}]})",
            battle));
    };
    const std::string first = words("5");
    EXPECT_EQ(words("5"), first);
    const std::string second = words("6");
    EXPECT_NE(second, first);
    EXPECT_EQ(words("6"), second);
}

TEST_F(BattleRewardsTest, EachOfTwoBattlesShowsItsOwnLoot) {
    Tell("lg,5,Ore,200,0");
    Show(R"({"id":1001,"outcome":1,"isAtt":1,"ships":[]})", "5");
    Tell("lg,4,Coins,7,0");
    Show(R"({"id":1001,"outcome":1,"isAtt":1,"ships":[]})", "4");
    Wait(4);
    EXPECT_EQ(Rows(), "Ore 200, ");
    Wait(12);
    EXPECT_EQ(Rows(), "Coins 7, ");
}

TEST_F(BattleRewardsTest, TheNoticeDoesNotCoverTheButtonsBelow) {
    constexpr float BUTTONS = 125;  // the height of that part, in units
    Stage.Fill(R"({"objects.FC_TEST": {"maxLevel": 3}})");
    Show(R"({"id":1001,"outcome":1,"isAtt":1,"stars":[1,2,3],"resCap":1000,"res":[{"i":"Ore","h":300,"s":200}],
        "fleetCommanderId":"FC_TEST","fleetCommanderXPStart":0,"fleetCommanderXPGain":50,"ships":[]})");
    Wait(4);
    Stage.SavePicture("battle-toast-bars");
    const float below = BUTTONS - Stage.Stage.Root->Get<InterfaceRoot>()->ActiveHeight() / 2;
    const auto bars = Stage.Stage.Root->GetAllInSubtree<TallyBar>();
    EXPECT_EQ(bars.size(), 2u);
    for (const TallyBar* bar : bars)
        EXPECT_GT(bar->Object().Get<Widget>()->WorldRect().y, below) << bar->Object().Path();
}

TEST_F(BattleRewardsTest, OneMedalHasASingularLabel) {
    Show(R"({"id":1001,"outcome":1,"isAtt":1,"scoreDelta":1,"ships":[]})");
    Wait(4);
    EXPECT_EQ(Rows(), "Medal 1, ");
}

// Reports in the list of battles don't have the battle's id and its loot. The client must find the loot by the battle's
// time.
TEST_F(BattleRewardsTest, TheBattleLogFindsLootByTime) {
    const auto logged = [](int damage) {
        return BattleResultDescr::LoadFromJSON(
            fmt::format(R"({{"v":8,"players":[{{"id":1001,"damageReceived":{}}}]}})", damage));
    };
    const double first = TimeManager::GetTimeSeconds();
    Tell("lg,4,Ore,5,0");
    Wait(20);
    const double second = TimeManager::GetTimeSeconds();
    Tell("lg,5,Scrap,7,0");
    const Ref<BattleResultDescr> seen = logged(30);
    seen->BattleID = "5";
    seen->Seconds = 90;
    Rewards->LoadBattleToast(*seen);
    Wait(5);
    const auto recalled = [&](int damage, double writtenAt) {
        const Ref<BattleResultDescr> report = logged(damage);
        std::string text;
        for (const BattleLootItem& item : Rewards->Recall(*report, ToInt(TimeManager::GetTimeSeconds() - writtenAt)))
            text += item.Name + " ";
        return text + ToText(report->Seconds);
    };
    EXPECT_EQ(recalled(30, second), "Scrap 90");
    EXPECT_EQ(recalled(31, second), "0") << "loot must not be listed with another battle of the same time";
    EXPECT_EQ(recalled(31, first), "Ore 0")
        << "the duration must be unknown, since the player hasn't seen the end of this battle";
    EXPECT_EQ(recalled(30, -5000), "0");
}

TEST_F(BattleRewardsTest, ABlueprintShowsItsItemAndWhetherItIsComplete) {
    const Ref<GameServiceProvider> provider = New<GameServiceProvider>();
    const Ref<BaseController> base = New<BaseController>(New<BaseGatewayConnection>(*provider));
    base->OnDataReady();
    doors::RootView::Base.SetObject(base.Get());
    base->Dispatch(Split("t,7,BLU_TAC_REB_HUL_SPD_01", ','));
    Show(R"({"id":1001,"outcome":1,"isAtt":1})");
    for (const int pieces : {2, 5}) {
        base->SetObjectProperty("7", "curPieces", pieces);
        Tell("lg,5,BLU_TAC_REB_HUL_SPD_01,2,7");
        Wait(2);
    }
    EXPECT_NE(Rows().find(", blueprint piece 2, "), std::string::npos) << Rows();
    EXPECT_NE(Rows().find(": blueprint complete 0, "), std::string::npos) << Rows();
    doors::RootView::Base.Clear();
    base->Dispose();
    provider->Dispose();
}

}  // namespace qd
