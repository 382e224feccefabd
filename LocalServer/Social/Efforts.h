#pragma once
#include "LocalServer/Social/Calendar.h"
#include <string_view>
#include <vector>

namespace qd::server {

class Community;
struct Player;
struct Deed;

// What alliances bring together in events: the captains by themselves, by date and chance, and players on top. What a
// player does counts for the alliance that they had first while it runs, so often a day.
//
//     if (efforts.Bring(player, "war", 10, "fight", 8)) …      // eight fights a day count
//     const auto [ours, theirs] = efforts.War(efforts.SideOf(player, "war"), now);
class Efforts {
public:
    explicit Efforts(Community& community) : mCommunity(community) {}
    void Load(const Json& calendar);

    // the alliance for which the player's deeds count; 0: the event isn't on, or they have brought something for
    // another one
    int SideOf(const Player& player, std::string_view event) const;
    bool IsBound(const Player& player, std::string_view event) const;  // has brought something for the present one
    int& CountToday(const std::string& what, Player& player) const;    // how often they have done it since midnight
    // False: nothing counts now, or this kind of deed has been done often enough today.
    bool Bring(Player& player, std::string_view event, int points, std::string_view kind, int mostADay);
    // The same for the player alone, whatever their alliance.
    bool BringAlone(Player& player, std::string_view event, int points, std::string_view kind, int mostADay);
    void TakeSide(Player& player, std::string_view event) const;        // with the alliance that they are in now
    void Note(Player& player, const Deed& deed);                        // what it brings to the events that are on
    int BroughtBy(const Player& player, std::string_view event) const;  // to the one that is on, or was last

    // The alliance for which the player has fought in the one that is on, or was last; else their present one.
    int FoughtFor(const Player& player, std::string_view event) const;
    int FightsLeft(const Player& player) const;  // that still count in a war today

    int Plates(int alliance, int64_t now) const;  // on the long table
    struct Share {
        int Who = 0, Points = 0;
    };
    std::vector<Share> WarShares(int alliance, int64_t now) const;  // of its captains and players
    std::pair<int, int> War(int alliance, int64_t now) const;       // its points, and those of the enemy
    bool IsAtWar(int alliance, int64_t now) const;                  // that of a player, or the enemy
    int Enemy() const { return mEnemy; }
    static double PartOf(const EventTime& time, int64_t now);  // that has passed, from 0 to 1
private:
    std::string Today(std::string_view what) const;
    int FromPlayers(int alliance, std::string_view event, int64_t begin) const;
    std::vector<Share> Captains(int alliance, bool isEnemy, const EventTime& war, int64_t now) const;

    Community& mCommunity;
    struct Points {
        int Fight = 0, Hand = 0, Fights = 0, Hands = 0;              // on the long table, and how often a day
        int Fleet = 0, Base = 0, OfficersBase = 0, FightsInWar = 0;  // of the enemy
    } mPoints;
    int mEnemy = 0, mPlatesADay = 0, mWarADay = 0;
    double mEnemyBrings = 1, mMood = 0;
    std::pair<float, float> mForm{1, 1};
};

}  // namespace qd::server
