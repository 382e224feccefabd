#pragma once
#include "LocalServer/Fights/Battles.h"
#include "Platform/Base/Random.h"
#include "Platform/Net/Network.h"
#include <cmath>
#include <optional>

namespace qd::server {

class MapViewer {
public:
    virtual const Player& GetPlayer() const = 0;
    virtual void Tell(int map, std::string_view lines) = 0;
protected:
    ~MapViewer() = default;
};

// A fleet has arrived when its goal is at most this far away.
inline float ArrivalRadius(int map) { return IsSector(map) ? 60.f : 8.f; }
constexpr int FLEETS = 100'000;  // the numbers of a player's fleets begin at the player's ID times `FLEETS`
int NumberOf(const Player& owner, const Voyage& voyage);
int LoadOf(const Voyage& voyage);  // how much the fleet has mined, of all resources together
inline int RoundToInt(float value) { return static_cast<int>(std::lround(value)); }
// A gate to a home sector leads each player to the sector of their own base.
inline int GateDestination(const Player& player, int sector) {
    return IsHomeSector(sector) ? SectorOf(player.HomePlanet) : sector;
}

// Counts a victory for the unrest, an event with several phases. If the victory ends a phase, this returns true, and
// `now` gets the next phase.
bool CountVictory(const UnrestRules& rules, UnrestProgress& now, std::string_view beaten, int64_t date);

// Planets and sectors with all fleets on them. A map is created when it is first needed. Fleets that belong to the map
// don't move while no client looks at it. Used only on the network's thread.
class Maps {
public:
    Maps(ServerCore& core, Battles& battles) : mCore(core), mBattles(battles), mPlan(core.GetPlan()) {}
    void Clear() { mNext.Clear(); }

    // Sends the viewer the whole map, and later its changes. Returns false if there is no such map.
    bool Enter(int map, MapViewer& viewer);
    void Leave(int map, MapViewer& viewer);
    bool HasGate(int map);

    // Gives an order to the player's fleet with that ID. For example, "m,X,Y,MAP" sends the fleet to a place on a map.
    // If the order is refused, the player's client gets the reason.
    void HandleOrder(Player& player, std::string_view id, std::string_view order);
    // Moves fleets, handles the orders that players have given in their bases, and sets a timer for the next date,
    // which it also returns.
    int64_t RunDueWork();
    // Returns a map where the player can now attack a fleet of this type of enemy. 0: there is none.
    int FindMapWithEnemy(Player& player, std::string_view enemy);
    // ---- Bases that move: BaseMoves.cpp ----

    bool HasRoom(int planet) const;
    // The place of the first player's base on the planet. If no player lives there, returns the place for a new base.
    Vector2 HomePositionOn(int planet) const;
    int FreePlanet(const Player& player) const;
    // Moves the player's base to a place near the base of `beside`, a human or computer player. If there is no such
    // base, any place is used. All fleets of the player must be at home.
    void MoveHome(Player& player, int planet, int beside);
    // Tells clients where a player's base is now. `from`: the planet that the base has left; 0 for a new player.
    void TellMove(const Player& player, int from = 0);

    // The line that says where the base of a human or computer player is on that planet. Empty: there is no such base.
    std::string BaseLine(int planet, int owner) const;
    std::string TargetsLine(int sector) const;  // the enemies in the sector of an event; empty for any other map
    // Returns the ID of the enemy that defends a computer player's base. Empty: there is none.
    std::string FoeAt(int planet, int captain);
    int LevelOfCaptain(int planet, int captain);  // 1 if the computer player doesn't live there
    bool IsOpen(int sector) const;
    void Open(int sector, double minutes);
    std::string EventLines(const Player& player) const;  // the state of all sectors that belong to events
    std::string UnrestLines(const Player& player) const;
    // Tells clients that a battle begins soon, or that the fleet `helper` has joined it.
    void TellBattle(const Player& player, const Fight& fight, int helper = 0);
    void TellAlliance(int person);
    void TellHome(const Player& player);  // tells clients whether the player's base can be attacked
    // The computer player whose base or fleet the player attacks; 0: none.
    int CaptainAgainst(const Player& player, const Fight& fight);
    // `outcome` is 0 if the player has lost, 1 if the player has won.
    void EndFight(Player& player, const Fight& fight, int outcome);
    // Returns the ID and the tag of the alliance to which a human or computer player belongs, with a ":" between them.
    // Empty: the player has no alliance.
    std::function<std::string(int person)> FindAlliance;
    // Whether the player and the computer player are friends or allies.
    std::function<bool(const Player& player, int captain)> AreTogether;
private:
    friend struct MapOrders;
    // Each kind of fleet on a map has a range of `NUMBERS` numbers. The first range begins at `FIRST_NPC_FLEET`.
    static constexpr int FIRST_NPC_FLEET = 10'000, NUMBERS = 100;
    struct NpcFleet {  // a fleet of a computer player or of the game itself
        int Number;
        const FleetPack* Of;
        std::string Enemy;  // the type of enemy whose ships the fleet has
        // The computer player's base to which the fleet belongs; null if it isn't on this map.
        const MapObject* Captain;
        Vector2 Anchor;  // the fleet flies around this place
        Flight Course = {};
        int Owner = 0;  // the computer player's ID; 0: the fleet belongs to the game itself
        std::string Prey = {};
        bool IsResting = false, IsFighting = false;
        int Victor = 0;             // the player who has beaten this fleet, which then burns for a while; 0: none
        bool CanBeBlitzed = false;  // whether the winner can buy further victories over this fleet
    };
    struct Arrival {  // a fleet that will come through a rift
        int Number;
        const FleetPack* Of;
        const MapObject* Rift;
        int64_t Date;
    };
    struct Map {
        int Id;
        MapExtent Extent;
        std::vector<MapObject> Objects;
        Random Chance;
        std::list<NpcFleet> NpcFleets = {};
        std::vector<Arrival> Arrivals = {};  // the next arrival comes first
        std::vector<MapViewer*> Viewers = {};
        int64_t NextFill = 0, Next = 0;
        int Strength = 1;                 // the highest bridge level of the players on this map
        std::vector<int64_t> Rises = {};  // when `Strength` rose; computer players improve their bases some time later
        std::map<int, std::string> Names = {};  // the players' names and levels that clients of this map have received
    };
    struct Target {
        int Map = 0, Number = 0;
        const MapObject* Object = nullptr;  // at most one of `Object` and `Fleet` is set
        NpcFleet* Fleet = nullptr;
        const Player* Owner = nullptr;
        const Voyage* Other = nullptr;  // the player's fleet that is the target; null: the target is the player's base
        Flight Course = {};
    };
    struct Leg {
        Vector2 To;
        int WarpsTo = 0;
    };

    Map* Find(int id);
    Target FindTarget(std::string_view id);

    // ---- Fleets of the world: Maps.cpp ----

    int StrengthOf(int map) const;
    // When players on the map have improved their bridges, computer players do the same some time later. Returns this
    // time in milliseconds.
    static int64_t BridgeDelayOf(const MapObject& captain);
    static int BridgeOf(const Map& map, const MapObject& captain);
    std::string FoeAt(const Map& map, const MapObject& captain) const;
    void Fill(Map& map);
    // Returns true if the fleet will arrive through a rift, and false if it must be added at once.
    bool ArriveByRift(Map& map, const FleetPack& pack, int number);
    void AddDueArrivals(Map& map);
    NpcFleet MakeNpcFleet(Map& map, const FleetPack& pack, int number);
    Vector2 FindFreePlace(Map& map, const FleetPack& pack) const;
    void GoOn(Map& map, NpcFleet& npc);
    bool IsAwaiting(const Map& map, const NpcFleet& npc) const;
    bool Hunt(Map& map, NpcFleet& hunter);
    void Advance(Map& map);

    // ---- Players' fleets: Voyages.cpp ----

    void Depart(Player& owner, Voyage& voyage);
    // If the order `move` leads to an ore field, returns the order to mine it, otherwise an empty text.
    std::string MiningOrderFor(std::string_view move);
    const char* Command(Player& owner, Voyage& voyage, std::string_view order);
    // Starts the next step of the order; this may end the voyage and delete `voyage`.
    void GoOn(Player& owner, Voyage& voyage);
    // Starts the next part of the route. Returns false if the fleet has arrived.
    bool Approach(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to);
    bool Approach(const Player& owner, Voyage& voyage, const Target& target);
    std::vector<const BaseObject*> IntactShipsOf(const Player& owner, const Voyage& voyage) const;
    const BaseObject* JumpDriveOf(const Player& owner, const Voyage& voyage) const;
    // Returns false if the fleet can't jump and must fly.
    bool Jump(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to);
    Vector2 GateTo(int sector, int next) const;
    Leg NextLeg(const Player& owner, int map, Vector2 at, int goal, std::optional<Vector2> to) const;
    double SecondsFor(const Player& owner, const Voyage& voyage, int map, float way) const;
    // Seconds until the order is carried out, as far as that is known.
    double SecondsLeft(const Player& owner, const Voyage& voyage) const;
    void Fly(const Player& owner, Voyage& voyage, Vector2 to, int64_t until);
    void Halt(Voyage& voyage);
    void EndOrder(const Player& owner, Voyage& voyage);
    const char* Disband(Player& owner, const Voyage& voyage);
    const char* Repair(Player& owner, const Voyage& voyage);
    void ComeHome(Player& owner, Voyage& voyage);
    void BeginFight(Player& owner, Voyage& voyage, const Target& enemy);
    void JoinFight(Player& owner, Voyage& voyage, const Player& leader, const Voyage& fighting);
    void Refuse(Player& player, int fleet, const char* reason) const;
    void TellDuty(const Player& owner, const Voyage& voyage, bool isOn);
    int CapacityOf(const Player& owner, const Voyage& voyage) const;
    void TellLoad(const Player& owner, const Voyage& voyage);
    void MarkFieldEmpty(const Target& field, int64_t until);
    void TellWay(const Player& owner, const Voyage& voyage);
    void TellPlace(Player& owner, const Voyage& voyage) const;  // tells the owner on which map the fleet is
    void EndAttacksOn(std::string_view enemy, const Player& victor);

    // ---- What escalates: Unrest.cpp ----

    void AppendUnrest(std::string& lines, const Map& map, const Player& viewer) const;
    void TellUnrest(const Player& player, std::string lines);  // sends `lines` and the phase of the unrest
    void CountUnrestVictory(Player& player, Map& map, std::string_view beaten);
    void CallLeader(Map& map);
    int64_t EndDueUnrest(Player& player);

    // ---- How it is told: MapLines.cpp ----

    void UpdateSectors();
    void AppendSector(std::string& lines, const Player& player, const MapPlan::EventSector& sector) const;
    std::string EnemiesOn(int map) const;  // a list with a ";" after each enemy
    void AppendActivity(
        std::string& lines, const Player& player, const MapPlan::EventSector& sector, const std::string& enemies) const;
    std::string Show(const Map& map, const Player& viewer) const;
    static int LevelOf(const Map& map, const MapObject& captain) { return BridgeOf(map, captain) * 3; }
    std::string AllianceOf(int person) const;
    void AppendMapObject(
        std::string& lines, const Map& map, const MapObject& object, const Player* viewer = nullptr) const;
    void AppendGate(std::string& lines, const Map& map, const MapObject& gate, int leads) const;
    void AppendArrivals(std::string& lines, const Map& map, const MapObject& rift) const;
    void AppendCaptain(std::string& lines, const Map& map, const MapObject& object) const;
    const Player* OwnerOf(int planet) const;
    void AppendPlanet(std::string& lines, const Map& map, const MapObject& object) const;
    void AppendWholeHome(std::string& lines, const Player& player) const;
    std::vector<int> PlanetsOf(const Map& sector) const;
    void AppendHomes(std::string& lines, const Map& map) const;
    // Whether the plan of the sector contains this planet. Other planets are shown only while a player lives there.
    bool IsInPlan(int planet) const;
    void AppendNames(std::string& lines, const Map& map, const Player& player) const;
    void AppendNames(std::string& lines, const Map& map, const NpcFleet& npc) const;
    void AppendNpcFleet(std::string& lines, const Map& map, const NpcFleet& npc) const;
    static void AppendCondition(std::string& lines, const Map& map, const NpcFleet& npc);
    static void AppendWay(std::string& lines, const Map& map, const NpcFleet& npc);
    void AppendVoyage(std::string& lines, const Player& owner, const Voyage& voyage, const Player& viewer) const;
    void AppendArrival(std::string& lines, const Player& owner, const Voyage& voyage) const;
    void AppendWay(std::string& lines, const Player& owner, const Voyage& voyage) const;
    void AppendHealth(std::string& lines, const Player& owner, const Voyage& voyage) const;
    void AppendDuty(std::string& lines, const Player& owner, const Voyage& voyage, bool isOn) const;
    // If `helper` isn't 0, appends only this fleet, which has just joined the battle.
    void AppendBattle(
        std::string& lines, const Player& owner, const Fight& fight, const Player& viewer, int helper = 0) const;
    static void Tell(const Map& map, const std::string& lines);
    void Tell(int map, const std::string& lines) {
        if (const auto found = mMaps.find(map); found != mMaps.end()) Tell(found->second, lines);
    }

    ServerCore& mCore;
    Battles& mBattles;
    MapPlan& mPlan;
    std::map<int, Map> mMaps;
    std::map<int, SectorPhase::Kind> mPhases;  // for each sector of an event, the phase that players were told last
    int64_t mNextPhase = 0;
    NetworkTimer mNext;
};

}  // namespace qd::server
