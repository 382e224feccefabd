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

// Sends events about how the game is played to its makers. An event is a tag and named values. It goes out through the
// gateway, and waits while the player isn't signed in. `Lib` sends events by the slots of `Analytics`. Main thread.
class AnalyticsService : public Singleton<AnalyticsService> {
    using Text = std::string_view;
public:
    AnalyticsService();

    void Init(ILogGenericEventComms& comms, ILogGenericEventComms& comms2);
    void OnGameDisconnected();  // drops the events that still wait
    void SendPendingEvents();

    // Each value's name may be there only once, and none may be "tag".
    void LogEvent(Text tag, const ValueMap& data);
    void LogEventQuiet(Text tag, const ValueMap& data);  // without a line in the log
    // Reports one step of something that players may give up halfway, such as a purchase.
    void LogFunnel(Text name, Text phase, Text step, Text reason, const Ref<ValueMap>& desc = nullptr);
    void LogUI(Text element, const Ref<ValueMap>& desc = nullptr);
    void LogUI(Text element, Text gesture, const Ref<ValueMap>& desc);
    void AddDefaultData(Text key, Text value);  // a value that all events above have from now on

    // Sends an event straight to the makers' own service, with what is known of device and session. It never waits.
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
