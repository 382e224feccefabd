#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Tabs, PagesFillTheirContainerAndOneIsAlwaysOpen) {
    Context::Init();
    InterfaceStage stage;
    SceneObject& row = stage.Load(R"({"id": "Row", "components": [{"is": "TabGroupManager"}], "children": [
        {"id": "Pages", "size": [500, 300]},
        {"id": "a", "components": [{"is": "MultiStateButton", "isSwitch": true, "StateObjects": [{}]},
            {"is": "Tab", "mTabId": "a", "mSelected": "#a", "mContentContainer": "#Pages", "mContentTemplate": {"id": "Page", "size": [100, 100]}}]},
        {"id": "b", "components": [{"is": "MultiStateButton", "isSwitch": true, "StateObjects": [{}]}, {"is": "Tab", "mTabId": "b", "mSelected": "#b"}]}]})");
    stage.Frame();
    EXPECT_EQ(row.FindChild("Pages/Page(Clone)")->Get<Widget>()->LocalRect().Size(), Vector2(500, 300))
        << "a page must have its full size as soon as it opens";

    auto& tabs = *row.Get<TabGroupManager>();
    const auto open = [&] { return tabs.GetSelectedTab()->Object().Name(); };
    EXPECT_EQ(open(), "a");
    tabs.EnableTab("a", false);
    EXPECT_EQ(open(), "b") << "another tab must open if the first one is disabled";
    tabs.EnableTab("a", true);
    tabs.EnableTab("b", false);
    EXPECT_EQ(open(), "a");
    tabs.EnableTab("a", false);
    EXPECT_EQ(open(), "a") << "the last tab must stay open";
}

}  // namespace qd
