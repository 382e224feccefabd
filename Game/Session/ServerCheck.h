#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"

namespace qd {

// Checks before the login whether the device is connected to the internet, and whether the servers are available. If
// the game can't start, a message shows why, and `onComplete` isn't called. There is only one check at a time. Main
// thread.
class ServerCheck : public Disposable {
public:
    static void Perform(Ref<Call> onComplete);
    static void Cancel();  // answers that arrive later are ignored
    static void Update();
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ServerCheck>();
    enum class WaitsFor { PINGS, REQUEST, DEVICE_INFORMATION, NOTHING };

    void WaitFor(WaitsFor what);
    void UpdateWait();
    void OnPingsFailed();
    void OnRequestAnswered(const WebService::Request&) { OnInternetVerified(); }
    void OnRequestFailed(const WebService::Request&) { ShowNoInternet("ServiceEndPointHTTPCheckFailed"); }
    void ShowNoInternet(std::string_view reason);
    void NoInternetDialogButtonPressed();
    void OnInternetVerified();
    void CheckMaintenancePage();

    inline static Ref<ServerCheck> sInst;
    WaitsFor mWaitsFor = WaitsFor::PINGS;
    // seconds; `mWaited` is the duration of the present wait
    double mWaited = 0, mLastUpdate = 0;
    Ref<InternetConnectionTest> mPings;
    Ref<Call> mOnComplete;
};

}  // namespace qd
