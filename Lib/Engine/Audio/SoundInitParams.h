#pragma once
#include "Lib/Engine/Audio/AudioParams.h"
#include "Platform/Base/Call.h"
#include "Platform/Math/Vector.h"

namespace qd {

using SoundObjectCallback = CallWith<SoundObject&>;

// Refers to a sound that is playing, and converts to false once the sound has ended. Don't keep the `SoundObject`,
// since it is used again for other sounds.
class PlayingSound {
public:
    PlayingSound() = default;
    explicit PlayingSound(SoundObject& sound);
    SoundObject* Get() const;  // null once the sound has ended
    explicit operator bool() const { return Get() != nullptr; }
    void FadeOut() const;
    void Stop() const;
private:
    WeakRef<SoundObject> mSound;
    int mPlay = 0;
};

// A request to play a sound, created by `AudioEngine`. It can be played several times. Each time, either `OnPlay` and
// later `OnDispose` are called, or only `OnSkipped` if the sound can't be played. Don't try again in the same frame
// after `OnSkipped`. Main thread.
class SoundInitParams : public ZelObject {
public:
    // A callback may release the last `Ref` to the request, which must then exist until the end of the frame.
    static constexpr bool ENDS_WITH_FRAME = true;
    std::string BankName, EventName;
    Ref<const AudioBankParams> BankObject;
    Ref<const AudioEventParams> EventObject;
    std::string URL;       // the sound file that was chosen last
    bool IsValid = false;  // false if there is nothing to play

    bool IgnoreDelay = false;
    float DelayIncrease = 0;  // milliseconds that are added to the delay in the sound's definition
    float VolumeModifier = 1;
    bool CanRepeat = false;  // allows the sound again within `MinimumEventRepeatTime`
    std::string Id;

    std::vector<Ref<SoundObjectCallback>> OnPlay, OnDispose;
    std::vector<Ref<Call>> OnSkipped;

    void SetPos(const Vector3& position) {  // without a position, the sound has no distance to the listener
        mPos = position;
        HasPositionBeenSet = true;
    }
    const Vector3& Pos() const { return mPos; }
    bool HasPositionBeenSet = false;

    // ---- The state of the last sound that this request has started ----
    bool IsPending() const { return mPending > 0; }
    bool IsPlaying() const { return static_cast<bool>(mSound); }
    bool IsOver() const { return !IsPending() && !IsPlaying(); }
    const PlayingSound& Sound() const { return mSound; }

    void Cancel();  // only has an effect before the sound begins to play
    void FadeOut() {
        Cancel();
        mSound.FadeOut();
    }
    void Stop() {
        Cancel();
        mSound.Stop();
    }

private:
    friend class AudioEngine;
    Vector3 mPos{0};
    int mPending = 0;
    PlayingSound mSound;
};

}  // namespace qd
