#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityTargetMarks.h"
#include "Game/Controllers/Base/Events/Activities/ActivityTimes.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

class TimedEncounter;
class ZezuRoduController;

// An activity goes on for a limited time: for example a hunt for some fleets, a discount, or an event of the base.
// While it runs, its targets and their prizes are marked, and its discounts apply. `ZezuRoduController`, here called
// the hub, creates and disposes activities. Main thread; any event may dispose an activity.
class ZezuRoduActivityController : public ObjectController {
    using Text = std::string_view;
public:
    ZezuRoduActivityController(ZezuRoduController& hub, Text id);
    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;

    const std::string& ActivityId() const { return mName; }
    bool IsReady() const { return mIsReady; }  // the server has sent all of the activity
    bool IsEvent() const { return mIsEvent; }
    TimedEncounter* Event() const { return mEvent.Get(); }
    ActivityState ActiveState() const { return mState; }
    float TimeLeft() const { return mTimer.Remaining(); }  // seconds until the current phase ends
    bool IsPin() const { return Node().GetValueOrElse("pinned", 0) != 0; }
    bool IsRead() const { return Node().GetValueOrElse("isRead", 0) != 0; }
    bool IsListed() const;           // the list of all activities shows it
    bool WantsAttention() const;     // the activity is new, or has a prize that the player can claim
    bool WantsNotification() const;  // the activity runs or begins soon, and the player should get a notice

    // ---- Called by `ZezuRoduController` ----

    void Follow(TimedEncounter& event);                          // takes over the event's times and looks
    void FollowPhase(bool playSound) { FollowTime(playSound); }  // call it when the event has reached another phase
    void SetTimes(const ActivityTimes& times);
    void SetTargets(Text fleets);
    void SetTargetSector(int mapId);
    void SetReady();
    void MarkRead(bool isRead) { Node().SetItem("isRead", isRead ? 1 : 0); }
    // Asks the server what is in the mystery boxes of this activity, since their contents may change at any time.
    void RequestMysteryItems();
    void KeepForDialogs();  // call it when the activity is over, but a dialog still shows it
    bool IsKeptForDialogs() const { return mIsKeptForDialogs; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<ZezuRoduActivityController>();
    static const PropertyTable<ZezuRoduActivityController> PROPERTIES;
    ActivityTimes TimesLeft() const;
    void FollowTime(bool playSound);
    void OnPhaseOver() { FollowTime(true); }
    void OnNoticeDue();
    void SetState(ActivityState state, bool playSound);
    void ListTargets();
    void OnTargetDefined(Text fleet);
    void Mark();
    void OnVisibilityChanged();
    void SetTheme(Text name);
    void SetLootDescription(Text name);
    void SetLootType(Text name);
    void OnBoxKnown(Text /*type*/) { Mark(); }
    void OnDiscountsChanged();
    void ReadDiscounts();
    void EndDiscounts();
    const std::string mName;
    const WeakRef<ZezuRoduController> mHub;
    WeakRef<TimedEncounter> mEvent;
    ActivityTimes mDates;  // points in time, in seconds of the game's clock
    ActivityState mState = STATE_UNKNOWN;
    bool mIsEvent = false, mIsReady = false, mIsKeptForDialogs = false, mHasRequestedBoxes = false;
    std::string mNamedTargets;          // the target fleets as the server sent them: "FLEET;FLEET"
    std::vector<std::string> mTargets;  // the target fleets that the server has described
    ActivityTargetMarks mMarks;
    std::vector<CostModifier::CurrentModifier> mDiscounts;
    Countdown mTimer{*this, "timer"}, mNoticeTimer{*this, "noticeTimer"};
};

}  // namespace qd
