#pragma once
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// How notices of the type `State` look: their icon, and the state of their button.
struct StateIcons {
    DESCRIBED_RECORD(StateIcons)
    FIELD(std::string, State);
    FIELD(std::string, SpriteName);
    FIELD(std::string, ButtonState) = "normal";
    DESCRIBED_END
};

// The row of one notice. A tap opens what the notice is about, and a swipe to the left removes it. Most notices
// disappear after some time. Special rows derive from this class.
class NotificationItem : public DisposeRootZelBehaviour {
    DESCRIBED(NotificationItem, DisposeRootZelBehaviour)
public:
    FIELD(WeakRef<Label>, mMessageType);
    FIELD(WeakRef<Label>, mMessageTarget);
    FIELD(WeakRef<Sprite>, mIcon);
    FIELD(WeakRef<Sprite>, m_Picture);       // replaces the icon if the notice has a picture
    FIELD(std::vector<StateIcons>, mIcons);  // "Default" is used for types that aren't listed
    FIELD(WeakRef<MultiStateButton>, mButton);
    FIELD(WeakRef<ContextPathComponent>, mContextPath);
    // If the notice has no path in the data tree, gives the row its own place there.
    FIELD(bool, m_AssignDefaultContext) = false;
    FIELD(WeakRef<SceneObject>, mShareIcon);
    FIELD(bool, mWillMinimise) = false;  // a swipe makes the notice smaller instead of removing it
    METHOD(OnBarClick);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    DESCRIBED_END

    enum class EventNotificationDissmissBehaviour { Dissmiss, KeepPillAndTriggerEventOnClick, DoNoThing };

    virtual void Init(HUDNotificationItem& item, int slot);
    HUDNotificationItem* HudNotification() const { return mItem.Get(); }
    void SlideToIndex(int slot);
    void ResetActivationTime() { mActivationTime = 0; }
    bool CanBeSentAway() const;
    void DismissByPlayer();
    static float IndexToPos(int slot);  // the vertical position of a row

    virtual void OnBarClick();
    void OnStartDrag();
    void OnDrag();
protected:
    virtual void SetContext(std::string_view state);
    virtual void Dismiss();
    virtual EventNotificationDissmissBehaviour CheckEventDissmisableConditions() const {
        return EventNotificationDissmissBehaviour::Dissmiss;
    }
    void OnFrame() override;
    void OnZelDestroy() override;
private:
    // A movement in one direction, horizontal or vertical.
    struct Slide {
        float From = 0, To = 0, Time = TIME_TO_SLIDE;
        void Start(float to) { *this = {Now(), to, 0}; }
        float Now() const { return std::lerp(From, To, std::min(Time / TIME_TO_SLIDE, 1.0f)); }
        bool IsRunning() const { return Time < TIME_TO_SLIDE; }
    };
    static constexpr float TIME_TO_FADE = 2, TIME_TO_SLIDE = 0.2f, TIME_SPAWN_PROTECTION_COOLDOWN = 0.5f;  // seconds
    static constexpr float DISMISS_SLIDE_X = -200, MIN_SLIDE_X = -210, LEAST_PUSH = 10;  // interface units
    void LoadIcon(std::string_view state);
    void OnMinimise();
    void AutoClose();
    void FadeTo(float alpha, float seconds);

    Ref<HUDNotificationItem> mItem;
    std::string mOwnPlace;  // the row's own place in the data tree, or empty
    Slide mX, mY;
    float mAge = 0;
    float mActivationTime = 0;  // seconds since the row appeared, or since it began to fade out
    bool mTimeoutActive = false, mIsFading = false;
    bool mIsDismissed = false, mIsClosed = false, mClicked = false;
};

}  // namespace qd
