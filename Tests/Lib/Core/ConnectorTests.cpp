#include "Lib/Core/Connector.h"
#include "Platform/Base/Clock.h"
#include "Platform/Net/Network.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Connector, ReportsSuccessOrFailureOnce) {
    struct Silent : StreamHandler {
        void OnBytes(Stream&, std::string_view) override {}
    };

    Clock::Manual clock;
    std::string problem;
    const auto listener = StreamListener::Open({}, [] { return std::make_unique<Silent>(); }, problem);

    const struct {
        const char* Name;
        int Port;
        bool IsEncrypted;
        bool IsOpen;
    } ROWS[] = {
        {"open", listener->Port(), false, true}, {"refused", 1, false, false},
        {"silent", listener->Port(), true, false},  // fails because it takes too long
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        std::atomic<int> calls = 0;
        std::atomic<bool> isOpen = false;
        const auto connector = New<Connector>(
            Stream::Target{.Address = "127.0.0.1", .Port = row.Port, .IsEncrypted = row.IsEncrypted},
            std::make_unique<Silent>(), [&](Connector& done) {
                isOpen = done.Socket() != nullptr;
                ++calls;
            });
        connector->Begin();
        EXPECT_TRUE(RunFramesUntil([&] {
            if (row.IsEncrypted) clock.Advance(1);
            Network::RunDeadlines();
            return calls != 0;
        }));
        clock.Advance(100);
        Network::RunDeadlines();
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(isOpen, row.IsOpen);
        if (connector->Socket()) connector->Socket()->Close();
    }
    listener->Close();
}

}  // namespace qd
