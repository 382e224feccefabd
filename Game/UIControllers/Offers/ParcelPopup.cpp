#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/PurchaseManagerController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<ActiveEngagement> FindParcel(std::string_view id) {
    const auto manager = FindInBase<PurchaseManagerController>();
    if (!manager) return nullptr;
    const auto found = manager->CurrentActiveEngagements().find(id);
    return found == manager->CurrentActiveEngagements().end() ? nullptr : found->second;
}

// Shows a parcel, which is a gift from the server that the player can take for a limited time. The dialog closes when
// the player has got all of its contents.
class EngagementPopupDialogController : public DialogController {
    DESCRIBED(EngagementPopupDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Take);
    METHOD(OnUIAccept);
    DESCRIBED_END
public:
    static bool CanOpen(PresentInitData& record) { return FindParcel(record.Id) != nullptr; }

    void InitDialog(PresentInitData& record) {
        const Ref<ActiveEngagement> parcel = FindParcel(record.Id);
        mEngagement = parcel.Get();
        parcel->OnDisposed.Add<&EngagementPopupDialogController::Close>(this);
        Object().Get<ContextPathComponent>()->SetPath("/" + parcel->FullContextPath());
        parcel->Refresh();
    }

    void OnUIAccept() {
        const Ref<ActiveEngagement> parcel = mEngagement.Hold();
        if (!parcel || parcel->IsDisposed()) return Close();
        const bool isSent = PendingOrder::Send(
            "parcel " + parcel->Id(), [&] { parcel->RequestClaim(); },
            Call::Make<&EngagementPopupDialogController::OnAnswered>(this));
        if (!isSent) return;
        if (const Context* sent = Context::Root().Exists(parcel->FullContextPath()))
            NewMysteryBoxes::ExplainAmong(sent->Exists("itms"), {sent->Process("[textTheme.dialogTitle]")});
        AudioEngine::PlayBank("uieventclaimreward");
        m_Take->SetButtonEnabled(false);
    }
private:
    void OnAnswered() { m_Take->SetButtonEnabled(true); }
    WeakRef<ActiveEngagement> mEngagement;
};
DESCRIBE(EngagementPopupDialogController)

static const RegisteredDialog PARCEL_DIALOGS[] = {
    {"EngagementPopup", 50, 0, "UIAssets/Engagement/EngagementInfoPopup.template",
        &RegisteredDialogs::Add<EngagementPopupDialogController, PresentInitData>},
};
static const RegisteredDialogs PARCELS(PARCEL_DIALOGS);

}  // namespace qd
