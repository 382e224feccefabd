#include "Game/Controllers/Base/Ships/OpenDesignRequest.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Event/AnswerTimeout.h"

namespace qd {

bool OpenDesignRequest::Ask(Text idOrType, bool isRefit) {
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<ShipFactoryController> factory = base
        ? base->GetMainBaseObject<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY)
        : nullptr;
    if (IsWaiting() || !factory || idOrType.empty()) return false;
    const Ref<BaseShipController> ship = isRefit ? base->FindObj<BaseShipController>(idOrType) : nullptr;
    if (isRefit && !ship) return false;
    mAwaited = idOrType;
    mGivenUp.clear();
    mFactoryId = factory->Id();
    sLatest = this;
    base->OnNewEditHull.Remove<&OpenDesignRequest::OnNewEditHull>(this);
    base->OnNewEditHull.Add<&OpenDesignRequest::OnNewEditHull>(this);
    doors::RootView::OnActionDenied.Remove<&OpenDesignRequest::OnActionDenied>(this);
    doors::RootView::OnActionDenied.Add<&OpenDesignRequest::OnActionDenied>(this);
    mIsNoAnswerShown = false;
    StartTimer(PendingOrder::TIMEOUT);
    // The ship's last request for a design may still be open, and would block this one.
    Context::Root().SetItem(BaseController::EDIT_HULL_REQUEST_CONTEXT, 0);
    if (ship) ship->RefitHull(mFactoryId);
    else factory->EditNewHull(idOrType);
    return true;
}

void OpenDesignRequest::StartTimer(double seconds) {
    // the timer keeps this object alive until it ends
    mTimer = New<AnswerTimeout>(Call::Make<&OpenDesignRequest::OnTimeout>(this), seconds);
}

void OpenDesignRequest::Dispose() {
    if (sLatest == this) sLatest = nullptr;
    Disposable::Dispose();
}

void OpenDesignRequest::Leave() {
    if (!IsWaiting() && mGivenUp.empty()) return Dispose();
    mIsLeft = true;
    if (IsWaiting()) mGivenUp = std::exchange(mAwaited, {});
    StartTimer(PendingOrder::MAX_WAIT);
}

bool OpenDesignRequest::IsAnswerTo(const EditHullController& design, const std::string& awaited) const {
    const std::string original = design.Node().GetValueOrElse("_inherits.Id", "");
    return !awaited.empty() && !original.empty()
        && (original == awaited || design.Node().GetValueOrElse("_inherits.type.type", "") == awaited);
}

void OpenDesignRequest::OnNewEditHull(Text id) {
    const Ref<EditHullController> design = FindInBase<EditHullController>(id);
    if (!design) return;
    if (IsAnswerTo(*design, mAwaited)) {
        mAwaited.clear();
        mTimer = nullptr;
        HideNoAnswer();
        OnOpened.Raise(*design);
    } else if (IsAnswerTo(*design, mGivenUp)) {
        mGivenUp.clear();
        HideNoAnswer();
        const bool isLatest = !sLatest || sLatest == this;
        if (isLatest) design->Cancel();
        else design->Dispose();  // the server has already replaced this design
        if (mIsLeft) Dispose();
    }
}

void OpenDesignRequest::OnActionDenied(Text id, Text /*reason*/) {
    if (id != mFactoryId || (!IsWaiting() && !mIsLeft)) return;
    mAwaited.clear();
    mGivenUp.clear();
    HideNoAnswer();
    if (mIsLeft) return Dispose();
    mTimer = nullptr;
    OnFailed.Raise();
}

void OpenDesignRequest::OnTimeout() {
    if (mIsLeft) return Dispose();
    if (!std::exchange(mIsNoAnswerShown, true)) {
        StartTimer(PendingOrder::MAX_WAIT - PendingOrder::TIMEOUT);
        return PendingOrder::ShowNoAnswer();
    }
    mGivenUp = std::exchange(mAwaited, {});
    OnFailed.Raise();
}

void OpenDesignRequest::HideNoAnswer() {
    if (std::exchange(mIsNoAnswerShown, false)) PendingOrder::HideNoAnswer();
}

}  // namespace qd
