#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Platform/Base/Event.h"

namespace qd {

// A channel: plays one sound at a time, as its event describes, and calls the request when the sound starts and ends.
// The `AudioEngine` owns the channels and reuses them, so other classes keep a `PlayingSound`. Fades use the game's
// time.
class SoundObject : public ZelBehaviour {
    DESCRIBED(SoundObject, ZelBehaviour)
    DESCRIBED_END
public:
    // ---- Called by the `AudioEngine` ----
    void Init(Ref<SoundInitParams> request, Ref<AudioClip> clip, std::string_view playToken);
    bool Play();
    void Abandon();               // frees the channel without calling the request
    Event<SoundObject&> OnEnded;  // raised after the request's own callbacks

    bool Stop();  // false when nothing played
    void FadeOut();
    // Moves the volume or pitch to `…CustomFadeTo` of the event, and then fades the sound out. `progress` says where to
    // begin: 0 is `…CustomFadeFrom`, 1 is `…CustomFadeTo`.
    void CustomFadeVolume(float seconds, float progress);
    void CustomFadePitch(float seconds, float progress);

    const Ref<SoundInitParams>& Request() const { return mRequest; }
    const AudioEventParams* AudioEvent() const { return mRequest ? mRequest->EventObject.Get() : nullptr; }
    const AudioCategoryParams* Category() const {
        return mRequest ? mRequest->BankObject->CategoryObject.Get() : nullptr;
    }
    std::string Id() const { return mRequest ? mRequest->Id : "-1"; }
    const std::string& PlayToken() const { return mPlayToken; }
    int PlayNumber() const { return mPlayNumber; }  // counts the sounds that this channel has played
    bool IsPlaying() const { return mIsPlaying; }
    bool IsDisposing() const { return mDisposing; }
    bool IsFadingOut() const { return mFadeOut.IsRunning; }
    const Ref<AudioClip>& Clip() const { return Source().Clip(); }
    float Volume() const { return Source().Volume(); }
    float Pitch() const { return Source().Pitch(); }

    Vector3 Position() const;
    void SetPosition(const Vector3& position);
    void OnPosChanged(float x, float y) { SetPosition({x, y, 0}); }  // for objects on a map
    float Distance() const { return mDistance; }                     // to the listener, when the position was last set

private:
    static constexpr Logger log = Log::GetLoggerForClass<SoundObject>();
    struct Fade {
        float At(double now) const;  // the value at the time `now`
        bool IsOver(double now) const { return now >= Start + Length; }
        bool IsRunning = false;
        float From = 0, To = 0;
        double Start = 0, Length = 0;  // seconds of the game
    };
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
    void OnDispose();
    void UpdateVolume();
    AudioSource& Source() const { return *mSource; }

    Ref<SoundInitParams> mRequest;  // null: the channel is free
    std::string mPlayToken;
    int mPlayNumber = 0;
    float mOwnVolume = 0;  // the volume without those of its category and of the game
    float mDistance = 0;
    double mEndTime = 0;  // when the clip ends if it is played at its normal pitch
    bool mIsPlaying = false, mDisposing = false;
    Fade mFadeOut, mCustomVolume, mCustomPitch;
    Ref<AudioSource> mSource;
};

}  // namespace qd
