#pragma once
#include "Game/Comms/Combat/IBattleComms.h"
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Game/Controllers/Combat/BattleClock.h"
#include "Game/Controllers/Combat/BattleEnums.h"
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

// What the server has sent about the battle as a whole. Times are milliseconds, and below 0 while they are unknown.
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
    std::vector<comms::BarrierConnection> Walls;  // energy walls between buildings; each is on or off
};

// One battle as the player sees it. Processes the server's states when the battle's clock reaches them, and moves the
// objects. The server makes all decisions, including when the battle ends. The handler of any event may dispose this
// object; then the rest of the frame is skipped. Main thread.
class CombatController : public GameController {
public:
    static constexpr std::string_view BATTLE_INSTANCE_CONTEXT_STR = "instances.combat";

    // `comms` sends the player's commands, and `states` provides the server's states. In most cases one connection does
    // both.
    CombatController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start = {});
    std::string_view ControllerTypeName() const override { return "CombatController"; }
    void SetScene(IBattleScene* scene) { mScene = scene; }  // null when no scene shows the battle
    IBattleScene& Scene() const;
    virtual void Update(float dt);  // `dt` is in seconds; call this once a frame, after the connection's `Update`
    void Clear() override;          // the battle restarts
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
    bool IsServerSilent() const { return mIsSilent; }  // no battle state has arrived for too long
    // whether ships show the charge of their abilities
    bool IsInSkillMode = true;
    bool IsReplay() const { return mStart.IsReplay; }
    bool IsPlayerSpectator() const { return mStart.IsSpectator; }

    BattleParticipants& Participants() { return mParticipants; }
    const BattleParticipants& Participants() const { return mParticipants; }
    uint32_t GetPlayerSide() const { return mSide; }
    // Whether `side` is the player's own. For spectators: whether it is that of the first participant.
    bool IsFriendlySide(uint32_t side) const;
    bool IsVsPlayer() const { return mParticipants.AreAllPlayers(); }

    const std::vector<Ref<CombatShipController>>& Ships() const { return mShips; }
    const std::vector<Ref<CombatModuleController>>& Modules() const { return mModules; }
    // Finds an object by the server's index. Ships, buildings and squadrons share one sequence of numbers.
    template <class T = CombatObjectController> T* FindByServerIndex(uint32_t index) const {
        return FindObj<T>(ToText(index));
    }

    // ---- What happens ----

    Event<CombatObjectController&> OnNewObject;  // raised when a new object has processed its first state
    Event<> OnReceivedFullState;                 // raised when all participants, ships and buildings exist
    // the battle's log, which may be empty, and the battle's id
    Event<std::string_view, std::string_view> OnBattleEnded;
    Event<> OnStarWon;  // "stars.num" of the battle's node says how many were won

protected:
    // Processes the states of one frame, which lasts `frame` milliseconds.
    virtual void ProcessNextBattleState(uint32_t frame);
    // returns how far the server's time has advanced
    uint32_t ProcessBattleState(Ref<const comms::BattleState> state);
    virtual bool IsBadInternetConnection() const;
    void Forget(ObjectController& object) override;
    void WriteSetup(std::string_view name, bool value) const;
    // A new round begins each time the battle restarts. Loops check `IsRound`, and stop if a handler has restarted the
    // battle.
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
    uint32_t mSide = 0;  // the player's own side; 0: none yet
    std::string mBattleLog;
    std::bitset<3> mStars;
    bool mHasReceivedFullState = false;
    // The end was announced, so missing states don't mean that the connection is bad.
    bool mIsEnding = false;
    bool mIsSilent = false;
    int64_t mQuietUntil = 0;  // Unix milliseconds: no state is expected until then
    int mRound = 0;
    // the objects in these lists are in the order in which they were created
    std::vector<Ref<CombatShipController>> mShips;
    std::vector<Ref<CombatModuleController>> mModules;
    std::vector<Ref<CombatBeamWeaponController>> mBeamWeapons;
};

}  // namespace qd
