#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Lib/Engine/Event/ActionType.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Shows the resources in another player's base. They are requested when the player presses a button. The server writes
// them to the data of that base.
class ContextMenuResScanPanel : public ContextMenuPanel {
    DESCRIBED(ContextMenuResScanPanel, ContextMenuPanel)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ResourceContainer);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ScanButtonContainer);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_ScanContainer);  // shown until the server answers
    METHOD(OnScanPressed);
    DESCRIBED_END
public:
    int GetHeight() const override { return 60; }

    bool OnAddPanel(ExpandableContextPanel&) override {
        const Ref<PlanetBaseController> base = Target();
        if (base && mFollowed.Get() != base.Get()) {
            mFollowed = base.Get();
            base->OnScanned.Add<&ContextMenuResScanPanel::ShowResources>(this);
            mScan->End();
            Show(*m_ScanButtonContainer);
        }
        return base.Get();
    }

    void Clear() override {
        if (const Ref<PlanetBaseController> base = mFollowed.Hold())
            base->OnScanned.Remove<&ContextMenuResScanPanel::ShowResources>(this);
        mFollowed = nullptr;
        ContextMenuPanel::Clear();
    }

    bool TriggerContextMenuFromKey(int action) override {
        return action == static_cast<int>(ACTION_TYPE::ScanResourceContextButton) && (OnScanPressed(), true);
    }

    void OnScanPressed() {
        const Ref<PlanetBaseController> base = Target();
        const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
        if (!base || !comms || !m_ScanButtonContainer->IsActive()
            || !mScan->Begin(base->PlayerId(), Call::Make<&ContextMenuResScanPanel::OnScanEnded>(this)))
            return;
        comms->InfoQuery(base->PlayerId(), "resources");
        Show(*m_ScanContainer);
    }
private:
    PlanetBaseController* Target() const {
        return mController ? dynamic_cast<PlanetBaseController*>(mController->CurrentContextTarget()) : nullptr;
    }

    void ShowResources() {
        Show(*m_ResourceContainer);
        mScan->End();
    }

    void OnScanEnded() {
        if (m_ScanContainer->IsActive()) Show(*m_ScanButtonContainer);
    }

    void Show(const SceneObject& shown) const {
        for (const auto& part : {m_ResourceContainer, m_ScanButtonContainer, m_ScanContainer})
            part->SetActive(part.Get() == &shown);
    }

    WeakRef<PlanetBaseController> mFollowed;
    const Ref<PendingOrder> mScan = New<PendingOrder>(PendingOrder::From::ELSEWHERE);
};
DESCRIBE(ContextMenuResScanPanel)

}  // namespace qd
