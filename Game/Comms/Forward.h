// For headers that only mention a channel.
#pragma once

namespace qd {

class GameServiceProvider;
class BaseGatewayConnection;
class SectorGatewayConnection;
class PelorixGatewayConnection;
class FrameworkGatewayConnection;
class BattleSocketConnection;
class BattleReplayStream;
class NullBattleComms;
class ILeaderboardComms;
class IBattleComms;
class IBattleStateListener;
struct FrameworkResponse;

}  // namespace qd
