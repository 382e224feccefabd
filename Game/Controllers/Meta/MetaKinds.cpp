#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaEscalationController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Data/GateKinds.h"

namespace qd {

// Which class mirrors what on a map: a line for each kind, which is the "tag" of a definition. Objects of a kind without a class are
// plain `MetaObjectController`s. Whoever builds the class turns the kind's line into `Register<SectorStarController>("Star");`.
void MetaController::RegisterTypes() {
    SetDefaultType<MetaObjectController>();
    Register<MetaFleetController>("Fleet");
    Register<MetaEscalationController>("MetaMapEscalation");
}

SectorController::SectorController(Ref<SectorGatewayConnection> comms, int mapId) : MetaController(std::move(comms), mapId) { RegisterTypes(); }
void SectorController::RegisterTypes() {
    for (const GateKind& kind : GateKinds()) NOT_BUILT("SectorRiftController for rifts, SectorWarpGateController for gates", kind.Tag);
    NOT_BUILT("SectorPlanetController", "Planet");
    NOT_BUILT("SectorStarController", "Star");
    NOT_BUILT("PlanetCometController", "Comet");
    Register<MetaMarketController>("BlackMarket");
    NOT_BUILT("SectorBaseSpawnerController", "BaseSpawner");
    NOT_BUILT("MiningOutpostController", "MiningOutpost");
}

PlanetController::PlanetController(Ref<SectorGatewayConnection> comms, int mapId) : MetaController(std::move(comms), mapId) { RegisterTypes(); }
void PlanetController::RegisterTypes() {
    NOT_BUILT("PlanetBaseController", "Base");
    NOT_BUILT("PlanetAsteroidController", "Asteroid");
    NOT_BUILT("PlanetArtifactController", "Artifact");
    NOT_BUILT("PlanetComplexController", "Complex");
    NOT_BUILT("PlanetBlackMarketController", "BlackMarket");
}

}  // namespace qd
