#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/RootView.h"

namespace qd::alliance_joining {

static constexpr int FLAG_MIN_ALLIANCE_LEVEL = 46;

static Ref<BaseAllianceInviteController> InviteOf(std::string_view allianceId) {
    return FindInBase<BaseAllianceInviteController>(
        [&](const auto& invite) { return invite.AllianceId() == allianceId; });
}

bool AreAlliancesOpen() {
    constexpr int BRIDGE = 3;
    const Context& root = Context::Root();
    return root.GetValueOrElse("instances.base.Outpost.type.level", 0) >= BRIDGE
        || root.GetValueOrElse("instances.base.BaseAlliance.allianceId", "0") != "0";
}

int LeastLevel() { return doors::RootView::FeatureState(FLAG_MIN_ALLIANCE_LEVEL); }

bool IsLevelEnough() {
    return Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerLevel", 0) >= LeastLevel();
}

JoinMethod FindJoinMethod(std::string_view allianceId, bool isPublic) {
    const Ref<AllianceController> own = doors::RootView::Alliance();
    const bool isPossible = own && !own->IsInAlliance() && !allianceId.empty()
        && allianceId != AllianceController::NO_ALLIANCE && IsLevelEnough();
    if (!isPossible) return JoinMethod::NONE;
    if (InviteOf(allianceId)) return JoinMethod::ACCEPT;
    if (isPublic) return JoinMethod::JOIN;
    return own->HasUserRequestedInvite(allianceId) ? JoinMethod::ASKED : JoinMethod::ASK;
}

std::string_view JoinMethodName(JoinMethod method) {
    constexpr std::string_view WORDS[] = {"", "accept", "join", "ask", "asked"};
    return WORDS[static_cast<size_t>(method)];
}

BaseAllianceController* Membership() { return FindInBase<BaseAllianceController>(); }

bool IsChanging() {
    const BaseAllianceController* own = Membership();
    return own && own->IsChanging();
}

bool IsLocked() { return Context::Root().GetValueOrElse("instances.base.BaseAlliance.isLocked", 0) == 1; }

bool BeginChange() {
    BaseAllianceController* own = Membership();
    return own && own->BeginChange();
}

void Join(std::string_view allianceId, bool isPublic) {
    const JoinMethod method = FindJoinMethod(allianceId, isPublic);
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (method == JoinMethod::NONE || method == JoinMethod::ASKED || !BeginChange()) return;
    if (method == JoinMethod::ACCEPT) InviteOf(allianceId)->Accept();
    if (method == JoinMethod::JOIN) comms->SendAllianceCommand(AllianceMessage::AllianceClient2BaseJoin(allianceId));
    if (method != JoinMethod::ASK) return;
    Membership()->Node().SetPlainText("asks", allianceId);  // the alliance's answer removes this value
    doors::RootView::Alliance()->OnRequestedInvite(allianceId);
    comms->SendAllianceCommand(AllianceMessage::AllianceClient2BaseRequestInvite(allianceId));
}

bool IsInvited(std::string_view allianceId) { return InviteOf(allianceId) != nullptr; }

void Decline(std::string_view allianceId) {
    if (const auto invite = InviteOf(allianceId)) invite->Reject();
}

bool IsDeclining(std::string_view allianceId) {
    const auto invite = InviteOf(allianceId);
    return invite && invite->IsRejecting();
}

}  // namespace qd::alliance_joining
