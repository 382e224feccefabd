#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/UIManagement/ReusableIndicator.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Graphics/Camera.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// A view that shows everything at half of its distance, as a planet does.
struct ShownPlanet : ZelObject, ISceneView {
    ScrollCamera* GetScrollCamera() const override { return nullptr; }

    void InitCameraPosition(SceneObject&) override {}

    void SetScrollPos(Vector2&, SceneObject&) override {}

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override { return screen; }

    Vector2 ToDisplayPos(const Vector2& game) const override { return game * 0.5f; }

    ISceneView* Itself() { return this; }
};

TEST(WidgetHelper, KeepsAWidgetAtAPositionInTheScene) {
    InterfaceStage stage;
    CapturedLog log;
    SceneObject& marker = stage.Add("Marker", {7, 7}, {20, 20});
    const auto attach = [&] {
        log.Clear();
        WidgetHelper::AttachToWorldPosition(&marker, {300, 200});
        return marker.Position();
    };
    EXPECT_EQ(attach(), Vector3(7, 7, 0));
    EXPECT_NE(log.Lines().find("CurrentView is null"), std::string::npos);
    const auto planet = New<ShownPlanet>();
    ISceneView::Current.Set<&ShownPlanet::Itself>(planet.Get());
    EXPECT_EQ(attach(), Vector3(7, 7, 0));
    EXPECT_NE(log.Lines().find("Main camera is null"), std::string::npos);

    Camera& camera =
        *stage
             .Load(
                 R"({"id": "Camera", "pos": [50, 0, -10], "components": [{"is": "Camera", "IsMain": true, "Size": 192}]})")
             .Get<Camera>();
    for (const bool isMirrored : {false, true}) {
        camera.SetMirrored(isMirrored);
        // The interface is 768 units high and the scene 384, so everything is twice as large.
        const Vector3 place = attach();
        EXPECT_LT(distance(place, Vector3(200, isMirrored ? -200 : 200, 0)), 0.01f) << place.x << " " << place.y;
        const Vector3 pixel = WidgetHelper::WorldToScreenSpace({150, 100, 0});
        EXPECT_LT(distance(Vector2(pixel), InterfaceStage::Pixel(Vector2(place))), 0.01f);
        EXPECT_LT(distance(Vector2(WidgetHelper::WidgetScreenSpaceToWorld(pixel)), Vector2(place)), 0.01f);
        EXPECT_LT(distance(Vector2(WidgetHelper::WidgetToWorldPosition(place)), Vector2(150, 100)), 0.01f);
    }

    SceneObject& mark = stage.Load(
        R"({"id": "Mark", "size": [20, 20], "active": false, "components": [{"is": "ReusableIndicator", "TweenScale": "#root"},
        {"is": "ScaleTween", "Enabled": false, "From": [2, 2, 1], "To": [1, 1, 1], "Duration": 0.2}]})");
    for (int use = 0; use < 2; ++use) {
        mark.Get<ReusableIndicator>()->Reset({300, 200});
        EXPECT_TRUE(mark.IsActive());
        EXPECT_EQ(mark.Position(), attach());
        EXPECT_EQ(mark.LocalScale().x, 2);
        for (int i = 0; i < 15; ++i) stage.Frame();
        EXPECT_FALSE(mark.IsActive()) << "until it is used again";
    }
    ISceneView::Current.Clear();
}

}  // namespace qd
