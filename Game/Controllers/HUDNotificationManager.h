// Short notices for the player, in rows at the side of the screen:
//     HUDNotificationManager::Tell({.NoteType = "Research", .ScriptId = "research." + id, .Message = "Research complete",
//         .MessageTarget = name, .OnClick = Call::Make<&ResearchCentre::Locate>(this, id)});
#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

struct NoticeInit {
    // the priority of a fight that the player can join, so that no offer hides its notice
    static constexpr int ALARM = -1;

    std::string NoteType;       // chooses the notice's picture, and is one of the names for `Withdraw`: "Research"
    std::string ScriptId = {};  // a name by which scripts find the notice's row
    std::string Message = {}, MessageTarget = {};  // the two lines of text
    int Priority = 20;                             // the notice with the smallest number comes first
    Ref<Call> OnClick = nullptr;
    std::string GameModes = "Base,Planet,Sector";  // the views in which the notice is shown
    bool DismissAfterInteraction = true;           // a click also ends it
    bool AutoDismiss = true;                       // the notice also ends after some seconds
    bool SwipeToDismiss = true;
    bool AlwaysShows = false;  // shown even if the player has switched notices off
    bool CanDuplicate = false;
    std::optional<float> TimeStamp = {};  // seconds; older notices come first. No value: now
    std::string Picture = {};             // a sprite; empty: the picture of `NoteType`
    // the id of the player whom the notice is about; their portrait is shown in place of `Picture`
    std::string Person = {};
    std::string Template = {};     // the template of the notice's row; empty: the plain one
    std::string ContextPath = {};  // the node of the data tree that the notice's row shows
    // the id of the object that the notice is about, by which `Withdraw` finds the notice
    std::string FrameworkResponseData = {};
};

// A notice in the queue. The bar that shows notices calls its functions when the player has seen, tapped or closed it.
class HUDNotificationItem : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    HUDNotificationItem(int id, NoticeInit init);
    const NoticeInit& Notice() const { return mNotice; }
    int ID() const { return mId; }  // unique among the notices of a session
    float DisplayDuration() const;  // how many seconds the notice is shown, if it ends by itself
    bool IsValidGameMode(ViewType view) const;
    bool IsQueued() const { return mIsQueued; }  // the notice is shown, or waits to be shown

    void OnClickClose();       // call it when the player has tapped the notice
    void End();                // removes the notice from the queue for good, whether the player has seen it or not
    bool HasBeenRead = false;  // true: the notice isn't shown again once it is closed
    bool IsMinimised = false;
    float SeenFor = 0;  // for how many seconds the notice has been shown

    Event<HUDNotificationItem&> OnClose;  // raised once, when the notice has left the queue
private:
    friend class HUDNotificationManager;
    const NoticeInit mNotice;
    const int mId;
    std::vector<ViewType> mGameModes;
    bool mIsQueued = true;
};

// The bar that shows the queue's notices.
class INoticeBar {
public:
    // Shows these notices in the rows, from the top, and removes all others.
    virtual void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) = 0;
protected:
    ~INoticeBar() = default;
};

// Decides which notices are shown, and in which order. A notice that loses its row comes back later, unless the player
// has read it. There is one such object for each session. Main thread; listeners may add and close notices.
class HUDNotificationManager : public Disposable {
public:
    // How many notices are shown at once. On maps there are fewer, as they cover the map.
    static constexpr size_t SLOTS = 3, SLOTS_ON_MAPS = 2;
    // Where the data tree has the number of notices that wait for a row.
    static constexpr std::string_view MORE = "hud.moreNotices";
    static constexpr float NOTIFICATION_TIMEOUT_DURATION = 8, NOTIFICATION_MINIMUM_EXPOSURE = 3;  // seconds
    HUDNotificationManager();
    void Dispose() override;
    static HUDNotificationManager* Current() { return sCurrent.Get(); }  // null between two sessions
    static Ref<HUDNotificationItem> Tell(NoticeInit notice);  // adds a notice; null: the notice won't be shown
    // Ends all notices with this type, script id or data.
    static void Withdraw(std::string_view type);
    static float SecondsAt(int64_t unixMilliseconds);  // turns a server's time into a `TimeStamp`

    Ref<HUDNotificationItem> AddNotification(NoticeInit notice);  // does the same as `Tell`
    // Refuses notices with this type or script id, until `ReEnableNotificationType` was called as often as this
    // function.
    void DisableNoticationType(std::string_view type) { mDisabledNotifications.emplace_back(type); }
    void ReEnableNotificationType(std::string_view type);
    bool IsCurrentDisplayFull() const { return mDisplayed.size() >= Slots(); }
    void ShowOthers();  // shows the next notices that wait; after the last ones, shows the first ones again

    void SetController(INoticeBar* bar);  // without a bar, no notice is shown
    void SetGameMode(ViewType view);
    void UpdateHUD();  // decides again which notices have a row

private:
    friend class HUDNotificationItem;
    using Items = std::vector<Ref<HUDNotificationItem>>;
    static constexpr Logger log = Log::GetLoggerForClass<HUDNotificationManager>();
    static bool ShowsNotifications();
    size_t Slots() const;
    bool IsDuplicate(const NoticeInit& notice) const;
    void CloseItem(HUDNotificationItem& item);  // closes the notice; if the player has read it, it doesn't come back
    void DisplayAppropriateNotifications();
    void KeepToSlots(Items& chosen);
    void OnSettingChanged(std::string_view key);

    inline static WeakRef<HUDNotificationManager> sCurrent;
    Items mNotifications;  // in the order in which they came
    Items mDisplayed;      // the notices that have a row, from the top
    std::vector<std::string> mDisabledNotifications;
    WeakRef<INoticeBar> mController;
    ViewType mCurrentGameMode = ViewType::Base;
    int mNextId = 0;
    size_t mPassed = 0;  // how many notices `ShowOthers` has skipped
    bool mIsUpdating = false, mNeedsUpdate = false;
};

}  // namespace qd
