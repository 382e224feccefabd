#pragma once
#include "Game/Comms/ILogGenericEventComms.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Value.h"
#include <deque>

namespace qd {

namespace AnalyticsFunnelPhases {
inline constexpr std::string_view PHASE_NONE = "none", PHASE_START = "start", PHASE_END = "end", PHASE_STEP = "step",
                                  PHASE_CANCEL = "cancel";
}

// Sends analytics events to the game's makers. An event is a tag and named values. Events go out through the gateway,
// and wait while the player isn't signed in. Main thread.
class AnalyticsService : public Singleton<AnalyticsService> {
    using Text = std::string_view;
public:
    AnalyticsService();

    void Init(ILogGenericEventComms& comms, ILogGenericEventComms& comms2);
    void OnGameDisconnected();  // drops the events that haven't been sent yet
    void SendPendingEvents();

    // The names of the values must differ from each other, and none may be "tag".
    void LogEvent(Text tag, const ValueMap& data);
    void LogEventQuiet(Text tag, const ValueMap& data);  // like `LogEvent`, but writes no line in the log
    // Reports one step of something that players may give up halfway, such as a purchase.
    void LogFunnel(Text name, Text phase, Text step, Text reason, const Ref<ValueMap>& desc = nullptr);
    void LogUI(Text element, const Ref<ValueMap>& desc = nullptr);
    void LogUI(Text element, Text gesture, const Ref<ValueMap>& desc);
    void AddDefaultData(Text key, Text value);  // adds this value to all later events, except those of `LogEvent2`

    // Sends an event at once to the makers' own service, together with what is known of the device and the session.
    void LogEvent2(Text tag, const ValueMap& data);
    static Ref<ValueMap> VersionsDictionary();

private:
    struct PendingAnalyticEvent {
        std::string Tag, Data;
    };

    std::deque<PendingAnalyticEvent> mPendingEvents;
    const Ref<ValueMap> mDefaultData = New<ValueMap>();
    WeakRef<ILogGenericEventComms> mComms, mComms2;
};

// Posts events to an address of the game's makers.
class AnalyticsComms : public Disposable, public ILogGenericEventComms {
public:
    explicit AnalyticsComms(std::string url) : mUrl(std::move(url)) {}
    bool CanLogGenericEvent() const override { return true; }
    void LogGenericEvent(std::string_view tag, std::string_view jsonBlob) override;
private:
    const std::string mUrl;
};

}  // namespace qd
