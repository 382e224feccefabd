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
// Whoever wants to hold the sound, or to hear of its end, prepares a request with `GetSoundFromBankName`, sets it up
// and gives it to `Play`. There are 32 channels. Once all are taken, a sound takes over that of a less important or
// farther one, or is skipped. Main thread.
class AudioEngine : public Singleton<AudioEngine> {
public:
    // Seconds of the game in which the banks below don't start again.
    static constexpr double AUDIO_BANK_LIMIT_TIMEOUT = 1;
    static constexpr std::string_view LIMITED_AUDIO_BANK_NAMES[] = {
        "uimoduleupgradecomplete", "uimissioncomplete", "uirepaircomplete"};

    AudioEngine();
    ~AudioEngine() override;
    void Init();              // once the game's content is there; until then nothing plays
    void Update();            // once a frame
    void Dispose() override;  // ends every sound, and tells its owner
    bool IsInited() const { return mInited; }

    static void PlayBank(std::string_view bank, const IAudioPropertyProvider* provider = nullptr);
    static void PlayBank(std::string_view bank, const IAudioPropertyProvider* provider, const Vector3& position);

    // Never null, but not valid when there is nothing to play for this provider.
    Ref<SoundInitParams> GetSoundFromBankName(std::string_view bank, const IAudioPropertyProvider* provider = nullptr);
    Ref<SoundInitParams> GetSoundFromBankName(std::string_view bank, std::string_view key, std::string_view value);
    Ref<SoundInitParams> GetSoundFromEventName(std::string_view event);
    // `playToken` says whose sound it is.
    void Play(const Ref<SoundInitParams>& request, std::string_view playToken = {});
    void Cancel(SoundInitParams& request);

    bool BankDescrExist(std::string_view bank);
    bool EventDescrExist(std::string_view event) const;

    Vector3 ListenerPosition{0};
    // Channels that are in use, in the order in which they were taken.
    const std::vector<SoundObject*>& UsedChannels() const { return mUsedChannels; }
    size_t NumFreeChannels() const { return mFreeChannels.size(); }
    float StepBack() const { return mStepBack; }  // from 0 to 1: how far others are lowered, see `IsHeardOverOthers`

    // ---- Diagnostics
    std::string GetChannelInfo(int column) const;  // 1 or 2
    void AddSoundEventTracking(std::string_view event) { mTracked.push_back({std::string(event)}); }
    size_t NumEventsTracked() const { return mTracked.size(); }
    std::string GetSoundEventTrackingInfo() const;

    // Makes the calls one after another; one that throws is logged and stops no other.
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
    void End(Start& start);  // removes a sound from those that wait: it has begun, or never will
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
    // Since when all channels are in use, or since that was last reported; below 0 when there are free ones.
    double mChannelFullTime = -1;
    bool mChannelFullTriggered = false;
    float mStepBack = 0;
};

}  // namespace qd
