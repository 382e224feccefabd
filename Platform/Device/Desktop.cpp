#include "Platform/Device/Desktop.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Device/Application.h"
#include "Platform/Device/DesktopServices.h"
#include "Platform/Device/Device.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/PhoneSimulationOptions.h"
#include "Platform/Device/PictureChooser.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Http/Address.h"
#include <filesystem>
#include <fmt/format.h>

namespace qd {
namespace {

using Arguments = std::span<const Value>;
constexpr uintmax_t LARGEST_PICTURE = 16 << 20;

std::string_view TextOf(Arguments arguments, size_t index) {
    return index < arguments.size() ? arguments[index].Text() : std::string_view();
}

int NumberOf(Arguments arguments, size_t index) {
    int number = 0;
    if (index < arguments.size()) (void)arguments[index].Read(number);
    return number;
}

Phone::Method Answer(Value value) {
    return [value](Arguments) { return value; };
}

Value DoNothing(Arguments) { return {}; }

// Sends the picture that the player has chosen to the game. Empty `path`: the player has cancelled.
void PostPicture(const std::string& path) {
    std::string bytes, problem;
    std::error_code ignored;
    if (const auto size = std::filesystem::file_size(path, ignored); !ignored && size > LARGEST_PICTURE)
        problem = "it is too large";
    else if (!path.empty()) (void)ReadFile(path, bytes, &problem);
    if (!problem.empty()) Console::Warning("The chosen picture can't be read: " + problem);
    Phone::Post("AndroidImageIntent", ToBase64(bytes));
}

Value SignInWithGoogle(Arguments) {
    const std::string_view outcome = PhoneSimulationOptions::Get("signin.google");
    if (outcome == "throw") throw PhoneError("the sign-in of the phone has failed");
    if (outcome != "never")
        Phone::Post("OnGoogleLoginComplete", outcome == "ok" ? "local-google" : std::string(outcome));
    return {};
}

Value ShareText(Arguments arguments) {
    std::string address = "mailto:?subject=";
    AppendPercentEncoded(address, TextOf(arguments, 1));
    AppendPercentEncoded(address += "&body=", TextOf(arguments, 0));
    return Application::OpenUrl(address);
}

}  // namespace

Desktop::Desktop(DesktopSettings settings) : mSettings(std::move(settings)) {
    mManifest["app_version_update_url"] = mSettings.StoreAddress;
    if (Json document;
        ParseJson(mSettings.ServerConfiguration, document) && document.is_object() && document["manifest"].is_object())
        for (const auto& [key, value] : document["manifest"].items()) mManifest[key] = ToText(ToValue(value));
    AddMethods();
    AddAchievements();
    AddAgeVerification();
    Phone::Store = New<DesktopStore>();
    Phone::Social = New<DesktopSocialSdk>();
    Phone::Metrics = New<DesktopMetricsSdk>();
    Phone::Support = New<DesktopSupportSdk>(mSettings.SupportAddress);
}

Desktop::~Desktop() { Phone::Clear(); }

void Desktop::PostFirstMessages() {
    if (!mSettings.ServerConfiguration.empty()) {
        Phone::Post("OnServerConfigDataLoaded", mSettings.ServerConfiguration);
        // Signs a new player in as a guest, as if the player had chosen that.
        if (PhoneSimulationOptions::Get("signin") == "guest" && !Preferences::Has("AuthType"))
            Preferences::SetText("AuthType", "GUEST");
    }
    Phone::Post("setGoogleAdvertisingID", R"({"gaid":"unsupported"})");
}

void Desktop::AddMethods() {
    auto toInterface = [](std::string_view name, Phone::Method method) {
        Phone::Add(PhoneClass::INTERFACE, name, std::move(method));
    };
    if (PhoneSimulationOptions::Get("signin.google") != "unsupported")
        toInterface("EngineLoginRequest", &SignInWithGoogle);
    toInterface("EngineLogoutRequest", &DoNothing);
    toInterface("EngineRequestImmersionUpdate", &DoNothing);
    toInterface("getAndClearLaunchParamsString", [this](Arguments) { return std::exchange(mSettings.Link, {}); });
    toInterface("GetAndroidManifestString", [this](Arguments arguments) {
        const auto found = mManifest.find(TextOf(arguments, 0));
        return found == mManifest.end() ? std::string() : found->second;
    });
    toInterface("EngineFCMSenderId", [](Arguments) {
        if (const std::string_view token = PhoneSimulationOptions::Get("push"); !token.empty())
            Phone::Post("OnRegisterPushToken", std::string(token));
        return Value();
    });
    toInterface("RequestImageFromUser", [this](Arguments) { return Value(ChoosePicture()); });

    auto toUtilities = [](std::string_view name, Phone::Method method) {
        Phone::Add(PhoneClass::UTILITIES, name, std::move(method));
    };
    toUtilities("GetAppPackageName", Answer("com.zelmora.ivrawar"));
    toUtilities("GetNetworkOperatorName", Answer("desktop"));
    toUtilities("IsWifiEnabled", [](Arguments) { return Device::IsWifiUp(); });
    toUtilities("GetBatteryLevel", [](Arguments) { return Device::BatteryLevel(); });
    // Does nothing, since this call would choose an outdated encryption protocol.
    toUtilities("SetHttpsProtocol", &DoNothing);
    toUtilities("OpenGooglePlayToProduct",
        [this](Arguments) { return Application::OpenUrl(mManifest["app_version_update_url"]); });

    for (std::string_view name : {"getMACAddressWlan0", "getMACAddressEth0", "getAndroid_ID"})
        Phone::Add(PhoneClass::ADVERTISING_ID, name, Answer("unsupported"));
    Phone::Add(PhoneClass::CLIPBOARD, "setClipboard",
        [](Arguments arguments) { return Application::SetClipboard(std::string(TextOf(arguments, 1))), Value(); });
    // 0 means a very old phone, on which notifications need no permission
    Phone::Add(PhoneClass::SYSTEM, "ApiLevel", Answer(0));
    Phone::Add(PhoneClass::SYSTEM, "HasPermission", Answer(true));
    Phone::Add(PhoneClass::SYSTEM, "RequestPermission", &DoNothing);
    Phone::Add(PhoneClass::SYSTEM, "ShareText", &ShareText);
}

bool Desktop::ChoosePicture() {
    const std::string_view choice = PhoneSimulationOptions::Get("image");
    if (choice == "chooser") return (mChooser = std::make_unique<PictureChooser>(&PostPicture))->IsOpen();
    PostPicture(choice == "cancel" ? "" : std::string(choice));
    return true;
}

// Imitates the phone's service for achievements. Progress is lost when the program ends.
void Desktop::AddAchievements() {
    struct Progress {
        int Current = 0, Maximum = 1;
    };

    const auto all = std::make_shared<std::map<std::string, Progress, std::less<>>>();
    auto answer = [](Arguments arguments, std::string_view kind, const Json& result) {
        const bool isSupported = PhoneSimulationOptions::Get("achievements") != "unsupported";
        Phone::Post("AchievementResponse",
            fmt::format("{}:{}:{}", TextOf(arguments, 0), isSupported ? kind : "unsupported",
                isSupported ? WriteJson(result) : "unsupported"));
        return Value();
    };
    auto result = [] {
        const std::string_view outcome = PhoneSimulationOptions::Get("achievements");
        return Json{
            {"needsRetry", outcome == "retry"}, {"error", outcome == "error" ? "the games service has failed" : ""}};
    };
    auto add = [](std::string_view name, Phone::Method method) {
        Phone::Add(PhoneClass::INTERFACE, name, std::move(method));
    };
    add("EngineGetAchievements", [=](Arguments arguments) {
        Json list = result();
        list["platform"] = "gpl";
        list["achievements"] = Json::array();
        for (const auto& [id, progress] : *all)
            list["achievements"].push_back(
                {{"id", id}, {"percentComplete", 100.0 * progress.Current / progress.Maximum},
                    {"cur", progress.Current}, {"max", progress.Maximum}});
        return answer(arguments, "list", list);
    });
    add("EngineReportAchievementProgress", [=](Arguments arguments) {
        (*all)[std::string(TextOf(arguments, 1))] = {NumberOf(arguments, 2), std::max(NumberOf(arguments, 3), 1)};
        return answer(arguments, "post", result());
    });
    add("EngineResetAchievements", [=](Arguments arguments) {
        all->clear();
        return answer(arguments, "reset", {{"success", true}, {"error", ""}});
    });
    add("EngineResetLeaderboard",
        [=](Arguments arguments) { return answer(arguments, "reset", {{"success", true}, {"error", ""}}); });
    for (const char* name : {"EngineShowAchievementsWindow", "EngineShowLeaderboard", "EngineSetLeaderboardScore"})
        add(name, [name](Arguments) {
            return Console::Info(fmt::format("The games service was asked for {}.", name)), Value();
        });
}

// The game passes two callbacks, one for a result and one for an error code. Only one of them is called.
void Desktop::AddAgeVerification() {
    Phone::Add(PhoneClass::AGE_VERIFICATION, "initialize",
        [](Arguments) { return PhoneSimulationOptions::Get("age") != "none"; });
    Phone::Add(PhoneClass::AGE_VERIFICATION, "getUserAgeSignalsAsync", [](Arguments arguments) {
        static constexpr std::string_view STATUSES[] = {"verified", "supervised", "pending", "denied", "unknown"};
        static constexpr int API_NOT_AVAILABLE = -1;
        const auto onResult = Ref(arguments[0].Object<CallWith<const ValueMap&>>());
        const auto onError = Ref(arguments[1].Object<CallWith<int>>());
        const auto status = std::ranges::find(STATUSES, PhoneSimulationOptions::Get("age"));
        MainThread::Post([=] {
            if (status == std::end(STATUSES)) return onError->Process(API_NOT_AVAILABLE);
            const auto result = New<ValueMap>();
            result->Set("userStatus", static_cast<int>(status - std::begin(STATUSES)));
            onResult->Process(*result);
        });
        return Value();
    });
}

}  // namespace qd
