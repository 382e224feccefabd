#include "Lib/Engine/Audio/AudioSettings.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Platform/Base/TypeInfo.h"
#include <cmath>
#include <ranges>

namespace qd {

DESCRIBE(AudioSettings)

constexpr std::string_view MUSIC = "interface.music", SOUND = "interface.sound", VOLUME = "interface.volume";

void AudioSettings::OnCreated() {
    sInst = this;
    Init();
}

void AudioSettings::OnZelDestroy() {
    DisconnectEvents();
    if (sInst == this) sInst = nullptr;
    ZelBehaviour::OnZelDestroy();
}

void AudioSettings::Init() {
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    settings.OnAudioSettingChanged.Add<&AudioSettings::OnAudioSettingsChanged>(this);
    settings.OnClientSettingsLoadedCallback.Add<&AudioSettings::OnClientSettingsLoaded>(this);
}

void AudioSettings::DisconnectEvents() {
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    settings.OnAudioSettingChanged.Remove<&AudioSettings::OnAudioSettingsChanged>(this);
    settings.OnClientSettingsLoadedCallback.Remove<&AudioSettings::OnClientSettingsLoaded>(this);
}

void AudioSettings::OnClientSettingsLoaded() {
    ClientSettingsManager::Inst().OnClientSettingsLoadedCallback.Remove<&AudioSettings::OnClientSettingsLoaded>(this);
    for (std::string_view key : {MUSIC, SOUND, VOLUME}) OnAudioSettingsChanged(key);
}

void AudioSettings::OnAudioSettingsChanged(std::string_view key) {
    const ClientSettingsManager& settings = ClientSettingsManager::Inst();
    bool isOff = false;
    float volume = 0;
    if (key == MUSIC && settings.TryGetSetting(key, isOff)) SetMuteMusic(isOff);
    if (key == SOUND && settings.TryGetSetting(key, isOff)) SetMuteSound(isOff);
    // The volume is rounded up to a multiple of 0.01. Subtracting 0.001 keeps 0.3 from becoming 0.31, as a float stores
    // it as slightly more.
    if (key == VOLUME && settings.TryGetSetting(key, volume)) SetGlobalVolume(std::ceil(volume * 100 - 0.001f) / 100);
}

template <class F> void AudioSettings::Change(bool& value, bool mute, F isConcerned) {
    if (std::exchange(value, mute) == mute) return;
    for (SoundObject* sound : std::vector(AudioEngine::Inst().UsedChannels()) | std::views::reverse)
        if (isConcerned(sound->Category())) sound->FadeOut();
    if (&value == &mMuteSound) AudioEngine::PlayBank("uiselect");  // the player hears that sounds are on again
    OnMuteChanged.Raise();
}

void AudioSettings::SetMute(bool mute) {
    Change(mMute, mute, [](const AudioCategoryParams*) { return true; });
}

void AudioSettings::SetMuteMusic(bool mute) {
    Change(mMuteMusic, mute, [](const AudioCategoryParams* category) {
        return category && category->MuteGroup == CategoryMuteGroup::Music;
    });
}

void AudioSettings::SetMuteSound(bool mute) {
    Change(mMuteSound, mute, [](const AudioCategoryParams* category) {
        return category && category->MuteGroup == CategoryMuteGroup::Sound;
    });
}

}  // namespace qd
