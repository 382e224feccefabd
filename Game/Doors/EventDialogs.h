// Dialogs about events, which take place for a limited time. An activity is an entry in the list of all events.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct EventListInitData : DialogInitProperties {};

// Shows one event, by the id of its activity. Opens the event's own dialog if there is one, otherwise a general one,
// and marks the event as seen.
struct ActivityInitData : DialogInitProperties {
    explicit ActivityInitData(std::string_view activityId) : ActivityId(activityId) {}
    const std::string ActivityId;
};

// Lists the targets in a sector where events take place.
struct SectorTargetsInitData : DialogInitProperties {
    explicit SectorTargetsInitData(int mapId) : MapId(mapId) {}
    const int MapId;
};

// Shows a war between alliances. `warId` is the id of an `AllianceWarController`.
struct WarInitData : DialogInitProperties {
    explicit WarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

// Shows a civil war. `warId` is the id of a `CivilWarController`.
struct CivilWarInitData : DialogInitProperties {
    explicit CivilWarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

}  // namespace qd
