#include "LocalServer/FleetComparison.h"
#include "LocalServer/Battle/Battle.h"
#include "LocalServer/LocalServer.h"
#include "LocalServer/World/Definitions.h"
#include "Platform/Base/Json.h"
#include <numeric>

namespace qd::server {

struct ComparedSide {
    const char* Id;
    // For each battle, the remaining health in percent and the damage that the side has taken.
    std::vector<float> Health = {}, Damage = {};

    static float Mean(const std::vector<float>& values) {
        return std::accumulate(values.begin(), values.end(), 0.f) / static_cast<float>(values.size());
    }

    Json Summary() const {
        const float mean = Mean(Health);
        float sum = 0;
        for (const float value : Health) sum += (value - mean) * (value - mean);
        const auto [least, most] = std::ranges::minmax(Damage);
        const float deviation = Health.size() > 1 ? std::sqrt(sum / static_cast<float>(Health.size() - 1)) : 0;
        return {{"id", Id}, {"averageHealth", mean}, {"stdDeviation", deviation}, {"minDamageReceived", least},
            {"maxDamageReceived", most}};
    }
};

std::string FleetComparison::Run(std::string& problem) const {
    const LocalServer::Settings files;
    battle::BattleDefinitions battleDefinitions;
    Definitions definitions;
    if (!battleDefinitions.Load(files.Definitions, problem)
        || !definitions.Load(files.Definitions, files.World, problem))
        return {};
    const auto shipsOf = [&](const std::string& fleet) {
        return definitions.Find(fleet) ? battleDefinitions.ShipsOf(fleet) : battle::ReadShips(fleet);
    };
    const std::vector<battle::Design> own = shipsOf(Own), enemy = shipsOf(Enemy);
    const auto isFleet = [&](const std::vector<battle::Design>& ships) {
        return !ships.empty()
            && std::ranges::all_of(ships, [&](const battle::Design& ship) { return definitions.Find(ship.Hull); });
    };
    if (Count < 1 || !isFleet(own) || !isFleet(enemy)) {
        problem = "one of the fleets has no ships that are known";
        return std::string();
    }

    // The IDs of the two players. The client that shows the results hasn't signed in, so its player has the ID 1000. It
    // shows the first side as its own.
    ComparedSide sides[] = {{"1000"}, {"1"}};
    std::vector<float> times;
    Json battles = Json::array();
    double repairs = 0;
    for (int seed = 0; seed < Count; ++seed) {
        battle::Battle battle(battleDefinitions, static_cast<uint64_t>(seed));
        battle.Join({.Player = 1000}, own);
        battle.Join({.Player = 1, .Side = 1}, enemy);
        while (!battle.HasEnded()) battle.Step();
        float taken[2] = {};
        for (const auto& ship : battle.Ships) {
            taken[ship->Side] += ship->DamageTaken;
            const ItemType* type = definitions.Find(ship->Type);
            if (type && ship->Side == 0 && !ship->Parent)
                repairs += type->RepairSeconds * (1 - double(ship->Health / ship->Full)) / Count;
        }
        Json players = Json::array();
        for (size_t i = 0; i < std::size(sides); ++i) {
            sides[i].Health.push_back(100 * battle.WholenessOf(i));
            sides[i].Damage.push_back(taken[i]);
            players.push_back({{"id", sides[i].Id}, {"health", sides[i].Health.back()}, {"damageReceived", taken[i]}});
        }
        times.push_back(static_cast<float>(battle.Time() * 1000));
        battles.push_back({{"time", times.back()}, {"players", std::move(players)}});
    }
    const auto [least, most] = std::ranges::minmax(times);
    const ItemType* target = definitions.Find(Enemy);
    return WriteJson(
        {{"PlayerFleetId", Own}, {"EnemyFleetTemplate", Enemy}, {"TargetLevel", target ? target->Level : 0},
            {"RepairTime", std::lround(repairs)}, {"summary", {sides[0].Summary(), sides[1].Summary()}},
            {"times", {{"averageTime", ComparedSide::Mean(times)}, {"minTime", least}, {"maxTime", most}}},
            {"battles", std::move(battles)}});
}

}  // namespace qd::server
