// Short notices for the player, in rows at the side of the screen:
//     HUDNotificationManager::Notify({.NoteType = "Research", .ScriptId = "research." + id, .Message = "Research is done",
//         .MessageTarget = name, .OnClick = Call::Make<&ResearchCentre::Locate>(this, id)});
#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"

namespace qd {

struct NoticeInit {
    // Priorities of notices that are shown before all events and offers. `ALARM`: a fight that the player can join.
    // `WAITING`: a dialog that waits for the player, or a prize.
    static constexpr int ALARM = -2, WAITING = -1;

    std::string NoteType;       // decides the notice's picture; `EndNotices` finds notices by this type
    std::string ScriptId = {};  // the name by which scripts, such as the tutorial, find the notice
    std::string Message = {}, MessageTarget = {};  // the two lines of text
    int Priority = 20;                             // notices with a smaller number are shown first
    Ref<Call> OnClick = nullptr;
    std::string GameModes = "Base,Planet,Sector";  // the views in which the notice can be shown
    bool DismissAfterInteraction = true;
    bool AutoDismiss = true;  // the notice ends by itself after some seconds
    bool SwipeToDismiss = true;
    bool AlwaysShows = false;  // shown even if the player has switched notices off
    bool CanDuplicate = false;
    // when the notice was made, in seconds since the start of the game; no value: now
    std::optional<float> TimeStamp = {};
    std::string Picture = {};  // a sprite; empty: the picture of `NoteType`
    // The id of the player whom the notice is about. Their portrait replaces `Picture`.
    std::string Person = {};
    std::string Template = {};     // the layout of the notice's row; empty: the usual one
    std::string ContextPath = {};  // the path of the values that the row shows
    // The id of the object that the notice is about. `EndNotices` finds notices by this id.
    std::string FrameworkResponseData = {};
};

// A notice in the queue. The bar that shows notices calls these functions when the player has seen, tapped or closed
// the notice.
class HUDNotificationItem : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    HUDNotificationItem(int id, NoticeInit init);
    const NoticeInit& Notice() const { return mNotice; }
    int ID() const { return mId; }
    float DisplayDuration() const;  // seconds for which the notice is shown if it ends by itself
    bool IsValidGameMode(ViewType view) const;
    bool IsQueued() const { return mIsQueued; }  // the notice is shown now, or will be shown

    void OnClickClose();
    void End();                // removes the notice from the queue for good, even if the player hasn't seen it
    bool HasBeenRead = false;  // true: the notice isn't shown again after it was closed
    bool IsMinimised = false;
    float SeenFor = 0;  // seconds for which the notice was shown so far

    Event<HUDNotificationItem&> OnClose;  // raised once, when the notice leaves the queue
private:
    friend class HUDNotificationManager;
    const NoticeInit mNotice;
    const int mId;
    std::vector<ViewType> mGameModes;
    bool mIsQueued = true;
};

class INoticeBar {
public:
    // Shows these notices in rows from the top, and no others.
    virtual void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) = 0;
protected:
    ~INoticeBar() = default;
};

// Decides which notices are shown, and in which order. A notice that loses its row comes back later, unless the player
// has read it. Each session has one such object. Main thread; event handlers may add and close notices.
class HUDNotificationManager : public Disposable {
public:
    // How many notices are shown at once.
    static constexpr size_t SLOTS = 3, SLOTS_ON_MAPS = 2;
    // The path of the number of notices that have no row yet.
    static constexpr std::string_view MORE = "hud.moreNotices";
    static constexpr float NOTIFICATION_TIMEOUT_DURATION = 8, NOTIFICATION_MINIMUM_EXPOSURE = 3;  // seconds
    HUDNotificationManager();
    void Dispose() override;
    static HUDNotificationManager* Current() { return sCurrent.Get(); }  // null while there is no session
    // adds a notice; returns null if the notice won't be shown
    static Ref<HUDNotificationItem> Notify(NoticeInit notice);
    // Ends all notices whose type, script id or `FrameworkResponseData` is `type`.
    static void EndNotices(std::string_view type);
    static float ToTimeStamp(int64_t unixMilliseconds);  // turns a time from the server into a `TimeStamp`

    Ref<HUDNotificationItem> AddNotification(NoticeInit notice);
    // Blocks notices with this type or script id. Each call needs a call of `ReEnableNotificationType`.
    void DisableNoticationType(std::string_view type) { mDisabledNotifications.emplace_back(type); }
    void ReEnableNotificationType(std::string_view type);
    bool IsCurrentDisplayFull() const { return mDisplayed.size() >= Slots(); }
    // shows the next notices instead of the present ones; after the last notices, begins again with the first ones
    void ShowOthers();

    void SetController(INoticeBar* bar);  // null: no notices are shown
    void SetGameMode(ViewType view);
    void UpdateHUD();

private:
    friend class HUDNotificationItem;
    using Items = std::vector<Ref<HUDNotificationItem>>;
    static constexpr Logger log = Log::GetLoggerForClass<HUDNotificationManager>();
    static bool ShowsNotifications();
    size_t Slots() const;
    bool IsDuplicate(const NoticeInit& notice) const;
    // closes the notice; it comes back later, unless the player has read it
    void CloseItem(HUDNotificationItem& item);
    void DisplayAppropriateNotifications();
    void KeepToSlots(Items& chosen);
    void OnSettingChanged(std::string_view key);

    inline static WeakRef<HUDNotificationManager> sCurrent;
    Items mNotifications;
    Items mDisplayed;
    std::vector<std::string> mDisabledNotifications;
    WeakRef<INoticeBar> mController;
    ViewType mCurrentGameMode = ViewType::Base;
    int mNextId = 0;
    size_t mSkipped = 0;  // how many notices `ShowOthers` has skipped
    bool mIsUpdating = false, mNeedsUpdate = false;
};

}  // namespace qd
