#pragma once
#include "LocalServer/Social/Calendar.h"
#include <string_view>
#include <vector>

namespace qd::server {

class Community;
struct Player;
struct Deed;

// The points of alliances in events. Those of captains follow from the date and chance; players add theirs by what they
// do, up to a number of times a day. During one event a player's points all count for the same alliance: the one in
// which the player was when they won the first ones.
//
//     if (scores.AddPoints(player, "war", 10, "fight", 8)) …      // eight fights a day count
//     const auto [ours, theirs] = scores.WarPoints(scores.SideOf(player, "war"), now);
class AllianceScores {
public:
    explicit AllianceScores(Community& community) : mCommunity(community) {}
    void Load(const Json& calendar);

    // The alliance that would get points for what the player does now. 0: the event isn't on, or the player has won
    // points for another alliance than their present one.
    int SideOf(const Player& player, std::string_view event) const;
    bool IsBound(const Player& player, std::string_view event) const;  // has won points for their present alliance
    int& CountToday(const std::string& what, Player& player) const;    // how often the player has done it today
    // Returns false if the event isn't on for the player, or if this kind of deed has been counted often enough today.
    bool AddPoints(Player& player, std::string_view event, int points, std::string_view kind, int mostADay);
    // Counts for the player only, whatever their alliance.
    bool AddPlayerPoints(Player& player, std::string_view event, int points, std::string_view kind, int mostADay);
    // From now on the player's points in this event count for their present alliance.
    void BindToAlliance(Player& player, std::string_view event) const;
    void OnDeed(Player& player, const Deed& deed);  // adds what it is worth in the events that are on

    // ---- In the event that is on, or else in the last one ----

    int PointsOf(const Player& player, std::string_view event) const;
    // If the player hasn't won any points: the present alliance.
    int AllianceFoughtFor(const Player& player, std::string_view event) const;
    int FightsLeft(const Player& player) const;        // how many more fights count in a war today
    int TablePoints(int alliance, int64_t now) const;  // in the event "The long table"
    struct Share {
        int Who = 0, Points = 0;
    };
    std::vector<Share> WarShares(int alliance, int64_t now) const;  // the points of each captain and player
    // The points of this alliance, and those of its enemy.
    std::pair<int, int> WarPoints(int alliance, int64_t now) const;
    bool IsAtWar(int alliance, int64_t now) const;  // it is the enemy, or a player fights for it
    int Enemy() const { return mEnemy; }
    static double ElapsedPart(const EventTime& time, int64_t now);  // from 0 to 1
private:
    std::string KeyOfToday(std::string_view what) const;
    int PlayersPoints(int alliance, std::string_view event, int64_t begin) const;
    std::vector<Share> CaptainsShares(int alliance, bool isEnemy, const EventTime& war, int64_t now) const;

    Community& mCommunity;
    struct Points {
        // Points in the event "The long table", and how often each can be earned a day.
        int Fight = 0, Help = 0, Fights = 0, Helps = 0;
        // Points for victories over the enemy in a war, and how many count a day.
        int Fleet = 0, Base = 0, OfficersBase = 0, FightsInWar = 0;
    } mPoints;
    int mEnemy = 0, mTableADay = 0, mWarADay = 0;
    double mEnemyBrings = 1, mMood = 0;
    std::pair<float, float> mForm{1, 1};
};

}  // namespace qd::server
