#pragma once
#include "LocalServer/Fights/Battles.h"
#include "Platform/Base/Random.h"
#include "Platform/Net/Network.h"
#include <cmath>
#include <optional>

namespace qd::server {

// Who looks at maps.
class MapViewer {
public:
    virtual const Player& Who() const = 0;
    virtual void Tell(int map, std::string_view lines) = 0;
protected:
    ~MapViewer() = default;
};

inline float ReachOn(int map) { return IsSector(map) ? 60.f : 8.f; }  // who is as near as this has arrived
constexpr int FLEETS = 100'000;                           // a player's fleets have numbers from ID * FLEETS on
int NumberOf(const Player& owner, const Voyage& voyage);  // of the fleet on its map
int LoadOf(const Voyage& voyage);                         // of all that it has dug
inline int Whole(float value) { return static_cast<int>(std::lround(value)); }  // rounds coordinates for clients
// The gates home are the same for all, and lead each player to their own.
inline int LeadsTo(const Player& player, int sector) {
    return IsHomeSector(sector) ? SectorOf(player.HomePlanet) : sector;
}

// Counts a victory for the event that escalates. True when that ends a phase; the next one has begun then.
bool CountVictory(const UnrestRules& rules, Unrest& now, std::string_view beaten, int64_t date);

// Planets and sectors with all that flies there. A map is made when somebody first needs it, and its own fleets stand
// still while nobody looks. What moves says once whither and for how long. Network's thread.
class Maps {
public:
    Maps(ServerCore& core, Battles& battles) : mCore(core), mBattles(battles), mPlan(core.GetPlan()) {}
    void Clear() { mNext.Clear(); }

    // Tells the viewer the whole map at once, then what changes. False when there is no such map.
    bool Enter(int map, MapViewer& viewer);
    void Leave(int map, MapViewer& viewer);
    bool HasGate(int map);

    // "m,1200,900,101" for the player's fleet with that id on a map. Who refuses says why on the base's channel.
    void Order(Player& player, std::string_view id, std::string_view order);
    // Does what is due and what players have said at their bases, then waits for the next.
    void RunDueWork();
    // A map where the player can attack such a fleet; 0: there is none now.
    int Locate(Player& player, std::string_view enemy);
    // ---- Bases that move: Homes.cpp ----

    bool HasRoom(int planet) const;              // for another player's base
    Vector2 HomeOn(int planet) const;            // where its weaker fleets are, too
    int FreePlanet(const Player& player) const;  // in another sector, where nobody lives
    // Moves the base beside that player or captain, or to any place if `beside` is nobody. All fleets must be at home.
    void MoveHome(Player& player, int planet, int beside);
    void TellMove(const Player& player, int from = 0);  // to who looks; 0: they are new

    // The line that says where that player lives, or that captain round the planet; empty: nobody knows.
    std::string BaseLine(int planet, int owner) const;
    std::string TargetsLine(int sector) const;  // of events: who is there; empty for any other map
    // what attackers of that captain's base meet there, by its name in the definitions; empty: nobody
    std::string FoeAt(int planet, int captain);
    int LevelOfCaptain(int planet, int captain);  // 1 where he doesn't live
    bool IsOpen(int sector) const;
    void Open(int sector, double minutes);               // from now on, whatever its rhythm says
    std::string EventLines(const Player& player) const;  // of the sectors that come and go
    std::string UnrestLines(const Player& player) const;
    // Tells that the battle begins soon, or who has come to help.
    void TellBattle(const Player& player, const Fight& fight, int helper = 0);
    void TellAlliance(int person);                                       // whose alliance is another one now
    void TellHome(const Player& player);                                 // whether anybody may attack it
    int CaptainAgainst(const Player& player, const Fight& fight);        // whose base or fleet it is; 0: nobody's
    void EndFight(Player& player, const Fight& fight, int outcome);      // as the player sees it: 0 lost, 1 won
    std::function<std::string(int person)> FindAlliance;                 // "11:LAMP"; empty: none
    std::function<bool(const Player& player, int captain)> AreTogether;  // friends, or on one side
private:
    friend struct MapOrders;
    static constexpr int FIRST_NPC_FLEET = 10'000, NUMBERS = 100;  // of each kind of fleet
    struct NpcFleet {                                              // a fleet that no player owns
        int Number;
        const FleetPack* Of;
        std::string Enemy;        // whose ships it has
        const MapPlace* Captain;  // the base where it belongs, if that is on this map
        Vector2 Anchor;           // where it belongs
        Flight Course = {};
        int Owner = 0;          // a captain; 0: the game itself
        std::string Prey = {};  // the fleet that it hunts
        bool IsResting = false, IsFighting = false;
        int Victor = 0;       // who has beaten it; then it burns for a while
        bool IsRich = false;  // it has more to give once it is beaten
    };
    struct Arrival {  // through a rift, which is open until all have come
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
        std::vector<Arrival> Arrivals = {};  // in their order
        std::vector<MapViewer*> Viewers = {};
        int64_t NextFill = 0, Next = 0;
        int Strength = 1;                       // the best bridge of those who live there
        std::vector<int64_t> Rises = {};        // when that grew while somebody looked
        std::map<int, std::string> Names = {};  // what it has last said of players' names and levels
    };
    struct Target {  // of an order or a hunter
        int Map = 0, Number = 0;
        const MapPlace* Place = nullptr;  // one of these
        NpcFleet* Fleet = nullptr;
        const Player* Owner = nullptr;  // whose base it is
        const Voyage* Other = nullptr;  // or which fleet of theirs
        Flight Course = {};
    };
    struct Leg {
        Vector2 To;
        int WarpsTo = 0;
    };  // a part of a longer way

    Map* Find(int id);
    Target FindTarget(std::string_view id);

    // ---- Fleets of the world: Maps.cpp ----

    int StrengthOf(int map) const;
    static int64_t PaceOf(const MapPlace& captain);  // how long he needs to follow a better bridge
    static int BridgeOf(const Map& map, const MapPlace& captain);
    std::string FoeAt(const Map& map, const MapPlace& captain) const;
    void Fill(Map& map);
    // Lets it come through a rift; false: it is simply there.
    bool Announce(Map& map, const FleetPack& pack, int number);
    void LetIn(Map& map);  // arrivals that are due
    NpcFleet MakeNpcFleet(Map& map, const FleetPack& pack, int number);
    Vector2 FindFreePlace(Map& map, const FleetPack& pack) const;
    void GoOn(Map& map, NpcFleet& npc);
    bool IsAwaiting(const Map& map, const NpcFleet& npc) const;
    bool Hunt(Map& map, NpcFleet& hunter);
    void Advance(Map& map);

    // ---- Players' fleets: Voyages.cpp ----

    void Depart(Player& owner, Voyage& voyage);
    std::string DiggingFor(std::string_view move);  // empty: it leads to no field
    const char* Command(Player& owner, Voyage& voyage, std::string_view order);
    void GoOn(Player& owner, Voyage& voyage);  // it may be at home then, and gone
    // Flies the next part of its way; false: it is there.
    bool Approach(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to);
    bool Approach(const Player& owner, Voyage& voyage, const Target& target);
    std::vector<const BaseObject*> IntactShipsOf(const Player& owner, const Voyage& voyage) const;  // without wrecks
    const BaseObject* JumpDriveOf(const Player& owner, const Voyage& voyage) const;
    bool Jump(const Player& owner, Voyage& voyage, int map, std::optional<Vector2> to);  // false: it has to fly
    Vector2 DoorTo(int sector, int next) const;
    Leg NextLeg(const Player& owner, int map, Vector2 at, int goal, std::optional<Vector2> to) const;
    double SecondsFor(const Player& owner, const Voyage& voyage, int map, float way) const;
    // Until its order is done, as far as that is known.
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
    int CapacityOf(const Player& owner, const Voyage& voyage) const;  // what its whole ships can carry
    void TellLoad(const Player& owner, const Voyage& voyage);
    void UseUp(const Target& field, int64_t until);
    void TellWay(const Player& owner, const Voyage& voyage);
    void TellPlace(Player& owner, const Voyage& voyage) const;   // to the base: which map it is on
    void CallOff(std::string_view enemy, const Player& victor);  // whoever else flies there to attack it

    // ---- What escalates: Unrest.cpp ----

    void AppendUnrest(std::string& lines, const Map& map, const Player& viewer) const;
    void TellUnrest(const Player& player, std::string lines);        // `lines` come first
    void StirUp(Player& player, Map& map, std::string_view beaten);  // by a victory there
    void CallLeader(Map& map);
    int64_t EndDueUnrest(Player& player);

    // ---- How it is told: MapLines.cpp ----

    void UpdateSectors();
    void AppendSector(std::string& lines, const Player& player, const MapPlan::EventSector& sector) const;
    std::string EnemiesOn(int map) const;  // each with a ";" behind it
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
    bool IsInPlan(int planet) const;  // of its sector; other planets are shown while somebody lives there
    // The names of the player, their base and fleets.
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
    // With a helper, of that fleet alone.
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
    std::map<int, SectorState::Phase> mPhases;  // of the event sectors, as players know them
    int64_t mNextPhase = 0;
    Deadline mNext;
};

}  // namespace qd::server
