#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"

namespace qd::MapBookmarks {

static std::string Named(std::string_view text, const std::string& name) { return Context::Filled(text, {name}); }

std::string NameOf(const MetaObjectController& object) {
    const Context& node = object.Node();
    const std::string kind = node.GetValueOrElse("type.tag", "");
    if (const auto* fleet = dynamic_cast<const MetaFleetController*>(&object))
        return node.Process(FleetKind::NameOf({.IsOwn = fleet->IsOwnedByLocalPlayer(), .Owner = fleet->PlayerIdInt()}));
    if (const auto* gate = dynamic_cast<const SectorWarpGateController*>(&object)) {
        if (gate->IsLocked()) return Context::Root().Process("[/s.object_locked_wormhole]");
        const std::string leads = node.GetValueOrElse("mapIdDisplay", "");
        const bool isNamed = leads.find_first_not_of("0123456789") != leads.npos;
        return isNamed ? leads : node.Process("[type.name]");
    }
    if (kind == "Base") return Named("[/s.base_bookmark]", node.GetValueOrElse("name", ""));
    const std::string name = node.Process("[type.name]");
    const bool hasName = !name.empty() && name != " ";
    return hasName ? name : node.Process(node.GetValueOrElse("starTitle", "[/s.object_empty]"));
}

bool Exists(std::string_view clientPos) {
    return FindInBase<BookmarkController>(
        [&](const BookmarkController& bookmark) { return bookmark.ClientPos() == clientPos; });
}

static std::string ClientPosOf(const MetaController& map, Vector2 place) {
    const Vector2 coord = map.Geometry().ToUserCoord(place);
    return Joined(',', map.MapId(), static_cast<int>(coord.x), static_cast<int>(coord.y));
}

std::string TextOf(const MetaObjectController& object) {
    return MapNames::PlaceOf(ClientPosOf(*object.Controller(), object.Pos()));
}

// Returns the end of an object's bookmark. If the object moves, this is the planet's number or the object's id, so that
// the object can be found again. For other objects, it is empty.
static std::string OrbitSuffix(const MetaObjectController& object) {
    const auto* planet = dynamic_cast<const SectorPlanetController*>(&object);
    if (planet && planet->PlanetId() > 0) return "," + ToText(planet->PlanetId());
    return dynamic_cast<const SectorOrbitController*>(&object) ? ",0," + object.Id() : "";
}

static std::string_view OrbitSuffix(const BookmarkController& bookmark) {
    std::string_view rest = bookmark.ClientPos();
    for (int i = 0; i < 3; ++i) rest = rest.substr(std::min(rest.find(',', 1), rest.size()));
    return rest;
}

static void AddBookmark(
    std::string_view name, const MetaController& map, Vector2 place, const MetaObjectController* object = nullptr) {
    const std::string clientPos = ClientPosOf(map, place) + (object ? OrbitSuffix(*object) : "");
    if (Exists(clientPos) || (object && BookmarkOf(*object))) {
        doors::Popups::Add({.Tag = "duplicatebookmarkfail",
            .Title = "[/s.bookmark_fail_title]",
            .Message = "[/s.bookmark_at_location]"});
        return;
    }
    std::string clean = ProfanityFilter::Inst().ReplaceProfaneBookmarkCharacters(name, " ");
    std::ranges::replace(clean, ',', ' ');  // a comma would end the name in the command to the server
    const auto [from, to] = std::ranges::unique(clean, [](char a, char b) { return a == ' ' && b == ' '; });
    clean.erase(from, to);  // replaced characters may leave several blanks in a row
    const int x = static_cast<int>(std::nearbyint(place.x)), y = static_cast<int>(std::nearbyint(place.y));
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        // "bookmark ..." is only a name for this order. While the order has no answer, `Send` refuses other orders with
        // the same name.
        PendingOrder::Send(fmt::format("bookmark {}_{}_{}", map.MapId(), x, y),
            [&] { comms->Bookmark(Trimmed(clean), map.MapId(), x, y, clientPos); });
}

void Add(const MetaObjectController& object) {
    const auto* gate = dynamic_cast<const SectorWarpGateController*>(&object);
    // The name of a closed gate says that it is closed, but the gate may open again. So the bookmark gets the name of
    // the gate's type.
    const bool isClosed = gate && gate->IsLocked();
    std::string name = isClosed ? gate->Node().Process("[type.name]") : NameOf(object);
    // Removes the alliance's tag from the name. `AddBookmark` would remove its brackets, so the tag would look like a
    // part of the name.
    const std::string tag = AllianceInfo{.Tag = object.AllianceTag()}.Before("");
    if (const size_t at = name.find(tag); at != name.npos) name.erase(at, tag.size());
    AddBookmark(name, *object.Controller(), object.Pos(), &object);
}

static bool IsFor(const BookmarkController& bookmark, const MetaObjectController& object) {
    // a bookmark is for a place, and fleets don't stay
    if (dynamic_cast<const MetaFleetController*>(&object)) return false;
    const std::string mark = OrbitSuffix(object);
    return mark == OrbitSuffix(bookmark)
        // on some servers, objects on different maps can have the same id
        && bookmark.MapId() == object.Controller()->MapId()
        && (!mark.empty() || bookmark.ClientPos() == ClientPosOf(*object.Controller(), object.Pos()));
}

Vector2 PlaceOf(const BookmarkController& bookmark) {
    const MetaObjectController* thing = OrbitSuffix(bookmark).empty() ? nullptr : ObjectAt(bookmark);
    return thing ? thing->Pos() : bookmark.Pos();
}

BookmarkController* BookmarkOf(const MetaObjectController& object) {
    return FindInBase<BookmarkController>([&](const BookmarkController& bookmark) { return IsFor(bookmark, object); });
}

MetaObjectController* ObjectAt(const BookmarkController& bookmark) {
    const Ref<MetaController> map = doors::Maps::Find(bookmark.MapId());
    return map ? map->FindObj<MetaObjectController>(
                     [&](const MetaObjectController& object) { return IsFor(bookmark, object); })
               : nullptr;
}

bool IsSectorOpen(const BookmarkController& bookmark) {
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    return !MetaUtils::IsNonResidentialSector(bookmark.MapId())
        || (events && events->HasSector(bookmark.MapId()) && !events->IsSectorIDLocked(bookmark.MapId()));
}

void AddPlace(Vector2 place) {
    if (const IShownMap* shown = doors::Maps::Shown())
        AddBookmark(Context::Root().Process("[/s.object_empty]"), shown->ShownController(), place);
}

}  // namespace qd::MapBookmarks
