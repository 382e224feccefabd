#include "Game/Entity/Meta/MapLoop.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"

namespace qd {

MapLoop::MapLoop(std::string_view bank) : mSound(AudioEngine::Inst().GetSoundFromBankName(bank)) {}

void MapLoop::Dispose() {
    mSound->FadeOut();
    Disposable::Dispose();
}

void MapLoop::SetPlace(const Vector2& seen) {
    constexpr double PAUSE = 3;
    if (SoundObject* sound = mSound->Sound().Get()) return sound->SetPosition({seen, 0});
    const double now = TimeManager::GetTimeSeconds();
    if (!mSound->IsValid || !mSound->IsOver() || now < mNextTry) return;
    mNextTry = now + PAUSE;
    mSound->SetPos({seen, 0});
    AudioEngine::Inst().Play(mSound);
}

}  // namespace qd
