#pragma once
#include "LocalServer/Battle/BattleDefinitions.h"
#include "LocalServer/Battle/FleetAi.h"
#include "Platform/Base/Random.h"

namespace qd::battle {

// The ships and buildings with which a player or the computer takes part in a battle.
struct Fleet {
    int Player = 0;  // below 1000: the computer leads this fleet
    size_t Side = 0;
    std::string Name = {}, Template = {};  // only for fleets that the computer leads
    int Level = 1, Faction = 0;            // 0: unknown
    // WEDGE: the first ship is in front; COLUMN: two ships side by side in each row
    enum class Formation { LINE, WEDGE, COLUMN };
    Formation Flies = Formation::LINE;
    bool IsAiOn = true;  // the computer leads all ships without an order
    bool LaunchesCraft = true;
    FleetAi Ai{};
    double ComesAt = 0;  // the time at which the fleet joins, in seconds since the battle began
    struct Load {
        std::string Type;
        int Held = 0, Change = 0;
    };
    std::vector<Load> Cargo = {};  // what the fleet has won or lost, for the report
    int OreBefore = 0;             // what the plundered mines contained before the raid, for the report
    struct CommanderProgress {
        std::string Type;
        int Had = 0, Gain = 0;  // total experience before the battle, and what the battle has brought
    };
    CommanderProgress Commander = {};
    int Medals = 0;  // medals won, or lost if below 0; for the report
};

// A shot flies to the place where its target will be if the target keeps its course. It misses a target that has left
// that place in time.
struct Shot {
    int Id = 0;
    double Begins = 0, Arrives = 0;
    Ship* By = nullptr;
    const Weapon* From = nullptr;
    Ship* Target = nullptr;  // null: the shot was fired at a squadron, which was hit at once
    Vector2 Start, Goal;
    int Hit = 0;  // the ID of the ship that the shot has hit; 0: none yet
};

// Computes a battle step by step, without a clock, threads or sockets. The same ships, orders and seed always give the
// same battle. Places are relative to the middle of the battle. Lengths have the unit of the definitions: a cell of a
// base is 100 long.
class Battle {
public:
    static constexpr double SECONDS_A_STEP = 0.2;
    // As a float, this is slightly more than `SECONDS_A_STEP`, so a weapon that waits for `STEP` seconds is only ready
    // at the second step.
    static constexpr float STEP = SECONDS_A_STEP;
    static constexpr double SECONDS = 180;
    explicit Battle(const BattleDefinitions& battleDefinitions, uint64_t seed)
        : mBattleDefinitions(battleDefinitions), mRandom(seed) {}

    // Adds a fleet, whose ships form up on their side. Buildings get the places in their designs; a base is always on
    // side 1. A fleet with `ComesAt` appears at that time.
    size_t Join(Fleet fleet, const std::vector<Design>& designs);
    void Reinforce(size_t fleet, const std::vector<Design>& designs);
    // Returns null, or the reason why the ship can't carry out the order.
    const char* GiveOrder(size_t fleet, int ship, const Order& order, int target = 0);
    // Makes all guns that can reach the target shoot at it. 0: the guns choose their own targets.
    const char* Aim(size_t fleet, int ship, int target);
    const char* UseFoam(size_t fleet, int ship, std::string_view slot);
    void Step();              // after the battle's end, nothing shoots or moves any more
    void Remove(Ship& ship);  // for a ship that is lost or has left

    double HoldsUntil = 0;  // nothing moves before this time, since the player reads a lesson
    double Time() const { return mTime; }
    const BattleDefinitions& Known() const { return mBattleDefinitions; }
    bool HasEnded() const { return mHasEnded; }
    bool HasBase() const { return mHasBase; }
    // Radius of the battle's circle; ships that leave the circle have escaped.
    float Radius() const { return mRadius; }
    int Winner() const;  // the winning side; -1: neither side has won
    // 0: lost, 1: won, 2: neither
    int OutcomeFor(size_t side) const { return Winner() < 0 ? 2 : Winner() == static_cast<int>(side); }
    // The remaining health of all ships and buildings of a side, as a share of their full health.
    float WholenessOf(size_t side) const;
    std::vector<int> Stars() const;

    // ---- For who tells of it ----

    std::vector<qd::battle::Fleet> Fleets;
    std::vector<std::unique_ptr<Ship>> Ships;  // lost ships stay in this list, so indices stay valid
    std::vector<Shot> Shots;
    std::vector<Shot> Landed;
    Ship* Find(int id) const;
    // Connects two buildings until one of them is destroyed. Shots that cross it do half the damage.
    struct Wall {
        const Ship *From, *To;
        bool IsUp() const { return From->IsAlive && To->IsAlive; }
    };
    std::vector<Wall> Walls;

private:
    friend class FleetAi;
    using Living = std::vector<Ship*>;

    void Add(std::unique_ptr<Ship> ship, size_t fleet);
    void BuildWalls(size_t fleet);
    bool IsBehindWall(const Ship& by, const Ship& target) const;
    void Enter(size_t fleet);
    Living Build(size_t fleet, const std::vector<Design>& designs);  // returns the ships, without the buildings
    void LineUp(Living& ships, const Fleet& fleet);
    Ship* FindShipOf(size_t fleet, int ship) const;

    // Where a ship flies, and where it points. The length of `Way` is the share of the ship's full speed.
    struct Course {
        Vector2 Way, Face;
    };
    Course Plot(Ship& ship);
    Course PlotOrder(Ship& ship) const;
    bool IsFreeAgain(const Ship& ship) const;
    bool IsCalledBack(const Ship& ship) const;
    bool IsOutOfFight(const Ship& ship) const;
    Vector2 PushFromOthers(const Ship& ship) const;
    static Vector2 BroadsideTo(const Ship& ship);
    void Move(Ship& ship);
    void Recover(Ship& ship);
    void SeparateOverlappingShips();
    void Launch(Ship& ship);

    void UpdateWeapon(Ship& ship, Weapon& weapon);
    void UpdateHangar(Ship& ship, Weapon& weapon);
    void Shoot(Ship& ship, Weapon& weapon);
    void Fire(Ship& ship, Weapon& weapon, Ship& target);
    void FireAt(Squadron& target, Ship& ship, Weapon& weapon);
    void UpdateSquadron(Ship& owner, Weapon& hangar);
    void ResolveShot(Shot& shot);
    Ship* FindTarget(const Ship& ship, const Weapon& weapon) const;
    Squadron* FindSquadronTarget(const Ship& ship, const Weapon& weapon) const;
    static bool Reaches(const Ship& ship, const Weapon& weapon, const Vector2& place);
    void Hit(Ship& by, const Weapon& weapon, Ship& target, float damage);
    void ApplyDamage(size_t kind, Ship& by, Ship& target, float damage);

    bool IsDue(double time) const { return mTime >= time; }
    bool IsDisarmed() const;  // the base has no working guns
    bool HasGotAway() const;
    void LookForEnd();
    void StopShipsAndWeapons();

    const BattleDefinitions& mBattleDefinitions;
    Random mRandom;
    // Seconds since the battle began. This sum of all steps has small rounding errors. Don't correct them, since the
    // strength of the guns was chosen with them.
    double mTime = 0;
    double mDisarmedAt = 0;  // the last time at which the base could shoot
    int mNextId = 1, mNextBeam = 1, mNextShot = 1;
    std::array<Living, 2> mLiving;  // for each side, the ships within the circle
    Living mActing;
    std::vector<std::pair<Ship*, Weapon*>> mHangars;
    float mRadius = 1500;
    bool mHasBase = false, mHasEnded = false;
};

}  // namespace qd::battle
