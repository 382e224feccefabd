#include "LocalServer/Base/EventLines.h"
#include "LocalServer/Base/Orders.h"
#include "Platform/Base/Clock.h"

namespace qd::server {

double SecondsUntil(int64_t date) {
    return static_cast<double>(std::max<int64_t>(date - Clock::UnixMilliseconds(), 0)) / 1000;
}

void AppendEventTimes(std::string& lines, const BaseObject& event, std::string_view category, const EventDates& dates) {
    const std::string id = ToText(event.Id);
    AppendValueLine(lines, id, "catId", Value(category));
    AppendValueLine(lines, id, "schId", dates.Number());
    for (const std::string_view key : {"hideInSad", "hideNotification"}) AppendValueLine(lines, id, key, 0);
    AppendValueLine(lines, id, "finalQueryDelay", static_cast<float>(SecondsUntil(dates.Results)));
    AppendLine(lines, 'v', event.Id, "et", SecondsUntil(dates.Begin), 0, SecondsUntil(dates.End),
        SecondsUntil(dates.Closes), SecondsUntil(dates.Announced), 0);
    AppendLine(lines, 'v', event.Id, "end");
}

// ---- What clients say of activities ----

// Stores when the player last read about events. The order's value is the sector of one event; without a value, the
// player has read about all events.
static const char* MarkEventsRead(BaseChange& base, BaseObject& hub, const Words& values) {
    if (values.empty() || values[0].starts_with("SECTOR_"))
        base.Set(hub, values.empty() ? "readAt" : std::string(values[0]) + ".readAt", Clock::UnixMilliseconds());
    return nullptr;
}

// The answer contains no details about the fleets, since the client finds them in the definitions.
static const char* AnswerFleetQuery(BaseChange& base, BaseObject& hub, const Words& values) {
    base.Tell('v', hub.Id, "gft", values[0]);
    return nullptr;
}

static constexpr std::string_view HUB = "ZezuRodu";
static constexpr OrderHandler ACTIVITY_ORDERS[] = {
    {HUB, "re", 0, &MarkEventsRead}, {HUB, "r", 1, &MarkEventsRead}, {HUB, "gft", 1, &AnswerFleetQuery}};
const HandlerTables ACTIVITY_HANDLERS{ACTIVITY_ORDERS, {}};

}  // namespace qd::server
