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

// What the server has told of the battle as a whole. Times are milliseconds, and below 0 while they are unknown.
struct BattleFacts {
    CombatType Type = CombatType::Fleet2Fleet;
    bool CanEscape = false;
    bool ShowBattleRadius = true;
    float BattleRadius = 0;
    Vector2 ServerWeightedAverage{0};  // the average position of all ships
    float BattleDuration = -1, BattleRemainingTimer = -1;
    int TotalShipsToLoad = -1, TotalModulesToLoad = -1;
    int BaseOwner = 0;
    bool EnemyIsAlien = false, EnemyIsAlienBase = false, SectorIsNonResidential = false;
    std::vector<comms::CombatModifier> OwnModifiers;
    std::vector<comms::BarrierConnection> Walls;  // energy walls between buildings, which are on or off
};

// One battle as the player sees it. Takes in the server's states in time with the battle's clock, and moves the
// objects. All decisions are the server's, also when the battle ends. Any event may dispose it, which skips the rest of
// its frame. Main thread.
class CombatController : public GameController {
public:
    static constexpr std::string_view BATTLE_INSTANCE_CONTEXT_STR = "instances.combat";

    // The player's commands go to `comms`, and `states` has the server's states. Mostly both are one connection.
    CombatController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start = {});
    std::string_view ControllerTypeName() const override { return "CombatController"; }
    void SetScene(IBattleScene* scene) { mScene = scene; }  // null when nothing shows the battle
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
    // whether the charge of abilities is shown on ships
    bool IsInSkillMode = true;
    bool IsReplay() const { return mStart.IsReplay; }
    bool IsPlayerSpectator() const { return mStart.IsSpectator; }

    BattleParticipants& Participants() { return mParticipants; }
    const BattleParticipants& Participants() const { return mParticipants; }
    uint32_t GetPlayerSide() const { return mSide; }
    // Whether `side` is the player's, or for spectators that of the first participant.
    bool IsFriendlySide(uint32_t side) const;
    bool IsVsPlayer() const { return mParticipants.AreAllPlayers(); }

    const std::vector<Ref<CombatShipController>>& Ships() const { return mShips; }
    const std::vector<Ref<CombatModuleController>>& Modules() const { return mModules; }
    // Finds an object by the server's number. Ships, buildings and squadrons are numbered together.
    template <class T = CombatObjectController> T* FindByServerIndex(uint32_t index) const {
        return FindObj<T>(ToText(index));
    }

    // ---- What happens ----

    Event<CombatObjectController&> OnNewObject;               // an object that has taken in its first state
    Event<> OnReceivedFullState;                              // all that fights is there
    Event<std::string_view, std::string_view> OnBattleEnded;  // its log, which may be empty, and its id
    Event<> OnStarWon;                                        // "stars.num" tells how many there are

protected:
    // Takes in the states for one frame, which lasts `frame` milliseconds.
    virtual void ProcessNextBattleState(uint32_t frame);
    uint32_t ProcessBattleState(Ref<const comms::BattleState> state);  // returns how far the server's time went on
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
    void CheckServerSilence();
    void MoveObjects(uint32_t frame, uint32_t step);
    void CountDown(uint32_t frame);
    void UpdateParticipants();
    void StartJoinTime(CombatBattleParticipantInfo& participant, float milliseconds);
    void ShowJoinTime(const CombatBattleParticipantInfo& participant) const;
    void WinStar(uint32_t star);  // stars are numbered from 1, and each is won once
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
    // the end was announced, so missing states are no sign of a bad connection
    bool mIsEnding = false;
    bool mIsSilent = false;
    int64_t mQuietUntil = 0;  // Unix milliseconds: no state is expected until then
    int mRound = 0;
    std::vector<Ref<CombatShipController>> mShips;  // these lists are in the order in which the objects came
    std::vector<Ref<CombatModuleController>> mModules;
    std::vector<Ref<CombatBeamWeaponController>> mBeamWeapons;
};

}  // namespace qd
