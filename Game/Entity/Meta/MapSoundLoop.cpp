#include "Game/Entity/Meta/MapSoundLoop.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"

namespace qd {

MapSoundLoop::MapSoundLoop(std::string_view bank) : mSound(AudioEngine::Inst().GetSoundFromBankName(bank)) {}

void MapSoundLoop::Dispose() {
    mSound->FadeOut();
    Disposable::Dispose();
}

void MapSoundLoop::SetPlace(const Vector2& seen) {
    constexpr double RETRY_SECONDS = 3;
    if (SoundObject* sound = mSound->Sound().Get()) return sound->SetPosition({seen, 0});
    const double now = TimeManager::GetTimeSeconds();
    if (!mSound->IsValid || !mSound->IsOver() || now < mNextTry) return;
    mNextTry = now + RETRY_SECONDS;
    mSound->SetPos({seen, 0});
    AudioEngine::Inst().Play(mSound);
}

}  // namespace qd
