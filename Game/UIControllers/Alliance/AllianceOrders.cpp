#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd::alliance_orders {

static std::string OneLine(std::string_view command) {
    std::string line(command);
    std::ranges::replace_if(line, [](char letter) { return static_cast<unsigned char>(letter) < ' '; }, ' ');
    return line;
}

static void Order(std::string_view command, std::string_view object, std::string_view property) {
    if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
        alliance->Order(OneLine(command), object, property);
}

static void TellOfRank() { doors::Popups::Add({.Tag = "adipf"}); }

static constexpr std::string_view ASKED = "dialog.allianceAsked";

static int StanceTo(std::string_view allianceId) {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const auto stance = relations ? relations->RelationTo(allianceId) : std::nullopt;
    return static_cast<int>(stance.value_or(AllianceStance::NEUTRAL));
}

// Sends the order after the player has said "yes". If the object of the order no longer exists by then, a popup says
// so.
static void SendConfirmedOrder(
    std::string_view command, std::string_view object, std::string_view property, int needed, int stance) {
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    if (!alliance || !alliance->IsInAlliance()) return;
    const bool isRelation = property == AllianceRelationsController::STANCE;
    if (!isRelation && !alliance->FindObj(object)) return doors::Popups::ShowTargetGone();
    // The relation has changed since the player was asked. For example, they wanted to end a friendship, but now there
    // is a war.
    if (isRelation && StanceTo(object) != stance)
        return (void)doors::Popups::ShowOutcome({.Tag = "relationchanged",
            .Title = "[/s.alliance_tab_diplomacy]",
            .Message = "[/s.alliance_relation_changed]",
            .ContextPath = "/" + std::string(ASKED)});
    if (!needed || alliance->Roster().UserHasPermission(static_cast<AllianceRankController::Permissions>(needed)))
        return Order(command, object, property);
    TellOfRank();
}

bool MayChange(std::string_view property) {
    const AllianceRoster& roster = doors::RootView::Alliance()->Roster();
    const AllianceMemberController* player = roster.FindUserMember();
    const bool isAllowed = property == "notices" ? roster.UserHasPermission(AllianceRankController::CHANGE_NOTICES)
                                                 : player && player->IsLeader();
    if (!isAllowed) TellOfRank();
    return isAllowed;
}

void Write(std::string_view command, std::string_view property, std::string_view text) {
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    const AllianceInfoController* info = alliance ? alliance->FindAllianceInfo() : nullptr;
    if (!info) return;
    if (MayChange(property)) alliance->Order(OneLine(command), info->Id(), property, text);
    else Drafts::Of(alliance->DraftId(property)) = text;
}

void Send(std::string_view command, const ExpectedChange& change) { Order(command, change.Object, change.Property); }

static SessionValue<std::string> sOpenQuestion;  // the tag of the popup that asks the player, or empty

void CloseQuestion() {
    UIManager::Inst().CloseDialogWithTag(doors::Popups::GetGenericPopupTag(std::exchange(*sOpenQuestion, {})));
}

// Asks the player to confirm an order. The popup shows a copy of the object's name, since `question.Place` may hold
// another object later.
void Ask(const Question& question) {
    *sOpenQuestion = question.Tag;
    const Context* place = Context::Root().Exists(question.Place);
    Context::Root().Get(ASKED)->SetPlainText("name", place ? place->GetValueOrElse("name", "") : "");
    doors::Popups::Ask(
        {.Tag = *sOpenQuestion,
            .Title = std::string(question.What),
            .Message = std::string(question.Text),
            .Buttons = {{std::string(question.What), "yes", question.IsLoss ? ButtonType::Red : ButtonType::GenBlue},
                popups::CANCEL},
            .ContextPath = "/" + std::string(ASKED)},
        Call::Make<&SendConfirmedOrder>(nullptr, question.Command, question.Changes.Object, question.Changes.Property,
            question.Needs, StanceTo(question.Changes.Object)));
}

void Explain(std::string_view tag, std::string_view title, std::string_view text) {
    doors::Popups::Add({.Tag = std::string(tag), .Title = std::string(title), .Message = std::string(text)});
}

static std::string OwnId() { return Context::Root().GetValueOrElse("instances.alliance.allianceId", "0"); }

// Sends a command that the base's server answers: founding, leaving or renaming an alliance.
static void SendMembershipOrder(std::string_view command) {
    doors::RootView::BaseComms()->SendAllianceCommand(OneLine(command));
}

void Found(std::string_view details) {
    if (alliance_joining::BeginChange()) SendMembershipOrder(AllianceMessage::AllianceClient2BaseCreate(details));
}

void Rename(std::string_view name, std::string_view tag) {
    if (!alliance_joining::BeginChange()) return;
    if (Context::Root().GetValueOrElse("objects.BaseAlliance.nameChangeCost", 0) > 0)
        alliance_joining::Membership()->SetLossNotice(Context::Root().Process("[/s.alliance_edit]"));
    SendMembershipOrder(AllianceMessage::AllianceClient2BaseName(name, tag));
}

// If the player has changed to another alliance since they were asked, nothing is sent.
static void SendLeave(std::string_view allianceId) {
    if (OwnId() == allianceId && alliance_joining::BeginChange())
        SendMembershipOrder(AllianceMessage::AllianceClient2BaseLeave());
}

void Leave() {
    const bool isTooSoon = Context::Root().GetValueOrElse("instances.base.BaseAlliance.leaveTimer.rem", 0.f) > 0;
    const bool isAlone = Context::Root().GetValueOrElse("instances.alliance.info.members", 0) == 1;
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    const AllianceMemberController* own = alliance ? alliance->Roster().FindUserMember() : nullptr;
    const char* question = own && own->IsLeader() ? "[/s.alliance_leave_leader]" : "[/s.alliance_confirm_message]";
    if (isTooSoon && !isAlone)
        doors::Popups::AddError({.Tag = "ALLI_CANNOT_LEAVE",
            .Title = "[/s.dialog_atkv_title]",
            .Message = "[/s.alliance_cannnot_leave_message]"});
    else {
        *sOpenQuestion = "leaveconfirm";
        doors::Popups::Ask(
            {.Tag = *sOpenQuestion,
                .Title = "[/s.alliance_confirm_title]",
                .Message = isAlone ? "[/s.alliance_leave_last]" : question,
                .Buttons = {{"[/s.alliance_leave]", "yes", ButtonType::Red}, {"[/s.battle_leave_stay]", "no"}}},
            Call::Make<&SendLeave>(nullptr, OwnId()));
    }
}

}  // namespace qd::alliance_orders
