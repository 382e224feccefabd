// Declares the connections to the servers, for headers that only name them.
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
