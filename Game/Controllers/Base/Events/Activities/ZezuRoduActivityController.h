#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityMarks.h"
#include "Game/Controllers/Base/Events/Activities/ActivityTimes.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/CostModifier.h"

namespace qd {

class TimedEncounter;
class ZezuRoduController;

// One thing that goes on for a time and is listed among the activities, at "act.ID" below their hub: a hunt for some
// fleets, a discount, or an event of the base, whose phases it follows then. While it runs, its targets and what they
// drop are marked, and its discounts hold. The hub makes and ends it; main thread, any event may dispose it.
class ZezuRoduActivityController : public ObjectController {
    using Text = std::string_view;
public:
    ZezuRoduActivityController(ZezuRoduController& hub, Text id);
    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;  // "act.ID.NAME" of the hub, here as NAME

    const std::string& ActivityId() const { return mName; }
    bool IsReady() const { return mIsReady; }  // the server has told all of it
    bool IsEvent() const { return mIsEvent; }
    TimedEncounter* Event() const { return mEvent.Get(); }
    ActivityState ActiveState() const { return mState; }
    float TimeLeft() const { return mTimer.Remaining(); }  // in its phase
    bool IsPin() const { return Node().GetValueOrElse("pinned", 0) != 0; }
    bool IsRead() const { return Node().GetValueOrElse("isRead", 0) != 0; }
    bool IsListed() const;           // in the list of all activities
    bool WantsAttention() const;     // it is new, or there is something to take
    bool WantsNotification() const;  // it runs, or will soon

    // ---- For the hub ----

    void Follow(TimedEncounter& event);                      // its times and how it is shown
    void FollowPhase(bool isHeard) { FollowTime(isHeard); }  // the event has begun another phase
    void SetTimes(const ActivityTimes& times);
    void SetTargets(Text fleets);
    void SetTargetSector(int mapId);
    void SetReady();
    void MarkRead(bool isRead) { Node().SetItem("isRead", isRead ? 1 : 0); }
    void RequestMysteryItems();  // of boxes that are packed anew while the game runs
    void KeepForDialogs();       // it has gone, but is still shown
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
    ActivityTimes mDates;  // of the game's clock
    ActivityState mState = STATE_UNKNOWN;
    bool mIsEvent = false, mIsReady = false, mIsKeptForDialogs = false, mHasRequestedBoxes = false;
    std::string mNamedTargets;          // by the server
    std::vector<std::string> mTargets;  // those that are defined
    ActivityMarks mMarks;
    std::vector<CostModifier::CurrentModifier> mDiscounts;
    Countdown mTimer{*this, "timer"}, mNoticeTimer{*this, "noticeTimer"};
};

}  // namespace qd
