#pragma once
#include "Platform/Math/Vector.h"
#include <array>
#include <limits>
#include <optional>

namespace qd::battle {

struct Ship;

// Kinds of damage are numbered as `damage.matrix` lists them.
inline constexpr size_t MAX_KINDS = 8;
using ByKind = std::array<float, MAX_KINDS>;

inline constexpr double NEVER = std::numeric_limits<double>::max();
// Turns a vector by the angle at which `to` stands: (1, 0) becomes `to`.
inline Vector2 Turned(const Vector2& vector, const Vector2& to) {
    return {vector.x * to.x - vector.y * to.y, vector.x * to.y + vector.y * to.x};
}
inline Vector2 Turned(const Vector2& vector, float angle) {
    return Turned(vector, Vector2(std::cos(angle), std::sin(angle)));
}

// What a hangar sends out. It keeps its id until it is shot down. The next one has a new id, so that clients show
// another squadron.
struct Squadron {
    enum class Way { HANGAR, OUT, ATTACK, HOME };
    int Id = 0;
    Way Now = Way::HANGAR;
    Vector2 Place;
    Ship* Target = nullptr;
    float Health = 0;
    double Until = 0, Next = 0;  // it attacks until then, and hits the next time then
    bool IsOut() const { return Now != Way::HANGAR && Health > 0; }
};

struct Weapon {
    enum class Phase { IDLE, WARMING_UP, SHOOTING, COOLING_DOWN };
    struct Arc {
        Vector2 Middle;
        float Least = 0;
    };  // its direction, (1, 0) is ahead; the cosine of half its angle
    // What it is
    size_t Part = 0;  // of its ship
    size_t Kind = 0;
    float Damage = 0, Near = 0, Far = 0, Speed = 500, Blast = 0;
    int Shots = 1;
    float Before = 0, Burst = 0, After = 0;  // warming up, shooting, cooling down
    float AgainstSquadrons = 1;
    std::vector<Arc> Arcs;  // none: it turns all around
    size_t Leaps = 0;       // a beam goes on from its target to so many more ships
    float LeapRange = 0, LeapPart = 0;
    float Slow = 0, SlowSeconds = 0, Brittle = 0, BrittleSeconds = 0, Burn = 0, BurnSeconds = 0;
    double OnlyUntil = NEVER;
    float Craft = 0;  // the health of its squadron
    int BeamId = 0;
    bool IsBeam = false, IsHangar = false, IsLight = false;
    float Dps() const;
    bool Bears(const Vector2& heading, const Vector2& direction) const;
    // What it does
    Phase Now = Phase::IDLE;
    double At = 0;  // when its next phase begins
    int Left = 0;
    bool HasFired = false;  // in this step
    Ship* Target = nullptr;
    Squadron* TargetSquadron = nullptr;
    std::vector<Ship*> Hit;  // by the beam, in its last shot
    Squadron Wing;
};

struct Order {
    enum class What { NONE, MOVE, TURN, ATTACK };
    What Does = What::NONE;
    Vector2 To{};
    bool KeepsHeading = false, HasHeading = false;  // on its way; at its end
    Vector2 Heading{};
    float Speed = 0;  // at most; 0: as fast as it can
    double ArrivedAt = 0;
};

// Foam: gives back a part of the health a few times.
struct Ability {
    size_t Part = 0;
    int Charges = 0;
    float Pause = 0;
    double ReadyAt = 0, UntilEnd = 0;
};
// Makes a ship faster and tougher for some seconds, once, when it is nearly lost.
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

// A ship, or a building: that has no speed.
struct Ship {
    struct Part {
        std::string Type, Slot, Trigger = {};
    };  // `Trigger`: what switches it on; empty: it always works
    struct Site {
        int X = 0, Y = 0;
        bool IsTurned = false, HasPower = true;
    };  // of a building, in cells
    // What it is
    int Id = 0, Owned = 0;  // in this battle; in its owner's base
    size_t Side = 0, Fleet = 0;
    std::string Type;
    Site Stands;
    std::vector<Part> Parts;
    std::vector<Weapon> Weapons;
    uint32_t Classes = 0;
    std::vector<std::pair<uint32_t, float>> Bonuses;  // more damage against ships of these classes
    float Full = 0, ShieldFull = 0, Recharge = 0, RechargeDelay = 0;
    float Radius = 0, Speed = 0, Acceleration = 0, TurnSpeed = 0;
    ByKind HullFactor{}, ShieldFactor{};
    // Distance: where most of its guns reach. Flank: the angle to its enemy at which most of them bear.
    float Dps = 0, Distance = 0, Flank = 0;
    std::optional<Ability> Foam;
    std::optional<LastStand> Stand;
    std::optional<DroneBay> Bay;
    Ship* Parent = nullptr;  // of a drone
    bool IsBridge = false;
    // A building holds walls with others that stand in line, at most so many cells away.
    int WallReach = 0;
    bool IsBuilding() const { return Speed <= 0; }

    // How it fares
    bool IsAlive = true, HasEscaped = false, IsFleeing = false;
    float Health = 0, Shield = 0;
    double LastHit = -NEVER, LastShot = 0;
    Vector2 Place, Heading{1, 0}, Velocity;
    double SlowUntil = 0, BrittleUntil = 0, BurnUntil = 0;
    float Slow = 0, Brittle = 0, Burn = 0;
    size_t BurnKind = 0;
    Ship* BurntBy = nullptr;
    float DamageDone = 0, DamageTaken = 0;

    // What it wants
    Order Ordered;
    Ship* Target = nullptr;
    Ship* Primary = nullptr;  // for all guns that reach it
    double DecidesAt = 0;
    float WantedDistance = 0;  // to its target, as `FleetAi` has chosen it
    float Turning = 1;         // which way round it flies about its target: 1 or -1
    int Group = -1;
    float Wholeness() const { return (Health + Shield) / (Full + ShieldFull); }
};

}  // namespace qd::battle
