#pragma once
#include "Lib/Engine/Audio/AudioParams.h"
#include "Platform/Base/Call.h"
#include "Platform/Math/Vector.h"

namespace qd {

using SoundObjectCallback = CallWith<SoundObject&>;

// One sound that plays. Channels are reused for other sounds, so keep this object and not the channel. Once the sound
// is over, this object is empty.
class PlayingSound {
public:
    PlayingSound() = default;
    explicit PlayingSound(SoundObject& sound);
    SoundObject* Get() const;  // null once it is over
    explicit operator bool() const { return Get() != nullptr; }
    void FadeOut() const;
    void Stop() const;
private:
    WeakRef<SoundObject> mSound;
    int mPlay = 0;
};

// A request for a sound, which the `AudioEngine` prepares. It can be played several times. Each time ends in one of two
// ways: with `OnPlay` and later `OnDispose`, or with `OnSkipped` when nothing was heard (muted, too soon, no free
// channel, a broken clip, cancelled). To try again after `OnSkipped`, wait for a later frame. Main thread.
class SoundInitParams : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;  // one of its callbacks may drop the last `Ref` to it
    std::string BankName, EventName;
    Ref<const AudioBankParams> BankObject;
    Ref<const AudioEventParams> EventObject;
    std::string URL;       // the address of the clip that was chosen last
    bool IsValid = false;  // whether there is something to play

    bool IgnoreDelay = false;
    float DelayIncrease = 0;  // milliseconds, added to the event's own delay
    float VolumeModifier = 1;
    bool CanRepeat = false;  // the sound may start again at once, in spite of its category's `MinimumEventRepeatTime`
    std::string Id;

    std::vector<Ref<SoundObjectCallback>> OnPlay, OnDispose;
    std::vector<Ref<Call>> OnSkipped;

    void SetPos(const Vector3& position) {  // without a position, the sound is where the listener is
        mPos = position;
        HasPositionBeenSet = true;
    }
    const Vector3& Pos() const { return mPos; }
    bool HasPositionBeenSet = false;

    // ---- The state of the last sound that this request has started ----
    bool IsPending() const { return mPending > 0; }  // it was requested and hasn't started yet
    bool IsPlaying() const { return static_cast<bool>(mSound); }
    bool IsOver() const { return !IsPending() && !IsPlaying(); }
    const PlayingSound& Sound() const { return mSound; }

    void Cancel();  // if the sound hasn't started yet, it never will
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
