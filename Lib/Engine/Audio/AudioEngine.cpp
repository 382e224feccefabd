/*
 * Plays sounds on a fixed set of channels created once in `Init`. A request is prepared from a
 * bank or event name, and `Play` either skips it or lists a `Start` in `mStarts` while its clip is
 * loaded. Once the clip is there and the delay is over, `OnSoundLoaded` or `Update` hands the
 * start to `ManageChannels`, which takes a free channel, stops a less important sound to get one,
 * or skips the request. Channels come back through `ReturnUsedChannel`. Callbacks may call the
 * engine again, so loops that run them copy their list or begin anew.
 */
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioSettings.h"
#include "Lib/Engine/Audio/SoundLibrary.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Platform/Base/Random.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

constexpr double LONGEST_FULL = 30;  // seconds for which all channels can be in use before this is reported
constexpr float STEP_BACK_SECONDS = 0.03f, RETURN_SECONDS = 0.4f;

static double Now() { return TimeManager::GetRealTimeSinceStartup(); }

AudioEngine::AudioEngine() = default;
AudioEngine::~AudioEngine() = default;

void AudioEngine::Init() {
    if (mInited || IsDisposed()) return;
    log.Trace("AudioEngine.Init");
    mSoundLibrary = New<SoundLibrary>();
    mRoot = New<SceneObject>("AudioChannels");
    const AudioSettings* settings = AudioSettings::Inst();
    for (int i = 1; i <= (settings ? settings->AudioChannels() : 32); ++i) {
        SoundObject& channel = New<SceneObject>("AudioChannel_" + ToText(i), mRoot.Get())->Add<SoundObject>();
        channel.OnEnded.Add<&AudioEngine::ReturnUsedChannel>(this);
        mChannels.push_back(&channel);
    }
    mFreeChannels = mChannels;
    mInited = true;
}

void AudioEngine::Dispose() {
    if (mInited) {
        log.Trace("AudioEngine.Dispose");
        mInited = false;  // prevents callbacks from starting another sound
        while (!mStarts.empty()) Cancel(*mStarts.back()->Request);
        // Loops over a copy because a sound that ends comes back through `ReturnUsedChannel`,
        // which erases it from `mUsedChannels`.
        for (SoundObject* sound : std::vector(mUsedChannels)) sound->Stop();
        mUsedChannels.clear();
        mChannels.clear();
        mFreeChannels.clear();
        SafeDispose(mRoot);
        mSoundLibrary = nullptr;
    }
    Singleton::Dispose();
}

// ---- Preparing requests ----

void AudioEngine::PlayBank(std::string_view bank, const IAudioPropertyProvider* provider) {
    if (AudioEngine& engine = Inst(); engine.mInited) engine.Play(engine.GetSoundFromBankName(bank, provider));
}

void AudioEngine::PlayBank(std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position) {
    AudioEngine& engine = Inst();
    if (!engine.mInited) return;
    const Ref<SoundInitParams> request = engine.GetSoundFromBankName(bank, provider);
    request->SetPos(position);
    engine.Play(request);
}

// Fills the request as far as it gets, so that callers can tell the cases apart: without a
// `BankObject` the bank wasn't found or the engine isn't running, without an `EventObject` no
// event matched. A `SILENT` event sets both but leaves the request invalid, so `Play` skips it
// without an error.
Ref<SoundInitParams> AudioEngine::Prepare(std::string_view bank, auto pickEvent) {
    const auto request = New<SoundInitParams>();
    request->BankName = bank;
    if (!mInited) return log.Warn("There is no sound yet for ", bank), request;
    request->BankObject = mSoundLibrary->GetBank(bank);
    if (!request->BankObject) {
        constexpr std::string_view KEY =
            "Error.Data.AudioEngine.GetSoundFromBankName Could not find audio bank description";
        if (IsNew(bank)) log.Remote(KEY, "Could not find audio bank description ", bank);
        return request;
    }
    request->EventObject = pickEvent(*request->BankObject);
    if (!request->EventObject) return request;
    request->EventName = request->EventObject->Name;
    request->IsValid = request->EventName != AudioEventParams::SILENT;
    return request;
}

Ref<SoundInitParams> AudioEngine::GetSoundFromBankName(std::string_view bank, const IAudioPropertyProvider* provider) {
    const Ref<SoundInitParams> request = Prepare(
        bank, [&](const AudioBankParams& found) { return found.PickEvent(provider); });
    constexpr std::string_view KEY = "Error.Data.AudioEngine.GetSoundFromBankName Could not find event object";
    // `IsNew` comes last because it also records the name. Asked earlier, it would use up the
    // single report of a bank that has no problem yet. An unknown bank has already been reported
    // by `Prepare`.
    if (request->BankObject && !request->EventObject && IsNew(bank))
        log.Remote(KEY, "Could not find event object ", bank);
    return request;
}

Ref<SoundInitParams> AudioEngine::GetSoundFromBankName(
    std::string_view bank, std::string_view key, std::string_view value) {
    return Prepare(bank, [&](const AudioBankParams& found) { return found.PickEventByKeyAndValue(key, value); });
}

Ref<SoundInitParams> AudioEngine::GetSoundFromEventName(std::string_view event) {
    const auto request = New<SoundInitParams>();
    request->EventName = event;
    if (!mInited) return log.Warn("There is no sound yet for ", event), request;
    request->EventObject = mSoundLibrary->GetEvent(event);
    if (!request->EventObject) {
        constexpr std::string_view KEY = "Error.Data.AudioEngine.GetSoundFromEventName Could not find event object";
        if (IsNew(event)) log.Remote(KEY, "Could not find event object ", event);
        return request;
    }
    WeakRef<const AudioBankParams>& bank = request->EventObject->BankObject;
    if (!bank) bank = mSoundLibrary->GetBank(request->EventObject->BankName);
    request->BankObject = bank.Hold();
    // An event without a bank can't be played, since `IsMuted`, `FindReasonToSkip` and
    // `PlaySoundInternal` read `BankObject` without a test.
    request->IsValid = static_cast<bool>(request->BankObject);
    if (request->IsValid) request->BankName = request->EventObject->BankName;
    return request;
}

bool AudioEngine::BankDescrExist(std::string_view bank) { return mInited && mSoundLibrary->GetBank(bank); }

bool AudioEngine::EventDescrExist(std::string_view event) const { return mInited && mSoundLibrary->HasEvent(event); }

// ---- Starting requested sounds ----

void AudioEngine::Tell(std::vector<Ref<SoundObjectCallback>> calls, SoundObject& sound) {
    // `calls` was passed by value, so a callback may change the list it came from without
    // disturbing this loop.
    for (const auto& call : calls) {
        try {
            call->Process(sound);
        } catch (const std::exception& error) {
            log.Remote("Error.AudioEngine.Callback", "A call of a sound failed: ", error);
        }
    }
}

void AudioEngine::Skip(SoundInitParams& request) {
    for (const Ref<Call>& call : std::vector(request.OnSkipped)) {
        try {
            call->Process();
        } catch (const std::exception& error) {
            log.Remote("Error.AudioEngine.Callback", "A call of a skipped sound failed: ", error);
        }
    }
}

bool AudioEngine::IsMuted(const SoundInitParams& request) const {
    const AudioSettings* settings = AudioSettings::Inst();
    if (!settings) return false;
    const Ref<const AudioCategoryParams>& category = request.BankObject->CategoryObject;
    return settings->Mute()
        || (category
            && (category->MuteGroup == CategoryMuteGroup::Music ? settings->MuteMusic() : settings->MuteSound()));
}

// Whether a sound of this bank was played a short time ago. If the oldest entry of the list has expired, this function
// only removes that entry and returns false.
bool AudioEngine::IsBankNameCurrentlyPlaying(std::string_view bank) {
    auto& limited = mCurrentlyLimitedAudioBanks;
    for (auto entry = limited.begin(); entry != limited.end(); ++entry) {
        if (TimeManager::GetGameTimeSeconds() >= entry->RemoveTimeStamp) return limited.erase(entry), false;
        if (entry->BankName == bank) return true;
    }
    return false;
}

void AudioEngine::Play(const Ref<SoundInitParams>& request, std::string_view playToken) {
    if (!request) return;
    // Without a file, `URL` would divide by zero or read from an empty list, so the request is
    // made invalid before it gets there.
    if (request->IsValid && request->EventObject->AssetURLS.empty()) {
        if (IsNew(request->EventName)) log.Error("The sound has no clip: ", request->EventName);
        request->IsValid = false;
    }
    if (!mInited || !request->IsValid || IsMuted(*request)) return Skip(*request);
    if (std::ranges::find(LIMITED_AUDIO_BANK_NAMES, request->BankName) != std::end(LIMITED_AUDIO_BANK_NAMES)) {
        if (IsBankNameCurrentlyPlaying(request->BankName)) return Skip(*request);
        // The time counts from the request, not from when the sound is heard. A request at 10.0 s
        // blocks its bank until 11.0 s, or until `ReturnUsedChannel` removes the entry because a
        // sound of this bank has ended.
        mCurrentlyLimitedAudioBanks.push_back(
            {request->BankName, TimeManager::GetGameTimeSeconds() + AUDIO_BANK_LIMIT_TIMEOUT});
    }
    const auto start = New<Start>();
    start->Request = request;
    start->PlayToken = playToken;
    start->RequestTime = Now();
    // The start has to be listed before `Load` is called, because both callbacks ignore a start
    // that `IsPending` doesn't find.
    mStarts.push_back(start);
    ++request->mPending;
    request->URL = request->EventObject->URL();
    DataManager::Inst().Load("GameAssets/" + request->URL + ".wav",
        DataManager::LoadedCall::Make<&AudioEngine::OnSoundLoaded>(this, start),
        DataManager::ErrorCall::Make<&AudioEngine::OnSoundMissing>(this, start));
}

// Tells a late load from a current one: `Cancel` and `Dispose` remove starts from the list, while
// their loads may still report back.
bool AudioEngine::IsPending(const Start& start) const {
    return std::ranges::any_of(mStarts, [&](const Ref<Start>& pending) { return pending.Get() == &start; });
}

// `mStarts` may hold the last reference, so a caller that uses `start` afterwards must keep its
// own. Call this once for each start, or `mPending` no longer matches the number of listed starts.
void AudioEngine::End(Start& start) {
    --start.Request->mPending;
    std::erase_if(mStarts, [&](const Ref<Start>& pending) { return pending.Get() == &start; });
}

void AudioEngine::Cancel(SoundInitParams& request) {
    // A request that was played several times can have several starts; `Skip` runs once for each.
    // Sounds that are already playing aren't stopped here. The reference keeps the request alive
    // while its starts are removed.
    const Ref<SoundInitParams> kept = &request;
    for (size_t i = 0; i < mStarts.size();) {
        const Ref<Start> start = mStarts[i];
        if (start->Request != kept) {
            ++i;
            continue;
        }
        End(*start);
        Skip(request);
        i = 0;  // a callback may have changed the list
    }
}

void AudioEngine::OnSoundMissing(std::string_view url, Start& start) {
    if (!IsPending(start)) return;
    if (IsNew(url)) log.Error("Error.Data.AudioEngine.OnSoundLoaded: there is no clip ", url);
    const Ref<SoundInitParams> request = start.Request;
    End(start);
    Skip(*request);
}

void AudioEngine::OnSoundLoaded(Ref<ZelObject> clip, Start& start) {
    if (!IsPending(start)) return;
    start.Clip = dynamic_cast<AudioClip*>(clip.Get());
    if (!start.Clip || start.Clip->HasFailed()) return OnSoundMissing(start.Request->URL, start);
    const AudioEventParams& event = *start.Request->EventObject;
    // Example: `Delay` 200, `DelayRandom` 50 and `DelayIncrease` 100 give 250 to 350 ms. After a
    // request at 10.0 s the sound is due between 10.25 and 10.35 s. If loading lasts until 10.4 s,
    // it begins at once.
    const float delay = start.Request->IgnoreDelay ? 0
                                                   : start.Request->DelayIncrease
            + static_cast<float>(event.Delay + Random::Shared().Range(-event.DelayRandom, event.DelayRandom));
    // the delay counts from the request, so it includes the time for loading
    start.Due = start.RequestTime + delay / 1000;
    if (start.Due - Now() <= 0.001) ManageChannels(start);
}

void AudioEngine::ManageChannels(Start& start) {
    const Ref<Start> kept = &start;
    const Ref<SoundInitParams> request = start.Request;
    // Removed before anything else happens, so that neither a callback nor `Update` can start the
    // same sound twice, and an exception doesn't leave it in the list.
    End(start);
    try {
        const std::string reason = FindReasonToSkip(*request);
        if (reason.empty()) {
            // `StopLessImportantSound` may find nothing to stop, so the free list is tested again.
            // If it is still empty, the request is skipped below.
            if (mFreeChannels.empty()) StopLessImportantSound(*request);
            if (!mFreeChannels.empty()) return PlaySoundInternal(start);
        } else if (reason != "quietly" && IsNew(reason)) {
            log.Error(reason);
        }
    } catch (const std::exception& error) {
        log.Remote("CRITICAL.AudioEngine.ManageChannels", "Exception while managing channels: ", error);
    }
    Skip(*request);
}

std::string AudioEngine::FindReasonToSkip(const SoundInitParams& request) const {
    // An empty result means that the sound may play, "quietly" that it is skipped without a log
    // entry. Any other text is logged, but only once.
    const AudioBankParams& bank = *request.BankObject;
    if (!bank.PoolObject) return "No Pool for Bank: " + request.BankName + " for sound " + request.EventName;
    if (IsMuted(request)) return "quietly";  // the player has turned this kind of sound off since it was requested
    const AudioCategoryParams* category = bank.CategoryObject.Get();
    // Example: with a `MinimumEventRepeatTime` of 0.5, an event last played at 20.0 s is skipped
    // at 20.3 s unless `CanRepeat` is set. The time is kept per event, so requests from different
    // callers count together.
    const bool isTooSoon = category && !request.CanRepeat
        && Now() - request.EventObject->LastTimePlayed < category->MinimumEventRepeatTime;
    return (category && category->Volume <= 0.001f) || isTooSoon ? "quietly" : "";
}

// Stops a less important sound, so that the request gets its channel. Sounds with a higher priority number are less
// important. If the request's pool is full, only sounds of this pool can be stopped, and distant ones count as less
// important.
void AudioEngine::StopLessImportantSound(const SoundInitParams& request) {
    const AudioPoolParams& pool = *request.BankObject->PoolObject;
    const bool isPoolFull = static_cast<int>(pool.SoundObjects.size()) >= pool.Channels32;
    const Vector3 position = request.HasPositionBeenSet ? request.Pos() : ListenerPosition;
    // Example: in a full pool, a request with priority 5 at a distance of 10 scores 15. A playing
    // sound with priority 5 at a distance of 12 scores 17 and is stopped. If the pool isn't full,
    // both score 5 and the playing one stays, since a tie isn't enough.
    const float score = (isPoolFull ? glm::distance(position, ListenerPosition) : 0)
        + static_cast<float>(request.EventObject->Priority());
    // Both lists are in starting order, so this stops the oldest sound that scores higher, not the
    // one with the highest score.
    for (SoundObject* sound : isPoolFull ? pool.SoundObjects : mUsedChannels) {
        const AudioEventParams* event = sound->AudioEvent();
        if (sound->IsDisposing() || !event) continue;
        const float other = (isPoolFull ? sound->Distance() : 0) + static_cast<float>(std::max(event->Priority(), 0));
        if (other <= score) continue;
        // The loop runs over the live list, which `ReturnUsedChannel` changes when the sound ends,
        // so it must not go on after this.
        sound->Stop();
        return;
    }
}

void AudioEngine::PlaySoundInternal(Start& start) {
    SoundInitParams& request = *start.Request;
    // The caller has made sure that a channel is free. Channels are taken from the front and
    // returned at the back, so they are used in turn.
    SoundObject& sound = *mFreeChannels.front();
    mFreeChannels.erase(mFreeChannels.begin());
    mUsedChannels.push_back(&sound);
    if (mFreeChannels.empty()) mChannelFullTime = Now();
    if (!request.HasPositionBeenSet) request.SetPos(ListenerPosition);
    sound.Init(&request, start.Clip, start.PlayToken);
    if (!sound.Play()) {
        log.Warn("play failed: ", request.EventName);
        sound.Abandon();
        return Skip(request);
    }
    // Set all fields before `OnPlay` is called, since that callback may stop the sound.
    request.mSound = PlayingSound(sound);
    request.BankObject->PoolObject->SoundObjects.push_back(&sound);
    request.EventObject->LastTimePlayed = Now();
    for (TrackedSoundInfo& info : mTracked)
        if (info.EventName == request.EventName) {
            ++info.TimesPlayed;
            ++info.Playing;
        }
    Tell(request.OnPlay, sound);
}

void AudioEngine::ReturnUsedChannel(SoundObject& sound) {
    const SoundInitParams& request = *sound.Request();
    std::erase(request.BankObject->PoolObject->SoundObjects, &sound);
    const auto limited = std::ranges::find(
        mCurrentlyLimitedAudioBanks, request.BankName, &LimitedAudioBankInfo::BankName);
    if (limited != mCurrentlyLimitedAudioBanks.end()) mCurrentlyLimitedAudioBanks.erase(limited);
    // Tracking can be added while the event is already playing. `Playing` is then still 0 when the
    // sound ends and must not become negative.
    for (TrackedSoundInfo& info : mTracked)
        if (info.EventName == request.EventName && info.Playing) --info.Playing;
    std::erase(mUsedChannels, &sound);
    mFreeChannels.push_back(&sound);
    mChannelFullTime = -1;
    if (std::exchange(mChannelFullTriggered, false))
        log.Info("INFO.AudioEngine", "Channels had been full for 30 seconds and now freed from: ", request.BankName);
}

// ---- Each frame ----

void AudioEngine::Update() {
    if (!mInited) return;
    const double now = Now();
    for (size_t i = 0; i < mStarts.size();) {
        const Ref<Start> start = mStarts[i];
        // `Due` is 0 until the clip has been loaded, so the clip has to be tested as well.
        if (!start->Clip || start->Due > now) {
            ++i;
            continue;
        }
        ManageChannels(*start);
        i = 0;  // a callback may have changed the list
    }
    UpdateStepBack();
    Watch();
}

void AudioEngine::UpdateStepBack() {
    const bool isWanted = std::ranges::any_of(mUsedChannels, [](const SoundObject* sound) {
        return sound->IsPlaying() && sound->Category() && sound->Category()->DucksOthers;
    });
    // Example: with a frame of 0.015 s, ducking rises by 0.5 and is complete after two frames. On
    // the way back it falls by 0.0375 per frame, which takes 27 frames.
    const float step = TimeManager::GetDt() / (isWanted ? STEP_BACK_SECONDS : -RETURN_SECONDS);
    mDucking = std::clamp(mDucking + step, 0.0f, 1.0f);
}

void AudioEngine::Watch() {
    const AudioSettings* settings = AudioSettings::Inst();
    // A returned channel sets `mChannelFullTime` to -1, so the report means that none was returned
    // for more than 30 seconds. Nothing is reported while music or sounds are muted.
    if (mChannelFullTime < 0 || Now() - mChannelFullTime <= LONGEST_FULL
        || (settings && (settings->MuteMusic() || settings->MuteSound())))
        return;
    log.Info(GetChannelInfo(1), GetChannelInfo(2));
    log.Remote("ERROR.AudioEngine", "Channels have been full and no new clips scheduled for 30 seconds");
    mChannelFullTime = Now();
    mChannelFullTriggered = true;
}

// ---- Diagnostics

std::string AudioEngine::GetChannelInfo(int column) const {
    if (!mInited) return "\nChannel info: not initialised";
    if (column != 1 && column != 2) return {};
    // With 33 channels, the first column lists 1 to 16 and the second 17 to 33. The numbers match
    // the names given in `Init`.
    const size_t half = mChannels.size() / 2, first = column == 1 ? 0 : half,
                 last = column == 1 ? half : mChannels.size();
    std::string text;
    if (column == 1) text = fmt::format("\nChannel info: free {}/{}\n", mFreeChannels.size(), mChannels.size());
    for (size_t i = first; i < last; ++i) {
        const Ref<SoundInitParams>& request = mChannels[i]->Request();
        text += ToText(i + 1) + ": "
            + (request ? request->BankName + " | " + request->EventName + " | " + request->URL : "empty") + "\n";
    }
    return text;
}

std::string AudioEngine::GetSoundEventTrackingInfo() const {
    std::string text = "\nSound event info tracking:\n";
    for (size_t i = 0; i < mTracked.size(); ++i) {
        const TrackedSoundInfo& info = mTracked[i];
        const std::string name = info.Playing ? "<color=#00FFFFFF>" + info.EventName + "</color>" : info.EventName;
        text += fmt::format("{}: {} | {}\n", i + 1, name, info.TimesPlayed);
    }
    return text;
}

}  // namespace qd
