#pragma once
#include <atomic>
#include <exception>
#include <functional>

namespace qd {

// Lets other threads run functions on the main thread. It calls them at the start of its next frame, in the order in
// which they were posted.
class MainThread {
public:
    // The thread that has called `SetHere` last is the main thread. If there was no such call, it is the first thread
    // that calls `IsHere`.
    static bool IsHere() { return sMain.load(std::memory_order_relaxed) == &tMark || IsFirst(); }
    static void SetHere() { sMain = &tMark; }
    static void Post(std::function<void()> action);
    // Functions that are posted during this call wait for the next one. If a function throws, the others still run.
    static void RunPosted();
    // Sets what happens when a posted function throws. By default, the error is logged.
    static void SetErrorHandler(void (*handler)(const std::exception& error));
private:
    static bool IsFirst();
    inline static thread_local constinit char tMark = 0;  // each thread has its own, at another address
    inline static constinit std::atomic<const char*> sMain = nullptr;
};

}  // namespace qd
