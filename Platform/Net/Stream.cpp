#include "Platform/Net/Stream.h"
#include "Platform/Base/Console.h"
#include "Platform/Net/IoContext.h"
#include "Platform/Net/Network.h"
#include <asio/dispatch.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/ssl.hpp>
#include <asio/write.hpp>

namespace qd {

using asio::ip::tcp;
using TlsContext = std::shared_ptr<asio::ssl::context>;

AddressFamily FamilyOf(const std::string& address) {
    std::error_code error;
    const auto parsed = asio::ip::make_address(address, error);
    if (error) return AddressFamily::NONE;
    return parsed.is_v4() ? AddressFamily::IPV4 : AddressFamily::IPV6;
}

// ---- Certificates ----

static TlsContext NewContext(asio::ssl::context::method method) {
    auto context = std::make_shared<asio::ssl::context>(method);
    SSL_CTX_set_min_proto_version(context->native_handle(), TLS1_2_VERSION);
    // Some systems would begin with the elliptic curve P-384, which makes connecting take six times as long.
    SSL_CTX_set1_groups_list(context->native_handle(), "X25519:P-256:P-384");
    return context;
}

// All streams share one context, since creating it takes longer than connecting. It is created anew when the root
// certificates change.
static TlsContext ClientContext() {
    static std::shared_ptr<const std::string> sRoots;
    static TlsContext sContext;
    auto roots = RootCertificates();
    if (sContext && roots == sRoots) return sContext;
    auto context = NewContext(asio::ssl::context::tls_client);
    context->set_verify_mode(asio::ssl::verify_peer);
    std::error_code ignored;  // ignored: if the system's certificates can't be read, no server is trusted
    if (roots->empty()) context->set_default_verify_paths(ignored);
    else context->add_certificate_authority(asio::buffer(*roots), ignored);
    sRoots = std::move(roots);
    return sContext = std::move(context);
}

static TlsContext ServerContext(const TlsIdentity& identity) {
    auto context = NewContext(asio::ssl::context::tls_server);
    context->use_certificate_chain(asio::buffer(identity.Certificate));
    context->use_private_key(asio::buffer(identity.Key), asio::ssl::context::pem);
    return context;
}

// The server's certificate must be valid for the host's name, or for its address if there is no name.
static bool SetExpectedHost(SSL* ssl, const Stream::Target& target) {
    const std::string& name = target.Host.empty() ? target.Address : target.Host;
    if (X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(ssl), name.c_str()) == 1) return true;
    ERR_clear_error();
    SSL_set_hostflags(ssl, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);
    return SSL_set1_host(ssl, name.c_str()) == 1 && SSL_set_tlsext_host_name(ssl, name.c_str()) == 1;
}

// Returns what is wrong with the certificate and to whom it belongs, or an empty text if it is valid.
static std::string CertificateProblem(SSL* ssl) {
    const long result = SSL_get_verify_result(ssl);
    if (result == X509_V_OK) return {};
    std::string problem = X509_verify_cert_error_string(result);
    const std::unique_ptr<BIO, int (*)(BIO*)> memory(BIO_new(BIO_s_mem()), BIO_free);
    if (const STACK_OF(X509)* chain = SSL_get_peer_cert_chain(ssl))
        for (int i = 0; i < std::min(sk_X509_num(chain), 5); ++i) {
            const X509* certificate = sk_X509_value(chain, i);
            BIO_puts(memory.get(), "; subject ");
            X509_NAME_print_ex(
                memory.get(), X509_get_subject_name(certificate), 0, XN_FLAG_ONELINE & ~ASN1_STRFLGS_ESC_MSB);
            BIO_puts(memory.get(), ", issuer ");
            X509_NAME_print_ex(
                memory.get(), X509_get_issuer_name(certificate), 0, XN_FLAG_ONELINE & ~ASN1_STRFLGS_ESC_MSB);
            BIO_puts(memory.get(), ", valid until ");
            ASN1_TIME_print(memory.get(), X509_get0_notAfter(certificate));
        }
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    return problem.append(text, static_cast<size_t>(size));
}

// ---- Streams ----

namespace {

class TcpStream final : public Stream {
public:
    TcpStream(tcp::socket socket, std::unique_ptr<StreamHandler> handler)
        : mSocket(std::move(socket)), mHandler(std::move(handler)) {}

    void Begin(Target target) {  // connects to another program
        mSelf = Ref(this);
        mTimeout = target.TimeoutSeconds;
        std::error_code error;
        const auto address = asio::ip::make_address(target.Address, error);
        if (!error && (target.Port < 1 || target.Port > 65535))
            error = std::make_error_code(std::errc::invalid_argument);
        const tcp::endpoint place(address, static_cast<uint16_t>(target.Port));
        if (!error) mSocket.open(place.protocol(), error);
        if (error) return End(StreamOutcome::Reason::NETWORK, error.message());
        SetTimeout("no connection");
        mSocket.async_connect(place, [self = Ref(this), target = std::move(target)](std::error_code error) {
            if (self->mState == State::ENDED) return;
            if (error) return self->End(StreamOutcome::Reason::NETWORK, error.message());
            if (!target.IsEncrypted) return self->Open();
            self->mTls.emplace(self->mSocket, *ClientContext());
            if (!SetExpectedHost(self->mTls->native_handle(), target))
                return self->End(StreamOutcome::Reason::CERTIFICATE, "a name that no certificate can have");
            self->Agree(asio::ssl::stream_base::client);
        });
    }

    void Begin(const TlsContext& context) {  // another program has connected to this one
        mSelf = Ref(this);
        if (!context) return Open();
        mTls.emplace(mSocket, *context);
        Agree(asio::ssl::stream_base::server);
    }

    void Send(std::string_view bytes) override {
        {
            std::lock_guard lock(mLock);
            if (!mTakesMore) return;
            mIsFull = mWaiting.size() + bytes.size() > MAX_WAITING;
            mTakesMore = !mIsFull;
            if (!mIsFull) mWaiting += bytes;
            if (std::exchange(mIsFlushing, true) && !mIsFull) return;
        }
        Do(&TcpStream::Flush);
    }

    void SetReading(bool reads) override {
        mReads = reads;
        if (reads) Do(&TcpStream::Read);
    }

    void Close() override {
        {
            std::lock_guard lock(mLock);
            mTakesMore = false;
        }
        Do(&TcpStream::BeginClosing);
    }

    void Cut() override { Do(&TcpStream::CutNow); }

    void CutNow() {
        std::error_code ignored;
        mSocket.set_option(asio::socket_base::linger(true, 0), ignored);
        EndSilently();
    }

private:
    enum class State { OPENING, OPEN, CLOSING, ENDED };

    void Do(void (TcpStream::*step)()) {
        asio::dispatch(IoContext(), [self = Ref(this), step] {
            if (self->mState != State::ENDED) ((*self).*step)();
        });
    }

    void SetTimeout(const char* problem) {
        mDeadline.Set(mTimeout, [this, problem] { End(StreamOutcome::Reason::TIMED_OUT, problem); });
    }

    void Agree(asio::ssl::stream_base::handshake_type side) {
        SetTimeout("no agreement on keys");
        mTls->async_handshake(side, [self = Ref(this)](std::error_code error) {
            if (self->mState == State::ENDED) return;
            if (!error) return self->Open();
            const std::string problem = CertificateProblem(self->mTls->native_handle());
            if (problem.empty()) self->End(StreamOutcome::Reason::NETWORK, error.message());
            else self->End(StreamOutcome::Reason::CERTIFICATE, problem);
        });
    }

    void Open() {
        mDeadline.Clear();
        std::error_code ignored;
        mSocket.set_option(tcp::no_delay(true), ignored);
        mState = State::OPEN;
        Tell([this] { mHandler->OnOpen(*this); });
        Read();
        if (mState != State::ENDED) Flush();
    }

    void With(auto use) {
        if (mTls) use(*mTls);
        else use(mSocket);
    }

    void Read() {
        if (!mReads || mIsReading || mState == State::OPENING || mState == State::ENDED) return;
        mIsReading = true;
        With([this](auto& stream) {
            stream.async_read_some(asio::buffer(mReceived),
                [self = Ref(this)](std::error_code error, size_t count) { self->OnRead(error, count); });
        });
    }

    void OnRead(std::error_code error, size_t count) {
        mIsReading = false;
        if (count && mState == State::OPEN) Tell([&] { mHandler->OnBytes(*this, {mReceived.data(), count}); });
        if (mState == State::ENDED) return;
        if (!error) return Read();
        if (!mWriteProblem.empty()) return End(StreamOutcome::Reason::NETWORK, mWriteProblem);
        const bool isClosed = error == asio::error::eof || error == asio::ssl::error::stream_truncated;
        End(isClosed ? StreamOutcome::Reason::CLOSED : StreamOutcome::Reason::NETWORK,
            isClosed ? "closed by the other side" : error.message());
    }

    void Flush() {
        {
            std::unique_lock lock(mLock);
            if (mIsFull) return lock.unlock(), End(StreamOutcome::Reason::TOO_MUCH, "the other side doesn't read");
            if (mState == State::OPENING || mIsWriting) return;
            mWriting.clear();
            mWriting.swap(mWaiting);
            mIsFlushing = !mWriting.empty();
        }
        if (mWriting.empty()) {
            if (mState == State::CLOSING) WaitForPeerClose();
            return;
        }
        mIsWriting = true;
        With([this](auto& stream) {
            asio::async_write(stream, asio::buffer(mWriting), [self = Ref(this)](std::error_code error, size_t count) {
                if (self->mState == State::ENDED) return;
                if (error) return self->StopWriting(error);
                self->mIsWriting = false;
                if (self->mState == State::OPEN) self->Tell([&] { self->mHandler->OnSent(*self, count); });
                if (self->mState != State::ENDED) self->Flush();
            });
        });
    }

    // Called when nothing can be sent any more. `OnRead` still reads what the other program has sent before, and then
    // reports that the connection has ended.
    void StopWriting(std::error_code error) {
        if (mState == State::CLOSING) return EndSilently();
        mWriteProblem = error.message();
        std::error_code ignored;
        mSocket.shutdown(tcp::socket::shutdown_both, ignored);
    }

    void BeginClosing() {
        if (mState == State::CLOSING) return;
        if (mState == State::OPENING) return EndSilently();
        mState = State::CLOSING;
        mDeadline.Set(CLOSING_SECONDS, [this] { EndSilently(); });
        Flush();
    }

    // Waits until the other program closes the connection, too. Otherwise, it might not get the last bytes.
    void WaitForPeerClose() {
        if (std::exchange(mSaidGoodbye, true)) return;
        if (mTls) return mTls->async_shutdown([self = Ref(this)](std::error_code) { self->EndSilently(); });
        std::error_code ignored;
        mSocket.shutdown(tcp::socket::shutdown_send, ignored);
        mReads = true;
        Read();
    }

    void End(StreamOutcome::Reason why, const std::string& problem) {
        if (std::exchange(mState, State::CLOSING) != State::CLOSING)
            Tell([&] { mHandler->OnEnd(*this, {why, problem}); });
        EndSilently();
    }

    void EndSilently() {
        if (mState == State::ENDED) return;
        mState = State::ENDED;
        mDeadline.Clear();
        std::error_code ignored;
        mSocket.close(ignored);
        {
            std::lock_guard lock(mLock);
            mTakesMore = false;
            mWaiting = {};
        }
        // One of the handler's functions may be running now, so the handler is deleted later. Its destructor may use
        // the stream, so the stream is deleted after it.
        asio::post(IoContext(),
            [handler = std::move(mHandler), self = std::exchange(mSelf, nullptr)]() mutable { handler = nullptr; });
    }

    void Tell(auto tell) {
        try {
            tell();
        } catch (...) {
            Console::Caught("Stream");
        }
    }

    // The following members are only for the network's thread.
    tcp::socket mSocket;
    std::optional<asio::ssl::stream<tcp::socket&>> mTls;
    std::unique_ptr<StreamHandler> mHandler;
    Ref<TcpStream> mSelf;
    State mState = State::OPENING;
    NetworkTimer mDeadline;
    double mTimeout = 10;
    bool mIsReading = false, mIsWriting = false, mSaidGoodbye = false;
    std::array<char, 16384> mReceived;
    std::string mWriting, mWriteProblem;

    std::atomic<bool> mReads = true;
    std::mutex mLock;
    std::string mWaiting;  // bytes to send when the current write is done
    bool mIsFlushing = false, mIsFull = false, mTakesMore = true;
};

// ---- Listeners ----

class TcpListener final : public StreamListener {
public:
    TcpListener(MakeHandler makeHandler) : mMakeHandler(std::move(makeHandler)) {}

    bool Begin(const Options& options, std::string& problem) {
        try {
            if (!options.Identity.IsEmpty()) mContext = ServerContext(options.Identity);
            const tcp::endpoint place(asio::ip::make_address(options.Address), static_cast<uint16_t>(options.Port));
            mAcceptor = tcp::acceptor(IoContext(), place);
            mPort = mAcceptor.local_endpoint().port();
        } catch (const std::exception& error) {
            problem = error.what();
            return false;
        }
        Network::Post([self = Ref(this)] { self->Accept(); });
        return true;
    }

    int Port() const override { return mPort; }

    void Close() override {
        Network::Run([this] {
            std::error_code ignored;
            mAcceptor.close(ignored);
            mRetry.Clear();
            for (auto& stream : std::exchange(mStreams, {}))
                if (auto held = stream.Hold()) held->CutNow();
        });
        Network::Run([] {});  // waits until the streams' handlers are deleted
    }

private:
    void Accept() {
        if (!mAcceptor.is_open()) return;
        mAcceptor.async_accept([self = Ref(this)](std::error_code error, tcp::socket socket) {
            // `Close` may have been called since the connection was accepted.
            if (error == asio::error::operation_aborted || !self->mAcceptor.is_open()) return;
            if (error) {  // tries again soon: there may be too many open files, but only for a moment
                Console::Warning("StreamListener: " + error.message());
                return self->mRetry.Set(0.1, [self] { self->Accept(); });
            }
            self->Accept();
            auto stream = New<TcpStream>(std::move(socket), self->mMakeHandler());
            std::erase_if(self->mStreams, [](const auto& other) { return !other.Hold(); });
            self->mStreams.emplace_back(stream);
            stream->Begin(self->mContext);
        });
    }

    const MakeHandler mMakeHandler;
    TlsContext mContext;
    tcp::acceptor mAcceptor{IoContext()};
    int mPort = 0;
    NetworkTimer mRetry;
    std::vector<WeakRef<TcpStream>> mStreams;
};

}  // namespace

Ref<Stream> Stream::Connect(Target target, std::unique_ptr<StreamHandler> handler) {
    auto stream = New<TcpStream>(tcp::socket(IoContext()), std::move(handler));
    Network::Post([stream, target = std::move(target)] { stream->Begin(target); });
    return stream;
}

Ref<StreamListener> StreamListener::Open(const Options& options, MakeHandler makeHandler, std::string& problem) {
    auto listener = New<TcpListener>(std::move(makeHandler));
    return listener->Begin(options, problem) ? listener : nullptr;
}

}  // namespace qd
