#pragma once
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

class CombatShipController;
struct BattleFrame;

// The flight of a ship into the battle: from far behind its place, a moment after the others, or to where the server
// sends it. During the flight it only takes in what the server tells once.
class ShipWarp {
public:
    explicit ShipWarp(CombatShipController& ship) : mShip(ship) {}
    void Dispose();
    bool IsWrapping() const { return mIsWrapping; }
    bool HasWarped() const { return mHasWarped; }
    bool IsFlying() const { return mIsWrapping && mFlight > 0; }  // it no longer waits for its turn

    void InitWorldWarp();
    void InitWorldWarp(const comms::ShipState& state, uint32_t due);
    void EndWorldWarp();
    void TakeIn(const comms::CombatEntityState& entity) { mMissed.Add(entity); }
    void Update(const BattleFrame& frame);

private:
    void Begin(uint32_t wait);
    void MoveSound();
    CombatShipController& mShip;
    bool mIsWrapping = false, mHasWarped = false;
    uint32_t mWait = 0, mFlight = 0;  // milliseconds until the flight begins, and until it ends
    // when the flight ends, in the battle's time; 0: a second after it begins
    uint32_t mArrival = 0;
    ShipVitals::Condition mMissed;
    Ref<SoundInitParams> mSoundWarp;
};

}  // namespace qd
