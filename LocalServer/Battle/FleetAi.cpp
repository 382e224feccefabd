#include "LocalServer/Battle/Battle.h"

namespace qd::battle {

static constexpr double BETWEEN_DECISIONS = 1;  // seconds

void FleetAi::Update(Battle& battle, size_t fleet) {
    // The random value is mostly near 0 or 1, so most fleets are led either badly or well.
    if (mTeamwork == ANY) mTeamwork = std::pow(std::sin(battle.mRandom.Unit() * std::numbers::pi_v<float> / 2), 2.f);
    if (battle.IsDue(mChoosesDistancesAt)) {
        mChoosesDistancesAt = battle.Time() + BETWEEN_DECISIONS;
        ChooseDistances(battle, fleet);
    }
    for (Ship* ship : battle.mLiving[battle.Fleets[fleet].Side])
        if (ship->Fleet == fleet && battle.IsDue(ship->DecidesAt)) {
            ship->DecidesAt = battle.Time() + BETWEEN_DECISIONS;
            Decide(battle, *ship);
        }
}

// Undamaged ships fly closer to the enemy than damaged ones, and so draw the enemy's fire. The better the fleet's
// teamwork, the greater is this difference. Ships that attack a base always have perfect teamwork, since the turrets
// could otherwise reach all of them at once.
void FleetAi::ChooseDistances(Battle& battle, size_t fleet) const {
    constexpr float AHEAD = 0.75f, AHEAD_OF_TURRETS = 0.9f, BEHIND = 0.7f, FARTHEST = 1.1f;
    const auto& living = battle.mLiving[battle.Fleets[fleet].Side];
    float best = 0;
    for (const Ship* ship : living) best = std::max(best, ship->Wholeness());
    for (Ship* ship : living) {
        if (ship->Fleet != fleet) continue;
        const bool isStorming = battle.HasBase() && ship->Ordered.Does == Order::What::ATTACK;
        const float ahead = isStorming ? AHEAD_OF_TURRETS : AHEAD, teamwork = isStorming ? 1 : mTeamwork;
        ship->WantedDistance = ship->Distance
            * (1 + teamwork * (std::min(ahead + BEHIND * (best - ship->Wholeness()), FARTHEST) - 1));
    }
}

void FleetAi::Decide(Battle& battle, Ship& ship) const {
    constexpr float TURNS_ROUND = 0.25f, KEEPS_TARGET = 0.5f;
    if (battle.mRandom.Unit() < TURNS_ROUND) ship.Turning = -ship.Turning;
    if (!battle.Fleets[ship.Fleet].IsAiOn) {
        ship.IsFleeing = false;
        return;
    }
    FoamOrFlee(battle, ship);
    if (ship.Ordered.Does != Order::What::NONE
        || (ship.Target && ship.Target->IsAlive && battle.mRandom.Unit() < KEEPS_TARGET))
        return;
    ChooseTarget(battle, ship);
}

void FleetAi::ChooseTarget(Battle& battle, Ship& ship) const {
    const auto& friends = battle.mLiving[ship.Side];
    const auto& enemies = battle.mLiving[1 - ship.Side];
    const auto distance2 = [&](const Ship* other) {
        return glm::dot(other->Place - ship.Place, other->Place - ship.Place);
    };
    const auto isChased = [&](const Ship* other) { return other != &ship && other->Target && other->Target->IsAlive; };
    const auto best = [&](const auto& ships, auto weigh) {
        ship.Target = nullptr;
        float least = std::numeric_limits<float>::max();
        for (Ship* other : ships)
            if (const float weight = weigh(other); weight < least) least = weight, ship.Target = other;
    };
    if (battle.mRandom.Unit() < mTeamwork) {
        Battle::Living chased;
        for (Ship* other : friends)
            if (isChased(other)) chased.push_back(other->Target);
        best(chased, [&](const Ship* enemy) { return enemy->Health + enemy->Shield + distance2(enemy) / 60; });
        if (ship.Target) return;
    }
    std::map<const Ship*, float> hunters;
    for (Ship* other : friends)
        if (isChased(other)) ++hunters[other->Target];
    constexpr float HARMLESS = 10;  // an enemy that can't shoot counts as if it were so many times farther away
    uint32_t liked = 0;
    for (const auto& [classes, more] : ship.Bonuses) liked |= classes;
    best(enemies, [&](const Ship* enemy) {
        const auto found = hunters.find(enemy);
        return distance2(enemy) * (enemy->Classes & liked ? 0.6f : 1) * (enemy->Dps > 0 ? 1 : HARMLESS)
            * (found == hunters.end() ? 1 : 1 + found->second);
    });
}

void FleetAi::FoamOrFlee(Battle& battle, Ship& ship) const {
    constexpr float FOAM_BELOW = 0.6f, FLEES_BELOW = 0.3f;
    if (ship.Foam && ship.Health < ship.Full * FOAM_BELOW)
        (void)battle.UseFoam(ship.Fleet, ship.Id, ship.Parts[ship.Foam->Part].Slot);
    if (battle.HasBase() && ship.Side == 1) return;  // ships that defend their own base don't flee
    if (ship.Parent || ship.Ordered.Does != Order::What::NONE || ship.Health >= ship.Full * FLEES_BELOW) return;
    const auto strength = [&](size_t side) {
        float sum = 0;
        for (const Ship* other : battle.mLiving[side])
            sum += std::sqrt((other->Health + other->Shield) * (other->Dps + 1));
        return sum;
    };
    if (strength(ship.Side) < 0.5f * strength(1 - ship.Side)) ship.IsFleeing = true;
}

}  // namespace qd::battle
