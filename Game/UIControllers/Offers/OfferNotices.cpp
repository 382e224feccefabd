#include "Game/UIControllers/Offers/OfferNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/FWRController.h"
#include "Game/Controllers/Base/Store/PurchaseManagerController.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/QuietMomentProcess.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view GIFTS_NOTICE = "Gifts", PARCEL_NOTICE = "Engagement";

OfferNotices::OfferNotices(BaseController& base) {
    base.OnFWROpen.Add<&OfferNotices::ResponseOnGifts>(this);
    base.OnFWRTimerUpdated.Add<&OfferNotices::ResponseOnGiftTimer>(this);
    base.OnFWRTimerCompleted.Add<&OfferNotices::ResponseOnGiftTimerEnd>(this);
    base.OnNewEngagement.Add<&OfferNotices::ResponseOnParcel>(this);
}

void OfferNotices::Dispose() {
    Scheduler::Inst().SafeUnregisterAndDispose(mQuietMoment);
    Disposable::Dispose();
}

// ---- Gifts of the first visits ----

// Nothing opens under the player's finger.
void OfferNotices::ResponseOnGifts(FWRController&, float, bool) {
    if (mQuietMoment) return;
    mQuietMoment = New<QuietMomentProcess>(Call::Make<&OfferNotices::OpenGifts>(this));
    Scheduler::Inst().Register(mQuietMoment);
}

void OfferNotices::OpenGifts() {
    Scheduler::Inst().SafeUnregisterAndDispose(mQuietMoment);
    mGifts.Close();
    OpenDialog<FWRDialogInitData>();
}

void OfferNotices::ResponseOnGiftTimer(FWRController& gifts) {
    mGifts.Show({.NoteType = std::string(GIFTS_NOTICE),
        .ScriptId = "gifts",
        .Message = Context::Root().Process("[/s.notification_gift_next]"),
        .Priority = 3,
        .OnClick = Call::Make<&OpenDialog<FWRDialogInitData>>(nullptr),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds()),
        .Template = "GameAssets/UI/Shared/Notifications/Gift-Notification.template",
        .ContextPath = "/" + gifts.FullContextStr()});
}

void OfferNotices::ResponseOnGiftTimerEnd(FWRController&) { mGifts.Close(); }

// ---- Parcels ----

void OfferNotices::ResponseOnParcel(ActiveEngagement& parcel) {
    if (parcel.NumContents() < 1) return;
    const Context* node = Context::Root().Exists(parcel.FullContextPath());
    if (!node) return;
    parcel.OnDisposed.Add<&OfferNotices::CloseParcels>(this);
    HUDNotificationManager::Tell({.NoteType = std::string(PARCEL_NOTICE),
        .ScriptId = "parcel",
        .Message = node->Process("[textTheme.notifFirstLine]"),
        .MessageTarget = node->Process("[textTheme.notifSecondLine]"),
        .Priority = 2,
        .OnClick = Call::Make<&OpenDialog<EngagementInitData, std::string_view>>(nullptr, parcel.Id()),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = false,
        .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds())});
}

void OfferNotices::CloseParcels() {
    if (HUDNotificationManager* notices = HUDNotificationManager::Current())
        notices->RemoveAllNotificationsByType(PARCEL_NOTICE);
}

}  // namespace qd
