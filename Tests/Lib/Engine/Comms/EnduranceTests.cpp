// Tests connections to a server under difficult conditions: each socket call fails once, a thousand connections are
// opened and closed, and servers act at random.
#include "Platform/Base/Random.h"
#include "Tests/Lib/Engine/Comms/GatewaySession.h"
#include "Tests/Support/FailingCalls.h"
#include <filesystem>
#include <malloc.h>

namespace qd {
namespace {

using proto::ActionHandler;

// A server that answers pings and sends everything else back.
struct QuickGateway : StreamHandler {
    // Bytes of an incomplete message stay in Received until a later call completes it, and several
    // messages in one piece are answered in turn. A message for GATEWAY gets a pong, whatever its
    // action is.
    void OnBytes(Stream& stream, std::string_view bytes) override {
        Received.Add(bytes);
        while (DecodeDelimited(Received, Packing::PLAIN, Message) == FrameResult::MESSAGE)
            stream.Send(*Message.handler == ActionHandler::GATEWAY
                    ? Pong()
                    : Frame(*Message.handler, Message.actionId, *Message.payload));
    }

    FrameReader Received{GATEWAY_LIMITS};
    proto::Action Message;
};

Ref<StreamListener> OpenGateway(StreamListener::MakeHandler make) {
    static const TlsIdentity sIdentity = TlsIdentity::Make("127.0.0.1");
    SetRootCertificates(sIdentity.Certificate);
    std::string problem;
    auto listener = StreamListener::Open({.Identity = sIdentity}, std::move(make), problem);
    return listener ? listener : throw std::runtime_error(problem);
}

// A snapshot of what the process uses, taken when the object is made. The count of files includes
// the one that the directory iterator itself holds open, which doesn't matter, as snapshots are
// only compared with each other.
struct Used {
    static size_t CountIn(const char* folder) {
        return std::distance(std::filesystem::directory_iterator(folder), std::filesystem::directory_iterator());
    }

    size_t Files = CountIn("/proc/self/fd"), Threads = CountIn("/proc/self/task"), Bytes = mallinfo2().uordblks;
};

}  // namespace

TEST(GatewayEndurance, ReportsNoSuccessIfASystemCallHasFailed) {
    Clock::Manual clock;
    auto listener = OpenGateway([] { return std::make_unique<QuickGateway>(); });
    const Used before;
    int failures = 0;
    // Round n lets the n-th call fail. The loop ends with the first round in which no call has
    // failed, since the session then needed fewer than n calls. Reaching 999 would mean that this
    // never happened.
    for (int number = 1; number < 1000; ++number) {
        SCOPED_TRACE(number);
        FailingCall call(number);
        auto session = New<Session>(clock, std::vector{listener->Port()}, "", "127.0.0.1");
        bool isAsked = false;
        EXPECT_TRUE(session->RunUntil([&] {
            if (session->Has("connected") && !std::exchange(isAsked, true))
                session->Gateway->SendMessage(ActionHandler::ORBIVANE, 5);
            return session->Has("action 5") || session->Has("dc: ");
        }));
        // Three results are allowed: everything worked, the connection was lost after it was made,
        // or it was never made. The echo's payload is empty, hence the space before the line
        // break.
        EXPECT_TRUE(session->Heard == "connected\naction 5 \n" || session->Heard == "connected\ndc: OnDisconnect\n"
            || session->Heard == "dc: GatewayConnection. Connection failed\n")
            << session->Heard;
        failures += session->Has("dc: ");
        session->End();
        // Files may be closed only after a delay, so the clock runs while the test waits for the
        // count to fall back.
        EXPECT_TRUE(session->RunUntil([&] { return Used().Files <= before.Files; }, [] { return true; }));
        if (!FailingCall::HasFailed()) break;
        ASSERT_LT(number, 999);
    }
    // Shows that the failing calls did break connections. Otherwise, the test could pass without
    // having tested anything.
    EXPECT_GT(failures, 5);
    listener->Close();
}

TEST(GatewayEndurance, ManyConnectionsLeakNoFilesOrMemory) {
    Clock::Manual clock;
    auto listener = OpenGateway([] { return std::make_unique<QuickGateway>(); });
    auto connect = [&] { return New<Session>(clock, std::vector{listener->Port()}, "", "127.0.0.1"); };
    const auto lasting = connect();
    EXPECT_TRUE(lasting->RunUntil([&] { return lasting->Has("connected"); }));
    const size_t files = Used().Files;

    // Opens and closes twenty connections, and exchanges a thousand messages.
    auto goRound = [&] {
        std::vector<Ref<Session>> sessions;
        for (int i = 0; i < 20; ++i) sessions.push_back(connect());
        for (const auto& session : sessions) EXPECT_TRUE(session->RunUntil([&] { return session->Has("connected"); }));
        for (const auto& session : sessions) session->End();
        sessions.clear();
        lasting->Heard.clear();
        for (int i = 0; i < 1000; ++i) lasting->Gateway->SendMessage(ActionHandler::ORBIVANE, 5);
        EXPECT_TRUE(lasting->RunUntil(
            [&] { return std::ranges::count(lasting->Heard, '\n') == 1000 && Used().Files <= files; }));
    };
    // The first five rounds aren't measured, so that memory which is allocated once and then kept
    // doesn't count as a leak. The fifty after them open 50 * 20 = 1,000 connections.
    for (int i = 0; i < 5; ++i) goRound();
    const Used before;
    for (int i = 0; i < 50; ++i) goRound();
    EXPECT_TRUE(lasting->RunUntil([&] {
        const Used after;
        // Allows half a kilobyte for each of the 1,000 connections.
        return after.Threads == before.Threads && after.Bytes < before.Bytes + 500'000;
    })) << Used().Threads - before.Threads
        << " threads, " << Used().Bytes - before.Bytes << " bytes more";
    lasting->End();
    listener->Close();
}

// Whatever the servers do: after three minutes, the client must be connected, or must have reported once that it isn't.
TEST(GatewayEndurance, AlwaysConnectsOrReportsFailure) {
    struct Moody : QuickGateway {
        explicit Moody(uint32_t seed) : Dice(seed) {}

        void OnOpen(Stream& stream) override { Next(stream); }

        void OnBytes(Stream& stream, std::string_view bytes) override {
            // While the server is asleep, bytes are dropped and not kept, so a ping that arrives
            // then is never answered.
            if (IsAwake) QuickGateway::OnBytes(stream, bytes);
        }

        void Next(Stream& stream) {
            switch (Dice.Range(0, 12)) {
                case 0: stream.Close(); return;
                case 1: stream.Cut(); return;
                case 2: stream.Send(Pong().substr(0, 3)); break;
                case 3: stream.Send(std::string(9, '\xff')); break;
                case 4: IsAwake = false; break;
                case 5: stream.Send(Frame(ActionHandler::ORBIVANE, 1, "not asked for")); break;
                default: IsAwake = true;
            }
            // The timer may fire after the stream has gone, so it holds the stream only weakly and
            // does nothing if it can't get it back.
            Later.Set(Dice.Range(0.0f, 20.0f), [this, stream = WeakRef(&stream)] {
                if (auto held = stream.Hold()) Next(*held);
            });
        }

        Random Dice;
        bool IsAwake = true;
        NetworkTimer Later;
    };

    Clock::Manual clock;
    for (uint32_t seed = 1; seed <= 8; ++seed) {
        SCOPED_TRACE(seed);
        // Each connection gets its own seed, such as 1001 and 1002 in the first round and 2001 in
        // the second. So the servers differ from each other, but throw the same dice in each run.
        uint32_t count = seed * 1000;
        auto listener = OpenGateway([&] { return std::make_unique<Moody>(++count); });
        auto session = New<Session>(
            clock, std::vector{listener->Port(), listener->Port(), listener->Port()}, "", "127.0.0.1");
        // Each step moves the clock by 0.25 seconds. So a ping is due every 40 steps, which is ten
        // seconds, and the loop ends after 4 * 180 = 720 steps, which is three minutes.
        session->RunUntil(
            [&, steps = 0]() mutable {
                if (steps % 40 == 0 && session->Gateway->IsConnected())
                    session->Gateway->PingServer(GameConnection::PingType::KEEPALIVE);
                return ++steps > 4 * 180;
            },
            [] { return true; });
        const bool isConnected = session->Has("connected"), isLost = session->Has("dc: ");
        EXPECT_TRUE(isConnected || isLost);
        EXPECT_EQ(session->Gateway->IsConnected(), !isLost);
        // The first and the last place are the same if the loss was reported once, and both are
        // npos if there was none.
        EXPECT_EQ(session->Heard.find("dc: "), session->Heard.rfind("dc: "));
        session->End();
        listener->Close();
    }
}

}  // namespace qd
