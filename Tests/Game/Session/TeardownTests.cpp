/*
 * Runs a teardown of four stages frame by frame and reports a second problem at different
 * distances, from the main thread and from another one. The stages and the final calls write to
 * one text, which shows their order and number.
 */
#include "Game/Session/Teardown.h"
#include "Platform/Base/MainThread.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <thread>

namespace qd {

struct Ending : ZelObject {
    void Stage(int number) {
        Heard += ToText(number);
        // The throw comes after the number is noted. Stages 3 and 4 must run all the same.
        if (number == 2) throw std::runtime_error("a fault in one stage");
    }

    void After(std::string_view whose) { (Heard += " ") += whose; }

    std::string Heard;
};

// The same problem is reported twice, with 0 to 6 frames in between. The second report only counts if the first session
// has already ended.
TEST(Teardown, HappensOnceIfAProblemIsReportedTwice) {
    const auto ending = New<Ending>();
    const auto teardown = New<Teardown>(
        std::vector<Ref<Call>>{Call::Make<&Ending::Stage>(ending.Get(), 1), Call::Make<&Ending::Stage>(ending.Get(), 2),
            Call::Make<&Ending::Stage>(ending.Get(), 3), Call::Make<&Ending::Stage>(ending.Get(), 4)});
    const auto after = [&](std::string_view whose) { return Call::Make<&Ending::After>(ending.Get(), whose); };
    for (const bool isFromThread : {false, true})
        for (int distance = 0; distance <= 6; ++distance) {
            SCOPED_TRACE(distance);
            ending->Heard.clear();
            teardown->Begin("the first reason", after("first"));
            for (int frame = 0; frame < 12; ++frame) {
                if (frame == distance) {
                    // The thread is joined before RunPosted, so its report counts in the same
                    // frame as a direct one.
                    if (isFromThread) std::thread([&] { teardown->Begin("another", after("second")); }).join();
                    else teardown->Begin("another", after("second"));
                }
                MainThread::RunPosted();
                teardown->Update();
            }
            // The four stages take frames 0 to 3. A report at distance 3 is dropped, while one at
            // distance 4 starts a second teardown.
            EXPECT_EQ(ending->Heard, distance < 4 ? "1234 first" : "1234 first1234 second");
            EXPECT_FALSE(teardown->IsUnderWay());
        }
    // Twenty teardowns have run by now, but only five reasons are kept.
    EXPECT_EQ(teardown->PreviousDisconnectionReasons().size(), 5u);
    teardown->Dispose();
}

}  // namespace qd
