#pragma once
#include <string_view>

namespace qd {

class TimedEncounter;

// A kind of event that has a dialog of its own. `Open` opens this dialog.
struct EventKind {
    // `Tag` is the tag in the event's definition. `Notice` says which template the event's notices use.
    std::string_view Tag, Notice;
    void (*Open)(std::string_view eventId);

    static const EventKind* Of(const TimedEncounter& event);  // returns null if the event has no dialog of its own
    static const EventKind* Find(std::string_view tag);
};

}  // namespace qd
