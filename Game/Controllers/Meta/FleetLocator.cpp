#include "Game/Controllers/Meta/FleetLocator.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/SectorEvents.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/AnswerTimeout.h"

namespace qd {

static void ShowSearching(bool isSearching) { Context::Root().SetItem("hud.findingFleet", isSearching ? 1 : 0); }

// Returns the key at which the data tree has a time, in seconds since the start of the game. Until then, `WasNotFound`
// is true for this type.
static std::string NextSearchTimeKey(std::string_view type) { return "hud.fleetBack." + std::string(type); }

bool FleetLocator::WasNotFound(Text type) {
    return Context::Root().GetValueOrElse(NextSearchTimeKey(type), 0) > TimeManager::GetTimeSeconds();
}

// ---- Targets ----

FleetQuery FleetQuery::OfType(std::string_view type, std::string_view tags) {
    FleetQuery target{.SoughtBy = By::ITSELF, .Type = std::string(type), .Level = -1, .Tags = std::string(tags)};
    if (const Context* definition = DefinitionOf(type)) {
        target.Level = definition->GetValueOrElse("rank", -1);
        target.MissionId = definition->GetValueOrElse("missionKey", "");
    }
    return target;
}

bool FleetQuery::IsOnSector(int mapId) const {
    if (SoughtBy == By::TEMPLATE || Type == "_") return GameContextUtils::IsSectorFleet(Type, Level);
    if (SoughtBy == By::ITSELF && !Type.empty() && mapId >= 1) return MetaUtils::IsSectorMap(mapId);
    return (Type.starts_with('s') && Type.find('!') != Type.npos)
        || Level >= Context::Root().GetValueOrElse("global.vars.minGrindSectorFleetLevel", 0);
}

// ---- Search for the fleet ----

FleetLocator::FleetLocator(MetaConnections& connections) {
    doors::Maps::LocateFleet.Set<&FleetLocator::LocateMissionFleet>(this);
    doors::Maps::LocatePeakFleet.Set<&FleetLocator::LocatePeakFleet>(this);
    doors::Views::OnReady.Add<&FleetLocator::FindOnShownMap>(this);
    // "ftf,MAP,TYPE": the client has asked for a fleet of this type, and there is one on this map
    connections.On("ftf").Add<&FleetLocator::FocusOnFoundFleet>(this);
    // "fttagf,MAP,TYPE": the same if the client has asked for a fleet with a certain tag
    connections.On("fttagf").Add<&FleetLocator::FocusOnFoundFleet>(this);
}

void FleetLocator::Dispose() {
    Disposable::Dispose();
    mSearch->Dispose();
    ShowSearching(false);  // otherwise, the next session would show a running search
}

// Shows a fleet that fits `target`, if such fleets should be on the map that is open now. Returns false if they should
// be on another map, or if this map has none.
bool FleetLocator::CheckFleetOnCurrentView(const FleetQuery& target, int targetSector, bool isOnSector) {
    IShownMap* shown = doors::Maps::Shown();
    if (!shown) return false;
    const int sector = MetaUtils::IsNonResidentialSector(targetSector) ? targetSector : doors::Maps::HomeSector();
    return shown->ShownController().MapId() == (isOnSector ? sector : doors::Maps::HomePlanet())
        && shown->FindTarget(target);
}

void FleetLocator::LocateMissionFleet(const FleetQuery& target, int targetSector) {
    if (target.SoughtBy == FleetQuery::By::ITSELF) return LocateSpecificFleetFromType(target.Type, target.Tags);
    const Context* definition = DefinitionOf(target.Type);
    if (targetSector < 1) {
        targetSector = doors::Maps::HomeSector();
        if (definition && definition->GetValueOrElse("fleetType.type", "") == "FleetAlienBase01")
            targetSector = Context::Root().GetValueOrElse(
                "instances.base.BaseEncounterEvent.targetSector", targetSector);
    }
    if (targetSector < 1) return DisplayErrorIfFleetNotFound(target, false);
    CancelSearch();
    const bool isOnSector = target.IsOnSector();
    if (CheckFleetOnCurrentView(target, targetSector, isOnSector)) return;
    ShowFleet(isOnSector ? targetSector : doors::Maps::HomePlanet(), target);
}

int FleetLocator::SectorOfActivity(Text id) {
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    const Ref<EventSector> itself = sectors
        ? sectors->FindObj<EventSector>([&](const EventSector& each) { return each.ActivityId() == id; })
        : nullptr;
    if (itself) return itself->MapId();
    const auto* activities = FindInBase<ZezuRoduController>();
    const auto* activity = activities ? activities->Find(id) : nullptr;
    const Ref<NonResidentialSectorEventController> event = activity
        ? dynamic_cast<NonResidentialSectorEventController*>(activity->Event())
        : nullptr;
    if (event) return event->SectorToGoTo();
    int sector = 0;
    if (activity) (void)FromText(activity->Node().GetValueOrElse("targetSector", ""), sector);
    return sector;
}

void FleetLocator::LocatePeakFleet(Text lookup) {
    const std::string type(lookup.substr(lookup.find(':') + 1));  // `lookup` is "EVENT:TYPE", or only the type
    const Context* definition = DefinitionOf(type);
    int rank = 0;
    if (!definition || !definition->TryGetValue("rank", rank)) return;
    using Bookmark = BookmarkTagController;
    const FleetQuery target{.Type = type, .Level = rank, .MissionId = std::string(lookup)};
    const auto where = target.IsOnSector() ? Bookmark::Where::SECTOR : Bookmark::Where::PLANET;
    Bookmark::SetAsTarget(type, definition->GetValueOrElse("fleetTags", ""), where, Bookmark::IfMissing::ADD);
    LocateMissionFleet(target, SectorOfActivity(lookup.substr(0, lookup.find(':'))));
}

bool FleetLocator::IsSearching() const { return mWaitForMetaFindFleetResponse || mSearch->IsWaiting(); }

void FleetLocator::CancelSearch() {
    mAwaitedType.clear();
    if (!IsSearching()) return;
    mCancelledSearches.insert(std::exchange(mSought, {}).Type);
    StopWaiting();
}

void FleetLocator::LocateSpecificFleetFromType(Text type, Text tags) {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (!comms || (IsSearching() && mSought.Type == type && mSought.Tags == tags)) return;
    CancelSearch();
    if (tags.empty() && !DefinitionOf(type)) {
        if (const Ref<FleetManager> fleets = doors::RootView::Fleets();
            fleets && FleetTemplateManager::RequiresRequest(type)) {
            mAwaitedType = type;
            fleets->TemplateManager().RequestFleetTemplate(
                type, FleetTemplateManager::Loaded::Make<&FleetLocator::OnFleetTemplateLoadedForFind>(this));
        }
        return;
    }
    const FleetQuery target = mSought = FleetQuery::OfType(type, tags);
    IShownMap* shown = doors::Maps::Shown();
    const int shownMap = shown ? shown->ShownController().MapId() : -1;
    if (CheckFleetOnCurrentView(target, shownMap, shown && target.IsOnSector(shownMap))) return;
    mViewAtRequest.Take();
    tags.empty() ? comms->RequestLocateSpecificFleet(type) : comms->RequestLocateSpecificFleetWithTags(tags, type);
    mAckNumber = comms->RequestTutorialVersion();
    comms->OnAck.Remove<&FleetLocator::OnAck>(this);
    comms->OnAck.Add<&FleetLocator::OnAck>(this);
    ShowSearching(mSearch->Begin("fleet", Call::Make<&FleetLocator::StopWaiting>(this)));
}

// The server has received the search, so its answer should come soon, even if the connection is slow.
void FleetLocator::OnAck() {
    // seconds for the server's answer; after that, the player is told that there is no such fleet
    constexpr double TIME_TO_FIND = 3;
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (!comms || !comms->HasAck(mAckNumber)) return;
    comms->OnAck.Remove<&FleetLocator::OnAck>(this);
    if (!mSearch->IsWaiting()) return;
    mSearch->End();  // otherwise, a popup could say that the server doesn't answer
    ShowSearching(true);
    mWaitForMetaFindFleetResponse = New<AnswerTimeout>(
        Call::Make<&FleetLocator::CallbackOnMetaResponseTimeout>(this), TIME_TO_FIND);
}

void FleetLocator::OnFleetTemplateLoadedForFind(Text type) {
    if (type == mAwaitedType) LocateSpecificFleetFromType(type, {});
}

void FleetLocator::StopWaiting() {
    mWaitForMetaFindFleetResponse = nullptr;
    mSearch->End();
    ShowSearching(false);
}

void FleetLocator::CallbackOnMetaResponseTimeout() {
    StopWaiting();
    constexpr double A_WHILE = 180;  // `WasNotFound` is true for this many seconds
    Context::Root().SetItem(NextSearchTimeKey(mSought.Type), static_cast<int>(TimeManager::GetTimeSeconds() + A_WHILE));
    DisplayErrorIfFleetNotFound(mSought, false);
}

void FleetLocator::FocusOnFoundFleet(Tokens line, int) {
    int mapId = 0;
    if (line.size() < 3 || !FromText(line[1], mapId)) throw BadLine("the found fleet has no map");
    if (mCancelledSearches.erase(std::string(line[2])) > 0 && line[2] != mSought.Type) return;
    StopWaiting();
    Context::Root().SetItem(NextSearchTimeKey(line[2]), 0);
    if (doors::RootView::IsBattleShown()) return;
    if (mViewAtRequest.HasPlayerLeft(mapId)) return;
    ShowFleet(mapId, FleetQuery::OfType(line[2]));
}

// ---- Showing the fleet ----

void FleetLocator::ShowFleet(int mapId, const FleetQuery& target) {
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    if (sectors && MetaUtils::IsSectorMap(mapId) && sectors->MissingBridgeLevel(mapId) > 0)
        return OpenDialog<StarChartInitData>(mapId);  // the star chart tells the player what they need to fly there
    mShown = target;
    mMapToShow = mapId;
    const IShownMap* shown = doors::Maps::Shown();
    if (!shown || shown->ShownController().MapId() != mapId) doors::Views::RequestMetaView(mapId, nullptr);
    // under the loading screen, the map may not have all its fleets yet
    else if (!doors::Hud::IsLoadingScreenActive()) FindOnShownMap();
}

void FleetLocator::FindOnShownMap() {
    IShownMap* shown = doors::Maps::Shown();
    const int mapId = std::exchange(mMapToShow, 0);
    if (!shown || shown->ShownController().MapId() != mapId) return;  // the player has opened another map
    if (shown->FindTarget(mShown)) return;
    // Not all fleets of an event are in the event's sector. The server can also find them on other maps.
    if (mShown.SoughtBy == FleetQuery::By::TEMPLATE && MetaUtils::IsNonResidentialSector(mapId))
        LocateSpecificFleetFromType(mShown.Type, {});
    else DisplayErrorIfFleetNotFound(mShown, !MetaUtils::IsSectorMap(mapId));
}

static void TellNotFound(std::string_view text) {
    doors::Popups::ShowOutcome({.Tag = "NO_LOCATE", .Title = "[/s.dialog_atkv_title]", .Message = std::string(text)});
}

void FleetLocator::DisplayErrorIfFleetNotFound(const FleetQuery& target, bool isOnPlanet) {
    const Context* definition = DefinitionOf(target.Type);
    bool isNameless = !definition;
    std::string name = definition ? definition->Process("[theme.nameContext]", isNameless) : std::string();
    if (definition && (isNameless || name.empty())) name = definition->Process("[name]", isNameless);
    std::string text = isNameless ? "[/s.locate_fleet" : "[/s.locate_fleet_type";
    if (target.Level < 1) text = "[/s.locate_no_level_fleet";
    text += isOnPlanet ? "_failed]" : "_sector_failed]";
    TellNotFound(Context::Filled(text, {target.Level, name}));
}

}  // namespace qd
