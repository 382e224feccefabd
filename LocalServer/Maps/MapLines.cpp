// How a map is told to its clients.
#include "LocalServer/LocalServer.h"
#include "LocalServer/Maps/Maps.h"
#include "Platform/Base/Clock.h"
#include <cmath>

namespace qd::server {
namespace {

constexpr std::string_view NO_ALLIANCE = "0:0";

struct MapId { int Map, Number; };
void AppendText(std::string& text, const MapId& id) { text += fmt::format("{}:{}", id.Map, id.Number); }
int Whole(float value) { return static_cast<int>(std::lround(value)); }

std::string_view NameOf(const Player& player) {
    const auto info = std::ranges::find(player.Base.Objects, std::string_view("PlayerInfo"), &BaseObject::Type);
    return info == player.Base.Objects.end() ? std::string_view() : TextIn(info->Values, "name");
}
int PlayerLevelOf(const Player& player) {
    const auto info = std::ranges::find(player.Base.Objects, std::string_view("PlayerInfo"), &BaseObject::Type);
    return info == player.Base.Objects.end() ? 1 : NumberIn(info->Values, "playerLevel");
}
void AppendBase(std::string& lines, MapId id, std::string_view type, Vector2 at, int owner, int level, std::string_view name) {
    AppendLine(lines, 't', id, type);
    AppendLine(lines, "ac", id, Whole(at.x), Whole(at.y), owner);
    AppendLine(lines, "av", id, level, 0, name, "", 0);
    AppendLine(lines, "aa", id, NO_ALLIANCE);
    AppendLine(lines, "hl", id, 1, 0);
}
void AppendOrbit(std::string& lines, MapId id, const MapPlace& place, std::string_view type) {
    AppendLine(lines, 't', id, type);
    AppendLine(lines, 'o', id, Whole(place.At.x), Whole(place.At.y), Whole(place.Radius), MapPlace::DEGREES_AN_HOUR, place.Leads, type);
    AppendLine(lines, 'a', id, place.AngleAt(Clock::UnixMilliseconds()));
}

}  // namespace

// ---- Places ----

void Maps::AppendPlace(std::string& lines, const Map& map, const MapPlace& place) const {
    const MapId id{map.Id, place.Number};
    const int x = Whole(place.At.x), y = Whole(place.At.y);
    switch (place.Is) {
        case MapPlace::Kind::STAR:
            AppendLine(lines, 't', id, place.Type);
            return AppendLine(lines, 'p', id, x, y, place.Name);
        case MapPlace::Kind::PLANET: return AppendPlanet(lines, map, place);
        case MapPlace::Kind::RIFT: return AppendOrbit(lines, id, place, place.Type);
        case MapPlace::Kind::GATE:
            AppendLine(lines, 't', id, place.Type);
            return AppendLine(lines, 'g', id, x, y, place.Leads, place.Leads, "true", place.Name, place.Leads);
        case MapPlace::Kind::BASE: return AppendBase(lines, id, place.Type, place.At, place.Number, LevelOf(map, place), place.Name);
        case MapPlace::Kind::FIELD:
            AppendLine(lines, 't', id, place.Type);
            AppendLine(lines, 'p', id, x, y);
            AppendLine(lines, "ac", id, 1 + place.Number % 5, "");
            return AppendLine(lines, "av", id, 1, 0, 0);
        case MapPlace::Kind::MARKET:
            AppendLine(lines, 't', id, place.Type);
            return AppendLine(lines, "bm", id, x, y, 0, 0, 1);
    }
}
// It belongs to the player who lives there.
void Maps::AppendPlanet(std::string& lines, const Map& map, const MapPlace& place) const {
    const MapId id{map.Id, place.Number};
    const auto& players = mServer.GetWorld().Players();
    const auto owner = std::ranges::find(players, place.Leads, [](const auto& player) { return player->HomePlanet; });
    const std::string look = owner == players.end() ? place.Type : (*owner)->Base.HomeLook.substr(0, (*owner)->Base.HomeLook.find(';'));
    AppendOrbit(lines, id, place, look);
    if (owner == players.end()) AppendLine(lines, 'n', id, 0, 0, "", 0, 0, NO_ALLIANCE, "");
    else AppendLine(lines, 'n', id, 0, (*owner)->Id, NameOf(**owner), PlayerLevelOf(**owner), 0, NO_ALLIANCE, "");
}
// What the plan doesn't know.
void Maps::AppendHomes(std::string& lines, const Map& map) const {
    for (const auto& player : mServer.GetWorld().Players()) {
        if (player->HomePlanet == map.Id) {
            const Base& base = player->Base;
            AppendBase(lines, {map.Id, player->Id}, "PlayerBaseA", {base.HomeAt[0], base.HomeAt[1]}, player->Id, PlayerLevelOf(*player), NameOf(*player));
        } else if (SectorOf(player->HomePlanet) == map.Id && std::ranges::find(map.Places, player->HomePlanet, &MapPlace::Leads) == map.Places.end())
            AppendPlanet(lines, map, mPlan.PlanetOf(player->HomePlanet));
    }
}

// ---- Fleets ----

static void AppendWay(std::string& lines, MapId id, const Way& way, double orderSeconds) {
    const int64_t now = Clock::UnixMilliseconds();
    const auto degrees = way.From == way.To ? 0.f : glm::degrees(std::atan2(way.To.y - way.From.y, way.To.x - way.From.x));
    if (way.From == way.To || way.End <= now) return AppendLine(lines, 'i', id, Whole(way.To.x), Whole(way.To.y), degrees);
    const double whole = static_cast<double>(way.End - way.Begin), done = static_cast<double>(std::max(now - way.Begin, int64_t())) / whole;
    AppendLine(lines, 'm', id, Whole(way.From.x), Whole(way.From.y), Whole(way.To.x), Whole(way.To.y), done, whole, orderSeconds);
}
void Maps::AppendWay(std::string& lines, const Map& map, const Roamer& roamer) { server::AppendWay(lines, {map.Id, roamer.Number}, roamer.Course, 0); }

void Maps::AppendRoamer(std::string& lines, const Map& map, const Roamer& roamer) const {
    const MapId id{map.Id, roamer.Number};
    const ItemType* enemy = mServer.GetDefinitions().Find(roamer.Enemy);
    const int level = enemy ? enemy->Level : 1;
    AppendLine(lines, 't', id, "FleetIVRA03");
    AppendLine(lines, "ac", id, roamer.Captain ? roamer.Captain->Number : 1, roamer.Number, 0, map.Id, roamer.Captain ? std::string_view("p") : roamer.Enemy);
    if (roamer.Captain) AppendLine(lines, "an", id, roamer.Captain->Name, level, roamer.Captain->Name, LevelOf(map, *roamer.Captain), NO_ALLIANCE, 0, "");
    else AppendLine(lines, "an", id, "none", level, enemy ? enemy->Name : "", level, NO_ALLIANCE, 0, "");
    AppendLine(lines, "av", id, 1, 0, 0, 0, 1);
    AppendWay(lines, map, roamer);
    AppendLine(lines, "end", id);
}

std::string Maps::Show(const Map& map) const {
    std::string lines;
    if (IsSector(map.Id)) AppendLine(lines, 's', Whole(map.Room.Size.x));
    else AppendLine(lines, 's', Whole(map.Room.Size.x), Whole(map.Room.Size.y), mPlan.LookOf(map.Id));
    for (const MapPlace& place : map.Places) AppendPlace(lines, map, place);
    AppendHomes(lines, map);
    for (const Roamer& roamer : map.Roamers) AppendRoamer(lines, map, roamer);
    if (IsSector(map.Id)) {
        lines += "pli";
        for (const MapPlace& place : map.Places) if (place.Is == MapPlace::Kind::PLANET) lines += fmt::format(",{}", place.Leads);
        lines += '\n';
    }
    return lines += "eof\n";
}

}  // namespace qd::server
