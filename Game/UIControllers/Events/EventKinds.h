#pragma once
#include <string_view>

namespace qd {

class TimedEncounter;

// Texts and names for each kind of event that has a dialog of its own.
struct EventKind {
    // `Tag` is the tag of the event's definition. The name of the notice's template begins with `Notice`.
    std::string_view Tag, Notice;
    void (*Open)(std::string_view eventId);

    static const EventKind* Of(const TimedEncounter& event);  // null if the event has no dialog of its own
    static const EventKind* Find(std::string_view tag);
};

}  // namespace qd
