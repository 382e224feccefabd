#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/HitArea.h"

namespace qd {

class Camera;
class World;

// The object of the interface that was last touched, and the point.
struct PointerHit {
    WeakRef<SceneObject> Object;  // null: the touch hit only the game behind the interface
    WeakRef<HitArea> Area;
    Vector3 Point{};  // in the world
};

// Passes touches, mouse and keys to the interface, at the start of a frame and before the game handles them. It calls
// these methods of every component on the object that was hit, if they are described with `METHOD`:
//
//     OnPress(bool)                            down, up
//     OnClick()                                up over the same object without a drag, after `OnPress(false)`
//     OnDoubleClick()                          after the second click in time
//     OnStartDrag(), OnDrag(), OnEndDrag()     called on the nearest object, from this one upwards, that has them
//     OnScroll(float)                          steps of the mouse wheel; called on the nearest object that has it
//     OnHover(bool), OnTooltip(bool)           the mouse enters and leaves, stops and moves on
//     OnSelect(bool), OnKey(int), OnSubmit()   the keyboard's focus comes and goes, a key, the return key
//
// A method can do anything, such as closing its own dialog. Objects that are destroyed or inactive aren't called any
// more. Main thread.
class Pointer : public ZelObject {
public:
    static Pointer& Shared();
    // Call this after the object that fills `input` was added to the world's input phase.
    void Follow(World& world, const Input& input);

    const PointerHit& LastHit() const { return mHit; }
    // Whether a text field receives keys now, or did at the start of this frame.
    bool IsTextFocused() const { return mWasTextFocused || HasTextFocus(); }
    // Raised for every press and release, before any object is called. `LastHit` then says whether it hit the
    // interface.
    Event<bool> OnPressed;
    Event<> OnBeforePress;  // objects at that place can still make room for the press

    // ---- During the calls and events above ----
    int Finger() const { return mFinger; }                    // the finger that has caused the call
    const Vector2& Position() const { return mPosition; }     // on the screen, in pixels
    const Vector2& Movement() const { return mMovement; }     // since the last call
    Vector2 TotalDrag() const { return mPosition - mStart; }  // since the press
    Camera* EventCamera() const;    // converts points of the screen to points of the interface
    Vector2 WorldPosition() const;  // the same point in the interface
    const KeyEvent& Key() const { return mKey; }
    void CancelClick(const SceneObject& pressed);  // the present press on this object ends without a click
    // For `OnStartDrag` of objects that can be dragged away. Returns false while the finger has hardly moved, or if
    // another finger drags already. The object then stays pressed, and `OnStartDrag` is called again when the finger
    // moves on.
    bool CanCarry();
    // Whether the finger is near the place where it went down. This also works after the press was cancelled: an object
    // that was dragged then goes back to its old place.
    bool IsBack() const;

    SceneObject* Focused() const { return mFocused.Get(); }
    void SetFocus(SceneObject* object);  // null: no object has the focus

private:
    struct Press {
        int Finger = 0;
        WeakRef<SceneObject> Target = {}, DragTarget = {};
        Vector2 Start{};
        bool IsDragging = false;
        bool IsClickCanceled = false;
    };
    void OnInput();
    void TakeTouch(const Touch& touch);
    void Begin(Press& press, double since);
    void Move(Press& press);
    void End(Press& press, bool isCanceled);
    void Click(const WeakRef<SceneObject>& target);
    void TakeMouse();
    void TakeKey(const KeyEvent& key);
    void FindHit();
    bool HasTextFocus() const;

    const Input* mInput = nullptr;
    int mFinger = 0;
    bool mOnlySlips = false;
    PointerHit mHit;
    Vector2 mPosition{}, mMovement{}, mStart{};
    std::vector<Press> mPresses;
    WeakRef<SceneObject> mClicked;  // the object of the last click
    double mClickTime = 0;

    Vector2 mMouse{};
    bool mHasMouse = false;
    bool mIsTooltipShown = false;
    double mRestsSince = 0;
    WeakRef<SceneObject> mHovered;

    WeakRef<SceneObject> mFocused;
    KeyEvent mKey;
    bool mWasTextFocused = false;
};

}  // namespace qd
