#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The path of the theme that gives an event its name, colours and sounds in the list of activities. The event's
// controller writes this theme.
inline std::string ActivityThemeOf(std::string_view eventId) { return "Event.ppthemes." + std::string(eventId); }

// The data tree has the theme under two ids: the event's id in the base, and the id that maps use, such as
// "CATEGORY-NUMBER".
inline void SetEventActivityTheme(const std::string& eventId, const std::string& activityId) {
    for (const std::string& name : {eventId, activityId})
        Context::Root().SetItem("activityThemes." + name, ">!/" + ActivityThemeOf(eventId));
}

}  // namespace qd
