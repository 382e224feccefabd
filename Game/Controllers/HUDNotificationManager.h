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
    static constexpr int ALARM = -1;  // the priority of a fight that waits for the player: no offer hides it

    std::string NoteType;                          // chooses its picture, and what `Withdraw` ends: "Research"
    std::string ScriptId = {};                     // by which a script finds its row
    std::string Message = {}, MessageTarget = {};  // its two lines, as the player reads them
    int Priority = 20;                             // the smallest comes first
    Ref<Call> OnClick = nullptr;
    std::string GameModes = "Base,Planet,Sector";  // the views in which it is shown
    bool DismissAfterInteraction = true;           // a click also ends it
    bool AutoDismiss = true;                       // so does time
    bool SwipeToDismiss = true;
    bool AlwaysShows = false;  // also to those who want no notices
    bool CanDuplicate = false;
    std::optional<float> TimeStamp = {};     // seconds; the older one of two comes first. None: it happens now
    std::string Picture = {};                // a sprite of what it is about; none: the type's
    std::string Person = {};                 // the id of the player whom it is about, who is seen in its place
    std::string Template = {};               // of its row; none: the plain one
    std::string ContextPath = {};            // the node of the data tree that its row shows
    std::string FrameworkResponseData = {};  // names what it is about, for `Withdraw`
};

// A notice in the queue. Whoever shows it says what became of it.
class HUDNotificationItem : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    HUDNotificationItem(int id, NoticeInit init);
    const NoticeInit& Said() const { return mSaid; }
    int ID() const { return mId; }  // no two notices of a session have the same
    float DisplayDuration() const;  // seconds that one which goes by itself is seen
    bool IsValidGameMode(ViewType view) const;
    bool IsQueued() const { return mIsQueued; }  // it is shown, or will be

    void OnClickClose();       // the player has chosen it
    void End();                // for good, whether it was seen or not
    bool HasBeenRead = false;  // it won't come again
    bool IsMinimised = false;
    float SeenFor = 0;  // seconds, since it got its row

    Event<HUDNotificationItem&> OnClose;  // once: it has left the queue
private:
    friend class HUDNotificationManager;
    const NoticeInit mSaid;
    const int mId;
    std::vector<ViewType> mGameModes;
    bool mIsQueued = true;
};

// What the queue needs of the bar that shows it.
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
    static constexpr size_t SLOTS = 3, SLOTS_ON_MAPS = 2;        // rows at the same time; maps have bases behind them
    static constexpr std::string_view MORE = "hud.moreNotices";  // how many notices wait for a row
    static constexpr float NOTIFICATION_TIMEOUT_DURATION = 8, NOTIFICATION_MINIMUM_EXPOSURE = 3;  // seconds
    HUDNotificationManager();
    void Dispose() override;
    static HUDNotificationManager* Current() { return sCurrent.Get(); }  // null between two sessions
    static Ref<HUDNotificationItem> Tell(NoticeInit notice);             // null when nobody is to see it
    // Ends all of this type, or with this script id or data.
    static void Withdraw(std::string_view type);
    static float SecondsAt(int64_t unixMilliseconds);  // for the `TimeStamp` of what a server dates

    Ref<HUDNotificationItem> AddNotification(NoticeInit notice);  // as `Tell`
    // Refuses notices of this type, or with this script id, until `ReEnableNotificationType` was called as often.
    void DisableNoticationType(std::string_view type) { mDisabledNotifications.emplace_back(type); }
    void ReEnableNotificationType(std::string_view type);
    bool IsCurrentDisplayFull() const { return mDisplayed.size() >= Slots(); }
    void ShowOthers();  // turns to the next notices that wait, and after the last to the first

    void SetController(INoticeBar* bar);  // nothing has a row before it is there
    void SetGameMode(ViewType view);
    void UpdateHUD();  // gives the rows anew

private:
    friend class HUDNotificationItem;
    using Items = std::vector<Ref<HUDNotificationItem>>;
    static constexpr Logger log = Log::GetLoggerForClass<HUDNotificationManager>();
    static bool ShowsNotifications();
    size_t Slots() const;
    bool IsDuplicate(const NoticeInit& notice) const;
    void CloseItem(HUDNotificationItem& item);  // for good if it was read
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
