/*
 * Collects keys, touches and the mouse in each frame, and offers the actions that match them to
 * one receiver after another until one is taken. `Update` first brings the list of codes up to
 * date and then hands it out: to the widgets while a press belongs to the interface, otherwise to
 * the general subscribers. An object that holds the lock is asked instead of either. Input stays
 * pending while a second tap could still make it a double tap, and `EndHandOut` marks it as used.
 * The times of the last input have a mutex of their own.
 */
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Device/Device.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

static constexpr std::string_view SWAP_INPUT_SETTING_KEY = "interface.swaptargetcontrols",
                                  SCHEME_SETTING_KEY = "interface.keybind";

void InputManager::Init() {
    if (IsTouchInput()) {  // these distances are in fractions of an inch
        const float dpi = Device::Profile().Dpi;
        // At 160 dpi, the three distances are 32, 80 and 48 pixels. With a mouse, they keep the
        // values they had.
        VALID_DRAG_DISTANCE = dpi * 0.2f;
        VALID_PINCH_DISTANCE = dpi * 0.5f;
        mMetaHitDistInches = dpi * 0.3f;
    }
    InputMap::OnSchemeChanged.Add<&InputManager::WriteControlSchemeContext>(this);
    Pointer::Shared().OnPressed.Add<&InputManager::OnPress>(this);
    RegisterToClientSettingsManager();
    StampInput();  // the time without input counts from now
    log.Info("Input System. Touch: ", IsTouchInput(), ", Mouse: ", IsMouseInput());
}

void InputManager::Dispose() {
    Singleton::Dispose();
    InputMap::OnSchemeChanged.RemoveAll(this);
}

// ---- Each frame ----

void InputManager::Update(const Input& input) {
    const double now = TimeManager::GetTimeSeconds();
    for (const KeyEvent& event : input.KeyEvents()) ProcessKeyEvent(event);
    std::erase_if(mHeldKeys, [&](int key) {  // while a session ends, the release of a key may be missed
        const bool isGone = !input.IsKeyHeld(key);
        if (isGone) RemoveKeyFromList(key);
        return isGone;
    });
    // The release of a finger on the interface has been missed, so the press is ended here.
    // Otherwise the widgets would go on receiving all input.
    if (mInterfaceFingers && input.Touches().empty()) ForceWidgetEnd();
    if (IsMouseInput()) UpdateMouseState(input, now);
    else {
        // With the controls for touchscreens, the mouse wheel counts as a pinch. Each step of the wheel changes the
        // zoom by a fifth of its range.
        if (Screen::Height() > 0) SetWheelStep(static_cast<float>(Screen::Height()) / 10);
        UpdateTouchState(input, now);
    }
    if (mTimeOfLastDownEvent == now || input.Wheel() != 0) StampInput();

    // A request to block works once: the holder is asked to give up its lock, and the pending
    // input is dropped.
    if (std::exchange(mBlockInput, false)) {
        SetLocked(nullptr);
        EndHandOut();
    }
    const bool hasWaited = mWaitToProcess < now;  // it is too late for the second tap of a double tap
    if (mWidgetInput == WIDGET_STATE::None) SendOutKeyboardEvent();
    else if (hasWaited) {
        // After the release, the widgets are still offered the input of this frame. From the next
        // one on, it goes to the general subscribers again.
        if (mWidgetInput == WIDGET_STATE::End) mWidgetInput = WIDGET_STATE::None;
        mFallsThrough = false;
        if (mInputChanged) OfferActions(mWidgetSubscribers, &InputManager::OfferToWidgets);
        // A `GoBackDialog` that no widget takes leaves `mInputChanged` set, so the general
        // subscribers are asked below in the same frame. Otherwise the input ends at the
        // interface, and buffered keys are dropped with it.
        if (!mFallsThrough) {
            EndHandOut();
            ClearKeyboardBuffer();
        }
    }
    if (mInputChanged && hasWaited) {
        OfferActions(mSubscribers, &InputManager::OfferToSubscribers);
        EndHandOut();
    } else if (IEvent* holder = LockedEvent()) {
        Guard([&] {
            holder->OnLockedUpdate();
            return true;
        });
    }
}

void InputManager::EndHandOut() {
    RemoveAllGesturesFromLog();
    mInputChanged = false;
}

// Catches exceptions of subscribers. The input then counts as used, as the same subscriber would otherwise receive it
// again in each frame.
bool InputManager::Guard(auto call) const {
    try {
        return call();
    } catch (const std::exception& error) {
        log.Error("Input was not handled: ", error);
        return true;
    }
}

void InputManager::TellAll(SubscriberList<IEvent>& subscribers, auto tell) const {
    subscribers.AskEach([&](IEvent& subscriber) {
        Guard([&] {
            tell(subscriber);
            return true;
        });
        return false;
    });
}

void InputManager::OfferActions(SubscriberList<IEvent>& subscribers, bool (InputManager::*offer)(ACTION_TYPE)) {
    // Long presses, and single taps that could have become double taps, come later than the player's touch. This tells
    // `MisclickGuard` that they come from the player, too.
    MisclickGuard::NoteInput();
    mPreviousKeys = Keys();
    // These are read once, so that each subscriber is told the same even if an earlier one changes
    // the input.
    const bool isDown = IsDownAction(), isMove = TranslateDelta() != Vector2(), isUp = IsReleaseAction();
    TellAll(subscribers, [&](IEvent& subscriber) {
        if (isDown) subscriber.OnDown();
        if (isMove) subscriber.OnMove();
        if (isUp) subscriber.OnUp();
    });
    if (mBlockUntilRelease) return;
    // If the press is cancelled, an object that has locked the input loses its lock and receives no action. Otherwise
    // it could put down what the player is dragging.
    if (IsCanceled() && LockedEvent()) return void(SetLocked(nullptr));
    // The order of the key maps is their priority: the first action that is taken ends the loop.
    // The lock is looked up anew for each map, since a subscriber can take or lose it while it is
    // being asked.
    for (const KeyMap& keyMap : InputMap::GetCurrentScheme().KeyMaps) {
        if (!Matches(keyMap)) continue;
        if (IEvent* holder = LockedEvent()) {
            if (Ask(*holder, keyMap.Action)) return;
        } else if (!IsCanceled() && (this->*offer)(keyMap.Action)) return;
    }
}

bool InputManager::Ask(IEvent& subscriber, ACTION_TYPE action) {
    // `LockCurrent` reads this to know who wants the lock. As `Guard` catches the exceptions of
    // subscribers, it is also reset after a failure.
    mCurrentlySendingInputTo = &subscriber;
    const bool isTaken = Guard([&] { return subscriber.OnInputChanged(action); });
    mCurrentlySendingInputTo = nullptr;
    return isTaken;
}

bool InputManager::OfferToSubscribers(ACTION_TYPE action) {
    return mSubscribers.AskEach([&](IEvent& subscriber) { return Ask(subscriber, action); });
}

bool InputManager::OfferToWidgets(ACTION_TYPE action) {
    // While a drag is over no part of the interface, the last widget keeps receiving its actions.
    if (SceneObject* hit = Pointer::Shared().LastHit().Object.Get()) mPrevDraggingWidget = hit;
    const SceneObject* hit = mPrevDraggingWidget.Get();
    const bool isTaken = hit && mWidgetSubscribers.AskEach([&](IEvent& subscriber) {
        const auto* component = dynamic_cast<const Component*>(&subscriber);
        return component && &component->Object() == hit && Ask(subscriber, action);
    });
    mFallsThrough = mFallsThrough || (!isTaken && action == ACTION_TYPE::GoBackDialog);
    return isTaken;
}

// Whether the latest input contains all codes of `keyMap`, in the same order: the shift key must come before the click.
bool InputManager::Matches(const KeyMap& keyMap) {
    const auto isDigit = [this](InputCode key, InputCode zero) {
        const int digit = key.Value() - zero.Value();
        if (digit < 0 || digit > 9) return false;
        // For the key '7', this stores 7. It is stored even if a later code of the key map turns
        // out not to match.
        mLastNumKey = digit;
        return true;
    };
    const InputCode anyDigit = INPUT_TYPE::NUM_KEY, zero = '0';
    // Code `i` is looked for from key `i` on. If the map has shift, click and the keys are click,
    // shift, then shift is found at index 1, but from there on no click is left, so the map
    // doesn't match. A map without codes matches any input.
    for (size_t i = 0; i < std::size(keyMap.Keys) && keyMap.Keys[i].Value() != 0; ++i) {
        const InputCode code = keyMap.Keys[i];
        const auto isIt = [&](InputCode key) {
            return key == code || (code == anyDigit && isDigit(key, zero))
                || (code == InputCode::OneOff(anyDigit) && isDigit(key, InputCode::OneOff(zero)));
        };
        if (std::none_of(Keys().begin() + static_cast<std::ptrdiff_t>(std::min(i, Keys().size())), Keys().end(), isIt))
            return false;
    }
    return true;
}

// ---- Keys ----

void InputManager::ProcessKeyEvent(const KeyEvent& event) {
    // An on-screen keyboard sends text without key codes.
    if (event.IsDown && (event.Key > 0 || !event.Text.empty())) StampInput();
    // Presses meant for the system or a text field are left alone. Releases still pass, so that a
    // key held since before doesn't stay in the list.
    if (event.IsDown && (event.HasCommand || Pointer::Shared().IsTextFocused())) return;
    if (event.Key > 0) {
        std::string_view text = event.Text;
        (event.IsDown ? mDownKeys : mUpKeys).push_back({event.Key, text.empty() ? U'\0' : NextCharacter(text)});
        const auto held = std::ranges::find(mHeldKeys, event.Key);
        if (event.IsDown) {
            AddKeyToList(event.Key);
            // A key that repeats is already in `mHeldKeys`, so only its first press adds the
            // one-off code, while `mDownKeys` receives every repeat.
            if (held == mHeldKeys.end()) {
                AddKeyToList(InputCode::OneOff(event.Key));
                mHeldKeys.push_back(event.Key);
            }
        } else {
            RemoveKeyFromList(event.Key);
            // A text field or the system has received the press of a key that isn't in this list, so its release is
            // ignored.
            if (held != mHeldKeys.end()) {
                AddKeyToList(InputCode::OneOffUp(event.Key));
                mHeldKeys.erase(held);
            }
        }
        mInputChanged = true;
    }
    UpdateModifier(event.HasShift, KeyCode::LEFT_SHIFT);  // both shift keys are treated as the left one
    UpdateModifier(event.HasControl, KeyCode::LEFT_CONTROL);
}

void InputManager::UpdateModifier(bool isHeld, int key) {
    if (!isHeld) RemoveKeyFromList(key);
    else if (AddKeyToList(key)) mInputChanged = true;
}

void InputManager::SendOutKeyboardEvent() {
    // The buffer is emptied before the loop, because a subscriber may call `UnlockMe`, which
    // clears it. Presses go out before releases, whatever their order was within the frame.
    for (const KeyboardEvent& event : std::exchange(mDownKeys, {}))
        mKeyboardSubscribers.AskEach(
            [&](IKeyboardEvent& subscriber) { return Guard([&] { return subscriber.OnKeyDown(event); }); });
    for (const KeyboardEvent& event : std::exchange(mUpKeys, {}))
        mKeyboardSubscribers.AskEach(
            [&](IKeyboardEvent& subscriber) { return Guard([&] { return subscriber.OnKeyUp(event); }); });
}

void InputManager::ClearKeyboardBuffer() {
    mDownKeys.clear();
    mUpKeys.clear();
}

void InputManager::RemoveReleasedKeys() {
    std::erase_if(mKeys, [](InputCode code) { return code.IsHeldKey() && !Input::Shared().IsKeyHeld(code.Value()); });
}

void InputManager::ClearInputBuffer() {
    mKeys.clear();
    EndHandOut();
    // Unlike `ForceWidgetEnd`, this doesn't tell the subscribers that the press on the interface
    // has ended.
    mWidgetInput = WIDGET_STATE::None;
    mInterfaceFingers = 0;
}

// ---- The interface ----

// Called before the interface handles the press. A press on the interface belongs to it until the release, even if the
// press closes the dialog.
void InputManager::OnPress(bool isPressed) {
    StampInput();
    // Each finger has one bit: finger 2 has the mask 4. The `& 31` keeps the shift below the width
    // of the number, so fingers 1 and 33 share a bit.
    const uint32_t finger = 1u << (Pointer::Shared().Finger() & 31);
    if (!isPressed) {
        if (!(mInterfaceFingers & finger)) return;
        mInterfaceFingers &= ~finger;
        if (!mInterfaceFingers) ForceWidgetEnd();
        return;
    }
    // Holding a `Ref` keeps the object alive while the subscribers react to the press.
    const Ref<SceneObject> hit = Pointer::Shared().LastHit().Object.Hold();
    if (!hit) return;
    mInterfaceFingers |= finger;
    mWidgetInput = WIDGET_STATE::Active;
    TellAll(mSubscribers, [&](IEvent& subscriber) { subscriber.OnWidgetPress(hit.Get()); });
}

void InputManager::ForceWidgetEnd() {
    mInterfaceFingers = 0;
    mWidgetInput = WIDGET_STATE::End;
    TellAll(mSubscribers, [](IEvent& subscriber) { subscriber.OnWidgetEnd(); });
}

// ---- Locking the input ----

bool InputManager::SetLocked(IEvent* subscriber) {
    IEvent* holder = LockedEvent();
    if (holder && holder == subscriber) return true;
    // The holder is asked while it still has the lock, and can refuse. That is also true for
    // `SetLocked(nullptr)`.
    if (holder && !holder->OnLockRemoved()) return false;
    mLockedEvent = LiveRef<IEvent>(subscriber);
    return true;
}

IEvent* InputManager::LockCurrent() {
    // This is only set during `OnInputChanged`. At any other time it is null, and the call then
    // tries to free the lock and returns null.
    IEvent* current = mCurrentlySendingInputTo;
    return SetLocked(current) ? current : nullptr;
}

void InputManager::UnlockMe(IEvent* subscriber) {
    if (!subscriber || !mLockedEvent.Is(subscriber)) return;
    // The lock is cleared first, so that a call of `UnlockMe` from within `OnLockRemoved` returns
    // at once.
    mLockedEvent = {};
    subscriber->OnLockRemoved();
    // Without this, the rest of the drag that the object has given up would be offered to others
    // as new actions. If this is already the release, there is nothing left to block.
    mBlockUntilRelease = !IsReleaseAction();
    ClearKeyboardBuffer();
}

// ---- Simulated clicks and times ----

void InputManager::SimMouseLeftButtonClick(const Vector2& position) {
    Input::Shared().PressButton(MouseButton::LEFT, position);
    Input::Shared().ReleaseButton(MouseButton::LEFT, position);
}

bool InputManager::IsWaitingForDoubleAction() const { return mWaitToProcess >= TimeManager::GetTimeSeconds(); }

float InputManager::MetaHitDistInches() const {
    const float multiplier = CurrentZoomSizeMultiplier();
    // A distance of 60 and a multiplier of 4 give 120. While the multiplier isn't positive, the
    // distance is returned as it is.
    return multiplier > 0 ? mMetaHitDistInches * multiplier * 0.5f : mMetaHitDistInches;
}

void InputManager::StampInput() { SetLastInputTime(TimeManager::GetRealTimeSinceStartup()); }

void InputManager::SetLastInputTime(double seconds) {
    // One lock covers both times, so a reader on another thread can't meet a half-finished change.
    std::lock_guard lock(mThreadLock);
    mLastInputTime = seconds;
    mLastInputTimeUTC = OSTime::GetUTCTimeMilli();
}

double InputManager::LastInputTime() const {
    std::lock_guard lock(mThreadLock);
    return mLastInputTime;
}

int64_t InputManager::LastInputTimeUTC() const {
    std::lock_guard lock(mThreadLock);
    return mLastInputTimeUTC;
}

double InputManager::IdleTime() const { return TimeManager::GetRealTimeSinceStartup() - LastInputTime(); }

void InputManager::WriteControlSchemeContext() {
    Context& input = *Context::Root().Get("input");
    // This only fills an empty value, so that a change of scheme doesn't overwrite the choice made
    // in `OnClientSettingValueChanged`.
    if (input.GetValueOrElse("attackConfigText", "").empty()) input.SetItem("attackConfigText", "[/input.moveText]");
    const auto& texts = InputMap::GetCurrentScheme().Context;
    input.SetItem("strafeText", texts.StrafeText);
    input.SetItem("moveText", texts.MoveText);
    input.SetItem("toStrafeText", texts.ToStrafeText);
    input.SetItem("attackText", texts.AttackText);
    input.SetItem("platformClickText", texts.PlatformClickText);
}

void InputManager::RegisterToClientSettingsManager() {
    ClientSettingsManager::Inst().OnClientSettingsLoadedCallback.Add<&InputManager::OnClientSettingsLoaded>(this);
    ClientSettingsManager::Inst().OnValueChanged.Add<&InputManager::OnClientSettingValueChanged>(this);
}

void InputManager::UnregisterFromClientSettingsManager() {
    ClientSettingsManager::Inst().OnClientSettingsLoadedCallback.RemoveAll(this);
    ClientSettingsManager::Inst().OnValueChanged.RemoveAll(this);
}

void InputManager::OnClientSettingsLoaded() {
    // Both settings are treated as if they had just changed, so that the saved values take effect.
    OnClientSettingValueChanged(SWAP_INPUT_SETTING_KEY);
    OnClientSettingValueChanged(SCHEME_SETTING_KEY);
}

void InputManager::OnClientSettingValueChanged(std::string_view key) {
    if (std::string name; key == SCHEME_SETTING_KEY && ClientSettingsManager::Inst().TryGetSetting(key, name)) {
        log.Info("loaded in control scheme: ", name);
        InputMap::SetSchemeFromId(GameInputMap::SettingStringToScheme(name));
    }
    // The swap only matters for touch input. If the setting is missing, it counts as not swapped.
    if (!IsTouchInput() || key != SWAP_INPUT_SETTING_KEY) return;
    const bool isSwapped = ClientSettingsManager::Inst().GetSettingOrElse(key, false);
    log.Trace("Loading client settings value: ", key, ",  Value: ", isSwapped);
    Context::Root().SetItem("input.attackConfigText", isSwapped ? "[/input.moveText]" : "[/s.input_double_tap]");
}

void InputManager::SetLastProcessedAction(std::string_view name) {
    mLastProcessedAction = name;
    if (mPrintProcessedAction) log.Info(TimeManager::GetTimeSeconds(), " @ input action processed: ", name);
}

std::string InputManager::Print(const std::vector<InputCode>& keys) {
    std::string text = "Keys: ";
    // A comma follows each key, even the last; an empty list gives just the heading.
    for (InputCode key : keys) (text += ToText(key)) += ", ";
    return text;
}

}  // namespace qd
