#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Platform/Base/Event.h"

namespace qd {

// A channel: plays one sound at a time, and calls the request's callbacks when the sound begins and ends. `AudioEngine`
// creates all channels and uses them again, so keep a `PlayingSound` instead of this object.
class SoundObject : public ZelBehaviour {
    DESCRIBED(SoundObject, ZelBehaviour)
    DESCRIBED_END
public:
    // ---- Called by the `AudioEngine` ----
    void Init(Ref<SoundInitParams> request, Ref<AudioClip> clip, std::string_view playToken);
    bool Play();
    void Abandon();               // stops the sound without calling the request's callbacks
    Event<SoundObject&> OnEnded;  // raised after the request's `OnDispose`

    bool Stop();  // false if nothing was playing
    void FadeOut();
    // Change the volume or the pitch gradually within `seconds`, and then let the sound fade out. The first and the
    // last value are in the sound's `AudioEventParams`. `progress` is the share of the change that is skipped, from 0
    // to 1.
    void CustomFadeVolume(float seconds, float progress);
    void CustomFadePitch(float seconds, float progress);

    const Ref<SoundInitParams>& Request() const { return mRequest; }
    const AudioEventParams* AudioEvent() const { return mRequest ? mRequest->EventObject.Get() : nullptr; }
    const AudioCategoryParams* Category() const {
        return mRequest ? mRequest->BankObject->CategoryObject.Get() : nullptr;
    }
    std::string Id() const { return mRequest ? mRequest->Id : "-1"; }
    const std::string& PlayToken() const { return mPlayToken; }
    int PlayNumber() const { return mPlayNumber; }
    bool IsPlaying() const { return mIsPlaying; }
    bool IsDisposing() const { return mDisposing; }
    bool IsFadingOut() const { return mFadeOut.IsRunning; }
    const Ref<AudioClip>& Clip() const { return Source().Clip(); }
    float Volume() const { return Source().Volume(); }
    float Pitch() const { return Source().Pitch(); }

    Vector3 Position() const;
    void SetPosition(const Vector3& position);
    void OnPosChanged(float x, float y) { SetPosition({x, y, 0}); }
    float Distance() const { return mDistance; }  // to the listener, measured in `SetPosition`

private:
    static constexpr Logger log = Log::GetLoggerForClass<SoundObject>();
    struct Fade {
        float At(double now) const;
        bool IsOver(double now) const { return now >= Start + Length; }
        bool IsRunning = false;
        float From = 0, To = 0;
        double Start = 0, Length = 0;  // in seconds, counted by `GetGameTimeSeconds`
    };
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;
    void OnDispose();
    void UpdateVolume();
    AudioSource& Source() const { return *mSource; }

    Ref<SoundInitParams> mRequest;  // null if the channel is free
    std::string mPlayToken;
    int mPlayNumber = 0;
    float mOwnVolume = 0;  // without the settings for the sound's category and for the whole game
    float mDistance = 0;
    double mEndTime = 0;  // when the file ends if its pitch is normal
    bool mIsPlaying = false, mDisposing = false;
    Fade mFadeOut, mCustomVolume, mCustomPitch;
    Ref<AudioSource> mSource;
};

}  // namespace qd
