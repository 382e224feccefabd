#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Comms/InternetConnectionTest.h"

namespace qd {

// Checks before a sign-in whether this device reaches the internet, whether it knows its own ids, and how the servers
// are (see `MaintenanceState`). If the start can't go on, a message says why, and the call isn't processed. There is
// one check at a time. Main thread.
class ServerCheck : public Disposable {
public:
    static void Perform(Ref<Call> onComplete);
    static void Cancel();  // answers that still arrive are ignored
    static void Update();  // once a frame
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ServerCheck>();
    enum class WaitsFor { PINGS, REQUEST, DEVICE_INFORMATION, NOTHING };

    void WaitFor(WaitsFor what);
    void Look();
    void OnPingsFailed();
    void OnRequestAnswered(const WebService::Request&) { OnInternetVerified(); }
    void OnRequestFailed(const WebService::Request&) { ShowNoInternet("ServiceEndPointHTTPCheckFailed"); }
    void ShowNoInternet(std::string_view reason);
    void NoInternetDialogButtonPressed();
    void OnInternetVerified();
    void CheckMaintenancePage();

    inline static Ref<ServerCheck> sInst;
    WaitsFor mWaitsFor = WaitsFor::PINGS;
    double mWaited = 0, mLastLook = 0;  // seconds; how long the present wait has lasted, and when that was last counted
    Ref<InternetConnectionTest> mPings;
    Ref<Call> mOnComplete;
};

}  // namespace qd
