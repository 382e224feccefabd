#include "Game/Controllers/Social/Alliance/AllianceObjects.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

AllianceController& AllianceObjectController::Controller() const {
    return dynamic_cast<AllianceController&>(*Ref(Scope()));
}

void AllianceObjectController::Init() { Node().SetItem("waits", 0); }

void AllianceObjectController::OnPropertySet(std::string_view name, const Value&) {
    Controller().NoteChange();
    Controller().ResponseOnChange(Id(), name);
}

// ---- The alliance itself ----

const PropertyTable<AllianceInfoController> AllianceInfoController::PROPERTIES{
    {decltype(PROPERTIES)::On<&AllianceInfoController::ShowLanguage>("language")},
    {decltype(PROPERTIES)::On<&AllianceInfoController::ResponseOnVote>("lastVote")},
};

void AllianceInfoController::WriteDefaults(Context& context) {
    AllianceInfoFull().WriteToContext(context);
    for (const char* text : {"announce", "notices", "noticesTime"}) context.SetItem(text, "");
    for (const char* number : {"officers", "numCaptains", "maxCaptains", "averageLevel", "vote"})
        context.SetItem(number, 0);
}

void AllianceInfoController::Init() {
    AllianceObjectController::Init();
    WriteDefaults(Node());
    Write({{"topPlayer", ">/static.noAllianceMember"}, {"leader", ">/static.noAllianceMember"}});
    mVoteTimer.Stop();
    mKickTimer.Stop();
}

void AllianceInfoController::OnPropertySet(Text name, const Value& value) {
    AllianceObjectController::OnPropertySet(name, value);
    PROPERTIES.Dispatch(*this, name, value);
}

void AllianceInfoController::ShowLanguage(Text code) const { WriteAllianceLanguage(Node(), code); }

static int DurationSetting(std::string_view length) {
    return Context::Root().GetValueOrElse("global.vars." + std::string(length), 0);
}

// seconds; shorter times get no countdown
constexpr int LEAST_TIME = 2;

void AllianceInfoController::ResponseOnVote(int began) {
    mVoteTimer.Stop();
    mKickTimer.Stop();
    if (began == 0) return SetVote(KICKING_LEADER_STATUS::NONE);
    const int64_t left = began + int64_t{DurationSetting("allianceVoteTime")} - OSTime::GetUTCTime();
    if (left < LEAST_TIME)
        return OnCompleteVoteCountdown(static_cast<int>(std::min<int64_t>(-left, std::numeric_limits<int>::max())));
    mVoteTimer.Start(
        static_cast<double>(left), 0, Call::Make<&AllianceInfoController::OnCompleteVoteCountdown>(this, 0));
    SetVote(KICKING_LEADER_STATUS::VOTING);
}

void AllianceInfoController::OnCompleteVoteCountdown(int secondsAgo) {
    const int left = DurationSetting("allianceVoteKickTime") - secondsAgo;
    if (left < LEAST_TIME) return OnCompleteKickCountdown();
    mKickTimer.Start(left, 0, Call::Make<&AllianceInfoController::OnCompleteKickCountdown>(this));
    SetVote(KICKING_LEADER_STATUS::KICKING);
}

void AllianceInfoController::SetVote(KICKING_LEADER_STATUS status) {
    mVote = status;
    Node().SetItem("vote", static_cast<int>(status));
    Controller().NoteChange();
}

// ---- Ranks ----

void AllianceRankController::Init() {
    AllianceObjectController::Init();
    Write({{"level", static_cast<int>(MEMBER)}, {"leader", 0}});
    WriteName();
    WritePermissionsContext();
}

// Some servers send no names for ranks. The name is then chosen by the rank's level.
void AllianceRankController::OnPropertySet(std::string_view name, const Value& value) {
    AllianceObjectController::OnPropertySet(name, value);
    if (name == "name") mHasName = !Node().GetValueOrElse("name", "").empty();
    if (!mHasName && (name == "name" || name == "level")) WriteName();
}

void AllianceRankController::WriteName() const {
    static constexpr std::string_view NAMES[] = {
        "[/s.alliance_leader]", "[/s.alliance_officer]", "[/s.alliance_plain_member]"};
    Node().SetItem("name", NAMES[std::clamp<int>(Level(), LEADER, MEMBER)]);
}

void AllianceRankController::ApplyPermissions(bool isPublic) {
    mPermissions = Node().GetValueOrElse(isPublic ? "permissions.public" : "permissions.private", 0);
    WritePermissionsContext();
}

void AllianceRankController::WritePermissionsContext() const {
    static constexpr std::pair<std::string_view, Permissions> FLAGS[] = {{"permissions.changeRank", CHANGE_RANK},
        {"permissions.invite", INVITE}, {"permissions.kick", KICK},
        {"permissions.ignoreInviteRequest", IGNORE_INVITE_REQUEST}, {"permissions.notices", CHANGE_NOTICES},
        {"permissions.stance", CHANGE_STANCE}};
    for (const auto& [name, permission] : FLAGS) Node().SetItem(name, HasPermission(permission) ? 1 : 0);
}

// ---- Relations ----

static AllianceStance KnownStanceOf(const AllianceRelationsController& relation) {
    return static_cast<AllianceStance>(std::clamp(relation.Stance(), -1, 3));
}

void AllianceRelationsController::Init() {
    AllianceObjectController::Init();
    AllianceInfoBasic().WriteToContext(Node());
    Write({{"stance", 0}, {"target", INVALID_TARGET}, {"valid", 0}});
}

void AllianceRelationsController::OnPropertySet(std::string_view name, const Value& value) {
    AllianceObjectController::OnPropertySet(name, value);
    const std::string target = Target();
    if (target == INVALID_TARGET || target.empty()) return;
    if (std::exchange(mTarget, target) != target) Controller().RequestSummary(target);
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        relations->SetRelation(target, KnownStanceOf(*this));
    Controller().ResponseOnChange(target, STANCE);
}

void AllianceRelationsController::Dispose() {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const std::string target = std::exchange(mTarget, {});
    // Some servers send the new relation before they remove the old one. Then the new one stays in effect.
    const auto isToSame = [&](const AllianceRelationsController& other) { return other.mTarget == target; };
    const auto* other = Scope() ? Controller().FindObj<AllianceRelationsController>(isToSame) : nullptr;
    if (relations && !target.empty())
        relations->SetRelation(target, other ? std::optional(KnownStanceOf(*other)) : std::nullopt);
    if (Scope() && !target.empty()) Controller().ResponseOnChange(target, STANCE);
    AllianceObjectController::Dispose();
}

// ---- Requests and help ----

void AllianceRequestController::Init() {
    AllianceObjectController::Init();
    Write({{"source", ""}, {"target", ""}, {"targetName", ""}, {"playerId", ""}, {"name", ""}});
    ShowWish();
}

// Writes why this player is in the list of requests: they have asked to join, or a member has proposed them.
void AllianceRequestController::ShowWish() const {
    const std::string source = Node().GetValueOrElse("source", ""), target = Node().GetValueOrElse("target", "");
    const bool isProposed = !source.empty() && !target.empty() && source != target;
    Node().SetItem("wish",
        Context::Root().Process(isProposed ? "[/s.notification_alliance_PlayerReferal_upper]"
                                           : "[/s.notification_alliance_PlayerInviteRequest_upper]"));
}

// Also writes "playerId" and "name", as lists of players need these.
void AllianceRequestController::OnPropertySet(std::string_view name, const Value& value) {
    AllianceObjectController::OnPropertySet(name, value);
    if (name == "target") Node().SetPlainText("playerId", value.Text());
    if (name == "source" || name == "target") ShowWish();
    if (name == "targetName") Node().SetPlainText("name", PlayerNameForDisplay(value.Text()));
}

void AlliancePlayerActivityController::OnPropertySet(std::string_view name, const Value& value) {
    AllianceObjectController::OnPropertySet(name, value);
    if (name == "activityClass") Node().SetItem("made", ">/objects." + Node().GetValueOrElse("activityClass", ""));
}

bool AlliancePlayerActivityController::IsHelpable() const { return Owner() != Config::Inst().USER_ID; }

}  // namespace qd
