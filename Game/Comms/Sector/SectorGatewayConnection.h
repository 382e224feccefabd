#pragma once
#include "Game/Comms/GameGatewayConnection.h"
#include "Game/Comms/Sector/ILeaderboardComms.h"
#include <map>

namespace qd {

// Sends the player's commands to the servers of the star maps, where fleets move, fight and mine. Each command goes to
// one map, and each answer names its map.
class SectorGatewayConnection : public GameGatewayConnection, public ILeaderboardComms {
    using Text = std::string_view;
public:
    explicit SectorGatewayConnection(GameServiceProvider& gatewayComms);
    void Dispatch(Text line, int mapId) override;
    Slot<void(Tokens line, int mapId)> OnLine;
    // while disabled, commands are logged but not sent; answers still arrive
    void Enable(bool enabled) { mEnabled = enabled; }
    bool IsEnabled() const { return mEnabled; }

    void Out(int mapId, Text line);
    int CountSent() const { return mSent; }
    int LastMap() const { return mLastMap; }  // the map to which the last command went
    // Asks the server who has a certain place in the map's ranking. The answer acknowledges everything that was sent to
    // that map earlier. Each request asks for a different place, so that its answer can be recognised.
    int RequestAck(int mapId);  // returns the request's number for `HasAck`
    int LastAckRequest() const { return mAckRequests; }
    bool HasAck(int mapId, int number) const;
    Event<> OnAck;
    // Sends an order to one of the map's objects. `command` is the code of the order, followed by its values.
    template <class... T> void Command(int mapId, Text objectId, const T&... command) {
        Out(mapId, ObjectLine(objectId, command...));
    }
    void SendCommand(int mapId, Text objectId, Text command) { Command(mapId, objectId, command); }

    // from now on, the server reports what happens on this map
    void ConnectToMeta(int mapId) { Send(mapId, 'n', mapId); }
    void ConnectToMetaFleet(int mapId) { Send(mapId, 'f', mapId); }
    void ConnectToMetaFleetExtended(int mapId) { Send(mapId, "f+", mapId); }
    void DisconnectMeta(int mapId) { Out(mapId, "x"); }
    void Reset(int mapId, Text resetOptions) { Send(mapId, 'r', mapId, resetOptions); }
    void Ping(int mapId, Text timeStamp) { Send(mapId, "cping", timeStamp); }
    void RequestLeaderBoard(int mapId, Text query) override { Send(mapId, "lbrd", query); }
    void DebugCommand(int mapId, Text debugMsg) { Out(mapId, debugMsg); }

    void RepairMeta(int mapId, Text objectId) { Command(mapId, objectId, "mf"); }
    void LeaveBlackMarket(int mapId, Text objectId) { Command(mapId, objectId, "lbm"); }
    void Release(int mapId, Text objectId, Text playerId) { Command(mapId, objectId, "rl", playerId); }
    void Recall(int mapId, Text objectId) { Command(mapId, objectId, "rc"); }
    void Stop(int mapId, Text objectId) { Command(mapId, objectId, 's'); }
    void SetFleetSharedState(int mapId, Text instId, int state) { Command(mapId, instId, "shl", state); }
    void RequestTargetMonitoring(int mapId, Text instId, bool startMonitoring, Text allianceId);

private:
    template <class... T> void Send(int mapId, const T&... words) { Out(mapId, Line(words...)); }
    void NoteAck(Tokens line, int mapId);
    bool mEnabled = true;
    int mSent = 0, mLastMap = 0, mAckRequests = 0;
    std::map<int, int> mAcks;  // the number of the last request that each map has answered
};

}  // namespace qd
