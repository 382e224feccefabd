#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Platform/Base/Slot.h"

namespace qd {

class ProxyFleet;

// Chooses music and ambience by the view that is shown, the number of fights that go on, and the intensity of the
// battle on the screen. Other classes report changes by calling its methods. Main thread.
class AudioStateMixer : public Singleton<AudioStateMixer>, public IAudioPropertyProvider {
public:
    enum class GameTheme { PEACE, COMBAT, INVASION };
    enum class GameScreen { BASE, PLANET, SECTOR, SPACE, ALIENSPACE };
    enum class MusicState { NONE, DEFAULT, ALIEN_TENSION, TENSION, COMBAT_LOW, COMBAT_HIGH, COMBAT_END, STING };

    // Classes in other folders provide these functions, as this folder can't include them.
    inline static Slot<bool()> IsAttackingAliens;
    inline static Slot<std::string()> SectorIndex;  // the index of the sector on the screen; empty when there is none
    // the audio theme of the sector on the screen; only sectors of events have one
    inline static Slot<std::string()> SectorAudio;

    void Init();
    void Update();
    void Dispose() override;

    const std::string& CurrentView() const { return mCurrentViewString; }
    // Call this after a view has opened. `view` is "base", "planet", "sector", "space" or "alienspace".
    void SetCurrentView(std::string_view view);
    GameTheme State() const { return mState; }
    GameScreen CurrentScreen() const { return mScreen; }
    int SecondaryStateInfo() const { return mSecondaryStateInfo; }
    void SetSecondaryStateInfo(int intensity);  // how hard a battle is: 0 tension, 1 low, 2 high, 3 its end

    void OnPeaceStateChanged(bool isPeace);
    void RefreshPeaceState();
    void ToggleEventStoreMusic(bool play);  // true when a dialog of an event opens, false when one closes
    void PlayMusicStinger(std::string_view bank);
    void PlayBattleOutcomeStinger(int outcome);  // 0: lost, 1: won, else a draw
    void TriggerCombatAlertSound();
    void OnFleetBattle(const ProxyFleet& fleet, bool begins);

    bool HasAudioProperty(std::string_view key, std::string_view value) const override;
    std::string GetAudioStateInfo() const;

private:
    static constexpr Logger log = Log::GetLoggerForClass<AudioStateMixer>();
    // The ambient sound of a view. It starts again whenever it has ended.
    struct Ambience {
        std::string_view Bank;
        Ref<SoundInitParams> Sound;
        double NextTry = 0;  // seconds since the program was started
    };
    struct Choice {
        std::string_view Bank;
        bool IsUrgent;  // begins at once, without the delay that the bank has
    };
    bool IsFight() const { return mState != GameTheme::PEACE; }
    bool HasStinger() const;
    void SetState(GameTheme theme, int intensity);
    void StopMusicForChange();  // so that other music can begin; has no effect while a stinger plays
    bool ShouldRefreshMusic() const;
    MusicState FindDesiredMusicState() const;
    Choice ChooseMusic() const;
    void PauseSometimes();
    void PlayCurrentMusic();
    void PlayDesiredMusicState();
    void StartAmbience();
    void StopAmbience();
    void OnMuteChanged();
    void OnBaseCombatStateChanged(bool isAttacked);

    bool mInitialized = false;
    std::string mCurrentViewString, mSectorAudio, mLastBankName;
    std::string mStinger;  // the bank of the last stinger, the short piece at a battle's end
    Ambience mAmbience[2] = {{"ambienceloop", nullptr}, {"ambienceoneshot", nullptr}};
    Ref<SoundInitParams> mBattleAlert;
    MusicState mMusicState = MusicState::NONE, mDesiredMusicState = MusicState::DEFAULT;
    GameTheme mState = GameTheme::PEACE;
    GameScreen mScreen = GameScreen::BASE;
    int mSecondaryStateInfo = 0, mLastPlayedSecondaryInfo = 0;
    int mCombatCount = 0;
    bool mIsBaseAttacked = false;
    bool mMusicStateDirty = false;
    double mPlayingSince = 0, mPausedUntil = 0;  // in seconds since the program was started
    int mEventDialogs = 0;
};

}  // namespace qd
