#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityTargetMarks.h"
#include "Game/Controllers/Base/Events/Activities/ActivityTimes.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

class TimedEncounter;
class ZezuRoduController;

// An activity: something that goes on for a limited time, such as a hunt for some fleets, a discount, or an event of
// the base. The phases of an event are also those of its activity. The node is "act.ID" below that of the
// `ZezuRoduController`, here called the hub, which makes and disposes the activity. While the activity runs, its
// targets and what they drop are marked, and its discounts apply. Main thread; any event may dispose it.
class ZezuRoduActivityController : public ObjectController {
    using Text = std::string_view;
public:
    ZezuRoduActivityController(ZezuRoduController& hub, Text id);
    void Init() override;
    void Dispose() override;
    // Called when the server sets "act.ID.NAME" of the hub; `name` is NAME.
    void OnPropertySet(Text name, const Value& value) override;

    const std::string& ActivityId() const { return mName; }
    bool IsReady() const { return mIsReady; }  // the server has sent all of the activity
    bool IsEvent() const { return mIsEvent; }
    TimedEncounter* Event() const { return mEvent.Get(); }
    ActivityState ActiveState() const { return mState; }
    float TimeLeft() const { return mTimer.Remaining(); }  // seconds until its phase ends
    bool IsPin() const { return Node().GetValueOrElse("pinned", 0) != 0; }
    bool IsRead() const { return Node().GetValueOrElse("isRead", 0) != 0; }
    bool IsListed() const;           // it is shown in the list of all activities
    bool WantsAttention() const;     // the activity is new, or the player can claim something from it
    bool WantsNotification() const;  // the activity runs or begins soon, so the player gets a notice

    // ---- For the hub ----

    void Follow(TimedEncounter& event);                      // takes over the event's times and looks
    void FollowPhase(bool isHeard) { FollowTime(isHeard); }  // call it when the event has begun another phase
    void SetTimes(const ActivityTimes& times);
    void SetTargets(Text fleets);
    void SetTargetSector(int mapId);
    void SetReady();
    void MarkRead(bool isRead) { Node().SetItem("isRead", isRead ? 1 : 0); }
    void RequestMysteryItems();  // asks for the contents of boxes that the server changes while the game runs
    void KeepForDialogs();       // the activity is over, but a dialog still shows it
    bool IsKeptForDialogs() const { return mIsKeptForDialogs; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<ZezuRoduActivityController>();
    static const PropertyTable<ZezuRoduActivityController> PROPERTIES;
    ActivityTimes TimesLeft() const;
    void FollowTime(bool isHeard);
    void OnPhaseOver() { FollowTime(true); }
    void OnNoticeDue();
    void SetState(ActivityState state, bool isHeard);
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
    ActivityTimes mDates;  // in seconds of the game's clock
    ActivityState mState = STATE_UNKNOWN;
    bool mIsEvent = false, mIsReady = false, mIsKeptForDialogs = false, mHasRequestedBoxes = false;
    std::string mNamedTargets;          // the targets as the server has named them
    std::vector<std::string> mTargets;  // those of the named targets whose definitions have come
    ActivityTargetMarks mMarks;
    std::vector<CostModifier::CurrentModifier> mDiscounts;
    Countdown mTimer{*this, "timer"}, mNoticeTimer{*this, "noticeTimer"};
};

}  // namespace qd
