// What the buttons in the menus of objects on maps do. Most give an order to the selected fleet.
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Player/BasePlayerInfoController.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/MetaSpawnerController.h"
#include "Game/Controllers/Meta/MiningOutpostController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static int ShownMapId() {
    const IShownMap* shown = doors::Maps::Shown();
    return shown ? shown->ShownController().MapId() : 0;
}

static std::string WhyNoOrder(int mapId) { return FleetTravel::WhyNotTo(SelectedFleet(), mapId); }

static std::string WhyNoOrder() { return WhyNoOrder(ShownMapId()); }

static std::string WhyNoJumpHere() {
    return FleetTravel::WhyNotTo(SelectedFleet(), ShownMapId(), FleetTravel::By::JUMP);
}

static void Give(ProxyFleet& fleet, const FleetOrder& order, Vector2 to, std::string_view voice) {
    if (!order.GiveTo(fleet)) return;
    if (!voice.empty()) fleet.Say(voice);
    if (IShownMap* shown = doors::Maps::Shown()) shown->ShowOrder(fleet, to);
}

static void Give(const FleetOrder& order, Vector2 to, std::string_view voice = {}) {
    if (const Ref<ProxyFleet> fleet = SelectedFleet()) Give(*fleet, order, to, voice);
}

// ---- Attacks ----

// How many seconds the player must wait before `fleet` can attack the target. After a battle, a player's fleets and
// bases are protected from other players for a while. Protected fleets can attack bases, but no fleets of other
// players.
static float SecondsProtected(const ProxyFleet& fleet, const MetaObjectController& target) {
    if (!target.IsOwnedByEnemyPlayer() || target.IsOwnerNotAPlayer()) return 0;
    const bool isFleet = dynamic_cast<const MetaFleetController*>(&target);
    const Ref<MetaFleetController> own = isFleet ? fleet.MetaFleet() : nullptr;
    return std::max(target.PvpBlockingTimeLeft(), own ? own->PvpBlockingTimeLeft() : 0);
}

static void AcceptAttack(ProxyFleet& fleet, MetaObjectController& target) {
    const std::string own = target.Node().GetValueOrElse("fleetTemplate.attackSound", "");
    AudioEngine::PlayBank(own.empty() ? "uiselectattack" : std::string_view(own));
    Give(fleet, FleetOrder::Attack(target.Id(), "f"), target.Pos(), "vofleetattack");
}

static bool IsPvpAllowed(int mapId) {
    const int slot = MetaUtils::GetSectorSlot(mapId) - 1;
    return !MetaUtils::IsSectorMap(mapId)
        || Context::Root().GetValueOrElse("nonResidentialSectorThemes." + ToText(slot) + ".allowPvP", 1) > 0;
}

// Whether the player would lose their protection by this attack. While it lasts, nobody can attack their base.
static bool LosesProtection(const MetaObjectController& target) {
    const auto* player = FindInBase<BasePlayerInfoController>();
    return player && player->ProtectionActive() && target.IsWarship() && !target.IsAIFleet()
        && doors::RootView::FeatureState(GameFeatureController::FLAG_ATTACK_PROTECTION_WARNING) != 0;
}

static bool IsOnOurSide(const MetaObjectController& target) {
    const Stance stance = StanceOf(target);
    return stance == Stance::ALLIED || stance == Stance::FRIENDLY;
}

// The name of the message that says why the attack is forbidden. Empty if it is allowed. The messages are in the data
// tree, below "dialog.messagebox".
static std::string_view WhatForbids(const ProxyFleet& fleet, const MetaObjectController& target) {
    const auto* other = dynamic_cast<const MetaFleetController*>(&target);
    if (other && other->IsEscortTarget() && !target.Controller()->Fleets().FleetHasIdleEscorts(*other)) return "fedt";
    if (!IsPvpAllowed(target.MapId()) && !target.IsAIFleet() && !(other && other->IsThief())) return "nopvp";
    return target.IsWarship() && !other && !target.IsAIFleet() && fleet.HasDreadnought() ? "dcapb" : "";
}

static std::string WhyNoAttack(const MetaObjectController& target) {
    if (const std::string why = WhyNoOrder(target.MapId()); !why.empty()) return why;
    const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
    if (events && events->IsSectorIDLocked(target.MapId())) return "[/s.map_sector_no_attacks]";
    const Ref<ProxyFleet> fleet = SelectedFleet();
    if (fleet->IsOnItsWayTo(target)) return "[/s.map_on_its_way]";
    const std::string_view level = AttackRules::LevelDiffContextState(fleet->Level(), target, fleet->HasDreadnought());
    if (level == "toohigh") return "[/s.map_too_strong]";
    if (level == "toolow") return "[/s.map_too_weak]";
    switch (AttackRules::FindAttackBan(*fleet, target)) {
        case AttackRules::AttackBan::FLAGSHIP_AND_ALLY: return "[/s.map_spares_ally]";
        case AttackRules::AttackBan::ESCORT: return "[/s.map_spares_escort]";
        default: break;
    }
    const auto* outpost = dynamic_cast<const MiningOutpostController*>(&target);
    if (outpost && outpost->IsLost()) return "[/s.map_outpost_lost]";
    if (const std::string_view message = WhatForbids(*fleet, target); !message.empty())
        return fmt::format("[/dialog.messagebox.{}.message]", message);
    const float wait = SecondsProtected(*fleet, target);
    if (wait <= 0) return "";
    // this function is called regularly while the menu is open, so the seconds in the text count down
    Context::Root().SetItem("meta.contextMenu.leftAlone", std::ceil(wait));
    return "[/s.map_left_alone]";
}

// The name of the message that asks the player before the attack, or empty if there is nothing to ask. There may be two
// such messages. `answered` is the one that the player has already confirmed.
static std::string_view WarningBefore(
    const ProxyFleet& fleet, const MetaObjectController& target, std::string_view answered = {}) {
    // the player is warned if the target's level is higher than the fleet's by more than this
    constexpr int FAR_ABOVE = 5;
    constexpr std::string_view ALLY = "attackAlly", PROTECTION = "attackProtectionWarning";
    if (answered.empty() && IsOnOurSide(target)) return ALLY;
    if ((answered.empty() || answered == ALLY) && LosesProtection(target)) return PROTECTION;
    if (!answered.empty()) return {};
    const auto* other = dynamic_cast<const MetaFleetController*>(&target);
    bool isTold = false;
    if (other && other->IsCoopFleet())
        return ClientSettingsManager::Inst().TryGetSessionValue("atkc_popup", isTold) ? "" : "atkc";
    const bool isStrong = (target.IsOwnedByNobody() || !target.IsWarship())
        && target.Level.Get() > int64_t{fleet.Level()} + FAR_ABOVE;
    return isStrong && ClientSettingsManager::Inst().GetSettingOrElse("meta.showhighleveltargetwarn", true) ? "atkv"
                                                                                                            : "";
}

static void AskAndAttack(ProxyFleet& fleet, MetaObjectController& target, std::string_view doubt);

// `fleet` is the fleet for which the player was asked. By now they may have selected another one.
static void OnAttackPopupResponse(
    std::string_view button, ProxyFleet& fleet, MetaObjectController& target, const std::string& answered) {
    if (button != "yes" || fleet.IsDisposed()) return;
    const auto* other = dynamic_cast<const MetaFleetController*>(&target);
    const bool isBeaten = other && other->Health() <= 0;  // another player has beaten this fleet and gets its cargo
    if (!target.IsDisposed() && !isBeaten) return AskAndAttack(fleet, target, WarningBefore(fleet, target, answered));
    doors::Popups::Add({.Tag = "away"});
}

static void AskAndAttack(ProxyFleet& fleet, MetaObjectController& target, std::string_view doubt) {
    if (doubt.empty()) return AcceptAttack(fleet, target);
    const std::string message(doubt);
    doors::Popups::Add(
        {.Tag = message, .Callback = PopupCall::Make<&OnAttackPopupResponse>(nullptr, &fleet, &target, message)});
}

static void Attack(MetaObjectController& target) {
    if (const Ref<ProxyFleet> fleet = SelectedFleet()) AskAndAttack(*fleet, target, WarningBefore(*fleet, target));
}

// ---- Other orders ----

// For the server, collecting cargo, entering a map and docking are kinds of attacks. A letter in the order says which
// one is meant.
static void Collect(MetaObjectController& wreck) {
    Give(FleetOrder::Attack(wreck.Id(), "s"), wreck.Pos(), "vofleetcargocollect");
}

static std::string WhyNotCollect(const MetaObjectController& source) {
    if (const std::string why = WhyNoOrder(source.MapId()); !why.empty()) return why;
    // If the capacity is 0, the server hasn't sent how much cargo the wreck has.
    const auto* wreck = dynamic_cast<const MetaFleetController*>(&source);
    if (wreck && wreck->Capacity() > 0 && wreck->Cargo() == 0) return "[/dialog.messagebox.taken.message]";
    const Ref<MetaFleetController> there = SelectedFleet()->MetaFleet();
    return there && there->Cargo() >= there->Capacity() ? "[/s.map_hold_full]" : "";
}

static void Enter(MetaObjectController& gate) {
    const bool isPlanet = dynamic_cast<const SectorPlanetController*>(&gate);
    Give(FleetOrder::Attack(gate.Id(), "p"), gate.Pos(), isPlanet ? "vofleetplanetenter" : "vofleetwarp");
}

static void Dock(MetaObjectController& market) { Give(FleetOrder::Attack(market.Id(), "m"), market.Pos()); }

// Sends the selected fleet to guard a base or an outpost. A fleet with a dreadnought can guard only outposts.
static void Guard(MetaObjectController& target) {
    const Ref<ProxyFleet> fleet = SelectedFleet();
    if (fleet && fleet->HasDreadnought() && dynamic_cast<const PlanetBaseController*>(&target))
        return (void)doors::Popups::Add({.Tag = "dcgpb"});
    Give(FleetOrder::Guard(target.Id()), target.Pos(), "vofleetguardbase");
}

static void MoveTo(MetaObjectController& target) {
    Give(FleetOrder::Move(target.Pos(), target.MapId()), target.Pos(), "vofleetmove");
}

static void MoveToPlace(Vector2 place) { Give(FleetOrder::Move(place, ShownMapId()), place, "vofleetmove"); }

static void WarpToPlace(Vector2 place) { Give(FleetOrder::Warp(place, ShownMapId()), place, "vofleetwarp"); }

// Whether the selected fleet is on another map. Then it must warp to reach this map.
static bool IsFleetOnOtherMap() {
    const Ref<ProxyFleet> fleet = SelectedFleet();
    return fleet && fleet->MetaFleet() && fleet->MapID() != ShownMapId();
}

static bool NeedsNoWarp() { return !IsFleetOnOtherMap(); }

static std::string WhyNoWarp() { return FleetTravel::WhyNotTo(SelectedFleet(), ShownMapId(), FleetTravel::By::WARP); }

// The jump drive that some flagships have. Null if the fleet has none.
static const Context* JumpDriveOf(const ProxyFleet* fleet) {
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    return there ? there->HasAbility("jumpBoost") : nullptr;
}

static bool CanJump() { return JumpDriveOf(SelectedFleet()) && MetaUtils::IsSectorMap(ShownMapId()); }

static std::string WhyNoJump(Vector2 place) {
    const Ref<ProxyFleet> fleet = SelectedFleet();
    const Context* drive = JumpDriveOf(fleet.Get());
    if (!drive) return "[/s.map_fleet_busy]";
    const Ref<MetaFleetController> there = fleet->MetaFleet();
    if (fleet->Node().GetValueOrElse("jumpcooldown.rem", 0.f) > 0) return "[/s.map_jump_cooldown]";
    if (!there->IsActiveForJump()) {
        const std::string why = FleetTravel::WhyNot(fleet.Get());
        return why.empty() ? "[/s.map_fleet_busy]" : why;
    }
    if (there->MapId() != ShownMapId()) {
        const int range = there->GetFlagship().JumpSectorRange;
        if (range < 1) return "[/s.map_jump_here_only]";
        const std::string why = WhyNoWarp();  // also sets "warpPathLen", which the next line reads
        const bool isTooFar = range < Context::Root().GetValueOrElse("nonResidentialSectorThemes.warpPathLen", 0);
        return why.empty() && isTooFar ? "[/s.map_jump_too_far]" : why;
    }
    const float far = there->Controller()->Geometry().Distance(there->Pos(), place);
    return far > drive->GetValueOrElse("jumpBoost_minJumpRange", 0.f) ? WhyNoJumpHere() : "[/s.map_jump_too_near]";
}

// The reason why the player can't watch a battle. It may not have begun yet.
static std::string WhyNotWatch(const MetaObjectController& target) {
    const Ref<MetaObjectController> own = target.Controller()->Battles().GetFirstPlayerBattleObject(&target);
    return target.IsInBattle() && (own ? *own : target).BattleServerID().empty() ? "[/s.map_battle_begins]" : "";
}

static void Watch(MetaObjectController& target) {
    const bool isHome = target.IsOwnedByLocalPlayer() && dynamic_cast<const PlanetBaseController*>(&target);
    if (isHome && !target.IsInBattle()) return doors::Views::GoHome();
    const Ref<MetaObjectController> own = target.Controller()->Battles().GetFirstPlayerBattleObject(&target);
    const MetaObjectController& joined = own ? *own : target;
    CombatInitParams battle = MapNavigation::BattleAt(target);
    battle.BattleId = joined.BattleServerID();
    battle.IsSpectator = !own;
    if (const Ref<ProxyFleet> fleet = own ? OwnFleetOnMap(own->Id()) : nullptr)
        (void)FromText(fleet->Id(), battle.FleetId);  // the battle's display shows the name of this fleet
    doors::Views::RequestCombatView(battle);
}

template <void (*DO)(MetaObjectController&)> static constexpr MenuAction<MetaObjectController> Order(
    ContextButton button) {
    return {button, DO, [](const MetaObjectController& target) { return WhyNoOrder(target.MapId()); }};
}

static void ShowPlayer(MetaObjectController& target) {
    OpenDialog<PlayerInfoInitData>(target.Node().GetValueOrElse("playerId", ""));
}

static const MenuAction<MetaObjectController> MAP_MENU[] = {
    {ContextButton::Player_Info, &ShowPlayer},
    {ContextButton::Attack, &Attack, &WhyNoAttack},
    Order<&MoveTo>(ContextButton::Move),
    Order<&Enter>(ContextButton::Enter),
    {ContextButton::Collect, &Collect, &WhyNotCollect},
    {ContextButton::Steal_Cargo, &Collect, &WhyNotCollect},
    Order<&Dock>(ContextButton::Dock),
    Order<&Guard>(ContextButton::Guard),
    {ContextButton::View, &Watch, &WhyNotWatch},
    {ContextButton::Join, &Watch, &WhyNotWatch},
    {ContextButton::Add_Bookmark, [](MetaObjectController& target) { MapBookmarks::Add(target); }},
    {ContextButton::Add_Bookmark2, [](MetaObjectController& target) { MapBookmarks::Add(target); }},
    {ContextButton::Dispose_Bookmark,
        [](MetaObjectController& target) {
            if (const Ref<BookmarkController> kept = MapBookmarks::BookmarkOf(target)) kept->Delete();
        }},
};
static const MenuActions<MetaObjectController> ON_MAPS(MAP_MENU, MenuActionList::Priority::LAST);

static std::string WhyNotHome(const PlanetBaseController&) {
    const Ref<ProxyFleet> fleet = SelectedFleet();
    return fleet ? std::string(FleetActions::WhyNotRecall(*fleet)) : FleetTravel::WhyNoneIsSelected();
}

static const MenuAction<PlanetBaseController> BASE_MENU[] = {
    {ContextButton::Recall,
        [](PlanetBaseController&) {
            if (const Ref<ProxyFleet> fleet = SelectedFleet()) (void)FleetActions::Press(*fleet, ContextButton::Recall);
        },
        &WhyNotHome},
};
static const MenuActions<PlanetBaseController> BASES(BASE_MENU);

static void Dig(PlanetAsteroidController& field) {
    Give(FleetOrder::Move(field.Pos(), field.MapId()), field.Pos(), "vofleetmove");
}

static std::string WhyNotDig(const PlanetAsteroidController& field) {
    if (const std::string why = WhyNotCollect(field); !why.empty()) return why;
    const Ref<ProxyFleet> fleet = SelectedFleet();
    if (!fleet->WasSentTo(field)) return "";
    const bool isThere = fleet->IsDigging() && !fleet->AwaitsAnswer() && !fleet->MetaFleet()->IsMoving();
    return isThere ? "[/s.map_digs_there]" : "[/s.map_on_its_way]";
}

static const MenuAction<PlanetAsteroidController> FIELD_MENU[] = {
    {ContextButton::Move, &Dig, &WhyNotDig},
};
static const MenuActions<PlanetAsteroidController> FIELDS(FIELD_MENU);

// The reason why the selected fleet can't enter a map.
static std::string WhyNotInto(int mapId) {
    const Ref<ProxyFleet> fleet = SelectedFleet();
    const bool isThere = fleet->IsOut() ? fleet->MetaFleet() && fleet->MapID() == mapId
                                        : mapId == doors::Maps::HomePlanet();
    return isThere ? "[/s.map_is_there]" : "";
}

static std::string WhyNotEnter(const SectorWarpGateController& gate) {
    // the fleet may be on another map, and must first get to the gate
    if (const std::string why = WhyNoOrder(gate.MapId()); !why.empty()) return why;
    const std::string why = WhyNoOrder(gate.DestId());
    return why.empty() ? WhyNotInto(gate.DestId()) : why;
}

static const MenuAction<SectorWarpGateController> GATE_MENU[] = {
    {ContextButton::Enter, [](SectorWarpGateController& gate) { Enter(gate); }, &WhyNotEnter},
    {ContextButton::View_Sector,
        [](SectorWarpGateController& gate) {
            doors::Maps::ShowGate(gate.IsLocked() ? gate.StaticDestId() : gate.DestId(), gate.MapId());
        }},
};
static const MenuActions<SectorWarpGateController> GATES(GATE_MENU);

static std::string WhyNotEnter(const SectorPlanetController& planet) {
    const std::string why = WhyNoOrder(planet.MapId());
    return why.empty() ? WhyNotInto(planet.PlanetId()) : why;
}

static const MenuAction<SectorPlanetController> PLANET_MENU[] = {
    {ContextButton::Enter, [](SectorPlanetController& planet) { Enter(planet); }, &WhyNotEnter},
    {ContextButton::View_Planet,
        [](SectorPlanetController& planet) { doors::Views::RequestMetaView(planet.PlanetId(), nullptr); }},
};
static const MenuActions<SectorPlanetController> PLANETS(PLANET_MENU);

// ---- Markets ----

static void Undock(MetaFleetController* fleet) {
    const Ref<ProxyFleet> own = fleet ? OwnFleetOnMap(fleet->Id()) : nullptr;
    // The id of a fleet on a map contains a colon, which isn't allowed in placeholders. So this uses the fleet's object
    // in the base.
    if (own && fleet->IsDockedToBlackMarket())
        PendingOrder::Send(
            "[/" + own->FullContextStr() + ".blackMarketDock]", [&] { fleet->RequestLeaveBlackMarket(); });
}

static const MenuAction<MetaMarketController> MARKET_MENU[] = {
    {ContextButton::Undock, [](MetaMarketController& market) { Undock(FleetDockedAt(market)); }},
    {ContextButton::View, [](MetaMarketController&) { OpenDialog<ItemMarketInitData>(); }}};
static const MenuActions<MetaMarketController> MARKETS(MARKET_MENU);
static const MenuAction<ProxyFleet> DOCKED_MENU[] = {
    {ContextButton::Undock, [](ProxyFleet& fleet) { Undock(fleet.MetaFleet()); }}};
static const MenuActions<ProxyFleet> DOCKED_FLEETS(DOCKED_MENU, MenuActionList::Priority::FIRST);

// ---- Outposts. An alliance gets a message if an outpost that it watches is attacked ----

static std::string LocalAllianceId() {
    return Context::Root().GetValueOrElse("instances.base.BaseAlliance.allianceId", AllianceInfo::NONE);
}

static void Monitor(MiningOutpostController& outpost) {
    const bool isWatched = outpost.Node().GetValueOrElse("monitoring", 0) != 0;
    outpost.Comms()->RequestTargetMonitoring(
        outpost.MapId(), outpost.Id(), !isWatched, isWatched ? "" : LocalAllianceId());
    outpost.Node().SetItem("monitoring", isWatched ? 0 : 1);
    outpost.TriggerContextMenuStateChange();
}

static const MenuAction<MiningOutpostController> OUTPOST_MENU[] = {
    {ContextButton::Monitor, &Monitor,
        [](const MiningOutpostController&) {
            return std::string(LocalAllianceId() == AllianceInfo::NONE ? "[/s.map_no_alliance]" : "");
        }},
};
static const MenuActions<MiningOutpostController> OUTPOSTS(OUTPOST_MENU);

// ---- Fleets ----

// A button in the menu of a fleet on a map. For the player's own fleets it does the same as in the menu of the fleet's
// tab. For other fleets, only the button "Escort" does anything.
template <ContextButton BUTTON> static constexpr MenuAction<MetaFleetController> OfOwn() {
    return {BUTTON,
        [](MetaFleetController& fleet) {
            if (const Ref<ProxyFleet> own = OwnFleetOnMap(fleet.Id())) MenuActionList::Run(*own, BUTTON);
            else if (BUTTON == ContextButton::Escort) FleetActions::EscortWithSelected(&fleet);
        },
        [](const MetaFleetController& fleet) {
            const Ref<ProxyFleet> own = OwnFleetOnMap(fleet.Id());
            const std::string why = own ? MenuActionList::WhyNot(*own, BUTTON) : "";
            // only "Escort" is an order to the selected fleet, which can't escort itself
            const bool isBySelected = BUTTON == ContextButton::Escort && (!own || own.Get() != SelectedFleet());
            return why.empty() && isBySelected ? WhyNoOrder(fleet.MapId()) : why;
        }};
}

static void ShowPossibleLoot(MetaFleetController& fleet) {
    std::vector<std::string> tables;
    for (const char* key : {"fleetTemplate.loot", "fleetTemplate.generalLoot"})
        if (std::string table = fleet.Node().GetValueOrElse(key, ""); !table.empty())
            tables.push_back(std::move(table));
    if (!tables.empty()) UIManager::Inst().QueueDialog(New<PossibleLootInitData>(std::move(tables)));
}

// Tags this kind of fleet, so that a button of the head-up display leads to such fleets.
static void Tag(MetaFleetController& fleet) {
    const auto where = MetaUtils::IsSectorMap(fleet.MapId()) ? BookmarkTagController::Where::SECTOR
                                                             : BookmarkTagController::Where::PLANET;
    BookmarkTagController::SetAsTarget(
        fleet.FleetTemplate(), fleet.FleetTags(), where, BookmarkTagController::IfMissing::ADD);
}

static void Untag(MetaFleetController&) {
    if (const Ref<BookmarkTagController> tag = BookmarkTagController::Target()) tag->Delete();
}

static void OnShareCargoResponse(std::string_view button, MetaFleetController& wreck) {
    if (button != "ok") return;
    if (!wreck.IsDisposed()) return wreck.RequestShareCargo();
    doors::Popups::Add({.Tag = "away"});
}

// Asks the player before the cargo is shared, since this can't be undone.
static void AskAndShare(MetaFleetController& wreck) {
    doors::Popups::Add({.Tag = "sharecargo",
        .Title = "[/s.context_menu_share_title]",
        .Message = "[/s.context_menu_share_loss]",
        .Buttons = {{"[/s.context_menu_share]", "ok", ButtonType::Red},
            {.Label = "[/s.common_cancel]", .Id = "cancel", .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&OnShareCargoResponse>(nullptr, &wreck)});
}

static const MenuAction<MetaFleetController> OWN_MENU[] = {
    OfOwn<ContextButton::Escort>(),
    OfOwn<ContextButton::Disband_Escort>(),
    OfOwn<ContextButton::Leave_Planet>(),
    OfOwn<ContextButton::Recall>(),
    OfOwn<ContextButton::Recall_Wait_Repair>(),
    OfOwn<ContextButton::Undock>(),
    {ContextButton::Share_Cargo, &AskAndShare},
    {ContextButton::Tag, &Tag},
    {ContextButton::Dispose_Bookmark, &Untag},
    {ContextButton::View_Blueprints, &ShowPossibleLoot},
};
static const MenuActions<MetaFleetController> OWN_FLEETS(OWN_MENU);

// ---- Places and bookmarks ----

// The reason why the selected fleet can't fly to a bookmark. Bookmarks can be beyond the border of a map, where fleets
// can't go.
static std::string WhyNotToBookmark(const BookmarkController& kept) {
    const Ref<MetaController> map = doors::Maps::Find(kept.MapId());
    return map && !map->Geometry().Contains(MapBookmarks::PlaceOf(kept)) ? "[/s.map_beyond_sector]"
                                                                         : WhyNoOrder(kept.MapId());
}

static const MenuAction<BookmarkController> KEPT_MENU[] = {
    {ContextButton::Move,
        [](BookmarkController& kept) {
            Give(FleetOrder::Move(MapBookmarks::PlaceOf(kept), kept.MapId()), MapBookmarks::PlaceOf(kept),
                "vofleetmove");
        },
        &WhyNotToBookmark},
};
static const MenuActions<BookmarkController> KEPT_PLACES(KEPT_MENU);

static const EmptySpaceAction PLACE_MENU[] = {
    {ContextButton::Move, &MoveToPlace, [](Vector2) { return WhyNoOrder(); }, &NeedsNoWarp},
    {ContextButton::Warp, &WarpToPlace, [](Vector2) { return WhyNoWarp(); }, &IsFleetOnOtherMap},
    {ContextButton::Jump, &WarpToPlace, &WhyNoJump, &CanJump},
    {ContextButton::Add_Bookmark, &MapBookmarks::AddPlace},
    {ContextButton::Add_Bookmark2, &MapBookmarks::AddPlace},
    {ContextButton::View_Sector, [](Vector2) { doors::Maps::ShowPlanet(ShownMapId()); }},
};
static const EmptySpaceActions PLACES(PLACE_MENU);

}  // namespace qd
