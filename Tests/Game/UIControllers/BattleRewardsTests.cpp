#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/UIControllers/BattleResults/BattleResultToast.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

// Loot is told before the toast is there, while it is seen, and of other battles.
TEST(BattleRewards, AreSeenWithTheirBattle) {
    DialogStage stage(1280, 800);
    Config::Inst().SetPlayerId("1001");
    const Ref<BattleRewards> rewards = New<BattleRewards>();
    const auto tell = [&](std::string_view line) { EXPECT_TRUE(rewards->Dispatch(Split(line, ','))) << line; };
    const auto wait = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.05) {
            stage.Stage.Time.Advance(0.05);
            TimeManager::Update();
            Scheduler::Inst().Update();
            stage.Frames(1);
        }
    };
    const auto rows = [&] {
        std::string text;
        for (const ToastReward* row : stage.Stage.Root->GetAllBelow<ToastReward>())
            text += row->LootName() + " " + ToText(row->LootCount()) + ", ";
        return text;
    };
    tell("lg,5,Ore,200,0");
    tell("lg,4,Coins,7,0");
    tell("lg,5,Ore,50,0");
    const auto report = BattleResultDescr::LoadFromJSON(
        R"({"v":8,"players":[{"id":1001,"outcome":1,"isAtt":1,"stars":[1,2,3],"scoreDelta":12},{"id":1,"side":2,"templateId":"FLT_06"}]})",
        "5");
    rewards->LoadBattleToast(*report);
    wait(4);
    EXPECT_EQ(rows(), "Medals 12, Ore 250, ");
    EXPECT_EQ(stage.TextOf("TitleLabel"), "VICTORY");
    EXPECT_EQ(stage.TextOf("Message"), "The gate is open. It always was.");
    EXPECT_TRUE(DialogStage::Find("Star3"));
    tell("lg,5,Rads,3,0");
    wait(1);
    EXPECT_EQ(rows(), "Medals 12, Ore 250, Radium 3, ");
    DialogStage::SavePicture("build/pictures/battle-toast.png");
    EXPECT_EQ(rewards->LootOf("5").size(), 2u);
    EXPECT_TRUE(rewards->LootOf("4").empty());
    Config::Inst().SetPlayerId("1000");
}

}  // namespace qd
