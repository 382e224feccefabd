#include "Game/UIControllers/Accounts/InviteCode.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Platform/Base/Json.h"

namespace qd {

static void TellInvalid() {
    doors::Popups::ShowOutcome(
        {.Tag = "invitecode", .Title = "[/s.social_code_title]", .Message = "[/s.viral_social_code_error]"});
}

// If the dialog is closed before the server refuses the code, a popup says that the code is invalid.
static void OnRedeemed(
    const FrameworkResponse& response, const FrameworkCallback& onAnswer, std::string_view friendId) {
    const Ref<SocialFriendsController> friends = doors::RootView::Friends();
    if (response.Successful && friends && !friendId.empty()) friends->RequstFriendshpByIdOnly(friendId);
    if (!onAnswer->IsCallbackTargetDisposed()) onAnswer->Process(response);
    else if (!response.Successful) TellInvalid();
}

void InviteCode::Redeem(std::string_view code, FrameworkCallback onAnswer, std::string_view friendId) {
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms())
        framework->PutInviteCode(
            WriteJson({{"code", code}}), FrameworkCall::Make<&OnRedeemed>(nullptr, std::move(onAnswer), friendId));
    else onAnswer->Process(FrameworkResponse{});
}

void InviteCode::LogSubmitted(std::string_view code) {
    const auto about = New<ValueMap>();
    about->Set("code", code);
    AnalyticsService::Inst().LogUI("invite_submit", about);
}

}  // namespace qd
