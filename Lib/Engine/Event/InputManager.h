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

// Converts the player's input into actions, as the control scheme defines, and offers each action to one subscriber
// after another until one uses it. An object that has locked the input receives all actions alone, and so does a widget
// that the player presses. Main thread, except for `LastInputTimeUTC`.
class InputManager : public Singleton<InputManager>, public PointerGestures {
public:
    // The game sets these functions, as the engine can't include its classes.
    inline static Slot<bool()> IsAnyDesktopPlatform;  // true for a device with a mouse, false for a touch screen
    // How many units of the game's world a pixel shows. 0 if there is no camera.
    inline static Slot<float()> CurrentZoomSizeMultiplier;

    void Init();                                        // call this after `GameInputMap::Init`
    void Update(const Input& input = Input::Shared());  // call this once a frame, after `Scheduler::Update`

    bool IsMouseInput() const { return IsAnyDesktopPlatform(); }
    bool IsTouchInput() const { return !IsMouseInput(); }

    void Register(IEvent* subscriber) { mSubscribers.Add(subscriber); }
    void Unregister(IEvent* subscriber) { mSubscribers.Remove(subscriber); }
    // For components that only react while the player's finger is on their object.
    void RegisterWidgetForActions(IEvent* subscriber) { mWidgetSubscribers.Add(subscriber); }
    void UnregisterWidgetForActions(IEvent* subscriber) { mWidgetSubscribers.Remove(subscriber); }
    void RegisterKeyboard(IKeyboardEvent* subscriber) { mKeyboardSubscribers.Add(subscriber); }
    void UnregisterKeyboard(IKeyboardEvent* subscriber) { mKeyboardSubscribers.Remove(subscriber); }

    // ---- Locking the input for one object ----
    bool SetLocked(IEvent* subscriber);  // null releases the lock; false if another object keeps its lock
    // Locks the input for the subscriber that is handling an action at this moment. Null if another object keeps its
    // lock.
    IEvent* LockCurrent();
    void UnlockMe(IEvent* subscriber);  // releases the lock; the rest of the current press is ignored
    IEvent* LockedEvent() const { return mLockedEvent.Get(); }

    void ClearInputBuffer();
    void ClearKeyboardBuffer();
    void RemoveReleasedKeys();
    void BlockThisInput() { mBlockInput = true; }  // ignores the input of this frame
    void FlushInput() { mInputChanged = true; }    // offers actions even if there is no new input
    void SimMouseLeftButtonClick(const Vector2& position);

    enum class WIDGET_STATE { None, Active, End };  // whether the player is pressing the interface
    WIDGET_STATE WidgetInput() const { return mWidgetInput; }
    void SetWidgetInput(WIDGET_STATE value) { mWidgetInput = value; }
    bool IsWaitingForDoubleAction() const;
    // The digit that the player pressed last for an action that accepts any digit. -1 if there was none.
    int LastNumKey() const { return mLastNumKey; }
    float MetaHitDistInches() const;  // how near to an object on a map the player must touch, in pixels

    // ---- When the player last did something ----
    double IdleTime() const;       // seconds since the last input
    double LastInputTime() const;  // in seconds since the client was started
    void SetLastInputTime(double seconds);
    int64_t LastInputTimeUTC() const;  // in milliseconds since 1970; any thread may call this

    // ---- The control scheme ----
    void WriteControlSchemeContext();        // writes the names of the gestures into the data tree, for hints
    void RegisterToClientSettingsManager();  // call this again in each new game session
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
    void OfferActions(SubscriberList<IEvent>& subscribers, bool (InputManager::*offer)(ACTION_TYPE));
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
    uint32_t mInterfaceFingers = 0;  // one bit for each finger that has pressed the interface
    // The last widget that was under the finger. It receives the actions until the finger reaches another widget.
    WeakRef<SceneObject> mPrevDraggingWidget;

    bool mFallsThrough = false;                     // no widget has used the Back key, so other subscribers receive it
    std::vector<KeyboardEvent> mDownKeys, mUpKeys;  // not passed to subscribers yet
    // The keys that are held down. The system reports their press repeatedly, but it counts only once.
    std::vector<int> mHeldKeys;
    std::vector<InputCode> mPreviousKeys;
    int mLastNumKey = -1;
    float mMetaHitDistInches = 30;

    mutable std::mutex mThreadLock;  // protects the next two fields
    double mLastInputTime = 0;
    int64_t mLastInputTimeUTC = 0;

    std::string mLastProcessedAction;
    bool mPrintProcessedAction = false;
};

}  // namespace qd
