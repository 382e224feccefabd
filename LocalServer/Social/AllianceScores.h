#pragma once
#include "LocalServer/Social/Calendar.h"
#include "Platform/Base/Clock.h"
#include <string_view>
#include <vector>

namespace qd::server {

class Community;
struct Player;
struct PlayerAction;

// The points of alliances in events. Players earn points by what they do, a limited number of times a day. In each
// event, all points of a player count for the same alliance. The points of computer players depend only on the date and
// on chance.
//
//     if (scores.AddPoints(player, "war", 10, "fight", 8)) …      // eight fights a day count
class AllianceScores {
public:
    explicit AllianceScores(Community& community) : mCommunity(community) {}
    void Load(const Json& calendar);

    // The alliance for which the player can earn points now. 0: the event isn't on, or the player has earned points for
    // an earlier alliance.
    int SideOf(const Player& player, std::string_view event, int64_t now = Clock::UnixMilliseconds()) const;
    // Whether the player has earned points for the present alliance.
    bool IsBound(const Player& player, std::string_view event) const;
    int& CountToday(const std::string& what, Player& player) const;
    // Returns false if the player can't take part in the event, or has already done this kind of action `mostADay`
    // times today.
    bool AddPoints(Player& player, std::string_view event, int points, std::string_view kind, int mostADay);
    // Adds points that count only for the player.
    bool AddPlayerPoints(Player& player, std::string_view event, int points, std::string_view kind, int mostADay);
    // All points of the player in this event count for the present alliance from now on.
    void BindToAlliance(Player& player, std::string_view event) const;
    void OnPlayerAction(Player& player, const PlayerAction& action);

    // ---- In the event that is on at that date, or else in the last one before ----

    int PointsOf(const Player& player, std::string_view event, int64_t now = Clock::UnixMilliseconds()) const;
    // The alliance for which the player's points count; the present alliance if there are no points yet.
    int AllianceFoughtFor(const Player& player, std::string_view event, int64_t now = Clock::UnixMilliseconds()) const;
    int FightsLeft(const Player& player) const;        // how many more fights in a war bring the player points today
    int TablePoints(int alliance, int64_t now) const;  // the alliance's points in the event "The long table"
    struct Share {
        int Who = 0, Points = 0;
    };
    std::vector<Share> WarShares(int alliance, int64_t now) const;
    std::pair<int, int> WarPoints(int alliance, int64_t now) const;
    // Whether the alliance takes part in the war. In a war, the alliances of all players fight against the same enemy.
    bool IsAtWar(int alliance, int64_t now) const;
    int Enemy() const { return mEnemy; }
    static double ElapsedPart(const EventTime& time, int64_t now);  // the share of the event that is over, from 0 to 1
private:
    std::string KeyOfToday(std::string_view what) const;
    int PlayersPoints(int alliance, std::string_view event, int64_t begin) const;
    std::vector<Share> CaptainsShares(int alliance, bool isEnemy, const EventTime& war, int64_t now) const;

    Community& mCommunity;
    struct Points {
        // The event "The long table": points for a fight and for helping others, and how many of each count a day.
        int Fight = 0, Help = 0, Fights = 0, Helps = 0;
        // Wars: points for victories over the enemy, and how many fights count a day.
        int Fleet = 0, Base = 0, OfficersBase = 0, FightsInWar = 0;
    } mPoints;
    int mEnemy = 0, mTableADay = 0, mWarADay = 0;
    double mEnemyBrings = 1, mMood = 0;
    std::pair<float, float> mForm{1, 1};
};

}  // namespace qd::server
