#include "Game/Test/RosterSample.h"
#include "Game/Doors/Popups.h"
#include "Game/Test/RosterScope.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// A sample dialog with the members of an alliance, and what the player may do with the selected one. Dialogs about
// other players have this structure.
class RosterSample : public DialogController {
    DESCRIBED(RosterSample, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Members);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    METHOD(OnPromoteClick);
    METHOD(OnDemoteClick);
    METHOD(OnKickClick);
    METHOD(OnLocateClick);
    DESCRIBED_END
public:
    void InitDialog(RosterSampleInitData&) {
        Roster()->OnMembersChanged.Add<&RosterSample::ListMembers>(this);
        Roster()->OnDisposed.Add<&RosterSample::Close>(this);
        ListMembers();
    }

    void OnPromoteClick() { Chosen()->ChangeRank(RosterMember::OFFICER); }

    void OnDemoteClick() { Chosen()->ChangeRank(RosterMember::MEMBER); }

    void OnLocateClick() { Chosen()->Locate(); }

    void OnKickClick() {
        doors::Popups::Ask({.Tag = "kickconfirm",
                               .Message = "[/s.dialog_kick_message]",
                               .Buttons = {popups::YES, popups::NO},
                               .ContextPath = m_Details->ChosenPath()},
            Call::Make<&RosterMember::Kick>(Chosen().Get()));
    }
private:
    Ref<RosterMember> Chosen() const { return Roster()->FindObj<RosterMember>(m_Details->ChosenId()); }

    void ListMembers() { m_Members->ShowItems(Roster()->Rows()); }
};
DESCRIBE(RosterSample)

static const RegisteredDialog ROSTER_DIALOGS[] = {
    {"RosterSample", 50, 10, "Samples/Roster.template", &RegisteredDialogs::Add<RosterSample, RosterSampleInitData>}};
static const RegisteredDialogs ROSTER(ROSTER_DIALOGS);

}  // namespace qd
