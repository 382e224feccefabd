#pragma once
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

class TLCRunthroughController;

// A campaign: an event that the player plays in several runs. Each run has its own targets, time and prizes. After a
// change of the campaign's state, this class raises events of `BaseEvents`, and `OnTLCStateChanged` as the last of
// them. Main thread.
class TLCEventController : public TimedEncounter {
    using Text = std::string_view;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    // ---- The campaign's state ----

    // The player has begun a run, and it isn't over.
    bool IsRunning() const { return Number("tlcRunthrough.isRunning") > 0; }
    bool IsCompleted() const { return Number("isCompleted") > 0; }
    bool IsDisplayable() const { return Number("eligibility") > 0; }
    bool IsPlayable() const { return Number("eligibility") > 1; }
    bool IsListed() const { return EventAnnounced() && IsDisplayable(); }
    bool IsExpired() const { return EventCompleted() && !IsRunning(); }
    bool IsFinished() const { return IsExpired() || IsCompleted(); }
    bool IsOpen() const { return EventStarted() && !IsFinished(); }
    bool IsSeen() const { return Number("seen") == 1; }  // a list has shown the campaign to the player
    bool IsRead() const { return Number("read") == 1; }  // the player has selected the campaign in the list
    bool IsAnnouncementRead() const { return Number("isAnnouncementRead") > 0; }
    int StartTime() const { return Number("startTimestamp"); }
    int RunthroughIndex() const { return Number("runthrough.index"); }
    // The index of the next enemy; 0 between two runs.
    int CurrentTargetIndex() const { return IsRunning() ? Number("tlcRunthrough.targetIndex") : 0; }
    float RunthroughRemaining() const;
    float NextRunRemaining() const { return mNextRun.Remaining(); }
    TLCRunthroughController* Run() const;  // the current run; null: there is none

    // Whether the campaign has conditions, and whether the player fulfils them.
    bool IsRestricted() const { return Number("restrictions.count") > 0; }
    bool IsQualified() const { return IsRestricted() && IsPlayable(); }
    bool IsAlmostQualified() const { return IsRestricted() && Number("restrictions.remaining") > 0; }

    // ---- The player's actions ----

    void MarkAsSeen();
    bool OnStart();  // begins the next run; false: no run can begin now
    bool OnAbandon();
    // `isGivingUp` is 1 while the player's order to give up the run waits for the server's answer.
    void ShowGivingUp(int isGivingUp) { Node().SetItem("isGivingUp", isGivingUp); }
    void SpawnAbandonConfirmationDialog(Ref<Call> onYes) const;
    // Selects the target that dialogs describe: "runthrough.selectedTarget".
    void OnTargetSelected(int index);
    void OnCurrentTargetIndex(int index);
    void DisplayRestrictionsPopup() const;
    enum class Prizes { OF_THIS_RUN, OF_ALL_RUNS };
    void DisplayPrizeInfoPopup(Prizes which);
    // The paths of the prizes in the data tree. With `OF_ALL_RUNS`, the list also has a heading for each run.
    std::vector<std::string> PrizePaths(Prizes which);

    Event<> OnRunthroughCompleted, OnRestrictionsChanged;
protected:
    void OnCompleteEventAnnounceTimer(bool playSound) override;
    void OnCompleteEventStartCountdown(bool playSound) override;
    void OnCompleteEventCountdown(bool playSound) override;
    void OnEventTimesUpdated() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<TLCEventController>();
    static const LineTable<TLCEventController> EVENTS;
    static const PropertyTable<TLCEventController> PROPERTIES;
    int Number(Text path) const { return CurrentContext() ? Node().GetValueOrElse(path, 0) : 0; }
    // Makes `key` in the campaign's node refer to the run with this index. Returns false if there is no such run.
    bool RedirectTo(Text key, const std::string& runthrough);
    void ResponseOnRunthroughCompleted(LineSubject) { OnRunthroughCompleted.Raise(); }
    void ResponseOnRunthrough();
    void ResponseOnRun();
    void ResponseOnTarget();
    void ResponseOnCompleted(int isCompleted);
    void ResponseOnEligibility();
    void SetRestrictions();
    void SetTheme();
    void ShowFirstThemes();
    void MakeTargets(Text name, int count);
    void DescribeTarget(Text name, int index);
    void ResponseOnRead(TimedEncounter& event);
    void Tell(Event<TLCEventController&>& event);
    void ReportState();
    void SetNextRun(int secondsLeft);
    Countdown mNextRun{*this, "nextRunTimer"};
};

}  // namespace qd
