#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/CostLine.h"
#include "Game/UIControllers/Common/GenericPopupDialogController.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

// Asks the player before they cancel what a building is doing, such as an upgrade. For a short time after the start,
// the player gets back everything that they paid. This time may end while the dialog is open.
class CancelProcessConfirmationDialogController : public GenericPopupDialogController {
    DESCRIBED(CancelProcessConfirmationDialogController, GenericPopupDialogController)
    REQUIRED_FIELD(WeakRef<SceneObject>, RefundContainer);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, CostPath);
    REQUIRED_FIELD(WeakRef<CostLine>, m_Cost);
    DESCRIBED_END
public:
    void InitDialog(CancelProcessInitData& record);
private:
    void SwitchToNoRefund();
    void ResponseOnActivityRemoved(std::string_view tag, bool isCompleted);
    std::string mWithoutRefund, mActivity;
};
DESCRIBE(CancelProcessConfirmationDialogController)

// What the player can cancel:
// - `Texts` is the middle of the names of the popup's texts, such as "ship" in "dialog_cancelship_visual…"
// - `Place` is the path of the object that has the price, relative to the popup's path
// - `Cost` is the key of the price in this object
static constexpr struct {
    std::string_view Activity, Texts, Place, Cost;
} ACTIVITIES[] = {
    {"research", "research", "", "cost"},
    {"build", "module", "type", "cost"},
    {"upgrade", "moduleupgrade", "type.upgradesTo", "cost"},
    {"concomp", "modulecomponents", "", "cancelRefundCost"},
    {"conship", "ship", "", "cancelRefundCost"},
    {"refitship", "ship", "", "cancelRefundCost"},
    {"craft", "", "crafting", "cost"},
};

void CancelProcessConfirmationDialogController::InitDialog(CancelProcessInitData& record) {
    const std::string place = record.Shown.ContextPath;
    GenericPopupDialogController::InitDialog(record);
    ModuleController* module = FindInBase<ModuleController>(record.ModuleId);
    const auto* row = module
        ? std::ranges::find(ACTIVITIES, record.Work, &std::remove_reference_t<decltype(ACTIVITIES[0])>::Activity)
        : std::end(ACTIVITIES);
    RefundContainer->SetActive(row != std::end(ACTIVITIES));
    if (row == std::end(ACTIVITIES)) return;
    mActivity = row->Activity;
    module->OnActivityRemoved.Add<&CancelProcessConfirmationDialogController::ResponseOnActivityRemoved>(this);
    if (row->Activity == "craft") {
        const Context* product = Context::Root().Exists(place + ".crafting.productType");
        const auto about = [&](std::string_view text) { return product ? product->Process(text) : std::string(); };
        std::string parts;
        if (const Context* recipe = Context::Root().Exists(place + ".crafting"))
            for (const RecipeCheck::Part& part : RecipeCheck(*recipe).Parts)
                parts += (parts.empty() ? "\n\n" : ", ") + ToText(part.Needed) + " × "
                    + Context::Root().Process("[" + part.Type + ".name]");
        ContentLabel->SetText(about("[/s.dialog_scraft_message]") + parts);
        mWithoutRefund = about("[/s.dialog_scraft5_message]");
    } else {
        const std::string text = "[/s.dialog_cancel" + std::string(row->Texts) + "_visual";
        ContentLabel->SetText(text + "FullRefund_body_value]\n\n" + text + "FullRefund_body2_value]");
        mWithoutRefund = text + "NoRefund_body_value]";
    }
    CostPath->SetPath(std::string(row->Place));
    m_Cost->m_Cost = row->Cost;
    if (module->GetRefundRemainingTime() <= 0) SwitchToNoRefund();
    else module->OnRefundExpired.Add<&CancelProcessConfirmationDialogController::SwitchToNoRefund>(this);
}

void CancelProcessConfirmationDialogController::SwitchToNoRefund() {
    // the popup now asks something else, so a press in this moment was meant for the previous text
    MisclickGuard::BlockInput(&Object());
    RefundContainer->SetActive(false);
    ContentLabel->SetText(mWithoutRefund);
}

void CancelProcessConfirmationDialogController::ResponseOnActivityRemoved(std::string_view tag, bool /*isCompleted*/) {
    if (tag == mActivity) Close();
}

static const RegisteredDialog CANCEL_DIALOG[] = {
    {"ProcessCancelPopup", 40, 0, "UIAssets/Construct/CancelProcessDialog.template",
        &RegisteredDialogs::Add<CancelProcessConfirmationDialogController, CancelProcessInitData>},
};
static const RegisteredDialogs CANCEL(CANCEL_DIALOG);

}  // namespace qd
