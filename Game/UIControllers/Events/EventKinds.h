#pragma once
#include <string_view>

namespace qd {

class TimedEncounter;

// What the player sees of each kind of event that has a dialog of its own.
struct EventKind {
    std::string_view Tag, Notice;  // in its definition; the beginning of the name of its notice's template
    void (*Open)(std::string_view eventId);

    static const EventKind* Of(const TimedEncounter& event);  // null: it has none
    static const EventKind* Find(std::string_view tag);
};

}  // namespace qd
