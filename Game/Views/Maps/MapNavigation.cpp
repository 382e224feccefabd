#include "Game/Views/Maps/MapNavigation.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/SectorView.h"
#include "Game/Views/ViewInitParams.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void MapNavigation::Dispose() {
    mSeeking->Dispose();
    Disposable::Dispose();
}

MapNavigation::MapNavigation() {
    doors::Maps::ShowPlace.Set<&MapNavigation::ShowPlace>(this);
    doors::Maps::ShowClientCoords.Set<&MapNavigation::ShowClientCoords>(this);
    doors::Maps::ShowPlanet.Set<&MapNavigation::ShowPlanet>(this);
    doors::Maps::ShowGate.Set<&MapNavigation::ShowGate>(this);
    doors::Maps::ShowBaseOf.Set<&MapNavigation::ShowBaseOf>(this);
    doors::Maps::IsSeekingBase.Set<&PendingOrder::IsWaiting>(mSeeking.Get());
    doors::Views::OnViewTypeChanged.Add<&MapNavigation::ResponseOnViewType>(this);
    AudioStateMixer::SectorIndex.SetFunction<&MapNavigation::SectorIndex>();
    AudioStateMixer::SectorAudio.SetFunction<&MapNavigation::SectorAudio>();
}

std::string MapNavigation::SectorIndex() {
    const SectorView* view = SectorView::Current();
    return view ? ToText(MetaUtils::GetSectorIndex(view->ShownController().MapId())) : "";
}

std::string MapNavigation::SectorAudio() {
    const SectorView* view = SectorView::Current();
    return view ? ThemeOf(view->ShownController().MapId(), "sectorAudio") : "";
}

std::string MapNavigation::ThemeOf(int mapId, std::string_view key) {
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    const Ref<const EventSector> event = events ? events->Find(mapId) : nullptr;
    if (!event) return "";
    const std::string value = event->Node().GetValueOrElse("currentSectorTheme." + std::string(key), "");
    return value.substr(value.rfind('/') + 1);
}

namespace {
class ArriveAtWorker : public MetaViewWorker {
public:
    explicit ArriveAtWorker(std::function<std::optional<Vector2>(const MetaController& map)> find)
        : mFind(std::move(find)) {}

    WorkResult DoWork() override {
        MetaView* view = MetaView::Current();
        const std::optional<Vector2> place = view && view->IsReady() ? mFind(view->ShownController()) : std::nullopt;
        if (place) view->Arrive(place);
        return place ? WorkResult::Completed : WorkResult::Running;
    }
private:
    const std::function<std::optional<Vector2>(const MetaController& map)> mFind;
};

Ref<Worker> ArriveAt(std::function<std::optional<Vector2>(const MetaController& map)> find) {
    constexpr float MAX_WAIT = 5;  // seconds, after which the camera goes to its usual position
    return ViewSwitchWorkerUtils::CreateDefaultFallback(New<ArriveAtWorker>(std::move(find)), MAX_WAIT);
}

void RequestMapAt(int mapId, std::function<std::optional<Vector2>(const MetaController& map)> find) {
    doors::Views::RequestMetaView(mapId, ArriveAt(std::move(find)));
}
}  // namespace

CombatInitParams MapNavigation::BattleAt(const MetaObjectController& place) {
    // `place` may be any participant, such as a fleet, so this looks for the player's own base among all of them.
    const auto* fighters = place.Controller()->Battles().GetBattleParticipants(place.BattleId());
    const bool isHome = fighters && std::ranges::any_of(*fighters, [](const Ref<MetaObjectController>& fighter) {
        return fighter->IsOwnedByLocalPlayer() && dynamic_cast<const PlanetBaseController*>(fighter.Get());
    });
    return {.BattleId = place.BattleServerID(),
        .BattleLocClientCoords = place.ChatCoordinateString(),
        .IsBaseCombat = place.IsBaseBattle() && isHome,
        .IsClientBase = place.IsBaseBattle() && isHome,
        .ReturnMap = place.MapId(),
        .ReturnWorker = ArriveAt([at = place.Pos()](const MetaController&) { return at; })};
}

Ref<Worker> MapNavigation::ReturnHere() {
    const MetaView* view = MetaView::Current();
    return view ? ArriveAt([at = view->SeenMiddle()](const MetaController&) { return at; }) : nullptr;
}

void MapNavigation::Show(int mapId, const Finder& find) {
    if (!doors::Maps::IsValidMetaMapId(mapId)) {
        doors::Popups::Add({.Tag = "LOCATE_FAILED",
            .Title = "[/s.relocation_fail_title]",
            .Message = "[/s.invalid_bookmark_location]"});
        return;
    }
    MetaView* view = MetaView::Current();
    // links to places work in all views, not only on maps
    if (!view || view->ShownController().MapId() != mapId)
        return CombatView::AskToLeave(Call::Make<&RequestMapAt>(nullptr, mapId, find));
    const std::optional<Vector2> place = find(view->ShownController());
    if (!place) return;
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);  // an open dialog might hide the place
    view->ShowPlace(*place);
}

void MapNavigation::ShowPlace(int mapId, Vector2 place) {
    Show(mapId, [place](const MetaController&) { return place; });
}

void MapNavigation::ShowClientCoords(int mapId, Vector2 coordinates) {
    Show(mapId, [coordinates](const MetaController& map) { return map.Geometry().FromUserCoord(coordinates); });
}

void MapNavigation::ShowPlanet(int planet) {
    Show(MetaUtils::GetSectorMap(planet), [planet](const MetaController& map) -> std::optional<Vector2> {
        const auto* found = map.FindObj<SectorPlanetController>(
            [&](const SectorPlanetController& each) { return each.PlanetId() == planet; });
        return found ? std::optional(found->Pos()) : std::nullopt;
    });
}

void MapNavigation::ShowGate(int sector, int leadsTo) {
    Show(sector, [leadsTo](const MetaController& map) {
        const auto* gate = FindGate(map, leadsTo);
        return gate ? std::optional(gate->Pos()) : std::nullopt;
    });
}

void MapNavigation::ShowBaseOf(std::string_view playerId) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (!comms) return;
    ++mBasesAwaited;
    mViewAtRequest.Take();
    mSeeking->End();  // only the base that the player asked for last is shown
    (void)mSeeking->Begin("");
    comms->LocatePlayerBaseById(playerId);
}

void MapNavigation::ResponseOnViewType(ViewType view) {
    if (KindOf(view).Display != DisplayMode::BATTLE) return;
    mBasesAwaited = 0;
    mSeeking->End();
}

void MapNavigation::ResponseOnBaseLocation(int mapId, Vector2 place) {
    if (mBasesAwaited == 0) return;
    --mBasesAwaited;
    mSeeking->End();
    if (mViewAtRequest.HasPlayerLeft(mapId)) return;
    ShowPlace(mapId, place);
}

SectorWarpGateController* MapNavigation::FindGate(const MetaController& sector, int leadsTo) {
    const auto leads = [](const SectorWarpGateController& gate) {
        return gate.IsLocked() ? gate.StaticDestId() : gate.DestId();
    };
    auto* found = sector.FindObj<SectorWarpGateController>(
        [&](const SectorWarpGateController& gate) { return leads(gate) == leadsTo; });
    return found || MetaUtils::IsNonResidentialSector(leadsTo)
        ? found
        : sector.FindObj<SectorWarpGateController>(
              [&](const SectorWarpGateController& gate) { return !MetaUtils::IsNonResidentialSector(leads(gate)); });
}

}  // namespace qd
