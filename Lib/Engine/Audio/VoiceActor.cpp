#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"

namespace qd {

constexpr double LOAD_TIMEOUT = 120;  // in seconds

VoiceActor::Slot* VoiceActor::Find(int voice) {
    const bool exists = voice >= 1 && voice <= NUM_VOICE_ACTORS;
    DebugUtils::Assert(exists, "There is no voice ", voice);
    return exists ? &mSlots[static_cast<size_t>(voice - 1)] : nullptr;
}

void VoiceActor::Play(int voice, std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position,
    Ref<SoundObjectCallback> onPlay, Ref<SoundObjectCallback> onDispose) {
    Slot* slot = Find(voice);
    if (!slot) return;
    const bool speaks = slot->Line && !slot->Line->IsOver();
    if (speaks && slot->IsLocked) return;
    const double now = TimeManager::GetGameTimeSeconds();
    if (slot->Line && slot->Line->BankName == bank && now - slot->Time < EVENT_TIMEOUT) return;

    const Ref<SoundInitParams> request = AudioEngine::Inst().GetSoundFromBankName(bank, provider);
    if (speaks) {
        if (slot->Line->EventObject == request->EventObject) return;
        slot->Line->FadeOut();
    }
    if (!request->IsValid) return log.Info("Could not get vo event from bank: ", bank);
    if (dot(position, position) >= 1e-10f) request->SetPos(position);
    if (onPlay) request->OnPlay.push_back(std::move(onPlay));
    if (onDispose) request->OnDispose.push_back(std::move(onDispose));
    request->OnSkipped.push_back(Call::Make<&VoiceActor::Forget>(this, voice));
    *slot = {request, now};
    AudioEngine::Inst().Play(request);
}

// Called if the last line of this voice wasn't played. The voice may then say it again before `EVENT_TIMEOUT` is over.
void VoiceActor::Forget(int voice) {
    Slot* slot = Find(voice);
    if (slot && slot->Line && slot->Line->IsOver()) *slot = {};
}

void VoiceActor::LockVO(int voice) {
    Slot* slot = Find(voice);
    if (slot && slot->Line && !slot->Line->IsOver()) slot->IsLocked = true;
}

// Also clears the slots: the callbacks of their requests keep this object alive.
void VoiceActor::Dispose() {
    mSlots = {};
    Singleton::Dispose();
}

// ---- CharacterVoiceManager ----

void CharacterVoiceManager::Play(std::string_view bank) { Play(AudioEngine::Inst().GetSoundFromBankName(bank)); }

void CharacterVoiceManager::Play(const Ref<SoundInitParams>& request) {
    if (!request || !request->IsValid || IsVoicePlaying()) return;
    mVoice = request;
    mSoundLoadTimeout = New<ScheduledCall>(Call::Make<&CharacterVoiceManager::OnSoundLoadTimeout>(this), LOAD_TIMEOUT);
    AudioEngine::Inst().Play(request);
}

void CharacterVoiceManager::OnSoundLoadTimeout() {
    if (!mVoice || !mVoice->IsPending()) return;
    log.Info("Requested sound never loaded ", mVoice->BankName);
    mVoice->Cancel();
}

void CharacterVoiceManager::Dispose() {
    mVoice = nullptr;
    Singleton::Dispose();
}

}  // namespace qd
