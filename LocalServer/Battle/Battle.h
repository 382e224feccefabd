#pragma once
#include "LocalServer/Battle/BattleDefinitions.h"
#include "LocalServer/Battle/FleetAi.h"
#include "Platform/Base/Random.h"

namespace qd::battle {

// One side's participant in a battle: a player or a computer, with ships, buildings or both.
struct Fleet {
    int Player = 0;  // below 1000: the computer leads this fleet
    size_t Side = 0;
    std::string Name = {}, Template = {};  // only for fleets of the computer
    int Level = 1, Faction = 0;            // 0: unknown
    // WEDGE: the first ship is in front; COLUMN: two ships side by side in each row
    enum class Formation { LINE, WEDGE, COLUMN };
    Formation Flies = Formation::LINE;
    bool IsAiOn = true;         // the computer leads all ships that have no order
    bool LaunchesCraft = true;  // whether ships with a drone bay launch their drones
    FleetAi Ai{};
    double ComesAt = 0;  // the time at which the fleet joins, in seconds since the battle began
    struct Load {
        std::string Type;
        int Held = 0, Change = 0;
    };
    std::vector<Load> Cargo = {};  // what the fleet has won or lost, for the report
    int Room = 0;                  // how much the plundered mines held; 0: none were plundered
    struct CommanderProgress {
        std::string Type;
        int Had = 0, Gain = 0;  // total experience before the battle, and what the battle has added
    };
    CommanderProgress Commander = {};  // what the fleet's commander has learned, for the report
    int Medals = 0;                    // medals that the player has won or lost, for the report
};

// A shot flies to the place where its target will be if the target keeps its course. It misses a target that has left
// that place in time.
struct Shot {
    int Id = 0;
    double Begins = 0, Arrives = 0;
    Ship* By = nullptr;
    const Weapon* From = nullptr;
    Ship* Target = nullptr;  // null: the target was a squadron, which was hit when the shot was fired
    Vector2 Start, Goal;
    int Hit = 0;  // the ID of the ship that it has hit; 0: none yet
};

// Computes a battle step by step, without a clock, threads or sockets. The same ships, orders and seed always give the
// same battle. Its middle is (0, 0). Lengths have the unit of the definitions, in which a cell of a base is 100 long.
class Battle {
public:
    static constexpr double SECONDS_A_STEP = 0.2;
    // As a float, this is slightly more than 0.2, so whatever waits for one step ends one step later.
    static constexpr float STEP = SECONDS_A_STEP;
    static constexpr double SECONDS = 180;
    explicit Battle(const BattleDefinitions& battleDefinitions, uint64_t seed)
        : mBattleDefinitions(battleDefinitions), mRandom(seed) {}

    // Adds a fleet. Its ships form a line on their side. Buildings get the places in their designs; a base is always on
    // side 1. A fleet with `ComesAt` appears at that time.
    size_t Join(Fleet fleet, const std::vector<Design>& designs);
    void Reinforce(size_t fleet, const std::vector<Design>& designs);  // adds ships to a fleet at once
    // Gives an order to a ship of this fleet. Returns the reason if the order can't be carried out; nothing has changed
    // then.
    const char* Give(size_t fleet, int ship, const Order& order, int target = 0);
    // Aims all guns at the target that can reach it. 0: the guns choose their own targets.
    const char* Aim(size_t fleet, int ship, int target);
    const char* UseFoam(size_t fleet, int ship, std::string_view slot);
    void Step();              // after the battle's end, nothing shoots or moves any more
    void Remove(Ship& ship);  // for a ship that is lost or has left

    double HoldsUntil = 0;  // nothing moves until this time, while a lesson explains the battle
    double Time() const { return mTime; }
    const BattleDefinitions& Known() const { return mBattleDefinitions; }
    bool HasEnded() const { return mHasEnded; }
    bool HasBase() const { return mHasBase; }
    // Radius of the battle's circle; ships that leave the circle have escaped.
    float Radius() const { return mRadius; }
    int Winner() const;  // the winning side; -1: none
    // 0: lost, 1: won, 2: neither
    int OutcomeFor(size_t side) const { return Winner() < 0 ? 2 : Winner() == static_cast<int>(side); }
    // The share of health that is left to all ships and buildings of a side, from 0 to 1.
    float WholenessOf(size_t side) const;
    std::vector<int> Stars() const;  // the stars that the attackers have earned

    // ---- For who tells of it ----

    std::vector<qd::battle::Fleet> Fleets;
    std::vector<std::unique_ptr<Ship>> Ships;  // by index; lost ships stay in this list
    std::vector<Shot> Shots;                   // shots that are still flying
    std::vector<Shot> Landed;                  // shots that have landed in this step
    Ship* Find(int id) const;
    // A wall connects two buildings until one of them is destroyed. Shots that cross it do half the damage.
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
    Living Build(size_t fleet, const std::vector<Design>& designs);  // returns the ships that can fly
    void LineUp(Living& ships, const Fleet& fleet);
    Ship* Own(size_t fleet, int ship) const;

    // Movement
    struct Course {
        Vector2 Way, Face;
    };  // the length of `Way` is 1 at most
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

    // Weapons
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
    void Hurt(size_t kind, Ship& by, Ship& target, float damage);

    bool IsDue(double time) const { return mTime >= time; }
    bool IsDisarmed() const;  // whether the base has no working guns
    bool HasGotAway() const;
    void LookForEnd();
    void StandStill();

    const BattleDefinitions& mBattleDefinitions;
    Random mRandom;
    // The sum of all steps, with its rounding errors. Because of these, guns sometimes wait one step longer. The
    // strength of guns is balanced with that, so the errors must stay.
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
