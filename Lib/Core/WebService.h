#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Images/Image.h"

namespace qd {

// The client's web requests, host names and screenshots. No call blocks: each callback runs once, at the start of a
// later frame. It doesn't run when its target has been disposed. Main thread.
class WebService {
public:
    struct Request {
        std::string Id;  // chosen by the caller; needn't be unique
        Ref<HttpTransfer> Transfer;
        Image Picture;  // what `LoadTexture` has read
    };
    using WWWRequestCallback = Ref<CallWith<const Request&>>;
    using Fields = std::vector<std::pair<std::string, std::string>>;

    // An error status counts as a failure, too. Either callback may be null.
    static Request Load(std::string_view id, std::string_view url, WWWRequestCallback success,
        WWWRequestCallback failed, const HttpHeaders& headers = {});
    // The same for a picture. A picture that can't be read counts as a failure.
    static Request LoadTexture(std::string_view id, std::string_view url, WWWRequestCallback success,
        WWWRequestCallback failed, const HttpHeaders& headers = {});

    // These send a request without a callback. The log shows whether it succeeded.
    static Ref<HttpTransfer> Get(std::string_view url);
    static Ref<HttpTransfer> Post(std::string_view url, std::string_view json, const HttpHeaders& headers = {});
    static Ref<HttpTransfer> PostForm(std::string_view url, const Fields& form, const HttpHeaders& headers = {});

    // The callback gets no addresses when the host isn't found.
    static void ResolveHostName(std::string_view hostname, Ref<CallWith<const std::vector<std::string>&>> callback);
    static void ResolveOneFromHostname(std::string_view hostname, Ref<CallWith<std::string_view>> callback);
    // Looks up the hosts that the configuration lists, and reports those that aren't found.
    static void RunDNSTest();

    // Adds the parameters as they are, without escaping.
    static std::string BuildUrlWithGetParams(std::string_view baseUrl, const Fields& parameters);
    static void SpawnExternalUrl(const std::string& url);  // opens it in the system's browser
    inline static Slot<void(std::string_view address)> OnNotOpened;

    // The last frame that was drawn, as the bytes of a PNG file.
    static std::string CaptureScreenshotBytes();
    // `onDone` gets whether the file was written.
    static void CaptureScreenshot(const std::string& fileName, Ref<CallWith<bool>> onDone);
};

}  // namespace qd
