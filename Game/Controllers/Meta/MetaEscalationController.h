#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Utils/MetaUtils.h"

namespace qd {

class BaseObjectController;

// An event on a map that gets harder from phase to phase. This object has the current phase and its timer.
class MetaEscalationController : public MetaObjectController {
public:
    using Phase = MetaEscalationUtils::Phase;
    enum class PhaseCompleteType { Success, Fail, Abort };

    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    std::string SchedulerId() const { return Node().GetValueOrElse("schId", ""); }
    std::string CategoryId() const { return Node().GetValueOrElse("catId", ""); }
    Phase CurrentPhase() const { return mCurrentPhase; }
    bool IsReady() const { return mIsReady; }  // the server has sent the first phase

    Event<Phase, Phase> OnPhaseChanged;
    Event<Phase, PhaseCompleteType> OnPhaseCompleted;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaEscalationController>();
    static const LineTable<MetaEscalationController> LINES;
    void ResponseOnConstAttr(LineSubject, Text scheduler, Text category);
    void AwaitInfo(BaseObjectController& object);
    bool FindInfo();
    void ResponseOnPhase(LineSubject, Text name, Text id, float time, float elapsed, std::optional<int> requiredRage,
        std::optional<int> rage, std::optional<int> wave, std::optional<int> waveRequiredRage,
        std::optional<int> waveRage);
    void ResponseOnPhaseComplete(LineSubject, Text name, SkippedToken, int code);
    Phase mCurrentPhase = Phase::Idle;
    bool mIsReady = false, mAwaitsInfo = false;
};

}  // namespace qd
