#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/Component.h"
#include "Platform/Sound/Mixer.h"

namespace qd {

struct Reading;

// The position from which the scene's sounds are heard. If there are several, the one that was enabled last counts.
class AudioListener : public Component {
    DESCRIBED(AudioListener, Component)
    DESCRIBED_END
public:
    static AudioListener* Current() { return sRunning.empty() ? nullptr : sRunning.back(); }
private:
    void OnEnabled() override { sRunning.push_back(this); }
    void OnDisabled() override { std::erase(sRunning, this); }
    static inline std::vector<AudioListener*> sRunning;
};

// How a sound becomes quieter with its distance. LOGARITHMIC: half as loud at twice the distance. LINEAR: evenly, until
// nothing is heard.
enum class AudioRolloff { LOGARITHMIC, LINEAR };

// Plays one clip at a time, at its object's position. Volume, pan, pitch and distances can be changed while it
// plays.
class AudioSource : public Component {
    DESCRIBED(AudioSource, Component)
    FIELD(Ref<AudioClip>, m_Clip);
    FIELD(bool, m_Loops) = false;
    FIELD(float, m_Volume) = 1;
    FIELD(float, m_Pan) = 0;    // from -1 (left) to 1 (right)
    FIELD(float, m_Pitch) = 1;  // at most 3; at 2 the sound is an octave higher and twice as fast
    // 0: the sound is equally loud everywhere. 1: the object's distance and direction decide how loud it is on each
    // side.
    FIELD(float, m_SpatialBlend) = 0;
    FIELD(float, m_MinDistance) = 1;
    FIELD(float, m_MaxDistance) = 500;
    FIELD(AudioRolloff, m_Rolloff) = AudioRolloff::LOGARITHMIC;
    DESCRIBED_END
public:
    const Ref<AudioClip>& Clip() const { return m_Clip; }
    void SetClip(Ref<AudioClip> clip);  // stops the current clip; null means silence
    bool Play();                        // starts at the beginning; returns false if there is no clip or no free voice
    void Stop();
    bool IsPlaying() const { return Mixer::Shared()->IsPlaying(mVoice); }

    bool Loops() const { return m_Loops; }
    void SetLoops(bool value) { m_Loops = value; }  // takes effect with the next `Play`
    float Volume() const { return m_Volume; }
    void SetVolume(float value) { m_Volume = value; }
    float Pan() const { return m_Pan; }
    void SetPan(float value) { m_Pan = value; }
    float Pitch() const { return m_Pitch; }
    void SetPitch(float value) { m_Pitch = value; }
    void SetSpatialBlend(float value) { m_SpatialBlend = value; }
    float MinDistance() const { return m_MinDistance; }
    void SetMinDistance(float value) { m_MinDistance = value; }
    float MaxDistance() const { return m_MaxDistance; }
    void SetMaxDistance(float value) { m_MaxDistance = value; }
    void SetRolloff(AudioRolloff value) { m_Rolloff = value; }

    PlaybackParameters Parameters() const;  // computed from the fields and the listener's position

private:
    void OnLateFrame() override { Mixer::Shared()->SetParameters(mVoice, Parameters()); }
    void OnDisabled() override { Stop(); }
    Mixer::Voice mVoice;
};

bool ReadValue(Ref<AudioClip>& field, const Json& json, Reading& reading);  // `json` is the path of a sound

}  // namespace qd
