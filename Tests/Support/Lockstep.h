#pragma once
#include "Platform/Base/Workers.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Net/Network.h"
#include <csignal>

namespace qd {

// While it lives, workers, sockets and web requests have no time of their own: this thread does their work, in the same
// order each time. With THREADS it waits for them instead, for those who measure it, or look for races.
class Lockstep {
public:
    Lockstep() {
        std::signal(SIGPIPE, SIG_IGN);
        if (!mHasThreads) SetPaused(true);
    }
    ~Lockstep() {
        if (!mHasThreads) SetPaused(false);
    }
    Lockstep(const Lockstep&) = delete;

    // Until nothing is left but what waits for a later moment of the clock.
    static void Settle() {
        do Workers::Finish();
        while (Network::RunDeadlines() || HttpTransfer::RunDueTransfers());
    }
private:
    static void SetPaused(bool isPaused) {
        Workers::SetPaused(isPaused);
        Network::SetPaused(isPaused);
        HttpTransfer::SetPaused(isPaused);
    }
    const bool mHasThreads = std::getenv("THREADS");
};

}  // namespace qd
