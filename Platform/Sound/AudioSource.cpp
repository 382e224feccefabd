#include "Platform/Sound/AudioSource.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

void AudioSource::SetClip(Ref<AudioClip> clip) {
    Stop();
    m_Clip = std::move(clip);
}

bool AudioSource::Play() {
    Stop();
    mVoice = Mixer::Shared()->Play(m_Clip, m_Loops, Parameters());
    return IsPlaying();
}

void AudioSource::Stop() { Mixer::Shared()->Stop(std::exchange(mVoice, {})); }

PlaybackParameters AudioSource::Parameters() const {
    float volume = std::clamp(m_Volume, 0.0f, 1.0f), pan = m_Pan;
    const AudioListener* listener = AudioListener::Current();
    if (listener && m_SpatialBlend > 0) {
        const float blend = std::min(m_SpatialBlend, 1.0f);
        const float nearest = std::max(m_MinDistance, 0.001f), farthest = std::max(m_MaxDistance, nearest);
        const Vector3 way = Object().Position() - listener->Object().Position();
        const float distance = std::clamp(length(way), nearest, farthest);
        float heard = 1;
        if (m_Rolloff == AudioRolloff::LOGARITHMIC) heard = nearest / distance;
        else if (farthest > nearest) heard = (farthest - distance) / (farthest - nearest);
        volume *= glm::mix(1.0f, heard, blend);
        pan = glm::mix(pan, dot(Normalized(way), listener->Object().Right()), blend);
    }
    return {.Left = volume * std::min(1 - pan, 1.0f),
        .Right = volume * std::min(1 + pan, 1.0f),
        .Speed = std::clamp(m_Pitch, 0.0f, 3.0f)};
}

bool ReadValue(Ref<AudioClip>& field, const Json& json, Reading& reading) {
    std::string path;
    if (!ReadValue(path, json, reading)) return false;
    const Ref<ZelObject> clip = Assets::LoadNow(path, SOUND_KIND);
    if (!clip) return Expected("the path of a sound", json, reading);
    field = dynamic_cast<AudioClip*>(clip.Get());
    return true;
}

DESCRIBE(AudioListener)
DESCRIBE(AudioSource)

}  // namespace qd
