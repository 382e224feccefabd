// Tests the checks before the player signs in: of the device, its network and the servers.
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Game/Doors/Session.h"
#include "Game/Session/BootTexts.h"
#include "Game/Session/MaintenanceState.h"
#include "Game/Session/ServerCheck.h"
#include "Game/UIControllers/System/MaintenanceScreenController.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Device/Paths.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Input/KeyCode.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <thread>

namespace qd {

struct ServerCheckTest : testing::Test {
    struct Asker : Disposable {
        void OnComplete() { Heard += "done "; }

        void Quit() { Heard += "quits "; }

        void Reload(std::string_view reason) { (Heard += reason) += ' '; }

        std::string Heard;
    };

    ServerCheckTest() {
        Scheduler::RecreateSingleton();
        InputManager::RecreateSingleton();
        GameInputMap::Init(Pointing::FINGERS);
        InputManager::Inst().Init();
        std::string problem;
        Server = server::LocalServer::Open({}, problem);
        HttpTransfer::SetRootCertificates(Server->Certificate());
        doors::Session::DelayedGameQuit.Set<&Asker::Quit>(Told.Get());
        doors::Session::ReloadGame.Set<&Asker::Reload>(Told.Get());
    }

    ~ServerCheckTest() override {
        ServerCheck::Cancel();
        InternetConnectionTest::StartPing = &Ping::Start;
        PhoneSimulationOptions::Reset();
        Server->Close();
        HttpTransfer::SetRootCertificates({});
        InputManager::RecreateSingleton();
        Template::ForgetAll();
        Assets::SetFolder("");
    }

    void Begin(const std::function<void(server::ServerOptions& options)>& change) {
        ServerCheck::Cancel();
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        UserFacingErrorMessage::RecreateSingleton();
        DeviceInformation::RecreateSingleton();
        Config::Inst().InitServerConfigData(Server->ClientConfiguration());
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        Paths::Content = Paths::Program() + "/Content";
        Assets::SetFolder(Paths::Content);
        DataManager::Inst().Init("Content");
        BootTexts::Load("en_US");
        UserFacingErrorMessage::Inst().OpenDoor();
        Server->Change([&](server::ServerOptions& options, server::World&) {
            options.Web.clear();
            change(options);
        });
        Told->Heard.clear();
        Log.Clear();
        InternetConnectionTest::StartPing = [](const std::string&) { return Answered(20); };
        DeviceInformation::Inst().SetTRACKING_IDS("{}");
    }

    static Ref<Ping> Answered(int milliseconds) {
        auto ping = New<Ping>();
        ping->Finish(milliseconds);
        return ping;
    }

    void Frame(double seconds) {
        TimeManager::Update();
        ServerCheck::Update();
        Scheduler::Inst().Update();
        InputManager::Inst().Update(Stage.UserInput);
        Stage.Frame(seconds);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));  // gives the network time for the answers
    }

    // Returns what the player sees at the end: a message, the page about maintenance, or that the check is complete.
    std::string Outcome(double secondsAFrame = 0.0001) {
        for (int i = 0; i < 20'000 && Told->Heard.empty(); ++i) {
            Frame(secondsAFrame);
            if (UserFacingErrorMessage::Inst().IsActive()) return UserFacingErrorMessage::Inst().Text();
            if (MaintenanceState::InMaintenanceMode()) return "the page";
        }
        return Told->Heard;
    }

    MaintenanceScreenController* Page() { return Stage.Root->GetInSubtree<MaintenanceScreenController>(); }

    // Moves a finger to these corners of the screen, one after another. "/" lifts the finger.
    void Drag(std::string_view corners) {
        constexpr float X = 500, Y = 370;
        bool isDown = false;
        const Vector2 places[] = {{-X, Y}, {X, Y}, {X, -Y}, {-X, -Y}};
        Vector2 place;
        for (const char corner : corners) {
            if (corner == '/') Stage.UserInput.ReleaseFinger(0, InterfaceStage::Pixel(place)), isDown = false;
            else {
                place = places[corner - '1'];
                if (!isDown) Stage.UserInput.PressFinger(0, InterfaceStage::Pixel(place * 0.5f)), Frame(0.02);
                Stage.UserInput.MoveFinger(0, InterfaceStage::Pixel(place));
                isDown = true;
            }
            Frame(0.02);
        }
        if (isDown) Stage.UserInput.ReleaseFinger(0, InterfaceStage::Pixel(place));
        for (int i = 0; i < 3; ++i) Frame(0.5);
    }

    CapturedLog Log;
    InterfaceStage Stage;
    Ref<server::LocalServer> Server;
    Ref<Desktop> Device = New<Desktop>();
    Ref<Asker> Told = New<Asker>();
};

TEST_F(ServerCheckTest, TestsTheInternetByPingAndWeb) {
    constexpr int HANGS = 0;

    const struct {
        const char* Name;
        int PingTime;
        bool HasAddress;
        server::WebAnswer Web;
        bool KnowsDevice;
        std::string_view Seen;
        double Seconds;
    } ROWS[] = {
        {"a ping is answered", 20, true, {.Status = 500}, true, "done ", 0},
        {"pings are refused, the web works", -1, true, {}, true, "done ", 0},
        {"pings get no answer, the web works", HANGS, true, {}, true, "done ", 6},
        {"pings are refused, there is no web address", -1, false, {.Status = 500}, true, "done ", 0},
        {"pings and the web are refused", -1, true, {.Status = 500}, true, "pre_check_internet", 0},
        {"neither pings nor the web are answered", HANGS, true, {.DelaySeconds = 1000}, true, "pre_check_internet", 11},
        {"the device doesn't tell its ids", 20, true, {}, false, "done ", 5},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Begin([&](server::ServerOptions& options) { options.Web["/"] = row.Web; });
        if (!row.HasAddress) Config::Inst().FRAMEWORK_EXTERNAL_API_HOST_ROOT.clear();
        if (!row.KnowsDevice) DeviceInformation::RecreateSingleton();
        static int sPingTime;
        sPingTime = row.PingTime;
        InternetConnectionTest::StartPing = [](const std::string&) {
            return sPingTime == HANGS ? New<Ping>() : Answered(sPingTime);
        };
        const double start = Clock::Seconds();
        ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
        ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
        EXPECT_NE(Log.Lines().find("Already checking internet"), std::string::npos);
        EXPECT_EQ(Outcome(row.Seconds > 0 ? 0.01 : 0.0001), row.Seen);
        EXPECT_NEAR(Clock::Seconds() - start, row.Seconds, row.Seconds > 0 ? 2 : 1);
        if (row.Seen == "done ") continue;
        UserFacingErrorMessage::Inst().PressButton();
        EXPECT_EQ(Told->Heard, "quits ");
    }
}

TEST_F(ServerCheckTest, HandlesEachAnswerOfTheServers) {
    const Json good = {{"maintenance", false}, {"minVersion", "v1.v0"}, {"gatewayIP", "10.0.0.1"},
        {"gateway", "game.test"}, {"gatewaySSLIP", "10.0.0.2"}, {"gatewaySSL", "secure.test"}, {"clientIp", "10.0.0.9"},
        {"mobileAgeVerificationEnabled", false}};
    const Json page = {
        {"type", "Update 12"}, {"startTime", 1'700'000'000}, {"endTime", "1700007200"}, {"url", "news.test/12"}};

    const struct {
        const char* Name;
        Json Change;
        std::string_view Seen;
        const char* Age = "verified";
    } ROWS[] = {
        // clang-format off
        {"a valid answer", {}, "done "},
        {"no maximum version, no name of the secure gateway", {{"gatewaySSL", ""}, {"maxVersion", ""}}, "done "},
        {"the client has the maximum version", {{"maxVersion", "v1.v141050"}}, "done "},
        {"maintenance without details", {{"maintenance", true}, {"maintenanceData", Json::object()}}, "pre_maintenance"},
        {"maintenance with a page", {{"maintenance", true}, {"maintenanceData", page}}, "the page"},
        {"no maintenance, but its details", {{"maintenance", false}, {"maintenanceData", page}}, "done "},
        {"no word about maintenance", {{"maintenance", nullptr}}, "pre_maintenance"},
        {"an old client", {{"minVersion", "v1.v141051"}}, "pre_new_version_elsewhere"},
        {"an invalid minimum version", {{"minVersion", "soon"}}, "pre_new_version_elsewhere"},
        {"no minimum version", {{"minVersion", ""}}, "Missing maintenance data"},
        {"a client above the maximum version", {{"maxVersion", "v1.v141049"}}, "pre_max_version_exceeded"},
        {"no gateway", {{"gateway", ""}}, "pre_error_long"},
        {"no secure gateway", {{"gatewaySSLIP", ""}}, "pre_error_long"},
        {"an adult", {{"mobileAgeVerificationEnabled", true}}, "done "},
        {"a child without permission", {{"mobileAgeVerificationEnabled", true}}, "pre_android_age_verification_approval_denied", "denied"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Json answer = good;
        if (row.Change.is_object()) answer.update(row.Change);
        Begin([&](server::ServerOptions& options) {
            options.Web["/service/status"] = {.Type = "application/json", .Body = WriteJson(answer)};
        });
        ASSERT_TRUE(PhoneSimulationOptions::Set("age", row.Age));
        ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
        EXPECT_EQ(Outcome(), row.Seen) << Log.Lines();
        if (row.Seen == "pre_error_long") {  // this message has a button "try again"
            UserFacingErrorMessage::Inst().PressButton();
            EXPECT_EQ(Told->Heard, "Retry Maintenance Grab ");
        }
        if (row.Seen != "done ") continue;
        EXPECT_EQ(Config::Inst().GATEWAY_SERVER_IP_SSL, "10.0.0.2");
        EXPECT_EQ(Config::Inst().GATEWAY_SERVER_HOSTNAME, "game.test");
        EXPECT_EQ(Config::Inst().CLIENT_IP, "10.0.0.9");
    }
}

TEST_F(ServerCheckTest, AsksTheServersFourTimes) {
    const auto asked = [this] {
        const std::string heard = Server->GetTranscript().Text();
        size_t count = 0;
        for (size_t at = 0; (at = heard.find("/service/status", at)) != heard.npos; ++at) ++count;
        return count;
    };

    const struct {
        const char* Name;
        server::WebAnswer Answer;
        size_t Times;
        double Seconds;
    } ROWS[] = {
        {"no answer", {.DelaySeconds = 1000}, 4, 30},
        {"no page", {.Status = 404}, 4, 0},
        {"no JSON", {.Body = "{"}, 4, 0},
        {"no object", {.Body = "[1]"}, 1, 0},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Begin([&](server::ServerOptions& options) { options.Web["/service/status"] = row.Answer; });
        const size_t before = asked();
        const double start = Clock::Seconds();
        ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
        EXPECT_EQ(Outcome(row.Seconds > 0 ? 0.02 : 0.0001), "pre_failed_maint_long");
        EXPECT_EQ(asked() - before, row.Times);
        EXPECT_NEAR(Clock::Seconds() - start, row.Seconds, 1);
        UserFacingErrorMessage::Inst().PressButton();
        EXPECT_EQ(Told->Heard, "Retry Maintenance Grab ");
        EXPECT_FALSE(UserFacingErrorMessage::Inst().IsActive());
    }
}

TEST_F(ServerCheckTest, CornerGestureSkipsTheMaintenancePage) {
    const struct {
        const char* Name;
        Json Page;
    } PAGES[] = {
        {"a message", Json::object()},
        {"a page",
            {{"type", "Scheduled maintenance"}, {"startTime", 1'700'000'000}, {"endTime", 1'700'007'200},
                {"url", "news.test/12"}}},
    };

    const struct {
        std::string_view Corners;
        bool Opens;
    } DRAGS[] = {{"4321", false}, {"1243", false}, {"123/4", false}, {"234", false}, {"1234", true}};

    setenv("TZ", "UTC", 1);
    tzset();
    for (const auto& row : PAGES) {
        SCOPED_TRACE(row.Name);
        Begin([&](server::ServerOptions& options) {
            options.Web["/service/status"] = {
                .Body = WriteJson({{"maintenance", true}, {"maintenanceData", row.Page}, {"minVersion", "v9.v0"}})};
        });
        ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
        const std::string seen = Outcome();
        for (int i = 0; i < 5; ++i) Frame(0.1);
        if (Page()) ExpectPicture("maintenance");
        for (const auto& drag : DRAGS) {
            EXPECT_EQ(MaintenanceState::InMaintenanceMode(), !row.Page.empty());
            Drag(drag.Corners);
            // the remaining checks must still follow
            EXPECT_EQ(Outcome(), drag.Opens ? "pre_new_version_elsewhere" : seen) << drag.Corners;
        }
        EXPECT_FALSE(Page());
    }
    // The Back key leaves the game. If the check ends, the page must close.
    Begin([&](server::ServerOptions& options) {
        options.Web["/service/status"] = {.Body = WriteJson({{"maintenanceData", PAGES[1].Page}})};
    });
    ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
    EXPECT_EQ(Outcome(), "the page");
    Stage.UserInput.AddKeyEvent({.IsDown = true, .Key = KeyCode::ESCAPE});
    for (int i = 0; i < 3; ++i) Frame(0.5);
    EXPECT_EQ(Told->Heard, "quits ");
    ServerCheck::Cancel();
    Frame(0.1);
    EXPECT_FALSE(Page());
    EXPECT_FALSE(MaintenanceState::InMaintenanceMode());
}

// If the end of a maintenance isn't known, the page mustn't show a date in 1970.
TEST_F(ServerCheckTest, ShowsNoDateForAnUnknownEndOfMaintenance) {
    Begin([&](server::ServerOptions& options) {
        options.Web["/service/status"] = {
            .Body = WriteJson({{"maintenanceData", {{"type", "Trouble"}, {"startTime", 1'700'000'000}}}})};
    });
    ServerCheck::Perform(Call::Make<&Asker::OnComplete>(Told.Get()));
    ASSERT_EQ(Outcome(), "the page");
    EXPECT_TRUE(Page()->m_StartTimeLabel->Text().starts_with("2023/11/1"));
    EXPECT_EQ(Page()->m_EndTimeLabel->Text(), "–");
}

TEST(MaintenanceScreen, AddsHttpsToLinksWithoutAScheme) {
    const std::pair<std::string_view, std::string_view> ROWS[] = {{"news.test", "https://news.test"},
        {"http://news.test", "http://news.test"}, {"https://a.test/b", "https://a.test/b"}};
    for (const auto& [link, address] : ROWS) EXPECT_EQ(MaintenanceScreenController::ParseIntoUrl(link), address);
}

}  // namespace qd
