#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

// An event that takes place in sectors of its own. "targetSectors" lists their maps, "targetSector" is the last one,
// and "NonResidentialSectorTheme" leads to what is known of the first. How it is shown among all activities stands at
// "Event.ppthemes.ID".
class NonResidentialSectorEventController : public TimedEncounter {
    using Text = std::string_view;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || TimedEncounter::DispatchEvent(line);
    }
    bool IsTarget(int mapId) const;
    int SectorToGoTo() const;  // the event's own sector, or that of the encounter to which it belongs; 0: none
    std::string PictureOfPoints() const;  // a sprite, or a folder and a file; a star if the event's currency names none
protected:
    // Lets "baseEncounter" and "nonResidentialSectorTheme" lead to the sector of the event: its own, or that of the
    // encounter that it names as "linkBaseEncounter".
    void LinkToEncounter() const;
    // The event's colours, sounds and name in the list of activities.
    Context& ActivityTheme() const { return *Context::Root().Get(ActivityThemeOf(Id())); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorEventController>();
    static const LineTable<NonResidentialSectorEventController> EVENTS;
    void SetTargetSectors(LineSubject, Text mapIds);
    void SetWarpGateClose(LineSubject, int secondsLeft);
    std::vector<int> mTargetSectors;  // all target sectors that it has had so far
};

// An event in sectors that adds nothing of its own. While it runs, "instances.base.BaseEncounterEvent" leads to it.
class BaseEncounterEventController : public NonResidentialSectorEventController {
public:
    static constexpr std::string_view DEFAULT_BASE_ENCOUNTER_CONTEXT = ">!/static.baseEncounterEvent";
    void Dispose() override;
protected:
    void OnCompleteEventStartCountdown(bool playSound) override;
    void OnCompleteEventCountdown(bool playSound) override;
private:
    void ForgetAsCurrent() const;
};

}  // namespace qd
