#pragma once
#include <cmath>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace qd::server {

using Amounts = std::vector<std::pair<std::string, int>>;  // names of resources or items, and how many of each

// The resources that need room in the storage.
inline constexpr std::string_view STORED[] = {"Ore", "Rads", "Zyn", "Void"};

// What the server needs to know about a type of object, such as a ship or a building. Values that the type doesn't have
// are 0 or empty. Times are in seconds.
struct ItemType {
    std::string Tag, Filter, UpgradesTo, Name;
    int Level = 0, Experience = 0;  // `Experience`: what a player gets for building one
    Amounts Cost, Refund;           // `Refund`: what a player gets for recycling one
    double Seconds = 0;
    std::vector<std::string> Needs;  // research that must be done first
    int Max = 0;                     // the most that a player can have; 0: any number

    // ---- Modules ----

    std::vector<int> Most;  // the most that a base can have for each level of the bridge, from level 1 on
    std::vector<std::pair<int, int>> Sizes;  // width and height for each rotation
    std::string Produces, TechType;
    // `Rate`: units that a mine makes per hour; `Capacity`: units that the mine can hold; `Storage`: units by which
    // this building enlarges the base's storage.
    int Rate = 0, Capacity = 0, Storage = 0;
    // `Fleets`: how many fleets a bridge can lead. `MaxFleetMass`: the largest mass of a fleet that a repair yard
    // accepts.
    int Fleets = 0, MaxFleetMass = 0;
    // For an asteroid: by how many percent it makes mines beside it faster.
    int Power = 0;

    // ---- Ships and what is fitted to them ----

    // `Slots`: the names of a hull's slots. `FitsInto`: the kinds of slots into which a part fits. A slot's name begins
    // with its kind.
    std::vector<std::string> Slots, FitsInto;
    std::vector<std::string> OnlyFor;  // the hulls into which a part fits; empty: all hulls
    std::string ShieldKind;
    int Mass = 0, MaxMass = 0, Dps = 0, Armor = 0, Shield = 0, Speed = 0, MapSpeed = 0;
    // For a shield: the points that it regains per second, and how many seconds after a hit this begins.
    int Recharge = 0, RechargeDelay = 0;
    // A booster improves all weapons that share a kind and a type with it. If it has no kinds, the weapon's kind
    // doesn't matter. The same is true for types.
    std::vector<std::string> BoostKinds, BoostTypes;
    bool IsConditional = false;              // whether this part works only under certain conditions in a battle
    double DamageBoost = 0, SpeedBoost = 0;  // 0.2 means 20% more
    int Charges = 0;                         // how often it can be used in a battle
    std::string Launches;
    double RepairSeconds = 0;
    bool IsFlagship = false;
    bool Jumps = false;
    // `MinJumpDistance`: the shortest jump within a sector. `JumpSectors`: how many sectors away a jump can lead.
    int MinJumpDistance = 0, JumpSectors = 0;
    std::string HullClass, Role;  // such as "frigate" and "fighter"
    int MaxLevel = 0;             // the highest level of a commander
    // What a commander improves, such as the fleet's damage. These are IDs of other types, whose `Graph` has the
    // percentage for each level.
    std::vector<std::string> Bonuses;
    // `FleetBonuses`: further bonuses of a commander, which need all ships in `FleetBonusConditions`. For example,
    // "hull:frigate:2" means at least two frigates.
    std::vector<std::string> FleetBonuses, FleetBonusConditions;
    std::vector<std::pair<int, double>> Graph;
    double PercentAt(int level) const;
    bool HasShips = false;  // whether this type is a fleet of enemies
    int Faction = 0;        // the faction of these ships; 0: unknown
    std::string Loot;       // the ID of the text that tells players what the fleet may leave behind
    int Helpers = 0;        // how many further fleets can join the player's battle against it

    // ---- What the player holds ----

    int Pieces = 0;
    // `Product`: what a recipe makes. `Queue`: the kind of work that a time token shortens.
    std::string Product, Queue;
    double Reduction = 0;  // seconds by which a time token shortens work
    // For a ship on sale: first its hull, then a text "SLOT:PART" for each of its parts.
    std::vector<std::string> Ship;

    bool IsModule() const { return Filter.starts_with("Module"); }
    bool IsStack() const { return Tag == "Consumable" || Tag == "MysteryBox"; }
    // Whether the player keeps this part when the ship with it is lost. Each of these parts is an object of its own.
    bool IsReusable() const { return Tag.starts_with("Persistent"); }
};

// What a box can contain. The player gets one item of each group.
struct BoxItem {
    std::string Type;
    int Least = 1, Most = 1, Group = 0;
};

// A fleet that raids bases. It comes `Minutes` after the player has beaten the last raiders.
struct RaidWave {
    std::string Enemy;
    double Minutes = 0;
};

// How the base of a computer player is built. `Bridge` and `Turret` contain the type of the building, followed by its
// parts and their slots.
struct EnemyBasePlan {
    std::string Bridge, Turret, Guards;  // `Guards`: the enemy whose ships defend the base; empty: none
    int Turrets = 0;
};

// An event in which victories in an open sector bring points, and points bring prizes.
struct Hunt {
    std::string Event = {};  // the type of the event's object in the base
    int Sector = 0, Bridge = 1;
    std::map<std::string, int, std::less<>> Points = {};
    // The prizes, each with the points that the player needs for it. The prize with the fewest points comes first.
    std::vector<std::pair<std::string, int>> Prizes = {};
};

// An event in a sector. It begins after `First` victories there. Then the enemies come in waves, and each wave ends
// after a number of victories. At last, the player must beat their leader.
struct UnrestRules {
    static constexpr std::string_view OBJECT = "Unrest";
    int Sector = 0, First = 1;
    std::vector<int> Waves = {};
    double Minutes = 0;  // the time limit for all waves together, and also for the leader
    std::string Leader = {};
    std::vector<std::pair<std::string, int>> Prizes = {};
};

// A mission counts objects of `Type` that the player owns or has fitted. If `Type` is an enemy, it counts victories. A
// daily mission only counts what the player does on that day. It can also count victories over any enemy
// ("FleetTemplate") or items that the player makes ("Recipe").
struct Mission {
    std::string Id, After, Type;
    bool IsDaily = false;
    int Count = 0;
    Amounts Reward = {};
};

// The definitions of the game, read from the same files from which the client's content is built.
class Definitions {
public:
    static constexpr int FREE_SECONDS = 15;  // work that ends within this time can be completed for free
    static constexpr int COINS_A_PIECE = 5;
    // One coin buys the same amount of any resource: what the first mine produces in about a minute.
    static int CoinsForResources(double amount) { return static_cast<int>(std::ceil(amount / 20)); }

    // `world` is the file that says what enemies do and carry.
    [[nodiscard]] bool Load(const std::string& folder, const std::string& world, std::string& problem);
    const ItemType* Find(std::string_view type) const;
    const std::map<std::string, ItemType, std::less<>>& Types() const { return mTypes; }
    const std::vector<Mission>& Missions() const { return mMissions; }
    std::span<const BoxItem> InBox(std::string_view type) const;
    std::span<const BoxItem> LootOf(std::string_view enemy) const;  // the winner gets one item of each group
    // How often the ships of this enemy help each other, from 0 to 1. Below 0: the definitions don't say.
    float TeamworkOf(std::string_view enemy) const;
    // The enemy "BASE_3" is a computer player's base with the strength 3.
    static constexpr std::string_view CAPTAINS_BASE = "BASE_";
    const EnemyBasePlan* FindBase(std::string_view enemy) const;
    int BridgeOf(std::string_view enemy) const;  // the lowest bridge level at which players meet this enemy
    int StrongestBase() const { return static_cast<int>(mBases.size()); }
    const std::vector<RaidWave>& Raids() const { return mRaids; }
    // A victory over raiders counts as a victory over this enemy.
    const std::string& RaidsCountAs() const { return mRaidsCountAs; }
    const server::Hunt& GetHunt() const { return mHunt; }
    const UnrestRules& GetUnrest() const { return mUnrest; }
    double FirstRaid() const { return mFirstRaid; }  // minutes between the base getting guns and its first raid
    double RaidPeace() const { return mRaidPeace; }  // minutes without raids after the player has lost to raiders
    int ExperienceFor(size_t level) const { return mLevels[std::min(level, mLevels.size()) - 1]; }
    size_t LevelFor(int experience, size_t least = 1) const;
    // `CommandersGain`: the experience that a commander gets for a victory. `CommandersLevels`: the total experience
    // for each level.
    int CommandersGain() const { return mCommandersGain; }
    std::span<const int> CommandersLevels() const { return mCommandersLevels; }
    int CoinsFor(double seconds) const;  // the price for completing work `seconds` early
private:
    void LoadEnemies(const std::string& world);
    std::map<std::string, ItemType, std::less<>> mTypes;
    std::vector<Mission> mMissions;
    std::map<std::string, std::vector<BoxItem>, std::less<>> mBoxes;
    std::map<std::string, std::vector<BoxItem>, std::less<>> mLoot;
    std::map<std::string, float, std::less<>> mTeamwork;
    std::map<std::string, int, std::less<>> mBridges;
    std::vector<EnemyBasePlan> mBases;
    std::map<std::string, EnemyBasePlan, std::less<>> mBasesOnMaps;  // by the ID of the enemy who owns the base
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
