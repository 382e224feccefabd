/*
 * Starts web requests, host look-ups and screenshots, and hands the results to callbacks or to the
 * log. LoadTexture builds on Load and puts a decoding step between the download and the caller's
 * `success`, which moves to a worker thread and back to the main thread. Get, Post and PostForm
 * end in SendAndForget, which only logs. ResolveOneFromHostname narrows the list of
 * ResolveHostName to one address, and RunDNSTest collects such answers in a DNSTest.
 */
#include "Lib/Core/WebService.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/StringBuilder.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Application.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/HostNames.h"

namespace qd {

static constexpr Logger webLog = Log::GetLoggerForClass<WebService>();

// ---- Requests ----

WebService::Request WebService::Load(std::string_view id, std::string_view url, WWWRequestCallback success,
    WWWRequestCallback failed, const HttpHeaders& headers) {
    auto onDone = [id = std::string(id), success = std::move(success), failed = std::move(failed)](
                      HttpTransfer& transfer) {
        const bool isGood = transfer.Error().empty();
        if (!isGood)
            webLog.Error("Could not download from ", AddressForLog(transfer.Request().Address), " with id: ", id,
                ", is Done: ", transfer.IsDone(), ", bytes downloaded: ", transfer.BytesReceived(),
                " | ERROR: ", transfer.Error());
        // One of the two callbacks is chosen, and a null one is skipped. It receives a new Request
        // with the same id, not the object that Load returns.
        if (const auto& callback = isGood ? success : failed) callback->Process({id, &transfer, {}});
    };
    return {
        std::string(id), HttpTransfer::Start({.Address = std::string(url), .Headers = headers}, std::move(onDone)), {}};
}

// Decodes the picture on a worker thread. The callback runs on the main thread.
static void DecodePicture(
    const WebService::Request& request, WebService::WWWRequestCallback success, WebService::WWWRequestCallback failed) {
    // The copy of the request holds a reference to the transfer, so the body stays alive while the
    // worker reads it. `mutable` lets the worker fill in Picture and move the callbacks on.
    Workers::Run([request = request, success = std::move(success), failed = std::move(failed)]() mutable {
        std::string problem;
        const bool isGood = ReadImage(request.Transfer->Body(), request.Picture, &problem);
        MainThread::Post([request = std::move(request), problem = std::move(problem),
                             callback = isGood ? std::move(success) : std::move(failed), isGood] {
            if (!isGood)
                webLog.Error("Could not read the picture from ", AddressForLog(request.Transfer->Request().Address),
                    ": ", problem);
            if (callback) callback->Process(request);
        });
    });
}

WebService::Request WebService::LoadTexture(std::string_view id, std::string_view url, WWWRequestCallback success,
    WWWRequestCallback failed, const HttpHeaders& headers) {
    // `failed` is copied here and moved only in the next line, because it serves two cases: a
    // failed decoding, and a failed download, after which `decode` doesn't run. The picture
    // reaches `success` in its Request; the one returned here keeps an empty Picture.
    auto decode = CallWith<const Request&>::Make<&DecodePicture>(nullptr, std::move(success), failed);
    return Load(id, url, std::move(decode), std::move(failed), headers);
}

static Ref<HttpTransfer> SendAndForget(HttpRequest request) {
    return HttpTransfer::Start(std::move(request), [](HttpTransfer& transfer) {
        const std::string address = AddressForLog(transfer.Request().Address);
        const auto method = transfer.Request().Method;
        if (transfer.Error().empty()) webLog.Info("WebService ", method, " success, url: ", address);
        else webLog.Error("WebService ", method, " error, url: ", address, ", error: ", transfer.Error());
    });
}

static Ref<HttpTransfer> PostBody(std::string_view url, std::string body, HttpHeaders headers, std::string_view type) {
    // Header names ignore case, so a `content-type` from the caller is removed too. Otherwise the
    // request would carry two types.
    std::erase_if(headers, [](const auto& header) { return EqualIgnoringCase(header.first, "Content-Type"); });
    headers.emplace_back("Content-Type", type);
    return SendAndForget({HttpRequest::Kind::POST, std::string(url), std::move(headers), std::move(body)});
}

Ref<HttpTransfer> WebService::Get(std::string_view url) { return SendAndForget({.Address = std::string(url)}); }

Ref<HttpTransfer> WebService::Post(std::string_view url, std::string_view json, const HttpHeaders& headers) {
    return PostBody(url, std::string(json), headers, "application/json");
}

Ref<HttpTransfer> WebService::PostForm(std::string_view url, const Fields& form, const HttpHeaders& headers) {
    std::string body;
    for (const auto& [name, value] : form) {
        if (!body.empty()) body += '&';
        // Both parts are encoded so that a `&` or `=` inside them doesn't split the form: the
        // field `a` with the value `1&2` becomes `a=1%262`.
        AppendPercentEncoded(body, name);
        AppendPercentEncoded(body += '=', value);
    }
    return PostBody(url, std::move(body), headers, "application/x-www-form-urlencoded");
}

std::string WebService::BuildUrlWithGetParams(std::string_view baseUrl, const Fields& parameters) {
    std::string url(baseUrl);
    // Only the first parameter gets a `?`, so `baseUrl` must not contain one yet. The pairs a, 1
    // and b, 2 append `?a=1&b=2`.
    char divider = '?';
    for (const auto& [name, value] : parameters) {
        url += divider + name + "=" + value;
        divider = '&';
    }
    webLog.Info("BuildUrlWithGetParams result: ", AddressForLog(url));
    return url;
}

void WebService::SpawnExternalUrl(const std::string& url) {
    webLog.Info("SpawExternalUrl: ", AddressForLog(url), "\n", CallStack());
    if (Application::OpenUrl(url)) return;
    webLog.Error("The address wasn't opened: ", AddressForLog(url));
    OnNotOpened(url);
}

// ---- Host names ----

void WebService::ResolveHostName(std::string_view hostname, Ref<CallWith<const std::vector<std::string>&>> callback) {
    if (!callback) return;
    // The prefix is needed: inside the class, the plain name would find this method instead of the
    // free function.
    qd::ResolveHostName(std::string(hostname),
        [name = std::string(hostname), callback = std::move(callback)](auto addresses, auto problem) {
            if (problem.empty()) {
                webLog.Info("ResolveHostName. Found ", addresses.size(), " IPAddresses for Host ", name);
                for (const auto& address : addresses) webLog.Info("iparray - ", address);
            } else {
                webLog.Info("Resolving hostname: ", name);
                webLog.Remote("CRITICAL.WebService.ResolveHostName",
                    "Caught Exception on WebService.ResolveHostName Dns.GetHostAddresses: ", problem);
            }
            // Called after a problem too, so that a receiver that counts answers, such as DNSTest,
            // still gets its full number.
            callback->Process(addresses);
        });
}

static void CallWithFirst(const std::vector<std::string>& addresses, Ref<CallWith<std::string_view>> callback) {
    // The view points into `addresses`, so a receiver that keeps the address has to copy it, as
    // DNSTest does.
    callback->Process(addresses.empty() ? std::string_view() : addresses.front());
}

void WebService::ResolveOneFromHostname(std::string_view hostname, Ref<CallWith<std::string_view>> callback) {
    if (callback)
        ResolveHostName(
            hostname, CallWith<const std::vector<std::string>&>::Make<&CallWithFirst>(nullptr, std::move(callback)));
}

// Collects one answer per host and reports once the number of answers reaches Total. A host that
// occurs twice in the list counts twice on both sides, so the sum still fits.
struct DNSTest : ZelObject {
    void OnResolved(std::string_view address, const std::string& host) {
        if (address.empty()) Failed.push_back(host);
        else Successful.push_back(host + " -> " + std::string(address));
        if (Failed.size() + Successful.size() == Total) Report();
    }

    void Report() const {
        if (Failed.empty()) {
            webLog.Info("All DNS resolutions passed");
            return;
        }
        std::string successes, failures;
        AppendEnumerable(successes, Successful);
        AppendEnumerable(failures, Failed);
        webLog.Info("Hostnames successfully resolved: ", successes);
        webLog.Info("Hostnames failed to resolve: ", failures);
        webLog.Remote("Info.WebServices.DNSResolverTest Failed to resolve " + ToText(Failed.size()) + "/"
                + ToText(Total) + " hostnames",
            Failed.size(), " hostnames failed test");
    }

    size_t Total = 0;
    std::vector<std::string> Successful, Failed;
};

void WebService::RunDNSTest() {
    // Weak, so that this variable doesn't keep a finished test alive. While a test still exists,
    // another call returns at once.
    static WeakRef<DNSTest> sRunning;
    webLog.Info("RunDNSTest");
    if (sRunning) return;
    auto test = New<DNSTest>();
    sRunning = test;
    const auto& hosts = Config::Inst().DNS_TEST_HOSTS;
    // Set before the first look-up, as OnResolved compares the number of answers with it.
    test->Total = hosts.size();
    for (const auto& host : hosts)
        ResolveOneFromHostname(host, CallWith<std::string_view>::Make<&DNSTest::OnResolved>(test.Get(), host));
}

// ---- Screenshots ----

std::string WebService::CaptureScreenshotBytes() { return WritePng(Screen::ReadPixels()); }

void WebService::CaptureScreenshot(const std::string& fileName, Ref<CallWith<bool>> onDone) {
    // At the beginning of the next frame, the current frame has been drawn completely and is still on the screen.
    MainThread::Post([fileName, onDone = std::move(onDone)] {
        std::string problem;
        // The pixels are read inside the posted step, not at the time of the call. The file is
        // written on the main thread as well, so the frame waits for it.
        const bool isWritten = WriteFile(fileName, CaptureScreenshotBytes(), &problem);
        if (!isWritten) webLog.Error("Screenshot wasn't written: ", problem);
        if (onDone) onDone->Process(isWritten);
    });
}

}  // namespace qd
