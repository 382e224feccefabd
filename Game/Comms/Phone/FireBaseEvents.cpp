#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Platform/Device/Phone.h"

namespace qd {

static constexpr Logger metricsLog = Log::GetLoggerForClass<FireBaseEvents>();

void FireBaseEvents::Init() {
    Phone::Metrics->CheckDependencies(CallWith<Text>::Make<&FireBaseEvents::OnDependenciesChecked>(nullptr));
}

void FireBaseEvents::OnDependenciesChecked(Text status) {
    ThreadManager::RunInMainThread([status = std::string(status)] { Inst().Initialize(status); });
}

void FireBaseEvents::Initialize(Text status) {
    if (status != "Available") return metricsLog.Info("Could not resolve all Firebase dependencies: ", status);
    metricsLog.Info("Firebase is available");
    Phone::Metrics->OnToken.Add<&FireBaseEvents::OnTokenReceived>(this);
    Phone::Metrics->OnMessage.Add<&FireBaseEvents::OnMessageReceived>(this);
    Phone::Metrics->RequestPermission(CallWith<Text>::Make<&FireBaseEvents::OnPermissionAnswered>(nullptr));
    Phone::Metrics->EnableCollection();
    metricsLog.Info("Set user properties.");
    Phone::Metrics->SetSignUpMethod("Google");
    mIsInitialized = true;
    for (auto& event : std::exchange(mPendingEvents, {})) LogEvent(event.EventName, event.Data);
}

void FireBaseEvents::OnPermissionAnswered(Text problem) {
    if (problem.empty()) metricsLog.Info("RequestPermissionAsync completed successfully.");
    else if (problem == "canceled") metricsLog.Warn("RequestPermissionAsync was canceled.");
    else metricsLog.Error("RequestPermissionAsync (faulted) encountered an error: ", problem);
}

void FireBaseEvents::Log(Text method, Text eventName, Text parameter, Value value) {
    metricsLog.Info("FireBaseEvents.", method);
    Ref<ValueMap> data;
    if (!parameter.empty()) (data = New<ValueMap>())->Set(parameter, std::move(value));
    Inst().LogEvent(eventName, std::move(data));
}

void FireBaseEvents::LogEvent(Text eventName, Ref<ValueMap> data) {
    if (!mIsInitialized) {
        metricsLog.Info("Add Event to List for processing after Firebase init has completed. event: ", eventName);
        return mPendingEvents.push_back({std::string(eventName), std::move(data)});
    }
    metricsLog.Info("LogEvent event: ", eventName);
    try {
        Phone::Metrics->LogEvent(eventName, data.Get());
    } catch (const std::exception& error) {
        metricsLog.Error("Exception occurred while logging Firebase Analytics event", error);
    }
}

void FireBaseEvents::OnTokenReceived(Text token) {
    metricsLog.Info("Received a registration token");
    Phone::Post("OnRegisterPushToken", std::string(token));
}

// The log gets only the size of a message, because its text may be private.
void FireBaseEvents::OnMessageReceived(const MetricsSdk::Message& message) {
    metricsLog.Info("Received a new message from: ", message.From, " with ", message.Title.size() + message.Body.size(),
        " bytes and ", message.Data.size(), " values");
}

int FireBaseEvents::GetAndroidSDKLevel() {
    int level = 0;
    try {
        (void)Phone::Invoke(PhoneClass::SYSTEM, "ApiLevel").Read(level);
    } catch (const std::exception& error) {
        metricsLog.Error("Failed to get Android SDK Level: ", error.what());
    }
    return level;
}

void FireBaseEvents::RequestNotificationPermissionAndroid13Plus() {
    static constexpr Text PERMISSION = "android.permission.POST_NOTIFICATIONS";
    const int level = GetAndroidSDKLevel();
    metricsLog.Info("Android SDK Level: ", level);
    if (level < 33 || Phone::Invoke(PhoneClass::SYSTEM, "HasPermission", {PERMISSION}) == Value(true))
        return metricsLog.Info("POST_NOTIFICATIONS permission already granted or not required.");
    metricsLog.Info("Requesting POST_NOTIFICATIONS permission for Android 13+...");
    Phone::Invoke(PhoneClass::SYSTEM, "RequestPermission", {PERMISSION});
}

}  // namespace qd
