#pragma once
#include "Platform/Math/Vector.h"
#include <array>
#include <limits>
#include <optional>

namespace qd::battle {

struct Ship;

// Kinds of damage are numbered by their order in `damage.matrix`, a table in the definitions.
inline constexpr size_t MAX_KINDS = 8;
using ByKind = std::array<float, MAX_KINDS>;

inline constexpr double NEVER = std::numeric_limits<double>::max();
// Turns a vector by the angle between (1, 0) and `to`.
inline Vector2 Turned(const Vector2& vector, const Vector2& to) {
    return {vector.x * to.x - vector.y * to.y, vector.x * to.y + vector.y * to.x};
}
inline Vector2 Turned(const Vector2& vector, float angle) {
    return Turned(vector, Vector2(std::cos(angle), std::sin(angle)));
}

// A group of small craft that a hangar launches. After its loss, the next squadron gets a new ID, so clients show it as
// another one.
struct Squadron {
    enum class Way { HANGAR, OUT, ATTACK, HOME };
    int Id = 0;
    Way Now = Way::HANGAR;
    Vector2 Place;
    Ship* Target = nullptr;
    float Health = 0;
    double Until = 0, Next = 0;  // when its attack ends, and when it does damage next
    bool IsOut() const { return Now != Way::HANGAR && Health > 0; }
};

struct Weapon {
    enum class Phase { IDLE, WARMING_UP, SHOOTING, COOLING_DOWN };
    struct Arc {
        Vector2 Middle;   // a direction; (1, 0) is forwards
        float Least = 0;  // the cosine of the angle between the middle and the edges
    };
    // Values that don't change in a battle
    size_t Part = 0;  // index of the weapon in the ship's `Parts`
    size_t Kind = 0;
    float Damage = 0, Near = 0, Far = 0, Speed = 500, Blast = 0;
    int Shots = 1;
    float WarmUp = 0, ShootingTime = 0, Cooldown = 0;
    float AgainstSquadrons = 1;
    std::vector<Arc> Arcs;  // empty: the weapon can turn in all directions
    size_t Leaps = 0;       // how many more ships a beam hits after the first one
    float LeapRange = 0, LeapPart = 0;
    float Slow = 0, SlowSeconds = 0, Brittle = 0, BrittleSeconds = 0, Burn = 0, BurnSeconds = 0;
    double OnlyUntil = NEVER;
    float Craft = 0;  // the health of the squadron that this weapon launches
    int BeamId = 0;
    bool IsBeam = false, IsHangar = false, IsLight = false;
    float Dps() const;
    bool CanAimAt(const Vector2& heading, const Vector2& direction) const;
    // Values that change in a battle
    Phase Now = Phase::IDLE;
    double At = 0;  // when the next phase begins
    int Left = 0;
    bool HasFired = false;  // in this step
    Ship* Target = nullptr;
    Squadron* TargetSquadron = nullptr;
    std::vector<Ship*> Hit;  // the ships that the last beam has hit
    Squadron Wing;
};

struct Order {
    enum class What { NONE, MOVE, TURN, ATTACK };
    What Does = What::NONE;
    Vector2 To{};
    // `KeepsHeading`: the ship doesn't turn on the way. `HasHeading`: it turns to `Heading` when it has arrived.
    bool KeepsHeading = false, HasHeading = false;
    Vector2 Heading{};
    float Speed = 0;  // the highest speed; 0: as fast as the ship can fly
    double ArrivedAt = 0;
};

// Repair foam restores a part of a ship's health. A ship can use it a few times.
struct Ability {
    size_t Part = 0;
    int Charges = 0;
    float Pause = 0;
    double ReadyAt = 0, UntilEnd = 0;
};
// When a ship has little health left, it becomes faster and tougher for some seconds. This happens once in a battle.
struct LastStand {
    size_t Part = 0;
    float Below = 0, Seconds = 0, Faster = 0;
    ByKind Resistance{};
    double Until = 0;
    bool IsOn(double time) const { return time < Until; }
};
struct DroneBay {
    size_t Part = 0;
    std::string Makes;
    double At = 0;
    float Pause = 0, Warming = 0;
    int AtOnce = 0, Most = 0;
};

// A ship or a building. Buildings have the speed 0.
struct Ship {
    // `Trigger`: the condition under which the part works. Empty: the part always works.
    struct Part {
        std::string Type, Slot, Trigger = {};
    };
    // Where a building stands in its base. `X` and `Y` are counted in cells.
    struct BuildingPlace {
        int X = 0, Y = 0;
        bool IsTurned = false, HasPower = true;
    };
    // Values that don't change in a battle
    int Id = 0, Owned = 0;  // the ID in this battle, and the ID in its owner's base
    size_t Side = 0, Fleet = 0;
    std::string Type;
    BuildingPlace GridPlace;
    std::vector<Part> Parts;
    std::vector<Weapon> Weapons;
    uint32_t Classes = 0;
    // Classes of ships to which this ship does more damage, and how much more: 0.1 means 10%.
    std::vector<std::pair<uint32_t, float>> Bonuses;
    float Full = 0, ShieldFull = 0, Recharge = 0, RechargeDelay = 0;
    float Radius = 0, Speed = 0, Acceleration = 0, TurnSpeed = 0;
    ByKind HullFactor{}, ShieldFactor{};
    // Most of the ship's guns reach as far as `Distance`, and can fire if the angle to the enemy is `Flank`.
    float Dps = 0, Distance = 0, Flank = 0;
    std::optional<Ability> Foam;
    std::optional<LastStand> Stand;
    std::optional<DroneBay> Bay;
    Ship* Parent = nullptr;  // the ship that has launched this drone
    bool IsBridge = false;
    // The most cells that a wall from this building can span. 0: the building holds no walls.
    int WallReach = 0;
    bool IsBuilding() const { return Speed <= 0; }

    // Values that change in a battle
    bool IsAlive = true, HasEscaped = false, IsFleeing = false;
    float Health = 0, Shield = 0;
    double LastHit = -NEVER, LastShot = 0;
    Vector2 Place, Heading{1, 0}, Velocity;
    double SlowUntil = 0, BrittleUntil = 0, BurnUntil = 0;
    float Slow = 0, Brittle = 0, Burn = 0;
    size_t BurnKind = 0;
    Ship* BurntBy = nullptr;
    float DamageDone = 0, DamageTaken = 0;

    Order Ordered;
    Ship* Target = nullptr;
    Ship* Primary = nullptr;  // the target that the player has chosen for all guns
    double DecidesAt = 0;
    float WantedDistance = 0;  // the distance to the target, chosen by `FleetAi`
    float Turning = 1;         // the direction in which the ship circles its target: 1 or -1
    int Group = -1;
    float Wholeness() const { return (Health + Shield) / (Full + ShieldFull); }
};

}  // namespace qd::battle
