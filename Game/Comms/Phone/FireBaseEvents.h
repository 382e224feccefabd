#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Value.h"
#include "Platform/Device/PhoneServices.h"

namespace qd {

// Sends a few events to the metrics service, and receives the messages that the service delivers. Events that happen
// before the service is ready are sent later. Main thread, except where a comment says otherwise.
class FireBaseEvents : public Singleton<FireBaseEvents> {
    using Text = std::string_view;
public:
    static void Init();
    static void LogAppLaunch() { Log("LogAppLaunch", "App_Open"); }
    static void LogLoginEvent() { Log("LogLoginEvent", "Login"); }
    static void LogTutorialStart() { Log("LogTutorialStart", "Tutorial_Start"); }
    static void LogTutorialCompleted(bool skipped) {
        Log("LogTutorialCompleted", "Tutorial_End", "skipped", skipped ? "true" : "false");
    }
    static void LogPlayXMinutes() { Log("LogPlayXMinutes", "Played_X_Minutes"); }
    static void LogFirstPVPBattle() { Log("LogFirstPVPBattle", "First_PvP_Battle"); }
    static void LogFirstBuilding() { Log("LogFirstBuilding", "First_Building"); }
    static void LogFirstShip() { Log("LogFirstShip", "First_Ship"); }
    static void LogAllianceEnter() { Log("LogAllianceEnter", "Alliance_Enter"); }
    static void LogAllianceLeave() { Log("LogAllianceLeave", "Alliance_Leave"); }
    static void LogUserLevelAchieved(int level) { Log("LogUserLevelAchieved", "User_Level_Achieved", "level", level); }
    static void LogBridgeLevelAchieved(int level) {
        Log("LogBridgeLevelAchieved", "Bridge_Level_Achieved", "level", level);
    }
    static void LogBindingFacebook() { Log("LogBindingFacebook", "Bind_Facebook"); }
    static void LogBindingZML() { Log("LogBindingZML", "Bind_ZML"); }
    static void LogBindingGoogle() { Log("LogBindingGoogle", "Bind_Google"); }
    static void LogBindingSteam() { Log("LogBindingSteam", "Bind_Steam"); }
    static void LogBindingGameCenter() { Log("LogBindingGameCenter", "Bind_Gamecenter"); }
    void LogEvent(Text eventName, Ref<ValueMap> data);

    static void RequestNotificationPermissionAndroid13Plus();
    static int GetAndroidSDKLevel();  // 0 when the phone doesn't say
private:
    struct FireBaseEventData {
        std::string EventName;
        Ref<ValueMap> Data;
    };
    static void Log(Text method, Text eventName, Text parameter = {}, Value value = {});
    static void OnDependenciesChecked(Text status);  // this function and the next one may be called on any thread
    static void OnPermissionAnswered(Text problem);
    void Initialize(Text status);
    void OnTokenReceived(Text token);
    void OnMessageReceived(const MetricsSdk::Message& message);

    std::vector<FireBaseEventData> mPendingEvents;
    bool mIsInitialized = false;
};

}  // namespace qd
