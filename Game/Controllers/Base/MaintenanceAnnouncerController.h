#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Lib/Core/Logger.h"

namespace qd {

// The next maintenance. Knows when it begins, and which message about it the player should see now. During maintenance,
// the servers are down, or some sectors are closed.
class MaintenanceAnnouncerController : public BaseObjectController {
    using Text = std::string_view;
public:
    // `CombatDisabled`: the maintenance is so near that no battle can begin.
    enum class State { Disabled, PendingAnnounce, Announced, CombatDisabled };
    enum class Of { GAME, SECTORS };

    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    State CurrentState(Of what) const { return TimesOf(what).Current; }
    bool IsAnnounced(Of what) const { return CurrentState(what) > State::PendingAnnounce; }
    // Returns which message the player should see now: "announce", "combat", "sectorAnnounce" or "sectorCombat".
    // Returns an empty text if there is none. With `Seen::COUNTS`, a message that the player has already seen isn't
    // returned again.
    enum class Seen { COUNTS, COUNTS_NOT };
    std::string PopupToShow(Of what, Seen seen) const;
    void ClearPopup(const std::string& name);

private:
    static constexpr Logger log = Log::GetLoggerForClass<MaintenanceAnnouncerController>();
    struct Times {
        Countdown Announce, Combat, End;
        State Current = State::Disabled;
    };
    const Times& TimesOf(Of what) const { return what == Of::GAME ? mGame : mSectors; }
    Times& TimesOf(Of what) { return what == Of::GAME ? mGame : mSectors; }
    void StartTimes(Of what, float announce, float combat, float end, Ref<Call> onEnd);
    void EndTimes(Of what);
    void ResponseOnTimes(LineSubject, float announce, float combat, float disconnect);
    void ResponseOnSectorTimes(LineSubject, float announce, float combat, float lock, Text sectors, float lockProgress);
    void Disconnect();
    void UpdateState(Of what);
    static const LineTable<MaintenanceAnnouncerController> EVENTS;
    Times mGame{
        Countdown(*this, "announceTimer"), Countdown(*this, "combatTimer"), Countdown(*this, "disconnectTimer")};
    Times mSectors{Countdown(*this, "sectorAnnounceTimer"), Countdown(*this, "sectorCombatTimer"),
        Countdown(*this, "sectorLockTimer")};
};

}  // namespace qd
