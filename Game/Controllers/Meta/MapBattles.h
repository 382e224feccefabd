#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"
#include <map>

namespace qd {

// Who fights whom on one map. Each battle has a node, "instances.meta.MAP.BATTLE", for menus and dialogs:
// "participants", "playerFleet", "coopLeader", "numParticipants" and "totalSlotsAvailable". Main thread.
class MapBattles {
    using Text = std::string_view;
public:
    using Participants = std::vector<Ref<MetaObjectController>>;
    explicit MapBattles(MetaController& map) : mMap(map) {}

    // The object now fights in this battle, and in no other. Throws `BadLine`.
    void RegisterBattle(Text battleId, MetaObjectController& object);
    // called when it is known how many may help the object
    void UpdateBattleParticipantCount(const MetaObjectController& object);
    void SetCoopLeader(const MetaObjectController& object);
    // The object no longer fights, or has left the map. The battle goes on for the others until each has heard that it
    // is over.
    void Forget(const MetaObjectController& object);
    void Clear();

    bool Has(Text battleId) const { return mBattles.contains(battleId); }
    // in the order in which they came; null without such a battle
    const Participants* GetBattleParticipants(Text battleId) const;
    // The player's fleet or base in the same battle.
    MetaObjectController* GetFirstPlayerBattleObject(const MetaObjectController* object) const;
    bool HasEnemyPlayer(Text battleId) const;
    // A coop battle is against an enemy that several players may fight together. It has a player who leads it, and an
    // enemy leader as long as only one player fights.
    bool IsCoopBattle(Text battleId) const;
    MetaObjectController* GetCoopLeader(Text battleId) const;
    MetaObjectController* GetCoopEnemyLeader(Text battleId) const;
    int FreeSlots(Text battleId) const;  // how many may still join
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
