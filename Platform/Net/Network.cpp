#include "Platform/Net/Network.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Console.h"
#include "Platform/Net/IoContext.h"
#include <asio/io_context.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
#include <cassert>
#include <csignal>
#include <future>
#include <mutex>
#include <openssl/ssl.h>
#include <semaphore>
#include <thread>

namespace qd {

class NetworkThread {
public:
    // Never destroyed, since other threads may still close streams at the program's end.
    static NetworkThread& Get() {
        // OpenSSL must be initialised before the thread starts. It then cleans up only after the thread has ended.
        static const int tls = OPENSSL_init_ssl(0, nullptr);
        static_cast<void>(tls);
        static NetworkThread& network = *new NetworkThread;

        static const struct Ending {
            ~Ending() {
                network.mContext.stop();
                network.mResumed.release();  // if the thread is paused, it must continue before it can end
                network.mThread.join();
            }
        } ending;

        return network;
    }

    void Add(double time, NetworkTimer& deadline) {
        assert(Network::IsHere());
        deadline.mPlace = mDeadlines.emplace(time, &deadline);
        if (deadline.mPlace == mDeadlines.begin()) Wait();
    }

    void Remove(NetworkTimer& deadline) {
        assert(Network::IsHere());
        mDeadlines.erase(deadline.mPlace);
    }

    bool RunDue() {
        constexpr double CLOCK_ERROR = 1e-6;
        bool hasRun = false;
        while (!mDeadlines.empty() && mDeadlines.begin()->first < Clock::Seconds() + CLOCK_ERROR) {
            hasRun = true;
            NetworkTimer& due = *mDeadlines.begin()->second;
            mDeadlines.erase(due.mPlace);
            const auto work = std::exchange(due.mWork, nullptr);
            try {
                work();
            } catch (...) {
                Console::Caught("Network");
            }
        }
        return hasRun;
    }

    bool RunDeadlines() {
        bool hasRun = false, wasDue = false;
        for (bool isDue = RunDue(); isDue || RunReady(); isDue = RunDue()) hasRun = true, wasDue |= isDue;
        if (wasDue) Wait();
        return hasRun;
    }

    bool RunReady() {
        try {
            return mContext.poll() > 0;
        } catch (...) {
            Console::Caught("Network");
            return true;
        }
    }

    void SetPaused(bool isPaused) {
        if (!isPaused) {
            const std::lock_guard turn(mTurn);
            mWorker = mThread.get_id();
            return mResumed.release();
        }
        Network::Post([this] {
            mTimer.cancel();
            mWorker = std::thread::id();
            mPaused.release();
            mResumed.acquire();
            Wait();
        });
        mPaused.acquire();
    }

    void RunForPausedThread() {
        if (mWorker == mThread.get_id()) return;
        const std::lock_guard turn(mTurn);
        if (mWorker == mThread.get_id()) return;  // the pause has ended while this thread waited for the lock
        mWorker = std::this_thread::get_id();
        while (RunReady()) {}
        mWorker = std::thread::id();
    }

    asio::io_context mContext{1};
private:
    void RunAll() {
        // Writing to a broken connection raises SIGPIPE, which would end the program. With this signal blocked, only
        // the write fails.
        sigset_t pipe;
        sigemptyset(&pipe);
        sigaddset(&pipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &pipe, nullptr);
        while (!mContext.stopped()) {
            try {
                mContext.run();
            } catch (...) {
                Console::Caught("Network");
            }
        }
    }

    // Sets the timer to the earliest deadline.
    void Wait() {
        if (mDeadlines.empty() || mWorker != mThread.get_id()) return;
        // The shortest time for which the timer is set. Without it, the timer would end again and again without a pause
        // if a test has stopped the clock just before a deadline.
        constexpr double SHORTEST_WAIT = 1e-3;
        const double seconds = std::clamp(mDeadlines.begin()->first - Clock::Seconds(), SHORTEST_WAIT, 1e6);
        mTimer.expires_after(
            std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(seconds)));
        mTimer.async_wait([this](std::error_code error) {
            if (!error) RunDue(), Wait();
        });
    }

    asio::executor_work_guard<asio::io_context::executor_type> mWork{mContext.get_executor()};
    asio::steady_timer mTimer{mContext};
    std::multimap<double, NetworkTimer*> mDeadlines;
    std::binary_semaphore mPaused{0}, mResumed{0};
    // while the network's thread is paused, the thread that holds this lock does the network's work instead
    std::mutex mTurn;
public:
    std::thread mThread{&NetworkThread::RunAll, this};  // declared last, since the thread uses all other members
    std::atomic<std::thread::id> mWorker = mThread.get_id();
};

asio::io_context& IoContext() { return NetworkThread::Get().mContext; }

bool Network::IsHere() { return NetworkThread::Get().mWorker == std::this_thread::get_id(); }

void Network::Post(std::function<void()> work) { asio::post(IoContext(), std::move(work)); }

void Network::Run(const std::function<void()>& work) {
    if (IsHere()) return work();
    std::packaged_task<void()> task(work);
    Post([&] { task(); });
    NetworkThread::Get().RunForPausedThread();
    task.get_future().get();
}

bool Network::RunDeadlines() {
    bool hasRun = false;
    Run([&] { hasRun = NetworkThread::Get().RunDeadlines(); });
    return hasRun;
}

void Network::SetPaused(bool isPaused) { NetworkThread::Get().SetPaused(isPaused); }

void NetworkTimer::Set(double secondsFromNow, std::function<void()> work) {
    Clear();
    mWork = std::move(work);
    NetworkThread::Get().Add(Clock::Seconds() + secondsFromNow, *this);
}

void NetworkTimer::Clear() {
    // `work` may hold the last reference to the object that owns this timer. So `work` is destroyed last.
    const auto work = std::exchange(mWork, nullptr);
    if (work) NetworkThread::Get().Remove(*this);
}

}  // namespace qd
