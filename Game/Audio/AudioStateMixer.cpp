/*
 * Keeps the screen, the theme, the intensity and the number of fights, and derives music and
 * ambience from them. Most reports only change this state and set `mMusicStateDirty`; the next
 * `Update` notices it in `ShouldRefreshMusic`, and `PlayCurrentMusic` then finds the music state
 * and the bank. The same fields answer `HasAudioProperty`, by which sound banks choose. `Update`
 * does nothing before `Init` or after `Dispose`.
 */
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/AudioSettings.h"
#include "Lib/Engine/Audio/MusicManager.h"
#include "Platform/Base/EnumNames.h"

namespace qd {

// In the order of `GameScreen`.
constexpr std::string_view VIEWS[] = {"base", "planet", "sector", "space", "alienspace"};
constexpr double NEXT_TRY = 1;  // seconds until the game tries again to play a sound that couldn't be played

// The general mute overrides the one for music or sound. While there are no settings, nothing is
// muted.
static bool IsMuted(bool (AudioSettings::*kind)() const) {
    const AudioSettings* settings = AudioSettings::Inst();
    return settings && (settings->Mute() || (settings->*kind)());
}

static bool IsOfAFight(std::string_view bank) {
    return bank.starts_with("musictension") || bank.starts_with("musiccombat");
}

void AudioStateMixer::Init() {
    // A second call must not add the handlers again, as each fight would then be counted twice.
    if (std::exchange(mInitialized, true)) return;
    if (AudioSettings* settings = AudioSettings::Inst())
        settings->OnMuteChanged.Add<&AudioStateMixer::OnMuteChanged>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&AudioStateMixer::OnBaseCombatStateChanged>(this);
    doors::Maps::OnFleetBattle.Add<&AudioStateMixer::OnFleetBattle>(this);
    doors::Maps::OnPeaceStateChanged.Add<&AudioStateMixer::OnPeaceStateChanged>(this);
}

void AudioStateMixer::Dispose() {
    mInitialized = false;
    for (Ambience& ambience : mAmbience)
        if (const Ref<SoundInitParams> sound = std::exchange(ambience.Sound, nullptr)) sound->Stop();
    Singleton::Dispose();
}

void AudioStateMixer::Update() {
    if (!mInitialized) return;
    PauseSometimes();
    if (ShouldRefreshMusic()) {
        PlayCurrentMusic();
        mMusicStateDirty = false;
    }
    const double now = TimeManager::GetRealTimeSinceStartup();
    for (Ambience& ambience : mAmbience) {
        if (!ambience.Sound || !ambience.Sound->IsOver() || now < ambience.NextTry) continue;
        ambience.NextTry = now + NEXT_TRY;
        AudioEngine::Inst().Play(ambience.Sound);
    }
}

// ---- The view that is shown ----

void AudioStateMixer::SetCurrentView(std::string_view view) {
    log.Info("CurrentView ", mCurrentViewString, " -> ", view);
    StopAmbience();
    mCurrentViewString = view;
    const GameScreen before = mScreen;
    // The position in `VIEWS` is the value of the enumerator: "sector" is at 2, which is `SECTOR`.
    // An unknown name leaves `mScreen` as it was.
    if (const auto found = std::ranges::find(VIEWS, view); found != std::end(VIEWS))
        mScreen = static_cast<GameScreen>(found - VIEWS);
    const std::string theme = SectorAudio();
    // The exchange stands on the left of `||`, so the new theme is stored even if the screen has
    // changed too.
    const bool isNew = std::exchange(mSectorAudio, theme) != theme || mScreen != before;
    mMusicStateDirty |= isNew;
    if (!IsFight()) {
        // In peace the intensity is the number of the screen. The music state is `DEFAULT` on
        // every screen then, so this number is what tells `PlayCurrentMusic` that the screen has
        // changed.
        SetSecondaryStateInfo(static_cast<int>(mScreen));
        if (isNew) StopMusicForChange();
    } else if (mScreen < GameScreen::SPACE) {
        // The intensity describes a battle in space, so it goes back to tension when the player
        // looks at a base, planet or sector.
        SetSecondaryStateInfo(0);
    }
    // Comes last because the sounds are requested with this object as property provider, and it
    // must answer for the new view.
    StartAmbience();
}

// Only picks the sounds; `Update` plays them, and a `NextTry` of 0 lets it do so without waiting.
void AudioStateMixer::StartAmbience() {
    if (IsMuted(&AudioSettings::MuteSound) || mCurrentViewString.empty()) return;
    for (Ambience& ambience : mAmbience) {
        const Ref<SoundInitParams> sound = AudioEngine::Inst().GetSoundFromBankName(ambience.Bank, this);
        ambience.Sound = sound->IsValid ? sound : nullptr;
        ambience.NextTry = 0;
    }
}

void AudioStateMixer::StopAmbience() {
    for (Ambience& ambience : mAmbience)
        if (const Ref<SoundInitParams> sound = std::exchange(ambience.Sound, nullptr)) sound->FadeOut();
}

void AudioStateMixer::OnMuteChanged() {
    // While music is muted, `ShouldRefreshMusic` returns false and the flag stays set, so music is
    // chosen as soon as the mute ends.
    mMusicStateDirty = true;
    if (IsMuted(&AudioSettings::MuteMusic)) MusicManager::Inst().StopAll();
    // A sound in the first slot means that the ambience has been chosen already. A change of the
    // music mute alone therefore doesn't start it anew.
    if (IsMuted(&AudioSettings::MuteSound)) StopAmbience();
    else if (!mAmbience[0].Sound) StartAmbience();
}

// ---- Peace and fights ----

void AudioStateMixer::SetSecondaryStateInfo(int intensity) {
    if (std::exchange(mSecondaryStateInfo, intensity) != intensity) mMusicStateDirty = true;
}

void AudioStateMixer::OnBaseCombatStateChanged(bool isAttacked) {
    // A repeated report of the same state is dropped, so an attack on the base adds just one to
    // `mCombatCount`.
    if (std::exchange(mIsBaseAttacked, isAttacked) != isAttacked) OnPeaceStateChanged(!isAttacked);
}

void AudioStateMixer::OnPeaceStateChanged(bool isPeace) {
    // The count stops at 0, as a surplus report of peace would otherwise cancel out the next
    // fight.
    mCombatCount = std::max(mCombatCount + (isPeace ? -1 : 1), 0);
    log.Info("OnPeaceStateChanged: ", isPeace, " | count now: ", mCombatCount);
    RefreshPeaceState();
}

// The theme changes when the first fight begins, when the last one ends, and when the kind of
// fight changes in between. If the count goes 0, 1, 2, 1, 0, the fight theme begins at the first 1
// and peace returns at the final 0.
void AudioStateMixer::RefreshPeaceState() {
    const GameTheme fight = IsAttackingAliens() ? GameTheme::INVASION : GameTheme::COMBAT;
    if (IsFight() && mCombatCount > 0 && mState != fight) {
        StopMusicForChange();
        SetState(fight, 0);
    } else if (!IsFight() && mCombatCount == 1) {
        // The music needn't be stopped here: `ChooseMusic` marks a bank that isn't playing yet as
        // urgent, so it begins at once.
        SetState(fight, 0);
    } else if (IsFight() && mCombatCount == 0) {
        StopMusicForChange();
        SetState(GameTheme::PEACE, static_cast<int>(mScreen));
    }
}

void AudioStateMixer::SetState(GameTheme theme, int intensity) {
    mState = theme;
    mSecondaryStateInfo = intensity;
    // Set even if the intensity is the same as before, since a new theme alone can call for other
    // music.
    mMusicStateDirty = true;
}

// ---- The music ----

// Pauses the music from time to time, since a short piece would otherwise be repeated for hours. During a pause only
// the ambience plays.
void AudioStateMixer::PauseSometimes() {
    constexpr double PLAYING_TIME = 260, PAUSE = 70;  // seconds from one pause to the next, and the length of a pause
    const double now = TimeManager::GetRealTimeSinceStartup();
    // A piece begun at second 100 is stopped at 360, and the pause lasts until 430. Then
    // `ShouldRefreshMusic` finds the music idle, and the next piece sets `mPlayingSince` anew.
    if (IsFight() || now < mPausedUntil || now < mPlayingSince + PLAYING_TIME) return;
    const MusicManager& music = MusicManager::Inst();
    // Pauses only the bank chosen last. `PlayMusicStinger` doesn't store its bank in
    // `mLastBankName`.
    if (music.PlayingBank().empty() || music.PlayingBank() != mLastBankName) return;
    MusicManager::Inst().StopAll();
    mPausedUntil = now + PAUSE;
}

// `mMusicState` stays `STING` after the piece has ended, until other music is chosen, so the bank
// must be compared too. A stinger that is still loading counts as well.
bool AudioStateMixer::HasStinger() const {
    const MusicManager& music = MusicManager::Inst();
    return mMusicState == MusicState::STING && (music.PlayingBank() == mStinger || music.LoadingBank() == mStinger);
}

void AudioStateMixer::StopMusicForChange() {
    if (!HasStinger()) MusicManager::Inst().StopAll();
}

bool AudioStateMixer::ShouldRefreshMusic() const {
    if (IsMuted(&AudioSettings::MuteMusic)) return false;
    // Stands before the check of the pause, so that a change of state is heard without waiting for
    // the pause to end.
    if (mMusicStateDirty) return true;
    if (TimeManager::GetRealTimeSinceStartup() < mPausedUntil) return false;
    const MusicManager& music = MusicManager::Inst();
    if (music.IsIdle()) return true;
    if (music.IsCurrentlyLoading()) return music.LoadingBank() != mLastBankName;
    const std::string_view playing = music.PlayingBank();
    // Replaces music that isn't the last choice, and fight music that still plays in peace.
    return !playing.empty() && (playing != mLastBankName || (!IsFight() && IsOfAFight(playing)));
}

AudioStateMixer::MusicState AudioStateMixer::FindDesiredMusicState() const {
    if (!IsFight()) return MusicState::DEFAULT;
    // Outside space the intensity doesn't matter: a fight is heard there as tension only.
    if (mScreen < GameScreen::SPACE) return IsAttackingAliens() ? MusicState::ALIEN_TENSION : MusicState::TENSION;
    switch (mSecondaryStateInfo) {
        case 0: return mScreen == GameScreen::SPACE ? MusicState::TENSION : MusicState::ALIEN_TENSION;
        case 1: return MusicState::COMBAT_LOW;
        case 2: return MusicState::COMBAT_HIGH;
        case 3: return MusicState::COMBAT_END;
        // An intensity outside 0 to 3 keeps the previous choice.
        default: return mDesiredMusicState;
    }
}

AudioStateMixer::Choice AudioStateMixer::ChooseMusic() const {
    // Indexed by `GameScreen`. The two space screens have no music in peace.
    constexpr std::string_view IN_PEACE[] = {"musicbase", "musicplanet", "musicsector", "", ""};
    // An open event dialog takes precedence even over a fight.
    if (mEventDialogs > 0) return {"musicevent", false};
    if (!IsFight()) return {IN_PEACE[static_cast<size_t>(mScreen)], false};
    std::string_view bank = "musictension";
    if (mDesiredMusicState == MusicState::COMBAT_LOW) bank = "musiccombatlow";
    else if (mDesiredMusicState == MusicState::COMBAT_HIGH) bank = "musiccombathigh";
    else if (mDesiredMusicState == MusicState::COMBAT_END) bank = "musiccombatend";
    const auto isTension = [](MusicState state) {
        return state == MusicState::TENSION || state == MusicState::ALIEN_TENSION;
    };
    // Both kinds of tension use the bank "musictension", so its name can't reveal a change from
    // one to the other. This works because `mMusicState` still holds the state played before;
    // `PlayCurrentMusic` updates it only after the choice.
    const bool changesSide = isTension(mDesiredMusicState) && isTension(mMusicState)
        && mDesiredMusicState != mMusicState;
    return {bank, changesSide || MusicManager::Inst().PlayingBank() != bank};
}

void AudioStateMixer::PlayCurrentMusic() {
    // Once the stinger is over, `mMusicState` is still `STING`, which is never a desired state, so
    // the comparison below fails and new music begins.
    if (HasStinger()) return;
    mDesiredMusicState = FindDesiredMusicState();
    const std::string_view playing = MusicManager::Inst().PlayingBank();
    const bool isRight = mDesiredMusicState == mMusicState && mSecondaryStateInfo == mLastPlayedSecondaryInfo;
    if (isRight && !playing.empty() && playing == mLastBankName) return;
    PlayDesiredMusicState();
    mMusicState = mDesiredMusicState;
    mLastPlayedSecondaryInfo = mSecondaryStateInfo;
}

void AudioStateMixer::PlayDesiredMusicState() {
    MusicManager& music = MusicManager::Inst();
    // Must come before the return for an empty bank, or fight music would go on in space after
    // peace has come.
    if (!IsFight() && IsOfAFight(music.PlayingBank())) music.StopAll();
    const Choice choice = ChooseMusic();
    if (choice.Bank.empty()) return;
    mLastBankName = choice.Bank;
    mPlayingSince = TimeManager::GetRealTimeSinceStartup();
    mPausedUntil = 0;
    music.Play(
        choice.Bank, choice.IsUrgent ? MusicManager::Begin::AT_ONCE : MusicManager::Begin::AFTER_ITS_DELAY, this);
}

void AudioStateMixer::ToggleEventStoreMusic(bool play) {
    // Counts the open dialogs, so only the first to open and the last to close change the music.
    // With the counts 0, 1, 2, 1, 0, that is the first and the last step.
    const int old = std::exchange(mEventDialogs, std::max(mEventDialogs + (play ? 1 : -1), 0));
    if ((old > 0) == (mEventDialogs > 0)) return;
    // A dialog changes neither theme nor intensity, so `PlayCurrentMusic` could take the old piece
    // for the right one if it still played.
    MusicManager::Inst().StopAll();
    PlayCurrentMusic();
    mMusicStateDirty = false;
}

void AudioStateMixer::PlayMusicStinger(std::string_view bank) {
    // Must be set before `HasStinger` is asked below, as that returns false in any other state.
    mMusicState = MusicState::STING;
    mStinger = bank;
    MusicManager::Inst().Play(bank, MusicManager::Begin::AT_ONCE, this);
    mMusicStateDirty |= !HasStinger();  // if this piece can't be played, other music is chosen
}

void AudioStateMixer::PlayBattleOutcomeStinger(int outcome) {
    if (outcome == 0) return PlayMusicStinger("musiclose");
    PlayMusicStinger(outcome == 1 ? "musicwin" : "musicdraw");
}

void AudioStateMixer::OnFleetBattle(const ProxyFleet&, bool begins) {
    if (begins) TriggerCombatAlertSound();
}

void AudioStateMixer::TriggerCombatAlertSound() {
    // The sound is fetched for the first alert and used again for later ones.
    if (!mBattleAlert) mBattleAlert = AudioEngine::Inst().GetSoundFromBankName("uibattlejoinappear");
    AudioEngine::Inst().Play(mBattleAlert);
}

// ---- Properties by which sound banks choose ----

bool AudioStateMixer::HasAudioProperty(std::string_view key, std::string_view value) const {
    // Banks for "space" also fit the alien space, but banks for "alienspace" don't fit "space".
    if (key == "type") return value == mCurrentViewString || (value == "space" && mCurrentViewString == "alienspace");
    // Themes and screens are compared as numbers: `INVASION` is "2".
    if (key == "theme") return value == ToText(static_cast<int>(mState));
    if (key == "screen") return value == ToText(static_cast<int>(mScreen));
    // Without a sector the index is empty, and an empty value would match it if it weren't ruled
    // out.
    if (key == "index") return !value.empty() && value == SectorIndex();
    if (key == "nonResidentialSectorTheme") return !value.empty() && value == SectorAudio();
    return false;
}

std::string AudioStateMixer::GetAudioStateInfo() const {
    return fmt::format("\nMusic State:  | {} | {} | {}", EnumName(mState), mSecondaryStateInfo, EnumName(mScreen));
}

}  // namespace qd
