// Work that is done in steps. Its owner calls `DoWork` once a frame until the work has completed or failed, and then
// drops it. Main thread.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

enum class WorkResult { Running, Completed, Failed };

class Worker : public Disposable {
public:
    virtual WorkResult DoWork() = 0;
    virtual void WorkerInfo(std::string& text) const;  // one line for the log
    // a line for this worker and each one below it
    virtual void HierarchyInfo(std::string& text, size_t indent = 0) const;
    // calls `callback` for this worker first, then for those below it
    virtual void ForAllWorkers(const std::function<void(Worker&)>& callback) { callback(*this); }
};

// Base of workers that run other workers. When it has ended, it drops its workers; those that were still running are
// neither stopped nor disposed.
class ContainerWorker : public Worker {
public:
    void HierarchyInfo(std::string& text, size_t indent = 0) const override;
    void ForAllWorkers(const std::function<void(Worker&)>& callback) override;
protected:
    explicit ContainerWorker(std::vector<Ref<Worker>> children) : mChildWorkers(std::move(children)) {}
    void AppendNameAndCount(std::string& text) const;
    WorkResult Fail(const Worker& child);  // logs which worker has failed, and drops all of them
    std::vector<Ref<Worker>> mChildWorkers;
};

// Runs its workers one after another, each for at least one frame. A failure ends all.
class SequentialWorker : public ContainerWorker {
public:
    explicit SequentialWorker(std::vector<Ref<Worker>> children) : ContainerWorker(std::move(children)) {}
    void WorkerInfo(std::string& text) const override { AppendNameAndCount(text); }
    WorkResult DoWork() override;
};

// Runs its workers side by side until all have completed or one fails.
class ParallelWorker : public ContainerWorker {
public:
    explicit ParallelWorker(std::vector<Ref<Worker>> children) : ContainerWorker(std::move(children)) {}
    void WorkerInfo(std::string& text) const override { AppendNameAndCount(text); }
    WorkResult DoWork() override;
};

// Runs its workers side by side until the first one completes or fails.
class TerminatingParallelWorker : public ContainerWorker {
public:
    explicit TerminatingParallelWorker(std::vector<Ref<Worker>> children) : ContainerWorker(std::move(children)) {}
    void WorkerInfo(std::string& text) const override { AppendNameAndCount(text); }
    WorkResult DoWork() override;
};

// Runs the second worker if the first one fails. Without a second worker, a failure counts as success.
class TryOrFailWorker : public ContainerWorker {
public:
    explicit TryOrFailWorker(Ref<Worker> tryWorker = nullptr, Ref<Worker> failWorker = nullptr);
    WorkResult DoWork() override;
private:
    bool mIsTrying;
};

// An exception of its child counts as a failure. It is passed to `onException`, or reported if there is none.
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
