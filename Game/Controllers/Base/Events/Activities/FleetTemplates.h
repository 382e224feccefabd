#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Call.h"

namespace qd {

// Reads the fleets that the server defines for events and activities. Each inherits from a fleet of the definitions,
// and has a level, points, prizes and a look of its own. They are at "objects.ID" like all definitions, and stay there
// when their event is gone.
class FleetTemplates {
    using Text = std::string_view;
public:
    // Takes lines such as "v,ID,fpp,...", with the id of any object of the base.
    static bool DispatchEvent(Tokens line);
    static bool DispatchSector(Tokens line);  // takes lines such as "esd,fpp,..."

    // Whether the server has described a fleet. The server may name a fleet before it describes it.
    static bool IsDefined(Text id);
    // returns the defined ones of "FLEET;FLEET", the weakest first
    static std::vector<std::string> ReadTargets(Text fleets);
    // Asks for those of "FLEET;FLEET" that aren't defined yet; `onDefined` gets the id of each once it is.
    static void RequestUnknown(Text fleets, const Ref<CallWith<Text>>& onDefined);

    // Handles "fpp", which describes a fleet. Its points are never lowered.
    void AddFleetTemplateContext(Text id, Text baseTemplate, Text resistanceKey, std::optional<int> level,
        std::optional<int> points, std::optional<int> blitzMin, std::optional<int> blitzMax,
        std::optional<int> leaderboardPoints) const;
    // Handles "flpp": what the fleet always drops, "ITEM:LIGHT;…", and what only better victories bring,
    // "LEAST_PROGRESS;ITEM:TIER:FIRST_VERSION:LAST_VERSION;…".
    void AddFleetTemplateLootContext(Text id, Text allLoot, Text tieredLoot) const;
    // Handles "ftm": the fleet's name, and its pictures by its level.
    void AddFleetTemplateThemeContext(Text id, Text icon, Text theme) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetTemplates>();
    static const LineTable<FleetTemplates> EVENTS, SECTORS;
};

}  // namespace qd
