#include "LocalServer/BattleSession.h"
#include "LocalServer/LocalServer.h"
#include "QDProto/Codec.h"

namespace qd::server {

using comms::client::Command;
using comms::client::UnitCommand;

BattleSession::~BattleSession() {
    if (mDatagrams) mDatagrams->Close();
    if (!mBattle) return;
    mBattle->Leave(*this);
    // The player has left, so the computer leads the ships.
    if (!mIsWatching && !mBattle->IsLedBy(mPlayer)) SwitchAi(true);
}

void BattleSession::End() {
    mBattle = nullptr;
    Close();
}

void BattleSession::Receive(std::string_view bytes) {
    mFrames.Add(bytes);
    while (!IsCut()) {
        std::string problem;
        switch (DecodeDelimited(mFrames, Packing::PLAIN, mReceived, &problem)) {
            case FrameResult::MESSAGE: Handle(mReceived); break;
            case FrameResult::DROPPED: Log("a command can't be read: " + problem); break;
            case FrameResult::INCOMPLETE: return;
            case FrameResult::BROKEN: Log("the stream is broken: " + problem); return Cut();
        }
    }
}

void BattleSession::Log(std::string_view what) const {
    mServer.GetTranscript().Add(fmt::format("- {} in a battle: {}", mPlayer, what));
}

void BattleSession::Send(const comms::BattleState& state) {
    // A client that has sent no datagram for this many seconds may not receive any either, so it gets all messages
    // through the connection.
    constexpr double SILENCE = 3;
    const bool isLasting = state.isfullstate || state.battleLog.Specified() || !state.frameNum.Specified();
    const bool isByDatagram = !isLasting && mHeardAt >= 0 && Clock::Seconds() - mHeardAt < SILENCE;
    std::string bytes, problem;
    if (!(isByDatagram ? Encode(state, bytes, &problem) : EncodeDelimited(state, bytes, &problem)))
        return Log("a state can't be written: " + problem);
    if (isByDatagram) SendDatagrams(bytes);
    else ClientConnection::Send(bytes);
}

// ---- Datagrams: number of the message, number of the part, 1 for the last part ----

void BattleSession::OfferDatagrams(const comms::client::Connect& connect) {
    int port = 0;
    mClaimedPlayer = connect.userId;
    mDatagrams = DatagramSocket::Listen("127.0.0.1", port, [this](std::string_view datagram) { OnDatagram(datagram); });
    if (!mDatagrams) return Log("there is no port for datagrams");
    comms::BattleState offer;
    offer.udp.Make().port = static_cast<uint32_t>(port);
    Send(offer);
}

void BattleSession::OnDatagram(std::string_view datagram) {
    constexpr size_t HEADER = 4;
    comms::client::UDPClientMessage message;
    if (!mBattle || datagram.size() < HEADER || !Decode(datagram.substr(HEADER), message)) return;
    if (mHeardAt < 0) {
        const bool isOurs = message.connect && message.connect->userId == mClaimedPlayer
            && *message.connect->battleId == ToText(mBattle->Id());
        if (!isOurs) return Log("a datagram of somebody else");
        mDatagrams->StayWithSender();
        Log("it hears datagrams");
    }
    mHeardAt = Clock::Seconds();
}

void BattleSession::SendDatagrams(std::string_view message) {
    constexpr size_t LARGEST = 1200;
    ++mSeqNum;
    for (int part = 0; !message.empty() && part < 256; ++part) {
        const std::string_view body = message.substr(0, LARGEST);
        message.remove_prefix(body.size());
        std::string datagram;
        for (const int byte : {mSeqNum & 0xff, mSeqNum >> 8, part, message.empty() ? 1 : 0})
            datagram += static_cast<char>(byte);
        datagram += body;
        SendDelayed([this, datagram] { mDatagrams->Send(datagram); });
    }
}

void BattleSession::Handle(const Command& command) {
    if (command.pingCommand) {
        comms::BattleState pong;
        pong.pingResponse.Make().id = command.pingCommand->id;
        Send(pong);
    }
    if (command.connect) Join(*command.connect);
    if (!mBattle || mIsWatching) return;
    if (command.setAIMode) SwitchAi(command.setAIMode->mode != 0), NoteOrderGiven();
    if (command.setSpawnShipMode)
        for (battle::Fleet& fleet : mBattle->Fight.Fleets)
            if (fleet.Player == mPlayer) fleet.LaunchesCraft = command.setSpawnShipMode->mode != 0;
    float slowest = 0;  // the speed of the slowest ship, if all ships must keep together; otherwise 0
    if (command.syncSpeed)
        for (const UnitCommand& order : command.unitCommands)
            if (const battle::Ship* ship = mBattle->Fight.Find(order.unit);
                ship && (slowest <= 0 || ship->Speed < slowest))
                slowest = ship->Speed;
    for (const UnitCommand& order : command.unitCommands) mServer.GetTranscript().Add("> " + ToText(order));
    for (const UnitCommand& order : command.unitCommands)
        if (const char* problem = RunCommand(order, slowest))
            Log(fmt::format("{} is refused: {}", ToText(order), problem));
}

// The token in the message identifies the player. The player's number in it may be outdated.
void BattleSession::Join(const comms::client::Connect& connect) {
    enum : uint32_t { JOINED, NOT_FOUND };

    if (IsKnown()) return Log("it has joined already");
    RunningBattle* battle = mServer.GetBattles().Find(*connect.battleId);
    const RunningBattle::Pass* pass = battle ? battle->FindPass(*connect.battleUId) : nullptr;
    const bool isGallery = *connect.battleId == BattleGallery::NAME && mServer.GetBattleGallery().IsOpen();
    comms::BattleState answer;
    answer.battleConnection.Make().connectionState = pass || isGallery ? JOINED : NOT_FOUND;
    Send(answer);
    if (isGallery) return ShowGallery(connect.userId, 0);
    if (!pass) return Log("there is no such battle, or no pass for it");
    mBattle = battle;
    mPlayer = pass->Player;
    mName = pass->Name;
    battle->FixFleets();
    mIsWatching = connect.isSpectator
        || std::ranges::find(battle->Fight.Fleets, mPlayer, &battle::Fleet::Player) == battle->Fight.Fleets.end();
    if (!mIsWatching && connect.aiMode.Specified()) SwitchAi(connect.aiMode != 0);
    if (connect.udp_mode != 0) OfferDatagrams(connect);
    battle->Enter(*this);
}

void BattleSession::ShowGallery(int player, int index) {
    comms::BattleState state;
    mServer.GetBattleGallery().Write(index, player, state);
    Send(state);
    if (index + 1 < mServer.GetBattleGallery().Count())
        mNextGalleryState.Set(Snapshots::STEP / 1000.0, [this, player, index] { ShowGallery(player, index + 1); });
}

void BattleSession::SwitchAi(bool isOn) {
    for (battle::Fleet& fleet : mBattle->Fight.Fleets)
        if (fleet.Player == mPlayer) fleet.IsAiOn = isOn;
}

// A battle can stand still while the player reads a lesson. It goes on when the player gives an order.
void BattleSession::NoteOrderGiven() {
    mBattle->Fight.HoldsUntil = 0;
    if (auto* player = mServer.GetWorld().Find(mPlayer))
        for (Fight& fight : player->Base.Fights) fight.IsLed |= fight.BattleId == mBattle->Id();
}

void BattleSession::WriteWatcher(comms::SpectatorState& state, bool isHere) const {
    state.userid = mPlayer;
    state.connected = isHere;
    state.playername = mName;
}

const char* BattleSession::RunCommand(const UnitCommand& command, float speed) {
    using What = battle::Order::What;
    battle::Battle& fight = mBattle->Fight;
    battle::Ship* ship = fight.Find(command.unit);
    if (!ship || fight.Fleets[ship->Fleet].Player != mPlayer) return "it isn't there";
    if (!command.groupIndex) NoteOrderGiven();
    if (command.move) {
        const comms::client::Move& move = *command.move;
        const float x = move.x, y = move.y, direction = move.direction;
        for (const float number : {x, y, direction})
            if (!std::isfinite(number) || std::abs(number) > 1e6f) return "that is no place";
        return fight.GiveOrder(ship->Fleet, ship->Id,
            {.Does = move.x.Specified() ? What::MOVE : What::TURN,
                .To = Vector2(x, y) - mBattle->Middle(),
                .KeepsHeading = move.strafe,
                .HasHeading = move.direction.Specified(),
                .Heading = battle::Turned({1, 0}, direction),
                .Speed = speed});
    }
    if (command.attack) return fight.GiveOrder(ship->Fleet, ship->Id, {.Does = What::ATTACK}, command.attack->target);
    if (command.primaryTarget) return fight.Aim(ship->Fleet, ship->Id, std::max<int>(command.primaryTarget->target, 0));
    if (command.cancelAction) return fight.GiveOrder(ship->Fleet, ship->Id, {});
    if (command.ability)
        return command.ability->active ? fight.UseFoam(ship->Fleet, ship->Id, *command.ability->slotId) : nullptr;
    if (command.groupIndex) {
        ship->Group = static_cast<int>(std::min<uint32_t>(command.groupIndex->index, 99));
        return nullptr;
    }
    return "nobody knows this order";
}

}  // namespace qd::server
