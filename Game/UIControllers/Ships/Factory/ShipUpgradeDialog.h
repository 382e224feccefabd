#pragma once
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Doors/ShipDialogs.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Upgrades a ship to the next version of its hull. This uses up a refit kit.
class ShipUpgradeDialog : public DialogController {
    DESCRIBED(ShipUpgradeDialog, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_OldShipPath);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_NewShipPath);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_UpgradeButton);
    METHOD(OnUpgradePressed);
    METHOD(OnCancelPressed);
    DESCRIBED_END

    // the next version of the ship's hull, or empty if the player has no refit kit for it
    static std::string NextTypeOf(const BaseShipController& ship);
    void InitDialog(ShipUpgradeInitData& record);
    void OnUpgradePressed();
    void OnCancelPressed() { Close(); }
private:
    bool CanUpgrade() const;
    void ResponseOnChange();
    void Wait(bool isWaiting);
    void OnShipUpgraded(BaseShipController& ship, std::string_view oldId);
    void OnActionDenied(std::string_view id, std::string_view reason);
    void OnUpgradeTimeout();
    void HideNoAnswer();
    Ref<BaseShipController> Ship() const;
    std::string mOldID, mNewShipType;
    Ref<Call> mSuccessCallback;
    RunningTimer mUpgradeWaitSchedule;
    bool mIsNoAnswerShown = false;
};

}  // namespace qd
