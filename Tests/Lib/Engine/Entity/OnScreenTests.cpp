/*
 * Checks that pixels and game positions lead to each other on a flat, a tilted and a ring-shaped
 * ground. The scroll camera hands each view a position, the view places its cameras for it, and
 * its conversions between game, picture and screen build on that placing. The typed test jumps and
 * zooms, puts a ship under a pixel, looks for it there and then scrolls. Begin must run before the
 * first jump, because it tells the scroll camera which view and camera to work with.
 */
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Entity/Visual.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Pictures.h"
#include <cmath>
#include <gtest/gtest.h>
#include <numbers>

namespace qd {
namespace {

// The simplest of three kinds of views. All of them draw their objects with one flat camera.
struct AnyView : ZelObject, ISceneView {
    AnyView() {
        auto object = New<SceneObject>("Camera");
        Flat = &object->Add<Camera>();
        Flat->SetMain(true);
        Flat->SetMirrored(true);
        Scroll = &object->Add<ScrollCamera>();
    }

    // Stands apart from the constructor because a virtual call made there would not reach the
    // override of a derived view, whose own camera doesn't exist yet at that point.
    virtual void Begin() { Scroll->Init({.View = *this, .GameCamera = *Flat, .MaxZoomSize = 1600}); }

    ScrollCamera* GetScrollCamera() const override { return Scroll.Get(); }

    void InitCameraPosition(SceneObject&) override {}

    void SetScrollPos(Vector2& position, SceneObject&) override { Flat->Object().SetPosition({position, -100}); }

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override {
        return Vector2(Flat->ScreenToWorld({screen, 0}));
    }

    ISceneView* Itself() { return this; }

    Ref<Camera> Flat;
    Ref<ScrollCamera> Scroll;
};

// A flat ground that a second camera sees from an angle.
struct TiltedView : AnyView {
    TiltedView() {
        auto object = New<SceneObject>("Tilted");
        Tilted = &object->Add<Camera>();
        Tilted->SetOrthographic(false);
    }

    void Begin() override { Scroll->Init({.View = *this, .GameCamera = *Tilted, .MaxZoomSize = 1600}); }

    void SetScrollPos(Vector2& position, SceneObject& camera) override {
        AnyView::SetScrollPos(position, camera);
        // The rotation comes first because Forward depends on it. Stepping back 1200 units from
        // the ground point along that direction keeps the point in the middle of the tilted
        // picture.
        Tilted->Object().SetRotation(FromEuler({40, 0, 0}));
        Tilted->Object().SetPosition(Vector3(position, 0) - Tilted->Object().Forward() * 1200.f);
    }

    // Goes through the pixel: the tilted camera tells where the ground point appears, and the flat
    // camera tells which of its own positions lies there. A picture at that position covers the
    // ground point.
    Vector2 ToDisplayPos(const Vector2& game) const override {
        return Vector2(Flat->ScreenToWorld({Vector2(Tilted->WorldToScreen({game, 0})), 0}));
    }

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera&) const override {
        const Ray ray = Tilted->ScreenRay(screen);
        float distance = 0;
        Plane{{0, 0, 1}}.Hit(ray, distance);
        return Vector2(ray.At(distance));
    }

    Ref<Camera> Tilted;
};

// The ground is a ring that turns below the camera.
struct RingView : AnyView {
    static constexpr float WIDTH = 20000, HEIGHT = 3000, RADIUS = 4000, TURN = 2 * std::numbers::pi_v<float>;

    Vector2 GameToScrollPos(const Vector2& game) const override { return Vector2(WIDTH, HEIGHT) - game; }

    // Turns the ring until the point looked at is straight below its centre, where the camera
    // stands. For (19950, 1500), GameToScrollPos gives (50, 1500) and the camera gets y = -5500.
    // ToDisplayPos uses the same distance for that point: 4000 + 3000 - 1500 = 5500.
    void SetScrollPos(Vector2& position, SceneObject& camera) override {
        Angle = position.x / WIDTH * TURN - TURN / 4;
        camera.SetPosition({0, -(RADIUS + position.y), -100});
    }

    Vector2 ToDisplayPos(const Vector2& game) const override {
        const float angle = Angle + game.x / WIDTH * TURN;
        return Vector2(std::cos(angle), std::sin(angle)) * (RADIUS + HEIGHT - game.y);
    }

    Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const override {
        const Vector2 shown = AnyView::ScreenToGamePos(screen, camera);
        // fmod keeps the sign of its first argument, so three turns are added to make that
        // positive for scroll positions on the ring. The angle is then less than one turn, and x
        // stays below WIDTH.
        const float angle = std::fmod(std::atan2(shown.y, shown.x) - Angle + 3 * TURN, TURN);
        return {angle / TURN * WIDTH, RADIUS + HEIGHT - length(shown)};
    }

    Vector2 ShortestWay(const Vector2& from, const Vector2& to) const override {
        // From x = 19950 to x = 50 the difference is -19900, which the remainder turns into 100: a
        // short step across the seam instead of nearly a whole turn back.
        return {std::remainder(to.x - from.x, WIDTH), to.y - from.y};
    }

    float Angle = 0;
};

// Its picture is drawn where the view shows its position.
struct Ship : Visual {
    Ship() { SetDisplay(New<GfxDisplay>()); }

    void Show(const AnyView& view) {
        CurrentDisplay()->SetSize(Area().Size());
        CurrentDisplay()->SetPosition(view.ToDisplayPos(Pos()));
    }
};

template <class T> struct OnScreen : testing::Test {};

using AllViews = testing::Types<AnyView, TiltedView, RingView>;
TYPED_TEST_SUITE(OnScreen, AllViews);

}  // namespace

TYPED_TEST(OnScreen, ViewsFindObjectsAndScrollToThem) {
    const Ref<Window> window = OpenTestWindow(1280, 800);
    World scene;
    auto view = New<TypeParam>();
    view->Begin();
    ISceneView::Current.Set<&AnyView::Itself>(view.Get());
    const Vector2 middle(640, 400);
    // The second point lies where the beginning and the end of the ring meet.
    for (const Vector2& looksAt : {Vector2(900, 1400), {19950, 1500}})
        for (const float zoom : {0.f, 0.7f})
            for (const Vector2& pixel : {middle, Vector2(500, 300), Vector2(900, 560)}) {
                SCOPED_TRACE(testing::Message() << looksAt.x << ", zoom " << zoom << ", at " << pixel.x);
                view->Scroll->JumpTo(looksAt);
                view->Scroll->SetZoom(zoom);
                const Vector2 place = view->ScreenToGamePos(pixel, *view->Scroll->GameCamera());
                auto thing = New<Ship>();
                thing->SetPos(place);
                thing->SetArea({place.x, place.y, 40, 20});
                thing->Show(*view);
                auto root = New<ViewRoot>();
                const Ref<Layer> layer = New<Layer>("ships");
                layer->SetCamera(view->Flat.Get());
                root->AddChild(layer);
                layer->AddChild(thing);
                const auto offOf = [&](const Vector2& wanted) { return distance(*view->OnScreen(place), wanted); };
                ASSERT_LT(offOf(pixel), 1);
                const Rect seen = *view->OnScreen(*thing);
                EXPECT_LT(distance(Vector2(seen.x, seen.y + seen.height), pixel), 1) << "y grows downwards in the game";
                // Size is half the visible height, so 400 of the window's 800 pixels show one
                // Size. At a Size of 400, the 40 units are 40 pixels wide.
                EXPECT_NEAR(seen.width, 40 * 400 / view->Flat->Size(), 0.5f);
                EXPECT_EQ(root->FindAt(seen.Center()), thing.Get());
                EXPECT_NE(root->FindAt(seen.Min() - 20.f), thing.Get());
                const Vector2 way(-120, 60);
                // The way is about 134 pixels long, so after one update of a whole second the ship
                // must be less than 13.4 pixels from its goal.
                view->ScrollBy(way, pixel, 0.1f);
                view->Scroll->OnUpdate(1);
                EXPECT_LT(offOf(pixel + way), length(way) * 0.1f);
            }
    ISceneView::Current.Clear();
}

}  // namespace qd
