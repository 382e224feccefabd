#pragma once
#include "Game/Comms/Combat/BattleStateBuffer.h"
#include "Game/Comms/Combat/IBattleComms.h"
#include "Game/Comms/Combat/IBattleStateListener.h"
#include "Lib/Engine/Comms/GameConnection.h"
#include "QDProto/BattleStatePool.h"
#include <deque>

namespace qd {

class UDPConnectionAsync;

// The connection to one battle, which the constructor opens. It sends the player's commands, and queues the server's
// messages about the battle until `CombatController` takes them. Once `OnConnected` is raised, call `ConnectToBattle`
// or `ConnectToEncounter`. Main thread.
class BattleSocketConnection : public GameConnection, public IBattleComms, public IBattleStateListener {
    using Text = std::string_view;
public:
    BattleSocketConnection(int playerId, Text hostname, Text hostip, std::vector<int> ports);
    void Dispose() override;
    void Update(float dt) override;  // call this once a frame; it raises all events

    enum JoinResult : uint32_t {
        CONNECTION_STATE_COMBAT_CONNECTED,
        CONNECTION_STATE_COMBAT_NOT_FOUND,
        CONNECTION_STATE_COMBAT_FULL,
        CONNECTION_STATE_COMBAT_ERROR
    };
    Event<uint32_t> OnCombatRejected;  // the battle isn't found, is full, or refuses the player for an unknown reason
    Event<BattleSocketConnection&> OnBattleDisconnected;  // the connection is lost, or was disposed

    bool ShouldSyncGroupedUnits = false;  // whether ships of a group keep together
    bool CurrentSelectionIsGroup = false;

    bool IsConnected() const override { return GameConnection::IsConnected(); }
    std::string ConnectionDetails() const override { return GameConnection::ConnectionDetails(); }
    bool IsTutorial() const override { return mIsTutorial; }
    void SetIsTutorial(bool isTutorial) override { mIsTutorial = isTutorial; }
    void DisconnectExpected() override { UserTriggeredDisconnect = true; }
    void DisposeUDPConnection() override;

    // ---- Commands ----

    void ConnectToBattle(Text battleIndex, Text battleUId, bool isSpectator, Text playerName, uint32_t aiMode,
        int testBattleSide) override;
    void ConnectToEncounter(
        Text encounterId, uint32_t fleetId, Text fleetEncounterId, Text playerName, uint32_t aiMode) override;
    void SendCommand(comms::client::Command& command) override;
    void SendClientReadyCommand(int userId) override;
    void SendNextTutorialStep() override;
    void SendNextTutorialStepID(int id) override;
    void SetAIMode(uint32_t mode) override;
    void SetSpawnShipMode(uint32_t mode) override;
    void LeaveBattleCommand();
    void SendMapMarkerId(uint32_t id);
    void SendMapMarkerPos(float x, float y);
    void SendPingCommand(uint32_t id);
    // These commands are for developers.
    void SendBattleRestartCommand();
    void SendMaxDamageCommand(float maxDamage);
    void DebugKillGroupCommand(Text groupId);
    void DebugStopBattleCommand(uint32_t outcome, uint32_t numStars, uint32_t damagePercentage);
    void DebugDamageFleetCommand(float targetHealth, uint32_t side);

    // ---- States ----

    int NumQueuedStates() const override { return static_cast<int>(mPendingBattleStatesMainThread.size()); }
    int NumStatesInSocketBuffer() const override;
    Ref<comms::BattleState> NextBattleState() override;
    uint32_t CalculateQueuedTime(uint32_t currServerTime) const override;
    int64_t LastMessageTimestamp() const override;

protected:
    std::string_view ConnectionType() const override { return "[BattleSocketConnection]"; }
    void PingServerInternal() override;
    void HandlePong() override;
    bool HandleMessage(std::string_view bytes) override;
    Packing MessagePacking() const override { return mPacking; }
    void OnBadMessage() override;
    void HandleConnectionFailed() override;
    void OnConnectionError(std::string_view problem) override;
    void OnDisconnect() override;

private:
    void HandleOnConnected();
    void SamplePing();
    using GameConnection::Update;
    static constexpr int MAX_BAD_MESSAGES = 3;  // after this many bad messages in a row, the connection ends

    void TakeBufferedStates();
    void HandleState(const Ref<comms::BattleState>& state);
    void HandleBattleConnection(const comms::BattleState& state);
    void HandleUDPHandshake(const comms::UDPhandshake& handshake);

    const int mPlayerId;
    std::string mBattleId;
    bool mIsTutorial = false, mHasJoined = false;

    // How the server's messages are packed. This depends on the server's version, and is `PLAIN` until that version is
    // known.
    Packing mPacking = Packing::PLAIN;
    int mBadMessages = 0;
    BattleStatePool mPool;
    BattleStateBuffer mBufferedBattleStates;
    std::deque<Ref<comms::BattleState>> mPendingBattleStatesMainThread;
    int64_t mLastMessageTimestamp = 0;
    double mLastUpdateTime = -1;
    Ref<UDPConnectionAsync> mUDPConnection;
};

// Functions that add an order for one ship to a command. If several ships are selected, a command has an order for
// each.
namespace BattleCommandExtentions {
using Command = comms::client::Command;
inline constexpr float ANY_DIRECTION = std::numeric_limits<float>::infinity();

void AddMoveCommand(Command& command, int entityId, float xPos, float yPos, float direction, bool strafe);
void AddRotationCommand(Command& command, int entityId, float direction, bool strafe);
void AddAttackCommand(Command& command, int srcId, int targetId);
void AddPrimaryTargetCommand(Command& command, int srcId, int targetId);
void AddCancelCommand(Command& command, int entityId);
void AddAbilityCommand(Command& command, int entityId, std::string_view slotId, bool active);
}  // namespace BattleCommandExtentions

}  // namespace qd
