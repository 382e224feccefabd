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
    static constexpr int ALARM = -1;  // the priority of a fight that waits for the player, so that no offer hides it

    std::string NoteType;                          // chooses its picture, and what `Withdraw` ends: "Research"
    std::string ScriptId = {};                     // a name by which scripts find its row
    std::string Message = {}, MessageTarget = {};  // the two lines that the player reads
    int Priority = 20;                             // the smallest comes first
    Ref<Call> OnClick = nullptr;
    std::string GameModes = "Base,Planet,Sector";  // the views in which it is shown
    bool DismissAfterInteraction = true;           // a click also ends it
    bool AutoDismiss = true;                       // it also ends after some seconds
    bool SwipeToDismiss = true;
    bool AlwaysShows = false;  // shown even if the player has switched notices off
    bool CanDuplicate = false;
    std::optional<float> TimeStamp = {};     // seconds; older notices come first. None: it happens now
    std::string Picture = {};                // a sprite of what it is about; empty: that of `NoteType`
    std::string Person = {};                 // the id of the player whom it is about, whose picture is shown instead
    std::string Template = {};               // the template of its row; empty: the plain one
    std::string ContextPath = {};            // the node of the data tree that its row shows
    std::string FrameworkResponseData = {};  // the id of what it is about, by which `Withdraw` finds it
};

// A notice in the queue. The bar that shows it tells it what has become of it.
class HUDNotificationItem : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    HUDNotificationItem(int id, NoticeInit init);
    const NoticeInit& Said() const { return mSaid; }
    int ID() const { return mId; }  // unique among the notices of a session
    float DisplayDuration() const;  // how many seconds it is shown, if it ends by itself
    bool IsValidGameMode(ViewType view) const;
    bool IsQueued() const { return mIsQueued; }  // it is shown, or will be

    void OnClickClose();       // call it when the player has tapped the notice
    void End();                // takes it off the queue for good, whether it was seen or not
    bool HasBeenRead = false;  // if true, it isn't shown again once it is closed
    bool IsMinimised = false;
    float SeenFor = 0;  // how many seconds it has been shown

    Event<HUDNotificationItem&> OnClose;  // raised once, when it has left the queue
private:
    friend class HUDNotificationManager;
    const NoticeInit mSaid;
    const int mId;
    std::vector<ViewType> mGameModes;
    bool mIsQueued = true;
};

// The bar that shows the queue's notices.
class INoticeBar {
public:
    // The notices for the rows, from the top. Those that had a row before and aren't among them lose it.
    virtual void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) = 0;
protected:
    ~INoticeBar() = default;
};

// Says which notices are shown, and in which order. One that loses its row comes back later, unless it was read. There
// is one for each session. Main thread; listeners may add and close notices.
class HUDNotificationManager : public Disposable {
public:
    // How many notices are shown at once; fewer on maps, as they cover the map.
    static constexpr size_t SLOTS = 3, SLOTS_ON_MAPS = 2;
    // Says in the data tree how many notices wait for a row.
    static constexpr std::string_view MORE = "hud.moreNotices";
    static constexpr float NOTIFICATION_TIMEOUT_DURATION = 8, NOTIFICATION_MINIMUM_EXPOSURE = 3;  // seconds
    HUDNotificationManager();
    void Dispose() override;
    static HUDNotificationManager* Current() { return sCurrent.Get(); }  // null between two sessions
    static Ref<HUDNotificationItem> Tell(NoticeInit notice);             // adds a notice; null when nobody is to see it
    // Ends all notices of this type, or with this script id or data.
    static void Withdraw(std::string_view type);
    static float SecondsAt(int64_t unixMilliseconds);  // turns the time of a server into a `TimeStamp`

    Ref<HUDNotificationItem> AddNotification(NoticeInit notice);  // does the same as `Tell`
    // Refuses notices of this type, or with this script id, until `ReEnableNotificationType` was called as often.
    void DisableNoticationType(std::string_view type) { mDisabledNotifications.emplace_back(type); }
    void ReEnableNotificationType(std::string_view type);
    bool IsCurrentDisplayFull() const { return mDisplayed.size() >= Slots(); }
    void ShowOthers();  // shows the next notices that wait, and after the last ones the first

    void SetController(INoticeBar* bar);  // without a bar, no notice is shown
    void SetGameMode(ViewType view);
    void UpdateHUD();  // chooses anew which notices have a row

private:
    friend class HUDNotificationItem;
    using Items = std::vector<Ref<HUDNotificationItem>>;
    static constexpr Logger log = Log::GetLoggerForClass<HUDNotificationManager>();
    static bool ShowsNotifications();
    size_t Slots() const;
    bool IsDuplicate(const NoticeInit& notice) const;
    void CloseItem(HUDNotificationItem& item);  // for good if the player has read it
    void DisplayAppropriateNotifications();
    void KeepToSlots(Items& chosen);
    void OnSettingChanged(std::string_view key);

    inline static WeakRef<HUDNotificationManager> sCurrent;
    Items mNotifications;  // in the order in which they came
    Items mDisplayed;      // those that have a row, from the top
    std::vector<std::string> mDisabledNotifications;
    WeakRef<INoticeBar> mController;
    ViewType mCurrentGameMode = ViewType::Base;
    int mNextId = 0;
    size_t mPassed = 0;  // how many notices `ShowOthers` has turned past
    bool mIsUpdating = false, mNeedsUpdate = false;
};

}  // namespace qd
