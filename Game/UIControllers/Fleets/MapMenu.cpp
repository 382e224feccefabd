// What the player's selected fleet does with things on maps, and what else their menus offer.
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Fleets/FleetLook.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"

namespace qd {

static Ref<ProxyFleet> Selected() {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    return fleets ? fleets->CurrentSelectedFleet() : nullptr;
}
static std::string WhyNoOrder() {
    const Ref<ProxyFleet> fleet = Selected();
    if (!fleet) return "[/s.map_no_fleet]";
    if (fleet->BaseFleet() && fleet->BaseFleet()->IsDocked()) return std::string(FleetLook::WhyNot(StatusOf(fleet->BaseFleet())));
    return fleet->IsAvailableForInteraction() ? "" : "[/s.map_fleet_busy]";
}
static void Give(const FleetOrder& order, Vector2 to, std::string_view voice = {}) {
    const Ref<ProxyFleet> fleet = Selected();
    if (!fleet || !order.GiveTo(*fleet)) return;
    if (!voice.empty()) fleet->Say(voice);
    if (IShownMap* shown = doors::Maps::Shown()) shown->ShowOrder(*fleet, to), shown->ForgetNextTapMoves();
}

// ---- Attacks ----

static void AcceptAttack(MetaObjectController& target) {
    const std::string own = target.Node().GetValueOrElse("fleetTemplate.attackSound", "");
    AudioEngine::PlayBank(own.empty() ? "uiselectattack" : std::string_view(own));
    Give(FleetOrder::Attack(target.Id(), "f"), target.Pos());
}
static bool IsPvpAllowed(int mapId) {
    const int slot = MetaUtils::GetSectorSlot(mapId) - 1;
    return !MetaUtils::IsSectorMap(mapId) || Context::Root().GetValueOrElse("nonResidentialSectorThemes." + ToText(slot) + ".allowPvP", 1) > 0;
}
// The names of messages: "dialog.messagebox.NAME". Empty: there is nothing to say.
struct Doubts { std::string_view Forbids = {}, Asks = {}; };
static Doubts DoubtsAbout(const ProxyFleet& fleet, const MetaObjectController& target) {
    constexpr int FAR_ABOVE = 5;                        // levels
    const auto* other = dynamic_cast<const MetaFleetController*>(&target);
    if (other && other->IsEscortTarget() && !target.Controller()->Fleets().FleetHasIdleEscorts(*other)) return {.Forbids = "fedt"};
    if (!IsPvpAllowed(target.MapId()) && !target.IsAIFleet() && !(other && other->IsThief())) return {.Forbids = "nopvp"};
    if (target.IsWarship() && !other && !target.IsAIFleet() && fleet.HasDreadnought()) return {.Forbids = "dcapb"};
    bool isTold = false;
    if (other && other->IsCoopFleet()) return {.Asks = ClientSettingsManager::Inst().TryGetSessionValue("atkc_popup", isTold) ? "" : "atkc"};
    const bool isStrong = (target.IsOwnedByNobody() || !target.IsWarship()) && target.Level.Get() > fleet.Level() + FAR_ABOVE;
    return {.Asks = isStrong && ClientSettingsManager::Inst().GetSettingOrElse("meta.showhighleveltargetwarn", true) ? "atkv" : ""};
}
static void OnAttackPopupResponse(std::string_view button, MetaObjectController& target) { if (button == "yes" && !target.IsDisposed()) AcceptAttack(target); }
static void Attack(MetaObjectController& target) {
    const Ref<ProxyFleet> fleet = Selected();
    if (!fleet) return;
    NOT_BUILT("the question \"attackProtectionWarning\" while the player's own protection runs");
    const Doubts doubts = DoubtsAbout(*fleet, target);
    const std::string message(doubts.Forbids.empty() ? doubts.Asks : doubts.Forbids);
    if (message.empty()) return AcceptAttack(target);
    doors::Popups::Add({.Tag = message, .Callback = doubts.Asks.empty() ? nullptr : PopupCall::Make<&OnAttackPopupResponse>(nullptr, &target),
        .ContextString = "/dialog.messagebox." + message});
}

// ---- Other orders ----

// What is done with a target depends on what it is; the server only hears how it is meant.
static void Collect(MetaObjectController& wreck) {
    const Ref<ProxyFleet> fleet = Selected();
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    if (there && there->Cargo() >= there->Capacity()) return fleet->Say("vofleetcargofull");
    Give(FleetOrder::Attack(wreck.Id(), "s"), wreck.Pos(), "vofleetcargocollect");
}
static void Enter(MetaObjectController& gate) { Give(FleetOrder::Attack(gate.Id(), "p"), gate.Pos()); }
static void Dock(MetaObjectController& market) { Give(FleetOrder::Attack(market.Id(), "m"), market.Pos()); }
static void Guard(MetaObjectController& base) { Give(FleetOrder::Guard(base.Id()), base.Pos(), "vofleetguardbase"); }
static void MoveTo(MetaObjectController& target) { Give(FleetOrder::Move(target.Pos(), target.MapId()), target.Pos(), "vofleetmove"); }
static void MoveToPlace(Vector2 place) {
    if (const IShownMap* shown = doors::Maps::Shown()) Give(FleetOrder::Move(place, shown->ShownController().MapId()), place, "vofleetmove");
}

static void Watch(MetaObjectController& target) {
    const Ref<MetaObjectController> own = target.Controller()->Battles().GetFirstPlayerBattleObject(&target);
    const MetaObjectController& joined = own ? *own : target;
    if (joined.BattleServerID().empty()) return;
    doors::Views::RequestCombatView({.BattleId = joined.BattleServerID(), .BattleLocClientCoords = target.ChatCoordinateString(), .IsSpectator = !own,
        .IsBaseCombat = target.IsBaseBattle()});
}

template <void (*DO)(MetaObjectController&)> static constexpr MenuAction<MetaObjectController> Order(ContextButton button) {
    return {button, DO, [](const MetaObjectController&) { return WhyNoOrder(); }};
}
static const MenuAction<MetaObjectController> MAP_MENU[] = {
    Order<&Attack>(ContextButton::Attack), Order<&MoveTo>(ContextButton::Move), Order<&Enter>(ContextButton::Enter), Order<&Collect>(ContextButton::Collect),
    Order<&Collect>(ContextButton::Steal_Cargo), Order<&Dock>(ContextButton::Dock), Order<&Guard>(ContextButton::Guard),
    {ContextButton::View, &Watch},
    {ContextButton::Join, &Watch},
};
static const MenuActions<MetaObjectController> ON_MAPS(MAP_MENU, MenuActionList::Asked::LAST);

static const MenuAction<SectorWarpGateController> GATE_MENU[] = {
    {ContextButton::View_Sector, [](SectorWarpGateController& gate) { doors::Views::RequestMetaView(gate.IsLocked() ? gate.StaticDestId() : gate.DestId(), nullptr); }},
};
static const MenuActions<SectorWarpGateController> GATES(GATE_MENU);

// The player's own have their usual menu out there, too.
template <ContextButton BUTTON> static constexpr MenuAction<MetaFleetController> OfOwn() {
    return {BUTTON, [](MetaFleetController& fleet) {
        const Ref<FleetManager> fleets = doors::RootView::Fleets();
        if (const Ref<ProxyFleet> own = fleets ? fleets->GetFleetFromMetaId(fleet.Id()) : nullptr) MenuActionList::Run(*own, BUTTON);
    }};
}
static const MenuAction<MetaFleetController> OWN_MENU[] = {
    OfOwn<ContextButton::Escort>(), OfOwn<ContextButton::Disband_Escort>(), OfOwn<ContextButton::Leave_Planet>(), OfOwn<ContextButton::Recall>(),
    OfOwn<ContextButton::Recall_Wait_Repair>(),
};
static const MenuActions<MetaFleetController> OWN_FLEETS(OWN_MENU);

static const PlaceAction PLACE_MENU[] = {{ContextButton::Move, &MoveToPlace, &WhyNoOrder}};         // NOT_BUILT("Warp, Jump: flagships; Add_Bookmark")
static const PlaceActions PLACES(PLACE_MENU);

}  // namespace qd
