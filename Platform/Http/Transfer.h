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
    std::string Address = {};  // https, or http to this machine
    HttpHeaders Headers = {};
    std::string Body = {};       // only for POST
    double TimeoutSeconds = 60;  // the longest that the whole transfer may take
    size_t MaxBytes = 64 << 20;  // the longest body that an answer may have
};

// One web request and its answer. It runs on the I/O thread. Except for `BytesReceived`, its functions are for the main
// thread.
class HttpTransfer : public ZelObject {
public:
    static constexpr bool ENDS_WITH_FRAME = true;
    using Callback = std::function<void(HttpTransfer& transfer)>;
    // These certificates are also used for the connections of `Platform/Net`.
    static void SetRootCertificates(std::string pem) { qd::SetRootCertificates(std::move(pem)); }

    // `onDone` is called exactly once, with the posted work of a later frame, however the transfer ends.
    static Ref<HttpTransfer> Start(HttpRequest request, Callback onDone = nullptr);
    // For tests: handles the transfers for which something is due, and returns false if there were none. While the I/O
    // thread is paused, transfers are handled only by this function.
    static bool RunDueTransfers();
    static void SetPaused(bool isPaused);
    static int CountRunning() { return sRunning; }  // transfers whose callback hasn't come yet
    const HttpRequest& Request() const { return mRequest; }
    size_t BytesReceived() const { return mBytesReceived; }
    bool IsDone() const { return mIsDone; }

    // These can be read once the transfer is done:
    const std::string& Error() const { return mError; }  // the reason for a failure; empty if there was none
    int Status() const { return mStatus; }               // 0 without an answer
    const std::string& Body() const { return mBody; }    // also set if the status is an error
    std::string TakeBody() { return std::move(mBody); }

    HttpTransfer(HttpRequest request, Callback onDone) : mRequest(std::move(request)), mOnDone(std::move(onDone)) {}
private:
    friend class HttpThread;
    void Finish();  // passes the answer to the main thread

    inline static std::atomic<int> sRunning = 0;
    HttpRequest mRequest;
    Callback mOnDone;
    std::string mError, mBody;  // written by the I/O thread until `Finish` is called
    int mStatus = 0;
    bool mIsDone = false;
    std::atomic<size_t> mBytesReceived = 0;
};

}  // namespace qd
