#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Patience.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/CheckedName.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Game/Utils/ShownName.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// The player takes another name: the first time for nothing, then for coins.
class RenameDialog : public DialogController {
    DESCRIBED(RenameDialog, DialogController)
    REQUIRED_FIELD(WeakRef<CheckedName>, m_Name);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    METHOD(OnAcceptClick);
    DESCRIBED_END
public:
    void InitDialog(RenameInitData&) {
        const ProfanityFilter& filter = ProfanityFilter::Inst();
        doors::RootView::OnNameValidate.Add<&CheckedName::ResponseOnChecked>(m_Name.Get());
        m_Name->m_Field->Validate.SetFunction<&ValidateCharacter>();
        m_Name->OnChecked.Add<&RenameDialog::RefreshButton>(this);
        m_Name->Begin({filter.MinNameChar, filter.MaxNameChar, &IsAcceptable},
            CallWith<std::string_view>::Make<&AskServer>(nullptr));
        doors::RootView::OnBaseChanged.Add<&RenameDialog::ResponseOnBase>(this);
        m_Name->m_Field->SetValue(PlayerNameForDisplay(OwnName()));
        RefreshButton();
    }

    void OnAcceptClick() {
        if (!m_Accept->ButtonEnabled()) return;
        const Context& root = Context::Root();
        const bool isFree = root.GetValueOrElse("instances.base.PlayerInfo.isNameChangeFree", -1) != 0;
        constexpr std::string_view PRICE = "instances.base.PlayerInfo.nameChangeCost";
        const int cost = isFree ? 0 : root.GetValueOrElse(PRICE, 0);
        const auto rename = Call::Make<&RenameDialog::Rename>(this, m_Name->Name());
        if (cost < 1) return rename->Process();
        UIManager::Inst().QueueDialog(&New<SpendConfirmInitData>(cost, rename, &Object(), "namechange")->At(PRICE));
    }
private:
    static char32_t ValidateCharacter(std::string_view text, int, char32_t typed) {
        return ProfanityFilter::Inst().ValidateNameCharacter(text, typed);
    }
    static bool IsAcceptable(std::string_view name) { return ProfanityFilter::Inst().IsAcceptableBaseName(name); }
    static void AskServer(std::string_view name) {
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->ValidatePlayerName(name);
    }

    void RefreshButton() {
        const bool isOwn = m_Name->Name() == PlayerNameForDisplay(OwnName());
        if (isOwn) m_Name->m_Feedback->SetText("");  // it is free for them, but no news
        m_Accept->SetButtonEnabled(!mOrder->IsWaiting() && m_Name->IsFree() && !isOwn);
    }

    void Rename(std::string_view name) {
        if (!mOrder->Begin({}, Call::Make<&RenameDialog::RefreshButton>(this))) return;
        mBefore = OwnName();
        doors::RootView::BaseComms()->ChangePlayerName(name);
        RefreshButton();
    }

    void ResponseOnBase() {
        if (!mOrder->IsWaiting() || OwnName() == mBefore) return;
        mOrder->End();
        Close();
    }

    static std::string OwnName() { return Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", ""); }

    const Ref<Patience> mOrder = New<Patience>();
    std::string mBefore;
};
DESCRIBE(RenameDialog)

static const DialogRow RENAME_DIALOGS[] = {
    {"Rename", 50, 4, "UIAssets/Settings/RenameDialog.template", &DialogList::Add<RenameDialog, RenameInitData>},
};
static const DialogList RENAMING(RENAME_DIALOGS);

}  // namespace qd
