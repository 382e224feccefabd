#include "Game/Controllers/Meta/MapObjects.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaEscalationController.h"
#include "Game/Controllers/Meta/MiningOutpostController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Data/GateKinds.h"

namespace qd {

// Chooses the class for each kind of object on a map. The kind is the "tag" of the object's definition. Objects of
// other kinds are plain `MetaObjectController`s.
void MetaController::RegisterTypes() {
    SetDefaultType<MetaObjectController>();
    Register<MetaFleetController>("Fleet");
    Register<MetaEscalationController>("MetaMapEscalation");
}

SectorController::SectorController(Ref<SectorGatewayConnection> comms, int mapId)
    : MetaController(std::move(comms), mapId) {
    RegisterTypes();
}

void SectorController::RegisterTypes() {
    for (const GateKind& kind : GateKinds())
        if (kind.Is == GateKind::Family::RIFT) Register<SectorRiftController>(kind.Tag);
        else Register<SectorWarpGateController>(kind.Tag);
    Register<SectorPlanetController>("Planet");
    Register<SectorStarController>("Star");
    Register<PlanetCometController>("Comet");
    for (const char* market : {"BlackMarket", "GeneralStore"}) Register<MetaMarketController>(market);
    Register<SectorBaseSpawnerController>("BaseSpawner");
    Register<MiningOutpostController>("MiningOutpost");
}

PlanetController::PlanetController(Ref<SectorGatewayConnection> comms, int mapId)
    : MetaController(std::move(comms), mapId) {
    RegisterTypes();
}

void PlanetController::RegisterTypes() {
    Register<PlanetBaseController>("Base");
    Register<PlanetAsteroidController>("Asteroid");
    Register<PlanetArtifactController>("Artifact");
    Register<PlanetComplexController>("Complex");
    for (const char* market : {"BlackMarket", "GeneralStore"}) Register<PlanetBlackMarketController>(market);
}

}  // namespace qd
