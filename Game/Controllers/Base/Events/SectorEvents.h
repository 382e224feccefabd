#pragma once
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

// An event that takes place in sectors of its own. Its object in the data tree has these values:
// - "targetSectors": the map ids of these sectors
// - "targetSector": the last of these ids
// - "NonResidentialSectorTheme": a link to the values of the first sector
//
// The event's name, colours and sounds for the list of activities are in "Event.ppthemes.ID".
class NonResidentialSectorEventController : public TimedEncounter {
    using Text = std::string_view;
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || TimedEncounter::DispatchEvent(line);
    }
    bool IsTarget(int mapId) const;
    int SectorToGoTo() const;  // the map id of the sector where the event takes place; 0: none
    // the path of a sprite or image file; a star if the event's points have no picture
    std::string PictureOfPoints() const;
protected:
    // Some events take place in a sector that another event has opened. Writes two links to the data tree:
    // "baseEncounter" leads to that other event, "nonResidentialSectorTheme" to the values of the sector.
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
