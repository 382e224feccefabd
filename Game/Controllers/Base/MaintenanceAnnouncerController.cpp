/*
 * Follows two kinds of maintenance, of the whole game and of some sectors, and tells the base and
 * the maps which stage each has reached. The server sends the times in a line and the switches
 * "active" and "sectorActive" as properties, in either order. `StartTimes` turns the times into
 * parallel countdowns, and `UpdateState` works out the stage from the countdowns that still run
 * and from the switch. `PopupToShow` and `ClearPopup` pick the message for that stage and mark it
 * as seen.
 */
#include "Game/Controllers/Base/MaintenanceAnnouncerController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Doors/Maps.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Platform/Base/EnumNames.h"

namespace qd {

const LineTable<MaintenanceAnnouncerController> MaintenanceAnnouncerController::EVENTS(
    {
        // the seconds until maintenance is announced, until no battle can begin any more, and until the servers go down
        {decltype(EVENTS)::On<&MaintenanceAnnouncerController::ResponseOnTimes>("mt")},
        // the same for some sectors, such as 1000:1100; LOCK is the time until they close
        {decltype(EVENTS)::On<&MaintenanceAnnouncerController::ResponseOnSectorTimes>("smt")},
    },
    2);

void MaintenanceAnnouncerController::Init() {
    BaseObjectController::Init();
    const std::string none(EnumName(State::Disabled));
    Write({{"state", none}, {"sectorState", none}, {"sectorList", ""},
        {"notifThemeData", ">!/themes.maint.notif.MAINT_NOTIF_THEME_DEFAULT"},
        {"sectorNotifThemeData", ">!/themes.maint.notif.MAINT_NOTIF_THEME_SECTOR"}});
    for (Times* times : {&mGame, &mSectors})
        for (Countdown* timer : {&times->Announce, &times->Combat, &times->End}) timer->Stop();
}

bool MaintenanceAnnouncerController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

// ---- Values from the server ----

void MaintenanceAnnouncerController::OnPropertySet(Text name, const Value& value) {
    static constexpr struct {
        Text Property, Shown, Place, Otherwise;
    } THEMES[] = {// clang-format off
        {"notifTheme", "notifThemeData", "/themes.maint.notif", ">!/themes.maint.notif.MAINT_NOTIF_THEME_DEFAULT"},
        {"sectorNotifTheme", "sectorNotifThemeData", "/themes.maint.notif", ">!/themes.maint.notif.MAINT_NOTIF_THEME_SECTOR"},
        {"announcePopupTheme", "announcePopupThemeData", "/themes.maint.popup", ">!/themes.maint.popup.MAINT_POPUP_THEME_MAINT_ANNOUNCE"},
        {"combatPopupTheme", "combatPopupThemeData", "/themes.maint.popup", ">!/themes.maint.popup.MAINT_POPUP_THEME_MAINT_COMBAT"},
        {"sectorAnnouncePopupTheme", "sectorAnnouncePopupThemeData", "/themes.maint.popup", ">!/themes.maint.popup.MAINT_POPUP_THEME_MAINT_SECTOR_ANNOUNCE"},
        {"sectorCombatPopupTheme", "sectorCombatPopupThemeData", "/themes.maint.popup", ">!/themes.maint.popup.MAINT_POPUP_THEME_MAINT_SECTOR_COMBAT"},
                  // clang-format on
        {"sectorNotifFactionType", "sectorNotifFactionType", "/factions", ">!/factions.Neutral"}};

    int active = 0;
    if (name == "active" || name == "sectorActive") {
        const Of what = name == "active" ? Of::GAME : Of::SECTORS;
        if (!value.Read(active)) return BaseObjectController::OnPropertySet(name, value);
        // Without this the countdowns would run on after the maintenance is called off, and the
        // last one of the game would still reach `Disconnect`.
        if (active != 1) EndTimes(what);
        const Ref<NonResidentialSectorController> all = what == Of::SECTORS ? doors::Maps::EventSectors() : nullptr;
        if (all && active != 1) all->UpdateSectorMaintenance("", 0, 0, 0);
        // `UpdateState` needs the times of the maintenance. If the server hasn't sent them yet, `StartTimes` calls
        // `UpdateState` later.
        if (active != 1 || TimesOf(what).End.IsRunning()) UpdateState(what);
    } else if (const auto* theme = std::ranges::find_if(THEMES, [&](const auto& row) { return row.Property == name; });
        theme != std::end(THEMES)) {
        const std::string type = ToText(value);
        // An empty popup theme means that there is no popup, as `PopupToShow` checks, so it gets
        // no link. For the other themes an empty key is passed on together with the default.
        if (!type.empty() || !name.ends_with("PopupTheme"))
            GameContextUtils::CreateRedirect(type, theme->Place, Node(), theme->Shown, theme->Otherwise, true);
    }
    BaseObjectController::OnPropertySet(name, value);
}

// All times count from now. With 60, 300 and 600 while "active" is 1, the state is PendingAnnounce
// for the first minute, Announced until second 300 and then CombatDisabled, and `Disconnect`
// follows at second 600. If no time is left until the shutdown, the line is ignored and earlier
// countdowns go on.
void MaintenanceAnnouncerController::ResponseOnTimes(LineSubject, float announce, float combat, float disconnect) {
    if (disconnect <= 0) return log.Warn("The servers go down now, so nothing more is told of it");
    StartTimes(Of::GAME, announce, combat, disconnect, Call::Make<&MaintenanceAnnouncerController::Disconnect>(this));
}

void MaintenanceAnnouncerController::ResponseOnSectorTimes(
    LineSubject, float announce, float combat, float lock, Text sectors, float lockProgress) {
    if (lock <= 0) return;
    std::string list;
    for (const Text sector : Split(sectors, ':')) (list += list.empty() ? "" : ", ") += sector;
    // Has to be compared before the new list is written. "1000:1100" is kept as "1000, 1100", so
    // both sides have the same form.
    const bool isOther = list != Node().GetValueOrElse("sectorList", "");
    Node().SetPlainText("sectorList", list);
    if (const Ref<NonResidentialSectorController> all = doors::Maps::EventSectors())
        all->UpdateSectorMaintenance(sectors, combat, lock, lockProgress);
    StartTimes(Of::SECTORS, announce, combat, lock,
        Call::Make<&MaintenanceAnnouncerController::UpdateState>(this, Of::SECTORS));
    // `UpdateState` raises the event only when the state changes. A list that grows from 1000 to
    // 1000:1100 in the same state would otherwise go unnoticed.
    if (isOther && IsAnnounced(Of::SECTORS)) Controller()->OnMaintenanceAnnoucementChanged.Raise(*this, true);
}

// ---- Countdown to the maintenance ----

void MaintenanceAnnouncerController::EndTimes(Of what) {
    Times& times = TimesOf(what);
    for (Countdown* timer : {&times.Announce, &times.Combat, &times.End}) timer->End();
}

// Starts all three countdowns at once. `onEnd` is called when the last one ends.
void MaintenanceAnnouncerController::StartTimes(Of what, float announce, float combat, float end, Ref<Call> onEnd) {
    // A time of 0 starts no countdown below, so an old one has to end here. A leftover `Announce`
    // would hold the state at PendingAnnounce although the new line says that this stage has
    // passed.
    EndTimes(what);
    Times& times = TimesOf(what);
    if (announce > 0)
        times.Announce.Start(announce, 0, Call::Make<&MaintenanceAnnouncerController::UpdateState>(this, what));
    if (combat > 0) times.Combat.Start(combat, 0, Call::Make<&MaintenanceAnnouncerController::UpdateState>(this, what));
    times.End.Start(end, 0, std::move(onEnd));
    // Comes last because sectors whose `End` isn't running count as finished, which would give
    // Disabled.
    UpdateState(what);
}

void MaintenanceAnnouncerController::Disconnect() {
    // Read only when the time is up, so the server can still change it during the countdown.
    // Without a value nothing is disconnected here.
    if (Node().GetValueOrElse("disconnect", 0) != 1) return log.Info("Maintenance completed, not disconnecting users");
    log.Info("Maintenance completed, requesting shutdown");
    CommsEvents::OnCommsDisconnection.Raise("MaintenanceAnnouncerController: Disconnection Timer Completed", "dc");
}

void MaintenanceAnnouncerController::UpdateState(Of what) {
    Times& times = TimesOf(what);
    const bool isOfSectors = what == Of::SECTORS;
    // The countdowns overlap, so the earliest stage is checked first: with 60 and 300 seconds left
    // both run, and the state has to be PendingAnnounce.
    State state = State::CombatDisabled;
    if (times.Announce.IsRunning()) state = State::PendingAnnounce;
    else if (times.Combat.IsRunning()) state = State::Announced;
    // Sectors go to Disabled when `End` has run out, even if "sectorActive" is still 1. The game
    // stays in CombatDisabled until "active" changes.
    const bool isOver = isOfSectors && state == State::CombatDisabled && !times.End.IsRunning();
    if (isOver || Node().GetValueOrElse(isOfSectors ? "sectorActive" : "active", 0) != 1) state = State::Disabled;
    const State before = std::exchange(times.Current, state);
    if (before == state) return;
    log.Info(isOfSectors ? "Changing sector state from " : "Changing state from ", EnumName(before), " to ",
        EnumName(state));
    Node().SetItem(isOfSectors ? "sectorState" : "state", EnumName(state));
    if (const Ref<NonResidentialSectorController> all = isOfSectors ? doors::Maps::EventSectors() : nullptr)
        all->UpdateSectorMaintenanceState(state == State::Announced || state == State::CombatDisabled);
    Controller()->OnMaintenanceAnnoucementChanged.Raise(*this, isOfSectors);
}

// ---- Messages for the player ----

std::string MaintenanceAnnouncerController::PopupToShow(Of what, Seen seen) const {
    if (!IsAnnounced(what)) return {};
    const bool isCombat = CurrentState(what) == State::CombatDisabled;
    // The name is also the beginning of two keys. Sectors in CombatDisabled give "sectorCombat",
    // so "sectorCombatPopupTheme" must not be empty and "sectorCombatShown" must not be 1, unless
    // `COUNTS_NOT` is passed. Each stage has its own mark, so a player who has seen the
    // announcement still gets the combat popup.
    std::string name = isCombat ? "combat" : "announce";
    if (what == Of::SECTORS) name = isCombat ? "sectorCombat" : "sectorAnnounce";
    const bool isWanted = !Node().GetValueOrElse(name + "PopupTheme", "").empty()
        && (seen == Seen::COUNTS_NOT || Node().GetValueOrElse(name + "Shown", 0) != 1);
    return isWanted ? name : "";
}

void MaintenanceAnnouncerController::ClearPopup(const std::string& name) {
    // Expects a name from `PopupToShow`. The mark is set in the node at once, so the popup isn't
    // offered again before the server answers.
    Node().SetItem(name + "Shown", 1);
    Comms()->MarkRead(Id(), name);
}

}  // namespace qd
