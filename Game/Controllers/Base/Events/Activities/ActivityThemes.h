#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// The place of an event's theme: its name, colours and sounds in the list of activities. Events write it themselves.
inline std::string ActivityThemeOf(std::string_view eventId) { return "Event.ppthemes." + std::string(eventId); }

// Maps know activities by the server's id for them, "CATEGORY-NUMBER".
inline void SetEventActivityTheme(const std::string& eventId, const std::string& activityId) {
    for (const std::string& name : {eventId, activityId})
        Context::Root().SetItem("activityThemes." + name, ">!/" + ActivityThemeOf(eventId));
}

}  // namespace qd
