/*
 * Serves TLS on the loopback address with certificates made in memory. The constructor signs a
 * certificate with the root that all servers of the process share, listens on a free port and
 * starts a thread that accepts connections. Each connection gets an entry in `mConnections` and a
 * thread of its own, which does the handshake, calls the test's function and closes the socket. A
 * socket of -1 marks a connection that is already closed.
 */
#include "Tests/Support/TlsServer.h"
#include <arpa/inet.h>
#include <csignal>
#include <netinet/tcp.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <stdexcept>
#include <sys/socket.h>
#include <unistd.h>
#include <utility>

namespace qd {

namespace {
using Key = std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)>;
using CertificateHandle = std::unique_ptr<X509, void (*)(X509*)>;

struct Identity {
    Key PrivateKey{EVP_EC_gen("P-256"), EVP_PKEY_free};
    CertificateHandle Certificate{X509_new(), X509_free};
};

void AddExtension(X509* certificate, int kind, const char* value) {
    X509V3_CTX context;
    X509V3_set_ctx(&context, certificate, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &context, kind, value);
    // This adds a copy, so the extension must still be freed here.
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
}

// Creates a certificate. If `issuer` is null, it is signed by itself.
Identity MakeIdentity(const char* name, const Identity* issuer, const char* hosts, long validSeconds) {
    Identity identity;
    X509* certificate = identity.Certificate.get();
    // The number 2 stands for version 3, the first one that allows extensions.
    X509_set_version(certificate, 2);
    static std::atomic<long> sSerial = 1;
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), sSerial++);
    // Starting a week back keeps the period in order even for an expired certificate: with -86400
    // seconds, it runs from seven days ago to one day ago.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -7 * 86400);
    X509_gmtime_adj(X509_getm_notAfter(certificate), validSeconds);
    X509_set_pubkey(certificate, identity.PrivateKey.get());
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate), "CN", MBSTRING_ASC,
        reinterpret_cast<const unsigned char*>(name), -1, -1, 0);
    const Identity& signer = issuer ? *issuer : identity;
    // Clients find the issuer by this name, so it must equal the signer's subject. The root names
    // itself.
    X509_set_issuer_name(certificate, X509_get_subject_name(signer.Certificate.get()));
    if (issuer) AddExtension(certificate, NID_subject_alt_name, hosts);
    else AddExtension(certificate, NID_basic_constraints, "critical,CA:TRUE");
    // The signature covers all fields, so this comes last.
    X509_sign(certificate, signer.PrivateKey.get(), EVP_sha256());
    return identity;
}

// Created at the first call and then kept, so a client that trusts `RootCertificate()` accepts the
// signer of every server in this process.
const Identity& Root() {
    static const Identity root = MakeIdentity("Test root", nullptr, nullptr, 86400);
    return root;
}
}  // namespace

std::string TlsServer::RootCertificate() {
    const std::unique_ptr<BIO, int (*)(BIO*)> memory(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_X509(memory.get(), Root().Certificate.get());
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    // The text belongs to `memory` and has no null at its end, so it is copied by its size.
    return {text, static_cast<size_t>(size)};
}

TlsServer::TlsServer(Service service, Certificate certificate)
    : mService(std::move(service)), mContext(SSL_CTX_new(TLS_server_method()), SSL_CTX_free) {
    const Identity identity = MakeIdentity("Test server", &Root(),
        certificate == Certificate::WRONG_HOST ? "DNS:elsewhere.example" : "DNS:localhost,IP:127.0.0.1",
        certificate == Certificate::EXPIRED ? -86400 : 86400);
    // The context takes its own references to the certificate and the key, so `identity` may end
    // with the constructor.
    SSL_CTX_use_certificate(mContext.get(), identity.Certificate.get());
    SSL_CTX_use_PrivateKey(mContext.get(), identity.PrivateKey.get());

    // The port stays 0, which lets the system choose a free one. `getsockname` then writes it into
    // `address`.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    mListener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (bind(mListener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(mListener, 16) != 0
        || getsockname(mListener, reinterpret_cast<sockaddr*>(&address), &size) != 0)
        throw std::runtime_error("can't listen");
    mPort = ntohs(address.sin_port);
    // Starts last, since the thread uses the listener at once.
    mThread = std::thread(&TlsServer::Accept, this);
}

void TlsServer::Stop() {
    if (mIsStopping.exchange(true)) return;
    // Wakes the thread that waits in `accept4`. Once it is joined, no connection can be added, and
    // nobody uses the listener when it is closed.
    shutdown(mListener, SHUT_RDWR);
    mThread.join();
    close(mListener);
    {
        std::lock_guard lock(mLock);
        for (auto& connection : mConnections)
            if (connection.mSocket >= 0) shutdown(connection.mSocket, SHUT_RDWR);
    }
    // Needs no lock, since the list no longer changes. Holding it would block forever, because
    // `Serve` takes it before it ends.
    for (auto& connection : mConnections) connection.mThread.join();
}

void TlsServer::Accept() {
    while (!mIsStopping) {
        const int socket = accept4(mListener, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket < 0) continue;
        const int yes = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        std::lock_guard lock(mLock);
        // A list never moves its entries, so the reference that the thread gets stays valid while
        // others are added.
        Connection& connection = mConnections.emplace_back();
        connection.mSocket = socket;
        connection.mThread = std::thread(&TlsServer::Serve, this, std::ref(connection));
    }
}

void TlsServer::Serve(Connection& connection) {
    sigset_t pipe;  // the client may close the connection during a write, which raises a signal
    sigemptyset(&pipe);
    sigaddset(&pipe, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &pipe, nullptr);
    connection.mSsl = SSL_new(mContext.get());
    SSL_set_fd(connection.mSsl, connection.mSocket);
    if (SSL_accept(connection.mSsl) == 1) {
        mService(connection);
        // Tells the client that the data ends here on purpose. After `Reset`, there is no socket
        // left to send it on.
        if (connection.mSocket >= 0) SSL_shutdown(connection.mSsl);
    }
    // Leaves the socket open, since `SSL_set_fd` doesn't hand over its ownership.
    SSL_free(connection.mSsl);
    std::lock_guard lock(mLock);
    if (connection.mSocket >= 0) close(std::exchange(connection.mSocket, -1));
}

std::string TlsServer::Connection::Read() {
    char bytes[16384];
    // Returns at most 16384 bytes, so a longer message needs several calls. Errors give 0 or less
    // and thus an empty string, as a closed connection does.
    const int count = SSL_read(mSsl, bytes, sizeof bytes);
    return {bytes, static_cast<size_t>(std::max(count, 0))};
}

bool TlsServer::Connection::Write(std::string_view bytes) {
    // Empty input counts as written, because `SSL_write` doesn't define what happens for 0 bytes.
    return bytes.empty() || SSL_write(mSsl, bytes.data(), static_cast<int>(bytes.size())) > 0;
}

void TlsServer::Connection::Reset() {
    // With a linger time of 0, `close` drops unsent data and sends a reset instead of a normal
    // end.
    const linger cut{1, 0};
    setsockopt(mSocket, SOL_SOCKET, SO_LINGER, &cut, sizeof cut);
    close(std::exchange(mSocket, -1));
}

}  // namespace qd
