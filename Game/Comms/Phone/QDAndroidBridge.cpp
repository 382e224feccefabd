#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Process/ThreadManager.h"

namespace qd {

bool QDAndroidBridge::IsInert() { return Config::Inst().BUILD_ENV == "sandbox"; }

std::string QDAndroidBridge::Ask(Text type, Text name, std::initializer_list<Value> arguments, Text inertAnswer) {
    return std::string(IsInert() ? inertAnswer : Phone::Invoke(type, name, arguments).Text());
}

void QDAndroidBridge::RunOnAndroidUIThread(std::function<void()> action) {
    if (!IsInert()) ThreadManager::RunInMainThread(std::move(action));
}

bool QDAndroidBridge::IsWifiEnabled() { return !IsInert() && Phone::Invoke(UTILITIES, "IsWifiEnabled") == Value(true); }

float QDAndroidBridge::GetBatteryLevel() {
    float level = 1;
    if (!IsInert()) (void)Phone::Invoke(UTILITIES, "GetBatteryLevel").Read(level);
    return level;
}

bool QDAndroidBridge::GetImage() {
    return IsInert() || Phone::Invoke(INTERFACE, "RequestImageFromUser") != Value(false);
}

void QDAndroidBridge::SetSenderId() { Tell(INTERFACE, "EngineFCMSenderId", {Config::Inst().GPL_FCMSENDER_ID}); }

}  // namespace qd
