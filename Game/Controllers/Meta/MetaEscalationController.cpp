#include "Game/Controllers/Meta/MetaEscalationController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/BaseMetaEscalationController.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/RootView.h"

namespace qd {

const LineTable<MetaEscalationController> MetaEscalationController::LINES{
    // which event of the base this is
    {decltype(LINES)::On<&MetaEscalationController::ResponseOnConstAttr>("ac")},
    // the present phase and how far the players have come
    {decltype(LINES)::On<&MetaEscalationController::ResponseOnPhase>("ph")},
    // the phase is over; CODE is -1 if the players have failed
    {decltype(LINES)::On<&MetaEscalationController::ResponseOnPhaseComplete>("phc")},
};

void MetaEscalationController::Init() {
    MetaObjectController::Init();
    Write({{"schId", ""}, {"catId", ""}, {"phase", ""}, {"reqRage", 0}, {"rage", 0}, {"waveIndex", -1},
        {"waveReqRage", 0}, {"waveCurRage", 0}, {"hasPhaseTimer", 0}});
    SetTimer(0);
}

void MetaEscalationController::ResponseOnConstAttr(LineSubject, Text scheduler, Text category) {
    Node().SetPlainText("schId", scheduler);
    Node().SetPlainText("catId", category);
    if (FindInfo()) return;
    // The base has the event's data, which may come later than the map.
    if (const Ref<BaseController> base = doors::RootView::Base()) {
        base->OnNewBaseObject.Add<&MetaEscalationController::AwaitInfo>(this);
        for (const auto& each : base->FindAllObjectsOf<BaseMetaEscalationController>()) AwaitInfo(*each);
    }
    mAwaitsInfo = true;
}

void MetaEscalationController::Dispose() {
    if (!IsDisposed() && mAwaitsInfo)
        log.Remote(
            "ERROR.MetaEscalationController.ResponseOnConstAttr", "Failed to find base data for meta escalation.");
    MetaObjectController::Dispose();
}

void MetaEscalationController::AwaitInfo(BaseObjectController& object) {
    if (dynamic_cast<BaseMetaEscalationController*>(&object))
        object.OnBaseProperty.Add<&MetaEscalationController::FindInfo>(this);
}

bool MetaEscalationController::FindInfo() {
    const auto* about = FindInBase<BaseMetaEscalationController>([this](const BaseMetaEscalationController& each) {
        return each.SchedulerId() == SchedulerId() && each.CategoryId() == CategoryId();
    });
    if (!about) return false;
    Node().SetItem("baseInfo", ">/" + about->FullContextStr());
    mAwaitsInfo = false;
    return true;
}

void MetaEscalationController::ResponseOnPhase(LineSubject, Text name, Text id, float time, float elapsed,
    std::optional<int> requiredRage, std::optional<int> rage, std::optional<int> wave,
    std::optional<int> waveRequiredRage, std::optional<int> waveRage) {
    const Phase old = std::exchange(mCurrentPhase, MetaEscalationUtils::PhaseNameToEnum(name));
    const std::string phase = ToText(mCurrentPhase);
    const bool hasTimer = time > 0 && time > elapsed;
    Write(
        {{"phase", phase}, {"phaseInfo", ">/" + FullContextStr() + ".baseInfo.phases." + phase + "." + std::string(id)},
            {"reqRage", requiredRage.value_or(0)}, {"rage", rage.value_or(0)}, {"waveIndex", wave.value_or(-1)},
            {"waveReqRage", waveRequiredRage.value_or(0)}, {"waveCurRage", waveRage.value_or(0)},
            {"hasPhaseTimer", hasTimer ? 1 : 0}});
    SetTimer(hasTimer ? time / 1000 : 0, elapsed / std::max(time, 1.f));
    if (!std::exchange(mIsReady, true)) Controller()->OnMetaEscalationReady.Raise(*this);
    if (old != mCurrentPhase) OnPhaseChanged.Raise(old, mCurrentPhase);
}

void MetaEscalationController::ResponseOnPhaseComplete(LineSubject, Text name, SkippedToken, int code) {
    using enum PhaseCompleteType;
    PhaseCompleteType result = code == -1 ? Fail : Abort;
    if (code >= 0) result = Success;
    OnPhaseCompleted.Raise(MetaEscalationUtils::PhaseNameToEnum(name), result);
}

}  // namespace qd
