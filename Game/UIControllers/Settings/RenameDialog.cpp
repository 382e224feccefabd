#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/NameValidator.h"
#include "Game/UIControllers/Common/PlayerNameChange.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// The dialog in which the player changes their name. The first time is free, and later it costs coins.
class RenameDialog : public DialogController {
    DESCRIBED(RenameDialog, DialogController)
    REQUIRED_FIELD(WeakRef<NameValidator>, m_Name);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    METHOD(OnAcceptClick);
    DESCRIBED_END
public:
    static bool CanOpen(RenameInitData&) { return BaseAttack::AllowsDialog(); }

    void InitDialog(RenameInitData&) {
        mOwn = New<PlayerNameChange>(*m_Name);
        mOwn->OnTaken.Add<&RenameDialog::Close>(this);
        mOwn->OnWaiting.Add<&RenameDialog::RefreshButton>(this);
        m_Name->OnChecked.Add<&RenameDialog::RefreshButton>(this);
        m_Name->m_Field->SetValue(PlayerNameChange::Current());
        RefreshButton();
    }

    void OnAcceptClick() {
        if (!m_Accept->ButtonEnabled()) return;
        const Context& root = Context::Root();
        const bool isFree = root.GetValueOrElse("instances.base.PlayerInfo.isNameChangeFree", -1) != 0;
        constexpr std::string_view PRICE = "instances.base.PlayerInfo.nameChangeCost";
        const int cost = isFree ? 0 : root.GetValueOrElse(PRICE, 0);
        const auto rename = Call::Make<&PlayerNameChange::Take>(mOwn.Get(), m_Name->Name());
        if (cost < 1) return rename->Process();
        const auto question = New<SpendConfirmInitData>(cost, rename, &Object(), "namechange");
        question->At(PRICE).SetText("title", "[/s.coin_store_message_name_change_title]").SetHideDisableCheckbox(true);
        question->AlwaysShow = true;  // only this popup shows the price
        UIManager::Inst().QueueDialog(question);
    }
protected:
    void OnZelDestroy() override {
        SafeDispose(mOwn);
        DialogController::OnZelDestroy();
    }
private:
    void RefreshButton() {
        const bool isOwn = m_Name->Name() == PlayerNameChange::Current();
        // The server says that the name is free even if it is the player's own. This text replaces the server's answer.
        if (isOwn) m_Name->m_Feedback->SetText("[/s.rename_own]");
        m_Accept->SetButtonEnabled(!mOwn->IsWaiting() && m_Name->IsFree() && !isOwn);
    }

    Ref<PlayerNameChange> mOwn;
};
DESCRIBE(RenameDialog)

static const RegisteredDialog RENAME_DIALOGS[] = {
    {"Rename", 50, 4, "UIAssets/Settings/RenameDialog.template", &RegisteredDialogs::Add<RenameDialog, RenameInitData>},
};
static const RegisteredDialogs RENAMING(RENAME_DIALOGS);

}  // namespace qd
