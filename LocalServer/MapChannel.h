#pragma once
#include "LocalServer/Maps/Maps.h"
#include <set>

namespace qd::server {

class GatewaySession;

// What a client says about maps: which it looks at, and the orders to its fleets there. Network's thread.
class MapChannel : public MapViewer {
public:
    explicit MapChannel(GatewaySession& session) : mSession(session) {}
    ~MapChannel();
    MapChannel(const MapChannel&) = delete;
    void Handle(int map, std::string_view line);
    const Player& Who() const override;
    void Tell(int map, std::string_view lines) override;
    bool SeesGate() const;  // whether the player looks at a map with a gate
    int Planet() const;     // the one that the player looks at, else their own: captains live round each
private:
    friend struct MapCommands;
    GatewaySession& mSession;
    std::set<int> mSeen;  // maps whose changes the client gets
    int mView = 0;        // the map that the player looks at; 0: none
};

}  // namespace qd::server
