/*
 * Brings an arriving ship to its place in the battle, with a warp sound that moves along. One of
 * the `InitWorldWarp` overloads starts the warp; `Update` then counts down the wait, flies the
 * ship and calls `EndWorldWarp`. Entity states passed to `UpdateFrom` collect in `mMissed` and
 * reach the ship's vitals only at the end.
 */
#include "Game/Controllers/Combat/Ships/ShipWarp.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Lib/Core/Math/MathUtils.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Platform/Base/Random.h"

namespace qd {

void ShipWarp::Dispose() {
    // The member is cleared before `Stop`, so a second call finds null and does nothing.
    if (const Ref<SoundInitParams> sound = std::exchange(mSoundWarp, nullptr)) sound->Stop();
}

void ShipWarp::Begin(uint32_t wait) {
    mIsWrapping = true;
    mWait = wait;
    mFlight = 0;
}

void ShipWarp::InitWorldWarp() {
    constexpr float START_DISTANCE = 5000;
    if (mShip.Spawn.ShipWasSpawned()) return;
    Begin(static_cast<uint32_t>(Random::Shared().Range(200, 1200)));
    mArrival = 0;
    mShip.SetPosition(mShip.InitPosition() - mShip.Rotation() * START_DISTANCE);
}

void ShipWarp::InitWorldWarp(const comms::ShipState& state, uint32_t due) {
    if (mShip.Spawn.ShipWasSpawned() || !state.x.Specified() || !state.y.Specified() || !state.warpTime.Specified())
        return;
    Begin(0);
    mArrival = due + state.warpTime;
    mShip.mTarget.Position = {float{state.x}, float{state.y}};
    state.rotation.CopyTo(mShip.mTarget.Rotation);
    mShip.Face(mShip.mTarget.Rotation);
}

void ShipWarp::Update(const BattleFrame& frame) {
    constexpr uint32_t FLIGHT = 1000;
    if (mWait > 0) {
        mWait -= std::min(mWait, frame.Step);
        return;
    }
    if (mFlight == 0) {
        // An arrival time that has already passed still gives 1 ms, because the difference is
        // unsigned and `mFlight` is a divisor below: arrival 900 at time 1000 gives 1001 - 1000 =
        // 1.
        mFlight = mArrival == 0 ? FLIGHT : std::max(mArrival, frame.Time + 1) - frame.Time;
        if (AudioEngine::Inst().IsInited()) {
            mSoundWarp = AudioEngine::Inst().GetSoundFromBankName("warpbattlein", &mShip);
            MoveSound();
            AudioEngine::Inst().Play(mSoundWarp);
        }
    }
    // The share is taken of the time that is left, before it is reduced. With steps of 250 ms it
    // is 250/1000, then 250/750, and 1 in the last step.
    const uint32_t step = std::min(frame.Step, mFlight);
    mShip.SetPosition(
        mShip.Position() + mShip.MovementVector() * (static_cast<float>(step) / static_cast<float>(mFlight)));
    mFlight -= step;
    MoveSound();
    if (mFlight == 0) EndWorldWarp();
}

void ShipWarp::MoveSound() {
    if (!mSoundWarp) return;
    mSoundWarp->SetPos(MathUtils::ToVector3(mShip.Position()));
    if (SoundObject* sound = mSoundWarp->Sound().Get()) sound->SetPosition(mSoundWarp->Pos());
}

void ShipWarp::EndWorldWarp() {
    Dispose();
    mIsWrapping = false;
    mHasWarped = true;
    mShip.Vitals.Set(std::exchange(mMissed, {}));
}

}  // namespace qd
