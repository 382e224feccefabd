#include "LocalServer/MapChannel.h"
#include "LocalServer/Events/Leaderboards.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"

namespace qd::server {

struct MapCommands {
    struct Row {
        std::string_view Word;
        void (*Run)(MapChannel& channel, int map, const Words& words);
    };

    static const Row ROWS[];

    // Sends the map, even if it was sent before, since the client may have removed its copy.
    static void Look(MapChannel& channel, int map, const Words&) {
        if (channel.mSession.Server().GetMaps().Enter(map, channel)) channel.mSeen.insert(map);
        else channel.mSession.Log("there is no map " + ToText(map));
    }

    static void View(MapChannel& channel, int map, const Words& words) {
        Look(channel, map, words);
        channel.mView = map;
    }

    // Sends a map and its changes although the player doesn't look at it, since the player has fleets there.
    static void Follow(MapChannel& channel, int map, const Words& words) {
        Look(channel, map, words);
        if (channel.mView == map) channel.mView = 0;
    }

    static void LookAway(MapChannel& channel, int map, const Words&) {
        if (channel.mView == map) channel.mView = 0;
        if (channel.mSeen.erase(map)) channel.mSession.Server().GetMaps().Leave(map, channel);
    }

    // An order to a fleet: "c FLEET ORDER" or "p MAP c FLEET ORDER".
    static void Order(MapChannel& channel, int, const Words& words) {
        const size_t first = words[0] == "p" ? 3 : 1;
        if (words.size() < first + 2) return channel.mSession.Log("an order without a fleet");
        channel.mSession.Server().GetMaps().HandleOrder(channel.mSession.GetPlayer(), words[first], words[first + 1]);
    }

    static void ShowBoard(MapChannel& channel, int map, const Words& words) {
        Leaderboards& boards = channel.mSession.Server().GetCommunity().Get<Leaderboards>();
        if (words.size() > 1) channel.Tell(map, boards.MapLine(channel.mSession.GetPlayer(), map, words[1]));
    }

    static void SayNothing(MapChannel&, int, const Words&) {}
};

const MapCommands::Row MapCommands::ROWS[] = {{"n", &View}, {"f", &Follow}, {"f+", &Follow}, {"x", &LookAway},
    {"c", &Order}, {"p", &Order}, {"lbrd", &ShowBoard}, {"cping", &SayNothing}};

MapChannel::~MapChannel() {
    for (const int map : mSeen) mSession.Server().GetMaps().Leave(map, *this);
}

void MapChannel::Handle(int map, std::string_view line) {
    if (line.size() > GatewaySession::MAX_LINE) return mSession.Log("a line is too long");
    const Words words = Split(line, ' ');
    if (mSession.Server().GetOptions().Unanswered == words[0]) return;
    const auto* row = std::ranges::find(MapCommands::ROWS, words[0], &MapCommands::Row::Word);
    if (row != std::end(MapCommands::ROWS)) row->Run(*this, map, words);
    else mSession.Log("nobody knows the map's command " + std::string(words[0].substr(0, 20)));
}

const Player& MapChannel::GetPlayer() const { return mSession.GetPlayer(); }

bool MapChannel::SeesGate() const { return mView && mSession.Server().GetMaps().HasGate(mView); }

int MapChannel::Planet() const { return IsSector(mView) ? GetPlayer().HomePlanet : mView; }

void MapChannel::Tell(int map, std::string_view lines) { mSession.SendMapLines(map, lines); }

}  // namespace qd::server
