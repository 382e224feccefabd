/*
 * Keeps one map and its objects up to date from the lines that the server sends. `Dispatch`
 * refuses lines until a size line has cleared the map and marked it as connected. After that, it
 * tries the map's own table first and then passes the line to the object whose id is the second
 * token. Objects may refer to others that haven't arrived; they wait in `mWaiting` until
 * `AddInstance` creates the missing one.
 */
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

const LineTable<MetaController> MetaController::LINES{
    // a new object; SECONDARY_TYPE is used if TYPE has no definition
    {decltype(LINES)::On<&MetaController::ResponseOnInstanceCreated>("t")},
    // all objects of the map were sent
    {decltype(LINES)::On<&MetaController::ResponseOnAllDataSent>("eof")},
    // a fleet arrives from another map
    {decltype(LINES)::On<&MetaController::ResponseOnWarpIn>("wi")},
    // the fleet doesn't arrive
    {decltype(LINES)::On<&MetaController::ResponseOnWarpInCancel>("wic")},
};
// begins the map; all its objects follow
const LineTable<SectorController> SectorController::SIZE{{decltype(SIZE)::On<&SectorController::ResponseOnSize>("s")}};
// begins the map; all its objects follow. BACKGROUND is PLANET;COLOUR;DISTANCE;STAR;COLOUR
const LineTable<PlanetController> PlanetController::SIZE{{decltype(SIZE)::On<&PlanetController::ResponseOnSize>("s")}};

Ref<MetaController> MetaController::Make(Ref<SectorGatewayConnection> comms, int mapId) {
    if (MetaUtils::IsSectorMap(mapId)) return New<SectorController>(std::move(comms), mapId);
    return New<PlanetController>(std::move(comms), mapId);
}

MetaController::MetaController(Ref<SectorGatewayConnection> comms, int mapId)
    : GameController("instances.meta." + ToText(mapId)), mSectorComms(std::move(comms)) {
    mMapId = mapId;
    mTimers->Init();
    // The scheduler knows the timers from here on, until `Dispose` unregisters them.
    Scheduler::Inst().Register(mTimers);
    RegisterTypes();
}

void MetaController::Dispose() {
    if (IsDisposed()) return;
    // Must come before the timers are disposed, since clearing the warps removes their processes
    // from the map's timers.
    mWarps.Clear();
    mBattles.Clear();
    GameController::Dispose();  // disposes the map's objects, which may still use the members that are cleared below
    mFleets.Clear();
    mWaiting.clear();
    Scheduler::Inst().Unregister(mTimers);
    mTimers->Dispose();
    Context::Root().ClearData(InstancePath());
    mSectorComms = nullptr;
}

// ---- Lines ----

bool MetaController::Dispatch(Tokens line) {
    if (!mIsConnected || line.empty()) return false;
    if (LINES.Dispatch(*this, line)) return true;
    // A line with a single token names no object, so it can't be passed on.
    const Ref<MetaObjectController> object = line.size() > 1 ? FindObj<MetaObjectController>(line[1]) : nullptr;
    if (!object || !object->Dispatch(line)) return false;
    // The object's handler may have disposed it while it read the line. The reference above keeps
    // it valid for this check.
    if (line[0] == "ac" && !object->IsDisposed()) object->SetConstVarsLoaded();
    return true;
}

void MetaController::ResponseOnMetaSize(Vector2 size, const Rect& bounds) {
    // Checked before `Clear`, so a bad line doesn't wipe the map that is already loaded.
    if (size.x < 0 || size.y < 0) throw BadLine("no map has such a size");
    // A map that is sent again starts empty, so objects from the earlier sending don't remain
    // beside the new ones.
    Clear();
    mGeometry = MapGeometry(MapId(), size);
    SetBounds(bounds);
    mIsConnected = true;
}

// A sector is square, so one number is enough: 500 gives a size of 500 by 500 and bounds from 0 to
// 500 on both axes.
void SectorController::ResponseOnSize(float size) { ResponseOnMetaSize({size, size}, {0, 0, size, size}); }

// The y coordinates of objects go from 0 to `height`, but those of the map's bounds go from -`height` to 0.
void PlanetController::ResponseOnSize(float width, float height, std::optional<PlanetBackgroundHelper> background) {
    // A line without a background keeps the one from an earlier line.
    if (background) mPlanetBackground = std::move(background);
    Context::Root().SetItem("meta.contextMenu.destId", MetaUtils::GetSectorMap(MapId()));
    ResponseOnMetaSize({width, height}, {0, -height, width, height});
}

void MetaController::ResponseOnAllDataSent() {
    // A repeated "eof" does nothing until `Clear` resets the flag. The flag is set before the
    // event is raised, so handlers already see the map as loaded.
    if (std::exchange(mInitialDataLoaded, true)) return;
    log.Info("Initial data has loaded for map: ", MapId());
    OnInitialDataLoaded.Raise();
}

void MetaController::ResponseOnWarpIn(
    int x, int y, Text fleetInfo, float progress, int duration, Text /*receiverInfo*/) {
    // The duration arrives in milliseconds, and warps count in seconds: 2500 becomes 2.5.
    mWarps.AddWarpIn({x, y}, fleetInfo, progress, static_cast<float>(duration) / 1000);
}

void MetaController::ResponseOnWarpInCancel(Text id) { mWarps.OnWarpCancel.Raise(id); }

// ---- Objects ----

// Returns an object's kind, which is in the definition of its type. If the type has no definition, the definition of
// `secondaryType` or of a similar type is used.
std::string MetaController::KindOf(Text id, Text type, Text secondaryType) {
    static constexpr struct {
        Text Secondary, Type;
    } FALLBACK_TYPES[] = {{"IrPCFleet", "FleetIVRA03"}, {"IrMFleet", "FleetIVRA03"}, {"IrSecFleet", "FleetIRSEC03"}};

    const auto definitionOf = [](Text name) {
        // A node under "objects." counts as a definition only if its "type" isn't empty.
        const Context* node = name.empty() ? nullptr : Context::Root().Exists("objects." + std::string(name));
        return node && !node->GetValueOrElse("type", "").empty() ? node : nullptr;
    };
    // A definition without a tag gives the type's own name as the kind.
    if (const Context* known = definitionOf(type)) return known->GetNonEmptyStringOrElse("tag", type);
    const auto isSame = [](char a, char b) {
        // `tolower` is undefined for negative values other than EOF, and a plain `char` can be
        // negative, hence the casts.
        return std::tolower(static_cast<unsigned char>(a)) == std::tolower(static_cast<unsigned char>(b));
    };
    // Upper and lower case don't matter here: "irmfleet" finds the second row and gives
    // "FleetIVRA03".
    const auto* row = std::ranges::find_if(
        FALLBACK_TYPES, [&](const auto& row) { return std::ranges::equal(row.Secondary, secondaryType, isSame); });
    const Text fallback = row == std::end(FALLBACK_TYPES) ? Text() : row->Type;
    const Context* relative = definitionOf(fallback);
    log.Error("Missing type for meta ID: ", id, ", Type: ", type, ", Secondary Type: ", secondaryType,
        ", Fallback: ", fallback);
    // The remote report is sent once for each controller, as a warning if a fallback definition
    // exists and as an error if not. The local log gets an entry each time.
    if (!std::exchange(mHasReportedMissingType, true))
        log.Remote(relative ? "WARN.MetaController.ResponseOnInstanceCreated"
                            : "ERROR.MetaController.ResponseOnInstanceCreated",
            "Missing type info for meta instance. Type: ", type, ", Secondary Type: ", secondaryType,
            ", Fallback: ", fallback);
    return relative ? relative->GetNonEmptyStringOrElse("tag", type) : std::string(type);
}

void MetaController::ResponseOnInstanceCreated(Text id, Text type, std::optional<Text> secondaryType) {
    CheckName(id);
    CheckName(type);
    // Battles and objects must not share a name. `CheckBattleName` makes the same check from the
    // other side.
    if (mBattles.Has(id)) throw BadLine("a battle has the object's name");
    const std::string kind = KindOf(id, type, secondaryType.value_or(Text()));
    AddInstance({.Id = id, .Type = type, .Kind = kind});
}

void MetaController::AddInstance(const NewObject& line) {
    // The cast gives null both if no object was created and if it isn't a map object. In both
    // cases, nobody is notified.
    const Ref<MetaObjectController> object = dynamic_cast<MetaObjectController*>(CreateInstance(line));
    if (!object) return;
    if (const auto found = mWaiting.find(line.Id); found != mWaiting.end()) {
        // The list is taken out of `mWaiting` before the calls, because an object that is told
        // about its dependency may start to wait for another one and so change the container.
        const auto waiting = std::move(found->second);
        mWaiting.erase(found);
        for (const auto& weak : waiting) {
            const Ref<MetaObjectController> other = weak.Hold();
            // Waiting objects may have died since they registered, and one of them may dispose the
            // new object, so both are checked each time.
            if (IsAlive(other.Get()) && !object->IsDisposed()) other->ProcessPendingDependency(*object);
        }
    }
    // Raised after the waiting objects were served, so listeners see the links already made.
    if (!object->IsDisposed()) OnNewObject.Raise(*object);
}

void MetaController::CheckBattleName(Text name) const {
    CheckName(name);
    if (FindObj(name)) throw BadLine("an object has the battle's name");
}

void MetaController::AddObjectDependencyPending(Text id, MetaObjectController& waiting) {
    auto& all = mWaiting[std::string(id)];
    // An object that asks twice for the same id is stored once, so it is notified once.
    if (!std::ranges::count(all, &waiting, &WeakRef<MetaObjectController>::Get)) all.emplace_back(&waiting);
}

void MetaController::RemoveObjectDependencyPending(Text id, const MetaObjectController& waiting) {
    const auto found = mWaiting.find(id);
    if (found == mWaiting.end()) return;
    std::erase_if(found->second, [&](const auto& object) { return object.Get() == &waiting; });
    // Empty lists are removed, so an id stays in `mWaiting` only while an object waits for it.
    if (found->second.empty()) mWaiting.erase(found);
}

void MetaController::Forget(ObjectController& object) {
    if (const auto* mapObject = dynamic_cast<const MetaObjectController*>(&object)) {
        mBattles.Forget(*mapObject);
        for (auto next = mWaiting.begin(); next != mWaiting.end();) {
            // The iterator moves on before the entry may be erased, since erasing makes the
            // entry's own iterator invalid.
            const auto entry = next++;
            std::erase_if(entry->second, [&](const auto& waiting) { return waiting.Get() == mapObject; });
            if (entry->second.empty()) mWaiting.erase(entry);
        }
    }
    mFleets.Forget(object);
    GameController::Forget(object);
}

void MetaController::Clear() {
    // Lets the next "eof" raise `OnInitialDataLoaded` again after the map is resent.
    mInitialDataLoaded = false;
    mBattles.Clear();
    mWarps.Clear();
    GameController::Clear();
    // Cleared after the objects, in the same order as in `Dispose`, since objects may still use
    // these members while they are removed.
    mFleets.Clear();
    mWaiting.clear();
}

}  // namespace qd
