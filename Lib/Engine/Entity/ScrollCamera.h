#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Core/Math/Easing.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Slot.h"
#include "Platform/Math/Vector.h"

namespace qd {

class Camera;
class Entity;
class ISceneView;

// Moves a view's camera. The player drags the view, and zooms around the mouse or between two fingers. Code can move,
// zoom and shake the camera, and make it follow an entity. The zoom goes from 0 (closest) to 1, and is saved in a
// setting. Put this component on the object of the camera.
class ScrollCamera : public ZelBehaviour, public IEvent {
    DESCRIBED(ScrollCamera, ZelBehaviour)
    FIELD(float, DampenFactor) = 5;      // the higher, the sooner the camera stops after a drag
    FIELD(float, SettingSaveDelay) = 1;  // seconds between the last change of the zoom and saving it
    DESCRIBED_END
public:
    // Set by `Game`, which has the dialogs, menus and fleets.
    inline static Slot<bool()> IsFullScreenDialogOpen;
    inline static Slot<void()> OnBackgroundRelease;  // called for a tap that nothing else has used
    inline static Slot<void()> StopFollowingFleet;
    inline static float UltraZoomMaxMultiplier = 1;

    struct Setup {
        ISceneView& View;
        Camera& GameCamera;
        Vector2 Scale{1, 1};                  // -1 reverses an axis
        float MaxZoomSize = 1000;             // the visible height at zoom 1
        std::string ClientSettingsPath = {};  // the setting that stores the zoom, or ""
        bool PointZoom = true;                // with two fingers, zooms around the point between them
    };
    void Init(const Setup& setup);
    void Dispose();           // call this when the view ends; it saves the zoom
    void OnUpdate(float dt);  // the view calls this once a frame

    void SetWorldZoomSizes(float zoomMax, float zoomMinMultiplier);
    enum class Ease { CANCEL, GO_ON };  // whether a smooth zoom that is still running is cancelled
    void SetZoom(float zoom, Ease ease = Ease::CANCEL);
    void SetZoom(float zoom, float time, EaseFunc ease);
    float GetZoom() const { return mCurrentZoomNormalized; }
    // How much of the world's height is visible at this zoom. It is more in a tall window, so that all windows show
    // about the same width.
    float HeightAt(float zoom) const;
    // units of the game's world per pixel
    float CurrentZoomSizeMultiplier() const { return mCurrentZoomSizeMultiplier; }
    Camera* GameCamera() const { return mGameCamera.Get(); }

    void JumpTo(const Vector2& gamePosition);
    void SetPos(const Vector2& scrollPosition);
    void LerpTo(const Vector2& gamePosition, float time, EaseFunc ease = nullptr);  // also stops following an entity
    void LerpToOffset(const Vector2& offset, float time, EaseFunc ease = nullptr);
    bool IsLerping() const { return mMove.IsRunning; }
    void StopLerp() { mMove.IsRunning = false; }
    void LookAt(const Entity& entity);
    Entity* FollowTarget() const { return mFollowTarget.Get(); }
    void SetFollowTarget(Entity* value);
    void ClearFollowTarget();
    const Vector2& InternalGamePos() const { return mGamePos; }
    Vector2 CurrentGamePos() const;
    // `intensity` is in units of the game's world, and decreases by `decay` per second.
    void CameraShakeCallback(float intensity, float decay);
    void DisableInput(bool disabled);
    Event<> OnMovedByHand;

    bool OnInputChanged(ACTION_TYPE action) override;
    bool OnLockRemoved() override;
    void OnUp() override;

protected:
    void OnZelDestroy() override;

private:
    enum class STATE { Normal, Pan, Zoom };
    template <class T> struct Glide {  // a smooth change from one value to another
        void Start(const T& from, const T& to, float duration, EaseFunc ease) {
            *this = {from, to, ease, duration, 0, true};
        }
        T Step(float dt);
        T From{}, To{};
        EaseFunc Ease = nullptr;
        float Duration = 0, Time = 0;
        bool IsRunning = false;
    };
    bool IsZoom(ACTION_TYPE action) const;
    bool IsPan(ACTION_TYPE action) const;
    void Pan(const Vector2& offset);
    void Zoom(float delta);
    void ZoomByKey(ACTION_TYPE action);
    void Deactivate();
    void SetState(STATE state);
    void Apply();
    Vector2 Goal(const Vector2& gamePosition) const;
    void UpdateMove(float dt);
    void UpdateZoom(float dt);
    void UpdateShake(float dt);
    void SaveZoom();

    LiveRef<ISceneView> mView;
    WeakRef<Camera> mGameCamera;
    Vector2 mScale{1, 1};
    Vector2 mGamePos{2800, 140};  // the position to which the view is scrolled
    STATE mState = STATE::Normal;
    bool mInputDisabled = false;

    Vector2 mPanVelocity{};  // in units per second
    double mTimeOfLastPan = 0;
    Glide<Vector2> mMove;
    LiveRef<Entity> mFollowTarget;

    float mCurrentZoomNormalized = 0.5f;
    float mCurrentZoomSizeMultiplier = 0;
    float mZoomWorldSizeMax = 1000;
    float mZoomWorldSizeMinMultiplier = 1;
    float mZoomIntensity = 0;  // the part of the zoom that hasn't been done yet
    Glide<float> mZoomGlide;
    bool mPointZoom = false;
    Vector2 mZoomPointScreenPosition{};  // the zoom keeps this point of the screen in place
    std::string mClientSettingsPath;
    float mClientSettingSaveTimer = -1;

    float mShakeIntensity = 0, mShakeDecay = 0;
};

// Decides whether the player can zoom the view while the pointer is over this part of the interface.
class ColliderProperties : public ZelBehaviour {
    DESCRIBED(ColliderProperties, ZelBehaviour)
    FIELD(bool, mAllowsZoomThrough) = false;
    DESCRIBED_END
public:
    bool AllowsZoomThrough() const { return mAllowsZoomThrough; }
};

// Turns the picture of the camera on this object upside down.
class InvertCamera : public ZelBehaviour {
    DESCRIBED(InvertCamera, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnCreated() override;
};

}  // namespace qd
