#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The path of the theme that gives an event its name, colours and sounds in the list of activities. The event's
// controller writes this theme.
inline std::string ActivityThemeOf(std::string_view eventId) { return "Event.ppthemes." + std::string(eventId); }

// Links the theme into the list "activityThemes" twice: under the event's own id, and under the id that maps use,
// "CATEGORY-NUMBER".
inline void SetEventActivityTheme(const std::string& eventId, const std::string& activityId) {
    for (const std::string& name : {eventId, activityId})
        Context::Root().SetItem("activityThemes." + name, ">!/" + ActivityThemeOf(eventId));
}

}  // namespace qd
