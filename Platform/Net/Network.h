#pragma once
#include <functional>
#include <map>

namespace qd {

// The thread that does the work of all sockets. It starts when it is first needed.
class Network {
public:
    static bool IsHere();
    // runs `work` on the network's thread, in the order of the calls; any thread can call this
    static void Post(std::function<void()> work);
    static void Run(const std::function<void()>& work);  // like `Post`, but waits until the work is done
    // For tests that have moved the clock: calls all functions whose time has come. Returns false if there were none.
    static bool RunDeadlines();
    // For tests: stops the network's thread. Threads that wait in `Run` then do its work.
    static void SetPaused(bool isPaused);
};

// Calls a function on the network's thread at a given time. Setting, clearing or destroying the deadline cancels the
// call. Only the network's thread may use this class.
class NetworkTimer {
public:
    NetworkTimer() = default;
    NetworkTimer(const NetworkTimer&) = delete;
    ~NetworkTimer() { Clear(); }
    void Set(double secondsFromNow, std::function<void()> work);
    void Clear();
    bool IsSet() const { return mWork != nullptr; }
private:
    friend class NetworkThread;
    std::function<void()> mWork;
    std::multimap<double, NetworkTimer*>::iterator mPlace;
};

}  // namespace qd
