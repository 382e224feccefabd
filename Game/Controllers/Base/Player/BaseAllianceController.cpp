#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

const PropertyTable<BaseAllianceController> BaseAllianceController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BaseAllianceController::ResponseOnAlliance>("allianceId")},
    {decltype(PROPERTIES)::On<&BaseAllianceController::CountToLeave>("joinTime")},
};

void BaseAllianceController::Init() {
    BaseObjectController::Init();
    Write({{"busy", 0}, {"isLocked", 0}, {"allianceId", INVALID_ALLIANCE_ID}, {"current", ">/instances.alliance"}});
    mLeaveTimer.Stop();
    // the definitions say how long new members must stay, and may be loaded later than this object
    doors::RootView::OnFullBaseDataLoaded.Add<&BaseAllianceController::CountToLeave>(this);
    doors::RootView::OnBaseChanged.Add<&BaseAllianceController::FollowEvents>(this);
}

void BaseAllianceController::FollowEvents() const {
    // some servers leave "lockAlliance" at 1 after the event's end
    const auto locks = [](const TimedEncounter& event) {
        return !event.EventCompleted() && event.Node().GetValueOrElse("lockAlliance", 0) == 1;
    };
    const auto wantsMembers = [](const AllianceWarController& war) {
        return war.EventAnnounced() && !war.EventStarted() && war.Node().GetValueOrElse("targetSector", 0) > 0;
    };
    const bool isMember = Node().GetValueOrElse("allianceId", INVALID_ALLIANCE_ID) != INVALID_ALLIANCE_ID;
    const bool isMissing = !isMember && FindInBase<AllianceWarController>(wantsMembers);
    Node().SetItem("isLocked", FindInBase<TimedEncounter>(locks) ? 1 : 0);
    Context::Root().SetItem("hud.requiresAlliance", isMissing ? 1 : 0);
}

void BaseAllianceController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    PROPERTIES.Dispatch(*this, name, value);
}

void BaseAllianceController::Dispose() {
    mChange->Dispose();
    BaseObjectController::Dispose();
}

bool BaseAllianceController::BeginChange() {
    if (!mChange->Begin(Id(), Call::Make<&BaseAllianceController::ResponseOnChangeEnded>(this))) return false;
    Node().SetItem("busy", 1);
    return true;
}

void BaseAllianceController::ResponseOnChangeEnded() {
    Write({{"busy", 0}, {"asks", ""}});
    if (const Ref<BaseController> base = doors::RootView::Base()) base->NoteChange();
    OnChangeEnded.Raise();
}

void BaseAllianceController::ResponseOnAlliance(Text allianceId) {
    EndChange();
    OnAllianceSet.Raise(allianceId);
}

void BaseAllianceController::CountToLeave() {
    const std::string least = Context::Root().GetValueOrElse("objects.BaseAlliance.joinDurationMin", "");
    int64_t joined = 0;
    int seconds = 0;
    mLeaveTimer.Stop();
    if (!FromText(least, seconds) || !FromText(Node().GetValueOrElse("joinTime", ""), joined) || joined == 0) return;
    const int64_t left = joined / 1000 + seconds - OSTime::GetUTCTime();
    if (left > 0) mLeaveTimer.Start(static_cast<double>(left), 0, nullptr);
}

// ---- Refused orders ----

static void Tell(std::string_view tag, std::string_view message) {
    doors::Popups::ShowOutcome(
        {.Tag = std::string(tag), .Title = "[/s.dialog_atkv_title]", .Message = std::string(message), .IsError = true});
}

const LineTable<BaseAllianceController> BaseAllianceController::EVENTS(
    {
        // whether the alliance has its new name; 0: another one has it
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnRenamed>("an")},
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnRenamingRefused>("anpf")},
        // the alliance was asked whether the player may join
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnRequestSent>("jr")},
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnJoiningFailed>("jf")},
        // nobody can join an alliance during a war
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnJoiningLocked>("fja")},
        // nobody can leave an alliance during a war
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnLeavingLocked>("fla")},
        // nobody can found an alliance during a war
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnFoundingLocked>("fca")},
        // no member can be expelled during a war
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnExpulsionLocked>("fka")},
        {decltype(EVENTS)::On<&BaseAllianceController::ResponseOnFoundingFailed>("crf")},
    },
    2);

bool BaseAllianceController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void BaseAllianceController::ResponseOnRenamed(LineSubject, std::optional<Text> isDone) {
    EndChange();
    if (isDone != "0") return OnNameEdited.Raise();
    Tell("ALLI_NAME_CHANGE_FAILED", "[/s.alliance_name_unavailable]");
    OnFailedEditName.Raise();
}

void BaseAllianceController::Refuse(Text tag, Text message) {
    EndChange();
    OnRefused.Raise();
    if (!message.empty()) Tell(tag, message);
}

// ---- Invitations ----

const LineTable<BaseAllianceInviteController> BaseAllianceInviteController::EVENTS(
    {
        {decltype(EVENTS)::On<&BaseAllianceInviteController::Dispose>("d")},
        {decltype(EVENTS)::On<&BaseAllianceInviteController::ResponseOnNewInvitation>("iv")},
    },
    2);

const LineTable<BaseAllianceInviteRequestController> BaseAllianceInviteRequestController::EVENTS(
    {
        {decltype(EVENTS)::On<&BaseAllianceInviteRequestController::Dispose>("d")},
    },
    2);

void BaseAllianceInviteController::Accept() { Comms()->AcceptAllianceInvite(Id()); }

void BaseAllianceInviteController::Reject() {
    if (!mRejecting->Begin(Id(), Call::Make<&BaseAllianceInviteController::ResponseOnRejected>(this))) return;
    Comms()->RejectAllianceInvite(Id());
}

void BaseAllianceInviteController::ResponseOnRejected() const {
    if (const Ref<BaseController> base = doors::RootView::Base()) base->NoteChange();
}

void BaseAllianceInviteController::Dispose() {
    mRejecting->Dispose();
    BaseObjectController::Dispose();
}

// A request with a "remainingTime" below 0 never expires.
void BaseAllianceInviteRequestController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    float seconds = 0;
    if (name != "remainingTime") return;
    if (!value.Read(seconds)) throw BadLine("the time of a request can't be read");
    mExpireTimer.Stop();
    mHasExpired = seconds == 0;
    auto* asking = !mHasExpired ? FindInBase<BaseAllianceController>() : nullptr;
    // If the player has asked this alliance before, the server may answer the new request by renewing the time of the
    // old one.
    if (asking && !AllianceId().empty() && asking->Node().GetValueOrElse("asks", "") == AllianceId())
        asking->EndChange();
    if (seconds > 0)
        mExpireTimer.Start(seconds, 0, Call::Make<&BaseAllianceInviteRequestController::OnTimeExpired>(this));
}

void BaseAllianceInviteRequestController::OnTimeExpired() {
    mHasExpired = true;
    if (const Ref<BaseController> base = doors::RootView::Base()) base->NoteChange();
}

}  // namespace qd
