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

// A real TLS server on this machine. Its certificate is signed by a root certificate of its own. The test's function
// handles each connection on a separate thread. `Stop` closes all connections and waits for these threads.
class TlsServer {
public:
    enum class Certificate { GOOD, WRONG_HOST, EXPIRED };
    class Connection {
    public:
        std::string Read();  // waits for bytes; empty if the client has closed the connection
        bool Write(std::string_view bytes);
        void Reset();  // breaks the connection, as a failing network does
    private:
        friend class TlsServer;
        ssl_st* mSsl = nullptr;
        int mSocket = -1;
        std::thread mThread;
    };
    using Service = std::function<void(Connection& connection)>;

    explicit TlsServer(Service service, Certificate certificate = Certificate::GOOD);
    ~TlsServer() { Stop(); }
    void Stop();  // can be called twice
    TlsServer(const TlsServer&) = delete;
    int Port() const { return mPort; }
    static std::string RootCertificate();  // as PEM text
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
