#pragma once
#include "Game/Controllers/Meta/MetaController.h"

namespace qd {

class MetaConnections;

// How much the server tells of a map. Each kind serves the weaker ones, too.
enum class MetaConnectionType {
    Fleet,          // what the player's fleets there see
    FleetExtended,  // a planet's sector, beside the planet
    Spectator,      // all of it, for those who look at it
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

// The maps that the client follows, and who gets what their servers say: the map itself, and whoever else has asked for
// a code with `On`. A job of the root view; the doors `doors::Maps::Connect` and `Find` lead here. Main thread.
class MetaConnections : public Disposable {
    using Text = std::string_view;
public:
    MetaConnections();
    void Dispose() override;

    // Null while there is no channel. Keep the handle as long as you need the map.
    Ref<MetaConnectionHandle> ConnectMeta(int mapId, MetaConnectionType type);
    Ref<MetaController> Find(int mapId) const;                          // null when nobody follows it
    std::vector<Ref<MetaController>> ActiveMetaMapControllers() const;  // by their ids
    void DisconnectAllMetaMaps();                                       // at once; their handles are disposed then
    void SetStaged(int mapId);                                          // a script tells what is there
    void AskForUnsent();  // for maps that were staged, or asked for while the channel was off
    void SendMetaKeepAlive() const;

    // Lines that begin with this code, and their map's id, before the map gets them:
    // `On("g").Add<&PlayerMaps::ResponseOnWarpGate>(this)`.
    Event<Tokens, int>& On(Text code) { return mListeners[std::string(code)]; }
    bool Dispatch(Tokens line, int mapId);  // false when the view may want it. Throws `BadLine`
private:
    friend class MetaConnectionHandle;
    struct Connection {
        Ref<MetaController> Map;
        MetaConnectionType Type;          // for which the server was asked last
        std::array<int, 3> Handles = {};  // of each type
        bool IsUnsent = false;            // what is there doesn't come from its server
    };
    static constexpr Logger log = Log::GetLoggerForClass<MetaConnections>();
    void Ask(int mapId, Connection& connection, MetaConnectionType type);
    bool IsSentOnceMore(int mapId);
    void EndWaiting(int mapId);
    void Release(int mapId, const MetaController* map, MetaConnectionType type);
    std::map<int, Connection> mConnections;
    std::map<int, std::vector<double>> mAsked;  // by maps: when they were asked for, as long as they haven't come
    std::map<std::string, Event<Tokens, int>, std::less<>> mListeners;
};

}  // namespace qd
