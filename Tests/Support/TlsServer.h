#pragma once
#include <atomic>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

struct ssl_ctx_st;
struct ssl_st;

namespace qd {

// A real TLS server on the loopback address, with a certificate made by a root of its own. Each connection is served by
// the function on a thread of its own; stopping cuts those that are open and waits for them.
class TlsServer {
public:
    enum class Certificate { GOOD, WRONG_HOST, EXPIRED };
    class Connection {
    public:
        std::string Read();  // some bytes; empty once the other side has closed
        bool Write(std::string_view bytes);
        void Reset();  // cuts the connection, as when a network fails
    private:
        friend class TlsServer;
        ssl_st* mSsl = nullptr;
        int mSocket = -1;
        std::thread mThread;
    };
    using Service = std::function<void(Connection& connection)>;

    explicit TlsServer(Service service, Certificate certificate = Certificate::GOOD);
    ~TlsServer() { Stop(); }
    void Stop();  // may come twice
    TlsServer(const TlsServer&) = delete;
    int Port() const { return mPort; }
    static std::string RootCertificate();  // PEM
private:
    void Accept();
    void Serve(Connection& connection);
    Service mService;
    std::unique_ptr<ssl_ctx_st, void (*)(ssl_ctx_st*)> mContext;
    int mListener = -1, mPort = 0;
    std::atomic<bool> mIsStopping = false;
    std::mutex mLock;
    std::list<Connection> mConnections;
    std::thread mThread;
};

}  // namespace qd
