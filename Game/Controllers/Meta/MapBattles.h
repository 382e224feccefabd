#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"
#include <map>

namespace qd {

// Knows which objects fight each other on one map. The data tree has the values of each battle at
// "instances.meta.MAP.BATTLE", where menus and dialogs read them. Main thread.
class MapBattles {
    using Text = std::string_view;
public:
    using Participants = std::vector<Ref<MetaObjectController>>;
    explicit MapBattles(MetaController& map) : mMap(map) {}

    // Adds the object to this battle, and removes it from any other battle. Throws `BadLine` if a new battle can't have
    // this id.
    void RegisterBattle(Text battleId, MetaObjectController& object);
    // Call it when the server has sent the object's fleet definition, which limits how many players can fight in the
    // battle.
    void UpdateBattleParticipantCount(const MetaObjectController& object);
    void SetCoopLeader(const MetaObjectController& object);
    // Removes an object that has stopped fighting or has left the map. The battle goes on for the other objects, until
    // the server has reported the end for each of them.
    void Forget(const MetaObjectController& object);
    void Clear();

    bool Has(Text battleId) const { return mBattles.contains(battleId); }
    // The objects in this battle, in the order in which they have joined it. Null if there is no such battle.
    const Participants* GetBattleParticipants(Text battleId) const;
    // The player's own fleet or base in the battle of `object`.
    MetaObjectController* GetFirstPlayerBattleObject(const MetaObjectController* object) const;
    bool HasEnemyPlayer(Text battleId) const;
    // In a coop battle, several players can attack one enemy together. `GetCoopLeader` returns the fleet that leads the
    // players. `GetCoopEnemyLeader` returns the enemy while only one player fights it, and null after that.
    bool IsCoopBattle(Text battleId) const;
    MetaObjectController* GetCoopLeader(Text battleId) const;
    MetaObjectController* GetCoopEnemyLeader(Text battleId) const;
    int FreeSlots(Text battleId) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MapBattles>();
    using Battles = std::map<std::string, Participants, std::less<>>;
    Context& NodeOf(Text battleId) const;
    void Leave(Battles::iterator battle, const MetaObjectController& object);
    void End(Battles::iterator battle);
    MetaController& mMap;
    Battles mBattles;
};

}  // namespace qd
