#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include <set>

namespace qd {

class IAudioPropertyProvider;
class SoundLibrary;

// Plays all sounds of the game. Usually one call is enough:
//     AudioEngine::PlayBank("uicollect");
//     AudioEngine::PlayBank("objectloop", controller, position);
// A bank is a set of sounds, from which one is chosen. To stop a sound early, or to be notified when it ends, get a
// request from `GetSoundFromBankName`, change it and pass it to `Play`. At most 32 sounds play at once. Beyond that, a
// new sound replaces a less important or more distant one, or isn't played. Main thread.
class AudioEngine : public Singleton<AudioEngine> {
public:
    // these banks aren't played again within this time, in seconds
    static constexpr double AUDIO_BANK_LIMIT_TIMEOUT = 1;
    static constexpr std::string_view LIMITED_AUDIO_BANK_NAMES[] = {
        "uimoduleupgradecomplete", "uimissioncomplete", "uirepaircomplete"};

    AudioEngine();
    ~AudioEngine() override;
    void Init();              // before this call nothing is played
    void Update();            // call this once a frame
    void Dispose() override;  // stops all sounds, which calls their `OnDispose`
    bool IsInited() const { return mInited; }

    static void PlayBank(std::string_view bank, const IAudioPropertyProvider* provider = nullptr);
    static void PlayBank(std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position);

    // These never return null. If there is nothing to play, `IsValid` of the result is false. The properties of
    // `provider` can influence which sound is chosen.
    Ref<SoundInitParams> GetSoundFromBankName(std::string_view bank, const IAudioPropertyProvider* provider = nullptr);
    Ref<SoundInitParams> GetSoundFromBankName(std::string_view bank, std::string_view key, std::string_view value);
    Ref<SoundInitParams> GetSoundFromEventName(std::string_view event);
    // `playToken` identifies the object that makes the sound.
    void Play(const Ref<SoundInitParams>& request, std::string_view playToken = {});
    void Cancel(SoundInitParams& request);

    bool BankDescrExist(std::string_view bank);
    bool EventDescrExist(std::string_view event) const;

    Vector3 ListenerPosition{0};
    // in the order in which they began to play
    const std::vector<SoundObject*>& UsedChannels() const { return mUsedChannels; }
    size_t NumFreeChannels() const { return mFreeChannels.size(); }
    // Sounds become quieter while an important one plays (see `DucksOthers`). 0 stands for their normal volume, 1 for
    // their `DuckedVolume`.
    float Ducking() const { return mDucking; }

    // ---- Diagnostics
    // for developers: the first or the second column of a list of all channels
    std::string GetChannelInfo(int column) const;
    void AddSoundEventTracking(std::string_view event) { mTracked.push_back({std::string(event)}); }
    size_t NumEventsTracked() const { return mTracked.size(); }
    std::string GetSoundEventTrackingInfo() const;

    // Runs all callbacks, even if one of them throws an exception, which is logged.
    static void Tell(std::vector<Ref<SoundObjectCallback>> calls, SoundObject& sound);

private:
    static constexpr Logger log = Log::GetLoggerForClass<AudioEngine>();
    // A sound that hasn't begun to play, because it is being loaded or has a delay.
    struct Start : ZelObject {
        Ref<SoundInitParams> Request;
        std::string PlayToken;
        double RequestTime = 0, Due = 0;  // in seconds since the client was started
        Ref<AudioClip> Clip;
    };
    struct LimitedAudioBankInfo {
        std::string BankName;
        double RemoveTimeStamp;  // in seconds of `GetGameTimeSeconds`
    };
    struct TrackedSoundInfo {
        std::string EventName;
        int TimesPlayed = 0, Playing = 0;
    };
    Ref<SoundInitParams> Prepare(std::string_view bank, auto pickEvent);
    bool IsMuted(const SoundInitParams& request) const;
    bool IsBankNameCurrentlyPlaying(std::string_view bank);
    void OnSoundLoaded(Ref<ZelObject> clip, Start& start);
    void OnSoundMissing(std::string_view url, Start& start);
    bool IsPending(const Start& start) const;
    void ManageChannels(Start& start);
    std::string FindReasonToSkip(const SoundInitParams& request) const;
    void StopLessImportantSound(const SoundInitParams& request);
    void PlaySoundInternal(Start& start);
    void End(Start& start);  // removes the sound from `mStarts`
    void Skip(SoundInitParams& request);
    void ReturnUsedChannel(SoundObject& sound);
    void UpdateStepBack();
    void Watch();
    bool IsNew(std::string_view problem) { return mReported.emplace(problem).second; }

    bool mInited = false;
    Ref<SoundLibrary> mSoundLibrary;
    Ref<SceneObject> mRoot;
    std::vector<SoundObject*> mChannels, mFreeChannels, mUsedChannels;
    std::vector<Ref<Start>> mStarts;
    std::vector<LimitedAudioBankInfo> mCurrentlyLimitedAudioBanks;
    std::vector<TrackedSoundInfo> mTracked;
    // errors in sound files and their parameters; each is reported only once
    std::set<std::string, std::less<>> mReported;
    // When the last free channel was taken, or when the log last reported that all channels are in use. Negative while
    // a channel is free.
    double mChannelFullTime = -1;
    bool mChannelFullTriggered = false;
    float mDucking = 0;
};

}  // namespace qd
