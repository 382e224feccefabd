#include "Game/Utils/Stats/FleetForce.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

void FleetForce::Add(std::string_view ships, float wholeness) {
    if (ships.empty()) return;
    int count = 1;
    if (const size_t star = ships.find('*'); star != ships.npos && FromText(ships.substr(0, star), count))
        ships.remove_prefix(star + 1);
    Count += count;
    const float all = static_cast<float>(count);
    for (std::string_view part : Split(ships, ',')) {
        if (const size_t slot = part.find(':'); slot != part.npos) part.remove_prefix(slot + 1);
        const Context* type = DefinitionOf(part);
        if (!type) continue;
        for (const char* key : {"health", "armor_health", "shield_health"})
            Health += all * wholeness * static_cast<float>(type->GetValueOrElse(key, 0));
        Damage += all * type->GetValueOrElse("dps", 0.f);
    }
}

void FleetForce::AddFleet(const Context* fleet) {
    for (const char* key : {"ship0", "ship1", "ship2", "ship3"})
        if (fleet) Add(fleet->GetValueOrElse(key, ""));
}

float FleetForce::Strength() const { return Health * Damage; }

}  // namespace qd
