#include "Game/UIControllers/Offers/OfferNotices.h"
#include "Game/Accounts/PlatformComms.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/Store/FWRController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/PurchaseManagerController.h"
#include "Game/Controllers/Base/Store/TimedSaleController.h"
#include "Game/Controllers/Base/Store/VIPIncentivesController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/UIControllers/Offers/TriggeredOffer.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view GIFTS_NOTICE = "Gifts", PARCEL_NOTICE = "Engagement";

OfferNotices::OfferNotices(BaseController& base) {
    base.OnFWROpen.Add<&OfferNotices::ResponseOnGifts>(this);
    base.OnFWRTimerUpdated.Add<&OfferNotices::ResponseOnGiftTimer>(this);
    base.OnFWRTimerCompleted.Add<&OfferNotices::ResponseOnGiftTimerEnd>(this);
    base.OnMarketNotifChanged.Add<&OfferNotices::ResponseOnMarketSale>(this);
    base.OnMarketDirectPurchaseFail.Add<&OfferNotices::ResponseOnDirectPurchaseFail>(this);
    base.OnNewEngagement.Add<&OfferNotices::ResponseOnParcel>(this);
    base.OnOfferNotifChanged.Add<&OfferNotices::ResponseOnPackOffer>(this);
    base.OnMarketOfferDataLoaded.Add<&OfferNotices::ResponseOnTimedOffer>(this);
    base.OnMarketOfferDataDeleted.Add<&OfferNotices::ResponseOnTimedOfferEnd>(this);
    doors::RootView::OnTutorialState.Add<&OfferNotices::ShowHeldBack>(this);
    doors::RootView::OnBaseChanged.Add<&OfferNotices::FollowShipSale>(this);
    doors::RootView::OnBaseChanged.Add<&OfferNotices::FollowRank>(this);
}

bool OfferNotices::DelayUntilTutorialEnds(const Ref<Call>& notice) {
    if (doors::RootView::TutorialState() != TutorialStateType::Active) return false;
    mDelayedNotices.push_back(notice);
    return true;
}

void OfferNotices::ShowHeldBack() {
    for (const Ref<Call>& notice : std::exchange(mDelayedNotices, {})) notice->Process();
}

// ---- Gifts for the first visits ----

void OfferNotices::ResponseOnGifts(FWRController&, float, bool) {
    DialogScheduler::Schedule({.Id = "gift",
        .What = DialogScheduler::Kind::OFFER,
        .Open = Call::Make<&OfferNotices::OpenGifts>(this),
        .Notice = "[/s.notification_DLCAwarded_upper]"});
}

void OfferNotices::OpenGifts() {
    const auto gifts = FindInBase<FWRController>();
    if (gifts && gifts->IsAnyWaiting()) OpenDialog<FWRDialogInitData>();
}

void OfferNotices::ResponseOnGiftTimer(FWRController& gifts) {
    mGifts.Show({.NoteType = std::string(GIFTS_NOTICE),
        .ScriptId = "gifts",
        .Message = Context::Root().Process("[/s.notification_gift_next]"),
        .Priority = 3,
        .OnClick = Call::Make<&OpenDialog<FWRDialogInitData>>(nullptr),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .Template = "GameAssets/UI/Shared/Notifications/Gift-Notification.template",
        .ContextPath = gifts.Path()});
}

// Called when the next gift is available. Opens the dialog with the gifts when the player isn't busy.
void OfferNotices::ResponseOnGiftTimerEnd(FWRController&) {
    // seconds; the dialog opens a little later, since the server's clock may be behind
    constexpr double LATE = 5;
    mGifts.Close();
    DialogScheduler::Schedule({.Id = "gift",
        .What = DialogScheduler::Kind::OFFER,
        .Open = Call::Make<&OfferNotices::OpenGifts>(this),
        .After = LATE});
}

// ---- Offers of the market ----

static void OpenMarketAt(std::string_view category, int index) {
    const auto market = New<ItemMarketInitData>(category);
    market->JumpIndex = index;
    UIManager::Inst().QueueDialog(market);
}

// Whether the dialog of an offer may open by itself. Otherwise the offer has only a notice.
static bool MayOfferOpen() {
    return doors::RootView::FeatureState(GameFeatureController::FLAG_TRIGGERED_OFFER_IAM) != 0;
}

static void AskForPackPrice();

// Opens the offer of the market. If there is none, opens the pack of the coin store. The server may announce an offer
// before it sends its data, so the offer is only looked up when the dialog can open.
static void OpenOffer() {
    const auto market = FindInBase<ItemMarketController>();
    if (market && !market->ActiveIAMId().empty() && market->IsActiveIAMActuallyActive())
        OpenDialog<ItemMarketIAMInitData>();
    else AskForPackPrice();
}

void OfferNotices::ShowOffer() {
    if (!MayOfferOpen()) return;
    DialogScheduler::Schedule(
        {.Id = "offer", .What = DialogScheduler::Kind::OFFER, .Open = Call::Make<&OpenOffer>(nullptr)});
}

void OfferNotices::ResponseOnMarketSale(ItemMarketController& market) {
    using Type = ItemMarketController::NotificationType;
    mSale.Close();
    market.OnSaleOver.Add<&OfferNotices::CloseMarketSale>(this);
    const Context& node = market.Node();
    // there is no sale now
    if (market.CurrentNotifType() == Type::None || !market.IsActiveIAMActuallyActive()) return;
    if (!market.ActiveIAMId().empty() && MayOfferOpen()) {
        const std::string stall = node.GetValueOrElse("iam.item.categoryId", ""),
                          index = node.GetValueOrElse("iam.item.index", "");
        const bool isListed = node.Exists(fmt::format("cat.{}.itms.{}.contents", stall, index));
        if (!isListed && !stall.empty()) market.RequestInventoryContents(stall);
        ShowOffer();
        if (market.CurrentNotifType() == Type::Closable) return;  // this offer has a dialog, but no notice
    }
    mSale.Show({.NoteType = "MarketItem",
        .ScriptId = "marketitem",
        .Message = node.Process("[saleNotifThemeData.title]"),
        .Priority = 1,
        .OnClick = Call::Make<&OpenMarketAt>(
            nullptr, node.GetValueOrElse("iam.item.categoryId", ""), node.GetValueOrElse("iam.item.index", -1)),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = market.CurrentNotifType() == Type::Closable,
        .Template = "GameAssets/UI/Shared/Notifications/NotificationItemMarketItem.template",
        .ContextPath = market.Path()});
}

// Opens the market at an offer. Called when the player couldn't buy it directly through a link, for example because it
// costs coins.
static void ShowInMarket(std::string_view key, std::string_view category) {
    const auto market = New<ItemMarketInitData>(category);
    market->JumpKey = key;
    UIManager::Inst().QueueDialog(market);
}

void OfferNotices::ResponseOnDirectPurchaseFail(
    std::string_view key, std::string_view category, std::string_view /*reason*/, ItemMarketController&) {
    OpenWhenPossible("market", Call::Make<&ShowInMarket>(nullptr, key, category));
}

// Called for an offer with a fixed start and end time.
void OfferNotices::ResponseOnTimedOffer(std::string_view id, std::string_view path, Context&) {
    ShowTimedOffer(id, path);
}

void OfferNotices::ShowTimedOffer(std::string_view id, std::string_view path) {
    if (DelayUntilTutorialEnds(Call::Make<&OfferNotices::ShowTimedOffer>(this, std::string(id), std::string(path))))
        return;
    const Context* found = Context::Root().Exists(path);
    if (!found) return;
    const Context& offer = *found;
    NoticeSlot& notice = mTimedOffers[std::string(id)];
    if (offer.GetValueOrElse("theme.showNotification", 0) != 1) return notice.Close();
    notice.Show({.NoteType = fmt::format("MarketOffer-{}", id),
        .ScriptId = "marketoffer",
        .Message = offer.Process("[theme.activityName]"),
        .Priority = 2,
        .OnClick = Call::Make<&OpenMarketAt>(nullptr, offer.GetValueOrElse("marketLink", ""), -1),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = offer.GetValueOrElse("theme.notifDismissable", 1) == 1,
        .Template = "GameAssets/UI/Shared/Notifications/TimedOffer.template",
        .ContextPath = "/" + std::string(path)});
}

void OfferNotices::ResponseOnTimedOfferEnd(std::string_view id) {
    const auto found = mTimedOffers.find(id);
    if (found == mTimedOffers.end()) return;
    found->second.Close();
    mTimedOffers.erase(found);
}

// ---- Packs of the coin store ----

void OfferNotices::ResponseOnPackOffer(PurchaseManagerController& manager) {
    mCoinSale.Close();
    manager.OnSaleOver.Add<&OfferNotices::CloseCoinSale>(this);
    // the sale hasn't begun yet, and is announced again when it begins
    if (!manager.IsActiveIAMActuallyActive()) return;
    using Type = SaleNoticeController::NotificationType;
    const bool showsItself = !manager.ActiveIAMId().empty() && MayOfferOpen();
    if (showsItself) AskForPackPrice();
    const Type notice = manager.CurrentNotifType();
    if (notice == Type::Persistent || (notice == Type::Closable && !showsItself)) ShowCoinSale(manager);
}

void OfferNotices::ShowCoinSale(const PurchaseManagerController& manager) {
    mCoinSale.Show({.NoteType = "CoinSale",
        .ScriptId = "coinsale",
        .Message = manager.Node().Process("[saleNotifThemeData.title]"),
        .Priority = 1,
        .OnClick = Call::Make<&OpenDialog<CoinStoreInitData>>(nullptr),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = manager.CurrentNotifType() == SaleNoticeController::NotificationType::Closable,
        .Template = "GameAssets/UI/Shared/Notifications/CoinSale.template",
        .ContextPath = manager.Path()});
}

static Context* FeaturedOffer() {
    const auto manager = FindInBase<PurchaseManagerController>();
    return manager && manager->IsActiveIAMActuallyActive() ? manager->Node().Exists("featuredOffer") : nullptr;
}

static void ShowPack(const OfferPricingResponse& response) {
    Context* offer = FeaturedOffer();
    if (!offer || response.Result != OfferResult::Success) return;
    for (const OfferPrice& price : response.offers) {
        if (price.offerid != offer->GetValueOrElse("offerId", "") && price.sku != offer->GetValueOrElse("sku", ""))
            continue;
        offer->SetItem("price", price.pricing);
        return DialogScheduler::Schedule({.Id = "pack",
            .What = DialogScheduler::Kind::OFFER,
            .Open = Call::Make<&OpenDialog<TriggeredOfferInitData>>(nullptr)});
    }
}

static void IgnoreStatus(std::string_view /*text*/) {}  // the status isn't shown anywhere

// Requests the pack's price from the device's own store. Without a price the pack isn't shown.
static void AskForPackPrice() {
    const Context* offer = FeaturedOffer();
    const Ref<IPlatformComms> platform = doors::Accounts::PlatformComms();
    if (!offer || !platform) return;
    RequestSKUOffersList wanted;
    wanted.offers.push_back({offer->GetValueOrElse("offerId", ""), offer->GetValueOrElse("sku", "")});
    platform->RequestSKUPricing("-1", CallWith<std::string_view>::Make<&IgnoreStatus>(nullptr), wanted,
        CallWith<const OfferPricingResponse&>::Make<&ShowPack>(nullptr));
}

// ---- Sales of ships ----

void OfferNotices::FollowShipSale() {
    if (doors::RootView::TutorialState() == TutorialStateType::Active) return;
    Ref<TimedSaleController> best = TimedSaleController::Find();
    if (best && best->IsPurchased()) best = nullptr;
    if (!best) mShipNotice.Close();
    const std::string id = best ? std::string(best->Id()) : "";
    if (std::exchange(mShipSale, id) == id || !best) return;
    if (std::exchange(mWatchedSale, id) != id) {
        // if this sale was watched before, removes the old subscription, so that the handler isn't called twice
        best->OnPurchaseSuccess.Remove<&OfferNotices::ResponseOnShipBought>(this);
        best->OnPurchaseSuccess.Add<&OfferNotices::ResponseOnShipBought>(this);
    }
    mShipNotice.Show({.NoteType = "TimedSale",
        .ScriptId = "timedsale",
        .Message = best->Node().Process("[/s.notification_ship_sale]"),
        .Priority = 3,
        .OnClick = Call::Make<&OpenDialog<ShipOfferInitData>>(nullptr),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .AlwaysShows = true,
        .Template = "GameAssets/UI/Shared/Notifications/NotificationItemShipPack.template",
        .ContextPath = best->Path()});
}

void OfferNotices::ResponseOnShipBought(TimedSaleController& sale) {
    const std::string hull = sale.Node().GetValueOrElse("type.leadShip.type", "");
    ShowRewards(Context::Root().Process("[/s.ship_sale_bought]"), {{hull, 1}});
    HUDNotificationManager::Notify({.NoteType = "TimedSalePurchased." + hull,
        .Message = Context::Root().Process("[/objects." + hull + ".name:X]"),
        .MessageTarget = Context::Root().Process("[/s.notification_ship_ready]"),
        .Priority = 3,
        .OnClick = Call::Make<&OpenDialog<FleetManagerInitData>>(nullptr),
        .AutoDismiss = false,
        .AlwaysShows = true});
}

// ---- Ranks of regular customers ----

void OfferNotices::FollowRank() {
    const Ref<BaseController> base = doors::RootView::Base();
    auto* ranks = base ? base->GetMainBaseObject<VIPIncentivesController>(BaseNames::TAG_VIP_INCENTIVES) : nullptr;
    Context* node = ranks ? ranks->CurrentContext() : nullptr;
    if (!node || doors::RootView::TutorialState() == TutorialStateType::Active) return;
    const bool isLent = node->GetValueOrElse("isLent", 0) == 1;
    if (std::exchange(mIsRankLent, isLent) != isLent) {
        mRank.Close();
        if (isLent)
            mRank.Show({.NoteType = std::string(VIPIncentivesController::COST_MODIFIER_TYPE),
                .ScriptId = "rank",
                .Message = node->Process("[/s.vip_lent]"),
                .Priority = 2,
                .OnClick = Call::Make<&OpenDialog<VIPIncentivesInitData>>(nullptr),
                .DismissAfterInteraction = false,
                .AutoDismiss = false,
                .Template = "GameAssets/UI/Shared/Notifications/Rank-Notification.template",
                .ContextPath = ranks->Path()});
    }
    const auto* building = node->GetValueOrElse("hasNewModule", 0) == 1 ? base->FindFirstObj<GoldMineController>()
                                                                        : nullptr;
    if (!building) return;
    node->SetItem("hasNewModule", 0);
    HUDNotificationManager::Notify({.NoteType = "Building",
        .ScriptId = "rank.building",
        .Message = node->Process("[/s.vip_module]"),
        .MessageTarget = building->Node().Process("[type.name:X]"),
        .Priority = 3,
        .OnClick = Call::Make<&LocateModule>(nullptr, building->Id()),
        .AutoDismiss = false});
}

// ---- Parcels ----

void OfferNotices::ResponseOnParcel(ActiveEngagement& parcel) { ShowParcel(&parcel); }

void OfferNotices::ShowParcel(Ref<ActiveEngagement> sent) {
    ActiveEngagement& parcel = *sent;
    if (parcel.IsDisposed() || parcel.NumContents() < 1) return;
    if (DelayUntilTutorialEnds(Call::Make<&OfferNotices::ShowParcel>(this, sent))) return;
    const Context* node = Context::Root().Exists(parcel.FullContextPath());
    if (!node) return;
    parcel.OnDisposed.Add<&OfferNotices::ForgetEndedParcels>(this);
    mParcels.push_back({&parcel, {}});
    mParcels.back().Notice.Show({.NoteType = fmt::format("{}-{}", PARCEL_NOTICE, parcel.Id()),
        .ScriptId = "parcel",
        .Message = node->Process("[textTheme.notifFirstLine]"),
        .MessageTarget = node->Process("[textTheme.notifSecondLine]"),
        .Priority = 2,
        .OnClick = Call::Make<&OpenDialog<PresentInitData, std::string_view>>(nullptr, parcel.Id()),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = false,
        .Template = "GameAssets/UI/Shared/Notifications/ParcelNotification.template",
        .ContextPath = "/" + parcel.FullContextPath()});
}

void OfferNotices::ForgetEndedParcels() {
    std::erase_if(mParcels, [](Parcel& parcel) {
        const Ref<ActiveEngagement> sent = parcel.Sent.Hold();
        if (sent && !sent->IsDisposed()) return false;
        parcel.Notice.Close();
        return true;
    });
}

}  // namespace qd
