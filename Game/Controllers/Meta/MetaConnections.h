#pragma once
#include "Game/Controllers/Meta/MetaController.h"

namespace qd {

class MetaConnections;

// How much the server sends about a map. Each type includes the types before it.
enum class MetaConnectionType {
    Fleet,          // only what the player's fleets on this map can see
    FleetExtended,  // more than `Fleet`; for a sector while the player looks at one of its planets
    Spectator,      // everything on the map, for players who look at it
};

// Keeps a map connected. The server sends the map until all its handles are disposed.
class MetaConnectionHandle : public Disposable {
public:
    MetaConnectionHandle(MetaConnections& connections, MetaController& map, MetaConnectionType type);
    ~MetaConnectionHandle() override;
    void Dispose() override;
    // Also true if the map itself was disposed.
    bool IsDisposed() const override { return Disposable::IsDisposed() || !Controller(); }
    MetaController* Controller() const;
    MetaConnectionType Type() const { return mType; }
private:
    const WeakRef<MetaConnections> mConnections;
    const WeakRef<MetaController> mController;
    const MetaConnectionType mType;
};

// The maps that the server sends to this client. A line about a map goes first to the handlers that were added with
// `On`, and then to the map itself. The root view owns this object; `doors::Maps::Connect` and `doors::Maps::Find` call
// it. Main thread.
class MetaConnections : public Disposable {
    using Text = std::string_view;
public:
    MetaConnections();
    void Dispose() override;

    // Returns null if there is no connection for maps. The map stays connected while the caller keeps the handle.
    Ref<MetaConnectionHandle> ConnectMeta(int mapId, MetaConnectionType type);
    Ref<MetaController> Find(int mapId) const;  // null: the map isn't connected
    std::vector<Ref<MetaController>> ActiveMetaMapControllers() const;
    void DisconnectAllMetaMaps();  // also disposes all handles
    void SetStaged(int mapId);     // from now on, a script fills this map, and not the server
    // Requests the maps that the server hasn't sent: those that a script has filled, and those that were opened without
    // a connection.
    void RequestMissingMaps();
    void SendMetaKeepAlive() const;

    // The event for all lines that begin with `code`. Its values are the line and the map's id:
    // `On("g").Add<&HomeAndReachableMaps::ResponseOnWarpGate>(this)`.
    Event<Tokens, int>& On(Text code) { return mListeners[std::string(code)]; }
    // Returns true if nothing else has to handle the line. Throws `BadLine` if the line can't be read.
    bool Dispatch(Tokens line, int mapId);
private:
    friend class MetaConnectionHandle;
    struct Connection {
        Ref<MetaController> Map;
        MetaConnectionType Type;
        std::array<int, 3> Handles = {};
        bool IsUnsent = false;  // the server hasn't sent this map
    };
    static constexpr Logger log = Log::GetLoggerForClass<MetaConnections>();
    void RequestMap(int mapId, Connection& connection, MetaConnectionType type);
    bool IsAnswerToOldRequest(int mapId);
    void EndWaiting(int mapId);
    void Release(int mapId, const MetaController* map, MetaConnectionType type);
    std::map<int, Connection> mConnections;
    // For each map, the times of the requests that have no answer yet.
    std::map<int, std::vector<double>> mRequestTimes;
    std::map<std::string, Event<Tokens, int>, std::less<>> mListeners;
};

}  // namespace qd
