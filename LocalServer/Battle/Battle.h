#pragma once
#include "LocalServer/Battle/BattleDefinitions.h"
#include "LocalServer/Battle/FleetAi.h"
#include "Platform/Base/Random.h"

namespace qd::battle {

// One who takes part: a player or a computer, with ships, buildings or both.
struct Fleet {
    int Player = 0;  // below 1000: a computer
    size_t Side = 0;
    std::string Name = {}, Template = {};          // of a computer's fleet
    int Level = 1, Faction = 0;                    // 0: unknown
    enum class Formation { LINE, WEDGE, COLUMN };  // WEDGE: the first ship ahead; COLUMN: two by two
    Formation Flies = Formation::LINE;
    bool IsAiOn = true;         // the computer leads all ships without an order
    bool LaunchesCraft = true;  // ships with a drone bay use it
    FleetAi Ai{};
    double ComesAt = 0;  // seconds since the battle has begun
    struct Load {
        std::string Type;
        int Held = 0, Change = 0;
    };
    std::vector<Load> Cargo = {};  // what it has won or lost, for the report
    int Room = 0;                  // how much the plundered mines held; 0: none were plundered
    struct CommanderProgress {
        std::string Type;
        int Had = 0, Gain = 0;  // experience, in all
    };
    CommanderProgress Commander = {};  // what its commander has learned, for the report
    int Medals = 0;                    // that its player has won or lost, for the report
};

// Flies to where its target will be if that goes on like now. Whoever has left the place in time is missed.
struct Shot {
    int Id = 0;
    double Begins = 0, Arrives = 0;
    Ship* By = nullptr;
    const Weapon* From = nullptr;
    Ship* Target = nullptr;  // none: a squadron, which was hit as it was fired
    Vector2 Start, Goal;
    int Hit = 0;  // the id of the ship that it has hit; 0: none yet
};

// A battle from step to step, without clock, thread or socket. The same ships, orders and seed give the same battle.
// Its middle is (0, 0), lengths are those of the definitions: 100 for a cell of a base.
class Battle {
public:
    static constexpr double SECONDS_A_STEP = 0.2;
    // Slightly more than 0.2, since it is a float: what waits for one step ends one step later.
    static constexpr float STEP = SECONDS_A_STEP;
    static constexpr double SECONDS = 180;
    explicit Battle(const BattleDefinitions& battleDefinitions, uint64_t seed)
        : mBattleDefinitions(battleDefinitions), mRandom(seed) {}

    // Ships stand in a line on their side, buildings where their designs say: a base is on side 1. A fleet with
    // `ComesAt` waits until then.
    size_t Join(Fleet fleet, const std::vector<Design>& designs);
    void Reinforce(size_t fleet, const std::vector<Design>& designs);  // more ships for it, at once
    // An order to a ship of this fleet. Answers with the reason when it can't be obeyed; nothing has changed then.
    const char* Give(size_t fleet, int ship, const Order& order, int target = 0);
    // Aims all guns that reach the target; 0: they choose their own.
    const char* Aim(size_t fleet, int ship, int target);
    const char* UseFoam(size_t fleet, int ship, std::string_view slot);
    void Step();              // once it has ended nobody shoots or moves any more
    void Remove(Ship& ship);  // it is lost, or has left

    double HoldsUntil = 0;  // all stand still until then, while a lesson explains the battle
    double Time() const { return mTime; }
    const BattleDefinitions& Known() const { return mBattleDefinitions; }
    bool HasEnded() const { return mHasEnded; }
    bool HasBase() const { return mHasBase; }
    float Radius() const { return mRadius; }  // of the circle; who leaves it has escaped
    int Winner() const;                       // the side; -1: nobody
    // 0: lost, 1: won, 2: neither
    int OutcomeFor(size_t side) const { return Winner() < 0 ? 2 : Winner() == static_cast<int>(side); }
    float WholenessOf(size_t side) const;  // 0 to 1, of all its ships and buildings
    std::vector<int> Stars() const;        // that the attackers have earned

    // ---- For who tells of it ----

    std::vector<qd::battle::Fleet> Fleets;
    std::vector<std::unique_ptr<Ship>> Ships;  // by index; who is lost stays here
    std::vector<Shot> Shots;                   // on their way
    std::vector<Shot> Landed;                  // in this step
    Ship* Find(int id) const;
    // A wall stands between two buildings as long as both do. What crosses it does half the damage.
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
    Living Build(size_t fleet, const std::vector<Design>& designs);  // returns those that can fly
    void LineUp(Living& ships, const Fleet& fleet);
    Ship* Own(size_t fleet, int ship) const;

    // Movement
    struct Course {
        Vector2 Way, Face;
    };  // the way is at most 1 long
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
    bool IsDisarmed() const;  // the base
    bool HasGotAway() const;
    void LookForEnd();
    void StandStill();

    const BattleDefinitions& mBattleDefinitions;
    Random mRandom;
    // The sum of all steps, with its rounding errors: these let guns wait a step longer at times, and the guns'
    // strength is balanced with that.
    double mTime = 0;
    double mDisarmedAt = 0;  // when the base could last shoot
    int mNextId = 1, mNextBeam = 1, mNextShot = 1;
    std::array<Living, 2> mLiving;  // by side, those in the circle
    Living mActing;
    std::vector<std::pair<Ship*, Weapon*>> mHangars;
    float mRadius = 1500;
    bool mHasBase = false, mHasEnded = false;
};

}  // namespace qd::battle
