#pragma once
#include <exception>
#include <functional>

namespace qd {

// The hand-over queue: what other threads post runs on the main thread at the start of its next frame, in order.
class MainThread {
public:
    static bool IsHere();  // on the thread that first asked this, or that last called `SetHere`
    static void SetHere();
    static void Post(std::function<void()> action);
    // What is posted meanwhile waits for the next call. An action that throws doesn't keep the next ones from running.
    static void RunPosted();
    // Without a handler, errors go to the console.
    static void SetErrorHandler(void (*handler)(const std::exception& error));
};

}  // namespace qd
