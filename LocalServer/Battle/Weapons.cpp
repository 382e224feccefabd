#include "LocalServer/Battle/Battle.h"

namespace qd::battle {

static float Distance2(const Vector2& a, const Vector2& b) { return glm::dot(a - b, a - b); }

// ---- Aiming ----

bool Battle::Reaches(const Ship& ship, const Weapon& weapon, const Vector2& place) {
    const Vector2 to = place - ship.Place;
    const float distance = glm::length(to);
    return distance >= weapon.Near && distance <= weapon.Far + ship.Radius
        && (distance < 0.001f || weapon.CanAimAt(ship.Heading, to / distance));
}

// The ship's own target if the weapon reaches it, else the nearest enemy within reach.
Ship* Battle::FindTarget(const Ship& ship, const Weapon& weapon) const {
    for (Ship* wanted : {ship.Primary, ship.Target})
        if (wanted && wanted->IsAlive && Reaches(ship, weapon, wanted->Place)) return wanted;
    Ship* best = nullptr;
    float least = (weapon.Far + ship.Radius) * (weapon.Far + ship.Radius);
    for (Ship* enemy : mLiving[1 - ship.Side]) {
        const float distance = Distance2(enemy->Place, ship.Place);
        if (distance <= least && Reaches(ship, weapon, enemy->Place)) {
            best = enemy;
            least = distance;
        }
    }
    return best;
}

// Light guns shoot at squadrons nearby before they shoot at ships.
Squadron* Battle::FindSquadronTarget(const Ship& ship, const Weapon& weapon) const {
    constexpr float PART_OF_RANGE = 0.6f;
    if (!weapon.IsLight) return nullptr;
    for (const auto& [owner, hangar] : mHangars) {
        Squadron& wing = hangar->Wing;
        if (owner->Side == ship.Side || !wing.IsOut() || wing.Now == Squadron::Way::HOME) continue;
        if (glm::length(wing.Place - ship.Place) < weapon.Far * PART_OF_RANGE) return &wing;
    }
    return nullptr;
}

// ---- Guns and beams ----

void Battle::UpdateWeapon(Ship& ship, Weapon& weapon) {
    using enum Weapon::Phase;
    constexpr float RECHECK_DELAY = 2 * STEP;
    switch (weapon.Now) {
        case IDLE:
            if (Time() > weapon.OnlyUntil) {
                weapon.At = NEVER;
                return;
            }
            weapon.TargetSquadron = FindSquadronTarget(ship, weapon);
            weapon.Target = weapon.TargetSquadron ? nullptr : FindTarget(ship, weapon);
            if (weapon.TargetSquadron || weapon.Target) {
                weapon.Now = WARMING_UP;
                weapon.At = Time() + weapon.WarmUp;
            } else weapon.At = Time() + RECHECK_DELAY;
            return;
        case WARMING_UP:
            if (weapon.TargetSquadron
                && !(weapon.TargetSquadron->IsOut() && Reaches(ship, weapon, weapon.TargetSquadron->Place)))
                weapon.TargetSquadron = nullptr;
            if (weapon.Target && !(weapon.Target->IsAlive && Reaches(ship, weapon, weapon.Target->Place)))
                weapon.Target = nullptr;
            if (!weapon.TargetSquadron && !weapon.Target) weapon.Target = FindTarget(ship, weapon);
            if (!weapon.TargetSquadron && !weapon.Target) {
                weapon.Now = IDLE;
                weapon.At = Time() + STEP;
                return;
            }
            weapon.Now = SHOOTING;
            weapon.Left = weapon.Shots;
            return Shoot(ship, weapon);
        case SHOOTING: return Shoot(ship, weapon);
        case COOLING_DOWN: weapon.Now = IDLE, weapon.At = Time();
    }
}

void Battle::Shoot(Ship& ship, Weapon& weapon) {
    const float pause = weapon.ShootingTime / static_cast<float>(weapon.Shots);
    while (weapon.Left > 0) {
        --weapon.Left;
        // If the target is lost, the rest of the burst goes to the next enemy in reach. Otherwise ships that shoot at
        // the same target would waste many shots.
        if (weapon.Target && !weapon.Target->IsAlive) weapon.Target = FindTarget(ship, weapon);
        if (weapon.TargetSquadron) FireAt(*weapon.TargetSquadron, ship, weapon);
        else if (!weapon.Target
            || (weapon.IsBeam && weapon.ShootingTime > 0 && !Reaches(ship, weapon, weapon.Target->Place)))
            weapon.Left = 0;
        else Fire(ship, weapon, *weapon.Target);
        if (pause > 0 && weapon.Left > 0) {
            weapon.At = Time() + pause;
            return;
        }
    }
    weapon.Now = Weapon::Phase::COOLING_DOWN;
    weapon.At = Time() + weapon.Cooldown + pause;
}

void Battle::FireAt(Squadron& target, Ship& ship, Weapon& weapon) {
    weapon.HasFired = true;
    if (!weapon.IsBeam && target.Health > 0) {
        const float flight = glm::length(target.Place - ship.Place) / weapon.Speed;
        Shots.push_back(
            {mNextShot++, Time(), Time() + flight, &ship, &weapon, nullptr, ship.Place, target.Place, target.Id});
    }
    target.Health -= weapon.Damage * weapon.AgainstSquadrons;
}

void Battle::Fire(Ship& ship, Weapon& weapon, Ship& target) {
    weapon.HasFired = true;
    ship.LastShot = Time();
    if (!weapon.IsBeam) {
        const float flight = glm::length(target.Place - ship.Place) / weapon.Speed;
        Shots.push_back({mNextShot++, Time(), Time() + flight, &ship, &weapon, &target, ship.Place,
            target.Place + target.Velocity * flight});
        return;
    }
    weapon.Hit = {&target};
    for (Ship* other : mLiving[target.Side]) {
        if (weapon.Hit.size() > weapon.Leaps) break;
        if (other != &target && glm::length(other->Place - target.Place) < weapon.LeapRange + other->Radius)
            weapon.Hit.push_back(other);
    }
    float damage = weapon.Damage;
    for (Ship* hit : weapon.Hit) {
        Hit(ship, weapon, *hit, damage);
        damage *= weapon.LeapPart;
    }
}

void Battle::ResolveShot(Shot& shot) {
    constexpr float DAMAGE_TO_OTHERS = 0.5f;
    if (!shot.Target) return;
    const Weapon& weapon = *shot.From;
    Ship& target = *shot.Target;
    if (weapon.Blast <= 0) {
        if (!target.IsAlive || Distance2(target.Place, shot.Goal) > target.Radius * target.Radius) return;
        shot.Hit = target.Id;
        return Hit(*shot.By, weapon, target, weapon.Damage);
    }
    for (Ship* other : Living(mLiving[1 - shot.By->Side])) {
        if (glm::length(other->Place - shot.Goal) - other->Radius >= weapon.Blast / 2) continue;
        if (!shot.Hit || other == &target) shot.Hit = other->Id;
        Hit(*shot.By, weapon, *other, weapon.Damage * (other == &target ? 1 : DAMAGE_TO_OTHERS));
    }
}

// ---- Squadrons ----

void Battle::UpdateHangar(Ship& ship, Weapon& weapon) {
    using enum Weapon::Phase;
    Squadron& wing = weapon.Wing;
    if (weapon.Now == IDLE) {
        weapon.Target = FindTarget(ship, weapon);
        if (weapon.Target) {
            weapon.Now = WARMING_UP;
            weapon.At = Time() + weapon.WarmUp;
        } else weapon.At = Time() + 2 * STEP;
    } else if (weapon.Now == WARMING_UP) {
        if (!wing.Id || wing.Health <= 0) wing.Id = mNextId++;
        wing.Now = Squadron::Way::OUT;
        wing.Place = ship.Place;
        wing.Target = weapon.Target;
        wing.Health = weapon.Craft;
        weapon.Now = SHOOTING;
        weapon.At = NEVER;
        weapon.HasFired = true;
    } else weapon.Now = IDLE, weapon.At = Time();
}

// A squadron flies to its target, circles it while it attacks, and flies back. With fewer craft left, it does less
// damage.
void Battle::UpdateSquadron(Ship& owner, Weapon& hangar) {
    using enum Squadron::Way;
    constexpr float NEW_ONE = 20, MIN_DAMAGE = 0.4f;
    Squadron& wing = hangar.Wing;
    const auto end = [&](float pause) {
        wing.Now = HANGAR;
        hangar.Now = Weapon::Phase::COOLING_DOWN;
        hangar.At = Time() + pause;
    };
    if (!owner.IsAlive) wing.Health = 0;
    if (wing.Health <= 0) return end(NEW_ONE);
    if (wing.Now != HOME && !wing.Target->IsAlive) {
        const auto& enemies = mLiving[1 - owner.Side];
        const auto nearest = std::ranges::min_element(
            enemies, {}, [&](const Ship* enemy) { return Distance2(enemy->Place, wing.Place); });
        if (owner.Target && owner.Target->IsAlive) wing.Target = owner.Target;
        else if (nearest != enemies.end()) wing.Target = *nearest;
        else wing.Now = HOME;
    }
    const Ship& goal = wing.Now == HOME ? owner : *wing.Target;
    const Vector2 way = goal.Place - wing.Place;
    const float distance = glm::length(way), reach = hangar.Speed * STEP;
    if (distance > goal.Radius + reach) {
        wing.Place += way / distance * reach;
        return;
    }
    if (wing.Now == HOME) return end(hangar.Cooldown);
    wing.Place = goal.Place;
    if (wing.Now == OUT) {
        wing.Now = ATTACK;
        wing.Until = Time() + hangar.ShootingTime;
        wing.Next = Time();
    }
    if (IsDue(wing.Next)) {
        Hit(owner, hangar, *wing.Target, hangar.Damage * (MIN_DAMAGE + (1 - MIN_DAMAGE) * wing.Health / hangar.Craft));
        wing.Next += hangar.ShootingTime / static_cast<float>(hangar.Shots);
    }
    if (IsDue(wing.Until)) wing.Now = HOME;
}

// ---- What a hit does ----

void Battle::Hit(Ship& by, const Weapon& weapon, Ship& target, float damage) {
    if (!target.IsAlive) return;
    for (const auto& [classes, more] : by.Bonuses)
        if (target.Classes & classes) damage *= 1 + more;
    if (Time() < target.BrittleUntil) damage *= 1 + target.Brittle;
    if (!Walls.empty() && IsBehindWall(by, target)) damage *= 0.5f;
    ApplyDamage(weapon.Kind, by, target, damage);
    if (!target.IsAlive) return;
    if (!target.IsBuilding()) {
        if (weapon.Slow > 0 && IsDue(target.SlowUntil)) {
            target.Slow = weapon.Slow;
            target.SlowUntil = Time() + weapon.SlowSeconds;
        }
        if (weapon.Brittle > 0) {
            target.Brittle = weapon.Brittle;
            target.BrittleUntil = Time() + weapon.BrittleSeconds;
        }
    }
    if (weapon.Burn > 0)
        target.Burn = weapon.Burn, target.BurnUntil = Time() + weapon.BurnSeconds, target.BurnKind = weapon.Kind,
        target.BurntBy = &by;
}

void Battle::ApplyDamage(size_t kind, Ship& by, Ship& target, float damage) {
    target.LastHit = Time();
    if (target.Shield > 0) {
        const float factor = target.ShieldFactor[kind];
        if (damage * factor <= target.Shield) {
            target.Shield -= damage * factor;
            return;
        }
        damage -= target.Shield / factor;
        target.Shield = 0;
    }
    damage *= target.HullFactor[kind];
    if (target.Stand && target.Stand->IsOn(Time())) damage *= 1 - target.Stand->Resistance[kind];
    damage = std::min(damage, target.Health);
    target.Health -= damage;
    by.DamageDone += damage;
    target.DamageTaken += damage;
    if (target.Stand && target.Stand->Until <= 0 && target.Health < target.Full * target.Stand->Below)
        target.Stand->Until = Time() + target.Stand->Seconds;
    if (target.Health > 0.5f) return;
    target.Health = 0;
    Remove(target);
}

}  // namespace qd::battle
