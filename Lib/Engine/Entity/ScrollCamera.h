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
class ICommonView;

// Moves a view's camera by the player's gestures: drags it and lets it glide on, and zooms around the mouse or the
// point between two fingers. It also moves smoothly to places and zooms, follows an entity, shakes, and saves the zoom
// in a setting. The view limits its position. Zooms go from 0, the closest, to 1. Belongs on the object of the camera.
class ScrollCamera : public ZelBehaviour, public IEvent {
    DESCRIBED(ScrollCamera, ZelBehaviour)
    FIELD(float, DampenFactor) = 5;      // how fast gliding slows down, per second
    FIELD(float, SettingSaveDelay) = 1;  // seconds after the last zoom
    DESCRIBED_END
public:
    // Functions through which the camera reaches dialogs, menus and fleets, which belong to higher folders.
    inline static Slot<bool()> IsFullScreenDialogOpen;
    inline static Slot<void()> OnBackgroundRelease;  // called for a tap that nothing else has used
    inline static Slot<void()> StopFollowingFleet;
    inline static float UltraZoomMaxMultiplier = 1;

    struct Setup {
        ICommonView& View;
        Camera& GameCamera;
        Vector2 Scale{1, 1};                  // -1 reverses an axis
        float MaxZoomSize = 1000;             // the visible height at zoom 1
        std::string ClientSettingsPath = {};  // keeps the zoom; may be empty
        bool PointZoom = true;                // fingers zoom around the point between them
    };
    void Init(const Setup& setup);
    void Dispose();           // call it when the view ends; saves the zoom
    void OnUpdate(float dt);  // called by the view once a frame

    void SetWorldZoomSizes(float zoomMax, float zoomMinMultiplier);
    enum class Ease { CANCEL, GO_ON };  // what happens to a smooth zoom that is still running
    void SetZoom(float zoom, Ease ease = Ease::CANCEL);
    void SetZoom(float zoom, float time, EaseFunc ease);
    float GetZoom() const { return mCurrentZoomNormalized; }
    float CurrentZoomSizeMultiplier() const { return mCurrentZoomSizeMultiplier; }  // units of the game per pixel
    Camera* GameCamera() const { return mGameCamera.Get(); }

    void JumpTo(const Vector2& gamePosition);
    void SetPos(const Vector2& scrollPosition);
    void LerpTo(const Vector2& gamePosition, float time, EaseFunc ease = nullptr);  // stops following
    void LerpToOffset(const Vector2& offset, float time, EaseFunc ease = nullptr);
    bool IsLerping() const { return mMove.IsRunning; }
    void StopLerp() { mMove.IsRunning = false; }
    void LookAt(const Entity& entity);
    Entity* FollowTarget() const { return mFollowTarget.Get(); }
    void SetFollowTarget(Entity* value);
    void ClearFollowTarget();
    const Vector2& InternalGamePos() const { return mGamePos; }
    Vector2 CurrentGamePos() const;
    // in units, and by how many units the shaking decreases per second
    void CameraShakeCallback(float intensity, float decay);
    void DisableInput(bool disabled);
    Event<> OnMovedByHand;  // raised when the player drags or zooms the view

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
        T Step(float dt);  // returns the present value; at the end this is `To`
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

    LiveRef<ICommonView> mView;
    WeakRef<Camera> mGameCamera;
    Vector2 mScale{1, 1};
    Vector2 mGamePos{2800, 140};  // in the view's scroll space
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
    float mZoomIntensity = 0;  // how much of a turn of the mouse wheel is still to be zoomed
    Glide<float> mZoomGlide;
    bool mPointZoom = false;
    Vector2 mZoomPointScreenPosition{};  // the point on the screen around which it zooms
    std::string mClientSettingsPath;
    float mClientSettingSaveTimer = -1;

    float mShakeIntensity = 0, mShakeDecay = 0;
};

// Marks a part of the interface over which two fingers can still zoom the game.
class ColliderProperties : public ZelBehaviour {
    DESCRIBED(ColliderProperties, ZelBehaviour)
    FIELD(bool, mAllowsZoomThrough) = false;
    DESCRIBED_END
public:
    bool AllowsZoomThrough() const { return mAllowsZoomThrough; }
};

// Turns the picture of the camera on its object upside down.
class InvertCamera : public ZelBehaviour {
    DESCRIBED(InvertCamera, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnCreated() override;
};

}  // namespace qd
