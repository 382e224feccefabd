#pragma once
#include "LocalServer/Maps/Maps.h"
#include <set>

namespace qd::server {

class GatewaySession;

// Handles the lines that a client sends about maps: which maps it shows, and the orders to fleets there. Used only on
// the network's thread.
class MapChannel : public MapViewer {
public:
    explicit MapChannel(GatewaySession& session) : mSession(session) {}
    ~MapChannel();
    MapChannel(const MapChannel&) = delete;
    void Handle(int map, std::string_view line);
    const Player& GetPlayer() const override;
    void Tell(int map, std::string_view lines) override;
    bool SeesGate() const;
    int Planet() const;  // the planet that the player looks at; if there is none, the planet of the player's base
private:
    friend struct MapCommands;
    GatewaySession& mSession;
    std::set<int> mSeen;  // maps whose changes are sent to the client
    int mView = 0;        // the map that the player looks at; 0: none
};

}  // namespace qd::server
