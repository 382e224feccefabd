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
#include <openssl/ssl.h>
#include <thread>

namespace qd {

class NetworkThread {
public:
    // Never ends, since other threads may still close a stream while statics do; its thread ends with the program.
    static NetworkThread& Get() {
        static const int tls = OPENSSL_init_ssl(0, nullptr);  // what begins first ends last: after the thread
        static_cast<void>(tls);
        static NetworkThread& network = *new NetworkThread;

        static const struct Ending {
            ~Ending() {
                network.mContext.stop();
                network.mThread.join();
            }
        } ending;

        return network;
    }

    void Add(double time, Deadline& deadline) {
        assert(Network::IsHere());
        deadline.mPlace = mDeadlines.emplace(time, &deadline);
        if (deadline.mPlace == mDeadlines.begin()) Wait(time - Clock::Seconds());
    }

    void Remove(Deadline& deadline) {
        assert(Network::IsHere());
        mDeadlines.erase(deadline.mPlace);
    }

    void RunDue() {
        while (!mDeadlines.empty()) {
            const double left = mDeadlines.begin()->first - Clock::Seconds();
            if (left > 0) return Wait(left);
            Deadline& due = *mDeadlines.begin()->second;
            mDeadlines.erase(due.mPlace);
            const auto work = std::exchange(due.mWork, nullptr);
            try {
                work();
            } catch (...) {
                Console::Caught("Network");  // the others are still due
            }
        }
    }

    asio::io_context mContext{1};
private:
    void RunAll() {
        sigset_t pipe;  // writing to a connection that was cut is an error, not the end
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

    void Wait(double seconds) {
        mTimer.expires_after(std::chrono::duration_cast<std::chrono::nanoseconds>(
            std::chrono::duration<double>(std::min(seconds, 1e6))));
        mTimer.async_wait([this](std::error_code error) {
            if (!error) RunDue();
        });
    }

    asio::executor_work_guard<asio::io_context::executor_type> mWork{mContext.get_executor()};
    asio::steady_timer mTimer{mContext};
    std::multimap<double, Deadline*> mDeadlines;
public:
    std::thread mThread{&NetworkThread::RunAll, this};  // last: it uses the others
};

asio::io_context& IoContext() { return NetworkThread::Get().mContext; }

bool Network::IsHere() { return NetworkThread::Get().mThread.get_id() == std::this_thread::get_id(); }

void Network::Post(std::function<void()> work) { asio::post(IoContext(), std::move(work)); }

void Network::Run(const std::function<void()>& work) {
    if (IsHere()) return work();
    std::packaged_task<void()> task(work);
    Post([&] { task(); });
    task.get_future().get();
}

void Network::LookAtClock() {
    Run([] { NetworkThread::Get().RunDue(); });
}

void Deadline::Set(double secondsFromNow, std::function<void()> work) {
    Clear();
    mWork = std::move(work);
    NetworkThread::Get().Add(Clock::Seconds() + secondsFromNow, *this);
}

void Deadline::Clear() {
    const auto work = std::exchange(mWork, nullptr);  // may hold the owner's last reference
    if (work) NetworkThread::Get().Remove(*this);
}

}  // namespace qd
