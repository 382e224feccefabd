#include "Game/Controllers/Base/Store/PurchaseManagerController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/GameData/ContextUtils.h"

namespace qd {

// ---- Parcels ----

ActiveEngagement::ActiveEngagement(PurchaseManagerController& owner, std::string_view id)
    : mOwner(&owner), mId(id), mPath(owner.FullContextStr() + ".eng." + std::string(id)) {}

void ActiveEngagement::Refresh() const {
    if (const Ref<PurchaseManagerController> owner = mOwner.Hold(); owner && !owner->IsDisposed())
        owner->Comms()->RefreshEngagementReward(owner->Id(), mId);
}

void ActiveEngagement::RequestClaim() const {
    if (const Ref<PurchaseManagerController> owner = mOwner.Hold(); owner && !owner->IsDisposed())
        owner->Comms()->ClaimEngagementReward(owner->Id(), mId);
}

void ActiveEngagement::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    OnDisposed.Raise();
}

// ---- Promotions ----

static constexpr std::string_view NEW_OFFERS = "hud.hasNewOffers";  // the mark on the store's button

const LineTable<PurchaseManagerController> PurchaseManagerController::EVENTS(
    {
        // the looks of a parcel
        {decltype(EVENTS)::On<&PurchaseManagerController::ResponseOnThemes>("edt")},
        // the player can take the parcel for so many seconds
        {decltype(EVENTS)::On<&PurchaseManagerController::ResponseOnData>("edf")},
        // the parcel is gone
        {decltype(EVENTS)::On<&PurchaseManagerController::ResponseOnDelete>("de")},
        // removes an extra from the offer that opens by itself
        {decltype(EVENTS)::On<&PurchaseManagerController::ResponseOnClearBonus>("cfob")},
    },
    2);

PurchaseManagerController::PurchaseManagerController()
    : SaleNoticeController({"featuredOffer.groupId", "featuredOffer.iamTagTheme", "featuredOffer.iamTagParam",
          "featuredOffer.iamTagText", "featuredOffer.remainingTime", "featuredOffer.iamTimer"}) {}

void PurchaseManagerController::Init() {
    SaleNoticeController::Init();
    Write({{"featuredOffer.price", "0"}, {"rootPath", ""}, {"featuredOffer.coins", 0}});
    Context::Root().SetItem(NEW_OFFERS, 0);
}

void PurchaseManagerController::Dispose() {
    if (IsDisposed()) return;
    for (const auto& [id, engagement] : std::exchange(mActiveEngagements, {})) engagement->Dispose();
    SaleNoticeController::Dispose();
}

void PurchaseManagerController::OnPropertySet(Text name, const Value& value) {
    if (int count = 0; name == "hasNewOffers" && value.Read(count)) Context::Root().SetItem(NEW_OFFERS, count);
    SaleNoticeController::OnPropertySet(name, value);
}

void PurchaseManagerController::OnNotifTypeChanged() {
    if (const Ref<BaseController> base = Controller()) base->OnOfferNotifChanged.Raise(*this);
}

void PurchaseManagerController::ResponseOnThemes(LineSubject, Text id, Text image, Text text) {
    const Ref<Context> node = Node().Get("eng." + std::string(id));
    GameContextUtils::CreateRedirect(image, "dialog.engagementImageTheme", *node, "imageTheme",
        ">!/dialog.engagementImageTheme.ENG_IMG_THM_DEFAULT", true);
    GameContextUtils::CreateRedirect(text, "dialog.engagementTextTheme", *node, "textTheme",
        ">!/dialog.engagementTextTheme.ENG_TXT_THM_DEFAULT", true);
}

// A parcel is a gift with several items. If it contains all pieces of a blueprint, the player sees the finished item
// instead of the pieces. Also removes items that are left from an earlier parcel with the same id.
static void MergeBlueprintPieces(Context& parcel) {
    const int count = parcel.GetValueOrElse("contentLen", 0);
    for (int i = count; parcel.Exists("itms." + std::to_string(i)); ++i) parcel.ClearData("itms." + std::to_string(i));
    for (const int i : ContextUtils::NumberedKeys(parcel.Exists("itms"), count)) {
        const std::string place = "itms." + std::to_string(i);
        Context* item = parcel.Exists(place);
        if (item && !item->Exists("type")) {  // the item isn't in the definitions
            parcel.ClearData(place);
            continue;
        }
        const int pieces = item && item->GetValueOrElse("type.tag", "") == "Blueprint"
            ? item->GetValueOrElse("type.pieces", 0)
            : 0;
        if (pieces < 1 || item->GetValueOrElse("quantity", 0) < pieces || !item->Exists("type.completedItem")) continue;
        item->SetItem("type", ">!/objects." + item->GetValueOrElse("type.type", "") + ".completedItem");
        item->SetItem("quantity", 1);
    }
}

void PurchaseManagerController::ResponseOnData(LineSubject, Text id, float seconds) {
    const std::string place = "eng." + std::string(id);
    if (!Node().Exists(place)) return;
    // without a theme from the server, the parcel has the default look
    if (!Node().Exists(place + ".textTheme")) ResponseOnThemes({}, id, {}, {});
    MergeBlueprintPieces(Node().At(place));
    Ref<ActiveEngagement>& engagement = mActiveEngagements[std::string(id)];
    const bool isNew = !engagement;
    if (isNew) engagement = New<ActiveEngagement>(*this, id);
    std::unique_ptr<Countdown>& timer = mTimers[std::string(id)];
    if (!timer) timer = std::make_unique<Countdown>(*this, place + ".saleTimer");
    timer->Start(seconds, 0, Call::Make<&PurchaseManagerController::End>(this, id));
    const Ref<ActiveEngagement> told = engagement;
    told->OnLoaded.Raise();
    const Ref<BaseController> base = isNew ? Controller() : nullptr;
    if (base && !told->IsDisposed()) base->OnNewEngagement.Raise(*told);
}

void PurchaseManagerController::ResponseOnDelete(LineSubject, Text id) {
    doors::RootView::OnOrderAnswered.Raise();
    End(id);
}

void PurchaseManagerController::End(Text id) {
    const auto found = mActiveEngagements.find(id);
    if (found == mActiveEngagements.end()) return;
    const Ref<ActiveEngagement> engagement = found->second;
    mActiveEngagements.erase(found);
    if (const auto timer = mTimers.find(engagement->Id()); timer != mTimers.end()) timer->second->End();
    engagement->Dispose();
}

}  // namespace qd
