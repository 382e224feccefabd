#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Device/Desktop.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneServices.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Net/Ping.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {
namespace {

// Records everything that the phone sends to the game.
struct DeskListener : ZelObject {
    // Ends every entry with a semicolon and a space, so the expected texts show both the order and
    // the number of answers.
    void Tell(std::string_view what) { (Heard += what) += "; "; }

    // Carries the store on by itself: support leads to a query, the inventory to a purchase of
    // each product offered, and that to the last answer.
    void OnSupported() {
        Tell("store");
        Phone::Store->Query({"coins"});
    }

    void OnNotSupported(std::string_view) { Tell("no store"); }

    void OnInventoryFailed(std::string_view) { Tell("no inventory"); }

    void OnInventory(const std::vector<StorePurchase>& owned, const std::vector<StoreProduct>& products) {
        // Purchases from before are noted first, so they come ahead of any new one in the text.
        for (const auto& one : owned) Tell("owned " + one.Json);
        for (const auto& one : products) Phone::Store->Purchase(one.Id);
    }

    void OnPurchased(const StorePurchase& purchase) { Tell("bought " + purchase.ProductId); }

    void OnPurchaseFailed(std::string_view, int) { Tell("not bought"); }

    void OnSignedIn(std::string_view problem) {
        Tell(problem.empty() ? "token '" + Phone::Social->AccessToken() + "'" : "problem");
    }

    void OnAge(const ValueMap& result) { Tell(result.TextForm()); }

    void OnAgeError(int code) { Tell("error " + ToText(code)); }

    std::string Heard;
};

// Connects the listener to every store event before Start sets off the chain of answers.
void AskStore(DeskListener& listener) {
    Phone::Store->OnSupported.Add<&DeskListener::OnSupported>(&listener);
    Phone::Store->OnNotSupported.Add<&DeskListener::OnNotSupported>(&listener);
    Phone::Store->OnInventoryFailed.Add<&DeskListener::OnInventoryFailed>(&listener);
    Phone::Store->OnInventory.Add<&DeskListener::OnInventory>(&listener);
    Phone::Store->OnPurchased.Add<&DeskListener::OnPurchased>(&listener);
    Phone::Store->OnPurchaseFailed.Add<&DeskListener::OnPurchaseFailed>(&listener);
    Phone::Store->Start("key");
}

void AskAge(DeskListener& listener) {
    // A result of false means that there is no such service, so asking for the age would be
    // pointless.
    if (Phone::Invoke(PhoneClass::AGE_VERIFICATION, "initialize", {Value(), false}) == Value(false))
        return listener.Tell("no such service");
    // Passes two calls, one for a result and one for an error code, and the option decides which
    // of them is heard.
    Phone::Invoke(PhoneClass::AGE_VERIFICATION, "getUserAgeSignalsAsync",
        {CallWith<const ValueMap&>::Make<&DeskListener::OnAge>(&listener),
            CallWith<int>::Make<&DeskListener::OnAgeError>(&listener)});
}

void AskNetwork(DeskListener& listener) {
    Phone::Social->SignIn({"email"}, CallWith<std::string_view>::Make<&DeskListener::OnSignedIn>(&listener));
}

// Without a simulation option this throws a PhoneError, which the test notes as "thrown".
void AskSignIn(DeskListener&) { Phone::Invoke(PhoneClass::INTERFACE, "EngineLoginRequest", {"id", "auth_code"}); }

void AskPicture(DeskListener&) { Phone::Invoke(PhoneClass::INTERFACE, "RequestImageFromUser"); }

void AskPush(DeskListener&) { Phone::Invoke(PhoneClass::INTERFACE, "EngineFCMSenderId", {"sender"}); }

// Notes the time directly instead of waiting for an answer; a failed ping gives -1.
void AskPing(DeskListener& listener) { listener.Tell(ToText(Ping::Start("127.0.0.1")->Milliseconds())); }

void AskAchievements(DeskListener&) {
    // Reports 1 of 4 steps for A1, which the list requested next shows as 25.0 percent. The first
    // arguments, 3 and 4, come back at the start of the answers and tell them apart.
    Phone::Invoke(PhoneClass::INTERFACE, "EngineReportAchievementProgress", {"3", "A1", 1, 4});
    Phone::Invoke(PhoneClass::INTERFACE, "EngineGetAchievements", {"4"});
}

}  // namespace

TEST(Desktop, SimulatesThePhonesAnswersByOptions) {
    const std::string picture = testing::TempDir() + "qd-picture.png";
    // The content "foo" is Zm9v in Base64, which is what the picture row expects to hear.
    ASSERT_TRUE(WriteFile(picture, "foo"));

    // An empty Switch leaves the options at their defaults. An empty Heard means that no answer
    // may come at all, as when a sign-in is never completed.
    const struct {
        std::string_view Switch, Value;
        void (*Ask)(DeskListener&);
        std::string_view Heard;
    } ROWS[] = {
        // clang-format off
        {"", "", &AskSignIn, "thrown; "},
        {"signin.google", "ok", &AskSignIn, "OnGoogleLoginComplete local-google; "},
        {"signin.google", "cancel", &AskSignIn, "OnGoogleLoginComplete cancel; "},
        {"signin.google", "never", &AskSignIn, ""},
        {"signin.google", "throw", &AskSignIn, "thrown; "},
        {"", "", &AskNetwork, "problem; "},
        {"signin.social", "ok", &AskNetwork, "token 'local-social'; "},
        {"signin.social", "cancel", &AskNetwork, "token ''; "},
        {"signin.social", "error", &AskNetwork, "problem; "},
        {"", "", &AskStore, "store; bought coins; "},
        {"billing", "none", &AskStore, "no store; "},
        {"billing", "cancel", &AskStore, "store; not bought; "},
        {"billing", "queryfail", &AskStore, "store; no inventory; "},
        {"", "", &AskAge, "{userStatus: 0}; "},
        {"age", "supervised", &AskAge, "{userStatus: 1}; "},
        {"age", "pending", &AskAge, "{userStatus: 2}; "},
        {"age", "denied", &AskAge, "{userStatus: 3}; "},
        {"age", "unknown", &AskAge, "{userStatus: 4}; "},
        {"age", "error", &AskAge, "error -1; "},
        {"age", "none", &AskAge, "no such service; "},
        {"", "", &AskAchievements, "AchievementResponse 3:unsupported:unsupported; AchievementResponse 4:unsupported:unsupported; "},
        // clang-format on
        {"achievements", "ok", &AskAchievements,
            R"(AchievementResponse 3:post:{"needsRetry":false,"error":""}; )"
            R"(AchievementResponse 4:list:{"needsRetry":false,"error":"","platform":"gpl","achievements":[{"id":"A1","percentComplete":25.0,"cur":1,"max":4}]}; )"},
        {"image", "cancel", &AskPicture, "AndroidImageIntent ; "},
        {"image", picture, &AskPicture, "AndroidImageIntent Zm9v; "},
        {"", "", &AskPush, ""},
        {"push", "push-1", &AskPush, "OnRegisterPushToken push-1; "},
        {"ping", "fail", &AskPing, "-1; "},
    };

    for (const auto& row : ROWS) {
        // Keeps the option of one row from changing the next.
        PhoneSimulationOptions::Reset();
        ASSERT_TRUE(row.Switch.empty() || PhoneSimulationOptions::Set(row.Switch, row.Value));
        const auto desktop = New<Desktop>();
        const auto listener = New<DeskListener>();
        try {
            row.Ask(*listener);
        } catch (const PhoneError&) {
            listener->Tell("thrown");
        }
        // An answer can post further work: the store alone goes through Start, Query and Purchase.
        // Several rounds let such a chain reach its end.
        for (int frame = 0; frame < 5; ++frame) MainThread::RunPosted();
        // Some answers come as messages rather than through a handler, and are added after the
        // rounds in the same form.
        for (const auto& [operation, text] : Phone::TakeMessages()) listener->Tell(operation + " " + text);
        EXPECT_EQ(listener->Heard, row.Heard) << row.Switch << "=" << row.Value;
    }
    // Both a wrong value for a known option and an unknown option must be refused.
    EXPECT_FALSE(PhoneSimulationOptions::Set("billing", "perhaps") || PhoneSimulationOptions::Set("billings", "ok"));
    PhoneSimulationOptions::Reset();
}

// The button for rating the game opens the same page as the one for updates, since servers send no other address.
TEST(Desktop, OpensTheStorePageThatServersHaveSent) {
    const std::filesystem::path folder = testing::TempDir() + "qd-browser";
    // Takes up the errors for a folder or link left by an earlier run, which would otherwise be
    // thrown.
    std::error_code isThere;
    std::filesystem::create_directories(folder, isThere);
    // The link lets the opener succeed without showing a browser.
    std::filesystem::create_symlink("/bin/true", folder / "xdg-open", isThere);
    const std::string path = std::getenv("PATH");
    // The folder comes first in PATH, so its xdg-open is found before an installed one.
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    DesktopSettings settings;
    settings.ServerConfiguration = R"({"manifest": {"app_version_update_url": "https://store.test/game"}})";
    const auto desktop = New<Desktop>(settings);
    EXPECT_EQ(Phone::Invoke(PhoneClass::UTILITIES, "OpenGooglePlayToProduct", {"id"}), Value(true));
    // The environment belongs to the whole process, so later tests need the old value back.
    setenv("PATH", path.c_str(), 1);
}

// Starts with two owned products and buys a third, then consumes the first two and checks that
// only the third is delivered from then on.
TEST(Desktop, DeliversUnconsumedPurchasesOnce) {
    // The stopped clock makes order ids predictable: they hold its 9 and then a running number, as
    // in LOCAL-9-1.
    Clock::Manual clock(9);
    ASSERT_TRUE(PhoneSimulationOptions::Set("billing", "ok") && PhoneSimulationOptions::Set("billing.owned", "a,b"));
    const auto desktop = New<Desktop>();
    const auto listener = New<DeskListener>();
    AskStore(*listener);
    for (int frame = 0; frame < 5; ++frame) MainThread::RunPosted();
    // Takes the text and leaves it empty, so the next comparison sees only new answers.
    EXPECT_EQ(std::exchange(listener->Heard, {}),
        R"(store; owned {"orderId":"LOCAL-9-1","productId":"a"}; owned {"orderId":"LOCAL-9-2","productId":"b"}; bought coins; )");
    // Consuming b a second time must do no harm, and coins is left unconsumed on purpose.
    for (std::string_view id : {"a", "b", "b"}) Phone::Store->Consume(id);
    for (int session = 0; session < 2; ++session) {  // both sessions in the same run are told of the same purchase
        // The handlers are still connected, so Start is enough. Each session buys coins again, yet
        // the second still lists a single order, number 3.
        Phone::Store->Start("key");
        for (int frame = 0; frame < 5; ++frame) MainThread::RunPosted();
        EXPECT_EQ(std::exchange(listener->Heard, {}),
            R"(store; owned {"orderId":"LOCAL-9-3","productId":"coins"}; bought coins; )");
    }
    PhoneSimulationOptions::Reset();
}

}  // namespace qd
