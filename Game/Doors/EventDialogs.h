// Dialogs about activities and events, which take place for a limited time.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Lists all activities and events.
struct SectorActivityInitData : DialogInitProperties {};

// Shows an activity or event, by its id. Opens its own dialog if it has one, else a general one, and marks it as seen.
struct ActivityInitData : DialogInitProperties {
    explicit ActivityInitData(std::string_view activityId) : ActivityId(activityId) {}
    const std::string ActivityId;
};

// Lists the targets in a sector where events take place.
struct SectorTargetsInitData : DialogInitProperties {
    explicit SectorTargetsInitData(int mapId) : MapId(mapId) {}
    const int MapId;
};

// Shows a war between alliances. `warId` is the id of its object in the base.
struct WarInitData : DialogInitProperties {
    explicit WarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

// Shows a civil war. `warId` is the id of its object in the base.
struct CivilWarInitData : DialogInitProperties {
    explicit CivilWarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

}  // namespace qd
