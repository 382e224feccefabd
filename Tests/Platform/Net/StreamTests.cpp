/*
 * Runs streams against local servers, with and without encryption, and checks what their handlers
 * are told. A Recorder writes the events into a Record that belongs to the test, and the test
 * waits in RunFramesUntil until the Record shows what it needs. Handlers are called while the test
 * goes on, so the Record has a lock. Once Handlers is back at 0, no Recorder can write any more,
 * and the tests read the fields directly.
 */
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Net/Network.h"
#include "Platform/Net/Stream.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

using Reason = StreamOutcome::Reason;

// Records the events of a stream, for the test's thread.
struct Record {
    std::mutex Lock;
    std::string Bytes, Problem;
    // Handlers counts the living Recorders, which shows when a stream has let go of its handler.
    int Opened = 0, Ended = 0, Handlers = 0;
    Reason Why{};

    // Returns a copy made under the lock, so the caller can use it while events go on arriving.
    // The argument names the field, as in Read(&Record::Bytes).
    template <class T> T Read(T Record::* field) {
        std::lock_guard lock(Lock);
        return this->*field;
    }
};

class Recorder : public StreamHandler {
public:
    // Keeps a reference, so the Record must outlive the handler. The tests therefore declare it
    // before the stream.
    explicit Recorder(Record& record) : mRecord(record) {
        std::lock_guard lock(mRecord.Lock);
        ++mRecord.Handlers;
    }

    ~Recorder() override {
        std::lock_guard lock(mRecord.Lock);
        --mRecord.Handlers;
    }

    void OnOpen(Stream&) override {
        std::lock_guard lock(mRecord.Lock);
        ++mRecord.Opened;
    }

    void OnBytes(Stream&, std::string_view bytes) override {
        std::lock_guard lock(mRecord.Lock);
        mRecord.Bytes += bytes;
    }

    void OnEnd(Stream&, const StreamOutcome& end) override {
        std::lock_guard lock(mRecord.Lock);
        ++mRecord.Ended;
        mRecord.Why = end.Why;
        mRecord.Problem = end.Problem;
    }
private:
    Record& mRecord;
};

// Sends back what it hears. When it is destroyed after having heard something, its stream must
// still exist, which the weak reference shows without keeping the stream alive itself.
struct Echo : StreamHandler {
    ~Echo() override { EXPECT_TRUE(!HasHeard || Own.Hold()) << "its last words go nowhere"; }
    void OnBytes(Stream& stream, std::string_view bytes) override {
        HasHeard = true, Own = &stream;
        stream.Send(bytes);
    }
    WeakRef<Stream> Own;
    bool HasHeard = false;
};

Ref<StreamListener> Listen(const TlsIdentity& identity, StreamListener::MakeHandler make) {
    std::string problem;
    // An empty identity makes a listener without encryption. A failure is only noted here, since
    // ASSERT_TRUE can't be used in a function that returns a value.
    auto listener = StreamListener::Open({.Identity = identity}, std::move(make), problem);
    EXPECT_TRUE(listener) << problem;
    return listener;
}

}  // namespace

TEST(Stream, TransfersBytesInBothDirections) {
    const TlsIdentity identity = TlsIdentity::Make("localhost");
    // The identity made for the listener also serves as the root certificate, so the client can
    // check the listener's certificate against it.
    SetRootCertificates(identity.Certificate);
    // The fixed seed gives the same pieces in each run.
    Random random(7);
    for (const bool isEncrypted : {false, true}) {
        SCOPED_TRACE(isEncrypted);
        auto listener = Listen(isEncrypted ? identity : TlsIdentity(), [] { return std::make_unique<Echo>(); });
        Record record;
        auto stream = Stream::Connect(
            {.Host = "localhost", .Address = "127.0.0.1", .Port = listener->Port(), .IsEncrypted = isEncrypted},
            std::make_unique<Recorder>(record));
        std::string sent;
        while (sent.size() < 3'000'000) {
            const std::string piece(random.Range(1, 100'000), static_cast<char>(random.Next()));
            stream->Send(piece);  // the first pieces are sent before the stream is open
            sent += piece;
        }
        // Waiting for at least as many bytes lets surplus ones end the wait too, and the
        // comparison then finds them. It uses EXPECT_TRUE, as EXPECT_EQ would print both texts of
        // three million bytes.
        EXPECT_TRUE(RunFramesUntil([&] { return record.Read(&Record::Bytes).size() >= sent.size(); }));
        EXPECT_TRUE(record.Bytes == sent);
        stream->Close();
        EXPECT_TRUE(RunFramesUntil([&] { return record.Read(&Record::Handlers) == 0; }));
        // A stream that is closed from this side lets go of its handler without calling OnEnd.
        EXPECT_EQ(record.Ended, 0);
        listener->Close();
    }
}

TEST(Stream, ReportsItsEndOnceWithTheReason) {
    using Certificate = TlsServer::Certificate;

    struct Row {
        const char* Name;
        Certificate Shown;
        const char* Host;
        Reason Why;
        const char* Problem;
    };

    const Row ROWS[] = {
        // clang-format off
        {"goodbye", Certificate::GOOD, "localhost", Reason::CLOSED, "closed"},
        {"the address is named", Certificate::GOOD, "", Reason::CLOSED, "closed"},
        {"reset", Certificate::GOOD, "localhost", Reason::NETWORK, "reset"},
        {"another host", Certificate::WRONG_HOST, "localhost", Reason::CERTIFICATE, "ostname mismatch"},
        {"the address isn't named", Certificate::WRONG_HOST, "", Reason::CERTIFICATE, "IP address mismatch"},
        {"expired", Certificate::EXPIRED, "localhost", Reason::CERTIFICATE, "expired; subject CN = Test server, issuer CN = Test root"},
        {"unknown authority", Certificate::GOOD, "localhost", Reason::CERTIFICATE, "unable to get local issuer"},
        // clang-format on
    };
    for (const Row& row : ROWS) {
        SCOPED_TRACE(row.Name);
        // In one row the client knows only a root that has nothing to do with the server's
        // certificate, so a good certificate fails as well.
        SetRootCertificates(row.Name == std::string_view("unknown authority") ? TlsIdentity::Make("x").Certificate
                                                                              : TlsServer::RootCertificate());
        TlsServer server(
            [&](TlsServer::Connection& connection) {
                connection.Write("last words");
                connection.Read();
                if (row.Why == Reason::NETWORK) connection.Reset();
            },
            row.Shown);
        Record record;
        auto stream = Stream::Connect(
            {.Host = row.Host, .Address = "127.0.0.1", .Port = server.Port()}, std::make_unique<Recorder>(record));
        // Rows with a refused certificate end here without any bytes, the others have received the
        // last words. Only then does "go" let the server continue: a reset that came earlier could
        // discard bytes that are still under way.
        RunFramesUntil([&] { return record.Read(&Record::Ended) || !record.Read(&Record::Bytes).empty(); });
        stream->Send("go");
        EXPECT_TRUE(RunFramesUntil([&] { return record.Read(&Record::Handlers) == 0; }));
        EXPECT_EQ(record.Ended, 1);
        EXPECT_EQ(record.Why, row.Why);
        EXPECT_NE(record.Problem.find(row.Problem), std::string::npos) << record.Problem;
        // A refused certificate must end the stream before OnOpen, so Opened is 0 for those rows
        // and 1 for the others.
        EXPECT_EQ(record.Opened, row.Why != Reason::CERTIFICATE);
        EXPECT_EQ(record.Bytes, row.Why == Reason::CERTIFICATE ? "" : "last words");
    }
}

TEST(Stream, TimesOutWhileConnecting) {
    Clock::Manual clock;

    struct Silent : StreamHandler {
        void OnBytes(Stream&, std::string_view) override {}
    };

    // This server never exchanges keys.
    auto listener = Listen({}, [] { return std::make_unique<Silent>(); });
    Record record;
    // The returned reference is dropped at once, yet the handler must still hear of the end.
    Stream::Connect({.Host = "localhost", .Address = "127.0.0.1", .Port = listener->Port(), .TimeoutSeconds = 7},
        std::make_unique<Recorder>(record));
    // These rounds let connecting begin before the clock moves. The deadline is 7 seconds, so at
    // 6.9 nothing may have ended. Each later round adds a second, the first one reaching 7.9.
    for (int i = 0; i < 20; ++i) Network::Run([] {});
    clock.Advance(6.9);
    Network::RunDeadlines();
    EXPECT_EQ(record.Read(&Record::Ended), 0);
    EXPECT_TRUE(RunFramesUntil([&] {
        clock.Advance(1);
        Network::RunDeadlines();
        return record.Read(&Record::Handlers) == 0;
    }));
    EXPECT_EQ(record.Ended, 1);
    EXPECT_EQ(record.Why, Reason::TIMED_OUT);
    listener->Close();
}

TEST(Stream, EndsIfThePeerDoesNotReadWhatIsSent) {
    struct Deaf : StreamHandler {
        void OnOpen(Stream& stream) override { stream.SetReading(false); }

        void OnBytes(Stream&, std::string_view) override {}
    };

    auto listener = Listen({}, [] { return std::make_unique<Deaf>(); });
    Record record;
    auto stream = Stream::Connect(
        {.Address = "127.0.0.1", .Port = listener->Port(), .IsEncrypted = false}, std::make_unique<Recorder>(record));
    const std::string piece(1 << 20, 'x');
    // The peer stops reading when it opens, so each round leaves up to another mebibyte waiting,
    // until the stream gives up.
    EXPECT_TRUE(RunFramesUntil([&] {
        stream->Send(piece);
        return record.Read(&Record::Ended) == 1;
    }));
    EXPECT_EQ(record.Why, Reason::TOO_MUCH);
    listener->Close();
}

TEST(Stream, ReadsRemainingBytesAfterThePeerHasClosed) {
    struct Leaving : StreamHandler {
        void OnBytes(Stream& stream, std::string_view) override { stream.Cut(); }

        void OnOpen(Stream& stream) override { stream.Send("last words"); }
    };

    struct Later : Recorder {
        using Recorder::Recorder;

        void OnOpen(Stream& stream) override {
            // Reading stops before the opening is recorded. The other way round, the test could go
            // on while the last words are already being read.
            stream.SetReading(false);
            Recorder::OnOpen(stream);
        }
    };

    auto listener = Listen({}, [] { return std::make_unique<Leaving>(); });
    Record record;
    auto stream = Stream::Connect(
        {.Address = "127.0.0.1", .Port = listener->Port(), .IsEncrypted = false}, std::make_unique<Later>(record));
    EXPECT_TRUE(RunFramesUntil([&] { return record.Read(&Record::Opened) == 1; }));
    // Keeps sending for 51 rounds to a peer that cuts the connection at the first bytes it hears.
    // Failing to send must not end the stream while received bytes are still unread, so the end
    // may come only after reading has been switched on again.
    RunFramesUntil([&, frames = 0]() mutable {
        stream->Send("is anybody there?");
        return ++frames > 50;
    });
    EXPECT_EQ(record.Read(&Record::Ended), 0);
    stream->SetReading(true);
    EXPECT_TRUE(RunFramesUntil([&] { return record.Read(&Record::Ended) == 1; }));
    EXPECT_EQ(record.Bytes, "last words");
    listener->Close();
}

TEST(Stream, ReportsInvalidAddresses) {
    // Connect takes no host names as addresses and no incomplete ones. It reports them through
    // OnEnd, like other failures, and then releases the handler.
    for (const char* address : {"", "localhost", "1.2.3"}) {
        Record record;
        Stream::Connect({.Address = address, .Port = 80}, std::make_unique<Recorder>(record));
        EXPECT_TRUE(RunFramesUntil([&] { return record.Read(&Record::Handlers) == 0; }));
        EXPECT_EQ(record.Ended, 1) << address;
    }
}

}  // namespace qd
