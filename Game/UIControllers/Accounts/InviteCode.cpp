#include "Game/UIControllers/Accounts/InviteCode.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Doors/Session.h"
#include "Platform/Base/Json.h"

namespace qd {

void InviteCode::Redeem(std::string_view code, FrameworkCallback onAnswer) {
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms())
        framework->PutInviteCode(WriteJson({{"code", code}}), std::move(onAnswer));
    else onAnswer->Process(FrameworkResponse{});
}

void InviteCode::LogSubmitted(std::string_view code) {
    const auto about = New<ValueMap>();
    about->Set("code", code);
    AnalyticsService::Inst().LogUI("invite_submit", about);
}

}  // namespace qd
