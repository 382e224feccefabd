#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static void Send(std::string_view command) { doors::RootView::BaseComms()->SendAllianceCommand(command); }

class AllianceDialog : public DialogController {
    DESCRIBED(AllianceDialog, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    DESCRIBED_END
public:
    void InitDialog(AllianceInitData& record) { m_Tabs->SetStartTab(record.StartTab); }
};
DESCRIBE(AllianceDialog)

// What the alliance is, who belongs to it, and who needs help.
class AllianceOverviewPage : public TabContent {
    DESCRIBED(AllianceOverviewPage, TabContent)
    METHOD(OnLeaveClick);
    METHOD(OnHelpAllClick);
    DESCRIBED_END
public:
    void OnLeaveClick() {
        if (Context::Root().GetValueOrElse("instances.base.BaseAlliance.leaveTimer.rem", 0) > 0)
            doors::Popups::AddError({.Tag = "ALLI_CANNOT_LEAVE",
                .Title = "[/s.dialog_atkv_title]",
                .Message = "[/s.alliance_cannnot_leave_message]",
                .Buttons = {popups::OK},
                .Dismissable = true});
        else
            doors::Popups::Ask({.Tag = "leaveconfirm",
                                   .Title = "[/s.alliance_confirm_title]",
                                   .Message = "[/s.alliance_confirm_message]"},
                Call::Make<&AllianceOverviewPage::Leave>(this));
    }

    void OnHelpAllClick() { Send(AllianceMessage::AllianceClient2BaseHelp("0", "0")); }
private:
    void Leave() {
        Send(AllianceMessage::AllianceClient2BaseLeave());
        Context::Root().SetItem("instances.base.BaseAlliance.busy", 1);
    }
};
DESCRIBE(AllianceOverviewPage)

// What a member asks help for. The row goes when the server takes the request away.
class HelpRow : public DynamicZelTableContextOnlyItem {
    DESCRIBED(HelpRow, DynamicZelTableContextOnlyItem)
    METHOD(OnHelpClick);
    DESCRIBED_END
public:
    void OnHelpClick() {
        const std::string path = Path();
        if (const Context* request = Context::Root().Exists(path))
            Send(AllianceMessage::AllianceClient2BaseHelp(
                request->GetValueOrElse("owner", ""), path.substr(path.rfind('.') + 1)));
    }
};
DESCRIBE(HelpRow)

static const DialogRow ALLIANCE_DIALOGS[] = {
    {"Alliance", 50, 10, "UIAssets/Alliance/AllianceDialog.template",
        &DialogList::Add<AllianceDialog, AllianceInitData>},
};
static const DialogList ALLIANCE(ALLIANCE_DIALOGS);

}  // namespace qd
