#include "Platform/Http/Transfer.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Http/Address.h"
#include <csignal>
#include <curl/curl.h>
#include <fmt/format.h>
#include <map>
#include <thread>

namespace qd {

// What the HTTP library needs for one transfer.
struct RunningTransfer {
    Ref<HttpTransfer> Transfer;
    std::unique_ptr<curl_slist, void (*)(curl_slist*)> Headers{nullptr, curl_slist_free_all};
    std::unique_ptr<CURL, void (*)(CURL*)> Handle{curl_easy_init(), curl_easy_cleanup};
    char Problem[CURL_ERROR_SIZE] = "";
};

// The thread that runs all transfers. It starts with the first one and ends with the program.
class HttpThread {
public:
    static HttpThread& Get() {
        static HttpThread thread;
        return thread;
    }

    void Add(Ref<HttpTransfer> transfer) {
        std::lock_guard lock(mLock);
        mAdded.push_back(std::move(transfer));
        curl_multi_wakeup(mMulti);
    }

    void SetPaused(bool isPaused) {
        mIsPaused = isPaused;
        if (!isPaused) {
            mTurn.unlock();
            return mIsPaused.notify_all();
        }
        curl_multi_wakeup(mMulti);
        mTurn.lock();
    }

    bool RunDueTransfers() {
        const bool takesOver = !mIsPaused;
        if (takesOver) SetPaused(true);
        bool hasRun = false;
        while (Work(0)) hasRun = true;
        if (takesOver) SetPaused(false);
        return hasRun;
    }

private:
    HttpThread() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        mMulti = curl_multi_init();
        mThread = std::thread(&HttpThread::Run, this);
    }

    ~HttpThread() {
        mIsStopping = true;
        if (mIsPaused) SetPaused(false);
        curl_multi_wakeup(mMulti);
        mThread.join();
        for (auto& [handle, running] : mRunning) curl_multi_remove_handle(mMulti, handle);
        mRunning.clear();
        curl_multi_cleanup(mMulti);
    }

    void Run() {
        // Writing to a broken connection raises SIGPIPE, which would end the program. With this signal blocked, only
        // the write fails.
        sigset_t pipe;
        sigemptyset(&pipe);
        sigaddset(&pipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &pipe, nullptr);
        while (!mIsStopping) {
            mIsPaused.wait(true);
            std::lock_guard turn(mTurn);
            if (!mIsPaused) Work(1000);
        }
    }

    // Returns false if there was nothing to do. `maxWait` is in milliseconds.
    bool Work(int maxWait) {
        std::vector<Ref<HttpTransfer>> added;
        {
            std::lock_guard lock(mLock);
            added.swap(mAdded);
        }
        for (auto& transfer : added) Begin(std::move(transfer));
        int count = 0, ready = 0;
        bool hasEnded = false;
        curl_multi_perform(mMulti, &count);
        while (const CURLMsg* message = curl_multi_info_read(mMulti, &count))
            if (message->msg == CURLMSG_DONE) End(message->easy_handle, message->data.result), hasEnded = true;
        long next = -1;  // milliseconds until the HTTP library wants to be called again
        curl_multi_timeout(mMulti, &next);
        curl_multi_poll(mMulti, nullptr, 0, maxWait, &ready);
        return !added.empty() || hasEnded || ready > 0 || next == 0;
    }

    void Begin(Ref<HttpTransfer> transfer);
    void End(CURL* handle, CURLcode result);
    static size_t OnBytes(const char* bytes, size_t size, size_t count, void* transfer);

    std::mutex mLock;
    std::vector<Ref<HttpTransfer>> mAdded;
    std::atomic<bool> mIsStopping = false, mIsPaused = false;
    std::mutex mTurn;
    CURLM* mMulti = nullptr;
    std::map<CURL*, std::unique_ptr<RunningTransfer>> mRunning;
    std::thread mThread;
};

static std::string WhyRefused(const HttpRequest& request, const std::optional<Address>& address) {
    if (!address || address->Host.empty()) return "not an absolute address";
    if (address->Scheme != "https" && !(address->Scheme == "http" && address->IsThisMachine()))
        return "only https is allowed: " + AddressForLog(request.Address);
    for (const auto& [name, value] : request.Headers)
        for (std::string_view text : {std::string_view(name), std::string_view(value)})
            if (text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos)
                return "a header has more than one line: " + name.substr(0, name.find_first_of("\r\n"));
    return {};
}

void HttpThread::Begin(Ref<HttpTransfer> transfer) {
    const HttpRequest& request = transfer->Request();
    const auto address = Address::Parse(request.Address);
    transfer->mError = WhyRefused(request, address);
    if (!transfer->mError.empty()) return transfer->Finish();

    auto running = std::make_unique<RunningTransfer>(transfer);
    CURL* handle = running->Handle.get();
    auto set = [handle](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
    set(CURLOPT_URL, request.Address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "https,http");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 8L);
    set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
    set(CURLOPT_SSL_VERIFYPEER, 1L);
    set(CURLOPT_SSL_VERIFYHOST, 2L);
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_ACCEPT_ENCODING, "");
    set(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(request.TimeoutSeconds * 1000)));
    set(CURLOPT_ERRORBUFFER, running->Problem);
    set(CURLOPT_WRITEFUNCTION, &OnBytes);
    set(CURLOPT_WRITEDATA, transfer.Get());
    const auto roots = RootCertificates();
    curl_blob blob{const_cast<char*>(roots->data()), roots->size(), CURL_BLOB_COPY};
    if (!roots->empty()) set(CURLOPT_CAINFO_BLOB, &blob);
    if (request.Method == HttpRequest::Kind::POST) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.Body.size()));
        set(CURLOPT_POSTFIELDS, request.Body.c_str());
    }
    for (const auto& [name, value] : request.Headers) {
        // The HTTP library expects a ";" after the name of an empty header.
        const std::string line = name + (value.empty() ? ";" : ": " + value);
        running->Headers.reset(curl_slist_append(running->Headers.release(), line.c_str()));
    }
    set(CURLOPT_HTTPHEADER, running->Headers.get());
    curl_multi_add_handle(mMulti, handle);
    mRunning.emplace(handle, std::move(running));
}

size_t HttpThread::OnBytes(const char* bytes, size_t size, size_t count, void* receiver) {
    auto& transfer = *static_cast<HttpTransfer*>(receiver);
    if (transfer.mBody.size() + size * count > transfer.mRequest.MaxBytes) {
        transfer.mError = fmt::format("the answer is longer than {} bytes", transfer.mRequest.MaxBytes);
        return CURL_WRITEFUNC_ERROR;
    }
    transfer.mBody.append(bytes, size * count);
    transfer.mBytesReceived = transfer.mBody.size();
    return size * count;
}

void HttpThread::End(CURL* handle, CURLcode result) {
    auto running = std::move(mRunning.extract(handle).mapped());
    curl_multi_remove_handle(mMulti, handle);
    HttpTransfer& transfer = *running->Transfer;
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    transfer.mStatus = static_cast<int>(status);
    if (result != CURLE_OK && transfer.mError.empty())
        transfer.mError = *running->Problem ? running->Problem : curl_easy_strerror(result);
    if (result == CURLE_OK && status >= 400) transfer.mError = fmt::format("HTTP status {}", status);
    transfer.Finish();
}

void HttpTransfer::SetPaused(bool isPaused) { HttpThread::Get().SetPaused(isPaused); }

bool HttpTransfer::RunDueTransfers() { return sRunning > 0 && HttpThread::Get().RunDueTransfers(); }

void HttpTransfer::Finish() {
    MainThread::Post([self = Ref(this)] {
        self->mIsDone = true;
        --sRunning;
        if (const Callback onDone = std::exchange(self->mOnDone, nullptr)) onDone(*self);
    });
}

Ref<HttpTransfer> HttpTransfer::Start(HttpRequest request, Callback onDone) {
    auto transfer = New<HttpTransfer>(std::move(request), std::move(onDone));
    ++sRunning;
    HttpThread::Get().Add(transfer);
    return transfer;
}

}  // namespace qd
