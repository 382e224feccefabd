#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

TEST_F(BaseTest, ABlueprintIsFoundThroughItsDefinition) {
    Define("Plan", {{"tag", "Blueprint"}, {"pieces", 5}});
    Context::Root().SetItem("static.blueprint.curPieces", -1);
    EXPECT_EQ(BlueprintHelper::GetController(*Base, "/objects.Plan"), nullptr);
    auto& plan = Make<BlueprintController>("7", "Plan");
    Set("7", "curPieces", 3);
    EXPECT_EQ(
        Shown("[objects.Plan.instance.curPieces]/[objects.Plan.instance.pieces]") + " " + plan.TypeId(), "3/5 Plan");
    EXPECT_EQ(BlueprintHelper::GetController(*Base, BlueprintHelper::GetStaticPath("instances.base.7")), &plan);
    plan.BuyBlueprint();
    EXPECT_EQ(TakeOrders(), "bp Plan\n");
    EXPECT_EQ(Tell("v,7,bpc"), "taken");
    EXPECT_EQ(Tell("v,7,d"), "taken");
    EXPECT_EQ(Shown("[objects.Plan.instance.curPieces]"), "-1");
}

TEST_F(BaseTest, ABonusNodeShowsWhatIsLeftOfIt) {
    Define("Rock", {{"tag", "BonusNode"}, {"power", 100}, {"gridSize", "3x3"}});
    const Ref<BonusNodeController> rock = &Make<BonusNodeController>("8", "Rock");
    EXPECT_EQ(rock->GridSize(), Vector2(1, 1)) << "an asteroid must cover one cell, whatever its definition says";
    const auto state = [] {
        return Shown(
            "[instances.base.8.depleting] [instances.base.8.curPow] [instances.base.8.cur] [instances.base.8.rem]");
    };

    const struct {
        const char* Line;
        double Wait;
        const char* State;
    } ROWS[] = {
        {"a,8,update,0.5,100,0", 25, "1 25 0.75 25"},
        {"a,8,update,0.2,-1,0", 10, "0 80 0.2 -1"},
        {"a,8,update,0.5,20,0", 11, "0 0 1 0"},
        {"a,8,update,0.5,100,0", 0, "1 50 0.5 50"},
        {"a,8,update,0,0,0", 0, "0 0 1 0"},
    };

    for (const auto& row : ROWS) {
        EXPECT_EQ(Tell(row.Line), "taken");
        Wait(row.Wait);
        EXPECT_EQ(state(), row.State) << row.Line;
    }
    EXPECT_EQ(rock->GetCurrentContextMenuState(), "normal");
    Tell("a,8,update,0.5,20,0");
    Wait(11);
    Wait(1);
    EXPECT_EQ(rock->GetCurrentContextMenuState(), "depleted")
        << "a used-up asteroid must stay until the server removes it";
    Tell("a,8,dispose,0,0,0");
    EXPECT_TRUE(rock->IsDisposed());
}

}  // namespace qd
