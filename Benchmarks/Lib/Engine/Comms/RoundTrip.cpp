/*
 * Measures what our gateway connection adds to a round trip over TLS on the local machine. Two
 * servers run: one answers each action with a frame, for our client, and the other echoes bytes,
 * for a client built on OpenSSL alone. Both connections are made before the timing starts. Each
 * iteration then takes the median time of either exchange and reports the difference.
 */
#include "Benchmarks/Support/Goals.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Platform/Net/Stream.h"
#include "Tests/Lib/Engine/Comms/GatewayScript.h"
#include <netinet/in.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>

namespace qd {
namespace {

// A client that uses only the TLS library. The benchmark below compares our own client with it.
class PlainTlsClient {
public:
    // The members are initialized in the order of their declaration, so the context exists before
    // `SSL_new` needs it. The handshake is done here, which leaves only writing and reading to
    // `Exchange`.
    explicit PlainTlsClient(int port)
        : mFile(socket(AF_INET, SOCK_STREAM, 0)), mContext(SSL_CTX_new(TLS_client_method())), mSsl(SSL_new(mContext)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        connect(mFile, reinterpret_cast<sockaddr*>(&address), sizeof address);
        SSL_set_fd(mSsl, mFile);
        SSL_connect(mSsl);
    }

    // `SSL_set_fd` doesn't hand over the socket, so `SSL_free` leaves it open and it's closed
    // here.
    ~PlainTlsClient() {
        SSL_free(mSsl);
        SSL_CTX_free(mContext);
        close(mFile);
    }

    // The socket blocks, so the read waits for the echo. One read counts as the whole answer, so
    // the message must be short enough to come back in one piece.
    bool Exchange(std::string_view bytes) {
        char answer[4096];
        return SSL_write(mSsl, bytes.data(), static_cast<int>(bytes.size())) > 0
            && SSL_read(mSsl, answer, sizeof answer) > 0;
    }
private:
    const int mFile;
    SSL_CTX* const mContext;
    SSL* const mSsl;
};

// One counter serves for the connection and for the answers: the first event is the connection,
// and later ones are answers.
struct Client : Disposable {
    Client() {
        Gateway->OnConnected.Add<&Client::Count>(this);
        Gateway->OnActionEvent.Add<&Client::Count>(this);
    }

    void Count() { ++Heard; }

    // Drives the connection from the calling thread and returns only when enough events have come.
    void WaitFor(int count) {
        while (Heard < count) Gateway->Update();
    }

    const Ref<GatewayConnection> Gateway = New<GatewayConnection>();
    int Heard = 0;
};

// The median of many measurements, since other programs slow some of them down.
double TypicalSeconds(auto work) {
    std::array<double, 51> times;
    for (double& time : times) {
        const auto start = std::chrono::steady_clock::now();
        work();
        time = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }
    // Puts only the middle element in its sorted place, which is enough: of 51 times, number 25
    // has 25 on each side.
    std::ranges::nth_element(times, times.begin() + times.size() / 2);
    return times[times.size() / 2];
}

// Measures how much longer a message and its answer take with the client's connection than with the TLS library alone.
void GatewayAboveTls(benchmark::State& state) {
    // Must come before the connection is made, so that our client can accept the test server's
    // certificate.
    SetRootCertificates(TlsServer::RootCertificate());
    TlsServer server([](TlsServer::Connection& connection) {
        GatewayScript script(connection);
        for (proto::Action action; script.Next(action);) connection.Write(Frame(*action.handler, action.actionId));
    });
    // An empty read ends the loop.
    TlsServer echo([](TlsServer::Connection& connection) {
        for (std::string bytes; !(bytes = connection.Read()).empty();) connection.Write(bytes);
    });
    PlainTlsClient plain(echo.Port());
    const std::string frame = Frame(proto::ActionHandler::ORBIVANE, 5);
    const auto client = New<Client>();
    client->Gateway->ConnectToServer("127.0.0.1", "", {server.Port()});
    client->WaitFor(1);
    for (auto _ : state) {
        const double ours = TypicalSeconds([&] {
            client->Gateway->SendMessage(proto::ActionHandler::ORBIVANE, 5);
            client->WaitFor(client->Heard + 1);
        });
        // Noise can make the plain exchange look slower than ours, so the difference is kept at 1
        // ns or more. With 80 µs for ours and 50 µs for the plain one, 30 µs are reported.
        state.SetIterationTime(std::max(1e-9, ours - TypicalSeconds([&] {
            if (!plain.Exchange(frame)) state.SkipWithError("no echo");
        })));
    }
    client->Gateway->Dispose();
    EndFrame();
}

BENCHMARK(GatewayAboveTls)->UseManualTime()->Iterations(20);
GOAL_TIME("a message to the gateway and back, above plain TLS", "GatewayAboveTls/iterations:20/manual_time", 60us);

}  // namespace
}  // namespace qd
