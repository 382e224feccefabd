// Tasks that are done in steps. Call `DoWork` once a frame until the task has completed or failed. Main thread.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

enum class WorkResult { Running, Completed, Failed };

class Worker : public Disposable {
public:
    virtual WorkResult DoWork() = 0;
    virtual void WorkerInfo(std::string& text) const;  // appends one line for the log
    // Appends a line for this worker and for each of its children.
    virtual void HierarchyInfo(std::string& text, size_t indent = 0) const;
    // Calls `callback` for this worker first, then for its children.
    virtual void ForAllWorkers(const std::function<void(Worker&)>& callback) { callback(*this); }
};

// Base class of workers that run other workers. At the end it releases these workers, but doesn't stop or dispose those
// that are still running.
class ContainerWorker : public Worker {
public:
    void HierarchyInfo(std::string& text, size_t indent = 0) const override;
    void ForAllWorkers(const std::function<void(Worker&)>& callback) override;
protected:
    explicit ContainerWorker(std::vector<Ref<Worker>> children) : mChildWorkers(std::move(children)) {}
    void AppendNameAndCount(std::string& text) const;
    WorkResult Fail(const Worker& child);  // logs which worker has failed, and releases all workers
    std::vector<Ref<Worker>> mChildWorkers;
};

// Runs its workers one after another. Each takes at least one frame. If one fails, the rest don't run.
class SequentialWorker : public ContainerWorker {
public:
    explicit SequentialWorker(std::vector<Ref<Worker>> children) : ContainerWorker(std::move(children)) {}
    void WorkerInfo(std::string& text) const override { AppendNameAndCount(text); }
    WorkResult DoWork() override;
};

// Runs its workers at the same time, until all have completed or one has failed.
class ParallelWorker : public ContainerWorker {
public:
    explicit ParallelWorker(std::vector<Ref<Worker>> children) : ContainerWorker(std::move(children)) {}
    void WorkerInfo(std::string& text) const override { AppendNameAndCount(text); }
    WorkResult DoWork() override;
};

// Runs its workers at the same time, until the first one has completed or failed.
class TerminatingParallelWorker : public ContainerWorker {
public:
    explicit TerminatingParallelWorker(std::vector<Ref<Worker>> children) : ContainerWorker(std::move(children)) {}
    void WorkerInfo(std::string& text) const override { AppendNameAndCount(text); }
    WorkResult DoWork() override;
};

// Runs the second worker if the first one fails. Without a second worker, it completes in any case.
class TryOrFailWorker : public ContainerWorker {
public:
    explicit TryOrFailWorker(Ref<Worker> tryWorker = nullptr, Ref<Worker> failWorker = nullptr);
    WorkResult DoWork() override;
private:
    bool mIsTrying;
};

// Turns an exception of its child into a failure. The exception is passed to `onException`, or reported if that is
// null.
class TryCatchWorker : public Worker {
public:
    using ExceptionCall = Ref<CallWith<const std::exception&>>;
    explicit TryCatchWorker(Ref<Worker> child, ExceptionCall onException = nullptr)
        : mChild(std::move(child)), mExceptionCallback(std::move(onException)) {}
    void WorkerInfo(std::string& text) const override;
    WorkResult DoWork() override;
private:
    Ref<Worker> mChild;
    ExceptionCall mExceptionCallback;
};

class FailWorker : public Worker {
public:
    explicit FailWorker(std::string_view failMessage) : mFailMessage(failMessage) {}
    WorkResult DoWork() override;
private:
    std::string mFailMessage;
};

class RunCallWorker : public Worker {
public:
    explicit RunCallWorker(Ref<Call> callback) : mCallback(std::move(callback)) {}
    WorkResult DoWork() override;
private:
    Ref<Call> mCallback;
};

class SkipWorker : public Worker {
public:
    explicit SkipWorker(int numFrames = 1) : mSkipFrames(numFrames) {}
    WorkResult DoWork() override { return --mSkipFrames < 1 ? WorkResult::Completed : WorkResult::Running; }
private:
    int mSkipFrames;
};

class SleepWorker : public Worker {
public:
    explicit SleepWorker(float seconds) : mTimeRemaining(seconds) {}
    WorkResult DoWork() override;
private:
    double mTimeRemaining;
};

}  // namespace qd
