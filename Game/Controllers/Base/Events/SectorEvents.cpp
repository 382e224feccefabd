/*
 * Handles events that open sectors of their own. Server lines fill the event's node with target
 * sectors and the time until their gates close; `Dispose` removes the sectors from the map again.
 * An event without a sector can borrow one from a base encounter of the category it names. The
 * base encounter also keeps a global link to the current event, which it sets at the start and
 * hands on at the end or on disposal.
 */
#include "Game/Controllers/Base/Events/SectorEvents.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/TimedEncounters.h"
#include "Game/Doors/Maps.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

const LineTable<NonResidentialSectorEventController> NonResidentialSectorEventController::EVENTS(
    {
        // the sectors of the event: 1000:1100
        {decltype(EVENTS)::On<&NonResidentialSectorEventController::SetTargetSectors>("nrs")},
        // the time until the gates to these sectors close
        {decltype(EVENTS)::On<&NonResidentialSectorEventController::SetWarpGateClose>("wgc")},
    },
    2);

void NonResidentialSectorEventController::Init() {
    TimedEncounter::Init();
    ActivityTheme().SetItem("activityName", "");
}

void NonResidentialSectorEventController::Dispose() {
    if (IsDisposed()) return;
    // The list is emptied before the sectors are removed, so nothing that runs during the removal
    // finds them in it. The base class comes last, so its disposal signal is raised after the
    // sectors are gone.
    if (const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors())
        for (const int mapId : std::exchange(mTargetSectors, {})) sectors->RemoveExistingSector(mapId);
    TimedEncounter::Dispose();
}

void NonResidentialSectorEventController::SetTargetSectors(LineSubject, Text mapIds) {
    const Ref<ContextList> list = Node().Get<ContextList>("targetSectors");
    list->Clear();
    // With "1000:1100" the list gets both ids, the theme comes from 1000 and "targetSector" ends
    // as 1100. 0 means that no valid id was found yet.
    int first = 0;
    for (const Text text : Split(mapIds, ':')) {
        int mapId = 0;
        if (!FromText(text, mapId)) {
            log.Remote("ERROR.NonResidentialSectorEventController.DispatchEvent",
                "Target sector is formatted incorrectly. Must be an integer value. Supplied value: ", mapIds);
            // One bad id doesn't spoil the line: the other ids are still used.
            continue;
        }
        if (first == 0) first = mapId;
        list->SetItem("NEW", ToText(mapId));
        Node().SetItem("targetSector", mapId);
        // Ids from earlier lines stay in this list, unlike in "targetSectors", because `Dispose`
        // must remove those sectors too.
        if (std::ranges::find(mTargetSectors, mapId) == mTargetSectors.end()) mTargetSectors.push_back(mapId);
    }
    Node().SetItem("NonResidentialSectorTheme",
        first == 0 ? ">/static.nonResidentialSectorTheme"
                   : NonResidentialSectorController::GetSectorThemeRedirectString(first));
}

void NonResidentialSectorEventController::SetWarpGateClose(LineSubject, int secondsLeft) {
    ActivityTheme().SetItem("warpGateClose", secondsLeft);
    // Only a time of exactly 0 reports the gates as closed. Other values are just stored for
    // display.
    if (secondsLeft != 0) return;
    const Ref<BaseController> base = Controller();
    // Loops over a copy, since a listener may dispose the event, which empties `mTargetSectors`.
    // The reference in `base` keeps the controller alive meanwhile.
    for (const int mapId : std::vector(mTargetSectors)) base->OnWarpGateClosed.Raise(ToText(mapId));
}

std::string NonResidentialSectorEventController::PictureOfPoints() const {
    const std::string icon = Node().GetValueOrElse("currencyData.pointsIcon", ""),
                      folder = Node().GetValueOrElse("currencyData.pointsIconRootPath", "");
    if (icon.empty()) return "icon.star";
    // The folder is optional: "pics" and "coin" give "pics/coin", and without a folder "coin" is
    // used alone.
    return Node().Process(folder.empty() ? icon : folder + "/" + icon);
}

static const TimedEncounter* LinkedBaseEncounter(const TimedEncounter& event) {
    const std::string category = event.Node().GetValueOrElse("linkBaseEncounter", "");
    // Without this check, an event that names no category would match any encounter whose own
    // category is empty, as `CategoryId` returns "" for a missing value.
    if (category.empty()) return nullptr;
    return TimedEncounters::FindAnnounced<BaseEncounterEventController>(
        *event.Controller(), [&](const TimedEncounter& other) { return other.CategoryId() == category; });
}

int NonResidentialSectorEventController::SectorToGoTo() const {
    // The event's own sector wins. Otherwise the linked encounter's is taken, with negative ids
    // raised to 0, so callers can test for a value above 0.
    if (const int own = Node().GetValueOrElse("targetSector", 0); own > 0) return own;
    const TimedEncounter* encounter = LinkedBaseEncounter(*this);
    return encounter ? std::max(encounter->Node().GetValueOrElse("targetSector", 0), 0) : 0;
}

void NonResidentialSectorEventController::LinkToEncounter() const {
    // Both links are written on every call, with static defaults where nothing is found, so no
    // link to an earlier encounter is left over.
    const TimedEncounter* encounter = LinkedBaseEncounter(*this);
    const int sector = SectorToGoTo();
    Node().SetItem("baseEncounter", encounter ? ">/" + encounter->FullContextStr() : ">/static.baseEncounterEvent");
    Node().SetItem("nonResidentialSectorTheme",
        sector > 0 ? NonResidentialSectorController::GetSectorThemeRedirectString(sector)
                   : ">/static.nonResidentialSectorTheme");
}

bool NonResidentialSectorEventController::IsTarget(int mapId) const {
    // "targetSector" holds just one id, so the whole list must be searched if it doesn't match.
    if (Node().GetValueOrElse("targetSector", -1) == mapId) return true;
    // Null if the list is missing or if the node holds another type under this name.
    const auto* sectors = dynamic_cast<const ContextList*>(Node().Exists("targetSectors"));
    if (!sectors) return false;
    for (const ContextValue sector : sectors->GetValueIterator())
        if (sector.Text() == ToText(mapId)) return true;
    return false;
}

// ---- The base encounter ----

static constexpr std::string_view CURRENT_ENCOUNTER = "instances.base.BaseEncounterEvent";

void BaseEncounterEventController::OnCompleteEventStartCountdown(bool playSound) {
    // Set before the base class raises `OnEventStarted`, so listeners already find this event
    // through the link.
    Context::Root().SetItem(CURRENT_ENCOUNTER, ">!/" + FullContextStr());
    NonResidentialSectorEventController::OnCompleteEventStartCountdown(playSound);
}

void BaseEncounterEventController::OnCompleteEventCountdown(bool playSound) {
    // Done before the base class raises `OnEventCompleted`, so its listeners no longer find this
    // event as the current one. `Dispose` keeps the same order for its own signal.
    ForgetAsCurrent();
    NonResidentialSectorEventController::OnCompleteEventCountdown(playSound);
}

void BaseEncounterEventController::Dispose() {
    if (IsDisposed()) return;
    ForgetAsCurrent();
    NonResidentialSectorEventController::Dispose();
}

// Replaces the link "instances.base.BaseEncounterEvent" if it leads to this event. The new link leads to another
// running event of this kind, or to default values if there is none.
void BaseEncounterEventController::ForgetAsCurrent() const {
    // Reads the id through the link. If another event has taken the link over meanwhile, it must
    // stay, and this also makes a second call do nothing.
    if (Context::Root().GetValueOrElse(std::string(CURRENT_ENCOUNTER) + ".Id", "") != Id()) return;
    const Ref<BaseController> base = Controller();
    // This event must be left out explicitly: when it is disposed early, its timers can still say
    // that it is running.
    const auto* other = base ? base->FindObj<BaseEncounterEventController>([this](const auto& event) {
        return &event != this && !event.IsDisposed() && event.IsEventInRunningState();
    })
                             : nullptr;
    Context::Root().SetItem(
        CURRENT_ENCOUNTER, other ? ">!/" + other->FullContextStr() : std::string(DEFAULT_BASE_ENCOUNTER_CONTEXT));
}

}  // namespace qd
