#pragma once
#include <cmath>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace qd::server {

using Amounts = std::vector<std::pair<std::string, int>>;  // names of resources or things, and how many of each

// The resources that fill the storage.
inline constexpr std::string_view STORED[] = {"Ore", "Rads", "Zyn", "Void"};

// What the server needs to know about a type of thing, such as a ship or a building. Values that don't apply to it are
// 0 or empty. Times are in seconds.
struct ItemType {
    std::string Tag, Filter, UpgradesTo, Name;
    int Level = 0, Experience = 0;  // `Experience`: what a player gets for building one
    Amounts Cost, Refund;           // `Refund`: what scrapping one brings
    double Seconds = 0;
    std::vector<std::string> Needs;  // what must be researched first
    int Max = 0;                     // how many a player may have; 0: any number

    // ---- Modules ----

    std::vector<int> Most;                   // how many a base may have; the first value is for a bridge of level 1
    std::vector<std::pair<int, int>> Sizes;  // width and height, for each rotation
    std::string Produces, TechType;
    // Units made in an hour; units held in the module; units added to the base's storage.
    int Rate = 0, Capacity = 0, Storage = 0;
    // How many fleets a bridge can lead; the greatest mass of a fleet that a repair yard accepts.
    int Fleets = 0, MaxFleetMass = 0;
    // By how many percent an asteroid speeds up the mines beside it.
    int Power = 0;

    // ---- Ships and what is fitted to them ----

    // Slots such as "LB_01"; the kinds of slots that take the part, such as "LB".
    std::vector<std::string> Slots, FitsInto;
    std::vector<std::string> OnlyFor;  // the hulls that a part is made for; none: all
    std::string ShieldKind;            // such as "specshield"
    int Mass = 0, MaxMass = 0, Dps = 0, Armor = 0, Shield = 0, Speed = 0, MapSpeed = 0;
    // For a shield: points restored in a second, and the seconds after a hit until that begins.
    int Recharge = 0, RechargeDelay = 0;
    // Kinds and types of a weapon; for a booster, those of the weapons that it boosts.
    std::vector<std::string> BoostKinds, BoostTypes;
    bool IsSeldom = false;                   // its effect depends on a condition in battle
    double DamageBoost = 0, SpeedBoost = 0;  // 0.2 means 20% more
    int Charges = 0;                         // how often it can be used in a battle
    std::string Launches;                    // the ship that it launches in battle
    double RepairSeconds = 0;
    bool IsFlagship = false;
    bool Jumps = false;                  // a part with which a fleet can jump
    int JumpsFrom = 0, JumpSectors = 0;  // the least distance of such a jump, and the most sectors
    std::string HullClass, Role;         // "frigate"; "fighter"
    int MaxLevel = 0;                    // the highest level that a commander can reach
    // What a commander improves. Each entry names a type that says from which level on, and by how many percent.
    std::vector<std::string> Bonuses;
    // Further bonuses, which need certain ships in the commander's fleet: "hull:frigate:2", "role:fighter:3".
    std::vector<std::string> FleetBonuses, FleetWishes;
    std::vector<std::pair<int, double>> Graph;
    double PercentAt(int level) const;
    bool HasShips = false;  // true: this type is an enemy's fleet
    int Faction = 0;        // the number of the faction whose ships they are; 0: unknown
    std::string Loot;       // the text that tells players what the fleet may drop
    int Helpers = 0;        // how many fleets can help the player against it

    // ---- What the player holds ----

    int Pieces = 0;              // the number of pieces of a blueprint
    std::string Product, Queue;  // what a recipe makes; the kind of work that a time token shortens
    double Reduction = 0;        // the seconds by which a time token shortens work
    // A ship that is sold: its hull, then its parts with their slots, "LB_01:WEA_REB_HUL_GRA_01_01".
    std::vector<std::string> Ship;

    bool IsModule() const { return Filter.starts_with("Module"); }
    // All items of such a type are one object with a count.
    bool IsStack() const { return Tag == "Consumable" || Tag == "MysteryBox"; }
    // Such a part is an object of its own, and outlives the ship that it is fitted to.
    bool IsReusable() const { return Tag.starts_with("Persistent"); }
};

// What a box may hold: one thing of each group.
struct BoxItem {
    std::string Type;
    int Least = 1, Most = 1, Group = 0;
};

// A fleet that raids bases, and how long after the fleet before it was beaten it comes.
struct RaidWave {
    std::string Enemy;
    double Minutes = 0;
};

// How a computer captain's base is built. Ships and buildings are texts as in the definitions of fleets.
struct BasePlan {
    std::string Bridge, Turret, Guards;  // `Guards`: the enemy whose ships are at home, or empty
    int Turrets = 0;
};

// Points for victories while a sector is open, and the prizes that they buy.
struct Hunt {
    std::string Event = {};  // the type of the event's object
    int Sector = 0, Bridge = 1;
    std::map<std::string, int, std::less<>> Points = {};
    std::vector<std::pair<std::string, int>> Prizes = {};  // each with its price in points, the cheapest first
};

// An event in a sector that victories there start. The first `First` victories begin it, each wave takes a number of
// further ones, and a victory over its leader ends it.
struct UnrestRules {
    static constexpr std::string_view OBJECT = "Unrest";
    int Sector = 0, First = 1;
    std::vector<int> Waves = {};
    double Minutes = 0;  // the time limit for the waves, and then again for the leader
    std::string Leader = {};
    std::vector<std::pair<std::string, int>> Prizes = {};
};

// A mission asks the player to own a number of things of a type, to fit a part that many times, or to beat that many
// fleets. A daily mission counts only what was done on that day: victories over a type or over any "FleetTemplate", or
// things made by any "Recipe".
struct Mission {
    std::string Id, After, Type;
    bool IsDaily = false;
    int Count = 0;
    Amounts Reward = {};
};

// The game's definitions, from the same texts that the content is built from.
class Definitions {
public:
    static constexpr int FREE_SECONDS = 15;  // work that ends within so many seconds can be finished for free
    static constexpr int COINS_A_PIECE = 5;  // the price of each missing piece of a blueprint
    // Wherever resources are sold, one coin buys the same amount of any resource: what the first mine makes in about a
    // minute.
    static int CoinsForResources(double amount) { return static_cast<int>(std::ceil(amount / 20)); }

    // `world` is the file that says what enemies do and carry.
    [[nodiscard]] bool Load(const std::string& folder, const std::string& world, std::string& problem);
    const ItemType* Find(std::string_view type) const;
    const std::map<std::string, ItemType, std::less<>>& Types() const { return mTypes; }
    const std::vector<Mission>& Missions() const { return mMissions; }
    std::span<const BoxItem> InBox(std::string_view type) const;
    std::span<const BoxItem> LootOf(std::string_view enemy) const;  // the victor gets one thing of each group
    // How often ships of this enemy's fleet help each other, from 0 to 1. Below 0: not defined.
    float TeamworkOf(std::string_view enemy) const;
    // A captain's base counts as an enemy as a fleet does. Its name is this text with the base's strength, from 1 on.
    static constexpr std::string_view CAPTAINS_BASE = "BASE_";
    const BasePlan* FindBase(std::string_view enemy) const;
    int BridgeOf(std::string_view enemy) const;  // the lowest bridge level of players who meet this enemy
    int StrongestBase() const { return static_cast<int>(mBases.size()); }
    const std::vector<RaidWave>& Raids() const { return mRaids; }
    // A beaten raid counts as a victory over this enemy.
    const std::string& RaidsCountAs() const { return mRaidsCountAs; }
    const server::Hunt& GetHunt() const { return mHunt; }
    const UnrestRules& GetUnrest() const { return mUnrest; }
    double FirstRaid() const { return mFirstRaid; }  // minutes after a base is armed
    double RaidPeace() const { return mRaidPeace; }  // minutes without raids after the base has lost to one
    // The experience at which a player reaches that level.
    int ExperienceFor(size_t level) const { return mLevels[std::min(level, mLevels.size()) - 1]; }
    // The level of a player or fleet with that much experience.
    size_t LevelFor(int experience, size_t least = 1) const;
    // The experience that a fleet commander gets for a victory, and the total experience at the beginning of each
    // level.
    int CommandersGain() const { return mCommandersGain; }
    std::span<const int> CommandersLevels() const { return mCommandersLevels; }
    int CoinsFor(double seconds) const;  // the price for finishing work at once that would take this much longer
private:
    void LoadEnemies(const std::string& world);
    std::map<std::string, ItemType, std::less<>> mTypes;
    std::vector<Mission> mMissions;
    std::map<std::string, std::vector<BoxItem>, std::less<>> mBoxes;
    std::map<std::string, std::vector<BoxItem>, std::less<>> mLoot;
    std::map<std::string, float, std::less<>> mTeamwork;
    std::map<std::string, int, std::less<>> mBridges;
    std::vector<BasePlan> mBases;
    std::map<std::string, BasePlan, std::less<>> mStations;  // by enemy: the base that this enemy has on maps, if any
    std::vector<RaidWave> mRaids;
    std::string mRaidsCountAs;
    server::Hunt mHunt;
    UnrestRules mUnrest;
    double mFirstRaid = 0, mRaidPeace = 0;
    std::vector<int> mLevels, mCommandersLevels;
    int mCommandersGain = 0;
    double mInitialDivisor = 1, mPowerTerm = 1, mFinalDivisor = 1;
};

}  // namespace qd::server
