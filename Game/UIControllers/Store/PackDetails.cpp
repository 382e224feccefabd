#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/ItemPreview.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Shows everything in a pack, and its price. Closes when the offer ends.
class OfferDetailsPopupController : public DialogController {
    DESCRIBED(OfferDetailsPopupController, DialogController)
    METHOD(OnPurchaseClick);
    DESCRIBED_END
public:
    static bool CanOpen(PackDetailsInitData& record) { return Context::Root().Exists(record.OfferPath) != nullptr; }

    void InitDialog(PackDetailsInitData& record) {
        mOffer = record.OfferPath;
        mBuy = record.Buy;
        Object().Get<ContextPathComponent>()->SetPath(mOffer);
        doors::RootView::OnBaseChanged.Add<&OfferDetailsPopupController::Refresh>(this);
    }

    void OnPurchaseClick() {
        const Ref<Call> buy = std::exchange(mBuy, nullptr);
        Close();
        if (buy) buy->Process();
    }
private:
    void Refresh() {
        if (!Context::Root().Item(mOffer + ".price")) Close();
    }

    std::string mOffer;
    Ref<Call> mBuy;
};
DESCRIBE(OfferDetailsPopupController)

// One item of a pack. If there are more details, a tap shows them.
class DynamicStoreItemDetailsController : public ContextBindComponent {
    DESCRIBED(DynamicStoreItemDetailsController, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Info);
    METHOD(OnInfoClick);
    DESCRIBED_END
public:
    void OnInfoClick() {
        if (BoundContext()) ShowItemPreview("/" + FullContextPath());
    }
protected:
    std::string_view GetBindString() override { return "[type.type]"; }
    void UpdateValue(Context& context) override {
        const Context* type = context.Exists("type");
        m_Info->SetActive(type && ItemActions::HasInfo(*type));
    }
};
DESCRIBE(DynamicStoreItemDetailsController)

static const RegisteredDialog PACK_DIALOGS[] = {
    {"DynamicOfferInfo", 30, 30, "GameAssets/UI/Desktop/DynamicOffers/OfferDetailsPopupDialog.template",
        &RegisteredDialogs::Add<OfferDetailsPopupController, PackDetailsInitData>},
};
static const RegisteredDialogs PACKS(PACK_DIALOGS);

}  // namespace qd
