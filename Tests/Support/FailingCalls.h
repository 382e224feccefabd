#pragma once
#include <atomic>

namespace qd {

// While this object exists, one of the network's socket calls fails: the one with this number, counted from now on.
// Calls by other threads work.
class FailingCall {
public:
    explicit FailingCall(int number);
    ~FailingCall();
    FailingCall(const FailingCall&) = delete;
    static bool HasFailed();  // false if there weren't enough calls
};

}  // namespace qd
