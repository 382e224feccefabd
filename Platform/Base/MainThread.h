#pragma once
#include <exception>
#include <functional>

namespace qd {

// Lets other threads run functions on the main thread. It calls them at the start of its next frame, in the order in
// which they were posted.
class MainThread {
public:
    // The thread that has called `SetHere` last is the main thread. If there was no such call, it is the first thread
    // that calls `IsHere`.
    static bool IsHere();
    static void SetHere();
    static void Post(std::function<void()> action);
    // Functions that are posted during this call wait for the next one. If a function throws, the others still run.
    static void RunPosted();
    // Sets what happens when a posted function throws. By default, the error is logged.
    static void SetErrorHandler(void (*handler)(const std::exception& error));
};

}  // namespace qd
