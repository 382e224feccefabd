#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class IAudioPropertyProvider;

// The voices of fleets and ships. Each of the voices 1 to 15 has a slot, which plays one line at a time and doesn't
// repeat a line within half a minute. Main thread.
class VoiceActor : public Singleton<VoiceActor> {
public:
    static constexpr int NUM_VOICE_ACTORS = 15;
    static constexpr double EVENT_TIMEOUT = 30;  // seconds of the game

    // A position of zero is the listener's. The calls may be null.
    void Play(int voice, std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position = {},
        Ref<SoundObjectCallback> onPlay = nullptr, Ref<SoundObjectCallback> onDispose = nullptr);
    void LockVO(int voice);  // this voice gets no other line until its present one ends
    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<VoiceActor>();
    struct Slot {
        Ref<SoundInitParams> Line;  // the last line of this voice
        double Time = 0;            // when the line was asked for, in seconds of the game
        bool IsLocked = false;
    };
    Slot* Find(int voice);
    void Forget(int voice);
    std::array<Slot, NUM_VOICE_ACTORS> mSlots;
};

// The voice of the character that a dialog shows. It says one line at a time; lines that are requested meanwhile are
// dropped. Main thread.
class CharacterVoiceManager : public Singleton<CharacterVoiceManager> {
public:
    void Play(std::string_view bank);
    void Play(const Ref<SoundInitParams>& request);
    bool IsVoicePlaying() const { return mVoice && !mVoice->IsOver(); }  // true also while the line is loading
    void FadeOutCurrentVoice() {                                         // the next line may begin at once
        if (const Ref<SoundInitParams> voice = std::exchange(mVoice, nullptr)) voice->FadeOut();
    }
    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<CharacterVoiceManager>();
    void OnSoundLoadTimeout();
    Ref<SoundInitParams> mVoice;
    RunningTimer mSoundLoadTimeout;
};

}  // namespace qd
