#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Value.h"

namespace qd {

// Sends a few events to the social network. Events that occur before the network's SDK is ready are sent later. Main
// thread.
class FBAppEvents : public Singleton<FBAppEvents> {
    using Text = std::string_view;
public:
    static void Init(Text appId);
    static void LogAppLaunch() { Inst().LogEvent("fb_mobile_activate_app", 0, nullptr); }
    static void LogRegistration(Text userid, Text network);
    static void LogTutorialComplete(Text userid, bool skipped);
    static void LogPayment(Text userid, Text amount, Text currency);  // not sent if the SDK isn't ready
    void LogEvent(Text eventName, float value, Ref<ValueMap> data);
private:
    struct AppEventData {
        std::string EventName;
        float Value;
        Ref<ValueMap> Data;
    };
    void OnFacebookSDKInitialised();

    std::string mAppId;
    std::vector<AppEventData> mPendingEvents;
    bool mIsInitialising = false;
    bool mFailedToInit = false;  // if set, no events are sent until the program is started again
};

}  // namespace qd
