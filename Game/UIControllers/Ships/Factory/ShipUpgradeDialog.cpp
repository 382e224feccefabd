#include "Game/UIControllers/Ships/Factory/ShipUpgradeDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ShipUpgradeDialog)

// The next version of the ship's hull, if the player has a refit kit for it. Some servers still list a kit that was
// used up, with a count of 0.
std::string ShipUpgradeDialog::NextTypeOf(const BaseShipController& ship) {
    const Context* kit = ship.CurrentContext() ? ship.Node().Exists("type.consumableContext") : nullptr;
    return kit && kit->GetValueOrElse("displayCount", 0) > 0 ? kit->GetValueOrElse("type.product", "") : std::string();
}

Ref<BaseShipController> ShipUpgradeDialog::Ship() const { return FindInBase<BaseShipController>(mOldID); }

void ShipUpgradeDialog::InitDialog(ShipUpgradeInitData& record) {
    mOldID = record.ShipId;
    mSuccessCallback = record.SuccessCallback;
    const Ref<BaseShipController> ship = Ship();
    mNewShipType = ship ? NextTypeOf(*ship) : "";
    if (!ship || mNewShipType.empty()) return Close();
    const std::string old = WriteShipWithHull(ship->Node(), ship->ShipType());
    m_OldShipPath->SetPath(old);
    Context::Root().SetItem("dialog.shipUpgrade.old", ">!" + old);
    m_NewShipPath->SetPath(WriteShipWithHull(ship->Node(), mNewShipType));
    doors::RootView::Base()->OnShipUpgraded.Add<&ShipUpgradeDialog::OnShipUpgraded>(this);
    doors::RootView::OnBaseChanged.Add<&ShipUpgradeDialog::ResponseOnChange>(this);
    doors::RootView::OnActionDenied.Add<&ShipUpgradeDialog::OnActionDenied>(this);
    Wait(false);
}

bool ShipUpgradeDialog::CanUpgrade() const {
    const Ref<BaseShipController> ship = Ship();
    return ship && !NextTypeOf(*ship).empty() && WhyNoWorkOn(*ship).empty();
}

void ShipUpgradeDialog::ResponseOnChange() {
    const Ref<BaseShipController> ship = Ship();
    // While the dialog waits, it stays open even if there is no ship: the server removes the old ship when it creates
    // the upgraded one.
    if (IsDismissable && (!ship || NextTypeOf(*ship).empty())) return Close();
    Context::Root().SetItem("dialog.shipUpgrade.why", ship ? WhyNoWorkOn(*ship) : "");
    m_UpgradeButton->SetButtonEnabled(CanUpgrade());
}

void ShipUpgradeDialog::Wait(bool isWaiting) {
    constexpr double MAX_WAIT = 10;  // seconds to wait for the server's answer
    IsDismissable = !isWaiting;
    Context::Root().SetItem("dialog.shipUpgradeWaits", isWaiting ? 1 : 0);
    ResponseOnChange();
    mUpgradeWaitSchedule = nullptr;
    if (isWaiting)
        mUpgradeWaitSchedule = New<AnswerTimeout>(Call::Make<&ShipUpgradeDialog::OnUpgradeTimeout>(this), MAX_WAIT);
}

void ShipUpgradeDialog::OnUpgradeTimeout() {
    Wait(false);
    mIsNoAnswerShown = true;
    PendingOrder::ShowNoAnswer();
}

void ShipUpgradeDialog::OnActionDenied(std::string_view id, std::string_view /*reason*/) {
    if (id != mOldID) return;
    HideNoAnswer();
    Wait(false);
}

void ShipUpgradeDialog::HideNoAnswer() {
    if (std::exchange(mIsNoAnswerShown, false)) PendingOrder::HideNoAnswer();
}

void ShipUpgradeDialog::OnUpgradePressed() {
    if (!CanUpgrade()) return;
    Wait(true);
    Ship()->UpgradeShip();
}

void ShipUpgradeDialog::OnShipUpgraded(BaseShipController& ship, std::string_view oldId) {
    if (oldId != mOldID || ship.ShipType() != mNewShipType) return;
    HideNoAnswer();
    if (const Ref<Call> call = std::exchange(mSuccessCallback, nullptr)) call->Process();
    Close();
}

static const RegisteredDialog UPGRADE_DIALOGS[] = {
    {"Upgrade Ship", 40, 0, "GameAssets/UI/Desktop/ShipFactoryDialog/ShipUpgradeDialog.template",
        &RegisteredDialogs::Add<ShipUpgradeDialog, ShipUpgradeInitData>},
};
static const RegisteredDialogs UPGRADES(UPGRADE_DIALOGS);

}  // namespace qd
