#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceEntry.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Any alliance: what it is, the way into it, and how the player's own stands to it. What it shows stands at
// "dialog.allianceInfo".
class AllianceInfoDialogController : public DialogController {
    DESCRIBED(AllianceInfoDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    METHOD(Join);
    METHOD(OnWarClick);
    METHOD(OnAlertClick);
    METHOD(OnNeutralClick);
    METHOD(OnFriendlyClick);
    DESCRIBED_END
    using Relation = AllianceStance;
public:
    void InitDialog(AllianceInfoInitData& record) {
        mAllianceId = record.AllianceId;
        Context& node = Node();
        AllianceInfoFull::WriteDefaultsToContext(node);
        node.SetItem("allianceId", mAllianceId);
        node.SetItem("exists", 1);
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        if (!alliance) return Close();
        alliance->OnFullAllianceInfo.Add<&AllianceInfoDialogController::OnFullAllianceInfo>(this);
        alliance->OnAllianceDoesNotExist.Add<&AllianceInfoDialogController::OnAllianceDoesNotExist>(this);
        alliance->OnAllianceUIRefresh.Add<&AllianceInfoDialogController::Refresh>(this);
        BaseAllianceInviteController::OnNewAllianceInvite.Add<&AllianceInfoDialogController::Refresh>(this);
        if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
            relations->OnAllianceChanged.Add<&AllianceInfoDialogController::Refresh>(this);
        Refresh();
        m_Wait->Ask(Call::Make<&AllianceController::AskAllAbout>(alliance.Get(), mAllianceId));
    }

    void Join() {
        alliance_entry::Enter(mAllianceId, Node().GetValueOrElse("public", 0) == 1);
        Close();
    }

    void OnWarClick() { AskFor(Relation::AT_WAR, "[/s.alliance_diplomacy_message_war]"); }
    void OnAlertClick() { AskFor(Relation::ON_ALERT, "[/s.alliance_diplomacy_message_alert]"); }
    void OnFriendlyClick() { AskFor(Relation::FRIENDLY, "[/s.alliance_diplomacy_message_friendly]"); }
    void OnNeutralClick() {
        const bool wasFriend = Stance() == Relation::FRIENDLY;
        if (wasFriend)
            AskFor(Relation::REMOVE_FRIENDLY,
                IsBelowClassLimit("AllianceRelations") ? "[/s.alliance_diplomacy_message_remove_friend]"
                                                       : "[/s.alliance_diplomacy_relations_limit_remove_text]");
        else AskFor(Relation::NEUTRAL, "[/s.alliance_diplomacy_message_neutral]");
    }
protected:
    void OnZelDestroy() override {
        Context::Root().ClearData(PLACE);
        DialogController::OnZelDestroy();
    }
private:
    static constexpr std::string_view PLACE = "dialog.allianceInfo";
    static Context& Node() { return *Context::Root().Get(PLACE); }

    void OnFullAllianceInfo(std::string_view id, const AllianceInfoFull& info) {
        if (id != mAllianceId) return;
        m_Wait->Finish();
        info.WriteToContext(Node());
        Node().SetItem("valid", 1);
        Refresh();
    }
    void OnAllianceDoesNotExist(std::string_view id) {
        if (id != mAllianceId) return;
        m_Wait->Finish();
        Node().SetItem("exists", 0);
    }

    Relation Stance() const {
        return doors::RootView::Relations()->RelationTo(mAllianceId).value_or(Relation::NEUTRAL);
    }

    void Refresh() {
        static constexpr std::string_view STANCES[] = {"[/s.alliance_dialog_neutral]", "[/s.alliance_dialog_war]",
            "[/s.alliance_dialog_alert]", "[/s.alliance_dialog_friendly]"};
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        if (!alliance) return Close();
        Context& node = Node();
        const bool isOwn = alliance->AllianceId() == mAllianceId;
        const auto stance = static_cast<size_t>(std::max(static_cast<int>(Stance()), 0));
        const bool mayChange = !isOwn && node.GetValueOrElse("valid", 0) == 1
            && alliance->Roster().UserHasPermission(AllianceRankController::CHANGE_STANCE);
        const auto way = alliance_entry::WayInto(mAllianceId, node.GetValueOrElse("public", 0) == 1);
        node.SetItem("stance", isOwn ? "[/s.alliance_dialog_allied]" : STANCES[stance]);
        node.SetItem("ui.stance", static_cast<int>(stance));
        node.SetItem("mayChange", mayChange ? 1 : 0);
        node.SetItem("way", alliance_entry::WordFor(way));
    }

    // ---- Relations: what is asked is what is sent ----

    static bool IsBelowClassLimit(const std::string& kind) {
        const Context& root = Context::Root();
        return root.GetValueOrElse("objects." + kind + ".cur", 0) < root.GetValueOrElse("objects." + kind + ".max", 0);
    }

    static bool HasRoom(Relation wanted, Relation present) {
        if (wanted == Relation::FRIENDLY) {
            const int most = Context::Root().GetValueOrElse("objects.AllianceFriends.max", 0);
            return Context::Root().GetValueOrElse("instances.alliance.friends", 0) < most;
        }
        const bool isNew = present != Relation::AT_WAR && present != Relation::ON_ALERT;
        const bool takesRoom = wanted == Relation::AT_WAR || wanted == Relation::ON_ALERT;
        return !takesRoom || !isNew || IsBelowClassLimit("AllianceRelations");
    }

    void AskFor(Relation wanted, std::string_view question) const {
        if (wanted == Stance()) return;
        const bool isFriend = wanted == Relation::FRIENDLY;
        if (!HasRoom(wanted, Stance())) {
            doors::Popups::AddError({.Tag = "relatlimitwarn",
                .Title = isFriend ? "[/s.alliance_diplomacy_friendly_limit_warning_title]"
                                  : "[/s.alliance_diplomacy_relations_limit_warning_title]",
                .Message = isFriend ? "[/s.alliance_diplomacy_friendly_limit_warning_text]"
                                    : "[/s.alliance_diplomacy_relations_limit_warning_text]",
                .Buttons = {popups::OK}});
            return;
        }
        const Context& node = Node();
        alliance_orders::Ask({.Tag = "relatconfirm",
            .Text = question,
            .Place = "/" + std::string(PLACE),
            .Command = AllianceMessage::AllianceClient2BaseStance(mAllianceId, static_cast<int>(wanted),
                node.GetValueOrElse("tag", ""), node.GetValueOrElse("name", ""))});
    }

    std::string mAllianceId;
};
DESCRIBE(AllianceInfoDialogController)

static const DialogRow ALLIANCE_INFO_DIALOGS[] = {
    {"AllianceInfoPopup", 40, 5, "UIAssets/Alliance/AllianceInfoPopup.template",
        &DialogList::Add<AllianceInfoDialogController, AllianceInfoInitData>},
};
static const DialogList ALLIANCE_INFO(ALLIANCE_INFO_DIALOGS);

}  // namespace qd
