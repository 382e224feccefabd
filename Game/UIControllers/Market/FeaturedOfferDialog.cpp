#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/DeafAtFirst.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<ItemMarketController> FindMarket() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->FindObj<ItemMarketController>([](const ItemMarketController&) { return true; }) : nullptr;
}

static std::string PlaceOf(const ItemMarketController& market) {
    const Context& node = market.Node();
    return market.FullContextStr() + ".cat." + TextAt(node, "iam.item.categoryId") + ".itms."
        + std::to_string(node.GetValueOrElse("iam.item.index", 0));
}

// One thing of the market that shows itself: the player buys it, goes to see what else there is, or lets it be.
class ItemMarketIAMDialogController : public DialogController {
    DESCRIBED(ItemMarketIAMDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Purchase);
    METHOD(OnPurchaseClick);
    METHOD(OnMarketClick);
    DESCRIBED_END
public:
    static bool CanOpen(ItemMarketIAMInitData& /*record*/) {
        const Ref<ItemMarketController> market = FindMarket();
        return market && !market->ActiveIAMId().empty() && Context::Root().Exists(PlaceOf(*market) + ".contents");
    }

    void InitDialog(ItemMarketIAMInitData& /*record*/) {
        const Ref<ItemMarketController> market = FindMarket();
        mMarket = market.Get();
        market->OnDisposed.Add<&ItemMarketIAMDialogController::Close>(this);
        market->OnSaleTimerCompleted.Add<&ItemMarketIAMDialogController::Close>(this);
        market->OnPurchaseCompleted.Add<&ItemMarketIAMDialogController::ResponseOnPurchase>(this);
        doors::RootView::OnBaseChanged.Add<&ItemMarketIAMDialogController::Refresh>(this);
        mCategory = TextAt(market->Node(), "iam.item.categoryId");
        WriteLook(Offer());
        Refresh();
        Object().Get<ContextPathComponent>()->SetPath("/" + PlaceOf(*market));
        Object().GetOrAdd<DeafAtFirst>().OnSeen.Add<&ItemMarketController::NoteIAMSeen>(market.Get());
    }

    void OnPurchaseClick() {
        const Context& offer = Offer();
        if (m_Purchase->IsWaiting() || !WhyNotBuy(offer, 1).empty()) return;
        const int coins = offer.GetValueOrElse("coins", 0);
        const auto buy = Call::Make<&ItemMarketIAMDialogController::Buy>(this, TextAt(offer, "key"), coins);
        if (coins < 1) return buy->Process();
        const auto question = New<SpendConfirmInitData>(coins, buy, &Object(), "itemmarket_" + mCategory);
        question->For(offer);
        UIManager::Inst().QueueDialog(question);
    }

    void OnMarketClick() {
        Close();
        UIManager::Inst().QueueDialog(New<ItemMarketInitData>(mCategory));
    }
private:
    Context& Offer() const { return *Context::Root().Get(PlaceOf(*mMarket)); }
    void Refresh() { WriteState(Offer(), 1); }

    void Buy(std::string_view key, int coins) {
        m_Purchase->Ask(Call::Make<&ItemMarketIAMDialogController::Order>(this, std::string(key), coins));
    }

    void Order(std::string_view key, int coins) { mMarket->RequestPurchase({mCategory, std::string(key), 1, coins}); }

    void ResponseOnPurchase(bool isBought, std::string_view, std::string_view) {
        m_Purchase->Finish();
        if (!isBought) return Refresh();
        AudioEngine::PlayBank("uicollect");
        Close();
    }

    WeakRef<ItemMarketController> mMarket;
    std::string mCategory;
};
DESCRIBE(ItemMarketIAMDialogController)

static const DialogRow FEATURED_DIALOGS[] = {
    {"ItemMarketIAM", 35, 10, "GameAssets/UI/Shared/OfferTemplate/OfferMarketItemTemplate-Dialog.template",
        &DialogList::Add<ItemMarketIAMDialogController, ItemMarketIAMInitData>},
};
static const DialogList FEATURED(FEATURED_DIALOGS);

}  // namespace qd
