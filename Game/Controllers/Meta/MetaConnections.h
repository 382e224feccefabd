#pragma once
#include "Game/Controllers/Meta/MetaController.h"

namespace qd {

class MetaConnections;

// How much the server tells of a map. Each kind serves the weaker ones, too.
enum class MetaConnectionType {
    Fleet,          // what the player's fleets on that map see
    FleetExtended,  // for the sector of a planet whose own map is followed as well
    Spectator,      // the whole map, for players who look at it
};

// Whoever needs a map holds one of these. A map is followed until all of its handles are disposed, or let go.
class MetaConnectionHandle : public Disposable {
public:
    MetaConnectionHandle(MetaConnections& connections, MetaController& map, MetaConnectionType type);
    ~MetaConnectionHandle() override;
    void Dispose() override;
    // True also once the map has ended.
    bool IsDisposed() const override { return Disposable::IsDisposed() || !Controller(); }
    MetaController* Controller() const;
    MetaConnectionType Type() const { return mType; }
private:
    const WeakRef<MetaConnections> mConnections;
    const WeakRef<MetaController> mController;
    const MetaConnectionType mType;
};

// The maps that the client follows. Their servers' lines go to the map itself, and to others that have asked for a code
// with `On`. The root view owns this object; the doors `doors::Maps::Connect` and `Find` lead here. Main thread.
class MetaConnections : public Disposable {
    using Text = std::string_view;
public:
    MetaConnections();
    void Dispose() override;

    // Null while there is no connection for maps. Keep the handle as long as you need the map.
    Ref<MetaConnectionHandle> ConnectMeta(int mapId, MetaConnectionType type);
    Ref<MetaController> Find(int mapId) const;                          // null when nobody follows it
    std::vector<Ref<MetaController>> ActiveMetaMapControllers() const;  // by their ids
    void DisconnectAllMetaMaps();                                       // at once, and disposes their handles
    void SetStaged(int mapId);                                          // a script fills this map, and not the server
    // asks the server for maps that a script has filled, or that were wanted while there was no connection
    void AskForUnsent();
    void SendMetaKeepAlive() const;

    // Raised for each line that begins with this code, with the map's id, before the map gets the line:
    // `On("g").Add<&PlayerMaps::ResponseOnWarpGate>(this)`.
    Event<Tokens, int>& On(Text code) { return mListeners[std::string(code)]; }
    // false if nobody has taken the line, and the view may want it. Throws `BadLine`
    bool Dispatch(Tokens line, int mapId);
private:
    friend class MetaConnectionHandle;
    struct Connection {
        Ref<MetaController> Map;
        MetaConnectionType Type;          // what the server was asked for last
        std::array<int, 3> Handles = {};  // how many handles of each type there are
        bool IsUnsent = false;            // what the map shows doesn't come from the server
    };
    static constexpr Logger log = Log::GetLoggerForClass<MetaConnections>();
    void Ask(int mapId, Connection& connection, MetaConnectionType type);
    bool IsSentOnceMore(int mapId);
    void EndWaiting(int mapId);
    void Release(int mapId, const MetaController* map, MetaConnectionType type);
    std::map<int, Connection> mConnections;
    // for each map, the times of the questions that the server hasn't answered yet
    std::map<int, std::vector<double>> mAsked;
    std::map<std::string, Event<Tokens, int>, std::less<>> mListeners;
};

}  // namespace qd
