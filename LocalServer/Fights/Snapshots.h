#pragma once
#include "LocalServer/Battle/Battle.h"
#include "QDProto/BattleState.h"

namespace qd::server {

// Writes the messages for clients of a battle: the complete state when a client connects, and the changes after each
// step. Messages can be lost. So lasting changes are sent repeatedly for two seconds, and an event comes with all that
// is needed to show it.
class Snapshots {
public:
    Snapshots(const battle::Battle& battle, int mapId, const Vector2& middle)
        : mBattle(battle), mMapId(mapId), mMiddle(middle) {}
    void WriteWhole(comms::BattleState& state);
    // Call this once for each step, and for some steps after the battle's end, while the last shots are seen.
    void WriteStep(comms::BattleState& state);
    void WriteReport(comms::BattleState& state, const std::string& replay);
    uint32_t ServerTime() const { return static_cast<uint32_t>(mFrame) * STEP; }
    static constexpr int STEP = 200;  // milliseconds
private:
    static constexpr int AGAIN = 10;  // the number of steps in which a change is sent
    static constexpr int LIT = 2;     // the least number of steps for which a beam is shown
    // What clients know about a ship, and the frames in which its values last changed.
    struct SentState {
        int Since = 0, VitalsAt = 0, FoamAt = 0;
        float Health = -1, Shield = -1;
        bool HasEscaped = false, IsMoving = false, IsBurning = false;
        int Charges = -1;
        Vector2 Place;
        std::vector<std::pair<comms::ComponentState::FireStatus, int>> Weapons;
        std::vector<int> Beams;  // for each weapon, the last frame in which its beam was on
    };
    bool IsNews(int frame) const { return mFrame - frame < AGAIN; }
    void WriteFrame(comms::BattleState& state) const;
    comms::PlayerState& AddPlayer(comms::BattleState& state, const battle::Fleet& fleet) const;
    void WriteFleetDetails(comms::PlayerState& player, size_t fleet) const;
    void Describe(comms::CombatEntityState& entity, const battle::Ship& ship) const;
    void WriteShip(comms::PlayerState& player, const battle::Ship& ship, SentState& sent) const;
    void WriteVitals(comms::CombatEntityState& entity, const battle::Ship& ship, SentState& sent) const;
    void WriteWeapons(comms::CombatEntityState& entity, const battle::Ship& ship, SentState& sent) const;
    void WriteEffects(comms::CombatEntityState& entity, const battle::Ship& ship, SentState& sent) const;
    void WriteFoam(comms::CombatEntityState& entity, const battle::Ship& ship) const;
    void WriteBeams(comms::PlayerState& player, const battle::Ship& ship, SentState& sent) const;
    void WriteSquadrons(comms::PlayerState& player, const battle::Ship& ship);
    void WriteShot(comms::PlayerState& player, const battle::Shot& shot, const Vector2& from) const;
    void WritePlace(comms::ShipState& state, const battle::Ship& ship) const;

    const battle::Battle& mBattle;
    const int mMapId;
    const Vector2 mMiddle;
    int mFrame = 1;
    std::vector<SentState> mSentStates;  // one for each ship, in the order of `Battle::Ships`
    std::vector<int> mCame;              // for each fleet, the frame in which it arrived
    // How many fleets and ships the first client received when it connected. The first step of the battle doesn't
    // announce these again. After that step, both numbers are 0.
    size_t mKnownFleets = std::numeric_limits<size_t>::max(), mKnownShips = mKnownFleets;
    void WriteWalls(comms::PlayerState& player, size_t fleet, bool isWhole);
    std::vector<int> mWallsFellAt;  // for each wall, the step in which it was destroyed; 0: it still stands
    // For each launched squadron, the last frame in which it was outside of its ship.
    std::map<int, int> mSquadronsSeenAt;
};

}  // namespace qd::server
