#include "Game/UIControllers/Common/Tally/TallyBars.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct TallyTest : testing::Test {
    SceneObject& Load(std::string_view part, std::string_view place) {
        return Stage.Stage.Load(R"({"id": "Bar", "use": "@Parts/)" + std::string(part) + R"(", "with": {"path": ")"
            + std::string(place) + R"("}})");
    }

    void Wait(double seconds) {
        for (double time = 0; time < seconds; time += 0.05) {
            Stage.Stage.Frame(0.05);
            TimeManager::Update();
        }
    }

    struct Toast : Disposable {
        void OnFinished() { ++Finished; }

        int Finished = 0;
    };

    const Ref<Toast> Listener = New<Toast>();
    DialogStage Stage{1280, 800};
};

TEST_F(TallyTest, TheCargoBarCountsUpToTheNewAmount) {
    Stage.Fill(
        R"({"toast.resources": {"resCap": 1000, "cargo": {"cargoStart": 0.2, "cargoEnd": 0.8, "cargo": {"max": 1}}, "Ore": {"start": 200, "amount": 300}, "Void": {"start": 0, "amount": 300}}})");
    auto& bar = *Load("CargoBar", "/toast").Get<ContextMultiResourceBar>();
    bar.OnFinished.Add<&Toast::OnFinished>(Listener.Get());
    Stage.Frames(2);
    const auto amount = [&] { return bar.ResourceLabel->Text(); };
    bar.ResetAnimation();
    EXPECT_EQ(amount(), "200");
    Wait(0.4);
    EXPECT_EQ(amount(), "200") << "the amount must not change at once";
    Wait(1.2);
    EXPECT_NEAR(std::stoi(amount()), 500, 80);
    EXPECT_EQ(Listener->Finished, 0);
    Wait(1.5);
    EXPECT_EQ(amount(), "800");
    EXPECT_EQ(Listener->Finished, 1);
    const Rect back = bar.FullBackingBar->WorldRect(), ore = bar.ResourceBars[2].barSprite->WorldRect();
    EXPECT_NEAR(ore.Max().x - back.x, 0.8f * back.width, 2);

    Stage.Fill(
        R"({"toast.resources": {"cargo": {"cargoStart": 0.8, "cargoEnd": 0.5}, "Ore": {"start": 500, "amount": -300}, "Void": {"start": 300, "amount": 0}}})");
    bar.ResetAnimation();
    Wait(1.6);
    EXPECT_TRUE(bar.NegativeBar->IsRunning());
    Wait(1.5);
    EXPECT_EQ(amount(), "500");
    EXPECT_FALSE(bar.NegativeBar->IsRunning());
    Stage.Fill(
        R"({"toast.resources": {"cargo": {"cargoStart": 0.5, "cargoEnd": 0.5}, "Ore": {"start": 500, "amount": 0}}})");
    bar.ResetAnimation();
    EXPECT_FALSE(bar.Object().IsActive()) << "the bar must be hidden if nothing was collected";
}

TEST_F(TallyTest, AFullCargoIsMarkedOnce) {
    Stage.Fill(R"({"toast.resources": {"resCap": 1000, "Ore": {"start": 200, "amount": 800}, "cargo.cargo.max": 1}})");
    auto& bar = *Load("CargoBar", "/toast").Get<ContextMultiResourceBar>();
    Stage.Frames(2);
    struct Row {
        double Start, End;
        int Times;
        std::string_view Seen;
    };
    for (const Row& row :
        {Row{0.2, 1, 1, "full"}, {0.2, 0.9, 1, ""}, {0.2, 1.5, 5, "full"}, {1.2, 1.5, 5, ""}, {4, 5, 5, "500% full"}}) {
        Context& cargo = *Context::Root().Get("toast.resources");
        cargo.SetItem("cargo.cargoStart", static_cast<float>(row.Start));
        cargo.SetItem("cargo.cargoEnd", static_cast<float>(row.End));
        cargo.SetItem("cargo.cargo.max", row.Times);
        cargo.SetItem("Ore.start", ToInt(row.Start * 1000));
        cargo.SetItem("Ore.amount", ToInt((row.End - row.Start) * 1000));
        bar.ResetAnimation();
        Wait(3);
        std::string seen;
        for (const std::string_view name : {"FullCelebration", "FiveTimesCelebration"}) {
            const SceneObject* celebration = bar.Object().FindChild(name);
            ASSERT_TRUE(celebration) << name;
            if (celebration->IsActive()) seen += celebration->Get<Label>()->Text();
        }
        EXPECT_EQ(seen, row.Seen) << row.Start << " " << row.End;
        const Rect back = bar.FullBackingBar->WorldRect(), mark = bar.m_FullCelebration->Get<Label>()->WorldRect();
        EXPECT_NEAR(mark.Max().x, back.x + back.width / static_cast<float>(row.Times), 1)
            << row.Start << " " << row.End;
    }
}

TEST_F(TallyTest, TheCommandersBarShowsNewLevels) {
    const std::string commander = "FC_TEST";
    Stage.Fill(R"({"objects.FC_TEST": {"maxLevel": 3}})");
    const auto show = [&](int64_t from, int64_t to) {
        Context& toast = *Context::Root().Get("toast");
        toast.SetItem("fleetCommanderId", commander);
        toast.SetItem("fleetComanderXPStart", from);
        toast.SetItem("fleetComanderXPEnd", to);
    };
    show(0, 1'000'000'000'000);
    auto& bar = *Load("CommanderBar", "/toast").Get<ContextFleetCommanderXPBar>();
    bar.OnFinished.Add<&Toast::OnFinished>(Listener.Get());
    Stage.Frames(2);
    bar.ResetAnimation();
    EXPECT_EQ(bar.levelLabel->Text(), "Level 1");
    Wait(3);
    EXPECT_EQ(bar.levelLabel->Text(), "Level 3 (highest)");
    EXPECT_EQ(bar.xpLabel->Text(), "");
    EXPECT_EQ(Listener->Finished, 1);
    show(5, 5);
    bar.ResetAnimation();
    EXPECT_EQ(Listener->Finished, 2) << "the bar must finish at once if no XP was gained";
    show(1'000'000'000'000, 1'000'000'000'001);
    bar.ResetAnimation();
    EXPECT_FALSE(bar.Object().IsActive()) << "the bar must be hidden if the highest level was already reached";
}

}  // namespace qd
