#include "Benchmarks/Support/Goals.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/InterfaceStage.h"
#include <benchmark/benchmark.h>

namespace qd {

// Makes the rows of a list. Each row has four widgets that are anchored to it, and two of them can be pressed.
static SceneObject& MakeRows(InterfaceStage& stage, int count) {
    SceneObject& view = *New<SceneObject>("View", stage.Root.Get());
    auto& panel = view.Add<Panel>();
    panel.SetClipRegion({0, 0}, {400, 600});
    panel.SetClipping(true);
    view.Add<ScrollView>();
    SceneObject& rows = *New<SceneObject>("Rows", &view);
    auto& table = rows.Add<LayoutTable>();
    table.SetColumns(1);
    table.SetPivot({0.5f, 1});
    for (int i = 0; i < count; ++i) {
        SceneObject& row = stage.Add("Row", {}, {400, 50}, &rows);
        row.Add<HitArea>();
        for (int part = 0; part < 4; ++part) {
            SceneObject& child = stage.Add("Part", {}, {40, 40}, &row);
            if (part > 1) child.Add<HitArea>();
            SideAnchors& sides = child.Get<Widget>()->Anchors();
            sides.Left.Set(&row, 0, part * 50);
            sides.Top.Set(&row, 1, -5);
            child.Get<Widget>()->UpdateAnchors();
        }
    }
    stage.Frame();
    return view;
}

static void QuietLayout(benchmark::State& state) {
    InterfaceStage stage;
    MakeRows(stage, 40);
    for (auto _ : state) Follower::UpdateAll();
}

BENCHMARK(QuietLayout);
GOAL_TIME("layout of 200 widgets that stand still", "QuietLayout", 20us);

static void FindHit(benchmark::State& state) {
    InterfaceStage stage;
    MakeRows(stage, 100);
    for (auto _ : state) benchmark::DoNotOptimize(HitArea::FindAt({-50, 10, 0}));
}

BENCHMARK(FindHit);
GOAL_TIME("what is under a finger, of 300 areas", "FindHit", 100us);

static void ScrollRows(benchmark::State& state) {
    InterfaceStage stage;
    auto& view = *MakeRows(stage, 100).Get<ScrollView>();
    float way = 1;
    for (auto _ : state) {
        view.MoveRelative({0, way = -way});
        Follower::UpdateAll();
    }
}

BENCHMARK(ScrollRows);
GOAL_TIME("a step through a list of 500 widgets", "ScrollRows", 100us);

}  // namespace qd
