#include "Platform/Base/Workers.h"
#include "Platform/Base/Console.h"
#include <condition_variable>
#include <deque>
#include <thread>

namespace qd {

class WorkerThreads {
public:
    WorkerThreads() {
        // Leaves one core to the main thread.
        const size_t count = std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1;
        while (mThreads.size() < count) mThreads.emplace_back([this] { Work(); });
    }

    ~WorkerThreads() {
        {
            std::lock_guard lock(mLock);
            mEnds = true;
        }
        mChanged.notify_all();
        for (std::thread& thread : mThreads) thread.join();
    }

    void Add(std::function<void()> work) {
        {
            std::lock_guard lock(mLock);
            mWaiting.push_back(std::move(work));
        }
        mChanged.notify_one();
    }

    void Drop() {
        // Declared before the lock, so that the lock is released first. Destroying the functions may take long.
        std::deque<std::function<void()>> dropped;
        std::lock_guard lock(mLock);
        dropped.swap(mWaiting);
    }

    void SetPaused(bool isPaused) {
        {
            std::lock_guard lock(mLock);
            mIsPaused = isPaused;
        }
        mChanged.notify_all();
        Finish();  // waits for the functions that are still running
    }

    bool ArePaused() {
        std::lock_guard lock(mLock);
        return mIsPaused;
    }

    void Finish() {
        std::unique_lock lock(mLock);
        while (!mWaiting.empty() || mBusy > 0)
            if (mIsPaused && !mWaiting.empty()) RunNext(lock);
            else mIdle.wait(lock);
    }

private:
    void Work() {
        std::unique_lock lock(mLock);
        for (;;) {
            mChanged.wait(lock, [this] { return mEnds || (!mIsPaused && !mWaiting.empty()); });
            if (mEnds) return;
            RunNext(lock);
        }
    }

    void RunNext(std::unique_lock<std::mutex>& lock) {
        std::function<void()> work = std::move(mWaiting.front());
        mWaiting.pop_front();
        ++mBusy;
        lock.unlock();
        try {
            work();
        } catch (const std::exception& error) {
            Console::Write(Console::Level::EXCEPTION, std::string("Workers: ") + error.what());
        }
        work = nullptr;
        lock.lock();
        if (--mBusy == 0) mIdle.notify_all();
    }

    std::mutex mLock;
    std::condition_variable mChanged, mIdle;
    std::deque<std::function<void()>> mWaiting;
    int mBusy = 0;
    bool mEnds = false, mIsPaused = false;
    std::vector<std::thread> mThreads;
};

static WorkerThreads& Threads() {
    static WorkerThreads threads;
    return threads;
}

void Workers::Run(std::function<void()> work) { Threads().Add(std::move(work)); }

void Workers::SetPaused(bool isPaused) { Threads().SetPaused(isPaused); }

bool Workers::ArePaused() { return Threads().ArePaused(); }

void Workers::Finish() { Threads().Finish(); }

void Workers::Cancel() {
    Threads().Drop();
    Threads().Finish();
}

}  // namespace qd
