/*
 * Follows an error from the logger to the service that collects reports, and checks the format,
 * the limit of three reports a run and what must stay out of them. ReportTest points the
 * configuration at a local HTTPS server, and a test logs something, runs frames until the uploads
 * arrive and reads the raw requests. BugEvents sees the analytics events that go with a report.
 * Further tests cover the text of the up time and the reading of JSON answers into records, whose
 * error messages must not repeat the values they were given.
 */
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logging/BugReport.h"
#include "Lib/Core/Logging/CrashReporter.h"
#include "Lib/Core/Logging/Targets/HockeyAppLogTarget.h"
#include "Lib/Core/Utils/JSONUtils.h"
#include "Lib/Core/Utils/Services.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {

constexpr Logger reportLog{"Reporter"};

// Listens to both kinds of event that a report causes. With Throws set, it imitates a failure in
// the middle of reporting.
struct BugEvents : Disposable {
    BugEvents() {
        Analytics::LogEventQuiet.Set<&BugEvents::OnEvent>(this);
        Analytics::LogEvent2.Set<&BugEvents::OnEvent2>(this);
    }

    void OnEvent(std::string_view, const ValueMap& data) {
        if (Throws) throw std::runtime_error("no");
        // The map is kept as JSON text, so a test can search all of its values at once.
        Events.push_back(WriteJson(ToJson(Value(Ref(const_cast<ValueMap*>(&data))))));
    }

    void OnEvent2(std::string_view, const ValueMap& data) { OnEvent({}, data); }

    std::vector<std::string> Events;
    bool Throws = false;
};

// Imitates the service that receives reports of crashes. It knows this application.
struct ReportTest : testing::Test {
    // The members exist before this body runs, so the server's address is known. The certificate
    // has to be set before the first upload, or the connection to the local server would be
    // refused.
    ReportTest() {
        MainThread::SetHere();
        HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
        // A fresh configuration keeps the changes of one test out of the next.
        Config::RecreateSingleton();
        Config& config = Config::Inst();
        config.HOCKEY_APP_SERVICE = Server.Url("");
        config.HOCKEY_APP_BUNDLEID = "bundle";
        config.HOCKEY_APP_ID = "0123456789abcdef0123456789abcdef";
        // The count is static and limits the uploads, so each test has to start from zero.
        BugReport::ErrorsLoggedAlready = 0;
        Log::AddTarget(New<HockeyAppLogTarget>());
    }

    // The address in the configuration would otherwise outlive the server.
    ~ReportTest() override { Config::RecreateSingleton(); }

    void RunFrames(int count) {
        // The condition is asked again and again, and each time takes one off the count until it
        // is zero.
        RunFramesUntil([&] { return count-- == 0; });
    }

    void ExpectUploads(size_t count) {
        // Waiting for at least this many lets a surplus request end the wait too. The extra frames
        // give a late one time to arrive, and the exact comparison then fails.
        RunFramesUntil([&] { return Server.Requests().size() >= count; });
        RunFrames(3);
        EXPECT_EQ(Server.Requests().size(), count);
    }

    CapturedLog Captured;
    HttpsServer Server;
    Ref<BugEvents> Sent = New<BugEvents>();
};

// Asking for the level logs a report itself, which would go round in circles if it were treated
// like any other.
static std::string LevelThatReports() {
    reportLog.Remote("ERROR.Reporter.Level", "there is none");
    return {};
}

TEST_F(ReportTest, SendsTheFirstThreeReportsOfARun) {
    for (int i = 0; i < 4; ++i) reportLog.Remote("ERROR.Reporter.Do", "text ", i);
    ExpectUploads(3);
    // Two events for each of the three uploads; the fourth report causes none.
    EXPECT_EQ(Sent->Events.size(), 6u);
    // The list of previous errors has the newest first and includes text 3, which wasn't uploaded.
    EXPECT_TRUE(HockeyAppLogTarget::GetPreviousErrors().starts_with("3. text 3\n2. text 2\n"));
    EXPECT_TRUE(HockeyAppLogTarget::LastErrorDetail.starts_with("ERROR.Reporter.Do text 3\n  at "));

    // This lets exactly one more report through, so the second of the next two isn't sent.
    BugReport::EnsureNextRemoteIsSubmitted();
    reportLog.Remote("ERROR.Reporter.Do", "one more");
    reportLog.Remote("ERROR.Reporter.Do", "no more");
    ExpectUploads(4);
}

TEST_F(ReportTest, SendsTheFormatThatTheServiceExpects) {
    Config::Inst().INSTALL_ID = "install";
    // Each line of the last argument becomes a frame of the exception, and the code is put after
    // "GAME.Error.".
    reportLog.RemoteGameError("Code", "text", "first\nsecond");
    ExpectUploads(1);
    const std::string request = Server.Requests().at(0);
    EXPECT_TRUE(request.starts_with("POST /logs?Api-Version=1.0.0 HTTP"));
    // The id was configured as 32 digits in a row; the header carries it with dashes, in groups of
    // 8, 4, 4, 4 and 12.
    EXPECT_NE(
        request.find(
            "\r\napp-secret: 01234567-89ab-cdef-0123-456789abcdef\r\ninstall-id: install\r\nContent-Type: application/json\r\n"),
        request.npos)
        << request;
    // The body begins after the empty line, four characters past the place where the break was
    // found.
    Json log;
    ASSERT_TRUE(ParseJson(request.substr(request.find("\r\n\r\n") + 4), log));
    log = log["logs"][0];
    EXPECT_EQ(log["type"], "handledError");
    EXPECT_EQ(log["userId"], "0");
    EXPECT_EQ(log["device"]["appNamespace"], "bundle");
    EXPECT_EQ(WriteJson(log["exception"]),
        R"({"type":"GAME.Error.Code","message":"text","frames":[{"code":"first"},{"code":"second"}]})");
}

TEST_F(ReportTest, FailureToSendCausesNoFurtherReport) {
    Sent->Throws = true;
    reportLog.Remote("ERROR.Reporter.Do", "text");
    RunFrames(5);
    // The failure is written to the ordinary log, not as a remote report, so the count stays at
    // one.
    EXPECT_EQ(BugReport::ErrorsLoggedAlready, 1);
    EXPECT_NE(Captured.Lines().find("[ERROR] [HockeyAppLogTarget] The report wasn't sent: no"), std::string::npos);
}

// A report contains the player's level. Finding the level can fail itself, and mustn't cause another report.
TEST_F(ReportTest, ErrorsWhileWritingAReportCauseNoFurtherReport) {
    Services::PlayerLevel.SetFunction<&LevelThatReports>();
    reportLog.Remote("ERROR.Reporter.Do", "text");
    // The level service is shared, so the function is taken out before the uploads are awaited.
    Services::PlayerLevel.Clear();
    ExpectUploads(1);
}

TEST_F(ReportTest, SendsNothingWithoutABundleId) {
    Config::Inst().HOCKEY_APP_BUNDLEID.clear();
    reportLog.Remote("ERROR.Reporter.Do", "unsent");
    RunFrames(3);
    // A report that can't be sent doesn't use up one of the three either.
    EXPECT_EQ(BugReport::ErrorsLoggedAlready, 0);
    EXPECT_EQ(HockeyAppLogTarget::GetPreviousErrors().find("unsent"), std::string::npos);
}

TEST_F(ReportTest, SendsProblemsOfTheEngineAndUnhandledExceptions) {
    World world;
    Ref<SceneObject> holder = New<SceneObject>("Holder");
    // As long as this component exists, problems written to the console become reports; warnings
    // don't. After DestroyNow the console is no longer watched, so the last problem adds no third
    // upload.
    holder->Add<CrashReporter>();
    Console::Warning("a warning");
    Console::Problem("a problem");
    CrashReporter::OnUnhandledException(std::runtime_error("nobody caught it"));
    holder->DestroyNow();
    Console::Problem("nobody listens (this line belongs to the test)");
    ExpectUploads(2);
    // both reports are sent at the same time, so either can come first
    const std::string sent = Server.Requests().at(0) + Server.Requests().at(1);
    EXPECT_NE(
        sent.find(R"({"type":"GAME.Error.CRITICAL.UncaughtError","message":"Error: a problem")"), std::string::npos)
        << sent;
    // An unhandled exception is sent under its own type, while a problem from the console gets a
    // general one.
    EXPECT_NE(sent.find(R"({"type":"std::runtime_error","message":"nobody caught it")"), std::string::npos) << sent;
}

TEST(Services, WritesTheUpTime) {
    // 3723.5 = 1 * 3600 + 2 * 60 + 3.5.
    EXPECT_EQ(Services::UpTimeText(3723.5), "01:02:03.50");
    EXPECT_EQ(Services::UpTimeText(5), "00:00:05.00");
    // 86400 seconds are split off as a day, which is written only when there is one. Hundredths
    // are cut, not rounded: .999 becomes .99.
    EXPECT_EQ(Services::UpTimeText(90000.999), "1.01:00:00.99");
}

// ---- Answers of services ----

enum class OfferResult { Failed, Done, Later };

// The values given here are those that remain when an answer lacks a field or has null for it.
struct Offer {
    DESCRIBED_RECORD(Offer)
    FIELD(bool, IsNew) = false;
    FIELD(OfferResult, Result) = OfferResult::Failed;
    FIELD(std::string, Name) = "none";
    FIELD(int, Price) = 1;
    FIELD(std::vector<std::string>, Tags);
    DESCRIBED_END
};
DESCRIBE_RECORD(Offer)

TEST(JSONUtils, FillsFieldsWithMatchingValues) {
    CapturedLog captured;
    Offer offer;
    // Names match whatever their case, a number may come as text, and unknown names are skipped,
    // all without a message.
    EXPECT_TRUE(JSONUtils::Deserialise(R"({"name": null, "PRICE": "12", "tags": ["a"], "other": {}})", offer));
    EXPECT_EQ(offer.Name + ToText(offer.Price) + offer.Tags.at(0), "none12a");
    EXPECT_EQ(captured.Lines() + captured.Reports(), "");

    for (const char* answer : {R"({"isNew": true, "result": "Later"})", R"({"isNew": 1, "result": 2})",
             R"({"isNew": "true", "result": "2"})"}) {
        // Without this, the values of the previous answer could hide a failure.
        offer = {};
        EXPECT_TRUE(JSONUtils::Deserialise(answer, offer)) << captured.Reports();
        EXPECT_TRUE(offer.IsNew && offer.Result == OfferResult::Later) << answer;
    }
    // OfferResult ends at 2. A number without a name is refused here.
    EXPECT_FALSE(JSONUtils::Deserialise(R"({"result": 3})", offer));
    captured.Clear();

    EXPECT_FALSE(JSONUtils::Deserialise(R"({"price": "much"})", offer, "an offer"));
    // The message names the field and the kind of value, but not the value "much"; the log
    // likewise shows the text with its value replaced by dots.
    EXPECT_EQ(captured.Reports(),
        "CRITICAL.JSONUtils.Deserialise: Failed parsing json data (see log for more info). Type: Offer. "
        "Exception: Offer.price: expected a whole number, got string\n");
    EXPECT_TRUE(
        captured.Lines().starts_with("[ERROR] [JSONUtils] Failed parsing json data. Debug Message: an offer\n"
                                     "[ERROR] [JSONUtils] Failed parsing json string: {\"price\": \"...\"}\n"))
        << captured.Lines();
}

// ---- Secrets in logs and reports ----

TEST_F(ReportTest, ManyErrorsAtOnceSendThreeReportsWithoutSecrets) {
    const std::string secret = "s3cret-" + ToText(12345);
    std::vector<std::jthread> threads;
    // Four threads log, assert, report and read answers at the same time, while this thread runs
    // transfers and frames.
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&secret, i] {
            for (int k = 0; k < 50; ++k) {
                reportLog.Info("line ", i, " ", k);
                DebugUtils::Assert(false, "promise ", k);
                reportLog.Remote("ERROR.Reporter.Do", "failure ", Error("cause"));
                Offer offer;
                // Each answer fails in another way: a text for a number, a string without an end,
                // a name without quotes, and a missing comma. The secret is part of each, so an
                // error message that quotes its input would give it away.
                for (const std::string& answer : {R"({"price": ")" + secret + "\"}", R"({"token": ")" + secret,
                         "{" + secret + ": 1}", R"({"a": ")" + secret + R"(" "b"})"})
                    EXPECT_FALSE(JSONUtils::Deserialise(answer, offer));
            }
        });
    std::vector<Ref<HttpTransfer>> transfers;
    for (int i = 0; i < 20; ++i) {
        Config::Inst().USER_ID = ToText(i);
        // The secret goes into addresses, parameters, a body and a password, so that a message
        // about a failed request has many chances to contain it.
        const std::string address = Server.Url("/status/500?token=" + secret);
        transfers.push_back(WebService::Load("id", address, nullptr, nullptr, {{"session", secret}}).Transfer);
        transfers.push_back(WebService::Post(address, secret));
        WebService::Get("http://user:" + secret + "@example.org/?" + secret);
        // the address doesn't begin with "http", so no browser opens
        WebService::SpawnExternalUrl("market://details?token=" + secret);
        WebService::BuildUrlWithGetParams(address, {{"a", secret}});
        RunFrames(1);
    }
    // This joins the threads, so all their reports have been made before the uploads are counted.
    threads.clear();
    // The server also receives the requests of the transfers, so only those to the address for
    // reports are counted.
    auto uploads = [&] {
        auto requests = Server.Requests();
        std::erase_if(requests, [](const std::string& request) { return !request.starts_with("POST /logs?"); });
        return requests;
    };
    // A transfer can log its failure as long as it is running, so the search for the secret has to
    // wait for all of them.
    const auto isAnswered = [&] { return std::ranges::all_of(transfers, [](const auto& t) { return t->IsDone(); }); };
    RunFramesUntil([&] { return uploads().size() >= 3 && isAnswered(); });
    // The threads alone made 200 reports; a fourth upload would have time to show up here.
    RunFrames(20);
    EXPECT_EQ(uploads().size(), 3u);
    for (const std::string& request : uploads()) EXPECT_EQ(request.find(secret), request.npos);
    for (const std::string& event : Sent->Events) EXPECT_EQ(event.find(secret), event.npos);
    EXPECT_EQ((Captured.Lines() + Captured.Reports()).find(secret), std::string::npos);
    EXPECT_EQ(HockeyAppLogTarget::GetRecentLog().find(secret), std::string::npos);
}

}  // namespace qd
