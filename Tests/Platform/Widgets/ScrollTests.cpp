#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Slider.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace qd {

// For tests of a list with ten buttons. Each is 50 units high. The visible region has 200 × 200 units around the
// middle, and a scroll bar on its right.
class ScrollTest : public testing::Test {
protected:
    struct Ear : ZelObject {
        void Click(SceneObject* object) { Heard += object->Name() + " "; }

        void Start() { Heard += "drag "; }

        void End() { Heard += "drop "; }

        void Stop() { Heard += "stop "; }

        std::string Heard;
    };

    ScrollTest() {
        std::string rows;
        for (int i = 0; i < 10; ++i)
            rows += fmt::format(
                R"({}{{"id": "row{}", "size": [200, 50], "components": [{{"is": "Button"}}]}})", i ? ", " : "", i);
        mTop = &mStage.Load(fmt::format(R"({{"id": "List", "children": [
            {{"id": "Bar", "pos": [110, 0], "size": [10, 200], "components": [{{"is": "ScrollBar", "Direction": "DOWNWARDS"}}],
              "children": [{{"id": "Thumb", "size": [10, 10]}}]}},
            {{"id": "View", "size": [200, 200], "panel": {{"IsClipping": true}}, "scroll": {{"VerticalBar": "#Bar"}},
              "children": [{{"id": "Rows", "table": {{"Columns": 1, "Pivot": [0.5, 1]}}, "children": [{}]}}]}}]}})",
            rows));
        mView = mTop->GetInSubtree<ScrollView>();
        mView->OnDragStarted.Add<&Ear::Start>(mEar.Get());
        mView->OnDragFinished.Add<&Ear::End>(mEar.Get());
        mView->OnStopped.Add<&Ear::Stop>(mEar.Get());
        Button::OnAnyClicked.Add<&Ear::Click>(mEar.Get());
        mStage.Frame();
    }

    float Scrolled() const { return std::round(mTop->FindChild("View")->LocalPosition().y - mStart); }

    void Settle() {
        for (int i = 0; i < 300; ++i) mStage.Frame();
    }

    InterfaceStage mStage;
    SceneObject* mTop;
    ScrollView* mView;
    float mStart = 0;
    Ref<Ear> mEar = New<Ear>();
};

TEST_F(ScrollTest, TellsDragsFromClicksOnRows) {
    mStart = mTop->FindChild("View")->LocalPosition().y;
    mStage.Tap({0, 90});
    EXPECT_EQ(mEar->Heard, "row0 ");
    mStage.Drag({0, -50}, {0, 60}, 11);  // ten units per frame; the first frames only begin the drag
    EXPECT_EQ(Scrolled(), 110);
    mStage.Frame(0.5);  // the finger stays still before it is lifted
    mStage.Release({0, 60});
    Settle();
    EXPECT_EQ(Scrolled(), 110);
    EXPECT_EQ(mEar->Heard, "row0 drag drop stop ");
    mStage.Tap({0, 85});   // this row was moved here by scrolling
    mStage.Tap({0, 115});  // outside of the visible region, so nothing is hit
    EXPECT_EQ(mEar->Heard, "row0 drag drop stop row2 ");
    EXPECT_NEAR(mTop->FindChild("Bar")->Get<ScrollBar>()->GetValue(), 110.0f / 300, 0.01f);
}

TEST_F(ScrollTest, GlidesAfterADragUntilATapStopsIt) {
    mStart = mTop->FindChild("View")->LocalPosition().y;
    mStage.Drag({0, -50}, {0, 0}, 5);
    const float atRelease = Scrolled();
    mStage.Release({0, 0});
    const float expected = Scrolled() + mView->Momentum().y * mView->MomentumAmount() / 10;
    EXPECT_GT(expected, atRelease + 50);
    Settle();
    EXPECT_NEAR(Scrolled(), std::min(expected, 300.0f), 6);
    EXPECT_EQ(mEar->Heard, "drag drop stop ");

    mView->ResetPosition();
    mView->SetMomentum({0, 30});
    mStage.Frame();
    mStage.Tap({0, 0});  // this only stops the list
    const float caught = Scrolled();
    Settle();
    EXPECT_EQ(Scrolled(), caught);
    EXPECT_EQ(mEar->Heard.find("row"), std::string::npos) << mEar->Heard;
}

TEST_F(ScrollTest, ReturnsIntoItsBounds) {
    mStart = mTop->FindChild("View")->LocalPosition().y;

    const struct {
        std::string_view What;
        std::function<void()> Do;
        float Rest;
    } ROWS[] = {
        // clang-format off
        {"pulled down at its top", [this] { mStage.Drag({0, 0}, {0, -80}); EXPECT_LT(Scrolled(), -20); EXPECT_GT(Scrolled(), -60); mStage.Release({0, -80}); }, 0},
        {"flung past its end", [this] { mView->SetMomentum({0, 500}); }, 300},
        {"one notch of the wheel", [this] { mStage.UserInput.MoveMouse(mStage.Pixel({0, 0})); mStage.UserInput.TurnWheel(-1); }, 90},
        {"many notches", [this] { mStage.UserInput.MoveMouse(mStage.Pixel({0, 1})); mStage.UserInput.TurnWheel(-9); }, 300},
        {"its bar dragged to the middle", [this] { mStage.Drag({110, 95}, {110, 35}); mStage.Release({110, 35}); }, 150},
        // clang-format on
        {"too little to scroll",
            [this] {
                for (int i = 3; i < 10; ++i)
                    mTop->FindChild("View/Rows")->Children()[static_cast<size_t>(i)]->SetActive(false);
                EXPECT_FALSE(mView->NeedsToScroll());
                mStage.Drag({0, 0}, {0, 50});
                mStage.Release({0, 50});
            },
            0},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.What);
        mView->ResetPosition();
        row.Do();
        Settle();
        EXPECT_EQ(Scrolled(), row.Rest);
    }
}

TEST_F(ScrollTest, IgnoresDragsWhileDisabled) {
    mStart = mTop->FindChild("View")->LocalPosition().y;
    mView->SetEnabled(false);
    mStage.Drag({0, 0}, {0, 20});
    mStage.Release({0, 20});
    mView->MoveRelative({0, 50});
    EXPECT_EQ(Scrolled(), 50);
    EXPECT_EQ(mEar->Heard, "row1 ");  // the finger has moved so little that it was a click

    mView->SetStart({0.5f, 0.5f});
    mView->ResetPosition();
    EXPECT_EQ(Scrolled(), 150);
}

TEST_F(ScrollTest, StaysWithinItsContentWhenRowsChange) {
    mStart = mTop->FindChild("View")->LocalPosition().y;
    const SceneObject& rows = *mTop->FindChild("View/Rows");
    mView->SetPosition({0, 1});
    mStage.Frame();
    EXPECT_EQ(Scrolled(), 300);
    for (int i = 3; i < 10; ++i) rows.FindChild("row" + std::to_string(i))->Destroy();
    for (int i = 0; i < 2; ++i) mStage.Frame();
    EXPECT_EQ(Scrolled(), 0);
    EXPECT_EQ(mView->VerticalBar()->GetSize(), 1);
    rows.FindChild("row1")->Get<Widget>()->SetHeight(250);
    mStage.Frame();
    EXPECT_EQ(mView->VerticalBar()->GetSize(), 200.0f / 350);
    EXPECT_EQ(Scrolled(), 0);
    mTop->FindChild("View")->Get<Panel>()->Resize({200, 350});
    mStage.Frame();
    EXPECT_EQ(mView->VerticalBar()->GetSize(), 1);
}

// Otherwise, a player who scrolls a page of settings would change them.
TEST_F(ScrollTest, SwipesAcrossASliderScrollTheList) {
    mStart = mTop->FindChild("View")->LocalPosition().y;
    SceneObject* row = InterfaceStage::Find("row2");
    ASSERT_TRUE(row);
    auto& slider = row->Add<Slider>();
    slider.SetValue(0.2f);
    const struct {
        const char* What;
        Vector2 Way;
        bool Scrolls;
    } ROWS[] = {{"along it", {40, 6}, false}, {"across it", {6, 40}, true}};
    for (const auto& [what, way, scrolls] : ROWS) {
        SCOPED_TRACE(what);
        const float before = slider.GetValue();
        mStage.Press({50, -25});
        mStage.Move(Vector2(50, -25) + way / 2.f);
        mStage.Move(Vector2(50, -25) + way);
        EXPECT_EQ(slider.GetValue() == before, scrolls);
        EXPECT_EQ(Scrolled() > 20, scrolls);
        mStage.Release(Vector2(50, -25) + way);
    }
}

// A dialog that opens in the middle of a frame must already be in its place when that frame is drawn.
TEST(ScrollView, IsInPlaceInItsFirstFrame) {
    struct Opener : ZelObject {
        explicit Opener(InterfaceStage& stage) : Stage(stage) {}

        void Open() {
            if (List) return;
            List = &Stage.Load(R"({"size": [100, 100], "panel": {"IsClipping": true}, "scroll": {}, "children": [
                {"id": "Rows", "table": {"Columns": 1}, "children": [{"id": "a", "size": [90, 80]}, {"id": "b", "size": [90, 80]}]}]})");
        }

        InterfaceStage& Stage;
        SceneObject* List = nullptr;
    };

    InterfaceStage stage;
    const auto opener = New<Opener>(stage);
    stage.Scene.During(FramePhase::FRAME).Add<&Opener::Open>(opener.Get());
    stage.Frame();
    EXPECT_EQ(opener->List->FindChild("Rows/a")->Get<Widget>()->WorldRect().Max().y, 50);
    EXPECT_EQ(opener->List->FindChild("Rows/b")->Get<Widget>()->WorldRect().Max().y, -30);
}

TEST(ScrollView, RowsOfTallCardsStayAtTheirStart) {
    InterfaceStage stage;
    SceneObject& view = stage.Load(
        R"({"size": [100, 50], "panel": {"IsClipping": true}, "scroll": {"Movement": "HORIZONTAL"}, "children": [
        {"id": "Row", "children": [{"id": "a", "size": [90, 80]}, {"id": "b", "pos": [200, 0], "size": [90, 80]}]}]})");
    const auto left = [&] { return view.FindChild("Row/a")->Get<Widget>()->WorldRect().Min().x; };
    stage.Frame();
    EXPECT_EQ(left(), -50);
    view.Get<Panel>()->Resize({140, 50});  // the visible region becomes larger, so the row is placed anew
    view.FindChild("Row")->SetLocalPosition({-60, 0, 0});
    stage.Frame();
    EXPECT_EQ(left(), -70);
}

TEST(CenterOnChild, MovesTheNearestChildToTheMiddle) {
    struct Ear : ZelObject {
        void Count() { ++Finished; }

        int Finished = 0;
    };

    InterfaceStage stage;
    SceneObject& view = stage.Load(
        R"({"size": [300, 100], "panel": {"IsClipping": true}, "scroll": {"Movement": "HORIZONTAL"}, "children": [
        {"id": "Ships", "grid": {"Cell": [200, 0]}, "components": [{"is": "CenterOnChild"}], "children": [
            {"id": "a", "size": [180, 80]}, {"id": "b", "size": [180, 80]}, {"id": "c", "size": [180, 80]}, {"id": "d", "size": [180, 80]}]}]})");
    const auto ear = New<Ear>();
    SceneObject& ships = *view.FindChild("Ships");
    auto& centering = *ships.Get<CenterOnChild>();
    centering.OnFinished.Add<&Ear::Count>(ear.Get());
    stage.Frame();
    const auto settle = [&] {
        for (int i = 0; i < 120; ++i) stage.Frame();
    };
    stage.Drag({100, 0}, {-40, 0});
    stage.Frame(1);
    stage.Release({-40, 0});
    settle();
    EXPECT_EQ(centering.CenteredObject(), ships.FindChild("b"));
    EXPECT_NEAR(ships.FindChild("b")->Position().x, 0, 0.6);
    centering.CenterOn(*ships.FindChild("c"));
    settle();
    EXPECT_NEAR(ships.FindChild("c")->Position().x, 0, 0.6);
    // it is already in the middle, but the event must be raised all the same
    centering.CenterOn(*ships.FindChild("c"));
    settle();
    EXPECT_EQ(ear->Finished, 3);
}

}  // namespace qd
