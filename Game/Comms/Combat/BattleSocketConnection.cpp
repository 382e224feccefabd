/*
 * Carries one battle's traffic between the client and the battle server. Once connected, the
 * client joins with `ConnectToBattle` or `ConnectToEncounter`, and its commands all pass through
 * `SendCommand`. Messages from the main connection and from the optional datagram connection meet
 * in `mBufferedBattleStates`; `TakeBufferedStates` then handles join answers and datagram
 * handshakes here and queues the rest for `NextBattleState`. This happens in each `Update`, and
 * once more when the connection ends, so that a last answer from the server isn't lost.
 * `UserTriggeredDisconnect` tells an expected end from one that is reported.
 */
#include "Game/Comms/Combat/BattleSocketConnection.h"
#include "Game/Comms/Combat/UDPConnectionAsync.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Comms/PingSampler.h"
#include "QDProto/BattleCommands.h"
#include "QDProto/Codec.h"
#include "QDProto/Enumerations.h"

namespace qd {

using comms::client::Command;
static constexpr Logger battleLog = Log::GetLoggerForClass<BattleSocketConnection>();

BattleSocketConnection::BattleSocketConnection(int playerId, Text hostname, Text hostip, std::vector<int> ports)
    : GameConnection(BATTLE_LIMITS, false), mPlayerId(playerId) {
    // Added before connecting, so the event can't be missed.
    OnConnected.Add<&BattleSocketConnection::HandleOnConnected>(this);
    ConnectToServer(hostip, hostname, std::move(ports));
}

void BattleSocketConnection::Dispose() {
    DisposeUDPConnection();
    GameConnection::Dispose();
    // Cleared last, so that states queued while the base class closes the connection don't stay
    // behind.
    mPendingBattleStatesMainThread.clear();
}

// ---- Commands ----

void BattleSocketConnection::SendCommand(Command& command) {
    if (!IsConnected()) return battleLog.Error("Unable to send command as connection has not been established");
    // Overwrites whatever the caller set. Both flags must be true, so the wish to keep groups
    // together has no effect on a selection that isn't a group.
    if (!command.unitCommands.empty())
        command.syncSpeed = command.syncRotSpeed = ShouldSyncGroupedUnits && CurrentSelectionIsGroup;
    std::string bytes, problem;
    if (EncodeDelimited(command, bytes, &problem)) mConnection->Send(bytes);
    else battleLog.Error("Can't write a command: ", problem);
}

// Fills the fields that both ways of joining share. The result refers into `command`, which must
// outlive it.
static comms::client::Connect& AddConnect(
    Command& command, int playerId, std::string_view playerName, uint32_t aiMode) {
    comms::client::Connect& connect = command.connect.Make();
    connect.clientVersion = Config::Inst().CLIENT_VERSION;
    connect.mapId = doors::Maps::HomePlanet();
    connect.userId = playerId;
    connect.playerName = playerName;
    connect.aiMode = aiMode;
    connect.enablePvEReplay = false;
    return connect;
}

void BattleSocketConnection::ConnectToBattle(
    Text battleIndex, Text battleUId, bool isSpectator, Text playerName, uint32_t aiMode, int testBattleSide) {
    battleLog.Info(
        "Connecting to battle. Index: ", battleIndex, ", Spectator: ", isSpectator, ", Player Name: ", playerName);
    // Kept because a datagram connection, opened later by `HandleUDPHandshake`, needs it.
    mBattleId = battleIndex;
    Command command;
    comms::client::Connect& connect = AddConnect(command, mPlayerId, playerName, aiMode);
    connect.battleId = battleIndex;
    connect.battleUId = battleUId;
    connect.isSpectator = isSpectator;
    connect.devicePlatform = static_cast<uint32_t>(proto::DevicePlatform::android_device);
    connect.testBattleSide = testBattleSide;
    connect.udp_mode = doors::RootView::FeatureState(doors::RootView::FLAG_UDP_MODE);
    SendCommand(command);
}

void BattleSocketConnection::ConnectToEncounter(
    Text encounterId, uint32_t fleetId, Text fleetEncounterId, Text playerName, uint32_t aiMode) {
    battleLog.Info("Connecting to encounter ", encounterId, ", fleetId ", fleetId, ", Player Name: ", playerName);
    Command command;
    comms::client::Connect& connect = AddConnect(command, mPlayerId, playerName, aiMode);
    connect.encounterId = encounterId;
    connect.fleetBId = fleetId;
    connect.fleetEncounterId = fleetEncounterId;
    // the server expects the account's platform here, not the device's
    connect.devicePlatform = static_cast<uint32_t>(doors::Accounts::PlatformType());
    connect.udp_mode = 0;
    SendCommand(command);
}

// Sends a fresh command holding just what `fill` puts in. `fill` runs before this returns, so the
// lambdas below may capture parameters by reference.
template <class Fill> static void SendFilled(BattleSocketConnection& connection, Fill fill) {
    Command command;
    fill(command);
    connection.SendCommand(command);
}

void BattleSocketConnection::SendClientReadyCommand(int userId) {
    SendFilled(*this, [&](Command& c) { c.clientReady.Make().userId = userId; });
}

void BattleSocketConnection::SendNextTutorialStep() {
    SendFilled(*this, [](Command& c) { c.tutorial.Make().resumeScript.Make(); });
}

void BattleSocketConnection::SendNextTutorialStepID(int id) {
    SendFilled(*this, [&](Command& c) { c.tutorial.Make().resumeScript.Make().id = id; });
}

void BattleSocketConnection::SetAIMode(uint32_t mode) {
    battleLog.Info("SetAIMode: ", mode);
    SendFilled(*this, [&](Command& c) { c.setAIMode.Make().mode = mode; });
}

void BattleSocketConnection::SetSpawnShipMode(uint32_t mode) {
    battleLog.Info("SetSpawnShipMode: ", mode);
    SendFilled(*this, [&](Command& c) { c.setSpawnShipMode.Make().mode = mode; });
}

// Sends the request and nothing more: the connection stays open, and `UserTriggeredDisconnect`
// isn't set. Without a call of `DisconnectExpected`, a disconnect that follows is reported like an
// unexpected one.
void BattleSocketConnection::LeaveBattleCommand() {
    SendFilled(*this, [](Command& c) { c.leaveBattle.Make(); });
}

void BattleSocketConnection::SendMapMarkerId(uint32_t id) {
    SendFilled(*this, [&](Command& c) { c.mapMarker.Make().targetId = id; });
}

// The same message as in `SendMapMarkerId`, with a position in place of a target. The second
// `Make` must return the message that the first one made, or `x` would be lost.
void BattleSocketConnection::SendMapMarkerPos(float x, float y) {
    SendFilled(*this, [&](Command& c) {
        c.mapMarker.Make().x = x;
        c.mapMarker.Make().y = y;
    });
}

// Id 0 belongs to `PingServerInternal`: `HandleMessage` takes a response with id 0 as a pong, and
// treats one with another id like other states.
void BattleSocketConnection::SendPingCommand(uint32_t id) {
    SendFilled(*this, [&](Command& c) { c.pingCommand.Make().id = id; });
}

void BattleSocketConnection::SendBattleRestartCommand() {
    SendFilled(*this, [](Command& c) { c.debugRestartCommand.Make(); });
}

void BattleSocketConnection::SendMaxDamageCommand(float maxDamage) {
    SendFilled(*this, [&](Command& c) { c.setMaxDamage.Make().damage = maxDamage; });
}

void BattleSocketConnection::DebugKillGroupCommand(Text groupId) {
    SendFilled(*this, [&](Command& c) { c.debugKillGroup.Make().groupId = groupId; });
}

void BattleSocketConnection::DebugStopBattleCommand(uint32_t outcome, uint32_t numStars, uint32_t damagePercentage) {
    SendFilled(*this, [&](Command& c) {
        comms::client::DebugStopBattle& stop = c.debugStopBattle.Make();
        stop.outcome = outcome;
        stop.stars = numStars;
        stop.damagePercentage = damagePercentage;
    });
}

void BattleSocketConnection::DebugDamageFleetCommand(float targetHealth, uint32_t side) {
    SendFilled(*this, [&](Command& c) {
        c.debugDamageFleet.Make().targethealth = targetHealth;
        c.debugDamageFleet.Make().side = side;
    });
}

// ---- What the server sends ----

bool BattleSocketConnection::HandleMessage(std::string_view bytes) {
    const Ref<comms::BattleState> state = mPool.Take();
    std::string problem;
    if (!Decode(bytes, *state, &problem)) {
        battleLog.Warn("A battle state can't be read: ", problem);
        return false;
    }
    // Only bad messages in a row count towards the limit: bad, bad, good, bad leaves the count at
    // 1.
    mBadMessages = 0;
    mLastMessageTimestamp = OSTime::GetUTCTimeMilli();
    // Applied at once and not in `TakeBufferedStates`, since the very next message may already
    // need the new packing. Version 0 means `PLAIN`, any other version `FLAGGED`; a message
    // without a version leaves the packing as it is.
    if (state->version.Specified()) {
        mPacking = state->version != 0 ? Packing::FLAGGED : Packing::PLAIN;
        if (mUDPConnection) mUDPConnection->SetPacking(mPacking);
    }
    // A pong is used up here, so other content of such a message isn't queued. Other messages are
    // dropped while `IsDiscovered()` is false, though their version and arrival time have counted.
    if (state->pingResponse && state->pingResponse->id == 0) HandlePong();
    else if (IsDiscovered()) mBufferedBattleStates.Add(state);
    return true;
}

// Comparing with `==` ends the connection once, at the third bad message, and not again at a
// fourth.
void BattleSocketConnection::OnBadMessage() {
    // An unreadable message may have said how the later messages are packed, so those can't be read either.
    if (++mBadMessages == MAX_BAD_MESSAGES) EndWithError("the server's states can't be read");
}

void BattleSocketConnection::Update(float) {
    const double now = Clock::Seconds();
    // The initial -1 means that no update has run yet. A gap of 1.25 seconds logs 1250.
    if (mLastUpdateTime >= 0 && now - mLastUpdateTime > 1)
        battleLog.Warn("Update time ", static_cast<int>((now - mLastUpdateTime) * 1000));
    mLastUpdateTime = now;
    GameConnection::Update();
    TakeBufferedStates();
}

void BattleSocketConnection::TakeBufferedStates() {
    if (mUDPConnection)
        for (const auto& state : mUDPConnection->TakeAll()) mBufferedBattleStates.Add(state);
    const int before = NumQueuedStates();
    // Checked for each state, because `HandleState` can raise an event whose listener disposes
    // this connection; the remaining states are then skipped.
    for (const auto& state : mBufferedBattleStates.TakeAll())
        if (!IsDisposed()) HandleState(state);
    // Going from 5 queued states to 17 is 12 more, which logs the second line; 150 more logs both.
    // A disposal in the loop can make this negative, which logs nothing.
    const int more = NumQueuedStates() - before;
    if (more > 100)
        battleLog.Error(
            "Too many battle states stored this frame, ensure something is processing these states. Total: ",
            NumQueuedStates());
    if (more >= 10) battleLog.Info("Battle states stored this frame: ", more);
}

// The order matters: a join answer wins over a handshake in the same message, and neither reaches
// the battle view's queue.
void BattleSocketConnection::HandleState(const Ref<comms::BattleState>& state) {
    if (state->battleConnection) HandleBattleConnection(*state);
    else if (state->udp) HandleUDPHandshake(*state->udp);
    else mPendingBattleStatesMainThread.push_back(state);
}

// Answer 0 joins. Answers 1 (not found) and 2 (full) reject at any time, while answers from 3 up
// reject before joining and are ignored afterwards.
void BattleSocketConnection::HandleBattleConnection(const comms::BattleState& state) {
    const auto& answer = state.battleConnection->connectionState;
    battleLog.Info("Battle Connection State.  Was Specified(", answer.Specified(), ") : ", *answer);
    if (answer == CONNECTION_STATE_COMBAT_CONNECTED) {
        mHasJoined = true;
        battleLog.Info("BattleConnection");
        return OnBattleJoined.Raise();
    }
    // Before the player has joined, any answer but "connected" means that the player can't join. Later, only an answer
    // with a known reason ends the battle.
    if (mHasJoined && answer >= CONNECTION_STATE_COMBAT_ERROR) return;
    UserTriggeredDisconnect = true;  // set first: a listener may dispose this connection at once
    OnCombatRejected.Raise(answer);
}

// ---- Datagrams ----

void BattleSocketConnection::HandleUDPHandshake(const comms::UDPhandshake& handshake) {
    if (handshake.port.Specified()) {
        // A new port replaces an older datagram connection. On the first handshake there is none,
        // so disposing must accept that.
        DisposeUDPConnection();
        battleLog.Info("UDP connection ", HostName(), " ", RemoteIP(), ":", *handshake.port);
        // The server gives milliseconds, the target takes seconds: 250 becomes 0.25, and without a
        // value it is 0.5.
        const double interval = handshake.pingInterval.Specified() ? handshake.pingInterval / 1000.0 : 0.5;
        mUDPConnection = New<UDPConnectionAsync>(
            UDPConnectionAsync::Target{RemoteIP(), static_cast<int>(handshake.port), interval, mPlayerId, mBattleId});
        // The version may have arrived before this connection existed, so it must be told the
        // current packing.
        mUDPConnection->SetPacking(mPacking);
    } else if (handshake.testpacketsize.Specified()) {
        battleLog.Info("Test packet ", *handshake.testpacketsize);
        SendFilled(*this, [&](Command& c) { c.udpResponse.Make().testpacket = handshake.testpacketsize; });
    }
}

void BattleSocketConnection::DisposeUDPConnection() { SafeDispose(mUDPConnection); }

// ---- For the battle view ----

int BattleSocketConnection::NumStatesInSocketBuffer() const {
    return mUDPConnection ? static_cast<int>(mUDPConnection->Count()) : 0;
}

// Returns the oldest state and gives up the queue's own reference to it; null means that the queue
// is empty.
Ref<comms::BattleState> BattleSocketConnection::NextBattleState() {
    if (mPendingBattleStatesMainThread.empty()) return nullptr;
    Ref<comms::BattleState> state = std::move(mPendingBattleStatesMainThread.front());
    mPendingBattleStatesMainThread.pop_front();
    return state;
}

// Starting from `currServerTime` keeps the unsigned result from wrapping. At 1000, states of 900
// and 1300 give 300, and 900 alone gives 0. The whole queue is searched, so its order doesn't
// matter.
uint32_t BattleSocketConnection::CalculateQueuedTime(uint32_t currServerTime) const {
    uint32_t newest = currServerTime;
    for (const auto& state : mPendingBattleStatesMainThread) newest = std::max<uint32_t>(newest, state->serverTime);
    return newest - currServerTime;
}

// The later of the two ways in, so traffic on either one counts. Without a datagram connection, 0
// stands in and doesn't change the result.
int64_t BattleSocketConnection::LastMessageTimestamp() const {
    return std::max(mLastMessageTimestamp, mUDPConnection ? mUDPConnection->LastMessageTimestamp() : 0);
}

// ---- Pings, errors and the connection's end ----

void BattleSocketConnection::PingServerInternal() {
    battleLog.Info("PingServerInternal. States ", NumQueuedStates(), " last update ",
        mLastUpdateTime < 0 ? 0 : static_cast<int>((Clock::Seconds() - mLastUpdateTime) * 1000));
    SendPingCommand(0);
}

void BattleSocketConnection::HandlePong() {
    GameConnection::HandlePong();
    // Read after the base class has handled the pong, so that the sample is this one and not the
    // one before.
    PerformanceManager::Inst().AddPingSample(
        PingKind::COMBAT, static_cast<int>(mAveragePingTimer.GetMostRecentSample()));
}

void BattleSocketConnection::HandleOnConnected() {
    PingSampler::Inst().SetCombatIp(RemoteIP());
    PingSampler::Inst().OnTrigger.Add<&BattleSocketConnection::SamplePing>(this);
}

void BattleSocketConnection::SamplePing() {
    if (IsConnected()) PingServer(PingType::SAMPLE);
}

void BattleSocketConnection::HandleConnectionFailed() {
    doors::Session::OnCombatServerFail("BattleSocketConnection.HandleConnectionFailed ", "bdc");
    OnConnectionFailed.Raise();
}

void BattleSocketConnection::OnConnectionError(std::string_view problem) {
    TakeBufferedStates();  // the last messages may tell how the battle ended
    battleLog.Error("ERROR.BattleSocketConnection.OnConnectionError", problem);
    battleLog.Remote("ERROR.BattleSocketConnection.OnConnectionError", "");
    PingSampler::Inst().SetCombatIp({});
    OnBattleDisconnected.Raise(*this);
}

void BattleSocketConnection::OnDisconnect() {
    // Must come before the test of `UserTriggeredDisconnect` below: a buffered rejection sets that
    // flag, and the end is then not reported as unexpected.
    TakeBufferedStates();
    battleLog.Info("OnDisconnect");
    PingSampler::Inst().SetCombatIp({});
    OnBattleDisconnected.Raise(*this);
    // Listeners have been told by now; an expected end skips just the logging and the remote
    // report.
    if (UserTriggeredDisconnect) return;
    battleLog.Info(ConnectionType(), " User Disconnected. Average Ping Time: ", mAveragePingTimer.GetAverage());
    if (mIsTutorial)
        battleLog.Remote("INFO.BattleSocketConnection.OnDisconnect Tutorial", " User Disconnected in tutorial");
    else battleLog.Remote("INFO.BattleSocketConnection.OnDisconnect", " User Disconnected");
}

// ---- Orders ----

namespace BattleCommandExtentions {

// Appends without looking for an earlier order, so two calls for one ship give two orders.
static comms::client::UnitCommand& Add(Command& command, int entityId) {
    comms::client::UnitCommand& added = command.unitCommands.Add();
    added.unit = entityId;
    return added;
}

// `ANY_DIRECTION` is infinity, and leaves the field unset instead of sending it as a number.
void AddMoveCommand(Command& command, int entityId, float xPos, float yPos, float direction, bool strafe) {
    comms::client::Move& move = Add(command, entityId).move.Make();
    move.strafe = strafe;
    move.x = xPos;
    move.y = yPos;
    if (direction != ANY_DIRECTION) move.direction = direction;
}

// A move without a position: `x` and `y` stay unset, which differs from an order to go to 0, 0.
void AddRotationCommand(Command& command, int entityId, float direction, bool strafe) {
    comms::client::Move& move = Add(command, entityId).move.Make();
    move.direction = direction;
    move.strafe = strafe;
}

void AddAttackCommand(Command& command, int srcId, int targetId) {
    Add(command, srcId).attack.Make().target = targetId;
}

void AddPrimaryTargetCommand(Command& command, int srcId, int targetId) {
    Add(command, srcId).primaryTarget.Make().target = targetId;
}

void AddCancelCommand(Command& command, int entityId) { Add(command, entityId).cancelAction.Make(); }

// One message serves for switching on and off, told apart by `active`.
void AddAbilityCommand(Command& command, int entityId, std::string_view slotId, bool active) {
    comms::client::Ability& ability = Add(command, entityId).ability.Make();
    ability.slotId = slotId;
    ability.active = active;
}

}  // namespace BattleCommandExtentions

}  // namespace qd
