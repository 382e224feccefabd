#pragma once
#include "LocalServer/Battle/Battle.h"
#include "QDProto/BattleState.h"

namespace qd::server {

// Says of a battle what its clients want to know: a whole state to who comes, and after each step what has changed.
// Some states may be lost on their way, so a lasting change is told for two seconds, and an event comes with all that
// is needed to show it.
class Snapshots {
public:
    Snapshots(const battle::Battle& battle, int mapId, const Vector2& middle)
        : mBattle(battle), mMapId(mapId), mMiddle(middle) {}
    void WriteWhole(comms::BattleState& state);
    void WriteStep(comms::BattleState& state);  // once a step, and after the end while the last shots are seen
    void WriteReport(comms::BattleState& state, const std::string& replay);  // the last one
    uint32_t ServerTime() const { return static_cast<uint32_t>(mFrame) * STEP; }
    static constexpr int STEP = 200;  // milliseconds
private:
    static constexpr int AGAIN = 10;  // steps for which a change is told
    static constexpr int LIT = 2;     // steps that even the shortest beam burns for
    // What was told of a ship, and the frames of its last changes.
    struct Told {
        int Since = 0, VitalsAt = 0, FoamAt = 0;
        float Health = -1, Shield = -1;
        bool HasEscaped = false, IsMoving = false, IsBurning = false;
        int Charges = -1;
        Vector2 Place;
        std::vector<std::pair<comms::ComponentState::FireStatus, int>> Weapons;
        std::vector<int> Beams;  // in which frame each weapon's last burned
    };
    bool IsNews(int frame) const { return mFrame - frame < AGAIN; }
    void WriteFrame(comms::BattleState& state) const;
    comms::PlayerState& AddPlayer(comms::BattleState& state, const battle::Fleet& fleet) const;
    void Introduce(comms::PlayerState& player, size_t fleet) const;
    void Describe(comms::CombatEntityState& entity, const battle::Ship& ship) const;
    void WriteShip(comms::PlayerState& player, const battle::Ship& ship, Told& told) const;
    void WriteVitals(comms::CombatEntityState& entity, const battle::Ship& ship, Told& told) const;
    void WriteWeapons(comms::CombatEntityState& entity, const battle::Ship& ship, Told& told) const;
    void WriteEffects(comms::CombatEntityState& entity, const battle::Ship& ship, Told& told) const;
    void WriteFoam(comms::CombatEntityState& entity, const battle::Ship& ship) const;
    void WriteBeams(comms::PlayerState& player, const battle::Ship& ship, Told& told) const;
    void WriteSquadrons(comms::PlayerState& player, const battle::Ship& ship);
    void WriteShot(comms::PlayerState& player, const battle::Shot& shot, const Vector2& from) const;
    void WritePlace(comms::ShipState& state, const battle::Ship& ship) const;

    const battle::Battle& mBattle;
    const int mMapId;
    const Vector2 mMiddle;  // of the battle, on the map or in the base
    int mFrame = 1;
    std::vector<Told> mTold;  // by the place in `Ships`
    std::vector<int> mCame;   // the frame in which each fleet came
    // How many fleets and ships were in every whole state. Those behind them are news to some clients.
    size_t mFirstFleets = std::numeric_limits<size_t>::max(), mFirstShips = mFirstFleets;
    void WriteWalls(comms::PlayerState& player, size_t fleet, bool isWhole);
    std::vector<int> mFallen;   // walls: in which step; 0: it stands
    std::map<int, int> mWings;  // squadrons that were out, and when
};

}  // namespace qd::server
