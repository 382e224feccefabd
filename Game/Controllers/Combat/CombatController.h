#pragma once
#include "Game/Comms/Combat/IBattleComms.h"
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Game/Controllers/Combat/BattleClock.h"
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Game/Controllers/Combat/BattleObjectUpdater.h"
#include "Game/Controllers/Combat/BattleParticipants.h"
#include "Game/Controllers/Combat/BattleStateHandler.h"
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

// What the server has sent about the battle as a whole. Times are in milliseconds. -1 stands for a value that the
// server hasn't sent yet.
struct BattleFacts {
    CombatType Type = CombatType::Fleet2Fleet;
    bool CanEscape = false;
    bool ShowBattleRadius = true;
    float BattleRadius = 0;
    Vector2 ServerWeightedAverage{0};
    float BattleDuration = -1, BattleRemainingTimer = -1;
    int TotalShipsToLoad = -1, TotalModulesToLoad = -1;
    int BaseOwner = 0;
    bool EnemyIsAlien = false, EnemyIsAlienBase = false, SectorIsNonResidential = false;
    std::vector<comms::CombatModifier> OwnModifiers;
    // energy walls between buildings; the server switches each on and off
    std::vector<comms::BarrierConnection> Walls;
};

// One battle as the player sees it. The server sends a message several times a second, a "battle state", which says
// what has changed. This class processes each battle state when the client's clock reaches its time, and moves the
// objects. The server decides everything, including the end of the battle. Any event handler may dispose this object;
// the rest of the frame is then skipped. Main thread.
class CombatController : public GameController {
public:
    static constexpr std::string_view BATTLE_INSTANCE_CONTEXT_STR = "instances.combat";

    // `comms` sends the player's commands, and `states` receives the battle states. In most cases, one connection does
    // both.
    CombatController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start = {});
    std::string_view ControllerTypeName() const override { return "CombatController"; }
    void SetScene(IBattleScene* scene) { mScene = scene; }  // null: no view shows the battle
    IBattleScene& Scene() const;
    virtual void Update(float dt);  // Call it once a frame, after the connection's `Update`. `dt` is in seconds.
    void Clear() override;
    void Dispose() override;

    const Ref<IBattleComms>& Comms() const { return mBattleComms; }
    const Ref<IBattleStateListener>& BattleStateListener() const { return mBattleStateListener; }

    // ---- State ----

    CombatState CurrentState() const { return mCurrentState; }
    void SetCurrentState(CombatState state);
    const BattleFacts& Facts() const { return mFacts; }
    const BattleClock& Clock() const { return mClock; }
    float BattleStartCountdownTimer() const { return mStartCountdown.Left(); }
    float WaveStartCountdownTimer() const { return mWaveCountdown.Left(); }
    bool HasReceivedFullState() const { return mHasReceivedFullState; }
    const std::string& BattleId() const { return mStart.BattleId; }
    const std::string& BattleLog() const { return mBattleLog; }
    bool IsServerSilent() const { return mIsSilent; }
    // whether ships show the charge of their abilities
    bool IsInSkillMode = true;
    bool IsReplay() const { return mStart.IsReplay; }
    bool IsPlayerSpectator() const { return mStart.IsSpectator; }

    BattleParticipants& Participants() { return mParticipants; }
    const BattleParticipants& Participants() const { return mParticipants; }
    uint32_t GetPlayerSide() const { return mSide; }
    // Whether `side` is the player's own side. For spectators, this is the side of the first participant.
    bool IsFriendlySide(uint32_t side) const;
    bool IsVsPlayer() const { return mParticipants.AreAllPlayers(); }

    const std::vector<Ref<CombatShipController>>& Ships() const { return mShips; }
    const std::vector<Ref<CombatModuleController>>& Modules() const { return mModules; }
    // Finds an object by its number on the server. Ships, buildings and squadrons share these numbers.
    template <class T = CombatObjectController> T* FindByServerIndex(uint32_t index) const {
        return FindObj<T>(ToText(index));
    }

    // ---- Events ----

    Event<CombatObjectController&> OnNewObject;  // a new object has got its first values
    Event<> OnReceivedFullState;                 // all participants, ships and buildings exist now
    // the battle's report as JSON, which may be empty; and the battle's id
    Event<std::string_view, std::string_view> OnBattleEnded;
    Event<> OnStarWon;  // the player has earned a star; the data tree already has the new number of stars

protected:
    // Processes the waiting battle states. `frame` is the length of the frame in milliseconds.
    virtual void ProcessNextBattleState(uint32_t frame);
    // Returns by how much the server's time has advanced.
    uint32_t ProcessBattleState(Ref<const comms::BattleState> state);
    virtual bool IsBadInternetConnection() const;
    void Forget(ObjectController& object) override;
    void WriteSetup(std::string_view name, bool value) const;
    // The number of the round; each restart of the battle begins a new one. Event handlers may restart the battle, so
    // loops stop as soon as `IsRound` returns false.
    int Round() const { return mRound; }
    bool IsRound(int round) const { return !IsDisposed() && mRound == round; }
    BattleClock mClock;
private:
    friend class BattleObjectUpdater;
    friend class BattleStateHandler;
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
    void WinStar(uint32_t star);  // stars have numbers from 1 on; each can be won once
    void SetReceivedFullState();
    void NoteFinalState() { mIsEnding = true; }
    void End(std::string log);
    void ForgetObjects();

    const BattleStart mStart;
    const Ref<IBattleComms> mBattleComms;
    const Ref<IBattleStateListener> mBattleStateListener;
    WeakRef<IBattleScene> mScene;
    BattleStateHandler mStateHandler{*this};
    BattleObjectUpdater mObjectUpdater{*this};
    BattleParticipants mParticipants;
    BattleFacts mFacts;
    BattleCountdown mStartCountdown, mWaveCountdown;
    CombatState mCurrentState = CombatState::Init;
    uint32_t mSide = 0;  // the player's own side; 0: not known yet
    std::string mBattleLog;
    std::bitset<3> mStars;
    bool mHasReceivedFullState = false;
    // The server has announced the end of the battle. If no more battle states arrive, this doesn't mean that the
    // connection is bad.
    bool mIsEnding = false;
    bool mIsSilent = false;
    int64_t mNoStateExpectedUntil = 0;  // the server sends no battle states until then; in milliseconds since 1970
    int mRound = 0;
    std::vector<Ref<CombatShipController>> mShips;
    std::vector<Ref<CombatModuleController>> mModules;
    std::vector<Ref<CombatBeamWeaponController>> mBeamWeapons;
};

}  // namespace qd
