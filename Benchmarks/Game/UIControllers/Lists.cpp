// Measures how long it takes to sort and filter a very long list, and how long a frame with many conditions takes while
// none of them changes.
#include "Benchmarks/Support/Goals.h"
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Lib/Engine/Components/Conditions/ConditionalComponents.h"
#include "Platform/Base/Random.h"
#include "Platform/Scene/World.h"

namespace qd {

// Only `SortList` is timed. The rows, the categories and the call of `ScrapeFilters` are prepared
// once, before the loop.
static void SortsAndFilters(benchmark::State& state) {
    Context::Init();
    World scene;
    SceneObject& object = *New<SceneObject>("Bar");
    auto sorting = New<TableSortComponent>();
    SortCategory byLevel;
    for (const char* key : {"level", "rarity"}) {
        SortRule rule;
        rule.DataName = key;
        rule.Comparison = SortRule::ComparisonType::Int;
        byLevel.SortRules.push_back(rule);
    }
    // The assignment below copies the category, so its rules and its selection must be complete by
    // then.
    byLevel.Selected = true;
    sorting->m_SortFields = {byLevel};
    object.Add(sorting);
    // A fixed seed gives the same rows in each run, so that the times can be compared.
    Random random(1);
    std::vector<std::string> paths;
    for (int i = 0; i < 10000; ++i) {
        Context& item = *Context::Root().Get("items." + ToText(i));
        // A row gets one kind of its own and one that all rows share, for example "Kind7,All".
        item.SetItem("filters", "Kind" + ToText(random.Range(0, 30)) + ",All");
        item.SetItem("level", random.Range(0, 50));
        item.SetItem("rarity", random.Range(0, 5));
        paths.push_back("/items." + ToText(i));
    }
    for (int i = 0; i < 30; ++i) Context::Root().SetItem("categories.Kind" + ToText(i) + ".name", "Kind");
    sorting->ScrapeFilters(paths);
    for (auto _ : state) benchmark::DoNotOptimize(sorting->SortList(paths));
    // A fast result is worthless if rows get lost, so one more call checks their number. It
    // doesn't check their order.
    if (sorting->SortList(paths).size() != paths.size()) state.SkipWithError("some are missing");
}

BENCHMARK(SortsAndFilters)->Unit(benchmark::kMillisecond);
GOAL_TIME("10,000 rows filtered and sorted", "SortsAndFilters", 10ms);

// A component in each row shows or hides the row by a condition. While no condition changes, this should take no time.
static void IdleConditions(benchmark::State& state) {
    Context::Init();
    World scene;
    // After the loop this is the badge of row 999, whose state is checked at the end.
    SceneObject* last = nullptr;
    for (int i = 0; i < 1000; ++i) {
        Context::Root().SetItem("rows." + ToText(i) + ".level", i);
        SceneObject& row = *New<SceneObject>("Row");
        row.Add<ContextPathComponent>().SetPath("/rows." + ToText(i));
        auto shown = New<ContextConditionalEnabledComponent>();
        // The condition compares the row's own level with 500, so it holds for the rows from 501
        // to 999.
        ContextConditionBool condition;
        condition.ContextValue1 = "[level]";
        condition.Condition = ContextConditionType::GreaterThan;
        condition.ContextValue2 = "500";
        condition.Value = true;
        shown->Conditions.push_back(condition);
        shown->Default = false;
        shown->Targets.emplace_back(last = New<SceneObject>("Badge", &row).Get());
        row.Add(shown);
    }
    // The first frame, in which the new components do their initial work, stays out of the
    // measurement.
    scene.RunFrame();
    for (auto _ : state) scene.RunFrame();
    // Shows that the conditions work at all, since components that do nothing would be the
    // fastest. The badge of row 999 must be active, as 999 > 500, and must be hidden a frame after
    // the level falls to 1.
    const bool wasActive = last->IsActive();
    Context::Root().SetItem("rows.999.level", 1);
    scene.RunFrame();
    if (!wasActive || last->IsActive()) state.SkipWithError("the conditions don't hold");
}

BENCHMARK(IdleConditions)->Unit(benchmark::kMicrosecond);
GOAL_TIME("a frame with 1,000 conditions of which none changes", "IdleConditions", 500ns);

}  // namespace qd
