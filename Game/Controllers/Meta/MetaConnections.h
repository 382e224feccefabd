#pragma once
#include "Game/Controllers/Meta/MetaController.h"

namespace qd {

class MetaConnections;

// How much the server sends about a map. Each type includes the types before it.
enum class MetaConnectionType {
    Fleet,          // what the player's fleets on this map can see
    FleetExtended,  // for a sector, if the map of one of its planets is connected as well
    Spectator,      // the whole map, for players who look at it
};

// Keeps the connection to a map. The map stays connected until all of its handles are disposed or released.
class MetaConnectionHandle : public Disposable {
public:
    MetaConnectionHandle(MetaConnections& connections, MetaController& map, MetaConnectionType type);
    ~MetaConnectionHandle() override;
    void Dispose() override;
    // Also true once the map itself has been disposed.
    bool IsDisposed() const override { return Disposable::IsDisposed() || !Controller(); }
    MetaController* Controller() const;
    MetaConnectionType Type() const { return mType; }
private:
    const WeakRef<MetaConnections> mConnections;
    const WeakRef<MetaController> mController;
    const MetaConnectionType mType;
};

// The maps to which the client is connected. The lines of their servers go to the map itself, and to listeners that
// were added with `On`. The root view owns this object; `doors::Maps::Connect` and `doors::Maps::Find` call it. Main
// thread.
class MetaConnections : public Disposable {
    using Text = std::string_view;
public:
    MetaConnections();
    void Dispose() override;

    // Returns null while there is no connection for maps. The map stays connected as long as the handle is kept.
    Ref<MetaConnectionHandle> ConnectMeta(int mapId, MetaConnectionType type);
    Ref<MetaController> Find(int mapId) const;                          // null when the map isn't connected
    std::vector<Ref<MetaController>> ActiveMetaMapControllers() const;  // sorted by their ids
    void DisconnectAllMetaMaps();                                       // also disposes the handles of all maps
    void SetStaged(int mapId);  // from now on a script fills this map instead of the server
    // Requests maps from the server that a script has filled, or that were needed while there was no connection.
    void AskForUnsent();
    void SendMetaKeepAlive() const;

    // The event for lines that begin with this code. It's raised with the line and the map's id, before the map itself
    // gets the line: `On("g").Add<&PlayerMaps::ResponseOnWarpGate>(this)`.
    Event<Tokens, int>& On(Text code) { return mListeners[std::string(code)]; }
    // Returns false if nothing has handled the line; the view may then handle it. Throws `BadLine`.
    bool Dispatch(Tokens line, int mapId);
private:
    friend class MetaConnectionHandle;
    struct Connection {
        Ref<MetaController> Map;
        MetaConnectionType Type;          // the type that was last requested from the server
        std::array<int, 3> Handles = {};  // how many handles of each type there are
        bool IsUnsent = false;            // the map's content doesn't come from the server
    };
    static constexpr Logger log = Log::GetLoggerForClass<MetaConnections>();
    void Ask(int mapId, Connection& connection, MetaConnectionType type);
    bool IsSentOnceMore(int mapId);
    void EndWaiting(int mapId);
    void Release(int mapId, const MetaController* map, MetaConnectionType type);
    std::map<int, Connection> mConnections;
    // For each map, the times of the requests that the server hasn't answered yet.
    std::map<int, std::vector<double>> mAsked;
    std::map<std::string, Event<Tokens, int>, std::less<>> mListeners;
};

}  // namespace qd
