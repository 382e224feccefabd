#pragma once
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

// Measures how long an echo request to an address and its answer take. Some systems don't allow this.
class Ping : public ZelObject {
public:
    static constexpr double TIMEOUT_SECONDS = 5;
    static Ref<Ping> Start(const std::string& address);  // `address` is an IPv4 address, such as "127.0.0.1"

    bool IsDone() const { return mMilliseconds != RUNNING; }
    int Milliseconds() const { return mMilliseconds; }  // at least 1; -1 if there was no answer
    void Finish(int milliseconds) { mMilliseconds = milliseconds; }
private:
    static constexpr int RUNNING = -2;
    std::atomic<int> mMilliseconds = RUNNING;
};

}  // namespace qd
