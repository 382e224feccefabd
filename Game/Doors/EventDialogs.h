// What goes on for a time: activities and events.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// All activities and events.
struct SectorActivityInitData : DialogInitProperties {};

// One of them, by its id. Opens the dialog that tells most about it, such as an event's own, and marks it as seen.
struct ActivityInitData : DialogInitProperties {
    explicit ActivityInitData(std::string_view activityId) : ActivityId(activityId) {}
    const std::string ActivityId;
};

// Who is in a sector of events.
struct SectorTargetsInitData : DialogInitProperties {
    explicit SectorTargetsInitData(int mapId) : MapId(mapId) {}
    const int MapId;
};

// A war between alliances, by its object in the base.
struct WarInitData : DialogInitProperties {
    explicit WarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

// A civil war, in the same way.
struct CivilWarInitData : DialogInitProperties {
    explicit CivilWarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

}  // namespace qd
