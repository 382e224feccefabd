#pragma once
#include "Game/Controllers/Meta/MetaFleetController.h"
#include <map>

namespace qd {

// Lists the fleets of one map that belong to no player, to find targets among them. Also knows which fleets escort
// which. Main thread.
class MapFleets {
    using Text = std::string_view;
public:
    using Fleets = std::vector<Ref<MetaFleetController>>;
    explicit MapFleets(const MetaController& map) : mMap(map) {}
    void Forget(const ObjectController& object);  // the object has left the map
    void Clear();

    // ---- Fleets of the game ----

    void AddIvraFleet(MetaFleetController& fleet);  // called once the fleet's data is complete
    const Fleets& IvraFleetList() const { return mIvraFleetList; }
    // The nearest fleet that can be attacked. If the level is below 1, any level fits. If the mission is "_" or about
    // cargo, any mission fits.
    MetaFleetController* FindClosestFleetToObject(const MetaObjectController* from, int level, Text missionType) const;
    // The nearest fleet of a template. If `tags` are given, fleets with most of these tags are preferred, whatever
    // their template.
    MetaFleetController* FindClosestFleetTemplate(
        const MetaObjectController* from, int level, Text fleetTemplate, std::span<const Text> tags = {}) const;

    // ---- Escorts, by the `EscortIdentifier` of the one that they protect ----

    void AddEscortRelationship(Text escortIdentifier, MetaFleetController& escort);
    void RemoveEscortRelationship(Text escortIdentifier, const MetaFleetController& escort);
    const Fleets* GetEscorts(Text escortIdentifier) const;  // null if the fleet has no escorts
    bool FleetHasIdleEscorts(const MetaFleetController& fleet) const;
private:
    const MetaController& mMap;  // the owner of this object
    Fleets mIvraFleetList;
    std::map<std::string, Fleets, std::less<>> mEscortParticipants;
};

}  // namespace qd
