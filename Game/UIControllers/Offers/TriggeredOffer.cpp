#include "Game/UIControllers/Offers/TriggeredOffer.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/PurchaseManagerController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/InputGracePeriod.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<PurchaseManagerController> FindManager() { return FindInBase<PurchaseManagerController>(); }

// A dialog that opens by itself to offer a pack, which the player buys in the coin store.
class TriggredOffersDialogController : public DialogController {
    DESCRIBED(TriggredOffersDialogController, DialogController)
    METHOD(OnPurchaseClick);
    DESCRIBED_END
public:
    static bool CanOpen(TriggeredOfferInitData& /*record*/) {
        const Ref<PurchaseManagerController> manager = FindManager();
        return manager && !manager->ActiveIAMId().empty() && !doors::RootView::BaseInCombat();
    }

    void InitDialog(TriggeredOfferInitData& /*record*/) {
        const Ref<PurchaseManagerController> manager = FindManager();
        WriteItems(manager->Node());
        manager->OnDisposed.Add<&TriggredOffersDialogController::Close>(this);
        manager->OnSaleTimerCompleted.Add<&TriggredOffersDialogController::Close>(this);
        mId = manager->ActiveIAMId();
        doors::RootView::OnBaseChanged.Add<&TriggredOffersDialogController::Refresh>(this);
        Object().Get<ContextPathComponent>()->SetPath(manager->Path() + ".featuredOffer");
        mOffer = manager->Node().GetValueOrElse("featuredOffer.offerId", "");
        Object().GetOrAdd<InputGracePeriod>().OnSeen.Add<&TriggredOffersDialogController::NoteSeen>(this);
    }

    void OnPurchaseClick() {
        Close();
        const auto store = New<CoinStoreInitData>();
        store->DirectPurchase = mOffer;
        UIManager::Inst().QueueDialog(store);
    }
private:
    // Writes the items of the pack. For some of them the server sends only the type. Removes items of unknown types,
    // and items from the previous offer.
    static void WriteItems(Context& node) {
        const int count = node.GetValueOrElse("featuredOffer.count", std::numeric_limits<int>::max());
        for (int i = count; node.Exists(fmt::format("featuredOffer.bonuses.{}", i)); ++i)
            node.ClearData(fmt::format("featuredOffer.bonuses.{}", i));
        std::vector<std::string> places;
        if (const Context* items = node.Exists("featuredOffer.bonuses"))
            for (const std::string_view key : items->Keys())
                places.push_back("featuredOffer.bonuses." + std::string(key));
        for (const std::string& place : places) {
            Context* item = node.Exists(place);
            const std::string type = item ? item->GetValueOrElse("type", "") : "";
            if (type.empty() || !DefinitionOf(type)) node.ClearData(place);
            else {
                GameContextUtils::CreateSubItemContext(*item, type);
                const int pieces = item->GetValueOrElse("type.pieces", 0);
                item->SetItem("isWhole", pieces > 0 && item->GetValueOrElse("quantity", 1) >= pieces ? 1 : 0);
            }
        }
    }

    // Closes when this offer has ended or was replaced by another one.
    void Refresh() {
        const Ref<PurchaseManagerController> manager = FindManager();
        if (!manager || manager->ActiveIAMId() != mId
            || manager->Node().GetValueOrElse("featuredOffer.offerId", "") != mOffer)
            return Close();
        WriteItems(manager->Node());
    }

    void NoteSeen() {
        if (const Ref<PurchaseManagerController> manager = FindManager())
            doors::RootView::BaseComms()->SetTriggedrOfferSeen(manager->ActiveIAMId(), 1);
    }

    std::string mId, mOffer;
};
DESCRIBE(TriggredOffersDialogController)

static const RegisteredDialog TRIGGERED_DIALOGS[] = {
    {"TriggeredOffers", 35, 10, "GameAssets/UI/Shared/OfferTemplate/OfferTemplate-Dialog.template",
        &RegisteredDialogs::Add<TriggredOffersDialogController, TriggeredOfferInitData>},
};
static const RegisteredDialogs TRIGGERED(TRIGGERED_DIALOGS);

}  // namespace qd
