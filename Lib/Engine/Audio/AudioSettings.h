#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

enum class CategoryMuteGroup;

// What the player has set for sounds: follows "interface.music", "interface.sound" and "interface.volume" of the
// client's settings. A change fades out what plays and isn't wanted any more. Stays for the whole run.
class AudioSettings : public ZelBehaviour {
    DESCRIBED(AudioSettings, ZelBehaviour)
    FIELD(int, mAudioChannels) = 32;
public:
    // Settings for the music of a battle, which follows the fighting. The battle's view reads them.
    FIELD(float, CombatIntensityWarmupTime) = 5;  // seconds
    FIELD(float, ComabtIntensityCooldownTime) = 25;
    FIELD(int, CombatIntensityThreshold) = 10;
    DESCRIBED_END

    static AudioSettings* Inst() { return sInst; }  // null before the game has started
    void Init();                                    // call it again when a new session has made new client settings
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
