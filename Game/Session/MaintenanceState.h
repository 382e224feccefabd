#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Json.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Asks for the state of the servers before anybody signs in, and checks the answer: where content and gateway are,
// whether this client is too old or too new, and whether the player may play. If the start can't go on, a message says
// why, and the call isn't processed. There is one check at a time. Main thread.
class MaintenanceState : public Disposable {
public:
    static void Check(Ref<Call> onComplete);
    static void Cancel();  // answers that still arrive are ignored
    static void Update();  // once a frame
    static bool InMaintenanceMode() { return sInst && sInst->mInMaintenanceMode; }
    static std::string BuildUrl(std::string_view baseUrl);
    void Dispose() override;
private:
    using Step = void (MaintenanceState::*)();
    static const Step CHECKS[];
    static constexpr Logger log = Log::GetLoggerForClass<MaintenanceState>();

    void GrabMaintenanceData();
    void OnMaintenanceHTTPSuccess(const WebService::Request& request, int attempt);
    void OnMaintenanceHTTPFailed(const WebService::Request& request, int attempt);
    void Retry(int attempt, std::string_view problem);
    void ShowFailure(std::string_view text = "pre_failed_maint_long");
    void PerformNextStatusCheck();
    std::string Text(const char* key) const;

    void CheckCDNUrl();
    void CheckMaintenance();
    void CheckMinVersion();
    void CheckGatewayIP();
    void CheckClientIP();
    void CheckMaxVersion();
    void CheckAgeVerification();
    void OnAgeVerificationFailed(std::string_view messageKey);
    void SpawnMaintenanceScreen(const Json& data);
    void RemoveMaintenanceScreen();
    void OnMaintenancePageBypassed();
    void Quit();
    void ReloadGame();

    inline static Ref<MaintenanceState> sInst;
    Ref<Call> mOnComplete;
    Json mData;
    size_t mNextCheck = 0;
    int mAttempt = 0;           // answers to earlier attempts are ignored
    double mRequestStart = -1;  // below 0 while no request is under way
    // behind a plain message, this is the object that takes the gesture to bypass it
    Ref<SceneObject> mMaintenanceScreen;
    bool mInMaintenanceMode = false;  // true while the screen of a maintenance is shown, not just a message
};

}  // namespace qd
