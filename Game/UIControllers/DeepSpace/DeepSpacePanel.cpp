#include "Game/UIControllers/DeepSpace/DeepSpacePanel.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/TimedEncounters.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/DeepSpace/SectorTexts.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/EnumNames.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(DeepSpacePanel)

// The popup that explains the signs beside sectors.
struct DeepSpaceLegendInitData : DialogInitProperties {};

class DeepSpaceLegend : public DialogController {
    DESCRIBED(DeepSpaceLegend, DialogController)
    DESCRIBED_END
public:
    void InitDialog(DeepSpaceLegendInitData&) {}
};
DESCRIBE(DeepSpaceLegend)

static const RegisteredDialog CHART_DIALOGS[] = {
    {"DeepSpaceLegend", 40, 1, "UIAssets/DeepSpace/Legend.template",
        &RegisteredDialogs::Add<DeepSpaceLegend, DeepSpaceLegendInitData>},
    {"DeepSpace", 50, 3, "UIAssets/DeepSpace/DeepSpacePanel.template",
        &RegisteredDialogs::Add<DeepSpacePanel, StarChartInitData>},
};
static const RegisteredDialogs CHART(CHART_DIALOGS);

static constexpr float NEAR = 2;  // how much larger the chart gets when it is zoomed in on a sector

static Context& ChartNode() { return *Context::Root().Get("dialog.deepSpacePanel"); }

// ---- The contents of the chart ----

int DeepSpacePanel::GetSlotId(int mapId) {
    if (mapId < 1) return -1;
    const int slot = MetaUtils::GetSectorSlot(mapId);
    return MetaUtils::IsNonResidentialSectorFromMapNumber(slot) ? slot - 1 : ChartLayout::HOME;
}

static int MapOf(int id) {
    return id == ChartLayout::HOME
        ? doors::Maps::HomeSector()
        : Context::Root().GetValueOrElse("nonResidentialSectorThemes." + ToText(id) + ".mapId", 0);
}

DeepSpaceNode* DeepSpacePanel::Find(int id) const {
    const auto found = mSectors.find(id);
    return found == mSectors.end() ? nullptr : found->second.Node.Get();
}

void DeepSpacePanel::OnCreated() {
    DialogController::OnCreated();
    Context& node = ChartNode();
    for (const char* key : {"detailedMode", "detailedSlotId", "detailedMapId", "hasKept", "isWarHere"})
        node.SetItem(key, 0);
    for (const char* key :
        {"about", "activity", "sendText", "whyNot", "remark", "here", "coming", "factions", "hulls", "subtitle"})
        node.SetItem(key, "");
    const Ref<Context> home = node.Get("home");
    for (const char* key : {"isStatic", "warpingMode", "escortMode", "allowPvP"}) home->SetItem(key, 1);
    for (const char* key : {"slotId", "isLocked", "lockState"}) home->SetItem(key, 0);
    home->SetPlainText("state", EnumName(SectorState::OPEN));
    home->SetPlainText("shortName", MapNames::Of(doors::Maps::HomeSector()));

    if (const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors())
        for (auto* event : {&events->OnAddEventSector, &events->OnRemoveEventSector, &events->OnUpdateEventSectorParent,
                 &events->OnRefreshEventSector})
            event->Add<&DeepSpacePanel::ResponseOnLink>(this);
    doors::Views::OnMapIdChanged.Add<&DeepSpacePanel::MarkStale>(this);
    // bookmarks are part of the base, and the chart shows them
    doors::RootView::OnBaseChanged.Add<&DeepSpacePanel::MarkStale>(this);
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    if (!fleets) return;
    // selects a fleet if none is selected, so that the player can send one from here
    fleets->EnsureNonEmptyFleetSelected();
    fleets->OnFleetSelected.Add<&DeepSpacePanel::MarkStale>(this);
    fleets->OnFleetMoved.Add<&DeepSpacePanel::ResponseOnFleet>(this);
    fleets->OnMetaFleetChanged.Add<&DeepSpacePanel::ResponseOnFleet>(this);
    fleets->OnNewProxyFleet.Add<&DeepSpacePanel::ResponseOnNewFleet>(this);
    for (const auto& fleet : fleets->ProxyFleets()) ResponseOnNewFleet(*fleet);
}

void DeepSpacePanel::ResponseOnNewFleet(ProxyFleet& fleet) {
    fleet.OnMetaFleetWarp.Add<&DeepSpacePanel::ResponseOnWarp>(this);
    fleet.OnContextMenuStateChange.Add<&DeepSpacePanel::MarkStale>(this);
    MarkStale();
}

void DeepSpacePanel::Refresh() {
    mIsStale = false;
    const bool hasKept = FindInBase<BookmarkController>(&MapBookmarks::IsSectorOpen)
        || !Context::Root().GetValueOrElse("dialog.bookmarks.recentattackers", "").empty();
    ChartNode().SetItem("hasKept", hasKept ? 1 : 0);
    UpdateNodes();
    UpdateFleets();
    UpdateMarks();
    UpdateColumn();
    // zooms in on the selected sector again, since its place may have changed
    if (mSelected && !mIsMoving) ShowPart(1);
}

const SectorLook& DeepSpacePanel::LookOf(int id) const {
    static const SectorLook NONE;
    if (m_Looks.empty()) return NONE;
    if (id == ChartLayout::HOME) return m_Looks.front();
    const std::string theme = Context::Root().GetValueOrElse(
        "nonResidentialSectorThemes." + ToText(id) + ".currentSectorTheme.type", "");
    std::vector<const SectorLook*> common;
    for (const SectorLook& look : std::span(m_Looks).subspan(1)) {
        if (!theme.empty() && std::string_view(look.Theme) == theme) return look;
        if (std::string_view(look.Theme).empty()) common.push_back(&look);
    }
    return common.empty() ? m_Looks.front() : *common[static_cast<size_t>(id) % common.size()];
}

// The space between the sectors and the edges of the chart, for pictures, names and buttons.
static constexpr Vector2 BELOW_LEFT{130, 124}, ABOVE_RIGHT{130, 156};

// The width of the column with the player's bookmarks, or 0 if there are none.
float DeepSpacePanel::SideWidth() const {
    return ChartNode().GetValueOrElse("hasKept", 0) != 0 ? static_cast<float>(m_Side->Width()) : 0;
}

// Also called while the chart is open, since sectors can appear, disappear or get other connections.
void DeepSpacePanel::UpdateNodes() {
    std::map<int, int> parents;
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    int open = 1;
    if (events)
        for (const auto& link : events->GetEventSectorLinks()) {
            if (!MetaUtils::IsNonResidentialSectorFromMapNumber(link->Id + 1) || link->IsOrphan()) continue;
            const bool isOuter = link->Parent && MetaUtils::IsNonResidentialSectorFromMapNumber(link->Parent->Id + 1);
            parents[link->Id] = isOuter ? link->Parent->Id : ChartLayout::HOME;
            const int mapId = MapOf(link->Id);
            open += mapId > 0 && events->StateOf(mapId) == SectorState::OPEN ? 1 : 0;
        }
    const Vector2 view = mViewSize = m_View->GetPanel()->ViewSize();
    const ChartLayout::Places places = ChartLayout::Fill(
        parents, max(view - Vector2(SideWidth(), 0) - BELOW_LEFT - ABOVE_RIGHT, Vector2(1)));
    for (auto next = mSectors.begin(); next != mSectors.end();) {
        const auto gone = next++;
        if (places.contains(gone->first)) continue;
        if (mSelected.Get() == gone->second.Node.Get()) {
            mSelected = nullptr;
            ShowPart(0);
            m_View->SetEnabled(true);
        }
        for (Component* part :
            {static_cast<Component*>(gone->second.Node.Get()), static_cast<Component*>(gone->second.Link.Get())})
            if (part) part->Object().Destroy();
        mSectors.erase(gone);
    }
    constexpr float CROWDED_FROM = 9, MAX_SCALE = 1.3f;
    Rect room{0, 0, 0, 0};
    for (const auto& [id, place] : places) {
        Sector& sector = mSectors[id];
        if (!sector.Node) {
            sector.Node = AddChild(*m_Nodes, *m_Node.Get()).Get<DeepSpaceNode>();
            sector.Node->Init(*this, id, LookOf(id));
            if (id != ChartLayout::HOME) sector.Link = AddChild(*m_Links, *m_Link.Get()).Get<DeepSpaceLink>();
        }
        sector.Parent = parents.contains(id) ? parents[id] : ChartLayout::HOME;
        sector.Node->SetPlace(place);
        sector.Node->SetLarger(std::clamp(std::sqrt(CROWDED_FROM / static_cast<float>(places.size())), 1.f, MAX_SCALE));
        room = Rect::Between(min(room.Min(), place), max(room.Max(), place));
    }
    const Vector2 low = room.Min() - BELOW_LEFT, high = room.Max() + ABOVE_RIGHT + Vector2(SideWidth(), 0);
    m_Room->SetSize(ToInt(high.x - low.x), ToInt(high.y - low.y));
    m_Room->Object().SetLocalPosition({(low + high) / 2.f, 0});
    ChartNode().SetPlainText("subtitle",
        places.size() > 1 ? Context::Filled("[/s.chart_open]", {open, static_cast<int>(places.size())}) : "");
}

void DeepSpacePanel::PlaceLinks() const {
    for (const auto& [id, sector] : mSectors)
        if (const DeepSpaceNode* parent = sector.Link ? Find(sector.Parent) : nullptr)
            sector.Link->Join(*sector.Node, *parent);
}

void DeepSpacePanel::UpdateFleets() {
    std::map<int, std::vector<Ref<ProxyFleet>>> here, coming;
    if (const Ref<FleetManager> fleets = doors::RootView::Fleets())
        for (const auto& fleet : fleets->ProxyFleets()) {
            const int from = GetSlotId(fleet->MapID()), to = GetSlotId(fleet->GetWarpDest());
            if (from >= 0) here[from].push_back(fleet);
            if (to >= 0 && to != from) coming[to].push_back(fleet);
        }
    for (const auto& [id, sector] : mSectors) sector.Node->ShowFleets(here[id], coming[id]);
    const int shown = mSelected ? mSelected->Id() : -1;
    ChartNode().SetPlainText("here", SectorTexts::Of(here[shown], "[/s.sector_map_fleet_orbiting"));
    ChartNode().SetPlainText("coming", SectorTexts::Of(coming[shown], "[/s.sector_map_fleet_warping"));
}

// The sectors to which the flagship of the selected fleet can jump, each with the number of jumps.
std::map<int, int> DeepSpacePanel::JumpDistances() const {
    std::map<int, int> distances;
    const Ref<ProxyFleet> fleet = SelectedFleet();
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    const int range = there && there->HasAbility("jumpBoost") ? there->GetFlagship().JumpSectorRange : 0;
    if (range < 1) return distances;
    for (const auto& [id, sector] : mSectors) {
        const int mapId = MapOf(id);
        const bool isHere = mapId == MetaUtils::GetSectorMap(there->MapId());
        if (isHere || !FleetTravel::WhyNotTo(fleet.Get(), mapId, FleetTravel::By::JUMP).empty()) continue;
        const int jumps = Context::Root().GetValueOrElse("nonResidentialSectorThemes.warpPathLen", 0);
        if (jumps <= range) distances[id] = jumps;
    }
    return distances;
}

void DeepSpacePanel::UpdateMarks() {
    const std::map<int, int> jumps = JumpDistances();
    const int viewed = std::max(GetSlotId(doors::Views::CurrentMapId()), 0);
    for (const auto& [id, sector] : mSectors) {
        sector.Node->ShowMarks(id == viewed && !mSelected, jumps.contains(id));
        if (sector.Link) sector.Link->SetLit(false);
    }
    for (auto at = mSectors.find(viewed); at != mSectors.end() && at->first != ChartLayout::HOME;
        at = mSectors.find(at->second.Parent))
        at->second.Link->SetLit(true);
}

// ---- The details of a sector ----

int DeepSpacePanel::DetailedMapId() const { return mSelected ? ChartNode().GetValueOrElse("detailedMapId", 0) : 0; }

// The id of the activity that takes place in a sector, or empty if there is none.
static std::string ActivityIn(int mapId) {
    const auto* hub = MainInBase<ZezuRoduController>(BaseNames::TAG_PEAK_PLAY);
    const auto* activity = hub && mapId > 0 ? hub->FindActivityFromSectorSlot(MetaUtils::GetSectorSlot(mapId))
                                            : nullptr;
    return activity ? activity->ActivityId() : "";
}

static void ShowWarIn(int mapId) {
    const Ref<BaseController> base = doors::RootView::Base();
    const auto isFoughtFor = [mapId](const WarController& war) { return war.IsTarget(mapId); };
    const auto* war = base && mapId > 0 ? TimedEncounters::FindAnnounced<WarController>(*base, isFoughtFor) : nullptr;
    ChartNode().SetItem("isWarHere", war && war->IsEventInRunningState() ? 1 : 0);
    ChartNode().SetPlainText("warScore", war ? war->Node().GetValueOrElse("score", "") : "");
}

// Whether the fleet is on its way to this sector, even if it must cross other sectors first.
static bool IsOnItsWayTo(const ProxyFleet& fleet, int mapId) {
    const bool isStanding = !fleet.AwaitsAnswer()
        && fleet.Node().GetValueOrElse("state", "") == MetaObjectController::ACTIVITY_IDLE;
    return (fleet.WasSentTo(mapId) && !isStanding)
        || (fleet.GetWarpDest() > 0
            && DeepSpacePanel::GetSlotId(fleet.GetWarpDest()) == DeepSpacePanel::GetSlotId(mapId));
}

void DeepSpacePanel::UpdateColumn() {
    Context& node = ChartNode();
    const int id = mSelected ? mSelected->Id() : 0;
    const std::string path = id == 0 ? "dialog.deepSpacePanel.home" : "nonResidentialSectorThemes." + ToText(id);
    const Context* sector = Context::Root().Exists(path);
    int mapId = 0;
    if (mSelected && id == 0) mapId = doors::Maps::HomeSector();
    else if (mSelected && sector) mapId = sector->GetValueOrElse("mapId", 0);
    // The column with the sector's details also stays open while the view moves from one selected sector to another.
    node.SetItem("detailedMode", mSelected && (!mIsMoving || mLeaving) ? 1 : 0);
    node.SetItem("detailedSlotId", id);
    node.SetItem("detailedMapId", mapId);
    node.SetPlainText("activity", ActivityIn(mapId));
    ShowWarIn(mapId);
    m_Sector->SetPath("/" + path);
    if (!mSelected || !sector) return;
    node.SetPlainText(
        "about", SectorTexts::About(id == 0 ? "home" : sector->GetValueOrElse("currentSectorTheme.type", "")));
    node.SetPlainText("factions", SectorTexts::Factions(*sector));
    node.SetPlainText("hulls", SectorTexts::Hulls(*sector));
    const Ref<ProxyFleet> fleet = SelectedFleet();
    const bool isThere = fleet && GetSlotId(fleet->MapID()) == id;
    std::string why;
    if (isThere) why = "[/s.chart_is_here]";
    else if (fleet && IsOnItsWayTo(*fleet, mapId)) why = "[/s.chart_sent]";
    else why = FleetTravel::WhyNotTo(fleet.Get(), mapId, FleetTravel::By::WARP);
    node.SetPlainText("whyNot", Context::Root().Process(why));
    // The player can send a badly damaged fleet, but gets a warning.
    constexpr float HURT = 0.5f;
    const bool isHurt = why.empty() && fleet && fleet->Node().GetValueOrElse("health", 1.f) < HURT;
    node.SetPlainText("remark", isHurt ? fleet->Node().Process("[/s.chart_hurt]") : Context::Root().Process(why));
    node.SetPlainText("sendText",
        Context::Filled(fleet ? "[/s.chart_send]" : "[/s.chart_send_nobody]",
            {fleet ? fleet->Node().GetValueOrElse("name", "") : ""}));
}

void DeepSpacePanel::ShowEventInfo() {
    const std::string activity = ActivityIn(DetailedMapId());
    Ref<DialogInitProperties> dialog = New<ActivityInitData>(activity);
    if (activity.empty()) dialog = New<SectorTargetsInitData>(DetailedMapId());
    PutInFront(*dialog);
    UIManager::Inst().QueueDialog(dialog);
}

void DeepSpacePanel::ShowLegend() { OpenDialog<DeepSpaceLegendInitData>(); }

void DeepSpacePanel::Track() {
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (!events || !mSelected) return;
    events->SetTrackedSectorSlot(events->GetTrackedSectorSlot() == mSelected->Id() ? 0 : mSelected->Id());
}

void DeepSpacePanel::ViewSector() {
    const int mapId = DetailedMapId();
    if (mapId < 1) return;
    if (doors::Views::CurrentMapId() == mapId) return Close();
    doors::Views::RequestMetaView(mapId, nullptr);
    // if the map can't be opened, the chart stays open and shows the reason
    if (doors::Views::ChangeViewPending()) Close();
}

void DeepSpacePanel::WarpToSector() {
    const Ref<ProxyFleet> fleet = SelectedFleet();
    const int mapId = DetailedMapId();
    const bool mayGo = mapId > 0 && FleetTravel::WhyNotTo(fleet.Get(), mapId, FleetTravel::By::WARP).empty();
    if (!mayGo || !FleetOrder::Warp(mapId).GiveTo(*fleet)) return;
    fleet->Say("vofleetmove");
    for (const char* key : {"whyNot", "remark"})  // says at once that the fleet was sent
        ChartNode().SetPlainText(key, Context::Root().Process("[/s.chart_sent]"));
}

// ---- Zooming in and out ----

Vector2 DeepSpacePanel::PlaceFor(const DeepSpaceNode& node, float scale) const {
    const float column = scale > 1 ? static_cast<float>(m_Column->Width()) : SideWidth();
    return node.Place() * scale + Vector2(column / 2, 0);
}

void DeepSpacePanel::MoveTo(Vector2 place) { m_View->MoveRelative(m_View->GetPanel()->ClipOffset() - place); }

bool DeepSpacePanel::GoTo(StarChartInitData& record) {
    mWantedMap = record.MapId;
    GoToWanted();
    return true;
}

// Selects the sector of `mWantedMap` once the chart has been drawn and the view no longer moves.
void DeepSpacePanel::GoToWanted() {
    DeepSpaceNode* node = mIsMoving ? nullptr : Find(GetSlotId(mWantedMap));
    if (!node) return;
    mWantedMap = 0;
    SelectNode(*node);
}

void DeepSpacePanel::SelectNode(DeepSpaceNode& node) {
    if (mIsMoving || mSelected.Get() == &node) return;
    mWantedMap = 0;  // the player has selected a sector themselves
    AudioEngine::PlayBank("uiselectobject");
    m_View->Stop();
    m_View->SetEnabled(false);
    mFrom = m_View->GetPanel()->ClipOffset();
    if (!mSelected) mWhole = mFrom;
    mLeaving = mSelected;
    mSelected = &node;
    mTime = 0;
    mIsMoving = mIsStale = true;
    mIsGoingBack = false;
    if (!mLeaving) ChartNode().SetItem("detailedMode", 0);
}

void DeepSpacePanel::Zoomout() {
    if (mIsMoving || !mSelected) return;
    mFrom = m_View->GetPanel()->ClipOffset();
    mTime = 0;
    mIsMoving = mIsGoingBack = true;
    ChartNode().SetItem("detailedMode", 0);
}

// Zooms out, or zooms in on the sector that is nearest to the pointer.
void DeepSpacePanel::OnWheel(float notches) {
    if (notches < 0) return Zoomout();
    const Vector2 at(m_Nodes->ToLocal({Pointer::Shared().WorldPosition(), 0}));
    DeepSpaceNode* nearest = nullptr;
    for (const auto& [id, sector] : mSectors)
        if (!nearest || length(sector.Node->Place() - at) < length(nearest->Place() - at)) nearest = sector.Node.Get();
    if (nearest && !mSelected) SelectNode(*nearest);
}

void DeepSpacePanel::ShowPart(float part) {
    const bool isGliding = mLeaving.Get();
    float near = 0;
    if (mSelected && isGliding) near = 1;
    else if (mSelected) near = mIsGoingBack ? 1 - part : part;
    const float scale = std::lerp(1.f, NEAR, near);
    m_Chart->SetLocalScale({scale, scale, 1});
    constexpr float NAME = 70;  // half of the width of a long name
    // how far a sector may be to the left or right of the selected sector so that its name still fits on the screen
    const float room = (m_View->GetPanel()->ViewSize().x - static_cast<float>(m_Column->Width())) / 2 - NAME;
    for (const auto& [id, sector] : mSectors) {
        float own = 0;
        if (sector.Node.Get() == mSelected.Get()) own = isGliding ? part : near;
        else if (sector.Node.Get() == mLeaving.Get() && isGliding) own = 1 - part;
        sector.Node->SetZoom(own, near * (1 - own), scale,
            !mSelected || std::abs(sector.Node->Place().x - mSelected->Place().x) * NEAR < room);
        if (sector.Link) sector.Link->SetAlpha(std::lerp(1.f, 0.5f, near));
    }
    if (mSelected) MoveTo(mix(mFrom, mIsGoingBack ? mWhole : PlaceFor(*mSelected, NEAR), part));
}

void DeepSpacePanel::OnFirstFrame() {
    DialogController::OnFirstFrame();
    Refresh();
    const DeepSpaceNode* first = Find(GetSlotId(doors::Views::CurrentMapId()));
    MoveTo(PlaceFor(first ? *first : *Find(ChartLayout::HOME), 1));
    m_View->RestrictWithinBounds(ScrollView::Speed::INSTANT);
    GoToWanted();
}

void DeepSpacePanel::FitAnew() {
    Refresh();
    mWhole = PlaceFor(*Find(ChartLayout::HOME), 1);
    if (mSelected) return MarkStale();
    MoveTo(mWhole);
    m_View->RestrictWithinBounds(ScrollView::Speed::INSTANT);
}

void DeepSpacePanel::OnFrame() {
    constexpr float SECONDS = 0.5f;
    DialogController::OnFrame();
    if (m_View->GetPanel()->ViewSize() != mViewSize) FitAnew();
    if (mIsStale) {
        Refresh();
        // zooms in on the selected sector again, since new sectors may have moved it
        if (mSelected && !mIsMoving) ShowPart(1);
    }
    // Updates the reason why the fleet can't go to the selected sector. No event tells when a reason, such as a
    // maintenance, has ended.
    if (mSelected && !mIsMoving && TimeManager::TimeFifthSecondPassed) UpdateColumn();
    PlaceLinks();
    if (!mIsMoving) return;
    mTime += static_cast<float>(World::Current().FrameTime());
    const float part = std::min(mTime / SECONDS, 1.f);
    ShowPart(part * part * (3 - 2 * part));
    if (part < 1) return;
    mIsMoving = false;
    mLeaving = nullptr;
    if (std::exchange(mIsGoingBack, false)) {
        mSelected = nullptr;
        ShowPart(0);
        m_View->SetEnabled(true);
    }
    Refresh();
    GoToWanted();
}

}  // namespace qd
