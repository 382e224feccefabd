#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

class IAudioPropertyProvider;

// Plays one piece of music at a time. When a new piece begins, the old one fades out. Main thread.
class MusicManager : public Singleton<MusicManager> {
public:
    enum class Begin { AFTER_ITS_DELAY, AT_ONCE };
    // Plays music from a bank, which is a set of sounds. The properties of `provider` can influence which one is
    // chosen. If there is none to choose, the current music ends.
    void Play(std::string_view bank, Begin begin, const IAudioPropertyProvider* provider);
    void StopAll();  // fades the music out
    void Dispose() override;

    // True also while music fades out.
    bool IsPlaying() const { return std::ranges::any_of(mMusicPlaying, &PlayingSound::operator bool); }
    bool IsCurrentlyLoading() const { return mNext && mNext->IsPending(); }
    bool IsIdle() const;  // nothing is playing or loading, and `Play` may be tried again
    std::string_view PlayingBank() const {
        return mCurrent && mCurrent->IsPlaying() ? mCurrent->BankName : std::string_view();
    }
    std::string_view LoadingBank() const { return IsCurrentlyLoading() ? mNext->BankName : std::string_view(); }

private:
    static constexpr Logger log = Log::GetLoggerForClass<MusicManager>();
    void OnPlay(SoundObject& sound);
    void OnSkipped();
    Ref<SoundInitParams> mNext, mCurrent;
    std::vector<PlayingSound> mMusicPlaying;
    bool mPrevSipNull = false;  // whether the last call of `Play` found no music in the bank
    double mNextTry = 0;        // after a failure, the time from which `Play` may be tried again
};

}  // namespace qd
