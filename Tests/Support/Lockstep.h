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
        if (!mHasThreads) Rest(true);
    }
    ~Lockstep() {
        if (!mHasThreads) Rest(false);
    }
    Lockstep(const Lockstep&) = delete;

    // Until nothing is left but what waits for a later moment of the clock.
    static void Settle() {
        do Workers::Finish();
        while (Network::LookAtClock() || HttpTransfer::LookAtSockets());
    }
private:
    static void Rest(bool rests) {
        Workers::Rest(rests);
        Network::Rest(rests);
        HttpTransfer::Rest(rests);
    }
    const bool mHasThreads = std::getenv("THREADS");
};

}  // namespace qd
