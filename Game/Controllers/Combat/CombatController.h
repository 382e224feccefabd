#pragma once
#include "Game/Comms/Combat/IBattleComms.h"
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Game/Controllers/Combat/BattleClock.h"
#include "Game/Controllers/Combat/BattleKinds.h"
#include "Game/Controllers/Combat/BattleObjects.h"
#include "Game/Controllers/Combat/BattleParticipants.h"
#include "Game/Controllers/Combat/BattleStates.h"
#include "Game/Controllers/Combat/IBattleScene.h"
#include "Game/Controllers/GameController.h"
#include <bitset>

namespace qd {

class CombatBeamWeaponController;
class CombatModuleController;
class CombatObjectController;
class CombatShipController;

struct BattleStart {
    std::string BattleId = {};
    bool IsSpectator = false, IsReplay = false;
};

// What the server has told of the battle as a whole. Times are milliseconds, below 0 until they are known.
struct BattleFacts {
    CombatType Type = CombatType::Fleet2Fleet;
    bool CanEscape = false;
    bool ShowBattleRadius = true;
    float BattleRadius = 0;
    Vector2 ServerWeightedAverage{0};  // the middle of all ships
    float BattleDuration = -1, BattleRemainingTimer = -1;
    int TotalShipsToLoad = -1, TotalModulesToLoad = -1;
    int BaseOwner = 0;
    bool EnemyIsAlien = false, EnemyIsAlienBase = false, SectorIsNonResidential = false;
    std::vector<comms::CombatModifier> OwnModifiers;
    std::vector<comms::BarrierConnection> Walls;  // between buildings, on or off
};

// One battle as the player sees it: takes in the server's states in time with its clock, and moves what is in it. It
// ends nothing and decides nothing. Any event may dispose it, which skips the rest of its frame. Main thread.
class CombatController : public GameController {
public:
    static constexpr std::string_view BATTLE_INSTANCE_CONTEXT_STR = "instances.combat";

    // Commands go to `comms`, states come from `states`; mostly both are one connection.
    CombatController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start = {});
    std::string_view ControllerTypeName() const override { return "CombatController"; }
    void SetScene(IBattleScene* scene) { mScene = scene; }  // null: none
    IBattleScene& Scene() const;
    virtual void Update(float dt);  // seconds; once a frame, after the connection's own
    void Clear() override;          // the battle begins anew
    void Dispose() override;

    const Ref<IBattleComms>& Comms() const { return mBattleComms; }
    const Ref<IBattleStateListener>& BattleStateListener() const { return mBattleStateListener; }

    // ---- What is known ----

    CombatState CurrentState() const { return mCurrentState; }
    void SetCurrentState(CombatState state);
    const BattleFacts& Facts() const { return mFacts; }
    const BattleClock& Clock() const { return mClock; }
    float BattleStartCountdownTimer() const { return mStartCountdown.Left(); }
    float WaveStartCountdownTimer() const { return mWaveCountdown.Left(); }
    bool HasReceivedFullState() const { return mHasReceivedFullState; }
    const std::string& BattleId() const { return mStart.BattleId; }
    const std::string& BattleLog() const { return mBattleLog; }
    bool IsSilent() const { return mIsSilent; }  // the server hasn't been heard for too long
    // charged abilities are shown; the card manager may say otherwise
    bool IsInSkillMode = true;
    bool IsReplay() const { return mStart.IsReplay; }
    bool IsPlayerSpectator() const { return mStart.IsSpectator; }

    BattleParticipants& Participants() { return mParticipants; }
    const BattleParticipants& Participants() const { return mParticipants; }
    uint32_t GetPlayerSide() const { return mSide; }
    // whether it is the player's side, or for spectators that of the first participant
    bool IsFriendlySide(uint32_t side) const;
    bool IsVsPlayer() const { return mParticipants.AreAllPlayers(); }

    const std::vector<Ref<CombatShipController>>& Ships() const { return mShips; }
    const std::vector<Ref<CombatModuleController>>& Modules() const { return mModules; }
    // By the server's number; ships, buildings and squadrons share them.
    template <class T = CombatObjectController> T* FindByServerIndex(uint32_t index) const {
        return FindObj<T>(ToText(index));
    }

    // ---- What happens ----

    Event<CombatObjectController&> OnNewObject;               // it has taken in its first state
    Event<> OnReceivedFullState;                              // all that fights is there
    Event<std::string_view, std::string_view> OnBattleEnded;  // its log, which may be empty, and its id
    Event<> OnStarWon;                                        // "stars.num" tells how many there are

protected:
    // The states of one frame, which is so many milliseconds long.
    virtual void ProcessNextBattleState(uint32_t frame);
    uint32_t ProcessBattleState(Ref<const comms::BattleState> state);  // how far the server's time went on
    virtual bool IsBadInternetConnection() const;
    void Forget(ObjectController& object) override;
    void WriteSetup(std::string_view name, bool value) const;
    // A round lasts until the battle begins anew. Loops test `IsRound`, and stop if a handler has ended their round.
    int Round() const { return mRound; }
    bool IsRound(int round) const { return !IsDisposed() && mRound == round; }
    BattleClock mClock;
private:
    friend class BattleObjects;
    friend class BattleStates;
    static constexpr Logger log = Log::GetLoggerForClass<CombatController>();
    void RegisterTypes();
    void WriteBeginning();
    void AddModifier(std::string_view tag) const;
    uint32_t CatchUp(uint32_t frame) const;
    void TellSilence();
    void MoveObjects(uint32_t frame, uint32_t step);
    void CountDown(uint32_t frame);
    void UpdateParticipants();
    void StartJoinTime(CombatBattleParticipantInfo& participant, float milliseconds);
    void ShowJoinTime(const CombatBattleParticipantInfo& participant) const;
    void WinStar(uint32_t star);  // counted from 1; each once
    void SetReceivedFullState();
    void NoteFinalState() { mIsEnding = true; }
    void End(std::string log);
    void ForgetObjects();

    const BattleStart mStart;
    const Ref<IBattleComms> mBattleComms;
    const Ref<IBattleStateListener> mBattleStateListener;
    WeakRef<IBattleScene> mScene;
    BattleStates mStates{*this};
    BattleObjects mObjects{*this};
    BattleParticipants mParticipants;
    BattleFacts mFacts;
    BattleCountdown mStartCountdown, mWaveCountdown;
    CombatState mCurrentState = CombatState::Init;
    uint32_t mSide = 0;  // the player's own; 0: none yet
    std::string mBattleLog;
    std::bitset<3> mStars;
    bool mHasReceivedFullState = false;
    bool mIsEnding = false;  // the last states may not come, which is no trouble
    bool mIsSilent = false;
    int64_t mQuietUntil = 0;  // Unix milliseconds: no state is expected until then
    int mRound = 0;
    std::vector<Ref<CombatShipController>> mShips;  // each in the order in which they came
    std::vector<Ref<CombatModuleController>> mModules;
    std::vector<Ref<CombatBeamWeaponController>> mBeamWeapons;
};

}  // namespace qd
