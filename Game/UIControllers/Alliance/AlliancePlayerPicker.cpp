#include "Game/UIControllers/Alliance/AlliancePlayerPicker.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceMemberController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class AlliancePlayerPicker : public DialogController {
    DESCRIBED(AlliancePlayerPicker, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Members);
    DESCRIBED_END
public:
    void InitDialog(PickMemberInitData& record) {
        mOnPick = record.OnPick;
        mListed = record.Listed;
        Context::Root().SetItem("dialog.pickMember.title", record.Title);
        m_Members->OnItemSelected.Add<&AlliancePlayerPicker::OnPickClick>(this);
        if (const Ref<AllianceController> alliance = doors::RootView::Alliance()) {
            alliance->OnRefreshed.Add<&AlliancePlayerPicker::ListMembers>(this);
            alliance->OnAllianceUIRefresh.Add<&AlliancePlayerPicker::ResponseOnMembership>(this);
        }
        ListMembers();
    }
private:
    void ResponseOnMembership(bool isMember, std::string_view /*page*/) {
        if (!isMember) Close();
    }

    void ListMembers() {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        if (!alliance || !alliance_orders::MayChange("leader")) return Close();
        auto members = alliance->FindAllObjectsOf<AllianceMemberController>();
        std::ranges::stable_sort(
            members, {}, [](const auto& member) { return std::pair(member->Rank(), -member->Medals()); });
        std::vector<std::string> paths;
        for (const auto& member : members)
            if (IsListed(*member, mListed)) paths.push_back(member->Path());
        m_Members->ShowItems(paths);
    }

    static bool IsListed(const AllianceMemberController& member, PickMemberInitData::Whom whom) {
        using enum PickMemberInitData::Whom;
        if (whom == PLAIN_MEMBERS) return member.Rank() == AllianceRankController::MEMBER;
        return whom == ALL || !member.IsLeader();
    }

    void OnPickClick(const Value&, std::string_view path) {
        const Context* member = path.empty() ? nullptr : Context::Root().Exists(path);
        const std::string player = member ? member->GetValueOrElse("playerId", "") : std::string();
        const auto onPick = std::exchange(mOnPick, nullptr);
        if (!onPick) return;
        Close();
        if (!player.empty()) onPick->Process(player);
    }

    Ref<CallWith<std::string_view>> mOnPick;
    PickMemberInitData::Whom mListed = PickMemberInitData::Whom::ALL;
};
DESCRIBE(AlliancePlayerPicker)

static const RegisteredDialog PICKER_DIALOGS[] = {
    {"PlayerList", 45, 0, "UIAssets/Alliance/AlliancePlayerPicker.template",
        &RegisteredDialogs::Add<AlliancePlayerPicker, PickMemberInitData>},
};
static const RegisteredDialogs PICKERS(PICKER_DIALOGS);

}  // namespace qd
