#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class IAudioPropertyProvider;

// Plays what crews of fleets and ships say. There are 15 voices, numbered from 1. Each voice says one line at a time,
// and doesn't repeat a line within `EVENT_TIMEOUT`. Main thread.
class VoiceActor : public Singleton<VoiceActor> {
public:
    static constexpr int NUM_VOICE_ACTORS = 15;
    // in seconds of `GetGameTimeSeconds`
    static constexpr double EVENT_TIMEOUT = 30;

    // If `position` is zero, the voice has no distance to the listener. Both callbacks may be null.
    void Play(int voice, std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position = {},
        Ref<SoundObjectCallback> onPlay = nullptr, Ref<SoundObjectCallback> onDispose = nullptr);
    void LockVO(int voice);  // the voice says nothing else until its current line has ended
    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<VoiceActor>();
    struct Slot {
        Ref<SoundInitParams> Line;  // the last line that was requested
        double Time = 0;            // when it was requested, in seconds of `GetGameTimeSeconds`
        bool IsLocked = false;
    };
    Slot* Find(int voice);
    void Forget(int voice);
    std::array<Slot, NUM_VOICE_ACTORS> mSlots;
};

// Plays what the character in a dialog says. Requests for other lines are ignored until the current line has ended.
// Main thread.
class CharacterVoiceManager : public Singleton<CharacterVoiceManager> {
public:
    void Play(std::string_view bank);
    void Play(const Ref<SoundInitParams>& request);
    bool IsVoicePlaying() const { return mVoice && !mVoice->IsOver(); }  // true also while the line is being loaded
    void FadeOutCurrentVoice() {                                         // afterwards the next line can begin at once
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
