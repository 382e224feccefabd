#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/HitArea.h"

namespace qd {

class Camera;
class World;

// Which object of the interface was touched last, and where.
struct PointerHit {
    WeakRef<SceneObject> Object;  // null if the touch didn't hit the interface but the game behind it
    WeakRef<HitArea> Area;
    Vector3 Point{};  // in world coordinates
};

// Passes touches, the mouse and keys to the interface, at the start of a frame and before the game handles them. It
// calls these methods of all components on the touched object, if they are described with `METHOD`:
//
//     OnPress(bool)                            true: the finger has gone down; false: it was lifted
//     OnClick()                                a press has ended over the same object, without a drag
//     OnDoubleClick()                          a second click has followed within a short time
//     OnStartDrag(), OnDrag(), OnEndDrag()     called on the object itself, or on its nearest ancestor that has them
//     OnScroll(float)                          steps of the mouse wheel; also called on the nearest ancestor
//     OnHover(bool), OnTooltip(bool)           the mouse is over the object; the mouse has stopped there
//     OnSelect(bool)                           true: the object has got the keyboard's focus; false: it has lost it
//     OnKey(int)                               a key was pressed while the object had the focus
//     OnSubmit()                               this key was the return key
//
// A method can do anything, for example close its own dialog. Destroyed and inactive objects aren't called. Main thread
// only.
class Pointer : public ZelObject {
public:
    static Pointer& Shared();
    // From now on, handles `input` in each frame, during `FramePhase::INPUT`. The object that fills `input` must have
    // subscribed to this phase before, so that it comes first.
    void Follow(World& world, const Input& input);

    const PointerHit& LastHit() const { return mHit; }
    // Whether a text field has the focus, or had it at the start of this frame. Also true while the player goes on
    // typing after the field has disappeared.
    bool IsTextFocused() const { return mWasTextFocused || HasTextFocus(); }
    // Raised for every press and release, before any object is called. `LastHit` says what was hit.
    Event<bool> OnPressed;
    Event<> OnBeforePress;  // raised first of all; handlers can still hide or move objects to make room for the press

    // ---- Only for use during the calls and events above ----
    int Finger() const { return mFinger; }                    // the finger or mouse button that has caused the call
    const Vector2& Position() const { return mPosition; }     // in pixels of the screen
    const Vector2& Movement() const { return mMovement; }     // pixels since the last call
    Vector2 TotalDrag() const { return mPosition - mStart; }  // pixels since the finger went down
    Camera* EventCamera() const;  // the interface's camera, which converts positions on the screen
    Vector2 WorldPosition() const;
    const KeyEvent& Key() const { return mKey; }
    void CancelClick(const SceneObject& pressed);  // if `pressed` is being pressed, it won't be clicked
    // Objects that can be dragged away call this in `OnStartDrag`. It returns false if the finger has hardly moved yet,
    // or if another finger is dragging. The object then stays pressed, and `OnStartDrag` is called again when the
    // finger moves on.
    bool CanDragAway();
    // Whether the finger is close to where it went down. This also works after the click was cancelled, so that a
    // dragged object can return to its place.
    bool IsBack() const;

    SceneObject* Focused() const { return mFocused.Get(); }
    void SetFocus(SceneObject* object);  // null removes the focus
    void LoseTextField();                // must be called when the text field with the focus disappears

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
    bool IsTypingOn();

    const Input* mInput = nullptr;
    int mFinger = 0;
    bool mOnlySlips = false;
    PointerHit mHit;
    Vector2 mPosition{}, mMovement{}, mStart{};
    std::vector<Press> mPresses;
    WeakRef<SceneObject> mClicked;
    double mClickTime = 0;

    Vector2 mMouse{};
    bool mHasMouse = false;
    bool mIsTooltipShown = false;
    double mRestsSince = 0;
    WeakRef<SceneObject> mHovered;

    WeakRef<SceneObject> mFocused;
    KeyEvent mKey;
    bool mWasTextFocused = false;
    bool mHasLostField = false;
    double mTypedAt = -1;  // when the last key was typed into a text field; -1 after a key that ends the text
};

}  // namespace qd
