// The alliance dialog's pages about people: members, and players who want to join.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Alliance/AlliancePlayerPicker.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Shows the selected member and what the player can do with them.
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
    void OnPromoteClick() {
        ChangeRank(AllianceRankController::OFFICER, "[/s.alliance_promote]", "[/s.alliance_promote_question]");
    }
    void OnDemoteClick() {
        ChangeRank(AllianceRankController::MEMBER, "[/s.alliance_demote]", "[/s.alliance_demote_question]");
    }
    void OnLeadClick() {
        AskAbout("leaderconfirm", "[/s.alliance_make_leader]", "[/s.alliance_lead_question]",
            AllianceMessage::AllianceClient2BaseChangeLeader(PlayerId()), "rank");
    }
    void OnStepDownClick() {
        UIManager::Inst().QueueDialog(New<PickMemberInitData>(PickMemberInitData::Whom::ALL_BUT_LEADER,
            "[/s.alliance_pick_leader]", CallWith<std::string_view>::Make<&AllianceMemberPane::MakeLeader>(nullptr)));
    }
    void OnCaptainClick() {
        alliance_orders::Send(
            AllianceMessage::AllianceClient2BaseChangeCaptaincy(PlayerId(), Member()->IsCaptain() ? 0 : 1),
            {m_Member->ChosenId(), "captain"});
    }
    void OnKickClick() {
        m_Member->NoteOrder();
        AskAbout("kickConfirm", "[/s.alliance_kick]", "[/s.dialog_kick_message]",
            AllianceMessage::AllianceClient2BaseKick(PlayerId()), "place");
    }
    void OnLeaveClick() { alliance_orders::Leave(); }
    void OnVoteYesClick() { Vote(true); }
    void OnVoteNoClick() { Vote(false); }
    void OnRemoveLeaderClick() {
        AskAbout("kickConfirm", "[/s.alliance_remove_leader]", "[/s.alliance_remove_leader_question]",
            AllianceMessage::AllianceClient2BaseRemoveInactiveLeader(), "rank");
    }
    void OnProfileClick() { OpenDialog<PlayerInfoInitData>(PlayerId()); }
    void OnAboutRanksClick() { alliance_orders::Explain("rank_info", "[/s.rank]", "[/s.alliance_rank_help_info]"); }
private:
    // The selected member. Throws if they have left the alliance. The button that was clicked then does nothing.
    Ref<AllianceMemberController> Member() const {
        return doors::RootView::Alliance()->FindObj<AllianceMemberController>(m_Member->ChosenId());
    }
    std::string PlayerId() const { return Member()->PlayerId(); }

    static void Vote(bool isAgainst) {
        if (const AllianceMemberController* player = doors::RootView::Alliance()->Roster().FindUserMember())
            alliance_orders::Send(
                AllianceMessage::AllianceClient2BaseVoteInactiveLeader(isAgainst), {player->Id(), "vote"});
    }

    static void MakeLeader(std::string_view playerId) {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        for (const auto& member : alliance->FindAllObjectsOf<AllianceMemberController>())
            if (member->PlayerId() == playerId)
                alliance_orders::Ask({.Tag = "leaderconfirm",
                    .What = "[/s.alliance_make_leader]",
                    .Text = "[/s.alliance_lead_question]",
                    .Place = member->Path(),
                    .Command = AllianceMessage::AllianceClient2BaseChangeLeader(playerId),
                    .Changes = {member->Id(), "rank"},
                    .IsLoss = true});
    }

    static constexpr std::string_view RANK = "rankconfirm";

    // Doesn't check the player's rights. Buttons for which they have no right are hidden, and the server would refuse
    // the order.
    void AskAbout(std::string_view tag, std::string_view what, std::string_view text, const std::string& command,
        const char* changed) const {
        alliance_orders::Ask({.Tag = tag,
            .What = what,
            .Text = text,
            .Place = m_Member->ChosenPath(),
            .Command = command,
            .Changes = {m_Member->ChosenId(), changed},
            .IsLoss = tag != RANK});
    }

    void ChangeRank(int level, std::string_view what, std::string_view text) const {
        int id = 0;
        const Ref<AllianceRankController> rank = doors::RootView::Alliance()->Roster().FindDefaultRank(level);
        if (FromText(rank->Id(), id))
            AskAbout(RANK, what, text, AllianceMessage::AllianceClient2BaseChangeRank(PlayerId(), id), "rank");
    }
};
DESCRIBE(AllianceMemberPane)

// The selected request to join. It stays in the list until the server removes it.
class AllianceRequestPane : public ZelBehaviour {
    DESCRIBED(AllianceRequestPane, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Request);
    METHOD(OnAcceptClick);
    METHOD(OnDeclineClick);
    METHOD(OnProfileClick);
    DESCRIBED_END
public:
    void OnAcceptClick() {
        doors::RootView::Alliance()->OnPlayerInvited(Value("target"));
        Answer(AllianceMessage::AllianceClient2BaseInvite(Value("target"), Value("targetName")));
    }
    void OnDeclineClick() { Answer(AllianceMessage::AllianceClient2BaseIgnoreRequest(Value("target"))); }
    void OnProfileClick() { OpenDialog<PlayerInfoInitData>(Value("target")); }
private:
    std::string Value(std::string_view name) const {
        return Context::Root().At(m_Request->ChosenPath()).GetValueOrElse(name, "");
    }
    void Answer(std::string_view command) const {
        m_Request->NoteOrder();
        alliance_orders::Send(command, {m_Request->ChosenId(), "answer"});
    }
};
DESCRIBE(AllianceRequestPane)

}  // namespace qd
