#pragma once
#include <functional>
#include <map>

namespace qd {

// The one thread that runs all sockets. It starts when it is first used.
class Network {
public:
    static bool IsHere();
    static void Post(std::function<void()> work);        // runs work on the network's thread, in order; from any thread
    static void Run(const std::function<void()>& work);  // the same, but waits until the work is done
    // For tests that have moved the clock: runs the work that is due, and all that follows from it at once. Returns
    // false if there was none.
    static bool RunDeadlines();
    // For tests: while the network's thread is paused, its work is done by each thread that waits in `Run`.
    static void SetPaused(bool isPaused);
};

// Runs work on the network's thread at a given time. Setting, clearing or destroying the deadline cancels the earlier
// work. Only that thread may use it.
class Deadline {
public:
    Deadline() = default;
    Deadline(const Deadline&) = delete;
    ~Deadline() { Clear(); }
    void Set(double secondsFromNow, std::function<void()> work);
    void Clear();
    bool IsSet() const { return mWork != nullptr; }
private:
    friend class NetworkThread;
    std::function<void()> mWork;
    std::multimap<double, Deadline*>::iterator mPlace;
};

}  // namespace qd
