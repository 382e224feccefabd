#pragma once
#include <functional>
#include <map>

namespace qd {

// The one thread that runs all sockets. It begins with the first use.
class Network {
public:
    static bool IsHere();
    static void Post(std::function<void()> work);        // runs work on the network's thread, in order; from any thread
    static void Run(const std::function<void()>& work);  // the same, and waits until it is done
    // For tests that have moved the clock: runs what is due and all that comes of it at once. False: there was nothing.
    static bool RunDeadlines();
    // For tests: while the network's thread is paused, its work is done by each thread that waits in `Run`.
    static void SetPaused(bool isPaused);
};

// Work for the network's thread at a moment of the clock. Setting it anew, clearing it or destroying it cancels what
// was planned. Only that thread may touch it.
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
