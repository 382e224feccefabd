#include "Game/UIControllers/Alliance/AllianceCard.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/HitArea.h"

namespace qd {

DESCRIBE(AllianceCard)

// the id of the shown alliance, so that lists can highlight the alliance's row
static constexpr std::string_view CHOSEN = "dialog.allianceCard.chosen";

Context& AllianceCard::Node() const { return *Context::Root().Get(m_Place); }

std::string AllianceCard::Name() const { return Node().GetValueOrElse("name", ""); }

void AllianceCard::OnCreated() {
    Context& node = Node();
    Object().Get<ContextPathComponent>()->SetPath("/" + m_Place);
    AllianceInfoFull::WriteDefaultsToContext(node);
    for (const char* name : {"allianceId", "way"}) node.SetItem(name, "");
    for (const char* name : {"exists", "mayChange", "waits"}) node.SetItem(name, 0);
    if (const Ref<AllianceController> alliance = doors::RootView::Alliance()) {
        alliance->OnFullAllianceInfo.Add<&AllianceCard::ResponseOnInfo>(this);
        alliance->OnBasicAllianceInfo.Add<&AllianceCard::ResponseOnBasicInfo>(this);
        alliance->OnAllianceDoesNotExist.Add<&AllianceCard::ResponseOnNone>(this);
        alliance->OnAllianceUIRefresh.Add<&AllianceCard::Refresh>(this);
        alliance->OnRefreshed.Add<&AllianceCard::Refresh>(this);  // the player's rank may have changed
    }
    // the player's invitations, requests or level may have changed
    doors::RootView::OnBaseChanged.Add<&AllianceCard::Refresh>(this);
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        relations->OnAllianceChanged.Add<&AllianceCard::Refresh>(this);
}

void AllianceCard::OnEnabled() {
    ZelBehaviour::OnEnabled();
    Context::Root().SetPlainText(CHOSEN, mAllianceId);
}

void AllianceCard::Show(std::string_view allianceId) {
    if (mAllianceId == allianceId) return;
    // if the player is just pressing "Join", the press was meant for the previous alliance and is ignored
    if (!mAllianceId.empty() && Object().IsActiveInHierarchy()) HitArea::NoteItemChange(Object());
    mAllianceId = allianceId;
    mHasDeclined = false;
    if (Object().IsActiveInHierarchy()) Context::Root().SetPlainText(CHOSEN, mAllianceId);
    AllianceInfoFull::WriteDefaultsToContext(Node());
    Node().SetItem("allianceId", mAllianceId);
    Node().SetItem("exists", mAllianceId.empty() ? 0 : 1);
    Refresh();
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    if (alliance && !mAllianceId.empty())
        m_Wait->Ask(Call::Make<&AllianceController::RequestDetails>(alliance.Get(), mAllianceId));
    else m_Wait->Finish();
}

void AllianceCard::OnEnterClick() {
    alliance_joining::Join(mAllianceId, Node().GetValueOrElse("public", 0) == 1);
    Refresh();
    // the alliance may be full or closed by now
    doors::RootView::Alliance()->RequestDetails(mAllianceId);
    OnEntered.Raise();
}

void AllianceCard::OnDeclineClick() {
    mHasDeclined = true;
    alliance_joining::Decline(mAllianceId);
    Refresh();
}

void AllianceCard::OnWarClick() { AskFor(Relation::AT_WAR, "[/s.alliance_diplomacy_message_war]"); }
void AllianceCard::OnAlertClick() { AskFor(Relation::ON_ALERT, "[/s.alliance_diplomacy_message_alert]"); }
void AllianceCard::OnFriendlyClick() { AskFor(Relation::FRIENDLY, "[/s.alliance_diplomacy_message_friendly]"); }

static bool IsBelowClassLimit(const std::string& kind) {
    const Context& root = Context::Root();
    return root.GetValueOrElse("objects." + kind + ".cur", 0) < root.GetValueOrElse("objects." + kind + ".max", 0);
}

void AllianceCard::OnNeutralClick() {
    if (Stance() != Relation::FRIENDLY) return AskFor(Relation::NEUTRAL, "[/s.alliance_diplomacy_message_neutral]");
    AskFor(Relation::REMOVE_FRIENDLY,
        IsBelowClassLimit("AllianceRelations") ? "[/s.alliance_diplomacy_message_remove_friend]"
                                               : "[/s.alliance_diplomacy_relations_limit_remove_text]");
}

void AllianceCard::OnZelDestroy() {
    Context::Root().ClearData(m_Place);
    ZelBehaviour::OnZelDestroy();
}

void AllianceCard::ResponseOnInfo(std::string_view id, const AllianceInfoFull& info) {
    if (id != mAllianceId) return;
    m_Wait->Finish();
    info.WriteToContext(Node());
    Node().SetItem("valid", 1);
    Refresh();
}

// Keeps the card the same as the list beside it, when the list has received new data of this alliance.
void AllianceCard::ResponseOnBasicInfo(std::string_view id, const AllianceInfoBasic& info) {
    if (id != mAllianceId || Node().GetValueOrElse("valid", 0) != 1) return;
    info.WriteToContext(Node());
    Refresh();
}

void AllianceCard::ResponseOnNone(std::string_view id) {
    if (id != mAllianceId) return;
    m_Wait->Finish();
    Node().SetItem("exists", -1);
    Refresh();
}

AllianceStance AllianceCard::Stance() const {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    return (relations ? relations->RelationTo(mAllianceId) : std::nullopt).value_or(Relation::NEUTRAL);
}

void AllianceCard::Refresh() {
    static constexpr std::string_view STANCES[] = {"[/s.alliance_dialog_neutral]", "[/s.alliance_dialog_war]",
        "[/s.alliance_dialog_alert]", "[/s.alliance_dialog_friendly]"};
    const Ref<AllianceController> alliance = doors::RootView::Alliance();
    if (!alliance || mAllianceId.empty()) return;
    Context& node = Node();
    const bool isOwn = alliance->AllianceId() == mAllianceId;
    const auto stance = static_cast<size_t>(std::max(static_cast<int>(Stance()), 0));
    const bool hasDiplomacy = Context::Root().GetValueOrElse("instances.base.GameFeatures.alliance_diplomacy", 1) != 0;
    const bool isTold = node.GetValueOrElse("valid", 0) == 1 || node.GetValueOrElse("exists", 0) == -1;
    const bool mayChange = !isOwn && hasDiplomacy && isTold
        && alliance->Roster().UserHasPermission(AllianceRankController::CHANGE_STANCE);
    const auto way = alliance_joining::FindJoinMethod(mAllianceId, node.GetValueOrElse("public", 0) == 1);
    node.SetItem("stance", isOwn ? "[/s.alliance_dialog_allied]" : STANCES[stance]);
    node.SetItem("ui.stance", static_cast<int>(stance));
    node.SetItem("mayChange", mayChange ? 1 : 0);
    const bool waits = alliance->IsOrdered(mAllianceId, AllianceRelationsController::STANCE)
        || alliance_joining::IsDeclining(mAllianceId);
    node.SetItem("waits", waits ? 1 : 0);
    node.SetItem("way", alliance_joining::JoinMethodName(way));
    node.SetItem("isInvited", alliance_joining::IsInvited(mAllianceId) ? 1 : 0);
}

// ---- Relations between alliances ----

static bool CanAddRelation(AllianceStance wanted, AllianceStance present) {
    using Relation = AllianceStance;
    if (wanted == Relation::FRIENDLY) {
        const int most = Context::Root().GetValueOrElse("objects.AllianceFriends.max", 0);
        return Context::Root().GetValueOrElse("instances.alliance.friends", 0) < most;
    }
    const bool isNew = present != Relation::AT_WAR && present != Relation::ON_ALERT;
    const bool takesRoom = wanted == Relation::AT_WAR || wanted == Relation::ON_ALERT;
    return !takesRoom || !isNew || IsBelowClassLimit("AllianceRelations");
}

void AllianceCard::AskFor(Relation wanted, std::string_view question) const {
    if (wanted == Stance()) return;
    const bool isFriend = wanted == Relation::FRIENDLY;
    if (!CanAddRelation(wanted, Stance())) {
        doors::Popups::AddError({.Tag = "relatlimitwarn",
            .Title = isFriend ? "[/s.alliance_diplomacy_friendly_limit_warning_title]"
                              : "[/s.alliance_diplomacy_relations_limit_warning_title]",
            .Message = isFriend ? "[/s.alliance_diplomacy_friendly_limit_warning_text]"
                                : "[/s.alliance_diplomacy_relations_limit_warning_text]"});
        return;
    }
    const Context& node = Node();
    static constexpr std::pair<Relation, std::string_view> WORDS[] = {{Relation::AT_WAR, "[/s.alliance_declare_war]"},
        {Relation::ON_ALERT, "[/s.alliance_be_alert]"}, {Relation::FRIENDLY, "[/s.alliance_be_friendly]"}};
    const auto* word = std::ranges::find(WORDS, wanted, &std::pair<Relation, std::string_view>::first);
    alliance_orders::Ask({.Tag = "relatconfirm",
        .What = word == std::end(WORDS) ? "[/s.alliance_be_neutral]" : word->second,
        .Text = node.GetValueOrElse("exists", 0) == -1 ? "[/s.alliance_gone]" : question,
        .Place = "/" + m_Place,
        .Command = AllianceMessage::AllianceClient2BaseStance(
            mAllianceId, static_cast<int>(wanted), node.GetValueOrElse("tag", ""), node.GetValueOrElse("name", "")),
        .Changes = {mAllianceId, std::string(AllianceRelationsController::STANCE)},
        .IsLoss = wanted == Relation::AT_WAR,
        .Needs = AllianceRankController::CHANGE_STANCE});
}

// ---- The card as a popup, for maps, rankings and invitations ----

class AllianceInfoDialogController : public DialogController {
    DESCRIBED(AllianceInfoDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<AllianceCard>, m_Card);
    DESCRIBED_END
public:
    void InitDialog(AllianceInfoInitData& record) {
        m_Card->OnEntered.Add<&AllianceInfoDialogController::ResponseOnEntered>(this);
        m_Card->Show(record.AllianceId);
    }
private:
    // The answer to a request to join may take days, so a message says that the request was sent.
    void ResponseOnEntered() {
        if (doors::RootView::Alliance()->HasUserRequestedInvite(m_Card->AllianceId()))
            HUDNotificationManager::Notify({.NoteType = "Alliance",
                .Message = Context::Root().Process("[/s.alliance_asked]"),
                .MessageTarget = m_Card->Name()});
        Close();
    }
};
DESCRIBE(AllianceInfoDialogController)

static const RegisteredDialog ALLIANCE_INFO_DIALOGS[] = {
    {"AllianceInfoPopup", 40, 5, "UIAssets/Alliance/AllianceInfoPopup.template",
        &RegisteredDialogs::Add<AllianceInfoDialogController, AllianceInfoInitData>},
};
static const RegisteredDialogs ALLIANCE_INFO(ALLIANCE_INFO_DIALOGS);

}  // namespace qd
