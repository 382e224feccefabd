#pragma once
#include "Game/Controllers/Combat/Ships/ShipVitals.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

class CombatShipController;
struct BattleFrame;

// The flight with which a ship arrives in the battle. If the server sends the flight's target, the ship flies there.
// Otherwise, the ship waits for a random time and then flies to its place from far behind.
class ShipWarp {
public:
    explicit ShipWarp(CombatShipController& ship) : mShip(ship) {}
    void Dispose();
    bool IsWrapping() const { return mIsWrapping; }
    bool HasWarped() const { return mHasWarped; }
    bool IsFlying() const { return mIsWrapping && mFlight > 0; }  // the ship has started

    void InitWorldWarp();
    void InitWorldWarp(const comms::ShipState& state, uint32_t due);
    void EndWorldWarp();
    void UpdateFrom(const comms::CombatEntityState& entity) { mMissed.Add(entity); }
    void Update(const BattleFrame& frame);

private:
    void Begin(uint32_t wait);
    void MoveSound();
    CombatShipController& mShip;
    bool mIsWrapping = false, mHasWarped = false;
    uint32_t mWait = 0, mFlight = 0;  // milliseconds until the flight begins, and milliseconds until it ends
    // The battle's time at which the flight ends; 0: the flight lasts one second.
    uint32_t mArrival = 0;
    ShipVitals::Condition mMissed;
    Ref<SoundInitParams> mSoundWarp;
};

}  // namespace qd
