/*
 * Drives a scroll camera with simulated fingers, wheel and keys, and checks where the game appears
 * on the screen afterwards. Each frame advances a manual clock, passes the collected input to the
 * input manager and then updates the scroll camera, which asks the view to place the real camera.
 * The tests compare game positions with pixels before and after a gesture, so they hold for
 * different window sizes and zooms. Input and the callbacks are shared between tests, so the
 * fixture sets them up and clears them again.
 */
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/Input.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// The callbacks of the scroll camera are static and bound to plain functions, so their data lives
// outside the fixture. Its constructor resets both values for each test.
bool sFullScreen;
int sBackgroundTaps;

bool IsFullScreen() { return sFullScreen; }

void CountTap() { ++sBackgroundTaps; }

struct ScrollCameraTest : testing::Test {
    struct View : ZelObject, ISceneView {
        ScrollCamera* GetScrollCamera() const override { return nullptr; }

        void InitCameraPosition(SceneObject& camera) override { camera.SetPosition({500, 500, -100}); }

        // Writes the clamped position back through the reference, so that the caller continues
        // from a place inside the bounds. IsAtBounds tells the tests that the camera could not go
        // where it was asked to, in which case a point can't stay under its finger.
        void SetScrollPos(Vector2& position, SceneObject& camera) override {
            const Vector2 wanted = position;
            position = clamp(position, Bounds.Min(), Bounds.Max());
            IsAtBounds = position != wanted;
            camera.SetPosition({position, -100});
        }

        Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const override {
            return Vector2(camera.ScreenToWorld({screen, 0}));
        }

        Rect Bounds{-2000, -2000, 4000, 4000};
        bool IsAtBounds = false;
    };

    // The members are initialised before this body in the order of their declaration, so the
    // window and the world exist when the camera object is made. The kind of pointing is chosen
    // before the input manager is created anew and initialised.
    explicit ScrollCameraTest(int width = 1280, int height = 800) : Shown(OpenTestWindow(width, height)) {
        GameInputMap::Init(Pointing::FINGERS);
        InputManager::RecreateSingleton();
        InputManager::Inst().Init();
        ScrollCamera::IsFullScreenDialogOpen.SetFunction<&IsFullScreen>();
        ScrollCamera::OnBackgroundRelease.SetFunction<&CountTap>();
        sFullScreen = false;
        sBackgroundTaps = 0;
        auto object = New<SceneObject>("Camera");
        Lens = &object->Add<Camera>();
        Scroll = &object->Add<ScrollCamera>();
        Scroll->Init({.View = *Shows, .GameCamera = *Lens, .Scale = {1, -1}, .MaxZoomSize = 2000});
        Frame();
    }

    // A test may end with fingers still down in the shared input. They are let go first, and two
    // frames pass while the input manager, the scroll camera and the callbacks still work; the
    // callbacks are cleared after that.
    ~ScrollCameraTest() override {
        UserInput.LoseFocus();
        Frame();
        Frame();
        ScrollCamera::IsFullScreenDialogOpen.Clear();
        ScrollCamera::OnBackgroundRelease.Clear();
        InputManager::RecreateSingleton();
    }

    // The order matters: TimeManager takes its step from the advanced clock, NextFrame makes the
    // new input current, and the input manager turns it into actions before the scroll camera
    // moves by the same step.
    void Frame(double seconds = 1.0 / 60) {
        Time.Advance(seconds);
        TimeManager::Update();
        UserInput.NextFrame();
        InputManager::Inst().Update();
        Scroll->OnUpdate(TimeManager::GetDt());
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) Frame();
    }

    Vector2 GameAt(const Vector2& screen) const { return Shows->ScreenToGamePos(screen, *Lens); }

    // Measures in pixels, so one limit serves for each zoom.
    float PixelsOff(const Vector2& game, const Vector2& screen) const {
        return distance(Vector2(Lens->WorldToScreen({game, 0})), screen);
    }

    Ref<Window> Shown;
    World Scene;
    Clock::Manual Time;
    Input& UserInput = Input::Shared();
    Ref<View> Shows = New<View>();
    Ref<Camera> Lens;
    Ref<ScrollCamera> Scroll;
};

}  // namespace

TEST_F(ScrollCameraTest, ZoomingKeepsThePointsUnderTheFingers) {
    // The fixed seed gives the same gestures in each run, so a failure can be repeated.
    Random random(7);
    for (const auto& [width, height] : {std::pair(1280, 800), {800, 1280}, {2560, 1080}})
        for (const bool isMirrored : {false, true}) {
            SCOPED_TRACE(testing::Message() << width << " x " << height << (isMirrored ? ", mirrored" : ""));
            Shown = OpenTestWindow(width, height);
            Lens->SetMirrored(isMirrored);
            const auto place = [&] { return Vector2(random.Range(200, width - 200), random.Range(200, height - 200)); };
            // Counts the gestures that reach their last frame without touching the bounds. The
            // checks stop at the bounds, so without the count at the end the test could pass
            // although nearly nothing was compared. More than 40 of the 60 gestures must get
            // through.
            int free = 0;
            for (int i = 0; i < 60; ++i) {
                Scroll->JumpTo({0, 0});
                Scroll->SetZoom(random.Unit());
                Frames(30);
                const Vector2 point = place();
                if (i % 3 == 0) {  // the mouse wheel, while its last step still moves the camera
                    UserInput.MoveMouse(point);
                    const Vector2 game = GameAt(point);
                    for (int frame = 0; frame < 60; ++frame) {
                        // Turns the wheel in frames 0, 7, 14, 21 and 28. The remaining frames
                        // check the movement that follows the last step.
                        if (frame % 7 == 0 && frame < 30) UserInput.TurnWheel(random.Unit() < 0.5f ? -1 : 1);
                        Frame();
                        if (Shows->IsAtBounds) break;
                        ASSERT_LT(PixelsOff(game, point), 1);
                        free += frame == 59;
                    }
                } else if (i % 3 == 1) {  // two fingers move apart
                    const Vector2 half(random.Range(60.f, 90.f), random.Range(-30.f, 30.f));
                    UserInput.PressFinger(1, point + half);
                    UserInput.PressFinger(2, point - half);
                    Frame();
                    const Vector2 game = GameAt(point);
                    for (int frame = 1; frame < 60; ++frame) {
                        // Both fingers move away from the same point by equal amounts, so the
                        // point stays halfway between them while their distance nearly doubles.
                        UserInput.MoveFinger(1, point + half * (1 + static_cast<float>(frame) / 60));
                        UserInput.MoveFinger(2, point - half * (1 + static_cast<float>(frame) / 60));
                        Frame();
                        if (Shows->IsAtBounds) break;
                        ASSERT_LT(PixelsOff(game, point), 1);
                        free += frame == 59;
                    }
                    UserInput.LoseFocus();
                } else {  // a finger drags
                    UserInput.PressFinger(1, point);
                    Frame();
                    Vector2 game{};
                    for (int frame = 1; frame < 30; ++frame) {
                        const Vector2 to = point + Vector2(4, 3) * static_cast<float>(frame);
                        UserInput.MoveFinger(1, to);
                        Frame();
                        // By frame 10 the finger has gone 50 pixels, 5 in each frame, so the drag
                        // has begun. What lies under the finger is noted here and must stay there
                        // from the next frame on; earlier frames compare 0 and pass.
                        if (frame == 10) game = GameAt(to);
                        if (Shows->IsAtBounds) break;
                        ASSERT_LT(frame > 10 ? PixelsOff(game, to) : 0, 1);
                        free += frame == 29;
                    }
                    UserInput.LoseFocus();
                }
                // Lets a remaining glide run on before the position is compared with the bounds,
                // since gliding must respect them too.
                Frames(40);
                const Vector2 position = Scroll->InternalGamePos();
                ASSERT_EQ(position, clamp(position, Shows->Bounds.Min(), Shows->Bounds.Max()));
            }
            EXPECT_GT(free, 40);
        }
}

TEST_F(ScrollCameraTest, KeysZoomAroundTheMiddle) {
    const Vector2 middle(640, 400);
    // The pointer is far from the middle, so zooming around the pointer instead would move the
    // middle and fail the last check.
    UserInput.MoveMouse({100, 100});
    Scroll->SetZoom(0.5f);
    Frames(30);
    const Vector2 game = GameAt(middle);
    for (const auto& [key, way] : {std::pair<int, float>('=', -1), {'+', -1}, {'-', 1}}) {
        const float before = Scroll->GetZoom();
        UserInput.AddKeyEvent({.Key = key});
        Frames(60);
        UserInput.AddKeyEvent({.IsDown = false, .Key = key});
        Frames(3);
        // Smaller values are closer. Multiplying by the way makes the expected change positive for
        // each key, so one comparison serves for both directions.
        EXPECT_GT((Scroll->GetZoom() - before) * way, 0.03f);
        EXPECT_LT(PixelsOff(game, middle), 1);
    }
}

TEST_F(ScrollCameraTest, GlidesEquallyFarAtEveryFrameRate) {
    // The device reports a finger 100 times a second. It moves 200 pixels to the right in a fifth of a second.
    float glides[3];
    for (int i = 0; const int rate : {30, 60, 144}) {
        Scroll->JumpTo({0, 0});
        Scroll->SetZoom(0);
        Frames(30);
        int told = 0;
        float released = 0;
        for (int frame = 1; frame < rate * 3; ++frame) {
            // Hands over the reports that are due by the end of this frame: three or four at 30
            // frames a second, one or two at 60, none or one at 144. After report 20 nothing more
            // is sent.
            for (; told * 0.01 <= static_cast<double>(frame) / rate; ++told) {
                const Vector2 at(300 + 10 * std::min(told, 20), 300);
                if (told == 0) UserInput.PressFinger(1, at);
                else if (told < 20) UserInput.MoveFinger(1, at);
                else if (told == 20) UserInput.ReleaseFinger(1, at);
            }
            Frame(1.0 / rate);
            // Notes where the glide starts, in the first frame without a finger; 0 means not noted
            // yet. The press comes before the first frame, so no frame before the release lacks a
            // finger, and by then the drag has moved the camera away from 0.
            if (UserInput.Touches().empty() && released == 0) released = Scroll->InternalGamePos().x;
        }
        glides[i++] = released - Scroll->InternalGamePos().x;
    }
    EXPECT_NEAR(glides[1], 200, 40);  // that is 1000 pixels a second, which become slower by a factor of 5 per second
    EXPECT_NEAR(glides[0] / glides[1], 1, 0.2);
    EXPECT_NEAR(glides[2] / glides[1], 1, 0.2);
}

TEST_F(ScrollCameraTest, StopsGlidingWhenTouched) {
    Scroll->JumpTo({0, 0});
    UserInput.PressFinger(1, {300, 300});
    Frame();
    for (int x = 320; x <= 500; x += 20) {
        UserInput.MoveFinger(1, {x, 300});
        Frame();
    }
    UserInput.ReleaseFinger(1, {500, 300});
    Frames(5);
    const Vector2 gliding = Scroll->InternalGamePos();
    Frame();
    // Proves that the camera still glides at this moment. Otherwise the check after the second
    // press would also pass for a camera that had stopped by itself.
    EXPECT_NE(Scroll->InternalGamePos(), gliding);
    UserInput.PressFinger(1, {800, 500});
    Frame();
    const Vector2 held = Scroll->InternalGamePos();
    Frames(10);
    EXPECT_EQ(Scroll->InternalGamePos(), held);
    UserInput.ReleaseFinger(1, {800, 500});
}

TEST_F(ScrollCameraTest, DraggingStopsAnAutomaticMove) {
    Scroll->JumpTo({0, 0});
    Scroll->LerpTo({1000, 0}, 1);
    Frame(0.1);
    UserInput.PressFinger(1, {300, 300});
    Frame();
    for (int x = 350; x <= 500; x += 50) {
        UserInput.MoveFinger(1, {x, 300});
        Frame();
    }
    const Vector2 held = Scroll->InternalGamePos();
    // The 90 frames last 1.5 seconds, longer than the rest of the one-second move, so a move that
    // was merely interrupted would show.
    Frames(90);
    EXPECT_EQ(Scroll->InternalGamePos(), held) << "the finger is still there";
    UserInput.ReleaseFinger(1, {500, 300});
}

TEST_F(ScrollCameraTest, VisibleHeightDependsOnTheZoom) {
    // Zoom is limited to 0 to 1 and goes evenly from the smallest to the largest height: 0.5
    // between 800 and 2000 gives 800 + 0.5 * 1200 = 1400, while -0.2 gives 800 and 1.7 gives 2000.
    // A maximum of 500 lies below the smallest height, so 800 remains. A multiplier of 0.5 halves
    // the smallest height to 400.
    const struct {
        int Lines;
        float Max, MinMultiplier, Zoom, Height;
    } ROWS[] = {{1080, 2000, 1, -0.2f, 800}, {1080, 2000, 1, 1.7f, 2000}, {1080, 2000, 1, 0.5f, 1400},
        {800, 500, 1, 1, 800}, {800, 2000, 0.5f, 0, 400}};

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Height);
        Shown = OpenTestWindow(1200, row.Lines);
        Scroll->SetWorldZoomSizes(row.Max, row.MinMultiplier);
        Scroll->SetZoom(row.Zoom);
        EXPECT_FLOAT_EQ(Lens->Size() * 2, row.Height);
        EXPECT_FLOAT_EQ(Scroll->CurrentZoomSizeMultiplier(), row.Height / static_cast<float>(row.Lines));
    }
}

TEST_F(ScrollCameraTest, MovesSmoothlyFollowsEntitiesAndShakes) {
    Scroll->JumpTo({0, 0});
    Scroll->LerpTo({100, 0}, 1);
    Frame(0.5);
    // Halfway in time the move is already at 100 * sin(45 degrees) = 70.7, so it starts fast and
    // slows down towards its end.
    EXPECT_NEAR(Scroll->InternalGamePos().x, 70.7, 0.1);
    Frame(0.5);
    EXPECT_EQ(Scroll->InternalGamePos().x, 100);
    Scroll->SetZoom(0);
    Scroll->SetZoom(1, 1, &Easing::EaseLinear);
    Frame(0.25);
    EXPECT_NEAR(Scroll->GetZoom(), 0.25, 0.001);
    Frame(1);
    EXPECT_EQ(Scroll->GetZoom(), 1);

    auto fleet = New<Entity>();
    fleet->SetPos({-50, 20});
    Scroll->SetFollowTarget(fleet.Get());
    Frame();
    EXPECT_EQ(Scroll->InternalGamePos(), Vector2(-50, 20));
    fleet->Dispose();
    fleet->SetPos({0, 0});
    Frame();
    EXPECT_EQ(Scroll->InternalGamePos(), Vector2(-50, 20)) << "nobody is followed any more";

    Scroll->CameraShakeCallback(10, 20);
    Scroll->CameraShakeCallback(4, 0.01f);  // weaker than the present one, so it has no effect
    // These 32 frames last about 0.53 seconds, by which time the shaking must be over: five more
    // frames change nothing. The camera stays where the shaking left it and doesn't return to its
    // former place.
    Frames(32);
    const Vector2 still = Scroll->InternalGamePos();
    EXPECT_NE(still, Vector2(-50, 20));
    Frames(5);
    EXPECT_EQ(Scroll->InternalGamePos(), still);
}

TEST_F(ScrollCameraTest, DistinguishesBackgroundTapsFromOtherGestures) {
    const auto tap = [&](const Vector2& to) {
        UserInput.PressFinger(1, {300, 300});
        Frames(3);
        UserInput.MoveFinger(1, to);
        Frames(3);
        UserInput.ReleaseFinger(1, to);
        // The pause of one second keeps successive taps from counting as a double tap and gives a
        // delayed answer time to arrive. The counter is reset with each reading, so each call
        // returns its own taps.
        Frames(60);
        return std::exchange(sBackgroundTaps, 0);
    };
    EXPECT_EQ(tap({300, 300}), 1);
    EXPECT_EQ(tap({303, 302}), 1) << "no finger is still";
    EXPECT_EQ(tap({400, 300}), 0);
    UserInput.PressFinger(1, {300, 300});  // stays where it is while the other finger zooms
    UserInput.PressFinger(2, {500, 300});
    Frames(3);
    for (int x = 500; x <= 600; x += 20) {
        UserInput.MoveFinger(2, {x, 300});
        Frames(1);
    }
    UserInput.ReleaseFinger(2, {600, 300});
    UserInput.ReleaseFinger(1, {300, 300});
    Frames(60);
    EXPECT_EQ(std::exchange(sBackgroundTaps, 0), 0);
    UserInput.PressFinger(1, {300, 300});
    Frames(2);
    UserInput.MoveFinger(1, {500, 300});
    Frames(2);
    UserInput.LoseFocus();  // the window loses the focus during a drag
    Frames(60);
    EXPECT_EQ(sBackgroundTaps, 0);
    EXPECT_EQ(tap({300, 300}), 1) << "the next one counts";
    sFullScreen = true;
    EXPECT_EQ(tap({300, 300}), 0);
}

}  // namespace qd
