#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduActivityController.h"

namespace qd {

// The list of all activities: those that the server sends, and every event of the base that is ready. The notices, the
// dialog of all activities and the HUD's counter of new ones use this list. `BaseEvents` says when it changes.
class ZezuRoduController : public BaseObjectController {
    using Text = std::string_view;
    using Activity = ZezuRoduActivityController;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    Activity* Find(Text activityId) const;
    // The activities that are listed: pinned ones first, and among equal ones the one that ends first.
    std::vector<Ref<Activity>> Activities() const;
    std::vector<Ref<Activity>> AllActivities() const;  // also those that aren't listed, but have a notice
    // if the sector has several: the one that runs, or else the next one
    Activity* FindActivityFromSectorSlot(int slot) const;
    float FleetCommanderXPGainMultiplier() const { return mExperienceMultiplier; }
    void RequestActiveActivityMysteryItems() const;

    void OnSectorActivityRead();  // call it when the player has seen the list
    void ReadActivity(Text activityId);

    // Notes which kind of fleet the player looks for, and for which activity. `fleet` is the kind's definition. While
    // that activity goes on, the heads-up display guides the player to the next fleet of this kind: "hud.sought".
    void SetLastTarget(const Context& fleet, int sector, Text activityId);

    // While a dialog shows activities, those that end stay in the list.
    void BeginShowing() { ++mShownBy; }
    void EndShowing();

    // ---- For its activities ----

    void NotifyChanged(Activity& activity, bool isHeard);
    void ResponseOnActivityRemoved(Text activityId);
private:
    static constexpr Logger log = Log::GetLoggerForClass<ZezuRoduController>();
    static const LineTable<ZezuRoduController> EVENTS;
    void ResponseOnActivity(LineSubject, Text id);
    void ResponseOnRemoved(LineSubject, Text id) { ResponseOnActivityRemoved(id); }
    void ResponseOnReady(LineSubject, Text id);
    void ResponseOnTargets(LineSubject, Text id, Text fleets);
    void ResponseOnTimes(LineSubject, Text id, double toStart, double toEnd, double displayOffset, double notifOffset);
    void ResponseOnFleetTemplates(LineSubject, int requestId);
    void ResponseOnExperienceMultiplier(LineSubject, float multiplier) { mExperienceMultiplier = multiplier; }
    void ResponseOnSector(LineSubject, Text id, int mapId);
    void ResponseOnWarpGate(LineSubject, Text id, int secondsLeft);

    void FollowEvent(TimedEncounter& event);
    void FollowPhase(TimedEncounter& event, bool isHeard);
    void FollowNotification(TimedEncounter&, bool) { UpdateUnreadContext(); }
    void ForgetEvent(TimedEncounter& event);
    void ResponseOnEventRead(TimedEncounter& event);
    Activity& Add(Text id);
    void Remove(Activity& activity);
    void SetReady(Activity& activity);
    void UpdateUnreadContext() const;
    void ClearLastTarget();
    std::vector<Ref<Activity>> mActivities;  // in the order in which they came
    float mExperienceMultiplier = 1;
    int mShownBy = 0;
    std::string mLastTargetActivity;
};

}  // namespace qd
