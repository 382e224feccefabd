#pragma once
#include <string_view>

namespace qd {

class TimedEncounter;

// What the player sees of each kind of event that has a dialog of its own.
struct EventKind {
    std::string_view Tag, Notice;  // its definition's tag; how the name of its notice's template begins
    void (*Open)(std::string_view eventId);

    static const EventKind* Of(const TimedEncounter& event);  // null if it has no dialog of its own
    static const EventKind* Find(std::string_view tag);
};

}  // namespace qd
