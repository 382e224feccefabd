#pragma once
#include "Platform/Base/Workers.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Net/Network.h"
#include <csignal>

namespace qd {

// While this object exists, a test runs the same way each time: this thread does all work of worker threads, sockets
// and web requests, always in the same order. If the environment variable THREADS is set, the other threads do their
// work themselves, to measure them or to find races.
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

    // Continues until everything that is left waits for a later time.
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
