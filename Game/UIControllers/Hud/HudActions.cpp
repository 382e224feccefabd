#include "Game/UIControllers/Hud/HudActions.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Controllers/Base/CommunityNewsFeedSettingsController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

DESCRIBE(HudButton)
DESCRIBE(HudDock)

// ---- What the buttons do ----

// Opens the base. If it is open already, scrolls to its bridge.
static void GoToBase() {
    constexpr float SCROLL_TIME = 0.15f;
    BaseView* view = BaseView::Current();
    if (!view) return doors::Views::GoHome();
    const auto* bridge = doors::RootView::Base()->GetMainBaseObject(BaseNames::TAG_OUTPOST);
    if (const Entity* shown = bridge ? view->GetEntityFromController(*bridge) : nullptr)
        view->ScrollToBaseObject(*shown, SCROLL_TIME);
}

// Opens the player's home planet or sector. If it is open already, scrolls to the player's place there.
static void GoToMap(int mapId) {
    constexpr float SCROLL_TIME = 0.5f;
    if (mapId <= 0) {
        doors::Popups::Show({.Tag = "noplace", .Title = "[/s.relocation_fail_title]", .Message = "[/s.map_no_place]"});
        return;
    }
    const IShownMap* shown = doors::Maps::Shown();
    if (!shown || doors::Views::CurrentMapId() != mapId) doors::Views::RequestMetaView(mapId, nullptr);
    else ISceneView::Current()->GetScrollCamera()->LerpTo(shown->HomePos(), SCROLL_TIME);
}

static void GoToPlanet() { GoToMap(doors::Maps::HomePlanet()); }

// Opens the player's sector. If another player's planet is open, opens the sector of that planet.
static void GoToSector() {
    const int shown = doors::Views::CurrentMapId();
    const bool isElsewhere = shown > 0 && shown != doors::Maps::HomePlanet() && !MetaUtils::IsSectorMap(shown)
        && doors::Maps::IsValidMetaMapId(MetaUtils::GetSectorMap(shown));
    isElsewhere ? doors::Maps::ShowPlanet(shown) : GoToMap(doors::Maps::HomeSector());
}

// ---- When a button is shown or highlighted ----

static bool IsBaseShown() { return doors::RootView::CurrentViewType() == ViewType::Base; }

static bool IsPlanetShown() { return doors::RootView::CurrentViewType() == ViewType::Planet; }

static bool IsSectorShown() { return doors::RootView::CurrentViewType() == ViewType::Sector; }

static bool HasWorkshop() { return MainInBase(BaseNames::TAG_WORKSHOP); }

// players may own items before they have a workshop
static bool HasInventory() { return HasWorkshop() || ItemActions::HasItems(); }

static bool HasBlueprints() {
    return FindInBase<BlueprintController>([](const BlueprintController& plan) {
        const Context* type = plan.CurrentContext() ? plan.Node().Exists("type") : nullptr;
        return type && BlueprintHelper::GetNumPieces(*type) > 0;
    });
}

// The button is needed although activities have notices, since the player can remove a notice, and some servers send
// none.
static bool HasActivities() {
    const auto* hub = MainInBase<ZezuRoduController>(BaseNames::TAG_PEAK_PLAY);
    return hub && std::ranges::any_of(hub->Activities(), [](const auto& activity) {
        return activity->IsEvent() || alliance_joining::AreAlliancesOpen();
    });
}

// some servers have no page for news
static bool HasNews() { return !CommunityNewsFeedSettingsController::UsualPage().empty(); }

static bool IsMessagingAvailable() {
    const Ref<PrivateMessagingController> messages = doors::RootView::Messages();
    return alliance_joining::AreAlliancesOpen() || (messages && !messages->AllObjects().empty())
        || Context::Root().GetValueOrElse("instances.social.friends.count", 0) > 0;
}

// Opens the page whose new messages or requests are counted on the button.
static void OpenLetters() {
    static constexpr std::pair<std::string_view, std::string_view> COUNTS[] = {
        {"dialog.messaging.unreadMessages", "messages"}, {"instances.social.friends.requests", "requests"},
        {"instances.social.friends.accepted", "friends"}};
    const auto* counted = std::ranges::find_if(
        COUNTS, [](const auto& row) { return Context::Root().GetValueOrElse(row.first, 0) > 0; });
    OpenDialog<PeopleInitData>(counted == std::end(COUNTS) ? "" : counted->second);
}

// The bookmarks are shown beside the map, and a second press closes them.
static void ShowOrHideBookmarks() {
    if (UIManager::Inst().DialogPackageWithTagExists("Bookmarks"))
        return UIManager::Inst().CloseDialogWithInitData<BookmarksInitData>();
    OpenDialog<BookmarksInitData>();
}

// A button that isn't in this table is hidden.
static constexpr HudAction ACTIONS[] = {
    // clang-format off
    {"PlayerAvatar", &OpenDialog<PlayerSettingsInitData>},
    {"CommunityFeed", [] { CommunityNewsFeedSettingsController::OpenCommunityNewsFeedDialog(); }, {}, nullptr, &HasNews},
    {"Activities", &OpenDialog<EventListInitData>, {}, nullptr, &HasActivities},
    {"Base", &GoToBase, {}, &IsBaseShown},
    {"Planet", &GoToPlanet, {}, &IsPlanetShown},
    {"Sector", &GoToSector, {}, &IsSectorShown},
    {"StarChart", &OpenDialog<StarChartInitData>},
    {"Coins", &OpenDialog<CoinStoreInitData>},
    {"Store", &OpenDialog<ConstructInitData>, BaseWork::BUILD},
    {"ShipFactory", &OpenDialog<EditNewShipInitData>, BaseWork::SHIPS},
    {"Fleets", &OpenDialog<FleetManagerInitData>, BaseWork::FLEETS},
    {"Crafting", [] { OpenDialog<CraftingInitData>(OPEN_TO_TAB::CRAFTING); }, BaseWork::CRAFTING, nullptr, &HasWorkshop},
    {"Inventory", [] { OpenDialog<CraftingInitData>(OPEN_TO_TAB::INVENTORY); }, BaseWork::INVENTORY, nullptr, &HasInventory},
    {"Blueprints", &OpenDialog<BlueprintsInitData>, {}, nullptr, &HasBlueprints},
    {"Alliance", &OpenDialog<AllianceInitData>, {}, nullptr, &alliance_joining::AreAlliancesOpen},
    {"People", &OpenLetters, {}, nullptr, &IsMessagingAvailable},
    {"Leaderboards", &OpenDialog<LeaderboardInitData>},
    {"Bookmarks", &ShowOrHideBookmarks},
    {"Missions", &OpenDialog<MissionHubInitData>},
    // clang-format on
};

// ---- Buttons ----

void HudButton::OnCreated() {
    const auto* row = std::ranges::find(ACTIONS, m_Action, &HudAction::Name);
    if (row == std::end(ACTIONS)) log.Error("There is no action for the button ", Object().Path(), ": ", m_Action);
    else if (row->OnPressed) mRow = row;
    if (!mRow) return Object().SetActive(false);
    m_Button->OnClicked.Add<&HudButton::ResponseOnClick>(this);
    SetScriptId(Object(), "hud." + std::string(m_Action));
    Refresh();
}

// The look of a button depends on many events. Checking it a few times a second costs less than listening to them all.
void HudButton::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) Refresh();
}

void HudButton::Refresh() {
    constexpr float OFF = 0.4f;  // the alpha of a button that can't be used now, but must still be readable
    const bool isPossible = !mRow->Needs || WhyNot(*mRow->Needs).empty();
    auto* element = Object().Get<InterfaceElement>();
    if (element && element->Alpha() >= mAlpha) element->SetAlpha(mAlpha = isPossible ? 1 : OFF);
    if (mRow->IsPlayerThere) m_Button->SetSelected(mRow->IsPlayerThere());
}

bool HudButton::ShowIfAvailable() {
    const bool isHidden = mIsAvailable && !Object().IsActive();
    if (!isHidden) Object().SetActive(mIsAvailable = mRow && (!mRow->IsAvailable || mRow->IsAvailable()));
    return std::exchange(mWasSeen, Object().IsActive()) != Object().IsActive();
}

void HudDock::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) Refresh();
}

void HudDock::Refresh() const {
    bool hasChanged = false;
    for (HudButton* button : Object().GetAllInSubtree<HudButton>(Inactive::INCLUDE))
        hasChanged |= button->ShowIfAvailable();
    if (auto* table = hasChanged ? Object().Get<LayoutTable>() : nullptr) table->RepositionLater();
}

}  // namespace qd
