// The pages about people: members, and players who want to join.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Alliance/AlliancePlayerPicker.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// What the player can do with the chosen member. Its buttons follow "UI" at the member's place.
class AllianceMemberPane : public ZelBehaviour {
    DESCRIBED(AllianceMemberPane, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Member);
    METHOD(OnPromoteClick);
    METHOD(OnDemoteClick);
    METHOD(OnLeadClick);
    METHOD(OnStepDownClick);
    METHOD(OnCaptainClick);
    METHOD(OnKickClick);
    METHOD(OnLeaveClick);
    METHOD(OnVoteYesClick);
    METHOD(OnVoteNoClick);
    METHOD(OnRemoveLeaderClick);
    METHOD(OnProfileClick);
    METHOD(OnAboutRanksClick);
    DESCRIBED_END
public:
    void OnPromoteClick() { ChangeRank(AllianceRankController::OFFICER, "[/s.alliance_promote_question]"); }
    void OnDemoteClick() { ChangeRank(AllianceRankController::MEMBER, "[/s.alliance_demote_question]"); }
    void OnLeadClick() {
        AskAbout("leaderconfirm", "[/s.alliance_lead_question]",
            AllianceMessage::AllianceClient2BaseChangeLeader(PlayerId()));
    }
    void OnStepDownClick() {  // somebody else must lead then
        UIManager::Inst().QueueDialog(New<PickMemberInitData>(PickMemberInitData::Whom::ALL_BUT_LEADER,
            "[/s.alliance_pick_leader]", CallWith<std::string_view>::Make<&AllianceMemberPane::MakeLeader>(nullptr)));
    }
    void OnCaptainClick() {
        alliance_orders::Send(
            AllianceMessage::AllianceClient2BaseChangeCaptaincy(PlayerId(), Member()->IsCaptain() ? 0 : 1));
    }
    void OnKickClick() {
        AskAbout("kickConfirm", "[/s.dialog_kick_message]", AllianceMessage::AllianceClient2BaseKick(PlayerId()));
    }
    void OnLeaveClick() { alliance_orders::Leave(); }
    void OnVoteYesClick() { alliance_orders::Send(AllianceMessage::AllianceClient2BaseVoteInactiveLeader(true)); }
    void OnVoteNoClick() { alliance_orders::Send(AllianceMessage::AllianceClient2BaseVoteInactiveLeader(false)); }
    void OnRemoveLeaderClick() {
        AskAbout("kickConfirm", "[/s.alliance_remove_leader_question]",
            AllianceMessage::AllianceClient2BaseRemoveInactiveLeader());
    }
    void OnProfileClick() { OpenDialog<PlayerInfoInitData>(PlayerId()); }
    void OnAboutRanksClick() { alliance_orders::Explain("rank_info", "[/s.rank]", "[/s.alliance_rank_help_info]"); }
private:
    // Throws when they have gone: that costs the click.
    Ref<AllianceMemberController> Member() const {
        return doors::RootView::Alliance()->FindObj<AllianceMemberController>(m_Member->ChosenId());
    }
    std::string PlayerId() const { return Member()->PlayerId(); }

    static void MakeLeader(std::string_view playerId) {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        for (const auto& member : alliance->FindAllObjectsOf<AllianceMemberController>())
            if (member->PlayerId() == playerId)
                alliance_orders::Ask({.Tag = "leaderconfirm",
                    .Text = "[/s.alliance_lead_question]",
                    .Place = "/" + member->FullContextStr(),
                    .Command = AllianceMessage::AllianceClient2BaseChangeLeader(playerId)});
    }

    void AskAbout(std::string_view tag, std::string_view text, const std::string& command) const {
        alliance_orders::Ask({.Tag = tag, .Text = text, .Place = m_Member->ChosenPath(), .Command = command});
    }

    void ChangeRank(int level, std::string_view text) const {
        int id = 0;
        const Ref<AllianceRankController> rank = doors::RootView::Alliance()->Roster().FindDefaultRank(level);
        if (FromText(rank->Id(), id))
            AskAbout("rankconfirm", text, AllianceMessage::AllianceClient2BaseChangeRank(PlayerId(), id));
    }
};
DESCRIBE(AllianceMemberPane)

// Somebody who wants to join. The row goes when the server takes the request away.
class AllianceRequestRow : public DynamicZelTableContextOnlyItem {
    DESCRIBED(AllianceRequestRow, DynamicZelTableContextOnlyItem)
    METHOD(OnAcceptClick);
    METHOD(OnDeclineClick);
    METHOD(OnProfileClick);
    DESCRIBED_END
public:
    void OnAcceptClick() {
        doors::RootView::Alliance()->OnPlayerInvited(Value("target"));
        alliance_orders::Send(AllianceMessage::AllianceClient2BaseInvite(Value("target"), Value("targetName")));
    }
    void OnDeclineClick() { alliance_orders::Send(AllianceMessage::AllianceClient2BaseIgnoreRequest(Value("target"))); }
    void OnProfileClick() { OpenDialog<PlayerInfoInitData>(Value("target")); }
private:
    std::string Value(std::string_view name) const { return Context::Root().Exists(Path())->GetValueOrElse(name, ""); }
};
DESCRIBE(AllianceRequestRow)

}  // namespace qd
