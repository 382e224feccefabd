#include "Game/Comms/Phone/FBAppEvents.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"

namespace qd {

static constexpr Logger networkLog = Log::GetLoggerForClass<FBAppEvents>();

static Ref<ValueMap> EventData(std::initializer_list<std::pair<std::string_view, Value>> values) {
    auto data = New<ValueMap>();
    for (const auto& [name, value] : values) data->Set(name, value);
    return data;
}

void FBAppEvents::Init(Text appId) {
    Inst().mAppId = appId;
    networkLog.Trace("Init. AppID: ", appId);
}

void FBAppEvents::LogRegistration(Text userid, Text network) {
    Inst().LogEvent("fb_mobile_complete_registration", 0, EventData({{"userid", userid}, {"network", network}}));
}

void FBAppEvents::LogTutorialComplete(Text userid, bool skipped) {
    Inst().LogEvent("fb_mobile_tutorial_completion", 0, EventData({{"userid", userid}, {"skipped", skipped}}));
}

void FBAppEvents::LogPayment(Text userid, Text amount, Text currency) {
    networkLog.Info("LogPayment userid: ", userid, ", amount: ", amount, ", currency: ", currency);
    if (!Config::Inst().ALLOW_FACEBOOK_APP_EVENTS)
        return networkLog.Warn("LogPayment. FBAppEvents are disabled in this configuration");
    if (!Phone::Social->IsInitialised()) return networkLog.Error("FB SDK is not initialized. AppID: ", Inst().mAppId);
    double number = 0;  // the server writes the amount as a text with a decimal point, so it's converted here
    (void)FromText(amount, number);
    Phone::Social->LogPurchase(number, currency, *EventData({{"userid", userid}, {"value_string", amount}}));
}

void FBAppEvents::LogEvent(Text eventName, float value, Ref<ValueMap> data) {
    if (!Config::Inst().ALLOW_FACEBOOK_APP_EVENTS)
        return networkLog.Warn("App events are disabled in this configuration");
    if (Phone::Social->IsInitialised()) {
        networkLog.Info("LogEvent event: ", eventName);
        return Phone::Social->LogEvent(eventName, value, data.Get());
    }
    if (mAppId.empty()) return networkLog.Error("Could not setup FBAppEvents. AppID: ", mAppId);
    networkLog.Warn(
        "LogEvent. FB is not initialized. IsInitialising: ", mIsInitialising, ", FailedToInit: ", mFailedToInit);
    if (mFailedToInit) return;
    networkLog.Info("Add Event to List for processing after FB.Init has completed. event: ", eventName);
    mPendingEvents.push_back({std::string(eventName), value, std::move(data)});
    if (std::exchange(mIsInitialising, true)) return;
    networkLog.Trace("FB.Init called AppID: ", mAppId);
    Phone::Social->Initialise(mAppId, "en_US", Call::Make<&FBAppEvents::OnFacebookSDKInitialised>(this));
}

void FBAppEvents::OnFacebookSDKInitialised() {
    mIsInitialising = false;
    mFailedToInit = !Phone::Social->IsInitialised();
    networkLog.Trace("OnFacebookSDKInitialised FB.IsInitialized: ", !mFailedToInit);
    if (mFailedToInit) return;
    Phone::Social->SetDataOptions({"LDU"}, 0, 0);
    networkLog.Info("Log Pending AppEvents. Count: ", mPendingEvents.size());
    for (auto& event : std::exchange(mPendingEvents, {})) LogEvent(event.EventName, event.Value, event.Data);
}

}  // namespace qd
