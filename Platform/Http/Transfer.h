#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Net/Certificates.h"
#include <functional>
#include <string>
#include <vector>

namespace qd {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    enum class Kind { GET, POST } Method = Kind::GET;
    std::string Address = {};  // http is only allowed for addresses on this machine
    HttpHeaders Headers = {};
    std::string Body = {};
    double TimeoutSeconds = 60;  // for the whole transfer
    size_t MaxBytes = 64 << 20;  // the longest answer that is accepted
};

// One web request and its answer. The I/O thread does the work. All functions except `BytesReceived` are for the main
// thread.
class HttpTransfer : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    using Callback = std::function<void(HttpTransfer& transfer)>;
    // The connections of `Platform/Net` use these certificates, too.
    static void SetRootCertificates(std::string pem) { qd::SetRootCertificates(std::move(pem)); }

    // `onDone` is called exactly once, on the main thread in a later frame, even if the transfer fails.
    static Ref<HttpTransfer> Start(HttpRequest request, Callback onDone = nullptr);
    // For tests that have paused the I/O thread: does the work that is due now. Returns false if there was none.
    static bool RunDueTransfers();
    static void SetPaused(bool isPaused);
    static int CountRunning() { return sRunning; }  // transfers whose `onDone` wasn't called yet
    const HttpRequest& Request() const { return mRequest; }
    size_t BytesReceived() const { return mBytesReceived; }
    bool IsDone() const { return mIsDone; }

    // The result can be read when `onDone` is called:
    const std::string& Error() const { return mError; }  // empty on success
    int Status() const { return mStatus; }               // the HTTP status; 0 if there was no answer
    const std::string& Body() const { return mBody; }    // also set if the status means an error
    std::string TakeBody() { return std::move(mBody); }

    HttpTransfer(HttpRequest request, Callback onDone) : mRequest(std::move(request)), mOnDone(std::move(onDone)) {}
private:
    friend class HttpThread;
    void Finish();  // hands the result over to the main thread

    inline static std::atomic<int> sRunning = 0;
    HttpRequest mRequest;
    Callback mOnDone;
    std::string mError, mBody;  // written by the I/O thread until it calls `Finish`
    int mStatus = 0;
    bool mIsDone = false;
    std::atomic<size_t> mBytesReceived = 0;
};

}  // namespace qd
