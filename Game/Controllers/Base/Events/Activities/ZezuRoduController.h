#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduActivityController.h"

namespace qd {

// The list of all activities in which the player can take part. The server sends some activities, and each event of the
// player's base is one, too. `BaseEvents` reports changes.
class ZezuRoduController : public BaseObjectController {
    using Text = std::string_view;
    using Activity = ZezuRoduActivityController;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    Activity* Find(Text activityId) const;
    // The activities that the dialog lists. Pinned activities come first, then those that end first.
    std::vector<Ref<Activity>> Activities() const;
    // all activities in the same order, including those that the dialog doesn't list
    std::vector<Ref<Activity>> AllActivities() const;
    // Returns the activity that takes place in a sector now, or else the one that begins there next. `slot` says which
    // sector.
    Activity* FindActivityFromSectorSlot(int slot) const;
    float FleetCommanderXPGainMultiplier() const { return mExperienceMultiplier; }
    void RequestActiveActivityMysteryItems() const;

    void OnSectorActivityRead();  // call it when the player has opened the list of activities
    void ReadActivity(Text activityId);

    // Saves which kind of fleet the player looks for, and for which activity. `fleet` is the definition of this kind.
    // Until the activity ends, the heads-up display leads the player to the next such fleet.
    void SetLastTarget(const Context& fleet, int sector, Text activityId);

    // Call these when a dialog with activities opens and closes. While one is open, ended activities stay in the list.
    void BeginShowing() { ++mShownBy; }
    void EndShowing();

    // ---- Called by activities ----

    void NotifyChanged(Activity& activity, bool playSound);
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
    void FollowPhase(TimedEncounter& event, bool playSound);
    void FollowNotification(TimedEncounter&, bool) { UpdateUnreadContext(); }
    void ForgetEvent(TimedEncounter& event);
    void ResponseOnEventRead(TimedEncounter& event);
    Activity& Add(Text id);
    void Remove(Activity& activity);
    void SetReady(Activity& activity);
    void UpdateUnreadContext() const;
    void ClearLastTarget();
    std::vector<Ref<Activity>> mActivities;
    float mExperienceMultiplier = 1;
    int mShownBy = 0;
    std::string mLastTargetActivity;
};

}  // namespace qd
