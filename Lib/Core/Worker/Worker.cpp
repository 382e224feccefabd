/*
 * Runs work in steps: each call of DoWork does one step and answers Running, Completed or Failed.
 * Container workers pass the call on to their children and derive their own answer from the
 * results. A failed child ends a container through Fail, except in TryOrFailWorker, which moves on
 * to its second worker. The info methods describe a worker and its children as text.
 */
#include "Lib/Core/Worker/Worker.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

static constexpr Logger workerLog = Log::GetLoggerForClass<Worker>();

static std::string InfoOf(const Worker& worker) {
    std::string text;
    worker.WorkerInfo(text);
    return text;
}

// `typeid(*this)` gives the type of the actual object, so derived classes show their own name
// without an override.
void Worker::WorkerInfo(std::string& text) const { text += TypeName(typeid(*this)); }

void Worker::HierarchyInfo(std::string& text, size_t indent) const {
    text.append(indent, '\t') += '"';
    WorkerInfo(text);
    text += '"';
}

// ---- Workers that run several others ----

void ContainerWorker::AppendNameAndCount(std::string& text) const {
    Worker::WorkerInfo(text);
    AppendText(text += "(Children:", mChildWorkers.size());
    text += ')';
}

void ContainerWorker::HierarchyInfo(std::string& text, size_t indent) const {
    text.append(indent, '\t') += "{\n";
    Worker::HierarchyInfo(text, indent + 1);
    (text += ":\n").append(indent + 1, '\t') += "[\n";
    for (const auto& child : mChildWorkers) {
        if (&child != &mChildWorkers.front()) text += ",\n";
        child->HierarchyInfo(text, indent + 2);
    }
    (text += '\n').append(indent + 1, '\t') += "]\n";
    text.append(indent, '\t') += "}\n";
}

void ContainerWorker::ForAllWorkers(const std::function<void(Worker&)>& callback) {
    callback(*this);
    // Goes by index and holds a reference of its own, since the callback may change the list or
    // drop the child during the loop.
    for (size_t i = 0; i < mChildWorkers.size(); ++i) Ref(mChildWorkers[i])->ForAllWorkers(callback);
}

WorkResult ContainerWorker::Fail(const Worker& child) {
    workerLog.Error("Child worker failed: ", InfoOf(child));
    // The other children are dropped as well, so a later DoWork finds an empty list.
    mChildWorkers.clear();
    return WorkResult::Failed;
}

// One child gets one step per call, and the next child starts only in the following call. Three
// children that complete at once thus take three calls.
WorkResult SequentialWorker::DoWork() {
    if (IsDisposed() || mChildWorkers.empty()) return WorkResult::Completed;
    const Ref<Worker> child = mChildWorkers.front();
    const WorkResult result = child->DoWork();
    if (result == WorkResult::Failed) return Fail(*child);
    if (result == WorkResult::Completed) mChildWorkers.erase(mChildWorkers.begin());
    return mChildWorkers.empty() ? WorkResult::Completed : WorkResult::Running;
}

WorkResult ParallelWorker::DoWork() {
    if (IsDisposed()) return WorkResult::Completed;
    for (size_t i = 0; i < mChildWorkers.size();) {
        const Ref<Worker> child = mChildWorkers[i];
        const WorkResult result = child->DoWork();
        if (result == WorkResult::Failed) return Fail(*child);
        // The next child moves into position `i`, so `i` advances only past children that are
        // still running.
        if (result == WorkResult::Completed) mChildWorkers.erase(mChildWorkers.begin() + static_cast<ptrdiff_t>(i));
        else ++i;
    }
    return mChildWorkers.empty() ? WorkResult::Completed : WorkResult::Running;
}

// The first child that completes ends the whole group; children behind it get no step in that
// call.
WorkResult TerminatingParallelWorker::DoWork() {
    if (IsDisposed() || mChildWorkers.empty()) return WorkResult::Completed;
    for (size_t i = 0; i < mChildWorkers.size(); ++i) {
        const Ref<Worker> child = mChildWorkers[i];
        const WorkResult result = child->DoWork();
        if (result == WorkResult::Failed) return Fail(*child);
        if (result == WorkResult::Running) continue;
        workerLog.Info("Worker completed: ", InfoOf(*child));
        mChildWorkers.clear();
        return WorkResult::Completed;
    }
    return WorkResult::Running;
}

// Null workers are left out, so the first entry is the one to try exactly when mIsTrying is true.
TryOrFailWorker::TryOrFailWorker(Ref<Worker> tryWorker, Ref<Worker> failWorker)
    : ContainerWorker({}), mIsTrying(tryWorker != nullptr) {
    for (const auto& worker : {tryWorker, failWorker})
        if (worker) mChildWorkers.push_back(worker);
}

WorkResult TryOrFailWorker::DoWork() {
    if (mIsTrying) {
        const WorkResult result = Ref(mChildWorkers.front())->DoWork();
        if (result != WorkResult::Failed) return result;
        mIsTrying = false;
        // After this, the second worker gets its first step in the same call. Without a second
        // worker, the failure counts as Completed.
        mChildWorkers.erase(mChildWorkers.begin());
    }
    return mChildWorkers.empty() ? WorkResult::Completed : Ref(mChildWorkers.front())->DoWork();
}

// ---- Workers with one child or none

void TryCatchWorker::WorkerInfo(std::string& text) const {
    text += "TryCatch{";
    if (mChild) mChild->WorkerInfo(text);
    else text += "null";
    text += '}';
}

WorkResult TryCatchWorker::DoWork() {
    if (!mChild) return WorkResult::Completed;
    try {
        return Ref(mChild)->DoWork();
    } catch (const std::exception& error) {
        // Dropped before the callback, so a later DoWork returns Completed instead of running the
        // child again. A child that returns Failed without throwing doesn't get here, and its
        // result is passed on.
        mChild = nullptr;
        if (mExceptionCallback) mExceptionCallback->Process(error);
        else workerLog.Remote("CRITICAL.TryCatchWorker.DoWork", "Exception thrown while processing child: ", error);
        return WorkResult::Failed;
    }
}

WorkResult FailWorker::DoWork() {
    workerLog.Info("FailWorker ", InfoOf(*this), " failed :", mFailMessage);
    return WorkResult::Failed;
}

WorkResult RunCallWorker::DoWork() {
    // Emptied before the call, so the callback runs once even if it leads back into DoWork.
    if (const Ref<Call> call = std::exchange(mCallback, nullptr)) call->Process();
    return WorkResult::Completed;
}

WorkResult SleepWorker::DoWork() {
    // Expects one call per frame. With 0.05 seconds and frames of 0.02, the rest goes to 0.03,
    // 0.01 and -0.01, so the third call completes. TimeScale has no influence.
    mTimeRemaining -= TimeManager::GetDt();
    return mTimeRemaining <= 0 ? WorkResult::Completed : WorkResult::Running;
}

}  // namespace qd
