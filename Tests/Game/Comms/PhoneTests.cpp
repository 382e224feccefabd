/*
 * Tests what passes between the phone and the game: messages to listeners, answers to requests,
 * tracking ids, analytics events and the age check. The fixture sets up a world with a manager
 * object and recreates three singletons, so that ids and waiting events don't carry over from one
 * test to the next. A test triggers something, runs a frame or the posted work where delivery
 * needs it, and then compares the recorded text. Recording services take the place of real ones
 * where a test has to decide when they become ready.
 */
#include "Game/Comms/Phone/DeviceInformation.h"
#include "Game/Comms/Phone/FBAppEvents.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Comms/Phone/GameClientManager.h"
#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Game/Comms/Phone/ZelAgeVerification.h"
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>
#include <thread>

namespace qd {
namespace {

struct PhoneListener : ZelObject {
    void OnText(std::string_view text) { (Heard += text) += "; "; }

    void OnDone() { Heard += "done; "; }

    // Naming the struct here also declares it in the namespace. The body follows after the
    // definition, because it reads a field.
    void OnStatus(const struct WebStatus& status);

    void OnEvent(std::string_view tag, const ValueMap& data) { (Heard += tag) += data.TextForm(); }

    std::string Take() { return std::exchange(Heard, {}); }

    std::string Heard;
};

struct WebStatus {
    DESCRIBED_RECORD(WebStatus)
    FIELD(std::string, status);
    DESCRIBED_END
};
DESCRIBE_RECORD(WebStatus)

void PhoneListener::OnStatus(const WebStatus& status) { OnText(status.status); }

class PhoneMessages : public testing::Test {
protected:
    // The members are set up before this body runs, so the desktop and the manager already exist
    // when the singletons are recreated.
    PhoneMessages() {
        DeviceInformation::RecreateSingleton();
        FBAppEvents::RecreateSingleton();
        FireBaseEvents::RecreateSingleton();
    }

    // Options set by one test would otherwise change how the phone answers in the next.
    ~PhoneMessages() override { PhoneSimulationOptions::Reset(); }

    World mWorld;
    Ref<Desktop> mDesktop = New<Desktop>();
    Ref<PhoneListener> mListener = New<PhoneListener>();
    Ref<SceneObject> mObject = New<SceneObject>("GameClientManager");
    GameClientManager& mManager = mObject->Add<GameClientManager>();
};

}  // namespace

TEST_F(PhoneMessages, ReachTheirListenersAndLeaveNoSecretInTheLog) {
    CapturedLog log;
    const char* const OWNED[] = {"SetPlayerInfo", "OnRegisterPushToken", "OnGoogleLoginComplete", "GoogleWebLogin",
        "FacebookWebLogin", "ZMLWebLogin", "AppleWebLogin", "GoogleReconnectRequired", "HandleDeepLink"};
    std::string expected;
    for (const char* name : OWNED) {
        GameClientManager::On(name).Set<&PhoneListener::OnText>(mListener.Get());
        Phone::Post(name, "SeCrEt");
        expected += "SeCrEt; ";
    }
    // No listener has been set for these names here. The log may name such a message but must not
    // show its content.
    for (const char* name : {"AndroidImageIntent", "InstallReferrerReceived", "setGoogleAdvertisingID",
             "OnServerConfigDataLoaded", "ExternalResponse", "NoSuchMessage"})
        Phone::Post(name, "SeCrEt");
    mWorld.RunFrame();
    EXPECT_EQ(mListener->Take(), expected);
    EXPECT_EQ(std::exchange(Config::Inst().PUSH_TOKEN, {}), "SeCrEt");
    EXPECT_EQ(log.Lines().find("SeCrEt"), std::string::npos) << log.Lines();
    EXPECT_NE(log.Lines().find("AndroidImageIntent but nowhere to send it"), std::string::npos);
    Preferences::Remove("ref");
}

TEST_F(PhoneMessages, AnswerEachRequestOnce) {
    auto ask = [&] {
        return mManager.RequestExternal<WebStatus>(
            CallWith<const WebStatus&>::Make<&PhoneListener::OnStatus>(mListener.Get()));
    };
    // The two calls run from left to right, so the second id must be the first plus one, for
    // example 5 and 6.
    const std::string first = ask(), second = ask();
    EXPECT_EQ(std::stoi(second), std::stoi(first) + 1);
    // In this answer, the id is a number and not a text.
    mManager.Receive("ExternalResponse", "{\"responseid\":" + second + ",\"response\":{\"status\":\"completed\"}}");
    // Neither a second answer to the same id nor an answer after ClearCallbacks may reach the
    // listener, so only "completed" is heard.
    mManager.Receive("ExternalResponse", "{\"responseid\":\"" + second + "\",\"response\":{\"status\":\"again\"}}");
    mManager.ClearCallbacks();
    mManager.Receive("ExternalResponse", "{\"responseid\":\"" + first + "\",\"response\":{\"status\":\"late\"}}");
    EXPECT_EQ(mListener->Take(), "completed; ");

    ASSERT_TRUE(PhoneSimulationOptions::Set("image", "cancel"));
    for (int i = 0; i < 2; ++i)
        mManager.OnAndroidImageLoaded(CallWith<std::string_view>::Make<&PhoneListener::OnText>(mListener.Get()));
    QDAndroidBridge::GetImage();
    QDAndroidBridge::GetImage();
    mWorld.RunFrame();
    // Two callbacks and two cancelled pictures give two calls with an empty text, not four.
    EXPECT_EQ(mListener->Take(), "; ; ");
}

TEST_F(PhoneMessages, ProvideTrackingIdsAndReportACampaignOnce) {
    DeviceInformation& device = DeviceInformation::Inst();
    // The next call takes the place of this one, so "replaced" is never heard.
    device.ContinueOnTrackingIDsReady(Call::Make<&PhoneListener::OnText>(mListener.Get(), "replaced"));
    device.ContinueOnTrackingIDsReady(Call::Make<&PhoneListener::OnDone>(mListener.Get()));
    // Only utm_source and click_id are expected to come through. The empty part, utm_medium, the
    // pair with two equals signs and the name without a value leave nothing behind.
    Preferences::SetText("ref", "utm_source=web&&utm_medium=x&a=b=c&utm_campaign&click_id=5");
    mManager.Receive("setGoogleAdvertisingID", R"({"gaid":"G","android_id":"A","idfv":"V","other":"O"})");
    EXPECT_EQ(mListener->Take(), "done; ");
    // The gaid, android_id and idfv are left out of this text, but the event below does carry the
    // gaid.
    EXPECT_EQ(device.TRACKING_IDS(), R"({"other":"O","utm_source":"web","click_id":"5"})");
    Analytics::LogEvent.Set<&PhoneListener::OnEvent>(mListener.Get());
    device.LogTrackingInformation();
    EXPECT_EQ(mListener->Take(),
        "install{gaid: G, other: O, utm_source: web, click_id: 5, applicationId: com.zelmora.ivrawar, platform: android}");
    // Unreadable input must leave the earlier ids as they were.
    mManager.Receive("setGoogleAdvertisingID", "no JSON");
    EXPECT_EQ(device.GAID(), "G");
    mManager.Receive("setGoogleAdvertisingID", R"({"gaid":"unsupported","other":"O"})");
    EXPECT_EQ(device.TRACKING_IDS(), R"({"other":"O"})") << "a campaign must be reported only once";
    Analytics::LogEvent.Clear();
}

namespace {
struct RecordingSocialSdk : SocialSdk {
    // Keeps the callback instead of calling it, so the test chooses the moment at which the
    // service becomes ready.
    void Initialise(std::string_view, std::string_view, Ref<Call> onDone) override { OnDone = onDone; }

    bool IsInitialised() const override { return IsReady; }

    void SetDataOptions(const std::vector<std::string>& options, int, int) override { Told += options[0] + "; "; }

    void SignIn(const std::vector<std::string>&, Ref<CallWith<std::string_view>>) override {}

    void SignOut() override {}

    bool IsSignedIn() const override { return false; }

    std::string AccessToken() const override { return {}; }

    std::string UserId() const override { return {}; }

    void LogEvent(std::string_view name, float, const ValueMap* data) override {
        (Told += name) += (data ? data->TextForm() : "") + "; ";
    }

    void LogPurchase(double amount, std::string_view, const ValueMap& data) override {
        Told += ToText(amount) + data.TextForm() + "; ";
    }

    Ref<Call> OnDone;
    bool IsReady = false;
    std::string Told;
};

struct RecordingMetricsSdk : MetricsSdk {
    void CheckDependencies(Ref<CallWith<std::string_view>> onDone) override {
        // Answers from another thread, and join makes sure that this has happened before the
        // method returns. Even so, the events must wait until the main thread runs its posted
        // work.
        std::thread([onDone] { onDone->Process("Available"); }).join();
    }

    void RequestPermission(Ref<CallWith<std::string_view>>) override {}

    // logs an event while the collection is being enabled
    void EnableCollection() override { FireBaseEvents::LogLoginEvent(); }

    void SetSignUpMethod(std::string_view) override {}

    void LogEvent(std::string_view name, const ValueMap* data) override {
        (Told += name) += (data ? data->TextForm() : "") + "; ";
    }

    std::string Told;
};
}  // namespace

TEST_F(PhoneMessages, EventsWaitUntilTheirServicesAreReady) {
    const auto social = New<RecordingSocialSdk>();
    const auto metrics = New<RecordingMetricsSdk>();
    Phone::Social = social;
    Phone::Metrics = metrics;

    FBAppEvents::Init("app");
    FBAppEvents::LogAppLaunch();
    FBAppEvents::LogRegistration("7", "gpl");
    FBAppEvents::LogPayment("7", "4.99", "USD");  // this kind of event isn't kept
    EXPECT_EQ(social->Told, "");
    // Set before the callback runs, so that code asking IsInitialised from within it gets true.
    social->IsReady = true;
    social->OnDone->Process();
    // An amount that isn't a number is sent as 0, with its text in value_string.
    FBAppEvents::LogPayment("7", "free", "USD");
    // An event logged while the flag is off is dropped. The flag is set back afterwards because
    // the fixture doesn't recreate Config.
    Config::Inst().ALLOW_FACEBOOK_APP_EVENTS = false;
    FBAppEvents::LogTutorialComplete("7", true);
    Config::Inst().ALLOW_FACEBOOK_APP_EVENTS = true;
    EXPECT_EQ(social->Told,
        "LDU; fb_mobile_activate_app; fb_mobile_complete_registration{userid: 7, network: gpl}; 0{userid: 7, value_string: free}; ");

    FireBaseEvents::LogAppLaunch();
    FireBaseEvents::LogTutorialCompleted(false);
    FireBaseEvents::Init();
    EXPECT_EQ(metrics->Told, "");
    MainThread::RunPosted();
    FireBaseEvents::LogUserLevelAchieved(5);
    // The kept events come first, then Login, which was logged while collection was being enabled,
    // and last the event logged afterwards.
    EXPECT_EQ(metrics->Told, "App_Open; Tutorial_End{skipped: false}; Login; User_Level_Achieved{level: 5}; ");
    metrics->OnToken.Raise("SeCrEt");
    EXPECT_EQ(Phone::TakeMessages().back().second, "SeCrEt");
}

TEST_F(PhoneMessages, AgeCheckStopsOnlyMinorsWithoutParentalConsent) {
    Clock::Manual clock;
    TimeManager::Update();
    const auto pass = [&](double seconds) {
        // The order matters: TimeManager has to take over the new time before the scheduler looks
        // for work that is due.
        clock.Advance(seconds);
        TimeManager::Update();
        Scheduler::Inst().Update();
    };
    auto ask = [&](std::string_view age, double sleep = 0) {
        // An empty age leaves the option as it was.
        EXPECT_TRUE(age.empty() || PhoneSimulationOptions::Set("age", age));
        ZelAgeVerification::ValidateUserAgeRangeAsync(Call::Make<&PhoneListener::OnDone>(mListener.Get()),
            CallWith<std::string_view>::Make<&PhoneListener::OnText>(mListener.Get()));
        // Time passes before the posted answer is handled, as it does on a device that sleeps.
        pass(sleep);
        // Three rounds leave room for posted work that posts more.
        for (int i = 0; i < 3; ++i) MainThread::RunPosted();
        return mListener->Take();
    };
    for (std::string_view age : {"verified", "supervised", "unknown", "error", "none"})
        EXPECT_EQ(ask(age), "done; ") << age;
    EXPECT_EQ(ask("pending"), "pre_android_age_verification_approval_pending; ");
    EXPECT_EQ(ask("denied"), "pre_android_age_verification_approval_denied; ");
    EXPECT_EQ(ask("denied", 3600), "pre_android_age_verification_approval_denied; ")
        << "an answer must count even if the device has slept meanwhile";

    // imitates a phone that never answers
    Phone::Add(PhoneClass::AGE_VERIFICATION, "getUserAgeSignalsAsync", [](std::span<const Value>) { return Value(); });
    EXPECT_EQ(ask(""), "");
    // Without an answer, the check must let the player go on within 12 seconds.
    for (int second = 0; second < 12; ++second) pass(1);
    EXPECT_EQ(mListener->Take(), "done; ");
}

}  // namespace qd
