/*
 * Checks when AnalyticsService sends events, which ones it refuses, and what its reports contain.
 * Outlet takes the place of both connections: it accepts events while it has capacity and collects
 * their JSON for Take. The service is a singleton, so a test pairs Init with OnGameDisconnected,
 * which also drops waiting events.
 */
#include "Game/Comms/AnalyticsService.h"
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Json.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct Outlet : Disposable, ILogGenericEventComms {
    bool CanLogGenericEvent() const override { return Capacity > 0; }

    // Doesn't look at Capacity itself, so an event that the service sends without asking
    // CanLogGenericEvent still shows up in Sent.
    void LogGenericEvent(std::string_view, std::string_view json) override {
        --Capacity;
        (Sent += json) += '\n';
    }

    // Empties Sent, so that the next check sees newer events alone.
    std::string Take() { return std::exchange(Sent, {}); }

    int Capacity = 0;  // so many events can be sent until the connection breaks
    std::string Sent;
};

// Items has to keep both entries if a name is given twice; the test of refused events relies on
// it.
Ref<ValueMap> Values(std::initializer_list<std::pair<std::string, Value>> values) {
    auto map = New<ValueMap>();
    map->Items = values;
    return map;
}

}  // namespace

TEST(AnalyticsService, KeepsEventsUntilTheyCanBeSent) {
    AnalyticsService::RecreateSingleton();  // removes what other tests have put into the library's slots
    AnalyticsService& service = AnalyticsService::Inst();
    auto gateway = New<Outlet>(), web = New<Outlet>();
    Analytics::LogEvent("early", *Values({{"n", 1}}));  // as the library does, even before there is a session
    service.Init(*gateway, *web);
    service.LogFunnel("f", AnalyticsFunnelPhases::PHASE_START, "s", "r", Values({}));
    service.LogUI("btn");
    EXPECT_EQ(gateway->Take(), "");

    // Three events wait: "early", the funnel and the button. The first two use up the capacity,
    // and the button must stay in the queue.
    gateway->Capacity = 2;  // the connection breaks after two events
    gateway->OnEnableGenericEventLog.Raise();
    EXPECT_EQ(gateway->Take(),
        R"({"tag":"early","n":1})"
        "\n"
        R"({"tag":"funnel","name":"f","phase":"start","step":"s","reason":"r"})"
        "\n");
    gateway->Capacity = 9;
    service.LogEvent("late", *Values({}));
    EXPECT_EQ(gateway->Take(),
        R"({"tag":"ui_input","element":"btn","event":"tap"})"
        "\n"
        R"({"tag":"late"})"
        "\n")
        << "the older event must be sent first";

    gateway->Capacity = 0;
    service.LogEvent("lost", *Values({}));
    service.OnGameDisconnected();
    gateway->Capacity = 9;
    // Neither the signal nor the new Init may bring the lost event back.
    gateway->OnEnableGenericEventLog.Raise();
    service.Init(*gateway, *web);
    EXPECT_EQ(gateway->Take(), "") << "events that wait when the session ends must be dropped";
    service.OnGameDisconnected();
}

TEST(AnalyticsService, RefusesEventsWithTwoValuesOfOneName) {
    CapturedLog log;
    AnalyticsService& service = AnalyticsService::Inst();
    auto gateway = New<Outlet>();
    gateway->Capacity = 9;
    service.Init(*gateway, *gateway);
    // "a" is refused because its value "tag" collides with the tag that holds the event's name,
    // "b" because "n" occurs twice.
    service.LogEvent("a", *Values({{"tag", "x"}}));
    service.LogEvent("b", *Values({{"n", 1}, {"n", 2}}));
    service.LogEvent("c", *Values({{"session_id", "SECRET"}}));
    EXPECT_EQ(gateway->Take(),
        R"({"tag":"c","session_id":"SECRET"})"
        "\n");
    // The value must reach the server but not the log.
    EXPECT_EQ(log.Lines().find("SECRET"), std::string::npos) << log.Lines();
    service.OnGameDisconnected();
}

TEST(AnalyticsService, DescribesClientAndDeviceInEachReport) {
    AnalyticsService& service = AnalyticsService::Inst();
    auto gateway = New<Outlet>(), web = New<Outlet>();
    service.Init(*gateway, *web);
    // Reports go to the second outlet. Its capacity is 0, so they don't wait for
    // CanLogGenericEvent as events do.
    service.LogEvent2("bug", *Values({{"text", "it broke"}}));
    Json document;
    ASSERT_TRUE(ParseJson(web->Take(), document));
    EXPECT_EQ(document["header"]["game_id"], "QD");
    EXPECT_EQ(document["header"]["versions"]["client_version"], Config::Inst().CLIENT_VERSION);
    EXPECT_TRUE(document["header"]["hw_info"].contains("model"));
    EXPECT_EQ(document["events"][0]["type"], "bug");
    EXPECT_EQ(document["events"][0]["ctx"]["text"], "it broke");
    service.OnGameDisconnected();
}

}  // namespace qd
