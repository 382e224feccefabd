// The alliance button in the menu of another player's fleet or base on a map.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// Members without the right to invite can only suggest the player to the members who have that right.
static std::string_view InviteOrSuggestText() {
    return doors::RootView::Alliance()->Roster().UserHasPermission(AllianceRankController::INVITE)
        ? "[/s.contextbutton_invite_sent]"
        : "[/s.notification_alliance_PlayerReferal_upper]";
}

// Shows the alliance of the player who owns the fleet or base. If they have none, invites them.
static void ShowAlliance(MetaObjectController& target) {
    const std::string id = target.Node().GetValueOrElse("allianceId", "0");
    if (id != AllianceController::NO_ALLIANCE) return OpenDialog<AllianceInfoInitData>(id);
    const std::string player = target.Node().GetValueOrElse("playerId", "");
    doors::RootView::Alliance()->OnPlayerInvited(player);
    std::string name = target.PlayerName();
    HUDNotificationManager::Notify({.NoteType = "Alliance",
        .Message = Context::Root().Process(InviteOrSuggestText()),
        .MessageTarget = PlayerNameForDisplay(name)});
    std::ranges::replace(name, ' ', '_');
    doors::RootView::BaseComms()->SendAllianceCommand(AllianceMessage::AllianceClient2BaseInvite(player, name));
    // `ELSEWHERE`, since the menu with this button has closed
    (void)New<PendingOrder>(PendingOrder::From::ELSEWHERE)->BeginWithAck("");
}

static std::string WhyNotInvite(const MetaObjectController& target) {
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    const bool isFree = target.Node().GetValueOrElse("allianceId", "0") == AllianceController::NO_ALLIANCE;
    if (!isFree || !alliance) return "";
    const std::string player = target.Node().GetValueOrElse("playerId", "");
    if (alliance->HasUserInvitedPlayer(player)) return std::string(InviteOrSuggestText());
    const auto* request = alliance->FindObj<AllianceRequestController>(
        [&](const AllianceRequestController& each) { return each.Node().GetValueOrElse("target", "") == player; });
    // If somebody has suggested this player already, the button is disabled for members who can't invite. The menu
    // then shows the text of that suggestion.
    if (request && !alliance->Roster().UserHasPermission(AllianceRankController::INVITE))
        return request->Node().GetValueOrElse("wish", "");
    const int most = Context::Root().GetValueOrElse("objects.AllianceMember.max", 0);
    const bool isFull = most > 0 && Context::Root().GetValueOrElse("instances.alliance.info.members", 0) >= most;
    return isFull ? "[/s.alliance_full]" : "";
}

static const MenuAction<MetaObjectController> ALLIANCE_MENU[] = {
    {ContextButton::Alliance, &ShowAlliance, &WhyNotInvite},
};
static const MenuActions<MetaObjectController> ALLIANCES(ALLIANCE_MENU);

}  // namespace qd
