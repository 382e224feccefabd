#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/Views/Base/DoInBase.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd::clicks {

static std::string ValueOf(Text type, Text key) {
    return Context::Root().GetValueOrElse("objects." + std::string(type) + "." + std::string(key), "");
}

// If the base can't be shown because it is under attack, shows a message that says so, and returns true.
static bool WarnIfBaseUnderAttack() {
    if (!doors::RootView::BaseInCombat() || doors::RootView::CurrentViewType() == ViewType::Base) return false;
    doors::Popups::Add({.Tag = "buap"});
    return true;
}

void ShowBuilding(Text buildingId, Text) { DoInBase(Call::Make<&LocateModule>(nullptr, std::string(buildingId))); }

void ShowLaboratory(Text labId, Text type) {
    const auto* lab = FindInBase<ModuleController>(labId);
    const std::string work(lab ? lab->GetCurrentStateTag() : "build");
    const bool works = lab && lab->IsPowered() && lab->Node().GetValueOrElse("health", 0.f) >= 1 && work != "build"
        && work != "concomp";
    if (!works) ShowBuilding(labId, type);
    else if (!WarnIfBaseUnderAttack()) OpenDialog<ResearchDialogInitData>(labId);
}

void ShowInWorkshop(Text, Text type) {
    if (!WarnIfBaseUnderAttack()) ItemActions::ShowHeld(OPEN_TO_TAB::DONT_CARE, type);
}

void ShowRecipes(Text recipes, Text) {
    if (!WarnIfBaseUnderAttack()) OpenDialog<CraftingInitData>(OPEN_TO_TAB::CRAFTING, recipes);
}

void ShowBlueprint(Text, Text type) {
    if (!WarnIfBaseUnderAttack()) OpenDialog<BlueprintsInitData>("objects." + std::string(type));
}

static void OpenHangar(Text fleetId, FleetManagerInitData::Wish wish, Text shipId) {
    if (WarnIfBaseUnderAttack()) return;
    OpenDialog<FleetManagerInitData>(fleetId, wish, shipId);
    AudioEngine::PlayBank("uibuttonfleet");
}

void ShowShips(Text subject, Text) {  // if `subject` is a fleet, the dialog shows it
    OpenHangar(subject, FleetManagerInitData::Wish::NONE, "");
}

static bool HasFreePlace(const BaseFleetController& fleet) {
    for (int slot = 0; slot < BaseFleetController::MAX_SHIPS; ++slot)
        if (!ShipTransfers::IsTaken(fleet, slot)) return true;
    return false;
}

// Finds a fleet with a free place for the ship. Prefers a fleet that isn't too heavy with this ship. Empty if all
// fleets are full.
static std::string FindFleetWithRoom(const BaseShipController& ship) {
    const float mass = ship.Node().GetValueOrElse("mass", 0.f);
    std::string tooHeavy;
    const Ref<FleetManager> manager = doors::RootView::Fleets();
    for (const auto& fleet : manager ? manager->ProxyFleets() : std::vector<Ref<ProxyFleet>>()) {
        const auto* own = fleet->BaseFleet();
        if (!ShipTransfers::CanChange(own) || !HasFreePlace(*own)) continue;
        if (own->CanHold(1, own->Node().GetValueOrElse("mass", 0.f) + mass)) return std::string(fleet->Id());
        if (tooHeavy.empty()) tooHeavy = fleet->Id();
    }
    return tooHeavy;
}

void ShowShip(Text shipId, Text type) {
    const auto* ship = FindInBase<BaseShipController>(shipId);
    const std::string toFill = ship && !ship->IsInFleet() && ShipTransfers::CanMove(ship) ? FindFleetWithRoom(*ship)
                                                                                          : "";
    if (!toFill.empty()) return OpenHangar(toFill, FleetManagerInitData::Wish::ADD_SHIP, shipId);
    ShowShips(ship && ship->IsInFleet() ? ToText(ship->Fleet()) : "", type);
}

void ShowTimeTokens(Text, Text type) {
    if (!WarnIfBaseUnderAttack()) ItemActions::ShowHeld(OPEN_TO_TAB::TIME_TOKENS, type);
}

void ShowCommanders(Text, Text type) { OpenDialog<FleetCommanderInitData>("", type); }

void ShowFeed(Text source, Text) { OpenDialog<FeedInitData>(source); }

void ShowGift(Text item, int count) { OpenDialog<SocialCodeAcceptedInitData>("/objects." + std::string(item), count); }

// Opens a description of the type, for an item that no longer exists.
static void Describe(Text type) {
    if (const Context* item = Context::Root().Exists("objects." + std::string(type))) ItemActions::ShowInfo(*item);
}

void OpenBox(Text boxId, Text type) {
    const Ref<MysteryBoxController> box = FindInBase<MysteryBoxController>(boxId);
    if (!box || box->IsDisposed()) return Describe(type);
    if (box->Count() == 1) return ItemActions::OpenBoxes(*box, 1, "notification");
    ItemActions::ShowBoxes(*box);
}

void ShowReport(Text battleId, Text) { OpenDialog<BattleReportInitData>(battleId); }

void GoToPlace(int mapId, int x, int y) { doors::Maps::ShowPlace(mapId, Vector2(x, y)); }

std::string NameOfPlace(int mapId, int x, int y) { return fmt::format("place {} {} {}", mapId, x, y); }

// Opens the present war, or the last one if there is none, since the player may still have to claim its prizes.
void ShowWar(Text, Text) {
    Ref<AllianceWarController> war = FindInBase<AllianceWarController>(
        Context::Root().GetValueOrElse("instances.base.CurrentWar.Id", ""));
    if (!war) war = FindInBase<AllianceWarController>();
    if (war) OpenDialog<WarInitData>(war->Id());
}

void ShowAlliance(Text tab, Text) { OpenDialog<AllianceInitData>(tab); }

void ShowFriends(Text tab, Text playerId) {
    if (tab == "playerinfo") OpenDialog<PlayerInfoInitData>(playerId);
    else PeopleInitData::Open(tab, playerId);
}

void ShowItem(Text instanceId, Text type) {
    static constexpr struct {
        Text Tag;
        void (*Show)(Text, Text);
    } CLICKS[] = {{"MysteryBox", &OpenBox}, {"TimeToken", &ShowTimeTokens}, {"Consumable", &ShowInWorkshop},
        {"PersistentWeapon", &ShowInWorkshop}, {"PersistentComponent", &ShowInWorkshop},
        {"FleetCommander", &ShowCommanders}, {"GoldMine", &ShowBuilding}, {"Module", &ShowBuilding},
        {"Academy", &ShowBuilding}, {"Blueprint", &ShowBlueprint}, {"Hull", &ShowShip}, {"HullSkin", &ShowShips}};

    const std::string tag = ValueOf(type, "tag");
    const auto* found = std::ranges::find(CLICKS, tag, [](const auto& click) { return click.Tag; });
    if (found != std::end(CLICKS)) found->Show(instanceId, type);
    else Describe(type);
}

}  // namespace qd::clicks
