/*
 * Checks that a fault in one piece of work is logged without stopping the rest, and that cancelled
 * work never runs later.
 */
#include "Platform/Base/Workers.h"
#include "Tests/Support/CapturedConsole.h"
#include <atomic>
#include <gtest/gtest.h>
#include <latch>

namespace qd {

TEST(Workers, FinishAllWorkAndCancelWorkThatHasNotBegun) {
    CapturedConsole console;
    std::atomic<int> done = 0;
    Workers::Run([] { throw std::runtime_error("a fault in some work"); });
    for (int i = 0; i < 100; ++i) Workers::Run([&] { ++done; });
    Workers::Finish();
    EXPECT_EQ(done, 100);
    EXPECT_NE(console.Lines().find("a fault in some work"), std::string::npos);

    constexpr int MORE_THAN_THREADS = 64;
    std::latch begins(1);
    for (int i = 0; i < MORE_THAN_THREADS; ++i)
        Workers::Run([&] {
            begins.wait();
            ++done;
        });
    // Opens the latch from another thread, since work that has begun waits on it while Cancel
    // runs.
    std::thread opening([&] { begins.count_down(); });
    Workers::Cancel();
    opening.join();
    // Nothing may be counted after Cancel has returned.
    const int begun = done;
    Workers::Finish();
    EXPECT_EQ(done, begun);
}

}  // namespace qd
