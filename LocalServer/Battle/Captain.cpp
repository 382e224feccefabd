#include "LocalServer/Battle/Battle.h"

namespace qd::battle {

static constexpr double THINKS = 1;  // seconds between two thoughts

void Captain::Lead(Battle& battle, size_t fleet) {
    // Captains are more often good or bad than middling.
    if (mJoins == ANY) mJoins = std::pow(std::sin(battle.mRandom.Unit() * std::numbers::pi_v<float> / 2), 2.f);
    if (battle.IsDue(mPlacesAt)) {
        mPlacesAt = battle.Time() + THINKS;
        Place(battle, fleet);
    }
    for (Ship* ship : battle.mLiving[battle.Fleets[fleet].Side])
        if (ship->Fleet == fleet && battle.IsDue(ship->ThinksAt)) {
            ship->ThinksAt = battle.Time() + THINKS;
            Think(battle, *ship);
        }
}

// Healthy ships go ahead and are shot at, damaged ones step back as far as their guns reach: good captains see to that.
// Ships that are told to attack one building end up side by side, in reach of all turrets: there every captain does,
// but lets nobody go as far ahead.
void Captain::Place(Battle& battle, size_t fleet) const {
    constexpr float AHEAD = 0.75f, AHEAD_OF_TURRETS = 0.9f, BEHIND = 0.7f, FARTHEST = 1.1f;
    const auto& living = battle.mLiving[battle.Fleets[fleet].Side];
    float best = 0;
    for (const Ship* ship : living) best = std::max(best, ship->Wholeness());
    for (Ship* ship : living) {
        if (ship->Fleet != fleet) continue;
        const bool isStorming = battle.HasBase() && ship->Ordered.Does == Order::What::ATTACK;
        const float ahead = isStorming ? AHEAD_OF_TURRETS : AHEAD, joins = isStorming ? 1 : mJoins;
        ship->Keeps = ship->Distance
            * (1 + joins * (std::min(ahead + BEHIND * (best - ship->Wholeness()), FARTHEST) - 1));
    }
}

void Captain::Think(Battle& battle, Ship& ship) const {
    constexpr float TURNS_ROUND = 0.25f, KEEPS_TARGET = 0.5f;
    if (battle.mRandom.Unit() < TURNS_ROUND) ship.Circles = -ship.Circles;
    if (!battle.Fleets[ship.Fleet].IsSteered) {
        ship.IsFleeing = false;  // the player has taken over
        return;
    }
    Care(battle, ship);
    if (ship.Ordered.Does != Order::What::NONE
        || (ship.Target && ship.Target->IsAlive && battle.mRandom.Unit() < KEEPS_TARGET))
        return;
    ChooseTarget(battle, ship);
}

void Captain::ChooseTarget(Battle& battle, Ship& ship) const {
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
    if (battle.mRandom.Unit() < mJoins) {
        Battle::Living chased;
        for (Ship* other : friends)
            if (isChased(other)) chased.push_back(other->Target);
        best(chased, [&](const Ship* enemy) { return enemy->Health + enemy->Shield + distance2(enemy) / 60; });
        if (ship.Target) return;
    }
    std::map<const Ship*, float> hunters;
    for (Ship* other : friends)
        if (isChased(other)) ++hunters[other->Target];
    constexpr float HARMLESS = 10;  // enemies that can't shoot count as three times as far away
    uint32_t liked = 0;
    for (const auto& [classes, more] : ship.Bonuses) liked |= classes;
    best(enemies, [&](const Ship* enemy) {
        const auto found = hunters.find(enemy);
        return distance2(enemy) * (enemy->Classes & liked ? 0.6f : 1) * (enemy->Dps > 0 ? 1 : HARMLESS)
            * (found == hunters.end() ? 1 : 1 + found->second);
    });
}

void Captain::Care(Battle& battle, Ship& ship) const {
    constexpr float FOAM_BELOW = 0.6f, FLEES_BELOW = 0.3f;
    if (ship.Foam && ship.Health < ship.Full * FOAM_BELOW)
        (void)battle.UseFoam(ship.Fleet, ship.Id, ship.Parts[ship.Foam->Part].Slot);
    if (battle.HasBase() && ship.Side == 1) return;  // it defends its home
    if (ship.Parent || ship.Health >= ship.Full * FLEES_BELOW) return;
    const auto strength = [&](size_t side) {
        float sum = 0;
        for (const Ship* other : battle.mLiving[side])
            sum += std::sqrt((other->Health + other->Shield) * (other->Dps + 1));
        return sum;
    };
    if (strength(ship.Side) < 0.5f * strength(1 - ship.Side)) ship.IsFleeing = true;
}

}  // namespace qd::battle
