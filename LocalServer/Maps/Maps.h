#pragma once
#include "LocalServer/Fights/Battles.h"
#include "Platform/Base/Random.h"
#include "Platform/Net/Network.h"
#include <cmath>
#include <optional>

namespace qd::server {

// A client that shows maps.
class MapViewer {
public:
    virtual const Player& Who() const = 0;
    virtual void Tell(int map, std::string_view lines) = 0;
protected:
    ~MapViewer() = default;
};

// A fleet within this distance of its goal has arrived.
inline float ArrivalRadius(int map) { return IsSector(map) ? 60.f : 8.f; }
constexpr int FLEETS = 100'000;                           // the fleets of a player are numbered from ID * FLEETS on
int NumberOf(const Player& owner, const Voyage& voyage);  // the fleet's number on its map
int LoadOf(const Voyage& voyage);                         // the sum of all that the fleet has mined
inline int Whole(float value) { return static_cast<int>(std::lround(value)); }  // rounds coordinates for clients
// The gates to home sectors are the same for all players, and lead each player to their own sector.
inline int LeadsTo(const Player& player, int sector) {
    return IsHomeSector(sector) ? SectorOf(player.HomePlanet) : sector;
}

// Counts a victory for the event whose phases grow more dangerous. Returns true if it ends a phase; the next one has
// begun then.
bool CountVictory(const UnrestRules& rules, Unrest& now, std::string_view beaten, int64_t date);

// Planets and sectors with all fleets on them. A map is made when it is first needed, and its own fleets don't move
// while no client looks at it. Clients are told once where a fleet flies and how long that takes. Network's thread.
class Maps {
public:
    Maps(ServerCore& core, Battles& battles) : mCore(core), mBattles(battles), mPlan(core.GetPlan()) {}
    void Clear() { mNext.Clear(); }

    // Sends the whole map to the viewer at once, and changes later. Returns false if there is no such map.
    bool Enter(int map, MapViewer& viewer);
    void Leave(int map, MapViewer& viewer);
    bool HasGate(int map);

    // Gives an order such as "m,1200,900,101" to the player's fleet with that ID. If it is refused, the reason is sent
    // on the base's channel.
    void Order(Player& player, std::string_view id, std::string_view order);
    // Does all that is due, handles the orders that players have given in their bases, and waits for the next date.
    void RunDueWork();
    // Returns a map where the player can attack such a fleet, or 0 if there is none now.
    int Locate(Player& player, std::string_view enemy);
    // ---- Bases that move: BaseMoves.cpp ----

    bool HasRoom(int planet) const;              // whether the planet has room for another player's base
    Vector2 HomeOn(int planet) const;            // the place of the home base, around which the weaker fleets are
    int FreePlanet(const Player& player) const;  // a planet in another sector where nobody lives
    // Moves the player's base near that of the player or captain `beside`, or to any place if there is no such player.
    // All fleets must be at home.
    void MoveHome(Player& player, int planet, int beside);
    // Tells clients that show the map; `from` is 0 for a new player.
    void TellMove(const Player& player, int from = 0);

    // The line that says where a player lives, or a captain on that planet. Empty: there is no such base.
    std::string BaseLine(int planet, int owner) const;
    std::string TargetsLine(int sector) const;  // the enemies in an event sector; empty for any other map
    // Returns the enemy that defends that captain's base, by its name in the definitions; empty: there is none.
    std::string FoeAt(int planet, int captain);
    int LevelOfCaptain(int planet, int captain);  // 1 if the captain doesn't live there
    bool IsOpen(int sector) const;
    void Open(int sector, double minutes);               // opens a sector now, whatever its usual times are
    std::string EventLines(const Player& player) const;  // the state of all event sectors
    std::string UnrestLines(const Player& player) const;
    // Tells clients that the battle begins soon, or that the fleet `helper` has joined it.
    void TellBattle(const Player& player, const Fight& fight, int helper = 0);
    void TellAlliance(int person);        // tells clients that this person's alliance has changed
    void TellHome(const Player& player);  // tells clients whether the player's base can be attacked
    // The captain whose base or fleet the player fights; 0: none.
    int CaptainAgainst(const Player& player, const Fight& fight);
    // `outcome` is from the player's side. 0: lost, 1: won
    void EndFight(Player& player, const Fight& fight, int outcome);
    std::function<std::string(int person)> FindAlliance;  // such as "11:LAMP"; empty: the person has no alliance
    // Whether they are friends or belong to the same alliance.
    std::function<bool(const Player& player, int captain)> AreTogether;
private:
    friend struct MapOrders;
    // `NUMBERS`: how many numbers each kind of fleet has
    static constexpr int FIRST_NPC_FLEET = 10'000, NUMBERS = 100;
    struct NpcFleet {  // a fleet that no player owns
        int Number;
        const FleetPack* Of;
        std::string Enemy;        // the enemy whose ships it has
        const MapPlace* Captain;  // the captain's base to which it belongs, if that is on this map
        Vector2 Anchor;           // the place around which it flies
        Flight Course = {};
        int Owner = 0;          // a captain's ID; 0: it belongs to the game itself
        std::string Prey = {};  // the fleet that it hunts
        bool IsResting = false, IsFighting = false;
        int Victor = 0;       // the player who has beaten it; it then burns for a while
        bool IsRich = false;  // its victor can buy further victories over it
    };
    struct Arrival {  // a fleet that comes through a rift, which stays open until all have come
        int Number;
        const FleetPack* Of;
        const MapPlace* Rift;
        int64_t Date;
    };
    struct Map {
        int Id;
        MapExtent Extent;
        std::vector<MapPlace> Places;
        Random Chance;
        std::list<NpcFleet> NpcFleets = {};
        std::vector<Arrival> Arrivals = {};  // the next one first
        std::vector<MapViewer*> Viewers = {};
        int64_t NextFill = 0, Next = 0;
        int Strength = 1;                       // the highest bridge level of the players who live there
        std::vector<int64_t> Rises = {};        // when `Strength` rose while clients looked at the map
        std::map<int, std::string> Names = {};  // the players' names and levels as clients of this map know them
    };
    struct Target {  // the target of an order or of a hunter
        int Map = 0, Number = 0;
        const MapPlace* Place = nullptr;  // only one of these two is set, or neither
        NpcFleet* Fleet = nullptr;
        const Player* Owner = nullptr;  // the player whose base or fleet it is
        const Voyage* Other = nullptr;  // that player's fleet; null: the base
        Flight Course = {};
    };
    struct Leg {
        Vector2 To;
        int WarpsTo = 0;
    };  // one part of a way that leads through several sectors

    Map* Find(int id);
    Target FindTarget(std::string_view id);

    // ---- Fleets of the world: Maps.cpp ----

    int StrengthOf(int map) const;
    static int64_t PaceOf(const MapPlace& captain);  // how long the captain needs to reach a player's bridge level
    static int BridgeOf(const Map& map, const MapPlace& captain);
    std::string FoeAt(const Map& map, const MapPlace& captain) const;
    void Fill(Map& map);
    // Lets a fleet come through a rift. Returns false if the fleet appears at once instead.
    bool Announce(Map& map, const FleetPack& pack, int number);
    void LetIn(Map& map);  // adds the fleets whose arrival is due
    NpcFleet MakeNpcFleet(Map& map, const FleetPack& pack, int number);
    Vector2 FindFreePlace(Map& map, const FleetPack& pack) const;
    void GoOn(Map& map, NpcFleet& npc);
    bool IsAwaiting(const Map& map, const NpcFleet& npc) const;
    bool Hunt(Map& map, NpcFleet& hunter);
    void Advance(Map& map);

    // ---- Players' fleets: Voyages.cpp ----

    void Depart(Player& owner, Voyage& voyage);
    // Returns the order to mine the field at the goal of `move`; empty: there is no field.
    std::string DiggingFor(std::string_view move);
    const char* Command(Player& owner, Voyage& voyage, std::string_view order);
    void GoOn(Player& owner, Voyage& voyage);  // may end the voyage, after which `voyage` no longer exists
    // Flies the next part of the way. Returns false if the fleet has arrived.
    bool Approach(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to);
    bool Approach(const Player& owner, Voyage& voyage, const Target& target);
    // Ships that aren't destroyed.
    std::vector<const BaseObject*> IntactShipsOf(const Player& owner, const Voyage& voyage) const;
    const BaseObject* JumpDriveOf(const Player& owner, const Voyage& voyage) const;
    // Returns false if the fleet can't jump and has to fly.
    bool Jump(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to);
    Vector2 GateTo(int sector, int next) const;
    Leg NextLeg(const Player& owner, int map, Vector2 at, int goal, std::optional<Vector2> to) const;
    double SecondsFor(const Player& owner, const Voyage& voyage, int map, float way) const;
    // How long the fleet's order will take, as far as that is known.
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
    int CapacityOf(const Player& owner, const Voyage& voyage) const;  // how much its intact ships can carry
    void TellLoad(const Player& owner, const Voyage& voyage);
    void UseUp(const Target& field, int64_t until);
    void TellWay(const Player& owner, const Voyage& voyage);
    void TellPlace(Player& owner, const Voyage& voyage) const;  // tells the base on which map the fleet is
    // Ends the orders of all other fleets that fly there to attack this enemy.
    void CallOff(std::string_view enemy, const Player& victor);

    // ---- What escalates: Unrest.cpp ----

    void AppendUnrest(std::string& lines, const Map& map, const Player& viewer) const;
    void TellUnrest(const Player& player, std::string lines);        // sends `lines` first
    void StirUp(Player& player, Map& map, std::string_view beaten);  // counts a victory on that map
    void CallLeader(Map& map);
    int64_t EndDueUnrest(Player& player);

    // ---- How it is told: MapLines.cpp ----

    void UpdateSectors();
    void AppendSector(std::string& lines, const Player& player, const MapPlan::EventSector& sector) const;
    std::string EnemiesOn(int map) const;  // the list has a ";" after each enemy
    void AppendActivity(std::string& lines, const Player& player, const MapPlan::EventSector& sector) const;
    std::string Show(const Map& map, const Player& viewer) const;
    static int LevelOf(const Map& map, const MapPlace& captain) { return BridgeOf(map, captain) * 3; }
    std::string AllianceOf(int person) const;
    void AppendPlace(std::string& lines, const Map& map, const MapPlace& place, const Player* viewer = nullptr) const;
    void AppendGate(std::string& lines, const Map& map, const MapPlace& gate, int leads) const;
    void AppendArrivals(std::string& lines, const Map& map, const MapPlace& rift) const;
    void AppendCaptain(std::string& lines, const Map& map, const MapPlace& place) const;
    const Player* OwnerOf(int planet) const;
    void AppendPlanet(std::string& lines, const Map& map, const MapPlace& place) const;
    void AppendWholeHome(std::string& lines, const Player& player) const;
    std::vector<int> PlanetsOf(const Map& sector) const;
    void AppendHomes(std::string& lines, const Map& map) const;
    // Whether the plan of its sector has this planet; others are shown while a player lives there.
    bool IsInPlan(int planet) const;
    // Appends the names of the player, the player's base and its fleets.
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
    // If `helper` isn't 0, only that fleet is appended.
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
    std::map<int, SectorState::Phase> mPhases;  // the phases of the event sectors, as players know them
    int64_t mNextPhase = 0;
    Deadline mNext;
};

}  // namespace qd::server
