#include "Game/Controllers/Meta/MapAIFleets.h"
#include "Game/Controllers/Meta/MetaController.h"
#include <limits>

namespace qd {

static void Remove(MapAIFleets::Fleets& fleets, const ObjectController& gone) {
    std::erase_if(fleets, [&](const auto& fleet) { return fleet.Get() == &gone; });
}

static void Add(MapAIFleets::Fleets& fleets, MetaFleetController& fleet) {
    if (!std::ranges::count(fleets, &fleet, &Ref<MetaFleetController>::Get)) fleets.emplace_back(&fleet);
}

static bool CanBeAttacked(const MetaFleetController& fleet) {
    return fleet.Health() > 0 && fleet.ActivityState() != MetaObjectController::ACTIVITY_BATTLE;
}

void MapAIFleets::Forget(const ObjectController& object) {
    Remove(mIvraFleetList, object);
    for (auto& [identifier, escorts] : mEscortParticipants) Remove(escorts, object);
    std::erase_if(mEscortParticipants, [](const auto& entry) { return entry.second.empty(); });
}

void MapAIFleets::Clear() {
    mIvraFleetList.clear();
    mEscortParticipants.clear();
}

void MapAIFleets::AddIvraFleet(MetaFleetController& fleet) { Add(mIvraFleetList, fleet); }

MetaFleetController* MapAIFleets::FindClosestFleetToObject(
    const MetaObjectController* from, int level, Text missionType) const {
    if (!from) return nullptr;
    const bool isAnyMission = missionType == "_" || missionType.find("CARGO") != missionType.npos;
    MetaFleetController* closest = nullptr;
    float shortest = std::numeric_limits<float>::infinity();
    for (const auto& fleet : mIvraFleetList) {
        if ((level >= 1 && level != fleet->Level.Get()) || !CanBeAttacked(*fleet)
            || (!isAnyMission && missionType != fleet->FleetMissionType()))
            continue;
        const float distance = mMap.Geometry().Distance(from->Pos(), fleet->Pos());
        if (distance >= shortest) continue;
        shortest = distance;
        closest = fleet.Get();
    }
    return closest;
}

MetaFleetController* MapAIFleets::FindClosestFleetTemplate(
    const MetaObjectController* from, int level, Text fleetTemplate, std::span<const Text> tags) const {
    if (!from) return nullptr;
    MetaFleetController* closest = nullptr;
    float shortest = std::numeric_limits<float>::infinity();
    int most = 0;
    for (const auto& fleet : mIvraFleetList) {
        const int count = fleet->MatchAllFleetTags(tags);
        if (count < most) continue;
        if (count > most) {
            most = count;
            shortest = std::numeric_limits<float>::infinity();
        }
        if (most == 0 && (fleet->FleetTemplate() != fleetTemplate || (level > 0 && level != fleet->Level.Get())))
            continue;
        const float distance = mMap.Geometry().Distance(from->Pos(), fleet->Pos());
        if (!CanBeAttacked(*fleet) || distance >= shortest) continue;
        shortest = distance;
        closest = fleet.Get();
    }
    return closest;
}

void MapAIFleets::AddEscortRelationship(Text escortIdentifier, MetaFleetController& escort) {
    Add(mEscortParticipants[std::string(escortIdentifier)], escort);
}

void MapAIFleets::RemoveEscortRelationship(Text escortIdentifier, const MetaFleetController& escort) {
    const auto escorts = mEscortParticipants.find(escortIdentifier);
    if (escorts == mEscortParticipants.end()) return;
    const auto found = std::ranges::find(escorts->second, &escort, &Ref<MetaFleetController>::Get);
    if (found != escorts->second.end()) escorts->second.erase(found);
    if (escorts->second.empty()) mEscortParticipants.erase(escorts);
}

const MapAIFleets::Fleets* MapAIFleets::GetEscorts(Text escortIdentifier) const {
    const auto found = mEscortParticipants.find(escortIdentifier);
    return found == mEscortParticipants.end() ? nullptr : &found->second;
}

bool MapAIFleets::FleetHasIdleEscorts(const MetaFleetController& fleet) const {
    const Fleets* escorts = GetEscorts(fleet.EscortIdentifier());
    return escorts && std::ranges::any_of(*escorts, [](const auto& escort) {
        return escort->ActivityState() != MetaObjectController::ACTIVITY_BATTLE;
    });
}

}  // namespace qd
