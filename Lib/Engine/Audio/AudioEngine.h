#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include <set>

namespace qd {

class IAudioPropertyProvider;
class SoundLibrary;

// Plays every sound of the game. Mostly this is all it takes:
//
//     AudioEngine::PlayBank("uicollect");
//     AudioEngine::PlayBank("objectloop", controller, position);
//
// To keep a sound, or to be told when it ends, get a request from `GetSoundFromBankName`, set it up and give it to
// `Play`. There are 32 channels. When all are in use, a new sound replaces a less important or farther one, or is
// skipped. Main thread.
class AudioEngine : public Singleton<AudioEngine> {
public:
    // After one of these banks has played, it can't play again for so many seconds of game time.
    static constexpr double AUDIO_BANK_LIMIT_TIMEOUT = 1;
    static constexpr std::string_view LIMITED_AUDIO_BANK_NAMES[] = {
        "uimoduleupgradecomplete", "uimissioncomplete", "uirepaircomplete"};

    AudioEngine();
    ~AudioEngine() override;
    void Init();              // call it once the game's content is there; before that nothing is played
    void Update();            // once a frame
    void Dispose() override;  // ends every sound, and calls its `OnDispose`
    bool IsInited() const { return mInited; }

    static void PlayBank(std::string_view bank, const IAudioPropertyProvider* provider = nullptr);
    static void PlayBank(std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position);

    // Never null, but `IsValid` is false when there is nothing to play for this provider.
    Ref<SoundInitParams> GetSoundFromBankName(std::string_view bank, const IAudioPropertyProvider* provider = nullptr);
    Ref<SoundInitParams> GetSoundFromBankName(std::string_view bank, std::string_view key, std::string_view value);
    Ref<SoundInitParams> GetSoundFromEventName(std::string_view event);
    // `playToken` identifies the object to which the sound belongs.
    void Play(const Ref<SoundInitParams>& request, std::string_view playToken = {});
    void Cancel(SoundInitParams& request);

    bool BankDescrExist(std::string_view bank);
    bool EventDescrExist(std::string_view event) const;

    Vector3 ListenerPosition{0};
    // Channels that are in use, in the order in which they were taken.
    const std::vector<SoundObject*>& UsedChannels() const { return mUsedChannels; }
    size_t NumFreeChannels() const { return mFreeChannels.size(); }
    // from 0 to 1: how far other categories are turned down, see `IsHeardOverOthers`
    float StepBack() const { return mStepBack; }

    // ---- Diagnostics
    std::string GetChannelInfo(int column) const;  // 1 or 2
    void AddSoundEventTracking(std::string_view event) { mTracked.push_back({std::string(event)}); }
    size_t NumEventsTracked() const { return mTracked.size(); }
    std::string GetSoundEventTrackingInfo() const;

    // Runs the callbacks one after another. An exception is logged, and the next callback runs all the same.
    static void Tell(std::vector<Ref<SoundObjectCallback>> calls, SoundObject& sound);

private:
    static constexpr Logger log = Log::GetLoggerForClass<AudioEngine>();
    // A sound that hasn't begun: its clip is loading, or its delay runs.
    struct Start : ZelObject {
        Ref<SoundInitParams> Request;
        std::string PlayToken;
        double RequestTime = 0, Due = 0;  // seconds since the program started
        Ref<AudioClip> Clip;
    };
    struct LimitedAudioBankInfo {
        std::string BankName;
        double RemoveTimeStamp;  // seconds of the game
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
    void TakeOver(const SoundInitParams& request);
    void PlaySoundInternal(Start& start);
    void End(Start& start);  // removes a sound that was waiting: it has begun, or never will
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
    std::set<std::string, std::less<>> mReported;  // faults of the content that were reported: each is reported once
    // The time at which the last free channel was taken, or at which this was last reported. Below 0 while there are
    // free channels.
    double mChannelFullTime = -1;
    bool mChannelFullTriggered = false;
    float mStepBack = 0;
};

}  // namespace qd
