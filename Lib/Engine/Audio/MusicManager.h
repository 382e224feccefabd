#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

class IAudioPropertyProvider;

// Plays one piece of music at a time. When a new piece begins, the old one fades out. Main thread.
class MusicManager : public Singleton<MusicManager> {
public:
    enum class Begin { AFTER_ITS_DELAY, AT_ONCE };
    // Does nothing while the same piece is loading. A bank without a piece for this provider ends the music.
    void Play(std::string_view bank, Begin begin, const IAudioPropertyProvider* provider);
    void StopAll();  // fades out
    void Dispose() override;

    // Also true while the music fades out.
    bool IsPlaying() const { return std::ranges::any_of(mMusicPlaying, &PlayingSound::operator bool); }
    bool IsCurrentlyLoading() const { return mNext && mNext->IsPending(); }
    bool IsIdle() const;  // nothing plays or loads, and another piece may be asked for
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
    bool mPrevSipNull = false;  // whether the last bank had nothing to play
    double mNextTry = 0;        // when a bank may be tried again, in seconds since the start
};

}  // namespace qd
