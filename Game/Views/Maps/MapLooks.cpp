#include "Game/Views/Maps/MapLooks.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Data/GateKinds.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Data/DataManager.h"
#include <algorithm>

namespace qd {

struct LookOfTag {
    std::string_view Tag, Folder, Class = "MetaObject";
    std::string_view Key = {};    // a key of the object's definition, whose value is added to the folder's name
    std::string_view Usual = {};  // the look to use if the one from the definition doesn't exist
};

static constexpr LookOfTag LOOKS[] = {
    {"Planet", "SectorPlanet/", "MetaPlanet", "meshPlanet", "rock_1"},
    {"Star", "SectorSun/", "MetaStar", "type", "Star01"},
    {"Comet", "SectorComet", "MetaLandmark"},
    {"BlackMarket", "Blackmarket", "MetaMarket"},
    {"GeneralStore", "GeneralStore", "MetaMarket"},
    {"Artifact", "Artifact", "MetaLandmark"},
    {"Complex", "Complex", "MetaLandmark"},
};

// The look of a base depends on the number in the descriptor of its definition, such as "meta/base03".
static std::string FolderOfBase(std::string_view descriptor) {
    const size_t at = descriptor.find("base0");
    return at == descriptor.npos ? "PlanetBases/Base01"
                                 : "PlanetBases/Base" + std::string(descriptor.substr(at + 4, 2));
}

// The look of an asteroid field depends on two digits of its descriptor, its size and its kind: "meta/asteroid12" is of
// medium size and holds ore.
static std::string AsteroidFieldFolder(std::string_view descriptor) {
    static constexpr std::string_view NAME = "asteroid", SIZES[] = {"Small", "Medium", "Large"},
                                      KINDS[] = {"", "Stellar", "Ore", "", "Antimatter"};
    const size_t at = descriptor.find(NAME), digits = at + NAME.size();
    const auto digit = [&](size_t place) {
        return static_cast<size_t>(static_cast<unsigned char>(descriptor[place] - '0'));
    };
    if (at == descriptor.npos || digits + 1 >= descriptor.size() || digit(digits) >= std::size(SIZES)
        || digit(digits + 1) >= std::size(KINDS))
        return "Asteroid";
    const std::string_view kind = KINDS[digit(digits + 1)];
    return kind.empty() ? "Asteroid" : "Asteroid/" + std::string(kind) + std::string(SIZES[digit(digits)]);
}

// The first ship of one of the player's own fleets.
static Ref<BaseShipController> OwnFlagship(const MetaFleetController& fleet) {
    // `OwnFleetOnMap` would only find a fleet after the base's server has reported on which map the fleet is.
    const ProxyFleet* own = OwnFleet(ToText(fleet.FleetId()));
    const Ref<BaseFleetController> ships = own ? own->BaseFleet() : nullptr;
    if (!ships) return {};
    for (const auto& [slot, ship] : ships->GetFleetShips())
        if (ship->IsAvailableShip()) return ship;
    return {};
}

// Returns the model of the hull that stands for a fleet: that of its flagship, or else the first hull in its
// definition. If only the fleet's level is known, the player's id chooses one of three hulls, so that a player's fleets
// always look the same.
static std::string HullModelOf(const MetaFleetController& fleet, const BaseShipController* own) {
    static constexpr std::array<std::string_view, 3> BY_LEVEL[] = {{"corvette", "cutter", "frigate"},
        {"frigate", "cutter", "cruiser"}, {"cruiser", "destroyer", "carrier"}, {"destroyer", "carrier", "battleship"},
        {"battleship", "carrier", "flagship"}};
    constexpr int LEVELS = 4;  // how many of the fleets' levels share one row of `BY_LEVEL`
    std::string type = fleet.Node().GetValueOrElse("flagshipType", "");
    if (type.empty() && own) type = own->ShipType();
    if (const std::string ship = fleet.Node().GetValueOrElse("fleetTemplate.ship0", "");
        type.empty() && !ship.empty()) {
        const size_t from = ship.find('*') + 1;
        type = ship.substr(from, ship.find(',') - from);
    }
    const auto kind = static_cast<size_t>(std::max(fleet.Level.Get() - 1, 0) / LEVELS);
    const auto& ships = BY_LEVEL[std::min(kind, std::size(BY_LEVEL) - 1)];
    const auto captain = static_cast<size_t>(std::max(fleet.PlayerIdInt(), 0));
    return Context::Root().GetValueOrElse(
        "objects." + type + ".template", "Ship/rebel_" + std::string(ships[captain % ships.size()]));
}

MapLook MapLookOf(const ObjectController& object) {
    const auto record = [](std::string_view folder) {
        return folder.empty() ? std::string() : "GameAssets/MetaObjects/" + std::string(folder) + "/params.template";
    };
    if (const auto* fleet = dynamic_cast<const MetaFleetController*>(&object)) {
        const bool isStation = fleet->Node().GetValueOrElse("fleetTemplate.encounterType", "") == "Base";
        const bool isLedByFirst = fleet->IsOwnedByLocalPlayer()
            && fleet->Node().GetValueOrElse("flagshipType", "").empty();
        const Ref<BaseShipController> own = isLedByFirst ? OwnFlagship(*fleet) : nullptr;
        return {isStation ? record("PlanetBases/Base03")
                          : "GameAssets/" + HullModelOf(*fleet, own.Get()) + "/params.template",
            "MetaFleet", own ? own->Node().GetValueOrElse("paint", "") : ""};
    }
    const Context* node = object.CurrentContext();
    const std::string tag = node ? node->GetValueOrElse("type.tag", "") : "";
    if (const GateKind* gate = FindGateKind(tag))
        return {record(gate->Look), gate->Is == GateKind::Family::RIFT ? "MetaRift" : "MetaGate"};
    if (tag == "Base") return {record(FolderOfBase(node->GetValueOrElse("type.descriptor", ""))), "MetaBase"};
    if (tag == "Asteroid")
        return {record(AsteroidFieldFolder(node->GetValueOrElse("type.descriptor", ""))), "MetaField"};
    if (tag == "MiningOutpost") return {"GameAssets/Fleet/mining_outpost_01.template", "MetaOutpost"};
    if (tag == "Hull") {  // a single ship; "metadescriptor" is a special look for maps
        const std::string ship = node->GetNonEmptyStringOrElse(
            "type.metadescriptor", node->GetValueOrElse("type.template", ""));
        return {ship.empty() ? "" : "GameAssets/" + ship + "/params.template", "MetaShip"};
    }
    if (tag == "Comet" && doors::RootView::FeatureState(GameFeatureController::FLAG_BLOOD_AMBER_COMET) == 0) return {};
    const auto* market = dynamic_cast<const MetaMarketController*>(&object);
    const auto* found = std::ranges::find(
        LOOKS, market && market->IsGeneralStore() ? "GeneralStore" : tag, &LookOfTag::Tag);
    if (found == std::end(LOOKS)) return {};
    if (found->Key.empty()) return {record(found->Folder), found->Class};
    const std::string folder(found->Folder);
    std::string look = record(folder + node->GetValueOrElse("type." + std::string(found->Key), ""));
    if (!DataManager::Inst().FileExists(look)) look = record(folder + std::string(found->Usual));
    return {look, found->Class};
}

}  // namespace qd
