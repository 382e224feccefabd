#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include <cmath>
#include <numbers>

namespace qd {

DESCRIBE(ScrollCamera)
DESCRIBE(ColliderProperties)
DESCRIBE(InvertCamera)

static constexpr float ZOOM_DRAG = 10;  // the higher, the faster the camera follows the mouse wheel or the fingers
static constexpr float WHEEL_SENSITIVITY = 0.3f;  // the zoom for one step of the mouse wheel
// if a finger has rested for this time before it is lifted, the camera stops at once
static constexpr double REST_SECONDS = 0.1;
static constexpr double SPEED_SECONDS = 0.05;  // a finger's speed is averaged over this time
// on touchscreens, the visible height when the camera is closest, in units of the game's world
static constexpr float TABLET_HEIGHT = 800;

template <class T> T ScrollCamera::Glide<T>::Step(float dt) {
    Time += dt;
    IsRunning = Time < Duration;
    if (!IsRunning) return To;
    const float done = Ease ? Ease(Time, 0, 1, Duration) : std::sin(Time / Duration * std::numbers::pi_v<float> / 2);
    return From + (To - From) * std::clamp(done, 0.f, 1.f);
}

// ---- Beginning and ending ----

void ScrollCamera::Init(const Setup& setup) {
    mView = LiveRef(&setup.View);
    mGameCamera = &setup.GameCamera;
    mScale = setup.Scale;
    mZoomWorldSizeMax = setup.MaxZoomSize;
    mPointZoom = setup.PointZoom && InputManager::Inst().IsTouchInput();
    mClientSettingsPath = setup.ClientSettingsPath;
    setup.View.InitCameraPosition(setup.GameCamera.Object());
    mGamePos = Vector2(setup.GameCamera.Object().Position());
    InputManager::Inst().Register(this);
    float zoom = 0;
    if (!mClientSettingsPath.empty() && ClientSettingsManager::Inst().TryGetSetting(mClientSettingsPath, zoom))
        SetZoom(zoom);
}

void ScrollCamera::Dispose() {
    InputManager::Inst().Unregister(this);
    if (mClientSettingSaveTimer > 0) SaveZoom();
    mClientSettingsPath.clear();
}

void ScrollCamera::OnZelDestroy() {
    Dispose();
    ZelBehaviour::OnZelDestroy();
}

void ScrollCamera::OnUpdate(float dt) {
    const InputManager& input = InputManager::Inst();
    if (mState != STATE::Normal && input.IsWaitingForDoubleAction() && input.IsReleaseAction()) Deactivate();
    const bool isResting = input.NumberOfFingersDown() > 0
        && TimeManager::GetTimeSeconds() - mTimeOfLastPan > REST_SECONDS;
    if (mState == STATE::Pan && isResting) mPanVelocity = {};
    UpdateMove(dt);
    UpdateZoom(dt);
    UpdateShake(dt);
    if (mClientSettingSaveTimer > 0 && (mClientSettingSaveTimer -= dt) <= 0) SaveZoom();
}

// Moves the camera to `mGamePos`, which the view may limit.
void ScrollCamera::Apply() {
    ISceneView* view = mView.Get();
    if (view && mGameCamera) view->SetScrollPos(mGamePos, mGameCamera->Object());
}

// ---- Moving ----

void ScrollCamera::UpdateMove(float dt) {
    ISceneView* view = mView.Get();
    if (mMove.IsRunning) {
        if (const Entity* target = FollowTarget(); target && view) mMove.To = Goal(target->FollowedPos());
        mPanVelocity = {};
        mGamePos = mMove.Step(dt);
        if (!mMove.IsRunning && mState != STATE::Zoom) mState = STATE::Normal;
        Apply();
        if (view && view->IsMap()) view->UpdatePosText();
        return;
    }
    // A touch stops a camera that is still moving after a drag.
    const bool isHeld = InputManager::Inst().NumberOfFingersDown() > 0 && !Pointer::Shared().LastHit().Object;
    if (mState == STATE::Normal && isHeld) mPanVelocity = {};
    if (mState == STATE::Normal && mPanVelocity != Vector2()) {
        // The speed is only reduced after the movement, so that the frame rate doesn't influence how far the camera
        // moves.
        const float time = std::min(dt, 1 / DampenFactor);
        mGamePos += mPanVelocity * time;
        mPanVelocity -= mPanVelocity * (DampenFactor * time);
        Apply();
    }
    if (const Entity* target = FollowTarget()) LookAt(*target);
}

Vector2 ScrollCamera::CurrentGamePos() const {
    const ISceneView* view = mView.Get();
    return view ? view->GameToScrollPos(mGamePos) : mGamePos;
}

void ScrollCamera::SetPos(const Vector2& scrollPosition) {
    mGamePos = scrollPosition;
    Apply();
}

void ScrollCamera::JumpTo(const Vector2& gamePosition) {
    const ISceneView* view = mView.Get();
    if (!view) return;
    mPanVelocity = {};
    SetPos(view->GameToScrollPos(gamePosition));
}

void ScrollCamera::LookAt(const Entity& entity) { JumpTo(entity.FollowedPos()); }

// Converts a position in the game's world to a scroll position. On a map that wraps around, several scroll positions
// show the same place. This returns the one that is nearest to the camera.
Vector2 ScrollCamera::Goal(const Vector2& gamePosition) const {
    const ISceneView& view = *mView.Get();
    const Vector2 here = CurrentGamePos(), round = view.ShortestWay(here, gamePosition) - (gamePosition - here);
    return view.GameToScrollPos(gamePosition + round);
}

void ScrollCamera::LerpTo(const Vector2& gamePosition, float time, EaseFunc ease) {
    const ISceneView* view = mView.Get();
    if (!view) return;
    if (FollowTarget()) ClearFollowTarget();
    mMove.Start(mGamePos, Goal(gamePosition), time, ease);
    if (mState != STATE::Zoom) mState = STATE::Pan;
}

void ScrollCamera::LerpToOffset(const Vector2& offset, float time, EaseFunc ease) {
    mMove.Start(mGamePos, mGamePos + offset * mScale, time, ease);
    mState = STATE::Pan;
}

void ScrollCamera::SetFollowTarget(Entity* value) { mFollowTarget = LiveRef(value); }

void ScrollCamera::ClearFollowTarget() {
    mFollowTarget = {};
    StopFollowingFleet();
}

// ---- Zooming ----

void ScrollCamera::SetWorldZoomSizes(float zoomMax, float zoomMinMultiplier) {
    mZoomWorldSizeMax = zoomMax;
    mZoomWorldSizeMinMultiplier = zoomMinMultiplier;
}

void ScrollCamera::SetZoom(float zoom, float time, EaseFunc ease) {
    mZoomGlide.Start(mCurrentZoomNormalized, zoom, time, ease);
    mZoomIntensity = 0;
}

// larger in a tall window
static float InterfaceHeight() {
    return InterfaceRoot::All().empty() ? InterfaceRoot::HEIGHT : InterfaceRoot::All().front()->ActiveHeight();
}

static bool IsPlayedWithMouse() { return InputManager::Inst().IsMouseInput() && !InterfaceRoot::All().empty(); }

float ScrollCamera::HeightAt(float zoom) const {
    const float least = mZoomWorldSizeMinMultiplier * (IsPlayedWithMouse() ? InterfaceHeight() : TABLET_HEIGHT)
        * GfxQualitySettings::Inst().ExtaMinZoomMultiplier;
    const float most = mZoomWorldSizeMax * UltraZoomMaxMultiplier * InterfaceHeight() / InterfaceRoot::HEIGHT;
    return std::lerp(least, std::max(least, most), zoom);
}

void ScrollCamera::SetZoom(float zoom, Ease ease) {
    mCurrentZoomNormalized = std::clamp(zoom, 0.f, 1.f);
    if (ease == Ease::CANCEL) mZoomGlide.IsRunning = false;
    const float lines = IsPlayedWithMouse() ? InterfaceHeight() : static_cast<float>(std::max(Screen::Height(), 1));
    const float height = HeightAt(mCurrentZoomNormalized);
    mCurrentZoomSizeMultiplier = height / lines;
    Gfx::Inst().CurrentWorldToScreenVerticalMultiplier = mCurrentZoomSizeMultiplier;
    if (mGameCamera) mGameCamera->SetSize(height / 2);
}

void ScrollCamera::UpdateZoom(float dt) {
    if (mZoomGlide.IsRunning) {
        const float zoom = mZoomGlide.Step(dt);
        return SetZoom(zoom, mZoomGlide.IsRunning ? Ease::GO_ON : Ease::CANCEL);
    }
    // sets the same zoom again, since the size of the screen may have changed
    if (std::abs(mZoomIntensity) <= 0.001f) return SetZoom(mCurrentZoomNormalized);
    const float step = std::min(dt * ZOOM_DRAG, 1.f) * mZoomIntensity;
    mZoomIntensity -= step;
    ISceneView* view = mView.Get();
    const bool keepsPoint = mPointZoom && view && mGameCamera && !FollowTarget();
    const Vector2 before = keepsPoint ? view->ScreenToGamePos(mZoomPointScreenPosition, *mGameCamera) : Vector2();
    SetZoom(mCurrentZoomNormalized + step);
    if (!keepsPoint) return;
    Apply();  // moves the view's cameras to the new zoom, which the next line needs
    const Vector2 after = view->ScreenToGamePos(mZoomPointScreenPosition, *mGameCamera);
    mGamePos += view->GameToScrollPos(view->ShortestWay(after, before)) - view->GameToScrollPos({});
    Apply();
}

void ScrollCamera::SaveZoom() {
    mClientSettingSaveTimer = -1;
    if (!mClientSettingsPath.empty())
        ClientSettingsManager::Inst().SetSetting(mClientSettingsPath, mCurrentZoomNormalized);
}

// ---- Shaking ----

void ScrollCamera::CameraShakeCallback(float intensity, float decay) {
    if (mShakeIntensity >= intensity) return;
    mShakeIntensity = intensity;
    mShakeDecay = decay;
}

void ScrollCamera::UpdateShake(float dt) {
    if (mShakeIntensity <= 0) return;
    Random& random = Random::Shared();
    mGamePos += Vector2(random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)) * mShakeIntensity;
    mShakeIntensity -= mShakeDecay * dt;
    Apply();
}

// ---- Input ----

void ScrollCamera::DisableInput(bool disabled) {
    mInputDisabled = disabled;
    ClearFollowTarget();
}

bool ScrollCamera::OnInputChanged(ACTION_TYPE action) {
    if (mInputDisabled || IsFullScreenDialogOpen()) return false;
    const InputManager& input = InputManager::Inst();
    if (IsZoom(action)) Zoom(input.ScaleDelta());
    else if (GameInputMap::IsZoomCommand(action) && action != ACTION_TYPE::Zoom) ZoomByKey(action);
    else if (IsPan(action)) Pan(input.TranslateDelta());
    else if (action == ACTION_TYPE::Deactivate) Deactivate();
    else return false;
    return true;
}

bool ScrollCamera::OnLockRemoved() {
    mState = STATE::Normal;
    return true;
}

// If the system cancels a press, for example because the window has lost the focus, there is no `Deactivate` action.
void ScrollCamera::OnUp() {
    if (InputManager::Inst().IsCanceled()) mState = STATE::Normal;
}

bool ScrollCamera::IsZoom(ACTION_TYPE action) const {
    const InputManager& input = InputManager::Inst();
    if (action != ACTION_TYPE::Zoom || mZoomGlide.IsRunning || input.IsReleaseAction()) return false;
    if (!input.IsMouseInput() && !input.HasBeenDragged()) return false;
    const SceneObject* hit = Pointer::Shared().LastHit().Object.Get();
    const ColliderProperties* properties = hit ? hit->Get<ColliderProperties>() : nullptr;
    return !hit || (properties && properties->AllowsZoomThrough());
}

void ScrollCamera::Zoom(float delta) {
    InputManager& input = InputManager::Inst();
    SetState(STATE::Zoom);
    if (input.IsMouseInput()) mZoomIntensity -= glm::sign(delta) * WHEEL_SENSITIVITY;
    else if (mGameCamera) mZoomIntensity -= mCurrentZoomSizeMultiplier * delta / mGameCamera->Size();
    // On a touchscreen without a finger on it, the zoom comes from a single step of a mouse wheel or a key, so it ends
    // at once.
    if (!input.IsMouseInput() && input.NumberOfFingersDown() == 0) mState = STATE::Normal;
    input.SetLastProcessedAction("Zoom");
    mPanVelocity = {};
    mClientSettingSaveTimer = SettingSaveDelay;
    OnMovedByHand.Raise();
}

// Zooms by one step of the mouse wheel, around the middle of the view.
void ScrollCamera::ZoomByKey(ACTION_TYPE action) {
    if (mZoomGlide.IsRunning) return;
    const auto height = static_cast<float>(Screen::Height()), notch = height / 10;
    mState = STATE::Zoom;
    mZoomPointScreenPosition = {static_cast<float>(Screen::Width()) / 2, height / 2};
    const bool isOut = action == ACTION_TYPE::ZoomMin || action == ACTION_TYPE::ZoomMinSecondary;
    Zoom(isOut ? -notch : notch);
}

void ScrollCamera::SetState(STATE state) {
    if (state == STATE::Zoom && mState != STATE::Zoom)
        mZoomPointScreenPosition = InputManager::Inst().AbsoluteCenterPoint();
    mState = state;
}

bool ScrollCamera::IsPan(ACTION_TYPE action) const {
    const InputManager& input = InputManager::Inst();
    return action == ACTION_TYPE::Pan
        && (input.IsMouseInput() || (input.NumberOfFingersDown() == 1 && input.HasBeenDragged()));
}

void ScrollCamera::Pan(const Vector2& offset) {
    InputManager::Inst().SetLastProcessedAction("Pan");
    if (FollowTarget()) ClearFollowTarget();
    StopLerp();  // an automatic movement would disturb the drag
    const ISceneView* view = mView.Get();
    if (!view || !mGameCamera) return;
    const Vector2 to = InputManager::Inst().AbsoluteCurrentPosition(), from = to - offset * mScale;
    const Vector2 way = view->ShortestWay(
        view->ScreenToGamePos(to, *mGameCamera), view->ScreenToGamePos(from, *mGameCamera));
    const Vector2 moved = view->GameToScrollPos(way) - view->GameToScrollPos({});
    // Averages the speed over several frames, since touches aren't reported in every frame.
    const double now = TimeManager::GetTimeSeconds(), frame = TimeManager::GetDt();
    const double seconds = mState == STATE::Pan ? std::max(now - mTimeOfLastPan, frame) : frame;
    const double part = mState == STATE::Pan ? 1 - std::exp(-seconds / SPEED_SECONDS) : 1;
    if (seconds > 0) mPanVelocity += (moved / static_cast<float>(seconds) - mPanVelocity) * static_cast<float>(part);
    mTimeOfLastPan = now;
    mGamePos += moved;
    Apply();
    SetState(STATE::Pan);
    OnMovedByHand.Raise();
}

void ScrollCamera::Deactivate() {
    InputManager& input = InputManager::Inst();
    input.SetLastProcessedAction("Deactivate");
    input.UnlockMe(this);
    const bool isTap = mState == STATE::Normal && !input.HasBeenDragged();
    mState = STATE::Normal;
    const ISceneView* view = mView.Get();
    if (isTap && !(view && view->IgnoreEmptySpaceClick())) OnBackgroundRelease();
}

// ---- InvertCamera ----

void InvertCamera::OnCreated() {
    if (Camera* camera = Object().Get<Camera>()) camera->SetMirrored(true);
}

}  // namespace qd
