#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static std::string PopupOf(const ProxyFleet& fleet) { return "FleetInCombat" + fleet.Id(); }

FleetBattles::FleetBattles() { doors::Maps::OnFleetBattle.Add<&FleetBattles::ResponseOnFleetBattle>(this); }

void FleetBattles::ResponseOnFleetBattle(ProxyFleet& fleet, bool begins) {
    if (!begins) {
        const auto notice = mNotices.extract(fleet.Id());
        HUDNotificationManager* notices = HUDNotificationManager::Current();
        if (notice && notice.mapped() && notices) notices->ForceCloseItem(*notice.mapped());
        return UIManager::Inst().CloseDialogWithTag(doors::Popups::GetErrorPopupTag(PopupOf(fleet)));
    }
    const std::string name = fleet.Node().GetValueOrElse("name", "");
    mNotices[fleet.Id()] = HUDNotificationManager::Tell({.NoteType = "Battle", .ScriptId = name, .Message = Context::Root().Process("[/s.notification_FleetInCombat_upper]"),
        .MessageTarget = name, .Priority = 11, .OnClick = Call::Make<&FleetBattles::OnNoticeClick>(this, fleet.Id()),
        .GameModes = "Base,Sector,Planet,BaseCombat,Combat,CombatReplay", .AutoDismiss = false, .AlwaysShows = true,
        .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds())});
    if (!UIManager::Inst().IsFullScreenDialogOpen()) return;            // which hides the notices
    doors::Popups::AddPriorityError({.Tag = PopupOf(fleet), .Title = "[/s.dialog_fleetbattle_title]", .Message = "[/s.dialog_fleetbattle_message]",
        .Buttons = {{.Label = "[/s.dialog_fleetbattle_join]", .Id = "ok"}, {.Label = "[/s.dialog_fleetbattle_ignore]", .Id = "cancel", .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&FleetBattles::JoinById>(this, fleet.Id())});
}
void FleetBattles::JoinById(std::string_view button, const std::string& fleetId) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<ProxyFleet> fleet = fleets && button == "ok" ? fleets->GetFleetFromBaseId(fleetId) : nullptr;
    if (fleet) Join(*fleet);
}
void FleetBattles::Join(const ProxyFleet& fleet) {
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    if (!there || there->BattleServerID().empty()) return;
    fleet.Manager()->Camera().Stop();
    doors::Views::RequestCombatView({.BattleId = there->BattleServerID(), .BattleLocClientCoords = there->ChatCoordinateString(),
        .IsBaseCombat = there->IsBaseBattle()});
}

}  // namespace qd
