// The messages that the client sends to a battle server: `Command`s on the stream, and `UDPClientMessage`s as
// datagrams.
#pragma once
#include "QDProto/BattleShared.h"

namespace qd::comms::client {

// Carries the player and battle in the first `Command` field. As in the other messages, the number
// in `WIRE` identifies the field in the encoded data: names and lines may change, but a number
// must keep its meaning and type. Fields are optional, so a reader has to cope with absent ones.
struct Connect {
    MESSAGE(Connect)
    WIRE(1, Optional, int32_t, userId);
    WIRE(2, Optional, std::string, battleId);
    WIRE(3, Optional, std::string, battleUId);
    WIRE(4, Optional, bool, isSpectator);
    WIRE(5, Optional, std::string, playerName);
    WIRE(6, Optional, uint32_t, clientVersion);
    WIRE(7, Optional, uint32_t, aiMode);  // 1 on, 0 off
    WIRE(8, Optional, uint32_t, devicePlatform);
    WIRE(9, Optional, bool, enablePvEReplay);
    WIRE(10, Optional, int32_t, udp_mode);
    WIRE(11, Optional, int32_t, testBattleSide);
    WIRE(12, Optional, std::string, encounterId);
    WIRE(13, Optional, uint32_t, fleetBId);
    WIRE(14, Optional, int32_t, mapId);
    WIRE(15, Optional, std::string, fleetEncounterId);
    MESSAGE_END
};
// The coordinates go into `x` and `y`. The old field stays declared so that number 1 isn't given
// to something else.
struct Move {
    MESSAGE(Move)
    WIRE(1, Optional, Coord, pos_obsolete);  // no longer set
    WIRE(2, Optional, float, direction);     // the direction to which the ship must turn, in radians
    WIRE(3, Optional, bool, strafe);
    WIRE(4, Optional, float, x);
    WIRE(5, Optional, float, y);
    MESSAGE_END
};
struct Attack {
    MESSAGE(Attack)
    WIRE(1, Optional, int32_t, target);
    MESSAGE_END
};
// A message around one flag keeps three cases apart in `UnitCommand`: no such order, switch on,
// and switch off. Switching off therefore means sending `on` as false, not leaving the message
// out.
struct FireAtWillActive {
    MESSAGE(FireAtWillActive)
    WIRE(1, Optional, bool, on);
    MESSAGE_END
};
// The type has to stay signed, because -1 is a value with a meaning of its own.
struct PrimaryTarget {
    MESSAGE(PrimaryTarget)
    WIRE(1, Optional, int32_t, target);  // -1: no target
    MESSAGE_END
};
// Has no content; that it is present in a `UnitCommand` is the whole order. It must be set even
// though it is empty.
struct CancelAction {
    MESSAGE(CancelAction)
    MESSAGE_END
};
// Counting starts at 0, so the third group is sent as 2. The first group needs an explicit 0,
// since an absent index says nothing about which group is meant.
struct GroupIndex {
    MESSAGE(GroupIndex)
    WIRE(1, Optional, uint32_t, index);  // from 0
    MESSAGE_END
};
struct Ability {
    MESSAGE(Ability)
    WIRE(1, Optional, std::string, slotId);
    WIRE(2, Optional, bool, active);
    MESSAGE_END
};
// Orders for one unit, each kind in a field of its own. The structure doesn't make them exclude
// each other, so one message can hold a `move` and a `primaryTarget`. The numbers have gaps (1, 5
// and 7 are not used here); don't close them by renumbering. The order types must be declared
// above this one.
struct UnitCommand {
    MESSAGE(UnitCommand)
    WIRE(2, Optional, int32_t, unit);  // the unit's `serverInd`
    WIRE(3, Optional, Move, move);
    WIRE(4, Optional, Attack, attack);
    WIRE(6, Optional, FireAtWillActive, fireAtWillActive);
    WIRE(8, Optional, PrimaryTarget, primaryTarget);
    WIRE(9, Optional, CancelAction, cancelAction);
    WIRE(10, Optional, GroupIndex, groupIndex);
    WIRE(11, Optional, Ability, ability);
    MESSAGE_END
};
struct ClientReady {
    MESSAGE(ClientReady)
    WIRE(1, Optional, int32_t, userId);
    MESSAGE_END
};
// The only field has number 2, not 1. The value is a number although it is used as a switch, like
// `aiMode` in `Connect`.
struct AIMode {
    MESSAGE(AIMode)
    WIRE(2, Optional, uint32_t, mode);  // 1 on, 0 off
    MESSAGE_END
};
struct MaxDamage {
    MESSAGE(MaxDamage)
    WIRE(1, Optional, float, damage);
    MESSAGE_END
};
// The figures are whole numbers, so a percentage such as 49.5 can't be expressed.
struct DebugStopBattle {
    MESSAGE(DebugStopBattle)
    WIRE(1, Optional, uint32_t, outcome);
    WIRE(2, Optional, uint32_t, stars);
    WIRE(3, Optional, uint32_t, damagePercentage);
    MESSAGE_END
};
struct LeaveBattle {
    MESSAGE(LeaveBattle)
    MESSAGE_END
};
struct DebugDamageFleet {
    MESSAGE(DebugDamageFleet)
    WIRE(1, Optional, float, targethealth);
    WIRE(2, Optional, uint32_t, side);
    MESSAGE_END
};
struct DebugKillGroup {
    MESSAGE(DebugKillGroup)
    WIRE(1, Optional, std::string, groupId);
    MESSAGE_END
};
struct DebugRestart {
    MESSAGE(DebugRestart)
    MESSAGE_END
};
// Answers on the stream, as `udpResponse` in `Command`, although it concerns the datagrams.
// `UDPClientMessage` has no field for it.
struct UDPhandshakeResponse {
    MESSAGE(UDPhandshakeResponse)
    WIRE(1, Optional, uint32_t, testpacket);  // the `testpacketsize` that the server has sent
    MESSAGE_END
};
struct SpawnShipMode {
    MESSAGE(SpawnShipMode)
    WIRE(1, Optional, uint32_t, mode);  // 1 on, 0 off
    MESSAGE_END
};
struct WaitTimeOut {
    MESSAGE(WaitTimeOut)
    MESSAGE_END
};
// Absent and 0 are different here: without `id` the script continues, while 0 is an id like other
// numbers. Code that fills this in must not send a default 0 for "continue".
struct ResumeScript {
    MESSAGE(ResumeScript)
    WIRE(1, Optional, int32_t, id);  // absent: the script goes on from where it has stopped
    MESSAGE_END
};
// Groups the tutorial's messages, so that `Command` needs one field for them. A further tutorial
// message belongs here.
struct Tutorial {
    MESSAGE(Tutorial)
    WIRE(1, Optional, WaitTimeOut, waitTimeOut);
    WIRE(2, Optional, ResumeScript, resumeScript);
    MESSAGE_END
};
// The envelope for the stream: what is sent is decided by which fields are set. `unitCommands` is
// the only list, so orders to three units fit in one `Command` with three entries, each naming its
// `unit`. The numbers jump from 10 to 14 and from 19 to 70, and have to stay that way.
struct Command {
    MESSAGE(Command)
    WIRE(1, Optional, Connect, connect);
    WIRE(2, Repeated, UnitCommand, unitCommands);
    WIRE(3, Optional, ClientReady, clientReady);
    WIRE(4, Optional, AIMode, setAIMode);
    WIRE(5, Optional, MaxDamage, setMaxDamage);
    WIRE(6, Optional, DebugStopBattle, debugStopBattle);
    WIRE(7, Optional, LeaveBattle, leaveBattle);
    WIRE(8, Optional, MapMarker, mapMarker);
    WIRE(9, Optional, DebugDamageFleet, debugDamageFleet);
    WIRE(10, Optional, DebugKillGroup, debugKillGroup);
    WIRE(14, Optional, DebugRestart, debugRestartCommand);
    WIRE(15, Optional, PingPong, pingCommand);
    WIRE(16, Optional, bool, syncSpeed);
    WIRE(17, Optional, bool, syncRotSpeed);
    WIRE(18, Optional, UDPhandshakeResponse, udpResponse);
    WIRE(19, Optional, SpawnShipMode, setSpawnShipMode);
    WIRE(70, Optional, Tutorial, tutorial);
    MESSAGE_END
};
struct SetWaitTime {
    MESSAGE(SetWaitTime)
    WIRE(1, Optional, uint32_t, time);
    MESSAGE_END
};
// Repeats `userId` and `battleId` from `Connect` with the same types, so that datagrams can be
// matched to the player who has connected on the stream.
struct UDPConnect {
    MESSAGE(UDPConnect)
    WIRE(1, Optional, int32_t, userId);
    WIRE(2, Optional, std::string, battleId);
    MESSAGE_END
};
// Besides the number of the ping it reports how the server's datagrams arrive: the newest frame
// and the counts of skipped and misordered ones.
struct UDPPing {
    MESSAGE(UDPPing)
    WIRE(1, Optional, uint32_t, pingNum);
    WIRE(2, Optional, int32_t, lastFrameNum);  // the newest `frameNum` from the server, as a positive number
    WIRE(3, Optional, uint32_t, skipped);
    WIRE(4, Optional, uint32_t, outOfOrder);
    WIRE(5, Optional, uint32_t, maxUpdateDeltaTime);
    MESSAGE_END
};
// The envelope for datagrams, the counterpart of `Command`. It can hold only the connection
// request and the ping; orders to units go over the stream.
struct UDPClientMessage {
    MESSAGE(UDPClientMessage)
    WIRE(1, Optional, UDPConnect, connect);
    WIRE(2, Optional, UDPPing, ping);
    MESSAGE_END
};

}  // namespace qd::comms::client
