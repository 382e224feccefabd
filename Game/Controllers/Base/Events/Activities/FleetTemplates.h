#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Call.h"

namespace qd {

// The fleets that the server defines for events and activities. Each inherits the values of a usual fleet, and
// has its own level, points, prizes and looks. They stay in the data tree when the event is over.
class FleetTemplates {
    using Text = std::string_view;
public:
    // Both functions handle lines about such fleets. A word such as "fpp" says what the line is about. `DispatchEvent`
    // expects it as the third word of the line, `DispatchSector` as the second.
    static bool DispatchEvent(Tokens line);
    static bool DispatchSector(Tokens line);

    // Whether the server has described this fleet. The server may name fleets before it describes them.
    static bool IsDefined(Text id);
    // Takes a list "FLEET;FLEET", leaves out fleets that the server hasn't described, and returns the weakest first.
    static std::vector<std::string> ReadTargets(Text fleets);
    // Asks the server to describe the unknown fleets of a list "FLEET;FLEET". `onDefined` is called with each fleet's
    // id once its description has come.
    static void RequestUnknown(Text fleets, const Ref<CallWith<Text>>& onDefined);

    // Handles "fpp", which describes a fleet. If the fleet already has more points than the line says, it keeps them.
    void AddFleetTemplateContext(Text id, Text baseTemplate, Text resistanceKey, std::optional<int> level,
        std::optional<int> points, std::optional<int> blitzMin, std::optional<int> blitzMax,
        std::optional<int> leaderboardPoints) const;
    // Handles "flpp", which lists a fleet's loot. `allLoot` is what the fleet always drops. `tieredLoot` has further
    // items, divided into steps. The player can win the items of a step once they have enough items of the step before.
    void AddFleetTemplateLootContext(Text id, Text allLoot, Text tieredLoot) const;
    // Handles "ftm": gives the fleet the name of its theme, and the icon for its level.
    void AddFleetTemplateThemeContext(Text id, Text icon, Text theme) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<FleetTemplates>();
    static const LineTable<FleetTemplates> EVENTS, SECTORS;
};

}  // namespace qd
