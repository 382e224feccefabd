#include "Game/Views/Battle/BattleMusic.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Lib/Engine/Audio/AudioSettings.h"
#include "Lib/Engine/Audio/MusicManager.h"

namespace qd {

static constexpr float COUNT_TIME = 3, JUST_BEGUN = 0.01f;  // seconds

BattleMusic::BattleMusic(const CombatController& battle) : mBattle(battle) {
    AudioStateMixer::Inst().SetCurrentView(
        battle.Facts().EnemyIsAlien || battle.Facts().EnemyIsAlienBase ? "alienspace" : "space");
    AudioStateMixer::Inst().OnPeaceStateChanged(false);
}

void BattleMusic::Dispose() {
    if (!IsDisposed()) AudioStateMixer::Inst().OnPeaceStateChanged(true);
    Disposable::Dispose();
}

void BattleMusic::SetState(State state) {
    if (std::exchange(mState, state) != state) AudioStateMixer::Inst().SetSecondaryStateInfo(static_cast<int>(state));
}

void BattleMusic::Restart() {
    mIntensityCount = 0;
    mWarmupTime = mCooldownTime = 0;
    if (mState == State::Tension) return;
    MusicManager::Inst().StopAll();
    SetState(State::Tension);
}

void BattleMusic::BeginFight() {
    if (mState == State::Tension) SetState(State::Low);
}

void BattleMusic::JudgeHits() {
    const AudioSettings* settings = AudioSettings::Inst();
    const float hits = static_cast<float>(std::exchange(mIntensityCount, 0)) / COUNT_TIME;  // hits per second
    const bool isFierce = settings && hits >= static_cast<float>(settings->CombatIntensityThreshold);
    float& runs = isFierce ? mWarmupTime : mCooldownTime;
    (isFierce ? mCooldownTime : mWarmupTime) = 0;
    if (runs <= 0) runs = JUST_BEGUN;
}

void BattleMusic::Update(float dt) {
    constexpr float LAST_SECONDS = 20, MILLISECONDS = 1000;
    const AudioSettings* settings = AudioSettings::Inst();
    mCountTimeLeft -= dt;
    if (mCountTimeLeft <= 0) {
        mCountTimeLeft = COUNT_TIME;
        JudgeHits();
    }
    const float left = mBattle.Facts().BattleRemainingTimer / MILLISECONDS;
    if (left > 0 && left <= LAST_SECONDS) SetState(State::End);
    else if (mState == State::End && left > LAST_SECONDS) Restart();
    if (mState == State::End || !settings) return;
    if (mState == State::High) {
        if (mCooldownTime > 0 && (mCooldownTime += dt) >= settings->ComabtIntensityCooldownTime) Restart();
    } else if (MusicManager::Inst().IsIdle()) {
        SetState(State::Low);
    } else if (mWarmupTime > 0 && (mWarmupTime += dt) >= settings->CombatIntensityWarmupTime) {
        SetState(State::High);
    }
}

}  // namespace qd
