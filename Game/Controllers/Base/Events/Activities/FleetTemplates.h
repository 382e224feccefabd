#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Call.h"

namespace qd {

// Fleets that the server makes up for events and activities: each inherits a fleet of the definitions, with a level,
// points, prizes and a look of its own. They are "objects.ID" as all others, and stay when their event has gone.
class FleetTemplates {
    using Text = std::string_view;
public:
    static bool DispatchEvent(Tokens line);   // "v,ID,fpp,..." of any object of the base
    static bool DispatchSector(Tokens line);  // "esd,fpp,..."

    // The server may name a fleet, as in "FLEET;FLEET", before it has told what that is.
    static bool IsDefined(Text id);
    static std::vector<std::string> ReadTargets(Text fleets);  // that are defined, the weakest first
    static void RequestUnknown(Text fleets, const Ref<CallWith<Text>>& onDefined);  // which gets each once it is there

    // "fpp". Points only grow.
    void AddFleetTemplateContext(Text id, Text baseTemplate, Text resistanceKey, std::optional<int> level,
        std::optional<int> points, std::optional<int> blitzMin, std::optional<int> blitzMax,
        std::optional<int> leaderboardPoints) const;
    // "flpp": what the fleet always drops, "ITEM:LIGHT;…", and what only the better of its victories bring,
    // "LEAST_PROGRESS;ITEM:TIER:FIRST_VERSION:LAST_VERSION;…".
    void AddFleetTemplateLootContext(Text id, Text allLoot, Text tieredLoot) const;
    // "ftm": its name, and pictures by its level
    void AddFleetTemplateThemeContext(Text id, Text icon, Text theme) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetTemplates>();
    static const LineTable<FleetTemplates> EVENTS, SECTORS;
};

}  // namespace qd
