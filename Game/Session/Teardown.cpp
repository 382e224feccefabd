#include "Game/Session/Teardown.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

constexpr size_t KEPT_REASONS = 5;

void Teardown::Begin(std::string_view reason, Ref<Call> afterwards) {
    log.Info("The session ends: ", reason);
    const bool isFirst = !mIsUnderWay.exchange(true);
    // calls that wait for something to load aren't processed any more
    if (isFirst) MultiStageCallback::IncrementReloadCount();
    ThreadManager::RunInMainThread(
        [self = WeakRef(this), reason = std::string(reason), afterwards = std::move(afterwards), isFirst] {
            if (const Ref<Teardown> teardown = self.Hold(); teardown && !teardown->IsDisposed())
                teardown->OnReported(reason, afterwards, isFirst);
        });
}

void Teardown::OnReported(const std::string& reason, const Ref<Call>& afterwards, bool isFirst) {
    mReasons.push_back("[" + OSTime::LocalTimeInHoursAndMinutes(OSTime::CurrentLocalTime()) + "]  Reason: " + reason);
    if (mReasons.size() > KEPT_REASONS) mReasons.pop_front();
    if (!isFirst) return;
    mHasBegun = true;
    mAfterwards = afterwards;
}

void Teardown::RunStage() {
    const Ref<Call> stage = mStages[mNext++];
    try {
        stage->Process();
        // The other stages must still run.
    } catch (const std::exception& error) {
        log.Remote("CRITICAL.Game.Teardown", "Stage ", mNext, ": ", error);
    }
}

bool Teardown::Update() {
    if (!mHasBegun) return false;
    RunStage();
    if (mNext < mStages.size()) return true;
    mNext = 0;
    mHasBegun = false;
    mIsUnderWay = false;
    if (const Ref<Call> afterwards = std::exchange(mAfterwards, nullptr)) afterwards->Process();
    return true;
}

void Teardown::RunAllStages() {
    mIsUnderWay = true;
    mAfterwards = nullptr;
    while (mNext < mStages.size()) RunStage();
}

void Teardown::Dispose() {
    Disposable::Dispose();
    mStages.clear();  // the stages refer to the owner of this object, which could otherwise never be deleted
    mAfterwards = nullptr;
    mHasBegun = false;
}

}  // namespace qd
