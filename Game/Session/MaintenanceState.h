#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Json.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Asks the servers before the login whether the game can start, and with which servers. If it can't start, a message
// shows why, and `onComplete` isn't called. There is only one check at a time. Main thread.
class MaintenanceState : public Disposable {
public:
    static void Check(Ref<Call> onComplete);
    static void Cancel();  // answers that arrive later are ignored
    static void Update();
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
    int mAttempt = 0;           // the number of the current attempt; answers to earlier ones are ignored
    double mRequestStart = -1;  // when the request was sent; below 0 if there is none
    // The page about maintenance, or an invisible object if only a message is shown. Either of them lets developers
    // enter the game.
    Ref<SceneObject> mMaintenanceScreen;
    bool mInMaintenanceMode = false;  // true if the page about maintenance is shown, and not just a message
};

}  // namespace qd
