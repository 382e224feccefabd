#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"
#include <map>

namespace qd {

// Knows which objects fight each other on one map. Each battle has a node, "instances.meta.MAP.BATTLE", for menus and
// dialogs. It contains "participants", "playerFleet", "coopLeader", "numParticipants" and "totalSlotsAvailable". Main
// thread.
class MapBattles {
    using Text = std::string_view;
public:
    using Participants = std::vector<Ref<MetaObjectController>>;
    explicit MapBattles(MetaController& map) : mMap(map) {}

    // Adds the object to this battle and removes it from any other. Throws `BadLine`.
    void RegisterBattle(Text battleId, MetaObjectController& object);
    // Called when the server has sent how many players may help the object.
    void UpdateBattleParticipantCount(const MetaObjectController& object);
    void SetCoopLeader(const MetaObjectController& object);
    // Removes an object that no longer fights or has left the map. The battle continues for the other objects, until
    // the server has reported its end for each of them.
    void Forget(const MetaObjectController& object);
    void Clear();

    bool Has(Text battleId) const { return mBattles.contains(battleId); }
    // In the order in which they joined. Null if there is no such battle.
    const Participants* GetBattleParticipants(Text battleId) const;
    // The player's own fleet or base in the battle in which `object` fights.
    MetaObjectController* GetFirstPlayerBattleObject(const MetaObjectController* object) const;
    bool HasEnemyPlayer(Text battleId) const;
    // A coop battle is fought against an enemy that several players may attack together. One player is its leader. The
    // enemy has a leader only as long as a single player fights.
    bool IsCoopBattle(Text battleId) const;
    MetaObjectController* GetCoopLeader(Text battleId) const;
    MetaObjectController* GetCoopEnemyLeader(Text battleId) const;
    int FreeSlots(Text battleId) const;  // how many players may still join
private:
    static constexpr Logger log = Log::GetLoggerForClass<MapBattles>();
    using Battles = std::map<std::string, Participants, std::less<>>;
    Context& NodeOf(Text battleId) const;
    void Leave(Battles::iterator battle, const MetaObjectController& object);
    void End(Battles::iterator battle);
    MetaController& mMap;  // the owner of this object
    Battles mBattles;
};

}  // namespace qd
