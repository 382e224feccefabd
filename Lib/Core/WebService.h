#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Images/Image.h"

namespace qd {

// Web requests, look-ups of host names and screenshots. No function waits for its result. Each callback runs once, at
// the beginning of a later frame, unless its target has been disposed. Main thread.
class WebService {
public:
    struct Request {
        std::string Id;  // any name that the caller chooses
        Ref<HttpTransfer> Transfer;
        Image Picture;  // the result of `LoadTexture`
    };
    using WWWRequestCallback = Ref<CallWith<const Request&>>;
    using Fields = std::vector<std::pair<std::string, std::string>>;

    // `failed` is also called if the server answers with an error status. Both callbacks may be null.
    static Request Load(std::string_view id, std::string_view url, WWWRequestCallback success,
        WWWRequestCallback failed, const HttpHeaders& headers = {});
    // Downloads a picture. `failed` is also called if it can't be decoded.
    static Request LoadTexture(std::string_view id, std::string_view url, WWWRequestCallback success,
        WWWRequestCallback failed, const HttpHeaders& headers = {});

    // These send a request. The result is only written to the log.
    static Ref<HttpTransfer> Get(std::string_view url);
    static Ref<HttpTransfer> Post(std::string_view url, std::string_view json, const HttpHeaders& headers = {});
    static Ref<HttpTransfer> PostForm(std::string_view url, const Fields& form, const HttpHeaders& headers = {});

    // If the host isn't found, the callback receives an empty list or text.
    static void ResolveHostName(std::string_view hostname, Ref<CallWith<const std::vector<std::string>&>> callback);
    static void ResolveOneFromHostname(std::string_view hostname, Ref<CallWith<std::string_view>> callback);
    // Looks up the hosts in `DNS_TEST_HOSTS` of `Config`, and reports those that aren't found.
    static void RunDNSTest();

    // The parameters aren't escaped.
    static std::string BuildUrlWithGetParams(std::string_view baseUrl, const Fields& parameters);
    static void SpawnExternalUrl(const std::string& url);  // opens the address in the system's browser
    inline static Slot<void(std::string_view address)> OnNotOpened;

    // the last frame as a PNG file
    static std::string CaptureScreenshotBytes();
    // `onDone` receives whether the file could be written.
    static void CaptureScreenshot(const std::string& fileName, Ref<CallWith<bool>> onDone);
};

}  // namespace qd
