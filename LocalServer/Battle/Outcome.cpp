#include "LocalServer/Battle/Outcome.h"
#include "LocalServer/Battle/Battle.h"
#include "Platform/Base/Json.h"

namespace qd::battle {

std::string PaintOf(const Ship& ship) {
    const auto paint = std::ranges::find_if(
        ship.Parts, [](const Ship::Part& part) { return part.Slot.starts_with("SK") || part.Slot.starts_with("MS"); });
    return paint == ship.Parts.end() ? "" : paint->Type;
}

std::string WriteReport(const Battle& battle, const std::string& replay) {
    const auto percent = [](float part) { return static_cast<int>(std::ceil(100 * part)); };
    Json players = Json::array();
    for (size_t number = 0; number < battle.Fleets.size(); ++number) {
        const Fleet& fleet = battle.Fleets[number];
        Json ships = Json::array(), base = Json::array();
        float health = 0, full = 0, done = 0, taken = 0;
        for (const auto& ship : battle.Ships) {
            if (ship->Fleet != number) continue;
            done += ship->DamageDone;
            taken += ship->DamageTaken;
            if (ship->Parent) continue;  // drones that were launched in the battle aren't listed
            health += ship->Health;
            full += ship->Full;
            Json row{{"i", ship->Type}, {"h", percent(ship->Health / ship->Full)}, {"s", PaintOf(*ship)}};
            if (!ship->IsBuilding()) row["r"] = 0;
            (ship->IsBuilding() ? base : ships).push_back(std::move(row));
        }
        Json cargo = Json::array();
        for (const Fleet::Load& load : fleet.Cargo)
            cargo.push_back({{"i", load.Type}, {"h", load.Change}, {"s", load.Held}, {"b", 0}});
        players.push_back({{"playerName", fleet.Name}, {"id", fleet.Player}, {"outcome", battle.OutcomeFor(fleet.Side)},
            {"isAtt", fleet.Side == 0 ? 1 : 0}, {"side", fleet.Side + 1},
            {"health", percent(full > 0 ? health / full : 0)}, {"baseLevel", fleet.Level}, {"fleetLevel", fleet.Level},
            {"templateId", fleet.Template}, {"contribution", std::lround(done)}, {"damageReceived", std::lround(taken)},
            {"ships", std::move(ships)}, {"base", std::move(base)}, {"res", std::move(cargo)},
            {"resCap", fleet.OreBefore}, {"fleetCommanderId", fleet.Commander.Type},
            {"fleetCommanderXPStart", fleet.Commander.Had}, {"fleetCommanderXPGain", fleet.Commander.Gain},
            {"scoreDelta", fleet.Medals}});
        // Only attackers get stars. If beaten raiders had stars, clients would report that the defender has lost.
        const bool areBeaten = fleet.Player < 1000 && battle.Winner() == 1;
        if (fleet.Side == 0 && !areBeaten) players.back()["stars"] = battle.Stars();
    }
    return WriteJson({{"v", REPORT_VERSION}, {"r", replay}, {"players", std::move(players)}});
}

}  // namespace qd::battle
