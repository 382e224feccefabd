/*
 * Measures a frame of a scrolling list whose 10,000 rows get their texts from the data tree. The
 * stage loads a clipped panel with a table inside, the rows are added by their paths, and the
 * table is told once that its data is complete. The timed loop then only moves the scroll view and
 * runs a frame.
 */
#include "Benchmarks/Support/Goals.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/InterfaceStage.h"

namespace qd {

// Scrolls a long list by one row a frame. Each frame creates the new row, fills in its texts and draws the list.
static void ScrollList(benchmark::State& state) {
    Context::Init();
    auto stage = std::make_unique<InterfaceStage>();
    SceneObject& object = stage->Load(
        R"({"panel": {"IsClipping": true}, "size": [400, 600], "components": [{"is": "ScrollView"}], "children": [{"id": "List", "size": [10, 10],
        "components": [{"is": "DynamicZelTableComponent", "TableItemTemplate": {"size": [400, 50], "label": {"Text": ""},
            "components": [{"is": "ContextPathComponent"}, {"is": "DynamicZelTableContextOnlyItem"}, {"is": "ContextLabelComponent", "SourceText": "[name] [level]"}]}}]}]})");
    stage->Frame();
    auto& list = *object.FindChild("List")->Get<DynamicZelTableComponent>();
    for (int i = 0; i < 10'000; ++i) {
        const std::string path = "/items." + std::to_string(i);
        Context::Root().SetItem(path + ".name", "item " + std::to_string(i));
        Context::Root().SetItem(path + ".level", i % 100);
        list.AddItem(path);
    }
    list.OnDataUpdated();
    float direction = 1;
    for (auto _ : state) {
        // The position runs from 0 to 1. Turning round at both ends keeps the list moving, however
        // many iterations there are.
        if (list.ScrollPosition() >= 1) direction = -1;
        else if (list.ScrollPosition() <= 0) direction = 1;
        // 50 is the height of a row in the template above.
        list.GetScrollView()->MoveRelative({0, direction * 50});
        stage->Frame();
    }
    stage.reset();
    CloseTestWindow();
}

BENCHMARK(ScrollList);
GOAL_TIME("scroll a list of 10,000 rows, a frame", "ScrollList", 200us);

}  // namespace qd
