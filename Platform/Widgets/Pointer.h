#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/HitArea.h"

namespace qd {

class Camera;
class World;

// What of the interface was touched last, and where.
struct PointerHit {
    WeakRef<SceneObject> Object;  // none: only what lies behind the interface
    WeakRef<HitArea> Area;
    Vector3 Point{};  // in the world
};

// Brings fingers, mouse and keys to the interface, at the start of a frame and before the game looks at them. It calls
// these methods on every component of the object that was hit, those that are described with `METHOD`:
//
//     OnPress(bool)                            down, up
//     OnClick()                                up over the same object without a drag, after `OnPress(false)`
//     OnDoubleClick()                          after the second click in time
//     OnStartDrag(), OnDrag(), OnEndDrag()     the nearest object at or above it that takes drags; `Movement` says how far
//     OnScroll(float)                          the wheel's notches; the nearest object at or above it that takes them
//     OnHover(bool), OnTooltip(bool)           a mouse enters and leaves, rests and moves on
//     OnSelect(bool), OnKey(int), OnSubmit()   the keyboard's focus comes and goes, a key, the return key
//
// A method may do anything, such as closing its own dialog: what is destroyed or inactive hears no more. Main thread.
class Pointer : public ZelObject {
public:
    static Pointer& Shared();
    // Call it after whoever fills the input has joined the world's input phase.
    void Follow(World& world, const Input& input);

    const PointerHit& LastHit() const { return mHit; }
    // Whether keys are for a text field, or were at the start of this frame.
    bool IsTextFocused() const { return mWasTextFocused || HasTextFocus(); }
    // Every press and release, before any object hears of it. `LastHit` then says whether the interface took it.
    Event<bool> OnPressed;
    Event<> OnBeforePress;  // what lies there may still step aside

    // ---- During the calls and events above ----
    int Finger() const { return mFinger; }                    // the finger that has caused the call
    const Vector2& Position() const { return mPosition; }     // on the screen, in pixels
    const Vector2& Movement() const { return mMovement; }     // since the last call
    Vector2 TotalDrag() const { return mPosition - mStart; }  // since the press
    Camera* EventCamera() const;                              // turns points of the screen into points of the interface
    Vector2 WorldPosition() const;                            // the same point in the interface
    const KeyEvent& Key() const { return mKey; }
    void CancelClick(const SceneObject& pressed);  // the present press on this object ends without a click
    // For `OnStartDrag` of what can be carried away: false while the finger only slips on it, or another one drags
    // already. It is still pressed then, and asked again as the finger moves on.
    bool CanCarry();
    // Whether the finger is where it went down, or nearly so. Also true after its press was cancelled: what it carried
    // goes back to its old place.
    bool IsBack() const;

    SceneObject* Focused() const { return mFocused.Get(); }
    void SetFocus(SceneObject* object);  // null: nobody has it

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
    WeakRef<SceneObject> mClicked;  // the object of the last click, and its time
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
