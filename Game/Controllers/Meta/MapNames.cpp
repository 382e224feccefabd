/*
 * Turns map ids and client positions into the text that players read. Planet names sit in the root
 * context under one path per id, where `SetPlanet` writes them and `Of` reads them back. Sector
 * names come from an event sector's own data or from a text template.
 */
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Comms/CommandText.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Doors/Maps.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd::MapNames {

static std::string PathOf(int planet) { return "meta.planetNames." + ToText(planet); }

void SetPlanet(int mapId, std::string_view name) { Context::Root().SetPlainText(PathOf(mapId), name); }

std::string Of(int mapId) {
    if (mapId < 1) return {};
    if (!MetaUtils::IsSectorMap(mapId)) {
        std::string name = Context::Root().GetValueOrElse(PathOf(mapId), "");
        if (const Context* home = name.empty() && mapId == doors::Maps::HomePlanet() ? doors::Maps::HomePlanetType()
                                                                                     : nullptr)
            name = home->GetValueOrElse("name", "");
        // The nested call goes no deeper once `GetSectorMap` returns a sector or an id below 1.
        return name.empty() ? Of(MetaUtils::GetSectorMap(mapId)) : name;
    }
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const Ref<EventSector> sector = events ? events->Find(mapId) : nullptr;
    if (sector) return sector->Node().GetValueOrElse("shortName", "");
    const int home = doors::Maps::HomeSector();
    // With no home sector (an id below 1), a sector that isn't an event sector gets the home
    // sector's text.
    if (home < 1 || mapId == home) return Context::Root().Process("[/s.home_sector_name]");
    const Ref<Context> other = New<ContextMap>();
    // A temporary context gives the template its `id`, so the root context isn't changed.
    other->SetPlainText("id", ToText(mapId));
    return other->Process("[/s.other_sector_name]");
}

std::string PlaceOf(std::string_view clientPos) {
    const auto parts = Split(clientPos, ',');
    float x = 0, y = 0;
    int mapId = 0;
    if (parts.size() < 3 || !FromText(parts[0], mapId) || !FromText(parts[1], x) || !FromText(parts[2], y)) return {};
    // A place that moves has a fourth part. Its coordinates would soon be wrong, so only its map is named.
    if (parts.size() > 3) return Of(mapId);
    // The casts drop the fraction, so `7,128.9,40.2` ends in "128, 40".
    return Of(mapId) + " " + ToText(static_cast<int>(x)) + ", " + ToText(static_cast<int>(y));
}

}  // namespace qd::MapNames
