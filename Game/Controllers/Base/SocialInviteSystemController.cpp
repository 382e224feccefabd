#include "Game/Controllers/Base/SocialInviteSystemController.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Phone.h"
#include "QDProto/Enumerations.h"

namespace qd {

static constexpr Logger inviteLog = Log::GetLoggerForClass<SocialInviteSystemController>();

static constexpr std::string_view NO_CODE = "0000";  // shown until the server has sent the player's code

void SocialInviteSystemController::Init() {
    BaseObjectController::Init();
    Node().SetItem("code", NO_CODE);
}

void SocialInviteSystemController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    // When a friend joins, the player gets points and may be able to claim another prize. Some servers don't say so, so
    // the client asks for the prizes again.
    if (const int before = mPoints; name == "points" && value.Read(mPoints) && mPoints != before)
        if (!OnPrizesReceived.IsEmpty()) RequestPrizes();
    if (name != "redeemed" || !value.Read(mReedemed)) return;
    if (!sAsked.empty() && sAsked == Config::Inst().USER_ID) CallbackAccountSwitchComplete();
}

void SocialInviteSystemController::RequestCode() {
    if (Code() != NO_CODE) return OnCodeAnswered.Raise(true);
    if (FrameworkGatewayConnection* framework = doors::Session::FrameworkComms())
        framework->GetInviteCode(FrameworkCall::Make<&SocialInviteSystemController::CallbackSocialInviteCode>(this));
}

void SocialInviteSystemController::CallbackSocialInviteCode(const FrameworkResponse& response) {
    ReadCode(response);
    OnCodeAnswered.Raise(Code() != NO_CODE);
}

void SocialInviteSystemController::ReadCode(const FrameworkResponse& response) {
    if (!response.Successful) return inviteLog.Error("CallbackSocialInviteCode:: FrameworkResponse Success = false");
    Json answer;
    if (!ParseJson(response.Data, answer) || !answer.is_object()) return;
    const auto code = answer.find("code");
    if (code == answer.end() || code->is_null() || code->is_structured())
        return inviteLog.Remote("CRITICAL.CallbackSocialInviteCode.code", "Could not get code from json");
    Node().SetPlainText("code", ToText(ToValue(*code)));
}

static void LogShared(std::string_view event, std::string_view way, std::string_view code) {
    const Ref<ValueMap> about = New<ValueMap>();
    about->Set("type", way);
    about->Set("code", code);
    AnalyticsService::Inst().LogUI(event, about);
}

static std::string InviteText(const Context& node) { return node.Process("[/s.viral_invite_code_message]"); }

bool SocialInviteSystemController::ShareCode() const {
    LogShared("invite_code", "system", Code());
    return Phone::Invoke(PhoneClass::SYSTEM, "ShareText",
               {InviteText(Node()), Context::Root().Process("[/s.viral_invite_code_title]")})
        != Value(false);
}

void SocialInviteSystemController::CopyToClipboardCode() const {
    Phone::Invoke(PhoneClass::CLIPBOARD, "setClipboard", {Value(), InviteText(Node())});
    LogShared("invite_coded", "clipboard", Code());
}

void SocialInviteSystemController::RequestPrizes() const { Comms()->ListPrizes(Id()); }

void SocialInviteSystemController::ClaimSocialInvitePrize(Text prizeId) const {
    Comms()->ClaimSocialInvitePrize(Id(), prizeId);
}

const LineTable<SocialInviteSystemController> SocialInviteSystemController::EVENTS(
    {
        // all values of the prizes were sent
        {decltype(EVENTS)::On<&SocialInviteSystemController::ResponseOnPrizes>("fsp")},
    },
    2);

bool SocialInviteSystemController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void SocialInviteSystemController::ResponseOnPrizes() {
    OnPrizesReceived.Raise();
    // ends the waiting for an answer, in case the player has claimed a prize
    doors::RootView::OnOrderAnswered.Raise();
}

void SocialInviteSystemController::OpenSocialDialog() {
    const bool isAllowed = doors::RootView::FeatureState(GameFeatureController::FLAG_SOCIAL_INVITES) != 0
        && mReedemed == 0 && doors::Accounts::PrimaryLoginType() != proto::AuthPlatform::guest
        && doors::RootView::TutorialState() == TutorialStateType::Inactive;
    if (!isAllowed) return;
    sAsked = Config::Inst().USER_ID;
    OpenDialog<SocialCodeInitData>();
}

void SocialInviteSystemController::AskUnlessAnswered() {
    if (!sAsked.empty()) OpenSocialDialog();
}

void SocialInviteSystemController::CallbackAccountSwitchComplete() {
    sAsked = Config::Inst().USER_ID;
    if (mReedemed == UNKNOWN) return;
    doors::DialogScheduler::Schedule({.Id = "friendsCode",
        .What = ScheduledDialog::Kind::QUESTION,
        .Open = Call::Make<&SocialInviteSystemController::AskUnlessAnswered>(this)});
}

}  // namespace qd
