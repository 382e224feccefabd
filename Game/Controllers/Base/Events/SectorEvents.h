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
    int SectorToGoTo() const;             // its own, or that of the encounter to which it belongs; 0: it has none
    std::string PictureOfPoints() const;  // a sprite, or folder and file; a star where its currency names none
protected:
    // Leads "baseEncounter" and "nonResidentialSectorTheme" to where it takes place: its own sector, or that of the
    // encounter that it names as "linkBaseEncounter".
    void LinkToEncounter() const;
    // Its colours, sounds and name in the list of activities.
    Context& ActivityTheme() const { return *Context::Root().Get(ActivityThemeOf(Id())); }
private:
    static constexpr Logger log = Log::GetLoggerForClass<NonResidentialSectorEventController>();
    static const LineTable<NonResidentialSectorEventController> EVENTS;
    void SetTargetSectors(LineSubject, Text mapIds);
    void SetWarpGateClose(LineSubject, int secondsLeft);
    std::vector<int> mTargetSectors;  // all that it ever had
};

// The plainest event of this kind. While it runs, "instances.base.BaseEncounterEvent" leads to it.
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
