/*
 * Turns game events into JSON text and sends them by two separate routes. `LogEvent`, `LogFunnel`
 * and `LogUI` all end in `LogEventQuiet`, which queues the finished text. `SendPendingEvents`
 * empties that queue in order for as long as the first channel accepts events. `LogEvent2` passes
 * by the queue and hands one document at once to the second channel. Nothing can go out by either
 * route until `Init` has supplied the channels.
 */
#include "Game/Comms/AnalyticsService.h"
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/Services.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr Logger analyticsLog = Log::GetLoggerForClass<AnalyticsService>();

AnalyticsService::AnalyticsService() {
    // Code that knows only `Analytics` reaches this object through these three handlers.
    Analytics::LogEvent.Set<&AnalyticsService::LogEvent>(this);
    Analytics::LogEventQuiet.Set<&AnalyticsService::LogEventQuiet>(this);
    Analytics::LogEvent2.Set<&AnalyticsService::LogEvent2>(this);
}

void AnalyticsService::Init(ILogGenericEventComms& comms, ILogGenericEventComms& comms2) {
    // The old channel must lose its handler before `mComms` changes, because afterwards nothing
    // here could reach that channel to remove it.
    if (mComms) mComms->OnEnableGenericEventLog.Remove<&AnalyticsService::SendPendingEvents>(this);
    mComms = &comms;
    mComms2 = &comms2;
    comms.OnEnableGenericEventLog.Add<&AnalyticsService::SendPendingEvents>(this);
    // The new channel may accept events already, so the queue is tried now instead of waiting for
    // its signal.
    SendPendingEvents();
}

// `mComms2` is kept, so `LogEvent2` goes on working. Events logged after this call wait in the
// queue for the next `Init`.
void AnalyticsService::OnGameDisconnected() {
    if (mComms) mComms->OnEnableGenericEventLog.Remove<&AnalyticsService::SendPendingEvents>(this);
    mComms = nullptr;
    mPendingEvents.clear();
}

void AnalyticsService::SendPendingEvents() {
    while (!mPendingEvents.empty() && mComms && mComms->CanLogGenericEvent()) {
        // The event is removed before it is sent, because sending may end the session, which empties this queue.
        const PendingAnalyticEvent event = std::move(mPendingEvents.front());
        mPendingEvents.pop_front();
        mComms->LogGenericEvent(event.Tag, event.Data);
    }
}

void AnalyticsService::LogEventQuiet(Text tag, const ValueMap& data) {
    Json json = {{"tag", tag}};
    for (const ValueMap* values : std::initializer_list<const ValueMap*>{&data, mDefaultData.Get()})
        for (const auto& [name, value] : values->Items)
            if (!json.emplace(name, ToJson(value)).second)
                return DebugUtils::Break("Analytics event ", tag, " has two values called ", name);
    // The text is final from here on: default data added later doesn't change an event that is
    // waiting.
    mPendingEvents.push_back({std::string(tag), WriteJson(json)});
    SendPendingEvents();
}

void AnalyticsService::LogEvent(Text tag, const ValueMap& data) {
    // The log gets only the number of values, because the values themselves may be secrets.
    analyticsLog.Info("Sending analytics event: ", tag, ", ", data.Items.size(), " values");
    LogEventQuiet(tag, data);
}

void AnalyticsService::LogFunnel(Text name, Text phase, Text step, Text reason, const Ref<ValueMap>& desc) {
    auto data = New<ValueMap>();
    data->Items = {{"name", name}, {"phase", phase}, {"step", step}, {"reason", reason}};
    // An empty `desc` is left out here, whereas `LogUI` leaves out only a null one.
    if (desc && !desc->Items.empty()) data->Set("desc", desc);
    LogEvent("funnel", *data);
}

void AnalyticsService::LogUI(Text element, const Ref<ValueMap>& desc) {
    LogUI(element, GfxQualitySettings::Inst().CurrentDevice == proto::DeviceTypes::Desktop ? "click" : "tap", desc);
}

void AnalyticsService::LogUI(Text element, Text gesture, const Ref<ValueMap>& desc) {
    auto data = New<ValueMap>();
    data->Items = {{"element", element}, {"event", gesture}};
    if (desc) data->Set("desc", desc);
    LogEvent("ui_input", *data);
}

void AnalyticsService::AddDefaultData(Text key, Text value) { mDefaultData->Set(key, value); }

Ref<ValueMap> AnalyticsService::VersionsDictionary() {
    auto versions = New<ValueMap>();
    versions->Set("client_version", Config::Inst().CLIENT_VERSION);
    return versions;
}

void AnalyticsService::LogEvent2(Text tag, const ValueMap& data) {
    // Without a second channel the event is lost, not queued.
    if (!mComms2) return;
    Json context = Json::object();
    for (const auto& [name, value] : data.Items) context[name] = ToJson(value);
    const Json document = {
        {"header",
            {{"api_version", "3"}, {"env", Config::Inst().BUILD_ENV}, {"game_id", "QD"},
                {"session_id", Config::Inst().SESSION_ID}, {"type", "client"},
                {"hw_info", ToJson(Services::DeviceInfoDictionary())},
                {"user_info", ToJson(Services::SessionInfoDictionary())}, {"versions", ToJson(VersionsDictionary())}}},
        {"events", Json::array({{{"type", tag}, {"client_utc", OSTime::GetUTCTime()}, {"ctx", context}}})},
    };
    mComms2->LogGenericEvent(tag, WriteJson(document));
}

void AnalyticsComms::LogGenericEvent(std::string_view, std::string_view jsonBlob) { WebService::Post(mUrl, jsonBlob); }

}  // namespace qd
