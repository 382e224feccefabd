#include "Platform/Widgets/Pointer.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/ClickScope.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

constexpr float DRAG_THRESHOLD = 8;  // a finger that moves farther than this many units begins a drag
constexpr double DOUBLE_CLICK_TIME = 0.4, TOOLTIP_TIME = 0.7;

Pointer& Pointer::Shared() {
    static const Ref<Pointer> shared = New<Pointer>();
    return *shared;
}

void Pointer::Follow(World& world, const Input& input) {
    mInput = &input;
    mHit = {};
    mPresses.clear();
    mHasMouse = mIsTooltipShown = false;
    mMouse = input.MousePosition();
    mHovered = mFocused = mClicked = nullptr;
    MisclickGuard::ForgetTaps();
    world.During(FramePhase::INPUT).Add<&Pointer::OnInput>(this);
}

// ---- Calling the objects' methods ----

static bool CanReceiveEvents(const WeakRef<SceneObject>& object) {
    return object && object->IsActiveInHierarchy() && !object->IsBeingDestroyed();
}

static void Tell(const WeakRef<SceneObject>& object, std::string_view method, const Value& value = {}) {
    if (CanReceiveEvents(object)) object->CallByName(method, std::span(&value, value.IsNone() ? 0 : 1));
}

// Returns the object itself or its nearest ancestor that has an enabled component with one of these methods.
static SceneObject* FindEventReceiver(
    const WeakRef<SceneObject>& from, std::initializer_list<std::string_view> methods) {
    for (SceneObject* object = from.Get(); object; object = object->Parent())
        for (const Ref<Component>& component : object->Components())
            for (const std::string_view method : methods)
                if (const Member* member = component->IsRunning() ? component->GetTypeInfo().Find(method) : nullptr;
                    member && member->Call)
                    return object;
    return nullptr;
}

Camera* Pointer::EventCamera() const {
    return InterfaceRoot::All().empty() ? nullptr : InterfaceRoot::All().front()->GetCamera();
}

Vector2 Pointer::WorldPosition() const {
    const Camera* camera = EventCamera();
    return camera ? Vector2(camera->ScreenToWorld({mPosition, 0})) : Vector2(0);
}

void Pointer::FindHit() {
    mHit = {};
    if (!EventCamera()) return;
    mHit.Point = Vector3(WorldPosition(), 0);
    HitArea* area = HitArea::FindAt(mHit.Point);
    if (!area) return;
    mHit.Area = area;
    mHit.Object = &area->Object();
}

void Pointer::OnInput() {
    mWasTextFocused = HasTextFocus() || IsTypingOn();
    HitArea::TrackPlaces();
    const auto isActing = [](const Touch& touch) { return touch.Phase != TouchPhase::STATIONARY; };
    if (std::ranges::any_of(mInput->Touches(), isActing) || !mInput->KeyEvents().empty() || mInput->Wheel() != 0)
        MisclickGuard::NoteInput();
    // Quick taps in a row all count for the button that the first tap has hit. A key ends such a series.
    if (!mInput->KeyEvents().empty()) MisclickGuard::ForgetTaps();
    for (const Touch& touch : mInput->Touches()) TakeTouch(touch);
    if (mInput->Touches().empty()) TakeMouse();
    for (const KeyEvent& key : mInput->KeyEvents()) TakeKey(key);
}

// ---- Fingers ----

void Pointer::TakeTouch(const Touch& touch) {
    auto press = std::ranges::find(mPresses, touch.Finger, &Press::Finger);
    if (touch.Phase == TouchPhase::BEGAN) {
        if (press != mPresses.end()) mPresses.erase(press);
        press = mPresses.insert(mPresses.end(), {.Finger = touch.Finger, .Start = touch.Position});
    }
    if (press == mPresses.end()) return;  // the finger went down before this object existed
    // If the object was hidden during the press, it isn't clicked, even if it is visible again.
    if (!CanReceiveEvents(press->Target)) press->Target = nullptr;
    mFinger = touch.Finger;
    mPosition = touch.Position;
    mMovement = touch.Movement;
    mStart = press->Start;
    if (touch.Phase != TouchPhase::STATIONARY) FindHit();

    const bool isCanceled = touch.Phase == TouchPhase::CANCELED;
    if (touch.Phase == TouchPhase::BEGAN) Begin(*press, touch.Since);
    else Move(*press);
    if (!isCanceled && touch.Phase != TouchPhase::ENDED) return;
    End(*press, isCanceled);
    mPresses.erase(press);
}

void Pointer::CancelClick(const SceneObject& pressed) {
    for (Press& press : mPresses) press.IsClickCanceled |= press.Target.Get() == &pressed;
}

bool Pointer::IsBack() const {
    constexpr float SLIP = 20;  // units of the interface, about 3 mm
    return length(TotalDrag()) * InterfaceRoot::CurrentUnitsPerPixel() <= SLIP;
}

bool Pointer::CanDragAway() {
    mOnlySlips = IsBack() || std::ranges::count(mPresses, true, &Press::IsDragging) > 1;
    return !mOnlySlips;
}

void Pointer::Begin(Press& press, double since) {
    MisclickGuard::NoteTap(WorldPosition(), since);
    {
        const MisclickGuard::BeforePressScope scope;
        OnBeforePress.Raise();
    }
    FindHit();
    if (MisclickGuard::WasMeantFor(mHit.Area.Get(), WorldPosition())) press.Target = mHit.Object;
    else  // the press was a misclick, so the game behind the interface doesn't get it, either
        mHit = {.Object = &InterfaceRoot::Main().Object(), .Area = {}, .Point = mHit.Point};
    press.DragTarget = FindEventReceiver(press.Target, {"OnStartDrag", "OnDrag", "OnEndDrag"});
    mRestsSince = World::Current().Now();
    if (std::exchange(mIsTooltipShown, false)) Tell(mHovered, "OnTooltip", false);
    OnPressed.Raise(true);
    mHasLostField = false;
    SetFocus(FindEventReceiver(press.Target, {"OnKey", "OnSelect"}));
    Tell(press.Target, "OnPress", true);
}

void Pointer::Move(Press& press) {
    if (!press.DragTarget) return;
    if (!press.IsDragging) {
        if (length(TotalDrag()) * InterfaceRoot::CurrentUnitsPerPixel() <= DRAG_THRESHOLD) return;
        press.IsDragging = true;
        mOnlySlips = false;
        Tell(press.DragTarget, "OnStartDrag");
        press.IsDragging = !mOnlySlips;
        if (mOnlySlips) return;
        // A swipe ends a series of quick taps, since the next swipe may begin on another row of the list.
        MisclickGuard::ForgetTaps();
    }
    if (mMovement != Vector2(0)) Tell(press.DragTarget, "OnDrag");
}

// Whether the pressed object has moved away while the finger stayed in its place, for example because a list has
// changed. The press still counts for the object.
static bool HasTargetMovedAway(const SceneObject& target, const Pointer& pointer) {
    const auto* area = target.Get<HitArea>();
    if (!area || length(pointer.TotalDrag()) * InterfaceRoot::CurrentUnitsPerPixel() > DRAG_THRESHOLD) return false;
    const Bounds box = area->LocalBounds();
    const Vector2 place(target.ToLocal({pointer.WorldPosition(), 0}));
    return !Rect::Between(Vector2(box.Min()), Vector2(box.Max())).Contains(place);
}

void Pointer::End(Press& press, bool isCanceled) {
    OnPressed.Raise(false);
    Tell(press.Target, "OnPress", false);
    if (isCanceled) mPosition = press.Start;
    if (press.IsDragging) Tell(press.DragTarget, "OnEndDrag");
    else if (!isCanceled && !press.IsClickCanceled && press.Target
        && (press.Target.Get() == mHit.Object.Get() || HasTargetMovedAway(*press.Target, *this)))
        Click(press.Target);
}

void Pointer::Click(const WeakRef<SceneObject>& target) {
    const double now = World::Current().Now();
    const bool isDouble = mClicked && mClicked.Get() == target.Get() && now - mClickTime < DOUBLE_CLICK_TIME;
    mClicked = isDouble ? nullptr : target;
    mClickTime = now;
    const ClickScope click;
    Tell(target, "OnClick");
    if (isDouble) Tell(target, "OnDoubleClick");
}

// ---- Mouse ----

void Pointer::TakeMouse() {
    const double now = World::Current().Now();
    const bool hasMoved = std::exchange(mMouse, mInput->MousePosition()) != mInput->MousePosition();
    mHasMouse |= hasMoved || mInput->Wheel() != 0;
    if (!mHasMouse) return;
    mPosition = mStart = mMouse;
    if (hasMoved) MisclickGuard::ForgetTapsFarFrom(WorldPosition());
    FindHit();  // also needed if the mouse doesn't move, since the interface may have moved
    if (hasMoved || mHovered.Get() != mHit.Object.Get()) {
        mRestsSince = now;
        if (std::exchange(mIsTooltipShown, false)) Tell(mHovered, "OnTooltip", false);
    }
    if (mHovered.Get() != mHit.Object.Get()) {
        Tell(std::exchange(mHovered, mHit.Object), "OnHover", false);
        Tell(mHovered, "OnHover", true);
    }
    if (!mIsTooltipShown && mHovered && now - mRestsSince >= TOOLTIP_TIME) {
        mIsTooltipShown = true;
        Tell(mHovered, "OnTooltip", true);
    }
    if (mInput->Wheel() != 0) Tell(FindEventReceiver(mHit.Object, {"OnScroll"}), "OnScroll", mInput->Wheel());
}

// ---- Keys ----

bool Pointer::HasTextFocus() const {
    return CanReceiveEvents(mFocused) && FindEventReceiver(mFocused, {"OnKey"}) == mFocused.Get();
}

void Pointer::SetFocus(SceneObject* object) {
    if (mFocused.Get() == object) return;
    Tell(std::exchange(mFocused, object), "OnSelect", false);
    // The first call may have moved the focus to another object.
    if (mFocused.Get() == object) Tell(mFocused, "OnSelect", true);
}

void Pointer::LoseTextField() {
    SetFocus(nullptr);
    mHasLostField = true;
}

static bool EndsText(const KeyEvent& key) {
    return key.Key == KeyCode::RETURN || key.Key == KeyCode::KEYPAD_ENTER || key.Key == KeyCode::ESCAPE;
}

// Whether the player is still typing for a text field that has disappeared, for example because a battle has ended. The
// game must ignore these keys. It gets the first one after a pause. The same key again doesn't count as text, since
// the player may be repeating an order that the game has ignored.
bool Pointer::IsTypingOn() {
    constexpr double PAUSE = 1;
    const double now = World::Current().Now();
    mHasLostField = mHasLostField && mTypedAt >= 0 && now >= mTypedAt && now < mTypedAt + PAUSE;
    if (!mHasLostField) return false;
    for (const KeyEvent& key : mInput->KeyEvents())
        if (key.IsDown && std::exchange(mKey, key).Key != key.Key) mTypedAt = EndsText(key) ? -1 : now;
    return true;
}

void Pointer::TakeKey(const KeyEvent& key) {
    if (!mFocused || !key.IsDown) return;
    mKey = key;
    mTypedAt = EndsText(key) ? -1 : World::Current().Now();
    const WeakRef<SceneObject> focused = mFocused;
    Tell(focused, "OnKey", key.Key);
    if (key.Key == KeyCode::RETURN || key.Key == KeyCode::KEYPAD_ENTER) Tell(focused, "OnSubmit");
}

}  // namespace qd
