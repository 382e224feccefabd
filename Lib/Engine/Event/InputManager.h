#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Lib/Engine/Event/InputMap.h"
#include "Lib/Engine/Event/PointerGestures.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Slot.h"
#include "Platform/Input/Input.h"
#include <mutex>

namespace qd {

// Turns the player's input into actions, as the control scheme says, and offers each action to subscribers until one
// takes it. If there is a holder of the exclusive lock, only the holder is asked. While the interface is pressed, only
// the widget under the finger is asked. Otherwise all subscribers are asked in their order. Subscribers may be added,
// be removed and throw exceptions meanwhile. Main thread, except for `LastInputTimeUTC`.
class InputManager : public Singleton<InputManager>, public PointerGestures {
public:
    // Set by higher folders, which this one can't include.
    inline static Slot<bool()> IsAnyDesktopPlatform;  // true with a mouse, false with touches
    // The zoom of the scroll camera in use; 0 when there is none.
    inline static Slot<float()> CurrentZoomSizeMultiplier;

    void Init();                                        // call it after `GameInputMap::Init`
    void Update(const Input& input = Input::Shared());  // once a frame, after the scheduler

    bool IsMouseInput() const { return IsAnyDesktopPlatform(); }
    bool IsTouchInput() const { return !IsMouseInput(); }

    void Register(IEvent* subscriber) { mSubscribers.Add(subscriber); }
    void Unregister(IEvent* subscriber) { mSubscribers.Remove(subscriber); }
    // For components that only take actions while their object in the interface is under the finger.
    void RegisterWidgetForActions(IEvent* subscriber) { mWidgetSubscribers.Add(subscriber); }
    void UnregisterWidgetForActions(IEvent* subscriber) { mWidgetSubscribers.Remove(subscriber); }
    void RegisterKeyboard(IKeyboardEvent* subscriber) { mKeyboardSubscribers.Add(subscriber); }
    void UnregisterKeyboard(IKeyboardEvent* subscriber) { mKeyboardSubscribers.Remove(subscriber); }

    // ---- The exclusive lock ----
    bool SetLocked(IEvent* subscriber);  // null frees the lock; false when the present holder refuses to give it up
    // Gives the lock to the subscriber that is being offered an action at the moment. Null when the present holder
    // refuses to give it up.
    IEvent* LockCurrent();
    void UnlockMe(IEvent* subscriber);  // gives up the lock; the rest of this press is ignored
    IEvent* LockedEvent() const { return mLockedEvent.Get(); }

    void ClearInputBuffer();
    void ClearKeyboardBuffer();
    void RemoveReleasedKeys();
    void BlockThisInput() { mBlockInput = true; }  // drops this frame's input
    void FlushInput() { mInputChanged = true; }    // offers the input log to subscribers although nothing is new
    void SimMouseLeftButtonClick(const Vector2& position);

    enum class WIDGET_STATE { None, Active, End };  // whether the interface has the pointer
    WIDGET_STATE WidgetInput() const { return mWidgetInput; }
    void SetWidgetInput(WIDGET_STATE value) { mWidgetInput = value; }
    bool IsWaitingForDoubleAction() const;
    // the last digit that was typed for an action with `NUM_KEY`; -1 if there was none
    int LastNumKey() const { return mLastNumKey; }
    float MetaHitDistInches() const;  // how near a touch must be to a thing on a map, in pixels

    // ---- When the player last did something ----
    double IdleTime() const;       // seconds since the last input
    double LastInputTime() const;  // in seconds of real time since the start
    void SetLastInputTime(double seconds);
    int64_t LastInputTimeUTC() const;  // milliseconds; any thread

    // ---- The control scheme ----
    void WriteControlSchemeContext();        // writes the scheme's hints into the data tree, for texts
    void RegisterToClientSettingsManager();  // again whenever the session has a new settings manager
    void UnregisterFromClientSettingsManager();

    // ---- For debugging ----
    const std::string& LastProcessedAction() const { return mLastProcessedAction; }
    void SetLastProcessedAction(std::string_view name);
    void SetPrintProcessedAction(bool print) { mPrintProcessedAction = print; }
    std::string PrintKeyLog() const { return Print(Keys()); }
    std::string PrintPreviousKeyLog() const { return Print(mPreviousKeys) + " | last action: " + mLastProcessedAction; }

    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<InputManager>();
    void OnClientSettingsLoaded();
    void OnClientSettingValueChanged(std::string_view key);
    static std::string Print(const std::vector<InputCode>& keys);
    void OnPress(bool isPressed);
    void ProcessKeyEvent(const KeyEvent& event);
    void UpdateModifier(bool isHeld, int key);
    void ForceWidgetEnd();
    void StampInput();
    bool Guard(auto call) const;
    void TellAll(SubscriberList<IEvent>& subscribers, auto tell) const;
    void HandOut(SubscriberList<IEvent>& subscribers, bool (InputManager::*offer)(ACTION_TYPE));
    void EndHandOut();
    bool OfferToWidgets(ACTION_TYPE action);
    bool OfferToSubscribers(ACTION_TYPE action);
    bool Matches(const KeyMap& keyMap);
    bool Ask(IEvent& subscriber, ACTION_TYPE action);
    void SendOutKeyboardEvent();

    SubscriberList<IEvent> mSubscribers, mWidgetSubscribers;
    SubscriberList<IKeyboardEvent> mKeyboardSubscribers;
    LiveRef<IEvent> mLockedEvent;
    IEvent* mCurrentlySendingInputTo = nullptr;
    bool mBlockInput = false;

    WIDGET_STATE mWidgetInput = WIDGET_STATE::None;
    uint32_t mInterfaceFingers = 0;  // one bit for each finger that pressed the interface
    // The widget that was hit last. While the finger is over no widget, it still gets the actions.
    WeakRef<SceneObject> mPrevDraggingWidget;

    bool mFallsThrough = false;                     // no widget took the Back key, so other subscribers get it
    std::vector<KeyboardEvent> mDownKeys, mUpKeys;  // not yet handed out
    std::vector<int> mHeldKeys;                     // distinguishes the first press of a key from the system's repeats
    std::vector<InputCode> mPreviousKeys;
    int mLastNumKey = -1;
    float mMetaHitDistInches = 30;

    mutable std::mutex mThreadLock;  // guards the next two
    double mLastInputTime = 0;
    int64_t mLastInputTimeUTC = 0;

    std::string mLastProcessedAction;
    bool mPrintProcessedAction = false;
};

}  // namespace qd
