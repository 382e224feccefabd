#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/ICustomCombatSupplier.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static void JoinFromBase(std::string_view address, std::string_view fleetId) {
    CombatInitParams joined{.BattleId = std::string(address), .ReturnToBase = true, .IsForBaseTriggeredCombat = true};
    (void)FromText(fleetId, joined.FleetId);  // the battle's display shows the name of this fleet
    doors::Views::RequestCombatView(joined);
}

static std::string PopupOf(const std::string& fleetId) { return "FleetInCombat" + fleetId; }

static std::string DialogOf(const std::string& fleetId) { return "fleet." + fleetId; }

static std::string JoinRequestId(const std::string& fleetId) { return "join." + fleetId; }

constexpr double RETRY_DELAY = 0.5;  // seconds until `Join` tries again if the battle hasn't begun yet

FleetBattles::FleetBattles() {
    sCanJoin = true;
    sIgnored.clear();
    doors::Maps::OnFleetBattle.Add<&FleetBattles::ResponseOnFleetBattle>(this);
    doors::Campaigns::JoinBattle.SetFunction<&JoinFromBase>();
}

void FleetBattles::Tell(const ProxyFleet& fleet) {
    CloseNotice(fleet.Id());
    const std::string name = fleet.Node().GetValueOrElse("name", "");
    mNotices[fleet.Id()] = HUDNotificationManager::Notify({.NoteType = "Battle",
        .ScriptId = name,
        .Message = Context::Root().Process("[/s.notification_FleetInCombat_upper]"),
        .MessageTarget = name,
        .Priority = NoticeInit::ALARM,
        .OnClick = Call::Make<&FleetBattles::OnNoticeClick>(this, fleet.Id()),
        .GameModes = "Base,Sector,Planet,BaseCombat,Combat,CombatReplay",
        .AutoDismiss = false,
        .AlwaysShows = true,
        .CanDuplicate = true});  // several fleets may have the same name, so the same text may be shown twice
}

void FleetBattles::StopTelling(const std::string& fleetId) {
    for (const std::string& id : {DialogOf(fleetId), PopupOf(fleetId), JoinRequestId(fleetId)})
        DialogScheduler::Cancel(id);
    CloseNotice(fleetId);
}

void FleetBattles::CloseNotice(const std::string& fleetId) {
    const auto notice = mNotices.extract(fleetId);
    if (notice && notice.mapped()) notice.mapped()->End();
}

// The address of the campaign's battle in which the fleet fights, or an empty text. Such battles aren't on any map.
static std::string CustomBattleOf(const ProxyFleet& fleet) {
    const std::string owner = fleet.Node().GetValueOrElse("customCombatId", "0");
    const auto* supplier = dynamic_cast<const ICustomCombatSupplier*>(FindInBase(owner));
    return supplier ? supplier->ActiveBattleAddress() : std::string();
}

// Whether the player is watching the fleet's battle, and needs no notice about it.
static bool IsSeen(const ProxyFleet& fleet) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    // returns the number of a battle, which is between "#" and "|" in the battle's address
    const auto number = [](std::string_view id) {
        id.remove_prefix(id.find('#') + 1);
        return id.substr(0, id.find('|'));
    };
    const std::string own = there && !there->BattleServerID().empty() ? there->BattleServerID() : CustomBattleOf(fleet);
    return battle && !own.empty() && number(own) == number(battle->BattleId());
}

void FleetBattles::Update(float) {
    const Ref<FleetManager> fleets = TimeManager::TimeFifthSecondPassed ? doors::RootView::Fleets() : nullptr;
    if (!fleets) return;
    for (const auto& fleet : fleets->ProxyFleets()) {
        FollowCampaign(*fleet);
        if (!fleet->FleetInCombat() && !mInCampaigns.contains(fleet->Id())) continue;
        if (IsSeen(*fleet)) StopTelling(fleet->Id());
        else if (!mNotices.contains(fleet->Id())) Tell(*fleet);
    }
}

// Tells the player when a battle of a campaign begins. It is called regularly, since there is no event for this.
void FleetBattles::FollowCampaign(ProxyFleet& fleet) {
    const bool fights = !CustomBattleOf(fleet).empty();
    if (fights == mInCampaigns.contains(fleet.Id())) return;
    if (!fights) mInCampaigns.erase(fleet.Id());
    else if (doors::Hud::IsLoadingScreenActive() || doors::Views::ChangeViewPending()) return;
    else mInCampaigns.insert(fleet.Id());
    if (!fights || !IsSeen(fleet)) ResponseOnFleetBattle(fleet, fights);
}

void FleetBattles::ResponseOnFleetBattle(ProxyFleet& fleet, bool begins) {
    sIgnored.erase(fleet.Id());
    if (!begins) {
        StopTelling(fleet.Id());
        return UIManager::Inst().CloseDialogWithTag(doors::Popups::GetErrorPopupTag(PopupOf(fleet.Id())));
    }
    Tell(fleet);
    DialogScheduler::Schedule({.Id = PopupOf(fleet.Id()),
        .What = DialogScheduler::Kind::ALARM,
        .Open = Call::Make<&FleetBattles::AskToJoin>(this, &fleet)});
}

// The name of the fleet's enemy. Empty until the map's server has sent it. In a cooperative battle other players are
// friends, not enemies.
static std::string EnemyOf(const ProxyFleet& fleet) {
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    const auto* all = there ? there->Controller()->Battles().GetBattleParticipants(there->BattleId()) : nullptr;
    if (!all) return {};
    const auto enemy = std::ranges::find_if(*all, [isShared = there->IsInCoopBattle()](const auto& other) {
        const bool isFriend = other->IsAlliedWithLocalPlayer() || (isShared && other->IsOwnedByEnemyPlayer());
        return !other->IsOwnedByLocalPlayer() && !isFriend;
    });
    return enemy == all->end() ? "" : MapBookmarks::NameOf(**enemy);
}

void FleetBattles::AskToJoin(const ProxyFleet& fleet) {
    const bool hidesNotices = UIManager::Inst().IsFullScreenDialogOpen() || doors::Chat::IsOpen();
    if (!CanJoin(fleet) || !hidesNotices) return;
    const std::string enemy = EnemyOf(fleet);
    fleet.Node().SetPlainText("enemy", enemy);
    doors::Popups::AddPriorityError({.Tag = PopupOf(fleet.Id()),
        .Title = "[/s.dialog_fleetbattle_title]",
        .Message = enemy.empty() ? "[/s.dialog_fleetbattle_message]" : "[/s.dialog_fleetbattle_against]",
        .Buttons = {{.Label = "[/s.dialog_fleetbattle_join]", .Id = "ok"},
            {.Label = "[/s.dialog_fleetbattle_ignore]", .Id = "cancel", .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&FleetBattles::JoinById>(this, fleet.Id()),
        .ContextPath = fleet.Path()});
}

void FleetBattles::JoinById(std::string_view button, const std::string& fleetId) {
    if (button.empty()) return;  // the popup was only hidden for now, and the player hasn't answered yet
    for (const std::string& id : {DialogOf(fleetId), JoinRequestId(fleetId)}) DialogScheduler::Cancel(id);
    if (button == "cancel") sIgnored.insert(fleetId);
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<ProxyFleet> fleet = fleets && button == "ok" ? fleets->GetFleetFromBaseId(fleetId) : nullptr;
    if (fleet) Join(*fleet);
}

static void JoinAttacked(const ProxyFleet& fleet) {
    if (FleetBattles::IsAnnounced(fleet)) return FleetBattles::OpenLater(fleet, RETRY_DELAY);
    if (!UIManager::Inst().FrontDialog() && !doors::Chat::IsOpen()) FleetBattles::Join(fleet);
}

void FleetBattles::OpenLater(const ProxyFleet& fleet, double after) {
    if (sIgnored.contains(fleet.Id())) return;
    DialogScheduler::Schedule({.Id = DialogOf(fleet.Id()),
        .What = DialogScheduler::Kind::ALARM,
        .Open = Call::Make<&JoinAttacked>(nullptr, &fleet),
        .After = after});
}

bool FleetBattles::CanJoin(const ProxyFleet& fleet) { return fleet.FleetInCombat() || !CustomBattleOf(fleet).empty(); }

bool FleetBattles::IsAnnounced(const ProxyFleet& fleet) {
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    return there && there->IsInBattle() && there->BattleServerID().empty() && CustomBattleOf(fleet).empty();
}

// Opens the fleet's battle. If the battle hasn't begun yet, opens it later.
void FleetBattles::Join(const ProxyFleet& fleet) {
    if (!sCanJoin) return;
    if (IsAnnounced(fleet))
        return DialogScheduler::Schedule({.Id = JoinRequestId(fleet.Id()),
            .What = DialogScheduler::Kind::ALARM,
            .Open = Call::Make<&FleetBattles::Join>(nullptr, &fleet),
            .After = RETRY_DELAY});
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    if (!there || there->BattleServerID().empty()) {
        if (const std::string address = CustomBattleOf(fleet); !address.empty()) JoinFromBase(address, fleet.Id());
        return;
    }
    fleet.Manager()->Camera().Stop();
    CombatInitParams battle = MapNavigation::BattleAt(*there);
    (void)FromText(fleet.Id(), battle.FleetId);  // the battle's display shows the name of this fleet
    doors::Views::RequestCombatView(battle);
}

}  // namespace qd
