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
    bool SeesGate() const;  // the player does, on the map that is their view
    int Planet() const;     // that they look at, else their own: captains live round each
private:
    friend struct MapCommands;
    GatewaySession& mSession;
    std::set<int> mSeen;  // the maps that it looks at
    int mView = 0;        // the one that the player does; 0: none
};

}  // namespace qd::server
