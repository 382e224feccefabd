#pragma once
#include <exception>
#include <functional>

namespace qd {

// The hand-over queue: what other threads post runs on the main thread at the start of its next frame, in order.
class MainThread {
public:
    // Whether the caller is on the main thread: the first one that called this, or the last one that called `SetHere`.
    static bool IsHere();
    static void SetHere();
    static void Post(std::function<void()> action);
    // Actions that are posted meanwhile wait for the next call. If one throws, the next ones still run.
    static void RunPosted();
    // Without a handler, errors go to the console.
    static void SetErrorHandler(void (*handler)(const std::exception& error));
};

}  // namespace qd
