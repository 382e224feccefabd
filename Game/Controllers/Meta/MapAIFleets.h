#pragma once
#include "Game/Controllers/Meta/MetaFleetController.h"
#include <map>

namespace qd {

// The fleets on one map that belong to the game itself. Finds targets for the player among them. Also knows which
// fleets escort which others. Main thread.
class MapAIFleets {
    using Text = std::string_view;
public:
    using Fleets = std::vector<Ref<MetaFleetController>>;
    explicit MapAIFleets(const MetaController& map) : mMap(map) {}
    void Forget(const ObjectController& object);
    void Clear();

    // ---- Fleets of the game itself ----

    void AddIvraFleet(MetaFleetController& fleet);  // call it when the server has sent all data of the fleet
    const Fleets& IvraFleetList() const { return mIvraFleetList; }
    // The nearest of the game's own fleets that can be attacked and has this level and mission. If `level` is below 1,
    // any level will do. If `missionType` is "_" or contains "CARGO", any mission will do.
    MetaFleetController* FindClosestFleetToObject(const MetaObjectController* from, int level, Text missionType) const;
    // The nearest fleet that has the most of these tags. If no fleet has any of them, the nearest fleet with this
    // definition and level.
    MetaFleetController* FindClosestFleetTemplate(
        const MetaObjectController* from, int level, Text fleetTemplate, std::span<const Text> tags = {}) const;

    // ---- Escorts, by the `EscortIdentifier` of the escorted fleet ----

    void AddEscortRelationship(Text escortIdentifier, MetaFleetController& escort);
    void RemoveEscortRelationship(Text escortIdentifier, const MetaFleetController& escort);
    const Fleets* GetEscorts(Text escortIdentifier) const;  // null: no fleet escorts this one
    bool FleetHasIdleEscorts(const MetaFleetController& fleet) const;
private:
    const MetaController& mMap;
    Fleets mIvraFleetList;
    std::map<std::string, Fleets, std::less<>> mEscortParticipants;
};

}  // namespace qd
