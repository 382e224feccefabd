#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

enum class CategoryMuteGroup;

// The player's settings for music, sounds and volume. This object exists until the client ends.
class AudioSettings : public ZelBehaviour {
    DESCRIBED(AudioSettings, ZelBehaviour)
    FIELD(int, mAudioChannels) = 32;
public:
    // Settings for the music of a battle, which becomes more intense with the fighting.
    FIELD(float, CombatIntensityWarmupTime) = 5;  // in seconds
    FIELD(float, ComabtIntensityCooldownTime) = 25;
    FIELD(int, CombatIntensityThreshold) = 10;
    DESCRIBED_END

    static AudioSettings* Inst() { return sInst; }  // null before the game has started
    void Init();  // call this again in each new game session, which has new client settings
    void DisconnectEvents();

    int AudioChannels() const { return mAudioChannels; }
    float GlobalVolume() const { return mGlobalVolume; }
    void SetGlobalVolume(float volume) { mGlobalVolume = volume; }
    bool Mute() const { return mMute; }
    bool MuteMusic() const { return mMuteMusic; }
    bool MuteSound() const { return mMuteSound; }
    void SetMute(bool mute);
    void SetMuteMusic(bool mute);
    void SetMuteSound(bool mute);
    Event<> OnMuteChanged;

private:
    void OnCreated() override;
    void OnZelDestroy() override;
    void OnClientSettingsLoaded();
    void OnAudioSettingsChanged(std::string_view key);
    template <class F> void Change(bool& value, bool mute, F isConcerned);

    static inline AudioSettings* sInst = nullptr;
    bool mMute = false, mMuteMusic = false, mMuteSound = false;
    float mGlobalVolume = 1;
};

}  // namespace qd
