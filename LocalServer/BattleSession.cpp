#include "LocalServer/BattleSession.h"
#include "LocalServer/Battles.h"
#include "LocalServer/LocalServer.h"
#include "QDProto/Codec.h"

namespace qd::server {

using comms::client::Command;
using comms::client::UnitCommand;

BattleSession::~BattleSession() { if (mBattle) mBattle->Leave(*this); }

void BattleSession::End() {
    mBattle = nullptr;
    mStream->Close();
}

void BattleSession::OnBytes(Stream& stream, std::string_view bytes) {
    mFrames.Add(bytes);
    for (;;) {
        std::string problem;
        switch (DecodeDelimited(mFrames, Packing::PLAIN, mReceived, &problem)) {
            case FrameResult::MESSAGE: Handle(mReceived); break;
            case FrameResult::DROPPED: Note("a command can't be read: " + problem); break;
            case FrameResult::INCOMPLETE: return;
            case FrameResult::BROKEN:
                Note("the stream is broken: " + problem);
                return stream.Cut();
        }
    }
}

void BattleSession::Note(std::string_view what) const { mServer.GetTranscript().Add(fmt::format("- {} in a battle: {}", mPlayer, what)); }

void BattleSession::Send(const comms::BattleState& state) {
    std::string frame, problem;
    if (EncodeDelimited(state, frame, &problem)) Visitor::Send(frame);
    else Note("a state can't be written: " + problem);
}

void BattleSession::Handle(const Command& command) {
    if (command.pingCommand) {
        comms::BattleState pong;
        pong.pingResponse.Make().id = command.pingCommand->id;
        Send(pong);
    }
    if (command.connect) Join(*command.connect);
    if (!mBattle || mIsWatching) return;
    if (command.setAIMode) Steer(command.setAIMode->mode != 0);
    float slowest = 0;                                  // ships that keep together fly as fast as the slowest of them
    if (command.syncSpeed)
        for (const UnitCommand& order : command.unitCommands)
            if (const battle::Ship* ship = mBattle->Fight.Find(order.unit); ship && (slowest <= 0 || ship->Speed < slowest)) slowest = ship->Speed;
    for (const UnitCommand& order : command.unitCommands)
        if (const char* problem = Obey(order, slowest)) Note(fmt::format("{} is refused: {}", ToText(order), problem));
}

// The pass says who it is; whatever else the client tells of its player may be an old number.
void BattleSession::Join(const comms::client::Connect& connect) {
    enum : uint32_t { JOINED, NOT_FOUND };
    if (mBattle) return Note("it has joined already");
    RunningBattle* battle = mServer.GetBattles().Find(*connect.battleId);
    const RunningBattle::Pass* pass = battle ? battle->FindPass(*connect.battleUId) : nullptr;
    comms::BattleState answer;
    answer.battleConnection.Make().connectionState = pass ? JOINED : NOT_FOUND;
    Send(answer);
    if (!pass) return Note("there is no such battle, or no pass for it");
    mBattle = battle, mPlayer = pass->Player, mName = pass->Name;
    mIsWatching = connect.isSpectator || std::ranges::find(battle->Fight.Fleets, mPlayer, &battle::Fleet::Player) == battle->Fight.Fleets.end();
    if (!mIsWatching && connect.aiMode.Specified()) Steer(connect.aiMode != 0);
    battle->Enter(*this);
}

void BattleSession::Steer(bool isSteered) {
    for (battle::Fleet& fleet : mBattle->Fight.Fleets) if (fleet.Player == mPlayer) fleet.IsSteered = isSteered;
}

void BattleSession::WriteWatcher(comms::SpectatorState& state, bool isHere) const {
    state.userid = mPlayer, state.connected = isHere, state.playername = mName;
}

const char* BattleSession::Obey(const UnitCommand& command, float speed) {
    using What = battle::Order::What;
    battle::Battle& fight = mBattle->Fight;
    battle::Ship* ship = fight.Find(command.unit);
    if (!ship || fight.Fleets[ship->Fleet].Player != mPlayer) return "it isn't there";
    if (command.move) {
        const comms::client::Move& move = *command.move;
        const float x = move.x, y = move.y, direction = move.direction;
        for (const float number : {x, y, direction}) if (!std::isfinite(number) || std::abs(number) > 1e6f) return "that is no place";
        return fight.Give(ship->Fleet, ship->Id, {.Does = move.x.Specified() ? What::MOVE : What::TURN, .To = Vector2(x, y) - mBattle->Middle(),
            .KeepsHeading = move.strafe, .HasHeading = move.direction.Specified(), .Heading = battle::Turned({1, 0}, direction), .Speed = speed});
    }
    if (command.attack) return fight.Give(ship->Fleet, ship->Id, {.Does = What::ATTACK}, command.attack->target);
    if (command.primaryTarget) return fight.Aim(ship->Fleet, ship->Id, std::max<int>(command.primaryTarget->target, 0));
    if (command.cancelAction) return fight.Give(ship->Fleet, ship->Id, {});
    if (command.ability) return command.ability->active ? fight.UseFoam(ship->Fleet, ship->Id, *command.ability->slotId) : nullptr;
    if (command.groupIndex) return ship->Group = static_cast<int>(std::min<uint32_t>(command.groupIndex->index, 99)), nullptr;
    return "nobody knows this order";
}

}  // namespace qd::server
