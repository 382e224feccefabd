#pragma once
#include "LocalServer/Events/PvpPointsEvent.h"
#include "LocalServer/Social/SocialService.h"

namespace qd::server {

// Medals, which players earn by victories, and the leaderboards that rank players by medals. The medals of computer
// players grow each day.
class Leaderboards : public SocialService {
public:
    explicit Leaderboards(Community& community) : SocialService(community, {"lbq"}) {}
    void HandleLine(Player& player, const Words& words, std::string_view line) override;
    void OnPlayerAction(Player& player, const PlayerAction& action) override;
    void OnConnected(Player& player) override { TellMedals(player); }
    std::string MapLine(const Player& player, int map, std::string_view query);
    // Returns a place in the present or last war. With the board "p", this is the player's own place. With the board
    // "a", it is the place of the player's alliance.
    int WarPlaceOf(const Player& player, std::string_view board, int64_t now) const;
private:
    struct Row {
        int Who = 0, Score = 0, Place = 0, Change = 0;
    };
    std::vector<Row> ByMedals(const Player& viewer, int map) const;
    std::vector<Row> ByWarPoints(int64_t now) const;
    // The players on the leaderboard of a war or another event. `board` is the leaderboard's id.
    std::vector<Row> PlayersOf(std::string_view board, const Player& viewer, int64_t now) const;
    std::vector<Row> AlliancesAtWar(int64_t now) const;
    static std::vector<Row> Ranked(const std::vector<PvpPointsEvent::Share>& shares);
    std::string PlayerText(const Row& row, const Player& viewer) const;
    static void SetPlaces(std::vector<Row>& rows);
    void AddMedals(Player& player, int medals);
    void TellMedals(Player& player) const;
};

}  // namespace qd::server
