#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace qd {

// Returns a text such as "a -50,35 100x30" for each child: its name, its bottom left corner relative to the object, and
// its size.
static std::string PlacesOfChildren(const SceneObject& object) {
    std::string text;
    for (const Ref<SceneObject>& child : object.Children()) {
        const std::optional<Rect> rect = BoundsOf(*child, object);
        if (rect)
            text += fmt::format("{}{} {},{} {}x{}", text.empty() ? "" : " | ", child->Name(), rect->x, rect->y,
                rect->width, rect->height);
    }
    return text;
}

// Each table has the children c (40x20), a (20x40) and b (60x10), and an inactive one.
TEST(Layout, TablesPlaceTheirChildren) {
    const struct {
        std::string_view Table, Places;
    } ROWS[] = {
        // clang-format off
        {R"("table": {})", "c 0,-20 40x20 | a 40,-40 20x40 | b 60,-10 60x10"},
        {R"("table": {"Order": "NAME"})", "c 80,-20 40x20 | a 0,-40 20x40 | b 20,-10 60x10"},
        {R"("table": {"Columns": 1})", "c 0,-20 40x20 | a 0,-60 20x40 | b 0,-70 60x10"},
        {R"("table": {"Columns": 2, "Padding": [5, 1]})", "c 5,-21 40x20 | a 75,-41 20x40 | b 5,-53 60x10"},
        {R"("table": {"Columns": 1, "GoesUpwards": true, "Pivot": [0, 0]})", "c 0,0 40x20 | a 0,20 20x40 | b 0,60 60x10"},
        {R"("table": {"Pivot": [0.5, 0.5], "Alignment": [0.5, 0.5]})", "c -60,-10 40x20 | a -20,-20 20x40 | b 0,-5 60x10"},
        {R"("grid": {"Columns": 2, "Cell": [70, 50], "Offset": [10, 0]})", "c -10,-10 40x20 | a 70,-20 20x40 | b -20,-55 60x10"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Table);
        InterfaceStage stage;
        const SceneObject& table = stage.Load(
            fmt::format(R"({{{}, "children": [{{"id": "c", "size": [40, 20]}}, {{"id": "a", "size": [20, 40]}},
            {{"id": "b", "size": [60, 10]}}, {{"id": "off", "size": [500, 500], "active": false}}]}})",
                row.Table));
        stage.Frame();
        EXPECT_EQ(PlacesOfChildren(table), std::string(row.Places));
    }
}

// A list is inside a table, has a row that is a table itself, and the size of its frame depends on a text.
TEST(Layout, NestedTablesSettleWithinOneFrame) {
    InterfaceStage stage;
    SceneObject& list = stage.Load(R"({"table": {"Columns": 1}, "children": [
        {"id": "row", "table": {}, "children": [{"id": "x", "size": [30, 10]}, {"id": "y", "size": [30, 50]}]},
        {"id": "next", "size": [10, 10]}]})");
    stage.Frame();
    EXPECT_EQ(PlacesOfChildren(list), "row 0,-50 60x50 | next 0,-60 10x10");
    list.FindChild("row/y")->Get<Widget>()->SetHeight(20);
    stage.Frame();
    EXPECT_EQ(PlacesOfChildren(list), "row 0,-20 60x20 | next 0,-30 10x10");
    list.FindChild("row/x")->SetActive(false);
    stage.Frame();
    EXPECT_EQ(PlacesOfChildren(list), "row 0,-20 30x20 | next 0,-30 10x10") << "what is hidden leaves no gap";
    list.FindChild("row/x")->SetActive(true);
    list.FindChild("next")->Destroy();
    list.FindChild("next")->SetIndex(0);
    stage.Frame();
    EXPECT_EQ(PlacesOfChildren(list), "row 0,-20 60x20");
}

// If a row appears late in a frame, it gets its layout in the next one. The table must then adapt to it.
TEST(Layout, TablesAdaptToRowsThatAppearLate) {
    InterfaceStage stage;
    SceneObject& list = stage.Load(R"({"table": {"Gap": [10, 0]}, "children": [
        {"id": "row", "active": false, "table": {}, "children": [{"id": "x", "size": [30, 10]}, {"id": "y", "size": [20, 10]}]},
        {"id": "next", "size": [10, 10]}]})");
    stage.Frame();
    list.FindChild("row")->SetActive(true);
    Follower::UpdateAll();
    stage.Frame();
    EXPECT_EQ(PlacesOfChildren(list), "row 0,-10 50x10 | next 60,-10 10x10");
}

// If a height is odd, the middle lies at half a unit. The table mustn't move such a child again and again.
TEST(Layout, RepositionDoesNotMoveChildrenThatAreInPlace) {
    InterfaceStage stage;
    SceneObject& table = stage.Load(R"({"table": {"Columns": 1}, "children": [{"id": "text", "size": [10, 47]}]})");
    stage.Frame();
    const std::string places = PlacesOfChildren(table);
    table.Get<LayoutTable>()->Reposition();
    EXPECT_EQ(PlacesOfChildren(table), places);
}

// Two objects that push each other away must be stopped after some rounds, and the log must name them once.
TEST(Layout, LogsObjectsThatPushEachOtherEndlessly) {
    CapturedConsole console;
    InterfaceStage stage;
    SceneObject& top = stage.Load(
        R"({"id": "Top", "children": [{"id": "a", "size": [10, 10]}, {"id": "b", "size": [10, 10]}]})");
    const auto follow = [&](const char* name, const char* other) {
        auto& area = *top.FindChild(name)->Get<Widget>();
        area.Anchors().Left.Set(top.FindChild(other), 1, 5);
        area.UpdateAnchors();
    };
    follow("a", "b");
    follow("b", "a");
    for (int i = 0; i < 3; ++i) stage.Frame();
    const std::string told = console.Lines();
    EXPECT_EQ(told.find("push each other"), told.rfind("push each other")) << told;
    EXPECT_NE(told.find("/a,"), told.npos) << told;
    EXPECT_NE(told.find("/b"), told.npos) << told;
}

TEST(Layout, AnchoredWidgetsFollowTheirParentsSize) {
    // The parent has the size 200x100, and then 300x200.
    const struct {
        std::string_view Node, Before, After;
    } ROWS[] = {
        // clang-format off
        {R"("anchor": "fill")", "-100,-50 200x100", "-150,-100 300x200"},
        {R"("anchor": [10, 20, 30, 40])", "-90,-30 160x40", "-140,-80 260x140"},
        {R"("anchor": "top-right", "pivot": "top-right", "pos": [-5, -5], "size": [20, 10])", "75,35 20x10", "125,85 20x10"},
        {R"("anchor": "bottom", "size": [20, 10])", "-10,-55 20x10", "-10,-105 20x10"},
        {R"("size": [20, 10], "components": [{"is": "Stretch", "Container": "#root", "Relative": [0.5, 0]}])", "-50,-5 100x10", "-75,-5 150x10"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Node);
        InterfaceStage stage;
        SceneObject& parent = stage.Load(
            fmt::format(R"({{"id": "parent", "size": [200, 100], "children": [{{"id": "it", {}}}]}})", row.Node));
        EXPECT_EQ(PlacesOfChildren(parent), "it " + std::string(row.Before));  // at once, without waiting for a frame
        parent.Get<Widget>()->SetSize(300, 200);
        parent.SetLocalPosition({40, 7, 0});
        stage.Frame();
        EXPECT_EQ(PlacesOfChildren(parent), "it " + std::string(row.After));
    }
}

// A dialog that appears is scaled, beginning with 0. One of its parts is also scaled for a moment.
TEST(Layout, IsCorrectInADialogThatWasScaledToZero) {
    InterfaceStage stage;
    SceneObject& dialog = stage.Load(R"({"size": [200, 100], "scale": [0, 0, 1], "children": [
        {"id": "back", "anchor": "fill", "scale": [0.5, 0.5, 1], "children": [{"id": "corner", "size": [10, 10], "components": [{"is": "Anchor", "Container": "#root", "Side": "TOP_LEFT"}]}]},
        {"id": "rows", "table": {"Columns": 1}, "children": [{"id": "a", "size": [30, 10]}, {"id": "b", "size": [30, 10]}]}]})");
    stage.Frame();
    dialog.SetLocalScale({1, 1, 1});
    dialog.FindChild("back")->SetLocalScale({1, 1, 1});
    stage.Frame();
    EXPECT_EQ(PlacesOfChildren(*dialog.FindChild("rows")), "a 0,-10 30x10 | b 0,-20 30x10");
    EXPECT_EQ(dialog.FindChild("back")->Get<Widget>()->WorldRect(), Rect(-100, -50, 200, 100));
    EXPECT_EQ(dialog.FindChild("back/corner")->Get<Widget>()->WorldRect(), Rect(-105, 45, 10, 10));
}

TEST(Layout, AnchoredSidesStayWhenTheParentMoves) {
    InterfaceStage stage;
    SceneObject& parent = stage.Load(R"({"size": [200, 100], "children": [{"id": "it", "size": [20, 10]}]})");
    auto& part = *parent.FindChild("it")->Get<Widget>();
    part.Anchors().Left.Set(&stage.Add("Text", {0, 0}, {100, 20}), 1, 0);
    part.UpdateAnchors();
    parent.SetLocalPosition({40, 0, 0});
    stage.Frame();
    EXPECT_EQ(part.WorldRect(), Rect(50, -5, 20, 10));
}

// A frame is anchored to a text, a line to the frame, and another object to the line.
TEST(Layout, ChainsOfAnchorsAreFollowed) {
    InterfaceStage stage;
    SceneObject& line = stage.Add("Line", {0, 0}, {10, 4});
    SceneObject& frame = stage.Add("Frame", {0, 0}, {10, 10});
    SceneObject& text = stage.Add("Text", {0, 0}, {100, 20});
    SideAnchors& below = line.Get<Widget>()->Anchors();
    below.Left.Set(&frame, 0, 0), below.Right.Set(&frame, 1, 0), below.Top.Set(&frame, 0, -2);
    line.Get<Widget>()->UpdateAnchors();
    SideAnchors& around = frame.Get<Widget>()->Anchors();
    around.Left.Set(&text, 0, -5), around.Right.Set(&text, 1, 5), around.Bottom.Set(&text, 0, -5),
        around.Top.Set(&text, 1, 5);
    frame.Get<Widget>()->UpdateAnchors();
    text.Get<Widget>()->SetSize(60, 40);
    stage.Frame();
    EXPECT_EQ(frame.Get<Widget>()->WorldRect(), Rect(-35, -25, 70, 50));
    EXPECT_EQ(line.Get<Widget>()->WorldRect(), Rect(-35, -31, 70, 4));
    text.SetLocalPosition({100, 0, 0});  // as an animation would move it
    stage.Frame();
    EXPECT_EQ(line.Get<Widget>()->WorldRect(), Rect(65, -31, 70, 4));
    around.Left.Set(nullptr, 0, 0);  // the left side isn't anchored any more, so the right side moves the whole widget
    text.SetLocalPosition({0, 0, 0});
    stage.Frame();
    EXPECT_EQ(frame.Get<Widget>()->WorldRect(), Rect(-35, -25, 70, 50));
}

}  // namespace qd
