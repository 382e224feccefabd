#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

// An event that takes place in sectors of its own. "targetSectors" has the map ids of these sectors, and "targetSector"
// the last of these ids. "NonResidentialSectorTheme" links to the values of the first sector. The event's name, colours
// and sounds for the list of activities are in "Event.ppthemes.ID".
class NonResidentialSectorEventController : public TimedEncounter {
    using Text = std::string_view;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || TimedEncounter::DispatchEvent(line);
    }
    bool IsTarget(int mapId) const;
    int SectorToGoTo() const;  // the event's sector, or the sector of the linked encounter; 0: none
    // the path of a sprite or image file; a star if the event's points have no picture
    std::string PictureOfPoints() const;
protected:
    // Writes two links to the data tree. "baseEncounter" leads to the event in whose sector this event takes place, and
    // "nonResidentialSectorTheme" leads to the values of that sector. If there is none, they lead to default values.
    void LinkToEncounter() const;
    // The event's colours, sounds and name in the list of activities.
    Context& ActivityTheme() const { return *Context::Root().Get(ActivityThemeOf(Id())); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorEventController>();
    static const LineTable<NonResidentialSectorEventController> EVENTS;
    void SetTargetSectors(LineSubject, Text mapIds);
    void SetWarpGateClose(LineSubject, int secondsLeft);
    std::vector<int> mTargetSectors;  // also sectors that are no longer targets
};

// An event that only opens sectors. While it runs, "instances.base.BaseEncounterEvent" links to it.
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
