#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

// An event that takes place in sectors of its own. "targetSectors" lists their maps, "targetSector" is the last one,
// and "NonResidentialSectorTheme" is a redirect to the first sector. "Event.ppthemes.ID" says how the list of
// activities shows the event.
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
    // Makes "baseEncounter" and "nonResidentialSectorTheme" redirects to the sector of the event. That is its own
    // sector, or the sector of the encounter that the event names as "linkBaseEncounter".
    void LinkToEncounter() const;
    // The event's colours, sounds and name in the list of activities.
    Context& ActivityTheme() const { return *Context::Root().Get(ActivityThemeOf(Id())); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorEventController>();
    static const LineTable<NonResidentialSectorEventController> EVENTS;
    void SetTargetSectors(LineSubject, Text mapIds);
    void SetWarpGateClose(LineSubject, int secondsLeft);
    std::vector<int> mTargetSectors;  // all target sectors that the event has had so far
};

// An event in sectors that adds nothing of its own. While it runs, "instances.base.BaseEncounterEvent" is a redirect to
// it.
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
