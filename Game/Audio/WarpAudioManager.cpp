/*
 * Plays the sounds of warps: single sounds at a fixed place, and dynamic ones whose volume and
 * pitch follow the warp's progress. A dynamic sound is listed with its warp, and its callbacks
 * find the entry by id: one sets the fades when the sound begins, the other removes the entry when
 * it is disposed and plays the end sound. Stopping or cancelling only starts a fade-out.
 */
#include "Game/Audio/WarpAudioManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"

namespace qd {

Ref<SoundInitParams> WarpAudioManager::PlayAt(std::string_view bank, const Vector3& position) {
    if (bank.empty()) return nullptr;
    const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName(bank);
    sound->SetPos(position);
    // Sounds that have ended are dropped whenever a new one is added, so the list doesn't grow
    // without limit.
    std::erase_if(mStaticSounds, [](const Ref<SoundInitParams>& other) { return other->IsOver(); });
    mStaticSounds.push_back(sound);
    AudioEngine::Inst().Play(sound);
    return sound;
}

void WarpAudioManager::PlayStaticWarpSound(const WarpSounds& warp) { PlayAt(warp.WarpBank, warp.Position); }

void WarpAudioManager::PlayDynamicWarpSound(const WarpSounds& warp) {
    // The start sound belongs to the beginning of a warp only. One first shown at a progress of
    // 0.5 goes without it.
    if (warp.Progress <= 0.01f) PlayAt(warp.StartBank, warp.Position);
    const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName(warp.WarpBank);
    std::erase_if(mDynamicWarpInfos, [](const WarpAudioInfo& info) { return info.Sound->IsOver(); });
    // The entry must exist before the sound is played, since `OnDynamicWarpSoundPlayed` sets no
    // fades without it.
    mDynamicWarpInfos.push_back({warp, sound});
    sound->Id = warp.Id;
    sound->CanRepeat = true;
    sound->SetPos(warp.Position);
    sound->OnPlay.push_back(SoundObjectCallback::Make<&WarpAudioManager::OnDynamicWarpSoundPlayed>(
        this, TimeManager::GetGameTimeSeconds()));
    sound->OnDispose.push_back(SoundObjectCallback::Make<&WarpAudioManager::OnDynamicWarpSoundDisposed>(this));
    AudioEngine::Inst().Play(sound);
}

WarpAudioManager::WarpAudioInfo* WarpAudioManager::Find(std::string_view id) {
    const auto found = std::ranges::find(
        mDynamicWarpInfos, id, [](const WarpAudioInfo& info) -> std::string_view { return info.Warp.Id; });
    return found == mDynamicWarpInfos.end() ? nullptr : &*found;
}

// Changes the sound's volume and pitch little by little until the warp ends. A sound that begins late has the volume
// and pitch of that moment.
void WarpAudioManager::OnDynamicWarpSoundPlayed(SoundObject& sound, double shownAt) {
    const WarpAudioInfo* info = Find(sound.Id());
    // This also keeps a duration of 0 out of the division below.
    if (!info || info->Warp.Duration <= 0) return;
    const auto waited = static_cast<float>(TimeManager::GetGameTimeSeconds() - shownAt);
    // With a progress of 0.2, a duration of 10 and a wait of 3 seconds, the progress is 0.5 and 5
    // seconds remain.
    const float progress = std::clamp(info->Warp.Progress + waited / info->Warp.Duration, 0.0f, 1.0f),
                remaining = info->Warp.Duration * (1 - progress);
    sound.CustomFadeVolume(remaining, progress);
    sound.CustomFadePitch(remaining, progress);
}

void WarpAudioManager::OnDynamicWarpSoundDisposed(SoundObject& sound) {
    const WarpAudioInfo* info = Find(sound.Id());
    if (!info) return;
    // A copy, because the entry is erased before the bank is used. For a cancelled warp it is
    // empty, and `PlayAt` then plays nothing.
    const std::string last = info->WarpCancelled ? std::string() : info->Warp.EndBank;
    mDynamicWarpInfos.erase(mDynamicWarpInfos.begin() + (info - mDynamicWarpInfos.data()));
    PlayAt(last, sound.Position());
}

// The end sound still follows once the faded sound is disposed; `CancelWarpSound` prevents that.
void WarpAudioManager::StopWarpSound(std::string_view id) {
    if (const WarpAudioInfo* info = Find(id)) info->Sound->FadeOut();
}

void WarpAudioManager::CancelWarpSound(std::string_view id) {
    WarpAudioInfo* info = Find(id);
    if (!info) return;
    // Set before the fade begins, so that the dispose callback sees it however soon it comes.
    info->WarpCancelled = true;
    info->Sound->FadeOut();
}

void WarpAudioManager::StopAllSounds() {
    for (const WarpAudioInfo& info : mDynamicWarpInfos) info.Sound->FadeOut();
    for (const Ref<SoundInitParams>& sound : mStaticSounds) sound->FadeOut();
}

void WarpAudioManager::Dispose() {
    StopAllSounds();
    // With the entries gone, a sound that is disposed later finds none and plays no end sound.
    mDynamicWarpInfos.clear();
    mStaticSounds.clear();
    Disposable::Dispose();  // from now on, this object isn't told when a sound ends
}

}  // namespace qd
