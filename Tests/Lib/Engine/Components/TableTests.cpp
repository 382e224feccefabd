#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {

struct TableTest : testing::Test {
    TableTest() { Context::Init(); }

    // Loads a list that is 300 units high. Its rows are 100 × 40, with a gap of 10.
    DynamicZelTableComponent& LoadList(const std::string& fields = "", const std::string& more = "") {
        SceneObject& object = Stage.Load(
            R"({"panel": {"IsClipping": true}, "size": [400, 300], "components": [{"is": "ScrollView"}], "children": [{"id": "List", "size": [10, 10],
            "components": [{"is": "DynamicZelTableComponent", "Padding": [0, 10], )"
            + fields + R"("TableItemTemplate": {"size": [100, 40], "label": {"Text": ""},
                "components": [{"is": "ContextPathComponent"}, {"is": "DynamicZelTableContextOnlyItem"}, {"is": "ContextLabelComponent", "SourceText": "[name]"})"
            + (more.empty() ? "" : ", " + more) + "]}}]}]}");
        Stage.Frame();
        return *object.FindChild("List")->Get<DynamicZelTableComponent>();
    }

    static Value Item(int id) {
        const std::string path = "/items." + std::to_string(id);
        if (!Context::Root().Exists(path)) Context::Root().SetItem(path + ".name", "item " + std::to_string(id));
        return path;
    }

    static std::string Rows(const DynamicZelTableComponent& list) {
        const auto& rows = list.GetAllVisualItems();
        return rows.empty() ? "none" : std::to_string(rows.front()->Id()) + "-" + std::to_string(rows.back()->Id());
    }

    CapturedLog Log;
    InterfaceStage Stage;
};

TEST_F(TableTest, PlacesItsChildren) {
    const struct {
        const char* Name;
        const char* Fields;
        const char* Places;
    } ROWS[] = {
        {"two in a row", R"("Columns": 2, "Padding": [10, 10])", "10,-10 120,-10 10,-70 120,-70 size 220,120"},
        {"two in a column", R"("Columns": 2, "Padding": [10, 10], "Direction": "Horizontal")",
            "10,-10 10,-70 120,-10 120,-70 size 220,120"},
        {"one in a row", R"("Columns": 1)", "0,0 0,-50 0,-100 0,-150 size 100,200"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        SceneObject& object = Stage.Load(
            R"({"components": [{"is": "ZelTableComponent", )" + std::string(row.Fields) + R"(}], "children": [
            {"size": [100, 50], "pivot": "top-left"}, {"size": [100, 50], "pivot": "top-left"}, {"size": [5, 5], "active": false}, {"size": [100, 50], "pivot": "top-left"}, {"size": [100, 50], "pivot": "top-left"}]})");
        Stage.Frame();
        std::string places;
        for (const Ref<SceneObject>& child : object.Children())
            if (child->IsActive())
                places += ToText(ToInt(child->LocalPosition().x)) + "," + ToText(ToInt(child->LocalPosition().y)) + " ";
        const auto* root = object.Get<Widget>();
        EXPECT_EQ(places + "size " + ToText(root->Width()) + "," + ToText(root->Height()), row.Places);
    }
}

TEST_F(TableTest, CreatesRowsOnlyForVisibleItems) {
    DynamicZelTableComponent& list = LoadList();
    EXPECT_EQ(Rows(list), "none");
    for (int i = 0; i < 20; ++i) list.AddItem(Item(i));
    list.OnDataUpdated();
    EXPECT_EQ(Rows(list), "0-7");
    auto& view = *list.GetScrollView();
    view.MoveRelative({0, 125});
    Stage.Frame();
    EXPECT_EQ(Rows(list), "0-10");
    list.JumpToItem(19);
    EXPECT_EQ(Rows(list), "11-19");
    EXPECT_FLOAT_EQ(list.ScrollPosition(), 1);
    list.OnDataUpdated();
    EXPECT_EQ(Rows(list), "11-19") << "new data doesn't move the list";
    list.OnDataUpdated(DynamicZelTableComponent::Keep::NOTHING);
    EXPECT_EQ(Rows(list), "0-7");
    list.Clear();
    EXPECT_EQ(Rows(list), "none");
    list.JumpToItem(10, DynamicZelTableComponent::Alignment::TOP);
    for (int i = 0; i < 20; ++i) list.AddItem(Item(i));
    list.OnDataUpdated();
    EXPECT_EQ(Rows(list), "8-17");
}

// The size of the window around a list changes late in a frame. A list that was at its start must stay there, and a
// scrolled list must stay within its bounds.
TEST_F(TableTest, StaysAtItsStartWhenTheWindowIsResized) {
    struct Window : ZelObject {
        void Resize() const { List->GetPanel()->Resize({400, Height}); }

        DynamicZelTableComponent* List = nullptr;
        float Height = 300;
    };

    const auto window = New<Window>();
    window->List = &LoadList();
    Stage.Scene.During(FramePhase::LATE_FRAME).Add<&Window::Resize>(window.Get());
    for (int i = 0; i < 20; ++i) window->List->AddItem(Item(i));
    window->List->OnDataUpdated();
    const auto hiddenIn = [&](float height) {
        window->Height = height;
        for (int i = 0; i < 3; ++i) Stage.Frame();
        return window->List->GetScrollView()->ScrollOffset().y;
    };
    for (const float height : {436.0f, 150.0f, 300.0f}) EXPECT_EQ(hiddenIn(height), 0) << height;
    window->List->JumpToItem(19);
    EXPECT_EQ(hiddenIn(600), 20 * 50 - 10 - 600);
}

// While a finger is on its way, a new row appears above. The press must hit the row for which it was meant, or none.
TEST_F(TableTest, RowsIgnorePressesMeantForTheirNeighbours) {
    struct Ear : ZelObject {
        void OnClick(SceneObject* row) { Heard += DynamicZelTableItem::ItemAt(*row); }

        std::string Heard;
    };
    const auto ear = New<Ear>();
    EventTrigger::OnAnyClicked.Add<&Ear::OnClick>(ear.Get());
    MisclickGuard::ItemAt.SetFunction<&DynamicZelTableItem::ItemAt>();
    MisclickGuard::SetOn(true);
    const auto wait = [&](double seconds) {
        for (int i = 0; i < 10; ++i) Stage.Frame(seconds / 10);
    };
    const auto check = [&](const SceneObject& list, const std::function<void()>& comeInAbove) {
        const auto tapSecond = [&] {
            Stage.Tap(Vector2(list.ToWorld({50, -70, 0})));
            return std::exchange(ear->Heard, "");
        };
        wait(1);
        EXPECT_EQ(tapSecond(), "/items.2");
        wait(1);
        comeInAbove();
        wait(0.2);
        EXPECT_EQ(tapSecond(), "") << "it has only just come under the finger";
        wait(1);
        EXPECT_EQ(tapSecond(), "/items.1");
    };
    const auto checkHeld = [&](const SceneObject& list, const std::function<void()>& comeInAbove) {
        const Vector2 second(list.ToWorld({50, -70, 0}));
        wait(1);
        Stage.Press(second);
        comeInAbove();
        Stage.Release(second);
        EXPECT_EQ(std::exchange(ear->Heard, ""), "/items.2") << "it was pressed before it moved on";
    };
    for (int i = 0; i < 4; ++i) Item(i);
    {
        SCOPED_TRACE("its rows get other items");
        DynamicZelTableComponent& list = LoadList("", R"({"is": "EventTrigger"})");
        list.ShowItems({"/items.1", "/items.2"});
        check(list.Object(), [&] { list.ShowItems({"/items.0", "/items.1", "/items.2"}); });
        list.ShowItems({"/items.1", "/items.2"});
        checkHeld(list.Object(), [&] { list.ShowItems({"/items.0", "/items.1", "/items.2"}); });
        list.ShowItems({"/items.1", "/items.2", "/items.3"});
        wait(1);
        const Vector2 second(list.Object().ToWorld({50, -70, 0}));
        Stage.Press(second);
        list.ShowItems({"/items.1", "/items.3"});
        Stage.Release(second);
        EXPECT_EQ(ear->Heard, "") << "it has gone under the finger";
    }
    {
        SCOPED_TRACE("its rows move");
        std::string rows;
        for (int i = 0; i < 3; ++i)
            rows += fmt::format(
                R"({}{{"active": {}, "size": [100, 40], "components": [{{"is": "ContextPathComponent", "Path": "/items.{}"}}, {{"is": "EventTrigger"}}]}})",
                i ? ", " : "", i > 0, i);
        SceneObject& list = Stage.Load(
            R"({"panel": {}, "components": [{"is": "ZelTableComponent", "Padding": [0, 10]}], "children": [)" + rows
            + "]}");
        const auto showFirst = [&](bool isShown) {
            list.Children().front()->SetActive(isShown);
            list.Get<ZelTableComponent>()->Reposition();
        };
        check(list, [&] { showFirst(true); });
        showFirst(false);
        checkHeld(list, [&] { showFirst(true); });
    }
    MisclickGuard::SetOn(false);
}

TEST_F(TableTest, EachOfSeveralQuickSwipesScrolls) {
    MisclickGuard::SetOn(true);
    DynamicZelTableComponent& list = LoadList("", R"({"is": "EventTrigger"})");
    for (int i = 0; i < 60; ++i) list.AddItem(Item(i));
    list.OnDataUpdated();
    const Vector2 from(list.Object().ToWorld({50, -250, 0})), to = from + Vector2(0, 150);
    for (int i = 0; i < 10; ++i) Stage.Frame(0.1);
    for (int flick = 0; flick < 4; ++flick) {
        const float before = list.GetScrollView()->ScrollOffset().y;
        Stage.Drag(from, to);
        Stage.Release(to);
        EXPECT_GT(list.GetScrollView()->ScrollOffset().y, before + 100) << flick;
        for (int i = 0; i < 5; ++i) Stage.Frame(0.02);
    }
    MisclickGuard::SetOn(false);
}

TEST_F(TableTest, EnlargesItemsIfAllOfThemFit) {
    DynamicZelTableComponent& list = LoadList(
        R"("ScaleMode": "StretchAndAdjust", "WidthRect": "#root", "MostScale": 2,)");
    for (const auto& [count, scale] : {std::pair(3, 2.0f), {12, 1.3f}, {40, 1.0f}, {1, 2.0f}}) {
        list.Clear();
        for (int i = 0; i < count; ++i) list.AddItem(Item(i));
        list.OnDataUpdated();
        EXPECT_NEAR(list.GetVisualWithId(0)->Object().LocalScale().x, scale, 0.01f) << count;
        EXPECT_NEAR(list.ItemSize().y, 40 * scale, 0.1f) << count;
    }
}

TEST_F(TableTest, WidensAFewCardsToFillTheRow) {
    DynamicZelTableComponent& list = LoadList(R"("Direction": "Horizontal", "MostWidth": 1.5,)");
    for (const auto& [count, width] : {std::pair(4, 100), {3, 133}, {2, 150}, {7, 100}}) {
        list.Clear();
        for (int i = 0; i < count; ++i) list.AddItem(Item(i));
        list.OnDataUpdated();
        EXPECT_EQ(list.GetVisualWithId(0)->Object().Get<Widget>()->Width(), width) << count;
        const float apart = list.GetVisualWithId(1)->Object().LocalPosition().x
            - list.GetVisualWithId(0)->Object().LocalPosition().x;
        EXPECT_EQ(apart, width) << count;
    }
}

TEST_F(TableTest, ShowsTheSameItemsAsASimpleList) {
    for (const char* fields : {"", R"("Columns": 3,)", R"("ScaleMode": "AdjustColumns", "WidthRect": "#root",)"}) {
        SCOPED_TRACE(fields);
        DynamicZelTableComponent& list = LoadList(fields);
        std::vector<Value> plain;
        std::mt19937 random(7);
        const auto any = [&](size_t count) { return static_cast<int>(random() % count); };
        for (int step = 0; step < 400; ++step) {
            const float before = list.ScrollPosition();
            switch (any(7)) {
                case 0:
                    for (int i = any(12); i >= 0; --i) {
                        plain.push_back(Item(any(1000)));
                        list.AddItem(plain.back());
                    }
                    list.OnDataUpdated();
                    break;
                case 1:
                    if (!plain.empty()) {
                        const Value gone = plain[static_cast<size_t>(any(plain.size()))];
                        plain.erase(std::ranges::find(plain, gone));
                        list.RemoveItem(gone);
                    }
                    break;
                case 2: {
                    const auto less = [](const Value& a, const Value& b) { return a.Text() < b.Text(); };
                    std::ranges::stable_sort(plain, less);
                    if (list.Data()) static_cast<ArrayZelTableDataView*>(list.Data())->SortItems(less);
                    list.OnDataUpdated();
                    EXPECT_FLOAT_EQ(list.ScrollPosition(), before);
                    break;
                }
                case 3: list.JumpToItem(any(plain.size() + 1)); break;
                case 4: list.SetScrollPosition(static_cast<float>(any(11)) / 10); break;
                case 5: list.GetPanel()->SetClipRegion({0, 0}, {400, 100 + any(400)}); break;
                case 6:
                    if (any(10) == 0) {
                        plain.clear();
                        list.Clear();
                        list.OnDataUpdated();
                    }
                    break;
            }
            list.OnDataUpdated();
            Stage.Frame();  // new rows show their values before they are drawn
            const auto& rows = list.GetAllVisualItems();
            EXPECT_LE(rows.size(), 60u);
            EXPECT_EQ(rows.empty(), plain.empty());
            for (size_t i = 0; i < rows.size(); ++i) {
                ASSERT_EQ(rows[i]->Id(), rows[0]->Id() + static_cast<int>(i));
                const Value& item = plain[static_cast<size_t>(rows[i]->Id())];
                ASSERT_EQ(rows[i]->Data(), item);
                ASSERT_EQ(rows[i]->Object().Get<Label>()->Text(), "item " + std::string(item.Text().substr(7)));
            }
            if (HasFatalFailure()) return;
        }
        list.GetPanel()->Object().DestroyNow();
    }
}

// The list should jump to a row, but has become shorter meanwhile. It must then show its end.
TEST_F(TableTest, JumpsBeyondTheLastItemShowTheEnd) {
    DynamicZelTableComponent& list = LoadList(
        R"("TableItemTypeTemplates": [{"size": [100, 20], "components": [{"is": "DynamicZelTableItem"}]}],)");
    for (const int place : {30, 5000, 300'000'000, -1}) {
        list.Clear();
        list.JumpToItem(place);
        for (int i = 0; i < 20; ++i) list.AddItem(Item(i));
        list.OnDataUpdated();
        EXPECT_EQ(list.ScrollPosition(), place < 0 ? 0 : 1) << place;
    }
}

TEST_F(TableTest, ScrollingAllocatesNothing) {
    DynamicZelTableComponent& list = LoadList();
    for (int i = 0; i < 10000; ++i) list.AddItem(Item(i));
    list.OnDataUpdated();
    const auto scroll = [&] {
        for (int i = 0; i <= 200; ++i) list.SetScrollPosition(static_cast<float>(i) / 200);
    };
    for (int i = 0; i < 2; ++i) scroll();  // creates the rows and fills them in for the first time
    const size_t before = CountAllocations();
    scroll();
    EXPECT_EQ(CountAllocations() - before, 0u);
}

// The test answers each request for a part of the ranking, perhaps late.
TEST_F(TableTest, LoadsLeaderboardsInParts) {
    for (int separated = 0; separated <= 3; ++separated) {
        const auto board = New<LeaderboardZelTableDataView>(100, separated);
        board->SetTotalItems(300);
        for (const int firstRank : {1, 2, 3, 4, 5, 150, 280, 300}) {
            board->SetOffset(firstRank, 100);
            for (int index = 0; index < board->Count(); ++index) {
                const int rank = index + separated + 1;
                const Value row = board->GetItem(index);
                const auto* received = row.Object<LeaderboardRowData>();
                ASSERT_EQ(received != nullptr, rank >= firstRank && rank < firstRank + 100)
                    << rank << " from " << firstRank;
                if (received)
                    ASSERT_EQ(std::pair(received->GlobalPositionIndex, received->LocalContextIndex),
                        std::pair(rank, rank - firstRank));
                else ASSERT_EQ(row, Value(rank));
            }
        }
    }

    DynamicZelTableComponent& list = LoadList();
    const auto board = New<LeaderboardZelTableDataView>();

    struct Server : Disposable {
        void OnRequest(int rank) { Asked.push_back(rank); }

        std::vector<int> Asked;
    };

    const auto server = New<Server>();
    board->RequestNewData.Add<&Server::OnRequest>(server.Get());
    list.SetData(board);
    board->SetTotalItems(1000);
    board->SetOffset(1, 100);
    const auto scroll = [&](float notches) {
        list.GetScrollView()->OnScroll(notches);
        for (int i = 0; i < 300; ++i) Stage.Frame();
    };
    scroll(-10);
    EXPECT_TRUE(server->Asked.empty()) << "there is enough yet";
    scroll(-45);
    ASSERT_EQ(server->Asked.size(), 1u);
    EXPECT_NEAR(server->Asked[0], 55, 25);
    scroll(-0.1f);
    EXPECT_EQ(server->Asked.size(), 1u) << "it is on its way";
    board->RequestAfterScroll();
    scroll(-0.1f);
    ASSERT_EQ(server->Asked.size(), 2u) << "nobody has answered";
    board->SetOffset(server->Asked[1], 100);
    const Value row = board->GetItem(server->Asked[1]);
    board->SetOffset(server->Asked[1], 100);
    EXPECT_EQ(board->GetItem(server->Asked[1]), row) << "a finger may be down on it";
    scroll(60);
    EXPECT_EQ(server->Asked.size(), 3u);
    EXPECT_EQ(server->Asked.back(), 1);
}

}  // namespace qd
