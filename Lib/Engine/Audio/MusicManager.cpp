#include "Lib/Engine/Audio/MusicManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"

namespace qd {

void MusicManager::Play(std::string_view bank, Begin begin, const IAudioPropertyProvider* provider) {
    AudioEngine& engine = AudioEngine::Inst();
    const Ref<SoundInitParams> request = engine.GetSoundFromBankName(bank, provider);
    mPrevSipNull = !request->IsValid;
    if (mPrevSipNull) {
        StopAll();
        return log.Warn("Unable to load sound from Bank name ", bank);
    }
    if (IsCurrentlyLoading() && mNext->EventObject == request->EventObject && mNext->BankName == bank) return;
    if (mNext) mNext->Cancel();
    mNext = request;
    request->IgnoreDelay = begin == Begin::AT_ONCE;
    request->OnPlay.push_back(SoundObjectCallback::Make<&MusicManager::OnPlay>(this));
    request->OnSkipped.push_back(Call::Make<&MusicManager::OnSkipped>(this));
    engine.Play(request);
}

void MusicManager::OnPlay(SoundObject& sound) {
    for (const PlayingSound& music : mMusicPlaying) music.FadeOut();
    std::erase_if(mMusicPlaying, [](const PlayingSound& music) { return !music; });
    mMusicPlaying.emplace_back(sound);
    mCurrent = std::exchange(mNext, nullptr);
}

void MusicManager::OnSkipped() { mNextTry = TimeManager::GetRealTimeSinceStartup() + 1; }

void MusicManager::StopAll() {
    if (const Ref<SoundInitParams> next = std::exchange(mNext, nullptr)) next->Cancel();
    for (const PlayingSound& music : mMusicPlaying) music.FadeOut();
    mCurrent = nullptr;
}

// Also releases the requests: their callbacks keep this object alive.
void MusicManager::Dispose() {
    StopAll();
    Singleton::Dispose();
}

bool MusicManager::IsIdle() const {
    return !IsPlaying() && !IsCurrentlyLoading() && !mPrevSipNull && TimeManager::GetRealTimeSinceStartup() >= mNextTry;
}

}  // namespace qd
