#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Where the data tree has an event's name, colours and sounds for the list of activities. The event's controller writes
// them.
inline std::string ActivityThemeOf(std::string_view eventId) { return "Event.ppthemes." + std::string(eventId); }

// Maps know an activity by the server's id for it, "CATEGORY-NUMBER", so the theme is written for both ids.
inline void SetEventActivityTheme(const std::string& eventId, const std::string& activityId) {
    for (const std::string& name : {eventId, activityId})
        Context::Root().SetItem("activityThemes." + name, ">!/" + ActivityThemeOf(eventId));
}

}  // namespace qd
