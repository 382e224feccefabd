#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Platform/Widgets/WidgetDepths.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>

namespace qd {

class WidgetTest : public testing::Test {
protected:
    template <class T = Widget> T& Make(std::string_view name, SceneObject& parent, int depth = 0) {
        T& area = New<SceneObject>(name, &parent)->template Add<T>();
        area.SetDepth(depth);
        return area;
    }

    std::string Order() {  // returns a text such as "panel: widget widget, panel: …", those at the back first
        std::string text;
        for (Panel* panel : mRoot->Panels()) {
            if (panel->Widgets().empty()) continue;
            text += (text.empty() ? "" : ", ") + panel->Object().Name() + ":";
            for (Widget* widget : panel->Widgets()) text += " " + widget->Object().Name();
        }
        return text;
    }

    World mWorld;
    Ref<InterfaceRoot> mRoot = &New<SceneObject>("UI Root")->Add<InterfaceRoot>();
    SceneObject& mTop = mRoot->Object();
};

TEST_F(WidgetTest, ComputesCornersSizesAndAlpha) {
    Panel& panel = Make<Panel>("Panel", mTop);
    Widget& outer = Make("Outer", panel.Object());
    Widget& inner = Make("Inner", outer.Object());
    outer.Object().SetLocalPosition({10, 20, 0});
    inner.SetPivot({0, 1});
    inner.SetSize(40, 30);
    const auto corners = inner.WorldCorners();
    EXPECT_TRUE(corners[0] == Vector3(10, -10, 0) && corners[1] == Vector3(10, 20, 0)
        && corners[2] == Vector3(50, 20, 0) && corners[3] == Vector3(50, -10, 0));
    inner.SetLocalRect({-5, -5, 20, 10});
    EXPECT_EQ(inner.WorldRect(), Rect(5, 15, 20, 10));

    panel.SetAlpha(0.5f);
    outer.SetAlpha(0.5f);
    EXPECT_EQ(inner.FinalAlpha(), 0.25f);
    outer.SetEnabled(false);
    EXPECT_EQ(inner.FinalAlpha(), 0.5f);
    inner.Object().SetParent(&mTop);
    EXPECT_EQ(inner.FinalAlpha(), 1);
}

TEST_F(WidgetTest, SortsByDepthAndOrderInTheTree) {
    Panel& hud = Make<Panel>("Hud", mTop);
    Widget& b = Make("b", hud.Object(), 1);
    Widget& a = Make("a", b.Object());
    Widget& c = Make("c", hud.Object(), 1);
    EXPECT_EQ(Order(), "Hud: a b c");
    EXPECT_TRUE(c.IsInFrontOf(b) && b.IsInFrontOf(a) && !a.IsInFrontOf(b));
    c.Object().SetIndex(0);
    EXPECT_EQ(Order(), "Hud: a c b");

    Panel& list = Make<Panel>("List", hud.Object(), -1);
    a.Object().SetParent(&list.Object());
    EXPECT_EQ(Order(), "List: a, Hud: c b");
    list.SetDepth(5);
    EXPECT_EQ(Order(), "Hud: c b, List: a");
    EXPECT_TRUE(a.IsInFrontOf(b));
    list.SetEnabled(false);
    EXPECT_EQ(Order(), "Hud: a c b");
    hud.Object().SetActive(false);
    EXPECT_EQ(Order(), "");
    hud.Object().SetActive(true);
    EXPECT_EQ(Order(), "Hud: a c b");
    a.Object().DestroyNow();
    EXPECT_EQ(Order(), "Hud: c b");
}

TEST_F(WidgetTest, PanelsOfALayerStayTogetherInDrawingOrder) {
    const auto layer = [&](const char* name, SceneObject& parent, int depth = 0) -> SceneObject& {
        auto& panel = Make<Panel>(name, parent, depth);
        panel.SetLayer(true);
        return panel.Object();
    };
    SceneObject &hud = layer("Hud", mTop), &dialogs = layer("Dialogs", mTop);
    SceneObject &old = layer("Old", dialogs), &fresh = layer("New", dialogs), &urgent = layer("Urgent", dialogs, 2000);
    Make("u", urgent);
    for (SceneObject* dialog : {&fresh, &old}) {  // the list must only be in front of its own dialog
        Make("row", Make<Panel>("List of " + dialog->Name(), *dialog, 7).Object());
        Make("title", *dialog, 30);
    }
    Make("h", Make<Panel>("Chat", hud, 50).Object());
    Make("m", Make<Panel>("Message", mTop, -8).Object());
    EXPECT_EQ(Order(), "Chat: h, Old: title, List of Old: row, New: title, List of New: row, Urgent: u, Message: m");
    fresh.SetIndex(0);
    EXPECT_EQ(Order(), "Chat: h, New: title, List of New: row, Old: title, List of Old: row, Urgent: u, Message: m");
}

TEST_F(WidgetTest, PanelsClipWhatLiesOutside) {
    Panel& outer = Make<Panel>("Outer", mTop);
    Panel& inner = Make<Panel>("Inner", outer.Object());
    inner.SetClipping(true);
    inner.SetClipRegion({0, 0}, {100, 100});
    EXPECT_TRUE(inner.IsVisible({49, 0, 0}) && !inner.IsVisible({51, 0, 0}) && outer.IsVisible({51, 0, 0}));
    inner.Object().SetLocalPosition({0, 60, 0});  // scrolls by 60 units
    inner.SetClipOffset({0, -60});
    EXPECT_TRUE(inner.IsVisible({0, 49, 0}) && !inner.IsVisible({0, 51, 0}));
    outer.SetClipping(true);
    outer.SetClipRegion({-50, 0}, {100, 100});
    EXPECT_TRUE(inner.IsVisible({-10, 0, 0}) && !inner.IsVisible({10, 0, 0}));

    const struct {
        const char* Name;
        Vector2 Min, Max, Offset;
    } ROWS[] = {
        {"fits", {-20, -80}, {20, -40}, {0, 0}},
        {"fits, too high", {-20, 0}, {20, 40}, {0, -50}},
        {"too large, a gap at the top", {-50, -250}, {50, -20}, {0, 10}},
        {"too large, fills it", {-50, -250}, {50, 0}, {0, 0}},
    };

    for (const auto& row : ROWS)
        EXPECT_EQ(ToText(inner.ConstrainOffset(row.Min, row.Max)), ToText(row.Offset)) << row.Name;
}

TEST_F(WidgetTest, AdjustsTheDepthsOfWholeTrees) {
    Widget& dialog = Make("Dialog", mTop, 7);
    Widget& a = Make("a", dialog.Object(), 40);
    Widget& b = Make("b", dialog.Object(), 12);
    Widget& c = Make("c", dialog.Object(), 7);
    b.Object().SetActive(false);
    NormalizeDepths(dialog.Object());
    EXPECT_EQ(ToText(dialog.Depth()) + ToText(c.Depth()) + ToText(b.Depth()) + ToText(a.Depth()), "0012");
    AdjustDepth(dialog.Object(), 2000);
    EXPECT_EQ(NextDepth(dialog.Object()), 2003);
    Panel& list = Make<Panel>("List", dialog.Object(), 1);
    // A panel now lies in front, and all depths must keep their distance from it.
    AdjustDepth(dialog.Object(), 10);
    EXPECT_EQ(ToText(list.Depth()) + " " + ToText(a.Depth()), "11 2002");
}

TEST_F(WidgetTest, SharesDrawCallsAndUpdatesOnlyChangedPanels) {
    const Ref<Window> window = OpenTestWindow(1024, 768);
    window->Present();  // so that what others have drawn doesn't count
    const auto renderer = New<SceneRenderer>(mWorld);
    const auto draw = [&] {
        const int updates = Panel::CountUpdates();
        mWorld.RunFrame();
        window->Present();
        return ToText(Panel::CountUpdates() - updates) + " updates, " + ToText(Graphics::LastFrame().Calls) + " calls";
    };
    std::vector<Sprite*> icons;
    for (int i = 0; i < 6; ++i) {
        icons.push_back(&Make<Sprite>("Icon", mTop, i));
        icons[i]->SetName(i % 2 ? "tile" : "star");
        Make<Label>("Name", icons[i]->Object(), i).SetText("Ship " + ToText(i));
    }
    EXPECT_EQ(draw(), "1 updates, 1 calls");
    EXPECT_EQ(draw(), "0 updates, 0 calls");  // the last picture is shown again
    auto& photo = Make<TextureWidget>("Photo", mTop, 3);
    EXPECT_EQ(draw(), "1 updates, 1 calls");  // the widget doesn't show anything yet
    photo.SetTexture(New<PixelTexture>(8, 8));
    // one for the widgets behind the photo, one for the photo, and one for those in front
    EXPECT_EQ(draw(), "1 updates, 3 calls");

    const struct {
        std::string_view What;
        void (*Change)(SceneObject& top, Sprite& icon);
    } CHANGES[] = {
        // clang-format off
        {"a place above", [](SceneObject& top, Sprite&) { top.SetLocalPosition({1, 0, 0}); }},
        {"alpha above", [](SceneObject& top, Sprite&) { top.Get<Panel>()->SetAlpha(0.5f); }},
        {"a colour", [](SceneObject&, Sprite& icon) { icon.SetColor(Color::BLACK); }},
        {"how full it is", [](SceneObject&, Sprite& icon) { icon.SetFillAmount(0.5f); }},
        {"a label's colour", [](SceneObject&, Sprite& icon) { icon.Object().GetInSubtree<Label>()->SetColor(Color::BLACK); }},
        {"one that goes", [](SceneObject&, Sprite& icon) { icon.Object().SetActive(false); }},
        // clang-format on
    };

    for (const auto& change : CHANGES) {
        change.Change(mTop, *icons[0]);
        EXPECT_EQ(draw(), "1 updates, 3 calls") << change.What;
        EXPECT_EQ(draw(), "0 updates, 0 calls") << change.What;
    }

    // A panel that fades out is never drawn again, no matter how long it takes.
    Panel& fading = Make<Panel>("Fading", mTop);
    fading.TakeOverDrawing(*mTop.Get<Panel>());
    EXPECT_EQ(draw(), "1 updates, 6 calls");
    EXPECT_EQ(draw(), "0 updates, 0 calls");
    fading.SetPictureAlpha(0.5f);
    EXPECT_EQ(draw(), "0 updates, 6 calls");
    fading.Object().SetActive(false);
    EXPECT_EQ(draw(), "0 updates, 3 calls");
    EXPECT_EQ(draw(), "0 updates, 0 calls");
}

TEST(InterfaceRoot, ScalesSoThatFullScreenDialogsFit) {
    const struct {
        int Width, Height;
        Vector2 Units;
    } ROWS[] = {
        {1024, 768, {1024, 768}},
        {2048, 1536, {1024, 768}},
        {1536, 768, {1536, 768}},
        {512, 768, {1024, 1536}},
    };

    World world;
    InterfaceRoot& root = New<SceneObject>("UI Root")->Add<InterfaceRoot>();
    for (const auto& row : ROWS) {
        const Ref<Window> window = OpenTestWindow(row.Width, row.Height);
        world.RunFrame();
        EXPECT_EQ(ToText(root.Size()), ToText(row.Units));
        EXPECT_EQ(root.UnitsPerPixel(), row.Units.y / static_cast<float>(row.Height));
        const Vector3 corner = root.GetCamera()->WorldToScreen({row.Units * 0.5f, 0});
        EXPECT_NEAR(corner.x, row.Width, 0.01f);
        EXPECT_NEAR(corner.y, row.Height, 0.01f);
    }
}

}  // namespace qd
