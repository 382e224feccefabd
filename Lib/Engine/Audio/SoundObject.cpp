#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/AudioSettings.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(SoundObject)

// ---- PlayingSound

PlayingSound::PlayingSound(SoundObject& sound) : mSound(&sound), mPlay(sound.PlayNumber()) {}

SoundObject* PlayingSound::Get() const {
    SoundObject* sound = mSound.Get();
    return sound && sound->PlayNumber() == mPlay && sound->Request() ? sound : nullptr;
}

void PlayingSound::FadeOut() const {
    if (SoundObject* sound = Get()) sound->FadeOut();
}

void PlayingSound::Stop() const {
    if (SoundObject* sound = Get(); sound && !sound->IsDisposing()) sound->Stop();
}

void SoundInitParams::Cancel() {
    if (IsPending()) AudioEngine::Inst().Cancel(*this);
}

// ---- Playing

static float Around(float value, float range) { return value + Random::Shared().Range(-range, range); }

void SoundObject::OnCreated() { mSource = &Object().GetOrAdd<AudioSource>(); }

void SoundObject::Init(Ref<SoundInitParams> request, Ref<AudioClip> clip, std::string_view playToken) {
    mRequest = std::move(request);
    mPlayToken = playToken;
    ++mPlayNumber;
    mFadeOut = mCustomVolume = mCustomPitch = {};
    const AudioEventParams& event = *mRequest->EventObject;
    AudioSource& source = Source();
    source.SetClip(std::move(clip));
    source.SetLoops(event.Loops == -1);
    source.SetRolloff(event.RolloffMode);
    source.SetMinDistance(static_cast<float>(event.DistanceMin));
    source.SetMaxDistance(static_cast<float>(event.DistanceMax));
    source.SetSpatialBlend(event.SplatialBlend);
    source.SetPan(std::clamp(Around(event.Pan, event.PanRandom), -1.0f, 1.0f));
    source.SetPitch(std::clamp(Around(event.Pitch, event.PitchRandom), -3.0f, 3.0f));
    mOwnVolume = mRequest->VolumeModifier * std::clamp(Around(event.Volume, event.VolumeRandom), 0.0f, 1.0f);
    SetPosition(mRequest->Pos());
    UpdateVolume();
}

bool SoundObject::Play() {
    if (!Source().Play()) return false;
    mIsPlaying = true;
    mEndTime = TimeManager::GetTimeSeconds() + Clip()->Length();
    return true;
}

bool SoundObject::Stop() {
    const bool played = mRequest && Clip();
    OnDispose();
    return played;
}

void SoundObject::OnDispose() {
    if (mDisposing)
        return log.Remote("CRITICAL.SoundObject.OnDispose", "Trying to dispose sound that is currently disposing");
    if (!mRequest) return;
    mDisposing = true;
    mIsPlaying = false;
    Source().Stop();
    AudioEngine::Tell(mRequest->OnDispose, *this);
    Abandon();
    mDisposing = false;
}

void SoundObject::Abandon() {
    Source().SetClip(nullptr);
    OnEnded.Raise(*this);
    mRequest = nullptr;
    mFadeOut = {};
}

void SoundObject::OnZelDestroy() {
    if (mRequest && !mDisposing) OnDispose();
    ZelBehaviour::OnZelDestroy();
}

// ---- Volume, position and fades ----

void SoundObject::UpdateVolume() {
    const AudioCategoryParams* category = Category();
    const AudioSettings* settings = AudioSettings::Inst();
    float volume = mOwnVolume * (settings ? settings->GlobalVolume() : 1);
    if (category) volume *= category->Volume * glm::mix(1.0f, category->DuckedVolume, AudioEngine::Inst().Ducking());
    // Sounds in the scene, such as that of a flying rocket, are silent while a replay is paused.
    const bool standsStill = TimeManager::TimeScale <= 0 && AudioEvent() && AudioEvent()->SplatialBlend > 0;
    Source().SetVolume(standsStill ? 0 : volume);
}

Vector3 SoundObject::Position() const { return Object().Position(); }

void SoundObject::SetPosition(const Vector3& position) {
    Object().SetPosition(position);
    mDistance = glm::distance(position, AudioEngine::Inst().ListenerPosition);
}

float SoundObject::Fade::At(double now) const {
    const float part = Length <= 0.00001 ? 1 : static_cast<float>(std::clamp((now - Start) / Length, 0.0, 1.0));
    return From + (To - From) * part;
}

void SoundObject::FadeOut() {
    if (!mRequest || mFadeOut.IsRunning) return;
    mFadeOut = {true, mOwnVolume, 0, TimeManager::GetGameTimeSeconds(), AudioEvent()->FadeOut / 1000.0};
}

void SoundObject::CustomFadeVolume(float seconds, float progress) {
    const AudioEventParams* event = AudioEvent();
    if (event)
        mCustomVolume = {true, glm::mix(event->VolCustomFadeFrom, event->VolCustomFadeTo, progress),
            event->VolCustomFadeTo, TimeManager::GetGameTimeSeconds(), seconds};
}

void SoundObject::CustomFadePitch(float seconds, float progress) {
    const AudioEventParams* event = AudioEvent();
    if (event)
        mCustomPitch = {true, glm::mix(event->PitchCustomFadeFrom, event->PitchCustomFadeTo, progress),
            event->PitchCustomFadeTo, TimeManager::GetGameTimeSeconds(), seconds};
}

void SoundObject::OnFrame() {
    if (!mIsPlaying) return;
    const double now = TimeManager::GetGameTimeSeconds();
    if (mFadeOut.IsRunning) {
        mOwnVolume = mFadeOut.At(now);
    } else {
        if (mCustomVolume.IsRunning) mOwnVolume = mCustomVolume.At(now);
        if (mCustomPitch.IsRunning) Source().SetPitch(std::clamp(mCustomPitch.At(now), -3.0f, 3.0f));
        for (Fade* fade : {&mCustomVolume, &mCustomPitch})
            if (fade->IsRunning && fade->IsOver(now)) {
                fade->IsRunning = false;
                FadeOut();
            }
    }
    UpdateVolume();
    const bool hasFaded = mFadeOut.IsRunning && Volume() < 0.0001f;
    // A sound with a low pitch goes on after `mEndTime`, so its source must have stopped, too. With a pitch of 0, it
    // never stops by itself.
    const double late = TimeManager::GetTimeSeconds() - mEndTime;
    const bool isFinished = Source().Loops() ? !Source().IsPlaying()
                                             : late >= 0 && (!Source().IsPlaying() || Source().Pitch() <= 0);
    if (hasFaded || isFinished) Stop();
}

}  // namespace qd
